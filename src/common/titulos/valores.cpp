#include "common/titulos/valores.h"

#include "common/chaves/interruptores.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {

TMoeda CotacaoDolar(TData data, bool avisar) {
    if (ConfigAtiva("converterdolar")) return 1;
    const TResultado cotacao = LeSql({"select valor from dolar where data=?", data});
    if (cotacao.Valor().Moeda() > 0) return cotacao.Valor().Moeda();
    if (avisar) {
        const QString falta =
            cotacao.Vazio() ? " data [" + Texto(data) + "] não encontrada" : QString(" data sem valor do dolar");
        Adverte(falta + " na tabela de dolar, assumido valor 1 para o dolar do dia !!!");
    }
    return 1;
}

TMoeda ConverteDolar(TData data, TMoeda valor) {
    const TMoeda cotacao =
        LeSql({"select valor from dolar where data<=? order by data desc limit 1", data}).Valor().Moeda();
    return cotacao > 0 ? valor / cotacao : 0;
}

TMoeda ValorComTaxaAdministracao(const QString& formaPagamento, qint64 recno, TMoeda valor, const QString& tabela) {
    const TMoeda taxa = Localiza({"formapag", {{"descricao", formaPagamento}}, {"administracao"}}).Valor().Moeda();
    if (taxa <= 0) return valor;
    const auto titulo = PesquisaCampo({tabela, {{"recno", recno}}, {"valororiginal", "valorprevisto", "valorreal"}});
    const TMoeda original = titulo["valororiginal"].Moeda();
    const TMoeda pago = titulo["valorreal"].Moeda();
    const bool semDiferenca = pago <= 0 || pago == titulo["valorprevisto"].Moeda();
    return original > 0 && semDiferenca ? original : ValorComTaxa(valor, taxa);
}

}  // namespace torvic
