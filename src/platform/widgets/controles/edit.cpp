#include "platform/widgets/controles/edit.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QRegularExpression>

#include "platform/hoje.h"
#include "platform/maiusculas.h"
#include "platform/quantia.h"
#include "platform/texto.h"
#include "platform/widgets/controles/data_digitada.h"
#include "platform/widgets/controles/dia_por_vir.h"
#include "platform/widgets/controles/filtro.h"
#include "platform/widgets/controles/hora_do_dia.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

QString MascaraDe(TFormatoData formato) {
    switch (formato) {
        case TFormatoData::DataHora: return "99/99/9999 99:99";
        case TFormatoData::Hora: return "99:99";
        case TFormatoData::MesAno: return "99/9999";
        default: return "99/99/9999";
    }
}

/// Empty for a kind that is no date or time.
QString MascaraDe(TTipoValor tipo) {
    switch (tipo) {
        case TTipoValor::Data: return MascaraDe(TFormatoData::Data);
        case TTipoValor::DataHora: return MascaraDe(TFormatoData::DataHora);
        case TTipoValor::Hora: return MascaraDe(TFormatoData::Hora);
        default: return {};
    }
}

/// Qt's notation, in which every place may stay blank.
QString MascaraDoQt(const QString& mascara) {
    QString convertida;
    for (const QChar c : mascara) {
        if (c == '9' || c == '0' || c == '#') {
            convertida += '0';
        } else if (c == 'L' || c == 'A') {
            convertida += c == 'L' ? 'a' : 'n';
        } else {
            convertida += QString('\\') + c;
        }
    }
    return mascara.isEmpty() ? mascara : convertida + ";_";
}

QString NomeDe(const TEdit& edit) {
    if (!edit.accessibleName().isEmpty()) return edit.accessibleName();
    return edit.Campo() ? edit.Campo()->Titulo() : "O Valor";
}

/// Without what the mask adds behind it.
QString Digitado(const QLineEdit& edit, const QString& mascara) {
    QString texto = edit.text();
    while (!mascara.isEmpty() && !texto.isEmpty() && !texto.back().isLetterOrNumber()) texto.chop(1);
    return texto;
}

/// The amount or date that was clicked since the focus came, or since it was shown. The first click is to type over it:
/// whoever clicks on "0,00" and types 150 does not mean 1.500,00. A second one places the cursor.
const TEdit* clicado = nullptr;

/// Whether the button that is down makes such a first click.
bool primeiroClique = false;

/// How far from the left it was pressed.
int ondeApertou = 0;

constexpr char MomentoExibido[] = "momentoExibido";

/// Whether a blank was typed behind the month, as before an hour.
constexpr char BrancoAposMes[] = "brancoAposMes";

/// Between digits the comma of an amount stays, as a mark of the mask does: without it 35,60 would be 3.560,00. A key
/// steps over it, and what is selected beside it goes without it. Delete held down takes it last.
bool PoupaVirgula(QLineEdit& edit, const QKeyEvent& evento) {
    const QString texto = edit.text(), tecla = evento.text();
    const int virgula = static_cast<int>(texto.indexOf(',')), fim = static_cast<int>(texto.size());
    const bool recua = evento.key() == Qt::Key_Backspace, apaga = evento.key() == Qt::Key_Delete;
    const bool digito = tecla.size() == 1 && tecla[0].isDigit();
    int de = edit.hasSelectedText() ? edit.selectionStart() : edit.cursorPosition();
    int ate = de + edit.selectionLength();
    if (virgula < 0) return false;
    if (tecla == "," && de == ate && (de == virgula || de == virgula + 1)) {
        edit.setSelection(virgula + 1, fim);
        return true;
    }
    if (!(digito || recua || apaga)) return false;
    if ((de < ate || recua) && ate == virgula + 1 && ate < fim) de = std::min(de, --ate);
    if ((de < ate || apaga) && de == virgula && (ate < fim || (digito && de > 0))) ate = std::max(ate, ++de);
    if (apaga && de == fim && de == virgula + 1) de = ate = virgula;
    edit.setSelection(de, ate - de);
    return false;
}

