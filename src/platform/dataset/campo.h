#pragma once

#include <functional>

#include "base/evento.h"
#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

namespace torvic {

class TDataset;
class TRegistro;

/// One column of a dataset, read and written in its current row. The object lives as long as the dataset, so its
/// settings and handlers outlast a reopening.
class TCampo {
public:
    TCampo(const TCampo&) = delete;

    const QString& Nome() const { return coluna_.Nome; }
    TTipoValor Tipo() const { return coluna_.Tipo; }
    /// The most characters, or bytes of a blob, that it holds; 0 for no limit.
    qint64 Tamanho() const { return coluna_.Tamanho; }
    const TColunaDoResultado& Coluna() const { return coluna_; }
    TDataset& Dataset() const { return dono_; }
    bool EhNumero() const { return Tipo() == TTipoValor::Inteiro || Tipo() == TTipoValor::Real; }
    bool EhCalculado() const { return bool(calculo_); }
    /// False for a field that the open statement does not give.
    bool Presente() const { return noResultado_ >= 0 || proprio_; }
    /// Stored sealed, read open, and never shown.
    bool Secreto() const { return secreto_; }
    /// Neither read-only nor calculated, and the dataset takes changes.
    bool Editavel() const;

    /// The title of its column; the name when empty.
    QString Rotulo;
    QString Titulo() const { return Rotulo.isEmpty() ? Nome() : Rotulo; }
    /// In characters; 0 leaves it to the grid.
    int Largura = 0;
    /// How a number or a date is shown: a mask of FormataNumero or FormataData.
    QString Formato;
    /// The input mask of its editors.
    QString Mascara;
    bool Visivel = true;
    /// Binds the controls only: code may still assign.
    bool SomenteLeitura = false;

    /// Turns typed text into the value, in place of the strict reading of the field's kind.
    std::function<TValor(const QString&)> AoDigitar;
    /// Sees the new value in place. When it throws, the earlier value is put back.
    TEvento<TCampo&> AoValidar;
    TEvento<TCampo&> AoMudar;
    /// The text shown for a row, in place of `Formato`.
    std::function<QString(const TRegistro&)> AoExibir;

    /// Null when there is no row.
    TValor Valor() const;
    QString Texto() const { return Valor().Texto(); }
    qint64 Inteiro() const { return Valor().Inteiro(); }
    double Real() const { return Valor().Real(); }
    TMoeda Moeda() const { return Valor().Moeda(); }
    TData Data() const { return Valor().Data(); }
    THora Hora() const { return Valor().Hora(); }
    TDataHora DataHora() const { return Valor().DataHora(); }
    QByteArray Bytes() const { return Valor().Bytes(); }
    bool Nulo() const { return Valor().Nulo(); }
    bool Vazio() const { return Valor().Vazio(); }

    /// The value when the present edit began (null in an insert). Outside an edit, the value itself.
    TValor ValorAnterior() const;
    /// Differs from ValorAnterior. Null and the empty text count as the same.
    bool Alterado() const;
    /// The value as a statement takes it: a secret is sealed and kept out of logs.
    TSql ValorSql() const;

    /// Formatted for the eye, in the current row or in the given one.
    QString TextoExibido() const;
    QString TextoExibido(int linha) const;

    /// Only in an edit or insert. Throws TErro for a value that the column cannot hold.
    void Atribui(const TValor& valor);
    TCampo& operator=(const TValor& valor);
    /// Copies the value.
    TCampo& operator=(const TCampo& outro) { return *this = outro.Valor(); }
    void Limpa() { Atribui({}); }
    /// Takes what a user typed, starting an edit if none is open. Throws TErro for text that is not of its kind.
    void Digita(const QString& texto);
    /// The strict reading of what was typed. Throws likewise.
    TValor Interpreta(const QString& texto) const;

private:
    friend class TDataset;
    TCampo(TDataset& dono, int indice, const QString& nome);

    void ExigeQueCaiba(const TValor& valor) const;

    TDataset& dono_;
    /// Its place in the rows that the dataset holds itself.
    const int indice_;
    TColunaDoResultado coluna_;
    int noResultado_ = -1;
    /// Calculated or held in memory: no column stands behind it.
    bool proprio_ = false;
    bool secreto_ = false;
    bool emEvento_ = false;
    std::function<TValor(const TRegistro&)> calculo_;
};

/// How the values of secret columns are told apart, sealed and opened. Unset, no column is secret.
struct TCofre {
    std::function<bool(const QString& tabela, const QString& coluna)> EhSecreta;
    std::function<QString(const QString& claro)> Sela;
    std::function<QString(const QString& guardado)> Abre;
    /// Whether reports print the column blank. That holds for more than the sealed ones.
    std::function<bool(const QString& tabela, const QString& coluna)> EhOculta;
};
inline TCofre Cofre;

}  // namespace torvic
