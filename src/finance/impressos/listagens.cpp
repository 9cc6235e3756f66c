/*
 * Turns a kind of listing and a set of titles into a finished page layout. A builder describes the
 * columns, or for the analytic sheet the pairs of label and value, together with the sums.
 * MontaImpressao picks the builder and then adds the heading, the rows and the rule for repeated
 * shares in one place. The builders hold no data: a field they name has to exist among the rows
 * that LinhasDaListagem gives.
 */
#include "finance/impressos/listagens.h"

#include "finance/contas/visao.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using TColunas = std::vector<TColunaListagem>;

// Cresce lets the cell take more lines for a long text. The listing without wrapped text clears it
// again in MontaImpressao.
TColunaListagem Longa(const QString& titulo, const QString& campo, int largura) {
    return {.Titulo = titulo, .Campo = campo, .Largura = largura, .Cresce = true};
}

TColunaListagem Data(const QString& titulo, const QString& campo, int largura) {
    return {titulo, campo, largura, "dd/mm/yyyy"};
}

// The heading is put together at each call, so it follows the currency symbol that Variaveis holds
// at that moment.
TColunaListagem Valor(const QString& campo, int largura) {
    return {"Valor " + Variaveis.MoedaSimbolo, campo, largura, MascaraMoeda};
}

// Empresa() is empty when the titles are of several companies, and TimbreDaEmpresa is then asked
// without a name.
TTitulosListagem Cabecalho(const QString& titulo, const TTitulosAListar& titulos) {
    const TDadosEmpresa empresa = TimbreDaEmpresa(titulos.Empresa());
    return {titulo, empresa.Nome, titulos.TituloTerciario(), empresa.Logo};
}

// The first nine columns are common and take 588 units. The type decides the end: one column of
// 130, two that make 124 for Receber, or three that make 138 for settled titles and NaoPagar. As
// the ends are close in width, the common columns come out at nearly the same size on paper
// whatever the type.
TGenerico01 Sintetica(TTipoTitulo tipo) {
    TGenerico01 listagem{.Colunas = {{"Emp", "empresa", 60},
                                     Longa(tipo == Perdido ? "Fornecedor" : RotuloDaParte(tipo), "cliente", 90),
                                     Longa("Telefone", "telefone", 75),
                                     Longa("Chq/Ban/Agc", "numerodocumento", 71),
                                     Longa("Documento", "documento", 96),
                                     {"NF", "nf", 40},
                                     Data("Emissão", "datadocumento", 50),
                                     Data(tipo == Perdido ? "Vencido" : "Vencim.", "datavencimento", 50),
                                     Valor("valorprevisto", 56)},
                         .Somas = {{"Total Previsto:", "valorprevisto"}, {"Total Real:", "valorreal"}}};
    TColunas fim{{"Forma Pag", "formapagamento", 130}};
    if (tipo == Receber) {
        fim = {Longa("Forma Pag", "formapagamento", 64), {"Corrigido", "corrigido", 60, MascaraMoeda}};
        // back() is the real total here, and the corrected one takes its place. A sum added after
        // it in the list above would be replaced instead.
        listagem.Somas.back() = {"Corrigido:", "corrigido"};
    } else if (EhQuitado(tipo) || tipo == NaoPagar) {
        fim = {Data("Pagam.", "datapagamento", 50), Valor("valorreal", 60), {"Conc", "conciliado", 28}};
    }
    std::ranges::move(fim, std::back_inserter(listagem.Colunas));
    return listagem;
}

// Settled titles show the payment date where the others show the planned amount, and get the real
// amount as a last column of 60, for which the party's column shrinks from 180 to 120. The planned
// total stays in both cases, because sums name a field and need no column of it. The field
// historico goes through MbDetalhada and not through a column.
TGenerico01 ComHistorico(TTipoTitulo tipo) {
    const bool quitado = EhQuitado(tipo);
    TGenerico01 listagem{.Colunas = {{"Empresa", "empresa", 50},
                                     Longa(RotuloDaParte(tipo), "cliente", quitado ? 120 : 180),
                                     Longa("Chq/Ban/Agc", "numerodocumento", 130),
                                     Longa("Documento", "documento", 104),
                                     {"NF", "nf", 48},
                                     Data("Emissão", "datadocumento", 60),
                                     Data("Vencimento", "datavencimento", 60),
                                     quitado ? Data("Pagamento", "datapagamento", 60) : Valor("valorprevisto", 80)},
                         .Somas = {{"Total Previsto..:", "valorprevisto"}},
                         .MbDetalhada = "historico"};
    if (quitado) {
        listagem.Colunas.push_back(Valor("valorreal", 60));
        listagem.Somas.push_back({"Total Real..:", "valorreal"});
    }
    return listagem;
}

// Without Somas the sheet ends with no totals. The column ate7 holds the average delay only
// because MontaImpressao asks LinhasDaListagem for the rows of a Romaneio.
TGenerico01 Romaneio() {
    return {.Colunas = {Longa("Cliente", "cliente", 104),
                        Longa("CPF", "cpf", 92),
                        Longa("Documento", "documento", 102),
                        {"NF", "nf", 40},
                        Data("Vencim.", "datavencimento", 52),
                        {"Atraso", "diasatraso", 32, "0"},
                        {"Md Atra", "ate7", 38, "0.#"},
                        Valor("valorprevisto", 58),
                        {"Corrigido", "corrigido", 58, MascaraMoeda},
                        Longa("Endereço / Bairro", "endereco", 100),
                        Longa("Telefone", "telefone", 76)}};
}

