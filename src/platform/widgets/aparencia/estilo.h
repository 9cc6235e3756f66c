#pragma once

#include <QColor>

class QWidget;

namespace torvic {

namespace Cores {

// The theme.
inline constexpr QColor Solida{31, 95, 139};  ///< Title strips and selections; carries white text.
inline constexpr QColor Janela{244, 246, 248};
inline constexpr QColor Borda{205, 211, 218};
inline constexpr QColor Texto{28, 34, 40};
inline constexpr QColor TextoSuave{84, 96, 108};
inline constexpr QColor Foco{255, 255, 128};            ///< The field being typed in.
inline constexpr QColor SomenteLeitura{228, 231, 235};  ///< What cannot be changed.
inline constexpr QColor LinhaPar{223, 239, 255};
inline constexpr QColor Urgencia{176, 32, 32};  ///< Letters of what is overdue, or has to be done now.

// Plain colours, for what carries a meaning.
inline constexpr QColor Branco{255, 255, 255};
inline constexpr QColor Preto{0, 0, 0};
inline constexpr QColor Vermelho{255, 0, 0};
inline constexpr QColor Vinho{128, 0, 0};
inline constexpr QColor Verde{0, 128, 0};
inline constexpr QColor Azul{0, 0, 255};
inline constexpr QColor Marinho{0, 0, 128};
inline constexpr QColor Amarelo{255, 255, 0};
inline constexpr QColor Agua{0, 255, 255};
inline constexpr QColor Petroleo{0, 128, 128};

}  // namespace Cores

/// The space around a window's contents and between its controls.
inline constexpr int Margem = 10;
inline constexpr int Espaco = 6;

/// Gives the application its style, palette, font, icons and Brazilian texts. Only the first call acts; every form
/// makes it.
void AplicaEstilo();

/// Colours a label, panel, edit or button. An invalid colour goes back to the theme's.
void DefineCor(QWidget* controle, const QColor& fundo, const QColor& texto = {});

/// Changes the weight and, when `pontos` is above 0, the size of a control's font.
void DefineFonte(QWidget* controle, bool negrito, int pontos = 0);

}  // namespace torvic
