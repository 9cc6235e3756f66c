// What bills an activity of a branch, was invoiced and has its commission, when either end works on its titles. Each
// end numbers its activities from 1, and the head office has one of each number, too.

#include "activities/dados/pendencia.h"
#include "app/passeio/filiais.h"
#include "common/sessao/filial.h"
#include "core/navegacao.h"
#include "db/relogio.h"
#include "finance/comissao/comissao.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/clones.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "platform/widgets/controles.h"

namespace torvic {
namespace {

const QString Filial = Filiais.last();

// Gives a branch twelve activities, each with a client and a title, and lets both ends work on
// them before the packages are exchanged. The constructor posts the titles at the branch and
// exchanges once, so that the head office has them too when a test begins. The helpers then do to
// a case what a user would, and each finds its title anew through the client, because splits,
// clones and agreements replace it. Vai chooses the end and FixaRelogio the day, so both come
// before the work.
class CobrancasNaTroca : public TTesteDeFiliais {
protected:
    /// An activity with a title of 300, and its client.
    struct TCaso {
        // For the first case these are AT-00000001/a0 and C1, which makes its document
        // AT-00000001/a0-F01.
        QString Numero, Cliente;

        QString Documento() const { return Numero + "-F01"; }
        /// The first that is owed.
        TTitulo Titulo() const {
            return LeTitulos(
                       TSelecao{.Tabela = "recpag", .Condicao = {"cliente=? and tipo='2'", Cliente}, .Ordem = "recno"})
                .at(0);
        }
    };
    using TPasso = std::function<void(const TCaso& caso)>;

    CobrancasNaTroca() {
        Navegacao.TemOutraComissao = TemOutraComissao;
        // Answers whatever window comes up with Sim where there is such a button, and otherwise
        // with OK, so no question stops a test.
        robo.Outras([](QWidget& janela) { Clica(janela, BotaoDe(janela, "Sim") ? "Sim" : "OK"); });
        // The tests pair their cases with these by position, so there must be at least as many as
        // the longest list of histories, which has ten.
        for (int i = 1; i <= 12; ++i) {
            casos_.push_back({QString("AT-%1/a0").arg(i, 8, 10, QChar('0')), QString("C%1").arg(i)});
            Sql({"insert into cliente (fantasia,nome,cpf,empresa) values (?,?,'111.444.777-35',?)",
                 casos_.back().Cliente, casos_.back().Cliente, Filial});
        }
        // Four days before the test's today, which leaves a day for each of the three stages of
        // the histories.
        FixaRelogio(HojeDoTeste + -4);
        AbreFiliais();
        Vai(Filial);
        AnotaAbertura(Filial);
        for (const TCaso& caso : casos_) {
            // The row in fatotitulo ties the title to its activity. Lanca alone does not write it,
            // so a history that posts a title anew has to add it if it wants the tie.
            const TTitulo titulo = Lanca(caso, caso.Documento());
            Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'B',0,?)", titulo.Identidade,
                 caso.Numero});
        }
        Trocam(Filial);
    }

    static TTitulo Lanca(const TCaso& caso, const QString& documento) {
        return LancaBoleto({.Empresa = Filial, .Cliente = caso.Cliente, .Documento = documento, .ValorPrevisto = 300});
    }
    /// By hand, in the accounts form.
    void Inclui(const TCaso& caso, const QString& documento) {
        // Writes no fatotitulo row of its own: what ties this title to an activity is the document
        // that was typed.
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        for (const auto& [campo, texto] :
             {std::pair("empresa", Filial), {"cliente", caso.Cliente}, {"documento", documento}})
            form.RecPag()[campo] = texto;
        form.RecPag()["valorprevisto"].Digita("300");
        Clica(form.Botao(TComando::Gravar));
        form.close();
    }
    void Corrige(const TCaso& caso, const QString& documento) {
        TCprContas& form = Abre();
        // A failed assertion leaves only this helper, and the caller goes on with the next step.
        ASSERT_TRUE(form.RecPag().Localiza("id_titulo", caso.Titulo().Identidade));
        form.RecPag()["documento"].Digita(documento);
        Clica(form.Botao(TComando::Gravar));
        form.close();
    }
    static void Exclui(const TCaso& caso) { ExcluiComDependentes(caso.Titulo()); }
    /// All that the client owes.
    static void Divide(const TCaso& caso) {
        // Takes every open title of the client and makes two equal halves of the sum: 300 becomes
        // twice 150, and with a clone beside it 600 becomes twice 300. The client must owe at
        // least one.
        const std::vector<TTitulo> titulos = LeTitulos(
            TSelecao{.Tabela = "recpag", .Condicao = {"cliente=? and tipo='2'", caso.Cliente}, .Ordem = "recno"});
        TMoeda total;
        for (const TTitulo& titulo : titulos) total += titulo.ValorPrevisto;
        TTitulo parte = titulos.front();
        parte.ValorPrevisto = total / 2;
        DistribuiValores(titulos, titulos.front(), {parte, parte});
    }
    static void Parcela(const TCaso& caso) { ParcelaTudo(caso.Cliente, Filial); }
    static void Fatura(const TCaso& caso) { GeraOrdemDeServico(caso.Titulo(), {.Codigo = "S1"}); }
    /// Empty when she gets it.
    static QString Comissiona(const TTitulo& titulo) {
        // Tries to give ROSA 30 on the title and turns a refusal into its text, so that a test can
        // expect either outcome.
        TTitulo comissao = NovaComissao(titulo, DataServidor());
        comissao.Cliente = "ROSA";
        comissao.ValorPrevisto = 30;
        comissao.FormaPagamento = "DINHEIRO";
        comissao.ClienteConta = "CAIXA";
        comissao.CustoPrincipal = "RECEITAS";
        comissao.CustoSecundario = "JUROS";
        try {
            LancaComissao(comissao, titulo.ValorEfetivo(), DataServidor());
        } catch (const TErro& erro) {
            return ParaQt(erro.what());
        }
        return {};
    }

    std::vector<TCaso> casos_;
};

