#pragma once

#include "common/titulos/transacao.h"

/// By what an exchange with another installation tells which side's version of a title is the later one.
namespace torvic {

/// What a title's money is in: its own payment. The sources of a split only look paid.
inline const TSql TituloPago = "(coalesce(datapagamento,0)>0 and coalesce(documentoauxiliar,'') not like 'DT%{%')";

/// After the one in `situacao`, whatever the clock of the installation that wrote that.
inline const TSql NovoMomento =
    "greatest(now(),coalesce(cast(nullif(substring(situacao,2),'') as datetime)+interval 1 second,now()))";

/// The `situacao` of a title that is about to lose its payment, if it has one.
inline const TSql SituacaoSemPagamento = "if(situacao like 'P%',concat('A'," + NovoMomento + "),situacao)";

/// The `situacao` of an open title that a split gives back: later than what the split had, and earlier than any
/// payment.
inline const TSql SituacaoDevolvida =
    "concat('A',coalesce(cast(nullif(substring(situacao,2),'') as datetime),'2000-01-01 00:00:00')+interval 1 second)";

/// For the end of a SET list on `recpag` or `hstconta`: every write of a title has it. `situacao` gets "P" or "A" and
/// the moment when the title was last paid or reopened. Neither moment ever goes back. The version that is corrected
/// may have come from a clock that is ahead: then it is a minute later, for each slip and note that the other end adds
/// to that version makes it a second later.
inline const TSql MomentoDaAlteracao =
    "situacao=if(" + TituloPago + "=(coalesce(situacao,'') like 'P%'),situacao,concat(if(" + TituloPago + ",'P','A')," +
    NovoMomento +
    ")),datahoraatualizado=greatest(now(),coalesce(datahoraatualizado+interval if(datahoraatualizado>now()+interval 10 "
    "second,60,1) second,now()))";

/// The same for a write that corrects nothing, such as a new name. The title gives way to what another end may have
/// corrected since its last package that came in, and to all of the last four weeks. That may be long before the period
/// of the next package, which has the titles with a new slip in any case. What a branch remembers of others from before
/// it opened is the head office's.
inline const TSql MomentoDeRotina =
    "datahoraatualizado=greatest(least(now()-interval 28 day,coalesce((select min(momento) from renome where "
    "campo='chegou' and momento>now()-interval 6 month and (momento>=coalesce((select max(momento) from renome where "
    "campo='aberta'),0) or antigo in (select antigo from renome where campo='aberta'))),now())),"
    "coalesce(datahoraatualizado+interval 1 second,0))";
/// That of a slip's number or remittance, of a note or of a service order, which an exchange joins to whichever version
/// of the title stays. Where nobody exchanges titles, lists show when it was.
TSql MomentoDoBoleto();

/// The `situacao` of a title that is paid as it is inserted.
inline const TSql PagoAgora = "concat('P',now())";

/// Gives the titles of `tabela` that a workstation without `situacao` has paid or reopened the one that they should
/// have.
void AcertaSituacoes(const TTransacaoDeTitulos& transacao, const QString& tabela);

}  // namespace torvic