/// Delete leaves the cursor before the place that it has emptied. Once more is for the digit after that: else 1, typed
/// for the 12 of 15/12, would leave it December.
void ApagaAdiante(QLineEdit& edit, const QString& mascara) {
    const int cursor = edit.cursorPosition();
    int digito = cursor;
    while (digito < mascara.size() && edit.displayText()[digito] == '_') ++digito;
    if (digito > cursor) edit.setSelection(cursor, digito + 1 - cursor);
}

/// The whole, or in a moment the hour alone when the cursor is there: whoever types 14:30 over it keeps the date.
void SelecionaNoCursor(QLineEdit& edit, const QString& mascara) {
    const int hora = InicioDaHora(mascara);
    const bool naHora = hora > 0 && edit.cursorPosition() >= hora;
    naHora ? edit.setSelection(hora, static_cast<int>(mascara.size()) - hora) : edit.selectAll();
}

}  // namespace

TEdit::TEdit(const TOpcoesEdit& opcoes) : TControleDeDados(this), opcoes_(opcoes) {
    setToolTip(opcoes.Dica);
    setTextMargins(2, 0, 2, 0);
    if (opcoes.Largura > 0) DefineLargura(this, opcoes.Largura);
    if (opcoes.Senha) setEchoMode(Password);
    setValidator(new TFiltroDeTexto(this, [this](QString& texto, int cursor) { Ajusta(texto, cursor); }));
    AplicaMascara(opcoes.Mascara);
    DefineSomenteLeitura(opcoes.SomenteLeitura);
    connect(this, &QLineEdit::textEdited, this, [this] {
        if (!exibindo_) Alterou();
    });
}

TEdit::TEdit(TDataset& dados, const QString& campo, const TOpcoesEdit& opcoes) : TEdit(opcoes) {
    Liga(dados, campo);
}

bool TEdit::EhNumero() const {
    return mascara_.isEmpty() && (tipo_ == TTipoValor::Real || tipo_ == TTipoValor::Inteiro);
}

bool TEdit::DeUmaVez() const {
    return EhNumero() || DeDataOuHora(mascara_);
}

qint64 TEdit::Limite() const {
    return opcoes_.Tamanho > 0 ? opcoes_.Tamanho : Campo() ? Campo()->Tamanho() : 0;
}

bool TEdit::EmCentavos() const {
    const TCampo* campo = Campo();
    if (!campo || tipo_ != TTipoValor::Real || NomeDe(*this).contains('%')) return false;
    return campo->Formato.isEmpty() ? campo->Coluna().Decimais == 2 : campo->Formato.section(';', 0, 0).endsWith(".00");
}

void TEdit::Ajusta(QString& texto, int cursor) const {
    // A stored value is shown as it is, whatever may be typed.
    if (exibindo_ && Dataset()) return;
    if (opcoes_.Maiusculas) texto = EmMaiusculas(texto);
    if (exibindo_ || !mascara_.isEmpty()) return;

    const qsizetype depoisDoCursor = texto.size() - cursor;
    // Two cells of a spreadsheet are no amount: "150" and "3" are not 1503.
    static const QRegularExpression entreCelulas(R"((?<=\d)\s*[\t\r\n](?=[\s\S]*\d))");
    if (EhNumero()) texto.replace(entreCelulas, ";");
    EmUmaLinha(texto);
    if (EhNumero()) {
        // Letters between digits stay, to be refused: "12 x 50" is not 1250. So does the bar of a date that is being
        // typed one column too far: 15/01 is not 1.501,00.
        static const QRegularExpression enfeite(R"(R\$|[\s\x{a0}])"), pontas(R"(^[^-\d.,]+|(?!(?<=\d)/$)[^-\d.,]+$)");
        texto.remove(enfeite).remove(pontas);
        return;
    }
    CortaExcesso(texto, depoisDoCursor, Limite());
}

TMoeda TEdit::NumeroDigitado() const {
    if (tipo_ == TTipoValor::Inteiro && !LeContagem(Texto()))
        throw Erro("[" + Texto() + "] não é um número inteiro válido para [" + NomeDe(*this) + "].");
    const auto valor = EmCentavos() ? LeQuantia(Texto()) : TMoeda::DeBrasileiro(ComVirgula(Texto()).toStdString());
    if (valor) return *valor;
    throw Erro(TextoDeValorIncorreto(NomeDe(*this)));
}

