#include "app/passeio/livro.h"

#include <QDir>

#include "common/chaves/direitos.h"
#include "db/acesso/comandos.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/saidas.h"
#include "finance/titulos/repetidos.h"
#include "platform/texto.h"
#include "support/banco.h"

namespace torvic {
namespace {

/// The money of a split's source, and of the rows of an apportionment or a difference, is in other titles.
bool ContaParaAParte(const TTitulo& titulo) {
    const bool ligado = !titulo.DocumentoAuxiliar.isEmpty() || titulo.Documento.endsWith("-D");
    const bool doSeuLado =
        (FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber) != Fornecedores.contains(titulo.Cliente);
    return doSeuLado && !(titulo.EhDistribuido() && ligado);
}

QString Nome(const TTitulo& titulo) {
    return QString("%1 (recno %2)").arg(titulo.Documento).arg(titulo.Recno);
}

class TConferente {
public:
    TConferente(const TLivro& antes, const TLivro& depois) : antes_(antes), depois_(depois) {}

    QStringList Violacoes;

    void NadaMudou() {
        if (antes_.Conteudo == depois_.Conteudo) return;
        Violacoes << "a refused command changed the tables";
        for (const QString& linha : depois_.Conteudo) {
            if (!antes_.Conteudo.contains(linha)) Violacoes << "  " + linha;
        }
    }

    void PosicoesMudamComoDito(const TEfeito& efeito) {
        TEfeito esperado = efeito, achado;
        for (const auto& [id, titulo] : antes_.Titulos) esperado.Poe(titulo);
        for (const auto& [id, titulo] : depois_.Titulos) achado.Poe(titulo);
        for (const QString& nome : depois_.Clientes.keys() + Fornecedores) {
            const TPosicao dita = esperado.Posicoes.value(antes_.Clientes.key(depois_.Clientes.value(nome), nome));
            const TPosicao real = achado.Posicoes.take(nome);
            if (real == dita) continue;
            Violacoes << QString("%1 owes %2 and paid %3, and not %4 and %5")
                             .arg(nome, Texto(real.Aberto), Texto(real.Pago), Texto(dita.Aberto), Texto(dita.Pago));
        }
        for (const QString& nome : achado.Posicoes.keys()) Violacoes << "there are titles of no client: " + nome;
    }

    void PagamentosSoSomemComDireitoELog(const TEfeito& efeito) {
        const QString log = depois_.Log.mid(antes_.Log.size()).join('\n');
        for (const auto& [id, titulo] : antes_.Titulos) {
            if (!titulo.Pago() || !ContaParaAParte(titulo)) continue;
            const auto agora = depois_.Titulos.find(id);
            const bool excluido = agora == depois_.Titulos.end();
            if (!excluido && agora->second.ValorReal == titulo.ValorReal) continue;

            QStringList direitos{excluido ? "CprExcluirRecebido" : "CprMudaValorRecebido"};
            if (Fornecedores.contains(titulo.Cliente)) direitos = {excluido ? "CprExcluirPago" : "CprAlterarPago"};
            if (efeito.PagamentosProprios.contains(id)) direitos.clear();
            if (titulo.Conciliado) direitos << (excluido ? "CprExcluirConciliado" : "CprAlterarConciliado");
            for (const QString& direito : direitos) {
                if (!TemDireito(direito)) Violacoes << "the payment of " + Nome(titulo) + " went without " + direito;
            }
            if (!log.contains(Formatada(titulo.ValorReal)) && !log.contains(Texto(titulo.ValorReal))) {
                Violacoes << "the payment of " + Nome(titulo) + " went without a log row";
            }
        }
    }

    void NumerosDeBoletoSaoUnicos() {
        QMap<QString, QString> donos;
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (!ContaParaAParte(titulo) || titulo.Pago() || titulo.NumeroDocumento.isEmpty() ||
                Fornecedores.contains(titulo.Cliente) || !depois_.ContasDeBoleto.contains(titulo.ClienteConta)) {
                continue;
            }
            // The row of a slip's interest only quotes its number.
            if (titulo.Historico == HistoricoDosJuros) continue;
            const QString boleto = titulo.ClienteConta + " " + titulo.NumeroDocumento;
            const QString outro = std::exchange(donos[boleto], Nome(titulo));
            if (!outro.isEmpty()) Violacoes << outro + " and " + Nome(titulo) + " share slip " + boleto;
        }
    }

