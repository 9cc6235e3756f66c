/*
 * Shows one service order and its items in a read-only window. The constructor does all the work:
 * it picks the live or the archived tables, loads the header and then the items by company and
 * number, and lays out the controls over the two datasets.
 */
#include "finance/vinculos/estoque_saida.h"

#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/grade.h"

namespace torvic {

TEstoqueSaida::TEstoqueSaida(const QString& documentoFiltro, const QString& empresa)
    : TForm("Ordem de Serviço", "EstoqueSaida") {
    const TSql daOrdem{"empresa=? and numero=?", empresa, documentoFiltro};
    ordem_.SomenteLeitura = itens_.SomenteLeitura = true;
    // Decided once for both reads, so that header and items come from the same pair of tables. An
    // order present in both is shown from the live one.
    const bool arquivada = !Existe("os", daOrdem);
    LeSql(ordem_, {.Tabela = arquivada ? "oshst" : "os", .Condicao = daOrdem, .Limite = 1});
    // Reached with no row when neither table has the order, and it refuses before any control is
    // built.
    Exige(!ordem_.Vazio(), ", Ordem de Serviço [" + documentoFiltro + "] não encontrada !!!");
    LeSql(itens_, {.Tabela = arquivada ? "osdethst" : "osdet", .Condicao = daOrdem, .Ordem = "recno"});

    const auto dado = [this](const char* campo, int largura = 0) {
        return new TEdit(ordem_, campo, {.Largura = largura, .SomenteLeitura = true});
    };

    auto* grade = new TGrade(itens_, {{"codigo", "Código", 11},
                                      {"descricao", "Descrição", 30},
                                      {"unidade", "Un", 6},
                                      {"qtde", "Qtde", 5, "#,##0.###"},
                                      {"precovenda", "Preço", 11, MascaraMoeda},
                                      {"iss", "% ISS", 6, MascaraMoeda},
                                      {"total", "Total", 11, MascaraMoeda}});
    grade->SomenteLeitura = grade->LinhaInteira = true;
    Monta({
        Faixa("Ordem de Serviço " + documentoFiltro),
        Linha({{"Empresa", dado("empresa")},
               {"Data", dado("data", 11)},
               {"Documento", dado("placa")},
               {"Vendedor", dado("vendedor")}}),
        Linha({{"Cliente", dado("cliente")},
               {"Total", new TEditNumero(ordem_, "total", {.Largura = 14, .SomenteLeitura = true})}}),
        grade,
    });
    Rodape()->AdicionaSaida();
    DefineTamanho(780, 380);
    // No field takes typing, so the keyboard starts on the items.
    Foco(grade);
}

}  // namespace torvic
