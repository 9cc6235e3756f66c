/*
 * Gives each test a structured database without running the passes every time. The first call
 * structures both databases and takes a `TRetrato` of each: the create statements, a copy of the
 * rows and a signature per table. Later calls compare signatures and rebuild just the tables that
 * differ. The shared state is reset before that, and `TcDb` is pointed at the result afterwards.
 */
#include "support/esquema.h"

#include <QMap>

#include "common/chaves/sincronia.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "db/schema/passagens.h"
#include "support/servidor.h"

namespace torvic {
namespace {

/// A text per table that changes with its columns, its rows and its next key.
QMap<QString, QString> Assinaturas(TConexao& conexao) {
    QMap<QString, QString> assinaturas;
    // `concat_ws` skips a null, so a table without an automatic key starts with its engine alone.
    for (const TLinha& linha : conexao.Consulta("select table_name, concat_ws(' ', auto_increment, engine) "
                                                "from information_schema.tables where table_schema=database()"))
        assinaturas[linha[0].Texto()] = linha[1].Texto();
    if (assinaturas.isEmpty()) return {};
    // The sum does not depend on the order of the rows, while the position inside each CRC still
    // reveals a moved column.
    for (const TLinha& linha : conexao.Consulta(
             "select table_name, sum(crc32(concat(ordinal_position, column_name, column_type, column_key))) "
             "from information_schema.columns where table_schema=database() group by table_name"))
        assinaturas[linha[0].Texto()] += ' ' + linha[1].Texto();
    // The statement needs at least one table, hence the early return above. It answers with names
    // such as "dados.cliente", of which the part after the last dot is the key here.
    for (const TLinha& linha : conexao.Consulta({"checksum table ?", Identificadores(assinaturas.keys())}))
        assinaturas[linha[0].Texto().section('.', -1)] += ' ' + linha[1].Texto();
    return assinaturas;
}

/// One database as it stood, with the rows kept in a second database.
class TRetrato {
public:
    TRetrato(const TParametrosConexao& banco, const QString& sufixoDaCopia)
        : Parametros(banco), copia_(BancoDeTeste(sufixoDaCopia).Banco) {
        TConexao conexao(Parametros);
        for (const QString& tabela : ListaTabelas(conexao)) {
            const TSql nome = Identificador(tabela);
            criacoes_[tabela] = conexao.Consulta({"show create table ?", nome})[0][1].Texto();
            if (conexao.Consulta({"select 1 from ? limit 1", nome}).Vazio()) continue;
            // This copies rows but not indexes, which is enough, since `Restaura` recreates the
            // table from its own create statement.
            conexao.Executa({"create table ? engine=myisam select * from ?", Copia(tabela), nome});
            comLinhas_ << tabela;
        }
        assinaturas_ = Assinaturas(conexao);
    }

    void Restaura() {
        TConexao conexao(Parametros);
        // Signatures do not cover triggers, so one added to an otherwise unchanged table would go
        // unnoticed below.
        for (const QString& gatilho : conexao.Consulta("show triggers").Textos())
            conexao.Executa({"drop trigger ?", Identificador(gatilho)});
        const auto atuais = Assinaturas(conexao);
        for (const QString& tabela : atuais.keys()) {
            // A table that the test added has no stored signature; the empty text differs from its
            // own, so it is dropped.
            if (atuais[tabela] != assinaturas_.value(tabela)) conexao.Executa({"drop table ?", Identificador(tabela)});
        }
        for (const QString& tabela : criacoes_.keys()) {
            // `atuais` was read before the drops, so this skips just the tables left standing. One
            // that the test dropped gives an empty text and is recreated.
            if (atuais.value(tabela) == assinaturas_[tabela]) continue;
            conexao.Executa(TSql::DeTextoConfiavel(criacoes_[tabela]));
            if (comLinhas_.contains(tabela))
                conexao.Executa({"insert into ? select * from ?", Identificador(tabela), Copia(tabela)});
        }
    }

    const TParametrosConexao Parametros;

private:
    TSql Copia(const QString& tabela) const { return Identificador(copia_ + '.' + tabela); }

    QString copia_;
    QMap<QString, QString> criacoes_;
    QMap<QString, QString> assinaturas_;
    QStringList comLinhas_;
};

struct TBancosEstruturados {
    TRetrato Dados;
    TRetrato Trabalho;
};

TBancosEstruturados Estrutura() {
    ConectaBancoDeTeste();
    IniciaEsquema();
    for (const TGrupoTabelas grupo : {TGrupoTabelas::Rede, TGrupoTabelas::Maq, TGrupoTabelas::Tmp}) {
        const QStringList falhas = EstruturaTabelas(grupo, [](const QString&, int, int) {});
        if (!falhas.isEmpty()) throw TErro(("not structured: " + (falhas + LinhasDoLog()).join('\n')).toStdString());
    }
    // Must come before the portraits are taken, or the log rows of the passes would return with
    // each restore.
    TcDb->Rede.Executa({"truncate ?", Identificador(NomeTabelaLog())});
    return {{TcDb->Rede.Parametros, "copia"}, {TcDb->Tmp.Parametros, "copiatmp"}};
}

}  // namespace

void PreparaBancoEstruturado() {
    static std::optional<TBancosEstruturados> bancos;
    // `Restaura` works through connections of its own, and a transaction left open here could make
    // its `drop table` wait.
    TcDb->Desconecta();
    Variaveis = {};
    Configuracoes = {};
    Navegacao = TNavegacao();
    Navegacao.GravaLog = [](const QString& operacao, const QString& detalhe) { GravaLog(operacao, detalhe); };
    Navegacao.DeclaraTabelaAusente = DeclaraTabelaAusente;
    Navegacao.SincronizaChavesDaRede = AtualizaCfBlob;
    Navegacao.SincronizaChavesDaMaquina = AtualizaCfGrlBlob;
    Navegacao.EscolheEmpresa = [](const QString& proposta) { return proposta; };
    if (bancos) {
        bancos->Dados.Restaura();
        bancos->Trabalho.Restaura();
    } else {
        // If `Estrutura` throws, `bancos` stays empty and the next call runs the passes again.
        bancos.emplace(Estrutura());
    }
    TcDb->Rede.Parametros = TcDb->Local.Parametros = bancos->Dados.Parametros;
    TcDb->RedeTmp.Parametros = TcDb->Tmp.Parametros = bancos->Trabalho.Parametros;
    // Comes last because it uses `Rede`, which needs the parameters set above.
    FixaRelogio(HojeDoTeste);
}

}  // namespace torvic
