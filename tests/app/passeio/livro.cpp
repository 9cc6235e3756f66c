/*
 * Prepares the firm's database for a walk, reads its whole book into a TLivro, and judges the step
 * from one reading to the next. A caller reads the book before and after a command and hands both
 * to Violacoes, with a TEfeito that the caller has filled through Poe, Tira and Paga, or null for
 * a refused command. The effect and the check add up titles through the same filter,
 * ContaParaAParte, so a title left out of one is left out of the other. What comes back is a list
 * of lines, empty when all holds.
 */
#include "app/passeio/livro.h"

#include <QDir>

#include "base/mes.h"
#include "common/chaves/direitos.h"
#include "common/sessao/listas.h"
#include "common/titulos/bordero.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "finance/boletos/saidas.h"
#include "maintenance/integridade/indexacao.h"
#include "platform/texto.h"
#include "support/banco.h"
#include "support/consultas.h"

namespace torvic {
namespace {

// A client counts with his receivables, a supplier or seller with the other titles. A bank's fee
// under ACME is no receivable, so deCliente is true, the other side false, and the fee stays out
// of what ACME owes.
bool ContaParaAParte(const TTitulo& titulo) {
    const bool deCliente = !(Fornecedores + Vendedores).contains(titulo.Cliente);
    const bool doSeuLado = (FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber) == deCliente;
    // A card's fee and full value follow their title, whoever's name they bear. A transfer is the firm's own money.
    return doSeuLado && !titulo.EhPar() && !RepresentaOutro(titulo) && !EhOrigemDeDivisao(titulo) &&
           titulo.Vinculo.Como != TParentesco::Taxa;
}

// Keeps references only, so both books must outlive it. Its checks just add lines to Violacoes and
// can run in any order.
class TConferente {
public:
    TConferente(const TLivro& antes, const TLivro& depois) : antes_(antes), depois_(depois) {}

    QStringList Violacoes;

    // The contents are compared in order, but only new or altered rows are listed. If a row has
    // merely gone, the headline stands alone.
    void NadaMudou() {
        if (antes_.Conteudo == depois_.Conteudo) return;
        Violacoes << "a refused command changed the tables";
        for (const QString& linha : depois_.Conteudo) {
            if (!antes_.Conteudo.contains(linha)) Violacoes << "  " + linha;
        }
    }

    // The old titles on top of the stated change give the expected positions, and the new titles
    // give the real ones. With 100 open and an effect of -100 open and +100 paid, the party must
    // end with 0 and 100.
    void PosicoesMudamComoDito(const TEfeito& efeito) {
        TEfeito esperado = efeito, achado;
        for (const auto& [id, titulo] : antes_.Titulos) esperado.Poe(titulo);
        for (const auto& [id, titulo] : depois_.Titulos) achado.Poe(titulo);
        for (const QString& nome : depois_.Clientes.keys() + Fornecedores + Vendedores + QStringList("")) {
            // A client may have been renamed by the command, while the effect uses his old name.
            // His `recno` leads from the new name to the old one; suppliers and sellers are not in
            // the map and fall back on their own name.
            const TPosicao dita = esperado.Posicoes.value(antes_.Clientes.key(depois_.Clientes.value(nome), nome));
            const TPosicao real = achado.Posicoes.take(nome);
            if (real == dita) continue;
            Violacoes << QString("%1 owes %2 and paid %3, and not %4 and %5")
                             .arg(nome, Texto(real.Aberto), Texto(real.Pago), Texto(dita.Aberto), Texto(dita.Pago));
        }
        // The loop took out each name it knew, so what is left belongs to nobody, such as the
        // titles of a client who was deleted or renamed without them.
        for (const QString& nome : achado.Posicoes.keys()) Violacoes << "there are titles of no client: " + nome;
    }

