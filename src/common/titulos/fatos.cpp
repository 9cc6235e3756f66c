/*
 * Writes and reads the rows of `fatotitulo`, the log of what happened to titles and their slips.
 * This code only inserts rows and never changes one, so a later event is a further row and `recno`
 * gives the order: the queries that want the latest state sort by it downwards and take one row.
 * Titles about to be deleted are noted while their own rows can still be read. The other functions
 * either return facts, or build conditions and subqueries that callers put into statements on
 * `recpag`.
 */
#include "common/titulos/fatos.h"

#include "common/titulos/carimbo.h"
#include "common/titulos/tipo.h"
#include "db/acesso/lotes.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr std::size_t PorComando = 1000;

// The `<=>` lets a null date match a fact without a date, where `=` would match nothing. The
// amount is compared with `=`, so a fact whose `valor` is null never matches.
TSql DoPagamento(qint64 titulo, TFato fato, TData pagamento, TMoeda valor) {
    return {"id_titulo=? and fato=? and data<=>? and valor=?", titulo, LetraDe(fato), pagamento, valor};
}

bool EhDeAtividade(const QString& documento) {
    return documento.startsWith("AT-", Qt::CaseInsensitive);
}

// The rows come oldest first by `recno`, which callers rely on when they take the first one.
// `condicao` brings its own parameters, and the fields below are read by their position in the
// select list.
std::vector<TFatoDeTitulo> LeFatos(const TSql& condicao, std::initializer_list<TFato> quais) {
    QStringList letras;
    for (const TFato fato : quais) letras << LetraDe(fato);
    std::vector<TFatoDeTitulo> fatos;
    for (const TLinha& linha : LeSql({"select id_titulo,fato,id_conta,numero,data,valor,documento from fatotitulo "
                                      "where ? and fato in (?) order by recno",
                                      condicao, letras})) {
        fatos.push_back({.Titulo = linha[0].Inteiro(),
                         .Fato = static_cast<TFato>(linha[1].Texto().at(0).toLatin1()),
                         .Conta = linha[2].Inteiro(),
                         .Numero = linha[3].Texto(),
                         .Data = linha[4].Data(),
                         .Valor = linha[5].Moeda(),
                         .Documento = linha[6].Texto()});
    }
    return fatos;
}

}  // namespace

// The transaction is not used in the body; the parameter obliges a caller to have one.
void AnotaFatos(const TTransacao&, std::span<const TFatoDeTitulo> fatos) {
    GravaEmLotes(fatos, PorComando, [](std::span<const TFatoDeTitulo> lote) {
        std::vector<TSql> linhas;
        linhas.reserve(lote.size());
        for (const TFatoDeTitulo& f : lote)
            linhas.push_back(
                {"(?,?,?,?,?,?,?)", f.Titulo, LetraDe(f.Fato), f.Conta, f.Numero, f.Data, f.Valor, f.Documento});
        // The columns stand in the order in which the tuples above were filled; change both
        // together.
        return TSql{"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor,documento) values ?", linhas};
    });
}

// This copies from the titles' own rows, so it must run before they are deleted. Both tables are
// tried for each batch, and an id found in neither leaves no fact.
void AnotaExclusao(const TTransacaoDeTitulos&, std::span<const qint64> titulos) {
    for (const auto lote : EmLotes(titulos, PorComando)) {
        for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
            GravaSql(
                {"insert into fatotitulo (id_titulo,fato,data,numero,valor,documento) select "
                 "id_titulo,?,curdate(),?,if(tipo in (?),1,null),left(empresa,20) from ? where id_titulo in (?)",
                 LetraDe(TFato::Exclusao), SituacaoSemPagamento, CodigosDaFamilia(TFamiliaTitulo::Receber), tabela,
                 lote});
        }
    }
}

// The subquery names `recpag.id_titulo` of the statement around it, so it works only where
// `recpag` goes by that name. With "valor" it reads `f.valor` of the title's latest such fact, and
// gives null if there is none.
TSql AntesDaDistribuicao(const char* coluna) {
    return {"(select ? from fatotitulo f where f.id_titulo=recpag.id_titulo and fato=? order by f.recno desc limit 1)",
            Identificador("f." + QString(coluna)), LetraDe(TFato::Distribuicao)};
}

std::optional<TFatoDeTitulo> CustodiaDe(qint64 titulo, TData pagamento, TMoeda valor) {
    const TResultado achados =
        LeSql({"select id_conta,numero,documento from fatotitulo where ? order by recno desc limit 1",
               DoPagamento(titulo, TFato::Custodia, pagamento, valor)});
    if (achados.Vazio()) return {};
    return TFatoDeTitulo{.Titulo = titulo,
                         .Fato = TFato::Custodia,
                         .Conta = achados.Valor(0, 0).Inteiro(),
                         .Numero = achados.Valor(0, 1).Texto(),
                         .Data = pagamento,
                         .Valor = valor,
                         .Documento = achados.Valor(0, 2).Texto()};
}

bool EmCustodia(qint64 titulo, TData pagamento, TMoeda valor) {
    return CustodiaDe(titulo, pagamento, valor).has_value();
}

// Any matching fact will do here, not just the latest one.
bool PagoNaDistribuicao(qint64 titulo, TData pagamento, TMoeda valor) {
    return Existe("fatotitulo", DoPagamento(titulo, TFato::Distribuicao, pagamento, valor));
}

