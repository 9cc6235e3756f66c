#pragma once

#include <QtGlobal>

#include <functional>
#include <vector>

class QMouseEvent;

namespace torvic {

inline constexpr auto SaiuDaLista = "O registro escolhido saiu da lista. Escolha outro.";

/// Which row of a list a click is for: the one that was on the screen when the hand set out. While the program was
/// busy, as with a deletion, another one may have come under the pointer.
class TLinhasNaTela {
public:
    /// For each time that the list is painted, scrolled down by that much: the `recno` of each row on the screen, or 0.
    void Lembra(int rolagem, std::vector<qint64> linhas);

    /// The place of that row in the list as it is now, which has `total` rows; `noLugar`, the place of the one now
    /// under the pointer, if nothing else is known. Throws if it has left the list.
    int Clicada(const QMouseEvent& clique, int altura, int total, const std::function<qint64(int)>& recnoDa,
                int noLugar) const;

private:
    /// And the moment from which on a click is for these.
    struct TVista {
        qint64 Desde = 0;
        int Rolagem = 0;
        std::vector<qint64> Linhas;
    };
    /// The latest ones, in order.
    std::vector<TVista> vistas_;
};

}  // namespace torvic
