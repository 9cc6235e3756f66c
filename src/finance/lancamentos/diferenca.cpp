/*
 * Turns the gap between a title's expected and paid values into new titles and posts them.
 * `TiposDaDiferenca` offers the destinations, `ConfereClassificacao` checks the chosen centre and
 * account, and `LancamentoDaDiferenca` drafts the rows in memory. `LancaDiferenca` then rereads
 * the paid title, brings the draft up to date with it, fills in the link to it and inserts the
 * rows. Where the paid title is divided, a row for its original value goes before the difference
 * in `Titulos`, and later steps count on that order.
 */
#include "finance/lancamentos/diferenca.h"

#include "common/chaves/interruptores.h"
#include "common/titulos/familia.h"
#include "core/conversao/textos.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/visao.h"
#include "finance/titulos/nomes.h"
#include "finance/vinculos/ordem_de_servico.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// An open title for the difference, due with the paid one.
TTitulo TituloDaDiferenca(const TTitulo& titulo, const TDestinoDaDiferenca& destino) {
    // The sign is lost here: 90 or 110 paid for 100 expected both give 10, and the destination
    // type tells which way it went. History and link are left for the callers to fill in.
    return {
        .Tipo = destino.Tipo,
        .Empresa = titulo.Empresa,
        .Cliente = titulo.Cliente,
        .Documento = DocumentoDaDiferenca(titulo.Documento),
        .DataDocumento = titulo.DataDocumento,
        .DataVencimento = titulo.DataVencimento,
        .ValorPrevisto = (titulo.ValorReal - titulo.ValorPrevisto).Absoluto(),
        .CustoPrincipal = destino.CustoPrincipal,
        .CustoSecundario = destino.CustoSecundario,
        .FormaPagamento = titulo.FormaPagamento,
        .ClienteConta = destino.Conta,
        .TipoLancamento = PrimeiroPreenchido({destino.TipoLancamento, Lancamento::Normal}),
    };
}

// Copies the expected value, so that value must be final before the call.
void Quita(TTitulo& titulo, TData pagamento) {
    titulo.DataPagamento = pagamento;
    titulo.ValorReal = titulo.ValorPrevisto;
}

/// The row that keeps `valor` under the title's own centre.
TTitulo ParteOriginal(const TTitulo& titulo, TTipoTitulo tipo, const QString& conta, TMoeda valor) {
    TTitulo parte = TituloDaDiferenca(titulo, {.Tipo = tipo,
                                               .CustoPrincipal = titulo.CustoPrincipal,
                                               .CustoSecundario = titulo.CustoSecundario,
                                               .Conta = conta,
                                               .TipoLancamento = Lancamento::Distribuido});
    // Replaces the difference that `TituloDaDiferenca` worked out, and has to come before `Quita`,
    // which copies it into the paid value.
    parte.ValorPrevisto = valor;
    parte.Historico = titulo.Historico + " ( Diferença Valor Original )";
    parte.NovoVinculo.Como = TParentesco::Diferenca;
    Quita(parte, titulo.DataPagamento);
    return parte;
}

/// What other rows already stand for.
void TiraDaParteOriginal(TLancamentoDaDiferenca& lancamento, TMoeda valor) {
    // Counts on the original part being the first row, where `Divide` inserts it.
    TTitulo& original = lancamento.Titulos.front();
    // An original part of 110 with 100 already covered by other rows keeps 10. One of 100 falls to
    // zero and is removed, so that no row without value is posted.
    original.ValorPrevisto = original.ValorReal = original.ValorPrevisto - valor;
    if (original.ValorPrevisto == 0) lancamento.Titulos.erase(lancamento.Titulos.begin());
}

void Divide(TLancamentoDaDiferenca& lancamento, const TTitulo& titulo, TTipoTitulo tipo, TMoeda valor) {
    // Set before the early return: the paid title is divided even when its group's rows leave
    // nothing for an original part.
    lancamento.DivideOTitulo = true;
    // The rows of its group already stand for the expected value.
    if (titulo.EhDistribuidor() && (titulo.NoGrupo("DT") || titulo.NoGrupo("RT-"))) valor -= titulo.ValorPrevisto;
    // For a title whose group covers 100, a `valor` of 110 leaves a part of 10, and one of 100
    // leaves none.
    if (valor == 0) return;
    std::vector<TTitulo>& titulos = lancamento.Titulos;
    // The part takes the difference's account, read before the insertion. Putting a row at the
    // front moves the others, so references into `titulos` held by the caller no longer hold.
    titulos.insert(titulos.begin(), ParteOriginal(titulo, tipo, titulos.front().ClienteConta, valor));
}

}  // namespace

