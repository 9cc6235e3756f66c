/*
 * Creates commissions on titles and keeps a seller from getting a second one on the same money.
 * NovaComissao proposes the defaults, ConfereComissao checks the fields alone, and LancaComissao
 * checks against the database and inserts. The search for duplicates walks the history of a title
 * both ways: OrigensDe goes back to the titles its money came from, with TComissionado summing up
 * what was found there, and PartesDe goes forward to the titles that took it over. Titles are
 * looked up in the current table and in the history tables, so archiving one does not hide it.
 */
#include "finance/comissao/comissao.h"

#include <map>
#include <set>

#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {

// All conditions are worked out when the table is built, then tested in order; the first fault
// refuses, so the order of the rows decides which message appears. Amounts are compared in cents:
// a commission equal to the base passes, one cent more does not, and zero is refused.
void ConfereComissao(const TTitulo& c, TMoeda base, TData hoje) {
    const struct {
        bool Falta;
        QString Texto, Campo;
    } faltas[] = {
        {c.Conciliado && c.DataPagamento.Vazia(), " evento Conciliado sem Data de Pagamento !!!", "datapagamento"},
        {c.DataPagamento > hoje, " data de Pagamento > que Data Atual !!!", "datapagamento"},
        {c.ClienteConta.isEmpty(), " conta de saque em branco !!!", "clienteconta"},
        {c.DataDocumento.Vazia(), " data do documento em branco !!!", "datadocumento"},
        {c.Cliente.isEmpty(), " nome do funcionário em branco !!!", "cliente"},
        {c.ValorPrevisto.Centavos() <= 0, " valor da comissão deve ser maior que zero !!!", "valorprevisto"},
        {base.Centavos() < c.ValorPrevisto.Centavos(), " a comissão não pode ser maior que o valor base !!!",
         "valorprevisto"},
        // No other row would count in its place.
        {c.TipoLancamento.isEmpty() || c.EhDistribuidor(), " tipo de lancamento errado !!!", "tipolancamento"},
        {c.FormaPagamento.isEmpty(), " Forma de pagamento em branco !!!", "formapagamento"},
        {c.CustoSecundario.isEmpty(), " Plano de contas em branco !!!", "custosecundario"},
        {c.CustoPrincipal.isEmpty(), " Centro de Resultado em Branco !!!", "custoprincipal"},
        {c.DataVencimento.Vazia(), " Data Vencimento em Branco !!!", "datavencimento"},
        {c.DataDocumento > c.DataVencimento, " Data Vencimento Menor que a data do Documento !!!", "datavencimento"},
        {!c.DataPagamento.Vazia() && c.DataDocumento > c.DataPagamento,
         " Data Pagamento Menor que a data do Documento !!!", "datapagamento"},
    };
    for (const auto& [falta, texto, campo] : faltas) ExigeNoCampo(!falta, campo, texto);
}

