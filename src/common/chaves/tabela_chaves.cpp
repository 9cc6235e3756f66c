/*
 * Compares the rows of a key table with its definitions and writes the difference. `Semeia` and
 * `Sincroniza` each open a transaction and take a named lock before they read, so two workstations
 * cannot both find a key missing and insert it twice. Reads and updates pass through `Escopo`,
 * which narrows them to one user when `IdVendedor` is set. Names are compared in lower case when
 * looking for missing keys.
 */
#include "common/chaves/tabela_chaves.h"

#include <QSet>
#include <algorithm>

#include "db/acesso/comandos.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

TSql Escopo(const TTabelaChaves& chaves) {
    return chaves.IdVendedor ? TSql{"id_vendedor=?", *chaves.IdVendedor} : TSql("true");
}

TResultado Le(const TTabelaChaves& chaves, const TSql& colunas) {
    // The order matters to `Rotula`, which keeps the first row of a repeated key, hence the one
    // with the lowest `recno`.
    return LeSql({"select ? from ? where ? order by recno", colunas, Identificador(chaves.Tabela), Escopo(chaves)},
                 chaves.Conexao);
}

void Altera(const TTabelaChaves& chaves, const TSql& atribuicoes, const TSql& condicao = {}) {
    GravaSql({"update ? set ? where ?", Identificador(chaves.Tabela), atribuicoes, Escopo(chaves).E(condicao)},
             chaves.Conexao);
}

QString NomeDaTrava(const TTabelaChaves& chaves) {
    // User 7 locks "vensenblob7", so syncs of different users do not wait for each other, while a
    // switch table has one lock under its plain name.
    return chaves.Tabela + (chaves.IdVendedor ? QString::number(*chaves.IdVendedor) : QString());
}

QSet<QString> Nomes(const TResultado& linhas) {
    QSet<QString> nomes;
    for (const TLinha& linha : linhas) nomes.insert(linha["nome"].Texto().toLower());
    return nomes;
}

// `coluna` is one more column to fill, whose value `valor` gives for each new row.
void IncluiAusentes(const TTabelaChaves& chaves, const std::vector<TDefinicao>& definicoes, TData data,
                    const TSql& coluna, const std::function<TValor(const TDefinicao&)>& valor) {
    QSet<QString> presentes = Nomes(Le(chaves, "nome"));
    std::vector<TSql> linhas;
    for (const TDefinicao& d : definicoes) {
        if (d.Nome.isEmpty() || presentes.contains(d.Nome.toLower())) continue;
        // Noted at once, so a name that comes twice in `definicoes`, even in another case, is
        // inserted once, with the status of its first line.
        presentes.insert(d.Nome.toLower());
        // The ninth value belongs to the column named in the insert below. For rights it is the
        // user, and `valor` is not called; both places test `IdVendedor` and must stay in step.
        linhas.push_back({"(?,?,?,?,?,?,?,?,?)", d.Nome, d.Principal, d.Secundario, d.Terciario, d.Quaternario,
                          d.Mobile, d.Ligada ? "T" : "F", data,
                          chaves.IdVendedor ? TValor(*chaves.IdVendedor) : valor(d)});
    }
    if (linhas.empty()) return;
    GravaSql({"insert into ? (nome,principal,secundario,terciario,quaternario,mobile,status,data,?) values ?",
              Identificador(chaves.Tabela), chaves.IdVendedor ? TSql("id_vendedor") : coluna, linhas},
             chaves.Conexao);
}

bool MesmosRotulos(const TLinha& linha, const TDefinicao& d) {
    // The comparison minds upper and lower case, so a label that changed in case alone is
    // rewritten. The mobile code is left to the caller, as `SegueMobile` decides about it.
    return linha["principal"].Texto() == d.Principal && linha["secundario"].Texto() == d.Secundario &&
           linha["terciario"].Texto() == d.Terciario && linha["quaternario"].Texto() == d.Quaternario;
}

