/*
 * Checks typed text and searches lists of names. The `Checa` functions return true for an offence,
 * after telling the user, and leave it to the caller to stop; the `Valida` ones hand the outcome
 * to `Exige` and return nothing. The list searches show no message.
 */
#include "core/checagens.h"

#include <algorithm>
#include <ranges>

#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "platform/quantia.h"

namespace torvic {

bool ChecaProibidos(const QString& texto, const QString& proibidos) {
    // Searching backwards finds the last offender: "a;b," checked for ",;" names the comma.
    const auto achado = std::find_if(texto.rbegin(), texto.rend(), [&](QChar c) { return proibidos.contains(c); });
    if (achado == texto.rend()) return false;
    Mensagem(
        {.Texto = QString(" não é permitido usar [ %1 ] por favor verifique !!!").arg(*achado), .Cor = Cores::Amarelo});
    return true;
}

bool ChecaCaracteresEspeciais(const QString& texto) {
    if (std::ranges::none_of(texto, [](QChar c) { return QStringView(u"'\"/\\`").contains(c); })) return false;
    Adverte(" não são permitidos Caracteres Especiais (\"\\/`) , Por Favor Verifique !!!");
    return true;
}

void ValidaValor(const QString& texto, const QString& rotulo, QWidget* controle) {
    Exige(RealDoTexto(texto).has_value(), TextoDeValorIncorreto(rotulo), controle);
}

void ValidaInteiro(const QString& texto, const QString& rotulo, QWidget* controle) {
    Exige(InteiroDoTexto(texto).has_value(),
          " " + rotulo + " está Incorreto, o Valor deve ser maior que zero, Verifique.", controle);
}

bool ExisteNaLista(const QStringList& lista, const QString& texto) {
    // Quotes go before the trim, so that blanks just inside them go too.
    const auto normal = [](const QString& item) { return Apara(MaiusculaSemAspas(item)); };
    return std::ranges::find(lista, normal(texto), normal) != lista.end();
}

int ProcuraNaLista(const QStringList& lista, const QString& trecho) {
    for (int i = 0; i < lista.size(); ++i) {
        // An empty `trecho` is contained in any item, and so gives 0 unless the list is empty.
        if (lista[i].contains(trecho, Qt::CaseInsensitive)) return i;
    }
    return -1;
}

}  // namespace torvic
