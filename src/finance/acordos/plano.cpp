/*
 * Works out an agreement's plan in memory, without database or window. `GeraPlano` makes the rows
 * from the terms, `Propoe` lays over them what was typed before, and `Guarda` remembers the rows
 * as they now stand. `Guarda` compares with the last proposal, so `Propoe` has to come first.
 * `DescontaEncargos` then splits the principal over the instalments.
 */
#include "finance/acordos/plano.h"

#include "core/conversao/numeros.h"
#include "finance/titulos/partes_iguais.h"

namespace torvic {
namespace {

std::vector<TMoeda> Valores(const TPlanoDoAcordo& plano) {
    std::vector<TMoeda> valores;
    for (const TParcelaDoAcordo& parcela : plano) valores.push_back(parcela.Valor);
    return valores;
}

}  // namespace

TPlanoDoAcordo GeraPlano(const TPropostaDeAcordo& proposta) {
    TPlanoDoAcordo plano;
    if (proposta.Entrada > 0) plano.push_back({proposta.DataEntrada, proposta.Entrada});
    const std::vector<TMoeda> valores = PartesIguais(proposta.Negociado - proposta.Entrada, proposta.Parcelas);
    for (int i = 0; i < proposta.Parcelas; ++i) {
        const TData primeiro = proposta.PrimeiroVencimento;
        // Counted from the first due date and not from the instalment before, so that a short
        // month cannot shift the later ones. With 10 days between them, the third falls 20 days
        // after the first.
        plano.push_back({proposta.Dias > 0 ? primeiro + i * proposta.Dias : primeiro.MaisMeses(i), valores[i]});
    }
    return plano;
}

void DescontaEncargos(TPlanoDoAcordo& plano, TMoeda principal, TMoeda negociado) {
    if (plano.empty() || negociado <= 0) return;
    // Running totals are rounded, not instalments: over a long plan, those errors would exceed the last one.
    TMoeda total, distribuido;
    // Principal 100,00, negotiated 110,00 in 36,67, 36,67 and 36,66: the running totals 36,67,
    // 73,34 and 110,00 become 33,34, 66,67 and 100,00, which gives shares of 33,34, 33,33 and
    // 33,33.
    for (TParcelaDoAcordo& parcela : plano) {
        total += parcela.Valor;
        parcela.ValorSemEncargos = total.Proporcao(principal, negociado, 2) - distribuido;
        distribuido += parcela.ValorSemEncargos;
    }
    // Only a plan that adds up must carry the exact principal, so its last row takes any
    // remainder. While the amounts are still being typed, the shares just follow them.
    if (total == negociado) plano.back().ValorSemEncargos += principal - distribuido;
}

TPlanoDoAcordo TDigitadoNoPlano::Propoe(TPlanoDoAcordo proposto, bool comEntrada) {
    proposto_ = proposto;
    comEntrada_ = comEntrada;
    // Typed amounts belong to the whole list of proposed ones, and come back only when exactly
    // that list is proposed again.
    const auto valores = valores_.find(Valores(proposto_));
    for (qsizetype i = 0; i < std::ssize(proposto); ++i) {
        TParcelaDoAcordo& parcela = proposto[i];
        // Counted without the down payment, which is -1 while the first instalment is 0. Adding or
        // dropping a down payment thus leaves each cheque with its instalment.
        if (const auto cheque = cheques_.find(i - comEntrada); cheque != cheques_.end())
            std::tie(parcela.Cheque, parcela.Banco) = cheque->second;
        if (const auto data = datas_.find({i - comEntrada, parcela.Vencimento}); data != datas_.end())
            parcela.Vencimento = data->second;
        if (valores != valores_.end()) parcela.Valor = valores->second[i];
    }
    return proposto;
}

void TDigitadoNoPlano::Guarda(const TPlanoDoAcordo& plano) {
    if (plano.size() != proposto_.size()) return;
    for (qsizetype i = 0; i < std::ssize(plano); ++i) {
        const TParcelaDoAcordo& parcela = plano[i];
        cheques_[i - comEntrada_] = {parcela.Cheque, parcela.Banco};
        // A date that was cleared is not remembered, so the proposed or last typed one returns
        // when the plan is worked out again.
        if (!parcela.Vencimento.Vazia()) datas_[{i - comEntrada_, proposto_[i].Vencimento}] = parcela.Vencimento;
    }
    valores_[Valores(proposto_)] = Valores(plano);
}

// Proposed 500,00 and 500,00, typed 400,00 and 600,00, then changed to three instalments: the new
// amounts are as proposed, while an earlier list was altered, so the clerk is to be told. Lists
// left untouched are stored equal to their proposal and do not count.
bool TDigitadoNoPlano::ValoresRefeitos(const TPlanoDoAcordo& plano) const {
    return Valores(plano) == Valores(proposto_) &&
           std::ranges::any_of(valores_, [](const auto& digitados) { return digitados.first != digitados.second; });
}

TMoeda TotalDoPlano(const TPlanoDoAcordo& plano) {
    TMoeda total;
    for (const TParcelaDoAcordo& parcela : plano) total += parcela.Valor;
    return total;
}

QString PosicaoNoPlano(qsizetype linha, qsizetype linhas) {
    return ZerosEsquerda(linha + 1, 2) + '/' + ZerosEsquerda(linhas, 2);
}

// `linha` counts from zero: row 0 of 4 with "-00000001" gives "CO-01/04-00000001". The number
// brings its own hyphen, so an empty one leaves no stray sign.
QString DocumentoDaParcela(const QString& numero, qsizetype linha, qsizetype linhas) {
    return "CO-" + PosicaoNoPlano(linha, linhas) + numero;
}

}  // namespace torvic
