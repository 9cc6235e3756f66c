/*
 * Lays out a week of fields, one row per day, and refuses impossible periods and times. One
 * constant table of days serves both the grid, which joins a day's prefix to a column's suffix to
 * reach a field of the record, and the lookup of a day from a date. The checks keep no state and
 * tie each refusal to a field.
 */
#include "registry/base/semana.h"

#include <QGridLayout>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/leiaute.h"
#include "registry/base/regras.h"

namespace torvic {

const std::array<TDiaDaSemana, 7> Semana{{{"seg", "Segunda", "segunda"},
                                          {"ter", "Terça", "terca"},
                                          {"qua", "Quarta", "quarta"},
                                          {"qui", "Quinta", "quinta"},
                                          {"sex", "Sexta", "sexta"},
                                          {"sab", "Sábado", "sabado"},
                                          {"dom", "Domingo", "domingo"}}};

// The table starts on Monday, so day number 2 must give index 0: (2 + 5) % 7 = 0. Day 1 gives 6,
// Sunday.
const TDiaDaSemana& DiaDaSemana(TData data) {
    return Semana[(data.DiaDaSemana() + 5) % 7];
}

void ConferePeriodo(TData inicio, TData fim) {
    ExigeNoCampo(!inicio.Vazia(), "inicio", ", data inicial incorreta !!!");
    ExigeNoCampo(!fim.Vazia(), "fim", ", data final incorreta !!!");
    ExigeNoCampo(inicio <= fim, "fim", ", a data final não pode ser anterior à inicial !!!");
    // The end may go as far as the more generous of the two limits. From 1 March 2023 the first
    // stops at 28 February 2024, while the second still admits the 29th.
    ExigeNoCampo(fim <= (inicio - 1).MaisMeses(12) || fim < inicio.MaisMeses(12), "fim",
                 ", o período não pode ser maior que um ano !!!");
}

void ConfereHora(const TCampo& campo) {
    // A time that was not changed passes whatever it holds, so an old value does not block other
    // edits. 24:00 itself is refused.
    ExigeNoCampo(!campo.Alterado() || (THora() <= campo.Hora() && campo.Hora() < THora(24, 0)), campo.Nome(),
                 ", a hora deve estar entre 00:00 e 23:59 !!!");
}

QWidget* QuadroDaSemana(TDataset& ficha, const std::vector<TTurnoDaSemana>& turnos) {
    auto* quadro = new QWidget;
    auto* grade = new QGridLayout(quadro);
    grade->setContentsMargins({});
    grade->setSpacing(Espaco / 2);
    // Row by row, which is the tab order. An empty column sets each shift apart.
    for (int linha = 2; const TDiaDaSemana& dia : Semana) {
        grade->addWidget(Legenda(dia.Nome), linha, 0);
        int coluna = 1;
        for (const TTurnoDaSemana& turno : turnos) {
            // The titles go in only during the first day's pass. Two shifts of two columns put
            // their controls in columns 2, 3, 5 and 6, with the gaps at 1 and 4.
            const bool primeira = &dia == &Semana.front();
            grade->setColumnMinimumWidth(coluna++, Espaco);
            if (primeira) grade->addWidget(Faixa(turno.Titulo), 0, coluna, 1, int(turno.Colunas.size()));
            for (const TColunaDaSemana& celula : turno.Colunas) {
                if (primeira) grade->addWidget(Nota(celula.Titulo), 1, coluna);
                QWidget* controle = celula.Controle(dia.Prefixo + celula.Sufixo);
                controle->setAccessibleName(dia.Nome + ", " + turno.Titulo + ", " + celula.Titulo);
                ficha[dia.Prefixo + celula.Sufixo].Rotulo = controle->accessibleName();
                grade->addWidget(controle, linha, coluna++);
            }
        }
        grade->setColumnStretch(coluna, 1);
        ++linha;
    }
    quadro->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    return quadro;
}

}  // namespace torvic
