#pragma once

#include "app/passeio/operadora.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {

inline const QString Matriz = "MATRIZ";
inline const QStringList Filiais{"FILIAL", "NORTE"};

/// By identity, what a title says at any end. What is left of a split's sources is worked out at each.
using TContas = std::map<qint64, QString>;

/// A head office and two branches, at which the clerk works with the commands of the walk.
class TTesteDeFiliais : public TTesteDeCobranca {
protected:
    TTesteDeFiliais();
    ~TTesteDeFiliais() override { Entra(Matriz); }

    /// Opens the branches in copies of what the head office has now. Each has accounts of its own at the bank.
    void AbreFiliais();
    void Entra(const QString& empresa);

    struct TTurno {
        unsigned Semente;
        int Passos;
        /// How often a branch works for another company; never when 0.
        int ParaOutraEmpresa;
        std::function<void()> Bate;
    };
    void Opera(const QString& onde, const TTurno& turno);

    TContas LeContas(const QString& onde);
    /// What that branch and the head office tell otherwise of its titles, and of those of other companies that both
    /// have, after an exchange.
    QStringList Diferencas(const QString& filial, const TContas& antesLa, const TContas& antesAqui);

    TImpressorasDeTeste impressoras;
    QStringList diario_;
    int passo_ = 0;

private:
    std::map<QString, TParametrosConexao> bancos_;
    std::map<QString, TMemoria> memorias_;
};

}  // namespace torvic