void TEdit::ComecaPeriodoAte(TEdit* fim, TDias dias) {
    fimDoPeriodo_ = fim;
    if (dias == TDias::Passados) {
        setProperty(DiasAdiante, DiaPassado);
        const auto limitaFim = [this, fim] {
            // Within a year of a beginning without a year of its own. In the first days of January, the 30th of June is
            // last year's.
            constexpr int MeioMesAtras = -15;
            const QString comAno = ComAno(text().left(5), DiaPassado);
            const TData inicio = TDataHora::DeBrasileiro(comAno.toStdString()).Data;
            const int meioDoAno = inicio.Vazia() ? 0 : inicio - DiaDeHoje() - DiaPassado;
            fim->setProperty(DiasAdiante, std::min(MeioMesAtras, meioDoAno));
        };
        connect(this, &QLineEdit::textChanged, fim, limitaFim);
        limitaFim();
    }
    connect(this, &QLineEdit::textEdited, this, [this] { completada_.clear(); });
    // At once: a command may read both before the second is left, and must take what stands there.
    connect(fim, &QLineEdit::textChanged, this, [this] {
        if (!completada_.isEmpty()) Completa();
    });
}

QString TEdit::ComAnoDoPeriodo(const QString& digitado) const {
    const bool completada = fimDoPeriodo_ && !digitado.isEmpty() && digitado == completada_;
    const int adiante = property(DiasAdiante).toInt();
    const QString comAno =
        completada ? ComAno(digitado.left(5), adiante) + digitado.mid(10) : ComAno(digitado, adiante);
    if (!fimDoPeriodo_ || (!completada && comAno == digitado)) return comAno;
    const TData inicio = TDataHora::DeBrasileiro(comAno.toStdString()).Data;
    const TData fim = TDataHora::DeBrasileiro(fimDoPeriodo_->Texto().toStdString()).Data;
    if (inicio.Vazia() || fim.Vazia() || inicio <= fim) return comAno;
    const TData noAnoDoFim(fim.Ano(), inicio.Mes(), inicio.Dia());
    return comAno.left(6) + QString::number(fim.Ano() - (noAnoDoFim > fim)) + comAno.mid(10);
}

/// Commands read a date that was not left yet: a letter or the toolbar gave them.
QString TEdit::Texto() const {
    const QString digitado = Digitado(*this, mascara_);
    // Untouched, it is what stood there: to come to an amount and go is no change.
    if (EhNumero()) return digitado == ParaEditar(antes_) ? antes_ : digitado;
    if (mascara_ == MascaraDe(TFormatoData::Hora) && !digitado.isEmpty() && !digitado.contains(':'))
        return digitado + ":00";
    if (!mascara_.startsWith("99/99/9999")) return digitado;
    const QString comAno = ComAnoDoPeriodo(digitado);
    const QString momento =
        InicioDaHora(mascara_) > 0 ? ComHoraDoAno(comAno, property(BrancoAposMes).toBool()) : comAno;
    if (InicioDaHora(mascara_) == 0 || momento.contains(' ')) return ComMinutos(momento);
    const TData dia = TDataHora::DeBrasileiro(momento.toStdString()).Data;
    if (dia.Vazia()) return momento;
    // A day alone, typed over a moment, leaves its hour, as one picked in the calendar does.
    const TDataHora exibido = TDataHora::DeBrasileiro(property(MomentoExibido).toString().toStdString());
    const QVariant hora = property(HoraDoDia);
    return NaMascara(mascara_, {dia, hora.isValid() ? THora::DeSegundos(hora.toInt()) : exibido.Hora});
}

void TEdit::AplicaMascara(const QString& mascara) {
    const QString semOpcoes = mascara.section(';', 0, 0).remove('!').remove('\\');
    if (semOpcoes == mascara_) return;
    const QScopedValueRollback exibindo(exibindo_, true);
    mascara_ = semOpcoes;
    setInputMask(MascaraDoQt(mascara_));
}

QString TEdit::ParaEditar(const QString& exibido) const {
    static const QRegularExpression comMilhar(R"(^-?[1-9]\d{0,2}(\.\d{3})+(,\d*)?$)");
    const bool emEdicao = EhNumero() && !isReadOnly() && window()->focusWidget() == this;
    return emEdicao && comMilhar.match(exibido).hasMatch() ? QString(exibido).remove('.') : exibido;
}

