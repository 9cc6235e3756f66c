#pragma once

#include <QFrame>
#include <QLabel>

#include "platform/widgets/grade.h"
#include "platform/widgets/leiaute.h"

/// The small pieces of which the collection desk is drawn.
namespace torvic {

/// Shows the days of delay in a colour that grows warmer with them.
void PintaAtraso(TCelula& celula, qint64 dias);
/// Makes a return stand out from its day on.
void PintaRetorno(TCelula& celula, TDataHora retorno);

TGrade* GradeDeLeitura(TDataset& dados, std::vector<TColunaGrade> colunas);

/// Opens `dados` with that many rows, for calculated fields to fill by the row's position, and goes to `atual`.
void AbreComLinhas(TDataset& dados, int linhas, int atual);

/// A white card.
QFrame* Cartao(QWidget* conteudo);

/// A card with a figure under its caption.
QFrame* Indicador(const QString& rotulo, QLabel* valor, const QColor& cor);

/// A card in place of an empty list: what that means and what to do next.
QFrame* CartaoDeListaVazia(const QString& icone, const QString& titulo, const QString& texto, QWidget* botao);

}  // namespace torvic
