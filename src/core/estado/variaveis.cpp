/*
 * Holds the process-wide state and resets the part that belongs to a login.
 */
#include "core/estado/variaveis.h"

#include "torvic_version.h"

namespace torvic {

const QString TVariaveis::VersaoSistema = TORVIC_VERSION;

TVariaveis Variaveis;

void TVariaveis::LimpaUsuario() {
    // A new text field about the user must join this list, or it outlives the logout.
    // `EmpresaPadrao` and the switches are kept.
    for (QString* texto : {&UsuarioAtivo, &IdUsuario, &TipoUsuarioAtivo, &SetorUsuario, &SexoUsuario,
                           &NomeCompletoUsuario, &EmailAssinaturaUsuario, &EmailUsuario, &EmpresaCedida}) {
        texto->clear();
    }
    ListaDireitos.clear();
    EmpresaVisivel.clear();
    EmpresaGrupo.clear();
    EmpresaOculta.clear();
    SoEmpresasMarcadas = false;
}

}  // namespace torvic
