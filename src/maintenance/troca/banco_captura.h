#pragma once

#include "maintenance/myisam/banco_provisorio.h"
#include "maintenance/troca/nomes.h"

namespace torvic {

/// The database of `TcDb->ArqCaptura`, where another installation's tables stand beside the firm's while they are
/// merged. It is made empty for this object, which has it to itself, and is dropped with it.
class TBancoDeCaptura {
public:
    /// Throws `TErro` on a computer that does not hold the firm's data, and while another run has the database.
    TBancoDeCaptura();
    TBancoDeCaptura(const TBancoDeCaptura&) = delete;
    TBancoDeCaptura& operator=(const TBancoDeCaptura&) = delete;
    ~TBancoDeCaptura();

    void Esvazia();
    /// Adds tables of an archive, under their own names: all or none. Throws as `MontaTabelas` does.
    void Monta(const QString& zip, const QStringList& tabelas, const QString& prefixo = {});

    TBancoProvisorio& Provisorio() { return provisorio_; }
    const QString& Nome() const { return nome_; }
    /// As a statement of the network connection names it: "captura.cliente".
    QString Tabela(const QString& tabela) const { return nome_ + '.' + tabela; }
    /// Both are false for a table that is not mounted.
    bool TemColuna(const QString& tabela, const QString& coluna) const;
    bool TemLinha(const QString& tabela, const TSql& condicao = {}) const;
    /// Those of the columns that the table has.
    QStringList AsQueTem(const QString& tabela, QStringList colunas) const;

    /// What the installation that the tables come from renamed; none when it does not say.
    std::optional<TMudancasDeNome> Mudancas;
    /// The same, with nothing renamed when it does not say.
    TMudancasDeNome MudancasDeLa() const { return Mudancas.value_or(TMudancasDeNome()); }

private:
    const QString nome_;
    TBancoProvisorio provisorio_;
    std::optional<TTrava> trava_;
    QStringList montadas_;
};

}  // namespace torvic
