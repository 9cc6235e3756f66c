/*
 * Keeps the clerk's marks on a grid of titles and issues boletos and other documents for them on
 * the workstation's printers. The marks are held by `recno`, apart from the dataset, so they
 * outlive a new reading of the list. ListaMudou must follow each reading, to drop the marks that
 * no longer apply and to enable the buttons. Emite takes the marked titles, or else the one at
 * hand, and then has the owner read the list again.
 */
#include "registry/clientes/documentos_da_vida.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "platform/widgets/grade/marca.h"
#include "reports/impressoras.h"

namespace torvic {
namespace {

struct TBotaoDeDocumento {
    TDocumentoDeTitulos Documento;
    const char* Rotulo;
    const char* Icone;
    /// The workstation's setting that names its printer.
    const char* Impressora;
};

using enum TDocumentoDeTitulos;
constexpr TBotaoDeDocumento Botoes[] = {{Boleto, "&Boleto", "boleto", "vidaimpressoraboleto"},
                                        {Carne, "Car&nê", "bordero", "vidaimpressoracarne"},
                                        {Fatura, "&Fatura", "relatorio", "vidaimpressorafatura"},
                                        {Recibo, "&Recibo", "recibo", "vidaimpressoracomprovante"}};

}  // namespace

void NaImpressoraDaVida(const QString& coluna, const TAcao& imprime) {
    const TSql sql{"select ? from ?", Identificador(coluna), Identificador(Variaveis.NomeConfigGrl())};
    const QString impressora = LeSql(sql, ConexaoDaTabela("configgrl")).Valor().Texto().trimmed();
    // When that printer does not pass the check, the work still runs, on the one already in use.
    if (!VerificaImpressora(impressora, false, "Vida do Cliente")) return imprime();
    // Both settings go back when this scope ends, even by an exception, so `imprime` must be done
    // with the printer when it returns.
    const QScopedValueRollback escolhida(Impressoras.ImpressoraEscolhida), atual(Impressoras.NomeImpressoraAtual);
    EscolheImpressora(impressora);
    Impressoras.NomeImpressoraAtual = Impressoras.ImpressoraEscolhida;
    imprime();
}

TDocumentosDaVida::TDocumentosDaVida(TGrade* abertos, TRodape* rodape, TAcao recarrega)
    : grade_(abertos), recarrega_(std::move(recarrega)) {
    // The grid's earlier painter is kept and called first, so its colours stay. A painter assigned
    // after this one would lose the mark boxes.
    grade_->AoPintar = [this, pinta = grade_->AoPintar](const TRegistro& titulo, const TCampo& coluna,
                                                        TCelula& celula) {
        pinta(titulo, coluna, celula);
        if (coluna.Nome() == "documento") celula.Figura = CaixaDeMarca(marcados_.contains(titulo["recno"].Inteiro()));
    };
    AoMarcar(grade_, [this] { AlternaMarca(); });
    grade_->AoEscolherLinha = [this] { aMao_ = grade_->Dataset()->Recno(); };
    for (const TBotaoDeDocumento& item : Botoes) {
        // The action keeps a reference to `item`, which stays valid because the table lives as
        // long as the program.
        QPushButton* botao = Botao(
            item.Rotulo, item.Icone, [this, &item] { Emite(item.Documento, item.Impressora); },
            "Dos títulos marcados (Espaço marca), ou então do título atual");
        rodape->AdicionaAEsquerda(botao);
        // Only ListaMudou enables it, and only if it gets into `permitidos_` below.
        botao->setEnabled(false);
        if (PodeEmitir(item.Documento) && (item.Documento != Boleto || TemDireito("vidagerarboleto")))
            permitidos_.push_back(botao);
    }
}

void TDocumentosDaVida::ListaMudou() {
    QSet<qint64> listados;
    for (const TRegistro& titulo : *grade_->Dataset())
        if (titulo["tipo"] != "4") listados << titulo["recno"].Inteiro();
    // A title of tipo 4 may still be listed but loses its mark: with 5 and 7 marked, and 7 now of
    // that tipo, only 5 stays.
    marcados_.intersect(listados);
    grade_->Dataset()->Localiza("recno", aMao_);
    for (QAbstractButton* botao : permitidos_) botao->setEnabled(!listados.isEmpty());
}

bool TDocumentosDaVida::VaiAosTitulos() {
    // Read before Foco, which brings the grid into view and would make the answer true each time.
    const bool aVista = grade_->isVisible();
    Foco(grade_);
    return aVista;
}

void TDocumentosDaVida::AlternaMarca() {
    const qint64 recno = grade_->Dataset()->Recno();
    // `remove` tells whether there was a mark, so one call serves both ways. A `recno` of 0 is
    // never marked.
    if (recno != 0 && !marcados_.remove(recno)) marcados_ << recno;
    grade_->viewport()->update();
}

void TDocumentosDaVida::Emite(TDocumentoDeTitulos documento, const QString& colunaDaImpressora) {
    if (!VaiAosTitulos()) return;
    TDataset& titulos = *grade_->Dataset();
    if (!marcados_.isEmpty() && !marcados_.contains(titulos.Recno()))
        titulos.Localiza([&](const TRegistro& titulo) { return marcados_.contains(titulo["recno"].Inteiro()); });
    // Set before `recarrega_`, since ListaMudou goes back to this title after the new reading.
    aMao_ = titulos.Recno();
    std::vector<qint64> recnos{marcados_.begin(), marcados_.end()};
    if (recnos.empty()) recnos = {aMao_};
    Protege([&] { NaImpressoraDaVida(colunaDaImpressora, [&] { Navegacao.EmiteDocumento(documento, recnos); }); });
    recarrega_();
}

}  // namespace torvic