TEST_F(CobrancasNaTroca, TheBranchKnowsWhatBecameOfItsTitles) {
    struct THistoria {
        const char* Nome;
        /// Of days that follow each other.
        TPasso NaFilial, NaMatriz;
        // Does nothing unless a history says otherwise, so those without a last stage can leave it
        // out.
        TPasso DepoisNaFilial = [](const TCaso&) {};
    };
    const auto nada = [](const TCaso&) {};
    const auto comissiona = [](const TCaso& caso) { EXPECT_EQ(Comissiona(caso.Titulo()), ""); };
    const THistoria historias[] = {
        {"split and agreed", nada, [](auto& c) { Divide(c), Parcela(c); }},
        {"split there, and agreed", Divide, Parcela},
        {"cloned, and agreed with the clone", nada,
         [](auto& c) { ClonaTitulo(c.Titulo(), {.Quantidade = 1}), Divide(c), Parcela(c); }},
        {"deleted there, and posted anew", Exclui, [this](auto& c) { Inclui(c, c.Documento()); }},
        {"another document", [](auto& c) { Exclui(c), Lanca(c, "PEDIDO"); }, nada,
         [this](auto& c) { Corrige(c, c.Documento()); }},
        {"another activity", [](auto& c) { Exclui(c), Lanca(c, "AT-00000099/a0-F01"); }, nada,
         [this](auto& c) { Corrige(c, c.Documento()); }},
        {"a part invoiced", Divide, Fatura,
         [](auto& c) { EXPECT_NE(OrdemDoTitulo(c.Titulo()), "") << "it would be invoiced again"; }},
        {"invoiced and agreed", nada, [](auto& c) { Fatura(c), Parcela(c); },
         [](auto& c) { EXPECT_NE(OrdensDosSubstituidos(c.Titulo()), "") << "it would be invoiced again"; }},
        {"commission, agreement", comissiona, [this](auto& c) { Parcela(c), Corrige(c, "NF " + c.Cliente); },
         [](auto& c) { EXPECT_NE(Comissiona(c.Titulo()), "") << "she would get it twice"; }},
        {"commission, clone",
         [=](auto& c) {
             // The title that had the commission is deleted and posted again with the same
             // document and activity, and it is this second one that the head office clones.
             comissiona(c), Exclui(c);
             const TTitulo titulo = Lanca(c, c.Documento());
             Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'B',0,?)", titulo.Identidade,
                  c.Numero});
         },
         [](auto& c) { ClonaTitulo(c.Titulo(), {.Quantidade = 1}); },
         [](auto& c) {
             // The clone is found by its document, which is the original's followed by -C. She has
             // had no commission on it and must get one.
             EXPECT_EQ(Comissiona(LeTitulos(TSelecao{.Tabela = "recpag",
                                                     .Condicao = {"documento like ?", c.Documento() + "-C%"}})
                                      .at(0)),
                       "");
         }},
    };
    int dia = -3;
    // The branch works three days before today, the head office two and the branch again one. The
    // exchange after each stage lets the next one start from what the other end did.
    for (const auto& [onde, passo] : {std::pair(Filial, &THistoria::NaFilial),
                                      {Matriz, &THistoria::NaMatriz},
                                      {Filial, &THistoria::DepoisNaFilial}}) {
        Vai(onde);
        FixaRelogio(HojeDoTeste + dia++, {10, 0});
        for (std::size_t i = 0; i < std::size(historias); ++i) {
            // Names the history in every failure inside the step, since all of them run through
            // the same line.
            SCOPED_TRACE(historias[i].Nome);
            (historias[i].*passo)(casos_[i]);
        }
        Trocam(Filial);
    }
    for (const QString& onde : {Filial, Matriz}) {
        Vai(onde);
        // The branch must find titles for its activity whatever became of them. The head office
        // must not, as the same number there is an activity of its own.
        for (std::size_t i = 0; i < std::size(historias); ++i)
            EXPECT_EQ(TemTitulos(casos_[i].Numero), onde == Filial) << historias[i].Nome << " " << onde.toStdString();
    }
}

