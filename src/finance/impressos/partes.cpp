#include "finance/impressos/partes.h"

#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TFichasDasPartes::TFichasDasPartes(const QString& tabela, const QString& chave, const TSql& colunas,
                                   const QSet<QString>& nomes)
    : fichas_(LeSql({"select ?,empresa,? from ? where ? order by recno desc", Identificador(chave), colunas,
                     Identificador(tabela), TSql{"? in (?)", Identificador(chave), nomes}.E(Visiveis(tabela))})) {
    for (int i = 0; i < fichas_.Total(); ++i) {
        const QString nome = ChaveDoNome(fichas_.Valor(i, 0).Texto());
        porNome_[nome] = daEmpresa_[{ChaveDoNome(fichas_.Valor(i, 1).Texto()), nome}] = i;
    }
}

bool TFichasDasPartes::Tem(const QString& nome) const {
    return porNome_.contains(ChaveDoNome(nome));
}

TLinha TFichasDasPartes::De(const QString& nome, const QString& empresa) const {
    const QString chave = ChaveDoNome(nome);
    return fichas_[daEmpresa_.value({ChaveDoNome(empresa), chave}, porNome_.value(chave, fichas_.Total()))];
}

}  // namespace torvic
