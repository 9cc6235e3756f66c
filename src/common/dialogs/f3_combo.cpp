#include <QAction>
#include <QApplication>
#include <QBoxLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QTimer>
#include <QWindow>

#include "common/dialogs/apoio.h"
#include "common/dialogs/f3.h"
#include "common/sessao/alcance.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/sql/condicoes.h"
#include "platform/widgets/clique_repassado.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

QKeyEvent EventoDe(const TTecla& tecla) {
    return {QEvent::KeyPress, tecla.Codigo, tecla.Modificadores, tecla.Texto};
}

class TF3ComboSql : public TForm {
public:
    explicit TF3ComboSql(const TComboF3& pedido)
        : TForm({}, "F3ComboSql"),
          pedido_(pedido),
          campo_(pedido.Campo ? pedido.Campo : CampoDoControle(pedido.Controle)),
          proximo_(pedido.Proximo) {
        MontaTela();
        Abre({}, pedido.Ordem, 100);
        EditF2->DefineTexto(campo_ ? campo_->Texto() : pedido.Controle ? TextoDoControle(pedido.Controle) : "");
        EditF2->selectAll();
        tinhaValor_ = !EditF2->Vazio();
        if (tinhaValor_)
            query_.Localiza(campo_ && !pedido.SegundaColuna.isEmpty() ? "f3valor" : "f3texto", EditF2->Texto());
    }

    void Desce() {
        QWidget* sob = pedido_.Controle ? pedido_.Controle : QApplication::focusWidget();
        sob_ = sob;
        resize(std::max(sob ? sob->width() : 0, 220),
               pedido_.Linhas * lista_->verticalHeader()->defaultSectionSize() + EditF2->sizeHint().height() + 13);
        if (sob) {
            PosicionaSob(*this, *sob);
            create();
            windowHandle()->setTransientParent(sob->window()->windowHandle());
            // The target's dataset goes with its window.
            connect(sob, &QObject::destroyed, this, [this] { delete this; });
        }
        setAttribute(Qt::WA_DeleteOnClose);
        show();
    }

protected:
    bool Teclou(const TTecla& tecla) override {
        escrevendo_ = tecla.Escreve();
        const bool naLista = tecla.Controle == lista_;
        const bool sai = tecla == Qt::Key_Tab || tecla.Codigo == Qt::Key_Backtab;
        if (sai || tecla.PassaPelaLista()) {
            DevolveAoForm(tecla);
        } else if (tecla == Qt::Key_Return) {
            naLista ? EscolheLinha() : EscolheDigitado();
        } else if (tecla == Qt::Key_Down && !naLista) {
            Foco(lista_);
        } else if (tecla == Qt::Key_Up && naLista && query_.Posicao() <= 0) {
            Foco(EditF2);
        } else {
            return false;
        }
        return true;
    }

    /// A click elsewhere leaves the field as Tab does. Once something was chosen it is for the window below, or what is
    /// typed next would choose another name here.
    void mousePressEvent(QMouseEvent* evento) override {
        const QPointer<QWidget> lista = this, sob = sob_;
        const bool fora = !rect().contains(evento->position().toPoint());
        const bool escolheu = fora && Protege([this] { EscolheOQueHa(); });
        if (lista && lista->isVisible()) TForm::mousePressEvent(evento);
        if (escolheu && sob) RepassaClique(sob, *evento);
    }

private:
    /// Takes what was chosen or typed, and leaves the focus where it is.
    void EscolheOQueHa() {
        proximo_ = nullptr;
        ControleAtivo() == lista_ ? EscolheLinha() : EditF2->isModified() ? EscolheDigitado() : Termina(nullptr);
    }

    /// Tab and a command are for the window below, which first gets what was chosen or typed here. At once, or what was
    /// typed next while the program was busy would come before them.
    void DevolveAoForm(const TTecla& tecla) {
        const QPointer<QWidget> sob = sob_;
        EscolheOQueHa();
        QWidget* focado = sob ? sob->window()->focusWidget() : nullptr;
        if (QKeyEvent evento = EventoDe(tecla); focado) QCoreApplication::sendEvent(focado, &evento);
    }

