/*
 * Owns the scratch database in which the tables of a captured archive are mounted. A named lock
 * covers its use, from before the first emptying until after the drop. `montadas_` lists the
 * tables that are ready, so questions about others are answered without asking the server.
 */
#include "maintenance/troca/banco_captura.h"

#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "maintenance/myisam/montagem.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TParametrosConexao& RedeNesteComputador() {
    if (Variaveis.TipoEstacao == TTipoEstacao::Estacao) throw Erro("Faça esta operação no Servidor de Dados.");
    return TcDb->Rede.Parametros;
}

}  // namespace

// The computer is checked while `provisorio_` is initialised, before anything is created. The
// database has to exist before the lock is taken through its connection, and Esvazia waits for the
// lock, or it would wipe the tables of another run.
TBancoDeCaptura::TBancoDeCaptura() : nome_(TcDb->ArqCaptura.Parametros.Banco), provisorio_(RedeNesteComputador()) {
    provisorio_.Executa({"create database if not exists ?", Identificador(nome_)});
    trava_.emplace(TcDb->ArqCaptura, "troca", 0);
    Esvazia();
}

TBancoDeCaptura::~TBancoDeCaptura() {
    try {
        provisorio_.Conexao().Executa({"drop database if exists ?", Identificador(nome_)});
    } catch (const TErroSql&) {
        // The next run empties it.
    }
    // Released only after the drop, which could otherwise hit the database of the next run.
    trava_.reset();
    TcDb->ArqCaptura.Desconecta();
}

void TBancoDeCaptura::Esvazia() {
    montadas_.clear();
    Mudancas.reset();
    provisorio_.Executa({"create or replace database ?", Identificador(nome_)});
}

void TBancoDeCaptura::Monta(const QString& zip, const QStringList& tabelas, const QString& prefixo) {
    std::vector<TSql> provisorias;
    std::vector<TSql> mudancas;
    for (const QString& tabela : tabelas) {
        provisorias.push_back(provisorio_.Tabela(tabela));
        mudancas.push_back({"? to ?", provisorias.back(), Identificador(Tabela(tabela))});
    }
    // An archive that was refused half way leaves its first tables there.
    provisorio_.Executa({"drop table if exists ?", provisorias});
    MontaTabelas(provisorio_, {zip}, tabelas, prefixo);
    // One statement moves all the tables, say the provisional `cliente` to `captura.cliente`, and
    // `montadas_` grows only once it has succeeded.
    provisorio_.Executa({"rename table ?", mudancas});
    montadas_ += tabelas;
}

bool TBancoDeCaptura::TemColuna(const QString& tabela, const QString& coluna) const {
    return !AsQueTem(tabela, {coluna}).isEmpty();
}

QStringList TBancoDeCaptura::AsQueTem(const QString& tabela, QStringList colunas) const {
    if (!montadas_.contains(tabela)) return {};
    const TResultado vazia = LeSql({"select * from ? limit 0", Identificador(Tabela(tabela))});
    colunas.removeIf([&](const QString& coluna) { return vazia.IndiceDe(coluna) < 0; });
    return colunas;
}

bool TBancoDeCaptura::TemLinha(const QString& tabela, const TSql& condicao) const {
    return montadas_.contains(tabela) && Existe(Tabela(tabela), condicao);
}

}  // namespace torvic
