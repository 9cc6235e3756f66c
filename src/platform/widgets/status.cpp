/*
 * Shows a window's state and free text on the left and the two lock keys on the right. The texts
 * stay until they are set again, while the lock keys are read anew from the kernel's files at each
 * `EstadoTeclado`, first in the constructor. Where no light can be read, both stay blank.
 */
#include "platform/widgets/status.h"

#include <QDir>
#include <QFile>
#include <QLabel>

#include <optional>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// The kernel's keyboard lights tell the lock state under X11 and Wayland alike.
std::optional<bool> LuzAcesa(const QString& luz) {
    const QDir pasta("/sys/class/leds");
    std::optional<bool> acesa;
    for (const QString& nome : pasta.entryList({"*::" + luz}, QDir::Dirs)) {
        QFile brilho(pasta.filePath(nome + "/brightness"));
        // There may be several such lights, and one lit is enough: "0" and "1" give true. With
        // none readable the result stays empty, which is not the same as off.
        if (brilho.open(QIODevice::ReadOnly)) acesa = acesa.value_or(false) || brilho.readAll().trimmed() != "0";
    }
    return acesa;
}

QLabel* Painel(int largura) {
    auto* painel = new QLabel;
    painel->setTextFormat(Qt::PlainText);
    painel->setMinimumWidth(largura);
    painel->setIndent(Espaco);
    return painel;
}

}  // namespace

TBarraStatus::TBarraStatus(QWidget* pai)
    : QStatusBar(pai),
      estado_(Painel(84)),
      texto_(LegendaElastica(false, 9)),
      maiusculas_(Painel(96)),
      numerico_(Painel(44)) {
    setSizeGripEnabled(false);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    DefineFonte(this, false, 9);
    DefineCor(this, Cores::Barra, Cores::TextoSuave);
    DefineFonte(estado_, true);
    DefineCor(estado_, {}, Cores::Solida);
    estado_->hide();  // most windows have none to show
    addWidget(estado_);
    addWidget(texto_, 1);
    addPermanentWidget(maiusculas_);
    addPermanentWidget(numerico_);
    texto_->setContentsMargins(Espaco, 0, Espaco, 0);
    EstadoTeclado();
}

void TBarraStatus::DefineEstado(const QString& estado) {
    // An empty state only blanks the label: once shown it keeps its place, and the text beside it
    // does not jump.
    if (!estado.isEmpty()) estado_->show();
    estado_->setText(estado);
}

QString TBarraStatus::Estado() const {
    return estado_->text();
}

void TBarraStatus::DefineTexto(const QString& texto) {
    texto_->setText(texto);
}

QString TBarraStatus::Texto() const {
    return texto_->text();
}

void TBarraStatus::EstadoTeclado() {
    const auto maiusculas = LuzAcesa("capslock");
    maiusculas_->setText(!maiusculas ? "" : *maiusculas ? "MAIÚSCULAS" : "minúsculas");
    // Here off and unknown look alike.
    numerico_->setText(LuzAcesa("numlock").value_or(false) ? "NUM" : "");
}

}  // namespace torvic
