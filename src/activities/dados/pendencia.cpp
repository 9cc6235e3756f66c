/*
 * Answers whether an activity was billed and whether it may be concluded or returned to the
 * client. `TemTitulos` is the base: `FaltaPagamento` combines it with the total, and both the
 * refusals and `TemPendencia` rely on that result. Nothing here writes to the database.
 */
#include "activities/dados/pendencia.h"

#include "common/sessao/listas.h"
#include "common/titulos/documentos.h"
#include "common/titulos/fatos.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"

namespace torvic {
namespace {

void ExigePagamento(const QString& numero, TMoeda total) {
    ExigeNoCampo(!FaltaPagamento(numero, total), "total",
                 "é necessário lançar o Pagamento antes de concluir a Atividade  !!!");
}

}  // namespace

bool FoiRenegociada(const QString& numero) {
    return Existe("hstcobra", DoDocumento(numero));
}

// Stops at the first table that has a match. An agreement counts as billing, so a renegotiated
// activity is not asked for payment again.
bool TemTitulos(const QString& numero) {
    return Existe("recpag", CobradosPor(numero)) || Existe("hstconta", CobradosPor(numero)) || FoiRenegociada(numero);
}

void ExigeProntaParaConcluir(const QString& numero, const QString& solucao, TMoeda total) {
    ExigeNoCampo(!TextoLivre(solucao).isEmpty(), "solucao",
                 "Não é possível concluir uma Atividade sem a descrição da Solução  !!!");
    ExigePagamento(numero, total);
}

// The first failing test refuses and hides the later ones, so the user fills in the solution, then
// the end date, then the payment.
void ExigeProntaParaRetornar(const QString& numero, const QString& solucao, TMoeda total, TDataHora fim) {
    ExigeNoCampo(!TextoLivre(solucao).isEmpty(), "solucao",
                 "O Campo de Solução deve ser Preenchido antes da Baixa da Atividade !!!");
    ExigeNoCampo(!fim.Vazia(), "fim", "Não é possível Retornar ao cliente sem ter concluído a Atividade !!!");
    ExigePagamento(numero, total);
}

// The row's own columns are tested first, so the title tables are queried only when the end date
// and solution are filled and the total is above zero.
bool TemPendencia(const TLinha& atividade) {
    return atividade["fim"].Data().Vazia() || TextoLivre(atividade["solucao"].Texto()).isEmpty() ||
           FaltaPagamento(atividade["numero"].Texto(), atividade["total"].Moeda());
}

// `numero` is SQL, so it can be a column of an enclosing query as well as a value.
TSql PartesAbertas(const TSql& numero) {
    return TSql{"andamat.numero=? and atendente in (select apelido from vendedor where ?)", numero, ComSenha()}.E(
        SemData("andamat.fim"));
}

}  // namespace torvic
