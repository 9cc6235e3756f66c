/*
 * Turns archives of MyISAM files into tables of the staging database, with the quarantine server
 * in between. Extrai first unpacks the files of all the tables into the Entrada folder. Each table
 * then goes alone through TMontagem, which checks its type, condition and columns, has the
 * quarantine write a second table in Saida from its text and rows, and moves that one's files to
 * the staging folder, where the real server may convert it. The first refusal ends the run, and
 * any exception also discards the quarantine.
 */
#include "maintenance/myisam/montagem.h"

#include <QFileInfo>
#include <QHash>
#include <QScopeGuard>
#include <QScopedValueRollback>

#include "db/acesso/tabelas.h"
#include "db/schema/catalogo.h"
#include "db/schema/maquina.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TQuarentena::TBanco;

constexpr qint64 Megabyte = 1 << 20;

// Entries are looked up by their whole name in lower case, so `prefixo` must come in lower case.
// With the prefix "a_" and the table "cliente", "A_Cliente.myd" is found as "a_cliente.myd" and
// goes to disk as "cliente.MYD".
void Extrai(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas, const QString& prefixo) {
    QStringList esperados;
    QHash<QString, QString> nomeNoDisco;
    for (const QString& tabela : tabelas) {
        for (const QString& extensao : ExtensoesMyIsam) {
            esperados << tabela + extensao;
            nomeNoDisco[prefixo + esperados.last().toLower()] = esperados.last();
        }
    }
    const auto nomeLocal = [&](const QString& nome) { return nomeNoDisco.value(nome.toLower()); };
    QStringList extraidos;
    for (const QString& zip : zips) {
        provisorio.ExigeCondicoes(BytesAExtrair(zip, nomeLocal));
        QStringList deste = ExtraiZip(zip, provisorio.Quarentena().Pasta(Entrada), nomeLocal);
        // Two entries of one archive can map to the same name on disk, with nothing to tell which
        // is right. This is counted per archive, because a later archive may replace files of an
        // earlier one.
        if (deste.removeDuplicates() > 0) throw TArquivoRecusado("há mais de uma cópia da mesma tabela");
        extraidos += deste;
    }
    for (const QString& esperado : esperados) {
        if (!extraidos.contains(esperado)) throw TArquivoRecusado("falta o arquivo " + prefixo + esperado);
    }
}

/// One extracted table, on its way through the quarantine.
class TMontagem {
public:
    /// With no `motor` it stays in MyISAM.
    TMontagem(TBancoProvisorio& provisorio, const QString& tabela, const QString& motor)
        : provisorio_(provisorio), quarentena_(provisorio.Quarentena()), tabela_(tabela), motor_(motor) {}

    void Executa() {
        const qint64 megabytes = (Bytes(".MYD") + Bytes(".MYI")) / Megabyte;
        // Only whole megabytes count: with the usual 30 seconds, 500 MB of data and index give
        // each statement 1030, and less than 1 MB adds nothing. The rollback keeps the next table
        // from inheriting the longer limit.
        const QScopedValueRollback prazo(quarentena_.Prazo, quarentena_.Prazo + std::chrono::seconds(2 * megabytes));
        const TValor tipo = DoDicionario("concat(table_type, ' ', engine)", "tables").Valor();
        if (tipo.Texto() != "BASE TABLE MyISAM") throw TArquivoRecusado(tabela_ + " não é uma tabela MyISAM");

        // The thorough check of a large table keeps one core busy for as long as all the rest keeps another.
        const bool grande = Bytes(".MYD") >= Megabyte;
        Confere(grande ? TSql("fast") : TSql("extended"));
        ConfereIdentidade();
        const QString definicao = quarentena_.Executa(Entrada, {"show create table ?", nome_})[0][1].Texto();
        // The check occupies the Entrada connection from another thread, so Entrega may use only
        // Saida; that is why the definition is fetched beforehand. A large table may already be in
        // the staging database when its check fails, and the exception is what tells the caller.
        grande ? Confere("extended", [&] { Entrega(definicao); }) : Entrega(definicao);
        quarentena_.Executa(Entrada, {"drop table ?", nome_});
    }

private:
    qint64 Bytes(const QString& extensao) const {
        return QFileInfo(quarentena_.Pasta(Entrada) + '/' + tabela_ + extensao).size();
    }

    TResultado DoDicionario(const TSql& colunas, const TSql& visao, const TSql& banco = "table_schema") {
        return quarentena_.Executa(Entrada, {"select ? from information_schema.? where ?=database() and table_name=?",
                                             colunas, visao, banco, tabela_});
    }

    void Confere(const TSql& rigor, const std::function<void()>& enquanto = {}) {
        const QString defeito = DefeitoEm(quarentena_.Executa(Entrada, {"check table ? ?", nome_, rigor}, enquanto));
        if (!defeito.isEmpty()) throw TArquivoRecusado("a tabela " + tabela_ + " está danificada (" + defeito + ')');
    }

