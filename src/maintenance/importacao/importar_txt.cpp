/*
 * Shows the form where the user marks which imports to run, and runs them one after another in
 * their fixed order. Each marked file is first read for unusual rates, which the user must accept,
 * and then imported with progress shown. Each import is complete in itself: a failure in a later
 * one does not undo those before it.
 */
#include "maintenance/importacao/importar_txt.h"

#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "maintenance/importacao/importacao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

QString Contador(qint64 linhas) {
    return "Qtde Importado = " + QString::number(linhas);
}

}  // namespace

void TImportarTxt::MostraCapturarTxt() {
    TImportarTxt().Executa();
}

TImportarTxt::TImportarTxt() : TForm("Importar Arquivo Txt", "ImportarTxt") {
    for (const TImportacao& importacao : Importacoes()) BoxFilial->Adiciona(importacao.Nome);
    QLabel* pasta =
        Nota("Os arquivos estoque.txt, cliente.txt e fornecedor.txt são lidos de " + CaminhoPrograma("txt"));
    pasta->setWordWrap(true);
    Monta({{"Marque o que deseja importar", BoxFilial, 1}, pasta, PnImportar, Progresso});
    PnImportar->hide();
    Progresso->hide();
    Rodape()->Adiciona("(Enter) Siga", "siga", [this] { ImportarTxtSiga(); });
    SaidaFilial = Rodape()->Adiciona("(Esc) Saída", "saida", [this] { close(); });
    // Enter in the list does the same as the button.
    AoTeclar(BoxFilial, Qt::Key_Return, [this] { ImportarTxtSiga(); });
    DefineTamanho(440, 290);
}

void TImportarTxt::ImportarTxtSiga() {
    if (!TemDireito("utilitarioimportartxt", true)) return;
    Exige(BoxFilial->AlgumMarcado(), ", marque o que deseja importar !!!", BoxFilial);
    for (const TImportacao& importacao : Importacoes()) {
        if (!BoxFilial->Marcados().contains(importacao.Nome)) continue;
        PnImportar->setText(Contador(0));
        PnImportar->show();
        Progresso->show();
        qint64 importadas = 0;
        // Runs on every way out of this round. The final count is of lines read, so with 100 lines
        // of which 3 are skipped, progress ends at 97 and this then shows 100.
        const auto mostraResultado = qScopeGuard([&] {
            PnImportar->setText(Contador(importadas));
            Progresso->hide();
        });
        try {
            // Comes back empty if reading already refused some line, so no question is asked about
            // a file that the import will reject.
            const QString taxas = TaxasIncomuns(importacao);
            if (!taxas.isEmpty() &&
                !Confirma(", " + taxas + ".\nOs juros daqui são ao dia. Importa com essas taxas ?")) {
                FocoEAborta(BoxFilial);
            }
            // Made only after the question, and gone before a handler below runs, since it belongs
            // to the `try` block.
            TTrabalhoLongo trabalho(TMostrador{.Gauge = Progresso, .Cancelar = SaidaFilial});
            importadas = ImportaTxt(importacao, [&](qint64 feito, qint64 total) {
                PnImportar->setText(Contador(feito));
                trabalho.Avanca(feito, total);
            });
        } catch (const TErro& erro) {
            // The guard has not run yet at this point, so the count of a failed import is cleared
            // here, before the refusal.
            PnImportar->setText(Contador(0));
            Recusa(erro.what(), BoxFilial);
        }
        // What is done loses its mark, so that a second try goes on from the one that failed.
        BoxFilial->Marca(importacao.Nome, false);
    }
}

}  // namespace torvic
