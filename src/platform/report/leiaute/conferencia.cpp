/*
 * Walks a layout's bands and formulas before it runs, to refuse what cannot work or to replace its
 * data with samples. The `ParaCada` functions reach the bands and details, and the `Visita`
 * overloads go from there down to each formula node, along with the template line to blame. The
 * public functions are callbacks on that walk. Checks stop at the first fault by throwing.
 */
#include "platform/report/leiaute/conferencia.h"

#include "platform/report/leiaute/contexto.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TNo::TTipo;

/// At any depth.
template <class TDetalhes>
void ParaCadaDetalhe(TDetalhes& detalhes, const auto& acao) {
    // The action gets a detail before its children are walked, and may change it when the layout
    // is not const.
    for (auto& detalhe : detalhes) {
        acao(detalhe);
        ParaCadaDetalhe(detalhe.SubDetalhes, acao);
    }
}

// Kept apart from the header and footer, because those use up page height while these bands have
// to fit in what is left.
void ParaCadaFaixaDoCorpo(auto& layout, const auto& acao) {
    const auto todas = [&](auto&... listas) { (std::ranges::for_each(listas, acao), ...); };
    todas(layout.Titulo);
    ParaCadaDetalhe(layout.Detalhes, [&](auto& detalhe) {
        todas(detalhe.Abertura, detalhe.Linha, detalhe.Fecho);
        for (auto& grupo : detalhe.Grupos) todas(grupo.Abertura, grupo.Fecho);
    });
    todas(layout.Sumario);
}

void ParaCadaFaixa(auto& layout, const auto& acao) {
    std::ranges::for_each(layout.Cabecalho, acao);
    ParaCadaFaixaDoCorpo(layout, acao);
    std::ranges::for_each(layout.Rodape, acao);
}

/// `impresso` tells that the node's value goes straight into a printed text.
using TVisita = std::function<void(const TNo& no, int linha, bool impresso)>;

void Visita(const TNo& no, int linha, bool impresso, const TVisita& visita) {
    visita(no, linha, impresso);
    // Only a `Juncao` passes the flag on. `PaginasTotal` directly under one in a text still counts
    // as printed; under any other operation it is part of a calculation.
    for (const TNo& filho : no.Filhos) Visita(filho, linha, impresso && no.Tipo == Juncao, visita);
}

void Visita(const TExpressao& expressao, int linha, const TVisita& visita, bool impresso = false) {
    if (expressao) Visita(expressao.Raiz(), linha, impresso, visita);
}

void Visita(const TFaixa& faixa, const TVisita& visita) {
    Visita(faixa.Visivel, faixa.LinhaDoModelo, visita);
    for (const TElemento& elemento : faixa.Elementos) {
        // Only the value of a text starts out as printed; conditions and the values of other
        // elements do not.
        Visita(elemento.Valor, elemento.LinhaDoModelo, visita, elemento.Tipo == TElemento::TTipo::Texto);
        Visita(elemento.Visivel, elemento.LinhaDoModelo, visita);
    }
}

void Visita(const TLayout& layout, const TVisita& visita) {
    ParaCadaFaixa(layout, [&](const TFaixa& faixa) { Visita(faixa, visita); });
    ParaCadaDetalhe(layout.Detalhes, [&](const TDetalhe& detalhe) {
        // The filter and the sort keys are reported at the line of their detail.
        Visita(detalhe.Onde, detalhe.LinhaDoModelo, visita);
        for (const TOrdem& ordem : detalhe.Ordem) Visita(ordem.Chave, detalhe.LinhaDoModelo, visita);
        for (const TGrupo& grupo : detalhe.Grupos) Visita(grupo.Chave, grupo.LinhaDoModelo, visita);
    });
}

bool EhTotal(const TNo& no) {
    return no.Tipo == Soma || no.Tipo == Conta;
}

bool EhVariavel(const TLayout& layout, const TNo& no) {
    // With a source the source is what gets tested, since a variable may be written as
    // Operador.Operador.
    const QString& nome = no.Fonte.isEmpty() ? no.Texto : no.Fonte;
    return no.Tipo == Nome && (TContexto::EhVariavelPropria(nome) || layout.Variaveis.contains(nome));
}

}  // namespace

