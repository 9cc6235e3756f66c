/*
 * Reads the records of a set of names with one query and then answers from memory. The constructor
 * indexes the rows by name and by company with name; De tries the company's own record first and
 * then the one found by name alone.
 */
#include "finance/impressos/partes.h"

#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TFichasDasPartes::TFichasDasPartes(const QString& tabela, const QString& chave, const TSql& colunas,
                                   const QSet<QString>& nomes)
    : fichas_(LeSql({"select ?,empresa,?,? visivel from ? where ? in (?) order by recno desc", Identificador(chave),
                     colunas, TSql("true").E(Visiveis(tabela)), Identificador(tabela), Identificador(chave), nomes})) {
    // Rows come with the highest recno first and later ones overwrite, so of 9 and 4 under one
    // name 4 remains.
    for (int i = 0; i < fichas_.Total(); ++i) {
        const QString nome = ChaveDoNome(fichas_.Valor(i, 0).Texto());
        // Nobody else's record takes the place of one that is hidden.
        const int ficha = fichas_[i]["visivel"].Inteiro() ? i : fichas_.Total();
        porNome_[nome] = daEmpresa_[{ChaveDoNome(fichas_.Valor(i, 1).Texto()), nome}] = ficha;
    }
}

bool TFichasDasPartes::Tem(const QString& nome) const {
    return porNome_.contains(ChaveDoNome(nome));
}

TLinha TFichasDasPartes::De(const QString& nome, const QString& empresa) const {
    const QString chave = ChaveDoNome(nome);
    // The index Total() stands for no usable record. A hidden record of the company yields it too,
    // and so stops the search by name alone.
    return fichas_[daEmpresa_.value({ChaveDoNome(empresa), chave}, porNome_.value(chave, fichas_.Total()))];
}

}  // namespace torvic
