#pragma once

#include "app/passeio/operadora.h"
#include "maintenance/troca/regras.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {

inline const QString Matriz = "MATRIZ";
inline const QStringList Filiais{"FILIAL", "NORTE"};

/// What a title says at any end.
struct TConta {
    QString Empresa;
    /// Its number and its remittance lot.
    QString Boleto;
    /// All else. What is left of a split's sources is worked out at each end.
    QString Resto;
    /// It came from a split or went into one, or is posted with another title: what became of these decides on it.
    bool EmGrupo = false;
    bool EmAberto = false;
    /// The title with which it comes and goes; 0 for one that does so by itself.
    qint64 VaiCom = 0;
    /// Its last write at that end.
    TDataHora Gravada;

    bool Existe() const { return !Resto.isEmpty(); }
    QString Numero() const { return Boleto.section('|', 0, 0); }
    QString Texto() const { return Existe() ? Resto + " slip " + Boleto : "gone"; }
    bool operator==(const TConta& outra) const { return Texto() == outra.Texto(); }
};

/// By identity.
struct TContas : std::map<qint64, TConta> {
    /// An empty one if there is none.
    TConta De(qint64 titulo) const { return contains(titulo) ? at(titulo) : TConta(); }
};

/// A head office and two branches, at which the clerk works with the commands of the walk.
class TTesteDeFiliais : public TTesteDeCobranca {
protected:
    TTesteDeFiliais();
    ~TTesteDeFiliais() override { Entra(Matriz); }

    /// Opens the branches in copies of what the head office has now. Each numbers its slips in a
    /// range of its own.
    void AbreFiliais();
    void Entra(const QString& empresa);
    /// With the settings of that end, too.
    void Vai(const QString& onde);
    /// That branch and the head office exchange their titles, and both tell what somebody has to know.
    QStringList Trocam(const QString& filial);
    /// All that the client owes that company, in two instalments.
    static void ParcelaTudo(const QString& cliente, const QString& empresa);

    struct TTurno {
        unsigned Semente;
        int Passos;
        /// How often a branch works for another company; never when 0.
        int ParaOutraEmpresa;
        std::function<void()> Bate;
    };
    /// Stops at the first command that does something else than it says, and returns what.
    QStringList Opera(const QString& onde, const TTurno& turno);

    /// Of the slips that titles have there, after a package has come in.
    void OuveDosBoletos(const QString& onde);
    TContas LeContas(const QString& onde);
    /// What that branch and the head office tell otherwise of its titles, and of those of other companies that both
    /// have, after an exchange.
    QStringList Diferencas(const QString& filial, const TContas& antesLa, const TContas& antesAqui);

    /// Whether the branch gave the title to another company and then deleted it, before the head office heard of
    /// either. It stays there, with a notice, and goes back to the branch with the next package. People who delete a
    /// title do not first give it away, and the debt is not lost, so the program has no rule for that alone. What goes
    /// with it, such as the shares into which the head office apportioned it meanwhile, does as it does.
    bool VoltaAFilial(const QString& filial, qint64 titulo, const TContas& antesAqui, const TContas& aqui);

    TImpressorasDeTeste impressoras;
    QStringList diario_;
    int passo_ = 0;
    TBancos bancos_;
    std::map<QString, TMemoria> memorias_;

private:
    std::map<QString, TParametrosConexao> servidores_;
};

/// Days drawn by lot, from a seed.
class TPasseioDeFiliais : public TTesteDeFiliais, public testing::WithParamInterface<unsigned> {
protected:
    struct TPacote {
        QString De, Para, Zip;
        /// Those of which its sender knew.
        std::set<TChaveDeBoleto> Boletos{};
    };
    static inline const TEscopo Sempre{.Inicio = {2000, 1, 1}, .Fim = {2040, 12, 31}};
    /// Takes it in where it goes to, maybe once more.
    void Incorpora(const TPacote& pacote, TData hoje);
    /// Tells the whole walk if something is wrong.
    void Confere(const QStringList& violacoes, const QString& quando);
};

}  // namespace torvic
