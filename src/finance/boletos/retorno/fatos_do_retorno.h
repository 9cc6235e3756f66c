#pragma once

#include <functional>
#include <unordered_map>

#include "common/titulos/fatos.h"
#include "finance/boletos/retorno/leitura_retorno.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// Those that a return may depend on.
constexpr std::initializer_list<TFato> FatosDeUmBoleto = {TFato::Emissao,  TFato::Pagamento,    TFato::Devolvido,
                                                          TFato::Desfeito, TFato::Estorno,      TFato::Lancamento,
                                                          TFato::Remessa,  TFato::BaixaDoBanco, TFato::Recusa};

/// What became so far of the slips that a return speaks of, and what the return adds to that.
class TFatosDoRetorno {
public:
    explicit TFatosDoRetorno(const TTransacaoDeTitulos& transacao) : transacao_(transacao) {}

    /// Takes one that is stored.
    void Conhece(const TFatoDeTitulo& fato) { fatos_[fato.Numero].push_back(fato); }

    /// Of the slips with that number, whichever account issued them.
    const std::vector<TFatoDeTitulo>& DoNumero(const QString& numero) const;
    /// Of that kind, of the entry's slip, oldest first. `Anota` may move them.
    std::vector<TFatoDeTitulo*> De(const TOcorrenciaDeRetorno& ocorrencia, TFato qual);
    /// The payments that the title has from that slip, in the order in which they were read.
    std::vector<TFatoDeTitulo*> PagamentosDe(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo);
    /// This very payment, if it was read before: the same slip, date and amount.
    TFatoDeTitulo* PagamentoLido(const TOcorrenciaDeRetorno& ocorrencia);
    /// Whether that entry, which takes a payment back, was read before.
    bool EstornoLido(const TOcorrenciaDeRetorno& ocorrencia);
    /// The day of an entry, read before this payment, that took it back; none without one. Of the payment's own day, it
    /// may as well have been a cheque's, after which the payer brought money.
    TData EstornadoAntes(const TOcorrenciaDeRetorno& pagamento);
    /// Whether the slip has an entry of a payment taken back of which that payment is not known.
    bool EstornoSemPar(const TOcorrenciaDeRetorno& ocorrencia);

    void Anota(const TFatoDeTitulo& fato);
    /// Notes that those of the number's payments were taken back by hand.
    void DesfazPagamentos(const QString& numero, const std::function<bool(const TFatoDeTitulo&)>& quais);
    /// Notes that the entry took that payment back.
    void Devolve(TFatoDeTitulo& pagamento, const TOcorrenciaDeRetorno& estorno);
    /// Stores what was noted since the last time.
    void Grava();

private:
    const TTransacaoDeTitulos& transacao_;
    std::unordered_map<QString, std::vector<TFatoDeTitulo>> fatos_;
    // To be stored.
    std::vector<qint64> desfeitos_;
    std::vector<TFatoDeTitulo> refeitos_;  ///< payments that were taken back by hand, and are booked again
    std::vector<TFatoDeTitulo> novos_;
};

}  // namespace torvic
