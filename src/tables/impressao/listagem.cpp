#include "tables/impressao/listagem.h"

#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "reports/empresa.h"
#include "reports/listagens/pecas.h"
#include "reports/modelos.h"
#include "tables/dados/regras.h"
#include "tables/impressao/folhas.h"

namespace torvic {
namespace {

using TForma = TListagemFicha::TForma;

/// A column's share of the room between it and its neighbours, in pixels.
constexpr int Separador = 5;

const TTextoCondicional* QueVale(const std::vector<TTextoCondicional>& textos, const TContextoTabela& contexto) {
    const auto achado = std::ranges::find_if(
        textos, [&](const TTextoCondicional& texto) { return ValemCondicoes(texto.Condicoes, contexto); });
    return achado == textos.end() ? nullptr : &*achado;
}

QString TextoOu(const std::vector<TTextoCondicional>& textos, const TContextoTabela& contexto, const QString& usual) {
    const TTextoCondicional* texto = QueVale(textos, contexto);
    return texto ? contexto.Texto(texto->Texto) : usual;
}

/// The fields of one row, for a column's text.
class TLinhaImpressa : public TAmbiente {
public:
    explicit TLinhaImpressa(TDados& dados) : dados_(dados) {}

    TDado Nome(const TNo& no) override { return dados_.Campo(no.Texto); }
    TDado Total(const TNo&) override { throw TErro("Uma coluna de listagem não pode ter totais."); }

private:
    TDados& dados_;
};

/// Folds the rows so that `PorLinha` of them make one, whose columns are named by their places.
std::shared_ptr<TDados> LadoALado(const TListagemFicha& listagem, const TContextoTabela& contexto, TDados& linhas) {
    std::vector<TExpressao> valores;
    for (const TColunaImpressa& coluna : listagem.Colunas) {
        valores.push_back(coluna.Campo.isEmpty() ? TExpressao::Texto(contexto.Texto(coluna.Texto))
                                                 : TExpressao::Campo(coluna.Campo));
    }
    QStringList nomes;
    while (nomes.size() < listagem.PorLinha * std::ssize(valores)) nomes << "coluna" + QString::number(nomes.size());

    const auto dobradas = DadosEmMemoria(nomes);
    TLinhaImpressa ambiente(linhas);
    TDadosMemoria::TLinha dobrada;
    for (int i = 0; i < linhas.Linhas(); ++i) {
        linhas.Posiciona(i);
        for (const TExpressao& valor : valores) dobrada.push_back(Avalia(valor.Raiz(), ambiente));
        if (std::ssize(dobrada) == nomes.size() || i + 1 == linhas.Linhas())
            dobradas->Adiciona(std::exchange(dobrada, {}));
    }
    return dobradas;
}

/// `campo` is null for a formula or a text.
TColunaListagem ColunaDe(const TColunaImpressa& coluna, const TCampo* campo, const TContextoTabela& contexto) {
    TColunaListagem impressa{
        .Titulo = coluna.Titulo.isEmpty() && campo ? campo->Titulo() : contexto.Texto(coluna.Titulo),
        .Largura = coluna.Largura + Separador,
        .Formato = coluna.Moeda ? MascaraMoeda : "",
        .Cresce = campo ? campo->Tipo() == TTipoValor::Texto : !coluna.Texto.isEmpty(),
        .Pontos = static_cast<float>(coluna.Pontos)};
    (campo ? impressa.Campo : impressa.Formula) = coluna.Campo;
    if (coluna.Alinhamento) {
        impressa.Alinhamento = coluna.Alinhamento == Qt::AlignRight ? TAlinhamento::Direita : TAlinhamento::Centro;
    }
    return impressa;
}

TFaixa FaixaDoTotal(const QString& texto, double largura, float pontos) {
    return {.Altura = 8,
            .Elementos = {listagem::Traco({0, 0}, {largura, 0}),
                          {.Caixa = {0, 1.5, largura, 6},
                           .Valor = TExpressao::Texto(texto),
                           .Estilo = {.Fonte = {.Pontos = pontos, .Negrito = true},
                                      .Alinhamento = TAlinhamento::Direita,
                                      .Ajuste = TAjuste::Encolher}}}};
}

void ImprimeModelo(const TListagemFicha& listagem, const TPedidoListagem& pedido) {
    TDbFrp dados;
    for (const QString& consulta : listagem.Consultas) dados.push_back(DadosDe(LeSql(pedido.Contexto.Sql(consulta))));
    if (dados.front()->Linhas() == 0) {
        if (listagem.SemLinhas.isEmpty()) return AvisaSemRegistros();
        return void(Mensagem({.Texto = listagem.SemLinhas, .Tempo = 2}));
    }
    ImprimeFast({.Modelo = listagem.Modelo,
                 .TituloPrincipal = TimbreDasEmpresas({}).Nome,
                 .TituloSecundario = pedido.TituloTabela,
                 .TituloTerciario = TextoOu(listagem.Notas, pedido.Contexto, pedido.FiltroDescricao),
                 .Nome = pedido.TituloTabela,
                 .Dados = dados,
                 .ControleFoco = pedido.Retorno});
}

}  // namespace

TLayout LayoutDaListagem(const TListagemFicha& listagem, const TPedidoListagem& pedido) {
    const TContextoTabela& contexto = pedido.Contexto;
    const bool paisagem = listagem.Forma == TForma::Paisagem;
    TGenerico01 generico{.Titulos = {TextoOu(listagem.Titulos, contexto, pedido.TituloTabela),
                                     TextoOu(listagem.Subtitulos, contexto, TimbreDasEmpresas({}).Nome),
                                     TextoOu(listagem.Notas, contexto, paisagem ? QString() : pedido.FiltroDescricao)},
                         .Dados = DadosDe(*contexto.Linha),
                         .DbImagem = listagem.Imagem,
                         .Pontos = static_cast<float>(listagem.Pontos),
                         .Paisagem = paisagem};

    TDataset consultadas;
    if (!listagem.Consultas.isEmpty()) {
        const TResultado linhas = LeSql(contexto.Sql(listagem.Consultas.front()));
        consultadas.AbreEmMemoria(linhas);
        generico.Dados = DadosDe(linhas);
    }
    const TDataset& campos = consultadas.Aberto() ? consultadas : *contexto.Linha;
    for (int vez = 0; vez < listagem.PorLinha; ++vez) {
        for (const TColunaImpressa& coluna : listagem.Colunas) {
            generico.Colunas.push_back(ColunaDe(coluna, campos.AchaCampo(coluna.Campo), contexto));
        }
    }
    if (listagem.PorLinha > 1) {
        generico.Dados = LadoALado(listagem, contexto, *generico.Dados);
        QStringList nomes = generico.Dados->Colunas();
        for (TColunaListagem& coluna : generico.Colunas) coluna.Campo = nomes.takeFirst();
    }

    if (listagem.Memo) (listagem.Memo->Formatada ? generico.MbRich : generico.MbDetalhada) = listagem.Memo->Coluna;
    for (const QString& campo : listagem.Somas) {
        const bool primeira = generico.Somas.empty();
        generico.Somas.push_back({.Rotulo = primeira ? "Total...:" : "", .Campo = campo, .NaLinhaAnterior = !primeira});
    }
    if (const TTextoCondicional* rodape = QueVale(listagem.Rodapes, contexto)) {
        const QString texto = LeSql(contexto.Sql(rodape->Texto)).Valor().Texto();
        if (!texto.isEmpty()) generico.QrMemo1 << texto;
    }

    TLayout layout = generico.Layout();
    if (!listagem.Total.isEmpty() && !layout.Detalhes.empty()) {
        layout.Sumario.push_back(FaixaDoTotal(listagem.Total, layout.LarguraUtil(), generico.Pontos));
    }
    return layout;
}

void ImprimeListagem(const TListagemFicha& listagem, const TPedidoListagem& pedido) {
    TSaidaRelatorio saida{.ControleRetornoRelatorio = pedido.Retorno};
    if (listagem.Forma == TForma::Modelo) return ImprimeModelo(listagem, pedido);
    if (listagem.Forma == TForma::PapelTimbrado) return PreparaRelatorio(PapelTimbrado(pedido.Carta), saida);
    if (!listagem.Permanece) saida.Dataset = pedido.Contexto.Linha;
    PreparaRelatorio(LayoutDaListagem(listagem, pedido), saida);
}

}  // namespace torvic
