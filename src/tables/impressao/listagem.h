#pragma once

#include "platform/report/leiaute/layout.h"
#include "tables/catalogo/ficha.h"
#include "tables/dados/contexto.h"

class QWidget;

/// The interpreter of the catalogue's listings.
namespace torvic {

struct TPedidoListagem {
    /// Its dataset holds the rows to print, and must last until the pages are prepared.
    TContextoTabela Contexto;
    QString TituloTabela;
    QString FiltroDescricao;
    /// The formatted text for a letterhead.
    QString Carta;
    /// Gets the focus when the preview closes.
    QWidget* Retorno = nullptr;
};

/// Shows the listing in its preview. A template that has no rows is refused with a message.
void ImprimeListagem(const TListagemFicha& listagem, const TPedidoListagem& pedido);

/// The layout of a portrait or landscape listing, with its rows.
TLayout LayoutDaListagem(const TListagemFicha& listagem, const TPedidoListagem& pedido);

}  // namespace torvic
