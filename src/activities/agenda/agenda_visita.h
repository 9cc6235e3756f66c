#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

class TFiltroDaAgenda;
class TGradeDaSemana;
class TImpressaoDaAgenda;
class TPainelDaVisita;

/// The staff's visits to clients and prospects, one week at a time.
class TAgendaVisita : public TForm {
public:
    TAgendaVisita();

    /// Shows this week of the staff member with that full name, without waiting. For anybody else the user chooses.
    static void AgendaExecutar(const QString& nome);
    /// The same for the logged-in user, but an open agenda keeps its choice, and shows it as of now.
    static void MostraDoUsuario();

private:
    void TeclouEsc() override;
    void Fechando() override;

    void MontaBarra();
    bool ReleFuncionarios();
    void ExigeFuncionario();
    void MostraDiaDigitado();
    void BtMontarClick();
    void ExibeSemana(TData dia);
    void Filtrou();
    void DbgAgendaDblClick();
    void BtIncluirAgendaClick();
    void Inclui(const QString& vendedor, int dia);

    TCombo* const CbVendedor = new TCombo;
    TCombo* const CbSetor = new TCombo;
    TEditData* const DataInicial = new TEditData;
    TGradeDaSemana* const DbgAgenda;
    TPainelDaVisita* const PnDados;
    TFiltroDaAgenda* const PnFiltro;
    TImpressaoDaAgenda* const PnImprimir;
    QToolButton* filtro_ = nullptr;
    /// The day that was proposed.
    TData hoje_;
};

}  // namespace torvic
