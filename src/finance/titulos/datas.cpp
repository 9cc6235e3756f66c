/*
 * Questions dates and percentages that look mistyped, and renews dates that a window proposed on
 * an earlier day. The functions that confirm return false on a refusal, while those that demand
 * turn it into `FocoEAborta` on the control at fault. `ConfirmaAno` is the common test, to which
 * due dates and payments add their own.
 */
#include "finance/titulos/datas.h"

#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/controles/edit.h"

namespace torvic {

bool ConfirmaAno(TData data, TData hoje, const QString& qual, bool digitada) {
    constexpr int DiasPerto = 60;
    // In January and December a difference of one year passes: in December 2026, a date of 2027 is
    // accepted and one of 2028 is questioned. In June, 2027 is questioned too.
    const bool virada = hoje.Mes() == 1 || hoje.Mes() == 12;
    if (data.Vazia()) return true;
    if (std::abs(data.Ano() - hoje.Ano()) > (virada ? 1 : 0))
        return ConfirmaEntreCampos(", O Ano da data " + qual + " está diferente do ano atual. Confirma ?");
    // Moves the date twelve months on and sees whether it lands within 60 days of `hoje`. On
    // 20/12/2026, 15/01/2026 becomes 15/01/2027, only 26 days away, so it is questioned.
    return !digitada || std::abs(data.MaisMeses(12) - hoje) > DiasPerto ||
           ConfirmaEntreCampos(", a data " + qual + " é " + Texto(data) + ", de cerca de um ano atrás. Confirma ?");
}

bool VenceuHaMeses(TData data, TData hoje) {
    constexpr int DiasRecentes = 120;
    // Exactly 120 days still counts as recent, and an empty date is never old.
    return !data.Vazia() && hoje - data > DiasRecentes;
}

bool ConfirmaVencimento(TData data, TData hoje) {
    // An old date gets only the question below, which states its age, so the user is not asked
    // twice about it.
    if (!VenceuHaMeses(data, hoje)) return ConfirmaAno(data, hoje, "de vencimento");
    return ConfirmaEntreCampos(", o vencimento é " + Texto(data) + ", há " + QString::number(hoje - data) +
                               " dias. Confirma ?");
}

bool ConfirmaPagamento(TData data, TData hoje) {
    // A refusal about the year ends it there, without the second question.
    return ConfirmaAno(data, hoje, "do Pagamento") && ConfirmaDiaFuturo(data, hoje);
}

bool ConfirmaDiaFuturo(TData data, TData hoje) {
    return data <= hoje ||
           ConfirmaEntreCampos(", a Data do Pagamento está maior que a data de hoje, isto está correto ?", "Alerta");
}

TData DataQueParece(TMoeda valor, TData hoje) {
    constexpr int DiasPerto = 60;
    // Runs from the oldest day to the newest, so the earliest match wins.
    for (TData data = hoje - DiasPerto; data <= hoje + DiasPerto; data = data + 1) {
        // For 29/12/2026 the value may read 29122026, 2912 or 291226. A leading zero drops out in
        // the conversion, so 05/01 is matched by 501.
        const QString dia = Texto(data).remove('/'), semAno = dia.left(4);
        if (valor == dia.toInt() || valor == semAno.toInt() || valor == (semAno + dia.right(2)).toInt()) return data;
    }
    return {};
}

void ExigeAno(TData data, TData hoje, const QString& qual, QWidget* controle) {
    if (!ConfirmaAno(data, hoje, qual)) FocoEAborta(controle);
}

void ExigePrazo(TData ultimo, TData hoje, QWidget* controle) {
    constexpr int MesesUsuais = 60;
    if (ultimo <= hoje.MaisMeses(MesesUsuais)) return;
    if (!Confirma(", o último vencimento fica em " + Texto(ultimo) + ". Confirma ?")) FocoEAborta(controle);
}

void ExigeJuros(TMoeda percentual, QWidget* controle) {
    constexpr int PercentualUsual = 10;
    if (percentual <= PercentualUsual) return;
    if (!Confirma(", confirma os juros de " + Texto(percentual) + "% ?")) FocoEAborta(controle);
}

void RenovaDatas(const QWidget& area, TData& hoje) {
    // `hoje` is renewed at once, even if no field turns out to hold the old day, so the next click
    // does not stop here again.
    const TData anterior = std::exchange(hoje, DataServidor());
    if (hoje == anterior) return;
    bool renovou = false;
    TEditData* primeira = nullptr;
    for (QLineEdit* edit : area.findChildren<QLineEdit*>()) {
        auto* data = dynamic_cast<TEditData*>(edit);
        // A field whose date is no longer the proposed one was changed by the user and is left
        // alone.
        if (!data || data->Data() != anterior) continue;
        data->DefineData(hoje);
        renovou = true;
        // One on another page cannot take the focus.
        if (!primeira && data->isVisible()) primeira = data;
    }
    // With nothing replaced, the button's work goes on without a message.
    if (!renovou) return;
    Recusa(
        ", as datas propostas eram de " + Texto(anterior) + " e passaram a ser de hoje: confira e clique de novo !!!",
        primeira);
}

}  // namespace torvic
