/*
 * Edits the contacts of the row on show in `ficha_`, in a grid that saves apart from that row.
 * When a contact is begun, `dono_` notes whom it belongs to, and Confere ties it to that owner
 * even if `ficha_` has moved on. A pending contact is concluded when the grid is left, when the
 * page is hidden and before the row itself goes into edit or insertion.
 */
#include "registry/clientes/pagina_contatos.h"

#include <QHideEvent>

#include "common/chaves/direitos.h"
#include "common/clientes/referencias.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "db/acesso/datasets.h"
#include "platform/widgets/form.h"
#include "registry/base/conferencias.h"

namespace torvic {

TPaginaContatos::TPaginaContatos(TDataset& ficha, QString tabela)
    : ficha_(ficha), tabela_(std::move(tabela)), grade_(new TGrade(contatos_, ColunasDeContatos())) {
    grade_->setObjectName("contatos");
    grade_->IncluiPeloTeclado = true;
    ConfirmaEscNaInclusao(grade_, [this] {
        contatos_.Cancela();
        grade_->SelecionaColuna(0);  // a telephone typed anew is not for another contact
    });
    ConfirmaTrocaDoNovo(contatos_, "contato",
                        ", o contato [%1] passa a se chamar [%2]. Confirma ?\n\n"
                        "Para incluir outro, responda Não e tecle Insert.");
    // Without the right the grid only shows, and the two buttons below follow this same flag.
    contatos_.SomenteLeitura = !TemDireito("AeiAlterarCliente");
    contatos_.DepoisDeIncluir += [this] {
        // Noted now, because `ficha_` may stand on another row by the time the contact is saved.
        dono_ = ficha_.Recno();
        contatos_["inclusao"] = Variaveis.DataHoraHoje;
    };
    contatos_.DepoisDeEditar += [this] { dono_ = ficha_.Recno(); };
    contatos_.AntesDeGravar += [this] { Confere(); };
    contatos_.AntesDeExcluir += [this] { NomeAtual(ficha_.Tabela(), "fantasia", ficha_.Recno()); };
    AoSair(grade_, [this] { ConcluiEdicao(); });
    // The registry's own command saves the record, which is not in edit here, and Esc would undo the contact.
    AoTeclar(grade_, Qt::CTRL | Qt::Key_S, [this] { ConcluiEdicao(); });
    // Acompanha disables the page while the row is in edit, so an open contact has to be stored or
    // refused first.
    ficha_.AntesDeEditar += [this] { ConcluiEdicao(); };
    ficha_.AntesDeIncluir += [this] { ConcluiEdicao(); };

    auto* novo = Botao("&Novo contato", "incluir", [this] {
        contatos_.Inclui();
        Foco(grade_);
        grade_->SelecionaColuna(0);
    });
    auto* remover = Botao("&Remover contato", "excluir", [this] { RemoverClick(); });
    for (QPushButton* botao : {novo, remover}) {
        // A click that took the focus would count as leaving the grid, and Remover would first try
        // to save the half-typed contact.
        botao->setFocusPolicy(Qt::NoFocus);
        botao->setEnabled(!contatos_.SomenteLeitura);
    }
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Encaixa(this, Coluna({grade_, Linha({novo, remover})}));
}

void TPaginaContatos::Acompanha() {
    setEnabled(!ficha_.Vazio() && !ficha_.EmEdicao());
    // While the name is being changed, the stored contacts still bear the old one, so they are
    // sought by it.
    const TValor nome = ficha_["fantasia"].ValorAnterior();
    LeSql(contatos_, TSelecao{.Tabela = tabela_,
                              .Condicao = DeClientes() ? ContatosDoCliente(nome, ficha_["id_cliente"].ValorAnterior())
                                                       : TSql{"fantasia=?", nome},
                              .Ordem = "contato"});
}

/// A control whose page turns gets no exit, and the next client's contacts would take the place of the one being typed.
/// One that cannot be saved comes back, to be corrected or dropped.
void TPaginaContatos::hideEvent(QHideEvent* evento) {
    QWidget::hideEvent(evento);
    // A spontaneous hide comes from the window system, as when the window is minimized, and no
    // page was turned.
    if (evento->spontaneous()) return;
    Depois(this, [this] {
        // The focus goes back only when ConcluiEdicao throws, since success dismisses the guard.
        auto volta = qScopeGuard([this] { Foco(grade_); });
        ConcluiEdicao();
        volta.dismiss();
    });
}

void TPaginaContatos::Confere() {
    RecusandoEm(this, [this] {
        ExigeNoCampo(!contatos_["contato"].Texto().trimmed().isEmpty(), "contato",
                     ", o nome do contato não pode ficar em branco !!!");
        ConfereEmail(contatos_["email"]);
    });
    // Looked up by `dono_`, not taken from `ficha_`, so that a contact typed for one client is not
    // stored under the next.
    const TValor nome = NomeAtual(ficha_.Tabela(), "fantasia", dono_);
    // An edited contact keeps the ties it has; only a new one gets them here.
    if (!contatos_.Incluindo()) return;
    contatos_["fantasia"] = nome;
    if (DeClientes()) contatos_["id_cliente"] = LeSql({"select id_cliente from cliente where recno=?", dono_}).Valor();
}

void TPaginaContatos::RemoverClick() {
    if (contatos_.Vazio()) return;
    // A colleague may have put the successor's name there since.
    if (!contatos_.EmEdicao()) contatos_.ReleRegistro();
    if (Confirma(", remove o contato [" + contatos_["contato"].Texto() + "] ?")) {
        contatos_.Exclui();
    }
}

// The client desk shows its contacts in these columns too, so a field added here must exist in the
// contact tables of both clients and prospects.
std::vector<TColunaGrade> ColunasDeContatos() {
    return {{"contato", "Contato", 22},
            {"cargo", "Cargo", 12},
            {"setor", "Setor", 12},
            {"telefone", "Telefone", 14},
            {"email", "E-mail", 24}};
}

}  // namespace torvic
