/*
 * Builds a tree of activities by sector and person from a single query, and keeps clicks true to
 * what was on screen. MontaTree groups the rows twice, by sector for the overdue branches and by
 * responsible for the people's. The leaves hold their own row and answer for its number, text and
 * icon on demand. paintEvent records the rows on view, and mousePressEvent consults that record to
 * find the one that was meant.
 */
#include "activities/organizador/arvore.h"

#include <map>

#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icone_de_lista.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

constexpr int LadoDoIcone = 16;

// Qt::UserRole already carries the activity's number.
constexpr int PapelDoRecno = Qt::UserRole + 1;

/// In a longer list the people's branches start closed.
constexpr int CabemAbertas = 100;

// Without a deadline nothing is overdue, and a deadline equal to the present moment is not yet
// past.
bool Atrasada(const TLinha& atividade, TDataHora agora) {
    const TDataHora prazo = atividade["prazoconclusao"].DataHora();
    return !prazo.Vazia() && prazo < agora;
}

/// Its text and picture are worked out only when it comes into view.
class TNoDeAtividade : public QTreeWidgetItem {
public:
    // The nodes of one build share the same moment, so their durations and overdue icons agree.
    TNoDeAtividade(QTreeWidgetItem* pai, TLinha atividade, TDataHora agora)
        : QTreeWidgetItem(pai), atividade_(std::move(atividade)), agora_(agora) {}

    QVariant data(int coluna, int papel) const override {
        switch (papel) {
            case Qt::UserRole: return atividade_["numero"].Texto();
            case PapelDoRecno: return atividade_["recno"].Inteiro();
            case Qt::DisplayRole:
            case Qt::ToolTipRole:
                return QString(atividade_["numero"].Texto() + " - " + PrimeiraMaiuscula(atividade_["cliente"].Texto()) +
                               " ( " + DuracaoEntre(atividade_["inicio"].DataHora(), agora_) + " )");
            case Qt::DecorationRole: return IconeDeLista(Figura(), LadoDoIcone);
            // Everything else, such as the colour or the size, comes from the base class.
            default: return QTreeWidgetItem::data(coluna, papel);
        }
    }

private:
    QString Figura() const {
        // The first match wins: a private activity shows the lock even when finished, and one
        // finished late shows "ok", not "atrasada".
        if (atividade_["privado"].Texto() == "T") return "bloqueio";
        if (!atividade_["fim"].Data().Vazia()) return "ok";
        return Atrasada(atividade_, agora_) ? "atrasada" : "ostrela";
    }

    TLinha atividade_;
    TDataHora agora_;
};

QTreeWidgetItem* Ramo(QTreeWidgetItem* pai, const QString& nome, qsizetype total, const QString& icone) {
    auto* ramo = new QTreeWidgetItem(pai, {QString("%1 ( %2 )").arg(nome, QString::number(total))});
    ramo->setIcon(0, IconeDeLista(icone, LadoDoIcone));
    return ramo;
}

struct TGrupo {
    QString Nome;
    /// Newest first.
    std::vector<TLinha> Atividades;
};

/// By the key of the name in that column; null counts as the empty name.
std::map<QString, TGrupo> Agrupa(const TResultado& atividades, const QString& coluna) {
    // A std::map lists the groups by key and never moves its elements, so the pointers in
    // porGrafia stay valid as it grows.
    std::map<QString, TGrupo> grupos;
    QHash<QString, TGrupo*> porGrafia;
    for (const TLinha& atividade : atividades) {
        const QString nome = atividade[coluna].Texto();
        TGrupo*& grupo = porGrafia[nome];
        // The key is worked out once for each spelling. Spellings with the same key share one
        // group, which takes the name of the first one met.
        if (!grupo) grupo = &grupos.try_emplace(ChaveDoNome(nome), TGrupo{nome}).first->second;
        grupo->Atividades.push_back(atividade);
    }
    return grupos;
}

/// A person is listed once, under the first of their sectors.
QString SetorDaPessoa(const TGrupo& pessoa) {
    QSet<QString> nomes;
    for (const TLinha& atividade : pessoa.Atividades) nomes << atividade["setor"].Texto();
    // Each group has at least one row, so there is a minimum. It is the same key that Agrupa uses,
    // so MontaTree finds the sector's branch by it.
    return ChaveDoNome(std::ranges::min(nomes, {}, ChaveDoNome));
}

}  // namespace

TArvoreDeAtividades::TArvoreDeAtividades() {
    setObjectName("TreeAtividade");
    setHeaderHidden(true);
    // Qt then need not measure each row, and mousePressEvent can use the height of the first for
    // all.
    setUniformRowHeights(true);
    setRootIsDecorated(false);
    setIndentation(14);
}

