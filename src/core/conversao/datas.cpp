/*
 * Reads dates, times and durations from typed text and writes them back. The readers try the
 * strict parser first and then fall back on a repaired or a marker value, so callers must compare
 * with that value to notice bad text. The writers are put together from the small functions for
 * day, month and year, and the functions on combined text split it at its first blank.
 */
#include "core/conversao/datas.h"

#include <algorithm>

#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QString Dois(qint64 numero) {
    return ZerosEsquerda(numero, 2);
}

}  // namespace

TData TextoParaData(const QString& texto) {
    const TData lida = TData::DeBrasileiro(ParteData(Apara(texto)).toStdString());
    if (!lida.Vazia() || RemoveTexto(RemoveTexto(texto, "/"), ":").isEmpty()) return lida;

    // From here on the parts are taken by position from the untrimmed text: day at 0, month at 3,
    // year at 6.
    const auto numero = [&](int inicio, int tamanho) {
        return static_cast<int>(TextoParaInteiro(texto.mid(inicio, tamanho)));
    };
    // Four digits at 8 mean that the year stands two places further on, as in "15/03/  2024".
    const bool anoAdiante = numero(8, 4) >= 1000;
    int ano = numero(anoAdiante ? 8 : 6, 4);
    if (texto.size() == 8 || texto.mid(8, 1) == " ")
        ano = 2000 + static_cast<int>(InteiroDoTexto(texto.mid(6, 2)).value_or(-2000));
    // 31/02/2023 is tried as 31, 30, 29 and then 28, which fits. With the year further on, the day
    // is lowered by two at most.
    for (int recuo = 0; recuo <= (anoAdiante ? 2 : 3); ++recuo) {
        const int dia = numero(0, 2) - recuo;
        const int mes = numero(3, 2);
        if (ano >= 1 && dia >= 1 && dia <= UltimoDiaDoMes(ano, mes)) return {ano, mes, dia};
    }
    return DataIlegivel;
}

TDataHora TextoParaDataHora(const QString& texto) {
    const TDataHora lida = TDataHora::DeBrasileiro(texto.toStdString());
    // There is no test for blank text here, unlike in `TextoParaData`.
    return lida.Vazia() ? TDataHora{DataIlegivel, {12, 12}} : lida;
}

THora TextoParaHora(const QString& texto) {
    const THora lida = THora::DeTexto(texto.toStdString()).value_or(THora{});
    // 24:00 and negative times also become 00:00, which callers can't tell from a real midnight.
    return lida >= THora{} && lida < THora{24, 0} ? lida : THora{};
}

QString DataParaTexto(TData data) {
    return Texto(data);
}

QString DataHoraTexto(TDataHora momento) {
    return Texto(momento);
}

QString HoraTexto(THora hora) {
    return Texto(hora);
}

QString DataCurta(TData data) {
    return data.Vazia() ? QString() : Dia(data) + '/' + Mes(data) + '/' + AnoCurto(data);
}

QString DiaMesHora(TDataHora momento) {
    if (momento.Vazia()) return {};
    return QString("%1/%2 %3:%4")
        .arg(Dia(momento.Data), Mes(momento.Data))
        .arg(momento.Hora.Hora())
        .arg(momento.Hora.Minuto());
}

QString DataPorExtenso(TData data) {
    return data.Vazia() ? QString() : Dia(data) + " de " + NomeMes(data) + " de " + Ano(data);
}

QString Dia(TData data) {
    return Dois(data.Dia());
}

QString Mes(TData data) {
    return Dois(data.Mes());
}

QString Ano(TData data) {
    return (data.Ano() < 100 ? "20" : "") + QString::number(data.Ano());
}

QString AnoCurto(TData data) {
    // 2024 loses its first two digits; a year below 100 has no century to drop.
    return QString::number(data.Ano()).mid(data.Ano() < 100 ? 0 : 2, 2);
}

QString NomeDiaSemana(TData data) {
    constexpr const char* Nomes[] = {"Domingo", "Segunda", "Terça", "Quarta", "Quinta", "Sexta", "Sábado"};
    return Nomes[data.DiaDaSemana() - 1];
}

QString NomeMes(TData data) {
    constexpr const char* Nomes[] = {"Janeiro", "Fevereiro", "Março",    "Abril",   "Maio",     "Junho",
                                     "Julho",   "Agosto",    "Setembro", "Outubro", "Novembro", "Dezembro"};
    // The month is the index, so it must be 1 to 12; `DataPorExtenso` returns before this for an
    // empty date.
    return Nomes[data.Mes() - 1];
}