std::vector<TTipoTitulo> TiposDaDiferenca(TTipoTitulo visao, const TTitulo& titulo) {
    // Compared in centavos. Equal values count as not paid in excess.
    const bool aMais = titulo.ValorReal.Centavos() > titulo.ValorPrevisto.Centavos();
    const TFamiliaTitulo familia = FamiliaDoTipo(visao);
    if (familia == TFamiliaTitulo::Pagar || familia == TFamiliaTitulo::Comissao) {
        // Payables and commissions have a single destination: an excess goes to the settled type,
        // a shortfall stays open.
        return {aMais ? TipoQuitado(visao) : TipoAberto(visao)};
    }
    // The rest are handled as receivables. 110 received for 100 proposes `Recebido`; 90 proposes
    // `Receber`, and `Recebido` is not offered.
    return aMais ? std::vector{Recebido, Receber, Pagar, Pago} : std::vector{Receber, Pagar, Pago};
}

TSql ServeParaADiferenca(const QString& tabela, const TDestinoDaDiferenca& destino) {
    // The nature is that of the destination, not of the view. A chart account must also belong to
    // the chosen centre.
    TSql condicao = VisaoDoTipo(destino.Tipo).DaNatureza();
    if (tabela == "ccustos") condicao.E(PlanosDoCentro(destino.CustoPrincipal));
    return condicao;
}

void ConfereClassificacao(TTipoTitulo visao, const TDestinoDaDiferenca& destino) {
    // With the switch on, a commission view makes both fields compulsory, whatever
    // `CampoObrigatorio` says.
    const bool daComissao = FamiliaDoTipo(visao) == TFamiliaTitulo::Comissao && ConfigAtiva("principalobrigap");
    const struct {
        const QString& Nome;
        const char *Tabela, *Controle, *Rotulo, *InterruptorP, *InterruptorR;
    } nomes[] = {{destino.CustoPrincipal, "ccustop", "DfPrincipal", "Centro de Resultado", "principalobrigap",
                  "PrincipalObrigaR"},
                 {destino.CustoSecundario, "ccustos", "DfSecundario", "Plano de Contas", "secundarioobrigap",
                  "SecundarioObrigaR"}};
    // Both fields are checked for absence before either is looked up. What is compulsory depends
    // on the view; what serves, on the destination.
    for (const auto& n : nomes) {
        const bool obrigatorio = daComissao || CampoObrigatorio(visao, n.InterruptorP, n.InterruptorR);
        ExigeNoCampo(!obrigatorio || !n.Nome.trimmed().isEmpty(), n.Controle,
                     QString(n.Rotulo) + " não pode ficar em Branco !!!");
    }
    // They may have been chosen before another type was, or another centre.
    for (const auto& n : nomes) {
        // A blank that got past the first loop is optional, and passes here too.
        ExigeNoCampo(
            n.Nome.trimmed().isEmpty() || Existe(n.Tabela, "descricao", n.Nome, ServeParaADiferenca(n.Tabela, destino)),
            n.Controle, ", [" + n.Nome + "] não serve para onde a diferença vai ser lançada. Escolha de novo !!!");
    }
}

TLancamentoDaDiferenca LancamentoDaDiferenca(TTipoTitulo visao, const TTitulo& titulo,
                                             const TDestinoDaDiferenca& destino) {
    // Starts as an open balance, with link `Saldo`; the branches below change what their
    // destination needs. The link's origin stays unset until `LancaDiferenca` knows the stored
    // title.
    TLancamentoDaDiferenca lancamento{{TituloDaDiferenca(titulo, destino)}};
    TTitulo& diferenca = lancamento.Titulos.front();
    diferenca.Historico = destino.CustoSecundario + " Diferença Origem Recebido";
    diferenca.NovoVinculo.Como = TParentesco::Saldo;
    // No other row would count in its place.
    if (diferenca.EhDistribuidor()) diferenca.TipoLancamento = Lancamento::Normal;

    // Has to precede the `EhQuitado` branch, which would also accept `Pago` and would post the
    // original part as paid instead of received.
    if (destino.Tipo == Pago && FamiliaDoTipo(visao) == TFamiliaTitulo::Receber) {
        lancamento.Aviso = "Diferença lançada em Contas Pagas !!!";
        // A discount lessens what was received; an excess paid back is money of its own.
        diferenca.NovoVinculo.Como =
            titulo.ValorReal < titulo.ValorPrevisto ? TParentesco::Diferenca : TParentesco::Taxa;
        // "DISTRIBUIDO" is what a card's fee is known by.
        if (diferenca.NovoVinculo.Como == TParentesco::Taxa) diferenca.TipoLancamento = Lancamento::Normal;
        Quita(diferenca, titulo.DataVencimento);
        // With 100 expected and 90 received, posts 100 received and 10 paid, which net 90; with
        // 110 received, 110 and 10, which net 100. It comes last because `diferenca` no longer
        // refers to the same row after the insertion.
        Divide(lancamento, titulo, Recebido, std::max(titulo.ValorPrevisto, titulo.ValorReal));
    } else if (destino.Tipo == Pagar && TipoAberto(visao) == Receber) {
        lancamento.Aviso = "Diferença lançada em Contas a Pagar !!!";
    } else if (destino.Tipo == ComissaoPagar && visao == ComissaoPaga) {
        lancamento.Aviso = "Diferença lançada em Comissões a Pagar !!!";
        // Just this branch and the last one use the due date chosen by the user; elsewhere the
        // title's own stands.
        diferenca.DataVencimento = destino.Vencimento;
    } else if (EhQuitado(destino.Tipo)) {
        diferenca.TipoLancamento = Lancamento::Distribuido;
        diferenca.NovoVinculo.Como = TParentesco::Diferenca;
        diferenca.Historico = destino.CustoSecundario + " Lanç. Autom. de Diferença ";
        Quita(diferenca, titulo.DataPagamento);
        // 110 paid for 100 becomes two settled rows, 100 under the title's centre and 10 under the
        // chosen one. Nothing may touch `diferenca` after this call.
        Divide(lancamento, titulo, destino.Tipo, titulo.ValorPrevisto);
    } else {
        diferenca.DataVencimento = destino.Vencimento;
        diferenca.Historico = "Lançamento Automático de Diferença";
        // This just tells the user; the new title is posted whole.
        if (titulo.NoGrupo("RT-"))
            lancamento.Aviso =
                "Diferença lançada sem o rateio deste lançamento. Para reparti-la também, escolha-a e clique em "
                "Rateio.";
    }
    return lancamento;
}