TGenerico01 BoletosEmitidos(TTipoTitulo tipo) {
    return {.Colunas = {{"Emp", "empresa", 60},
                        Longa(RotuloDaParte(tipo), "cliente", 140),
                        Longa("Chq/Ban/Agc", "numerodocumento", 80),
                        Longa("Documento", "documento", 106),
                        Data("Emissão", "datadocumento", 58),
                        Data("Vencimento", "datavencimento", 58),
                        Valor("valorprevisto", 58),
                        Longa("Histórico", "historico", 130),
                        {"NF", "nf", 56}},
            .Somas = {{"Total Previsto:", "valorprevisto"}}};
}

// A pair gives the label and its position, then the field, its position and its width. The three
// lines stand at 2, 20 and 38 in a band of 58. There is little room between neighbours: documento
// starts at 69 and is 134 wide, so it ends at 203, and the next label starts at 209. Widening a
// field means moving what follows it on the line.
TImpGenerico03 Analitica(TTipoTitulo tipo) {
    return {.Pares = {{"", {4, 2}, "empresa", {4, 2}, 62},
                      {RotuloDaParte(tipo), {69, 2}, "cliente", {128, 2}, 199},
                      {"Centro Resultado:", {330, 2}, "custoprincipal", {418, 2}, 126},
                      {"Plano de Contas:", {548, 2}, "custosecundario", {632, 2}, 136},
                      {"Documento:", {4, 20}, "documento", {69, 20}, 134},
                      {"Emissão:", {209, 20}, "datadocumento", {259, 20}, 62},
                      {"Tipo:", {330, 20}, "tipolancamento", {360, 20}, 158},
                      {"C.Corrente:", {548, 20}, "clienteconta", {606, 20}, 82},
                      {"Conciliado", {690, 20}, "conciliado", {744, 20}, 24},
                      {"Forma Pag:", {4, 38}, "formapagamento", {69, 38}, 134},
                      {"Cheque/Cartão:", {209, 38}, "numerodocumento", {287, 38}, 108},
                      {"Vc:", {398, 38}, "datavencimento", {418, 38}, 55},
                      {"", {478, 38}, "valorprevisto", {478, 38}, 68, MascaraMoeda},
                      {"Pagam:", {548, 38}, "datapagamento", {590, 38}, 55},
                      {"", {655, 38}, "valorreal", {655, 38}, 68, MascaraMoeda}},
            .AlturaBanda = 58,
            .Somas = {{"Total: Previsto " + Variaveis.MoedaSimbolo, "valorprevisto"},
                      {"Real " + Variaveis.MoedaSimbolo, "valorreal"}}};
}

}  // namespace

// The family decides, so types of one family share a label, and a family other than Receber and
// Comissao gets the last one. The printing panel also forms its "Total por" entry from this.
QString RotuloDaParte(TTipoTitulo tipo) {
    if (FamiliaDoTipo(tipo) == TFamiliaTitulo::Receber) return "Cliente";
    return FamiliaDoTipo(tipo) == TFamiliaTitulo::Comissao ? "Vendedor" : "Fornecedor";
}

TLayout MontaImpressao(TListagem listagem, const TTitulosAListar& titulos) {
    const TTipoTitulo tipo = titulos.Tipo;
    const QString contas = VisaoDoTipo(tipo).TituloListagem;
    // Generic because the sheet of columns and the sheet of pairs are different types that have
    // Titulos, Dados, Somas and Layout() in common.
    const auto completa = [&](auto folha, const QString& titulo) {
        folha.Titulos = Cabecalho(titulo, titulos);
        folha.Dados = LinhasDaListagem(titulos, {.Romaneio = listagem == TListagem::Romaneio});
        // Rows marked in repetido are printed but not added: of 100, 100 marked as repeated and
        // 50, the total is 150. Setting it here covers the sums of whichever builder was used.
        for (TSomaListagem& soma : folha.Somas) soma.Exceto = "repetido";
        return folha.Layout();
    };
    // Doubling leaves the proportions alone: widths of 90 and 60 become 180 and 120, still three
    // to two.
    const auto emColunas = [&](TGenerico01 folha, const QString& titulo) {
        folha.Pontos = 7;
        for (TColunaListagem& coluna : folha.Colunas) {
            coluna.Largura *= 2;  // wider than any paper, so that they shrink to fill it
            if (listagem != TListagem::SinteticaSemQuebrar) continue;
            // A name that shrank to fit could not be read; a number must stay whole.
            coluna.Corta = coluna.Campo == "cliente" || coluna.Campo == "formapagamento";
            // Undoes what Longa set, so that a long text adds no line to its row.
            coluna.Cresce = false;
        }
        return completa(std::move(folha), titulo);
    };
    switch (listagem) {
        case TListagem::Sintetica: return emColunas(Sintetica(tipo), "Listagem Sintética de " + contas);
        case TListagem::SinteticaSemQuebrar:
            return emColunas(Sintetica(tipo), "Listagem Sintética sem quebrar texto de " + contas);
        case TListagem::ComHistorico:
            return emColunas(ComHistorico(tipo), "Listagem Sintética de " + contas + " com Histórico");
        case TListagem::Romaneio: return emColunas(Romaneio(), "Romaneio de Cobrança");
        case TListagem::BoletosEmitidos: return emColunas(BoletosEmitidos(tipo), "Boletos Emitidos");
        // Leaves the switch for the sheet of pairs below. A new value of TListagem without a case
        // of its own would end there too.
        case TListagem::Analitica: break;
    }
    return completa(Analitica(tipo), "Listagem Analítica de " + contas);
}

}  // namespace torvic
