#pragma once

#include <QObject>
#include <QString>

#include <concepts>
#include <functional>

namespace torvic {

using TAcao = std::function<void()>;

/// Runs one event. `TAborto` ends it quietly and any other error is shown, so nothing crosses Qt's frames.
/// True when the action ran to its end (or is empty).
bool Protege(const TAcao& acao) noexcept;

/// Replaces the plain box in which `Protege` shows errors.
void DefineExibicaoDeErros(std::function<void(const QString&)> exibe);

/// Connects a Qt signal to a guarded handler, which takes either all the signal's arguments or none.
template <class TEmissor, class TBase, class... TArgs, class TFuncao>
QMetaObject::Connection Conecta(TEmissor* emissor, void (TBase::*sinal)(TArgs...), TFuncao funcao) {
    if constexpr (std::invocable<TFuncao>) {
        return QObject::connect(emissor, sinal, emissor, [funcao] { Protege([&] { funcao(); }); });
    } else {
        return QObject::connect(emissor, sinal, emissor,
                                [funcao](TArgs... args) { Protege([&] { funcao(args...); }); });
    }
}

/// Runs a guarded action once the current event is over, unless `dono` is gone by then.
void Depois(QObject* dono, TAcao acao);

/// Paints what is pending. No input is taken and no timer fires, so it is safe inside a transaction. Work that goes on
/// for long is a `TTrabalhoLongo`.
void AtualizaTela();

/// The wait cursor, for as long as this object lives.
class TCursorEspera {
public:
    TCursorEspera();
    ~TCursorEspera();
    TCursorEspera(const TCursorEspera&) = delete;
    TCursorEspera& operator=(const TCursorEspera&) = delete;
};

namespace detalhe {

// For `TForm`.
/// How many times `Protege` has been entered.
quint64 TratadoresIniciados();
/// If a handler that began after that count still runs, leaves `acao`, which must not throw, for its end.
bool AdiaSeTratando(quint64 iniciados, TAcao acao);

/// For `TTrabalhoLongo`, which filters the input.
void AtualizaTelaComEntrada();

}  // namespace detalhe
}  // namespace torvic
