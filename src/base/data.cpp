/*
 * Keeps a date as a count of days from a fixed origin and a time as a count of seconds, and
 * converts both from and to ISO and Brazilian text. Reading goes through `Numeros`, which splits
 * the digits, and then the `TData` constructor, which checks the calendar. Bad text raises no
 * error: dates come back empty and times as no value. `ComHora` joins the two readers for a
 * moment, and is handed the date format as a function.
 */
#include "base/data.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <ctime>
#include <ostream>

#include "base/digitos.h"

namespace torvic {
namespace {

namespace chrono = std::chrono;

// Serial 1 is 31/12/1899 and serial 2 is 01/01/1900; earlier dates are negative.
constexpr chrono::sys_days Origem = chrono::year{1899} / 12 / 30;
constexpr int SegundosDoDia = 86400;

chrono::year_month_day Civil(int serial) {
    return Origem + chrono::days{serial};
}

/// Two or three numbers of up to four digits between separators; a missing third one is -1.
std::optional<std::array<int, 3>> Numeros(std::string_view texto, char separador) {
    std::array<int, 3> numeros{-1, -1, -1};
    for (int& numero : numeros) {
        const auto fim = texto.find(separador);
        const std::string_view parte = texto.substr(0, fim);
        if (!TodoDigitos(parte) || parte.size() > 4) return {};
        numero = static_cast<int>(*LeInteiro(parte));
        // The last part has been read. One number alone is refused: "18:30" gives 18, 30 and -1,
        // but "18" gives nothing.
        if (fim == texto.npos) return numeros[1] < 0 ? std::nullopt : std::optional(numeros);
        texto.remove_prefix(fim + 1);
    }
    // Reached when a separator still follows the third number.
    return {};
}

TDataHora ComHora(std::string_view texto, TData (*leData)(std::string_view)) {
    texto = Aparado(texto);
    const auto branco = texto.find(' ');
    const TData data = leData(texto.substr(0, branco));
    const auto hora = branco == texto.npos ? THora{} : THora::DeTexto(texto.substr(branco));
    // A `THora` may be negative or longer than a day, but the hour of a moment may not: "24:00"
    // makes the whole moment empty. A date without an hour means midnight.
    if (data.Vazia() || !hora || *hora < THora{} || hora->EmSegundos() >= SegundosDoDia) return {};
    return {data, *hora};
}

}  // namespace

int UltimoDiaDoMes(int ano, int mes) {
    // The 0 makes the constructor of `TData` refuse every day of a month that does not exist.
    if (mes < 1 || mes > 12) return 0;
    return static_cast<int>(unsigned{(chrono::year{ano} / mes / chrono::last).day()});
}

TData::TData(int ano, int mes, int dia) {
    // Leaves `dias_` at its default for a date that does not exist, such as 30/02 or the
    // database's 0000-00-00.
    if (ano < 1 || ano > 9999 || dia < 1 || dia > UltimoDiaDoMes(ano, mes)) return;
    dias_ = static_cast<int>((chrono::sys_days{chrono::year{ano} / mes / dia} - Origem).count());
}

TData TData::DeIso(std::string_view texto) {
    // Cuts off an hour after the date. A missing day arrives as -1, which the constructor refuses.
    const auto numeros = Numeros(texto.substr(0, texto.find_first_of(" T")), '-');
    return numeros ? TData((*numeros)[0], (*numeros)[1], (*numeros)[2]) : TData{};
}

TData TData::DeBrasileiro(std::string_view texto) {
    texto = Aparado(texto);
    const auto numeros = Numeros(texto, '/');
    if (!numeros || (*numeros)[2] < 0) return {};
    const auto [dia, mes, ano] = *numeros;
    const auto digitosDoAno = texto.size() - texto.rfind('/') - 1;
    // Two digits mean this century, so "5/3/24" is 05/03/2024. Four are taken literally, and one
    // or three are too doubtful to accept.
    if (digitosDoAno == 1 || digitosDoAno == 3) return {};
    return {digitosDoAno <= 2 ? 2000 + ano : ano, mes, dia};
}

int TData::Ano() const {
    return int{Civil(dias_).year()};
}

int TData::Mes() const {
    return static_cast<int>(unsigned{Civil(dias_).month()});
}

int TData::Dia() const {
    return static_cast<int>(unsigned{Civil(dias_).day()});
}

int TData::DiaDaSemana() const {
    // Sunday is 1 and Saturday is 7.
    return static_cast<int>(chrono::weekday{Origem + chrono::days{dias_}}.c_encoding()) + 1;
}

TData TData::MaisMeses(int meses) const {
    // Counts months from year 0, with January as 0. 31/01/2024 plus 1 gives 24289, which is year
    // 2024, month 2, and the day drops from 31 to 29. The lost days do not return, so add two
    // months to the first date rather than one month twice.
    const int total = Ano() * 12 + Mes() - 1 + meses;
    const int ano = total / 12;
    const int mes = total % 12 + 1;
    return {ano, mes, std::min(Dia(), UltimoDiaDoMes(ano, mes))};
}

std::string TData::Iso() const {
    if (Vazia()) return {};
    return ZerosAEsquerda(Ano(), 4) + '-' + ZerosAEsquerda(Mes(), 2) + '-' + ZerosAEsquerda(Dia(), 2);
}

std::string TData::Brasileiro() const {
    if (Vazia()) return {};
    return ZerosAEsquerda(Dia(), 2) + '/' + ZerosAEsquerda(Mes(), 2) + '/' + ZerosAEsquerda(Ano(), 4);
}

std::optional<THora> THora::DeTexto(std::string_view texto) {
    texto = Aparado(texto);
    const bool negativa = texto.starts_with('-');
    if (negativa) texto.remove_prefix(1);
    const auto numeros = Numeros(texto.substr(0, texto.find('.')), ':');
    // The missing seconds, -1, pass this test and become 0 below. The hours have no such limit, so
    // "100:30" is a valid length of time.
    if (!numeros || (*numeros)[1] > 59 || (*numeros)[2] > 59) return {};
    const THora hora((*numeros)[0], (*numeros)[1], std::max((*numeros)[2], 0));
    // The sign applies to the total: "-01:30" is -5400 seconds, not -1 hour plus 30 minutes.
    return negativa ? DeSegundos(-hora.segundos_) : hora;
}

std::string THora::Texto() const {
    if (segundos_ < 0) return '-' + DeSegundos(-segundos_).Texto();
    return ZerosAEsquerda(Hora(), 2) + ':' + ZerosAEsquerda(Minuto(), 2) + ':' + ZerosAEsquerda(Segundo(), 2);
}

TDataHora TDataHora::DoRelogio() {
    const std::time_t agora = std::time(nullptr);
    // This is the clock of this computer, in its own time zone.
    std::tm local{};
    localtime_r(&agora, &local);
    return {{local.tm_year + 1900, local.tm_mon + 1, local.tm_mday}, {local.tm_hour, local.tm_min, local.tm_sec}};
}

TDataHora TDataHora::DeIso(std::string_view texto) {
    return ComHora(texto, TData::DeIso);
}

TDataHora TDataHora::DeBrasileiro(std::string_view texto) {
    return ComHora(texto, TData::DeBrasileiro);
}

TDataHora TDataHora::MaisSegundos(long long segundos) const {
    const chrono::seconds total{Hora.EmSegundos() + segundos};
    // Rounds down, not towards zero, so that the rest is always from 0 to 86399. 00:10 less 3600
    // seconds is -3000, which gives the day before and 83400 seconds, 23:10.
    const auto dias = chrono::floor<chrono::days>(total);
    return {Data + static_cast<int>(dias.count()), THora::DeSegundos(static_cast<int>((total - dias).count()))};
}

std::string TDataHora::Iso() const {
    return Vazia() ? std::string{} : Data.Iso() + ' ' + Hora.Texto();
}

std::string TDataHora::Brasileiro() const {
    return Vazia() ? std::string{} : Data.Brasileiro() + ' ' + Hora.Texto();
}

// Streams get the ISO form, and an empty date writes nothing.
std::ostream& operator<<(std::ostream& saida, TData data) {
    return saida << data.Iso();
}

std::ostream& operator<<(std::ostream& saida, THora hora) {
    return saida << hora.Texto();
}

std::ostream& operator<<(std::ostream& saida, TDataHora momento) {
    return saida << momento.Iso();
}

}  // namespace torvic
