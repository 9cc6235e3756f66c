#pragma once

#include "finance/boletos/retorno/boletos_do_retorno.h"
#include "finance/boletos/retorno/relatorio_do_retorno.h"

namespace torvic {

/// What a return tells of slips that it does not pay: the bank refused them, wrote them off, sends them to protest or
/// gave them another due date. Notes that, and tells the clerk where she has to see to it.
class TBoletosNoBanco {
public:
    /// `conta` is the name of the return's account.
    TBoletosNoBanco(const QString& conta, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                    TBoletosDoRetorno& boletos, TFatosDoRetorno& fatos, TRelatorioDoRetorno& relatorio);

    void Trata(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);
    /// After the last entry: a later one than the write-off may still bring the payment.
    void Conclui();

private:
    void TrataRecusado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);
    void TrataBaixado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);
    void TrataProtesto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);
    void TrataVencimento(const TOcorrenciaDeRetorno& ocorrencia);
    void Anota(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, TFato porque);
    bool TalvezRegistrado(const TOcorrenciaDeRetorno& ocorrencia) const;
    bool EhBoletoAtual(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;

    const QString conta_;
    TBoletosDoRetorno& boletos_;
    TFatosDoRetorno& fatos_;
    TRelatorioDoRetorno& relatorio_;
    /// The account that last gave the title that number, of those that still exist.
    QHash<std::pair<qint64, QString>, qint64> emissores_;
    /// The titles whose slip the bank has written off, each as the report names it.
    std::vector<std::pair<qint64, QString>> baixados_;
};

}  // namespace torvic
