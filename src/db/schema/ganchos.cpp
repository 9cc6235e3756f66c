#include "db/schema/ganchos.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QRegularExpression>

#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/log.h"
#include "db/schema/boletos_antigos.h"
#include "db/schema/formas.h"
#include "db/schema/identidades.h"
#include "db/schema/reparos.h"
#include "db/schema/tabela_catalogo.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

TSql TabelaDe(const TChamadaGancho& chamada) {
    return Identificador(chamada.Tabela.NomeGravado());
}

void SoDigitos(const TChamadaGancho& chamada) {
    const TSql coluna = Identificador(chamada.Argumentos.value(0));
    chamada.Conexao.Executa({"update ? set ?=regexp_replace(?, '[^0-9]', '') where ? regexp ?", TabelaDe(chamada),
                             coluna, coluna, coluna, R"([() /\\.-])"});
}

/// The titles' two tables share one range of ids; either may be missing, or too old to have the column.
QStringList TabelasDeTitulos(TConexao& conexao) {
    QStringList tabelas = {"recpag", "hstconta"};
    tabelas.removeIf([&](const QString& tabela) { return !ColunaExiste(conexao, tabela, "id_recpag"); });
    return tabelas;
}

void NumeraDepoisDoMaiorId(const TChamadaGancho& chamada, const TSql& semId) {
    qint64 maior = 0;
    for (const QString& tabela : TabelasDeTitulos(chamada.Conexao))
        maior =
            std::max(maior, chamada.Conexao.Valor({"select max(id_recpag) from ?", Identificador(tabela)}).Inteiro());
    NumeraLinhas(chamada.Conexao, chamada.Tabela.Nome, "id_recpag", semId, maior);
}

/// A title without id takes its `recno` when no title of either table has that id, else the next free one.
void IdentificaTitulos(const TChamadaGancho& chamada) {
    const TSql semId = "(id_recpag is null or id_recpag=0)";
    TSql livre = semId;
    for (const QString& tabela : TabelasDeTitulos(chamada.Conexao))
        livre.E({"not exists (select 1 from ? outro where outro.id_recpag=recpag.recno)", Identificador(tabela)});
    chamada.Conexao.Executa({"update recpag set id_recpag=recno where ?", livre});
    NumeraDepoisDoMaiorId(chamada, semId);
}

void IdentificaHistorico(const TChamadaGancho& chamada) {
    NumeraDepoisDoMaiorId(chamada, "id_recpag is null");
}

/// The company just seeded becomes this workstation's.
void AdotaEmpresaInicial(const TChamadaGancho&) {
    TcDb->Local.Executa({"update ? set empresalocal='Empresa'", Identificador(Variaveis.NomeConfigGrl())});
}

/// Whoever is registered from now on has his identity at once, whatever program does it: a branch that is opened in a
/// copy of the folder knows him by it.
void DaIdentidades(const TChamadaGancho& chamada) {
    const QString tabela = chamada.Tabela.NomeGravado();
    IdentificaPessoas(chamada.Conexao, tabela);
    const bool jaDa = !chamada.Conexao
                           .Consulta({"select 1 from information_schema.columns where table_schema=database() and "
                                      "table_name=? and column_name='id_pessoa' and column_default like '%uuid%'",
                                      tabela})
                           .Vazio();
    if (jaDa) return;
    chamada.Conexao.Executa(
        {"alter table ? alter column id_pessoa set default (conv(left(md5(uuid()),15),16,10))", TabelaDe(chamada)});
}

/// Each argument is a column that, where null, takes the global switch of the same name.
void HerdaChavesGlobais(const TChamadaGancho& chamada) {
    for (const QString& chave : chamada.Argumentos) {
        const TSql coluna = Identificador(chave);
        chamada.Conexao.Executa(
            {"update ? set ?=if(exists(select 1 from cfblob where nome=? and status='T'), 'T', 'F') where ? is null",
             TabelaDe(chamada), coluna, chave, coluna});
    }
}

