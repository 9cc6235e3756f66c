#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace torvic {

/// Keeps one handler in its event, until it is destroyed or assigned over. It may outlive the event.
class [[nodiscard]] TInscricao {
public:
    TInscricao() = default;
    TInscricao(TInscricao&&) = default;
    TInscricao& operator=(TInscricao&&) = default;

private:
    template <typename...>
    friend class TEvento;

    std::shared_ptr<void> tratador_;
};

/// Handlers that run in the order in which they were added. One that throws stops the rest and refuses the action.
template <typename... TArgumentos>
class TEvento {
public:
    using TTratador = std::function<void(TArgumentos...)>;

    /// Adds a handler for as long as the event lives.
    void operator+=(TTratador tratador) { permanentes_.push_back(Acrescenta(std::move(tratador))); }

    /// Adds a handler for as long as the answer is kept: for a listener that may go before the event does.
    TInscricao Inscreve(TTratador tratador) {
        TInscricao inscricao;
        inscricao.tratador_ = Acrescenta(std::move(tratador));
        return inscricao;
    }

    explicit operator bool() const {
        return std::ranges::any_of(tratadores_, [](const auto& tratador) { return !tratador.expired(); });
    }

    void operator()(TArgumentos... argumentos) const {
        // Copies, since a handler may add others or destroy the owner of the event.
        const auto permanentes = permanentes_;
        const auto tratadores = tratadores_;
        for (const auto& inscrito : tratadores) {
            if (const auto tratador = inscrito.lock()) (*tratador)(argumentos...);
        }
    }

private:
    std::shared_ptr<TTratador> Acrescenta(TTratador tratador) {
        std::erase_if(tratadores_, [](const auto& antigo) { return antigo.expired(); });
        auto novo = std::make_shared<TTratador>(std::move(tratador));
        tratadores_.push_back(novo);
        return novo;
    }

    std::vector<std::weak_ptr<TTratador>> tratadores_;
    std::vector<std::shared_ptr<TTratador>> permanentes_;
};

}  // namespace torvic
