#include "activities/organizador/pagamento.h"

#include "activities/dados/pagamento.h"
#include "common/titulos/vinculo.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TPagamentosDaAtividade::TPagamentosDaAtividade(TFichaDaAtividade& ficha)
    : ficha_(ficha),
      grade_(new TGrade(titulos_, {{"documento", "Documento", 20},
                                   {"datavencimento", "Vencimento", 10},
                                   {"valorprevisto", "Valor R$", 12, MascaraMoeda},
                                   {"datapagamento", "Pagou", 10},
                                   {"valorreal", "Valor R$", 12, MascaraMoeda}})) {
    grade_->setObjectName("DbgRecPag");
    grade_->SomenteLeitura = grade_->LinhaInteira = true;
    QPushButton* pagamento = Botao(
        "Pa&gamento", "pagar", [this] { BtPagamentoClick(); }, "Associar Pagamento no Financeiro");
    QPushButton* boleto = Botao(
        "&Boleto", "boleto", [this] { BtBoletoClick(); }, "Emitir Boleto Bancário");
    Encaixa(this, Coluna({grade_, Linha({pagamento, boleto, Mola()})}));
}

void TPagamentosDaAtividade::Debitos() {
    titulos_.AbreEmMemoria(LeSql(TitulosDaAtividade(ficha_.Numero()).Sql()));
}

void TPagamentosDaAtividade::BtBoletoClick() {
    TSelecao titulos = TitulosDaAtividade(ficha_.Numero());
    // A card's fee is the firm's own expense, and its full value only a note.
    titulos.Condicao.E({"tipo not in ('1','3') and not clienteconta<=>?", ContaInexistente});
    Navegacao.ImprimeBoletos(titulos.Tabela, LeSql(titulos.Sql()).Inteiros());
    Debitos();
    Foco(grade_);
}

void TPagamentosDaAtividade::BtPagamentoClick() {
    ficha_.GravaPendente();
    LancaPagamento(ficha_.Chave());
    ficha_.Rele();
}

}  // namespace torvic
