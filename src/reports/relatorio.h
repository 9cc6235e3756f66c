#pragma once

// The ways out of a report built in code. Reports kept as templates go through modelos.h.
//
//     TGenerico01 listagem{.Titulos = {"Clientes"}, .Dados = DadosDe(clientes), .Colunas = {{"Nome", "fantasia"}}};
//     PreparaRelatorio(listagem.Layout(), {.ControleRetornoRelatorio = grade});

#include <QPointer>
#include <QWidget>
#include <optional>

#include "platform/report/dados_banco.h"
#include "platform/report/leiaute/layout.h"

namespace torvic {

enum class TModoRelatorio {
    Visualizar,
    Imprimir,  ///< at once, with no dialog
    Tablet,    ///< a PDF and page pictures in "tablet"
    Email,     ///< the same in "brisa/email"
};

struct TSaidaRelatorio {
    TModoRelatorio Modo = TModoRelatorio::Visualizar;
    /// Less than 1 prints one.
    int Copias = 1;
    /// The base name of exported files; "relimg" when empty.
    QString NomeArquivo{};

    /// Gets the focus back when the viewer closes.
    QPointer<QWidget> ControleRetornoRelatorio{};
    /// Comes back maximised when the viewer closes.
    QPointer<QWidget> FormRetornoRelatorio{};
    /// Once the pages are prepared it goes to the row of `RecnoRetorno`, or with 0 to its first row. Without it, every
    /// dataset stays where it was.
    TDataset* Dataset = nullptr;
    qint64 RecnoRetorno = 0;

    /// What the viewer's e-mail button offers to the composer.
    QString EmailPendente{};
    QString AssociadoPendente{};
    /// The pages are several clients' own, and none of them should get another's unasked.
    bool DeVariosClientes = false;
};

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
