/*
 * Runs the dialog that looks a CNPJ up, shows the answer and copies it to the caller's row on
 * request. `dados_` is the answer on show: a lookup fills it, a change of the number empties it,
 * and the button that copies depends on it. The row and the record of earlier answers are held by
 * reference, so both must outlive the dialog.
 */
#include "registry/cnpj/consulta_cnpj.h"

#include "core/mensagem.h"
#include "platform/system/processo.h"

namespace torvic {

TConsultaCnpj::TConsultaCnpj(TDataset& ficha, TDadosCnpj& usados)
    : TForm("Consulta de CNPJ", "ConsultaCnpj"),
      ficha_(ficha),
      usados_(usados),
      cnpj_(new TEdit({.Largura = 18, .Tamanho = 20})) {
    // Set before the handler below is attached, because that handler reaches `usar_`, which has no
    // value until the footer is built.
    cnpj_->DefineTexto(ficha_["cgc"].Texto());
    // What is on show must be of the CNPJ on show.
    cnpj_->AoAlterar += [this] { Exibe({}); };
    QPushButton* consultar = Botao("&Consultar", "busca", [this] { ConsultarClick(); });
    consultar->setEnabled(!ServicoDeCnpj().isEmpty());
    // Return goes through the button, so it does nothing while the button is disabled for want of
    // a service.
    AoTeclar(cnpj_, Qt::Key_Return, [consultar] { consultar->click(); });
    QPushButton* receita = Botao(
        "&Receita Federal", "html",
        [this] {
            Exige(AbreEnderecoWeb(PaginaDeCnpj(cnpj_->Texto())), ", não foi possível abrir a página no navegador !!!");
        },
        "Abrir a página de consulta no navegador");
    receita->setEnabled(!PaginaDeCnpj().isEmpty());

    Monta({Linha({{"CNPJ", cnpj_}, consultar, Mola(), receita}), Linha({Mostrador("Razão Social", "nome")}),
           Linha({Mostrador("Nome Fantasia", "fantasia", 2), Mostrador("Situação", "situacao")}),
           Linha({Mostrador("Endereço", "endereco", 4), Mostrador("Número", "numero"),
                  Mostrador("Complemento", "referencia", 2)}),
           Linha({Mostrador("Bairro", "bairro", 4), Mostrador("Cidade", "cidade", 4), Mostrador("UF", "uf"),
                  Mostrador("CEP", "cep", 2)}),
           Linha({Mostrador("Telefone", "fonecomercial"), Mostrador("E-mail", "email", 2)})});
    usar_ = Rodape()->Adiciona(
        "&Usar", "siga", [this] { UsarClick(); }, "Copiar para o cadastro, sem gravar");
    Rodape()->AdicionaSaida();
    Exibe({});
    DefineTamanho(680, 360);
}

bool TConsultaCnpj::Disponivel() {
    return !ServicoDeCnpj().isEmpty() || !PaginaDeCnpj().isEmpty();
}

TItem TConsultaCnpj::Mostrador(const QString& rotulo, const QString& dado, int peso) {
    // Registers the box under its key, which is how `Exibe` finds it; a second box with the same
    // key would take the first one's place and leave it unfilled.
    TEdit* edit = mostradores_[dado] = EditFixo({});
    edit->setFocusPolicy(Qt::ClickFocus);
    return {rotulo, edit, peso};
}

void TConsultaCnpj::Exibe(TDadosCnpj dados) {
    dados_ = std::move(dados);
    for (const auto& [dado, edit] : mostradores_.asKeyValueRange()) edit->DefineTexto(dados_.value(dado));
    usar_->setEnabled(!dados_.isEmpty() && (ficha_.EmEdicao() || ficha_.AutoEdita));
}

void TConsultaCnpj::ConsultarClick() {
    // Emptied first, so that a failed lookup does not leave the previous firm on show.
    Exibe({});
    try {
        Exibe(ConsultaCnpj(cnpj_->Texto().trimmed()));
    } catch (const TErro& erro) {
        Recusa(erro.what(), cnpj_);
    }
    Foco(usar_);
}

void TConsultaCnpj::UsarClick() {
    const QStringList conflitos = CamposEmConflito(ficha_, dados_, usados_);
    // Without conflicts nothing is asked. A refusal does not cancel the copy: empty fields are
    // still filled, within the rule for addresses.
    const bool substitui =
        conflitos.isEmpty() || Confirma(", substitui o que já está preenchido em " + conflitos.join(", ") + " ?");
    UsaDadosDoCnpj(ficha_, dados_, usados_, substitui);
    accept();
}

}  // namespace torvic
