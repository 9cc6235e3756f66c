#include "platform/widgets/linhas_na_tela.h"

#include <QDeadlineTimer>
#include <QMouseEvent>

#include <algorithm>

#include "platform/texto.h"

namespace torvic {

void TLinhasNaTela::Lembra(int rolagem, std::vector<qint64> linhas) {
    constexpr int TempoDeReacao = 300;
    constexpr std::size_t NoMeioDeUmaPausa = 20;
    qint64 desde = QDeadlineTimer::current().deadline();
    if (!vistas_.empty()) {
        const TVista& ultima = vistas_.back();
        if (ultima.Rolagem == rolagem && ultima.Linhas == linhas) return;
        // Whoever turns the wheel sees the row coming.
        if (ultima.Rolagem == rolagem) desde += TempoDeReacao;
    }
    if (vistas_.size() == NoMeioDeUmaPausa) vistas_.erase(vistas_.begin());
    vistas_.push_back({desde, rolagem, std::move(linhas)});
}

int TLinhasNaTela::Clicada(const QMouseEvent& clique, int altura, int total, const std::function<qint64(int)>& recnoDa,
                           int noLugar) const {
    constexpr qint32 UmaPausa = 10000;
    // X11 counts from the computer's start as well. Where a desktop does not, nothing is known of the click's age.
    const qint64 agora = QDeadlineTimer::current().deadline();
    const auto idade = static_cast<qint32>(agora - static_cast<qint64>(clique.timestamp()));
    const auto vista = std::find_if(vistas_.rbegin(), vistas_.rend(), [=](const TVista& uma) {
        return std::abs(idade) >= UmaPausa || uma.Desde <= agora - idade;
    });
    if (vista == vistas_.rend()) return noLugar;
    const int lugar = (clique.pos().y() + vista->Rolagem % altura) / altura;
    const qint64 recno = lugar < std::ssize(vista->Linhas) ? vista->Linhas[lugar] : 0;
    if (recno == 0 || (noLugar >= 0 && recnoDa(noLugar) == recno)) return noLugar;
    bool outraLista = true;
    for (int linha = 0; linha < total; ++linha) {
        const qint64 este = recnoDa(linha);
        if (este == recno) return linha;
        if (std::ranges::count(vista->Linhas, este)) outraLista = false;
    }
    // As that of the client who was clicked on just before: there the place is meant.
    if (outraLista) return noLugar;
    throw Erro(SaiuDaLista);
}

}  // namespace torvic
