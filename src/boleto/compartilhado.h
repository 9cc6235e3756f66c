#pragma once

#include <memory>
#include <utility>

namespace torvic::boleto {

/// A `T` that takes no memory until it is written, and that copies share until one of them is. Any access through a
/// non-const object counts as a write; the reference that it gives must not be kept across a copy.
template <typename T>
class TCompartilhado {
public:
    TCompartilhado& operator=(T valor) {
        valor_ = std::make_shared<T>(std::move(valor));
        return *this;
    }

    const T& operator*() const {
        static const T padrao;
        return valor_ ? *valor_ : padrao;
    }
    T& operator*() {
        if (valor_.use_count() != 1) valor_ = std::make_shared<T>(*std::as_const(*this));
        return *valor_;
    }
    const T* operator->() const { return &**this; }
    T* operator->() { return &**this; }

    bool operator<(const TCompartilhado& outro) const { return **this < *outro; }

private:
    std::shared_ptr<T> valor_;
};

}  // namespace torvic::boleto