    // Looks at each counted title that was paid before and is now gone or has another ValorReal.
    // Other changes to it, such as a new date, pass here.
    void PagamentosSoSomemComDireitoELog(const TEfeito& efeito) {
        if (efeito.PeloBanco) return;
        // The log is read oldest first, so what lies beyond its former length is what the command
        // added.
        const QString log = depois_.Log.mid(antes_.Log.size()).join('\n');
        for (const auto& [id, titulo] : antes_.Titulos) {
            if (!titulo.Pago() || !ContaParaAParte(titulo)) continue;
            const auto agora = depois_.Titulos.find(id);
            const bool excluido = agora == depois_.Titulos.end();
            if (!excluido && agora->second.ValorReal == titulo.ValorReal) continue;

            QStringList direitos{excluido ? "CprExcluirRecebido" : "CprMudaValorRecebido"};
            if (Fornecedores.contains(titulo.Cliente)) direitos = {excluido ? "CprExcluirPago" : "CprAlterarPago"};
            if (efeito.PagamentosProprios.contains(id) || Vendedores.contains(titulo.Cliente)) direitos.clear();
            // Added after the list may have been cleared, so a reconciled payment asks for this
            // right even when it is a seller's or one of PagamentosProprios.
            if (titulo.Conciliado) direitos << (excluido ? "CprExcluirConciliado" : "CprAlterarConciliado");
            for (const QString& direito : direitos) {
                if (!TemDireito(direito)) Violacoes << "the payment of " + NomeDe(titulo) + " went without " + direito;
            }
            // The row must show the old amount, in either of the two ways of writing it.
            if (!log.contains(Formatada(titulo.ValorReal)) && !log.contains(Texto(titulo.ValorReal))) {
                Violacoes << "the payment of " + NomeDe(titulo) + " went without a log row";
            }
        }
    }

    /// No total shows a title that is not to be paid.
    void PagosNaoFicamDeLado() {
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (titulo.Tipo == TTipoTitulo::NaoPagar && titulo.Pago())
                Violacoes << NomeDe(titulo) + " is paid and set aside";
        }
    }

private:
    const TLivro& antes_;
    const TLivro& depois_;
};

}  // namespace

void PreparaFirma() {
    Sql("delete from cliente where fantasia<>'ACME'");
    Sql("insert into cliente (fantasia,nome,cpf,empresa,endereco,numero,bairro,cidade,uf,cep) values "
        "('BETA','BETA LIMA','111.444.777-35','MATRIZ','Rua A','1','Barra','Salvador','BA','40130-000'),"
        "('CAIO','CAIO REIS','529.982.247-25','MATRIZ','Rua B','2','Barra','Salvador','BA','40130-000')");
    Sql("insert into fornec (fantasia,empresa) values ('GAMA','MATRIZ')");
    Sql("insert into vendedor (nome,empresa) values ('ROSA','MATRIZ'),('RUI','MATRIZ')");
    Sql("update configferrolimbado set comissaoprincipal='OBRAS',comissaosecundario='JUROS',"
        "comissaoforma='DINHEIRO',comissaoconta='CAIXA'");
    Sql("insert into empresa (descricao) values ('FILIAL')");
    MontaEmpresasVisiveis();
    // Both accounts copy what they do not set from COBRANCA, which must be there already; without
    // it, nothing would be inserted.
    Sql("insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
        "nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,numerolote) select ativa,'CARNES',empresa,"
        "nomebanco,agencia,numeroconta,carteira,codigocedente,nomecedente,cpfcnpj,tipoinscricao,layoutcnab,"
        "nossonumero,1 from conta where clienteconta='COBRANCA' union all select ativa,'ITAU',empresa,'ITAÚ',"
        "'0057','12345-8','109','',nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,1 from conta where "
        "clienteconta='COBRANCA'");
    // Has no condition and comes after the insert, so that it reaches the copied accounts too.
    Sql("update conta set tipo='C'");
    Sql("insert into ccustos (descricao,tipox) values ('RATEADO','A'),('JUROS','A')");
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A'),('OBRAS','A')");
    // The shares of a set add up to 100: here 60 and 40, two rows of one company, and below a
    // single 100 for FILIAL.
    Sql("insert into rateio (secundario,empresa,percentual) values "
        "('RATEADO','MATRIZ',60),('RATEADO','MATRIZ',40)");
    Sql("insert into rateio (secundario,empresarateio,empresa,percentual) values ('RATEADO','FILIAL','FILIAL',100)");
    // A later check then finds nothing to write.
    IndexarAgora(TRotinaIndexa::Rede, {.Etapa = [](const QString&) {}});
}

bool RepresentaOutro(const TTitulo& titulo) {
    return titulo.Vinculo.Como == TParentesco::Rateio || titulo.Vinculo.Como == TParentesco::Diferenca;
}

bool EhOrigemDeDivisao(const TTitulo& titulo) {
    return titulo.EhDistribuido() && titulo.NoGrupo("DT");
}

