#pragma once

#include "finance/boletos/retorno/contas_anteriores.h"
#include "finance/titulos/paradeiro.h"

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

/// Whose the slips are that a return speaks of. Their titles are locked until the transaction ends.
class TBoletosDoRetorno {
public:
    /// `contas` are the rows of the return's account, its own first. `fatos` gets all that is known of the slips.
    TBoletosDoRetorno(const std::vector<TContaBancaria>& contas, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                      TFatosDoRetorno& fatos);

    /// The account may have another carteira, convênio or number by now than its slip, or have the old one in a row of
    /// its own. An entry with the document and the value of that slip's title is then taken for it, also when the
    /// account has since given its number to a title that the entry does not name.
    void ReconheceContaAlterada(TOcorrenciaDeRetorno& ocorrencia);
    TDonoDoBoleto DonoDe(const TOcorrenciaDeRetorno& ocorrencia);
    /// An open title of the slip's value to which a sister account gave the same number, before they shared them.
    TDonoDoBoleto OutroEmAberto(const TOcorrenciaDeRetorno& ocorrencia);
    /// One of their titles, or null.
    TTitulo* Titulo(qint64 identidade);
    /// It is one of them, or lies in the history or in that of agreements.
    bool Existe(qint64 identidade) const { return titulos_.contains(identidade) || guardados_.contains(identidade); }
    /// Takes a further one, which the caller has locked.
    TTitulo& Adota(const TTitulo& travado);
    /// One of them was deleted.
    void Larga(qint64 identidade) { titulos_.erase(identidade); }
    /// Whether the title lies in the return's account. Another company may have an account of this name by now, and its
    /// title still a slip of this one.
    bool DaConta(const TTitulo& titulo) const;

    /// Whether all that the title was paid came by its slip. Its payment may have been taken back and made otherwise.
    bool PagoPeloBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const;

private:
    struct TCandidato {
        TDonoDoBoleto Dono;
        TMoeda Valor;
        QString Documento{};
        /// Of a title that has one and was reconciled.
        TData Pagamento{};
        bool Aberto = false;

        /// The lowest one of an entry's candidates has the slip.
        auto Ordem(const TOcorrenciaDeRetorno& ocorrencia) const;
    };

    void Le(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    /// Reads what is known of these slips, and gives the titles that it names.
    std::vector<qint64> LeFatos(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    void TravaDonos(std::vector<qint64> donos);
    /// Whether the entry has the document and the value of a title of this account, other than that one, that merely
    /// bears its number: the slip came from another program, or from a branch.
    bool NomeiaOutroDaqui(const TOcorrenciaDeRetorno& ocorrencia, qint64 titulo) const;
    void ProcuraPeloNumero(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    void ProcuraPelaTroca(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias);
    qint64 ContaDeNome(const QString& clienteConta) const;
    TCandidato CandidatoDe(TTitulo& titulo, qint64 conta, bool emitido) const;

    TFatosDoRetorno& fatos_;
    const TContasDoBanco doBanco_;
    const QStringList& nomes_ = doBanco_.Nomes;
    const std::vector<qint64>& contas_ = doBanco_.Recnos;
    const bool numeroPorDocumento_;  ///< of the bank's rules
    std::unordered_map<qint64, TTitulo> titulos_;
    QSet<qint64> guardados_;
    std::unordered_map<QString, std::vector<TCandidato>> peloNumero_;
    TContasAnteriores anteriores_;
};

/// What became of a title. Most were paid, as the row at hand tells; it is null where there is none.
TParadeiro ParadeiroDe(qint64 identidade, const TTitulo* titulo);

}  // namespace torvic
