#pragma once

#include "platform/dataset/dataset.h"
#include "platform/widgets/guarda.h"

class QWidget;

namespace torvic {

/// What all input controls share: a text, and a field that they may be bound to.
///
/// A bound control follows the current row. The first keystroke puts the row in edit, and the text reaches the field
/// at Enter, on leaving the control, and before the row is posted or left; a refusal keeps the focus there. Esc takes
/// back what has not reached the field yet. The dataset may be closed when bound, and either may die first.
class TControleDeDados : private TObservador {
public:
    TControleDeDados(const TControleDeDados&) = delete;
    TControleDeDados& operator=(const TControleDeDados&) = delete;

    void Liga(TDataset& dados, const QString& campo);
    void Desliga();
    TDataset* Dataset() const { return dados_; }
    /// Null while unbound, or while the dataset lacks the field.
    TCampo* Campo() const;

    virtual QString Texto() const = 0;
    /// Nothing but blanks.
    bool Vazio() const { return Texto().trimmed().isEmpty(); }
    /// In a bound control this puts the row in edit and writes the field, as typing would.
    void DefineTexto(const QString& texto);
    void Limpa() { DefineTexto({}); }

    /// A bound control is also read-only while its field is. Call `Atualiza` after changing the field's settings.
    void DefineSomenteLeitura(bool somenteLeitura);
    bool SomenteLeitura() const;
    void Atualiza();

    /// Hands what was typed to the field now. Throws when it is refused.
    void Descarrega() override;
    /// Takes back what was typed. False when there was nothing.
    bool Descarta();

    /// After each change made by the user; not when the program or the dataset changes the control.
    TEvento<> AoAlterar;

protected:
    explicit TControleDeDados(QWidget* controle);
    virtual ~TControleDeDados();

    /// Shows a text without counting it as typed.
    virtual void Exibe(const QString& texto) = 0;
    /// Shows the field's value; null means that there is no field.
    virtual void ExibeCampo(const TCampo* campo) { Exibe(campo ? campo->Texto() : QString()); }
    virtual void GravaEm(TCampo& campo) { campo.Digita(Texto()); }
    virtual void Bloqueia(bool somenteLeitura) = 0;
    /// Tidies what was typed, when the user is done with it.
    virtual void Completa() {}

    /// To be called at each change made by the user. With `pronto` the value goes to the field at once.
    void Alterou(bool pronto = false) noexcept;
    bool Pendente() const { return pendente_; }

private:
    void DadosMudaram(TMudanca mudanca, TCampo* campo) override;
    bool TemDigitacao() const override { return pendente_; }
    void DadosDestruidos() override { dados_ = nullptr; }
    void IniciaEdicao();

    TDataset* dados_ = nullptr;
    QString campo_;
    bool somenteLeitura_ = false;
    bool pendente_ = false;
    bool ocupado_ = false;
};

/// The text of any input control or label, ours or Qt's.
QString TextoDoControle(const QWidget* controle);
void DefineTextoDoControle(QWidget* controle, const QString& texto);

}  // namespace torvic