void TEdit::Exibe(const QString& texto) {
    antes_ = texto;
    if (InicioDaHora(mascara_) > 0) setProperty(MomentoExibido, texto);
    const QString exibido = ParaEditar(texto);
    if (exibido == Digitado(*this, mascara_)) return;
    const QScopedValueRollback exibindo(exibindo_, true);
    setText(exibido);
    setCursorPosition(0);
    // Also when the list that it was chosen from is only closing, and the focus has yet to come back.
    if (window()->focusWidget() != this) return;
    selectAll();
    clicado = nullptr;
}

void TEdit::ExibeCampo(const TCampo* campo) {
    if (!campo) return Exibe({});
    tipo_ = campo->Tipo();
    setEchoMode(opcoes_.Senha || campo->Secreto() ? Password : Normal);
    setAlignment(Qt::AlignVCenter | (campo->EhNumero() ? Qt::AlignRight : Qt::AlignLeft));
    const QString propria = opcoes_.Mascara.isEmpty() ? campo->Mascara : opcoes_.Mascara;
    AplicaMascara(propria.isEmpty() ? MascaraDe(tipo_) : propria);

    if (campo->Vazio()) return Exibe({});
    if (tipo_ == TTipoValor::Hora) return Exibe(NaMascara(mascara_, {{}, campo->Hora()}));
    if (!MascaraDe(tipo_).isEmpty()) return Exibe(NaMascara(mascara_, campo->DataHora()));
    if (!campo->EhNumero() && !(isReadOnly() && !campo->Secreto())) return Exibe(campo->Texto());
    // A formatted number is fit for editing only if it can be read back.
    const QString exibido = campo->TextoExibido();
    Exibe(isReadOnly() || TMoeda::DeBrasileiro(exibido.toStdString()) ? exibido : campo->Texto());
}

void TEdit::Completa() {
    if (EhNumero()) {
        if (!Pendente() || Vazio()) return;
        return Exibe(EmCentavos() ? ParaQt(NumeroDigitado().Formatada(2, true)) : ComVirgula(Texto()));
    }
    antes_ = Digitado(*this, mascara_);
    if (!mascara_.startsWith("99/99/9999")) return;
    const TDataHora momento = TDataHora::DeBrasileiro(Texto().toStdString());
    if (momento.Vazia()) return;
    const QString digitado = Digitado(*this, mascara_);
    const bool semAno = fimDoPeriodo_ && (digitado == completada_ || ComAno(digitado) != digitado);
    Exibe(NaMascara(mascara_, momento));
    completada_ = semAno ? Digitado(*this, mascara_) : QString();
}

void TEdit::EntraNaData(const QString& texto) {
    // A date or an hour pasted where the cursor stands in another one is no part of that.
    if (texto.size() > 4 && !hasSelectedText()) SelecionaNoCursor(*this, mascara_);
    const int cursor = hasSelectedText() ? selectionStart() : cursorPosition();
    const int ano = static_cast<int>(mascara_.indexOf("9999"));
    if (cursor < ano || (cursor == ano && texto == " ")) setProperty(BrancoAposMes, texto == " ");
    if (const int hora = InicioDaHora(mascara_); hora > 0 && cursor < hora && texto.contains(':')) {
        const QString inteiro = displayText(), antes = inteiro.left(cursor).remove('_');
        const bool noFim = hasSelectedText() || Digitos(inteiro.mid(cursor)).isEmpty();
        const QString dia = property(MomentoExibido).toString().left(10);
        if (const QString momento = noFim ? DiaEHora(antes + texto, dia) : QString(); !momento.isEmpty()) {
            selectAll();
            return insert(momento);
        }
    }
    if (const int hora = InicioDaHora(mascara_);
        hora > 0 && cursor >= hora && cursor <= hora + 3 && texto.contains('/')) {
        // A date typed or pasted over the hour is no hour: 5/1/2027 14:30 would be 05:12.
        const QString dia = Digitos(text().mid(hora, cursor - hora));
        selectAll();
        return insert(ComSeparadores(dia + texto, mascara_, 0));
    }
    const QString entra = ComSeparadores(texto, mascara_, cursor);
    if (entra.size() == 1 && !hasSelectedText()) {
        // The "1/" of 10/1/2027 typed over 28/12/2026 ends the month, of which the 2 would stay. The 27 of 5/2/27 is
        // the whole year, else 2727.
        if (!entra[0].isDigit()) setSelection(cursor, static_cast<int>(mascara_.indexOf(entra, cursor)) - cursor);
        if (entra[0].isDigit() && cursor == ano) setSelection(ano, 4);
    }
    if (!entra.isEmpty()) insert(entra);
    // A bar that is typed leads to the whole month: 10/1 before 28/12/2026 is not the 10th of December.
    const int mes = cursorPosition();
    if (texto.size() == 1 && !texto[0].isLetterOrNumber() && mascara_.mid(mes - 1, 4) == "/99/" &&
        TemDigitos(displayText().mid(mes, 2)))
        setSelection(mes, 2);
}

