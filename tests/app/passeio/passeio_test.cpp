// A seeded random walk: commands drawn by lot run on a small book, and after each the money must still add up.

#include "app/passeio/operadora.h"
#include "app/passeio/sementes.h"
#include "common/sessao/carga.h"
#include "platform/widgets/guarda.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

constexpr int Passos = 240;

/// She stays on one side for a while, so that what a command leaves on the form meets the next.
TTipoTitulo LadoDoPasso(int passo) {
    return passo / 40 % 3 == 1 ? Pagar : Receber;
}

/// TORVIC_SEM names commands to leave out while one of them is known to fail.
class Passeio : public TTesteDeCobranca, public testing::WithParamInterface<unsigned> {
protected:
    Passeio() : TTesteDeCobranca(TEmpresas::SoMatriz) {
        PreparaFirma();
        Sql("update configferrolimbado set cartaoprincipal='OBRAS'");
        CarregaFinanceiro();
        DefineInterruptor("vidaclientebaixacartaovalorcheio", true);
        for (const TTipoTitulo lado : {Receber, Pagar}) {
            for (const TComandoDoPasseio& comando : ComandosDoPasseio()) {
                if (qEnvironmentVariable("TORVIC_SEM").split(',').contains(comando.Nome)) continue;
                if (lado == Pagar && comando.SoAReceber) continue;
                urnas[lado].insert(urnas[lado].end(), comando.Peso, &comando);
                nuncaFeitos.emplace(lado, &comando);
            }
        }
    }

    /// After `Passos`, she has every right and insists on each command that has yet to go through: a broken one must
    /// not make it pass by doing nothing.
    const TComandoDoPasseio& ComandoDoPasso(TOperadora& ana, int passo) {
        const auto chamado = [](std::string_view nome) {
            return std::ranges::find(ComandosDoPasseio(), nome, &TComandoDoPasseio::Nome);
        };
        ana.PerdeDireitos = passo <= Passos;
        if (passo == Passos + 1) return *chamado("change rights");
        if (passo <= Passos || passo % 6 == 0) return *ana.UmDe(urnas[ana.Lado]);
        const TComandoDoPasseio& devido = *nuncaFeitos.begin()->second;
        // That may lack something in its turn: a return needs a slip.
        if (passo % 6 == 3) return *chamado(chamado(devido.Precisa)->Precisa);
        return passo % 3 == 2 ? devido : *chamado(devido.Precisa);
    }

    TImpressorasDeTeste impressoras;
    std::map<TTipoTitulo, std::vector<const TComandoDoPasseio*>> urnas;
    std::set<std::pair<TTipoTitulo, const TComandoDoPasseio*>> nuncaFeitos;
};

TEST_P(Passeio, NoSequenceOfCommandsLosesOrDoublesMoney) {
    HojeDoPasseio = HojeDoTeste;
    TOperadora ana(GetParam());
    TLivro livro = TLivro::Le();

    if (!qEnvironmentVariableIsEmpty("TORVIC_PASSOS")) nuncaFeitos.clear();

    for (int passo = 1; passo <= Passos || !nuncaFeitos.empty(); ++passo) {
        if (!EhPassoEscolhido(passo)) continue;
        ana.Comeca(passo);
        const TTipoTitulo lado = passo > Passos ? nuncaFeitos.begin()->first : LadoDoPasso(passo);
        if (std::exchange(ana.Lado, lado) != lado) ana.MudaPara(lado);
        const TComandoDoPasseio& comando = ComandoDoPasso(ana, passo);
        if (ana.UmaEm(4)) HojeDoPasseio = HojeDoPasseio + ana.Sorteia(12);
        FixaRelogio(HojeDoPasseio, {11, passo / 60, passo % 60});
        ana.Diario << QString("%1. %2").arg(passo).arg(comando.Nome);
        TEfeito efeito;
        bool feito = false;
        Protege([&] { feito = comando.Faz(ana, livro, efeito); });
        ana.Arruma();
        feito = feito && !ana.Recusado;
        if (feito) nuncaFeitos.erase({lado, &comando});

        const TLivro antes = std::exchange(livro, TLivro::Le());
        ana.Memoria.EsqueceExcluidos(livro);
        QStringList violacoes = Violacoes(antes, livro, feito ? &efeito : nullptr);
        violacoes += ana.Queixas + TotaisQueDivergem(livro);
        if (passo == 4 * Passos && !nuncaFeitos.empty())
            violacoes << QString("this never goes through: ") + nuncaFeitos.begin()->second->Nome;
        ASSERT_TRUE(violacoes.isEmpty() && !HasFailure())
            << ana.Diario.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ", step " << passo
            << ":\n"
            << violacoes.join('\n').toStdString();
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, Passeio, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
