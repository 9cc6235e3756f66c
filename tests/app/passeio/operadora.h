#pragma once

#include <random>

#include "app/passeio/livro.h"
#include "finance/contas/cpr_contas.h"
#include "support/financeiro/retorno_bancario.h"
#include "support/robo.h"

namespace torvic {

/// An account of the program that numbers slips. A bank sends one return for two that stand for one account there.
struct TContaDeBoleto {
    QString Nome;
    boleto::TTipoCobranca Banco;
};

struct TRetornoDoBanco {
    boleto::TTipoCobranca Banco;
    std::vector<boleto::TPagamentoDeTeste> Pagamentos;
};

/// By bank and number.
using TChaveDeBoleto = std::pair<boleto::TTipoCobranca, QString>;

/// What the banks know, whichever installation told them.
struct TBancos {
    /// The title for which each slip number was first issued, as it was then.
    std::map<TChaveDeBoleto, TTitulo> Boletos;
    std::vector<TRetornoDoBanco> Retornos;
    /// The slips of which they took a payment back, and those that were paid again.
    std::set<TChaveDeBoleto> Devolvidos, PagosDeNovo;
};

/// What else the world outside the program remembers from one step to the next.
struct TMemoria {
    std::vector<TContaDeBoleto> Contas{
        {"COBRANCA", boleto::cobBradesco}, {"CARNES", boleto::cobBradesco}, {"ITAU", boleto::cobItau}};
    /// The slips that this installation has issued, and those of which another one has told it.
    std::set<TChaveDeBoleto> Emitidos, Ouvidos;
    /// The titles that were paid when a split took them in or made them, by id.
    std::map<qint64, TTitulo> PagosNaDivisao;
    /// What the payment forms, centres and chart entries are called by now, for those that were renamed.
    QMap<QString, QString> Nomes;
    /// The ids of each commission and of the title that it was given for.
    std::map<qint64, qint64> Comissoes;

    const TContaDeBoleto* ContaDe(const QString& nome) const;
    QString NomeAtual(const QString& nome) const { return Nomes.value(nome, nome); }
    /// The id of a deleted title may be given again.
    void EsqueceExcluidos(const TLivro& livro);
};

/// A clerk at the accounts form, who chooses by lot and answers whatever the program asks.
class TOperadora {
public:
    explicit TOperadora(unsigned semente);
    ~TOperadora();

    TBancos Bancos;
    TMemoria Memoria;
    /// The side of the book that she is working on: `Receber` or `Pagar`.
    TTipoTitulo Lado = TTipoTitulo::Receber;
    /// What was done and what the program said, for the report of a failure.
    QStringList Diario;
    /// What is wrong with this step, apart from what the book tells.
    QStringList Queixas;
    /// The program refused something in this step, or she backed out of a question.
    bool Recusado = false;
    /// She agrees to post a difference, when asked.
    bool LancaDiferenca = false;
    /// A change of rights may take some from her.
    bool PerdeDireitos = true;
    /// Works the next window that is not a message.
    std::function<void(QWidget&)> NaJanela;

    /// Each step has lots of its own, so that it stays much the same when others are left out.
    void Comeca(int passo);
    /// From 0 to `limite` - 1.
    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }
    bool UmaEm(int vezes) { return Sorteia(vezes) == 0; }
    TMoeda Quantia() { return TMoeda(1000 + Sorteia(30000)) / 100; }
    template <class TLista>
    auto UmDe(const TLista& lista) {
        return lista[Sorteia(std::ssize(lista))];
    }
    void Anota(const QString& texto) { Diario << "      " + texto; }

    TCprContas& Form() { return *form_; }
    void Reabre();
    /// Does something at another workstation: no window of hers learns of it.
    void EmOutraEstacao(const TAcao& acao);
    /// The same, at an accounts form of its own.
    void ComOutroForm(const TAcao& acao);
    void MudaPara(TTipoTitulo tipo);
    /// The titles as the list shows them, which may be out of date.
    std::vector<TTitulo> Listados(const std::function<bool(const TTitulo&)>& criterio = {});
    /// Puts the cursor on one of those.
    std::optional<TTitulo> Escolhe(const std::function<bool(const TTitulo&)>& criterio = {});
    /// False when the button is not on offer.
    bool Aperta(TComando comando);
    /// Leaves whatever a refusal left open.
    void Arruma();

private:
    void Vigia();
    void Atende(QWidget& janela);

    const unsigned semente_;
    std::mt19937 dados_;
    TRobo robo_;
    bool saindo_ = false;
    std::unique_ptr<TCprContas> form_;
};

/// One command of the walk. It says in `efeito` what it does to the money, and gives false when it found nothing to do.
struct TComandoDoPasseio {
    const char* Nome;
    /// How often it is drawn, against the others.
    int Peso;
    bool (*Faz)(TOperadora& ana, const TLivro& livro, TEfeito& efeito);
    bool SoAReceber = false;
    /// The command that makes what this one works on.
    std::string_view Precisa = "enter";
};

std::span<const TComandoDoPasseio> ComandosDoPasseio();

}  // namespace torvic
