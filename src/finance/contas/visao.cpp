/*
 * Describes in one constant table how the accounts form looks and which rights it asks for while
 * it lists each type of title. `VisaoDoTipo` picks a row, and the row's own methods derive labels
 * and buttons from its type and keys. Each right is a key for `TemDireito`; a key left null is
 * read by `Concedido` as a refusal and by `Liberado` as a permission, so the choice between the
 * two matters wherever a right is tested.
 */
#include "finance/contas/visao.h"

#include "base/erro.h"
#include "common/chaves/direitos.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

// clang-format off
const TVisao Tabela[] = {
    {Pagar, "Pagar", "Contas a Pagar", "D", Cores::Ocre, {Pago, Pagar},
     "Contas a Pagar Fornecedor=", "Contas a Pagar,",
     {.Ver = "CprVerPagar", .Incluir = "CprIncluirPagar", .Alterar = "CprAlterarPagar", .Excluir = "CprExcluirPagar",
      .Imprimir = "CprImprimirPagar", .Conciliar = "CprConciliarPagar", .Ratear = "CprratiarPagar",
      .Distribuir = "CprDistribuirPagar", .TipoLancamento = "cpralterartipolancamentopagar",
      .NotaFiscal = "cpralterarpagarnotafiscal", .ValorPrevisto = "CprMudaValorPagar",
      .Retroativo = "cprpagamentoretroativopagar"}},

    {Pago, "Pagas", "Contas Pagas", "D", Cores::Castanho, {Pagar, Pago},
     "Contas Pagas Fornecedor=", "Contas Pagas,",
     {.Ver = "CprVerPago", .Incluir = "CprIncluirPago", .Alterar = "CprAlterarPago", .Excluir = "CprExcluirPago",
      .Imprimir = "CprImprimirPago", .Conciliar = "CprConciliarPago", .Ratear = "CprratiarPago",
      .Distribuir = "CprDistribuirPago", .TipoLancamento = "cpralterartipolancamentopago",
      .NotaFiscal = "cpralterarpagonotafiscal", .ValorPrevisto = "CprMudaValorPago",
      .Retroativo = "cprpagamentoretroativopago"}},

    {Receber, "Receber", "Contas a Receber", "R", Cores::Solida, {Recebido, Perdido},
     "Contas Recebidas Cliente=", "Contas a Receber,",
     {.Ver = "CprVerReceber", .Incluir = "CprIncluirReceber", .Alterar = "CprAlterarReceber",
      .Excluir = "CprExcluirReceber", .Imprimir = "CprImprimirReceber", .Conciliar = "CprConciliarreceber",
      .Ratear = "CprratiarReceber", .Distribuir = "CprDistribuirReceber", .Comissao = "cprcomissaoreceber",
      .TipoLancamento = "cpralterartipolancamentoreceber", .NotaFiscal = "cpralterarrecebernotafiscal",
      .Protocolo = "cpralterarreceberprotocolo", .ValorPrevisto = "CprMudaValorReceber",
      .Numero = "cpralterarreceberboleto", .Retroativo = "cprpagamentoretroativoreceber"}},

    {Recebido, "Recebido", "Contas Recebidas", "R", Cores::SolidaEscura, {Recebido, Perdido},
     "Contas Recebidas Cliente=", "Contas Recebidas,",
     {.Ver = "CprVerRecebido", .Incluir = "CprIncluirRecebido", .Alterar = "CprAlterarRecebido",
      .Excluir = "CprExcluirRecebido", .Imprimir = "CprImprimirRecebido", .Conciliar = "CprConciliarRecebido",
      .Ratear = "CprratiarRecebido", .Distribuir = "CprDistribuirRecebido", .Comissao = "cprcomissaorecebido",
      .TipoLancamento = "cpralterartipolancamentorecebido", .NotaFiscal = "cpralterarrecebebidonotafiscal",
      .Protocolo = "cpralterarrecebidoprotocolo", .ValorPrevisto = "CprMudaValorRecebido",
      .ValorPago = "CprMudaValorRecebido", .Numero = "cpralterarrecebidoboleto",
      .Retroativo = "cprpagamentoretroativorecebido"}},

    {Perdido, "Perdido", "Contas não Recebidas", "R", Cores::Ardosia, {Recebido, Perdido},
     "", "Fundos Perdidos,",
     {.Ver = "CprVerPerdido", .Incluir = "CprIncluirPerdido", .Alterar = "CprAlterarPerdido",
      .Excluir = "CprExcluirPerdido", .Imprimir = "CprImprimirPerdido", .Conciliar = "CprConciliarperdido",
      .TipoLancamento = "cpralterartipolancamentoreceber", .ValorPrevisto = "CprMudaValorReceber"}},

    {NaoPagar, "Não Pagar", "Contas não Pagas", "A", Cores::Borda, {},
     "", "",
     {.Ver = "CprVerPerdido", .Imprimir = "CprImprimirPerdido"}},

    {ComissaoPagar, "Comiss Pagar", "Comissões a Pagar", "D", Cores::Ameixa,
     {ComissaoPaga, ComissaoPagar}, "Comissão Pagar Vendedor=", "Comissão a Pagar,",
     {.Ver = "cprvercomissaopagar", .Incluir = "CprIncluirComissaoPagar", .Alterar = "CprAlterarComissaoPagar",
      .Excluir = "CprExcluirComissaoPagar", .Imprimir = "CprImprimirComissaoPagar", .Conciliar = "CprConciliarPagar",
      .Ratear = "cprratiarcomissaopagar", .TipoLancamento = "cpralterartipolancamentocomissaopagar",
      .NotaFiscal = "cpralterarcomissaopagarnotafiscal", .ValorPrevisto = "CprComissaoPagarAlteraValor",
      .Retroativo = "cprpagamentoretroativocompagar"}},

    {ComissaoPaga, "Comiss Paga", "Comissões Pagas", "D", Cores::Uva,
     {ComissaoPagar, ComissaoPaga}, "Comissão Paga Vendedor=", "Comissões Pagas,",
     {.Ver = "cprvercomissaopagas", .Incluir = "cprincluircomissaopagas", .Alterar = "cpralterarcomissaopagas",
      .Excluir = "CprExcluirComissaoPagas", .Imprimir = "cprimprimircomissaopagas",
      .Conciliar = "cprconciliarcomissaopagas", .Ratear = "cprratiarcomissaopagas",
      .TipoLancamento = "cpralterartipolancamentocomissaopagas", .NotaFiscal = "cpralterarcomissaopaganotafiscal",
      .ValorPago = "CprComissaoPagasAlteraValor", .Retroativo = "cprpagamentoretroativocompagas"}},
};
// clang-format on

}  // namespace

