#pragma once

// The ways out of a report built in code. Reports kept as templates go through modelos.h.
//
//     TGenerico01 listagem{.Titulos = {"Clientes"}, .Dados = DadosDe(clientes), .Colunas = {{"Nome", "fantasia"}}};
//     PreparaRelatorio(listagem.Layout(), {.ControleRetornoRelatorio = grade});

#include "platform/report/dados_banco.h"
#include "platform/report/leiaute/layout.h"
#include "reports/saida.h"

namespace torvic {

/// Prepares the pages, then shows, prints or exports them. The viewer does not wait, and needs neither the layout nor
/// its data any more. Failures throw `TErro`.
void PreparaRelatorio(const TLayout& layout, const TSaidaRelatorio& saida = {});

struct TSaidaImprime {
    bool Visualizar = true;
    /// For an invoice form: the page keeps the printer's orientation, and the layout is centred across it.
    bool NotaFiscal = false;
    /// In millimetres, in place of the printer's paper, when both sides are above zero.
    QSizeF Papel{};
    /// As for `PreparaRelatorio`.
    QString AssociadoPendente{};
};

/// Fits the layout to the current printer's paper, then shows it in the full-screen preview or prints it.
void Imprime(TLayout layout, const TSaidaImprime& saida = {});

/// How the page pictures of an export are named and where they go.
enum class TDestinoImagem {
    Modelo,    ///< tablet/NOME.1.jpg
    Listagem,  ///< tablet/p001NOME.jpg
    Email,     ///< brisa/email/p001NOME.jpg
};

/// Writes NOME.pdf and a picture of each page. A failure is shown, and gives false.
bool ExportaRelatorioImagem(const TDocumento& documento, TDestinoImagem destino, const QString& nome = {});

/// `Prepara`, with the progress window when it takes long.
TDocumento PreparaComProgresso(const TLayout& layout);

/// Tells the user that a report would have no rows.
void AvisaSemRegistros();

}  // namespace torvic