void TEdit::keyPressEvent(QKeyEvent* evento) {
    // A wrong key must not take the place of what is selected.
    static const QRegularExpression foraDoNumero(R"(^[^-\d.,]$)");
    const QString tecla = evento->text();
    const bool escreve = TeclaDe(*evento).Escreve();
    const bool barraDeData = tecla == "/" && !hasSelectedText();
    if (escreve && (EhNumero() ? !barraDeData && foraDoNumero.match(tecla).hasMatch()
                               : tecla.size() == 1 && !tecla[0].isMark() && ForaDoCp1252(tecla) >= 0))
        return;
    if (evento->matches(QKeySequence::Undo) && !isReadOnly() && DeUmaVez()) {
        // Qt takes a date back part by part: one without its year would be completed, or keep the year typed.
        selectAll();
        insert(ParaEditar(antes_));
        return selectAll();
    }
    if (EhNumero() && !isReadOnly() && PoupaVirgula(*this, *evento)) return;
    if (evento->key() == Qt::Key_Delete && !hasSelectedText()) ApagaAdiante(*this, mascara_);
    // Where all is selected already, Qt would select nothing, and 200, typed over 107,31, stand before it.
    if (evento->matches(QKeySequence::SelectStartOfLine) && selectionLength() == displayText().size()) return;
    const bool cola = evento->matches(QKeySequence::Paste);
    if (cola && QGuiApplication::clipboard()->text().trimmed().isEmpty()) return;
    // 150 typed before "0,00" is not 1500,00. But where the 1 of 10,00 was deleted, 2 is for 20,00.
    static const QRegularExpression zero("^0(,0*)?$");
    const bool antesDoZero = cursorPosition() == 0 && text() == antes_ && zero.match(antes_).hasMatch();
    if ((escreve || cola) && EhNumero() && !hasSelectedText() && antesDoZero) selectAll();
    if ((escreve || cola) && !isReadOnly() && DeDataOuHora(mascara_))
        return EntraNaData(cola ? QGuiApplication::clipboard()->text() : tecla);
    // A whole number takes both as they are, to be refused when it is left: without its comma "2,5" would be 25.
    if (tipo_ != TTipoValor::Real || !EhNumero() || EmCentavos() || isReadOnly() || (tecla != "." && tecla != ",")) {
        return QLineEdit::keyPressEvent(evento);
    }
    // The point key types a comma. A second separator shows that the first one marked thousands, as in "1.500,00".
    static const QRegularExpression milhar(R"(^-?\d{1,3}(\.\d{3})*,\d{3}$)");
    const bool noFim = !hasSelectedText() && cursorPosition() == text().size();
    if (!noFim || !milhar.match(text()).hasMatch()) return insert(",");
    const QString comMilhar = text().replace(',', '.') + evento->text();
    selectAll();
    insert(comMilhar);
}

void TEdit::focusInEvent(QFocusEvent* evento) {
    QLineEdit::focusInEvent(evento);
    if (text() == antes_) Exibe(antes_);
    const Qt::FocusReason motivo = evento->reason();
    // In the cell of a grid, which no click enters, the first one places the cursor: whoever opened it by F2 is
    // correcting its value.
    const bool naCelula = focusPolicy() == Qt::ClickFocus && motivo != Qt::MouseFocusReason;
    clicado = naCelula ? this : nullptr;
    // The amount on which a window opens is to be typed over. But where the clerk had placed the cursor, before she
    // looked at another window, it stays.
    const bool abriu = motivo == Qt::ActiveWindowFocusReason && EhNumero() && cursorPosition() == 0;
    const bool clique = motivo == Qt::MouseFocusReason && DeUmaVez();
    const bool tecla =
        motivo == Qt::TabFocusReason || motivo == Qt::BacktabFocusReason || motivo == Qt::ShortcutFocusReason;
    if (abriu || clique || tecla) selectAll();
}

