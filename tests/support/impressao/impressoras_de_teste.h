#pragma once

#include "reports/impressoras.h"
#include "support/impressao/fila_impressao.h"

namespace torvic {

/// While it lives, the program has the page printers "Laser" (the current one) and " Jato de Tinta", the PDF entry, and
/// the raw printer of `TFilaDeTeste`. What they are given is kept here.
struct TImpressorasDeTeste {
    struct TImpresso : TTrabalhoImpressao {
        TDocumento Documento;
    };

    TImpressorasDeTeste() {
        Impressoras = {.ImpressoraEscolhida = "Laser",
                       .NomeImpressoraAtual = "Laser",
                       .Instaladas =
                           [] {
                               return QStringList{"Laser", " Jato de Tinta", ImpressoraPdf};
                           },
                       .Envia =
                           [this](const TDocumento& documento, const TTrabalhoImpressao& trabalho) {
                               Impressos.push_back({trabalho, documento});
                           }};
        Impressoras.PrintDos.Fila = Fila;
    }
    TImpressorasDeTeste(const TImpressorasDeTeste&) = delete;
    ~TImpressorasDeTeste() { Impressoras = {}; }

    std::vector<TImpresso> Impressos;
    std::shared_ptr<TFilaDeTeste> Fila = std::make_shared<TFilaDeTeste>();
};

}  // namespace torvic