/// Both ends number their first orders alike.
TEST_F(CobrancasNaTroca, AnOrderOfTheHeadOfficeMakesRoomForOneOfTheBranch) {
    // Three orders of events, since an order must still be found whether its title was split
    // before, split afterwards or replaced by an agreement.
    const TPasso passos[] = {[](auto& c) { Divide(c), Fatura(c); }, [](auto& c) { Fatura(c), Divide(c); },
                             [](auto& c) { Fatura(c), Parcela(c); }};
    for (const QString& onde : {Matriz, Filial}) {
        Vai(onde);
        FixaRelogio(HojeDoTeste, {10, 0});
        // The head office takes cases 0 to 2 and the branch only invoices cases 3 to 5, so both
        // issue three orders, for different clients, before they hear of each other.
        for (std::size_t i = 0; i < std::size(passos); ++i)
            onde == Matriz ? passos[i](casos_[i]) : Fatura(casos_[i + std::size(passos)]);
    }
    Trocam(Filial);
    Vai(Matriz);
    for (std::size_t i = 0; i < std::size(passos); ++i) {
        const TTitulo titulo = casos_[i].Titulo();
        // Read by client and not by a number kept from before, because the exchange may have given
        // the order another one.
        const QString ordem = LeSql({"select numero from os where cliente=?", casos_[i].Cliente}).Valor().Texto();
        EXPECT_NE(ordem, "") << i;
        // A split title names its order itself; after an agreement it is found through the titles
        // that were replaced. Either will do.
        EXPECT_TRUE((OrdemDoTitulo(titulo) + OrdensDosSubstituidos(titulo)).contains(ordem)) << i;
    }
}

/// Each end does something on one day.
TEST_F(CobrancasNaTroca, WhatCrossesIsNamed) {
    const struct {
        TPasso NaMatriz, NaFilial;
        const char* Aviso;
    } dias[] = {
        {[](auto& c) { Comissiona(c.Titulo()); }, Exclui, "[ROSA] tem comissão sobre [%1]"},
        {[this](auto& c) { Exclui(c), Inclui(c, c.Documento()); }, Exclui,
         "O título [%1] de [%2] foi excluído nas duas"},
        {Parcela, Exclui, "O título [%1] de [%2] foi excluído aqui, e parcelado"},
    };
    // Both ends act on the same cases on one day with no exchange in between, so each deletion
    // meets work that the branch had not heard of.
    for (const QString& onde : {Matriz, Filial}) {
        Vai(onde);
        FixaRelogio(HojeDoTeste, {10, 0});
        for (std::size_t i = 0; i < std::size(dias); ++i)
            (onde == Matriz ? dias[i].NaMatriz : dias[i].NaFilial)(casos_[i]);
    }
    // The notices of the whole exchange are searched as one text, because it does not matter which
    // end gave them.
    const QString avisos = Trocam(Filial).join('\n');
    for (std::size_t i = 0; i < std::size(dias); ++i)
        EXPECT_TRUE(avisos.contains(
            QString(dias[i].Aviso).replace("%1", casos_[i].Documento()).replace("%2", casos_[i].Cliente)))
            << avisos.toStdString();
    // In the third case the branch deleted what the head office had turned into instalments, so
    // the activity must still count as billed.
    Vai(Filial);
    EXPECT_TRUE(TemTitulos(casos_[2].Numero)) << "its client pays the instalments, and would be billed again";
}

}  // namespace
}  // namespace torvic
