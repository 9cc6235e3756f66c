#include "common/atividades/privacidade.h"

#include "common/sessao/supervisor.h"
#include "core/estado/variaveis.h"

namespace torvic {

TSql CondicaoDePrivacidade(const QString& tabela) {
    if (UsuarioSupervisor()) return "true";
    const TSql atividade = Identificador(tabela);
    return {"(coalesce(?.privado,'')<>'T' or ? in (?.atendente,?.responsavel))", atividade, Variaveis.UsuarioAtivo,
            atividade, atividade};
}

}  // namespace torvic
