#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "boleto/validation/calculadora_digito.h"
#include "boleto/validation/formatos.h"

namespace torvic::boleto {

enum class TTipoDocumentoValidado {
    docCPF,
    docCNPJ,
    docUF,
    docInscEst,
    docNumCheque,
    docPIS,
    docCEP,
    docCartaoCredito,
    docSuframa,
    docGTIN,
    docRenavam,
    docEmail,
    docCNH,
    docPrefixoGTIN,
    docCAEPF,
    docPlacaMercosul,
    docCNS
};
using enum TTipoDocumentoValidado;

using TEventoValidador = std::function<void(const std::string& mensagem)>;

/// Checks one document of a chosen kind and says in Portuguese what is wrong with it.
class TValidador {
public:
    TTipoDocumentoValidado TipoDocto = docCPF;
    std::string Complemento;          ///< the state, for `docInscEst` and `docCEP`
    bool ExibeDigitoCorreto = false;  ///< append the computed digit to a check-digit message
    std::string IgnorarChar = "./-";
    bool AjustarTamanho = false;  ///< zero-fill a short number before checking it
    bool PermiteVazio = false;
    bool RaiseExcept = false;  ///< throw `TErro` instead of returning false
    TEventoValidador OnMsgErro;

    void SetDocumento(std::string_view documento);
    const std::string& Documento() const { return documento_; }
    const std::string& DocumentoLimpo() const { return limpo_; }
    const std::string& MensagemErro() const { return mensagem_; }
    const std::string& DigitosCalculados() const { return calculados_; }

    bool Validar();
    std::string FormataDocumento() const;
    std::string LimpaDocumento(std::string_view texto) const;

private:
    struct TTipo;
    const TTipo& Tipo() const;

    bool Exige(bool condicao, std::string_view mensagem);
    bool ExigeDigitos(std::size_t quantos, std::string_view nome);
    bool ComparaDigitos(std::string calculados, std::string_view lidos, std::string_view mensagem,
                        std::string_view dica = ".. Dígito calculado: ");
    void Ajusta(std::size_t tamanho);
    bool ExigeUF(std::string_view uf);

    void ConfereCPF();
    void ConfereCNPJ();
    void ConfereUF();
    void ConfereInscEstadual();
    void ConfereNumCheque();
    void ConferePIS();
    void ConfereCEP();
    void ConfereCartaoCredito();
    void ConfereSuframa();
    void ConfereGTIN();
    void ConfereRenavam();
    void ConfereEmail();
    void ConfereCNH();
    void ConferePrefixoGTIN();
    void ConfereCAEPF();
    void ConferePlaca();
    void ConfereCNS();

    std::string documento_;
    std::string limpo_;
    std::string mensagem_;
    std::string calculados_;
};

/// What is wrong with a document; empty when it is valid. What nothing here calls is for the other editions.
std::string ErroValidacaoDocumento(TTipoDocumentoValidado tipo, std::string_view texto,
                                   std::string_view complemento = {});
std::string ErroValidacaoCPF(std::string_view texto);
std::string ErroValidacaoCNPJ(std::string_view texto);
std::string ErroValidacaoInscricaoEstadual(std::string_view texto, std::string_view uf);
std::string ErroValidacaoGTIN(std::string_view texto);

/// The check digit of a GTIN given without it.
std::string DigitoGTIN(std::string_view texto);

}  // namespace torvic::boleto
