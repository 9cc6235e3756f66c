/*
 * Turns the entries of a return into settled titles and new rows for fees, interest and further
 * payments. Baixa changes the title in memory and keeps a pointer to it, while Lanca queues a row
 * and its fact at the same index of two vectors. Grava then stores the settlements, numbers and
 * inserts the rows, and passes their facts on with the identities they got. Titles given to Baixa
 * must therefore stay at their address until Grava has run.
 */
#include "finance/boletos/retorno/lancamentos_do_retorno.h"

#include "base/lotes.h"
#include "common/numeracao/numeracao.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/valores.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// Stores the payments of titles that the caller has locked. Those in `deOutraConta` go to `conta`.
void GravaBaixas(const TTransacaoDeTitulos& transacao, std::span<TTitulo* const> titulos,
                 const std::vector<qint64>& deOutraConta, const QString& conta) {
    constexpr std::size_t PorComando = 250;
    std::vector<qint64> divididos;
    for (const TTitulo* titulo : titulos)
        if (titulo->EhDistribuidor() || titulo->ValorComTaxa > 0) divididos.push_back(titulo->Identidade);
    // It is opened before the update and concluded after it, so that it spans the change of those
    // titles.
    const TAcompanhamento familia(transacao, divididos);
    for (const auto lote : EmLotes(titulos, PorComando)) {
        std::vector<qint64> recnos;
        std::vector<TValor> datas, valores;
        for (const TTitulo* titulo : lote) {
            recnos.push_back(titulo->Recno);
            datas.emplace_back(titulo->DataPagamento);
            valores.emplace_back(titulo->ValorReal);
        }
        // One command settles the whole batch: field gives the place of the row's recno in the
        // list and elt picks the value at that place. With recnos 7 and 9, row 9 gets the second
        // date and the second amount, so the three lists must keep the same order. MySQL assigns
        // from left to right, so valorprevisto is worked out before valorcomtaxa is emptied.
        const qint64 baixados =
            GravaSql({"update recpag set tipo=?,datapagamento=elt(field(recno,?),?),valorreal=elt(field(recno,?),?),"
                      "conciliado='SIM',valorprevisto=?,valorcomtaxa=null,? where recno in (?) and concat(tipo) in (?) "
                      "and ?",
                      CodigoDoTipo(Recebido), recnos, datas, recnos, valores, ValorDevido, CarimboDoTitulo(), recnos,
                      CodigosDoTipo(Receber), SemPagamento});
        // The condition leaves out titles that are no longer open or have a payment by now, which
        // makes the count fall short. Earlier batches are already written then, so the error has
        // to end the transaction.
        if (baixados != std::ssize(lote))
            throw TErro("Um título mudou durante a leitura do retorno. Nada foi baixado.");
    }
    if (!deOutraConta.empty())
        GravaSql({"update recpag set clienteconta=?,? where recno in (?)", conta, MomentoDaAlteracao, deOutraConta});
    familia.Conclui();
    for (TTitulo* titulo : titulos) titulo->CodigoLido = CodigoDoTipo(Recebido);
}

void NumeraDocumentos(std::span<TTitulo> titulos) {
    std::map<QString, std::vector<TTitulo*>> porEmpresa;
    for (TTitulo& titulo : titulos) porEmpresa[titulo.Empresa].push_back(&titulo);
    for (const auto& [empresa, seus] : porEmpresa) {
        // The numbers are drawn once for each company, as many as it has rows, and dealt out in
        // the order of the rows.
        const QStringList numeros = ProximosNumeros(empresa, "DC", "recpag", std::ssize(seus));
        for (qsizetype i = 0; i < numeros.size(); ++i) seus[i]->Documento = numeros[i];
    }
}

}  // namespace

TLancamentosDoRetorno::TLancamentosDoRetorno(const TTransacaoDeTitulos& transacao, const TPedidoDeRetorno& pedido,
                                             TData hoje, TBoletosDoRetorno& boletos, TFatosDoRetorno& fatos)
    : transacao_(transacao),
      pedido_(pedido),
      hoje_(hoje),
      boletos_(boletos),
      fatos_(fatos),
      dinheiro_(NomeAtualDaForma("DINHEIRO")) {}

