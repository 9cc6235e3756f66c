#pragma once

#include "core/janelas/alteracoes.h"
#include "finance/cobranca/devedores.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Records one call or visit. `Executa` is true when it was written.
class TFormContato : public TForm {
public:
    /// It offers the titles of `divida`, starting on the one at `titulo`, and keeps nothing that points into it.
    TFormContato(const TDivida& divida, int titulo);

    TCombo* const Titulo = new TCombo;
    TEdit* const Contato = new TEdit({.Tamanho = 20, .Maiusculas = true});
    TEdit* const Ocorrencia = new TEdit({.Tamanho = 40, .Maiusculas = true});
    TMemo* const Observacao = new TMemo({.Linhas = 5});
    TRadio* const Desfecho = new TRadio("Próximo passo", {.Itens = {"&Retornar em", "&Concluído em"}, .Colunas = 2});
    TEditData* const Momento = new TEditData(TFormatoData::DataHora);

protected:
    void Mostrou() override;
    void Fechando() override;

private:
    bool Retorna() const { return Desfecho->Indice() == 0; }
    void PropoeMomento();
    void BtGravarClick();

    TFichaDevedor cliente_;
    /// One for each item of `Titulo`.
    std::vector<TTituloVencido> titulos_;
    TRetrato retrato_;
};

}  // namespace torvic
