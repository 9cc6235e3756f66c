#pragma once

#include <array>

#include "finance/titulos/titulo.h"
#include "platform/report/documento.h"

/// The pre-printed payment book: the paper has the captions, and the program prints only the values.
namespace torvic {

/// In pixels at 96 per inch, from the page's top left corner.
struct TLugarNoCarne {
    int Left = 0;
    int Top = 0;
    int Width = 0;

    static constexpr int Altura = 17;
    QRect Caixa() const { return {Left, Top, Width, Altura}; }
    bool operator==(const TLugarNoCarne&) const = default;
};

/// This workstation's row of `configcarne`.
struct TConfigCarne {
    static constexpr int Folhas = 4;
    /// Client, address, issue date, due date, document, total and value.
    static constexpr int CamposPorFolha = 7;
    static constexpr int Campos = Folhas * CamposPorFolha;

    /// In millimetres.
    int PapelLargura = 0;
    TMoeda PapelAlt;
    /// Slip after slip.
    std::array<TLugarNoCarne, Campos> Lugares;

    /// "Valor 1"
    static QString NomeDoCampo(int campo);
    static TConfigCarne Le();
    /// Stamps `Atualizado`.
    void Grava() const;

    QSizeF Papel() const { return {double(PapelLargura), PapelAlt.Real()}; }
    QSize PapelEmPixels() const { return (Papel() / Px(1)).toSize(); }
    bool PapelValido() const;
    /// The first field that has no width or leaves the page; -1 when there is none.
    int CampoForaDaPagina() const;
    bool operator==(const TConfigCarne&) const = default;
};

struct TFolhaDeCarne {
    QString Cliente;
    QString Endereco;
    TData Emissao;
    TData Vencimento;
    QString Documento;
    TMoeda Valor;
};

/// The titles' slips, in order of due date.
std::vector<TFolhaDeCarne> FolhasDoCarne(std::vector<TTitulo> titulos);

struct TEstoqueMovimentoCarne {
    TConfigCarne Config;
    std::vector<TFolhaDeCarne> Folhas;

    /// Four slips a page, each with the total of them all.
    TDocumento Paginas() const;
    /// Shows the pages and waits.
    void Imprime() const;
};

}  // namespace torvic
