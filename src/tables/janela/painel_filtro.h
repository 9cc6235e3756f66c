#pragma once

#include "platform/widgets/painel.h"
#include "tables/dados/filtro.h"

namespace torvic {

class TTabela;

/// The fields of a table's filter. They keep their texts between runs.
class TPainelFiltroTabela : public TPainelFlutuante {
public:
    /// `filtrar` and `cancelar` are what the two buttons do.
    TPainelFiltroTabela(TForm* form, TTabela& tabela, TAcao filtrar, TAcao cancelar);

    /// Refuses a date field that holds no date.
    TFiltroMontado Filtro() const;
    void Preenche(const QString& pergunta, const QString& texto);
    void Limpa();

private:
    QWidget* CriaCampo(const TPerguntaFiltro& pergunta);
    QWidget* CriaEdit(const TPerguntaFiltro& pergunta);
    void AoSairDe(const TPerguntaFiltro& pergunta);
    QString Resposta(const TPerguntaFiltro& pergunta) const;

    TTabela& tabela_;
    const TFiltroFicha& filtro_;
    QHash<QString, QWidget*> campos_;
};

}  // namespace torvic
