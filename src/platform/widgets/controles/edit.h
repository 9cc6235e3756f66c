#pragma once

#include <QLineEdit>

#include "platform/widgets/controles/vinculo.h"

namespace torvic {

struct TOpcoesEdit {
    /// A fixed width in characters; with 0 the edit takes its share of the row.
    int Largura = 0;
    /// The most characters that it takes. A bound edit takes what its column holds.
    int Tamanho = 0;
    bool Maiusculas = false;
    bool SomenteLeitura = false;
    /// Hides the text. An edit bound to a secret column always does.
    bool Senha = false;
    /// "99999-999": "9" and "0" are digits, "L" a letter, "A" either; the rest is shown and is part of the text. A
    /// bound edit defaults to its field's mask, and a date or time field to the usual one.
    QString Mascara;
    QString Dica;
};

/// The days that a period is about: any, or only those that are over, as where payments are listed.
enum class TDias { Quaisquer, Passados };

/// One line of text. Of what is typed or pasted it drops what it cannot take, and bound to a field it behaves as that
/// kind of field asks, so any field can be given a plain `TEdit`.
class TEdit : public QLineEdit, public TControleDeDados {
public:
    explicit TEdit(const TOpcoesEdit& opcoes = {});
    TEdit(TDataset& dados, const QString& campo, const TOpcoesEdit& opcoes = {});

    /// Empty for a mask with nothing filled in.
    QString Texto() const override;

    /// For the first date of a period that ends with `fim`: a day typed without its year does not fall after that. In
    /// December the 1st of January is nearer in the next year, in which no listing has anything to show.
    /// A period of days that are over begins by today, but may end later, with its month or year.
    void ComecaPeriodoAte(TEdit* fim, TDias dias = TDias::Quaisquer);

protected:
    void Exibe(const QString& texto) override;
    void ExibeCampo(const TCampo* campo) override;
    void Bloqueia(bool somenteLeitura) override { setReadOnly(somenteLeitura); }
    void Completa() override;
    void keyPressEvent(QKeyEvent* evento) override;
    void focusInEvent(QFocusEvent* evento) override;
    void focusOutEvent(QFocusEvent* evento) override;
    void dragEnterEvent(QDragEnterEvent* evento) override;
    void mousePressEvent(QMouseEvent* evento) override;
    void mouseMoveEvent(QMouseEvent* evento) override;
    void mouseReleaseEvent(QMouseEvent* evento) override;
    void mouseDoubleClickEvent(QMouseEvent* evento) override;
    void contextMenuEvent(QContextMenuEvent* evento) override;

    /// Whether it holds an amount in cents, which is read by `LeQuantia`, rather than a count or a rate: a caption with
    /// "%" tells a rate.
    virtual bool EmCentavos() const;
    /// Throws TErro for a text that is no number.
    TMoeda NumeroDigitado() const;

    /// What the edit holds, which decides the keys that it takes. A bound edit follows its field.
    TTipoValor tipo_ = TTipoValor::Texto;

private:
    bool EhNumero() const;
    /// In letters; 0 for none.
    qint64 Limite() const;
    /// An amount or a date: a first click, a double click and Ctrl+Z take it as a whole.
    bool DeUmaVez() const;
    void Ajusta(QString& texto, int cursor) const;
    /// While it has the focus, an amount stands there without the points of its thousands. Nobody typed them, and of
    /// 1.200,00 four keys of Backspace would leave 1,20.
    QString ParaEditar(const QString& exibido) const;
    void AplicaMascara(const QString& mascara);
    void EntraNaData(const QString& texto);
    QString ComAnoDoPeriodo(const QString& digitado) const;

    TOpcoesEdit opcoes_;
    QString mascara_;
    /// What stood there before the user began to type.
    QString antes_;
    const TEdit* fimDoPeriodo_ = nullptr;
    /// The start of a period as it stands there since its year was filled in.
    QString completada_;
    bool exibindo_ = false;
};

/// A read-only edit that shows `texto`.
TEdit* EditFixo(const QString& texto);

struct TOpcoesNumero {
    /// Decimals shown and kept; with 0 it takes whole numbers. A bound edit follows its field's format, if it has one.
    int Casas = 2;
    int Largura = 12;
    bool SomenteLeitura = false;
    QString Dica;
};

/// An amount, a percentage or a count. With two decimals it reads "1.500" as `LeQuantia` does; with more, the point
/// key types the decimal comma.
class TEditNumero : public TEdit {
public:
    explicit TEditNumero(const TOpcoesNumero& opcoes = {});
    TEditNumero(TDataset& dados, const QString& campo, const TOpcoesNumero& opcoes = {});

    /// 0 when empty. Throws TErro for a text that is no number.
    TMoeda Valor() const;
    qint64 Inteiro() const { return TValor(Valor()).Inteiro(); }
    void DefineValor(TMoeda valor);

protected:
    void ExibeCampo(const TCampo* campo) override;
    void Completa() override;
    bool EmCentavos() const override;

private:
    QString Formata(TMoeda valor) const;

    int casas_;
};

enum class TFormatoData { Data, DataHora, Hora, MesAno };

/// A date, a date with time, a time, or a month. A two-digit year is of this century. Unbound, it lets a wrong date
/// stand: ask `Valida`.
class TEditData : public TEdit {
public:
    explicit TEditData(TFormatoData formato = TFormatoData::Data);
    TEditData(TDataset& dados, const QString& campo, TFormatoData formato = TFormatoData::Data);

    /// False when empty, too.
    bool Valida() const;
    /// No date when the text is none. A month gives its first day.
    TData Data() const { return DataHora().Data; }
    TDataHora DataHora() const;
    void DefineData(TData data) { DefineDataHora({data, {}}); }
    void DefineDataHora(TDataHora momento);

    /// What the button and F3 of a date open.
    static inline std::function<void(TEditData&)> Calendario;

private:
    TFormatoData formato_;
};

}  // namespace torvic
