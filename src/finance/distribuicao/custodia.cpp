#include "finance/distribuicao/custodia.h"

#include "common/chaves/direitos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/mensagem.h"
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

QString ImpedimentoDaCustodia(const TTitulo& titulo, bool substituiPagamento) {
    if (titulo.EhDistribuido()) return " não é possível fazer Custódia de lançamentos do tipo Distribuído !!!";
    if (titulo.Conciliado) return " não é possível fazer Custódia de lançamentos Conciliados !!!";
    const QString inicio = " não é possível fazer Custódia do documento [" + titulo.Documento + "], ";
    if (titulo.EhPar()) return inicio + "que tem outro associado a ele !!!";
    if (!titulo.Pago()) return {};
    if (!substituiPagamento) return inicio + "que já tem pagamento !!!";
    if (!TemDireito("CprAlterarRecebido") || !TemDireito("CprMudaValorRecebido")) {
        return " Você não tem Direito a Alterar o Valor de um evento já Recebido, operação Abortada !!!";
    }
    return ValoresPresos(titulo) ? inicio + "cuja diferença já foi lançada !!!" : QString();
}

QString ImpedimentoDaCustodia(const TTitulo& titulo, const TCustodia& custodia) {
    if (custodia.ValorDe(titulo).Centavos() > 0) return ImpedimentoDaCustodia(titulo, custodia.SubstituiPagamentos);
    return ", com essa data e essa taxa nada resta a receber do documento [" + titulo.Documento + "] !!!";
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
        if (const QString motivo = ImpedimentoDaCustodia(titulo, custodia); !motivo.isEmpty()) {
            throw Erro(motivo);
        }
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
