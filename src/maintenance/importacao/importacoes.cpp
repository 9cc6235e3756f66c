/*
 * Describes the stock, client and supplier imports as data, which the form lists and the importer
 * follows for table, key, defaults and rules.
 */
#include "maintenance/importacao/importacoes.h"

namespace torvic {

const std::vector<TImportacao>& Importacoes() {
    // Static because importers keep references to these elements. The initializers must follow the
    // field order of `TImportacao`; a flag left out stays false. The form finds an import by its
    // `Nome`, so no two may share one.
    static const std::vector<TImportacao> todas = {
        {.Nome = "Estoque",
         .Tabela = "estoque",
         .Chave = "codigo",
         .ColunaId = "id_est",
         .Padroes = {{"tipoproduto", "Produto"}, {"unidade", "UND"}, {"ativo", "S"}},
         .Codigos = {"codigo", "codigofornecedor"},
         .DeQue = "do estoque",
         .ArquivoCitado = "[Estoque.txt]",
         .PorEmpresa = true},
        {.Nome = "Cliente",
         .Tabela = "cliente",
         .Chave = "fantasia",
         .ColunaId = "id_cliente",
         .Padroes = {{"tipocli", "BOM"}, {"ativo", "S"}},
         .DeQue = "de cliente",
         .ArquivoCitado = "[Cliente.txt]",
         .Participante = true},
        {.Nome = "Fornecedor",
         .Tabela = "fornec",
         .Chave = "fantasia",
         .ColunaId = "id_fornecedor",
         .Padroes = {{"tipocli", "BOM"}, {"ativo", "S"}},
         .DeQue = "de fornecedor",
         .ArquivoCitado = "[fornecedor.txt]",
         .Participante = true},
    };
    return todas;
}

}  // namespace torvic
