/*
 * Turns what is typed or pasted into a masked date or time into readable text, and writes moments
 * back in the mask. The functions keep no state, but a year that they supply depends on today.
 * `TEdit` passes input through `ComSeparadores` or `DiaEHora` before inserting it, and reads the
 * field by `ComAno`, `ComHoraDoAno` and `ComMinutos`, in that order.
 */
#include "platform/widgets/controles/data_digitada.h"

#include <QRegularExpression>

#include "platform/hoje.h"
#include "platform/texto.h"

namespace torvic {

QString NaMascara(QString mascara, TDataHora momento) {
    if (momento.Vazia() && mascara.contains('/')) return {};
    // The longer forms go first: "99/99" would otherwise take the start of "99/99/9999" and leave
    // its year as nines.
    mascara.replace('0', '9').replace("99/99/9999", "dd/mm/yyyy").replace("99/99/99", "dd/mm/yy");
    mascara.replace("99/9999", "mm/yyyy").replace("99/99", "dd/mm");
    mascara.replace("99:99:99", "hh:nn:ss").replace("99:99", "hh:nn");
    // Only a mask without a bar comes here with an empty moment, and the day lent to it is not
    // written.
    if (momento.Vazia()) momento.Data = TData::DeSerial(1);
    return FormataData(mascara, momento);
}

bool DeDataOuHora(const QString& mascara) {
    static const QRegularExpression forma("^[09/: ]*[/:][09/: ]*$");
    return forma.match(mascara).hasMatch();
}

QString ComSeparadores(QString texto, const QString& mascara, int cursor) {
    static const QRegularExpression separador("[/: ]");
    if (texto.size() > 1) {
        static const QRegularExpression iso(R"(^\s*(\d{4})-(\d\d)-(\d\d))"), marca(R"((?<=\d)[-.,/: ]+(?=\d))");
        texto.replace(iso, R"(\3/\2/\1)");
        qsizetype lugar = cursor;
        for (auto achada = marca.match(texto); achada.hasMatch();
             achada = marca.match(texto, achada.capturedStart() + 1)) {
            // Each mark takes the mask's next one: "1.11.26" at cursor 0 of "99/99/9999" finds the
            // bars at 2 and 5 and becomes "1/11/26".
            lugar = mascara.indexOf(separador, lugar) + 1;
            if (lugar == 0) break;
            texto.replace(achada.capturedStart(), achada.capturedLength(), mascara[lugar - 1]);
        }
        return texto;
    }
    if (texto.isEmpty()) return texto;
    // Many Brazilian notebooks type the bar by AltGr+Q, and with AltGr still down 1 is ¹: 15/12 would be 15/02.
    if (const int algarismo = texto[0].digitValue(); algarismo >= 0) return QString::number(algarismo);
    const qsizetype proximo = mascara.indexOf(separador, cursor);
    // A mark counts only behind a digit's place, so a second bar in a row writes nothing.
    const bool aberto = cursor > 0 && !separador.match(mascara[cursor - 1]).hasMatch();
    return aberto && proximo >= 0 && !texto[0].isLetter() ? QString(mascara[proximo]) : QString();
}

int InicioDaHora(const QString& mascara) {
    return DeDataOuHora(mascara) ? static_cast<int>(mascara.indexOf(' ')) + 1 : 0;
}

QString ComAno(const QString& texto, int adiante) {
    static const QRegularExpression semAno(R"(^\s*(\d\d?)/(\d\d?)/?\s*$)");
    const auto partes = semAno.match(texto);
    if (!partes.hasMatch()) return texto;
    const TData meio = DiaDeHoje() + adiante;
    TData perto;
    // With `adiante` 0 on 20/12/2026, 05/01 is 349 days away in 2026 and 16 in 2027, which wins.
    for (const int ano : {meio.Ano(), meio.Ano() + 1, meio.Ano() - 1}) {
        const TData dia(ano, partes.captured(2).toInt(), partes.captured(1).toInt());
        if (!dia.Vazia() && (perto.Vazia() || std::abs(dia - meio) < std::abs(perto - meio))) perto = dia;
    }
    return perto.Vazia() ? texto : ParaQt(perto.Brasileiro());
}

QString DiaEHora(const QString& escrito, const QString& dia) {
    static const QRegularExpression forma(R"(^\s*(?:(\d\d?\D+\d\d?)\D+)?(\d\d?)\D*:(\d\d)?\s*$)"), marca(R"(\D+)");
    const auto partes = forma.match(escrito);
    if (!partes.hasMatch() || partes.captured(2).toInt() > 23) return {};
    const QString hoje = dia.isEmpty() ? ParaQt(DiaDeHoje().Brasileiro()) : dia;
    const QString escolhido = partes.captured(1).isEmpty() ? hoje : ComAno(partes.captured(1).replace(marca, "/"));
    // No colon is written, as in "29/12/2026 1430": the mask that takes this has its own.
    return escolhido + ' ' + partes.captured(2).rightJustified(2, '0') + partes.captured(3);
}

QString ComHoraDoAno(const QString& momento, bool brancoAposMes) {
    // Four digits pass only as hours 01 to 19 with minutes up to 59: 0915 is 09:15, while 2026
    // matches neither form and stays a year.
    static const QRegularExpression forma(R"(^(\d\d?/\d\d?)/(?|(0?[1-9]|1\d)([0-5]\d)|(\d|[01]\d|2[0-3])())$)");
    const auto partes = forma.match(momento);
    const QString hora = partes.captured(2), minuto = partes.captured(3);
    if (!partes.hasMatch() || (!brancoAposMes && hora.size() + minuto.size() < 4)) return momento;
    return ComAno(partes.captured(1)) + ' ' + hora.rightJustified(2, '0') + ':' + (minuto.isEmpty() ? "00" : minuto);
}

QString ComMinutos(const QString& momento) {
    // The year must have two digits or begin with 20, so "18/03/2410 00" is left as it is.
    static const QRegularExpression semMinutos(R"(/(20)?\d\d \d\d?$)");
    return momento.contains(semMinutos) ? momento + ":00" : momento;
}

}  // namespace torvic
