#include "db/acesso/consulta_digitada.h"

#include <QRegularExpression>

#include "db/acesso/reacoes.h"
#include "db/acesso/tabelas.h"
#include "db/segredos.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Whether the text names it, which may follow the digits of a number without a blank.
bool Cita(const QString& sintaxe, const QString& nome) {
    const QRegularExpression palavra("(?<![a-z_$])" + QRegularExpression::escape(nome) + "(?![\\w$])",
                                     QRegularExpression::CaseInsensitiveOption);
    return sintaxe.contains(palavra);
}

void ExigeLeitura(const QString& sintaxe, TConexao& conexao) {
    if (!sintaxe.trimmed().startsWith("select", Qt::CaseInsensitive))
        throw Erro("A consulta deve começar com [select].");
    QStringList alheios = conexao.Consulta("show databases").Textos();
    alheios.removeIf([&](const QString& banco) { return Iguais(banco, conexao.Parametros.Banco); });
    for (const QString& nome : QStringList{"into", "load_file"} + alheios) {
        if (Cita(sintaxe, nome)) throw Erro("A consulta só pode ler as tabelas da firma, sem [" + nome + "].");
    }
}

/// For this session, a copy without the hidden columns takes the table's place.
void EscondeSegredos(const QString& tabela, TConexao& conexao) {
    QStringList visiveis;
    const std::vector<TColunaDaTabela> colunas = ColunasDaTabela(conexao, tabela);
    for (const TColunaDaTabela& coluna : colunas) {
        if (!ColunaOculta(tabela, coluna.Nome)) visiveis << coluna.Nome;
    }
    if (visiveis.size() == std::ssize(colunas)) return;
    const TSql nome = Identificador(tabela);
    conexao.Executa({"create temporary table ? engine=myisam select ? from ?", nome, Identificadores(visiveis), nome});
}

}  // namespace

TResultado LeConsultaDigitada(const QString& sintaxe) {
    const TSql sql = TSql::DeTextoConfiavel(sintaxe);
    TResultado linhas;
    TConexao conexao;
    CopiaConexaoRede(conexao);
    Insiste(sql, TPedidoSql::Leitura, conexao, [&] {
        // A transaction never gets a new session, in which the tables would be whole again.
        const TTransacao transacao(conexao);
        ExigeLeitura(sintaxe, conexao);
        for (const QString& tabela : ListaTabelas(conexao)) {
            if (Cita(sintaxe, tabela)) EscondeSegredos(tabela, conexao);
        }
        linhas = conexao.Consulta(sql);
    });
    return linhas;
}

}  // namespace torvic
