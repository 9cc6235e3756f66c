/*
 * Drives the program with random input and checks after each gesture that no stored title changed
 * without cause. A timer keeps calling Tique in whatever event loop runs, so the hand also works
 * inside modal windows. Each tick first lets Confere compare the stored and the typed values with
 * those of the tick before, then makes the next gesture. Between ticks the event filter sees the
 * presses and keys on their way to the widgets and notes the titles that they touch, which Confere
 * then excuses.
 */
#include "app/descuido/mao.h"

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QDrag>
#include <QFileDialog>
#include <QMouseEvent>
#include <QPushButton>
#include <QScreen>
#include <QTest>

#include "core/avisos/display.h"
#include "db/conexoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

// In milliseconds, like the pause below.
constexpr int EntreGestos = 25;
/// Longer than a message waits for the hand to rest.
constexpr int Descanso = 600;

// False for null and for a closed dataset, so callers may pass whatever a control holds.
bool EhDeTitulos(const TDataset* dados) {
    return dados && dados->Aberto() && dados->Tabela().compare("recpag", Qt::CaseInsensitive) == 0;
}

// A dataset shown in two grids comes twice, which does no harm, as the callers gather titles in
// sets.
std::vector<const TDataset*> ListasDeTitulos() {
    std::vector<const TDataset*> listas;
    for (const TForm* form : FormsAbertos()) {
        for (const QTableView* tabela : form->findChildren<QTableView*>()) {
            const auto* grade = dynamic_cast<const TGrade*>(tabela);
            if (grade && EhDeTitulos(grade->Dataset())) listas.push_back(grade->Dataset());
        }
    }
    return listas;
}

QString Descreve(const QWidget* controle) {
    if (!controle) return "nothing";
    QString texto = typeid(*controle).name();
    if (const auto* botao = qobject_cast<const QAbstractButton*>(controle)) texto += " \"" + botao->text() + '"';
    if (!controle->objectName().isEmpty()) texto += ' ' + controle->objectName();
    return texto + " of \"" + controle->window()->windowTitle() + '"';
}

}  // namespace

TMao::TMao(unsigned semente) : dados_(semente), conexao_(TcDb->Rede.Parametros) {
    // Installed on the application, the filter sees the events of every widget, also of windows
    // opened later.
    qApp->installEventFilter(this);
    relogio_.callOnTimeout(this, &TMao::Tique);
}

