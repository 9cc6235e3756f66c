#pragma once

#include <QStringList>

#include "base/data.h"
#include "base/moeda.h"

namespace torvic {

/// An activity that the logged-in user opens by hand.
struct TNovaAtividade {
    /// The party or subject.
    QString Cliente;
    /// A registry had it when the user chose it: refused once none does.
    bool ClienteCadastrado = false;
    /// The client chosen, since other companies may have one of that name. When 0: the one whom the user means by it.
    qint64 IdCliente = 0;
    QString Contato;
    /// The activity's name.
    QString ResumoProblema;
    QString Assunto;
    QString Prioridade;
    /// The description, as typed.
    QString Problema;
    QString Responsavel;
    /// Who else follows it. The responsible is skipped.
    QStringList Copias;
    /// Follows the stamp in every follow-up row.
    QString Observacao;
    /// When empty: the creator's sector, or else the company in use.
    QString Empresa;
    TDataHora Prazo;
    TMoeda Total;
    bool Privado = false;
};

/// Numbers and writes the activity with the rows of its creator, its responsible and the copies, and returns the
/// number. One transaction, or part of the caller's: a failure throws, and leaves no row and no gap in the numbers.
QString CriaAtividade(const TNovaAtividade& atividade);

}  // namespace torvic