    // The table's text is later run word for word in Saida, so a formula or constraint would come
    // along with it. `recno` is kept out of the comparison: it is demanded of every table and
    // tells nothing about this one.
    void ConfereIdentidade() {
        bool temChave = false;
        bool temFormula = !DoDicionario("1", "check_constraints", "constraint_schema").Vazio();
        QStringList colunas;
        for (const TLinha& coluna : DoDicionario("lower(column_name), column_key, is_generated", "columns")) {
            temFormula |= coluna[2].Texto() != "NEVER";
            if (coluna[0].Texto() == "recno") {
                temChave = coluna[1].Texto() == "PRI";
            } else {
                colunas << coluna[0].Texto();
            }
        }
        if (!temChave) throw TArquivoRecusado("a tabela não tem a chave recno");
        if (temFormula) throw TArquivoRecusado("a tabela tem campos calculados ou restrições próprias");
        if (!ColunasConhecidas(colunas)) throw TArquivoRecusado("os campos não são os da tabela " + tabela_);
    }

    /// Whether at least half are declared for this name or are in the real table, which may have some that the program
    /// no longer declares. Of a name known in neither way there is nothing to compare.
    bool ColunasConhecidas(QStringList colunas) {
        const qsizetype toleradas = colunas.size() / 2;
        // Both calls strike names off the same list, so the second adds to what the first
        // recognised, while the tolerance stays that of the full list. Of 10 columns, 5 may be
        // unknown: 4 declared leave 6, which is too many, but 2 more found in the real table leave
        // 4, which passes.
        const auto bastam = [&](const auto& conhecidas) {
            for (const auto& coluna : conhecidas) colunas.removeOne(coluna.Nome.toLower());
            return colunas.size() <= toleradas;
        };
        const TTabelaCatalogo* declarada = DeclaracaoDeQualquerEstacao(tabela_);
        if (declarada && bastam(declarada->Colunas)) return true;
        const std::vector<TColunaDaTabela> reais = ColunasDaTabela(provisorio_.Conexao(), tabela_);
        return bastam(reais) || (!declarada && reais.empty());
    }

    /// Damage that no check sees does not outlive a copy made from the table's text and rows.
    void Entrega(const QString& definicao) {
        quarentena_.Executa(Saida, TSql::DeTextoConfiavel(definicao));
        // The conversion builds its own indexes, so filling the non-unique ones here would be
        // wasted work. A table that stays in MyISAM needs them complete.
        if (!motor_.isEmpty()) quarentena_.Executa(Saida, {"alter table ? disable keys", nome_});
        quarentena_.Executa(Saida, {"insert into ? select * from entrada.?", nome_, nome_});
        // Makes the server write out and close the table, whose files are about to be moved away
        // from it.
        quarentena_.Executa(Saida, {"flush tables ?", nome_});
        for (const QString& extensao : ExtensoesMyIsam) {
            const QString arquivo = '/' + tabela_ + extensao;
            if (!QFile::rename(quarentena_.Pasta(Saida) + arquivo, provisorio_.Pasta() + arquivo))
                throw Erro("Não foi possível gravar o arquivo " + provisorio_.Pasta() + arquivo + '.');
        }
        motor_.isEmpty() ? Firma() : Converte();
    }

    /// The quarantine leaves its writes to the system's cache, which a power cut loses.
    void Firma() const {
        for (const QString& extensao : ExtensoesMyIsam) ForcaGravacao(provisorio_.Pasta() + '/' + tabela_ + extensao);
    }

    void Converte() {
        try {
            provisorio_.Executa(
                {"alter table ? engine=?, row_format=default", provisorio_.Tabela(tabela_), Identificador(motor_)});
        } catch (const TErroSql& erro) {
            // What is not the table's fault goes on unchanged. Otherwise the session and the disk
            // are looked at once more, as their trouble can show up as some other error, and only
            // then is the table blamed.
            if (!CulpaDaTabela(erro)) throw;
            provisorio_.ExigeCondicoes();
            throw TArquivoRecusado(erro.Retorno());
        }
    }

    TBancoProvisorio& provisorio_;
    TQuarentena& quarentena_;
    const QString tabela_;
    const QString motor_;
    const TSql nome_ = Identificador(tabela_);
};

void Monta(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas, const QString& prefixo,
           const QString& motor) {
    // A server that has met a bad file is not trusted with the next.
    auto descarta = qScopeGuard([&] { provisorio.DescartaQuarentena(); });
    try {
        Extrai(provisorio, zips, tabelas, prefixo);
    } catch (const TErroZip& erro) {
        throw TArquivoRecusado(erro.what());
    }
    for (const QString& tabela : tabelas) TMontagem(provisorio, tabela, motor).Executa();
    // Reached only when every table has passed; the same server then serves the next call.
    descarta.dismiss();
}

}  // namespace

void MontaTabelas(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas,
                  const QString& prefixo) {
    Monta(provisorio, zips, tabelas, prefixo, {});
}

void MontaEConverte(TBancoProvisorio& provisorio, const QStringList& zips, const QString& tabela,
                    const QString& motor) {
    Monta(provisorio, zips, {tabela}, {}, motor);
}

}  // namespace torvic