namespace {

void ExigeOsNomes(const TTransacaoDeTitulos& transacao, const TTitulo& comissao) {
    // A default of the settings holds even when it is not registered, and follows a rename.
    const TTitulo padrao = NovaComissao({}, {});
    for (const TNomeDoTitulo nome : {&TTitulo::Empresa, &TTitulo::Cliente, &TTitulo::ClienteConta,
                                     &TTitulo::FormaPagamento, &TTitulo::CustoPrincipal, &TTitulo::CustoSecundario}) {
        if (!Iguais(comissao.*nome, padrao.*nome)) ExigeNomeCadastrado(transacao, nome, comissao.*nome);
    }
}

constexpr const char* Tabelas[] = {"recpag", "hstconta", "hstcobra"};

/// What the split's sources come to for the person whose title this part of it is.
std::vector<qint64> OrigensDaParte(qint64 parte, const QString& grupo) {
    std::vector<TTitulo> partes, origens;
    for (const char* tabela : {"recpag", "hstconta"}) {
        std::ranges::move(LeTitulos(TSelecao{.Tabela = tabela, .Condicao = {"id_titulo=?", parte}}),
                          std::back_inserter(partes));
        std::ranges::move(
            LeTitulos(TSelecao{.Tabela = tabela, .Condicao = {"documentoauxiliar like ?", ComecaCom(grupo + "{")}}),
            std::back_inserter(origens));
    }
    const TPartesDosTitulos deQuem(origens);
    const auto deOutro = [&](const TTitulo& origem) {
        return !Iguais(deQuem.Nome(origem), deQuem.Nome(partes.front()));
    };
    // After a correction of its name, the part may have come from any.
    if (!std::ranges::all_of(origens, deOutro)) std::erase_if(origens, deOutro);
    return IdentidadesDe(origens);
}

/// Of the rows of a split that meet the condition.
std::vector<qint64> Distribuidos(const TSql& condicao) {
    std::vector<qint64> titulos;
    for (const char* tabela : {"recpag", "hstconta"})
        std::ranges::copy(LeSql({"select id_titulo from ? where ?", Identificador(tabela), condicao}).Inteiros(),
                          std::back_inserter(titulos));
    return titulos;
}

/// The link of a title to its split; empty for any other.
QString Distribuicao(qint64 titulo) {
    for (const char* tabela : {"recpag", "hstconta"}) {
        const TResultado grupo =
            LeSql({"select documentoauxiliar from ? where id_titulo=? and documentoauxiliar like "
                   "'DT%'",
                   Identificador(tabela), titulo});
        if (!grupo.Vazio()) return grupo.Valor().Texto();
    }
    return {};
}

/// The titles whose money this one is: it remained of one, or a split, an agreement or a new billing of the same
/// activity put it in their place.
std::vector<qint64> OrigensDe(qint64 titulo) {
    if (const QString grupo = Distribuicao(titulo); !grupo.isEmpty() && !grupo.contains('{'))
        return OrigensDaParte(titulo, grupo);
    if (const std::vector<qint64> divididos = DivididosAntes(titulo); !divididos.empty()) return divididos;
    for (const char* tabela : Tabelas) {
        const TResultado inteiro =
            LeSql({"select s.id_origem from ? s where s.id_titulo=? and ?", Identificador(tabela), titulo, Restante});
        if (!inteiro.Vazio()) return inteiro.Inteiros();
    }
    const TResultado antigos = SubstituidosPelaParcela(titulo);
    return antigos.Vazio() ? CobradosAntes(titulo) : antigos.Inteiros(antigos.IndiceDe("id_titulo"));
}

/// What has part of the title's money now.
std::vector<qint64> PartesDe(qint64 titulo) {
    std::vector<qint64> partes = ParcelasNoLugarDe(titulo);
    // section keeps what stands before the brace, so "DT12{7" looks for the parts linked as
    // exactly "DT12".
    if (const QString grupo = Distribuicao(titulo); grupo.contains('{'))
        partes = Distribuidos({"documentoauxiliar=?", grupo.section('{', 0, 0)});
    std::ranges::copy(LeSql({"select id_titulo from fatotitulo where numero=? and fato=?", QString::number(titulo),
                             LetraDe(TFato::Dividido)})
                          .Inteiros(),
                      std::back_inserter(partes));
    for (const char* tabela : Tabelas)
        std::ranges::copy(
            LeSql({"select s.id_titulo from ? s where s.id_origem=? and ?", Identificador(tabela), titulo, Restante})
                .Inteiros(),
            std::back_inserter(partes));
    return partes;
}

/// Whether the seller has a commission on the title.
bool TemComissao(const QString& vendedor, qint64 titulo) {
    const TSql dele{"id_origem=? and vinculo='C' and cliente=?", titulo, vendedor};
    return Existe("recpag", dele) || Existe("hstconta", dele);
}

/// How much of a title, or of the money of which it is made, a seller has commissions on.
class TComissionado {
public:
    // Parte covers both a mix of titles with and without commission and a title that is itself
    // only partly covered.
    enum class TQuanto { Nada, Parte, Tudo };

    explicit TComissionado(QString vendedor) : vendedor_(std::move(vendedor)) {}

    // A commission on the title itself settles it as Tudo without looking further back; otherwise
    // the answer is that of its origins, found by recursion.
    TQuanto De(qint64 titulo) {
        // Each instalment of an agreement has all that it replaced behind it: by the client's fourth one, the same few
        // titles would be read thousands of times.
        const auto [visto, novo] = vistos_.try_emplace(titulo, TQuanto::Nada);
        if (novo) visto->second = TemComissao(vendedor_, titulo) ? TQuanto::Tudo : DeTodos(OrigensDe(titulo));
        return visto->second;
    }

    TQuanto DeTodos(const std::vector<qint64>& titulos) {
        std::set<TQuanto> quantos;
        for (const qint64 titulo : titulos) quantos.insert(De(titulo));
        // One distinct answer stands for all: Tudo and Tudo give Tudo. Tudo and Nada are two,
        // hence Parte, and no origins at all give Nada.
        return quantos.empty() ? TQuanto::Nada : quantos.size() == 1 ? *quantos.begin() : TQuanto::Parte;
    }

private:
    const QString vendedor_;
    // The answers are never refreshed, so an object must serve one question only; both callers
    // make a temporary one.
    std::map<qint64, TQuanto> vistos_;
};

// Goes through the parts breadth first, with `vistos` as both queue and record of what was seen,
// which also ends cycles. The starting title is not tested itself. The loop runs by index because
// push_back may move the vector's storage.
bool TemNasPartes(const QString& vendedor, qint64 titulo) {
    std::vector<qint64> vistos{titulo};
    for (std::size_t i = 0; i < vistos.size(); ++i) {
        for (const qint64 parte : PartesDe(vistos[i])) {
            if (std::ranges::count(vistos, parte) > 0) continue;
            if (TemComissao(vendedor, parte)) return true;
            vistos.push_back(parte);
        }
    }
    return false;
}

}  // namespace

