/*
 * Catalogues the windows under trial as test parameters, each pairing a name with an action that
 * opens it, the rows to write first and the tables its text may reach. Small helpers build the
 * openers from a menu caption, a greeting to tolerate, settings to fill or a title to mark. The
 * fixture at the end writes the common rows and then those of the current entry, so an opener may
 * run only once the fixture stands. Captions are recorded while the list is initialised, whereas
 * the menu items behind them are looked up at the moment of opening.
 */
#pragma once

#include "activities/mensageiro/dialogo.h"
#include "activities/rapida/megafone.h"
#include "activities/responsabilidades/responsabilidades.h"
#include "app/menu/menus.h"
#include "app/navegacao.h"
#include "common/sessao/alcance.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "finance/titulos/marcacao.h"
#include "registry/ponto/folha_ponto.h"
#include "registry/telefones/parceiro.h"
#include "reports/contrato.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"
#include "support/servidor.h"
#include "tables/dialogos/estoque_cadastro.h"

/// The windows that work on the firm's data, for the trials that walk through all their controls.
namespace torvic {

// An aggregate, filled by position in most entries and by designated name where members in between
// are skipped. A member inserted in the middle would shift the positional entries, so a new one
// belongs at the end and needs a default.
struct TJanela {
    // It becomes part of the test's name through PrintToStringParamName, so it must be unique and
    // made of letters, digits or underscores. Some suites also pick entries by comparing this
    // text.
    const char* Nome;
    TAcao Abre;
    /// The rows that its commands would work on, beyond the fixture's.
    std::vector<TSql> Dados = {};
    /// Tables, parted by blanks: those in which a text typed on it must end up,
    QString Recebem = {};
    /// and those that it lets any user write to.
    QString DeTodos = {};
    /// It does not even open for a user who may only see.
    bool Fechada = false;
};

// GoogleTest finds it by argument-dependent lookup, so it has to stay in the namespace of TJanela.
// Without it the parameter would print as raw bytes, which are no valid test name.
inline void PrintTo(const TJanela& janela, std::ostream* saida) {
    *saida << janela.Nome;
}

// The shortcut bar comes first, then each menu's items in turn. DoMenu takes the first match, so a
// caption that stands in both places leads to the shortcut.
inline std::vector<TItemMenu> ItensDosMenus() {
    std::vector<TItemMenu> itens = BarraDeAtalhos();
    for (const TMenu& menu : Menus()) itens.insert(itens.end(), menu.Itens.begin(), menu.Itens.end());
    return itens;
}

/// The captions that `DoMenu` was given.
inline QStringList RotulosComJanela;

// Only the caption is noted at once; the search waits until the returned action runs. The menus
// are thus asked in the state they have when the window opens, not when the list was built.
inline TAcao DoMenu(const QString& rotulo) {
    // Inline variables in this header are initialised in the order they stand, so RotulosComJanela
    // must stay above Janelas, whose initialiser appends to it through this call.
    RotulosComJanela << rotulo;
    return [rotulo] {
        // Held in a named vector because std::ranges::find on a temporary would return a dangling
        // iterator. It also keeps the item's action alive while it runs.
        const std::vector<TItemMenu> itens = ItensDosMenus();
        const auto item = std::ranges::find(itens, rotulo, &TItemMenu::Rotulo);
        // A missing caption or an item without an action marks the test as failed and leaves this
        // lambda only; the caller goes on without the window.
        ASSERT_TRUE(item != itens.end() && item->Acao);
        item->Acao();
    };
}

/// For a window whose greeting is no refusal.
inline TAcao Saudado(const QString& saudacao, TAcao abre) {
    // Both arguments are captured by copy, since the action runs long after this call has
    // returned. The robot is local and lasts until abre returns.
    return [=] {
        TRobo robo;
        robo.Tolera(saudacao);
        abre();
    };
}

/// With its settings made, so that only the right stands in the way.
inline TAcao ComFtp(TAcao abre) {
    return [abre] {
        // Assigned at opening, hence after the constructor of Limites has called
        // CarregaConfiguracoes, which might replace values set earlier. The address is port 1 of
        // the loopback, so no transfer leaves the machine.
        Configuracoes.FtpTroca = {.Endereco = "127.0.0.1:1", .Usuario = "a", .Senha = "b"};
        Configuracoes.MatrizFtp = Configuracoes.FilialFtp = "MATRIZ";
        abre();
    };
}

/// With a title of that type marked.
inline TAcao Contas(TTipoTitulo tipo) {
    return [tipo] {
        (new TCprContas({.TipoSelecionado = tipo}))->Mostra();
        const TSql doTipo{"tipo=?", CodigoDoTipo(tipo)};
        // Visiveis has to narrow the choice: Limites also stores titles of the same type for the
        // other company and for a colleague, and the first row found might otherwise be one that
        // ANA may not see.
        MarcaTitulo(LeSql({"select recno from recpag where ?", TSql(doTipo).E(Visiveis("recpag"))}).Valor().Inteiro());
    };
}

// Its number ties it to SeuAndamento and is repeated by the entries Atividade and
// CondicoesDePagamento to open it, so a change here must be made there too.
inline const TSql UmaAtividade =
    "insert into atendcli set "
    "numero='AT-00000001/a0',empresa='MATRIZ',cliente='ACME',atendente='ANA',responsavel='ANA',"
    "resumoproblema='Cobrar',inicio='2024-03-14',total=100";
// MySQL evaluates the assignments from left to right, so lido and ciente receive the date just
// given to inicio, which must stand before them.
inline const TSql SeuAndamento =
    "insert into andamat set numero='AT-00000001/a0',atendente='ANA',inicio='2024-03-14',lido=inicio,ciente=inicio";

/// Those that open from a window are tried along with it.
inline const TJanela Janelas[] = {
    {"Receber", Contas(TTipoTitulo::Receber), {}, "recpag"},
    {"Pago", Contas(TTipoTitulo::Pago), {}, "recpag"},
    {"ComissaoPagar", Contas(TTipoTitulo::ComissaoPagar), {}, "recpag"},
    {"Cobranca",
     DoMenu("Cobrança"),
     {"insert into ocorreu (cliente,empresa) values ('ACME','MATRIZ')"},
     "ocorreu bordero recpag configferrolimbado"},
    {"Ocorrencia", DoMenu("Ocorrência"), {}, "taboco"},
    {"Bordero", DoMenu("Borderô"), {"insert into bordero () values ()"}, "bordero"},
    {"Historico", DoMenu("Histórico"), {"insert into ocorreuhst (cliente,empresa) values ('ACME','MATRIZ')"}},
    {"Cliente", DoMenu("Cliente"), {}, "cliente"},
    {"VidaDoCliente", [] { Navegacao.VidaMostrar("ACME", "MATRIZ", 0); }},
    {"ClientePotencial",
     DoMenu("Client Potêncial"),
     {"insert into clipot (fantasia,empresa) values ('LUA','MATRIZ')"},
     "clipot"},
    {"Telefones", DoMenu("Telefones"), {"insert into amigos (nome) values ('RUI')"}},
    {"Fornecedor", DoMenu("Fornecedor"), {}, "fornec"},
    {"Vendedor", DoMenu("Vendedor"), {}, "vendedor"},
    {"Responsabilidades",
     [] { TFrmTcAtividade().Executa(); },
     {"insert into icatividade (recno,nomeatividade) values (71,'Cobrar')",
      "insert into vendedoratividade (id_vendedor,id_atividade) values (3,71)"}},
    {"Visitas",
     DoMenu("Visitas"),
     {"insert into agenda (vendedor,fantasia,datainicio,observacao) select nome,'ACME','2024-03-11 09:00','Cobrar' "
      "from vendedor"},
     "agenda atendcli"},
    {"EstatisticaDeAtividades", [] { Navegacao.EstatisticaDeAtividades(); }},
    {"Ponto", DoMenu("Ponto"), {"update vendedor set registrapontoeletronico='S'"}},
    {"FolhaDePonto",
     [] { TFolhaPonto("ANA").Executa(); },
     {"insert into ponto (usuario,data) select 'ANA','2024-03-01'+interval seq day from seq_0_to_14"},
     "ponto"},
    {"Dentista",
     [] { Navegacao.AbrirTabelaPorNome({.Tabela = "dentista"}); },
     {"update dentista set sexmanini='08:00',sexmanfim='09:00',sexmanint=30,sexmancad=1",
      "insert into sexta (dentista,data) select nome,'2024-03-15 08:00' from dentista"},
     "dentista"},
    {"Especialidade", [] { Navegacao.AbrirTabelaPorNome({.Tabela = "espdente"}); }, {}, "espdente"},
    {"Empresa", DoMenu("empresa"), {}, "empresa"},
    {"Conta", [] { Navegacao.EditarTabela({.Metodo = "EditarConta"}); }, {}, "conta"},
    {"TabelaDePreco",
     [] { Navegacao.EditarTabela({.Metodo = "EditarEstoquePreco"}); },
     {"insert into estoque (empresa,codigo,precocusto) values ('MATRIZ','A',5), ('MATRIZ','B',5)",
      "insert into estoquepreco (empresa,tabelacodigo,ajustepercentual,codigo,preco) values ('MATRIZ',1,10,'A',9)"}},
    {"Grupo",
     [] { Navegacao.EditarTabela({.Metodo = "EditarGrupo"}); },
     {"insert into grupo (descricao,jpeg,imgtablet,imfast) values ('A','x','x',1)"},
     "grupo"},
    {"FormaDePagamento", DoMenu("Forma Pagam"), {}, "formapag"},
    {"Dolar", DoMenu("Dolar"), {"insert into dolar () values ()"}},
    {"Estado", DoMenu("Estado"), {}, "estado"},
    {"Cidade", DoMenu("Cidade"), {}, "cidade"},
    {"Setor", DoMenu("Setor"), {}, "setor"},
    {"OrigemIndicacao", DoMenu("Origem Indicação"), {}, "ciente"},
    {"Arquivar", DoMenu("Arquivar")},
    {"Ativar", DoMenu("Ativar")},
    {"Ftp", ComFtp(DoMenu("FTP"))},
    {"CapturarEmpresa", DoMenu("Capturar Empresa")},
    {"Importar", DoMenu("Importar")},
    {.Nome = "Configuracao", .Abre = DoMenu("Configuração"), .Fechada = true},
    {.Nome = "Dre", .Abre = DoMenu("DRE"), .DeTodos = "vendedor"},
    {"Organizador", DoMenu("Ostrela"), {UmaAtividade, SeuAndamento}, "atendcli"},
    {"Atividade",
     [] { Navegacao.AbreOrganizador({.Numero = "AT-00000001/a0"}); },
     {UmaAtividade, SeuAndamento},
     "atendcli andamat",
     "andamat"},
    {"AtividadeRapida", [] { TTorvicMegafone().Executa(); }, {}, "atendcli andamat"},
    {"Conversa", [] { TRumbelDialogo::Abre("RUI"); }, {}, "conversa"},
    {.Nome = "CondicoesDePagamento",
     .Abre =
         [] {
             // Number, company and client repeat those of UmaAtividade, which this entry writes
             // through Dados.
             Navegacao.LancaPagamentoDeAtividade({"atendcli", "AT-00000001/a0", "MATRIZ", "ACME", "ANA", "CAIXA"});
         },
     .Dados = {UmaAtividade},
     .Recebem = "recpag",
     .Fechada = true},
    {"Carne", [] { Navegacao.AbreDefinicaoCarne(); }},
    {"EditorDeModelos", [] { ImprimeFast({.Modelo = "parcelamento.fr3", .TituloPrincipal = "DESIGNREPORT"}); }},
    {.Nome = "Contrato",
     .Abre = [] { TTorvicContrato::AtivarContrato(LeSql("select max(recno) from cliente").Valor().Inteiro()); },
     .Fechada = true},
    {"ItemDeEstoque", [] { TEstoqueCadastro(1).Executa(); }},
    {"Parceiro", [] { TParceiro(0).Executa(); }, {}, "amigos"},
    {"Log", Saudado("Defina no Filtro", DoMenu("Log - Técnico"))},
    {"Etiqueta", [] { Navegacao.ConfigurarEtiqueta(); }},
    {"Email", [] { Navegacao.CriarEmail({.Mensagem = "Olá", .Cliente = "ACME"}); }, {}, "configgeral"},
    {"MensagensDoSistema", DoMenu("Sys Msg")},
};

/// ANA, her colleague RUI, and two overdue titles of each type.
class TTesteDeJanela : public TTesteDeCobranca, public testing::WithParamInterface<TJanela> {
protected:
    // The entry's own rows come last because some are drawn from the common ones: Visitas inserts
    // one appointment for each row of vendedor, and RUI has to be there by then.
    TTesteDeJanela() : TTesteDeCobranca(TEmpresas::SoMatriz) {
        using enum TTipoTitulo;
        PreencheNavegacao();
        TcDb->ArqCaptura.Parametros = BancoDeTeste("captura");
        for (const TTipoTitulo tipo :
             {Receber, Recebido, Pagar, Pago, Perdido, NaoPagar, ComissaoPagar, ComissaoPaga}) {
            TTitulo titulo{.Tipo = tipo, .Documento = "DC", .DataVencimento = HojeDoTeste - 10};
            // The comma keeps both assignments under the one condition. With a semicolon, open
            // titles would also get the paid amount of 100.
            if (EhQuitado(tipo)) titulo.DataPagamento = HojeDoTeste, titulo.ValorReal = 100;
            LancaBoleto(titulo), LancaBoleto(titulo);
        }
        // Runs before RUI is added, whose own row names the same sector, so he and the sellers
        // already there end up as colleagues in Vendas.
        Sql("update vendedor set setor='Vendas'");
        Sql("insert into vendedor (apelido,nome,setor,direitosenha) values ('RUI','RUI LIMA','Vendas','x')");
        // GoogleTest sets the parameter before it creates the fixture, so GetParam can already be
        // used in a constructor.
        for (const TSql& sql : GetParam().Dados) GravaSql(sql);
    }

    // Protected, since TBuscaDaMarca reads the printed documents and the raw jobs from it once the
    // window has been worked.
    TImpressorasDeTeste impressoras_;
};

}  // namespace torvic
