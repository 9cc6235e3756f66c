#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "registry/cnpj/cnpj.h"

namespace torvic {

/// Looks a CNPJ up and offers what it finds to the row of a client or prospect, which it does not save.
class TConsultaCnpj : public TForm {
public:
    /// `usados` is kept as long as the row's edit, for the next lookup.
    TConsultaCnpj(TDataset& ficha, TDadosCnpj& usados);

    /// Whether the service or the tax authority's page is set.
    static bool Disponivel();

private:
    TItem Mostrador(const QString& rotulo, const QString& dado, int peso = 1);
    void Exibe(TDadosCnpj dados);
    void ConsultarClick();
    void UsarClick();

    TDataset& ficha_;
    TDadosCnpj& usados_;
    TDadosCnpj dados_;
    TEdit* const cnpj_;
    QMap<QString, TEdit*> mostradores_;
    QPushButton* usar_;
};

}  // namespace torvic
