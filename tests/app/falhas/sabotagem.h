#pragma once

#include <QString>

/// This test program stands between the product and the two library calls by which it changes anything for good:
/// sending a statement and renaming a file. Each call is a step, whose text is the statement or "file " and the new
/// name. The statement that also frees locks begins with its "commit" or "rollback".
namespace torvic {

/// Both at once are a power cut.
enum class TVitima { Programa, Servidor, Ambos };

struct TQueda {
    TVitima Vitima = TVitima::Programa;
    /// It comes just before the first step whose text matches this regular expression,
    QString Passo;
    /// or before the one that many steps further on,
    int Adiante = 0;
    /// or that much after that step has begun.
    int Microssegundos = 0;
    /// When given, nobody is killed, and the step waits for this shell command instead.
    QString Comando = {};
};

/// Has the victim killed, once, with SIGKILL.
void ArmaQueda(const TQueda& queda);
/// Waits for a kill that is on its way. False when its step never came.
bool DesarmaQueda();

/// Makes each step take as long as over a real network, so that racing commands overlap from end to end.
void AtrasaPassos();

}  // namespace torvic
