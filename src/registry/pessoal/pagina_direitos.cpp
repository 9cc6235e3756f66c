/*
 * Shows one user's rights as a searchable tree and stores what is granted or denied. Carrega
 * brings outdated rights up to date, builds the tree and then runs Filtra and Conta. Single
 * rights, groups and search results go through Altera, which writes first and then moves the
 * ticks; changing everything at once or copying from a colleague alters the store and reads the
 * tree again. The search works by hiding items, and what it hides is left out of changes to a
 * group and of the two buttons for all rights.
 */
#include "registry/pessoal/pagina_direitos.h"

#include "common/chaves/arvore.h"
#include "common/chaves/sincronia.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "platform/widgets/form.h"
#include "registry/base/campos.h"
#include "registry/pessoal/acesso.h"
#include "registry/pessoal/regras_vendedor.h"

namespace torvic {
namespace {

/// The rights at or below `item`; with `soVisiveis`, those that the search left on show.
std::vector<TFolhaConfig*> Folhas(QTreeWidgetItem* item, bool soVisiveis) {
    // Peneira keeps a group on show while something below it matches, so nothing visible is lost
    // by skipping a hidden branch.
    if (soVisiveis && item->isHidden()) return {};
    if (auto* folha = dynamic_cast<TFolhaConfig*>(item)) return {folha};
    std::vector<TFolhaConfig*> folhas;
    for (int i = 0; i < item->childCount(); ++i)
        std::ranges::copy(Folhas(item->child(i), soVisiveis), back_inserter(folhas));
    return folhas;
}

/// Shows the rights in whose path every word stands. False when nothing at or below `item` is left.
bool Peneira(QTreeWidgetItem* item, const QStringList& palavras, QString caminho) {
    // The path grows on the way down, so the words may stand at different levels, and a group
    // whose own path holds them all brings everything below it into view.
    caminho += ' ' + ParaBusca(item->text(0));
    bool visivel = std::ranges::all_of(palavras, [&](const QString& palavra) { return caminho.contains(palavra); });
    // With |= each child is visited even when the item already matches; a short-circuiting ||
    // would leave children in the hidden state of the previous search.
    for (int i = 0; i < item->childCount(); ++i) visivel |= Peneira(item->child(i), palavras, caminho);
    item->setHidden(!visivel);
    return visivel;
}

/// Whoever copies somebody's rights means their limits too, which are on another page.
QString EmpresasDiferentes(const QString& apelido, const QString& modelo) {
    const auto quais = [](const QString& usuario) {
        const QStringList empresas = EmpresasVisiveisDe(usuario);
        // No row in the list of companies means no limit, so it is shown as such instead of as a
        // blank.
        return empresas.isEmpty() ? QString("todas as empresas") : empresas.join(", ");
    };
    const QString dele = quais(apelido), doModelo = quais(modelo);
    if (dele == doModelo) return {};
    return "\n\nAs empresas visíveis não são copiadas: [" + modelo + "] vê " + doModelo + ", e [" + apelido + "] vê " +
           dele + ". Acerte-as na página Acesso.";
}

}  // namespace

TPaginaDireitos::TPaginaDireitos()
    : busca_(new TEdit), arvore_(new QTreeWidget), modelo_(new TCombo({.Largura = 20})), total_(Nota()) {
    busca_->setObjectName("buscadireito");
    busca_->setPlaceholderText("Procurar um direito");
    busca_->addAction(Icone("busca"), QLineEdit::LeadingPosition);
    busca_->AoAlterar += [this] { Filtra(); };

    arvore_->setHeaderHidden(true);
    arvore_->setUniformRowHeights(true);
    AoTeclarEspaco(arvore_, [this](QTreeWidgetItem* item) { Alterna(item); });
    // On a group the double click keeps its usual meaning of opening or closing the branch.
    Conecta(arvore_, &QTreeWidget::itemDoubleClicked, [this](QTreeWidgetItem* item, int) {
        if (item->childCount() == 0) Alterna(item);
    });
    modelo_->setObjectName("modelo");

    Encaixa(this, Coluna({busca_, arvore_, total_,
                          Linha({Botao("Conceder &todos", "sim", [this] { TodosClick(true); }),
                                 Botao("&Negar todos", "nao", [this] { TodosClick(false); }), Mola(),
                                 Legenda("Copiar os direitos de"), modelo_,
                                 Botao("Co&piar", "clonar", [this] { BtEscolherVendedorSigaClick(); })})}));
}

void TPaginaDireitos::DefineUsuario(int idVendedor, const QString& apelido) {
    apelido_ = apelido;
    // The id is exchanged even while the page is hidden; showEvent then reads the rights when it
    // comes into view. The same id again causes no reading, though the nickname is renewed.
    if (std::exchange(idVendedor_, idVendedor) != idVendedor && isVisible()) Carrega();
}

void TPaginaDireitos::showEvent(QShowEvent* evento) {
    // Spontaneous events come from the window system, as when a minimised window is restored, and
    // need no new reading.
    if (!evento->spontaneous()) Protege([this] { Carrega(); });
}

void TPaginaDireitos::Carrega() {
    setEnabled(idVendedor_ != 0);
    arvore_->clear();  // should the reading fail, nobody else's must stand under this name
    if (idVendedor_ == 0) return total_->setText("Grave o funcionário para definir os seus direitos.");
    const TCursorEspera espera;
    if (DireitosDesatualizados(idVendedor_)) AtualizaDireitosUsuario(idVendedor_);
    MontaArvoreConfig(arvore_, TcDb->Rede, "vensenblob", {"id_vendedor=?", idVendedor_});
    // The groups of this edition come before those of the companion programs.
    for (int lugar = 0; const char* grupo : {"Cobrança", "Financeiro", "Tabelas Gerais", "Tabelas Secundárias",
                                             "Relatório", "Ostrela Organizer", "Utilitários", "Todos"}) {
        for (QTreeWidgetItem* item : arvore_->findItems(grupo, Qt::MatchFixedString)) {
            // The place advances only for a group that exists: without Financeiro, Tabelas Gerais
            // takes place 1, straight after Cobrança.
            arvore_->insertTopLevelItem(lugar++, arvore_->takeTopLevelItem(arvore_->indexOfTopLevelItem(item)));
        }
    }
    // The items are new and all on show, so a search still typed has to be applied again.
    Filtra();
    Conta();

    const TResultado outros =
        LeSql({"select coalesce(nullif(apelido,''),nome) usuario,id_vendedor from vendedor where "
               "id_vendedor<>? and id_vendedor in (select id_vendedor from vensenblob) order by usuario",
               idVendedor_});
    modelo_->DefineItens(outros.Textos(0), outros.Textos(1));
}

void TPaginaDireitos::Filtra() {
    const QStringList palavras = ParaBusca(busca_->Texto()).split(' ', Qt::SkipEmptyParts);
    for (int i = 0; i < arvore_->topLevelItemCount(); ++i) Peneira(arvore_->topLevelItem(i), palavras, {});
    // Without words, all_of holds for every item, so the whole tree is on show again, closed.
    palavras.isEmpty() ? arvore_->collapseAll() : arvore_->expandAll();
}

void TPaginaDireitos::Conta() {
    const std::vector<TFolhaConfig*> folhas = Folhas(arvore_->invisibleRootItem(), false);
    total_->setText(
        QString("%1 de %2 concedidos, valendo a partir do próximo acesso. Espaço ou duplo clique concede ou nega.")
            .arg(std::ranges::count_if(folhas, &TFolhaConfig::Ligada))
            .arg(folhas.size()));
}

void TPaginaDireitos::Alterna(QTreeWidgetItem* item) {
    if (!item) return;
    const std::vector<TFolhaConfig*> folhas = Folhas(item, true);
    if (folhas.empty()) return;
    // Of five rights with three granted, the first press grants all five and the next denies them,
    // so a mixed group is completed before it is emptied.
    Altera(folhas, !std::ranges::all_of(folhas, &TFolhaConfig::Ligada), "de [" + item->text(0) + "]");
}

void TPaginaDireitos::TodosClick(bool concedidos) {
    if (!busca_->Vazio()) {
        // Whoever has searched means what is on show, and would give away the rights to delete and to see everything.
        const std::vector<TFolhaConfig*> folhas = Folhas(arvore_->invisibleRootItem(), true);
        Exige(!folhas.empty(), ", a busca não mostra nenhum direito !!!", busca_);
        return Altera(folhas, concedidos, "da busca a [" + apelido_ + "]");
    }
    if (!Confirma((concedidos ? ", concede todos os direitos a [" : ", nega todos os direitos a [") + apelido_ + "] ?"))
        return;
    AlteraTodosOsDireitos(idVendedor_, concedidos);
    Carrega();
}

void TPaginaDireitos::Altera(const std::vector<TFolhaConfig*>& folhas, bool conceder, const QString& quais) {
    const QString pergunta = QString(", %1 os %2 direitos ").arg(conceder ? "concede" : "nega").arg(folhas.size());
    if (folhas.size() > 1 && !Confirma(pergunta + quais + " ?")) return;

    QStringList chaves;
    for (const TFolhaConfig* folha : folhas) chaves << folha->Nome();
    // The store comes first: should it fail, the ticks still show what was stored before.
    AlteraDireitos(idVendedor_, chaves, conceder);
    for (TFolhaConfig* folha : folhas) folha->Liga(conceder);
    Conta();
}

void TPaginaDireitos::BtEscolherVendedorSigaClick() {
    Exige(!modelo_->Vazio(), ", escolha de quem os direitos serão copiados !!!", modelo_);
    if (!Confirma(", substitui os direitos de [" + apelido_ + "] pelos de [" + modelo_->currentText() + "] ?")) return;
    // Texto() gives the id that DefineItens was handed with the name, while currentText() gives
    // the name.
    CopiaDireitos(modelo_->Texto().toInt(), idVendedor_);
    Carrega();
    Informa(", Operação de clonagem de direito concluída  !!!" + EmpresasDiferentes(apelido_, modelo_->currentText()));
}

}  // namespace torvic
