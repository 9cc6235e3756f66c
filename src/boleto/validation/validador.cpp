/*
 * Runs the validation of one document: the text is cleaned, the table in `Tipo` picks the check
 * for `TipoDocto`, and that check reports through `mensagem_`. An empty `mensagem_` after
 * `Validar` means valid, so the helpers write to it only on failure. The options and `TipoDocto`
 * are read when `Validar` runs and have to be set before it. `FormataDocumento` uses the same
 * table without validating, and the free functions at the end do it all with a temporary
 * validator.
 */
#include "boleto/validation/validador.h"

#include "base/erro.h"
#include "boleto/texto.h"

namespace torvic::boleto {

// A null `Formata` means that the cleaned text is shown as it is.
struct TValidador::TTipo {
    const char* Rotulo;
    void (TValidador::*Confere)();
    std::string (*Formata)(std::string_view) = nullptr;
};

const TValidador::TTipo& TValidador::Tipo() const {
    // In the order of TTipoDocumentoValidado.
    static constexpr TTipo tipos[] = {
        {"CPF", &TValidador::ConfereCPF, FormataCPF},
        {"CNPJ", &TValidador::ConfereCNPJ, FormataCNPJ},
        {"UF", &TValidador::ConfereUF},
        {"Inscrição Estadual", &TValidador::ConfereInscEstadual},
        {"Número de Cheque", &TValidador::ConfereNumCheque, FormataNumCheque},
        {"PIS", &TValidador::ConferePIS, FormataPIS},
        {"CEP", &TValidador::ConfereCEP, FormataCEP},
        {"Número de Cartão", &TValidador::ConfereCartaoCredito},
        {"SUFRAMA", &TValidador::ConfereSuframa, FormataSuframa},
        {"GTIN", &TValidador::ConfereGTIN},
        {"Renavam", &TValidador::ConfereRenavam},
        {"E-Mail", &TValidador::ConfereEmail},
        {"Carteira Nacional de Habilitação", &TValidador::ConfereCNH},
        {"Prefixo do Código GTIN", &TValidador::ConferePrefixoGTIN},
        {"CAEPF", &TValidador::ConfereCAEPF, FormataCAEPF},
        {"Placa", &TValidador::ConferePlaca, FormataPlaca},
        {"Número Cartão Nacional do SUS", &TValidador::ConfereCNS},
    };
    // The enumerator is the row number, so a new kind needs its row at the same position. A value
    // beyond the table throws, whatever `RaiseExcept` says.
    const auto indice = static_cast<std::size_t>(TipoDocto);
    if (indice >= std::size(tipos)) throw TErro("Tipo de documento informado inválido!");
    return tipos[indice];
}

void TValidador::SetDocumento(std::string_view documento) {
    if (documento == documento_) return;
    documento_ = documento;
    // Keeps a document that has not been checked yet from looking valid through an empty message.
    mensagem_ = "Função Validar não foi chamada";
    calculados_.clear();
    limpo_ = LimpaDocumento(documento_);
}

std::string TValidador::LimpaDocumento(std::string_view texto) const {
    if (TipoDocto == docEmail) return std::string(Aparado(texto));
    std::string limpo(texto);
    // Removed before trimming, since taking away an outer separator can expose a space: "- 123"
    // becomes "123".
    std::erase_if(limpo, [this](char c) { return IgnorarChar.find(c) != std::string::npos; });
    return Maiusculas(Aparado(limpo));
}

bool TValidador::Validar() {
    mensagem_.clear();
    calculados_.clear();
    // Cleaned again because `TipoDocto` or `IgnorarChar` may have changed since `SetDocumento`.
    limpo_ = LimpaDocumento(documento_);
    // The checks run only on a text that is not empty, so they may read its first character.
    if (!limpo_.empty()) {
        (this->*Tipo().Confere)();
    } else if (!PermiteVazio) {
        mensagem_ = Junta(Tipo().Rotulo, " não pode ser vazio.");
    }
    if (mensagem_.empty()) return true;
    // The handler is called first, so it gets the message even when an exception follows.
    if (OnMsgErro) OnMsgErro(mensagem_);
    if (RaiseExcept) throw TErro(mensagem_);
    return false;
}

std::string TValidador::FormataDocumento() const {
    const std::string limpo = LimpaDocumento(documento_);
    // Handled apart from the table because the mask also depends on the state.
    if (TipoDocto == docInscEst) return FormataInscricaoEstadual(limpo, Complemento);
    return Tipo().Formata ? Tipo().Formata(limpo) : limpo;
}

bool TValidador::Exige(bool condicao, std::string_view mensagem) {
    if (!condicao) mensagem_ = mensagem;
    return condicao;
}

bool TValidador::ExigeDigitos(std::size_t quantos, std::string_view nome) {
    return Exige(limpo_.size() == quantos && TodoDigitos(limpo_),
                 Junta(nome, " deve ter ", std::to_string(quantos), " dígitos. (Apenas números)"));
}

bool TValidador::ComparaDigitos(std::string calculados, std::string_view lidos, std::string_view mensagem,
                                std::string_view dica) {
    // Stored on success too, so `DigitosCalculados` gives the digits of the last comparison either
    // way.
    calculados_ = std::move(calculados);
    return Exige(calculados_ == lidos, ExibeDigitoCorreto ? Junta(mensagem, dica, calculados_) : Junta(mensagem));
}

void TValidador::Ajusta(std::size_t tamanho) {
    // A text that is too long loses its right end, and a short one gets zeros on the left: "123"
    // becomes "00000000123" for a CPF.
    if (AjustarTamanho) limpo_ = ZerosAEsquerda(Primeiros(limpo_, tamanho), tamanho);
}

std::string ErroValidacaoDocumento(TTipoDocumentoValidado tipo, std::string_view texto, std::string_view complemento) {
    TValidador validador;
    validador.TipoDocto = tipo;
    validador.Complemento = complemento;
    validador.SetDocumento(texto);
    // The return value can be ignored: `RaiseExcept` is off by default, so a failed check just
    // leaves its message.
    validador.Validar();
    return validador.MensagemErro();
}

std::string ErroValidacaoCPF(std::string_view texto) {
    return ErroValidacaoDocumento(docCPF, texto);
}
std::string ErroValidacaoCNPJ(std::string_view texto) {
    return ErroValidacaoDocumento(docCNPJ, texto);
}
std::string ErroValidacaoGTIN(std::string_view texto) {
    return ErroValidacaoDocumento(docGTIN, texto);
}

std::string ErroValidacaoInscricaoEstadual(std::string_view texto, std::string_view uf) {
    return ErroValidacaoDocumento(docInscEst, texto, uf);
}

}  // namespace torvic::boleto
