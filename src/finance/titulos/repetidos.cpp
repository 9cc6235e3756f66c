/*
 * Drops from a list the rows whose money another title already carries. One pass notes the
 * distributors and their split groups and a second asks about each row, since a distributor may
 * come after the rows that depend on it.
 */
#include "finance/titulos/repetidos.h"

#include "platform/texto.h"

namespace torvic {
namespace {

QString Distribuicao(const TTitulo& titulo) {
    // "DT-7{M}" and "DT-7" give the same key.
    return ChaveDoNome(titulo.DocumentoAuxiliar.section('{', 0, 0));
}

}  // namespace

void TRepetidos::Ve(const TTitulo& titulo) {
    if (!titulo.EhDistribuidor()) return;
    titulos_ << titulo.Identidade;
    if (titulo.NoGrupo("DT")) distribuicoes_ << Distribuicao(titulo);
}

bool TRepetidos::Repete(const TTitulo& titulo) const {
    if (titulo.Representa()) return titulos_.contains(titulo.Vinculo.Origem);
    // Decided by the row alone, whatever titles were shown.
    if (titulo.Vinculo.Como == TParentesco::Taxa) return titulo.ClienteConta == ContaInexistente;
    return titulo.EhOrigemDeDivisao() && distribuicoes_.contains(Distribuicao(titulo));
}

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos) {
    TRepetidos repetidos;
    for (const TTitulo& titulo : titulos) repetidos.Ve(titulo);
    std::erase_if(titulos, [&](const TTitulo& titulo) { return repetidos.Repete(titulo); });
    return titulos;
}

}  // namespace torvic
