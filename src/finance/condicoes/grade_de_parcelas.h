#pragma once

#include "finance/condicoes/documento.h"
#include "finance/condicoes/parcela.h"
#include "finance/titulos/nomes.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The rows of the terms, which live in memory until they are posted. Typed or generated, each passes the same rules.
class TGradeDeParcelas : public TGrade {
public:
    /// `modelo` gives what a row added by hand has in common with the others.
    TGradeDeParcelas(const TDocumentoAPagar& documento, const TFormasDePagamento& formas,
                     std::function<TParcelaAPagar()> modelo);

    TParcelasAPagar Parcelas() const;
    void Esvazia();
    /// Whether it has rows that were typed, or corrected. A blank one that was only begun is given up.
    bool TemDigitadas();
    /// Appends the rows, and then adds the interest. When one is refused, none stays.
    void Recebe(const TParcelasAPagar& parcelas, TMoeda juros);
    /// Pays the current row on its due date, less that percentage.
    void Realiza(TMoeda desconto);
    /// Brings the rows added by hand up to the terms, if these were chosen or changed after them.
    void SegueTermos();

    TDataset PagarTmp;
    TNomesVistos NomesVistos;
    /// The plan's rows as they were proposed, with its interest.
    TParcelasAPagar Distribuidas;
    /// The rows were changed, or are gone.
    TEvento<> AoMudarLinhas;

private:
    void LigaRegras();
    void Escreve(const TParcelaAPagar& parcela);
    void PagarTmpAfterInsert();
    void PagarTmpBeforePost();
    TParcelaAPagar Conferida(const TParcelaAPagar& parcela) const;
    /// Writes a row that was checked.
    void Guarda(const TParcelaAPagar& parcela);
    void ConfirmaDinheiro(TParcelaAPagar& parcela) const;
    void ConfirmaDigitados(const TParcelaAPagar& parcela);
    void OfereceDiaUtil();
    bool Pesquisa();

    const TDocumentoAPagar& documento_;
    const TFormasDePagamento& formas_;
    const std::function<TParcelaAPagar()> modelo_;
    /// No row, but the columns of `recpag`, so that a cell refuses what its title could not hold.
    const TResultado estrutura_;
    QString ultimoDocumento_;
    /// What the last row added by hand was given.
    TParcelaAPagar proposta_;
    /// The rows come from a plan, whose own dates were asked about.
    bool recebendo_ = false;
    /// The payment was not typed: its day is the due date by the command's own rule, and its value leaves a discount.
    bool realizando_ = false;
};

/// The result centres and chart-of-accounts items that suit the document's side.
TSql CentrosDe(const TDocumentoAPagar& documento);

}  // namespace torvic