QString NormalizaSeparadorData(const QString& texto) {
    if (texto.contains('/')) return texto;
    for (const qsizetype posicao : {1, 2}) {
        if (posicao >= texto.size() || texto[posicao].isDigit()) continue;
        const QString separador = texto[posicao];
        // Just the first two separators change, so "5.3.2024 10.30" keeps the dot in its time.
        return SubstituiPrimeiro(separador, "/", SubstituiPrimeiro(separador, "/", texto));
    }
    return texto;
}

QString ParteData(const QString& dataHora) {
    return Apara(dataHora.section(' ', 0, 0));
}

QString ParteHora(const QString& dataHora) {
    return dataHora.section(' ', 1).left(6);
}

QString NormalizaDataHora(const QString& dataHora) {
    const QString data = DataParaTexto(TextoParaData(ParteData(dataHora)));
    // Nine characters are the blank and a full "09:05:00".
    return dataHora.contains(' ') ? data + dataHora.mid(dataHora.indexOf(' '), 9) : data;
}

QString CompletaHora(const QString& dataHora) {
    // Seconds don't count: "00:00:30" is cut to "00:00:", whose digits make zero, and so becomes
    // 00:01.
    return TextoParaInteiro(SoNumeros(ParteHora(dataHora))) == 0 ? ParteData(dataHora) + " 00:01" : dataHora;
}

bool HoraVazia(const QString& hora) {
    return Apara(hora.left(2)).isEmpty();
}

int HoraParaMinutos(const QString& hora) {
    const QString horas = Apara(hora.section(':', 0, 0));
    // The sign is read from the text, because the hours of "-00:15" are zero and would lose it.
    // Seven characters of hours keep the product within an int.
    const qint64 minutos = qAbs(TextoParaInteiro(horas.left(7))) * 60 + TextoParaInteiro(hora.section(':', 1).left(2));
    return static_cast<int>(horas.startsWith('-') ? -minutos : minutos);
}

QString MinutosParaHora(qint64 minutos) {
    // Both parts of a negative number are negative in C++, so each loses its sign: -75 gives -1
    // and -15, written "-01:15".
    return (minutos < 0 ? "-" : "") + Dois(qAbs(minutos / 60)) + ':' + Dois(qAbs(minutos % 60));
}

QString DuracaoTexto(qint64 segundos) {
    QString texto;
    // The tests look at the whole duration, not at the unit, so zeros in the middle stay: 86405 is
    // "01d 00h 00m 05s".
    if (segundos >= 86400) texto += Dois(segundos / 86400) + "d ";
    if (segundos >= 3600) texto += Dois(segundos / 3600 % 24) + "h ";
    if (segundos >= 60) texto += Dois(segundos / 60 % 60) + "m ";
    return texto + Dois(segundos % 60) + 's';
}

QString DuracaoRelogio(qint64 segundos) {
    QString texto;
    if (segundos >= 86400) texto += Dois(segundos / 86400) + '.';
    if (segundos >= 3600) texto += Dois(segundos / 3600 % 24) + ':';
    return texto + Dois(segundos / 60 % 60) + ':' + Dois(segundos % 60);
}

QString TempoDecorrido(TDataHora inicio) {
    return DuracaoRelogio(TDataHora::DoRelogio() - inicio);
}

QString IdadeTexto(TData inicio, TData fim) {
    const int dias = fim - inicio;
    if (dias <= 0) return {};
    if (dias < 30) return Dois(dias) + "d 00h 00m ";
    const QString anos = dias >= 365 ? Dois(dias / 365) + "a " : QString();
    // 400 days are one year and 35 days, so "01a 01m 05d ". The months can reach 12, as 364 days
    // give "12m 04d ".
    return anos + Dois(dias % 365 / 30) + "m " + Dois(dias % 365 % 30) + "d ";
}

int MesesEntreDatas(TData inicio, TData fim) {
    // Days don't matter: 31/01 to 01/02 counts 2 months, and November 2023 to February 2024 is 12
    // + 2 - 11 + 1 = 4.
    return std::max(0, 12 * (fim.Ano() - inicio.Ano()) + fim.Mes() - inicio.Mes() + 1);
}

}  // namespace torvic
