#include "platform/report/leiaute/contexto.h"

#include <algorithm>
#include <ranges>

#include "platform/texto.h"

namespace torvic {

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
        registra(faixa.Visivel);
        for (const TElemento& elemento : faixa.Elementos) {
            registra(elemento.Valor);
            registra(elemento.Visivel);
        }
    }
}

void TContexto::Registra(const TNo& no, const TFaixas& faixas, const QString& dados) {
    if (no.Tipo == TNo::TTipo::Soma || no.Tipo == TNo::TTipo::Conta)
        totais_.push_back({&no, &faixas, &Dados(no.Fonte.isEmpty() ? dados : no.Fonte), {}});
    for (const TNo& filho : no.Filhos) Registra(filho, faixas, dados);
}

TDados& TContexto::Dados(const QString& nome) const {
    const auto achado = layout_.Dados.find(nome);
    if (achado == layout_.Dados.end() || !achado->second)
        throw Erro("O relatório pede os dados \"" + nome + "\", que não foram abertos");
    return *achado->second;
}

void TContexto::Zera(const TFaixas& faixas) {
    for (TTotal& total : totais_)
        if (total.Dono == &faixas) total.Valor = {};
}

void TContexto::Acumula(const TDados& dados) {
    for (TTotal& total : totais_) {
        if (total.Dados != &dados) continue;
        const TDado parcela = total.No->Filhos.empty() ? TDado(1) : Avalia(total.No->Filhos.front(), *this);
        total.Valor += parcela.Numero();
    }
}

TDado TContexto::Total(const TNo& no) {
    // One expression may serve several bands, each with a total of its own.
    for (const TTotal& total : totais_)
        if (total.No == &no && total.Dono == Imprimindo) return total.Valor;
    throw TErro("Soma e Conta só valem dentro de uma faixa");
}

std::optional<TDado> TContexto::Variavel(const QString& nome) const {
    const auto eh = [&](QStringView outro) { return nome.compare(outro, Qt::CaseInsensitive) == 0; };
    if (eh(u"Pagina")) return Pagina;
    if (eh(u"Linha")) return Linha;
    if (eh(u"PaginasTotal")) return QString(MarcaTotalPaginas);
    const auto achada = layout_.Variaveis.find(nome);
    return achada == layout_.Variaveis.end() ? std::nullopt : std::optional(achada->second);
}

TDado TContexto::Nome(const TNo& no) {
    if (const auto achado = campos_.find(&no); achado != campos_.end())
        return achado->second.Dados->Valor(achado->second.Coluna);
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
    throw Erro("Campo \"" + no.Texto + "\" não encontrado nos dados do relatório");
}

}  // namespace torvic
