#pragma once

#include <QColor>

class QWidget;

namespace torvic {

/// Every shade on the screen. Windows take theirs from here and write none of their own.
namespace Cores {

inline constexpr QColor Branco{255, 255, 255};
inline constexpr QColor Preto{0, 0, 0};

// The theme.
inline constexpr QColor Solida{31, 95, 139};        ///< Title strips; carries white text.
inline constexpr QColor SolidaEscura{23, 71, 104};  ///< Carries white text.
inline constexpr QColor Escolha{38, 114, 173};      ///< The chosen row of a list, tree or grid; carries white text.
inline constexpr QColor Realce{210, 230, 248};      ///< The current row, and what stands out a little.
inline constexpr QColor LinhaPar{243, 248, 253};
inline constexpr QColor Cabecalho{221, 228, 235};  ///< The titles of a grid that the keyboard is not in.
inline constexpr QColor Janela{244, 246, 248};
inline constexpr QColor Barra{234, 238, 242};
inline constexpr QColor Botao{238, 241, 244};
inline constexpr QColor Grupo{251, 252, 253};
inline constexpr QColor Borda{205, 211, 218};
inline constexpr QColor Contorno{178, 184, 192};  ///< Around a field.
inline constexpr QColor Mesa{138, 147, 158};      ///< What a sheet of paper lies on.
inline constexpr QColor Texto{28, 34, 40};
inline constexpr QColor TextoSuave{84, 96, 108};
inline constexpr QColor Apagado{100, 109, 118};         ///< What cannot be used now.
inline constexpr QColor Foco{255, 246, 196};            ///< The field being typed in.
inline constexpr QColor SomenteLeitura{228, 231, 235};  ///< What cannot be changed.

// Letters and grounds that carry a meaning. The deep ones carry white text, and the pale ones black.
inline constexpr QColor Urgencia{176, 32, 32};  ///< Letters of what is overdue, or has to be done now.
inline constexpr QColor Atencao{150, 80, 0};
inline constexpr QColor Marcada{255, 232, 184};  ///< What the user marked, or what is hers.
inline constexpr QColor Vermelho{192, 40, 40};
inline constexpr QColor VermelhoClaro{253, 231, 231};
inline constexpr QColor Vinho{122, 38, 52};
inline constexpr QColor Verde{30, 116, 70};
inline constexpr QColor VerdeClaro{191, 230, 205};
inline constexpr QColor Azul{29, 91, 178};
inline constexpr QColor Marinho{33, 62, 110};
inline constexpr QColor Amarelo{240, 176, 0};
inline constexpr QColor Agua{205, 233, 241};
inline constexpr QColor Petroleo{22, 106, 112};
inline constexpr QColor Ocre{138, 90, 34};
inline constexpr QColor Castanho{107, 66, 26};
inline constexpr QColor Ameixa{122, 62, 107};
inline constexpr QColor Uva{90, 46, 82};
inline constexpr QColor Ardosia{74, 85, 96};
inline constexpr QColor Laranja{202, 111, 30};  ///< Pictures only.

/// Of a chart, in turn. An average takes the second.
inline constexpr QColor Series[] = {Solida,         {224, 138, 30}, Verde,          Vermelho,        {125, 84, 168},
                                    {23, 162, 184}, {141, 98, 66},  {214, 96, 160}, {120, 130, 140}, {160, 170, 40}};

// The brand's dark ground, what is written on it, and the emblem.
inline constexpr QColor Noite{17, 50, 76};
inline constexpr QColor SobreNoite{200, 218, 234};
inline constexpr QColor Esmeralda{52, 190, 140};
inline constexpr QColor EsmeraldaEscura{22, 134, 112};

/// From 0, which cannot be seen, to 255.
inline QColor Translucida(QColor cor, int opacidade) {
    cor.setAlpha(opacidade);
    return cor;
}

/// What can be read on that ground.
inline QColor LetraSobre(const QColor& fundo) {
    return qGray(fundo.rgb()) > 150 ? Texto : Branco;
}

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