// Both labels below go through here, so that `NaoPagar` shows the client keys and "Conta
// Depósito".
TFamiliaTitulo TVisao::Partes() const {
    return Tipo == NaoPagar ? TFamiliaTitulo::Receber : FamiliaDoTipo(Tipo);
}

// The same key can stand for another party in another family: F5 is "Indica" for payables and
// "Reven" for receivables. `PesquisaParte` takes family and key, so the two have to change
// together.
QString TVisao::RotuloParte() const {
    switch (Partes()) {
        case TFamiliaTitulo::Pagar: return "Fornec[F3] Funcion[F4] Indica[F5] Reven[F6]";
        case TFamiliaTitulo::Comissao: return "Revenda [ F3 ] Funcionário [ F4 ]";
        default: return "Cliente[F3] Func[F4] Reven[F5]";
    }
}

QString TVisao::RotuloConta() const {
    return Partes() == TFamiliaTitulo::Receber ? "Conta Depósito" : "Conta Saque";
}

// Rights that differ by view come from `Direitos`; the others are fixed keys, tested along with
// the types that have the button. A null key alone hides a button: `NaoPagar` has only `Ver` and
// `Imprimir`, so including, altering and excluding are refused there to everybody.
bool TVisao::Oferece(TComando comando) const {
    // `em(Pagar, Receber)` unfolds to `Tipo == Pagar || Tipo == Receber`.
    const auto em = [this](auto... tipos) { return ((Tipo == tipos) || ...); };
    switch (comando) {
        case TComando::Incluir: return Concedido(Direitos.Incluir);
        case TComando::Alterar:
        case TComando::EnviarDocumento: return Concedido(Direitos.Alterar);
        case TComando::Excluir: return Concedido(Direitos.Excluir);
        case TComando::Imprimir: return Concedido(Direitos.Imprimir);
        case TComando::Rateio: return Concedido(Direitos.Ratear);
        case TComando::Distribuir: return Concedido(Direitos.Distribuir);
        case TComando::Comissao: return Concedido(Direitos.Comissao);
        case TComando::BaixaMultipla: return em(Pagar, Receber, ComissaoPagar) && TemDireito("financeirobaixamultipla");
        case TComando::NfeServico: return em(Receber, Recebido) && TemDireito("cpraemitirnfes");
        // `Perdido` and `NaoPagar` are names of buttons as well as of types: the case means the
        // button, the argument of `em` the type. One right covers these two buttons and their
        // `Ativar` counterparts.
        case TComando::Perdido: return em(Receber) && TemDireito("cpralterarperdido");
        case TComando::NaoPagar: return em(Pagar) && TemDireito("cpralterarperdido");
        case TComando::AtivarNaoPagar: return em(NaoPagar) && TemDireito("cpralterarperdido");
        case TComando::AtivarPerdido: return em(Perdido) && TemDireito("cpralterarperdido");
        case TComando::Historico:
            // The three open views show it to everybody; a view that may have moved titles asks
            // for the right.
            return em(Pagar, Receber, ComissaoPagar) || (TemHistorico() && TemDireito("CprVerHistorico"));
        case TComando::Recibo: return em(Pagar, Receber, Pago, Recebido, ComissaoPagar, ComissaoPaga);
        case TComando::Agrupar: return em(Pagar, Receber, Recebido);
        // For a title already paid the button is not enough: `ExigeCustodiavel` also asks for the
        // right to change the received value.
        case TComando::Custodia: return em(Receber, Recebido) && Concedido(Direitos.Alterar);
        case TComando::Boleto: return em(Receber);
        case TComando::Clonar: return em(Pagar, Receber, Recebido, ComissaoPagar) && Concedido(Direitos.Incluir);
        case TComando::Ativo: return false;
        // `NaoPagar` has no key to include or alter, so there is nothing to save or cancel in it;
        // the other views show these whatever the user's rights.
        case TComando::Realizado:
        case TComando::Conciliado:
        case TComando::Cancelar:
        case TComando::Gravar:
        case TComando::Vinculado: return Tipo != NaoPagar;
        // A new command without a case of its own lands here and is shown in each view to every
        // user.
        default: return true;
    }
}

// The table holds vectors and is filled at program start, so static objects of other files must
// not call this while they are being built.
std::span<const TVisao> Visoes() {
    return Tabela;
}

// The reference is to a row of the table and may be kept. A type added to the enum needs a row
// here too, or asking for its view throws.
const TVisao& VisaoDoTipo(TTipoTitulo tipo) {
    const auto* visao = std::ranges::find(Tabela, tipo, &TVisao::Tipo);
    if (visao == std::end(Tabela)) throw TErro("Tipo de lançamento desconhecido.");
    return *visao;
}

// The null test goes first, so that `TemDireito` is never called with null from here.
bool Concedido(const char* chave) {
    return chave && TemDireito(chave);
}

// `Perdido` has no `Retroativo` key, for example, so `ExigeDataLiberada` asks nothing there for a
// date of any age.
bool Liberado(const char* chave) {
    return !chave || TemDireito(chave);
}

}  // namespace torvic