void ConfereEstrutura(const TLayout& layout) {
    for (const TFaixa& faixa : layout.Titulo) {
        Visita(faixa, [&](const TNo& no, int linha, bool) {
            if (EhTotal(no))
                throw TErroModelo(layout, linha, "Soma e Conta não valem no título, que sai antes dos dados");
        });
    }
    double livre = layout.Papel.height() - layout.Margens.top() - layout.Margens.bottom();
    const auto ocupa = [&](const TFaixa& faixa) {
        // `livre` goes down with each band and may end up to `FolgaDaPagina` below zero.
        if ((livre -= faixa.Altura) < -FolgaDaPagina) throw TErroModelo(layout, faixa.LinhaDoModelo, SemLugar);
    };
    // A header band with a condition may not print, so its height is not counted. Footer bands
    // count even with one.
    for (const TFaixa& faixa : layout.Cabecalho)
        if (!faixa.Visivel) ocupa(faixa);
    std::ranges::for_each(layout.Rodape, ocupa);
    ParaCadaFaixaDoCorpo(layout, [&](const TFaixa& faixa) {
        // With 8 or more left, a band passes however tall it is. With only 5 left, one of 5.2
        // still passes within the tolerance and one of 6 is refused.
        if (livre < MenorPedaco && faixa.Altura > livre + FolgaDaPagina)
            throw TErroModelo(layout, faixa.LinhaDoModelo, SemLugar);
    });
}

void ConfereNomes(const TLayout& layout) {
    const auto dadosDe = [&](const QString& nome, int linha) -> TDados& {
        const auto achado = layout.Dados.find(nome);
        if (achado == layout.Dados.end() || !achado->second) throw TErroModelo(layout, linha, DadosAusentes(nome));
        return *achado->second;
    };
    ParaCadaDetalhe(layout.Detalhes, [&](const TDetalhe& detalhe) { dadosDe(detalhe.Dados, detalhe.LinhaDoModelo); });
    Visita(layout, [&](const TNo& no, int linha, bool) {
        if (EhTotal(no) && !no.Fonte.isEmpty()) dadosDe(no.Fonte, linha);
        // A total without a source runs over a detail's data, so there has to be a detail.
        if (EhTotal(no) && no.Fonte.isEmpty() && layout.Detalhes.empty())
            throw TErroModelo(layout, linha, "Soma e Conta precisam de um detalhe");
        if (no.Tipo != Nome || EhVariavel(layout, no)) return;
        const auto tem = [&](const auto& par) { return par.second && par.second->Coluna(no.Texto) >= 0; };
        // Without a source, a field in any of the layout's data will do; with one, it must be in
        // that data, which must exist.
        if (no.Fonte.isEmpty() ? std::ranges::none_of(layout.Dados, tem)
                               : dadosDe(no.Fonte, linha).Coluna(no.Texto) < 0)
            throw TErroModelo(layout, linha, CampoAusente(no.Texto));
    });
}

void UsaDadosDeExemplo(TLayout& layout) {
    // Starts with one source so that a layout without details still has somewhere to find its
    // fields.
    QStringList fontes = {"Frx01"};
    QStringList campos;
    ParaCadaDetalhe(layout.Detalhes, [&](TDetalhe& detalhe) {
        fontes << detalhe.Dados;
        // A filter would compare field names instead of real values and could drop the only row.
        // Cleared before the visit below, so fields used only in it are not collected.
        detalhe.Onde = {};
    });
    // A field's name may not be something a bar code can hold, so digits take its place.
    ParaCadaFaixa(layout, [](TFaixa& faixa) {
        for (TElemento& elemento : faixa.Elementos)
            if (elemento.Tipo == TElemento::TTipo::Barras) elemento.Valor = TExpressao::Constante("0123456789");
    });
    Visita(layout, [&](const TNo& no, int, bool) {
        if (EhVariavel(layout, no)) return;
        if (!no.Fonte.isEmpty()) fontes << no.Fonte;
        if (no.Tipo == Nome) campos << no.Texto;
    });
    layout.Dados.clear();
    // Every source gets all the fields, with the column names as its single row.
    for (const QString& fonte : fontes) layout.Dados[fonte] = DadosEmMemoria(campos, {{campos.begin(), campos.end()}});
}

std::optional<int> CalculaComTotalDePaginas(const TLayout& layout) {
    std::optional<int> achada;
    Visita(layout, [&](const TNo& no, int linha, bool impresso) {
        // A condition on `PaginasTotal` counts as a calculation too. The first match in visiting
        // order is kept.
        if (!achada && !impresso && no.Tipo == Nome && Iguais(no.Texto, "PaginasTotal")) achada = linha;
    });
    return achada;
}

}  // namespace torvic