    /// Or the statement would count the money twice, or count what was given up.
    void RateiosSeguemOPai() {
        QStringList pais;
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (!titulo.EhDistribuidor() || !titulo.NoGrupo("RT")) continue;
            if (titulo.Tipo != TTipoTitulo::Perdido && titulo.Tipo != TTipoTitulo::NaoPagar)
                pais << titulo.DocumentoAuxiliar;
            if (titulo.NoGrupo("RT-") && titulo.ValorPrevisto != antes_.Titulos.at(id).ValorPrevisto) {
                Violacoes << "the rows of " + Nome(titulo) + " no longer add up to it";
            }
        }
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (titulo.EhDistribuido() && titulo.NoGrupo("RT") && !pais.contains(titulo.DocumentoAuxiliar)) {
                Violacoes << "the row " + Nome(titulo) + " has no parent";
            }
        }
    }

    /// Or the lists and the statement would count a title beside the rows that stand for it.
    void DiferencasSeguemOPai() {
        TRepetidos repetidos;
        for (const auto& [id, titulo] : depois_.Titulos) repetidos.Ve(titulo);
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (titulo.EhDistribuido() && titulo.DocumentoAuxiliar.isEmpty() && titulo.Documento.endsWith("-D") &&
                !repetidos.Repete(titulo)) {
                Violacoes << "the row " + Nome(titulo) + " stands for no title";
            }
        }
    }

    /// No total shows a title that is not to be paid.
    void PagosNaoFicamDeLado() {
        for (const auto& [id, titulo] : depois_.Titulos) {
            if (titulo.Tipo == TTipoTitulo::NaoPagar && titulo.Pago())
                Violacoes << Nome(titulo) + " is paid and set aside";
        }
    }

private:
    const TLivro& antes_;
    const TLivro& depois_;
};

}  // namespace

void TEfeito::Poe(const TTitulo& titulo, int sinal) {
    if (!ContaParaAParte(titulo)) return;
    TPosicao& posicao = Posicoes[titulo.Cliente];
    (titulo.Pago() ? posicao.Pago : posicao.Aberto) += titulo.ValorEfetivo() * sinal;
}

void TEfeito::Paga(TTitulo titulo, TMoeda valor) {
    Tira(titulo);
    titulo.DataPagamento = {};
    titulo.ValorReal = valor;
    Poe(titulo);
}

TLivro TLivro::Le() {
    TLivro livro;
    for (const char* tabela : {"recpag", "hstconta"}) {
        for (const TTitulo& titulo : LeTitulos(TSelecao{.Tabela = tabela})) {
            if (!livro.Titulos.emplace(titulo.Id, titulo).second)
                throw Erro("two titles have the id of " + Nome(titulo));
        }
    }
    for (const TLinha& cliente : LeSql("select fantasia,recno from cliente")) {
        livro.Clientes[cliente[0].Texto()] = cliente[1].Inteiro();
    }
    livro.ContasDeBoleto = LeSql("select clienteconta from conta where nossonumero>0").Textos();
    for (const char* tabela : {"recpag", "hstconta", "hstcobra", "bordero", "cliente", "conta", "contador"}) {
        const TResultado todas = LeSql({"select * from ? limit 0", Identificador(tabela)});
        QStringList colunas;
        for (const auto& coluna : todas.Colunas()) {
            if (!Iguais(coluna.Nome, "anexado")) colunas << coluna.Nome;
        }
        livro.Conteudo +=
            LeSql({"select concat_ws('|',?) from ? order by recno", Identificadores(colunas), Identificador(tabela)})
                .Textos();
    }
    livro.Conteudo += QDir(PastaDeRemessas()).entryList(QDir::Files);
    livro.Log = LinhasDoLog();
    return livro;
}

QStringList Violacoes(const TLivro& antes, const TLivro& depois, const TEfeito* efeito) {
    TConferente conferente(antes, depois);
    if (efeito) {
        conferente.PosicoesMudamComoDito(*efeito);
        conferente.PagamentosSoSomemComDireitoELog(*efeito);
        conferente.NumerosDeBoletoSaoUnicos();
        conferente.RateiosSeguemOPai();
        conferente.DiferencasSeguemOPai();
        conferente.PagosNaoFicamDeLado();
    } else {
        conferente.NadaMudou();
    }
    return conferente.Violacoes;
}

}  // namespace torvic