void TEdit::focusOutEvent(QFocusEvent* evento) {
    QLineEdit::focusOutEvent(evento);
    if (EhNumero() && text() == QString(antes_).remove('.')) Exibe(antes_);
}

/// 150, dragged here, would go amid what stands there: of 0,00, 1.500,00.
void TEdit::dragEnterEvent(QDragEnterEvent* evento) {
    if (!DeUmaVez()) QLineEdit::dragEnterEvent(evento);
}

void TEdit::mousePressEvent(QMouseEvent* evento) {
    // The wheel, pressed by accident, would put the cursor into 107,31, and 200, typed over that, become 200.107,31.
    if (evento->button() == Qt::MiddleButton && DeUmaVez()) return;
    const int antes = hasSelectedText() ? selectionStart() : cursorPosition();
    const bool esquerdo = evento->button() == Qt::LeftButton;
    const bool inteiro = hasSelectedText() && selectionLength() == displayText().size();
    primeiroClique = esquerdo && std::exchange(clicado, this) != this && inteiro && DeUmaVez();
    ondeApertou = evento->pos().x();
    QLineEdit::mousePressEvent(evento);
    // Before a mark of the mask no cursor stands. Qt may put it before the 0 of 10/03, where a Backspace and 2, meant
    // for 12/03, make 20/03.
    const int clicada = cursorPositionAt(evento->pos());
    if (esquerdo && !hasSelectedText() && cursorPosition() < clicada) setCursorPosition(clicada + 1);
    if (!mascara_.isEmpty() && Vazio()) setCursorPosition(0);
    // From the date to the hour is a first click too.
    const int hora = InicioDaHora(mascara_);
    if (esquerdo && antes < hora && clicada >= hora) primeiroClique = true;
}

/// A hand that trembles as it clicks has chosen no digit: 45 typed over the 3 of 30 would be 450. Qt would select all
/// before it where it leaves the field's height, and of 10/12 the 0 along with the month, since no cursor stands before
/// a mark.
void TEdit::mouseMoveEvent(QMouseEvent* evento) {
    const bool treme = std::abs(evento->pos().x() - ondeApertou) <= fontMetrics().horizontalAdvance('0') / 2;
    if (treme || !(evento->buttons() & Qt::LeftButton)) return;
    const int inicio = hasSelectedText() ? selectionStart() + selectionEnd() - cursorPosition() : cursorPosition();
    const int lugar = cursorPositionAt(evento->pos());
    const bool antesDaMarca = lugar < mascara_.size() && !mascara_[lugar].isLetterOrNumber();
    setSelection(inicio, lugar + antesDaMarca - inicio);
}

/// A word of "08/01/2027" is only its day, and 5/2/27 typed over that would be 05/02/2727. One of "107,31" is only its
/// reais, and 200 typed over that would be 200,31.
void TEdit::mouseDoubleClickEvent(QMouseEvent* evento) {
    QLineEdit::mouseDoubleClickEvent(evento);
    ondeApertou = evento->pos().x();
    if (DeUmaVez()) SelecionaNoCursor(*this, mascara_);
}

void TEdit::mouseReleaseEvent(QMouseEvent* evento) {
    // The wheel, pressed by accident, would paste the 150 that was last selected into 107,31, as 107.150,31.
    if (evento->button() == Qt::MiddleButton && DeUmaVez()) return;
    QLineEdit::mouseReleaseEvent(evento);
    // A field of one to three letters is mostly full, and would take nothing that is typed beside them.
    const bool curto = !EhNumero() && mascara_.isEmpty() && Limite() > 0 && Limite() <= 3;
    if (evento->button() == Qt::LeftButton && (primeiroClique || curto) && !hasSelectedText())
        SelecionaNoCursor(*this, mascara_);
}

