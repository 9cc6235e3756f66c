/*
 * Builds the agenda's captions at each call, one of two wordings for each field, from the kind of
 * firm and, for one caption, the country and a setting.
 */
#include "activities/agenda/termos.h"

#include "common/pessoal/pessoal.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"

namespace torvic {

TTermosDaAgenda TermosDaAgenda() {
    // Asked once, when the lambda is made, so that all captions agree. It returns a copy, since
    // its arguments are temporaries.
    const auto termo = [medica = ClinicaMedica()](const QString& usual, const QString& medico) {
        return medica ? medico : usual;
    };
    // The fields must keep the order of their declaration, and one left out would be an empty
    // caption. `Identidade` takes `AngolaNif` only for a clinic with `Pais` "ANGOLA"; another firm
    // there still gets "Identidade".
    return {
        .Janela = termo(" Agendamento", " Marcação Consulta"),
        .Funcionario = termo("Funcionário", "Médico"),
        .Setor = termo("Setor", "Especialidade"),
        .ColunaVendedor = termo("Vendedor / Funcionário", "Médico"),
        .SemVendedor = termo("Agenda sem Vendedor", "Agenda sem médico"),
        .Inclusao = termo("  Inclusão de agenda", "  Inclusão de Consulta"),
        .Alteracao = termo("  Alteração de Visita", "  Alteração de Consulta"),
        .DadosDoCliente = termo(" Dados do Cliente ", " Dados do Paciente "),
        .DigiteCliente = termo("Digite nome Cliente + (Enter)", "Digite nome do paciente + (Enter)"),
        .DigitePotencial =
            termo("Digite o nome do Cliente Potencial + (Enter)", "Digite nome do paciente potencial + (Enter)"),
        .Identidade = termo("Identidade", Variaveis.Pais == "ANGOLA" ? Configuracoes.AngolaNif : "Identidade"),
        .Fim = termo("Fim Visita ( Duplo Click )", "Fim consulta ( Duplo click )"),
        .Observacao = termo("Observação", "Objetivo"),
        .Conclusao = termo("Conclusão da Visita", "Receituário"),
    };
}

}  // namespace torvic
