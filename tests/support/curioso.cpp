/*
 * Works a window as a user who tries one thing after another. `Explora` opens it and `Continua`
 * runs the tries from position `feitas_`, returning to have the window opened anew when a try may
 * have changed it. After a try, `Arremata` hands the panel and windows left open to `Visita`,
 * which passes those with a new name on to `Insiste`; modal windows reach `Atende` through the
 * robot while the try is still running. `feitas_` is a position in a list rebuilt at each opening,
 * so `Tentativas` must give the same list in the same order.
 */
#include "support/curioso.h"

#include <QFileDialog>
#include <QMenu>
#include <QTabWidget>

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/painel.h"
#include "support/gestos_grade.h"

namespace torvic {
namespace {

constexpr const char* Digitaveis[] = {"QLineEdit", "QPlainTextEdit", "QTextEdit", "QComboBox"};

// The mnemonic mark is dropped first, so "&Fechar" matches "Fechar". A button without text counts
// as leaving too, unless it is checkable.
bool Desiste(const QAbstractButton* botao) {
    static const QStringList rotulos = {"Saída", "Esc", "Cancelar", "Fechar"};
    return rotulos.contains(botao->text().remove('&')) || (botao->text().isEmpty() && !botao->isCheckable());
}

/// Gives each field that is still blank a value that most commands take.
void PreencheVazios(QWidget& area) {
    for (QWidget* controle : area.findChildren<QWidget*>()) {
        if (!controle->isVisible() || !controle->isEnabled()) continue;
        if (auto* combo = dynamic_cast<TCombo*>(controle); combo && combo->Vazio() && combo->count() > 0)
            combo->DefineTexto(combo->itemText(combo->count() - 1));
        // An amount of "0,00" counts as blank and becomes "2".
        if (auto* edit = dynamic_cast<TEdit*>(controle); edit && (edit->Vazio() || edit->Texto() == "0,00"))
            edit->setText("2");
    }
}

/// What a change would be saved with.
void Salva(const QPointer<QWidget>& janela) {
    for (const char* rotulo : {"Gravar", "Salvar"}) {
        // Looked up anew for each label, since the click on "Gravar" may have closed or destroyed
        // the window.
        QAbstractButton* botao = janela && janela->isVisible() ? BotaoDe(*janela, rotulo) : nullptr;
        if (botao && botao->isEnabled()) Clica(botao);
    }
}

/// A form may refuse to close over what was typed in it.
void Larga(const QPointer<QWidget>& janela) {
    if (!janela || janela->close()) return;
    // Hiding asks the window nothing, but it does not trigger `WA_DeleteOnClose` either, so the
    // deletion is requested by hand.
    janela->hide();
    if (janela->testAttribute(Qt::WA_DeleteOnClose)) janela->deleteLater();
}

void Teclas(QWidget& janela, QWidget* foco, std::vector<TTentativa>& tentativas) {
    std::vector<QKeyCombination> teclas = {Qt::Key_Insert, Qt::Key_Delete, Qt::CTRL | Qt::Key_Delete,
                                           Qt::Key_Return, Qt::Key_Space,  Qt::Key_Down,
                                           Qt::Key_Up};
    // With the 7 keys above, F2 to F12 add 11 and the 26 letters, with Alt and with Ctrl, add 52:
    // 70 tries.
    for (int tecla = Qt::Key_F2; tecla <= Qt::Key_F12; ++tecla) teclas.emplace_back(Qt::Key(tecla));
    for (int letra = Qt::Key_A; letra <= Qt::Key_Z; ++letra)
        teclas.insert(teclas.end(), {Qt::ALT | Qt::Key(letra), Qt::CTRL | Qt::Key(letra)});
    for (const QKeyCombination tecla : teclas) {
        tentativas.push_back({"key " + QKeySequence(tecla).toString(), foco, [&janela, foco, tecla] {
                                  Foco(foco);
                                  Tecla(janela, tecla);
                              }});
    }
}

void Celulas(TGrade* grade, std::vector<TTentativa>& tentativas) {
    for (const TCampo* coluna : grade->Colunas()) {
        // Wraps a gesture so that it checks the grid when it runs, not when it is listed: an
        // earlier try may have removed the column or emptied the dataset. The column's name is
        // copied, so the column itself need not outlive the listing.
        const auto se = [grade, campo = coluna->Nome()](const auto& faz) {
            return [=] {
                if (grade->IndiceColuna(campo) >= 0 && !grade->Dataset()->Vazio()) faz(campo);
            };
        };
        tentativas.push_back({"double click on " + coluna->Nome(), grade,
                              se([grade](const QString& campo) { DuploClique(grade, 0, campo); })});
        tentativas.push_back({"typing in column " + coluna->Nome(), grade,
                              se([grade](const QString& campo) { PreencheCelula(grade, campo, "1\n"); })});
    }
}

}  // namespace

QWidgetList FormsNaTela() {
    const std::vector<TForm*> forms = FormsAbertos();
    return {forms.begin(), forms.end()};
}

bool AoAlcance(const QPointer<QWidget>& controle) {
    // Climbs from the control to its window and turns every tab widget on the way, so nested pages
    // work too. A disabled page is not turned to, which leaves the control hidden and the answer
    // false.
    for (QWidget* pai = controle; pai && !pai->isWindow(); pai = pai->parentWidget()) {
        auto* paginas = qobject_cast<QTabWidget*>(pai);
        for (int i = 0; paginas && i < paginas->count(); ++i) {
            if (paginas->isTabEnabled(i) && paginas->widget(i)->isAncestorOf(controle)) paginas->setCurrentIndex(i);
        }
    }
    return controle && controle->isVisible() && controle->isEnabled();
}

std::vector<TTentativa> Botoes(QWidget& area) {
    std::vector<TTentativa> tentativas;
    for (auto* botao : area.findChildren<QAbstractButton*>()) {
        if (!Desiste(botao)) tentativas.push_back({"button " + botao->text(), botao, [botao] { Clica(botao); }});
    }
    return tentativas;
}

std::vector<TTentativa> TCurioso::Tentativas(QWidget& janela) {
    std::vector<TTentativa> tentativas = Botoes(janela);
    Teclas(janela, janela.focusWidget() ? janela.focusWidget() : &janela, tentativas);
    const QWidgetList controles = janela.findChildren<QWidget*>();
    for (QWidget* controle : controles) {
        if (auto* grade = dynamic_cast<TGrade*>(controle)) Celulas(grade, tentativas);
    }
    // Last, since typing in a search box empties the list that the rest works on.
    for (QWidget* controle : QWidgetList(controles.rbegin(), controles.rend())) {
        if (std::ranges::none_of(Digitaveis, [&](const char* classe) { return controle->inherits(classe); })) continue;
        tentativas.push_back({"typing in " + controle->objectName(), controle, [&janela, controle] {
                                  Foco(controle);
                                  Digita(janela, "1\t");
                              }});
    }
    return tentativas;
}

TCurioso::TCurioso(std::function<void(const QString&)> depois) : depois_(std::move(depois)) {
    // `aoAbrir_` is emptied before it is called, so a modal window that opens during the
    // exploration goes to `Atende` instead of starting another one.
    robo_.Outras([this](QWidget& modal) { aoAbrir_ ? std::exchange(aoAbrir_, {})(modal) : Atende(modal); });
    fechaMenus_.callOnTimeout([] {
        if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) menu->close();
    });
    fechaMenus_.start(20);
}

