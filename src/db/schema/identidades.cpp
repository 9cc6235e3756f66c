#include "db/schema/identidades.h"

#include <QRandomGenerator>
#include <list>

#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/temporaria.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

/// More than any table has rows.
constexpr qint64 PorTabela = Q_INT64_C(1) << 32;

const QString Tabelas[] = {"recpag", "hstconta", "hstcobra"};

/// The rows of one table that were given their identities together: consecutive ones, so that they can be found again.
struct TNovos {
    QString Tabela;
    qint64 Base;

    TSql Condicao() const { return {"novo.id_titulo between ? and ?", -(Base + PorTabela), -Base}; }
};

/// A title that is paid has been so since its last change, as far as anybody knows. The sources of a split only look
/// paid.
const TSql PagoDesde =
    ",situacao=if(datapagamento>0 and coalesce(documentoauxiliar,'') not like 'DT%{%',"
    "concat('P',coalesce(datahoraatualizado,datapagamento+interval 0 second)),situacao)";

TNovos Identifica(const QString& tabela) {
    const TNovos novos{tabela, PorTabela + NovaIdentidade() / 2};
    const TSql desdeQuando = tabela == Tabelas[2] ? TSql() : PagoDesde;
    GravaSql(
        {"update ? set id_titulo=-(?+recno)? where id_titulo is null", Identificador(tabela), novos.Base, desdeQuando});
    return novos;
}

struct TRegraDeVinculo {
    /// A letter of `TParentesco`.
    TSql Vinculo;
    /// Which of the new rows, and which of the titles.
    TSql Novo;
    TSql Pai;
};

/// Ties the new rows of one table to the titles that a table holds. The new rows are read first: thousands may share a
/// document, or have none.
void Vincula(const TNovos& novos, const QString& tabela, const TRegraDeVinculo& regra) {
    GravaSql(
        {"update ? novo straight_join ? pai on ? set novo.id_origem=pai.id_titulo,novo.vinculo=? where ? and "
         "novo.id_origem is null and ?",
         Identificador(novos.Tabela), Identificador(tabela), regra.Pai, regra.Vinculo, novos.Condicao(), regra.Novo});
}

const TSql Parte = "novo.tipolancamento='DISTRIBUIDO'";
/// The rows of a difference bear no reference, and their title's document with "-D" behind it.
const TSql DaDiferenca = "coalesce(novo.documentoauxiliar,'')='' and novo.documento like '%-D'";
/// The coalesce keeps the server off the index of the parties: one of them may have most of the rows.
const TSql DaMesmaPessoa = "coalesce(pai.cliente,'')=coalesce(novo.cliente,'')";
const TSql NoMesmoDia = " and pai.datavencimento<=>novo.datavencimento";

/// A share has the reference of its title's group.
std::vector<TRegraDeVinculo> RegrasDosRateios() {
    const TSql rateada = Parte + " and novo.documentoauxiliar<>'' and novo.documentoauxiliar not like 'DT%'";
    const TSql doGrupo = "pai.documentoauxiliar=novo.documentoauxiliar and pai.tipolancamento='DISTRIBUIDOR'";
    // Several titles may bear one service order's reference: first the one whose party and due date a row shares.
    return {{"'R'", rateada, doGrupo + " and " + DaMesmaPessoa + NoMesmoDia}, {"'R'", rateada, doGrupo}};
}

/// The titles of `tabela` that were paid at another value than the expected one, with the document that the rows of
/// their difference bear: as much of theirs as left room for "-D".
TSql PagosComDiferenca(const QString& tabela) {
    return {
        "(index (documento,datavencimento)) select id_titulo,concat(trim(left(coalesce(documento,''),18)),'-D') "
        "documento,datavencimento,tipo,empresa,cliente,tipolancamento,valorprevisto,valorreal from ? where "
        "valorreal>0 and valorreal<>valorprevisto",
        Identificador(tabela)};
}

std::vector<TRegraDeVinculo> RegrasDasDiferencas() {
    const TSql daPessoa = "pai.documento=novo.documento and " + DaMesmaPessoa;
    const TSql dividido = daPessoa + NoMesmoDia + " and pai.tipolancamento='DISTRIBUIDOR' and (" + Parte +
                          " and pai.tipo=novo.tipo or novo.tipo='3' and pai.tipo='4')";
    // Among the payables of a receivable are its discounts, and an excess that was paid back.
    const TSql como = "if(" + Parte + " or pai.valorreal<pai.valorprevisto,'D','T')";
    const TSql resto = "not " + Parte + " and " + DaDiferenca;
    const TSql daEmpresa = daPessoa + " and pai.empresa<=>novo.empresa";
    // The parts of a split, and instalments, may share all these texts: first the one whose values a row has.
    const TSql diferenca = "round(abs(pai.valorreal-pai.valorprevisto),2)";
    const TSql noValor =
        " and round(novo.valorprevisto,2) in (round(pai.valorprevisto,2),round(pai.valorreal,2)," + diferenca + ")";
    return {{como, DaDiferenca, dividido + noValor},
            {como, DaDiferenca, dividido},
            {"'S'", resto, daEmpresa + " and round(novo.valorprevisto,2)=" + diferenca},
            // Without a document, only the value tells one title from another.
            {"'S'", resto + " and novo.documento<>'-D'", daEmpresa}};
}

