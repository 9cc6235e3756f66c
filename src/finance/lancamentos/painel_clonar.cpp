/*
 * Lets the user repeat the current title as a series of later ones. Opening the panel saves what
 * is being edited, refuses titles that cannot be cloned and resets most fields. Going ahead reads
 * the fields into a series, builds the clones in memory to check and confirm them, and then has
 * `ClonaTitulo` build them again and insert them. The panel keeps no title of its own: both steps
 * ask the desk for the current one.
 */
#include "finance/lancamentos/painel_clonar.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "core/checagens.h"
#include "core/conversao/numeros.h"
#include "core/conversao/valores.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

// Positions of the choices in `periodo_`. By month, `Serie` leaves `Dias` unset, which `ClonesDe`
// takes as whole months.
constexpr int PorMes = 0, PorDias = 1;

}  // namespace

TPainelClonar::TPainelClonar(TMesaDeContas& mesa) : TPainelDeContas(mesa, " Clonar Lançamento", "PnClonar") {
    painel_->Monta({
        qual_,
        Linha({{"Quantidade de Clones", EdQtde}, {"Acrescer juros a cada lançamento de (%)", EdJuros}, Mola()}),
        {"Texto que deve ser adicionado ao Histórico", EdCloneHistorico},
        Linha({{periodo_, 1}, {"Dias", EdDias}}),
        incrementarEmissao_,
        incrementarDocumento_,
    });
    painel_->Rodape()->Adiciona("&Siga", "siga", [this] { SigaClonarClick(); });
    painel_->Rodape()->AdicionaSaida();
    NomeiaTopicos({{EdQtde, "EdQtde"},
                   {EdJuros, "EdJuros"},
                   {EdCloneHistorico, "EdCloneHistorico"},
                   {EdDias, "EdDias"},
                   {incrementarEmissao_, "IncrementarEmissao"},
                   {incrementarDocumento_, "IncrementarDocumento"}});
    // Typing a number of days is enough to choose that period.
    EdDias->AoAlterar += [this] { periodo_->DefineIndice(PorDias); };
    mesa.Liga(TComando::Clonar, [this] { ClonarClick(); });
}

void TPainelClonar::ClonarClick() {
    // Comes first, so that the checks and the clones see the title as saved.
    mesa_.GravaEFicaNoTitulo();
    QWidget* const grade = &mesa_.Grade();
    Exige(!mesa_.RecPag().Vazio(), ", não existem registros para clonar !!!", grade);
    const TTitulo titulo = mesa_.TituloAtual();
    Exige(!titulo.EhDistribuidor() || TemDireito("cprclonardistribuidor"),
          ", você não tem direito a clonar lançamento do tipo DISTRIBUIDOR !!!", grade);
    // Nobody could save, or pay, its clones.
    Exige(titulo.ClienteConta != ContaInexistente,
          ", não é possível clonar o valor total da transação do cartão, escolha o próprio título !!!", grade);
    // `EhClone` looks for "-C" anywhere in the document, not just at the end.
    Exige(!EhClone(titulo),
          ", não é possível fazer clone de um clone, retire a informação do final do documento a partir do (-C) e "
          "volte a fazer a clonagem !!!",
          grade);
    // Seventeen characters plus "-C01" make 21, and the cut at 20 leaves "-C0": clones 1 to 9
    // would all have the same document.
    if (titulo.Documento.trimmed().size() > MaiorDocumentoClonavel &&
        !Pergunta({.Texto = ", Documento maior que 18 caracteres, a informação da numeração do clone não "
                            "ficará registrada confirma ?",
                   .ControleFoco = grade})) {
        return;
    }
    // They were meant for the title that was cloned before this one.
    for (TEdit* edit : std::initializer_list<TEdit*>{EdJuros, EdCloneHistorico, EdDias}) edit->Limpa();
    for (TCheck* opcao : {incrementarEmissao_, incrementarDocumento_}) opcao->Marca(false);
    // Has to follow the clearing of `EdDias`, whose change handler chooses days.
    periodo_->DefineIndice(PorMes);
    QStringList qual{titulo.Cliente, titulo.Documento + ", de " + EmMoeda(titulo.ValorPrevisto) + ", vencimento " +
                                         Texto(titulo.DataVencimento)};
    if (titulo.NoGrupo("RT-")) qual << "O rateio dele não vai com os clones: faça o de cada um.";
    qual_->setText(qual.join('\n'));
    // The quantity is not among the fields cleared above, so it keeps what it had.
    Mostra(EdQtde);
}