    void MontaTela() {
        setWindowFlags(Qt::Popup);
        DefineCor(this, Cores::Solida);
        Corpo()->setContentsMargins(2, 2, 2, 2);
        EditF2->setObjectName("EditF2");
        EditF2->AoAlterar += [this] {
            Procura();
            Completa();
            Marca(pedido_.SomenteDaLista && !EditF2->Vazio());
        };
        QAction* fechar = EditF2->addAction(Tingido(Icone("fechar"), Cores::TextoSuave), QLineEdit::TrailingPosition);
        Conecta(fechar, &QAction::triggered, [this] { close(); });
        lista_->LinhaInteira = true;
        lista_->horizontalHeader()->hide();
        lista_->setShowGrid(false);
        lista_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        lista_->DefineProporcoes({100});
        lista_->AoClicarCelula = [this](TCampo&) { EscolheLinha(); };
        // For the click on a row that moves as a letter typed before it narrows the list.
        query_.Calcula("recno", TTipoValor::Inteiro, [](const TRegistro& linha) {
            return TValor(qint64(qHashMulti(0, linha["f3texto"].Texto(), linha["f3valor"].Texto())));
        });
        // A row is marked only while Enter would take it.
        Marca(false);
        AoEntrar(lista_, [this] { Marca(true); });
        // A click on a row takes it. One on the scroll bar, or below the rows, must not mark the first of them.
        lista_->setFocusPolicy(Qt::TabFocus);
        AoEntrar(EditF2, [this] { Marca(false); });
        Corpo()->setSpacing(2);
        Corpo()->addWidget(EditF2);
        Corpo()->addWidget(lista_);
    }

    void Marca(bool marcada) {
        lista_->SemLinhaMarcada = !marcada;
        lista_->viewport()->update();
    }

    void Abre(const TSql& busca, const TSql& ordem, int limite) {
        const TSql coluna = Identificador(pedido_.Coluna);
        const TSql valor = pedido_.SegundaColuna.isEmpty() ? coluna : Identificador(pedido_.SegundaColuna);
        const TSql origem =
            pedido_.Consulta.Vazio() ? Identificador(pedido_.Tabela.toLower()) : TSql{"(?) consulta", pedido_.Consulta};
        TSql sql = pedido_.Distinto ? TSql("select distinct ") : TSql("select ");
        sql += {"? f3texto, ? f3valor from ?", coluna, valor, origem};
        const TSql condicao = TSql(pedido_.Condicao).E(Visiveis(pedido_.Tabela)).E(busca);
        if (!condicao.Vazio()) sql += {" where ?", condicao};
        if (!pedido_.Grupo.Vazio()) sql += {" group by ?", pedido_.Grupo};
        sql += {" order by ? limit ?", ordem.Vazio() ? coluna : ordem, limite};
        query_.AbreEmMemoria(LeSql(sql, pedido_.Conexao ? *pedido_.Conexao : TcDb->Rede));
    }

    void Procura() {
        const TSql coluna = Identificador(pedido_.Coluna);
        const QString padrao = PadraoDeBusca(*EditF2);
        // Where any text is taken, the name found is to complete what was typed.
        const TSql comeca = pedido_.SomenteDaLista ? NomeComo(coluna, padrao) : TSql{"? like ?", coluna, padrao};
        Abre(EditF2->Vazio() ? TSql() : comeca, {}, 50);
    }

    /// Where any text is taken, Enter would keep "assu" beside the one name that it begins. Backspace takes the rest of
    /// that name away again.
    void Completa() {
        const QString digitado = EditF2->text();
        const bool noFim = EditF2->cursorPosition() == digitado.size();
        if (pedido_.SomenteDaLista || !escrevendo_ || !noFim || digitado.contains('%') || query_.Total() != 1) return;
        const QString nome = query_["f3texto"].Texto();
        if (nome.size() <= digitado.size()) return;
        EditF2->setText(digitado + nome.mid(digitado.size()));
        EditF2->setSelection(static_cast<int>(digitado.size()), static_cast<int>(nome.size()));
        EditF2->setModified(true);
    }

    /// The name is written as it is there, whatever its letters' case here.
    QString ComoNaLista(const QString& digitado) {
        const QString nome = query_.Vazio() ? QString() : query_["f3texto"].Texto();
        return nome.compare(digitado, Qt::CaseInsensitive) == 0 ? nome : digitado;
    }

