/*
 * Reads the lines of a `table` record into a `TFichaTabela` that grows with each call.
 * `LeItemDaFicha` looks at the first word: rules, renames, filters and listings take their whole
 * block, and the rest goes to `LeLinhaSimples`, which fills one field or adds to one list. The
 * readers share the same `TPalavras`, each going on from the word where the last one stopped, so
 * the order of the calls is the grammar. At the end `LeItemDaFicha` checks that no word of the
 * block was left over.
 */
#include "common/tabelas/referencias.h"
#include "common/tabelas/titulos.h"
#include "tables/catalogo/leitura.h"

namespace torvic {
namespace {

// `Livre` has no word here, because a column line that ends before this point keeps it by default.
TDigitacao LeDigitacao(TPalavras& linha) {
    using enum TDigitacao;
    return linha.Escolha<TDigitacao>({{"Maiusculas", Maiusculas},
                                      {"PriMaiuscula", PriMaiuscula},
                                      {"FirstUpper", FirstUpper},
                                      {"SemApostrofo", SemApostrofo},
                                      {"ForcaDecimal", ForcaDecimal},
                                      {"DataValida", DataValida},
                                      {"DataHoraValida", DataHoraValida},
                                      {"UseF3", UseF3},
                                      {"ExigePickup", ExigePickup},
                                      {"BrancoNao", BrancoNao},
                                      {"ReadOnly", ReadOnly},
                                      {"BombanomeSetText", BombanomeSetText}});
}

// `DrawBasico` cannot be named: it is what a record without a `painter` line keeps.
TPintorTabela LePintor(TPalavras& linha) {
    using enum TPintorTabela;
    return linha.Escolha<TPintorTabela>({{"DrawConta", DrawConta},
                                         {"DrawSaldo", DrawSaldo},
                                         {"DrawModulo", DrawModulo},
                                         {"DrawSysInt", DrawSysInt},
                                         {"DrawPerfilBbancoStr", DrawPerfilBbancoStr},
                                         {"DrawSindicato", DrawSindicato}});
}

// The optional parts are tried once each, in this order, so they must be written in it. Whatever
// is left is taken for a typing rule; in `ro hidden`, `hidden` arrives too late and ends up in
// `LeDigitacao`, which has no such choice.
TColunaFicha LeColuna(TPalavras& linha) {
    TColunaFicha coluna{.Nome = linha.Palavra()};
    if (linha.VemTexto()) coluna.Titulo = linha.Texto();
    coluna.Largura = linha.AceitaLargura().value_or(0);
    coluna.Oculta = linha.Aceita("hidden");
    coluna.SomenteLeitura = linha.Aceita("ro");
    coluna.Alinhamento = LeAlinhamento(linha);
    if (linha.Aceita("fmt")) coluna.Formato = linha.Texto();
    if (linha.Aceita("mask")) coluna.Mascara = linha.Texto();
    if (!linha.Acabou()) coluna.Digitacao = LeDigitacao(linha);
    return coluna;
}

// The expression is either given as text or built as a subquery from `table.column by pairs`,
// where `r` is the other table and `t` the row's own.
TCalculoFicha LeCalculo(TPalavras& linha) {
    TCalculoFicha calculo{.Coluna = linha.Palavra()};
    if (linha.VemTexto()) {
        calculo.Expressao = linha.Texto();
    } else {
        const TColunaAlheia alvo = LeColunaAlheia(linha);
        if (!linha.Aceita("by")) linha.Inesperada();
        QStringList condicoes;
        // A blank key, or an identifier of 0, points at nothing.
        for (const auto& [alheia, propria] : LePares(linha)) {
            condicoes << QString("r.%1=t.%2 and t.%2<>''").arg(alheia, propria);
        }
        if (linha.Aceita("positive")) condicoes << "r." + alvo.Coluna + ">0";
        // For `produto.nome by empresa,codigo=codigoproduto` the conditions are
        // r.empresa=t.empresa and t.empresa<>'' and r.codigo=t.codigoproduto and
        // t.codigoproduto<>''. The limit keeps the result to one value when several rows match;
        // with no match it is null.
        calculo.Expressao =
            QString("(select r.%1 from %2 r where %3 limit 1)").arg(alvo.Coluna, alvo.Tabela, condicoes.join(" and "));
    }
    // `sorts` alone orders by the calculated column itself, and a text after it gives another
    // order. Without the word `Ordem` stays empty and the column cannot be sorted.
    if (linha.Aceita("sorts")) calculo.Ordem = linha.VemTexto() ? linha.Texto() : calculo.Coluna;
    return calculo;
}

// The conditions stand once at the end of the line and are copied to each column named before
// them; `Itens` stays empty, as only the column's name matters here.
void LeColunasCondicionais(TPalavras& linha, std::vector<TListaFicha>& destino) {
    const QStringList colunas = linha.Palavras();
    const TCondicoesRegra condicoes = LeCondicoes(linha);
    for (const QString& coluna : colunas) destino.push_back({coluna, {}, condicoes});
}

// Each line under the heading begins with `into` and takes one of three forms: `commissions` sets
// a flag, `forms` adds the destinations listed by `ReferenciasAForma`, and otherwise the line
// names its own columns.
TRenomeFicha LeRenome(TBlocoFicha bloco) {
    TRenomeFicha renome{.Coluna = bloco[0].Palavra(), .PorEmpresa = bloco[0].Aceita("percompany")};
    for (TPalavras& linha : bloco.subspan(1)) {
        if (!linha.Aceita("into")) linha.Inesperada();
        if (linha.Aceita("commissions")) {
            renome.Comissoes = true;
            linha.ExigeFim();
            continue;
        }
        if (linha.Aceita("forms")) {
            for (const TReferencia& referencia : ReferenciasAForma())
                renome.Destinos.push_back({referencia.Aviso, {referencia.Tabela, referencia.Coluna}});
            linha.ExigeFim();
            continue;
        }
        QString aviso = linha.VemTexto() ? linha.Texto() : QString();
        std::vector<TColunaAlheia> alvos;
        // `Vem` only looks ahead, so the word that stops the loop is still there for the clauses
        // below, which must come in the order `of`, `shared`, `where`.
        while (!linha.Acabou() && !linha.Vem("where") && !linha.Vem("of") && !linha.Vem("shared"))
            alvos.push_back(LeColunaAlheia(linha));
        TDestinoRenome destino;
        if (linha.Aceita("of")) destino.Empresa = linha.Palavra();
        // Three cases are kept apart: no value without `shared`, an empty text when `shared` ends
        // the line, and the word after it otherwise.
        if (linha.Aceita("shared")) destino.Comuns = linha.Acabou() ? QString() : linha.Palavra();
        if (linha.Aceita("where")) destino.Condicao = linha.Texto();
        linha.ExigeFim();
        for (const TColunaAlheia& alvo : alvos) {
            destino.Alvo = alvo;
            // Only the first column of the line carries the notice, as the exchange leaves it
            // empty for the others. `into "Contas" conta.nome cheque.nome` gives "Contas" to
            // conta.nome and an empty notice to cheque.nome; company, shared and condition apply
            // to both.
            destino.Aviso = std::exchange(aviso, {});
            renome.Destinos.push_back(destino);
        }
    }
    return renome;
}

// The initializers run in the order written, so the line starts with the columns, the title and an
// optional width. The clauses that follow are also tried in a fixed order, with the conditions
// last.
TBuscaFicha LeBusca(TPalavras& linha) {
    TBuscaFicha busca{.Colunas = linha.Lista(), .Titulo = linha.Texto(), .Largura = linha.AceitaLargura().value_or(0)};
    busca.Tabela = linha.Palavra().toLower();
    for (const QString& exibida : linha.Lista()) {
        // `nome:30` gives the column nome with width 30, and `nome` alone gives width 0. Only a
        // column with a positive width must have a known title.
        const auto& [coluna, largura] =
            busca.Exibidas.emplace_back(exibida.section(':', 0, 0), exibida.section(':', 1).toInt());
        if (largura > 0 && TituloDaColuna(coluna).isEmpty()) linha.Falha(coluna + " não tem título nas buscas");
    }
    // Without `returns` the first column listed is the one given back, so the list must have at
    // least one.
    busca.Retorno = linha.Aceita("returns") ? linha.Palavra() : busca.Exibidas[0].first;
    if (linha.Aceita("into")) busca.Destino = linha.Palavra();
    if (linha.Aceita("where")) busca.Condicao = linha.Texto();
    if (linha.Aceita("editor")) {
        busca.Editor = linha.Palavra();
        busca.DireitoEditor = linha.VemTexto() ? linha.Texto() : linha.Palavra();
    }
    busca.Avanca = linha.Aceita("advance");
    busca.Condicoes = LeCondicoes(linha);
    return busca;
}

// A question starts with its name, label, kind and target in that order; the options after them
// may come in any order, and a repeated one replaces the earlier value.
TPerguntaFiltro LePergunta(TPalavras& linha) {
    using enum TTipoPergunta;
    if (!linha.Aceita("ask")) linha.Inesperada();
    TPerguntaFiltro pergunta{.Nome = linha.Palavra(), .Rotulo = linha.Texto()};
    pergunta.Tipo = linha.Escolha<TTipoPergunta>({{"prefix", Prefixo},
                                                  {"contains", Contem},
                                                  {"equals", Igual},
                                                  {"day", Dia},
                                                  {"from", Desde},
                                                  {"until", Ate},
                                                  {"text", Texto},
                                                  {"tick", Marca},
                                                  {"option", Opcao},
                                                  {"disabled", Desativada}});
    // These three kinds carry a whole condition as text, while the others name columns in a single
    // word. A disabled field compares nothing, so no target is read for it.
    const bool escrita = pergunta.Tipo == Texto || pergunta.Tipo == Marca || pergunta.Tipo == Opcao;
    if (pergunta.Tipo != Desativada) pergunta.Alvo = escrita ? linha.Texto() : linha.Palavra();
    while (!linha.Acabou()) {
        if (linha.Aceita("timed")) {
            pergunta.ComHora = true;
        } else if (linha.Aceita("unless")) {
            pergunta.Exceto = linha.Palavra();
        } else if (linha.Aceita("suggest")) {
            pergunta.Sugestoes = LeColunaAlheia(linha);
        } else if (linha.Aceita("known")) {
            pergunta.Conhecido = LeColunaAlheia(linha);
            pergunta.Desconhecido = linha.Texto();
        } else if (linha.Aceita("keeps")) {
            pergunta.Variavel = linha.Palavra();
            pergunta.ValorDaVariavel = linha.Texto();
        } else if (linha.Aceita("list")) {
            pergunta.ListaDe = linha.Palavra();
            pergunta.Lista = linha.Texto();
        } else {
            // The options that take just one text share this path: the word chosen yields the
            // address of the field that the text goes into.
            QString* texto = linha.Escolha<QString*>({{"else", &pergunta.Senao},
                                                      {"default", &pergunta.Padrao},
                                                      {"order", &pergunta.Ordem},
                                                      {"called", &pergunta.Chamada},
                                                      {"says", &pergunta.Descricao}});
            *texto = linha.Texto();
        }
    }
    return pergunta;
}

// The tab and caption texts are both required, and the flags must follow in the order below. Each
// indented line is one question.
TFiltroFicha LeFiltro(TBlocoFicha bloco) {
    TPalavras& linha = bloco[0];
    TFiltroFicha filtro{.Aba = linha.Texto(), .Titulo = linha.Texto()};
    filtro.MantemCaixa = linha.Aceita("anycase");
    filtro.Exclusivo = linha.Aceita("exclusive");
    filtro.Obrigatorio = linha.Aceita("required");
    if (linha.Aceita("order")) filtro.Ordem = linha.Texto();
    for (TPalavras& pergunta : bloco.subspan(1)) filtro.Perguntas.push_back(LePergunta(pergunta));
    return filtro;
}

// A first word that matches no branch is left unread, and the check at the end of `LeItemDaFicha`
// then refuses the line.
void LeLinhaSimples(TPalavras& linha, TFichaTabela& ficha) {
    using TOrdem = TFichaTabela::TOrdemColunas;
    if (linha.Aceita("column")) {
        ficha.Colunas.push_back(LeColuna(linha));
    } else if (linha.Aceita("hide")) {
        // Hidden columns join the same list as those of `column`, so they keep their place among
        // them.
        for (const QString& nome : linha.Palavras()) ficha.Colunas.push_back({.Nome = nome, .Oculta = true});
    } else if (linha.Aceita("columns")) {
        ficha.OrdemColunas = linha.Escolha<TOrdem>({{"first", TOrdem::ListadasPrimeiro}, {"only", TOrdem::SoListadas}});
    } else if (linha.Aceita("from")) {
        ficha.Tabela = linha.Palavra();
    } else if (linha.Aceita("where")) {
        ficha.Condicao = linha.Texto();
    } else if (linha.Aceita("order")) {
        ficha.Ordem = linha.Texto();
        ficha.Ordenavel = linha.Aceita("sorts");
    } else if (linha.Aceita("group")) {
        ficha.Grupo = linha.Texto();
        ficha.ExcluiGrupo = linha.Aceita("deletes");
    } else if (linha.Aceita("calc")) {
        ficha.Calculos.push_back(LeCalculo(linha));
    } else if (linha.Aceita("choices")) {
        // The braces guarantee that the column is read first, then its texts, then the conditions.
        ficha.Opcoes.push_back({linha.Palavra(), linha.Textos(), LeCondicoes(linha)});
    } else if (linha.Aceita("reveal")) {
        LeColunasCondicionais(linha, ficha.Reveladas);
    } else if (linha.Aceita("lock")) {
        LeColunasCondicionais(linha, ficha.Travadas);
    } else if (linha.Aceita("painter")) {
        ficha.Pintor = LePintor(linha);
    } else if (linha.Aceita("fixed")) {
        ficha.Fixa = true;
    } else if (linha.Aceita("row")) {
        ficha.Complemento.push_back(linha.Palavras());
    } else if (linha.Aceita("memo")) {
        ficha.Memos.push_back(LePagina(linha));
    } else if (const auto emArquivo = linha.Aceita<bool>({{"picture", false}, {"picturefile", true}})) {
        ficha.Imagem = TImagemFicha{LePagina(linha), *emArquivo};
        // The assignment is intended: it records whether `exactly` came and, if so, reads the
        // side. Otherwise `Lado` keeps its default of 400 as an upper bound.
        if ((ficha.Imagem->Exata = linha.Aceita("exactly"))) ficha.Imagem->Lado = linha.Numero();
    } else if (linha.Aceita("link")) {
        ficha.Vinculo = linha.Texto();
    } else if (linha.Aceita("detail")) {
        ficha.Detalhe = linha.Palavra();
        ficha.TituloDetalhe = linha.Texto();
    } else if (linha.Aceita("lookup")) {
        ficha.Buscas.push_back(LeBusca(linha));
    }
}

}  // namespace

// Exactly one dot is required, so both `cliente` and `a.b.c` are refused. The table name is put in
// lower case and the column is kept as written.
TColunaAlheia LeColunaAlheia(TPalavras& linha) {
    const QStringList partes = linha.Palavra().split('.');
    if (partes.size() != 2) linha.Falha("falta tabela.coluna");
    return {partes[0].toLower(), partes[1]};
}

// With neither word nothing is consumed, and the empty alignment leaves the choice to the kind of
// the field.
Qt::Alignment LeAlinhamento(TPalavras& linha) {
    return linha.Aceita<Qt::Alignment>({{"centred", Qt::AlignHCenter}, {"right", Qt::AlignRight}})
        .value_or(Qt::Alignment());
}

// Sets only the column and the title; `LeItem` adds the formatting and active marks for the pages
// of an entry.
TPaginaFicha LePagina(TPalavras& linha) {
    return {linha.Palavra(), linha.VemTexto() ? linha.Texto() : QString()};
}

void LeItemDaFicha(TBlocoFicha bloco, TFichaTabela& ficha) {
    TPalavras& linha = bloco[0];
    if (linha.Aceita("on")) {
        LeRegras(bloco, ficha.Passos);
    } else if (linha.Aceita("rename")) {
        ficha.Renome = LeRenome(bloco);
    } else if (linha.Aceita("filter")) {
        ficha.Filtro = LeFiltro(bloco);
    } else if (linha.Aceita("listing")) {
        // The listing reader is given the record as it stands, holding only what earlier lines
        // have put there.
        ficha.Listagens.push_back(LeListagem(bloco, ficha));
    } else {
        LeLinhaSimples(linha, ficha);
    }
    // The readers work on the lines of the block itself, so this sees what they left behind. It
    // covers the indented lines too: one placed under a simple line such as `order` was never read
    // and is refused here.
    for (const TPalavras& lida : bloco) lida.ExigeFim();
}

}  // namespace torvic