void TCurioso::Explora(const std::function<void()>& abre) {
    for (bool terminou = false; !terminou;) {
        const QWidgetList anteriores = FormsNaTela();
        const std::size_t antes = feitas_;
        // If `abre` shows a modal window, the robot calls this before `abre` returns. Otherwise it
        // is still set afterwards, and the first form that was not open before is explored below.
        aoAbrir_ = [&](QWidget& janela) {
            ASSERT_FALSE(BotaoDe(janela, "OK")) << "The window was refused: " << qPrintable(TextoDaJanela(janela));
            terminou = Continua(janela);
        };
        abre();
        if (const auto explora = std::exchange(aoAbrir_, {})) {
            for (QWidget* form : FormsNaTela()) {
                if (anteriores.contains(form)) continue;
                const QPointer<QWidget> janela = form;
                explora(*janela);
                Larga(janela);
                break;
            }
        }
        // Windows waiting for deletion are destroyed here, before `abre` runs again.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        // A pass that neither finishes nor advances `feitas_` would repeat forever, so it ends the
        // exploration as a failure.
        ASSERT_TRUE(terminou || feitas_ > antes) << "No window opened";
    }
    depois_("closing");
}

bool TCurioso::Continua(QWidget& aberta) {
    const QPointer<QWidget> janela = &aberta;
    Ativa(aberta);
    const QWidgetList anteriores = FormsNaTela();
    for (const std::vector<TTentativa> tentativas = Tentativas(aberta); feitas_ < tentativas.size();) {
        if (!janela || !janela->isVisible()) return false;
        // The count advances before the try runs, so a try that closes the window is not repeated
        // at the next opening: if try 12 closes it, the next pass starts at 13.
        const TTentativa& tentativa = tentativas[feitas_++];
        if (!AoAlcance(tentativa.Alvo)) continue;
        const qsizetype vistas = vistas_.size();
        Protege(tentativa.Faz);
        Arremata(janela, anteriores);
        Salva(janela);
        depois_(tentativa.Descricao);
        // The window may now be filtered, or showing something else.
        if (vistas_.size() > vistas || qobject_cast<QAbstractButton*>(tentativa.Alvo)) return false;
    }
    return true;
}