TMoeda TLancamentosDoRetorno::Baixa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
    if (!boletos_.DaConta(titulo)) {
        titulo.ClienteConta = pedido_.Conta;
        deOutraConta_.push_back(titulo.Recno);
    }
    // He was to pay by card, and pays by slip what its operator would have kept, too.
    titulo.ValorPrevisto = titulo.ValorDevido();
    LancaTarifa(ocorrencia, titulo, conta);
    const TMoeda juros = LancaJuros(ocorrencia, titulo, conta);
    titulo.Tipo = Recebido;
    titulo.DataPagamento = DiaDoPagamento(ocorrencia);
    // Of 105 received with 5 of interest in a row of its own, the title gets 100 and the method
    // returns 105. If LancaJuros returned 0, the title gets the whole 105.
    titulo.ValorReal = ocorrencia.Recebido > 0 ? ocorrencia.Recebido - juros : titulo.ValorPrevisto;
    titulo.Conciliado = true;
    baixados_.push_back(&titulo);
    // Those that the title had were taken back by hand. It may have been entered in place of a deleted one, with which
    // its payments went.
    fatos_.DesfazPagamentos(ocorrencia.Numero, [&](const TFatoDeTitulo& pagamento) {
        return pagamento.Titulo == titulo.Identidade ||
               (pagamento.Conta == conta && !boletos_.Existe(pagamento.Titulo));
    });
    // Noted only after the older payments were undone, or the call above would undo this one too.
    AnotaPagamento(ocorrencia, titulo, conta);
    return titulo.ValorReal + juros;
}

void TLancamentosDoRetorno::Acrescenta(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
    LancaTarifa(ocorrencia, titulo, conta);
    const TMoeda pago = ocorrencia.Recebido - LancaJuros(ocorrencia, titulo, conta);
    // A title with a difference keeps its amount, and the further payment becomes a row of its
    // own, stored at once. Otherwise the amount grows: a title paid 60 that gets 40 more stands at
    // 100. There the title's row is written here, but the fact of the payment waits for the next
    // Grava.
    if (TemDiferenca(titulo.Identidade)) {
        Lanca(ocorrencia, titulo, conta,
              {.Tipo = Recebido,
               .Valor = pago,
               .Destino = {titulo.CustoSecundario, titulo.CustoPrincipal},
               .Historico = "Outra parte do boleto lançada por Baixa Automática",
               .Fato = TFato::Pagamento});
        Grava();
        return;
    }
    const TAcompanhamento familia(transacao_, {titulo.Identidade});
    titulo.ValorReal += pago;
    AlteraTitulo(titulo, {"valorreal=?", titulo.ValorReal});
    familia.Conclui();
    AnotaPagamento(ocorrencia, titulo, conta);
}

/// Whether an earlier reading posted that fee or interest from this payment and its row is still there. The row's own
/// payment may have been taken back, and is then made again.
bool TLancamentosDoRetorno::JaLancado(const TOcorrenciaDeRetorno& ocorrencia, TTipoTitulo tipo, TMoeda valor) {
    const TFamiliaTitulo familia = FamiliaDoTipo(tipo);
    int iguais = 0;
    for (TFatoDeTitulo* fato : fatos_.De(ocorrencia, TFato::Lancamento)) {
        // A dated fact bears the date and amount of the whole payment, as Lanca notes them, and
        // not the fee's. One without a date can only be compared by the amount of the fee or
        // interest itself.
        const bool deste =
            fato->Data.Vazia() ? fato->Valor == valor : ocorrencia.EhPagamentoDe(fato->Data, fato->Valor);
        if (!deste) continue;
        const TTitulo* const lancado = boletos_.Titulo(fato->Titulo);
        // That of an earlier payment has an earlier date.
        const TData desde = fato->Data.Vazia() ? ocorrencia.Data : TData();
        // A title not held in memory is looked for in the database instead, under the same
        // conditions of family and date.
        const bool existe = lancado ? FamiliaDoTipo(lancado->Tipo) == familia && lancado->DataDocumento >= desde
                                    : boletos_.Existe(fato->Titulo) &&
                                          Existe("hstconta", {"id_titulo=? and tipo in (?) and "
                                                              "coalesce(datadocumento,0)>=coalesce(?,0)",
                                                              fato->Titulo, CodigosDaFamilia(familia), desde});
        // Only rows that still exist are counted. For the second of two equal payments IguaisAntes
        // is 1, so the first match is passed over and the second is taken.
        if (!existe || iguais++ < ocorrencia.IguaisAntes) continue;
        // This claims an undated fact for the payment, so that a different payment with the same
        // fee does not match it too. Only memory changes here.
        fato->Data = ocorrencia.Data;
        fato->Valor = ocorrencia.Recebido;
        if (lancado && !lancado->Pago()) BaixaTitulo(*lancado, hoje_, valor, "conciliado='SIM'");
        return true;
    }
    return false;
}

void TLancamentosDoRetorno::LancaTarifa(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta) {
    // JaLancado is asked before the destination, because it also settles again a row that lost its
    // payment. That has to happen even when no new fee could be posted.
    if (ocorrencia.Tarifa <= 0 || JaLancado(ocorrencia, Pago, ocorrencia.Tarifa) || !pedido_.Tarifa.Completo()) return;
    Lanca(ocorrencia, titulo, conta,
          {.Tipo = Pago,
           .Valor = ocorrencia.Tarifa,
           .Destino = pedido_.Tarifa,
           .Historico = "Tarifa Bancária lançada por Baixa Automática"});
}

