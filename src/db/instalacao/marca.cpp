#include "db/instalacao/marca.h"

#include <mysqld_error.h>

#include <QCryptographicHash>
#include <QDateTime>
#include <QFileInfo>
#include <QSysInfo>

#include "platform/texto.h"

namespace torvic {
namespace {

/// Ends each mark, since a copy of the program folder brings the mark along: the one with which a branch begins, or an
/// earlier one that is put back after a loss. Hashed, because the system's own machine id is not meant to be shown.
QString DestaPasta(TConexao& conexao) {
    const QFileInfo dados(conexao.Valor("select @@datadir").Texto() + "/ibdata1");
    const QByteArray criacao = QByteArray::number(dados.birthTime().toMSecsSinceEpoch());
    return ' ' +
           QCryptographicHash::hash(QSysInfo::machineUniqueId() + criacao, QCryptographicHash::Sha256).first(8).toHex();
}

/// Workstations that were there before notice when they connect anew.
void DefineMarca(TConexao& conexao, const QString& banco) {
    const QString marca = conexao.Valor("select uuid()").Texto() + DestaPasta(conexao);
    conexao.Executa({"alter database ? comment ?", Identificador(banco), marca});
    // The program's own account does not see the workstations' sessions where theirs is root.
    TConexao root({.Socket = conexao.Parametros.Socket});
    // A session through the socket has no port.
    for (qint64 sessao :
         root.Consulta("select id from information_schema.processlist where host like '%:%'").Inteiros()) {
        try {
            root.Executa({"kill ?", sessao});
        } catch (const TErroSql& erro) {
            if (erro.Numero() != ER_NO_SUCH_THREAD) throw;
        }
    }
}

/// Empty for a server that the program did not set up.
QString MarcaDe(TConexao& conexao, const QString& banco) {
    try {
        return conexao.Valor({"select schema_comment from information_schema.schemata where schema_name=?", banco})
            .Texto();
    } catch (const TErroSql& erro) {
        // Servers before MariaDB 10.5 have no such column.
        if (erro.Falha() != TFalhaSql::SemColuna) throw;
        return {};
    }
}

/// How far the server has written, which only grows. An image of the disk that is put back, or a copy of the folder
/// laid over the present one, keeps the mark but falls behind here.
qint64 Posicao(TConexao& conexao) {
    return conexao
        .Valor("select variable_value from information_schema.global_status where variable_name='innodb_lsn_flushed'")
        .Inteiro();
}

}  // namespace

void MarcaBanco(TConexao& conexao, const QString& banco) {
    if (!MarcaDe(conexao, banco).endsWith(DestaPasta(conexao))) DefineMarca(conexao, banco);
}

void RemarcaBanco(TConexao& conexao) {
    DefineMarca(conexao, conexao.Parametros.Banco);
}

void ExigeMesmoBanco(TConexao& rede) {
    static struct {
        TParametrosConexao Parametros;
        QString Marca;
        qint64 Posicao = 0;
    } conhecida;
    const TParametrosConexao& parametros = rede.Parametros;
    if (parametros.Host.isEmpty()) return;
    const QString marca = MarcaDe(rede, parametros.Banco);
    if (conhecida.Parametros != parametros || conhecida.Marca.isEmpty()) conhecida = {parametros, marca};
    if (conhecida.Marca == marca) {
        const qint64 posicao = marca.isEmpty() ? 0 : Posicao(rede);
        if (posicao >= conhecida.Posicao) {
            conhecida.Posicao = posicao;
            return;
        }
        // New work soon takes older data past the known position, and they stay other data.
        conhecida.Marca = "anterior";
    }
    rede.Desconecta();
    throw TErroSql(ER_ACCESS_DENIED_ERROR,
                   "No endereço [" + parametros.Host +
                       "] respondem agora outros dados: o servidor foi trocado ou restaurado, ou este computador está "
                       "em outra rede. Para trabalhar com eles, feche o programa e abra-o de novo.");
}

}  // namespace torvic
