#include "tables/impressao/folhas.h"

#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"
#include "reports/listagens/pecas.h"

namespace torvic {
namespace {

TLayout Folha(const QString& nome, const QString& texto, QMarginsF margens) {
    TLayout layout{.Nome = nome, .Margens = margens};
    layout.Sumario = {{.Altura = 5,
                       .Elementos = {{.Tipo = TElemento::TTipo::TextoRico,
                                      .Caixa = {0, 0, layout.LarguraUtil(), 5},
                                      .Valor = TExpressao::Constante(texto),
                                      .Estilo = {.Fonte = {.Pontos = 10}}}},
                       .Divisivel = true}};
    return layout;
}

TFaixa Timbre(const TValor& imagem, double largura) {
    return {.Altura = Px(102),
            .Elementos = {{.Tipo = TElemento::TTipo::Imagem,
                           .Caixa = {0, Px(2), largura, Px(97)},
                           .Valor = TExpressao::Constante(DadoDe(imagem))}}};
}

}  // namespace

TLayout FolhaDeTexto(const QString& texto) {
    return Folha("Texto", texto, {20, 20, 20, 20});
}

TLayout PapelTimbrado(const QString& texto) {
    const TLinha timbres = LeSql("select sindicatologotop,sindicatologobot from configquilar limit 1").Primeira();
    TLayout layout = Folha("Papel Timbrado", texto, {10, 5, 10, 4});
    layout.Cabecalho = {Timbre(timbres[0], layout.LarguraUtil())};
    layout.Rodape = {Timbre(timbres[1], layout.LarguraUtil()), listagem::Credito(layout.LarguraUtil())};
    return layout;
}

}  // namespace torvic
