#pragma once

#include "finance/boletos/retorno/boletos_do_retorno.h"
#include "finance/boletos/retorno/pedido_de_retorno.h"

namespace torvic {

/// What a return writes into the accounts: the payments of its titles, and rows for the fees and the interest that came
/// with them. It is kept back and stored together, which is much quicker.
class TLancamentosDoRetorno {
public:
    TLancamentosDoRetorno(const TTransacaoDeTitulos& transacao, const TPedidoDeRetorno& pedido, TData hoje,
                          TBoletosDoRetorno& boletos, TFatosDoRetorno& fatos);

    /// Settles the open title by its slip, which that row of `conta` issued. Returns what was received, with the
    /// interest.
    TMoeda Baixa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta);
    /// Adds a further payment of the slip to what the title was paid, or posts it beside the title's difference.
    void Acrescenta(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta);
    /// Posts the bank's fee, unless it was posted before.
    void LancaTarifa(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta);

    /// The interest that was posted apart from that payment, which the bank takes back too. It keeps its fee.
    static std::vector<TTitulo> JurosDe(const TFatoDeTitulo& pagamento);
    void ExcluiJuros(const std::vector<TTitulo>& juros);

    /// Stores what was kept back, before anybody reads it or asks what else a title has.
    void Grava();

private:
    struct TNovo {
        TTipoTitulo Tipo;
        TMoeda Valor;
        TDestinoDeLancamento Destino;
        QString Historico;
        TFato Fato = TFato::Lancamento;
    };

    bool JaLancado(const TOcorrenciaDeRetorno& ocorrencia, TTipoTitulo tipo, TMoeda valor);
    TMoeda LancaJuros(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta);
    void Lanca(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& origem, qint64 conta, const TNovo& novo);
    void AnotaPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta);
    TData DiaDoPagamento(const TOcorrenciaDeRetorno& ocorrencia) const;

    const TTransacaoDeTitulos& transacao_;
    const TPedidoDeRetorno& pedido_;
    const TData hoje_;
    TBoletosDoRetorno& boletos_;
    TFatosDoRetorno& fatos_;
    const QString dinheiro_;  ///< the payment form
    std::vector<TTitulo*> baixados_;
    std::vector<qint64> deOutraConta_;  ///< of those, the ones that come to the return's account
    std::vector<TTitulo> lancados_;
    std::vector<TFatoDeTitulo> fatosDosLancados_;
};

}  // namespace torvic
