/*
 * Ties a control's text to a dataset field. A change by the user goes through `Alterou`, which
 * sets `pendente_` and puts the row in edit; `Descarrega` writes the text to the field, and
 * `Descarta` goes back to the field's value. News from the dataset comes in by `DadosMudaram` and
 * is shown by `Atualiza`, which leaves the text alone while `pendente_` is set. `ocupado_` is up
 * while the control itself works on the dataset, so that its own changes don't come back to it.
 */
#include "platform/widgets/controles/vinculo.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QScopedValueRollback>

#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

const char* PropriedadeDoTexto(const QWidget* controle) {
    if (qobject_cast<const QComboBox*>(controle)) return "currentText";
    return controle->metaObject()->indexOfProperty("plainText") >= 0 ? "plainText" : "text";
}

}  // namespace

TControleDeDados::TControleDeDados(QWidget* controle) {
    const auto conclui = [this, controle] {
        // Pending text is tidied inside `Descarrega`; without any, as in an unbound control,
        // `Completa` has to be called here.
        if (pendente_) return Descarrega();
        try {
            Completa();
        } catch (...) {
            SelecionaTexto(controle);
            throw;
        }
    };
    AoSair(controle, conclui);
    // In a memo Enter is text, and there is too much to lose by a stray Esc.
    if (qobject_cast<QPlainTextEdit*>(controle) || qobject_cast<QTextEdit*>(controle)) return;
    AoTeclar(controle, [this, controle, conclui](const TTecla& tecla) {
        if (tecla == Qt::Key_Return) conclui();
        // Ctrl+Z is consumed in a bound control even with nothing pending, while Esc then passes
        // on.
        const bool desfaz = tecla == (Qt::CTRL | Qt::Key_Z);
        // Qt would take back a part, or what is stored.
        if ((tecla != Qt::Key_Escape && !desfaz) || !Descarta()) return desfaz && dados_;
        SelecionaTexto(controle);  // to be typed over
        return true;
    });
}

TControleDeDados::~TControleDeDados() {
    if (dados_) dados_->Esquece(this);
}

void TControleDeDados::Liga(TDataset& dados, const QString& campo) {
    if (dados_) dados_->Esquece(this);
    dados_ = &dados;
    campo_ = campo;
    // Cleared before `Atualiza`, which would otherwise keep showing text typed for the former
    // field.
    pendente_ = false;
    dados.Observa(this);
    Atualiza();
}

void TControleDeDados::Desliga() {
    if (!dados_) return;
    std::exchange(dados_, nullptr)->Esquece(this);
    pendente_ = false;
    // Called directly, since `Atualiza` shows no field once `dados_` is null.
    ExibeCampo(nullptr);
    Atualiza();
}

TCampo* TControleDeDados::Campo() const {
    return dados_ && dados_->Aberto() ? dados_->AchaCampo(campo_) : nullptr;
}

void TControleDeDados::DefineTexto(const QString& texto) {
    if (dados_ && !Campo()) return;
    Exibe(texto);
    pendente_ = dados_;
    // After a successful write `pendente_` is already false and this does nothing; after a throw
    // it shows the field's value again.
    const auto seRecusado = qScopeGuard([this] { Descarta(); });
    Descarrega();
}

void TControleDeDados::DefineSomenteLeitura(bool somenteLeitura) {
    somenteLeitura_ = somenteLeitura;
    Atualiza();
}

bool TControleDeDados::SomenteLeitura() const {
    if (somenteLeitura_ || !dados_) return somenteLeitura_;
    return !Campo() || !Campo()->Editavel() || !(dados_->AutoEdita || dados_->EmEdicao());
}

void TControleDeDados::Atualiza() {
    Bloqueia(SomenteLeitura());
    if (dados_ && !pendente_) ExibeCampo(Campo());
}

void TControleDeDados::Descarrega() {
    if (!pendente_ || ocupado_ || !Campo()) return;
    try {
        const QScopedValueRollback ocupado(ocupado_, true);
        Completa();
        dados_->Edita();
        if (TCampo* campo = Campo()) {
            // A refusal, now or of the whole row, names the field, and the user knows it by the control's caption
            // rather than by its column.
            if (campo->Rotulo.isEmpty()) campo->Rotulo = dynamic_cast<QWidget&>(*this).accessibleName().remove('&');
            GravaEm(*campo);
        }
    } catch (...) {
        // With the row in edit the text stays pending, to be corrected. If the row isn't in edit,
        // there is nothing to write it to and it is taken back.
        if (dados_ && !dados_->EmEdicao()) Descarta();
        SelecionaTexto(dynamic_cast<QWidget*>(this));  // ready to be typed again
        throw;
    }
    pendente_ = false;
    Atualiza();
}

bool TControleDeDados::Descarta() {
    if (!std::exchange(pendente_, false)) return false;
    Atualiza();
    return true;
}

void TControleDeDados::IniciaEdicao() {
    const QScopedValueRollback ocupado(ocupado_, true);
    dados_->Edita();
}

void TControleDeDados::Alterou(bool pronto) noexcept {
    if (dados_) {
        // Set before the row enters edit, so that after a refusal `Descarta` has something to take
        // back. An unbound control goes straight to `AoAlterar`.
        pendente_ = true;
        const bool aceito = !SomenteLeitura() && Protege([&] { pronto ? Descarrega() : IniciaEdicao(); });
        if (!aceito) {
            Descarta();
            return;
        }
    }
    Protege([this] { AoAlterar(); });
}

void TControleDeDados::DadosMudaram(TMudanca mudanca, TCampo* campo) {
    // A new value in another field matters only when this one is calculated, since it may depend
    // on it.
    if (ocupado_ || (mudanca == TMudanca::Valor && campo != Campo() && !(Campo() && Campo()->EhCalculado()))) return;
    // Other news keeps the typed text as long as the row is in edit.
    if (mudanca == TMudanca::Valor || !dados_->EmEdicao()) pendente_ = false;
    Protege([this] { Atualiza(); });
}

QString TextoDoControle(const QWidget* controle) {
    if (const auto* nosso = dynamic_cast<const TControleDeDados*>(controle)) return nosso->Texto();
    return controle->property(PropriedadeDoTexto(controle)).toString();
}

void DefineTextoDoControle(QWidget* controle, const QString& texto) {
    if (auto* nosso = dynamic_cast<TControleDeDados*>(controle)) return nosso->DefineTexto(texto);
    controle->setProperty(PropriedadeDoTexto(controle), texto);
}

}  // namespace torvic
