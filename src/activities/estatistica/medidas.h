#pragma once

#include "platform/sql/resultado.h"

/// What the statistics measure. The server does the counting, and nothing is written.
namespace torvic {

/// The two ends are included; when one is missing, nothing lies in it.
struct TPeriodoMedido {
    TDataHora Inicio, Fim;
    /// Where the duration of an activity without a return ends.
    TDataHora Agora;
};

// These give the columns `nome` and `qtde`, the largest count first.
/// Follow-ups by owner and activities by responsible, as they stand now.
TResultado NaoCiente();
TResultado NaoVisto();
TResultado Pendente();
/// By responsible, with `pontuacao`: for each kind of activity, its points times the square of its count.
TResultado Conclusao(const TPeriodoMedido& periodo);
/// By creator.
TResultado Criacao(const TPeriodoMedido& periodo);
/// By the activity's name: those of the staff, and those of the service accounts.
TResultado GerarAtividade(const TPeriodoMedido& periodo);
TResultado GerarAtividadeQuilar(const TPeriodoMedido& periodo);

qint64 SomaDaColuna(const TResultado& medida, const QString& coluna = "qtde");

/// The activities opened in the period and concluded, and all the active ones, that lasted over two minutes. Grouped by
/// "empresa" or "responsavel", the slowest first: `nome`, `qtde`, `aberto`, and in seconds the average `duracao` and
/// the `soma`.
TResultado TempoMedio(const TPeriodoMedido& periodo, const QString& grupo);
/// Of all those groups together; 0 when there is none.
qint64 MediaGeral(const TResultado& tempos);
/// Those of one responsible that the user may see, the longest first. `ativa` is 1 for a row of `atendcli`.
TResultado TemposDe(const TPeriodoMedido& periodo, const QString& responsavel);

struct TPosicaoNoRanking {
    QString Apelido;
    qint64 Criacao = 0, NaoCiente = 0, Pendente = 0, Concluido = 0, Pontuacao = 0;
    /// Points a day.
    double MediaGeral = 0;
};

struct TMedidasDoRanking {
    TResultado Criacao, NaoCiente, Pendente, Concluido;
};

/// Everybody who earned points, the best first.
std::vector<TPosicaoNoRanking> Ranking(const TMedidasDoRanking& medidas, const TPeriodoMedido& periodo);

}  // namespace torvic
