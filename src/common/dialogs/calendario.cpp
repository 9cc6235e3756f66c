/*
 * Lets the user pick a day and puts it, with a fitting time, into an edit or a field. Within the
 * window the calendar's selected date is the state that counts: the month buttons, the year box
 * and the typed text change it, and `Acompanha` then brings the others into line. Selecting the
 * day that is already selected raises no signal, which is what ends the round of updates. The
 * functions after the class choose the time and write the result, and they write nothing when the
 * user gives up.
 */
#include "common/dialogs/calendario.h"

#include <QButtonGroup>
#include <QCalendarWidget>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QSpinBox>
#include <QTextCharFormat>

#include "common/dialogs/apoio.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/hoje.h"
#include "platform/texto.h"
#include "platform/widgets/controles/dia_por_vir.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/controles/hora_do_dia.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

class TCalendario : public TForm {
public:
    TCalendario(TData hoje, const QVariant& adiante) : TForm("Calendário", "Calendario") {
        const QString dica = "Duplo Click Transfere Data";
        dias_->setToolTip(dica);
        dias_->setNavigationBarVisible(false);
        dias_->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        dias_->setFirstDayOfWeek(Qt::Sunday);
        dias_->setMinimumSize(270, 220);
        QTextCharFormat folga;
        folga.setForeground(Cores::Vermelho);
        for (const Qt::DayOfWeek dia : {Qt::Saturday, Qt::Sunday}) dias_->setWeekdayTextFormat(dia, folga);
        dias_->setDateRange({1900, 1, 1}, {3000, 12, 31});
        dias_->setSelectedDate(ParaQt(hoje));
        AnoCalendario->setObjectName("AnoCalendario");
        AnoCalendario->setRange(1900, 3000);
        AnoCalendario->setAlignment(Qt::AlignCenter);
        AnoCalendario->setFocusPolicy(Qt::NoFocus);
        DefineFonte(AnoCalendario, true, 11);
        // Qt would read 5/1 as the 51st, and 05/01/27 as a day of the year 27.
        dias_->setDateEditEnabled(false);
        digitada_->setFocusPolicy(Qt::ClickFocus);
        digitada_->setProperty(DiasAdiante, adiante);
        digitada_->AoAlterar += [this] {
            // While the user types, the selection follows the text, and the flag keeps `Acompanha`
            // from rewriting that text under the cursor. It is restored on leaving the handler. A
            // text that is not yet a date leaves the selection alone.
            const QScopedValueRollback digitando(digitando_, true);
            if (const QDate data = Digitada(); data.isValid()) dias_->setSelectedDate(data);
        };

        const QStringList nomes = QString("JAN FEV MAR ABR MAI JUN JUL AGO SET OUT NOV DEZ").split(' ');
        TItens botoes;
        for (int i = 0; i < 12; ++i) {
            // The grid is filled row by row with two columns, so i = 0 gives 1, i = 1 gives 7 and
            // i = 2 gives 2: January to June on the left, July to December on the right.
            const int mes = i / 2 + i % 2 * 6 + 1;  // down the columns
            QPushButton* botao = Botao(
                nomes[mes - 1], {}, [this, mes] { MudaMes(AnoCalendario->value(), mes); }, dica);
            botao->setFocusPolicy(Qt::NoFocus);
            botao->setCheckable(true);
            botao->setFixedWidth(62);
            AoDuploClique(botao, [this] { Escolhe(); });
            meses_->addButton(botao, mes);
            botoes.emplace_back(botao);
        }
        Monta({Linha({dias_, {Coluna({digitada_, AnoCalendario, Colunas(2, botoes)}), 0}})});
        Rodape()->Adiciona("&Siga", "siga", [this] { Escolhe(); });
        Rodape()->AdicionaSaida();

        // The first day was selected before the signals were connected, so the other controls have
        // to be filled in by hand once.
        Acompanha();
        Conecta(dias_, &QCalendarWidget::selectionChanged, [this] { Acompanha(); });
        // Turning the page moves the selected day along with it, so a day typed alone falls in the
        // month that the user sees.
        Conecta(dias_, &QCalendarWidget::currentPageChanged, [this](int ano, int mes) { MudaMes(ano, mes); });
        Conecta(dias_, &QCalendarWidget::activated, [this] { Escolhe(); });
        Conecta(AnoCalendario, &QSpinBox::valueChanged, [this](int ano) { MudaMes(ano, Data().Mes()); });
        adjustSize();
    }

    TData Data() const { return DeQt(dias_->selectedDate()); }

protected:
    bool Teclou(const TTecla& tecla) override {
        if (tecla == Qt::Key_Escape) {
            close();
        } else if (tecla.Controle == digitada_ && tecla == Qt::Key_Return) {
            Escolhe();
        } else if (tecla.Controle != digitada_ && tecla.Escreve() && tecla.Texto[0].isDigit()) {
            // A digit typed elsewhere in the window starts the typed date. Moving the focus alone
            // would lose it, so the same key press is sent on to the edit.
            Foco(digitada_);
            QKeyEvent digito(QEvent::KeyPress, tecla.Codigo, tecla.Modificadores, tecla.Texto);
            QCoreApplication::sendEvent(digitada_, &digito);
        } else {
            return false;
        }
        return true;
    }

private:
    /// A day alone is of the month on show.
    QDate Digitada() const {
        const QString texto = digitada_->Texto();
        // With March 2024 on show, "5" is 5 March 2024. An empty text gives day 0, and "31" in
        // April does not exist either; both yield an invalid date.
        if (texto.size() <= 2) return {Data().Ano(), Data().Mes(), texto.toInt()};
        return ParaQt(TDataHora::DeBrasileiro(texto.toStdString()).Data);
    }

