#pragma once

#include <compare>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

namespace torvic {

/// A calendar day, counted from 30/12/1899. Day 0, the default, means "no date".
class TData {
public:
    constexpr TData() = default;
    /// A day that does not exist gives no date.
    TData(int ano, int mes, int dia);

    static constexpr TData DeSerial(int dias) {
        TData data;
        data.dias_ = dias;
        return data;
    }
    /// From "2024-03-15", with a time behind it or not. Anything else, and a zero date, gives no date.
    static TData DeIso(std::string_view texto);
    /// From "15/03/2024" or "15/3/24" (the year 2024). Anything else gives no date.
    static TData DeBrasileiro(std::string_view texto);

    constexpr bool Vazia() const { return dias_ == 0; }
    constexpr int Serial() const { return dias_; }
    int Ano() const;
    int Mes() const;
    int Dia() const;
    /// 1 is Sunday and 7 is Saturday.
    int DiaDaSemana() const;
    /// Monday to Friday.
    bool DiaUtil() const { return DiaDaSemana() != 1 && DiaDaSemana() != 7; }
    /// The same day of another month, or that month's last day when it is shorter.
    TData MaisMeses(int meses) const;

    /// "2024-03-15"; empty for no date.
    std::string Iso() const;
    /// "15/03/2024"; empty for no date.
    std::string Brasileiro() const;

    friend constexpr auto operator<=>(TData, TData) = default;
    friend constexpr TData operator+(TData data, int dias) { return DeSerial(data.dias_ + dias); }
    friend constexpr TData operator-(TData data, int dias) { return DeSerial(data.dias_ - dias); }
    friend constexpr int operator-(TData a, TData b) { return a.dias_ - b.dias_; }

private:
    int dias_ = 0;
};

/// 28 to 31; 0 for a month that does not exist.
int UltimoDiaDoMes(int ano, int mes);

/// A time of day or a duration, to the second. A duration may be negative or above 24 hours.
class THora {
public:
    constexpr THora() = default;
    constexpr THora(int hora, int minuto, int segundo = 0) : segundos_(hora * 3600 + minuto * 60 + segundo) {}
    static constexpr THora DeSegundos(int segundos) { return {0, 0, segundos}; }
    /// From "9:05", "09:05:30" or "-100:00:00". A fraction of a second is dropped.
    static std::optional<THora> DeTexto(std::string_view texto);

    constexpr int EmSegundos() const { return segundos_; }
    constexpr int Hora() const { return segundos_ / 3600; }
    constexpr int Minuto() const { return segundos_ / 60 % 60; }
    constexpr int Segundo() const { return segundos_ % 60; }
    /// "09:05:30"
    std::string Texto() const;

    friend constexpr auto operator<=>(THora, THora) = default;

private:
    int segundos_ = 0;
};

struct TDataHora {
    TData Data;
    THora Hora;

    /// This computer's clock. The business date is the database server's, not this one.
    static TDataHora DoRelogio();
    /// From "2024-03-15 09:05:30"; the time may be missing. Anything else gives no date.
    static TDataHora DeIso(std::string_view texto);
    /// From "15/03/2024 09:05"; the time may be missing. Anything else gives no date.
    static TDataHora DeBrasileiro(std::string_view texto);

    constexpr bool Vazia() const { return Data.Vazia(); }
    TDataHora MaisSegundos(long long segundos) const;
    /// Empty for no date.
    std::string Iso() const;
    std::string Brasileiro() const;

    friend constexpr auto operator<=>(const TDataHora&, const TDataHora&) = default;
    /// The difference in seconds.
    friend constexpr long long operator-(TDataHora a, TDataHora b) {
        return 86400LL * (a.Data - b.Data) + a.Hora.EmSegundos() - b.Hora.EmSegundos();
    }
};

std::ostream& operator<<(std::ostream& saida, TData data);
std::ostream& operator<<(std::ostream& saida, THora hora);
std::ostream& operator<<(std::ostream& saida, TDataHora momento);

}  // namespace torvic
