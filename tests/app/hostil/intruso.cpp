/*
 * Types a difficult text into the fields and cells of a window, confirms it, and checks that
 * whatever shows it shows it unchanged. Tentativas gives the things to try in a window, and most
 * of the work is done by Invade, which fills an area and presses its confirming button. Each modal
 * window passes through Atende, which adds its text to Mensagens. Invade watches that list grow: a
 * new message makes it mend a field and confirm again. ConfereTexto is the judge for all texts, on
 * the screen and elsewhere.
 */
#include "app/hostil/intruso.h"

#include <QClipboard>
#include <QGroupBox>
#include <QTabBar>
#include <QTextDocumentFragment>
#include <QTextEdit>

#include "finance/condicoes/pagamento_venda.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"
#include "support/gestos_grade.h"

namespace torvic {
namespace {

// The marked text comes first, so a field that cuts off the excess still keeps it whole if it has
// room for it.
const QString Comprido = TextoDoIntruso + QString(300, 'W');

/// What Qt makes of a text whose format it has to guess.
QString Adivinhado(const QString& texto) {
    return Qt::mightBeRichText(texto) ? QTextDocumentFragment::fromHtml(texto).toPlainText() : texto;
}

// Turns &Gravar into Gravar and && into &. A typed & that was not doubled for display is lost
// here, and ConfereTexto then misses it.
QString SemLetraDeAtalho(QString rotulo) {
    return rotulo.replace(QRegularExpression("&(.)"), "\\1");
}

/// The texts of a control, as they are drawn.
QStringList Exibidos(const QWidget* controle) {
    QStringList textos{controle->windowTitle(), Adivinhado(controle->toolTip()),
                       controle->property("plainText").toString()};
    const QString texto = controle->property("text").toString();
    if (const auto* rotulo = qobject_cast<const QLabel*>(controle)) {
        // Rich text is read as it appears, without its tags. So a typed tag that took effect as
        // formatting is missing from the result and gets noticed.
        if (rotulo->textFormat() == Qt::RichText) return textos << QTextDocumentFragment::fromHtml(texto).toPlainText();
        return textos << (rotulo->textFormat() == Qt::PlainText ? texto : Adivinhado(texto));
    }
    if (qobject_cast<const QAbstractButton*>(controle)) return textos << SemLetraDeAtalho(texto);
    if (const auto* grupo = qobject_cast<const QGroupBox*>(controle)) textos << SemLetraDeAtalho(grupo->title());
    if (const auto* editor = qobject_cast<const QTextEdit*>(controle)) textos << editor->toPlainText();
    if (const auto* abas = qobject_cast<const QTabBar*>(controle)) {
        for (int i = 0; i < abas->count(); ++i) textos << SemLetraDeAtalho(abas->tabText(i));
    }
    if (const auto* lista = qobject_cast<const QAbstractItemView*>(controle); lista && lista->model()) {
        const QAbstractItemModel& modelo = *lista->model();
        // At most the first five rows are read, each with all its columns.
        for (int linha = 0; linha < std::min(modelo.rowCount(), 5); ++linha) {
            for (int coluna = 0; modelo.hasIndex(linha, coluna); ++coluna) {
                const QModelIndex celula = modelo.index(linha, coluna);
                textos << celula.data().toString() << Adivinhado(celula.data(Qt::ToolTipRole).toString());
            }
        }
    }
    return textos << texto;
}

void ConfereJanela(QWidget& janela) {
    // findChildren leaves out the window itself, whose title and texts count as well.
    for (const QWidget* controle : janela.findChildren<QWidget*>() + QWidgetList{&janela}) {
        for (const QString& texto : Exibidos(controle))
            ConfereTexto(texto, janela.windowTitle() + ", " + controle->metaObject()->className());
    }
}

// Takes only writable controls tied to data. Numbers, dates and masked fields are left out,
// because they could not hold the text anyway; what remains are plain edits, editable combos and
// scrolling text areas.
bool AceitaTexto(QWidget* controle) {
    const auto* dados = dynamic_cast<TControleDeDados*>(controle);
    if (!dados || dados->SomenteLeitura() || controle->property("readOnly").toBool()) return false;
    if (dynamic_cast<TEditNumero*>(controle) || dynamic_cast<TEditData*>(controle)) return false;
    if (const auto* edit = qobject_cast<QLineEdit*>(controle)) return edit->inputMask().isEmpty();
    return controle->property("editable").toBool() || controle->inherits("QAbstractScrollArea");
}

void Cola(QWidget& janela, const QString& texto) {
    Tecla(janela, Qt::CTRL | Qt::Key_A);
    QGuiApplication::clipboard()->setText(texto);
    // Pasting an empty clipboard would leave the old contents standing, so an empty text is a
    // deletion.
    Tecla(janela, texto.isEmpty() ? Qt::Key_Delete : Qt::CTRL | Qt::Key_V);
}

void FechaLista() {
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
}

/// Pastes the text into the selected cell and leaves it. False when the cell took no typing, or refused the text.
bool ColaNaCelula(TGrade& grade, const QString& texto) {
    const int coluna = grade.ColunaAtual();
    // Enter may lead from the last column to the fields below the grid.
    const auto saiu = [&grade] { return FormDe(&grade) && FormDe(&grade)->ControleAtivo() != &grade; };
    const auto digitando = [&] { return grade.ColunaAtual() == coluna && grade.Dataset()->TemDigitacao(); };
    // One typed letter shows whether the cell can be edited at all. If the grid is not then in the
    // middle of typing in the same column, nothing is pasted.
    Digita(grade, "x");
    FechaLista();
    if (!digitando()) return false;
    Cola(grade, texto);
    Tecla(grade, Qt::Key_Return);
    FechaLista();
    // Asked first, since leaving the grid means that the text was taken, even though the column
    // may be unchanged.
    if (saiu()) return true;
    // Still typing in the same column after Enter means a refusal. Escape drops the text, so that
    // the next one can be tried.
    if (digitando()) Tecla(grade, Qt::Key_Escape);
    return grade.ColunaAtual() != coluna;
}

/// By column, the texts that are left to try in a cell: some tables refuse an apostrophe, and the last is what it held.
using TReservas = QHash<const TCampo*, QStringList>;

/// Gives the selected cell the next text that it takes. False when none was left.
bool TentaNaCelula(TGrade& grade, TReservas& reservas) {
    QStringList& textos = reservas[grade.CampoAtual()];
    if (textos.isEmpty()) return false;
    // Each text is taken off the list as it is tried, so none is tried twice. True is returned
    // even if the last one was refused too; the next call for this column finds the list empty and
    // returns false.
    while (!textos.isEmpty() && !ColaNaCelula(grade, textos.takeFirst())) {
    }
    return true;
}

/// Each text cell of the row that is being added, or of the current one.
void InvadeGrade(TGrade& grade, TReservas& reservas) {
    for (int i = 0; i < std::ssize(grade.Colunas()) && !grade.SomenteLeitura; ++i) {
        const TCampo* campo = grade.Colunas()[i];
        if (campo->Tipo() != TTipoValor::Texto) continue;
        Foco(&grade);
        grade.SelecionaColuna(i);
        // The long text goes first, then the same without apostrophes, and last the old value,
        // which lets the row be confirmed when neither is accepted. TentaNaCelula uses these up
        // now, and what is left serves when a later confirmation is refused.
        reservas[campo] = {Comprido, QString(Comprido).remove('\''), campo->Texto()};
        TentaNaCelula(grade, reservas);
    }
}

/// The payment terms are confirmed twice: first they become rows, which have texts of their own.
void InvadeParcelas(TPagamentoVenda& form) {
    DefineTextoDoControle(ControleDe(form, "CbFormaParcela"), "BOLETO");
    Tecla(form, Qt::Key_F7);
    TGrade* parcelas = ControleDe<TGrade>(form, "DbgPagar");
    if (parcelas->Dataset()->Vazio()) return;
    TReservas reservas;
    InvadeGrade(*parcelas, reservas);
    // Set after InvadeGrade, which would otherwise type over these two cells.
    PreencheCelula(parcelas, "formapagamento", "BOLETO\n");
    PreencheCelula(parcelas, "conciliado", "NÃO\n");
    Foco(ControleDe(form, "Historico"));
    Cola(form, Comprido);
    Tecla(form, Qt::Key_F8);
}

/// The button that has the area's fields taken.
QAbstractButton* Confirmacao(QWidget& area) {
    // The order is a ranking: with both Gravar and Imprimir enabled, Gravar is pressed.
    for (const char* rotulo : {"Gravar", "Salvar", "Siga", "Confirmar", "Enviar", "Filtrar", "Registrar", "Imprimir"}) {
        if (QAbstractButton* botao = BotaoDe(area, rotulo); botao && botao->isEnabled()) return botao;
    }
    return nullptr;
}

bool EmEdicao(QWidget& janela) {
    return std::ranges::any_of(janela.findChildren<QWidget*>(), [](QWidget* controle) {
        const auto* campo = dynamic_cast<TControleDeDados*>(controle);
        const auto* grade = dynamic_cast<TGrade*>(controle);
        const TDataset* dados = campo ? campo->Dataset() : grade ? grade->Dataset() : nullptr;
        return dados && dados->EmEdicao();
    });
}

/// Takes the first row of the list that is dropped, if any is.
bool EscolheDaLista() {
    QWidget* lista = QApplication::activePopupWidget();
    // Only a list that is a form of the program is chosen from. Another kind of popup, or none,
    // gives false and is left as it is.
    if (!dynamic_cast<TForm*>(lista)) return false;
    Tecla(*lista, Qt::Key_Down);
    Tecla(*lista, Qt::Key_Return);
    FechaLista();
    return true;
}

/// For a required field that is no text.
bool Completa(QWidget* controle) {
    const auto* dados = dynamic_cast<TControleDeDados*>(controle);
    if (!dados || !dados->Vazio() || dados->SomenteLeitura()) return false;
    // A combo gets its last entry and a date a fixed day and hour. Other kinds of control stay
    // empty, and the result is then false.
    if (auto* combo = dynamic_cast<TCombo*>(controle)) combo->DefineTexto(combo->itemText(combo->count() - 1));
    if (auto* data = dynamic_cast<TEditData*>(controle)) data->DefineDataHora({{2024, 3, 20}, {9, 0}});
    return !dados->Vazio();
}

}  // namespace

void ConfereTexto(const QString& texto, const QString& onde) {
    if (!texto.contains("ZQ", Qt::CaseInsensitive)) return;
    // The first expression finds a stretch from ZQ to the nearest QZ, the second says what it must
    // look like. The quotes, backslash and percent sign may be missing, but the rest must be
    // there: if <B> has vanished as a tag, the check fails. A text cut off before QZ gives no
    // match and passes.
    static const QRegularExpression marcado("ZQ((?!ZQ).){0,60}?QZ"), digitado(R"(\AZQ'?"?\\?%?1_<B>&É€\[X\]QZ\z)");
    // The characters of a sealed password are random, and may hold the marks.
    static const QRegularExpression semTexto(R"(\$argon2\S+|[\s|])");
    // Compared in capitals, so that a field which changes the case of what is typed does not fail.
    for (const auto& achado : marcado.globalMatch(QString(texto).remove(semTexto).toUpper()))
        EXPECT_TRUE(achado.captured().contains(digitado)) << qPrintable(onde + ": " + texto.left(200));
}

TIntruso::TIntruso()
    : TCurioso([](const QString&) {
          // Looks at all forms on the screen, since a text typed in one window may turn up in
          // another.
          for (QWidget* form : FormsNaTela()) ConfereJanela(*form);
      }) {}

std::vector<TTentativa> TIntruso::Tentativas(QWidget& janela) {
    std::vector<TTentativa> tentativas;
    for (TTentativa& clique : Botoes(janela)) {
        // The & is taken out first, as a shortcut letter may stand in the middle of the word.
        if (clique.Descricao.remove('&').contains("Exclu")) continue;  // the rest needs the rows
        tentativas.push_back({clique.Descricao, clique.Alvo, [this, viva = QPointer(&janela), faz = clique.Faz] {
                                  faz();
                                  // The click may have closed the window, hence the guarded
                                  // pointer. The window is filled only if the click has put some
                                  // data into editing and no panel lies open over it.
                                  if (viva && !FormDe(viva)->PainelAberto() && EmEdicao(*viva)) Invade(*viva);
                              }});
    }
    // The organizer's panels open from the cells of a narrow list.
    for (QWidget* controle : janela.findChildren<QWidget*>()) {
        auto* grade = dynamic_cast<TGrade*>(controle);
        if (!grade || !grade->SomenteLeitura || grade->Colunas().size() > 8) continue;
        for (const TCampo* coluna : grade->Colunas()) {
            tentativas.push_back({"double click", grade, [grade, campo = coluna->Nome()] {
                                      // The column is kept by name and looked up again when the
                                      // attempt is made, because the grid may have changed or been
                                      // emptied since the list was drawn up.
                                      if (grade->IndiceColuna(campo) >= 0 && !grade->Dataset()->Vazio())
                                          DuploClique(grade, 0, campo);
                                  }});
        }
    }
    tentativas.push_back({"the window as it opens", &janela, [this, &janela] { Invade(janela); }});
    return tentativas;
}

void TIntruso::Insiste(QWidget& area) {
    Invade(area);
}

void TIntruso::Atende(QWidget& modal) {
    // Text and looks are taken before the base class answers the window, after which it may be
    // gone. Each message is added, a report of success as much as a refusal.
    Mensagens << TextoDaJanela(modal);
    ConfereJanela(modal);
    // A refusal speaks of what was typed; these are the server's and the program's own complaints.
    static const QRegularExpression defeito("Retorno: |Erro inesperado|está sendo gravado|nome válido de tabela");
    EXPECT_FALSE(TextoDaJanela(modal).contains(defeito)) << qPrintable(TextoDaJanela(modal));
    TCurioso::Atende(modal);
}

void TIntruso::Invade(QWidget& alvo) {
    // Guarded pointers, because a click or a key can close the window and delete its controls
    // while this method is still at work.
    const QPointer<QWidget> area = &alvo;
    const QPointer<QWidget> janela = alvo.window();
    const auto aberta = [&] { return area && area->isVisible(); };
    // What each field held before the text was pasted. An entry is removed when its field is
    // mended, so a field is put back only once.
    QHash<QWidget*, QString> anteriores;
    TReservas reservas;
    // A refusal leaves the focus on its field, or selects its column.
    const auto emenda = [&] {
        QWidget* focado = aberta() ? janela->focusWidget() : nullptr;
        // The field was empty before and a list has dropped from it, so a row of that list is a
        // better value than emptiness.
        if (anteriores.contains(focado) && anteriores[focado].isEmpty() && EscolheDaLista())
            return anteriores.remove(focado);
        FechaLista();
        // Asked again, since closing the list may have moved the focus.
        QWidget* recusado = aberta() ? janela->focusWidget() : nullptr;
        if (auto* grade = dynamic_cast<TGrade*>(recusado)) return TentaNaCelula(*grade, reservas);
        if (!anteriores.contains(recusado)) return Completa(recusado);
        // Puts the old value back, and Completa fills the field if that was empty. If the same
        // field is refused again it is no longer in anteriores, and Completa returns false for a
        // filled one. That ends the rounds of confirmation below.
        Cola(*janela, anteriores.take(recusado));
        Completa(recusado);
        return true;
    };

    Ativa(*janela);
    const QWidgetList filhos = alvo.findChildren<QWidget*>();
    // The list is copied into guarded pointers, as filling one field may delete others that are
    // still to come.
    for (const QPointer<QWidget>& controle : QList<QPointer<QWidget>>(filhos.begin(), filhos.end())) {
        if (!aberta()) return;
        auto* grade = dynamic_cast<TGrade*>(controle.data());
        if (!(grade || AceitaTexto(controle)) || !AoAlcance(controle)) continue;
        if (grade && !(grade->Dataset() && grade->Dataset()->EmEdicao())) continue;
        // The field being left may refuse its text and hold the focus. The second try mends that
        // field first and then asks for the focus again.
        for (int vez = 0; vez < 2 && controle && janela->focusWidget() != controle; ++vez) {
            if (vez > 0) emenda();
            Foco(controle);
        }
        FechaLista();
        if (!aberta() || !controle) continue;
        if (grade) InvadeGrade(*grade, reservas);
        // Keys go to whatever has the focus, so without this check the text would replace the
        // contents of some other field.
        if (grade || janela->focusWidget() != controle) continue;
        anteriores[controle] = TextoDoControle(controle);
        Cola(*janela, Comprido);
    }
    if (auto* condicoes = dynamic_cast<TPagamentoVenda*>(area.data())) return InvadeParcelas(*condicoes);
    // The first round is always made while the area is open, as antes is -1. With 3 messages
    // before the click and 4 after it, a field is mended and the button pressed again; with still
    // 3, or nothing left to mend, it ends.
    for (qsizetype antes = -1; aberta() && (antes < 0 || (Mensagens.size() > antes && emenda()));) {
        antes = Mensagens.size();
        ConfereJanela(*janela);
        QAbstractButton* botao = Confirmacao(alvo);
        // An area without an enabled confirming button gets Enter instead.
        botao ? Clica(botao) : Tecla(*janela, Qt::Key_Return);
    }
}

}  // namespace torvic
