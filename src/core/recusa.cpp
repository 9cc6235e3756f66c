#include "core/recusa.h"

#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

/// The editor of an open cell is bound to its field too, but the place to go to is the grid.
bool NaGrade(const QWidget* controle) {
    const QWidget* pai = controle->parentWidget();
    while (pai && !dynamic_cast<const TGrade*>(pai)) pai = pai->parentWidget();
    return pai;
}

bool EhDoCampo(const QWidget* controle, const QString& nome) {
    const auto* vinculado = dynamic_cast<const TControleDeDados*>(controle);
    const TCampo* campo = vinculado ? vinculado->Campo() : nullptr;
    return campo && Iguais(campo->Nome(), nome) && !NaGrade(controle);
}

}  // namespace

TRecusa::TRecusa(const QString& texto, QString onde, int linha)
    : TErro(Erro(ComUsuario(texto))), Onde(std::move(onde)), Linha(linha) {}

void ExigeNoCampo(bool condicao, const QString& onde, const QString& texto, int linha) {
    if (!condicao) throw TRecusa(texto, onde, linha);
}

QWidget* Aponta(const QWidget* area, const TRecusa& recusa) {
    if (recusa.Onde.isEmpty()) return nullptr;
    if (auto* chamado = area->findChild<QWidget*>(recusa.Onde)) return chamado;
    const QList<QWidget*> controles = area->findChildren<QWidget*>();
    for (QWidget* controle : controles) {
        if (EhDoCampo(controle, recusa.Onde)) return controle;
    }
    for (QWidget* controle : controles) {
        auto* grade = dynamic_cast<TGrade*>(controle);
        if (!grade || grade->IndiceColuna(recusa.Onde) < 0) continue;
        if (recusa.Linha >= 0) grade->Dataset()->VaiPara(recusa.Linha);
        grade->SelecionaColuna(recusa.Onde);
        return grade;
    }
    return nullptr;
}

}  // namespace torvic
