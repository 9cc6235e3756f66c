#include "finance/titulos/repetidos.h"

#include "common/titulos/tipo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QString Grupo(const TTitulo& titulo) {
    return ChaveDoNome(titulo.DocumentoAuxiliar.section('{', 0, 0));
}

QString ChaveDaDiferenca(const TTitulo& titulo, const QString& documento) {
    return ChaveDoNome(titulo.Cliente + "|" + documento + "|" + Texto(titulo.DataVencimento));
}

}  // namespace

QString DocumentoDaDiferenca(const TTitulo& titulo) {
    return titulo.Documento.left(TamanhoSemSufixo).trimmed() + "-D";
}

bool EhParteDeDiferenca(const TTitulo& titulo) {
    return titulo.EhDistribuido() && titulo.Documento.endsWith("-D");
}

TSql CondicaoDeRepetido(const QString& tabela, const TSql& condicao) {
    const TSql pais{"? where (?) and tipolancamento=?", Identificador(tabela), condicao, Lancamento::Distribuidor};
    const TSql grupo = "substring_index(documentoauxiliar,'{',1)";
    const auto chave = [](const TSql& documento) {
        return TSql{"concat_ws('|',coalesce(cliente,''),?,datavencimento)", documento};
    };
    const TSql doGrupo{"? in (select ? from ? and documentoauxiliar<>'')", grupo, grupo, pais};
    const TSql daDiferenca{"? in (select ? from ? and valorreal<>valorprevisto and valorreal>0)", chave("documento"),
                           chave({"concat(trim(left(coalesce(documento,''),?)),'-D')", TamanhoSemSufixo}), pais};
    return {"(tipolancamento<=>? and if(documentoauxiliar<>'',?,?))", Lancamento::Distribuido, doGrupo, daDiferenca};
}

void TRepetidos::Ve(const TTitulo& titulo) {
    if (!titulo.EhDistribuidor()) return;
    grupos_ << Grupo(titulo);
    if (titulo.ValorEfetivo() != titulo.ValorPrevisto)
        diferencas_ << ChaveDaDiferenca(titulo, DocumentoDaDiferenca(titulo));
}

bool TRepetidos::Repete(const TTitulo& titulo) const {
    if (!titulo.EhDistribuido()) return false;
    return titulo.DocumentoAuxiliar.isEmpty() ? diferencas_.contains(ChaveDaDiferenca(titulo, titulo.Documento))
                                              : grupos_.contains(Grupo(titulo));
}

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos) {
    TRepetidos repetidos;
    for (const TTitulo& titulo : titulos) repetidos.Ve(titulo);
    std::erase_if(titulos, [&](const TTitulo& titulo) { return repetidos.Repete(titulo); });
    return titulos;
}

}  // namespace torvic
