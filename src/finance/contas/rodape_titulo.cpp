/*
 * Binds a strip of edit controls to the current title of `RecPag` and drives typing through them.
 * The constructor lays them out and then links lists, table labels and keys; their handlers read
 * the dataset and the view when they run, so that they follow the current title. `AplicaVisao` has
 * to run after construction and after a change of view, since the constructor does not set the
 * account's label for the view, the tint or whether the type of entry is enabled. Saving,
 * reloading and moving back to the grid go through `mesa_`.
 */
#include "finance/contas/rodape_titulo.h"

#include "common/chaves/interruptores.h"
#include "common/dialogs/f3.h"
#include "common/tabelas/rotulo_tabela.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "finance/titulos/nomes.h"
#include "reports/textos.h"

namespace torvic {

// `dados_` has to stay declared before the controls in the class: members are initialised in that
// order, and each control is built on it.
TRodapeTitulo::TRodapeTitulo(TMesaDeContas& mesa, TArqPr& arqPr, QWidget* botoes)
    : mesa_(mesa),
      arqPr_(arqPr),
      dados_(arqPr.RecPag),
      ECustoPrincipal(new TEdit(dados_, "custoprincipal", {.Maiusculas = true})),
      ECustoSecundario(new TEdit(dados_, "custosecundario", {.Maiusculas = true})),
      EformaPagamento(new TEdit(dados_, "formapagamento", {.Maiusculas = true})),
      EContaCorrente(new TEdit(dados_, "clienteconta", {.Maiusculas = true})),
      EHistorico(new TMemo(dados_, "historico", {.Linhas = 2})),
      ECheque(new TEdit(dados_, "numerodocumento")),
      ELancamento(new TCombo(dados_, "tipolancamento", {.Itens = Lancamento::Todos})) {
    // Makes a display field that neither keyboard nor mouse can focus, and keeps it in
    // `soLeitura_`, through which `MostraSoLeitura` later hides them all together.
    const auto dado = [this](const QString& rotulo, const QString& campo, int largura) {
        auto* edit = new TEdit(dados_, campo, {.Largura = largura, .SomenteLeitura = true});
        edit->setFocusPolicy(Qt::NoFocus);
        soLeitura_.push_back(edit);
        return TItem{rotulo, edit};
    };
    auto* moldura = new QVBoxLayout(this);
    moldura->setContentsMargins(Margem, Espaco, Margem, Espaco);
    moldura->addWidget(Coluna({
        Colunas(4, {{"Centro de Resultado", ECustoPrincipal},
                    {"Plano de Contas", ECustoSecundario},
                    {"Forma de Pagamento", EformaPagamento},
                    {"Conta Depósito", EContaCorrente}}),
        Colunas(2, {{"Histórico do Lançamento", EHistorico},
                    Colunas(2, {{"Chq / Crt / Bol / Banco / Agência", ECheque}, {"Tipo de Lançamento", ELancamento}})}),
        Fila({dado("Atualizado", "datahoraatualizado", 16),
              dado("Usuário", "operador", 12),
              dado("Registro", "recno", 8),
              dado(Variaveis.MoedaSimbolo + " Original", "valororiginal", 12),
              dado("Doc Relacional", "documentoauxiliar", 18),
              dado("Doc Ftp", "docftp", 12),
              Mola(),
              {botoes, 0}}),
    }));
    NomeiaTopicos({
        {ECustoPrincipal, "ECustoPrincipal"},
        {ECustoSecundario, "ECustoSecundario"},
        {EformaPagamento, "EformaPagamento"},
        {EContaCorrente, "EContaCorrente"},
        {EHistorico, "EHistorico"},
        {ECheque, "ECheque"},
        {ELancamento, "ELancamento"},
    });
    LigaListas();
    LigaTabelas();
    LigaTeclas();
    // Evaluated again at each change of state, since the same memo is open while a title is being
    // included and locked once it is saved, if the switch is on.
    dados_.AoMudarEstado += [this] { EHistorico->DefineSomenteLeitura(HistoricoIncremental()); };
}

void TRodapeTitulo::AplicaVisao() {
    const TVisao& visao = mesa_.Visao();
    RotuloDe(EContaCorrente)->setText(visao.RotuloConta());
    ELancamento->setEnabled(Concedido(visao.Direitos.TipoLancamento));
    const QColor cor = visao.Cor;
    // Takes a channel 92% of the way to white, in whole numbers: 0 gives 234, 100 gives 242 and
    // 255 stays 255.
    const auto clara = [](int canal) { return canal + (255 - canal) * 92 / 100; };
    QPalette paleta = palette();
    paleta.setColor(QPalette::Window, QColor(clara(cor.red()), clara(cor.green()), clara(cor.blue())));
    setPalette(paleta);
    setAutoFillBackground(true);
}

void TRodapeTitulo::MostraSoLeitura(bool mostra) {
    for (TEdit* edit : soLeitura_) edit->setVisible(mostra);
}

void TRodapeTitulo::LigaListas() {
    const auto lista = [this](const QString& tabela, const QString& coluna, TSql condicao, QWidget* proximo) {
        condicao.E({"coalesce(empresa,'') in (?,'')", dados_["empresa"].Texto()});
        return TComboF3{.Tabela = tabela,
                        .Coluna = coluna,
                        .Condicao = condicao,
                        .Distinto = true,
                        .Proximo = proximo,
                        .Linhas = 8};
    };
    // The lambdas below copy `lista` and `daNatureza`, which die with this method, and call them
    // on entering a field, so each list follows the company and the view of that moment.
    const auto daNatureza = [this] { return TSql("coalesce(ativo,'')<>'N'").E(mesa_.Visao().DaNatureza()); };
    ComboF3AoEntrar(ECustoPrincipal,
                    [=, this] { return lista("ccustop", "descricao", daNatureza(), ECustoSecundario); });
    AoEntrar(ECustoSecundario, [this] { SecundarioEntrada(); });
    ComboF3AoEntrar(ECustoSecundario, [=, this] {
        return lista("ccustos", "descricao", daNatureza().E(PlanosDoCentro(dados_["custoprincipal"].Texto())),
                     EformaPagamento);
    });
    ComboF3AoEntrar(EformaPagamento,
                    [=, this] { return lista("formapag", "descricao", "coalesce(ativo,'')<>'N'", EContaCorrente); });
    ComboF3AoEntrar(EContaCorrente,
                    [=, this] { return lista("conta", "clienteconta", "coalesce(ativa,'')<>'N'", EHistorico); });
}

void TRodapeTitulo::SecundarioEntrada() {
    if (dados_.Vazio() || dados_.SomenteLeitura) return;
    if (dados_["custoprincipal"].Vazio()) {
        // A warning only: the method goes on, and the history is still filled in below.
        mesa_.Janela().Status()->DefineTexto("Preencha o Centro de Resultado antes do Plano de Contas !!!");
    }
    const QString padrao = arqPr_.HistoricoPadrao();
    // Without a default, or with a history already there, the title must not be put in edit just
    // because the focus passed through.
    if (!dados_["historico"].Vazio() || padrao.isEmpty()) return;
    dados_.Edita();
    dados_["historico"] = padrao;
}

void TRodapeTitulo::LigaTabelas() {
    const struct {
        QWidget* Controle;
        const char* Tabela;
        const char* Direito;
        const char* Nome;
    } tabelas[] = {
        {ECustoPrincipal, "CentroResultados", "cprvercprincipal", "Centro de Resultado"},
        {ECustoSecundario, "ccustos", "cprvercsecundario", "Plano de Contas"},
        {EformaPagamento, "FormaPag", "formapagamentover", "Forma de Pagamento"},
        {EContaCorrente, "Conta", "cprverconta", "Conta Corrente"},
    };
    for (const auto& tabela : tabelas) {
        // `tabela` is copied, as the array ends with this method; the control's text and the
        // company are read only when the table is opened, so they are those of the title current
        // by then.
        LigaRotuloATabela(tabela.Controle, tabela.Nome, [this, tabela] {
            Navegacao.AbrirTabelaPorNome({.Tabela = tabela.Tabela,
                                          .Direito = tabela.Direito,
                                          .Posicao = TextoDoControle(tabela.Controle),
                                          .Empresa = dados_["empresa"].Texto(),
                                          .Controle = &mesa_.Grade()});
        });
    }
}

void TRodapeTitulo::LigaTeclas() {
    const auto conclui = [this] {
        mesa_.Grava();
        mesa_.Foca("cliente");
    };
    AoTeclar(ELancamento, Qt::Key_Return, conclui);
    // `AplicaVisao` may have disabled the type of entry, and then the title is saved from here
    // instead of the focus going to a field that cannot take it.
    AoTeclar(ECheque, Qt::Key_Return, [=, this] { ELancamento->isEnabled() ? Foco(ELancamento) : conclui(); });
    AoTeclar(EHistorico, Qt::Key_Return, [this] { Foco(ECheque); });
    AoTeclar(EHistorico, [this](const TTecla& tecla) {
        if (!tecla.Escreve() || !HistoricoIncremental() || dados_.Vazio() || dados_.SomenteLeitura) return false;
        ComplementaHistorico();
        return true;
    });
}

bool TRodapeTitulo::HistoricoIncremental() const {
    return ConfigAtiva("financeirohistoricoincremental") && !dados_.Incluindo();
}

void TRodapeTitulo::ComplementaHistorico() {
    dados_.Edita();
    // The title is saved before the dialog, which is told only table, column and `recno` and so
    // cannot see edits still in the dataset; the reload brings its text back.
    mesa_.GravaEFicaNoTitulo();
    if (TFrmComplementarMemo::Ativar("recpag", "historico", dados_.Recno(), "Complementar histórico do financeiro"))
        mesa_.Recarrega();
}

}  // namespace torvic
