#include "finance/titulos/repetidos.h"

#include "common/titulos/tipo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QString Grupo(const QString& documentoAuxiliar) {
    return ChaveDoNome(documentoAuxiliar.section('{', 0, 0));
}

}  // namespace

TSql CondicaoDeRepetido(const QString& tabela, const TSql& condicao) {
    const TSql grupo = "substring_index(coalesce(documentoauxiliar,''),'{',1)";
    return {"(tipolancamento<=>? and ? in (select ? from ? where (?) and tipolancamento=? and documentoauxiliar<>''))",
            Lancamento::Distribuido,
            grupo,
            grupo,
            Identificador(tabela),
            condicao,
            Lancamento::Distribuidor};
}

void TRepetidos::Ve(const QString& tipoLancamento, const QString& documentoAuxiliar) {
    if (!documentoAuxiliar.isEmpty() && Iguais(tipoLancamento, Lancamento::Distribuidor))
        grupos_ << Grupo(documentoAuxiliar);
}

bool TRepetidos::Repete(const QString& tipoLancamento, const QString& documentoAuxiliar) const {
    return Iguais(tipoLancamento, Lancamento::Distribuido) && grupos_.contains(Grupo(documentoAuxiliar));
}

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos) {
    TRepetidos repetidos;
    for (const TTitulo& titulo : titulos) repetidos.Ve(titulo.TipoLancamento, titulo.DocumentoAuxiliar);
    std::erase_if(titulos, [&](const TTitulo& titulo) {
        return repetidos.Repete(titulo.TipoLancamento, titulo.DocumentoAuxiliar);
    });
    return titulos;
}

}  // namespace torvic
