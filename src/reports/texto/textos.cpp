/*
 * Holds three dialogs around a text: one to read or edit it, one to add a note to a table column,
 * and one to show a memo or file and print it. Each builds its controls in its constructor and is
 * run through Executa by a small function. The first two check in Fechando that closing loses no
 * unsaved text. The third sends its text to a template, to its caller or to the functions of
 * impressao_texto, depending on the request.
 */
#include "reports/textos.h"

#include <QScreen>

#include "common/chaves/direitos.h"
#include "common/tabelas/memos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "platform/dataset/dataset.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/controles/memo.h"
#include "reports/impressao_texto.h"
#include "reports/modelos.h"

namespace torvic {
namespace {

constexpr char SemRegistro[] = ", o registro não foi encontrado e nada foi gravado !!!";

QString TextoDoArquivo(const QString& nome) {
    const QString caminho = CaminhoPrograma("txt/" + nome);
    // An existing folder is refused as well, which also covers an empty name, as that leads to the
    // "txt" folder itself.
    if (!QFileInfo(caminho).isFile()) throw Erro("O arquivo " + caminho + " não foi encontrado");
    return LeLinhas(caminho).join('\n');
}

QString DescricaoDaImpressora(const TPedidoMemo& pedido) {
    // The template is tested first here, as in BtImprimeClick, so the footer describes the way
    // that will be taken.
    if (pedido.Modelo.contains(".fr3")) return " Fast impressora = " + PrimeiraMaiuscula(pedido.TipoImpressora);
    if (pedido.TipoImpressora.isEmpty()) return " Não definido impressora sistema assumirá genérica";
    return " Tipo de impressora = " + PrimeiraMaiuscula(pedido.TipoImpressora);
}

/// A part of a model's name is enough.
bool ImpressoraDeCupom(const QString& tipo) {
    static const QString Termicas =
        "TÉRMICA FAST,EPSON TM-T20,EPSON TM-T81,EPSON TM-T20,BEMATECH - MP4200TH,BEMATECH - MP2100TH,"
        "BEMATECH - MP2500TH";
    static const QString Bobinas =
        "BOBINA 7 CM,BEMATECH - MP20CI,PAPEL DE CARTÃO DE CRÉDITO,BEMATECH - MP20MI,BEMATECH - TERMICA,"
        "BEMATECH - MP4200,BOBINA 15 CM,BOBINA 10 CM,BOBINA 12 CM";
    const QString nome = tipo.toUpper();
    // An empty name is excluded first because every string contains it. The last two types must
    // match whole, while "TM-T81" is enough for a printer on the lists.
    return !nome.isEmpty() &&
           (Termicas.contains(nome) || Bobinas.contains(nome) || nome == "PROCOMP" || nome == "BEMATECH - MP4000TH");
}

}  // namespace

// The base class is initialised before pedido_, so the title is read before the request is moved
// away. From then on only pedido_ may be used.
TVisualizar::TVisualizar(TPedidoTexto pedido) : TForm(pedido.Titulo, "Visualizar"), pedido_(std::move(pedido)) {
    const bool editavel = pedido_.Dataset || !pedido_.Tabela.isEmpty();
    MemoView = new TMemo({.SomenteLeitura = !editavel});
    MemoView->DefineTexto(pedido_.Texto.trimmed());
    Monta({MemoView});
    if (editavel)
        Rodape()->Adiciona(
            "&Salvar", "gravar", [this] { BtSalvarClick(); }, "Alt + S - Salvar");
    Rodape()->AdicionaSaida("Saída ( esc )");
    DefineTamanho(screen()->size().width() / 2, screen()->size().height() / 2);
    // Taken last, once the memo has its text, so that filling the window does not count as a
    // change.
    retrato_.Tira(this);
}

void TVisualizar::Fechando() {
    if (retrato_.Mudou()) PerguntaSeGrava([this] { Salva(); });
}

void TVisualizar::BtSalvarClick() {
    Salva();
    // A new snapshot after saving keeps Fechando from asking about text that is already stored.
    // This matters most with a dataset, where the window stays open for further changes.
    retrato_.Tira(this);
    if (!pedido_.Dataset) accept();
}

void TVisualizar::Salva() {
    if (TDataset* dados = pedido_.Dataset) {
        // The row has to be in edit mode before the field is assigned, and the change is stored by
        // Grava.
        dados->Edita();
        (*dados)[pedido_.Campo] = ComCrLf(MemoView->Texto()).trimmed();
        dados->Grava();
        return;
    }
    // The success message comes only after GravaMemo's result has passed; otherwise the user is
    // told that no record was found.
    Exige(GravaMemo(pedido_.Tabela, pedido_.Campo, pedido_.Condicao, MemoView->Texto()), SemRegistro);
    Adverte(", alterações gravadas !!!");
}

QString VisualizarTexto(const TPedidoTexto& pedido) {
    // Becomes null if the control is destroyed while the window is open, so the focus never goes
    // to a dead widget.
    const QPointer<QWidget> controle = pedido.Controle;
    TVisualizar janela(pedido);
    janela.Executa();
    if (controle) Foco(controle);
    // Read from the memo after the window has closed, whether or not the text was saved. The
    // window object still exists here, and so does its memo.
    return janela.MemoView->Texto();
}

TFrmComplementarMemo::TFrmComplementarMemo(QString tabela, QString coluna, qint64 recno, const QString& titulo)
    : TForm(titulo.isEmpty() ? "Complementar observação livre" : titulo, "FrmComplementarMemo"),
      MemoDestino(new TMemo),
      tabela_(std::move(tabela)),
      coluna_(std::move(coluna)),
      recno_(recno) {
    Monta({MemoDestino});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { BtSigaClick(); }, "Executa função Alt + S");
    Rodape()->AdicionaSaida("Saída ( esc )");
    DefineTamanho(560, 300);
}

