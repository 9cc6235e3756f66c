/*
 * Turns the text typed into a field into the value it is to get, by the rule that TDigitacao
 * names. TrataDigitacao bundles the field, the text and the callback for notices into a TDigitado,
 * and passes it to the function for that rule. A rule either returns a value or refuses, which
 * shows the message and aborts. Nothing here writes to the field: that is left to the caller.
 */
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "platform/quantia.h"
#include "platform/texto.h"
#include "tables/dados/regras.h"

namespace torvic {
namespace {

/// One typed text on its way to a field. When it is refused the field keeps its value, and the cell waits for another
/// text.
struct TDigitado {
    // These are references, so a TDigitado must not outlive the call that made it.
    TCampo& Campo;
    const QString& Texto;
    const TAvisaRecusa& Avisa;

    bool Branco() const { return Texto.trimmed().isEmpty(); }
    /// A date's mask with nothing filled in holds only its separators.
    bool DataEmBranco() const { return Texto.left(2).remove('_').remove('/').trimmed().isEmpty(); }

    void Adverte(const QString& mensagem, const TFormaRecusa& forma = {.SoAviso = true}) const {
        Avisa({mensagem, {}}, forma);
    }
    // Never returns, so the rules need no value to give back after it.
    [[noreturn]] void Recusa(const QString& mensagem, const TFormaRecusa& forma = {}) const {
        Adverte(mensagem, forma);
        Aborta();
    }
};

const char SemApostrofos[] = ", não é permitido utilização de Apóstrofo !!!";

QString SemApostrofo(const TDigitado& digitado) {
    if (digitado.Texto.contains('\'')) digitado.Recusa(SemApostrofos);
    return digitado.Texto;
}

TValor FirstUpper(const TDigitado& digitado) {
    return Apara(PrimeiraMaiuscula(SemApostrofo(digitado)));
}

TValor DataValida(const TDigitado& digitado) {
    // Only the first two characters count: "__/__/____" is blank and gives an empty value, while
    // "1_/__/____" goes on to be read as a date.
    if (digitado.DataEmBranco()) return {};
    const TDataHora momento = TDataHora::DeBrasileiro(digitado.Texto.trimmed().toStdString());
    if (momento.Vazia()) digitado.Recusa(", data invalida !!!");
    // Only the day is kept, unlike in DataHoraValida, which returns the time as well.
    return momento.Data;
}

TValor DataHoraValida(const TDigitado& digitado) {
    if (digitado.DataEmBranco()) return {};
    const TDataHora momento = TDataHora::DeBrasileiro(digitado.Texto.trimmed().toStdString());
    if (momento.Vazia()) digitado.Recusa("Data Hora Invalida Invalida !!!");
    return momento;
}

TValor ExigePickup(const TDigitado& digitado, const QStringList& opcoes) {
    if (digitado.Branco()) return {};
    for (const QString& opcao : opcoes) {
        // Blanks at the ends do not matter for the match, but the value returned is the option as
        // the list has it, not as it was typed.
        if (Iguais(opcao.trimmed(), digitado.Texto.trimmed())) return opcao;
    }
    digitado.Recusa(" [" + digitado.Texto +
                    "] está incorreto, esse campo só pode ser alterado clicando e escolhendo entre as opções "
                    "disponíveis !!!");
}

TValor BrancoNao(const TDigitado& digitado) {
    if (!digitado.Branco()) return digitado.Texto;
    // A warning and no abort: the call ends normally and the field's present value takes the place
    // of the blank.
    digitado.Adverte(digitado.Campo.Titulo() + " não pode ficar em branco !!!");
    return digitado.Campo.Valor();
}

TValor ForcaDecimal(const TDigitado& digitado) {
    // A text that starts with a space counts as blank even when digits follow.
    if (digitado.Branco() || digitado.Texto.startsWith(' ')) return {};
    const auto numero = RealDoTexto(ComVirgula(digitado.Texto).remove('.'));
    if (!numero) digitado.Recusa(TextoDeValorIncorreto(digitado.Campo.Titulo()));
    // The result is text in the money mask, not a number.
    return FormataReal(MascaraMoeda, *numero);
}

TValor BombanomeSetText(const TDigitado& digitado) {
    const qint64 numero = TextoParaInteiro(digitado.Texto);
    // Zero stands for a text that gave no number, so a typed "0" is refused too.
    if (numero == 0) digitado.Recusa(", só é permitido utilização de números !!!");
    return ZerosEsquerda(numero, 2);
}

}  // namespace

TValor TrataDigitacao(TDigitacao digitacao, TCampo& campo, const QString& texto, const QStringList& opcoes,
                      const TAvisaRecusa& avisa) {
    const TDigitado digitado{campo, texto, avisa};
    switch (digitacao) {
        case TDigitacao::Livre: break;
        case TDigitacao::Maiusculas: return MaiusculaSemAspas(SemApostrofo(digitado));
        case TDigitacao::SemApostrofo: return SemApostrofo(digitado);
        // Takes the text without the test for apostrophes that FirstUpper makes.
        case TDigitacao::PriMaiuscula: return PrimeiraMaiuscula(texto);
        case TDigitacao::FirstUpper: return FirstUpper(digitado);
        case TDigitacao::ForcaDecimal: return ForcaDecimal(digitado);
        case TDigitacao::DataValida: return DataValida(digitado);
        case TDigitacao::DataHoraValida: return DataHoraValida(digitado);
        // Needs no break, because Recusa does not return.
        case TDigitacao::UseF3: digitado.Recusa(", este campo só pode ser alterado por F3 !!!");
        case TDigitacao::ExigePickup: return ExigePickup(digitado, opcoes);
        case TDigitacao::BrancoNao: return BrancoNao(digitado);
        case TDigitacao::ReadOnly:
            digitado.Adverte(" os campos em cinza não podem ser alterados !!!", {.SoAviso = true, .Amarelo = true});
            return campo.Valor();
        case TDigitacao::BombanomeSetText: return BombanomeSetText(digitado);
    }
    return texto;
}

}  // namespace torvic