    void Escolhe() {
        // An impossible text leaves the selection on an earlier day, which the user did not ask
        // for. Comparing the two keeps that day from being accepted in silence.
        Exige(Digitada() == dias_->selectedDate(), ", a data [" + digitada_->Texto() + "] não existe !!!", digitada_);
        accept();
    }

    void MudaMes(int ano, int mes) {
        // The day is cut to the length of the new month, since 31 January moved to February 2023
        // would be no date; it becomes the 28th.
        dias_->setSelectedDate({ano, mes, std::min(Data().Dia(), UltimoDiaDoMes(ano, mes))});
    }

    void Acompanha() {
        if (!digitando_) digitada_->DefineTexto(ParaQt(Data().Brasileiro()));
        AnoCalendario->setValue(Data().Ano());
        for (int mes = 1; mes <= 12; ++mes) {
            const bool escolhido = mes == Data().Mes();
            // Checking one button is enough: the group is exclusive, as a QButtonGroup is by
            // default, and releases the one before.
            if (escolhido) meses_->button(mes)->setChecked(true);
            DefineCor(meses_->button(mes), escolhido ? Cores::Solida : QColor(), escolhido ? Cores::Branco : QColor());
        }
    }

    QCalendarWidget* const dias_ = new QCalendarWidget;
    TEdit* const digitada_ = new TEdit({.Mascara = "99/99/9999"});
    bool digitando_ = false;
    QSpinBox* const AnoCalendario = new QSpinBox;
    QButtonGroup* const meses_ = new QButtonGroup(this);
};

/// The day picked, at the time of `atual`, else at that of the edit's `HoraDoDia`, else at the present hour and minute;
/// no date when the user gave up.
TDataHora Escolhe(const QWidget* junto, TDataHora atual) {
    const TDataHora agora = DataHoraServidor();
    TCalendario janela(agora.Data, junto ? junto->property(DiasAdiante) : QVariant());
    if (junto) PosicionaSob(janela, *junto);
    if (!janela.Executa()) return {};
    if (!atual.Vazia()) return {janela.Data(), atual.Hora};
    // Validity decides and not the value, because a `HoraDoDia` of 0 is a real setting, midnight.
    // Without the property the present time is used, with its seconds dropped.
    const QVariant hora = junto ? junto->property(HoraDoDia) : QVariant();
    return {janela.Data(),
            hora.isValid() ? THora::DeSegundos(hora.toInt()) : THora(agora.Hora.Hora(), agora.Hora.Minuto())};
}

}  // namespace

void AbreCalendario(QLineEdit* edit) {
    Foco(edit);
    const TDataHora atual = TDataHora::DeBrasileiro(edit->text().toStdString());
    const TDataHora momento = Escolhe(edit, atual);
    if (momento.Vazia()) return;
    // The part before the first space is the date: "05/01/27" has 8 characters and asks for a
    // short year, "05/01/2027" has 10.
    const bool anoCurto = !edit->inputMask().isEmpty() && edit->displayText().section(' ', 0, 0).size() == 8;
    // The time is written only if the edit's text has a colon, and with seconds only if the
    // earlier time had some that were not zero.
    const QString formato = QString(anoCurto ? "dd/mm/yy" : "dd/mm/yyyy") +
                            (edit->text().contains(':') ? atual.Hora.Segundo() ? " hh:nn:ss" : " hh:nn" : "");
    DefineTextoDoControle(edit, FormataData(formato, momento));
    // Announces the pick as a change. A plain QLineEdit has no such event, hence the cast.
    if (auto* nosso = dynamic_cast<TEdit*>(edit)) nosso->AoAlterar();
}

void ContaDiasInteiros(TEdit* inicio, TEdit* fim, TDias dias) {
    inicio->ComecaPeriodoAte(fim, dias);
    // A day picked for the start begins at midnight, while one picked for the end gets the last
    // minute of the day, so a period of one day is not empty.
    inicio->setProperty(HoraDoDia, 0);
    TerminaComODia(fim);
}

void TerminaComODia(QLineEdit* prazo) {
    // Kept in seconds since midnight, as `Escolhe` reads it back: 23:59 is 86340.
    prazo->setProperty(HoraDoDia, THora(23, 59).EmSegundos());
}

void AbreCalendario(TCampo& campo, QWidget* junto) {
    const TDataHora momento = Escolhe(junto, campo.DataHora());
    if (momento.Vazia()) return;
    // The field's type decides whether the time is kept. The row goes into edit only here, after a
    // day was picked, so giving up leaves it untouched.
    AtribuiEscolha(campo, campo.Tipo() == TTipoValor::DataHora ? TValor(momento) : TValor(momento.Data));
}

void InstalaCalendario() {
    // The hook gets the edit itself, so the calendar opens under the control that asked for it.
    TEditData::Calendario = [](TEditData& edit) { AbreCalendario(&edit); };
    DiaDeHoje = [] { return Variaveis.DataHoje; };
}

}  // namespace torvic