TSerieDeClones TPainelClonar::Serie() const {
    const auto inteiro = [](TEdit* edit, const QString& rotulo) {
        // Validates before converting, and a refusal points at the field.
        ValidaInteiro(edit->Texto(), rotulo, edit);
        return static_cast<int>(TextoParaInteiro(edit->Texto()));
    };
    TSerieDeClones serie{
        .Quantidade = inteiro(EdQtde, "O Valor da quantidade a Clonar"),
        .IncrementaEmissao = incrementarEmissao_->Marcado(),
        .IncrementaDocumento = incrementarDocumento_->Marcado(),
        .Numera = ConfigAtiva("financeironumerarclone"),
        .Historico = EdCloneHistorico->Texto(),
    };
    // Blank means no interest at all, and the clones repeat the title's value.
    if (!EdJuros->Vazio()) {
        ValidaValor(EdJuros->Texto(), "O Valor do Juros", EdJuros);
        serie.Juros = EdJuros->Valor();
        ExigeJuros(*serie.Juros, EdJuros);
    }
    // The days are validated only when that period is chosen, so a blank field does not get in the
    // way of a monthly series.
    if (periodo_->Indice() == PorDias) serie.Dias = inteiro(EdDias, "O Quantidade de Dias");
    return serie;
}

void TPainelClonar::SigaClonarClick() {
    const TSerieDeClones serie = Serie();
    // A rehearsal that writes nothing. `ClonaTitulo` makes its own clones from the locked row, so
    // these serve just for the checks and questions.
    const std::vector<TTitulo> clones = ClonesDe(mesa_.TituloAtual(), serie);
    TData ultimo;
    for (const TTitulo& clone : clones) {
        // Checked clone by clone, because interest compounds and is cut to centavos from one to
        // the next.
        Exige(clone.ValorPrevisto > 0, ", Valor Previsto Menor ou Igual a 0 !!! ", EdJuros);
        ultimo = std::max(ultimo, clone.DataVencimento);
    }
    // The server's date, so that a wrong clock on the workstation does not decide what is overdue.
    const TData hoje = DataServidor();
    ExigePrazo(ultimo, hoje, EdQtde);
    // Next year's are often made of a title of some months ago, and what fell due since was billed already.
    const auto vencidos = std::ranges::count_if(
        clones, [&](const TTitulo& clone) { return !clone.DataVencimento.Vazia() && clone.DataVencimento < hoje; });
    // A count above zero also means that `clones.front()` exists.
    if (vencidos > 0 && !Confirma(", os clones começam em " + Texto(clones.front().DataVencimento) +
                                  ", e já nascem vencidos: " + QString::number(vencidos) + ". Confirma ?"))
        FocoEAborta(EdQtde);
    // An empty date means no repeats and skips the question; a filled one implies that there are
    // clones.
    const TData repetido = UltimoCloneRepetido(clones);
    if (!repetido.Vazia() &&
        !Confirma(", [" + clones.front().Cliente + "] já tem os clones deste documento, até o vencimento de " +
                  Texto(repetido) + ". Deseja incluí-los outra vez ?"))
        FocoEAborta(EdQtde);
    const TCursorEspera espera;
    DataHoraServidor();
    // If this throws, `Fecha` is not reached and the panel stays open with its fields.
    ClonaTitulo(mesa_.TituloAtual(), serie);
    Fecha();
}

}  // namespace torvic