QString NomeDe(const TTitulo& titulo) {
    return QString("%1 (recno %2)").arg(titulo.Documento).arg(titulo.Recno);
}

// With -1 it takes back what the same title added, so the title must be passed as it stood then.
// Changing one means Tira with the old state, then Poe with the new.
void TEfeito::Poe(const TTitulo& titulo, int sinal) {
    if (!ContaParaAParte(titulo)) return;
    TPosicao& posicao = Posicoes[titulo.Cliente];
    (titulo.Pago() ? posicao.Pago : posicao.Aberto) += titulo.ValorEfetivo() * sinal;
}

// The copy is altered only after Tira has counted it as it was. In the other order the old amount
// would stay in the position.
void TEfeito::Paga(TTitulo titulo, TMoeda valor) {
    Tira(titulo);
    titulo.DataPagamento = {};
    titulo.ValorReal = valor;
    Poe(titulo);
}

TLivro TLivro::Le() {
    AtualizaBordero();  // as whoever looks at it does
    TLivro livro;
    for (const char* tabela : {"recpag", "hstconta"}) {
        for (const TTitulo& titulo : LeTitulos(TSelecao{.Tabela = tabela})) {
            // Covers an id found twice in one table as well as a title both present and archived.
            // It throws, since a map by id could not hold both.
            if (!livro.Titulos.emplace(titulo.Id, titulo).second)
                throw Erro("two titles have the id of " + NomeDe(titulo));
            if (tabela == QLatin1StringView("hstconta")) livro.Arquivados.insert(titulo.Id);
        }
    }
    for (const TLinha& cliente : LeSql("select fantasia,recno from cliente")) {
        livro.Clientes[cliente[0].Texto()] = cliente[1].Inteiro();
    }
    for (const char* tabela :
         {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero", "cliente", "conta", "contador"}) {
        // No row is wanted, only the names of the columns, so a new column joins the comparison by
        // itself.
        const TResultado todas = LeSql({"select * from ? limit 0", Identificador(tabela)});
        QStringList colunas;
        for (const auto& coluna : todas.Colunas()) {
            if (!Iguais(coluna.Nome, "anexado")) colunas << coluna.Nome;
        }
        livro.Conteudo +=
            LeSql({"select concat_ws('|',?) from ? order by recno", Identificadores(colunas), Identificador(tabela)})
                .Textos();
    }
    // Only the file names count, enough to notice that a refused command left a new remittance.
    livro.Conteudo += QDir(PastaDeRemessas()).entryList(QDir::Files);
    // Each month has a table of its own.
    for (TData mes = HojeDoTeste; mes <= FimDoMes(HojeDoPasseio); mes = mes.MaisMeses(1)) {
        // The end of the month in the loop matters: from the 15th of January to the 3rd of March,
        // the step to the 15th of March would otherwise fall outside and March go unread.
        if (const QString log = NomeTabelaLog(mes); TabelaExiste(TcDb->Rede, log))
            livro.Log += LeSql({"select detalhe from ? order by recno", Identificador(log)}).Textos();
    }
    return livro;
}

// Searches all titles, since the map is keyed by Id and not by this number. The pointer is into
// this book and lasts no longer than it.
const TTitulo* TLivro::Titulo(qint64 identidade) const {
    const auto achado =
        std::ranges::find_if(Titulos, [&](const auto& item) { return item.second.Identidade == identidade; });
    return achado == Titulos.end() ? nullptr : &achado->second;
}

// All else stays as the clerk saw it, and a title that has gone meanwhile comes back unaltered.
TTitulo TLivro::ComAParteAtual(TTitulo visto) const {
    const auto atual = Titulos.find(visto.Id);
    if (atual == Titulos.end()) return visto;
    visto.Cliente = atual->second.Cliente;
    visto.DataVencimento = atual->second.DataVencimento;
    return visto;
}

// An empty effect is not the same as null: with it rows may change, as long as no position does.
QStringList Violacoes(const TLivro& antes, const TLivro& depois, const TEfeito* efeito) {
    TConferente conferente(antes, depois);
    if (efeito) {
        conferente.PosicoesMudamComoDito(*efeito);
        conferente.PagamentosSoSomemComDireitoELog(*efeito);
        conferente.PagosNaoFicamDeLado();
    } else {
        conferente.NadaMudou();
    }
    return conferente.Violacoes;
}

}  // namespace torvic
