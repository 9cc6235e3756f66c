// The page that says where each column stands in a text file to be imported.

#include "common/tabelas/leiaute_txt.h"
#include "config/global/ganchos/ganchos.h"
#include "core/conversao/numeros.h"
#include "core/janelas/ajuda.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

// Each edit stays in memory until `GravarImportacaoClick` stores the whole layout. `campos_` runs
// parallel to the items of `CkCampo`, so a row number is an index into both, and the two position
// boxes show only the field at `campo_`. `alterado_` says that something on the page is not stored
// yet.
class TPainelImportacao : public QWidget {
public:
    TPainelImportacao() {
        NomeiaTopicos({{LxArquivo, "LxArquivo"},
                       {CkCampo, "CkCampo"},
                       {posicaoInicial_, "PosicaoInicial"},
                       {posicaoFinal_, "PosicaoFinal"},
                       {descartar_, "Descartar"}});
        LxArquivo->addItems({"Cliente", "Estoque", "Fornecedor"});
        LxArquivo->setCurrentRow(0);
        CkCampo->setFont(QFont("Liberation Mono", 10));
        QWidget* posicoes =
            Coluna({{"Posição do campo no arquivo TXT", posicaoInicial_},
                    {"Comprimento do  campo no arquivo TXT", posicaoFinal_},
                    {"Não importar linhas começadas por :colocar entre virgulas", descartar_},
                    Botao(
                        "Salvar", "gravar", [this] { GravarImportacaoClick(); }, "Gravar daos da Importação"),
                    Nota("Só os campos marcados são gravados.")});
        LxArquivo->setFixedWidth(130);
        Encaixa(this, Linha({{"Arquivo destino alvo", LxArquivo}, {"Campo destino", CkCampo, 1}, {posicoes, 0}}));

        // Coming back to the page reads the layout again, but only when nothing is pending,
        // because the reading replaces what was typed.
        AoMostrar(this, [this] {
            if (!alterado_) LxArquivoClick();
        });
        Conecta(LxArquivo, &QListWidget::currentRowChanged, [this](int linha) { TrocaArquivo(linha); });
        // The boxes still hold the numbers of the field being left, and `campo_` still points to
        // it. They must be put away before `MostraCampo` overwrites both.
        Conecta(CkCampo, &QListWidget::currentRowChanged, [this](int linha) {
            GuardaCampo();
            MostraCampo(linha);
        });
        Conecta(CkCampo, &QListWidget::itemClicked, [this](QListWidgetItem* item) {
            CkCampo->setCurrentItem(item);
            Foco(posicaoInicial_);
        });
        // Qt raises this for the first check mark of a new item as well as for a click, so filling
        // the list also sets the flag.
        Conecta(CkCampo, &QListWidget::itemChanged, [this] { alterado_ = true; });
        for (TEdit* edit : {posicaoInicial_, posicaoFinal_, descartar_}) {
            edit->AoAlterar += [this] { alterado_ = true; };
        }
        // A click on a field goes to its position and marks nothing. Whoever types that wants the field.
        for (TEdit* edit : {posicaoInicial_, posicaoFinal_}) {
            edit->AoAlterar += [this, edit] {
                if (campo_ >= 0 && TextoParaInteiro(edit->Texto()) > 0)
                    CkCampo->item(campo_)->setCheckState(Qt::Checked);
            };
        }
    }

    /// The form's own "Salvar" must not announce success over a layout that is still waiting.
    void GravaSeAlterado() {
        if (alterado_) GravarImportacaoClick();
    }

    bool Alterado() const { return alterado_; }

private:
    QString Destino() const { return LxArquivo->item(destino_)->text().toLower(); }

    // `destino_` keeps the old row until the question is over, so that a save made from it goes to
    // the layout on show and not to the one just clicked. If the save is refused with an
    // exception, the guard puts the selection back, and the nested call that this causes returns
    // at the first line.
    void TrocaArquivo(int linha) {
        if (linha == destino_) return;
        auto seFicar = qScopeGuard([this] { LxArquivo->setCurrentRow(destino_); });
        if (alterado_) PerguntaSeGrava([this] { GravarImportacaoClick(); });
        seFicar.dismiss();
        destino_ = linha;
        LxArquivoClick();
    }

    void LxArquivoClick() {
        // With no field on show, a row change raised while the list is emptied and refilled makes
        // `GuardaCampo` return, instead of writing the old boxes into the new layout.
        campo_ = -1;
        CkCampo->clear();
        campos_.clear();
        const TLeiauteTxt leiaute = LeLeiauteTxt(Destino());
        lido_ = leiaute.Texto();
        descartar_->DefineTexto(leiaute.Descartar);
        // No row is wanted, only the names of the columns. The table has the name of the
        // destination in lower case, except that "fornecedor" is read from `fornec`.
        const TResultado tabela =
            LeSql({"select * from ? limit 0", Identificador(Destino() == "fornecedor" ? "fornec" : Destino())});
        // The table decides which fields are listed and in what order. A stored field whose column
        // is gone from the table gets no item, and so is left out at the next save.
        for (const TColunaDoResultado& coluna : tabela.Colunas()) {
            const QString nome = coluna.Nome.toLower();
            if (nome == "recno") continue;
            const auto guardado = std::ranges::find(leiaute.Campos, nome, &TCampoTxt::Coluna);
            const bool usado = guardado != leiaute.Campos.end();
            campos_.push_back(usado ? *guardado : TCampoTxt{nome});
            (new QListWidgetItem(campos_.back().Texto(), CkCampo))->setCheckState(usado ? Qt::Checked : Qt::Unchecked);
        }
        CkCampo->setCurrentRow(0);
        // This comes last because the check marks set in the loop have raised the flag.
        alterado_ = false;
    }

