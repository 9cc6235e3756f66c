/*
 * Issues a bank slip, payment booklet, invoice or receipt for titles given by their recno.
 * EmiteDocumento checks the user's right, then that none of the titles has unsaved changes in an
 * open accounts form, and then reads them from the database. Nothing is issued unless every one
 * asked for came back and is still open.
 */
#include "finance/vinculos/documentos_avulsos.h"

#include "common/sessao/alcance.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "finance/boletos/emissao.h"
#include "finance/carne/carne.h"
#include "finance/contas/cpr_contas.h"
#include "finance/impressos/fatura.h"
#include "finance/recibo/recibo_novo.h"

namespace torvic {
namespace {

/// The client's page opens over the accounts, where one of them may be being typed: the paper would have what it said
/// before. A name over its client's is only what was looked for.
void ExigeSalvos(const std::vector<qint64>& recnos) {
    auto* contas = FormAberto<TCprContas>();
    // Passes unless the row being edited is among those asked for. With row 12 in edit and 12 and
    // 15 requested, a changed value refuses, while a change to the client's name alone goes
    // through.
    if (!contas || !contas->RecPag().EmEdicao() || std::ranges::count(recnos, contas->RecPag().Recno()) == 0) return;
    Exige(std::ranges::all_of(contas->RecPag().Alterados(),
                              [](const TCampo* campo) { return campo->Nome() == "cliente"; }),
          ", este lançamento está sendo alterado no Contas a Receber. Volte e salve-o antes !!!");
}

}  // namespace

void EmiteDocumento(TDocumentoDeTitulos documento, const std::vector<qint64>& recnos) {
    Exige(PodeEmitir(documento), ", você não tem direito a emitir este documento !!!");
    ExigeSalvos(recnos);
    const std::vector<TTitulo> titulos = LeTitulos({.Tabela = "recpag",
                                                    .Condicao = TSql{"recno in (?)", recnos}.E(Visiveis("recpag")),
                                                    .Ordem = "datavencimento,recno"});
    // A title that is gone or not visible shows up as a shorter list: three asked for and two read
    // is a refusal. The test for empty is needed because, with no recnos, the sizes match and
    // all_of holds for nothing.
    Exige(!titulos.empty() && titulos.size() == recnos.size() && std::ranges::all_of(titulos, &TTitulo::AReceber),
          ", algum dos títulos foi pago, excluído ou dado como perdido: confira a lista. No Contas a Receber, o "
          "recibo de um já pago sai no Tipo Recebido, e um perdido volta com Ativar, no Tipo Perdido !!!");
    switch (documento) {
        case TDocumentoDeTitulos::Boleto: return BoletoEmitir(titulos);
        case TDocumentoDeTitulos::Carne:
            return TEstoqueMovimentoCarne{TConfigCarne::Le(), FolhasDoCarne(titulos)}.Imprime();
        case TDocumentoDeTitulos::Fatura: return ImprimeFatura(titulos);
        // Dated by the server, so the station's clock does not matter.
        case TDocumentoDeTitulos::Recibo: TReciboNovo(MontaRecibo(titulos, DataServidor())).Executa();
    }
}

}  // namespace torvic
