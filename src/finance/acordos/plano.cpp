#include "finance/acordos/plano.h"

#include "core/conversao/numeros.h"
#include "finance/titulos/partes_iguais.h"

namespace torvic {

TPlanoDoAcordo GeraPlano(const TPropostaDeAcordo& proposta) {
    TPlanoDoAcordo plano;
    if (proposta.Entrada > 0) plano.push_back({proposta.DataEntrada, proposta.Entrada});
    const std::vector<TMoeda> valores = PartesIguais(proposta.Negociado - proposta.Entrada, proposta.Parcelas);
    for (int i = 0; i < proposta.Parcelas; ++i) {
        const TData primeiro = proposta.PrimeiroVencimento;
        plano.push_back({proposta.Dias > 0 ? primeiro + i * proposta.Dias : primeiro.MaisMeses(i), valores[i]});
    }
    return plano;
}

void DescontaEncargos(TPlanoDoAcordo& plano, TMoeda principal, TMoeda negociado) {
    if (plano.empty() || negociado <= 0) return;
    // Running totals are rounded, not instalments: over a long plan, those errors would exceed the last one.
    TMoeda total, distribuido;
    for (TParcelaDoAcordo& parcela : plano) {
        total += parcela.Valor;
        parcela.ValorSemEncargos = total.Proporcao(principal, negociado, 2) - distribuido;
        distribuido += parcela.ValorSemEncargos;
    }
    if (total == negociado) plano.back().ValorSemEncargos += principal - distribuido;
}

TMoeda TotalDoPlano(const TPlanoDoAcordo& plano) {
    TMoeda total;
    for (const TParcelaDoAcordo& parcela : plano) total += parcela.Valor;
    return total;
}

QString PosicaoNoPlano(qsizetype linha, qsizetype linhas) {
    return ZerosEsquerda(linha + 1, 2) + '/' + ZerosEsquerda(linhas, 2);
}

QString DocumentoDaParcela(const QString& numero, qsizetype linha, qsizetype linhas) {
    return "CO-" + PosicaoNoPlano(linha, linhas) + numero;
}

}  // namespace torvic
