#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// Holds the layout of the chosen bank, which `->` reaches: `motor.Banco->MontaCodigoBarras(titulo)`.
class TSeletorBanco {
public:
    explicit TSeletorBanco(const TMotorBoleto& motor);

    TTipoCobranca TipoCobranca() const { return tipo_; }
    /// Another bank gets a new layout, so whatever was written into the old one is lost.
    void SetTipoCobranca(TTipoCobranca tipo);

    TLeiauteBanco* operator->() { return leiaute_.get(); }
    const TLeiauteBanco* operator->() const { return leiaute_.get(); }
    const TLeiauteBanco& operator*() const { return *leiaute_; }

    /// What new titles print as the place of payment: the caller's text, else the bank's.
    const std::string& LocalPagamento() const { return textos_->LocalPagamento; }
    void SetLocalPagamento(std::string_view texto);
    /// What a new title starts with.
    const TCompartilhado<TTextosDoTitulo>& TextosIniciais() const { return textos_; }

    std::string CIP;

private:
    const TMotorBoleto& motor_;
    TTipoCobranca tipo_ = cobNenhum;
    std::unique_ptr<TLeiauteBanco> leiaute_;
    TCompartilhado<TTextosDoTitulo> textos_;
};

/// The bank of a clearing number. Throws for one that the engine has no layout for.
TTipoCobranca TipoCobrancaDoNumero(int numero);

}  // namespace torvic::boleto
