/*
 * Shows the titles of the open activity and starts their boletos and payments. Debitos fills the
 * grid from the same restricted selection that BtBoletoClick narrows further, and both commands
 * end by reading again. Without the right to see receivables, the grid stays empty and disabled.
 */
#include "activities/organizador/pagamento.h"

#include "activities/dados/pagamento.h"
#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "common/titulos/vinculo.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/acesso/datasets.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Those that the user may see.
TSelecao Titulos(const QString& numero) {
    TSelecao titulos = TitulosDaAtividade(numero);
    titulos.Condicao.E(Visiveis(titulos.Tabela));
    return titulos;
}

}  // namespace

TPagamentosDaAtividade::TPagamentosDaAtividade(TFichaDaAtividade& ficha)
    : ficha_(ficha),
      DbgRecPag(new TGrade(titulos_, {{"documento", "Documento", 20},
                                      {"datavencimento", "Vencimento", 10},
                                      {"valorprevisto", "Valor R$", 12, MascaraMoeda},
                                      {"datapagamento", "Pagou", 10},
                                      {"valorreal", "Valor R$", 12, MascaraMoeda}})),
      verTitulos_(TemDireito("cprverreceber")) {
    DbgRecPag->setObjectName("DbgRecPag");
    DbgRecPag->SomenteLeitura = DbgRecPag->LinhaInteira = true;
    QPushButton* pagamento = Botao(
        "Pa&gamento", "pagar", [this] { BtPagamentoClick(); }, "Associar Pagamento no Financeiro");
    QPushButton* boleto = Botao(
        "&Boleto", "boleto", [this] { BtBoletoClick(); }, "Emitir Boleto Bancário");
    TItens botoes{pagamento, boleto, Mola()};
    if (!verTitulos_) {
        DbgRecPag->setEnabled(false);
        PermiteBotao(boleto, false);
        // Position 2 puts the notice after the two buttons and before the spring.
        botoes.insert(botoes.begin() + 2, Legenda("Você não tem direito a ver as contas a receber."));
    }
    Encaixa(this, Coluna({DbgRecPag, Linha(botoes)}));
}

void TPagamentosDaAtividade::Debitos() {
    if (verTitulos_) LeEmMemoria(titulos_, Titulos(ficha_.Numero()).Sql());
}

void TPagamentosDaAtividade::BtBoletoClick() {
    // The ids come from a new query, not from the grid. MySQL's <=> yields 0 rather than null for
    // a null clienteconta, so such titles stay in; with a plain = they would drop out.
    TSelecao titulos = Titulos(ficha_.Numero());
    // A card's fee is the firm's own expense, and its full value only a note.
    titulos.Condicao.E({"tipo not in ('1','3') and not clienteconta<=>?", ContaInexistente});
    Navegacao.ImprimeBoletos(titulos.Tabela, LeSql(titulos.Sql()).Inteiros());
    Debitos();
    Foco(DbgRecPag);
}

void TPagamentosDaAtividade::BtPagamentoClick() {
    // The payment gets just the activity's key, so anything typed must be stored first; this also
    // stops the command if that save closes the activity.
    ficha_.GravaPendente();
    LancaPagamento(ficha_.Chave());
    ficha_.Rele();
}

}  // namespace torvic
