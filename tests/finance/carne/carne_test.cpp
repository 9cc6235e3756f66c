#include "finance/carne/carne.h"

#include "finance/carne/define_carne.h"
#include "support/financeiro/contas.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class Carne : public TTesteDeContas {};

TEST_F(Carne, PrintsWhereItsDesignerPutsTheFields) {
    Sql("update cliente set endereco=repeat('AVENIDA ',7),bairro=repeat('JARDIM ',4),cidade='SÃO JOSÉ',"
        "referencia='FUNDOS' where empresa='MATRIZ'");
    std::vector<TTitulo> titulos;
    for (int i = 5; i > 0; --i)
        titulos.push_back(
            Lanca({.Documento = QString("C%1").arg(i), .DataVencimento = HojeDoTeste + i, .ValorPrevisto = 50}));
    // What is paid by the book is not paid by card, whose fee had been taken off.
    titulos[0].ValorPrevisto = 48.5_rs;
    titulos[0].ValorComTaxa = 50;
    const auto paginas = [&] { return TEstoqueMovimentoCarne{TConfigCarne::Le(), FolhasDoCarne(titulos)}.Paginas(); };
    const auto primeiroValor = [&] {
        const auto documento = paginas();
        for (const auto& operacao : documento.Paginas[0].Operacoes)
            if (const auto* texto = std::get_if<TOpTexto>(&operacao); texto && texto->Texto == "50,00") return *texto;
        return TOpTexto();
    };
    EXPECT_EQ(paginas().Papel, QSizeF(213, 450));
    ASSERT_EQ(paginas().TotalPaginas(), 2);
    EXPECT_THAT(TextoDoDocumento(paginas(), 2).toStdString(),
                AllOf(HasSubstr("ACME COMERCIO LTDA"), HasSubstr("C5"), HasSubstr("20/03/2024"), HasSubstr("250,00"),
                      Not(HasSubstr("C4"))));
    const auto documento = paginas();
    const auto& endereco = std::get<TOpTexto>(documento.Paginas[0].Operacoes[1]);
    EXPECT_THAT(endereco.Texto.toStdString(), AllOf(HasSubstr("AVENIDA"), HasSubstr("FUNDOS"), HasSubstr("SÃO JOSÉ")));
    EXPECT_GE(endereco.Fonte.Pontos, 5);
    const QRectF antes = primeiroValor().Caixa;

    TDefineCarne form;
    Ativa(form);
    QTest::mouseClick(form.Pagina, Qt::LeftButton, {}, {230, 160});
    EXPECT_EQ(form.Campo->Texto(), "Valor 1");
    Preenche(form.Esquerda, "800");
    robo.Ok("[Valor 1] está fora da página");
    Clica(form, "Gravar");
    Preenche(form.Esquerda, "305");
    Foco(form.Pagina);
    Tecla(form, Qt::SHIFT | Qt::Key_Right);
    Tecla(form, Qt::Key_Right);
    SalvaPng(form, "define_carne");
    robo.Sim("deseja gravar");
    form.close();
    EXPECT_EQ(primeiroValor().Caixa, antes.translated(25.4, 0));
}

}  // namespace
}  // namespace torvic
