#include "core/estado/variaveis.h"

namespace torvic {

TVariaveis Variaveis;

void TVariaveis::LimpaUsuario() {
    for (QString* texto : {&UsuarioAtivo, &IdUsuario, &TipoUsuarioAtivo, &SetorUsuario, &SexoUsuario,
                           &NomeCompletoUsuario, &EmailAssinaturaUsuario, &EmailUsuario}) {
        texto->clear();
    }
    ListaDireitos.clear();
    EmpresaVisivel.clear();
    EmpresaGrupo.clear();
}

}  // namespace torvic
