/*
 * Loads the document that is about to be paid, settles the company, account and side of its
 * titles, and can write a discount back into its row. The constructor takes a snapshot without a
 * lock. Trava later reads the row again under a lock and compares the two, so that a change made
 * at another station in between stops the operation. ConcedeDesconto shows the order to keep:
 * questions first, then the transaction, Trava, the write, Confirma and, last, the members.
 */
#include "finance/condicoes/documento.h"

#include "common/atividades/cliente_da_atividade.h"
#include "common/atividades/privacidade.h"
#include "common/atividades/transacao.h"
#include "common/dialogs/liberacao.h"
#include "common/sessao/alcance.h"
#include "common/titulos/documentos.h"
#include "common/titulos/fatos.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Callers may use the row without testing it, since a missing one throws. `trava` goes to the end
// of the statement: it is empty for a plain reading and "for update" when Trava calls.
TLinha LinhaDe(const TPedidoDePagamento& pedido, const TSql& trava = {}) {
    const TResultado linhas =
        LeSql({"select * from ? where numero=? limit 1 ?", Identificador(pedido.Tabela), pedido.Numero, trava});
    if (linhas.Vazio())
        throw Erro(", o documento [" + pedido.Numero + "] foi arquivado ou excluído em outra estação !!!");
    return linhas.Primeira();
}

// Rows of these two tables identify their client by `id_cliente` as well, and their company comes
// from EmpresaDaAtividade, not straight from a field.
bool EhAtividade(const TPedidoDePagamento& pedido) {
    return pedido.Tabela == "atendcli" || pedido.Tabela == "concluid";
}

QString EmpresaDe(const TPedidoDePagamento& pedido, const TLinha& linha) {
    return EhAtividade(pedido) ? EmpresaDaAtividade(linha) : linha["empresa"].Texto();
}

/// Sales, orders and service orders have a maximum discount. Activities have none, but the days of an instalment, typed
/// two fields too early, must not be given away as one.
bool DescontoLiberado(const TDocumentoAPagar& documento, TMoeda desconto) {
    constexpr int PercentualUsual = 10;
    if (desconto == 0) return true;
    const TPedidoDePagamento& pedido = documento.Pedido;
    const TMoeda maximo = TMoeda::DeReal(Configuracoes.DescontoMaximo);
    // Earlier discounts count on both sides, so that granting in steps does not get round the
    // maximum. With a gross total of 900.00, 100.00 granted before and 50.00 now, it is 150.00 of
    // 1000.00, or 15.00 percent.
    const TMoeda percentual =
        (desconto + pedido.DescontoAnterior).Proporcao(100, documento.TotalBruto() + pedido.DescontoAnterior, 2);
    // A configured maximum of zero or less means that there is none. Up to 10 percent then passes
    // without a question, and above it the user's own confirmation is enough, with no supervisor.
    if (maximo <= 0 || !QString("VNOSPDPP").contains(pedido.Numero.left(2)))
        return percentual <= PercentualUsual ||
               ConfirmaEntreCampos(", confirma o desconto de " + EmMoeda(desconto) + ", que é de " +
                                   Formatada(percentual) + "% do valor ?");
    if (percentual <= maximo) return true;

    Mensagem({.Texto = " Desconto superior ao máximo permitido na configuração que é de (" + Formatada(maximo) +
                       " %). Será necessário entrar com a Senha do Supervisor ou desistir da Operação. "
                       "Tecle (Enter) !!!",
              .Titulo = "Liberação de Desconto !!!"});
    return SolicitaLiberacao({.Titulo = "Liberação de Desconto",
                              .TextoLog = "Liberada desconto superior ao configurado o Cliente(a) " +
                                          documento.Cliente + " Número:" + pedido.Numero + " Desconto de " +
                                          Formatada(percentual)});
}

}  // namespace

TDocumentoAPagar::TDocumentoAPagar(TPedidoDePagamento pedido, TData hoje)
    : Pedido(std::move(pedido)), DataInicial(hoje) {
    // Reads through the member, because the parameter has already been moved from.
    const TLinha linha = LinhaDe(Pedido);
    Cliente = linha["cliente"].Texto();
    Empresa = EmpresaDe(Pedido, linha);
    Nf = linha["nf"].Texto();
    Total = linha["total"].Moeda();
    DescontoTotal = linha["descontototal"].Moeda();
    if (EhAtividade(Pedido)) {
        IdCliente = linha["id_cliente"].Inteiro();
        if (Empresa.isEmpty()) {
            throw Erro(", [" + Cliente +
                       "] não tem empresa no cadastro, e outra tem um cliente com esse nome, que "
                       "ficaria com os títulos. Informe antes a empresa dele !!!");
        }
    }
    // The titles would be the company's too, and out of the user's sight at once.
    if (EmpresaOculta(Empresa)) {
        throw Erro(", o pagamento de [" + Pedido.Numero + "] é da empresa [" + Empresa +
                   "], que você não tem direito a ver. Peça a quem a vê que o lance !!!");
    }
    // `conta` receives the account that was asked for, while the request now holds the proposed
    // one. This has to come after Empresa is read, since EmpresaDosTitulos depends on it.
    const QString conta = std::exchange(
        Pedido.ContaCorrente, ContaProposta(Pedido.Recebimento ? TFamiliaTitulo::Receber : TFamiliaTitulo::Pagar,
                                            Pedido.ContaCorrente, EmpresaDosTitulos()));
    // The settings fix their own account, but not one that was found in its place.
    if (Pedido.ContaCorrente != conta) Pedido.ContaFixa = false;
    // An activity keeps the defaults: no type, receivable titles, and due dates counted from
    // today.
    if (EhAtividade(Pedido)) return;

    Tipo = linha["tipo"].Texto();
    // The test for an empty type is needed because every string contains the empty one, which
    // would make such a document a purchase.
    const bool compra = !Tipo.isEmpty() && QString("S29F4Z").contains(Tipo);
    // A request for receivables wins over the type. Otherwise a type "S", or a request without
    // ClienteFornecedor, makes the titles payable.
    Recebe = Pedido.Recebimento || (!Pedido.ClienteFornecedor.isEmpty() && !compra);
    // A date before 2000 does not replace today's as the start of the due dates.
    if (const TData data = linha["data"].Data(); data >= TData(2000, 1, 1)) DataInicial = data;
}

