#include "activities/responsabilidades/responsabilidades.h"
#include "app/consulta/curioso.h"
#include "app/menu/menus.h"
#include "app/navegacao.h"
#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "core/configuracoes.h"
#include "core/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/titulos/marcacao.h"
#include "maintenance/arquivamento/arquivamento.h"
#include "platform/sql/estrutura.h"
#include "registry/ponto/folha_ponto.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

struct TJanela {
    const char* Nome;
    std::function<void()> Abre;
    /// The rows that its commands would work on, beyond the fixture's.
    std::vector<TSql> Dados = {};
};

void PrintTo(const TJanela& janela, std::ostream* saida) {
    *saida << janela.Nome;
}

std::function<void()> DoMenu(const QString& rotulo) {
    return [rotulo] {
        std::vector<TItemMenu> itens = BarraDeAtalhos();
        for (const TMenu& menu : Menus()) itens.insert(itens.end(), menu.Itens.begin(), menu.Itens.end());
        const auto item = std::ranges::find(itens, rotulo, &TItemMenu::Rotulo);
        ASSERT_TRUE(item != itens.end() && item->Acao);
        item->Acao();
    };
}

/// Its greeting is no refusal.
void AbreLog() {
    TRobo robo;
    robo.Ok("Defina no Filtro");
    DoMenu("Log - Técnico")();
}

/// With its settings made, so that only the right stands in the way.
void AbreFtp() {
    Configuracoes.FtpTroca = {.Endereco = "127.0.0.1:1", .Usuario = "a", .Senha = "b"};
    Configuracoes.MatrizFtp = Configuracoes.FilialFtp = "MATRIZ";
    DoMenu("FTP")();
}

/// With a title of that type marked.
std::function<void()> Contas(TTipoTitulo tipo) {
    return [tipo] {
        (new TCprContas({.TipoSelecionado = tipo}))->Mostra();
        MarcaTitulo(LeSql({"select recno from recpag where tipo=?", CodigoDoTipo(tipo)}).Valor().Inteiro());
    };
}

/// One row for each window that works on the firm's data. Those that open from it are tried along with it.
/// Backup, Indexa and Máquina are everybody's; the release that a restore takes is tested with the restore.
const TJanela Janelas[] = {
    {"Receber", Contas(Receber)},
    {"Recebido", Contas(Recebido)},
    {"Pagar", Contas(Pagar)},
    {"Pago", Contas(Pago)},
    {"Perdido", Contas(Perdido)},
    {"NaoPagar", Contas(NaoPagar)},
    {"ComissaoPagar", Contas(ComissaoPagar)},
    {"ComissaoPaga", Contas(ComissaoPaga)},
    {"SegundaVia", Contas(Receber), {"update recpag set numerodocumento=recno"}},
    {"Cobranca", DoMenu("Cobrança"), {"insert into ocorreu (cliente,empresa) values ('ACME','MATRIZ')"}},
    {"Ocorrencia", DoMenu("Ocorrência")},
    {"Bordero", DoMenu("Borderô"), {"insert into bordero () values ()"}},
    {"Historico", DoMenu("Histórico"), {"insert into ocorreuhst (cliente,empresa) values ('ACME','MATRIZ')"}},
    {"Cliente", DoMenu("Cliente")},
    {"VidaDoCliente", [] { Navegacao.VidaMostrar("ACME", "MATRIZ"); }},
    {"ClientePotencial", DoMenu("Client Potêncial"), {"insert into clipot (fantasia,empresa) values ('LUA','MATRIZ')"}},
    {"Telefones", DoMenu("Telefones"), {"insert into amigos (nome) values ('RUI')"}},
    {"Fornecedor", DoMenu("Fornecedor")},
    {"Vendedor", DoMenu("Vendedor")},
    {"Responsabilidades",
     [] { TFrmTcAtividade().Executa(); },
     {"insert into icatividade (recno,nomeatividade) values (71,'Cobrar')",
      "insert into vendedoratividade (id_vendedor,id_atividade) values (3,71)"}},
    {"Visitas",
     DoMenu("Visitas"),
     {"insert into agenda (vendedor,fantasia,datainicio,observacao) select nome,'ACME','2024-03-11 09:00','Cobrar' "
      "from vendedor"}},
    {"EstatisticaDeAtividades", [] { Navegacao.EstatisticaDeAtividades(); }},
    {"Ponto", DoMenu("Ponto"), {"update vendedor set registrapontoeletronico='S'"}},
    {"FolhaDePonto",
     [] { TFolhaPonto("ANA").Executa(); },
     {"insert into ponto (usuario,data) select 'ANA','2024-03-01'+interval seq day from seq_0_to_14"}},
    {"Dentista",
     [] { Navegacao.AbrirTabelaPorNome({.Tabela = "dentista"}); },
     {"update dentista set sexmanini='08:00',sexmanfim='09:00',sexmanint=30,sexmancad=1",
      "insert into sexta (dentista,data) select nome,'2024-03-15 08:00' from dentista"}},
    {"Empresa", DoMenu("empresa")},
    {"Conta", [] { Navegacao.EditarTabela({.Metodo = "EditarConta"}); }},
    {"TabelaDePreco",
     [] { Navegacao.EditarTabela({.Metodo = "EditarEstoquePreco"}); },
     {"insert into estoque (empresa,codigo,precocusto) values ('MATRIZ','A',5), ('MATRIZ','B',5)",
      "insert into estoquepreco (empresa,tabelacodigo,ajustepercentual,codigo,preco) values ('MATRIZ',1,10,'A',9)"}},
    {"Grupo",
     [] { Navegacao.EditarTabela({.Metodo = "EditarGrupo"}); },
     {"insert into grupo (descricao,jpeg,imgtablet,imfast) values ('A','x','x',1)"}},
    {"FormaDePagamento", DoMenu("Forma Pagam")},
    {"Dolar", DoMenu("Dolar"), {"insert into dolar () values ()"}},
    {"Estado", DoMenu("Estado")},
    {"Cidade", DoMenu("Cidade")},
    {"Setor", DoMenu("Setor")},
    {"OrigemIndicacao", DoMenu("Origem Indicação")},
    {"Arquivar", [] { TArquivamento(TSentido::Enviar).Executa(); }},
    {"Ftp", AbreFtp},
    {"CapturarEmpresa", DoMenu("Capturar Empresa")},
    {"Log", AbreLog},
    {"Etiqueta", [] { Navegacao.ConfigurarEtiqueta(); }},
    {"Email", [] { Navegacao.CriarEmail({.Mensagem = "Olá", .Cliente = "ACME"}); }},
    {"MensagensDoSistema", DoMenu("Sys Msg")},
};