    void EscolheDigitado() {
        if (EditF2->Vazio()) return tinhaValor_ ? Escreve({}) : Termina(proximo_);
        if (!pedido_.SomenteDaLista) return pedido_.Campo ? Termina(proximo_) : Escreve(ComoNaLista(EditF2->Texto()));
        // Its codes are accepted even when the table lacks them.
        if (pedido_.Tabela.toLower() == "ibptax") return Escreve(EditF2->Texto());
        // The list may not offer what is stored, as when it has become inactive.
        if (!EditF2->isModified()) return Escreve(campo_ ? campo_->Valor() : TValor(EditF2->Texto()));
        Procura();
        EscolheLinha();
    }

    /// A name that was mistyped costs the field nothing. It takes a message: whoever looks at her paper types on, and
    /// the list would seek all of it, up to a name that belongs to the next title.
    void EscolheLinha() {
        if (!query_.Vazio()) return Escreve(query_[campo_ ? "f3valor" : "f3texto"].Valor());
        const QString nome = EditF2->Texto();
        const QPointer<QWidget> sob = sob_;
        if (nome.isEmpty()) return Termina(proximo_);
        Termina(nullptr);
        Recusa(
            ", [" + nome + "] não está na lista deste campo. Digite o começo do nome, ou tecle F3 para ver todos !!!",
            sob);
    }

    void Escreve(const TValor& valor) {
        // The list goes first, so that a refusal can be shown; closing may delete this object.
        TCampo* campo = campo_;
        QWidget* controle = pedido_.Controle;
        const QPointer<QWidget> proximo = proximo_;
        Termina(nullptr);
        if (auto* ligado = dynamic_cast<TControleDeDados*>(controle)) ligado->Descarta();
        if (campo && campo->Texto() != valor.Texto()) {
            AtribuiEscolha(*campo, valor);
        } else if (!campo && controle) {
            DefineTextoDoControle(controle, valor.Texto());
        }
        Foco(proximo);
    }

    /// Qt forgets a closed window at once. What is clicked while a name is looked up here, or while the one chosen is
    /// stored, still comes to it, and is for the one below.
    void Termina(QWidget* foco) {
        constexpr int MaisQueUmaPausa = 5000;
        reject();
        QTimer::singleShot(MaisQueUmaPausa, this, &QWidget::close);
        Foco(foco);
    }

    const TComboF3 pedido_;
    TCampo* const campo_;
    QPointer<QWidget> proximo_, sob_;
    TDataset query_;
    TEdit* const EditF2 = new TEdit;
    TGrade* const lista_ = new TGrade(query_, {{"f3texto"}});
    bool tinhaValor_ = false;
    bool escrevendo_ = false;
};

TForm* DesceLista(const TComboF3& pedido) {
    if (auto* aberto = FormAberto<TF3ComboSql>()) aberto->close();
    auto* lista = new TF3ComboSql(pedido);
    lista->Desce();
    return lista;
}

}  // namespace

void ComboF3(const TComboF3& pedido) {
    DesceLista(pedido);
    Aborta();
}

void ComboF3AoEntrar(QWidget* controle, TComboF3 pedido) {
    ComboF3AoEntrar(controle, std::function<TComboF3()>([pedido = std::move(pedido)] { return pedido; }));
}

void ComboF3AoEntrar(QWidget* controle, std::function<TComboF3()> pedido) {
    const auto desce = [controle, pedido = std::move(pedido)](const TTecla& digitada) {
        if (controle->property("readOnly").toBool()) return;
        TComboF3 completo = pedido();
        completo.Controle = controle;
        const TForm* lista = DesceLista(completo);
        if (QKeyEvent evento = EventoDe(digitada); !digitada.Texto.isEmpty())
            QCoreApplication::sendEvent(lista->focusWidget(), &evento);
        Aborta();
    };
    AoEntrar(controle, [desce] { desce({}); });
    AoF3(
        controle, [desce] { desce({}); }, "parabaixo");
    // Once the list was closed, what is typed searches it again: the control itself would take any text for a name.
    AoTeclar(controle, [desce](const TTecla& tecla) {
        if (tecla.Escreve()) desce(tecla);
        return false;
    });
}

}  // namespace torvic
