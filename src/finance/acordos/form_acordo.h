#pragma once

#include "core/recusa.h"
#include "finance/acordos/acordo.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// Makes one agreement with a client, and then offers its documents.
class TFormAcordo : public TForm {
public:
    /// Refuses a party that is no client, or has no open receivable in that company. Those overdue are marked, but of a
    /// former agreement only what remains of it, by `recno`.
    TFormAcordo(TFichaDevedor cliente, QString empresa, const std::optional<std::vector<qint64>>& renegociados = {});

    TDataset Titulos;
    TDataset Plano;
    TGrade* DbgTitulos;
    TGrade* DbgPlano;

    TEditNumero* const Principal = new TEditNumero({.SomenteLeitura = true});
    TEditNumero* const Negociado = ComNome("negociado", new TEditNumero);
    TEditNumero* const Entrada = ComNome("entrada", new TEditNumero);
    TEditData* const DataEntrada = ComNome("dataentrada", new TEditData);
    TEdit* const FormaDaEntrada = ComNome("formaentrada", new TEdit({.Tamanho = 30, .Maiusculas = true}));
    TEditNumero* const Parcelas = ComNome("parcelas", new TEditNumero({.Casas = 0, .Largura = 6}));
    TEditData* const PrimeiroVencimento = ComNome("vencimento", new TEditData);
    TCombo* const Intervalo = new TCombo({.Itens = {"Todo mês", "Em dias"}, .Largura = 10});
    TEditNumero* const Dias = ComNome("dias", new TEditNumero({.Casas = 0, .Largura = 5}));
    TEdit* const Forma = ComNome("formapagamento", new TEdit({.Tamanho = 30, .Maiusculas = true}));
    TEdit* const Conta = ComNome("clienteconta", new TEdit({.Tamanho = 20, .Maiusculas = true}));
    TEdit* const Centro = ComNome("custoprincipal", new TEdit({.Tamanho = 30, .Maiusculas = true}));
    TEdit* const PlanoDeContas = ComNome("custosecundario", new TEdit({.Tamanho = 30, .Maiusculas = true}));

protected:
    void Mostrou() override { Foco(DbgTitulos); }
    void Fechando() override;

private:
    // form_acordo_tela.cpp
    void MontaTitulos();
    void MontaPlano();
    void MontaControles();
    void LigaListas();

    void LeTitulosDoCliente(const std::optional<std::vector<qint64>>& renegociados = {});
    void AlternaMarca();
    void MarcasMudaram();
    /// What the fields ask for. A `TRecusa` when that is nothing sound.
    TPropostaDeAcordo LeProposta() const;
    /// Works the plan out anew from the fields.
    void RefazPlano();
    void LePlano();
    void SegueODia();
    void ConfirmarClick();
    void MostraLancado();
    /// The new titles that are still to be paid.
    std::vector<qint64> NovosEmAberto() const;

    TData hoje_;
    TAcordo acordo_;
    TDigitadoNoPlano digitado_;
    /// The column of the plan in which its current row was begun.
    int inicioDaLinha_ = 0;
    std::vector<TTituloNegociavel> abertos_;
    QSet<qint64> marcados_;
    /// The clerk has not filed the agreement differently from what was proposed.
    bool classificacaoProposta_ = true;
    bool mexeu_ = false;
    std::optional<TAcordoLancado> lancado_;

    QWidget* campos_ = nullptr;
    QLabel* const faixa_ = Faixa();
    QLabel* const diferenca_ = Legenda();
    QPushButton *confirmar_, *folha_, *boletos_, *carne_;
};

}  // namespace torvic