// Returns the rows whose key is no longer defined, or repeats an earlier row's.
std::vector<qint64> Rotula(const TTabelaChaves& chaves) {
    std::vector<qint64> sobras;
    // Holds definitions and not names: two rows that `Busca` leads to the same definition count as
    // a repetition, however their names are written.
    QSet<const TDefinicao*> vistas;
    for (const TLinha& linha : Le(chaves, "recno,nome,principal,secundario,terciario,quaternario,mobile")) {
        const TDefinicao* d = chaves.Definicoes.Busca(linha["nome"].Texto());
        if (!d || vistas.contains(d)) {
            sobras.push_back(linha["recno"].Inteiro());
            continue;
        }
        vistas.insert(d);
        // Without `SegueMobile` a differing mobile code alone changes nothing, but it is still
        // written along when a label differs. The status is not among the columns set, so the
        // user's choice survives.
        if (MesmosRotulos(linha, *d) && (!chaves.SegueMobile || linha["mobile"].Texto() == d->Mobile)) continue;
        Altera(chaves,
               {"principal=?,secundario=?,terciario=?,quaternario=?,mobile=?", d->Principal, d->Secundario,
                d->Terciario, d->Quaternario, d->Mobile},
               {"recno=?", linha["recno"]});
    }
    return sobras;
}

}  // namespace

bool TTabelaChaves::Vazia() const {
    return LeSql(SelecaoDeExistencia(Tabela, Escopo(*this)), Conexao).Vazio();
}

bool TTabelaChaves::Pendente() const {
    const TResultado linhas = Le(*this, "nome,data");
    for (const TLinha& linha : linhas)
        if (linha["data"].Data() < DataDefinicao) return true;
    // Rows whose key is no longer defined do not make the table due by themselves; they go with
    // the next sync.
    const QSet<QString> presentes = Nomes(linhas);
    return std::ranges::any_of(Definicoes.Todas(),
                               [&](const auto& d) { return !presentes.contains(d.Nome.toLower()); });
}

void TTabelaChaves::Semeia(const std::vector<TDefinicao>& linhas, bool datadas) const {
    TTransacao transacao(Conexao);
    transacao.TravaAteOFim(NomeDaTrava(*this));
    IncluiAusentes(*this, linhas, datadas ? DataDefinicao : TData(), "configuracao",
                   [](const TDefinicao& d) { return d.Linha; });
    // A row has its `recno` only once inserted, so the number is filled in afterwards, and just
    // where it is null or 0, to keep numbers already given.
    Altera(*this, "id_cfblob=recno", "coalesce(id_cfblob,0)=0");
    transacao.Confirma();
}

void TTabelaChaves::Sincroniza() const {
    TTransacao transacao(Conexao);
    transacao.TravaAteOFim(NomeDaTrava(*this));
    const std::vector<qint64> sobras = Rotula(*this);
    // Numbers for new switches go on from the highest: with 41 in the table, two missing keys get
    // 42 and 43. For rights the counter stays unused.
    qint64 numero = LeSql({"select max(id_cfblob) from ?", Identificador(Tabela)}, Conexao).Valor().Inteiro();
    IncluiAusentes(*this, Definicoes.Todas(), {}, "id_cfblob", [&](const TDefinicao&) { return ++numero; });
    // No defined key loses its row here, as a leftover is either undefined or repeats a row that
    // stays. The test avoids a delete with an empty list.
    if (!sobras.empty()) GravaSql({"delete from ? where recno in (?)", Identificador(Tabela), sobras}, Conexao);
    // Rights rows were inserted without `id_cfblob`, their extra column being the user, so they
    // take their number from `recno`.
    if (IdVendedor) Altera(*this, "id_cfblob=recno");
    // Last, so that a sync that is cut short on an engine without transactions is still due.
    Altera(*this, {"testado='S',data=?", DataDefinicao});
    transacao.Confirma();
}

}  // namespace torvic
