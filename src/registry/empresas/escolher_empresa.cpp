/*
 * Asks which of the companies within the user's reach to work with, and skips the question when
 * there is no choice to make. An empty result means that no company was available or that the user
 * cancelled.
 */
#include "registry/empresas/escolher_empresa.h"

#include "common/sessao/listas.h"
#include "common/tabelas/listas.h"
#include "core/estado/variaveis.h"

namespace torvic {

TFrmEscolherEmpresa::TFrmEscolherEmpresa() : TForm("Escolha a Empresa", "FrmEscolherEmpresa"), empresa_(new TCombo) {
    empresa_->setMinimumWidth(300);
    AoTeclar(empresa_, Qt::Key_Return, [this] { accept(); });
    Monta({{"Empresa", empresa_}});
    Rodape()->Adiciona("&Siga", "siga", [this] { accept(); });
    Rodape()->Adiciona("&Cancelar", "cancelar", [this] { reject(); });
}

QString TFrmEscolherEmpresa::AtivarEmpresa(const QString& proposta) {
    AtualizaAlcance();  // another workstation may have renamed one
    QStringList empresas = ValoresDaColuna({"empresa", "descricao"});
    empresas.removeIf(std::not_fn(FiltrarEmpresa));
    // A single company is returned without opening the dialog; with none, `value(0)` gives an
    // empty text.
    if (empresas.size() < 2) return empresas.value(0);

    empresa_->DefineItens(empresas);
    // Tried in order until one leaves the box filled: the caller's proposal, the default company,
    // then the first of the list.
    for (const QString& empresa : {proposta, Variaveis.EmpresaPadrao, empresas.first()}) {
        if (empresa_->Vazio()) empresa_->DefineTexto(empresa);
    }
    return Executa() ? empresa_->Texto() : QString();
}

}  // namespace torvic