bool TFrmComplementarMemo::Ativar(const QString& tabela, const QString& coluna, qint64 recno, const QString& titulo) {
    // Only BtSigaClick accepts the window, and only after writing, so true means that the note is
    // stored.
    return TFrmComplementarMemo(tabela, coluna, recno, titulo).Executa();
}

void TFrmComplementarMemo::Fechando() {
    if (!gravado_ && !MemoDestino->Vazio()) ExigeDescarte();
}

void TFrmComplementarMemo::BtSigaClick() {
    // A note of nothing but blanks counts as giving up: nothing is written and Ativar answers
    // false.
    if (MemoDestino->Texto().trimmed().isEmpty()) return reject();
    Exige(ComplementaMemo(tabela_, coluna_, recno_, MemoDestino->Texto()), SemRegistro);
    // Set before accept(), so that Fechando does not take the stored note for one about to be
    // lost.
    gravado_ = true;
    accept();
}

TShowMemoForm::TShowMemoForm(TPedidoMemo pedido) : TForm(pedido.Titulo, "ShowMemoForm"), pedido_(std::move(pedido)) {
    // An empty Memo is still a text and is shown as such; the file is read only when there is none
    // at all. Reading comes before the controls are made, so a missing file throws without a
    // half-built window.
    const QString texto = pedido_.Memo ? *pedido_.Memo : TextoDoArquivo(pedido_.Arquivo);
    Memo = new TMemo({.SomenteLeitura = true, .Monoespacado = true});
    DefineFonte(Memo, true);
    if (pedido_.Centrado) {
        Memo->setLineWrapMode(QPlainTextEdit::WidgetWidth);
        Memo->document()->setDefaultTextOption(QTextOption(Qt::AlignHCenter));
    }
    Memo->DefineTexto(texto);
    Monta({Memo});

    QLabel* titulo = Legenda(pedido_.Titulo);
    DefineFonte(titulo, true, 12);
    titulo->setIndent(Espaco);
    Barra()->Adiciona(titulo);
    Barra()->ADireita();
    auto* imprime = Barra()->Adiciona(
        "&Imprimir", "imprimir", [this] { BtImprimeClick(); }, "Imprimir");
    Barra()->Adiciona(
        "Esc", "saida", [this] { close(); }, "Saída");
    if (pedido_.Titulo.isEmpty())
        EstadoBotao(imprime, "false");
    else
        Rodape()->AdicionaAEsquerda(Legenda(DescricaoDaImpressora(pedido_)));
    DefineTamanho(760, screen()->size().height() * 8 / 10);
}

// The order decides: a template wins over the caller, and the caller over the printer type. Only
// those two ways close the window and make MostraMemo answer true; after the others it stays open
// and can print again.
void TShowMemoForm::BtImprimeClick() {
    constexpr int Pontos = 7;
    const QString texto = Memo->Texto();
    if (pedido_.Modelo.contains(".fr3")) {
        ImprimeFast({.Modelo = pedido_.Modelo,
                     .TituloPrincipal = Variaveis.EmpresaNomeCompleto,
                     .Dados = {LinhaUnica({{"forma", texto}})},
                     .Saida = {.Modo = TModoRelatorio::Imprimir}});
        accept();
    } else if (pedido_.ChamadorImprime) {
        accept();
    } else if (ImpressoraDeCupom(pedido_.TipoImpressora)) {
        // Splitting keeps empty lines, so the spacing of the text survives. A type such as "BOBINA
        // 7 CM" is accepted here but unknown to ImprimeTexto, which then uses the raw printer
        // under its current name.
        ImprimeTexto(pedido_.TipoImpressora, Pontos, texto.split('\n'));
    } else {
        ImprimeLinhasDos(texto.split('\n'));
    }
}

bool MostraMemo(const TPedidoMemo& pedido) {
    return TShowMemoForm(pedido).Executa();
}

}  // namespace torvic