void TCurioso::Atende(QWidget& modal) {
    if (qobject_cast<QFileDialog*>(&modal)) return;
    for (const char* resposta : {"Sim", "OK"}) {
        if (BotaoDe(modal, resposta)) return Clica(modal, resposta);
    }
    Visita(modal);
}

void TCurioso::Visita(QWidget& alvo) {
    const auto* painel = dynamic_cast<TPainelFlutuante*>(&alvo);
    const QString nome = typeid(alvo).name() + (painel ? painel->Titulo()->text() : alvo.windowTitle());
    // The name joins class and title, so one class under two titles is visited twice. It is
    // recorded before `Insiste` runs, which keeps a window that opens its own kind again from
    // recursing without end.
    if (vistas_.contains(nome)) return;
    vistas_ << nome;
    Insiste(alvo);
}

/// First as it opened and then filled in, twice, since one button may only prepare for another.
void TCurioso::Insiste(QWidget& alvo) {
    const QPointer<QWidget> area = &alvo;
    const QWidgetList anteriores = FormsNaTela();
    // Round 0 takes the fields as they are, round 1 fills the blanks first, and round 2 presses
    // the buttons again on what that left. The buttons are listed anew in each round.
    for (int volta = 0; volta < 3 && area; ++volta) {
        if (volta == 1) PreencheVazios(alvo);
        for (const TTentativa& tentativa : Botoes(alvo)) {
            if (!area || !area->isVisible() || !AoAlcance(tentativa.Alvo)) continue;
            tentativa.Faz();
            // A panel is not a window, so null is passed for it; otherwise `Arremata` could take
            // the panel being worked on for one left open, and close it.
            Arremata(area && area->isWindow() ? area : nullptr, anteriores);
        }
    }
}

void TCurioso::Arremata(const QPointer<QWidget>& janela, const QWidgetList& anteriores) {
    Tentou();
    if (QWidget* popup = QApplication::activePopupWidget()) popup->close();
    const auto* form = dynamic_cast<TForm*>(janela.data());
    if (const QPointer<TPainelFlutuante> painel = form ? form->PainelAberto() : nullptr) {
        Visita(*painel);
        if (painel && painel->Aberto()) Protege([&] { painel->Fecha(); });
    }
    for (QWidget* nova : FormsNaTela()) {
        // The loop runs over a copy of the list, and visiting one form may close another, so each
        // pointer is looked up among the open forms before it is used.
        if (anteriores.contains(nova) || !FormsNaTela().contains(nova)) continue;
        const QPointer<QWidget> viva = nova;
        Visita(*nova);
        Larga(viva);
    }
}

}  // namespace torvic
