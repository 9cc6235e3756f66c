/*
 * Builds one TListagemFicha from a block of catalogue lines. LeListagem chooses the starting
 * record, either a new one or a copy of another listing, and passes the lines after the header one
 * by one to LeLinhaDaListagem, which fills the part that the line's first word names. Column lines
 * go on to LeColunaImpressa, which looks at what earlier lines have set, so the order of the lines
 * matters.
 */
#include "tables/catalogo/leitura.h"

namespace torvic {
namespace {

TColunaImpressa LeColunaImpressa(TPalavras& linha, const TListagemFicha& listagem) {
    TColunaImpressa coluna;
    if (!linha.VemTexto()) {
        coluna.Campo = linha.Palavra();
    } else if (listagem.PorLinha > 1) {
        // A text column needs PorLinha above 1 by now: "across" must stand on an earlier line, or
        // come with the listing copied by "like".
        coluna.Texto = linha.Texto();
    } else {
        linha.Falha("uma coluna de texto pede across");
    }
    if (linha.VemTexto()) coluna.Titulo = linha.Texto();
    // A missing width becomes 0, so it fails by the same test as a zero or negative one.
    coluna.Largura = linha.AceitaLargura().value_or(0);
    if (coluna.Largura <= 0) linha.Falha("falta a largura");
    coluna.Alinhamento = LeAlinhamento(linha);
    coluna.Moeda = linha.Aceita("money");
    if (linha.Aceita("size")) coluna.Pontos = linha.Numero();
    return coluna;
}

// Columns, texts and queries add to what is there, including what "like" copied, while single
// values such as the size replace it.
void LeLinhaDaListagem(TPalavras& linha, TListagemFicha& listagem) {
    using enum TListagemFicha::TForma;
    using TTextos = std::vector<TTextoCondicional>;
    if (linha.Aceita("column")) {
        listagem.Colunas.push_back(LeColunaImpressa(linha, listagem));
    } else if (const auto forma = linha.Aceita<TListagemFicha::TForma>(
                   {{"landscape", Paisagem}, {"template", Modelo}, {"letterhead", PapelTimbrado}})) {
        listagem.Forma = *forma;
        if (forma == Modelo) listagem.Modelo = linha.Texto();
    } else if (const auto textos = linha.Aceita<TTextos*>({{"title", &listagem.Titulos},
                                                           {"subtitle", &listagem.Subtitulos},
                                                           {"note", &listagem.Notas},
                                                           {"footer", &listagem.Rodapes}})) {
        (*textos)->push_back({linha.Texto(), LeCondicoes(linha)});
    } else if (const auto formatado = linha.Aceita<bool>({{"memo", false}, {"text", true}})) {
        listagem.Memo = TPaginaFicha{.Coluna = linha.Palavra(), .Formatada = *formatado};
    } else if (linha.Aceita("rows")) {
        listagem.Consultas << linha.Texto();
    } else if (linha.Aceita("empty")) {
        listagem.SemLinhas = linha.Texto();
    } else if (linha.Aceita("across")) {
        listagem.PorLinha = linha.Numero();
    } else if (linha.Aceita("size")) {
        listagem.Pontos = linha.Numero();
    } else if (linha.Aceita("stays")) {
        listagem.Permanece = true;
    } else if (linha.Aceita("picture")) {
        listagem.Imagem = linha.Palavra();
    } else if (linha.Aceita("sums")) {
        listagem.Somas = linha.Palavras();
    } else if (linha.Aceita("total")) {
        listagem.Total = linha.Texto();
    }
}

}  // namespace

TListagemFicha LeListagem(TBlocoFicha bloco, const TFichaTabela& ficha) {
    TListagemFicha listagem;
    if (bloco.size() > 1 && bloco[1].Aceita("like")) {
        const QString tipo = bloco[1].Texto();
        const TListagemFicha* base = ficha.Listagem(tipo);
        if (!base) bloco[1].Falha("não há listing " + tipo);
        listagem = *base;
    }
    // Set after the copy, which brings the base's own types. A header without names gives a list
    // of one empty name, not an empty list.
    listagem.Tipos = bloco[0].Acabou() ? QStringList{""} : bloco[0].Textos();
    // The "like" line passes here too, but its words are already taken.
    for (TPalavras& linha : bloco.subspan(1)) LeLinhaDaListagem(linha, listagem);
    return listagem;
}

}  // namespace torvic
