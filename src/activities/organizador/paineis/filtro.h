#pragma once

#include <map>

#include "activities/dados/filtro.h"
#include "common/dialogs/calendario.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// The organizer's filter. Its fields keep their contents between openings.
class TFiltroDoOrganizador : public TPainelFlutuante {
public:
    explicit TFiltroDoOrganizador(TForm* janela);

    void FiltroOffClick();
    /// Sets every field as the opening asks.
    void Define(const TAberturaOrganizador& abertura);
    /// Refuses a date that is none.
    TFiltroDeAtividades Filtro() const;
    /// Lets the fields follow the people who have another nickname since the last call. Returns whether anybody has.
    bool SegueApelidos();
    /// "Exibir 50", but not of what waits for one person: the oldest would be missing.
    void Exibe50(bool concluidas) { CkFiltrar50->Marca(concluidas || FtAcompanhamento->Vazio()); }

    /// "Filtrar" or "Anular" was pressed.
    TEvento<> AoFiltrar;

private:
    void MontaCampos();
    void LimparCamposClick();

    static TEdit* NovoEdit() { return new TEdit({.Maiusculas = true}); }
    static TCombo* NovoCombo() { return new TCombo({.Editavel = true}); }

    TEdit *const FtCliente = NovoEdit(), *const FtContato = NovoEdit(), *const FtDocumento = NovoEdit(),
                 *const FtNumero = NovoEdit(), *const FtEmpresa = NovoEdit();
    TEditNumero* const FtAviso = new TEditNumero({.Casas = 0});
    TCombo *const FtPrioridade = new TCombo, *const FtResumoProblema = NovoCombo(), *const FtAssunto = NovoCombo();
    TCombo *const FtOperador = NovoCombo(), *const CbTecnico = NovoCombo(), *const FtSetor = NovoCombo(),
                  *const FtAcompanhamento = NovoCombo();
    struct TPeriodo {
        explicit TPeriodo(TDias dias, TFormatoData formato = TFormatoData::Data)
            : Inicio(new TEditData(formato)), Fim(new TEditData(formato)) {
            ContaDiasInteiros(Inicio, Fim, dias);
        }
        TEditData *Inicio, *Fim;
    };
    const TPeriodo abertura_{TDias::Passados}, conclusao_{TDias::Passados}, prazo_{TDias::Quaisquer},
        alerta_{TDias::Quaisquer, TFormatoData::DataHora};
    TCheck* const CkAtraso = new TCheck("Atraso na Execução");
    TCheck* const CkNaoConcluido = new TCheck("Não Concluído");
    TCheck* const CkFiltrar50 = new TCheck("Exibir 50", true);
    /// In the order of `TSituacaoAndamento`.
    TRadio* const situacao_ = new TRadio("Andamento", {.Itens = {"Todos", "Não Visto", "Pendente de Conclusão",
                                                                 "Não Ciente", "Concluído", "Não Concluído"},
                                                       .Colunas = 3});
    /// By the `recno` of the staff member.
    std::map<qint64, QString> apelidos_;
};

}  // namespace torvic
