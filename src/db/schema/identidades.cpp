#include "db/schema/identidades.h"

#include <QRandomGenerator>

#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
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
    const char* Vinculo;
    /// Which of the new rows, and which of the titles that were divided or paid at another value.
    TSql Novo;
    TSql Pai;
};

/// Ties the new rows of one table to the titles that a table holds.
void Vincula(const TNovos& novos, const QString& tabela, const TRegraDeVinculo& regra) {
    GravaSql(
        {"update ? novo join ? pai on ? set novo.id_origem=pai.id_titulo,novo.vinculo=? where ? and novo.id_origem is "
         "null and ?",
         Identificador(novos.Tabela), Identificador(tabela), regra.Pai, QString(regra.Vinculo), novos.Condicao(),
         regra.Novo});
}

/// A row knows its title only by text: the group's reference, or else the title's document with "-D" at its end.
std::vector<TRegraDeVinculo> Regras() {
    const TSql parte = "novo.tipolancamento='DISTRIBUIDO'";
    const TSql rateada = parte + " and novo.documentoauxiliar<>'' and novo.documentoauxiliar not like 'DT%'";
    const TSql doGrupo = "pai.documentoauxiliar=novo.documentoauxiliar and pai.tipolancamento='DISTRIBUIDOR'";
    // The coalesce keeps the server off the index of the parties: one of them may have most of the rows.
    const TSql daMesmaPessoa = " and coalesce(pai.cliente,'')=coalesce(novo.cliente,'')";
    const TSql noMesmoDia = " and pai.datavencimento<=>novo.datavencimento";
    const TSql semGrupo = " and coalesce(novo.documentoauxiliar,'')='' and novo.documento like '%-D'";
    const TSql pagoComDiferenca =
        "pai.documento=left(novo.documento,char_length(novo.documento)-2) and pai.valorreal>0 and "
        "pai.valorreal<>pai.valorprevisto" +
        daMesmaPessoa;
    const TSql dividido = pagoComDiferenca + noMesmoDia + " and pai.tipolancamento='DISTRIBUIDOR'";
    // Found by kind and due date: most of the titles, and most of a party's, may have no document.
    const TSql semDocumento =
        "novo.documento='-D' and coalesce(pai.documento,'')='' and pai.datavencimento=novo.datavencimento and "
        "pai.valorreal>0 and pai.valorreal<>pai.valorprevisto and pai.tipolancamento='DISTRIBUIDOR'" +
        daMesmaPessoa;
    std::vector<TRegraDeVinculo> regras{
        // Several titles may bear one service order's reference: first the one whose party and due date a row shares.
        {"R", rateada, doGrupo + daMesmaPessoa + noMesmoDia},
        {"R", rateada, doGrupo},
    };
    for (const auto& [pai, doMesmoTipo] :
         {std::pair<TSql, TSql>{dividido, ""}, {semDocumento, " and pai.tipo=novo.tipo"}}) {
        regras.push_back({"D", parte + semGrupo, pai + doMesmoTipo});
        // Posted among the payables: a discount, or an excess that was paid back.
        regras.push_back(
            {"D", "novo.tipo='3'" + semGrupo, pai + " and pai.tipo='4' and pai.valorreal<pai.valorprevisto"});
        regras.push_back({"T", "novo.tipo='3'" + semGrupo, pai + " and pai.tipo='4'"});
    }
    regras.push_back({"S", "not " + parte + semGrupo, pagoComDiferenca + " and pai.empresa<=>novo.empresa"});
    return regras;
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
    for (const TRegraDeVinculo& regra : Regras()) {
        // The archive of agreements holds no such rows. A title's own table comes first.
        for (const auto& [novos, outra] : {std::pair(todos[0], Tabelas[1]), std::pair(todos[1], Tabelas[0])}) {
            Vincula(novos, novos.Tabela, regra);
            Vincula(novos, outra, regra);
        }
    }
    for (const TNovos& novos : {todos[0], todos[1]}) {
        VinculaLancamentosDoBanco(novos.Tabela, novos.Condicao());
        VinculaComissoes(novos);
    }
    IdentificaBordero();
    transacao.Confirma();
}

void VinculaTitulosDe(const QString& tabela) {
    const TNovos novos = Identifica(tabela);
    for (const TRegraDeVinculo& regra : Regras()) Vincula(novos, tabela, regra);
    VinculaLancamentosDoBanco(tabela, novos.Condicao());
}

void VinculaLancamentosAntigos() {
    for (const QString& tabela : {Tabelas[0], Tabelas[1]}) VinculaLancamentosDoBanco(tabela, "id_titulo<0");
}

}  // namespace torvic
