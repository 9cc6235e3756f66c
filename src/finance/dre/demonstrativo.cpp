/*
 * Works out the income statement in two steps. ConsultaDoDre builds a single union of grouped
 * sums, by side, origin, centre and month, and CalculaDre folds its rows into one map of centres
 * for each side. AcrescentaLado then turns each map into lines and carries its subtotal into the
 * balance. ForaDasCelulas states the exclusions for settled titles once more for other queries, so
 * a change to them in one place has to be made in the other.
 */
#include "finance/dre/demonstrativo.h"

#include <map>
#include <set>

#include "base/mes.h"
#include "common/sessao/alcance.h"
#include "common/titulos/tipo.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using TGenero = TLinhaDre::TGenero;

/// The statement's rows name the share that they add to by its place in `Parcelas`.
enum TOrigem { EmAberto, Quitados, Arquivados };
// Indexed by `TOrigem`, both here and by the number that the query returns, so the two must keep
// the same order.
constexpr std::optional<TMoeda> TComposicaoDre::*Parcelas[] = {&TComposicaoDre::EmAberto, &TComposicaoDre::Quitados,
                                                               &TComposicaoDre::Arquivados};

// Makes an empty total a figure, even when `valor` is zero. Empty means that there was no title at
// all.
void Soma(std::optional<TMoeda>& total, TMoeda valor) {
    total = total.value_or(0) + valor;
}

struct TCentro {
    QString Nome;
    std::map<TData, TMoeda> PorMes;
    QMap<TData, TComposicaoDre> Composicao;
};

/// By `ChaveDoNome`, which also orders them.
using TCentros = std::map<QString, TCentro>;

/// The fee of a card, with the row that may make up for it, when the title's own value is already without it. Those
/// from before there were links count as they always did: an upgrade changes no statement that a firm has printed. One
/// that is owed stays behind when its title is archived.
TSql TaxaJaAbatida(const TSql& tabela) {
    // True when the parent title is in that table without a net value. The fee is dropped only if
    // neither table has such a parent, which is also the case when the parent is in neither.
    const auto inteiro = [&](const char* doTitulo) {
        return TSql{"exists (select 1 from ? t where t.id_titulo=?.id_origem and coalesce(t.valorcomtaxa,0)=0)",
                    Identificador(doTitulo), tabela};
    };
    return {"(tipolancamento=? and vinculo<=>'T' and not ? and not ?)", Lancamento::Distribuido, inteiro("recpag"),
            inteiro("hstconta")};
}

/// Shares are settled on the due date of their title, paid or not. In the current month they count when the title
/// would: one that is paid, or still to fall due.
TSql CotaFora(const TSql& tabela, TData hoje) {
    // If `hoje` is 15 March, shares dated 1 to 14 March are left out while their title is unpaid,
    // and those from the 15th on count. On the first of a month the range ends before it begins
    // and matches nothing. A title no longer in `recpag` is not found, so its shares count.
    return {
        "datapagamento between ? and ? and exists (select 1 from recpag t where t.id_titulo=?.id_origem and "
        "coalesce(t.datapagamento,0)=0 and coalesce(t.valorreal,0)=0)",
        InicioDoMes(hoje), hoje - 1, tabela};
}

/// Appends the centres' rows and their subtotal, and adds the subtotal, times `sinal`, to the balance.
void AcrescentaLado(TDemonstrativo& dre, const TCentros& centros, TGenero genero, int sinal, TLinhaDre& saldo) {
    // `saldo` must already hold a value for every month, since its entries are dereferenced below.
    // A side without centres gets no subtotal either.
    if (centros.empty()) return;
    const QString prefixo = sinal > 0 ? "  (+) " : "  (-) ";
    TLinhaDre subTotal{TGenero::SubTotal, prefixo + "Sub Total "};
    subTotal.Valores.resize(dre.Meses.size());
    for (const auto& [chave, centro] : centros) {
        // The label is tidied for display, while `Centro` keeps the stored name, empty or not.
        TLinhaDre linha{genero, prefixo + PrimeiroPreenchido({PrimeiraMaiuscula(centro.Nome), "Sem Centro"}),
                        centro.Nome};
        linha.Valores.resize(dre.Meses.size());
        linha.Composicao = centro.Composicao;
        for (const auto& [mes, valor] : centro.PorMes) {
            // Finds the column by binary search, which needs `Meses` sorted and holding each month
            // of the centres. CalculaDre fills both from the same rows.
            const auto coluna = std::ranges::lower_bound(dre.Meses, mes) - dre.Meses.begin();
            linha.Valores[coluna] = valor;
            Soma(subTotal.Valores[coluna], valor);
            *saldo.Valores[coluna] += valor * sinal;
        }
        dre.Linhas.push_back(std::move(linha));
    }
    dre.Linhas.push_back(std::move(subTotal));
}

}  // namespace

TMoeda TLinhaDre::Total() const {
    TMoeda total;
    for (const auto& valor : Valores) total += valor.value_or(0);
    return total;
}

// For settled rows: a share is tested by its title's payment, any other row by a payment date
// between tomorrow and the end of the month. `coalesce` turns the NULL of a missing date into 0,
// so that a caller can negate the result without losing the row.
TSql ForaDasCelulas(const QString& tabela, TData hoje) {
    const TSql titulos = Identificador(tabela);
    const TSql futuro{"datapagamento between ? and ?", hoje + 1, FimDoMes(hoje)};
    return {"coalesce(? or if(vinculo<=>'R',?,?),0)", TaxaJaAbatida(titulos), CotaFora(titulos, hoje), futuro};
}

