/*
 * Resolves the names in formulas and keeps the running totals while a layout is prepared. The
 * constructor finds every total in the bands and ties it to the list of bands that prints it and
 * the data it runs over. From then on `Acumula` adds the current row, `Zera` restarts a list's
 * totals, and `Total` reads the one that belongs to `Imprimindo`. That member, `Abertos` and the
 * current row of the data must be set before a formula is evaluated.
 */
#include "platform/report/leiaute/contexto.h"

#include <QCollator>
#include <algorithm>
#include <numeric>
#include <ranges>

#include "platform/texto.h"

namespace torvic {
namespace {

/// Sorts `posicoes` by their values, which compare as numbers or dates when any of them is one.
void Ordena(std::vector<int>& posicoes, const std::vector<TDado>& valores, bool decrescente) {
    // Keys are computed once per row and indexed by row number, not by place in `posicoes`.
    // Descending order swaps the comparison instead of reversing the result, so equal rows keep
    // their order either way.
    const auto por = [&](const auto& chaveDe) {
        std::vector<decltype(chaveDe(valores[0]))> chaves;
        for (const TDado& valor : valores) chaves.push_back(chaveDe(valor));
        std::ranges::stable_sort(
            posicoes, [&](int a, int b) { return decrescente ? chaves[b] < chaves[a] : chaves[a] < chaves[b]; });
    };
    if (std::ranges::any_of(valores, &TDado::EhNumero)) return por([](const TDado& dado) { return dado.Numero(); });
    if (std::ranges::any_of(valores, &TDado::EhData)) return por([](const TDado& dado) { return dado.Momento(); });
    const QCollator alfabeto(QLocale(QLocale::Portuguese, QLocale::Brazil));
    por([&](const TDado& dado) { return alfabeto.sortKey(' ' + dado.Texto().trimmed().toCaseFolded()); });
}

}  // namespace

QString DadosAusentes(const QString& nome) {
    return "O relatório pede os dados \"" + nome + "\", que não foram abertos";
}

QString CampoAusente(const QString& nome) {
    return "Campo \"" + nome + "\" não encontrado nos dados do relatório";
}

// Totals outside the details run over the first detail's data unless they name another. Addresses
// of nodes and band lists are kept, so the layout must outlive the context and its lists must not
// be changed or moved meanwhile.
TContexto::TContexto(const TLayout& layout) : layout_(layout) {
    const QString principal = layout.Detalhes.empty() ? QString() : layout.Detalhes.front().Dados;
    for (const TFaixas* faixas : {&layout.Cabecalho, &layout.Titulo, &layout.Sumario, &layout.Rodape})
        Registra(*faixas, principal);
    for (const TDetalhe& detalhe : layout.Detalhes) Registra(detalhe);
}

void TContexto::Registra(const TDetalhe& detalhe) {
    for (const TFaixas* faixas : {&detalhe.Abertura, &detalhe.Linha, &detalhe.Fecho}) Registra(*faixas, detalhe.Dados);
    for (const TGrupo& grupo : detalhe.Grupos)
        for (const TFaixas* faixas : {&grupo.Abertura, &grupo.Fecho}) Registra(*faixas, detalhe.Dados);
    for (const TDetalhe& sub : detalhe.SubDetalhes) Registra(sub);
}

void TContexto::Registra(const TFaixas& faixas, const QString& dados) {
    const auto registra = [&](const TExpressao& expressao) {
        if (expressao) Registra(expressao.Raiz(), faixas, dados);
    };
    for (const TFaixa& faixa : faixas) {
        // Set before the formulas are looked at, so that an exception for absent data leaves the
        // right line behind.
        LinhaDoModelo = faixa.LinhaDoModelo;
        registra(faixa.Visivel);
        for (const TElemento& elemento : faixa.Elementos) {
            LinhaDoModelo = elemento.LinhaDoModelo;
            registra(elemento.Valor);
            registra(elemento.Visivel);
        }
    }
}

void TContexto::Registra(const TNo& no, const TFaixas& faixas, const QString& dados) {
    if (no.Tipo == TNo::TTipo::Soma || no.Tipo == TNo::TTipo::Conta)
        totais_.push_back({&no, &faixas, &Dados(no.Fonte.isEmpty() ? dados : no.Fonte), {}, LinhaDoModelo});
    // Goes on below a total as well, since one may stand anywhere inside a formula.
    for (const TNo& filho : no.Filhos) Registra(filho, faixas, dados);
}

TDados& TContexto::Dados(const QString& nome) const {
    const auto achado = layout_.Dados.find(nome);
    if (achado == layout_.Dados.end() || !achado->second) throw Erro(DadosAusentes(nome));
    return *achado->second;
}

// Lists are told apart by address, so this needs the layout's own list; a copy matches nothing.
void TContexto::Zera(const TFaixas& faixas) {
    for (TTotal& total : totais_)
        if (total.Dono == &faixas) total.Valor = {};
}

// `dados` must already be on the row to add, and each row must be passed once. Data are compared
// by address, so two details over the same data feed the same totals.
void TContexto::Acumula(const TDados& dados) {
    for (TTotal& total : totais_) {
        if (total.Dados != &dados) continue;
        LinhaDoModelo = total.LinhaDoModelo;
        // A total without an argument counts rows: after rows of 10 and 20, Soma(valor) holds 30
        // and Conta holds 2.
        const TDado parcela = total.No->Filhos.empty() ? TDado(1) : Avalia(total.No->Filhos.front(), *this);
        total.Valor += Parcela(parcela);
    }
}

TDado TContexto::Total(const TNo& no) {
    // One expression may serve several bands, each with a total of its own.
    for (const TTotal& total : totais_)
        if (total.No == &no && total.Dono == Imprimindo) return total.Valor;
    throw TErro("Soma e Conta só valem dentro de uma faixa");
}

// Sorts by the last key first. Because the sort is stable, the first key ends up deciding and the
// later ones settle its ties. The detail's filter is not applied here, and without keys the rows
// stay in data order.
std::vector<int> TContexto::LinhasEmOrdem(const TDetalhe& detalhe) {
    TDados& dados = Dados(detalhe.Dados);
    std::vector<int> linhas(dados.Linhas());
    std::iota(linhas.begin(), linhas.end(), 0);
    for (const auto& [chave, decrescente] : detalhe.Ordem | std::views::reverse) {
        std::vector<TDado> valores;
        for (int linha = 0; linha < std::ssize(linhas); ++linha) {
            // Moves the data's current row and does not put it back, so the caller has to position
            // it again.
            dados.Posiciona(linha);
            valores.push_back(Valor(chave));
        }
        Ordena(linhas, valores, decrescente);
    }
    return linhas;
}

bool TContexto::EhVariavelPropria(const QString& nome) {
    return Iguais(nome, "Pagina") || Iguais(nome, "Linha") || Iguais(nome, "PaginasTotal");
}

// The three own names come first, so a layout variable called Pagina, Linha or PaginasTotal is
// never reached.
std::optional<TDado> TContexto::Variavel(const QString& nome) const {
    const auto eh = [&](QStringView outro) { return nome.compare(outro, Qt::CaseInsensitive) == 0; };
    if (eh(u"Pagina")) return Pagina;
    if (eh(u"Linha")) return Linha;
    if (eh(u"PaginasTotal")) return TotalPaginas ? TDado(*TotalPaginas) : QString(MarcaTotalPaginas);
    const auto achada = layout_.Variaveis.find(nome);
    return achada == layout_.Variaveis.end() ? std::nullopt : std::optional(achada->second);
}

// Without a source, a name is looked up in the open details from the innermost outwards, then
// among the variables, then in all the layout's data. A field found is remembered by its node, so
// the search is done once. Variables are not remembered, because Pagina and Linha change during
// the run.
TDado TContexto::Nome(const TNo& no) {
    if (const auto achado = campos_.find(&no); achado != campos_.end())
        return achado->second.Dados->Valor(achado->second.Coluna);
    // Stores the column on success, so the call to `Nome` that follows returns from the first
    // lookup.
    const auto procura = [&](TDados& dados) {
        const int coluna = dados.Coluna(no.Texto);
        if (coluna >= 0) campos_[&no] = {&dados, coluna};
        return coluna >= 0;
    };
    if (no.Fonte.isEmpty()) {
        // A page's header and footer read the same on every page, whatever rows are being printed around them.
        const bool daPagina = Imprimindo == &layout_.Cabecalho || Imprimindo == &layout_.Rodape;
        for (TDados* dados : Abertos | std::views::reverse)
            if (!daPagina && procura(*dados)) return Nome(no);
        if (auto valor = Variavel(no.Texto)) return *valor;
        for (const auto& [nome, dados] : layout_.Dados)
            if (dados && procura(*dados)) return Nome(no);
    } else if (auto valor = Variavel(no.Fonte)) {
        return *valor;  // a variable may be written as a field of itself: Operador.Operador
    } else if (procura(Dados(no.Fonte))) {
        return Nome(no);
    }
    throw Erro(CampoAusente(no.Texto));
}

}  // namespace torvic
