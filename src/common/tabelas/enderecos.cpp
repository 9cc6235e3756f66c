/*
 * Maps a column of an address to the street column of its group by searching three fixed lists.
 */
#include "common/tabelas/enderecos.h"

#include <QHash>
#include <QStringList>

namespace torvic {

QString RuaDe(const QString& coluna) {
    static const QHash<QString, QStringList> enderecos{
        {"endereco", {"endereco", "numero", "referencia", "bairro", "cidade", "uf", "estado", "cep"}},
        {"enderecocob", {"enderecocob", "complementocobranca", "bairrocob", "cidadecob", "ufcob", "cepcob"}},
        {"enderecocomercial",
         {"enderecocomercial", "complementocomercial", "bairrocomercial", "cidadecomercial", "cepcomercial"}}};
    // The hash has no fixed order, which is harmless only while no column stands in two lists. The
    // comparison respects case, so "CEP" gives an empty result.
    for (const auto& [rua, partes] : enderecos.asKeyValueRange())
        if (partes.contains(coluna)) return rua;
    return {};
}

}  // namespace torvic
