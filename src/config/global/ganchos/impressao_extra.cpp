// The report templates that a firm adds to the modules.

#include "common/chaves/direitos.h"
#include "config/global/dados/impressoes.h"
#include "config/global/ganchos/ganchos.h"
#include "core/conversao/textos.h"
#include "core/janelas/ajuda.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/consulta_digitada.h"
#include "db/acesso/datasets.h"
#include "platform/report/dados_banco.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/leiaute.h"
#include "reports/fichas.h"

namespace torvic {
namespace {

// These texts are what the column `modulo` receives. `DadosDoDesenho` compares that column with
// "Financeiro", so a change to that entry must be made there too.
const QStringList Modulos{"Oficina",
                          "Venda",
                          "Movimento Venda",
                          "Caixa",
                          "Etiquetas",
                          "Turnela",
                          "Expedição",
                          "Produção",
                          "Otica",
                          "Cadastro Cliente",
                          "Cadastro Fornecedor",
                          "Financeiro",
                          "Pet Clínica"};

// The grid, the memo and the buttons all work on the current row of `ImpressaoTipo`. The rules
// hang on the events of the dataset and not on the buttons, so a row is checked whichever command
// posts it.
class TPainelImpressaoExtra : public QWidget {
public:
    TPainelImpressaoExtra() {
        auto* descricao = new TMemo(ImpressaoTipo, "descricao", {.Linhas = 3});
        NomeiaTopicos({{grade_, "DbgTipoImpressao"}, {descricao, "DBMemo14"}});
        grade_->DefineLista("modulo", Modulos);
        ConfirmaEscNaInclusao(grade_, [this] {
            ImpressaoTipo.Cancela();
            grade_->SelecionaColuna(0);
        });
        ConfirmaTrocaDoNovo(ImpressaoTipo, "modulo");
        grade_->DefineProporcoes({17, 24, 20, 28, 11});
        setFocusProxy(grade_);
        AoTeclar(grade_, Qt::Key_Insert, [this] { IncluirClick(); });
        Encaixa(this, Coluna({Linha({Botao(
                                         "&Incluir", "incluir", [this] { IncluirClick(); }, "Incluir impressão"),
                                     Botao(
                                         "&Salvar", "gravar", [this] { ImpressaoTipo.Grava(); }, "Gravar impressão"),
                                     Botao(
                                         "Excluir", "excluir", [this] { ExcluirClick(); }, "Excluir impressão"),
                                     Botao(
                                         "Alterar design", "alterar", [this] { DesignClick(); },
                                         "Alterar design do formulário")}),
                              grade_,
                              {"Descrição", descricao}}));

        // A row can be added only while `IncluirClick` holds `incluindo_` at true; an insertion
        // that starts elsewhere is stopped here.
        ImpressaoTipo.AntesDeIncluir += [this] {
            if (!incluindo_) Aborta();
        };
        ImpressaoTipo.DepoisDeIncluir += [this] { ImpressaoTipo["ativo"] = "S"; };
        ImpressaoTipo.AntesDeGravar += [this] { ConfereLinha(); };
        ImpressaoTipo["modulo"].AoDigitar = ExigePickup;
        // Reading the table again would lose a row that is still being edited, so it is skipped
        // while the dataset is in edit.
        AoMostrar(this, [this] {
            if (!ImpressaoTipo.EmEdicao())
                LeSql(ImpressaoTipo, {.Tabela = "impressaotipo", .Ordem = "modulo,tituloformulario"});
        });
    }

    TDataset ImpressaoTipo;

private:
    // It gives back the entry of `Modulos` and not the typed text, so the column gets the spelling
    // of the list, which other code compares with. A text that matches no entry is refused.
    static TValor ExigePickup(const QString& texto) {
        const QString digitado = Apara(TiraCaracteres(texto));
        const auto modulo = std::ranges::find_if(Modulos, [&](const QString& nome) { return Iguais(nome, digitado); });
        Exige(modulo != Modulos.end(), " [" + texto +
                                           "] está incorreto, esse campo só pode ser alterado clicando e escolhendo "
                                           "entre as opções disponíveis !!!");
        return *modulo;
    }

    // The column is selected before the refusal, so that the user lands on the cell that the
    // message is about.
    void ExigeNaColuna(bool condicao, const QString& coluna, const QString& texto) {
        if (condicao) return;
        grade_->SelecionaColuna(coluna);
        Recusa(texto, grade_);
    }

    // A text made only of spaces counts as blank. The trimmed text is returned to the caller, but
    // the column itself is not changed.
    QString Preenchida(const QString& coluna, const QString& recusa) {
        const QString texto = ImpressaoTipo[coluna].Texto().trimmed();
        ExigeNaColuna(!texto.isEmpty(), coluna, recusa);
        return texto;
    }