TTitulo NovaComissao(const TTitulo& origem, TData hoje) {
    // The indices into `padroes` below follow the order of Campos, so a field added in the middle
    // shifts them.
    const auto padroes =
        PesquisaCampo({.Tabela = "configferrolimbado",
                       .Campos = {"ComissaoPrincipal", "ComissaoSecundario", "ComissaoForma", "ComissaoConta"}});
    // When the origin represents another title, or is a fee, the commission is linked to the title
    // behind it: if title 40 names 12 as its origin, the commission names 12 and not 40.
    // Duplicates are then found under one number.
    const bool acompanha = origem.Representa() || origem.Vinculo.Como == TParentesco::Taxa;
    return {.Empresa = origem.Empresa,
            .Documento = origem.Documento,
            .DataDocumento = hoje,
            .DataVencimento = hoje,
            .DataPagamento = hoje,
            .CustoPrincipal = padroes[0].Texto(),
            .CustoSecundario = padroes[1].Texto(),
            .FormaPagamento = padroes[2].Texto(),
            .ClienteConta = ContaProposta(TFamiliaTitulo::Comissao, padroes[3].Texto(), origem.Empresa),
            .NovoVinculo = {TParentesco::Comissao, acompanha ? origem.Vinculo.Origem : origem.Identidade}};
}

// Checks the seller's commissions in three steps: on the money's earlier titles, on its later
// ones, and last on the title itself, in each table. NovoVinculo.Origem must already be set, since
// all of them start from it.
void ExigeComissaoInedita(const TTitulo& comissao) {
    const QString existe = " já existe comissão para " + comissao.Cliente;
    const QString impossivel = ". Impossível realizar tarefa !!!";
    using enum TComissionado::TQuanto;
    const auto quanto = TComissionado(comissao.Cliente).DeTodos(OrigensDe(comissao.NovoVinculo.Origem));
    ExigeNoCampo(quanto == Nada, "cliente",
                 existe + (quanto == Tudo ? " nos lançamentos de que este veio" + impossivel
                                          : " em parte dos lançamentos de que este veio" + impossivel +
                                                "\n\nA comissão dos outros se inclui à mão, no Tipo Comiss Pagar."));
    ExigeNoCampo(!TemNasPartes(comissao.Cliente, comissao.NovoVinculo.Origem), "cliente",
                 existe + " sobre parte deste valor, em lançamento que veio deste" + impossivel);
    for (const auto& [tabela, lugar] : {std::pair{"recpag", ""}, {"hstconta", " do histórico"}}) {
        const TSql daqui = Identificador(tabela);
        // A title that was deleted, maybe by an older workstation, and entered anew is known by its document. Another
        // company may have one of that number.
        const TSql semTitulo{
            "not exists (select 1 from recpag t where t.id_titulo=?.id_origem) and not exists (select 1 from hstconta "
            "t where t.id_titulo=?.id_origem) and not exists (select 1 from hstcobra t where t.id_titulo=?.id_origem)",
            daqui, daqui, daqui};
        // Three cases count as the same commission: one linked to this title; one with this
        // document and no link at all; and one with this document and company whose linked title
        // exists nowhere any more. The operator <=> also matches two null companies, where = would
        // not.
        const TSql mesma{
            "cliente=? and (vinculo='C' and id_origem=? or documento=? and (id_origem is null or vinculo='C' and "
            "empresa<=>? and ?))",
            comissao.Cliente,
            comissao.NovoVinculo.Origem,
            comissao.Documento,
            comissao.Empresa,
            semTitulo};
        // An aggregate returns a row even when nothing matches, so a null minimum is what says
        // that no such commission exists.
        const TValor recno = LeSql({"select min(recno) from ? where ?", daqui, mesma}).Valor();
        ExigeNoCampo(
            recno.Nulo(), "cliente",
            existe + " no registro [" + recno.Texto() + "]" + lugar + " com este número de documento" + impossivel);
    }
}

// Asks the same two walks as ExigeComissaoInedita but refuses nothing, and leaves out commissions
// on the title itself.
bool TemOutraComissao(const QString& vendedor, qint64 titulo) {
    return TComissionado(vendedor).DeTodos(OrigensDe(titulo)) != TComissionado::TQuanto::Nada ||
           TemNasPartes(vendedor, titulo);
}

void LancaComissao(TTitulo comissao, TMoeda base, TData hoje) {
    // The payment date alone decides type and paid value: a commission of 50.00 with a date is
    // stored as paid with 50.00, without one as payable with 0. Whatever the caller put in Tipo
    // and ValorReal is overwritten.
    const bool paga = !comissao.DataPagamento.Vazia();
    comissao.Tipo = paga ? TTipoTitulo::ComissaoPaga : TTipoTitulo::ComissaoPagar;
    comissao.ValorReal = paga ? comissao.ValorPrevisto : 0;
    ConfereComissao(comissao, base, hoje);

    TTransacaoDeTitulos transacao;
    // Both database checks run inside the transaction and before the insert, so a refusal leaves
    // without reaching Confirma.
    ExigeComissaoInedita(comissao);
    ExigeOsNomes(transacao, comissao);
    InsereTitulo(comissao);
    transacao.Confirma();
}

}  // namespace torvic
