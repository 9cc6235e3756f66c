/*
 * Checks that client names arriving from another installation become the names used here, worked
 * out from the dated changes of both ends. The table of cases fills two small tables and renome,
 * runs TrazNomes, and compares both what the arrived column then holds and what the call returns.
 * Two smaller tests cover changes that wait for one another in TrocaNomes, and the way of a long
 * list through its text form and a zip package.
 */
#include "maintenance/troca/nomes.h"

#include "common/clientes/referencias.h"
#include "maintenance/troca/instalacoes.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/zip.h"

namespace torvic {
namespace {

using testing::ElementsAreArray;

struct TCaso {
    const char* Nome;
    /// "A>B" is a change of name and "A" a new registration, one a day.
    const char *La, *Aqui;
    const char* Registrados;
    const char *Chegam, *Ficam;
    /// Those of here that are another thing there.
    const char* Outros = "";
};

// An entry without '>' gets the same name as Antigo and Novo, since both sections then return the
// whole text; this is how a registration is told from a change. With dia 1, "A>B A" gives A to B
// on the 1st and a registration of A on the 3rd.
TMudancasDeNome Mudancas(const char* texto, int dia) {
    TMudancasDeNome mudancas;
    for (const QString& mudanca : QString(texto).split(' ', Qt::SkipEmptyParts)) {
        mudancas.push_back(
            {"clienteconta", mudanca.section('>', 0, 0), mudanca.section('>', -1), {{2024, 3, dia}, {}}});
        dia += 2;
    }
    return mudancas;
}

class Nomes : public TTesteComInstalacoes {};

/// The other end makes its changes on odd days and this one on even days.
TEST_F(Nomes, WhatArrivesHasTheNameThatItHasHere) {
    // X merely fills a day. In "X X A" the other end registers A on the 5th, after this end's
    // change of the 2nd; in "X A" this end registers it on the 4th, after the other end's change
    // of the 1st.
    const TCaso casos[] = {
        {"renamed there", "A>B", "", "A", "B", "A"},
        {"renamed twice there", "A>B B>C", "", "A", "C", "A"},
        {"and back", "A>B B>A", "", "A", "A", "A"},
        {"renamed here", "", "A>B", "B", "A", "B"},
        {"renamed twice here", "", "A>B B>C", "C", "A", "C"},
        {"to one name at both ends", "A>B", "A>B", "B", "B", "B"},
        {"to two names", "A>B", "A>C", "C", "B", "C"},
        {"a new one there took the old name", "A>B A", "", "A", "B A", "A A", "A=B"},
        {"and is registered here too", "A>B A", "A>B A", "A B", "B A", "B A"},
        {"and here it is the only one", "A>B A", "X A", "A", "B A", "B A"},
        {"a new one here took the old name", "", "A>B A", "A B", "A", "B"},
        {"and there it is the only one", "X X A", "A>B A", "A B", "A", "A"},
        {"unknown here", "X>Y", "", "A", "Y", "Y"},
        {"two companies' there, of which one was renamed", "A>B", "", "A", "A", "A"},
        {"and then the other", "A>B A>C", "", "A", "C", "A"},
    };
    Sql("create table chegam (recno int primary key auto_increment, conta varchar(20))");
    Sql("create table cadastro (nome varchar(20))");
    const auto preenche = [](const TSql& tabela, const TSql& coluna, const char* nomes) {
        Sql({"delete from ?", tabela});
        for (const QString& nome : QString(nomes).split(' '))
            Sql({"insert into ? (?) values (?)", tabela, coluna, nome});
    };
    for (const TCaso& caso : casos) {
        SCOPED_TRACE(caso.Nome);
        preenche("chegam", "conta", caso.Chegam);
        preenche("cadastro", "nome", caso.Registrados);
        Sql("delete from renome");
        // This end's changes are read from renome, while the other end's are handed to TrazNomes
        // as a list. Starting at 2 and at 1 keeps the two from falling on one day.
        for (const TMudancaDeNome& m : Mudancas(caso.Aqui, 2))
            Sql({"insert into renome (campo,antigo,novo,momento) values (?,?,?,?)", m.Campo, m.Antigo, m.Novo,
                 m.Momento});
        QStringList outros;
        for (const auto& [daqui, la] :
             TrazNomes({"chegam", "conta", "clienteconta"}, "select nome from cadastro", Mudancas(caso.La, 1), true))
            outros << daqui + '=' + la;
        EXPECT_THAT(Linhas("select conta from chegam order by recno"),
                    ElementsAreArray(QString(caso.Ficam).split(' ')));
        EXPECT_EQ(outros.join(' '), caso.Outros);
    }
}

/// A branch has one form of payment twice, and the head office swaps its name with another's: receiving the list never
/// ended.
TEST(TrocaNomes, EndsThoughOneWaitsForTwoThatSwapTheirs) {
    QStringList nomes{"VISA LOJA", "VISA", "ELO"};
    int vezes = 0;
    TrocaNomes({{"VISA LOJA", "ELO"}, {"VISA", "ELO"}, {"ELO", "VISA"}},
               [&](const QString& antigo, const QString& novo) {
                   // The tenth call throws, so that a loop without end fails the test instead of
                   // hanging it.
                   if (++vezes > 9) throw TErro("never ends");
                   // The anchors keep VISA from matching inside VISA LOJA. Carried out plainly in
                   // turn, VISA to ELO and then ELO to VISA would leave both as VISA.
                   nomes.replaceInStrings(QRegularExpression('^' + antigo + '$'), novo);
               });
    EXPECT_EQ(nomes, (QStringList{"ELO", "ELO", "VISA"}));
}

/// As after an import that gives them all to a new branch.
TEST_F(Nomes, APackageTellsOfEveryClientWhoPassedToAnotherCompany) {
    const TMudancasDeNome passaram(100'000,
                                   {FichaDoCliente, "CLIENTE DE NOME COMPRIDO", "NORTE", {{2024, 3, 1}, {10, 20, 30}}});
    const QString nomes = CaminhoPrograma(ArquivoDosNomes), zip = CaminhoPrograma("MATRIZ.zip");
    GravaArquivo(nomes, TextoDasMudancas(passaram));
    AdicionaAoZip(zip, {{nomes}});
    const std::optional<TMudancasDeNome> chegaram = MudancasDoPacote(zip);
    // Stops here when the package yields no list, as the next line dereferences it.
    ASSERT_TRUE(chegaram);
    EXPECT_EQ(chegaram->size(), passaram.size());
}

}  // namespace
}  // namespace torvic
