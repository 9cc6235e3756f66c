#pragma once

#include <QString>

namespace torvic {

/// A medical clinic books its doctors' consultations where other firms book their staff's visits. These captions differ
/// between the two.
struct TTermosDaAgenda {
    QString Janela, Funcionario, Setor, ColunaVendedor, SemVendedor;
    QString Inclusao, Alteracao, DadosDoCliente, DigiteCliente, DigitePotencial, Identidade, Fim, Observacao, Conclusao;
};

TTermosDaAgenda TermosDaAgenda();

}  // namespace torvic
