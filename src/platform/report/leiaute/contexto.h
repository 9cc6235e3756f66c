#pragma once

#include <unordered_map>

#include "platform/report/leiaute/layout.h"

namespace torvic {

/// Three leaves of a payment book pass an A4 sheet by a hair, and must still share it.
inline constexpr double FolgaDaPagina = 0.3;
/// Less room than this is not worth starting a split band in.
inline constexpr double MenorPedaco = 8;

inline constexpr char SemLugar[] = "A faixa não cabe no tamanho do papel, tirados o cabeçalho, o rodapé e as margens";
QString DadosAusentes(const QString& nome);
QString CampoAusente(const QString& nome);

/// The names and running totals of one preparation of a layout.
class TContexto : public TAmbiente {
public:
    /// Stands for the number of pages in a text until that number is known.
    static constexpr QChar MarcaTotalPaginas{0xE000};

    explicit TContexto(const TLayout& layout);

    /// One of the variables that every layout has.
    static bool EhVariavelPropria(const QString& nome);

    /// Throws when the layout has no data of that name.
    TDados& Dados(const QString& nome) const;

    TDado Valor(const TExpressao& expressao) { return expressao ? Avalia(expressao.Raiz(), *this) : TDado(); }
    bool Vale(const TExpressao& condicao) { return !condicao || Valor(condicao).Verdadeiro(); }
    /// The rows of the detail's data, in the detail's order.
    std::vector<int> LinhasEmOrdem(const TDetalhe& detalhe);

    /// Restarts the totals that `faixas` print.
    void Zera(const TFaixas& faixas);
    /// Adds the current row of `dados` to every total over them.
    void Acumula(const TDados& dados);

    int Pagina = 0;
    int Linha = 0;
    /// While it is not known, `MarcaTotalPaginas` prints in its place.
    std::optional<int> TotalPaginas;
    /// The line of the template being worked on, which a fault is laid to.
    int LinhaDoModelo = 0;
    /// The data of the details being printed, outermost first.
    std::vector<TDados*> Abertos;
    /// The list that holds the band being drawn.
    const TFaixas* Imprimindo = nullptr;

private:
    struct TCampoAchado {
        TDados* Dados;
        int Coluna;
    };
    struct TTotal {
        const TNo* No;
        const TFaixas* Dono;
        const TDados* Dados;
        TMoeda Valor;
        int LinhaDoModelo;
    };

    TDado Nome(const TNo& no) override;
    TDado Total(const TNo& no) override;
    std::optional<TDado> Variavel(const QString& nome) const;
    void Registra(const TDetalhe& detalhe);
    void Registra(const TFaixas& faixas, const QString& dados);
    void Registra(const TNo& no, const TFaixas& faixas, const QString& dados);

    const TLayout& layout_;
    std::unordered_map<const TNo*, TCampoAchado> campos_;
    std::vector<TTotal> totais_;
};

}  // namespace torvic
