/*
 * Checks the working hours and absences typed for a staff member, refusing the edit at the field
 * that has to be filled or corrected. Both pair checks act once an end of the pair was changed, so
 * older incomplete data does not block an unrelated edit.
 */
#include "registry/pessoal/jornada.h"

#include "registry/base/regras.h"
#include "registry/base/semana.h"
#include "registry/ponto/batida.h"

namespace torvic {
namespace {

void ConfereAusencia(const TCampo& inicio, const TCampo& fim, const QString& qual) {
    if (!inicio.Alterado() && !fim.Alterado()) return;
    ExigeNoCampo(inicio.Data().Vazia() == fim.Data().Vazia(), (inicio.Data().Vazia() ? inicio : fim).Nome(),
                 ", informe o início e o fim " + qual + " !!!");
    // Both dates are present or both are empty by now; a period that starts and ends on one day
    // passes.
    ExigeNoCampo(inicio.Data() <= fim.Data(), fim.Nome(), ", o fim " + qual + " não pode ser anterior ao início !!!");
}

void ConfereTurno(const TCampo& entrada, const TCampo& saida, const QString& dia) {
    if (!entrada.Alterado() && !saida.Alterado()) return;
    ConfereHora(entrada);
    ConfereHora(saida);
    ExigeNoCampo(entrada.Nulo() == saida.Nulo(), (entrada.Nulo() ? entrada : saida).Nome(),
                 ", " + dia + ": informe a entrada e a saída do turno !!!");
}

}  // namespace

void ConfereJornada(const TDataset& ficha) {
    for (const TDiaDaSemana& dia : Semana) {
        // Entry and exit alternate in Batidas, so 0 pairs with 1 and 2 with 3: two shifts a day.
        for (const int i : {0, 2}) {
            ConfereTurno(ficha[dia.Prefixo + Batidas[i]], ficha[dia.Prefixo + Batidas[i + 1]], dia.Nome);
        }
    }
    ConfereAusencia(ficha["feriasinicio"], ficha["feriasfim"], "das férias");
    ConfereAusencia(ficha["ostrelainiciodesativar"], ficha["ostrelafimdesativar"], "do período sem atividades");
}

bool MudouHorario(const TDataset& ficha) {
    return std::ranges::any_of(ficha.Alterados(), [](const TCampo* campo) {
        return campo->Nome().contains("turno") || campo->Nome() == "registrapontoeletronico";
    });
}

}  // namespace torvic
