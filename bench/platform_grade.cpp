// 100,000 rows of 38 columns: the bare client library against a dataset shown in a grid.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <mysql.h>

#include <QScrollBar>

#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "support/servidor.h"

namespace torvic {
namespace {

/// A table like that of the titles: texts, amounts, dates and many blanks.
TConexao& Banco() {
    static TConexao conexao(BancoDeTeste());
    if (conexao.Conectada()) return conexao;
    const char* tipos[] = {"varchar(40)", "double", "date", "varchar(15)", "int"};
    const char* valores[] = {"concat('CLIENTE NÚMERO ', seq)", "seq * 1.25", "'2024-01-01' + interval seq % 900 day",
                             "if(seq % 3, null, 'NORMAL')", "seq % 977"};
    QString colunas, selecao;
    for (int i = 0; i < 37; ++i) {
        colunas += QString(", c%1 %2").arg(i).arg(tipos[i % 5]);
        selecao += QString(", ") + valores[i % 5];
    }
    conexao.Executa(
        TSql::DeTextoConfiavel("create table titulo (recno int primary key" + colunas + ") charset latin1"));
    conexao.Executa(TSql::DeTextoConfiavel("insert into titulo select seq" + selecao + " from seq_1_to_100000"));
    return conexao;
}

double MegabytesEmUso() {
    const auto memoria = mallinfo2();
    return static_cast<double>(memoria.uordblks + memoria.hblkhd) / (1 << 20);
}

struct TTela : TForm {
    TTela() : TForm("Títulos") {
        Monta({Grade});
        DefineTamanho(1366, 730);
        show();
        AtualizaTela();
    }

    TDataset Dados;
    TGrade* Grade = new TGrade(Dados);
};

void ClientLibrary(benchmark::State& estado) {
    const TParametrosConexao& banco = Banco().Parametros;
    MYSQL* mysql = mysql_init(nullptr);
    mysql_options(mysql, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    if (!mysql_real_connect(mysql, nullptr, "root", qUtf8Printable(banco.Senha), qUtf8Printable(banco.Banco), 0,
                            qUtf8Printable(banco.Socket), 0)) {
        return estado.SkipWithError(mysql_error(mysql));
    }
    for (auto _ : estado) {
        const double antes = MegabytesEmUso();
        mysql_query(mysql, "select * from titulo");
        MYSQL_RES* linhas = mysql_store_result(mysql);
        estado.counters["MB"] = MegabytesEmUso() - antes;
        mysql_free_result(linhas);
    }
    mysql_close(mysql);
}

void DatasetInGrid(benchmark::State& estado) {
    TConexao& conexao = Banco();
    TTela tela;
    for (auto _ : estado) {
        const double antes = MegabytesEmUso();
        tela.Dados.Abre(conexao, TSelecao{.Tabela = "titulo"});
        tela.repaint();
        estado.counters["MB"] = MegabytesEmUso() - antes;
        tela.Dados.Fecha();
    }
}

void ScrollOnePage(benchmark::State& estado) {
    TTela tela;
    tela.Dados.Abre(Banco(), TSelecao{.Tabela = "titulo"});
    QScrollBar* barra = tela.Grade->verticalScrollBar();
    for (auto _ : estado) {
        barra->setValue((barra->value() + 997) % barra->maximum());
        tela.Grade->viewport()->repaint();
    }
}

BENCHMARK(ClientLibrary)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
BENCHMARK(DatasetInGrid)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
BENCHMARK(ScrollOnePage)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
