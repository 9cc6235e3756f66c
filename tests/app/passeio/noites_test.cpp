// A seeded random walk of ten evenings, some of them a week apart. By day the head office and two branches, which were
// opened in copies of its folder, work on titles, clients, stock and cash; in the evening they follow the four steps of
// the guide, with the periods that the window proposes. Some evenings one of them is closed, or somebody forgets a
// step, or the head office sends only some kinds of data.

#include "app/passeio/filiais.h"
#include "app/passeio/loja.h"
#include "app/passeio/sementes.h"
#include "app/passeio/trocas.h"
#include "common/sessao/filial.h"
#include "core/estado/variaveis.h"
#include "platform/widgets/guarda.h"
#include "registry/clientes/regras_cliente.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

constexpr int Noites = 10;

class PasseioDasNoites : public TPasseioDeFiliais {
protected:
    PasseioDasNoites() : dados_(GetParam()) {
        HojeDoPasseio = {2024, 3, 4};
        Configuracoes.FtpTroca = ftp.Conta();
        Configuracoes.MatrizFtp = Matriz;
        for (const QString& filial : Filiais)
            Sql(
                {"insert into cliente (ativo,atualizado,id_cliente,fantasia,nome,empresa) select "
                 "'S','2000-01-01',max(id_cliente)+1,concat('LOJA ',?),'LOJA',? from cliente",
                 filial, filial});
        Bate();
        loja.Cadastra();
        Lanca();
        AbreFiliais();
        for (const QString& filial : Filiais) {
            Vai(filial);
            AnotaAbertura(filial);
        }
    }

    void Vai(const QString& onde) {
        Entra(onde);
        Configuracoes.FilialFtp = onde;
        onde_ = onde;
        Bate();
    }
    void Bate() { FixaRelogio(HojeDoPasseio, {8 + ++minuto_ / 60, minuto_ % 60, 0}); }
    void Anota(const QString& texto) { diario_ << Texto(DataHoraServidor()) + " " + onde_ + ": " + texto; }

    /// A branch leaves the head office's clients as they are.
    void CorrigeCliente() {
        TDataset ficha;
        ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente",
                                        .Condicao = onde_ == Matriz ? TSql("true") : TSql{"empresa=?", onde_},
                                        .Ordem = "recno"});
        AplicaRegras(ficha, RegrasDeCliente());
        for (int i = Sorteia(ficha.Total()); i > 0; --i) ficha.Proximo();
        const QString nome = ficha["fantasia"].Texto(), novo = QString("C%1").arg(++passo_);
        const char* campo = Sorteia(2) == 0 ? "fantasia" : "referencia";
        Protege([&] {
            ficha.Edita();
            ficha[campo] = novo;
            ficha.Grava();
            Anota(nome + ": " + campo + " " + novo);
        });
        if (ficha.EmEdicao()) ficha.Cancela();
        Bate();
    }

    void Trabalha(const QString& onde) {
        trabalharam_.insert(onde);
        Vai(onde);
        loja.Trabalha(onde, 1 + Sorteia(4));
        if (Sorteia(2) == 0) CorrigeCliente();
        Confere(Opera(onde, {GetParam(), 5, 0, [this] { Bate(); }}), "at work at " + onde);
    }

    void Troca(const QString& onde, const std::function<void()>& passo) {
        Vai(onde);
        TRobo robo;
        robo.Tolera("");
        Anota("exchange");
        passo();
        OuveDosBoletos(onde);
        for (const QString& vista : robo.Vistas()) diario_ << "      " + vista.simplified();
    }

    TContas DaFilial(const QString& onde, const QString& filial) {
        TContas contas = LeContas(onde);
        std::erase_if(contas, [&](const auto& conta) { return conta.second.Empresa != filial; });
        return contas;
    }

    static QString Outra(const QString& filial) { return Filiais[Filiais.indexOf(filial) == 0]; }

    /// The four steps. On an evening on which all remember them, both ends tell the same, and where only one of them
    /// had worked since the last such evening, its titles are as it left them.
    void Trocam(bool todos) {
        std::map<QString, TContas> antes, daMatriz;
        if (todos) {
            for (const QString& filial : Filiais) {
                antes[filial] = DaFilial(filial, filial);
                daMatriz[filial] = DaFilial(Matriz, filial);
            }
        }
        const auto lembra = [&] { return todos || Sorteia(3) > 0; };
        for (const QString& filial : Filiais)
            if (lembra()) Troca(filial, FilialEnvia);
        if (lembra()) Troca(Matriz, [] { MatrizRecebe(Filiais); });
        if (lembra()) {
            QStringList itens{"Cliente", "Fornecedor", "Estoque", "Movimento de Estoque", "Movimento Financeiro"};
            if (!todos) {
                // Purchases go least often.
                itens.removeIf(
                    [this](const QString& item) { return Sorteia(4) < (item == "Movimento de Estoque" ? 3 : 1); });
            }
            Anota("send " + itens.join(", "));
            if (!itens.isEmpty()) Troca(Matriz, [&] { MatrizEnvia(itens); });
        }
        for (const QString& filial : Filiais)
            if (lembra()) Troca(filial, FilialRecebe);
        if (!todos) return;
        for (const QString& filial : Filiais) {
            Confere(Diferencas(filial, antes[filial], daMatriz[filial]), "after an exchange with " + filial);
            loja.Confere(filial, [this](const QString& onde) { Entra(onde); });
            if (trabalharam_.size() == 1 && !trabalharam_.contains(Outra(filial))) {
                const bool naMatriz = trabalharam_.contains(Matriz);
                const TContas &deixou = naMatriz ? daMatriz[filial] : antes[filial],
                              agora = DaFilial(naMatriz ? Matriz : filial, filial);
                QStringList mudaram;
                for (const TContas* contas : {&deixou, &agora}) {
                    for (const auto& [id, conta] : *contas)
                        if (!deixou.contains(id) || !agora.contains(id) || deixou.at(id) != agora.at(id))
                            mudaram << QString::number(id) + ": " + conta.Texto();
                }
                Confere(mudaram, "only one end of " + filial + " had worked");
            }
            if (HasFailure()) return Confere({}, "after an exchange with " + filial);
        }
        trabalharam_.clear();
    }

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }

    TServidorFtp ftp;
    int minuto_ = 0;

private:
    std::mt19937 dados_;
    QString onde_ = Matriz;
    std::set<QString> trabalharam_;

protected:
    TLoja loja{dados_, Filiais, [this](const QString& feito) {
                   Anota(feito);
                   Bate();
               }};
};

TEST_P(PasseioDasNoites, NothingLacksOrIsDoubledAfterAFullRound) {
    const QStringList todos = QStringList{Matriz} + Filiais;
    for (int noite = 1; noite <= Noites && !HasFailure(); ++noite) {
        // On the last day only one of them is open.
        const QString sozinho = noite == Noites ? todos[Sorteia(3)] : QString();
        for (const QString& onde : todos)
            if (!HasFailure() && (sozinho.isEmpty() ? Sorteia(3) > 0 : onde == sozinho)) Trabalha(onde);
        if (!HasFailure()) Trocam(noite >= Noites - 1 || Sorteia(3) == 0);
        HojeDoPasseio = HojeDoPasseio + (Sorteia(4) == 0 ? 7 : 1);
        minuto_ = 0;
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDasNoites, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
