/*
 * Finds a table's catalogue entry, picks the connection of its place and has `ExecutaEntrada`
 * bring it to the declared form. `GaranteTabela` and `TemNaRede` look at the database first and
 * declare only what they miss, while `DeclaraTabela` does its work at every call.
 */
#include "db/schema/declaracao.h"

#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/catalogo.h"
#include "db/schema/interprete.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TTabelaCatalogo& Entrada(const QString& nome) {
    const TTabelaCatalogo* tabela = Catalogo().Procura(nome);
    if (!tabela) throw TErro("A tabela " + nome.toStdString() + " não consta do catálogo");
    return *tabela;
}

}  // namespace

bool DeclaraTabela(const QString& nome, TConexao* conexao) {
    return ExecutaEntrada(Entrada(nome), conexao ? *conexao : ConexaoDaTabela(nome)) == TDesfecho::Declarada;
}

bool GaranteTabela(const QString& nome, const QString& coluna) {
    return ColunaExiste(ConexaoDaTabela(nome), Entrada(nome).NomeGravado(), coluna) || DeclaraTabela(nome);
}

bool DeclaraTabelaAusente(const QString& nome, TConexao& conexao) {
    const TTabelaCatalogo* tabela = Catalogo().Procura(nome);
    // Only the stored name will do: where "marca" is stored as "marcaa0", asking for "marca" gives
    // false and creates nothing.
    if (!tabela || tabela->NomeGravado() != nome.toLower()) return false;
    GaranteTabela(nome);
    return TabelaExiste(conexao, nome);
}

bool TemNaRede(const QString& tabela) {
    if (TabelaExiste(TcDb->Rede, tabela)) return true;
    const TTabelaCatalogo* declarada = Catalogo().Procura(tabela);
    // A table that the catalogue keeps elsewhere is merely absent here, but one that belongs here
    // and cannot be created throws.
    if (!declarada || declarada->Local != TLocalTabela::Rede) return false;
    if (!DeclaraTabela(tabela)) throw Erro("Não foi possível criar a tabela [" + tabela + "].");
    return true;
}

void LimpaTabela(const QString& tabela, TConexao& conexao) {
    if (TabelaExiste(conexao, tabela)) {
        GravaSql({"delete from ?", Identificador(tabela)}, conexao);
    } else if (Catalogo().Procura(tabela) && &ConexaoDaTabela(tabela) != &conexao) {
        // This goes one level deep at most: the second call gets the table's own connection, for
        // which the test above is false.
        LimpaTabela(tabela, ConexaoDaTabela(tabela));
    } else {
        // Only to have it created: its default rows stay.
        std::ignore = LeSql({"select 1 from ? limit 0", Identificador(tabela)}, conexao);
    }
}

TConexao& ConexaoDaTabela(const QString& nome) {
    return TcDb->Conexao(Entrada(nome).Local);
}

}  // namespace torvic