QString TDocumentoAPagar::EmpresaDosTitulos() const {
    return PrimeiroPreenchido({Pedido.EmpresaLancamento, Empresa, Pedido.EmpresaPadrao});
}

// A total of 950.00 after a discount of 50.00 gives 5.00. The test for zero avoids a division by
// it.
TMoeda TDocumentoAPagar::PercentualDoDesconto() const {
    return TotalBruto() == 0 ? TMoeda() : DescontoTotal.Proporcao(100, TotalBruto(), 2);
}

void TDocumentoAPagar::Trava(TTransacaoDeTitulos& transacao) const {
    if (EhAtividade(Pedido)) transacao.TravaAteOFim(TravaDasAtividades);
    // The row stays locked until the caller's transaction ends, so what is checked below still
    // holds when the caller writes.
    const TLinha linha = LinhaDe(Pedido, "for update");
    if (EhAtividade(Pedido) &&
        Existe(Pedido.Tabela, {"numero=? and not ?", Pedido.Numero, CondicaoDePrivacidade(Pedido.Tabela)})) {
        throw Erro(", a atividade [" + Pedido.Numero +
                   "] agora é privada, e você não participa dela. Nada foi gravado !!!");
    }
    const TSql doDocumento = DoDocumento(Pedido.Numero);
    // Receivables are searched by what CobradosPor finds for the number, payables by the document
    // itself.
    const TSql titulos = Recebe ? CobradosPor(Pedido.Numero) : doDocumento;
    // Those that an agreement replaced are still owed, under its own documents.
    if (Existe("recpag", titulos) || Existe("hstconta", titulos) || Existe("hstcobra", doDocumento)) {
        throw Erro(" não é possível gerar pagamento pois já existem pagamentos associados a [" + Pedido.Numero +
                   "] no Módulo Financeiro.");
    }
    // The client's id is compared for activities alone, as the constructor does not read it for
    // the others.
    if (linha["cliente"].Texto() != Cliente || (EhAtividade(Pedido) && linha["id_cliente"].Inteiro() != IdCliente)) {
        throw Erro(", o nome [" + Cliente +
                   "] foi alterado em outra estação. Nada foi gravado: saia e abra o pagamento de novo.");
    }
    if (!Iguais(EmpresaDe(Pedido, linha), Empresa)) {
        throw Erro(", a empresa de [" + Pedido.Numero +
                   "] foi alterada em outra estação. Nada foi gravado: saia e abra o pagamento de novo.");
    }
    if (linha["total"].Moeda() != Total || linha["descontototal"].Moeda() != DescontoTotal) {
        throw Erro(", o valor de [" + Pedido.Numero +
                   "] foi alterado em outra estação. Nada foi gravado: saia e abra o pagamento de novo.");
    }
}

bool TDocumentoAPagar::ConcedeDesconto(TMoeda desconto) {
    if (desconto < 0 || desconto == DescontoTotal) return false;
    const TMoeda bruto = TotalBruto();
    // Strictly less, so that something is left to pay: on 1000.00, a discount of 999.99 passes and
    // one of 1000.00 does not.
    Exige(desconto < bruto, ", o desconto tem que ser menor que o valor total, que é de " + Formatada(bruto) + " !!!");
    // Asked before the transaction opens, so that no row stays locked while someone answers or
    // looks for the supervisor.
    if (!DescontoLiberado(*this, desconto)) return false;

    TTransacaoDeTitulos transacao;
    Trava(transacao);
    // The gross total is kept: 1000.00 with a discount of 50.00 is stored as 950.00 and 50.00.
    GravaSql({"update ? set total=?,descontototal=? where numero=?", Identificador(Pedido.Tabela), bruto - desconto,
              desconto, Pedido.Numero});
    transacao.Confirma();
    // Only after the commit. Trava compares the row with these members, so changing them earlier
    // would make it refuse, and a failure would leave them different from the row.
    Total = bruto - desconto;
    DescontoTotal = desconto;
    return true;
}

}  // namespace torvic
