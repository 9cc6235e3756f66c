/*
 * Runs a script's statements one by one, each in a retry loop of its own. `Executa` has
 * `RetomaConexao` called before every attempt, and after a failure `QuerRepetir` asks the user
 * whether to go on.
 */
#include "common/tabelas/script.h"

#include "core/mensagem.h"
#include "db/conexoes.h"
#include "platform/sql/erro_sql.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {
namespace {

bool QuerRepetir(const QString& tabela, const QString& erro) {
    Mensagem({.Texto = "criação de arquivo via script " + erro, .Cor = Cores::Amarelo});
    return Pergunta({.Texto = ", (ExecutarScript) não foi possível executar o script da tabela (" + tabela +
                              ") com o retorno:\n" + erro + "\nAtenção !!! Devo continuar tentando ?",
                     .Titulo = "Importante !!!"});
}

bool Executa(TConexao& conexao, const TSql& comando, const QString& tabela) {
    while (RetomaConexao(conexao, "ExecutarScript = 1")) {
        try {
            conexao.Executa(comando);
            return true;
        } catch (const TErroSql& erro) {
            // Within a transaction the caller must decide: repeating this statement alone would
            // not bring back earlier ones if the failure undid them.
            if (conexao.EmTransacao()) throw;
            if (erro.Falha() == TFalhaSql::JaExiste) return true;
            if (!QuerRepetir(tabela, erro.Retorno())) return false;
        }
    }
    return false;
}

}  // namespace

bool ExecutarScript(TConexao& conexao, const std::vector<TSql>& comandos, const QString& tabela, TGauge* grafico) {
    if (grafico) grafico->Inicia(static_cast<int>(comandos.size()));
    for (const TSql& comando : comandos) {
        // What ran before stays done; nothing here takes it back.
        if (!Executa(conexao, comando, tabela)) return false;
        if (grafico) grafico->Avanca();
    }
    return true;
}

}  // namespace torvic