/// ANA, no supervisor, with every right to see and no other; and two overdue titles of each type.
class SoVer : public TTesteDeCobranca, public testing::WithParamInterface<TJanela> {
protected:
    SoVer() {
        PreencheNavegacao();
        for (const TTipoTitulo tipo :
             {Receber, Recebido, Pagar, Pago, Perdido, NaoPagar, ComissaoPagar, ComissaoPaga}) {
            TTitulo titulo{.Tipo = tipo, .Documento = "DC", .DataVencimento = HojeDoTeste - 10};
            if (EhQuitado(tipo)) titulo.DataPagamento = HojeDoTeste, titulo.ValorReal = 100;
            LancaBoleto(titulo), LancaBoleto(titulo);
        }
        for (const TSql& sql : GetParam().Dados) GravaSql(sql);

        QStringList deVer;
        for (const TDefinicao& direito : SenhaBase().Todas()) {
            if (direito.Rotulo().split(' ').contains("Ver")) deVer << direito.Nome;
        }
        Sql({"update vensenblob set status=if(nome in (?),'T','F')", deVer});
        Sql("update vendedor set tipousuario=if(apelido='ANA','USUARIO','SUPERVISOR')");
        Variaveis.TipoUsuarioAtivo = "USUARIO";
        CarregaDireitos(IdDeAna);
    }

    /// The tables whose rows changed since the last call, but for the log, the sessions and the marks.
    QStringList Mudadas() {
        const QString escritas = Escritas(TcDb->Rede) + Escritas(TcDb->Local);
        if (std::exchange(escritas_, escritas) == escritas) return {};
        static const QRegularExpression livres(R"(\A(lg\d{6}|usuario)\z)");
        QStringList tabelas = ListaTabelas(TcDb->Rede);
        tabelas.removeIf([](const QString& tabela) { return tabela.contains(livres); });
        QStringList mudadas;
        for (const TLinha& linha : TcDb->Rede.Consulta({"checksum table ?", Identificadores(tabelas)})) {
            const QString tabela = linha[0].Texto().section('.', 1);
            const qint64 soma = tabela == "recpag" ? SomaDosTitulos() : linha[1].Inteiro();
            if (std::exchange(somas_[tabela], soma) != soma) mudadas << tabela;
        }
        return mudadas;
    }

private:
    /// A mark is kept in the title itself.
    static qint64 SomaDosTitulos() {
        const QStringList colunas = TcDb->Rede.Consulta("show columns from recpag where field<>'anexado'").Textos();
        return TcDb->Rede.Valor({"select sum(crc32(concat_ws('|',?))) from recpag", Identificadores(colunas)})
            .Inteiro();
    }

    /// Far cheaper to ask than the checksums.
    static QString Escritas(TConexao& conexao) {
        return conexao
            .Valor(
                "select sum(variable_value) from information_schema.session_status "
                "where variable_name in ('HANDLER_WRITE','HANDLER_UPDATE','HANDLER_DELETE','COM_TRUNCATE')")
            .Texto();
    }

    const TImpressorasDeTeste impressoras_;
    QString escritas_;
    /// That of an empty table is 0.
    QHash<QString, qint64> somas_;
};

TEST_P(SoVer, NoCommandChangesATable) {
    Mudadas();
    TCurioso([&](const QString& tentativa) {
        for (const QString& tabela : Mudadas()) ADD_FAILURE() << qPrintable(tabela + " changed after " + tentativa);
    }).Explora(GetParam().Abre);
}

INSTANTIATE_TEST_SUITE_P(, SoVer, testing::ValuesIn(Janelas), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
