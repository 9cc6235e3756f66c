/*
 * Drives a rich-text editor bound to a database field and checks what reaches the table as well as
 * what shows on screen. Each test builds its own form with two fresh rows. An edit is stored by
 * moving to another row or by Grava, and dropped by Cancela; Gravado then queries the table past
 * the dataset.
 */
#include "platform/widgets/controles/editor_formatado.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QMimeData>
#include <QTextBlock>
#include <QWheelEvent>

#include "platform/formatado/documento.h"
#include "platform/widgets/form.h"
#include "support/gestos.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

const QString Rtf = R"({\rtf1\ansi\qc\b Antigo\par})";

// Row 1 starts as null and row 2 holds Rtf. Conexao, Dados and Editor are made in that order
// before the body runs, so the editor is tied to a dataset that is opened only later.
struct TContratos : TForm {
    TContratos() : TForm("Contratos") {
        Conexao.Executa("create table contrato (recno int auto_increment primary key, texto longblob) charset latin1");
        Conexao.Executa({"insert into contrato (texto) values (null), (?)", Rtf});
        Dados.Abre(Conexao, TSelecao{.Tabela = "contrato", .Ordem = "recno"});
        Monta({BarraDeFormatacao(Editor), Editor});
        DefineTamanho(640, 300);
        Ativa(*this);
        Editor->setFocus();
    }

    QString Gravado(int recno) { return Conexao.Valor({"select texto from contrato where recno=?", recno}).Texto(); }

    TConexao Conexao{BancoDeTeste()};
    TDataset Dados;
    TEditorFormatado* Editor = new TEditorFormatado(Dados, "texto");
};

TEST(EditorFormatado, StoresWhatWasTypedWithItsFormattingAndLeavesAnUntouchedTextAlone) {
    TContratos form;
    Clica(form, "Centralizar");
    Digita(form, "Título\n");
    Clica(form, "Alinhar à esquerda");
    Tecla(form, Qt::CTRL | Qt::Key_B);
    Digita(form, "forte");
    EXPECT_TRUE(BotaoDe(form, "Negrito (Ctrl+B)")->isChecked());
    // This sign has no code in latin1, the charset of the table, so reading it back proves that
    // such characters survive storage.
    form.Editor->insertPlainText(" ≥");
    QImage figura(40, 20, QImage::Format_RGB32);
    figura.fill(Qt::blue);
    form.Editor->InsereImagem(figura);
    SalvaPng(form, "editor_formatado");

    form.Dados.Proximo();
    EXPECT_EQ(form.Editor->toPlainText(), "Antigo");
    EXPECT_TRUE(BotaoDe(form, "Centralizar")->isChecked());
    // A text just loaded has no step to take back, so this must neither empty it nor begin an
    // edit.
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    for (QComboBox* lista : form.findChildren<QComboBox*>()) {
        // One notch down, which would move an ordinary combo box to its next entry and so change
        // the formatting.
        QWheelEvent giro({5, 5}, lista->mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(lista, &giro);
    }
    form.Editor->DefineSomenteLeitura(true);
    form.Editor->selectAll();
    Tecla(form, Qt::CTRL | Qt::Key_I);
    form.Editor->InsereImagem(figura);
    EXPECT_FALSE(form.Dados.EmEdicao());
    // The string must be the stored one itself, as one written anew from the document could
    // differ.
    EXPECT_EQ(form.Editor->Texto(), Rtf);

    TTextoFormatado lido;
    lido.Le(form.Gravado(1));
    // An image counts as one object replacement character in plain text.
    EXPECT_EQ(lido.toPlainText(), QString("Título\nforte ≥") + QChar(QChar::ObjectReplacementCharacter));
    EXPECT_EQ(lido.firstBlock().blockFormat().alignment(), Qt::AlignHCenter);
    EXPECT_TRUE(lido.lastBlock().begin().fragment().charFormat().font().bold());
    EXPECT_EQ(lido.Imagem(lido.lastBlock().textFormats().last().format.toImageFormat()).pixelColor(0, 0), Qt::blue);
}

TEST(EditorFormatado, CtrlZTakesBackNothingThatIsStored) {
    TContratos form;
    Digita(form, "um");
    form.Dados.Grava();
    // Qt joins typing in one run into a single undo step, so without a break at Grava this Ctrl+Z
    // would take "um" too.
    Digita(form, " dois");
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(form.Editor->toPlainText(), "um");
}

TEST(EditorFormatado, CancellingBringsTheTextBackAndAnEmptiedOneIsStoredEmpty) {
    TContratos form;
    form.Dados.Proximo();
    auto* colado = new QMimeData;
    // The image names a local file and must be left out: no replacement character may stand
    // between "novo" and "Antigo".
    colado->setHtml("<i>novo</i><img src='/etc/a.png'>");
    QApplication::clipboard()->setMimeData(colado);
    form.Editor->paste();
    EXPECT_EQ(form.Editor->toPlainText(), "novoAntigo");
    form.Dados.Cancela();
    EXPECT_EQ(form.Editor->toPlainText(), "Antigo");

    form.Editor->selectAll();
    Digita(form, "\b");
    form.Dados.Grava();
    EXPECT_EQ(form.Gravado(2), "");
}

}  // namespace
}  // namespace torvic
