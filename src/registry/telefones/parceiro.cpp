/*
 * Edits one partner, or adds one when built with 0. The constructor lays out the fields, applies
 * the rules and loads the row into `ficha_`; the save button and the closing of the form both go
 * through `Grava`, so a change of name is confirmed on either path.
 */
#include "registry/telefones/parceiro.h"

#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/datasets.h"
#include "platform/texto.h"
#include "registry/base/campos.h"
#include "registry/telefones/regras_parceiro.h"

namespace torvic {

TParceiro::TParceiro(qint64 recno) : TForm(recno ? "Alteração de Parceiro" : "Inclusão de Parceiro", "Parceiro") {
    const TCamposFicha c(ficha_);
    Monta({Linha({c.Texto("Nome", "nome"), c.Data("Nascimento", "nascimento")}),
           Linha({c.Livre("Telefone Comercial", "fonecomercial"), c.Livre("Telefone Residencial", "foneresidencial"),
                  c.Livre("Fax", "fax")}),
           c.Livre("E-mail", "email", 0), c.Texto("Endereço", "endereco", 0),
           c.Localidade("bairro", "cidade", "uf", "cep")});
    Atalho(Qt::CTRL | Qt::Key_S, Rodape()->Adiciona(
                                     "&Gravar", "gravar",
                                     [this] {
                                         Grava();
                                         // Reached only when `Grava` returns normally; a save that
                                         // throws leaves the form open with what was typed.
                                         accept();
                                     },
                                     "Gravar (Ctrl+S)"));
    Rodape()->AdicionaSaida();
    DefineTamanho(640, 310);

    AplicaRegrasDeParceiro(ficha_);
    // A `recno` of 0 is expected to find nothing, so an empty result is an error only for an
    // existing partner, deleted between the listing and this read.
    LeSql(ficha_, TSelecao{.Tabela = "amigos", .Condicao = {"recno=?", recno}});
    Exige(recno == 0 || !ficha_.Vazio(), ", o parceiro foi excluído em outra estação !!!");
    ficha_.Edita();
}

void TParceiro::Grava() {
    ficha_.Descarrega();
    // Enter in the list opens the one on show, also for whoever means to add another.
    const TCampo& nome = ficha_["nome"];
    const QString antes = nome.ValorAnterior().Texto(), agora = nome.Texto().trimmed();
    // Asks only when an existing partner gets a different, non-empty name. The new name is trimmed
    // before the comparison, so added outer spaces alone raise no question. Answering No puts the
    // focus back on the name and saves nothing.
    if (!ficha_.Incluindo() && !agora.isEmpty() && !Iguais(antes, agora) &&
        !Confirma(", [" + antes + "] passa a se chamar [" + agora +
                  "]. Confirma ?\n\nPara incluir outro, responda Não e use Incluir."))
        FocoEAborta(findChild<QWidget*>("nome"));
    RecusandoEm(this, [this] { ficha_.Grava(); });
}

void TParceiro::Fechando() {
    EncerraEdicao(ficha_, [this] { Grava(); });
}

}  // namespace torvic
