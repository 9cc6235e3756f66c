#pragma once

#include <unordered_map>

#include "common/titulos/fatos.h"
#include "finance/boletos/retorno/leitura_retorno.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// Whose a slip is.
struct TDonoDoBoleto {
    /// `id_titulo`; 0 for a number that nobody knows.
    qint64 Identidade = 0;
    /// Null for a title that is archived, renegotiated or deleted.
    TTitulo* Titulo = nullptr;
    /// The row of `conta` that issued the slip.
    qint64 Conta = 0;
    /// The slip is remembered. Else the title merely bears its number.
    bool Emitido = false;
};

/// The slips that a return speaks of: what is known of them, and their titles, locked until the transaction ends.
class TBoletosDoRetorno {
public:
    /// `contas` are the rows of the return's account, its own first.
    TBoletosDoRetorno(const TTransacaoDeTitulos& transacao, const std::vector<TContaBancaria>& contas,
                      const std::vector<TOcorrenciaDeRetorno>& ocorrencias);

    /// The account may have another carteira, convênio or number by now than its slip, or have the old one in a row of
    /// its own. An entry with the document and the value of that slip's title is then taken for it, also when the
    /// account has since given its number to a title that the entry does not name.
    void ReconheceContaAlterada(TOcorrenciaDeRetorno& ocorrencia);
    TDonoDoBoleto DonoDe(const TOcorrenciaDeRetorno& ocorrencia);
    /// An open title of the slip's value to which a sister account gave the same number, before they shared them.
    TDonoDoBoleto OutroEmAberto(const TOcorrenciaDeRetorno& ocorrencia);
    /// One of their titles, or null.
    TTitulo* Titulo(qint64 identidade);
    /// It lies in the history, or in that of agreements.
    bool Guardado(qint64 identidade) const { return guardados_.contains(identidade); }
    /// Takes a further one, which the caller has locked.
    TTitulo& Adota(const TTitulo& travado);
    /// One of them was deleted.
    void Larga(qint64 identidade) { titulos_.erase(identidade); }
    /// Whether the title lies in the return's account. Another company may have an account of this name by now, and its
    /// title still a slip of this one.
    bool DaConta(const TTitulo& titulo) const;

    /// Whether that title's present slip is the one that the entry refuses or writes off. Another account may have
    /// given it the same number. One that was deleted may have been entered anew as this one.
    bool EhBoletoAtual(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;

    /// Whether the entry's slip was issued for that. Some banks give it as the amount of a reversal.
    bool EhValorDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, TMoeda valor);

    /// The CPF or CNPJ of another client than the title's, in whose name alone the bank has the slip; else empty.
    QString OutroPagador(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo);

    /// Of that kind, of the entry's slip, oldest first.
    std::vector<TFatoDeTitulo*> Fatos(const TOcorrenciaDeRetorno& ocorrencia, TFato qual);
    /// This very payment, if it was read before: the same slip, date and amount.
    TFatoDeTitulo* PagamentoLido(const TOcorrenciaDeRetorno& ocorrencia);
    void Anota(const TFatoDeTitulo& fato);
    /// Those that the title had were taken back by hand, and it gets another one. It may have been entered in place of
    /// a deleted one, with which its payments went.
    void DesfazPagamentos(const QString& numero, qint64 conta, qint64 titulo);
    /// Whether that entry, which takes a payment back, was read before.
    bool EstornoLido(const TOcorrenciaDeRetorno& ocorrencia);
    /// The day of an entry, read before this payment, that took it back; none without one. Of the payment's own day, it
    /// may as well have been a cheque's, after which the payer brought money.
    TData EstornadoAntes(const TOcorrenciaDeRetorno& pagamento);
    /// Whether the slip has an entry of a payment taken back of which that payment is not known.
    bool EstornoSemPar(const TOcorrenciaDeRetorno& ocorrencia);
    /// Notes that the entry took that payment back.
    void Devolve(TFatoDeTitulo& pagamento, const TOcorrenciaDeRetorno& estorno);
    /// Stores what was noted since the last time.
    void Grava();

private:
    struct TCandidato {
        TDonoDoBoleto Dono;
        TMoeda Valor;
        QString Documento{};
        /// Of a title that has one and was reconciled.
        TData Pagamento{};
        bool Aberto = false;
    };

    /// A title whose slip another of the firm's accounts issued.
    struct TDeOutraConta {
        QString Documento;
        /// It lies in this account now, as a return of this one leaves it.
        bool Veio = false;
    };

    void Le(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    std::vector<TFatoDeTitulo> DeContaAnterior(const QStringList& numeros,
                                               const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    /// Whether the entry has the document of the slip's title, as it is or as it was when the slip went out.
    bool NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) const;
    /// Whether the entry has the document and the value of the title that was given that slip, or is the payment that
    /// a return of this account brought it.
    bool FalaDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& fato) const;
    /// Whether the entry, which has a document that none of this account's slips of that number was issued for, must be
    /// another account's slip of that value. Its title was deleted by a version that did not keep slips' documents.
    bool DeveSerDoExcluido(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao);
    /// Whether the entry has the document and the value of a title of this account, other than that one, that merely
    /// bears its number: the slip came from another program, or from a branch.
    bool NomeiaOutroDaqui(const TOcorrenciaDeRetorno& ocorrencia, qint64 titulo) const;
    void LePagadores();
    void LeEmissores(const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    void Trava(const TSql& condicao);
    void ProcuraPeloNumero(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    void ProcuraPelaTroca(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    qint64 ContaDeNome(const QString& clienteConta) const;
    TCandidato CandidatoDe(TTitulo& titulo, qint64 conta, bool emitido) const;

    const TTransacaoDeTitulos& transacao_;
    const TContasDoBanco doBanco_;
    const QStringList& nomes_ = doBanco_.Nomes;
    const std::vector<qint64>& contas_ = doBanco_.Recnos;
    const bool numeroPorDocumento_;  ///< of the bank's rules
    std::vector<qint64> outras_;
    QSet<qint64> leRetornos_;  ///< of the others, those that the user can choose to read a return for
    QHash<qint64, TDeOutraConta> deOutras_;
    std::unordered_map<QString, std::vector<TFatoDeTitulo>> fatos_;
    std::unordered_map<qint64, TTitulo> titulos_;
    QSet<qint64> guardados_;
    std::unordered_map<QString, std::vector<TCandidato>> peloNumero_;
    QMultiHash<QString, QString> pagadores_;  ///< who has each CPF or CNPJ that went to the bank
    /// The account that last gave the title that number, of those that still exist.
    QHash<std::pair<qint64, QString>, qint64> emissores_;
    // To be stored.
    std::vector<qint64> desfeitos_;
    std::vector<TFatoDeTitulo> refeitos_;  ///< payments that were taken back by hand, and are booked again
    std::vector<TFatoDeTitulo> novos_;
};

}  // namespace torvic
