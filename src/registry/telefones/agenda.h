#pragma once

#include <QTabBar>

#include "common/sessao/alcance_em_dia.h"
#include "platform/widgets/form.h"
#include "registry/base/lista_busca.h"
#include "registry/telefones/paginas.h"

namespace torvic {

/// The phone book: one search over the page on show. Only the partners are edited here.
class TAgenda : public TForm {
public:
    TAgenda();

    /// Runs it for a user who may see it.
    static void Abre();

private:
    const TPaginaDeTelefones& Pagina() const { return paginas_[abas_->currentIndex()]; }
    bool NosParceiros() const { return &Pagina() == &paginas_.back(); }
    void ViraPagina(int passo);
    void AtualizaBotoes();

    /// 0 adds one.
    void EditaParceiro(qint64 recno);
    void ExcluirClick();
    void ImprimirClick();

    void Mostrou() override { lista_->Foca(); }

    const std::vector<TPaginaDeTelefones> paginas_ = PaginasDeTelefones();
    QTabBar* const abas_ = new QTabBar;
    TListaBusca* const lista_;
    QToolButton *incluir_, *alterar_, *excluir_;
    TAlcanceEmDia alcance_{*this, [this] { lista_->Atualiza(); }};
};

}  // namespace torvic
