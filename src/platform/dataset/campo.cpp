/*
 * Gives a dataset's column its reading, display, typing and assignment. The field holds settings
 * and handlers, while its values stay in the dataset's rows, found by `indice_` or by the column
 * of the result. Typed text goes from `Digita` through `AoDigitar` or `Interpreta` to `Atribui`,
 * which converts it, checks that it fits, puts it in the edit buffer and then tells observers and
 * handlers. A secret is open in that buffer and is sealed only to be measured or handed to a
 * statement.
 */
#include "platform/dataset/campo.h"

#include <cmath>

#include "base/digitos.h"
#include "platform/dataset/dataset.h"
#include "platform/quantia.h"
#include "platform/sql/gravavel.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool EhTexto(TTipoValor tipo) {
    return tipo == TTipoValor::Texto || tipo == TTipoValor::Memo;
}

/// Null for text that is not of that kind.
TValor LeEstrito(const QString& texto, TTipoValor tipo) {
    const std::string bytes = texto.toStdString();
    switch (tipo) {
        case TTipoValor::Inteiro: {
            const auto numero = LeContagem(texto);
            return numero ? TValor(*numero) : TValor();
        }
        // `DecimalDeBrasileiro` only decides whether the text is a number; the value itself is
        // converted from the text.
        case TTipoValor::Real: return DecimalDeBrasileiro(bytes) ? TValor(texto).Como(tipo) : TValor();
        case TTipoValor::Data: return TData::DeBrasileiro(bytes);
        case TTipoValor::DataHora: return TDataHora::DeBrasileiro(bytes);
        case TTipoValor::Hora: {
            const auto hora = THora::DeTexto(bytes);
            return hora ? TValor(*hora) : TValor();
        }
        default: return TValor(texto).Como(tipo);
    }
}

/// The widths are those of tinyint, smallint and int. The server would store the nearest limit without a word.
bool CabeNoInteiro(qint64 numero, qint64 largura) {
    // With width 4, 127 passes and 128 does not; with 6 the limit is 32767. Widths from 7 to 11
    // are held to 32 bits, and wider ones are not limited.
    if (largura <= 4) return std::in_range<qint8>(numero);
    if (largura <= 6) return std::in_range<qint16>(numero);
    return largura > 11 || std::in_range<qint32>(numero);
}

QString NomeDoTipo(TTipoValor tipo) {
    switch (tipo) {
        case TTipoValor::Inteiro: return "um número inteiro válido";
        case TTipoValor::Real: return "um número válido";
        case TTipoValor::Hora: return "uma hora válida";
        default: return "uma data válida";
    }
}

}  // namespace

TCampo::TCampo(TDataset& dono, int indice, const QString& nome) : dono_(dono), indice_(indice), coluna_{.Nome = nome} {}

bool TCampo::Editavel() const {
    return Presente() && !SomenteLeitura && !EhCalculado() && dono_.Aberto() && !dono_.SomenteLeitura;
}

TValor TCampo::Valor() const {
    return dono_.Le(dono_.posicao_, *this);
}

TValor TCampo::ValorAnterior() const {
    if (!dono_.EmEdicao() || EhCalculado()) return Valor();
    // A field created after the edit began has no place in `anteriores_` yet, so its earlier value
    // is null.
    return indice_ < std::ssize(dono_.anteriores_) ? dono_.anteriores_[indice_] : TValor();
}

bool TCampo::Alterado() const {
    const TValor atual = Valor();
    const TValor anterior = ValorAnterior();
    return atual != anterior && !(atual.Vazio() && anterior.Vazio());
}

TSql TCampo::ValorSql() const {
    if (secreto_ && !Vazio()) return {"?", TSegredo{Cofre.Sela(Texto())}};
    return {"?", Valor()};
}

QString TCampo::TextoExibido() const {
    return TextoExibido(dono_.posicao_);
}

QString TCampo::TextoExibido(int linha) const {
    // `AoExibir` comes first and receives the row even when the field is empty there.
    if (AoExibir) return AoExibir(dono_.Registro(linha));
    const TValor valor = dono_.Le(linha, *this);
    if (valor.Vazio()) return {};
    if (secreto_) return "********";
    if (Formato.isEmpty()) return valor.Texto();
    switch (Tipo()) {
        case TTipoValor::Inteiro:
        case TTipoValor::Real: return FormataReal(Formato, valor.Real());
        case TTipoValor::Data:
        case TTipoValor::DataHora: return FormataData(Formato, valor.DataHora());
        // `FormataData` takes a date with the time, so a fixed day fills that part.
        case TTipoValor::Hora: return FormataData(Formato, TDataHora{TData::DeSerial(1), valor.Hora()});
        default: return valor.Texto();
    }
}

