#pragma once

#include <optional>

#include "activities/dados/alteracao.h"
#include "db/acesso/pesquisa.h"

/// Saving an activity, and the end of its life: concluded (`fim`), returned to the client (`retornocliente`) and, once
/// no follow-up is open, moved to the concluded tables (`TAlteracaoDeAtividade::Confirma`). Each command is one
/// transaction.
namespace torvic {

/// The creator, the responsible and supervisors do.
bool PodeDarRetorno(const TLinha& atividade);

/// Writes the columns that were changed, and with `anotaRetorno` says in the description who returned it. `confere`
/// gets the row as it is stored, and may refuse by throwing.
void GravaAtividade(const TChaveAtividade& chave, const std::vector<TCampoValor>& mudancas, bool anotaRetorno = false,
                    const std::function<void(const TLinha&)>& confere = {});

/// A follow-up as its owner read it.
struct TAndamentoLido {
    qint64 Recno = 0;
    QString Texto;
};

/// The responsible gives the solution and ends their part. A date left out stays as it is. `lidos` are the follow-ups
/// that they had seen, and `solucaoLida` the solution that theirs replaces: news that has reached one since then, or
/// another solution, refuses the conclusion, with a `TRecusa` that tells it.
void ConcluiAtividade(const TChaveAtividade& chave, const QString& solucao, TDataHora fim,
                      std::optional<TDataHora> retorno, const std::vector<TAndamentoLido>& lidos = {},
                      const std::optional<QString>& solucaoLida = {});

inline constexpr char RecusaSemCiente[] = " só pode dar conclusão depois de dar Ciente !!!";
/// Anybody else ends their own part.
void EncerraAndamento(const TChaveAtividade& chave, qint64 andamento);

/// `solucao` takes the place of the one that was read, `lida`.
void ReabreAtividade(const QString& numero, const QString& solucao = {}, const QString& lida = {});

/// Puts a text in the place of the former one in that column. What others wrote there stays, and so does a text of
/// their own.
void LevaTexto(const TAlteracaoDeAtividade& alteracao, const char* coluna, const QString& anterior,
               const QString& novo);

/// Archives the returned activities whose last open parts were those of people who have left since.
void ArquivaDeQuemSaiu();

inline constexpr char RecusaPorAndamentos[] =
    ", Não é possível excluir atendimento enquanto houver andamento associado. Verifique !!!";
/// Only an activity without follow-ups is deleted.
void ExcluiAtividade(const TChaveAtividade& chave);

}  // namespace torvic