    void MostraCampo(int linha) {
        campo_ = linha;
        if (linha < 0) return;
        posicaoInicial_->DefineTexto(ZerosEsquerda(campos_[linha].Inicio, 3));
        posicaoFinal_->DefineTexto(ZerosEsquerda(campos_[linha].Comprimento, 3));
    }

    /// What was typed about the field on show stays with it when another is chosen.
    void GuardaCampo() {
        if (campo_ < 0) return;
        TCampoTxt& campo = campos_[campo_];
        campo.Inicio = static_cast<int>(TextoParaInteiro(posicaoInicial_->Texto()));
        campo.Comprimento = static_cast<int>(TextoParaInteiro(posicaoFinal_->Texto()));
        CkCampo->item(campo_)->setText(campo.Texto());
    }

    static void ExigeMedida(TEdit* edit, const QString& nome) {
        if (TextoParaInteiro(edit->Texto()) > 0) return;
        edit->selectAll();
        Recusa(", " + nome + " do Campo tem que ser maior que zero !!!", edit);
    }

    // `ExigeMedida` reads the boxes and not `campos_`, so the row is selected first, which brings
    // its numbers into them. It also leaves the user on the field that has to be corrected.
    void ExigeCampo(int linha) {
        CkCampo->setCurrentRow(linha);
        ExigeMedida(posicaoInicial_, "Posição");
        ExigeMedida(posicaoFinal_, "Comprimento");
    }

    // The field on show must have both measures even when it is not marked; the others need them
    // only when marked. A marked field with start 5 and length 0 stops the save on its own row,
    // while an unmarked one with the same numbers is passed over.
    void GravarImportacaoClick() {
        if (campo_ < 0) return;
        GuardaCampo();
        ExigeCampo(campo_);
        for (int i = 0; i < CkCampo->count(); ++i) {
            const bool semLugar = campos_[i].Inicio < 1 || campos_[i].Comprimento < 1;
            if (semLugar && CkCampo->item(i)->checkState() == Qt::Checked) ExigeCampo(i);
        }

        TLeiauteTxt leiaute{.Descartar = descartar_->Texto()};
        for (int i = 0; i < CkCampo->count(); ++i) {
            if (CkCampo->item(i)->checkState() == Qt::Checked) leiaute.Campos.push_back(campos_[i]);
        }
        const QString guardado = LeLeiauteTxt(Destino()).Texto();
        // `lido_` takes the stored text before the comparison ends in a refusal. If the layout was
        // read as A and another station stored B, the first attempt is refused and leaves B in
        // `lido_`, so a second one finds B equal to B and goes through.
        if (std::exchange(lido_, guardado) != guardado) {
            Recusa(
                ", este leiaute foi alterado em outra estação. Nada foi gravado: grave de novo para que fique o seu "
                "!!!",
                CkCampo);
        }
        GravaLeiauteTxt(Destino(), leiaute);
        // It is read back, so that the next comparison is between two texts that came from the
        // same reading.
        lido_ = LeLeiauteTxt(Destino()).Texto();
        alterado_ = false;
    }

    QListWidget* LxArquivo = new QListWidget;
    QListWidget* CkCampo = new QListWidget;
    TEdit* posicaoInicial_ = new TEdit({.Largura = 6, .Tamanho = 3});
    TEdit* posicaoFinal_ = new TEdit({.Largura = 6, .Tamanho = 3});
    TEdit* descartar_ = new TEdit;
    /// One for each item of `CkCampo`.
    std::vector<TCampoTxt> campos_;
    /// The layout as it was stored when it was last read.
    QString lido_;
    /// The one whose positions are on show, or -1.
    int campo_ = -1;
    /// The row of `LxArquivo` whose layout is on show.
    int destino_ = 0;
    bool alterado_ = false;
};

}  // namespace

QWidget* paineis::ImportarTxt(TContextoAjustes& contexto, const QString&) {
    auto* painel = new TPainelImportacao;
    // The panel stores its layout outside the datasets of the form, so it joins the form's save
    // through this event and reports its pending edits through `Pendencias`.
    contexto.DepoisDeSalvar += [painel] { painel->GravaSeAlterado(); };
    contexto.Pendencias.push_back({painel, [painel] { return painel->Alterado(); }});
    return painel;
}

}  // namespace torvic
