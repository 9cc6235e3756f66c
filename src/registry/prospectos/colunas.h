#pragma once

#include "platform/widgets/grade.h"

/// How the prospects' lists are shown, in the registry and at the desk.
namespace torvic {

inline std::vector<TColunaGrade> ColunasDeProspectos() {
    return {{"fantasia", "Nome Fantasia", 38},
            {"vendedor", "Vendedor", 21},
            {"situacao", "Situação", 21},
            {"contato", "Últ. Contato", 20, "dd/mm/yyyy"}};
}

inline std::vector<TColunaGrade> ColunasDeAtividades() {
    return {{"numero", "Número", 14},
            {"inicio", "Início", 8, "dd/mm/yy"},
            {"resumoproblema", "Atividade", 20},
            {"responsavel", "Responsável", 11},
            {"prazoconclusao", "Prazo", 8, "dd/mm/yy"},
            {"fim", "Conclusão", 8, "dd/mm/yy"}};
}

}  // namespace torvic