TCampo& TCampo::operator=(const TValor& valor) {
    Atribui(valor);
    return *this;
}

void TCampo::Atribui(const TValor& valor) {
    if (!dono_.EmEdicao()) throw Erro("O registro não está em edição: [" + Titulo() + "] não pode ser alterado.");
    if (EhCalculado() || !Presente()) throw Erro("O campo [" + Titulo() + "] não pode ser alterado.");
    // Conversion and size check come before the buffer is touched, so a value refused here leaves
    // the row as it was and no handler runs.
    const TValor novo = valor.Como(Tipo());
    ExigeQueCaiba(novo);

    // A handler may add a field, end the edit or assign to this field again, which runs no handler.
    const auto troca = [this](const TValor& por) {
        dono_.emEdicao_.resize(dono_.campos_.size());
        return std::exchange(dono_.emEdicao_[indice_], por);
    };
    const TValor antigo = troca(novo);
    // Handlers stay silent while the dataset's events are suspended or when one of this field's
    // own handlers assigns to it. Observers are told in both cases.
    const bool comEventos = dono_.suspensoes_ == 0 && !emEvento_;
    const QScopedValueRollback emEvento(emEvento_, true);
    try {
        if (comEventos) AoValidar(*this);
    } catch (...) {
        // A handler may have ended the edit before it threw; then the buffer is no longer this
        // edit's and nothing is put back.
        if (dono_.EmEdicao()) troca(antigo);
        throw;
    }
    // If a handler closed the edit, the row must not be marked as modified again.
    dono_.modificado_ = dono_.EmEdicao();
    dono_.Avisa(TObservador::TMudanca::Valor, this);
    if (comEventos) AoMudar(*this);
}

void TCampo::Digita(const QString& texto) {
    if (!Editavel()) throw Erro("O campo [" + Titulo() + "] não pode ser alterado.");
    // Opens the edit before the text is interpreted, so text that is refused leaves the dataset in
    // edit with the old value.
    dono_.Edita();
    Atribui(AoDigitar && dono_.suspensoes_ == 0 ? AoDigitar(texto) : Interpreta(texto));
}

TValor TCampo::Interpreta(const QString& texto) const {
    // Text is kept exactly as typed, blanks at its ends included.
    if (EhTexto(Tipo())) return texto;
    // An input mask that was left blank holds only its separators, and notes in which Enter was pressed, only lines.
    static const QRegularExpression soSeparadores(R"(^[\s_/:]*$)");
    // An untouched date mask such as "__/__/____" becomes null, as does empty text, instead of
    // raising an error.
    if (soSeparadores.match(texto).hasMatch()) return {};
    const TValor valor = LeEstrito(texto.trimmed(), Tipo());
    if (valor.Nulo()) throw Erro("[" + texto.trimmed() + "] não é " + NomeDoTipo(Tipo()) + " para [" + Titulo() + "].");
    return valor;
}

void TCampo::ExigeQueCaiba(const TValor& valor) const {
    if (valor.Vazio()) return;
    if (EhTexto(Tipo())) {
        // The limit applies to what is stored, so a secret is measured in its sealed form.
        const QString texto = secreto_ ? Cofre.Sela(valor.Texto()) : valor.Texto();
        const QString caractere = coluna_.Tabela.isEmpty() ? QString() : CaractereNaoGravavel(texto.toStdString());
        if (!caractere.isEmpty())
            throw Erro("O caractere [" + caractere + "] não pode ser gravado em [" + Titulo() + "].");
        if (Tamanho() == 0 || texto.size() <= Tamanho()) return;
        // For a secret the count would be that of the sealed text, which means nothing to the
        // user, so it falls through to the general message.
        if (!secreto_) throw Erro(QString("[%1] aceita no máximo %2 caracteres.").arg(Titulo()).arg(Tamanho()));
    } else if (Tamanho() == 0) {
        return;
    } else if (Tipo() == TTipoValor::Blob) {
        if (valor.Bytes().size() <= Tamanho()) return;
    } else if (Tipo() == TTipoValor::Inteiro) {
        if (CabeNoInteiro(valor.Inteiro(), Tamanho())) return;
    } else if (Tipo() == TTipoValor::Real) {
        // With 10 digits of which 2 are decimals, the absolute value must stay below 10^8:
        // 99999999.99 fits and 100000000 does not.
        if (coluna_.Decimais < 0 || std::abs(valor.Real()) < std::pow(10.0, Tamanho() - coluna_.Decimais)) return;
    } else {
        return;
    }
    throw Erro("O valor é grande demais para [" + Titulo() + "].");
}

}  // namespace torvic
