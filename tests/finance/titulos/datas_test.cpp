/*
 * Types dates with a likely slip, such as a year too early or far ahead, into the forms that post
 * or pay titles, and checks that each form asks before it saves. Every case answers no, expects
 * the focus back on the field with the slip and closes the form without saving. In the end the
 * stored titles must read as they did before the first case.
 */
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

class AnoDeTitulos : public TTesteDeContas {};

TEST_F(AnoDeTitulos, IsAskedAboutWhereverASlipOfTheFingerWouldPostIt) {
    using TCampos = std::vector<std::pair<const char*, const char*>>;
    // The last field is the one with the slip.
    const struct {
        // A null `Janela` means that the fields are on the main form itself, so the case is tried
        // there after the command and not in a window of its own.
        const char *Comando, *Janela;
        TCampos Campos;
        const char* Pergunta;
    } casos[] = {
        {"Comissão",
         "Lançar comissão",
         {{"Nome do Vendedor", "JOSE"}, {"(%) - Comissão", "10"}, {"Data Vencimento", "15032042"}},
         "da data de vencimento"},
        {"Comissão",
         "Lançar comissão",
         {{"Nome do Vendedor", "JOSE"},
          {"(%) - Comissão", "10"},
          {"Data Documento", "14032023"},
          {"Data Pagamento", "15032023"}},
         "da data do Pagamento"},
        {"Baixa",
         "Baixa multipla",
         {{"Vencimento Começo", "01032024"}, {"Vencimento Fim", "15032024"}, {"Data do Pagamento", "15032023"}},
         "da data do Pagamento"},
        {"Custódia", nullptr, {{"DataCustodia", "15032042"}}, "da data da Custódia"},
    };
    Sql("insert into vendedor (nome) values ('JOSE')");
    // Whatever else is wrong is refused first.
    Sql("update configferrolimbado set comissaoprincipal='VENDAS',comissaosecundario='COMISSOES',"
        "comissaoforma='DINHEIRO',comissaoconta='CAIXA'");
    // With one title stored, the comparison at the end also notices a change to an existing row,
    // not just a new one.
    Lanca({.Documento = "NF1"});
    const QStringList antes = ColunasDosTitulos("*");
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Pergunta);
        const auto tenta = [&](QWidget& janela) {
            for (const auto& [campo, texto] : caso.Campos) Preenche(ControleDe(janela, campo), texto);
            robo.Nao(caso.Pergunta);
            Clica(janela, "Siga");
            EXPECT_EQ(janela.focusWidget(), ControleDe(janela, caso.Campos.back().first));
            FechaSemGravar(janela);
        };
        TCprContas& contas = Abre();
        // Registered before the click, because the click opens the window that `tenta` has to
        // fill.
        if (caso.Janela) robo.Janela(caso.Janela, tenta);
        Clica(contas, caso.Comando);
        if (!caso.Janela) tenta(contas);
    }
    EXPECT_EQ(ColunasDosTitulos("*"), antes);
}

}  // namespace
}  // namespace torvic
