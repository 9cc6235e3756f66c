#pragma once

#include "finance/boletos/boletos.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/boletos/pagador.h"
#include "finance/boletos/remessa_pendente.h"
#include "finance/titulos/titulo.h"
#include "platform/report/documento.h"

/// What becomes of numbered slips of one account. `instrucoes` are lines for all of them. Failures throw TErro.
namespace torvic {

TContaBancaria ContaDe(const std::vector<TBoleto>& boletos);

/// Who pays them, company by company.
std::vector<TPagador> PagadoresDe(const std::vector<TBoleto>& boletos);

/// In the account's layout, company by company, each with its own address. `incompletos` gets the documents whose slips
/// had no room for all the lines.
TDocumento PaginasDosBoletos(const std::vector<TBoleto>& boletos, const QString& instrucoes = {},
                             QStringList* incompletos = nullptr);

/// The numbers of those that have no open title of that payer, value and due date: it was settled, changed or removed.
QStringList BoletosAlterados(const std::vector<TBoleto>& boletos);
/// Throws if there is one, but for the numbers in `exceto`: its payer would pay what is no longer owed.
void ExigeInalterados(const std::vector<TBoleto>& boletos, const QStringList& exceto = {});

/// Those that no bank registers, and nobody could pay: they fell due before the day of their document, before they were
/// given their number here or, for a remittance, before today. "[A] de ACME"
QStringList VencidosAntesDoRegistro(const std::vector<TBoleto>& boletos, bool naRemessa);

/// What to do about a slip that went into a remittance otherwise than its title is now. Nobody can tell whether the
/// file was sent.
inline const QString ComoMudarNoBanco =
    "Se o banco já o registrou, é isso que ele cobra: peça a ele a alteração, ou apague o número do título, emita "
    "outro boleto e peça a baixa do antigo. Se a remessa ainda não foi enviada, gere-a de novo, com todos os boletos "
    "dela, e envie só a nova.";

/// Those of open titles that were last remitted with another value, due date or payer, which the bank still charges, or
/// to another bank, or with another carteira, convênio or the like, under which alone the bank knows the slip: "[A]
/// (101), ao banco 237, de 100,00 para 15/04/2024, em nome de [CPF], com outro código de barras".
QStringList RemetidosDeOutroModo(const std::vector<TBoleto>& boletos);
/// The same to tell whoever has just corrected a title, perhaps by giving it to another client; empty if the bank has
/// its slip as it should be, or none.
QString AvisoDoBoletoNoBanco(const TTitulo& titulo, bool outroCliente);
/// For whoever enters that open titles are to be paid otherwise, by a cheque for a later day or a card, say: which of
/// their slips the bank still charges. Empty without any.
QString AvisoDeOutroMeio(std::span<const TTitulo> titulos);
/// The same for whoever has just given a title another number, unless that is one of its slips.
QString AvisoDeOutroNumero(const TTitulo& titulo);
/// For whoever enters the payment of open titles by hand: which of their slips the bank still charges. Empty without
/// any, and where no return was ever read.
QString AvisoDePagoAMao(std::span<const TTitulo> titulos);
/// Those of open titles that nobody can pay any more, as the bank wrote them off or they were paid: "[A] (101), em
/// 15/05/2024".
QStringList BaixadosPeloBanco(const std::vector<TBoleto>& boletos);
/// The same of those whose remittance it refused.
QStringList RecusadosPeloBanco(const std::vector<TBoleto>& boletos);

struct TRemessaGravada {
    QString Arquivo;
    /// As the account names it.
    QString Banco;
    qint64 Lote = 0;
    /// Earlier remittances, cut short after they had their lot, that were finished first.
    QStringList Recuperadas;
};

/// Writes the remittance under a name that is still free in `PastaDeRemessas`. The account's lot number advances only
/// with a file that was written. Refuses payers who lack something that the bank asks for, and names them all.
TRemessaGravada GravaRemessa(const std::vector<TBoleto>& boletos, const QString& instrucoes = {});

}  // namespace torvic
