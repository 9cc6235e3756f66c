/*
 * Ties a temporary table to an object's lifetime: the constructor creates and fills it, replacing
 * a temporary one of the same name, and the destructor drops it.
 */
#include "db/acesso/temporaria.h"

#include "db/acesso/comandos.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

TTabelaTemporaria::TTabelaTemporaria(const QString& nome, const TSql& definicao, TConexao& conexao)
    : nome_(Identificador(nome)), conexao_(conexao) {
    GravaSql({"create or replace temporary table ? ?", nome_, definicao}, conexao_);
}

TTabelaTemporaria::~TTabelaTemporaria() {
    const TTrabalhoLongo::TSemCancelar inteiro;
    try {
        // Failures stop here, because an exception leaving a destructor would end the program.
        if (conexao_.Conectada()) conexao_.Executa({"drop temporary table if exists ?", nome_});
    } catch (const TErroSql&) {
        // It goes with the session.
    }
}

}  // namespace torvic