/// Returns what has a row of its own, which is then not counted in the title too.
TMoeda TLancamentosDoRetorno::LancaJuros(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta) {
    const TMoeda juros = ocorrencia.Juros;
    // Interest that takes up all that was received would leave the title nothing, so it gets no
    // row. Without an amount received the test is skipped, as Baixa then uses the amount due.
    if (juros <= 0 || (ocorrencia.Recebido > 0 && juros >= ocorrencia.Recebido)) return 0;
    // Interest posted earlier is still returned, or the caller would count it in the title a
    // second time. Without a destination the result is 0, and the interest stays in the title's
    // amount.
    if (JaLancado(ocorrencia, Recebido, juros)) return juros;
    if (!pedido_.Juros.Completo()) return 0;
    Lanca(ocorrencia, titulo, conta,
          {.Tipo = Recebido,
           .Valor = juros,
           .Destino = pedido_.Juros,
           .Historico = "Juros pago por cliente lançada por Baixa Automática"});
    return juros;
}

void TLancamentosDoRetorno::Lanca(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& origem, qint64 conta,
                                  const TNovo& novo) {
    // A fee or interest is of the day on which it is posted, whenever the client paid.
    const bool doCliente = novo.Fato == TFato::Pagamento;
    const TData pagamento = doCliente ? DiaDoPagamento(ocorrencia) : hoje_;
    lancados_.push_back({.Tipo = novo.Tipo,
                         .Empresa = origem.Empresa,
                         .Cliente = origem.Cliente,
                         .DataDocumento = hoje_,
                         .DataVencimento = hoje_,
                         .ValorPrevisto = novo.Valor,
                         .DataPagamento = pagamento,
                         .ValorReal = novo.Valor,
                         .Conciliado = true,
                         .CustoPrincipal = novo.Destino.CentroDeResultado,
                         .CustoSecundario = novo.Destino.PlanoDeContas,
                         .FormaPagamento = dinheiro_,
                         .ClienteConta = boletos_.DaConta(origem) ? origem.ClienteConta : pedido_.Conta,
                         .NumeroDocumento = ocorrencia.Numero,
                         .Historico = novo.Historico,
                         .NovoVinculo = {TParentesco::Banco, origem.Identidade}});
    // The identity is 0 until Grava inserts the row. Date and amount are those of the entry and
    // not of the row, since JaLancado and JurosDe find the row by its payment.
    fatosDosLancados_.push_back({0, novo.Fato, conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Recebido,
                                 doCliente ? ParaQt(pagamento.Iso()) : QString()});
}

void TLancamentosDoRetorno::AnotaPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo,
                                           qint64 conta) {
    // The fact keeps the entry's own date even when the title is settled on the day of credit,
    // because a repeated entry is recognised by it. The settlement date goes along as text.
    fatos_.Anota({titulo.Identidade, TFato::Pagamento, conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Recebido,
                  ParaQt(DiaDoPagamento(ocorrencia).Iso())});
}

/// The payment date of the title that it settles.
TData TLancamentosDoRetorno::DiaDoPagamento(const TOcorrenciaDeRetorno& ocorrencia) const {
    return pedido_.DataDeCredito ? ocorrencia.Credito : ocorrencia.Data;
}

std::vector<TTitulo> TLancamentosDoRetorno::JurosDe(const TFatoDeTitulo& pagamento) {
    // The fee has an 'L' fact with the same date and amount, and only the type keeps it out. This
    // reads the tables, so rows still queued are not found.
    return LeTitulos(TSelecao{
        .Tabela = "recpag",
        .Condicao = {"id_titulo in (select id_titulo from fatotitulo where numero=? and id_conta=? and fato='L' and "
                     "data=? and valor=?) and tipo in (?)",
                     pagamento.Numero, pagamento.Conta, pagamento.Data, pagamento.Valor, CodigosDoTipo(Recebido)}});
}

void TLancamentosDoRetorno::ExcluiJuros(const std::vector<TTitulo>& juros) {
    // The titles are let go from memory before their rows are deleted.
    for (const TTitulo& linha : juros) boletos_.Larga(linha.Identidade);
    if (!juros.empty()) ExcluiFamilia(transacao_, IdentidadesDe(juros));
}

void TLancamentosDoRetorno::Grava() {
    GravaBaixas(transacao_, baixados_, deOutraConta_, pedido_.Conta);
    baixados_.clear();
    deOutraConta_.clear();
    NumeraDocumentos(lancados_);
    InsereTitulos(lancados_);
    for (std::size_t i = 0; i < lancados_.size(); ++i) {
        // InsereTitulos has to come first, as the identities are known only after it. The facts
        // must also be noted before fatos_.Grava, which stores them.
        fatosDosLancados_[i].Titulo = lancados_[i].Identidade;
        fatos_.Anota(fatosDosLancados_[i]);
    }
    lancados_.clear();
    fatosDosLancados_.clear();
    fatos_.Grava();
}

}  // namespace torvic
