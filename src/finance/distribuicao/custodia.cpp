#include "finance/distribuicao/custodia.h"

#include "common/chaves/direitos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/recusa.h"
#include "db/log.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {

TMoeda TCustodia::ValorDe(const TTitulo& titulo) const {
    constexpr int DiasDoMes = 30;
    const int dias = titulo.DataVencimento.Vazia() ? 0 : Data - titulo.DataVencimento;
    return titulo.ValorPrevisto + titulo.ValorPrevisto.Proporcao(Taxa * dias, 100 * DiasDoMes);
}

void ExigeCustodiavel(const TTitulo& titulo, bool substituiPagamento) {
    ExigeNoCampo(!titulo.EhDistribuido(), {}, " não é possível fazer Custódia de lançamentos do tipo Distribuído !!!");
    ExigeNoCampo(!titulo.Conciliado, {}, " não é possível fazer Custódia de lançamentos Conciliados !!!");
    const QString inicio = " não é possível fazer Custódia do documento [" + titulo.Documento + "], ";
    ExigeNoCampo(!titulo.EhPar(), {}, inicio + "que tem outro associado a ele !!!");
    if (!titulo.Pago()) return;
    ExigeNoCampo(substituiPagamento, {}, inicio + "que já tem pagamento !!!");
    ExigeNoCampo(TemDireito("CprAlterarRecebido") && TemDireito("CprMudaValorRecebido"), {},
                 " Você não tem Direito a Alterar o Valor de um evento já Recebido, operação Abortada !!!");
    ExigeNoCampo(!ValoresPresos(titulo), {}, inicio + "cuja diferença já foi lançada !!!");
}

void ExigeCustodiavel(const TTitulo& titulo, const TCustodia& custodia) {
    ExigeNoCampo(custodia.ValorDe(titulo).Centavos() > 0, "TaxaCustodia",
                 ", com essa data e essa taxa nada resta a receber do documento [" + titulo.Documento + "] !!!");
    ExigeCustodiavel(titulo, custodia.SubstituiPagamentos);
}

void CustodiaTitulos(std::span<const TTitulo> titulos, const TCustodia& custodia, const std::function<void()>& avanca) {
    TTransacaoDeTitulos transacao;
    const std::vector<TTitulo> travados = TravaTitulos(titulos);
    ExigeNomeCadastrado(transacao, &TTitulo::ClienteConta, custodia.Conta);
    ExigeNomeCadastrado(transacao, &TTitulo::FormaPagamento, custodia.Forma);
    const TAcompanhamento familia(transacao, IdentidadesDe(travados));
    std::vector<TFatoDeTitulo> fatos;
    for (std::size_t i = 0; i < travados.size(); ++i) {
        const TTitulo& titulo = travados[i];
        const TMoeda valor = custodia.ValorDe(titulo);
        if (valor != custodia.ValorDe(titulos[i])) throw TTituloMudou(titulo);
        ExigeCustodiavel(titulo, custodia);
        AlteraTitulo(titulo,
                     {"tipo=?,datapagamento=?,valorreal=?,clienteconta=?,formapagamento=?",
                      CodigoDoTipo(TTipoTitulo::Recebido), custodia.Data, valor, custodia.Conta, custodia.Forma});
        fatos.push_back({.Titulo = titulo.Identidade, .Fato = TFato::Custodia, .Data = custodia.Data, .Valor = valor});
        if (titulo.Pago()) {
            GravaLog("Custódia de Recebido", ResumoDoTitulo(titulo) + "\r\nConta=" + titulo.ClienteConta +
                                                 "\r\nNovo Valor Real=" + Formatada(valor));
        }
        if (avanca) avanca();
    }
    // First, since a card's fee follows a new form of payment only outside custody.
    AnotaFatos(transacao, fatos);
    familia.Conclui();
    transacao.Confirma();
}

}  // namespace torvic
