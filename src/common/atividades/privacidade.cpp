/*
 * Builds the SQL condition that hides private activities, joining with `or` the grounds on which
 * the user may see a row.
 */
#include "common/atividades/privacidade.h"

#include "common/sessao/supervisor.h"
#include "core/estado/variaveis.h"
#include "platform/sql/condicoes.h"

namespace torvic {

TSql CondicaoDePrivacidade(const QString& tabela) {
    if (UsuarioSupervisor()) return "true";
    const TSql atividade = Identificador(tabela);
    // Parts are tied to the activity by `numero`. Both `andamat` and `andamhs` are searched, and a
    // part counts only while its `fim` has no date.
    const auto esperaPeloUsuario = [&](const char* andamentos) {
        return TSql{"exists (select 1 from ? parte where parte.numero=?.numero and parte.atendente=? and ?)",
                    Identificador(andamentos), atividade, Variaveis.UsuarioAtivo, SemData("parte.fim")};
    };
    return {"(coalesce(?.privado,'')<>'T' or ? in (?.atendente,?.responsavel) or ? or ?)",
            atividade,
            Variaveis.UsuarioAtivo,
            atividade,
            atividade,
            esperaPeloUsuario("andamat"),
            esperaPeloUsuario("andamhs")};
}

}  // namespace torvic
