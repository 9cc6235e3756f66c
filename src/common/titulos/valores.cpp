#include "common/titulos/valores.h"

#include "common/chaves/interruptores.h"
#include "common/titulos/fatos.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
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

TMoeda TaxaDaForma(const QString& formaPagamento, const QString& empresa) {
    return LeSql({"select administracao from formapag where descricao=? order by ? limit 1", formaPagamento,
                  FormasParaAEmpresa({"?", empresa})})
        .Valor()
        .Moeda();
}

TMoeda TaxaRetidaDe(TMoeda valor, const QString& formaPagamento, const QString& empresa) {
    return valor - valor.Percentual(100 - std::max(TaxaDaForma(formaPagamento, empresa), TMoeda()), 2);
}

TMoeda ValorComTaxaAdministracao(const QString& formaPagamento, qint64 recno, TMoeda valor, const QString& tabela) {
    const TLinha titulo = LeSql({"select * from ? where recno=?", Identificador(tabela), recno}).Primeira();
    // What stands for a title is a part of what the client paid for that one.
    const TLinha inteiro = LeSql({"select recno,formapagamento,if(valorreal>0,valorreal,valorprevisto) from ? where "
                                  "id_titulo=? and ? in ('R','D')",
                                  Identificador(tabela), titulo["id_origem"], titulo["vinculo"]})
                               .Primeira();
    if (const TMoeda todo = inteiro[2].Moeda(); todo > 0)
        return valor.Proporcao(ValorComTaxaAdministracao(inteiro[1].Texto(), inteiro[0].Inteiro(), todo, tabela), todo);

    const TMoeda comTaxa = titulo["valorcomtaxa"].Moeda(), previsto = titulo["valorprevisto"].Moeda(),
                 original = titulo["valororiginal"].Moeda(), pago = titulo["valorreal"].Moeda();
    if (EmCustodia(titulo["id_titulo"].Inteiro(), titulo["datapagamento"].Data(), pago))
        return comTaxa > 0 ? comTaxa : previsto;

    const QString empresa = titulo["empresa"].Texto();
    const TMoeda taxa = TaxaDaForma(formaPagamento, empresa);
    // Its form was corrected to one by which the firm gets all that the client pays.
    if (pago > 0 && taxa <= 0 && !EhDeCartao(formaPagamento, empresa)) return valor;
    // Otherwise, what the form charges now says nothing about a title that knows what its client pays.
    const bool semDiferenca = pago <= 0 || pago == previsto;
    if (comTaxa > 0 && previsto > 0) return semDiferenca ? comTaxa : valor.Proporcao(comTaxa, previsto, 2);
    if (taxa <= 0) return valor;
    if (original <= 0) return ValorComTaxa(valor, taxa);
    // Titles from before the column: a value that is not the original less the fee was never lowered by it.
    if (!IguaisEmCentavos(original - original.Percentual(taxa), previsto)) return valor;
    return semDiferenca ? original : ValorComTaxa(valor, taxa);
}

}  // namespace torvic
