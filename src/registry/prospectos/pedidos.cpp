/*
 * Runs the modal dialogs that collect a prospecting activity or an e-mail text. Both build a
 * `TPedido`, which puts a mandatory memo under the caller's controls, and read those controls only
 * after `Executa` succeeds, so giving up yields an empty optional. The caller's checks run before
 * the memo's own.
 */
#include "registry/prospectos/pedidos.h"

#include "common/dialogs/calendario.h"
#include "common/tabelas/listas.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

/// A text that must be typed, under some other controls.
class TPedido : public TForm {
public:
    TPedido(
        const QString& titulo, const QString& rotulo, TItens acima = {}, TAcao confere = [] {})
        : TForm(titulo) {
        acima.push_back({rotulo, Memo});
        Monta(acima);
        Rodape()->Adiciona("&Siga", "siga", [this, confere] {
            confere();
            Exige(!Memo->Vazio(), ", o texto não pode ficar em branco !!!", Memo);
            // Set before `accept`, so that `Fechando` does not ask about abandoning a text that
            // was just accepted.
            pronto_ = true;
            accept();
        });
        Rodape()->AdicionaSaida();
        DefineTamanho(620, 340);
    }

    TMemo* const Memo = new TMemo;

private:
    void Fechando() override {
        if (!pronto_ && !Memo->Vazio() && !Confirma(", abandona o texto digitado ?")) Aborta();
    }

    bool pronto_ = false;
};

}  // namespace

std::optional<TProspeccao> PedeProspeccao(const QString& nome) {
    auto* atividade = new TCombo;
    // A null flag counts as yes: only an explicit 'N' in either column hides an activity.
    PreencheCombo(atividade, {"icatividade", "nomeatividade", "coalesce(visivel,'')<>'N' and coalesce(ativo,'')<>'N'"});
    const TDataHora agora = DataHoraServidor();
    auto* prazo = new TEditData(TFormatoData::DataHora);
    // The suggestion is this same hour tomorrow, by the server's clock.
    prazo->DefineDataHora({agora.Data + 1, agora.Hora});
    TerminaComODia(prazo);

    TPedido pedido("Prospectar " + nome, "Descrição", {Linha({{"Atividade", atividade}, {"Prazo", prazo}})}, [&] {
        Exige(!atividade->Vazio(), ", escolha a atividade !!!", atividade);
        Exige(prazo->Valida(), ", prazo incorreto !!!", prazo);
        // Only the dates are compared, with the day on which the dialog opened, so an earlier hour
        // of today passes.
        Exige(prazo->Data() >= agora.Data, ", o prazo não pode ser anterior a hoje !!!", prazo);
    });
    if (!pedido.Executa()) return {};
    return TProspeccao{atividade->Texto(), ComCrLf(pedido.Memo->Texto()), prazo->DataHora()};
}

std::optional<QString> PedeMensagem(const QString& nome) {
    TPedido pedido("E-mail para " + nome, "Mensagem");
    if (!pedido.Executa()) return {};
    return pedido.Memo->Texto();
}

}  // namespace torvic
