#include "common/sessao/marcas.h"

namespace torvic {
namespace {

QStringList marcas;

}  // namespace

const QStringList& Marcas() {
    return marcas;
}

int IndiceMarca(const QString& chave) {
    return static_cast<int>(marcas.indexOf(chave.toUpper()));
}

void AdicionaMarca(const QString& chave) {
    marcas << chave.toUpper();
}

void RemoveMarca(const QString& chave) {
    marcas.removeOne(chave.toUpper());
}

void LimpaMarcas() {
    marcas.clear();
}

}  // namespace torvic
