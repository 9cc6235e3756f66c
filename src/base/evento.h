#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace torvic {

/// Handlers that run in the order in which they were added. One that throws stops the rest and refuses the action.
template <typename... TArgumentos>
class TEvento {
public:
    using TTratador = std::function<void(TArgumentos...)>;

    void operator+=(TTratador tratador) { tratadores_.push_back(std::move(tratador)); }
    void Limpa() { tratadores_.clear(); }
    explicit operator bool() const { return !tratadores_.empty(); }

    void operator()(TArgumentos... argumentos) const {
        // A copy, since a handler may add others or destroy the owner of the event.
        const auto tratadores = tratadores_;
        for (const auto& tratador : tratadores) tratador(argumentos...);
    }

private:
    std::vector<TTratador> tratadores_;
};

}  // namespace torvic
