#pragma once

#include <QString>

#include <typeinfo>

#include "platform/widgets/form.h"

/// Finding, raising and closing the open forms, and what they all share.
namespace torvic {

/// Of the main window.
inline constexpr char NomeDoMenu[] = "MenuPrincipal";

/// Applies the style, sends the errors of events to `Mensagem` and F1 to the help. Once, at start-up.
void PreparaInterface();

/// True when a form of that name is open, case and accents apart. With `mostrar` it is also brought forward in
/// `estado`.
bool AtivaFormPorNome(const QString& nome, Qt::WindowState estado = Qt::WindowNoState, bool mostrar = true);

/// The same for a form that may have been closed and deleted meanwhile.
bool AtivaForm(const QWidget* form, Qt::WindowState estado = Qt::WindowNoState, bool mostrar = true);

struct TBuscaForm {
    /// A part of the caption or, with `Exato`, all of it in any case.
    QString Texto;
    bool Exato = false;
    /// Closes the forms found, rather than bringing them forward in `Estado`.
    bool Fechar = false;
    Qt::WindowState Estado = Qt::WindowNoState;
};

/// True when at least one open form matched.
bool AcharForm(const TBuscaForm& busca);

/// For the other editions, as `LarguraMenu` is.
bool ExisteFormTitulo(const QString& titulo);

/// Closes the open forms of exactly that class.
template <class T>
void FechaFormsClasse() {
    for (TForm* form : FormsAbertos()) {
        if (typeid(*form) == typeid(T)) form->close();
    }
}

/// The width of the main window's menu column on a screen that wide.
int LarguraMenu(int larguraDaTela);

/// Shows one of the pictures g001.jpg to g039.jpg of the program's "bmp" folder, if the one drawn is there.
void FundoAleatorio(QLabel* imagem);

/// Gives the button the pictures that the program folder holds under `caminho` ("btn/pet/siga"): the name ending in 1
/// is the normal one and that ending in 2 shows under the mouse. With none there, the button keeps its icon.
void CarregaImagensBotao(QAbstractButton* botao, const QString& caminho);

/// Hands a sound or video file to the desktop's player; a missing one is ignored.
void TocaMidia(const QString& caminho);

}  // namespace torvic
