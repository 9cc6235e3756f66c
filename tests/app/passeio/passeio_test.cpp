// A seeded random walk: commands drawn by lot run on a small book, and after each the money must still add up.

#include "app/passeio/operadora.h"
#include "platform/widgets/guarda.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

constexpr int Passos = 300;

/// TORVIC_SEMENTES gives one seed, "7", or a range, "1-100".
auto Sementes() {
    const QStringList limites = qEnvironmentVariable("TORVIC_SEMENTES", "1").split('-');
    return testing::Range(limites.first().toUInt(), limites.last().toUInt() + 1);
}

class Passeio : public TTesteDeCobranca, public testing::WithParamInterface<unsigned> {
protected:
    Passeio() {
        Sql("delete from cliente where fantasia<>'ACME'");
        Sql("insert into cliente (fantasia,nome,cpf,empresa,endereco,numero,bairro,cidade,uf,cep) values "
            "('BETA','BETA LIMA','111.444.777-35','MATRIZ','Rua A','1','Barra','Salvador','BA','40130-000'),"
            "('CAIO','CAIO REIS','529.982.247-25','MATRIZ','Rua B','2','Barra','Salvador','BA','40130-000')");
        Sql("update conta set tipo='C'");
        Sql("insert into ccustos (descricao,tipox) values ('RATEADO','A'),('JUROS','A')");
        Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
        Sql("insert into rateio (secundario,empresa,percentual) values "
            "('RATEADO','MATRIZ',60),('RATEADO','MATRIZ',40)");
        for (const TComandoDoPasseio& comando : ComandosDoPasseio()) urna.insert(urna.end(), comando.Peso, &comando);
    }

    TImpressorasDeTeste impressoras;
    std::vector<const TComandoDoPasseio*> urna;
};

TEST_P(Passeio, NoSequenceOfCommandsLosesOrDoublesMoney) {
    TOperadora ana(GetParam());
    TLivro livro = TLivro::Le();
    std::set<const TComandoDoPasseio*> nuncaFeitos(urna.begin(), urna.end());

    // After `Passos`, every other step tries a command that has yet to go through, until each has: a broken one must
    // not make the walk pass by doing nothing.
    for (int passo = 1; passo <= Passos || !nuncaFeitos.empty(); ++passo) {
        const TComandoDoPasseio& comando = passo > Passos && passo % 2 ? **nuncaFeitos.begin() : *ana.UmDe(urna);
        FixaRelogio(HojeDoTeste, {11, passo / 60, passo % 60});
        ana.Diario << QString("%1. %2").arg(passo).arg(comando.Nome);
        ana.Recusado = false;
        TEfeito efeito;
        bool feito = false;
        Protege([&] { feito = comando.Faz(ana, livro, efeito); });
        ana.Arruma();
        feito = feito && !ana.Recusado;
        if (feito) nuncaFeitos.erase(&comando);

        const TLivro antes = std::exchange(livro, TLivro::Le());
        ana.Memoria.EsqueceExcluidos(livro);
        QStringList violacoes = Violacoes(antes, livro, feito ? &efeito : nullptr);
        if (passo == 3 * Passos && !nuncaFeitos.empty())
            violacoes << QString("this never goes through: ") + (*nuncaFeitos.begin())->Nome;
        ASSERT_TRUE(violacoes.isEmpty() && !HasFailure())
            << ana.Diario.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ", step " << passo
            << ":\n"
            << violacoes.join('\n').toStdString();
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, Passeio, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
