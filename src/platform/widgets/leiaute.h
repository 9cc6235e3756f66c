#pragma once

#include <QGroupBox>
#include <QLabel>
#include <QSplitter>
#include <QTabWidget>

#include <vector>

/// Windows are described by nesting these calls. The tab order is the order in which the controls are written.
///
///     Grupo("Endereço", {Linha({{"Rua", Rua, 3}, {"Número", Numero}}),
///                        Linha({{"Cidade", Cidade}, {"UF", Uf, 0}, Mola()})})
namespace torvic {

/// One place of a row or column: a control, with or without a caption above it.
struct TItem {
    /// Takes a share of the spare room, except for buttons, check boxes, labels and controls of fixed width.
    static constexpr int PesoNatural = -1;

    /// `peso` is the item's share of the spare room; with 0 it keeps its own size.
    TItem(QWidget* controle, int peso = PesoNatural) : Controle(controle), Peso(peso) {}
    TItem(const QString& rotulo, QWidget* controle, int peso = PesoNatural);

    QWidget* Controle;
    int Peso;
};

using TItens = std::vector<TItem>;

/// Side by side.
QWidget* Linha(const TItens& itens);
/// A `Linha` that goes on in further lines when the window is too narrow for it.
QWidget* Fila(const TItens& itens);
/// One under the other. Grids, memos and tabs take the spare height.
QWidget* Coluna(const TItens& itens);
/// A `Coluna` in a titled frame.
QGroupBox* Grupo(const QString& titulo, const TItens& itens);
/// Rows of `colunas` equally wide places.
QWidget* Colunas(int colunas, const TItens& itens);
/// Makes `conteudo` fill a widget that has no layout yet.
void Encaixa(QWidget* moldura, QWidget* conteudo);
/// Empty room in a `Linha`.
TItem Mola(int peso = 1);

struct TAba {
    QString Titulo;
    QWidget* Conteudo;
};
QTabWidget* Abas(const std::vector<TAba>& abas = {});
/// Has the text selected of the field to which Qt goes on a page that is turned to, or 600 typed over 500 would be
/// 500600. `Abas` does so by itself.
void SelecionaAoVirar(QTabWidget* abas);
/// Adds a page with the usual margins and returns its index.
int AdicionaAba(QTabWidget* abas, const QString& titulo, QWidget* conteudo);

/// Parts with a bar between them that the user may drag.
QSplitter* Divisao(Qt::Orientation orientacao, const TItens& itens);

/// A label of plain text: what it is given is never read as HTML.
QLabel* Legenda(const QString& texto = {});
/// A `Legenda` of that colour and, when `pontos` is above 0, size.
QLabel* Letreiro(const QString& texto, const QColor& cor, int pontos = 0, bool negrito = false);
/// One that ends in "…" rather than widen the window, and then has the whole text as its hint. It can be copied.
QLabel* LegendaElastica(bool negrito = false, int pontos = 0);
/// A remark in small grey letters.
QLabel* Nota(const QString& texto = {});
/// An icon, centred in its place.
QLabel* Figura(const QString& icone, int lado);
/// A heading: bold white letters on the theme's colour.
QLabel* Faixa(const QString& texto = {});

/// The caption that a `TItem` put above the control, or null. It is shown and hidden with the control.
QLabel* RotuloDe(const QWidget* controle);
/// Lets that caption go on in further lines where the control is narrower.
void QuebraRotulo(const QWidget* controle);

/// Fixes the control's width to hold about that many characters.
void DefineLargura(QWidget* controle, int caracteres);

}  // namespace torvic
