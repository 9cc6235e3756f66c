// A seeded random walk over the stock, the sales and the cash of a head office and two branches. They exchange by the
// steps of the guide, with the period that the window proposes. On most days somebody forgets a step.

#include "app/passeio/loja.h"
#include "app/passeio/sementes.h"
#include "app/passeio/trocas.h"
#include "common/sessao/listas.h"
#include "maintenance/troca/instalacoes.h"
#include "platform/texto.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

constexpr int Semanas = 2;
const QString Matriz = "MATRIZ";
const QStringList Filiais{"NORTE", "SUL"};

class PasseioDoEstoque : public TTesteComInstalacoes, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDoEstoque() : dados_(GetParam()) {
        Configuracoes.FtpTroca = ftp.Conta();
        robo.Tolera("");
        Vai(Matriz);
        for (const QString& filial : Filiais) Sql({"insert into empresa (descricao) values (?)", filial});
        loja.Cadastra();
        MontaEmpresasVisiveis();
    }

    // Arriving somewhere takes time too, so two ends never begin at the same minute.
    void Vai(const QString& onde) {
        Entra(onde);
        onde_ = onde;
        Bate();
    }
    // Two minutes pass at each arrival and after each thing the shop reports. The day begins at
    // eight, so 126 in minuto_ gives 10:06. Amanhece has to set it back before it reaches 960,
    // when the hour would be 24.
    void Bate() {
        minuto_ += 2;
        FixaRelogio(hoje_, {8 + minuto_ / 60, minuto_ % 60, 0});
    }
    void Amanhece(TData dia) {
        hoje_ = dia;
        minuto_ = 0;
    }
    void Anota(const QString& texto) { diario_ << Texto(DataHoraServidor()) + " " + onde_ + ": " + texto; }

    void Trabalha(const QString& onde) {
        Vai(onde);
        loja.Trabalha(onde, 1 + Sorteia(5));
        if (Sorteia(8) == 0) loja.Arquiva(onde == Matriz);
    }

    void Troca(const QString& onde, const std::function<void()>& passo) {
        Vai(onde);
        Anota("exchange");
        passo();
    }

    /// What the head office had archived before a branch's package of those days came is received as it advises.
    void MatrizRecebeTudo() {
        // Only the windows of this reception are searched for the advice, hence the count
        // beforehand. The period is worked out once, before anything comes in, so that the second
        // reception covers the same days as the first.
        const qsizetype vistas = robo.Vistas().size();
        const TEscopo periodo = PeriodoProposto(RecebidoAte(DataServidor()));
        MatrizReceberFilial(periodo, Filiais);
        if (robo.Vistas().mid(vistas).filter("receba de novo os mesmos dias").isEmpty()) return;
        loja.Ativa();
        MatrizReceberFilial(periodo, Filiais);
    }

    void Confere(const QString& filial) {
        // Entra, unlike Vai, leaves onde_ and the clock as they are.
        loja.Confere(filial, [this](const QString& onde) { Entra(onde); });
        if (HasFailure())
            FAIL() << (diario_ + robo.Vistas()).join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam();
    }

    int Sorteia(int limite) { return static_cast<int>(dados_() % limite); }

    TServidorFtp ftp;

private:
    std::mt19937 dados_;
    QString onde_;
    TData hoje_{2024, 3, 3};
    int minuto_ = 0;
    QStringList diario_;

protected:
    // It stands after dados_, which has to be constructed before it is passed on here. What was
    // done is noted at its own time, and only then does the clock move.
    TLoja loja{dados_, Filiais, [this](const QString& feito) {
                   Anota(feito);
                   Bate();
               }};
};

TEST_P(PasseioDoEstoque, StockSalesAndCashAreTheSameAtBothEnds) {
    const auto matrizEnvia = [] { MatrizEnvia({"Estoque", "Movimento de Estoque", "Movimento Financeiro"}); };
    Troca(Matriz, matrizEnvia);
    for (const QString& filial : Filiais) Troca(filial, FilialRecebe);
    for (int dia = 0; dia < 7 * Semanas && !HasFailure(); ++dia) {
        // Day 0 is Monday, 4 March 2024, so a remainder of 4 is a Friday, and 5 and 6 are a
        // weekend without work. On Fridays no step is forgotten; on other days each is remembered
        // two times in three.
        const bool sexta = dia % 7 == 4;
        const auto lembra = [&] { return sexta || Sorteia(3) > 0; };
        if (dia % 7 > 4) continue;
        Amanhece(TData{2024, 3, 4} + dia);
        for (const QString& onde : QStringList{Matriz} + Filiais) Trabalha(onde);
        for (const QString& filial : Filiais) {
            if (lembra()) Troca(filial, FilialEnvia);
            // Such work misses the package that has just left and waits for the next. On a Friday
            // the comparison would find it at one end only.
            if (!sexta && Sorteia(4) == 0) Trabalha(filial);
        }
        if (lembra()) Troca(Matriz, [this] { MatrizRecebeTudo(); });
        if (lembra()) Troca(Matriz, matrizEnvia);
        for (const QString& filial : Filiais)
            if (lembra()) Troca(filial, FilialRecebe);
        for (const QString& filial : Filiais)
            if (sexta && !HasFailure()) Confere(filial);
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDoEstoque, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
