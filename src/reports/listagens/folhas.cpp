// The two layouts that are sheets rather than lists.

#include "reports/listagens.h"
#include "reports/modelos.h"

namespace torvic {

// Positions build up in `x` as unscaled pixels and are converted by `Px` only when placed. The
// labels take fields numbered from 1, so `Larguras[0]` shows ETIQUETA1.
TLayout TMalaDireta::Layout() const {
    constexpr QSizeF Carta(215.9, 279.4);
    TFaixa fileira{.Altura = Px(EtiquetaBanda)};
    int x = 0;
    for (std::size_t i = 0; i < Larguras.size(); ++i) {
        // The box takes the band's height before the gap between rows is added below, so label
        // text can't run into that gap.
        fileira.Elementos.push_back({.Caixa = {Px(x), 0, Px(Larguras[i]), fileira.Altura},
                                     .Valor = TExpressao::Campo(QString("ETIQUETA%1").arg(i + 1)),
                                     .Estilo = {.Ajuste = TAjuste::Quebrar}});
        x += Larguras[i] + EntreColunas;
    }
    // The gap belongs to its row: carried to the next sheet, it would shift every label there.
    fileira.Altura += Px(EntreLinhas);
    // The last row carries a gap as well. Taking `EntreLinhas` off the bottom margin gives that
    // gap its place, so the sheet still holds its full number of rows.
    return {.Nome = "Etiquetas",
            .Papel = Carta,
            .Margens = {Px(MargemEsquerda), Px(MargemSuperior), 0, Px(Rodape - EntreLinhas)},
            .Detalhes = {{.Dados = "Etiqueta", .Linha = {fileira}}},
            .Dados = {{"Etiqueta", Etiqueta}}};
}

TLayout TTcNotaServico::Layout() const {
    const auto nota = LinhaUnica({{"Imagem", Imagem},
                                  {"Empresa", EmpresaVenda},
                                  {"Numero", QrNumero},
                                  {"Criador", QrCriador},
                                  {"Responsavel", QrResponsavel},
                                  {"DataVisita", QrDataVisita},
                                  {"Fantasia", QrFantasia},
                                  {"Contato", QrContato},
                                  {"Telefone", QrTelefone},
                                  {"Endereco", QrEndereco},
                                  {"Problema", QrProblema},
                                  {"Solucao", QrSolucao},
                                  {"Valor", QrValor}});
    // Two rows whose only column, `via`, holds 1 and 2, so that the template can lay the same
    // single-row note out twice.
    const auto vias = DadosEmMemoria({"via"}, {{TDado(1)}, {TDado(2)}});
    return CarregaModelo({.Modelo = "notaservico.fr3", .TituloPrincipal = "Nota de Serviço", .Dados = {nota, vias}});
}

}  // namespace torvic