int TArvoreDeAtividades::MontaTree(const TListaDeAtividades& lista, TDataHora agora) {
    atividades_ =
        LeSql(lista.Selecao("recno,setor,responsavel,numero,inicio,fim,privado,prazoconclusao,cliente").Sql());

    auto* raiz = new QTreeWidgetItem({"Setor"});
    raiz->setIcon(0, IconeDeLista("setor", LadoDoIcone));
    std::vector<QTreeWidgetItem*> abertos{raiz};
    QHash<QString, QTreeWidgetItem*> setores;
    for (auto& [chave, setor] : Agrupa(atividades_, "setor")) {
        // The total is taken before the erase below, which leaves only the overdue ones in the
        // group.
        QTreeWidgetItem* ramo = setores[chave] = Ramo(raiz, setor.Nome, std::ssize(setor.Atividades), "setor");
        abertos.push_back(ramo);
        std::erase_if(setor.Atividades, [&](const TLinha& atividade) { return !Atrasada(atividade, agora); });
        // Created even when empty and before the people's branches, so it is the sector's child 0,
        // on which Seleciona relies.
        QTreeWidgetItem* atrasadas = Ramo(ramo, "Atrasado", std::ssize(setor.Atividades), "atrasada");
        if (!setor.Atividades.empty()) atrasadas->setForeground(0, Cores::Urgencia);
        for (const TLinha& atividade : setor.Atividades) new TNoDeAtividade(atrasadas, atividade, agora);
    }
    for (const auto& [chave, pessoa] : Agrupa(atividades_, "responsavel")) {
        QTreeWidgetItem* ramo = Ramo(setores[SetorDaPessoa(pessoa)], PrimeiraMaiuscula(pessoa.Nome),
                                     std::ssize(pessoa.Atividades), "usuario");
        // Read backwards, so a person's oldest activity is on top.
        for (auto linha = pessoa.Atividades.rbegin(); linha != pessoa.Atividades.rend(); ++linha)
            new TNoDeAtividade(ramo, *linha, agora);
        if (atividades_.Total() <= CabemAbertas) abertos.push_back(ramo);
    }

    const QSignalBlocker calada(this);
    clear();
    addTopLevelItem(raiz);
    // An item can be expanded only once it is in a tree, hence the list of branches gathered
    // beforehand.
    for (QTreeWidgetItem* ramo : abertos) ramo->setExpanded(true);
    setCurrentItem(raiz);
    return atividades_.Total();
}

void TArvoreDeAtividades::Seleciona(const QString& numero) {
    // An overdue activity stands twice: the node under its responsible is taken.
    for (QTreeWidgetItemIterator no(this); *no; ++no) {
        if ((*no)->data(0, Qt::UserRole) != QVariant(numero)) continue;
        // Only leaves carry a number, and they lie under root, sector and branch, so both parents
        // exist.
        QTreeWidgetItem* ramo = (*no)->parent();
        if (ramo == ramo->parent()->child(0)) continue;
        const QSignalBlocker calada(this);
        setCurrentItem(*no);
        scrollToItem(*no);
        return;
    }
}

QString TArvoreDeAtividades::NumeroAtual() const {
    return currentItem() ? currentItem()->data(0, Qt::UserRole).toString() : QString();
}

void TArvoreDeAtividades::paintEvent(QPaintEvent* evento) {
    std::vector<qint64> linhas;
    // Walks the visible rows from the top edge to the bottom of the viewport. Branches have no
    // recno and are recorded as 0.
    for (QModelIndex no = indexAt({0, 0}); no.isValid() && visualRect(no).top() < viewport()->height();
         no = indexBelow(no))
        linhas.push_back(no.data(PapelDoRecno).toLongLong());
    naTela_.Lembra(verticalOffset(), std::move(linhas));
    QTreeWidget::paintEvent(evento);
}

void TArvoreDeAtividades::mousePressEvent(QMouseEvent* clique) {
    std::vector<QTreeWidgetItem*> nos;
    // The iterator also visits nodes in closed branches, so a place in nos is a place in the whole
    // tree, not on the screen.
    for (QTreeWidgetItemIterator no(this); *no; ++no) nos.push_back(*no);
    const auto sob = std::ranges::find(nos, itemAt(clique->pos()));
    // A click below the last row hits no node and gives -1.
    const int noLugar = sob == nos.end() ? -1 : int(sob - nos.begin());
    int clicado = noLugar;
    const int altura = rowHeight(model()->index(0, 0));
    const auto recnoDe = [&](int lugar) { return nos[lugar]->data(0, PapelDoRecno).toLongLong(); };
    // If the lookup fails under Protege, the click is dropped.
    if (!Protege([&] { clicado = naTela_.Clicada(*clique, altura, int(nos.size()), recnoDe, noLugar); })) return;
    // When the record agrees with the node under the pointer, Qt handles the press as usual.
    if (clicado == noLugar) return QTreeWidget::mousePressEvent(clique);
    Seleciona(nos[clicado]->data(0, Qt::UserRole).toString());
    // Seleciona blocks signals, so the change is announced by hand for the listeners to load the
    // activity.
    currentItemChanged(currentItem(), nullptr);
}

}  // namespace torvic
