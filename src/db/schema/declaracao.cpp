#include "db/schema/declaracao.h"

#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/schema/interprete.h"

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
    if (!tabela || tabela->NomeGravado() != nome.toLower()) return false;
    GaranteTabela(nome);
    return TabelaExiste(conexao, nome);
}

TConexao& ConexaoDaTabela(const QString& nome) {
    return TcDb->Conexao(Entrada(nome).Local);
}

}  // namespace torvic
