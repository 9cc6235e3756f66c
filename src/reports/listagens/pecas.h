#pragma once

// What the generic listings are made of.

#include "reports/listagens.h"

namespace torvic::listagem {

/// The key of the listed rows in the layout.
inline const QString Linhas = "Linhas";

/// A page with the standard header, and with the credit line as its footer.
TLayout Pagina(const TTitulosListagem& titulos, QSizeF papel);

/// The footer that names the program.
TFaixa Credito(double largura);

/// A4 when the firm asks for it, else the current printer's paper.
QSizeF PapelConfigurado();

TElemento Rotulo(const QRectF& caixa, const QString& texto, const TEstilo& estilo);
TElemento Traco(QPointF de, QPointF ate, Qt::PenStyle estilo = Qt::SolidLine);
/// A field, across `largura`, in a band that grows with it and is left out while the field is empty.
TFaixa FaixaDeTexto(const QString& campo, double largura, float pontos,
                    TElemento::TTipo tipo = TElemento::TTipo::Texto);
/// The background of every second row; none unless the workstation asks for it.
QRgb CorAlternada();

/// The columns in use, placed side by side.
class TColunas {
public:
    TColunas(const std::vector<TColunaListagem>& colunas, double largura, float pontos);

    TFaixa Titulos() const;
    TFaixa Linha() const;
    /// Nothing for no sums.
    TFaixas Totais(const std::vector<TSomaListagem>& somas) const;
    /// Where the first `quantas` columns end.
    double Fim(std::size_t quantas) const;

private:
    struct TColuna : TColunaListagem {
        double Esquerda, Direita;
    };

    QRectF Caixa(const TColuna& coluna, double altura) const;
    void Separa(TFaixa& faixa) const;

    std::vector<TColuna> colunas_;
    double largura_;
    float pontos_;
};

}  // namespace torvic::listagem
