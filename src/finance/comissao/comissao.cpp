#include "finance/comissao/comissao.h"

#include <set>

#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

void Confere(const TTitulo& c, TMoeda base, TData hoje) {
    const struct {
        bool Falta;
        QString Texto, Campo;
    } faltas[] = {
        {c.Conciliado && c.ValorReal <= 0, " evento Conciliado sem Data de Pagamento !!!", "datapagamento"},
        {c.DataPagamento > hoje, " data de Pagamento > que Data Atual !!!", "datapagamento"},
        {c.ClienteConta.isEmpty(), " conta de saque em branco !!!", "clienteconta"},
        {c.DataDocumento.Vazia(), " data do documento em branco !!!", "datadocumento"},
        {c.Cliente.isEmpty(), " nome do funcionário em branco !!!", "cliente"},
        {c.ValorPrevisto.Centavos() <= 0, " valor da comissão deve ser maior que zero !!!", "valorprevisto"},
        {base.Centavos() < c.ValorPrevisto.Centavos(), " a comissão não pode ser maior que o valor base !!!",
         "valorprevisto"},
        {c.TipoLancamento.isEmpty(), " tipo de lancamento errado !!!", "tipolancamento"},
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

void ExigeOsNomes(const TTransacaoDeTitulos& transacao, const TTitulo& comissao) {
    // A default of the settings holds even when it is not registered, and follows a rename.
    const TTitulo padrao = NovaComissao({});
    for (const TNomeDoTitulo nome : {&TTitulo::Empresa, &TTitulo::Cliente, &TTitulo::ClienteConta,
                                     &TTitulo::FormaPagamento, &TTitulo::CustoPrincipal, &TTitulo::CustoSecundario}) {
        if (!Iguais(comissao.*nome, padrao.*nome)) ExigeNomeCadastrado(transacao, nome, comissao.*nome);
    }
}

/// The titles of which a split made this one.
std::vector<qint64> OrigensDaParte(qint64 titulo) {
    const TSql grupo{"id_titulo=? and documentoauxiliar like 'DT%' and documentoauxiliar not like '%{%'", titulo};
    for (const char* tabela : {"recpag", "hstconta"}) {
        const TResultado parte = LeSql({"select documentoauxiliar from ? where ?", Identificador(tabela), grupo});
        if (parte.Vazio()) continue;
        return LeSql({"select id_titulo from ? where documentoauxiliar like ?", Identificador(tabela),
                      ComecaCom(parte.Valor().Texto() + "{")})
            .Inteiros();
    }
    return {};
}

}  // namespace

TTitulo NovaComissao(const TTitulo& origem) {
    const auto padroes =
        PesquisaCampo({.Tabela = "configferrolimbado",
                       .Campos = {"ComissaoPrincipal", "ComissaoSecundario", "ComissaoForma", "ComissaoConta"}});
    const TData hoje = DataServidor();
    return {.Empresa = origem.Empresa,
            .Documento = origem.Documento,
            .DataDocumento = hoje,
            .DataVencimento = hoje,
            .DataPagamento = hoje,
            .CustoPrincipal = padroes[0].Texto(),
            .CustoSecundario = padroes[1].Texto(),
            .FormaPagamento = padroes[2].Texto(),
            .ClienteConta = padroes[3].Texto(),
            .NovoVinculo = {TParentesco::Comissao, origem.Representa() ? origem.Vinculo.Origem : origem.Identidade}};
}

void ExigeComissaoInedita(const TTitulo& comissao) {
    if (const auto origens = OrigensDaParte(comissao.NovoVinculo.Origem); !origens.empty()) {
        std::set<qint64> comissionados;
        for (const char* tabela : {"recpag", "hstconta"}) {
            for (const qint64 origem :
                 LeSql({"select id_origem from ? where id_origem in (?) and vinculo='C' and cliente=?",
                        Identificador(tabela), origens, comissao.Cliente})
                     .Inteiros())
                comissionados.insert(origem);
        }
        ExigeNoCampo(comissionados.size() < origens.size(), "cliente",
                     " já existe comissão para " + comissao.Cliente +
                         " nos lançamentos de que este foi distribuído. Impossível realizar tarefa !!!");
    }
    for (const auto& [tabela, lugar] : {std::pair{"recpag", ""}, {"hstconta", " do histórico"}}) {
        const TSql daqui = Identificador(tabela);
        // A title that was deleted, maybe by an older workstation, and entered anew is known by its document.
        const TSql semTitulo{
            "not exists (select 1 from recpag t where t.id_titulo=?.id_origem) and not exists (select 1 from hstconta "
            "t where t.id_titulo=?.id_origem)",
            daqui, daqui};
        const TSql mesma{
            "cliente=? and (vinculo='C' and id_origem=? or documento=? and (id_origem is null or vinculo='C' and ?))",
            comissao.Cliente, comissao.NovoVinculo.Origem, comissao.Documento, semTitulo};
        const TValor recno = LeSql({"select min(recno) from ? where ?", daqui, mesma}).Valor();
        ExigeNoCampo(recno.Nulo(), "cliente",
                     " já existe comissão para " + comissao.Cliente + " no registro [" + recno.Texto() + "]" + lugar +
                         " com este número de documento. Impossível realizar tarefa !!!");
    }
}

void LancaComissao(TTitulo comissao, TMoeda base) {
    const bool paga = !comissao.DataPagamento.Vazia();
    comissao.Tipo = paga ? TTipoTitulo::ComissaoPaga : TTipoTitulo::ComissaoPagar;
    comissao.ValorReal = paga ? comissao.ValorPrevisto : 0;
    Confere(comissao, base, DataServidor());

    TTransacaoDeTitulos transacao;
    ExigeComissaoInedita(comissao);
    ExigeOsNomes(transacao, comissao);
    InsereTitulo(comissao);
    transacao.Confirma();
}

}  // namespace torvic
