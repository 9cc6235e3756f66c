/*
 * Suggests ids and codes by adding one to the highest in use, and makes up names for work tables.
 * ProximoId locks, through the caller's transaction; the other functions take no lock, so two
 * workstations may be given the same code until one stores its row.
 */
#include "common/numeracao/codigos.h"

#include <QRandomGenerator>

#include "core/conversao/numeros.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Codes are stored as text, in which "9" sorts after "10".
qint64 MaiorCodigo(const QString& tabela, const QString& coluna, const TSql& condicao = {}) {
    const TSelecao maior{
        .Tabela = tabela, .Colunas = {"max(cast(? as unsigned))", Identificador(coluna)}, .Condicao = condicao};
    return LeSql(maior.Sql()).Valor().Inteiro();
}

QString NovoCodigoDeProduto(const QString& empresa, const QString& limite) {
    if (limite.isEmpty()) return ZerosEsquerda(MaiorCodigo("estoque", "codigo", {"empresa=?", empresa}) + 1, 10);

    // The limit sets both the highest number and the width. With "999" and 41 as the highest code
    // the result is "042"; once 999 is taken, 1000 passes the maximum and the result is "000".
    const qint64 maximo = TextoParaInteiro(limite);
    const int largura = static_cast<int>(limite.size());
    const qint64 numero = MaiorCodigo("estoque", "codigo", {"empresa=? and codigo<=?", empresa, maximo}) + 1;
    const QString codigo = ZerosEsquerda(numero, largura);
    const bool livre = numero <= maximo && !Existe("estoque", "codigo", codigo, {"empresa=?", empresa});
    return livre ? codigo : ZerosEsquerda(0, largura);
}

/// An exchange removes clients and leaves what is filed under their ids: contacts, and folders on the FTP server.
qint64 MaiorIdDeClienteJaUsado() {
    qint64 maior = 0;
    for (const auto& [tabela, coluna] :
         {std::pair{"contador", "maioridcliente"}, {"ocorreu", "id_cliente"}, {"ocorreuhst", "id_cliente"}}) {
        // A missing table cannot be created inside the caller's transaction.
        if (TabelaExiste(TcDb->Rede, tabela)) maior = std::max(maior, UltimoRegistro(tabela, coluna));
    }
    return maior;
}

}  // namespace

qint64 ProximoId(TTransacao& transacao, const QString& tabela, const QString& coluna) {
    // The lock must come before the maximum is read, or two workstations could read the same one.
    transacao.TravaAteOFim(coluna);
    // For clients the larger maximum counts: 120 in the table and 135 among the used ids give 136.
    return std::max(UltimoRegistro(tabela, coluna), Iguais(tabela, "cliente") ? MaiorIdDeClienteJaUsado() : 0) + 1;
}

QString NovoCodigo(TTipoCodigo tipo, const QString& empresa, const QString& limite) {
    if (tipo == TTipoCodigo::Estoque) return NovoCodigoDeProduto(empresa, limite);
    if (tipo == TTipoCodigo::Cliente) return ZerosEsquerda(MaiorCodigo("cliente", "codigo") + 1, 10);
    return QString::number(MaiorCodigo("petanimal", "codigo") + 1);
}

qint64 ProximoParticipante() {
    // Both tables go into one maximum, so the new number is above those of clients and suppliers
    // alike.
    return LeSql(
               "select max(cast(codigoparticipante as unsigned)) from "
               "(select codigoparticipante from cliente union all select codigoparticipante from fornec) todos")
               .Valor()
               .Inteiro() +
           1;
}

QString TabelaTemporaria() {
    const QString nome =
        "tmp" + Variaveis.IdUsuario + "g" + ZerosEsquerda(QRandomGenerator::global()->bounded(9'999'999), 7);
    // The random digits may repeat those of a leftover table, so it is dropped to free the name.
    // In MySQL this commits an open transaction.
    GravaSql({"drop table if exists ?", Identificador(nome)});
    return nome;
}

void ExigeNumeroCaixa() {
    Exige(!Variaveis.CodigoMaquina.isEmpty(),
          ", é obrigatório definir o número do caixa, vá em configuração  depois Varade vo Zuzad + Número do Caixa, é "
          "importante não repetir essa informação em outro caixa pois esse conteúdo é local e a repetição certamente "
          "causará problemas na unificação dos dados no servidor.");
}

}  // namespace torvic
