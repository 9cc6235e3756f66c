#include "finance/distribuicao/custodia.h"

#include "core/mensagem.h"
#include "db/conexoes.h"
#include "platform/texto.h"

namespace torvic {

TMoeda TCustodia::ValorDe(const TTitulo& titulo) const {
    constexpr int DiasDoMes = 30;
    const int dias = titulo.DataVencimento.Vazia() ? 0 : Data - titulo.DataVencimento;
    return titulo.ValorPrevisto + titulo.ValorPrevisto.Proporcao(Taxa * dias, 100 * DiasDoMes);
}

QString ImpedimentoDaCustodia(const TTitulo& titulo) {
    if (titulo.EhDistribuido()) return " não é possível fazer Custódia de lançamentos do tipo Distribuído !!!";
    return titulo.Conciliado ? " não é possível fazer Custódia de lançamentos Conciliados !!!" : "";
}

QString ImpedimentoDaCustodia(const TTitulo& titulo, const TCustodia& custodia) {
    if (custodia.ValorDe(titulo).Centavos() > 0) return ImpedimentoDaCustodia(titulo);
    return ", com essa data e essa taxa nada resta a receber do documento [" + titulo.Documento + "] !!!";
}

void CustodiaTitulos(std::span<const TTitulo> titulos, const TCustodia& custodia, const std::function<void()>& avanca) {
    TTransacaoDeTitulos transacao;
    const std::vector<TTitulo> travados = TravaTitulos(titulos);
    for (std::size_t i = 0; i < travados.size(); ++i) {
        const TTitulo& titulo = travados[i];
        const TMoeda valor = custodia.ValorDe(titulo);
        if (valor != custodia.ValorDe(titulos[i])) throw TTituloMudou(titulo);
        if (const QString motivo = ImpedimentoDaCustodia(titulo, custodia); !motivo.isEmpty()) {
            throw Erro(ComUsuario(motivo));
        }
        AlteraTitulo(titulo,
                     {"tipo=?,datapagamento=?,valorreal=?,clienteconta=?,formapagamento=?",
                      CodigoDoTipo(TTipoTitulo::Recebido), custodia.Data, valor, custodia.Conta, custodia.Forma});
        if (avanca) avanca();
    }
    transacao.Confirma();
}

}  // namespace torvic
