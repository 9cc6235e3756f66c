/*
 * Exercises the marks that a double click puts on titles in the accounts list, and what the
 * commands do once marked titles are hidden or have lost their mark. The fixture starts with two
 * marks; a test then filters, settles or refreshes the list and reads the banner, the receipt or
 * the columns. Answers are queued in robo before the click that raises the question.
 */
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "support/financeiro/cobranca.h"

namespace torvic {
namespace {

/// A of 100,00 and B of 70,00 are listed and marked; C is only listed.
class Marcas : public TTesteDeCobranca {
protected:
    Marcas() {
        for (const int linha : {0, 1}) DuploClique(&form.Grade(), linha, "documento");
    }
    void Filtra(const QString& documento) {
        Clica(form.Botao(TComando::Filtro));
        Preenche(ControleDe(form, "DocumentoFilter"), documento);
        Clica(form, "Filtrar");
    }

    // Members are initialised in this order, before the constructor's body: the titles must exist
    // when Abre builds the list, and form must be open for the double clicks.
    const TTitulo a = LancaBoleto({.Documento = "A"});
    const TTitulo b = LancaBoleto({.Documento = "B", .ValorPrevisto = 70});
    const TTitulo c = LancaBoleto({.Documento = "C"});
    TCprContas& form = Abre();
};

TEST_F(Marcas, AreCountedInTheBannerAndGoWithTheSettlementOrTheView) {
    EXPECT_TRECHO(TextoDaJanela(form), "Marcados: 2 lançamentos ( R$ 170,00 )");
    SalvaPng(form, "contas_marcas");
    BaixaTitulo(a, HojeDoTeste, 100);
    Clica(form, "Atualizar");
    EXPECT_TRECHO(TextoDaJanela(form), "Marcados: 1 lançamento ( R$ 70,00 )");
    Clica(form, "Realizado");
    EXPECT_FALSE(TextoDaJanela(form).contains("Marcados"));

    // Still listed, it may be marked again for its receipt.
    DuploClique(&form.Grade(), 0, "documento");
    EXPECT_TRUE(TituloMarcado(b.Recno));
    Tecla(form, Qt::ALT | Qt::Key_T);
    Digita(form, "Recebido");
    EXPECT_EQ(form.TipoAtual(), TTipoTitulo::Recebido);
    EXPECT_THAT(ColunasDosTitulos("anexado"), testing::Each(QString()));
    EXPECT_FALSE(TextoDaJanela(form).contains("Marcados"));
}

TEST_F(Marcas, ThoseThatAFilterHidesAreKeptOrDroppedAsTheUserSays) {
    Filtra("B");
    robo.Responde("está marcado", "Voltar");
    Clica(form, "Recibo");
    // Não keeps A's mark, so the receipt is of 100 + 70 = 170; Sim drops it and leaves B's 70. Não
    // must come first, because after Sim no hidden mark is left to ask about.
    for (const auto& [resposta, principal] : {std::pair{"Não", 170}, {"Sim", 70}}) {
        robo.Responde("está marcado: 1 lançamento ( R$ 100,00 )", resposta)
            .Janela<TReciboNovo>(
                [total = principal](TReciboNovo& recibo) { EXPECT_EQ(recibo.RcPrincipal->Valor(), total); });
        Clica(form, "Recibo");
    }
}

TEST_F(Marcas, LosingTheLastNeverSendsTheWholeListToTheBank) {
    Filtra("C");
    robo.Sim("está marcado: 2 lançamentos");
    Clica(form.Botao(TComando::Boleto));

    Filtra("\b");
    // Each pass uses up one title: it is marked, settled and then refreshed away, so the command
    // finds no mark. The rows are looked up by document, which needs A and B listed again.
    for (const auto& [comando, titulo] : {std::pair{TComando::Boleto, a}, {TComando::Custodia, b}}) {
        DuploClique(&form.Grade(), TextosDaColuna(&form.Grade(), "documento").indexOf(titulo.Documento), "documento");
        BaixaTitulo(titulo, HojeDoTeste, 100);
        // As the program itself reads the list again after many a command.
        Clica(form, "Atualizar");
        // Told to repeat the command, the user would send it after all.
        robo.Ok("perdeu a marca. Não resta nenhum marcado: marque");
        Clica(form.Botao(comando));
    }
    EXPECT_THAT(ColunasDosTitulos("numerodocumento"), testing::Each(QString()));
}

}  // namespace
}  // namespace torvic