void TMao::Passeia(const std::function<void()>& abre, int gestos) {
    // Both baselines are taken before the timer starts, since the first tick already compares
    // against them.
    gravados_ = Gravados();
    digitados_ = Digitados();
    restam_ = gestos;
    relogio_.start(EntreGestos);
    while (restam_ > 0) {
        diario_ << "the window is opened";
        // When no window opens, the wait below ends at once, before a tick could count a gesture.
        // Counting one here keeps the loop from running for ever.
        const int antes = restam_;
        Protege(abre);
        std::ignore = QTest::qWaitFor([this] { return restam_ <= 0 || FormsAbertos().empty(); }, 600'000);
        if (restam_ == antes) --restam_;  // it did not open
    }
    while (!FormsAbertos().empty()) QTest::qWait(EntreGestos);
    relogio_.stop();
    // Larga deletes windows with deleteLater, so their deletion is carried out here before the
    // caller goes on.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

/// Notes on which title a press or a key falls, before the program sees it.
bool TMao::eventFilter(QObject* alvo, QEvent* evento) {
    if (!alvo->isWidgetType()) return false;
    const auto* controle = static_cast<const QWidget*>(alvo);
    switch (evento->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseButtonRelease: {
            const QPoint ponto = static_cast<QMouseEvent*>(evento)->pos();
            if (evento->type() != QEvent::MouseButtonRelease) Anota("  falls on " + Descreve(controle));
            Toca(controle, &ponto);
            break;
        }
        case QEvent::Wheel: Toca(controle, nullptr); break;
        case QEvent::KeyPress: Toca(controle, nullptr); break;
        default: return false;
    }
    const auto* botao = qobject_cast<const QAbstractButton*>(controle);
    // A press or release on Sim, or the key S, in a message restarts the count. The next four runs
    // of Confere then accuse no title, and the fifth does so again.
    const bool letraS = evento->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(evento)->key() == Qt::Key_S;
    if (((botao && botao->text().remove('&') == "Sim") || letraS) && dynamic_cast<TDisplayTorvic*>(controle->window()))
        desdeOSim_ = 0;
    // The filter only watches: false lets the event go on to its widget.
    return false;
}

// Climbs from the widget that was hit to its window. A data field touches the current title of its
// dataset. In a grid of titles a click on the rows touches the title under the pointer, which need
// not be the current one; a key, the wheel or a click on a header touches the current one. Without
// such a grid, a button touches the current title of every open list.
void TMao::Toca(const QWidget* controle, const QPoint* ponto) {
    for (const QWidget* pai = controle; pai && !pai->isWindow(); pai = pai->parentWidget()) {
        if (const auto* campo = dynamic_cast<const TControleDeDados*>(pai)) TocaAtual(campo->Dataset());
        const auto* grade = dynamic_cast<const TGrade*>(pai);
        if (!grade || !EhDeTitulos(grade->Dataset())) continue;
        if (!ponto || controle != grade->viewport()) return TocaAtual(grade->Dataset());
        const QModelIndex celula = grade->indexAt(*ponto);
        if (celula.isValid()) tocados_ << grade->Dataset()->Registro(celula.row())["recno"].Inteiro();
        return;
    }
    // A command works on the current title, also from a window that was opened for it. OK is none.
    if (!qobject_cast<const QAbstractButton*>(controle) || dynamic_cast<TDisplayTorvic*>(controle->window())) return;
    for (const TDataset* dados : ListasDeTitulos()) TocaAtual(dados);
}

void TMao::TocaAtual(const TDataset* dados) {
    if (EhDeTitulos(dados)) tocados_ << dados->Recno();
}

void TMao::Tique() {
    // Checked before the next gesture, so that a change is still laid to the gestures that could
    // have caused it.
    Confere();
    // Neither closing a file dialog nor resting uses up a gesture.
    if (auto* arquivos = qobject_cast<QFileDialog*>(QApplication::activeModalWidget())) return arquivos->reject();
    if (!descanso_.hasExpired()) return;
    // The count goes on below zero: every tick after the last gesture puts away one window, while
    // Passeia waits until none is left.
    if (restam_-- <= 0) return Larga();
    Gesto();
}

void TMao::Gesto() {
    const auto* mensagem = dynamic_cast<TDisplayTorvic*>(QApplication::activeModalWidget());
    // A message that was there at the last gesture and is now gone is followed by one to four
    // keys, which fall on whatever took the focus.
    if (std::exchange(haviaMensagem_, mensagem != nullptr) && !mensagem) return Digita(1 + Sorteia(4));
    const bool responde = std::exchange(descansou_, false) && mensagem;
    // One time in six the hand rests over a message, and the gesture after the rest presses one of
    // its buttons.
    if (mensagem && !responde && Sorteia(6) == 0) {
        descansou_ = true;
        return descanso_.setRemainingTime(Descanso);
    }
    if (!responde && Sorteia(mensagem ? 3 : 12) == 0) return Digita(1);

    const QPoint ponto = responde ? UmPontoDe(*UmDe(mensagem->findChildren<QPushButton*>())) : UmPonto();
    const QString onde = QString(" at %1,%2").arg(ponto.x()).arg(ponto.y());
    // The pointer moves first, because buttons and wheel act where it stands.
    dedos_.Move(ponto);
    // Out of twenty draws, 0 to 8 press, 9 to 15 double-click, 16 uses the right button, 17 and 18
    // turn the wheel and 19 drags.
    const int qual = Sorteia(20);
    if (qual < 9) {
        Anota("press" + onde);
        dedos_.Aperta(1);
    } else if (qual < 16) {
        Anota("double click" + onde);
        dedos_.Aperta(1), dedos_.Aperta(1);
    } else if (qual < 17) {
        Anota("right button" + onde);
        dedos_.Aperta(3);
    } else if (qual < 19) {
        Anota("wheel" + onde);
        dedos_.Aperta(4 + Sorteia(2));
    } else {
        Anota("drag" + onde);
        dedos_.Botao(1, true), dedos_.Move(UmPonto()), dedos_.Botao(1, false);
    }
}

void TMao::Digita(int teclas) {
    // Repeated names come up more often: Return has four chances where a letter has one.
    static const QStringList nomes =
        QString(
            "a b c d e f g h i j k l m n o p q r s t u v w x y z 0 1 2 3 4 5 6 7 8 9 comma Return Return Return "
            "Return Tab space space Escape BackSpace Delete Up Down Left Right Insert F2 F3 ctrl+d")
            .split(' ');
    for (; teclas > 0; --teclas) {
        const QString tecla = UmDe(nomes);
        // The keys are sent without a return to the event loop, so all of them are noted with the
        // focus from before the first took effect.
        Anota("key " + tecla + " on " + Descreve(QApplication::focusWidget()));
        dedos_.Tecla(tecla);
    }
}

/// Within a control or anywhere on the window that would take the press, and now and then beside it.
QPoint TMao::UmPonto() {
    QWidget* janela = QApplication::activePopupWidget();
    if (!janela) janela = QApplication::activeModalWidget();
    const std::vector<TForm*> forms = FormsAbertos();
    // Two times in three this is the active window, which may be null; the point then falls
    // anywhere on the screen.
    if (!janela && !forms.empty()) janela = Sorteia(3) ? QApplication::activeWindow() : UmDe(forms);
    const QRect tela = QGuiApplication::primaryScreen()->geometry();
    if (!janela || Sorteia(15) == 0) return {Sorteia(tela.width()), Sorteia(tela.height())};

    QWidgetList controles = janela->findChildren<QWidget*>();
    // Hidden children are dropped, since a press at their place would reach something else.
    controles.removeIf([](const QWidget* controle) { return !controle->isVisible(); });
    return UmPontoDe(controles.isEmpty() || Sorteia(3) == 0 ? *janela : *UmDe(controles));
}

QPoint TMao::UmPontoDe(const QWidget& area) {
    // An empty widget counts as one pixel wide and high, as Sorteia cannot divide by zero.
    return area.mapToGlobal(QPoint(Sorteia(std::max(1, area.width())), Sorteia(std::max(1, area.height()))));
}

/// The innermost window goes first, as its loop is the one that runs.
void TMao::Larga() {
    QDrag::cancel();  // it would wait for the mouse
    QWidget* janela = QApplication::activePopupWidget();
    if (!janela) janela = QApplication::activeModalWidget();
    if (!janela && !FormsAbertos().empty()) janela = FormsAbertos().back();
    if (!janela) return;
    // Hiding sends no close event, so the window can neither ask nor refuse. WA_DeleteOnClose acts
    // only on a close, hence the explicit deletion.
    janela->hide();
    if (janela->testAttribute(Qt::WA_DeleteOnClose)) janela->deleteLater();
}

void TMao::Confere() {
    const QMap<qint64, QSet<QString>> digitados = Digitados();
    const QMap<qint64, QString> gravados = Gravados();
    // The titles follow whatever registry or table a name was changed in.
    const qint64 renomes = conexao_.Consulta("select count(*) from renome where binary antigo<>novo").Valor().Inteiro();
    if (std::exchange(renomes_, renomes) != renomes) desdeOSim_ = 0;
    const QSet<qint64> tocados = tocados_ + antes_;
    // Typed values are in order when all of them were seen before in the same edit. After {a=1},
    // finding {a=1, b=2} in a title that was not touched is accused.
    for (const auto& [recno, valores] : digitados.asKeyValueRange()) {
        // A Não takes back what was typed, to whatever was typed before it.
        if (gravados_.contains(recno) && !digitados_.value(recno).contains(valores) && !tocados.contains(recno) &&
            desdeOSim_ >= 4)
            Acusa(QString("Title %1 got %2").arg(recno).arg(valores.values().join(' ')));
        emEdicao_ << recno;
    }
    // A deleted title reads as an empty text and so counts as changed, while a new one has nothing
    // to be compared with.
    for (const qint64 recno : (gravados_.keys() + gravados.keys())) {
        if (!gravados_.contains(recno) || gravados_[recno] == gravados.value(recno)) continue;
        if (tocados.contains(recno) || emEdicao_.contains(recno) || desdeOSim_ < 4) continue;
        Acusa(QString("Title %1 was\n%2\nand is\n%3").arg(recno).arg(gravados_[recno], gravados.value(recno)));
        // Both key lists usually hold the title, so without this the second pass would accuse it
        // again.
        gravados_[recno] = gravados.value(recno);
    }
    // A title stays excused for one check after its edit ends, since its values may be stored just
    // then. This has to run while digitados_ still holds the previous state.
    emEdicao_.removeIf([&](qint64 recno) { return !digitados.contains(recno) && !digitados_.contains(recno); });
    const auto antes = std::exchange(digitados_, digitados);
    // Earlier values are kept while the edit lasts: a=1 followed by a=2 leaves both, so going back
    // to a=1 raises no alarm.
    for (const auto& [recno, valores] : digitados_.asKeyValueRange()) valores += antes.value(recno);
    gravados_ = gravados;
    // What is picked from a field's list, or was typed and not yet taken, belongs to the title that it was for.
    const bool haLista = QApplication::activePopupWidget();
    // While a popup is open the touched titles pile up; otherwise only those of the last gesture
    // are carried over.
    if (!haLista) antes_.clear();
    antes_ += std::exchange(tocados_, {});
    for (const TDataset* dados : ListasDeTitulos())
        if (haLista || dados->TemDigitacao()) TocaAtual(dados);
    ++desdeOSim_;
}

void TMao::Acusa(const QString& oQue) {
    // Counts through the whole process, so that one failure's picture does not overwrite
    // another's.
    static int figuras = 0;
    const QString figura = QString("%1/%2-%3.png")
                               .arg(qEnvironmentVariable("TORVIC_TELAS", "/tmp"))
                               .arg(QCoreApplication::applicationPid())
                               .arg(++figuras);
    QGuiApplication::primaryScreen()->grabWindow(0).save(figura);
    ADD_FAILURE() << qPrintable(oQue + "\nafter\n" + diario_.join('\n') + "\nThe screen: " + figura);
}

QMap<qint64, QString> TMao::Gravados() {
    // The columns are read once per process and serve every later call.
    static const QStringList colunas =
        conexao_
            .Consulta("show columns from recpag where field not in ('anexado','numerodocumento','datahoraatualizado')")
            .Textos();
    QMap<qint64, QString> titulos;
    // concat_ws skips nulls but keeps empty texts, so a field that goes from null to empty still
    // shows as a change.
    for (const TLinha& linha :
         conexao_.Consulta({"select recno,concat_ws('|',?) from recpag", Identificadores(colunas)}))
        titulos[linha[0].Inteiro()] = linha[1].Texto();
    return titulos;
}

QMap<qint64, QSet<QString>> TMao::Digitados() {
    QMap<qint64, QSet<QString>> titulos;
    for (const TDataset* dados : ListasDeTitulos()) {
        if (!dados->EmEdicao()) continue;
        // The entry is made even when no field was altered. Its empty set passes the check in
        // Confere, and the title still counts as being edited.
        QSet<QString>& valores = titulos[dados->Recno()];
        for (const TCampo* campo : dados->Alterados()) valores << campo->Nome() + '=' + campo->Texto();
    }
    return titulos;
}

void TMao::Anota(const QString& gesto) {
    diario_ << gesto;
    // Keeps the last forty notes, which is what a failure reports.
    if (diario_.size() > 40) diario_.removeFirst();
}

}  // namespace torvic