void LancaDiferenca(qint64 recnoDoPago, TLancamentoDaDiferenca lancamento) {
    // The stored row, not the one on screen, is the source from here on. `at(0)` throws if the
    // record is gone.
    const TTitulo pago = LeTitulos({recnoDoPago}).at(0);
    // Another workstation may have renamed these since the list was loaded.
    for (TTitulo& titulo : lancamento.Titulos) {
        titulo.Empresa = pago.Empresa;
        titulo.Cliente = pago.Cliente;
        titulo.FormaPagamento = pago.FormaPagamento;
        titulo.NovoVinculo.Origem = pago.Identidade;
        // What remains is of the same centre, unless another was chosen.
        if (titulo.Tipo == TipoAberto(pago.Tipo) && titulo.CustoPrincipal.isEmpty() &&
            titulo.CustoSecundario.isEmpty()) {
            // Copied only when both are blank, so that a centre is never paired with an account
            // chosen for another.
            titulo.CustoPrincipal = pago.CustoPrincipal;
            titulo.CustoSecundario = pago.CustoSecundario;
        }
        // True for the part that a client still owes, as opposed to an excess or a row already
        // settled.
        const bool falta = titulo.Tipo == Receber && pago.ValorReal < pago.ValorPrevisto;
        // The save may have taken a card's fee off both values, or have given one back to the expected one.
        if (titulo.NovoVinculo.Como == TParentesco::Saldo && (falta || pago.ValorComTaxa <= 0))
            titulo.ValorPrevisto = (pago.ValorReal - pago.ValorPrevisto).Absoluto();
        // The rest concerns what is still owed. With 100 expected, a `ValorComTaxa` of 97 and 20
        // owed, the new title gets 19.40.
        if (!falta) continue;
        // What remains lacks the same card's fee.
        if (pago.ValorComTaxa > 0)
            titulo.ValorComTaxa = titulo.ValorPrevisto.Proporcao(pago.ValorComTaxa, pago.ValorPrevisto, 2);
        // It was invoiced with the whole, and would be invoiced again without the link to its order.
        titulo.DocumentoAuxiliar = OrdemDoTitulo(pago);
    }
    TTransacaoDeTitulos transacao;
    ExigeNomesEscolhidos(transacao, lancamento.Titulos, {&pago, 1});
    if (lancamento.DivideOTitulo) {
        // Asked before the insertion, while the new rows cannot yet be counted among the parts. If
        // the existing ones make up the expected value, the original part keeps just what exceeds
        // it.
        if (!pago.EmGrupoManual() && PartesValemOPrevisto(pago.Identidade))
            TiraDaParteOriginal(lancamento, pago.ValorPrevisto);
        AlteraTitulo(pago, {"tipolancamento=?", Lancamento::Distribuidor});
    }
    // The new rows and the change to the paid title share one confirmation.
    InsereTitulos(lancamento.Titulos);
    transacao.Confirma();
}

bool RepoeParteOriginal(const TTitulo& titulo) {
    if (!DivididoPorDiferenca(titulo.Identidade)) return false;
    // Uses the title's own type and account, as there is no chosen destination here. The link's
    // origin is set next because `ParteOriginal` leaves it empty. No transaction is opened, so the
    // caller's applies.
    TTitulo parte = ParteOriginal(titulo, titulo.Tipo, titulo.ClienteConta, titulo.ValorPrevisto);
    parte.NovoVinculo.Origem = titulo.Identidade;
    InsereTitulo(parte);
    return true;
}

bool ValoresPresos(const TTitulo& titulo) {
    // The title itself is asked first; the search for a difference runs only if it represents no
    // other.
    return titulo.Representa() || TemDiferenca(titulo.Identidade);
}

}  // namespace torvic
