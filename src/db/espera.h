#pragma once

#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

/// Long work in the middle of a window's input: a wait for the server, or a save after which people type on at once.
/// What is typed or clicked before its window opens waits for the one below. Whatever comes later is lost, and it says
/// so: of an amount begun then, the last digits would pass for the whole.
class TEsperaPeloServidor {
public:
    explicit TEsperaPeloServidor(const QString& titulo, TTrabalhoLongo::TModo modo = TTrabalhoLongo::Cancelavel);
    TEsperaPeloServidor(const TEsperaPeloServidor&) = delete;
    TEsperaPeloServidor& operator=(const TEsperaPeloServidor&) = delete;
    ~TEsperaPeloServidor();

    void Etapa(const QString& texto) { trabalho_->Etapa(texto); }

private:
    bool perdeu_ = false;
    std::optional<TTrabalhoLongo> trabalho_;
};

}  // namespace torvic
