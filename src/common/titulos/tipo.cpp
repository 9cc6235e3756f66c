/*
 * Answers questions about a title type from one table that holds its letter, its family and its
 * open and paid forms. `TipoDoCodigo` turns a stored digit or letter into a type, and the code
 * lists go the other way, built from the same rows.
 */
#include "common/titulos/tipo.h"

#include "common/chaves/interruptores.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

struct TFichaDoTipo {
    const char* Letra;
    TFamiliaTitulo Familia;
    TTipoTitulo Aberto;
    TTipoTitulo Quitado;
};

// Indexed by the enum's value, so the rows must keep its order: `Perdido` is 8 and has the ninth
// row.
constexpr TFichaDoTipo Tipos[] = {
    {"", TFamiliaTitulo::Nenhuma, Nenhum, Nenhum},
    {"A", TFamiliaTitulo::Pagar, Pagar, Pago},
    {"B", TFamiliaTitulo::Receber, Receber, Recebido},
    {"C", TFamiliaTitulo::Pagar, Pagar, Pago},
    {"D", TFamiliaTitulo::Receber, Receber, Recebido},
    {"X", TFamiliaTitulo::Comissao, ComissaoPagar, ComissaoPaga},
    {"Y", TFamiliaTitulo::Comissao, ComissaoPagar, ComissaoPaga},
    {"", TFamiliaTitulo::Nenhuma, NaoPagar, NaoPagar},
    {"P", TFamiliaTitulo::Receber, Perdido, Recebido},
};

const TFichaDoTipo& Ficha(TTipoTitulo tipo) {
    return Tipos[static_cast<int>(tipo)];
}

}  // namespace

QString CodigoDoTipo(TTipoTitulo tipo) {
    return QString::number(static_cast<int>(tipo));
}

QStringList CodigosDoTipo(TTipoTitulo tipo) {
    QStringList codigos{CodigoDoTipo(tipo)};
    if (*Ficha(tipo).Letra) codigos << Ficha(tipo).Letra;
    return codigos;
}

TTipoTitulo TipoDoCodigo(const QString& codigo) {
    if (codigo.size() != 1) return Nenhum;
    for (int i = 1; i < std::ssize(Tipos); ++i) {
        // `digitValue` is -1 for a letter and so matches no row. Both "3" and "c" give `Pago`.
        if (codigo[0].digitValue() == i || codigo[0].toUpper() == QLatin1Char(*Tipos[i].Letra)) return TTipoTitulo(i);
    }
    return Nenhum;
}

TFamiliaTitulo FamiliaDoTipo(TTipoTitulo tipo) {
    return Ficha(tipo).Familia;
}

TTipoTitulo TipoQuitado(TTipoTitulo tipo) {
    return Ficha(tipo).Quitado;
}

TTipoTitulo TipoAberto(TTipoTitulo tipo) {
    return Ficha(tipo).Aberto;
}

bool CampoObrigatorio(TTipoTitulo tipo, const char* interruptorP, const char* interruptorR) {
    if (TipoAberto(tipo) == Pagar) return ConfigAtiva(interruptorP);
    // Commissions, lost titles and those not to be paid open as neither `Pagar` nor `Receber`, so
    // no field is compulsory for them.
    return TipoAberto(tipo) == Receber && ConfigAtiva(interruptorR);
}

QStringList CodigosDaFamilia(TFamiliaTitulo familia) {
    QStringList codigos;
    // `Receber` gives 2, B, 4, D, 8 and P.
    for (int i = 1; i < std::ssize(Tipos); ++i)
        if (Tipos[i].Familia == familia) codigos << CodigosDoTipo(TTipoTitulo(i));
    return codigos;
}

}  // namespace torvic
