#pragma once

#include <string>

#include "boleto/motor_boleto.h"

namespace torvic::boleto {

namespace cnab {
class TRegistro;
}

/// One remittance being written: what its records may read, and its counts and totals.
class TRemessa {
public:
    /// The bytes of the whole file: the bank's header, the records of each title, the trailer.
    static std::string Monta(const TMotorBoleto& motor, int numeroArquivo);

    /// Appends one record. `vez` tells the fields of a repeated record which one it is.
    void Escreve(const cnab::TRegistro& registro, int vez = 0);

    const TMotorBoleto& Motor;
    const TLeiauteBanco& Banco;
    const TCedente& Cedente;
    const int NumeroArquivo;
    /// A copy of the title being written. In the header it is the first title, in the trailer the last.
    TTitulo Titulo;
    int Vez = 0;

    int QtdRegistros = 0;      ///< written so far, of every type
    int QtdRegistrosLote = 0;  ///< those of them that belong to titles
    int QtdTitulosLote = 0;    ///< the current title included
    TMoeda ValorTotalLote;     ///< the same

private:
    TRemessa(const TMotorBoleto& motor, int numeroArquivo);
    void EscreveTitulo(const TTitulo& titulo);

    std::string bytes_;
    bool emTitulo_ = false;
};

}  // namespace torvic::boleto
