#pragma once

#include "finance/boletos/retorno/fatos_do_retorno.h"

namespace torvic {

/// The firm's other accounts, as far as a return may speak of their slips. The bank may have moved the account to
/// another agency or number, which the firm entered as a new one, and the new one may give the same numbers out anew;
/// the old one may be deleted by now, or have another bank typed over it. Only an entry with the document and the value
/// of a slip's title is taken for it.
class TContasAnteriores {
public:
    /// `doBanco` are the rows of the return's account, and `titulos` those of its titles that were read so far.
    TContasAnteriores(const TContaBancaria& conta, const TContasDoBanco& doBanco,
                      const std::unordered_map<qint64, TTitulo>& titulos, TFatosDoRetorno& fatos);

    /// All that is stored of the slips with these numbers that the entries mean.
    std::vector<TFatoDeTitulo> Fatos(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    /// A fact of the slip that the entry means, of those that the return knows; null if it means the account's own.
    const TFatoDeTitulo* Boleto(const TOcorrenciaDeRetorno& ocorrencia) const;

private:
    /// A title whose slip one of them issued.
    struct TDeOutraConta {
        QString Documento;
        /// It lies in this account now, as a return of this one leaves it.
        bool Veio = false;
    };

    bool NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) const;
    bool FalaDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& fato) const;
    bool DeveSerDoExcluido(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) const;

    const TContasDoBanco& doBanco_;
    const std::unordered_map<qint64, TTitulo>& titulos_;
    TFatosDoRetorno& fatos_;
    const bool numeroPorDocumento_;  ///< of the bank's rules
    std::vector<qint64> contas_;
    QSet<qint64> leRetornos_;  ///< of these, those that the user can choose to read a return for
    QHash<qint64, TDeOutraConta> deOutras_;
};

}  // namespace torvic