void TEdit::contextMenuEvent(QContextMenuEvent* evento) {
    QMenu* menu = createStandardContextMenu();
    if (!menu) return;
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (QAction* acao : menu->actions()) {
        // As by the keyboard.
        for (const auto& [comando, tecla] : {std::pair(SLOT(undo()), Qt::Key_Z), {SLOT(paste()), Qt::Key_V}}) {
            if (!disconnect(acao, SIGNAL(triggered()), this, comando)) continue;
            if (tecla == Qt::Key_Z && Dataset()) acao->setEnabled(Pendente());
            connect(acao, &QAction::triggered, this, [this, tecla = tecla] {
                QKeyEvent evento(QEvent::KeyPress, tecla, Qt::ControlModifier);
                QCoreApplication::sendEvent(this, &evento);
            });
        }
    }
    menu->popup(evento->globalPos());
}

TEditNumero::TEditNumero(const TOpcoesNumero& opcoes)
    : TEdit({.Largura = opcoes.Largura, .SomenteLeitura = opcoes.SomenteLeitura, .Dica = opcoes.Dica}),
      casas_(opcoes.Casas) {
    tipo_ = casas_ > 0 ? TTipoValor::Real : TTipoValor::Inteiro;
    setAlignment(Qt::AlignVCenter | Qt::AlignRight);
}

TEditNumero::TEditNumero(TDataset& dados, const QString& campo, const TOpcoesNumero& opcoes) : TEditNumero(opcoes) {
    Liga(dados, campo);
}

TMoeda TEditNumero::Valor() const {
    if (Campo() && !Pendente()) return Campo()->Moeda();
    if (Vazio()) return {};
    return NumeroDigitado().Arredondada(std::min(casas_, 4));
}

void TEditNumero::DefineValor(TMoeda valor) {
    DefineTexto(Formata(valor));
}

QString TEditNumero::Formata(TMoeda valor) const {
    return ParaQt(valor.Formatada(casas_, casas_ > 0));
}

void TEditNumero::ExibeCampo(const TCampo* campo) {
    if (!campo || campo->Vazio() || campo->Tipo() != TTipoValor::Real || !campo->Formato.isEmpty()) {
        return TEdit::ExibeCampo(campo);
    }
    Exibe(Formata(campo->Moeda()));
}

void TEditNumero::Completa() {
    if (Campo() && (Campo()->Tipo() != TTipoValor::Real || !Campo()->Formato.isEmpty())) return TEdit::Completa();
    if (!Vazio()) Exibe(Formata(Valor()));
}

bool TEditNumero::EmCentavos() const {
    if (Campo() && !Campo()->Formato.isEmpty()) return TEdit::EmCentavos();
    return casas_ == 2 && tipo_ == TTipoValor::Real && !NomeDe(*this).contains('%');
}

TEditData::TEditData(TFormatoData formato) : TEdit({.Mascara = MascaraDe(formato)}), formato_(formato) {
    const bool temDia = formato == TFormatoData::Data || formato == TFormatoData::DataHora;
    DefineLargura(this, static_cast<int>(MascaraDe(formato).size()) + (temDia ? 3 : 0));
    if (!temDia) return;
    const auto abreCalendario = [this] {
        if (Calendario && !isReadOnly()) Calendario(*this);
    };
    AoF3(this, abreCalendario, "data");
}

TEditData::TEditData(TDataset& dados, const QString& campo, TFormatoData formato) : TEditData(formato) {
    Liga(dados, campo);
}

bool TEditData::Valida() const {
    if (formato_ != TFormatoData::Hora) return !DataHora().Vazia();
    const auto hora = THora::DeTexto(Texto().toStdString());
    return hora && hora->Hora() < 24;
}

TDataHora TEditData::DataHora() const {
    return TDataHora::DeBrasileiro((formato_ == TFormatoData::MesAno ? "01/" + Texto() : Texto()).toStdString());
}

void TEditData::DefineDataHora(TDataHora momento) {
    DefineTexto(NaMascara(MascaraDe(formato_), momento));
}

TEdit* EditFixo(const QString& texto) {
    auto* edit = new TEdit({.SomenteLeitura = true});
    edit->DefineTexto(texto);
    return edit;
}

}  // namespace torvic
