#pragma once

#include "finance/boletos/retorno/lancamentos_do_retorno.h"
#include "finance/boletos/retorno/relatorio_do_retorno.h"

namespace torvic {

/// Undoes the payments that the bank took back, such as those by cheques that bounced.
class TEstornosDoRetorno {
public:
    TEstornosDoRetorno(const TPedidoDeRetorno& pedido, TBoletosDoRetorno& boletos, TFatosDoRetorno& fatos,
                       TLancamentosDoRetorno& lancamentos, TRelatorioDoRetorno& relatorio)
        : pedido_(pedido), boletos_(boletos), fatos_(fatos), lancamentos_(lancamentos), relatorio_(relatorio) {}

    /// False when the slip's title has no payment that the entry may mean.
    bool Estorna(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);

private:
    TFatoDeTitulo* Estornado(const TOcorrenciaDeRetorno& ocorrencia, TFato qual) const;
    bool SemOQueDesfazer(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, bool conhecido);
    bool Desfaz(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& pagamento, TTitulo& titulo,
                const std::vector<TTitulo>& juros);
    bool VeioDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;
    void RelataDesfeito(const TTitulo& titulo);
    void RelataMantido(qint64 titulo, bool pagoDeOutroModo, const std::vector<TTitulo>& juros);
    void LembraDosOutrosBoletos(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo);

    const TPedidoDeRetorno& pedido_;
    TBoletosDoRetorno& boletos_;
    TFatosDoRetorno& fatos_;
    TLancamentosDoRetorno& lancamentos_;
    TRelatorioDoRetorno& relatorio_;
};

}  // namespace torvic
