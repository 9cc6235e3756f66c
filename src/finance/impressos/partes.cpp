#include "finance/impressos/partes.h"

#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TFichasDasPartes::TFichasDasPartes(const QString& tabela, const QString& chave, const TSql& colunas,
                                   const QSet<QString>& nomes)
    : fichas_(LeSql({"select ?,? from ? where ? in (?) order by recno desc", Identificador(chave), colunas,
                     Identificador(tabela), Identificador(chave), nomes})) {
    for (int i = 0; i < fichas_.Total(); ++i) porNome_[ChaveDoNome(fichas_.Valor(i, 0).Texto())] = i;
}

bool TFichasDasPartes::Tem(const QString& nome) const {
    return porNome_.contains(ChaveDoNome(nome));
}

TLinha TFichasDasPartes::De(const QString& nome) const {
    return fichas_[porNome_.value(ChaveDoNome(nome), fichas_.Total())];
}

}  // namespace torvic
