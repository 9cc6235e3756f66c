/*
 * Opens table editors for the tests and gives them the gestures of a user: typing into a grid
 * column, clicking a title, reading cells back. Editors from Abre stay in the list of open forms
 * until the destructor closes them without saving, so a test may end with edits pending. Navegacao
 * is shared state: the constructor installs its hook and the destructor resets it, along with
 * hooks that a test replaced.
 */
#pragma once

#include <gmock/gmock.h>

#include <QHeaderView>

#include "platform/widgets/controles.h"
#include "support/consultas.h"
#include "support/fechamento.h"
#include "support/robo.h"
#include "support/usuario.h"
#include "tables/abertura.h"
#include "tables/catalogo/catalogo.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {

class EditorDeTabelas : public TTesteComUsuario {
protected:
    EditorDeTabelas() { Navegacao.AbrirTabelaPorNome = AbrirTabelaPorNome; }
    ~EditorDeTabelas() override {
        for (TForm* form : FormsAbertos()) FechaSemGravar(*form);
        // Runs the deletions queued with deleteLater now, so that no form outlives its test.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        Navegacao = TNavegacao();
    }

    static TTabelasAdmin& Abre(const QString& metodo, const TAberturaEntrada& pedido = {}) {
        auto* editor = new TTabelasAdmin(*CatalogoTabelas().Variante(metodo, pedido.Argumento), pedido);
        editor->Mostra();
        Ativa(*editor);
        return *editor;
    }

    static QStringList Titulos(const TGrade& grade) {
        QStringList titulos;
        for (const TCampo* campo : grade.Colunas()) titulos << campo->Titulo();
        return titulos;
    }

    static QString Celulas(const TGrade& grade, const QString& coluna) {
        QStringList textos;
        // Follows the dataset's present order, so the result shows sorting and filtering too.
        for (int i = 0; i < grade.Dataset()->Total(); ++i) textos << grade.Celula(i, coluna).Texto;
        return textos.join(',');
    }

    static void ClicaTitulo(TGrade& grade, const QString& coluna) {
        emit grade.horizontalHeader()->sectionClicked(grade.IndiceColuna(coluna));
    }

    static void DigitaEm(TGrade& grade, const QString& coluna, const QString& texto) {
        Foco(&grade);
        grade.SelecionaColuna(coluna);
        Digita(*grade.window(), texto);
    }

    static QToolButton* Botao(QWidget& editor, const QString& nome) { return ControleDe<QToolButton>(editor, nome); }

    TRobo robo;
};

}  // namespace torvic
