#pragma once

#include <QString>

#include "base/data.h"

namespace torvic {

/// What became of a title.
struct TParadeiro {
    enum class TSituacao { Desconhecido, Aberto, Quitado, Distribuido, Perdido, Renegociado, Excluido };

    TSituacao Situacao = TSituacao::Desconhecido;
    /// It lies in the history.
    bool Arquivado = false;
    TData Pagamento{};
    QString Conta{};
    QString Documento{};
    /// The split or the agreement that took its place.
    QString Grupo{};

    /// "foi recebido em 15/03/2024 na conta CAIXA"
    QString Texto() const;
};

TParadeiro ParadeiroDe(qint64 identidade);

}  // namespace torvic