TSql ConsultaDoDre(const TPedidoDre& pedido, TData hoje) {
    const auto selecao = [&](int receita, const std::vector<TTipoTitulo>& tipos, TOrigem origem) {
        const bool quitado = origem != EmAberto;
        const TSql data = Identificador(quitado ? "datapagamento" : "datavencimento");
        QStringList codigos;
        for (const TTipoTitulo tipo : tipos) codigos << CodigoDoTipo(quitado ? TipoQuitado(tipo) : tipo);
        // Only the month of `hoje` is trimmed. On 15 March, settled titles dated 16 to 31 March
        // and open ones due 1 to 14 March are left out, yet an open title due in February still
        // counts in February.
        const auto [deFora, ateFora] =
            quitado ? std::pair{hoje + 1, FimDoMes(hoje)} : std::pair{InicioDoMes(hoje), hoje - 1};
        const QString tabela = origem == Arquivados ? "hstconta" : "recpag";
        TSql fora{"? between ? and ?", data, deFora, ateFora};
        if (quitado) fora = {"if(vinculo<=>'R',?,?)", CotaFora(Identificador(tabela), hoje), fora};
        // A "DISTRIBUIDOR" is left out because its parts are counted in its place. The NULL-safe
        // comparison keeps rows that have no `tipolancamento`.
        const TSql titulos{
            "tipo in (?) and ? between ? and ? and not (?) and empresa in (?) and not tipolancamento<=>? and not ?",
            codigos,
            data,
            pedido.Inicio,
            pedido.Fim,
            fora,
            receita ? pedido.EmpresasReceita : pedido.EmpresasDespesa,
            Lancamento::Distribuidor,
            TaxaJaAbatida(Identificador(tabela))};
        // `dia` is any day of the group's month, enough to tell the month. `comissoes` is 1 only
        // when every title of the group is a commission.
        return TSql{
            "select ? receita,? origem,min(tipo in (?)) comissoes,custoprincipal,min(?) dia,max(?) ultimo,sum(?) valor "
            "from ? where ? group by custoprincipal,extract(year_month from ?)",
            receita,
            int(origem),
            CodigosDaFamilia(TFamiliaTitulo::Comissao),
            data,
            data,
            Identificador(quitado ? "valorreal" : "valorprevisto"),
            Identificador(tabela),
            TSql(titulos).E(Visiveis(tabela)),
            data};
    };
    using enum TTipoTitulo;
    std::vector<TSql> selecoes;
    for (const TOrigem origem : {EmAberto, Quitados, Arquivados})
        selecoes.insert(selecoes.end(), {selecao(1, {Receber}, origem), selecao(0, {Pagar, ComissaoPagar}, origem)});
    return TSql::Junta(selecoes, " union all ");
}

TDemonstrativo CalculaDre(TPedidoDre pedido, TData hoje) {
    pedido.Fim = FimDoMes(std::max(pedido.Inicio, pedido.Fim));
    pedido.Inicio = InicioDoMes(pedido.Inicio);
    std::set<TData> meses;
    TCentros receitas, despesas;
    for (const TLinha& soma : LeSql(ConsultaDoDre(pedido, hoje))) {
        const QString nome = soma["custoprincipal"].Texto();
        const TData mes = InicioDoMes(soma["dia"].Data());
        // Names with the same key share a centre, so several rows may add to one month. The name
        // read last is the one shown.
        TCentro& centro = (soma["receita"].Inteiro() ? receitas : despesas)[ChaveDoNome(nome)];
        centro.Nome = nome;
        centro.PorMes[mes] += soma["valor"].Moeda();
        TComposicaoDre& composicao = centro.Composicao[mes];
        Soma(composicao.*Parcelas[soma["origem"].Inteiro()], soma["valor"].Moeda());
        // Index 1 is for open titles and 0 for settled ones, archived or not. The flag starts as
        // true, and one group with another kind of title makes it false for good.
        std::optional<bool>& soComissoes = composicao.SoComissoes[soma["origem"].Inteiro() == EmAberto];
        soComissoes = soComissoes.value_or(true) && soma["comissoes"].Inteiro();
        // For open titles `ultimo` is a due date, not a payment.
        if (soma["origem"].Inteiro() != EmAberto)
            composicao.UltimoPagamento = std::max(composicao.UltimoPagamento, soma["ultimo"].Data());
        meses.insert(mes);
    }

    // The last braces matter: by default `Linhas` already holds a balance line, and another is
    // added at the end.
    TDemonstrativo dre{pedido, hoje, {meses.begin(), meses.end()}, {}};
    TLinhaDre saldo;
    // Zeros rather than empty values, as AcrescentaLado adds to them. Receipts of 500,00 and
    // expenses of 200,00 in a month leave 300,00. Without any month, the balance is the only line
    // and has no columns.
    saldo.Valores.assign(meses.size(), TMoeda());
    AcrescentaLado(dre, receitas, TGenero::Receita, 1, saldo);
    AcrescentaLado(dre, despesas, TGenero::Despesa, -1, saldo);
    dre.Linhas.push_back(std::move(saldo));
    return dre;
}

QString MesAno(TData mes) {
    return FormataData("yyyy/mm", mes);
}

}  // namespace torvic