/// Ties new rows to titles by what their texts tell: to one of their own table, where there is one.
void VinculaPartes(const std::vector<TNovos>& todos) {
    const auto vincula = [&](const std::vector<TRegraDeVinculo>& regras, const auto& titulosDe) {
        for (const TRegraDeVinculo& regra : regras) {
            for (const TNovos& novos : todos) {
                Vincula(novos, titulosDe(novos), regra);
                for (const TNovos& outros : todos) {
                    if (&outros != &novos) Vincula(novos, titulosDe(outros), regra);
                }
            }
        }
    };
    vincula(RegrasDosRateios(), [](const TNovos& novos) { return novos.Tabela; });

    const bool haDiferencas = std::ranges::any_of(todos, [](const TNovos& novos) {
        return !LeSql({"select 1 from ? novo where ? and ? limit 1", Identificador(novos.Tabela), novos.Condicao(),
                       DaDiferenca})
                    .Vazio();
    });
    if (!haDiferencas) return;
    // The table of an exchange has the name of its database in front.
    const auto pagosDe = [](const TNovos& novos) { return "diferencas_" + novos.Tabela.section('.', -1); };
    std::list<TTabelaTemporaria> pagos;
    for (const TNovos& novos : todos) pagos.emplace_back(pagosDe(novos), PagosComDiferenca(novos.Tabela));
    vincula(RegrasDasDiferencas(), pagosDe);
}

/// A return's fees and interest name no title, and are known by their text. The pattern spares its accents, which a
/// blob keeps as bytes. A clone has the same text, and is a title like any other.
void VinculaLancamentosDoBanco(const QString& tabela, const TSql& novos) {
    GravaSql(
        {"update ? novo set vinculo='B' where ? and vinculo is null and formapagamento='DINHEIRO' and "
         "coalesce(documento,'') "
         "not like '%-C%' and historico like '% lan%ada por Baixa Autom%tica'",
         Identificador(tabela), novos});
}

/// A seller's share bears the document and the company of its title. It stays untied when several titles do.
void VinculaComissoes(const TNovos& novos) {
    const TSql comissao = "novo.tipo in ('5','6','X','Y') and novo.documento<>''";
    std::vector<TSql> titulos;
    for (const char* tabela : {"recpag", "hstconta"}) {
        titulos.push_back(
            {"select novo.recno,t.id_titulo from ? novo join ? t on t.documento=novo.documento and "
             "t.empresa<=>novo.empresa and t.tipo in ('2','4','8','B','D','P') and (t.tipolancamento<>"
             "'DISTRIBUIDO' or t.documentoauxiliar like 'DT%{%') where ? and ?",
             Identificador(novos.Tabela), Identificador(tabela), comissao, novos.Condicao()});
    }
    GravaSql(
        {"update ? novo join (select recno,min(id_titulo) titulo from (?) t group by recno having count(*)=1) pai "
         "using "
         "(recno) set novo.id_origem=pai.titulo,novo.vinculo='C' where novo.id_origem is null",
         Identificador(novos.Tabela), TSql::Junta(titulos, " union all ")});
}

void IdentificaBordero() {
    if (!TabelaExiste(TcDb->Rede, "bordero")) return;
    for (const QString& tabela : Tabelas) {
        // A commission bears the document of its title.
        const TSql aReceber = tabela == Tabelas[2] ? TSql("true") : TSql("titulo.tipo in ('2','4','8','B','D','P')");
        GravaSql(
            {"update bordero join ? titulo using (empresa,documento) set bordero.id_titulo=titulo.id_titulo where "
             "bordero.id_titulo is null and bordero.documento<>'' and ?",
             Identificador(tabela), aReceber});
    }
}

bool FaltaIdentidade() {
    TSql falta;
    for (const QString& tabela : Tabelas)
        falta.Ou({"exists (select 1 from ? where id_titulo is null)", Identificador(tabela)});
    return LeSql({"select ?", falta}).Valor().Inteiro() != 0;
}

}  // namespace

qint64 NovaIdentidade() {
    return std::max<qint64>(QRandomGenerator::system()->generate64() >> 1, 1);
}

void VinculaTitulos() {
    if (!FaltaIdentidade()) return;
    TTransacao transacao(TcDb->Rede);
    std::vector<TNovos> todos;
    for (const QString& tabela : Tabelas) todos.push_back(Identifica(tabela));
    // The archive of agreements holds no such rows.
    VinculaPartes({todos[0], todos[1]});
    for (const TNovos& novos : {todos[0], todos[1]}) {
        VinculaLancamentosDoBanco(novos.Tabela, novos.Condicao());
        VinculaComissoes(novos);
    }
    IdentificaBordero();
    transacao.Confirma();
}

void VinculaTitulosDe(const QString& tabela) {
    const TNovos novos = Identifica(tabela);
    VinculaPartes({novos});
    VinculaLancamentosDoBanco(tabela, novos.Condicao());
}

void VinculaLancamentosAntigos() {
    for (const QString& tabela : {Tabelas[0], Tabelas[1]}) VinculaLancamentosDoBanco(tabela, "id_titulo<0");
}

void IdentificaPessoas(TConexao& conexao, const QString& cadastro) {
    const TSql tabela = Identificador(cadastro);
    // A clone is somebody else.
    GravaSql(
        {"update (select id_pessoa,min(recno) primeiro from ? where id_pessoa is not null group by id_pessoa having "
         "count(*)>1) r straight_join ? c using (id_pessoa) set c.id_pessoa=null where c.recno<>r.primeiro",
         tabela, tabela},
        conexao);
    const TSql sinal =
        LeSql({"select 1 from ? where id_pessoa is not null limit 1", tabela}, conexao).Vazio() ? TSql("-") : TSql();
    GravaSql({"update ? set id_pessoa=?(?+recno) where id_pessoa is null", tabela, sinal, NovaIdentidade() / 2},
             conexao);
}

}  // namespace torvic
