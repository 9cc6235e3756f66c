#pragma once

#include <functional>

#include "core/janelas/alteracoes.h"
#include "platform/widgets/form.h"

namespace torvic {

class TCombo;
class TEdit;
struct TInstalacao;

/// Where this computer is told whether it works alone, as the firm's server or as one of its workstations.
class TConfiguracaoMySql : public TForm {
public:
    TConfiguracaoMySql();

    /// Opens the form and waits. Saving ends the program when an account was set or a user is logged in.
    static void ConfigMySql();
    /// Says that this computer's server does not start, and why.
    static void AtivacaoMySql(const QString& motivo);

protected:
    void Fechando() override;

private:
    void MontaTela();
    void MostraLocalizacao();
    void AjustaPerguntas();
    void UsaRedeChange();
    void EsteMicroServidorChange();
    void GravarRedeClick();
    TInstalacao Escolha() const;
    bool ConfirmaConta();
    void Grava(const TInstalacao& instalacao, bool contaNova);

    TCombo* UsaRede;
    TCombo* EsteMicroServidor;
    TEdit* IpServidor;
    TEdit* PortaServidor;
    TEdit* LoginBd;
    TEdit* SenhaBd;
    QLabel* AvisoDoServidor;
    TRetrato retrato_;
};

/// `RotinaMySql` with its windows. With `configurar`, the location form comes first.
void LigaBanco(bool configurar, const std::function<void(const QString& titulo)>& etapa = {});

}  // namespace torvic
