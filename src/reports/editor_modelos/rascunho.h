#pragma once

// A template as the tree of its lines, which keeps whatever the text says: comments, and words that make no sense.

#include <QRectF>
#include <QStringList>
#include <optional>
#include <vector>

#include "platform/report/leiaute/palavras.h"

namespace torvic {

/// The child to take at each level, from the root. Empty is the root, which stands for the page.
using TCaminhoNo = QList<int>;

struct TNoModelo {
    /// The line's first word: "cabecalho", "texto".
    QString Tipo;
    /// The rest of the line: first the values that the type asks for, then marks and options.
    QList<TPalavraModelo> Palavras{};
    /// The comments above the line and at its end, each from its "#".
    QStringList Comentarios{};
    std::vector<TNoModelo> Filhos{};

    bool EhElemento() const;
    bool EhFaixa() const;
    bool EhDetalhe() const { return Tipo == "detalhe"; }
    bool EhGrupo() const { return Tipo == "grupo"; }

    QString Valor(int posicao) const { return Palavras.value(posicao).Valor; }
    double Medida(int posicao) const { return Valor(posicao).toDouble(); }
    void DefineValor(int posicao, const QString& valor, bool citado = false);
    void DefineMedida(int posicao, double milimetros);

    /// Of an element, from its band's top left corner.
    QRectF Caixa() const { return {Medida(0), Medida(1), Medida(2), Medida(3)}; }
    void DefineCaixa(const QRectF& caixa);

    /// Empty when the line lacks the option; an empty value takes it out.
    QString Opcao(const QString& nome) const;
    void DefineOpcao(const QString& nome, const QString& valor);
    bool TemMarca(const QString& nome) const { return Palavras.contains(TPalavraModelo{.Valor = nome}); }
    void DefineMarca(const QString& nome, bool presente);

    /// The last child of that type, or null.
    const TNoModelo* Filho(const QString& tipo) const;
    TNoModelo& Em(const TCaminhoNo& caminho);
    const TNoModelo& Em(const TCaminhoNo& caminho) const { return const_cast<TNoModelo&>(*this).Em(caminho); }

    bool operator==(const TNoModelo&) const = default;
};

inline TCaminhoNo PaiDe(const TCaminhoNo& caminho) {
    return caminho.mid(0, std::max<qsizetype>(caminho.size() - 1, 0));
}

/// Throws `TErro` only for a file that is no template at all.
TNoModelo LeRascunho(const QByteArray& conteudo, const QString& nome);

/// With `linhas`, also tells which node each line of the text is, from line 1.
QByteArray EscreveRascunho(const TNoModelo& raiz, std::vector<TCaminhoNo>* linhas = nullptr);

/// A length as templates write it: to the hundredth, with a point.
QString MedidaDoModelo(double milimetros);

}  // namespace torvic
