#include "finance/contas/dados/taxa_do_titulo.h"

#include "common/chaves/direitos.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
#include "finance/contas/dados/recusas.h"
#include "finance/lancamentos/diferenca.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Whether another operator keeps the fee than before, or none.
bool MudouAForma(const TDataset& titulos) {
    return titulos["formapagamento"].Alterado() || titulos["empresa"].Alterado();
}

/// What the firm gets of what the client pays, as two numbers that stand in that proportion. A fee that was taken off
/// at another rate than the form has by now stays that title's own.
std::pair<TMoeda, TMoeda> Partilha(const TDataset& titulos, const TTitulo& titulo) {
    const TMoeda antes = titulos["valorprevisto"].ValorAnterior().Moeda();
    const TMoeda comTaxa = titulos["valorcomtaxa"].ValorAnterior().Moeda();
    const TMoeda taxa = TaxaDaForma(titulo.FormaPagamento, titulo.Empresa);
    const bool daForma = (ValorComTaxa(antes, taxa) - comTaxa).Absoluto() <= 0.01_rs || MudouAForma(titulos);
    if (daForma && taxa > 0 && taxa < 100) return {100 - taxa, 100};
    return {antes, comTaxa};
}

}  // namespace

TMoeda TTaxaDoTitulo::Valor() const {
    const TMoeda valor = MudaComAForma() ? SemTaxa(t_.ValorDevido()) : t_.ValorPrevisto;
    // The instalments of a sale share the centavos of its fee.
    return (valor - t_.ValorPrevisto).Absoluto() <= 0.01_rs ? t_.ValorPrevisto : valor;
}

bool TTaxaDoTitulo::PagoComTaxa() const {
    return t_.ValorComTaxa > t_.ValorPrevisto && IguaisEmCentavos(t_.ValorReal, t_.ValorComTaxa) &&
           dados_["valorreal"].Alterado() && EhDeCartao(t_.FormaPagamento, t_.Empresa) &&
           ConfirmaOuVolta(", os " + EmMoeda(t_.ValorReal) + " são o que o cliente paga com [" + t_.FormaPagamento +
                           "], e a operadora fica com a taxa. Baixa com os " + EmMoeda(Valor()) +
                           " que a firma recebe ?");
}

std::vector<std::pair<QString, TValor>> TTaxaDoTitulo::ComOQueOClientePaga() const {
    if (dados_.Incluindo()) return {};
    // Typed back after a save that was given up, the price has the fee that it had.
    if (!dados_["valorprevisto"].Alterado()) return {{"valorcomtaxa", dados_["valorcomtaxa"].ValorAnterior()}};
    const TMoeda comTaxa = ValorComTaxaDigitado(dados_, t_).value_or(TValor()).Moeda();
    if (comTaxa <= 0 || comTaxa == t_.ValorComTaxa) return {};
    const auto [daFirma, doCliente] = Partilha(dados_, t_);
    const TMoeda semTaxa = t_.ValorPrevisto.Proporcao(daFirma, doCliente, 2);
    if (ConfirmaOuVolta(", a operadora de [" + t_.FormaPagamento + "] fica com uma taxa. Os " +
                        EmMoeda(t_.ValorPrevisto) + " são o que o cliente paga ?\n\nSim: o lançamento fica em " +
                        EmMoeda(semTaxa) + ".\nNão: a taxa já foi abatida, e ele paga " + EmMoeda(comTaxa) + "."))
        return {{"valorcomtaxa", t_.ValorPrevisto}, {"valorprevisto", semTaxa}};
    return {{"valorcomtaxa", comTaxa}};
}

std::vector<std::pair<QString, TValor>> TTaxaDoTitulo::Correcoes() const {
    std::vector<std::pair<QString, TValor>> digitado;
    if (const auto comTaxa = ValorComTaxaDigitado(dados_, t_))
        digitado = {{"valorcomtaxa", ReabreSemCartao() ? TValor() : *comTaxa}};
    const TMoeda valor = Valor(), pago = Pago(valor);
    if (IguaisEmCentavos(valor, t_.ValorPrevisto)) {
        if (!dados_["valorprevisto"].Alterado()) digitado.clear();
        return digitado;
    }
    // What came in may say it already.
    if (t_.ValorReal <= 0 || !IguaisEmCentavos(t_.ValorReal, valor)) {
        if (PagamentoFixo()) return {};
        if (!Confirma(valor, pago)) {
            // It would owe the same as before, should its payment be taken back.
            if (EstavaPago()) digitado.clear();
            return digitado;
        }
    }
    const TMoeda doCliente = t_.ValorDevido();
    std::vector<std::pair<QString, TValor>> campos{{"valorprevisto", valor},
                                                   {"valorcomtaxa", valor < doCliente ? TValor(doCliente) : TValor()}};
    if (pago != t_.ValorReal) campos.emplace_back("valorreal", pago);
    return campos;
}

