#pragma once

#include "finance/boletos/retorno/boletos_do_retorno.h"
#include "finance/boletos/retorno/relatorio_do_retorno.h"

namespace torvic {

/// Compares what the bank says of a slip with the title that it was found to be of: whether it can be that one at all,
/// and what the clerk has to see to where its payment was taken.
class TConferenciaDoRetorno {
public:
    /// `conta` is the name of the return's account.
    TConferenciaDoRetorno(const QString& conta, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                          TFatosDoRetorno& fatos, TRelatorioDoRetorno& relatorio);

    /// Why the entry is left alone, for after the slip's number: it is another account's, or another title's. Else
    /// empty.
    QString PorqueIgnora(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, bool pago) const;
    /// Of a payment that is not ignored.
    void ComparaDocumento(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono);
    /// Of one that has settled the title.
    void ComparaBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo);
    /// After the last entry.
    void Conclui();

private:
    bool NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;
    bool DeOutroAno(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;
    bool DeOutroBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) const;
    QString OutroPagador(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;
    QString BoletoNovo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;

    const QString conta_;
    TFatosDoRetorno& fatos_;
    TRelatorioDoRetorno& relatorio_;
    QMultiHash<QString, QString> pagadores_;  ///< who has each CPF or CNPJ that went to the bank
    /// The bank gives the documents back. Those that are not the title's then tell something.
    bool devolveDocumentos_ = false;
    QStringList outroDocumento_;
};

}  // namespace torvic
