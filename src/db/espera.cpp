#include "db/espera.h"

#include <QCoreApplication>

#include "core/mensagem.h"
#include "db/encerramento.h"
#include "platform/sql/conexao.h"

namespace torvic {

TEsperaPeloServidor::TEsperaPeloServidor(const QString& titulo, TTrabalhoLongo::TModo modo)
    : trabalho_(std::in_place, titulo, modo, [this, interno = TTrabalhoLongo::EmCurso()] { perdeu_ = !interno; }) {}

TEsperaPeloServidor::~TEsperaPeloServidor() {
    const bool cancelado = trabalho_->Cancelado();
    trabalho_.reset();
    // Work around it knows by itself, and takes no input either way.
    if (cancelado && !TConexao::Consumado && !TTrabalhoLongo::EmCurso()) TConexao::Desistiu = true;
    if (!perdeu_ || SaidaPedida) return;
    const auto avisa = [] {
        Protege([] {
            Adverte(
                ", o que você digitou ou clicou enquanto o programa aguardava o servidor não teve efeito. Confira "
                "onde está o cursor e repita.");
        });
    };
    // The command that waits may be in the middle of a transaction.
    if (!detalhe::AdiaSeTratando(0, avisa)) Depois(qApp, avisa);
}

}  // namespace torvic