TSql DoDocumento(const QString& numero) {
    const TSql deFora{"(select id_titulo from fatotitulo where fato=?)", LetraDe(TFato::DeFora)};
    // Both ids go through `coalesce` because `null not in (...)` is null, which would drop a title
    // without an `id_origem`. A title is left out if it or the one it names came from outside.
    const TSql condicao{"(documento like ? and coalesce(id_titulo,0) not in ? and coalesce(id_origem,0) not in ?)",
                        ComecaCom(numero), deFora, deFora};
    const std::vector<qint64> lancados =
        LeSql({"select id_titulo from fatotitulo where numero=? and id_conta=0 and fato=?", numero,
               LetraDe(TFato::Cobranca)})
            .Inteiros();
    // Titles found by their fact are added whatever their document says now, so one posted for
    // "AT-15" is still found after its document was corrected.
    return lancados.empty() ? condicao : TSql(condicao).Ou({"id_titulo in (?)", lancados});
}

void HerdaDeFora(const TTransacao& transacao, qint64 titulo, const QString& documento, qint64 anterior) {
    if (anterior == 0 || !EhDeAtividade(documento)) return;
    std::vector<TFatoDeTitulo> fatos = LeFatos({"id_titulo=?", anterior}, {TFato::DeFora});
    if (fatos.empty()) return;
    // The oldest fact is reused as a template: title and number are replaced, while the rest, such
    // as the branch in `Documento`, stays as it was.
    fatos.front().Titulo = titulo;
    fatos.front().Numero = documento;
    AnotaFatos(transacao, {fatos.data(), 1});
}

qint64 ExcluidoDaAtividade(const QString& documento, const QString& empresa) {
    if (!EhDeAtividade(documento)) return 0;
    // A deletion at another installation does not tell the company.
    return LeSql({"select f.id_titulo from fatotitulo f join fatotitulo x on x.id_titulo=f.id_titulo and x.fato=? and "
                  "coalesce(x.documento,f.documento)=? where f.numero like ? and f.fato in (?,?) order by x.recno desc "
                  "limit 1",
                  LetraDe(TFato::Exclusao), empresa, ComecaCom(documento.section("-F", 0, 0)), LetraDe(TFato::DeFora),
                  LetraDe(TFato::Cobranca)})
        .Valor()
        .Inteiro();
}

std::vector<qint64> CobradosAntes(qint64 titulo) {
    // `agora` is this title's billing fact, `antes` one with the same number, account and kind,
    // and `fim` the deletion of that other title, which must have a lower `recno` than `agora`.
    return LeSql({"select distinct antes.id_titulo from fatotitulo agora join fatotitulo antes using (numero,id_conta,"
                  "fato) join fatotitulo fim on fim.id_titulo=antes.id_titulo and fim.fato=? and fim.recno<agora.recno "
                  "where agora.id_titulo=? and agora.fato=?",
                  LetraDe(TFato::Exclusao), titulo, LetraDe(TFato::Cobranca)})
        .Inteiros();
}

std::vector<qint64> DivididosAntes(qint64 titulo) {
    return LeSql({"select numero from fatotitulo where id_titulo=? and fato=?", titulo, LetraDe(TFato::Dividido)})
        .Inteiros();
}

QMultiHash<qint64, QString> BoletosEmitidos(const std::vector<qint64>& titulos) {
    QMultiHash<qint64, QString> boletos;
    // Grouping yields a repeated number once, placed by its first fact. QMultiHash returns the
    // last inserted value first, so a title's newest number comes out first.
    for (const TLinha& linha : LeSql({"select id_titulo,numero from fatotitulo where id_titulo in (?) and fato=? group "
                                      "by id_titulo,numero order "
                                      "by min(recno)",
                                      titulos, LetraDe(TFato::Emissao)}))
        boletos.insert(linha[0].Inteiro(), linha[1].Texto());
    return boletos;
}

QMultiHash<qint64, TBoletoComConta> BoletosComConta(const std::vector<qint64>& titulos, const QString& conta) {
    QMultiHash<qint64, TBoletoComConta> boletos;
    for (const TLinha& linha :
         LeSql({"select id_titulo,numero,coalesce(max(clienteconta),'') from fatotitulo e left join conta on "
                "conta.recno=id_conta where id_titulo in (?) and fato in (?,?) and not (select f.fato from fatotitulo "
                "f where f.id_titulo=e.id_titulo and f.numero=e.numero and f.id_conta=e.id_conta and f.fato in (?,?) "
                "order by f.recno desc limit 1)<=>? group by id_titulo,numero order by max(fato=?),min(e.recno)",
                titulos, LetraDe(TFato::Emissao), LetraDe(TFato::Remessa), LetraDe(TFato::Remessa),
                LetraDe(TFato::BaixaDoBanco), LetraDe(TFato::BaixaDoBanco), LetraDe(TFato::Emissao)})) {
        const QString numero = linha[1].Texto(), deQual = linha[2].Texto();
        // A slip whose account is not found has an empty name and is shown without one, like those
        // of `conta`.
        const bool daqui = deQual.isEmpty() || Iguais(deQual, conta);
        boletos.insert(linha[0].Inteiro(), {numero, numero + (daqui ? "" : " da conta " + deQual)});
    }
    return boletos;
}

std::vector<TFatoDeTitulo> FatosDosBoletos(const QStringList& numeros, const std::vector<qint64>& contas,
                                           std::initializer_list<TFato> quais) {
    // With either list empty nothing can match, so no query is made.
    if (numeros.isEmpty() || contas.empty()) return {};
    return LeFatos({"numero in (?) and id_conta in (?)", numeros, contas}, quais);
}

std::vector<TFatoDeTitulo> FatosDoBoleto(const QString& numero, qint64 titulo, std::initializer_list<TFato> quais) {
    return LeFatos({"id_titulo=? and numero=?", titulo, numero}, quais);
}

}  // namespace torvic
