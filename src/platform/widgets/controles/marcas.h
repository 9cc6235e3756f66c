#pragma once

#include <QCheckBox>
#include <QGroupBox>
#include <QListWidget>

#include "platform/widgets/controles/vinculo.h"

class QButtonGroup;

namespace torvic {

/// A check box, whose text is `sim` or `nao`.
class TCheck : public QCheckBox, public TControleDeDados {
public:
    explicit TCheck(const QString& rotulo, bool marcado = false);
    TCheck(const QString& rotulo, TDataset& dados, const QString& campo, const QString& sim = "S",
           const QString& nao = "N");

    QString Texto() const override { return isChecked() ? sim_ : nao_; }
    bool Marcado() const { return isChecked(); }
    void Marca(bool marcado = true) { DefineTexto(marcado ? sim_ : nao_); }

protected:
    void Exibe(const QString& texto) override;
    void Bloqueia(bool) override {}
    void nextCheckState() override;

private:
    QString sim_ = "S";
    QString nao_ = "N";
};

struct TOpcoesRadio {
    QStringList Itens;
    /// What stands for each item in the field and in `Texto`; by default the item itself.
    QStringList Valores;
    int Colunas = 1;
};

/// Radio buttons in a titled frame. Unbound, it starts on the first.
class TRadio : public QGroupBox, public TControleDeDados {
public:
    TRadio(const QString& titulo, const TOpcoesRadio& opcoes);

    QString Texto() const override { return valores_.value(Indice()); }
    /// -1 when none is chosen.
    int Indice() const;
    void DefineIndice(int indice) { DefineTexto(valores_.value(indice)); }
    QAbstractButton* Item(int indice) const;

protected:
    void Exibe(const QString& texto) override;
    void Bloqueia(bool somenteLeitura) override;

private:
    QButtonGroup* grupo_;
    QStringList valores_;
};

/// A list of texts, each with a check box that a click anywhere on its row, or the space bar, toggles.
class TListaMarcavel : public QListWidget {
public:
    explicit TListaMarcavel(const QStringList& itens = {}, bool marcados = false);

    void Adiciona(const QString& texto, bool marcado = false);
    void DefineItens(const QStringList& itens, bool marcados = false);
    /// Those that were there keep their mark, also under the new name that `nomeAtual` gives. New ones are ticked where
    /// all were.
    void TrocaItens(const QStringList& itens, QString (*nomeAtual)(const QString&));
    QStringList Itens() const;

    /// Texts are matched without regard to case; one that is not in the list changes nothing.
    void Marca(const QString& texto, bool marcado = true);
    void MarcaTodos(bool marcado = true);
    QStringList Marcados() const;
    bool AlgumMarcado() const { return !Marcados().isEmpty(); }
    bool TodosMarcados() const { return Marcados().size() == count(); }

    /// After the user toggled an item.
    TEvento<> AoAlterar;

    QSize sizeHint() const override { return {160, 96}; }

protected:
    void mousePressEvent(QMouseEvent* evento) override;
    void mouseDoubleClickEvent(QMouseEvent* evento) override { mousePressEvent(evento); }
    void keyPressEvent(QKeyEvent* evento) override;

private:
    void Alterna(QListWidgetItem* item);
};

}  // namespace torvic