/// Drops the table's forerunner, which had no workstation code and lived at "local" or "rede".
void ApagaSemCodigo(const TChamadaGancho& chamada) {
    TConexao& conexao = chamada.Argumentos.value(0) == "local" ? TcDb->Local : TcDb->Rede;
    conexao.Executa({"drop table if exists ?", Identificador(chamada.Tabela.Nome)});
}

void SincronizaChavesRede(const TChamadaGancho&) {
    Navegacao.SincronizaChavesDaRede();
}

void SincronizaChavesLocais(const TChamadaGancho&) {
    Navegacao.SincronizaChavesDaMaquina();
}

/// A script that fails leaves the table empty, so that the next pass tries it again.
void Script(const TChamadaGancho& chamada) {
    static const QRegularExpression comando(R"((?:[^;'"]++|'(?:[^'\\]++|\\.)*+'|"(?:[^"\\]++|\\.)*+"|['"])++)",
                                            QRegularExpression::DotMatchesEverythingOption);
    const QString texto = LeLinhas(CaminhoPrograma(chamada.Argumentos.value(0))).join('\n');
    try {
        TTransacao transacao(chamada.Conexao);
        for (auto achados = comando.globalMatch(texto); achados.hasNext();) {
            const QString sql = achados.next().captured().trimmed();
            if (!sql.isEmpty()) chamada.Conexao.Executa(TSql::DeTextoConfiavel(sql));
        }
        transacao.Confirma();
    } catch (const TErroSql& erro) {
        // The script is optional, so a bad one must not keep the version from being stamped.
        RegistraFalhaDeEstrutura(chamada.Tabela.Nome, erro);
    }
}

QByteArray DesenhoDeDente() {
    QImage imagem(23, 35, QImage::Format_RGB32);
    imagem.fill(Qt::white);
    QPainterPath dente({11.5, 4});
    dente.cubicTo(-1, -3, 0, 12, 4, 18);
    dente.cubicTo(4, 38, 9, 36, 11.5, 21);
    dente.cubicTo(14, 36, 19, 38, 19, 18);
    dente.cubicTo(23, 12, 24, -3, 11.5, 4);
    QPainter pintor(&imagem);
    pintor.setRenderHint(QPainter::Antialiasing);
    pintor.drawPath(dente);
    pintor.end();
    QBuffer png;
    imagem.save(&png, "PNG");
    return png.data();
}

/// Gives the rows just seeded the picture of a tooth.
void SimboloDental(const TChamadaGancho& chamada) {
    chamada.Conexao.Executa({"update ? set simbolo=?", TabelaDe(chamada), DesenhoDeDente()});
}

}  // namespace

TGancho ProcuraGancho(const QString& nome) {
    static const QHash<QString, TGancho> ganchos = {
        {"AdotaEmpresaInicial", AdotaEmpresaInicial},
        {"ApagaSemCodigo", ApagaSemCodigo},
        {"AtualizaBairros", [](const TChamadaGancho&) { AtualizaBairros(); }},
        {"AtualizaCidades", [](const TChamadaGancho&) { AtualizaCidades(); }},
        {"DaIdentidades", DaIdentidades},
        {"HerdaChavesGlobais", HerdaChavesGlobais},
        {"IdentificaClientes", [](const TChamadaGancho&) { IdentificaClientesDasAtividades(); }},
        {"IdentificaFormas", [](const TChamadaGancho& chamada) { IdentificaFormas(chamada.Conexao); }},
        {"IdentificaHistorico", IdentificaHistorico},
        {"IdentificaTitulos", IdentificaTitulos},
        {"LembraBoletos", [](const TChamadaGancho&) { LembraBoletos(); }},
        {"Script", Script},
        {"SimboloDental", SimboloDental},
        {"SincronizaChavesLocais", SincronizaChavesLocais},
        {"SincronizaChavesRede", SincronizaChavesRede},
        {"SoDigitos", SoDigitos},
        {"VinculaLancamentosAntigos", [](const TChamadaGancho&) { VinculaLancamentosAntigos(); }},
        {"VinculaTitulos", [](const TChamadaGancho&) { VinculaTitulos(); }},
    };
    return ganchos.value(nome);
}

}  // namespace torvic