    // Two refusals are kept apart: a blank column is caught by `Preenchida`, and a name that
    // `NomeDeFormulario` turns into an empty text is caught after it.
    QString Formulario() {
        const QString nome =
            NomeDeFormulario(Preenchida("nomeformulario", ", o nome do formulário deve ser preenchido !!!"));
        ExigeNaColuna(!nome.isEmpty(), "nomeformulario",
                      ", o nome do formulário deve ser só o nome de um arquivo, sem pasta e sem [..] !!!");
        return nome;
    }

    // This runs before a row is posted, and rewrites two columns in the form in which they are
    // kept: the form name as `Formulario` returns it, and `ativo` in upper case. An "s" is stored
    // as "S", while "x" or a blank is refused with the grid on that column.
    void ConfereLinha() {
        Preenchida("modulo", ", o nome do módulo deve ser preenchido !!!");
        Preenchida("tituloformulario", ", o título do formulário deve ser preenchido !!!");
        ImpressaoTipo["nomeformulario"] = Formulario();
        const QString ativo = ImpressaoTipo["ativo"].Texto().toUpper();
        ExigeNaColuna(ativo == "S" || ativo == "N", "ativo", ", Ativo tem que ser [ S ou N ] !!!");
        ImpressaoTipo["ativo"] = ativo;
    }

    void IncluirClick() {
        // The flag goes back to its former value on leaving, even when `Inclui` throws, so a
        // failed insertion does not leave the grid open to others.
        const QScopedValueRollback incluindo(incluindo_, true);
        ImpressaoTipo.Inclui();
        grade_->SelecionaColuna(0);
        Foco(grade_);
    }

    void ExcluirClick() {
        Exige(!ImpressaoTipo.Vazio(), ", Não existe nada para excluir, arquivo vazio !!!", grade_);
        if (Confirma(", Deseja excluir impressão [" + ImpressaoTipo["tituloformulario"].Texto() + "] ?"))
            ImpressaoTipo.Exclui();
        Foco(grade_);
    }

    /// A template of the accounts is also offered the records that it gets when printed.
    TDbFrp DadosDoDesenho(const TResultado& linhas) {
        if (ImpressaoTipo["modulo"].Texto() != "Financeiro") return {DadosDe(linhas)};
        // The first row is held inside the lambda. A statement typed by the user may not bring
        // these columns, and then an empty text is passed on instead of asking the row for a
        // column that it lacks.
        const auto primeiro = [titulo = linhas.Primeira()](const QString& coluna) {
            return titulo.Tem(coluna) ? titulo[coluna].Texto() : QString();
        };
        return TitulosComFichas(DadosDe(linhas), primeiro("cliente"), primeiro("empresa"));
    }

    void DesignClick() {
        // Posting comes first, so that the row passes `ConfereLinha` and the design opens with the
        // name and the statement that are stored.
        ImpressaoTipo.Grava();
        const QString sintaxe = Preenchida(
            "sintaxesql",
            ", a sintaxe do sql para abrir o arquivo para edição do fastreport não pode ficar em branco !!!");
        // "delete conta.* from conta" holds those words too.
        ExigeNaColuna(
            sintaxe.contains("* from", Qt::CaseInsensitive) && sintaxe.startsWith("select", Qt::CaseInsensitive),
            "sintaxesql", ", não encontrei (* from_ na sintaxe do sql verifique !!!");
        Exige(TemDireito("alterarfastreport"), ", você não tem direito a alterar formulários em FastReport !!!",
              grade_);
        TPedidoFast pedido{.Modelo = Formulario(), .TituloPrincipal = "DESIGNREPORT", .ControleFoco = grade_};
        // A statement that fails is reported, and the template is still worth opening.
        Protege([&] { pedido.Dados = DadosDoDesenho(LeConsultaDigitada(sintaxe)); });
        ImprimeFast(pedido);
    }

    TGrade* grade_ = new TGrade(ImpressaoTipo, {{"modulo", "Módulo"},
                                                {"tituloformulario", "Título"},
                                                {"nomeformulario", "Nome"},
                                                {"sintaxesql", "Sintaxe Sql"},
                                                {"ativo", "Ativo [S/N]"}});
    /// Only the command adds a row, and not Down on the last one.
    bool incluindo_ = false;
};

}  // namespace

QWidget* paineis::ImpressaoExtra(TContextoAjustes& contexto, const QString&) {
    auto* painel = new TPainelImpressaoExtra;
    // The dataset is a member of the panel, so this pointer is good only for as long as the panel
    // exists.
    contexto.Cadastro = {painel, &painel->ImpressaoTipo};
    return painel;
}

}  // namespace torvic
