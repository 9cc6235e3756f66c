/*
 * Turns one entry of the catalogue, a heading line and the lines indented under it, into a
 * `TEntradaTabela`. `LeEntrada` takes the method, table record and caption from the heading, then
 * hands each further line to `LeItem`, which picks the field by the line's first word. Reading
 * uses up the words of a line, so a helper carries on where its caller stopped. A repeated line
 * with a single value replaces the earlier one, while rights, denials and side pages add up.
 */
#include <QHash>

#include "tables/catalogo/leitura.h"

namespace torvic {
namespace {

// Each letter is cast straight to its enumerator, so the letters accepted here must match those of
// `TComandoTabela`. Case counts: `I` is Incluir and `i` is IncluirDetalhe.
std::vector<TComandoTabela> LeComandos(TPalavras& linha) {
    std::vector<TComandoTabela> comandos;
    for (const QChar letra : linha.Palavra()) {
        if (!QStringView(u"IAEPFCOXVBDNKRTiaemSLG").contains(letra)) linha.Falha(QString("não há comando ") + letra);
        comandos.push_back(static_cast<TComandoTabela>(letra.toLatin1()));
    }
    return comandos;
}

/// `rights IAE estado` stands for the keys estadoincluir, estadoalterar and estadoexcluir.
void LeFamiliaDeDireitos(TPalavras& linha, TEntradaTabela& entrada) {
    static const QHash<QChar, QString> verbos{{'I', "incluir"}, {'A', "alterar"}, {'E', "excluir"}, {'P', "imprimir"}};
    const auto comandos = LeComandos(linha);
    const QStringList prefixos = linha.Palavras();
    for (const TComandoTabela comando : comandos) {
        // Upper case lets the detail commands share the verbs: `i` with `estado` also gives
        // estadoincluir, yet the permission keeps `i`. A letter such as `F` has no verb and is
        // refused.
        const QString verbo = verbos.value(QChar(static_cast<char>(comando)).toUpper());
        if (verbo.isEmpty()) linha.Falha("só I, A, E e P formam uma chave com o prefixo");
        QStringList chaves;
        for (const QString& prefixo : prefixos) chaves << prefixo + verbo;
        entrada.Permissoes.push_back({comando, chaves});
    }
}

void LeItem(TPalavras& linha, TEntradaTabela& entrada) {
    using TModo = TEntradaTabela::TModo;
    using TMaximizada = TEntradaTabela::TMaximizada;
    if (linha.Aceita("name")) {
        entrada.Nomes = linha.Palavras();
    } else if (linha.Aceita("variant")) {
        entrada.Variante = linha.Texto();
    } else if (linha.Aceita("document")) {
        entrada.Documento = linha.Palavra();
    } else if (linha.Aceita("where")) {
        entrada.Condicao = linha.Texto();
    } else if (linha.Aceita("order")) {
        entrada.Ordem = linha.Texto();
        if (linha.Aceita("limit")) entrada.Limite = linha.Numero();
    } else if (linha.Aceita("reorder")) {
        entrada.Reordem = linha.Texto();
    } else if (linha.Aceita("argument")) {
        entrada.PerguntaDoArgumento = linha.Palavra();
    } else if (linha.Aceita("rights")) {
        LeFamiliaDeDireitos(linha, entrada);
    } else if (linha.Aceita("right")) {
        const auto comandos = LeComandos(linha);
        const QStringList chaves = linha.Palavras();
        for (const TComandoTabela comando : comandos) entrada.Permissoes.push_back({comando, chaves});
    } else if (const auto soSupervisor = linha.Aceita<bool>({{"allow", false}, {"supervisor", true}})) {
        for (const TComandoTabela comando : LeComandos(linha)) {
            entrada.Permissoes.push_back({comando, {}, *soSupervisor});
        }
    } else if (linha.Aceita("deny")) {
        for (const TComandoTabela comando : LeComandos(linha)) entrada.Negados += static_cast<char>(comando);
    } else if (linha.Aceita("mode")) {
        entrada.Modo = linha.Escolha<TModo>({{"modal", TModo::Modal}, {"modeless", TModo::NaoModal}});
    } else if (linha.Aceita("maximized")) {
        // The bare word means only when modeless; without this line the entry stays at `Nunca`.
        entrada.Maximizada = linha.Aceita("always") ? TMaximizada::Sempre : TMaximizada::SeNaoModal;
    } else if (linha.Aceita("pages")) {
        entrada.PaginasADireita = linha.Escolha<bool>({{"right", true}, {"bottom", false}});
        entrada.TamanhoPaginas = linha.Numero();
    } else if (const auto formatada = linha.Aceita<bool>({{"memo", false}, {"text", true}})) {
        TPaginaFicha& pagina = entrada.Memos.emplace_back(LePagina(linha));
        pagina.Formatada = *formatada;
        pagina.Ativa = linha.Aceita("active");
    } else if (linha.Aceita("fastfood")) {
        // Braces fix the order of evaluation, so the first text is the title and the second the
        // object.
        entrada.FastFood = TPaginasFastFood{linha.Texto(), linha.Texto()};
    } else if (linha.Aceita("highlight")) {
        entrada.ColunaDestaque = linha.Numero();
    } else if (linha.Aceita("listings")) {
        entrada.Listagens = linha.Textos();
    }
    // An unknown first word matches no branch and is still unread here, so this rejects it as well
    // as leftover words.
    linha.ExigeFim();
}

}  // namespace

TEntradaTabela LeEntrada(TBlocoFicha bloco) {
    TEntradaTabela entrada;
    entrada.Metodo = bloco[0].Palavra();
    // A method alone on the heading gives an entry with an empty `Ficha`, one that opens nothing.
    if (bloco[0].Acabou()) return entrada;
    entrada.Ficha = bloco[0].Palavra();
    entrada.Titulo = bloco[0].Texto();
    bloco[0].ExigeFim();
    for (TPalavras& linha : bloco.subspan(1)) LeItem(linha, entrada);
    return entrada;
}

}  // namespace torvic
