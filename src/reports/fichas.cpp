/*
 * Gathers the data sets that a template of the accounts reads, each from a query of its own on the
 * name of the party or of the company. They are returned by position, so their order must stay
 * that of the fields of `TDbFrp`.
 */
#include "reports/fichas.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/report/dados_banco.h"

namespace torvic {

TDbFrp TitulosComFichas(std::shared_ptr<TDados> titulos, const QString& parte, const QString& empresa) {
    const auto ficha = [](const char* tabela, const char* chave, const QString& nome, const TSql& ordem = "recno",
                          bool visivel = true) {
        // When not visible, the query still runs, with a false condition: it gives no rows but
        // keeps the table's columns.
        return DadosDe(
            LeSql({"select * from ? where ? order by ?", Identificador(tabela),
                   visivel ? TSql{"?=?", Identificador(chave), nome}.E(Visiveis(tabela)) : TSql("false"), ordem}));
    };
    // Branches may each have somebody of that name. No other takes the place of one who is hidden from the user.
    const auto dela = [&](const char* tabela, const char* chave) {
        // The test is on the very record that the name stands for in this company, not on just any
        // of that name.
        const bool visivel = Existe(tabela, FichaChamada(tabela, chave, parte, empresa).E(Visiveis(tabela)));
        return ficha(tabela, chave, parte, FichasParaAEmpresa(empresa), visivel);
    };
    return {std::move(titulos),
            dela("cliente", "fantasia"),
            dela("fornec", "fantasia"),
            dela("vendedor", "nome"),
            ficha("revenda", "fantasia", parte),
            ficha("indica", "indicacao", parte),
            ficha("empresa", "descricao", empresa)};
}

}  // namespace torvic