/// What is typed with another form is by that one already, what other rows stand for is theirs, and a bank's advance
/// has the bank's form. An open part of a split is owed like any title, and the others follow it.
bool TTaxaDoTitulo::MudaComAForma() const {
    const bool devido = t_.EhDistribuidor() && t_.ValorReal == 0;
    if (FamiliaDoTipo(t_.Tipo) != TFamiliaTitulo::Receber || (t_.EmGrupoManual() && !devido) ||
        (EstavaPago() && EmCustodiaAntes(t_.ValorReal)))
        return false;
    if (dados_.Incluindo()) return true;
    const bool outra = MudouAForma(dados_);
    if (t_.ValorComTaxa > 0)
        return (outra || ReabreSemCartao()) && !dados_["valorprevisto"].Alterado() &&
               !(t_.ValorReal > 0 && ValoresPresos(t_));
    // Its fee may have been left in it on purpose, or be posted beside it.
    const TCampo &forma = dados_["formapagamento"], &empresa = dados_["empresa"];
    return outra && EhDeCartao(t_.FormaPagamento, t_.Empresa) &&
           TaxaDaForma(forma.ValorAnterior().Texto(), empresa.ValorAnterior().Texto()) <= 0 && !ValoresPresos(t_) &&
           !Existe("recpag", {"id_origem=? and vinculo='T'", t_.Identidade});
}

/// Its payment is taken back, and it got another form while it was paid. Custody gives it the bank's for a while.
bool TTaxaDoTitulo::ReabreSemCartao() const {
    const TMoeda pago = dados_["valorreal"].ValorAnterior().Moeda();
    return pago != 0 && t_.ValorReal == 0 && !EhDeCartao(t_.FormaPagamento, t_.Empresa) && !EmCustodiaAntes(pago);
}

bool TTaxaDoTitulo::EstavaPago() const {
    return t_.ValorReal != 0 && !dados_["valorreal"].Alterado();
}

/// Its amount is what the bank's statement says, or not the user's to change.
bool TTaxaDoTitulo::PagamentoFixo() const {
    return EstavaPago() && (t_.Conciliado || !Liberado(VisaoDoPagamento(mesa_).Direitos.ValorPago));
}

bool TTaxaDoTitulo::EmCustodiaAntes(TMoeda pago) const {
    return EmCustodia(t_.Identidade, dados_["datapagamento"].ValorAnterior().Data(), pago);
}

TMoeda TTaxaDoTitulo::SemTaxa(TMoeda doCliente) const {
    return doCliente - TaxaRetidaDe(doCliente, t_.FormaPagamento, t_.Empresa);
}

/// The paid value of a title that is now worth `valor`. Until then the former form's fee was off it, unless it was
/// typed with the new one.
TMoeda TTaxaDoTitulo::Pago(TMoeda valor) const {
    const TMoeda pago = t_.ValorReal, doCliente = t_.ValorDevido();
    if (pago <= 0 || t_.ValorPrevisto <= 0 || IguaisEmCentavos(pago, valor)) return pago;
    const bool semTaxa = EstavaPago() ? !IguaisEmCentavos(pago, doCliente) : pago == t_.ValorPrevisto;
    return SemTaxa(semTaxa ? pago.Proporcao(doCliente, t_.ValorPrevisto, 2) : pago);
}

bool TTaxaDoTitulo::Confirma(TMoeda valor, TMoeda pago) const {
    const bool mudaPago = pago != t_.ValorReal && t_.ValorReal != t_.ValorPrevisto;
    if (t_.ValorComTaxa <= 0)
        return torvic::Confirma(", Deseja abater o percentual de Administração da Forma de Pagamento ?\n\nSim: com " +
                                Formatada(TaxaDaForma(t_.FormaPagamento, t_.Empresa)) +
                                "% a menos, o lançamento fica em " + EmMoeda(valor) +
                                (mudaPago ? ", e o pago, em " + EmMoeda(pago) : "") + ".");
    // Enter or Esc must not give the fee up.
    return ConfirmaOuVolta(", do valor deste lançamento foi abatida a taxa da forma de pagamento anterior. Com [" +
                           t_.FormaPagamento + "] ele passa de " + EmMoeda(t_.ValorPrevisto) + " a " + EmMoeda(valor) +
                           (mudaPago ? ", e o pago, de " + EmMoeda(t_.ValorReal) + " a " + EmMoeda(pago) : "") +
                           ". Deseja corrigi-lo ?");
}

std::optional<TValor> ValorComTaxaDigitado(const TDataset& titulos, const TTitulo& titulo) {
    const TMoeda comTaxa = titulos["valorcomtaxa"].ValorAnterior().Moeda();
    if (comTaxa <= 0 || titulos["valorprevisto"].ValorAnterior().Moeda() <= 0) return {};
    const bool outraForma = MudouAForma(titulos);
    // A card keeps its fee whatever the table of forms says of it by now.
    const bool podeReter = !outraForma && (titulo.Pago() || EhDeCartao(titulo.FormaPagamento, titulo.Empresa));
    if (!podeReter && TaxaDaForma(titulo.FormaPagamento, titulo.Empresa) <= 0) return TValor();
    const auto [daFirma, doCliente] = Partilha(titulos, titulo);
    const TMoeda paga = titulo.ValorPrevisto.Proporcao(doCliente, daFirma, 2);
    // The instalments of a sale share the centavos of its fee.
    if ((paga - titulo.ValorComTaxa).Absoluto() <= 0.01_rs) return titulo.ValorComTaxa;
    return outraForma && titulo.ValorPrevisto < comTaxa ? std::min(paga, comTaxa) : paga;
}

}  // namespace torvic
