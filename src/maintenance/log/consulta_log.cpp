/*
 * Reads the activity log, which is spread over one table per month, as if it were a single table.
 * EventosDoLog finds the monthly tables that meet the period, brings each to the same columns,
 * applies the filter inside each select and joins them with union all before ordering. Every row
 * carries the name of its table, which DetalheDoEvento needs to fetch the long text of one event
 * later. The list of operations for the filter is built separately.
 */
#include "maintenance/log/consulta_log.h"

#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "platform/sql/condicoes.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// A union matches columns by position, so all the selects take their columns from this one list.
const QStringList ColunasListadas = {"empresa", "sistema", "data", "operacao", "usuario", "recno"};

TSql Condicao(const TFiltroLog& filtro) {
    // Both ends of the period are included.
    TSql condicao{"data>=? and data<=?", filtro.Inicio, filtro.Fim};
    for (const auto& [coluna, valor] : {std::pair{"operacao", filtro.Operacao},
                                        {"usuario", filtro.Usuario},
                                        {"empresa", filtro.Empresa},
                                        {"sistema", filtro.Sistema}}) {
        if (!valor.isEmpty()) condicao.E(NomeComo(Identificador(coluna), ComecaCom(valor)));
    }
    // As a blob it would match neither the other case nor any accented letter.
    if (!filtro.Texto.isEmpty()) condicao.E(NomeComo("convert(detalhe using latin1)", Contem(filtro.Texto)));
    return condicao;
}

/// The columns of each monthly table that the period touches.
QMap<QString, QStringList> TabelasDoPeriodo(const TFiltroLog& filtro) {
    QMap<QString, QStringList> tabelas;
    // Each "_" in the like stands for any one character, so the regexp does the real check: two
    // digits of month from 01 to 12, then four of year.
    for (const TLinha& linha : LeSql("select lower(table_name),lower(column_name) from information_schema.columns "
                                     "where table_schema=database() and table_name like 'lg______' "
                                     "and table_name regexp '^lg(0[1-9]|1[0-2])[0-9]{4}$'")) {
        const QString tabela = linha[0].Texto();
        // For lg032024 the last four characters give 2024 and the two after "lg" give 3, hence 1
        // March 2024.
        const TData mes{tabela.right(4).toInt(), tabela.mid(2, 2).toInt(), 1};
        // The month must end after the period starts and start before the period ends. From
        // 31/03/2024 to 02/04/2024 at noon, lg032024 and lg042024 stay, while lg022024 fails the
        // first test and lg052024 the second.
        if (mes.MaisMeses(1) > filtro.Inicio.Data && TDataHora{mes, {}} < filtro.Fim)
            tabelas[tabela] << linha[1].Texto();
    }
    return tabelas;
}

/// The table in the standard layout. An older one has the columns in another order, or lacks some.
TSql NoLeiautePadrao(const QString& tabela, const QStringList& presentes) {
    std::vector<TSql> colunas;
    // The detail is included even when it is not listed, because Condicao may search it.
    for (const QString& coluna : ColunasListadas + QStringList{"detalhe"}) {
        // A missing column becomes null under its own name, so the filter can still mention it. A
        // condition on it is then not true, and that table gives no rows.
        colunas.push_back(presentes.contains(coluna) ? Identificador(coluna)
                                                     : TSql{"null as ?", Identificador(coluna)});
    }
    return {"(select ? from ?) mes", colunas, Identificador(tabela)};
}

}  // namespace

QString TFiltroLog::Descricao() const {
    const auto minuto = [](TDataHora momento) { return FormataData("dd/mm/yyyy hh:nn", momento); };
    const std::pair<const char*, QString> partes[] = {
        {"Operação=", Operacao}, {"Usuário=", Usuario},      {"Empresa=", Empresa},  {"Texto=", Texto},
        {"Sistema=", Sistema},   {"Data>=", minuto(Inicio)}, {"Data<=", minuto(Fim)}};
    QString descricao;
    for (const auto& [nome, valor] : partes) {
        // Empty parts are left out, as they are from the condition.
        if (!valor.isEmpty()) descricao += QString("(%1%2)").arg(nome, valor);
    }
    return descricao;
}

TResultado EventosDoLog(const TFiltroLog& filtro, const TOrdemLog& ordem, bool comDetalhe) {
    const TSql colunas = Identificadores(comDetalhe ? ColunasListadas + QStringList{"detalhe"} : ColunasListadas);
    const QMap<QString, QStringList> tabelas = TabelasDoPeriodo(filtro);
    std::vector<TSql> meses;
    // The keys come sorted as text, with lg012024 before lg122023. That does no harm, since the
    // order by below sorts the whole union.
    for (const QString& tabela : tabelas.keys()) {
        meses.push_back({"select ?,convert(? using latin1) as tabela from ? where ?", colunas, tabela,
                         NoLeiautePadrao(tabela, tabelas[tabela]), Condicao(filtro)});
    }
    // With no monthly table there is nothing to join, but the caller still gets a result with the
    // usual columns and no rows. The table named here only serves as a source, since every column
    // is given as null.
    if (meses.empty()) {
        return LeSql(
            {"select ?,'' as tabela from ? limit 0", colunas, NoLeiautePadrao("information_schema.engines", {})});
    }
    const TSql sentido = ordem.Decrescente ? TSql("desc") : TSql("asc");
    // Events with the same value in the chosen column follow their recno, in the same direction.
    TSql sql{"? order by ? ?,recno ?", TSql::Junta(meses, " union all "), Identificador(ordem.Coluna), sentido,
             sentido};
    if (ordem.Limite > 0) sql += {" limit ?", ordem.Limite};
    return LeSql(sql);
}

QString DetalheDoEvento(const QString& tabela, qint64 recno) {
    // Takes all the columns because an older table may lack detalhe, and naming it would make the
    // statement fail. In that case the text is empty.
    const TLinha evento = LeSql({"select * from ? where recno=?", Identificador(tabela), recno}).Primeira();
    return evento.Tem("detalhe") ? evento["detalhe"].Texto() : QString();
}

QStringList OperacoesDoLog() {
    QStringList nomes = QString::fromUtf8(LeArquivo(":/maintenance/log/operacoes.txt")).split('\n', Qt::SkipEmptyParts);
    // The table of the log, or this column in it, may not exist yet; then only the names from the
    // resource are offered.
    if (ColunaExiste(TcDb->Rede, NomeTabelaLog(), "operacao")) {
        nomes << LeSql({"select distinct operacao from ? where operacao<>''", Identificador(NomeTabelaLog())}).Textos();
    }
    QMap<QString, QString> ordenados;
    for (const QString& nome : nomes) {
        // Names that ParaBusca makes equal count as one, and the first spelling stays, so the
        // resource wins over what was logged. The map also sorts by that key.
        if (!ordenados.contains(ParaBusca(nome))) ordenados[ParaBusca(nome)] = nome;
    }
    return ordenados.values();
}

}  // namespace torvic
