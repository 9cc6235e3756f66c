/*
 * Has `ContagemSaldo` count the chosen codes of one company, and compares the balances read before
 * and after it to log whether they were right. The log comes after the count, so a count that
 * throws leaves no entry. A single product may also involve the user and treats a service apart; a
 * list goes through one count in silence.
 */
#include "common/estoque/recontagem.h"

#include "common/estoque/saldos.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// The balances are compared as the text read from the same column.
void Registra(const QString& codigo, const QString& empresa, const QString& antes, const QString& depois) {
    GravaLog(antes != depois ? "contagem de produto" : "contagem correta",
             "código:" + codigo + "  " + empresa + " cadastro=" + antes + " saldo depois=" + depois);
}

}  // namespace

TMoeda RecontaProduto(const QString& codigo, const QString& empresa, TOpcoesRecontagem opcoes) {
    // An empty one would stand for every product, or every company.
    if (codigo.isEmpty() || empresa.isEmpty()) return 0;
    const TSql produto{"codigo=? and empresa=?", codigo, empresa};
    const TLinha cadastro = LeSql({"select saldo,tipoproduto from estoque where ?", produto}).Primeira();
    // A service leaves here, before the question, the count and the log.
    if (Iguais(MaiusculaSemAspas(cadastro["tipoproduto"].Texto()), "SERVIÇO")) {
        Mensagem({.Texto = ", Tipo de Produto [Serviço] o saldo é sempre zero.",
                  .Titulo = "Atençao",
                  .Cor = Cores::Amarelo});
        GravaSql({"update estoque set reservado=0,saldo=0,saldohistorico=0,saldotmp=0 where ?", produto});
        return 0;
    }
    // A refusal returns the balance as read above, with nothing counted.
    if (opcoes.Perguntar && !Confirma(", deseja que reconte o código [" + codigo + "] ?"))
        return cadastro["saldo"].Moeda();

    ContagemSaldo({.Codigos = {codigo}, .Empresa = empresa});
    const QString antes = cadastro["saldo"].Texto();
    const QString depois = LeSql({"select saldo from estoque where ?", produto}).Valor().Texto();
    const bool mudou = antes != depois;
    Registra(codigo, empresa, antes, depois);
    if (opcoes.Avisar) {
        const QString texto = mudou ? ", a contagem do produto foi concluída o novo saldo do produto é " + depois +
                                          " o saldo anterior era [" + antes + "]."
                                    : ", a contagem do produto estava correta não houve alteração no saldo.";
        Mensagem({.Texto = texto, .Cor = mudou ? Cores::Amarelo : Cores::Verde});
    }
    // Adds up the rows that share this code and company: balances of 4 and 6 return 10.
    return SomaSql("estoque", "saldo", produto);
}

void RecontaProdutos(const QStringList& codigos, const QString& empresa) {
    // `ContagemSaldo` takes an empty list or company as all of them, so neither may reach it.
    if (codigos.isEmpty() || empresa.isEmpty()) return;
    const TSql saldos{"select recno,codigo,saldo from estoque where codigo in (?) and empresa=?", codigos, empresa};
    QHash<qint64, QString> antes;
    // Keyed by `recno`, because the second reading has no fixed order. A row that appears in
    // between finds an empty text here and is logged as changed.
    for (const TLinha& produto : LeSql(saldos)) antes[produto["recno"].Inteiro()] = produto["saldo"].Texto();
    ContagemSaldo({.Codigos = codigos, .Empresa = empresa});
    for (const TLinha& produto : LeSql(saldos)) {
        TTrabalhoLongo::Respira();
        Registra(produto["codigo"].Texto(), empresa, antes[produto["recno"].Inteiro()], produto["saldo"].Texto());
    }
}

}  // namespace torvic
