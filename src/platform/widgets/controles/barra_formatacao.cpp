#include <QFontComboBox>
#include <QHBoxLayout>
#include <QPointer>
#include <QToolButton>

#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/controles/editor_formatado.h"

namespace torvic {
namespace {

class TBarraFormatacao : public QWidget {
public:
    explicit TBarraFormatacao(TEditorFormatado* editor) : editor_(editor) {
        linha_->setContentsMargins({});
        linha_->setSpacing(2);
        setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        MontaFonte();
        Estilo("format-text-bold", "Negrito (Ctrl+B)", &QFont::bold,
               [](QTextCharFormat& formato, bool sim) { formato.setFontWeight(sim ? QFont::Bold : QFont::Normal); });
        Estilo("format-text-italic", "Itálico (Ctrl+I)", &QFont::italic, &QTextCharFormat::setFontItalic);
        Estilo("format-text-underline", "Sublinhado (Ctrl+U)", &QFont::underline, &QTextCharFormat::setFontUnderline);
        Botao("format-text-color", "Cor do texto", [this] { editor_->EscolheCor(); });
        linha_->addSpacing(6);
        Alinhamento("format-justify-left", "Alinhar à esquerda", Qt::AlignLeft);
        Alinhamento("format-justify-center", "Centralizar", Qt::AlignHCenter);
        Alinhamento("format-justify-right", "Alinhar à direita", Qt::AlignRight);
        Alinhamento("format-justify-fill", "Justificar", Qt::AlignJustify);
        linha_->addSpacing(6);
        Botao("foto", "Adicionar imagem", [this] { editor_->EscolheImagem(); });
        linha_->addStretch();
        editor->AoMudarEstado += [barra = QPointer(this)] {
            if (barra) barra->Acompanha();
        };
        Acompanha();
    }

private:
    void MontaFonte() {
        familia_->setEditable(false);
        familia_->setFontFilters(QFontComboBox::ScalableFonts);
        familia_->setMinimumWidth(90);
        familia_->setMaximumWidth(170);
        for (const int pontos : {6, 7, 8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 36, 48, 72})
            tamanho_->addItem(QString::number(pontos));
        for (const auto& [lista, dica] : {std::pair<QComboBox*, QString>{familia_, "Fonte"}, {tamanho_, "Tamanho"}}) {
            lista->setToolTip(dica);
            lista->setFocusPolicy(Qt::NoFocus);
            linha_->addWidget(lista);
        }
        Conecta(familia_, &QComboBox::activated, [this] {
            QTextCharFormat formato;
            formato.setFontFamilies({familia_->currentFont().family()});
            Aplica(formato);
        });
        Conecta(tamanho_, &QComboBox::activated, [this] {
            QTextCharFormat formato;
            formato.setFontPointSize(tamanho_->currentText().toInt());
            Aplica(formato);
        });
    }

    QToolButton* Botao(const QString& icone, const QString& dica, TAcao acao) {
        auto* botao = new QToolButton;
        botao->setIcon(Icone(icone));
        botao->setToolTip(dica);
        botao->setAccessibleName(dica);
        botao->setAutoRaise(true);
        botao->setFocusPolicy(Qt::NoFocus);
        Conecta(botao, &QToolButton::clicked, [this, acao = std::move(acao)] {
            editor_->setFocus();
            acao();
        });
        linha_->addWidget(botao);
        return botao;
    }

    void Chave(const QString& icone, const QString& dica, std::function<bool()> ligada, TAcao acao) {
        chaves_.emplace_back(Botao(icone, dica, std::move(acao)), std::move(ligada)).first->setCheckable(true);
    }

    void Estilo(const QString& icone, const QString& dica, bool (QFont::*tem)() const,
                const std::function<void(QTextCharFormat&, bool)>& define) {
        const auto ligada = [this, tem] { return (editor_->currentFont().*tem)(); };
        Chave(icone, dica, ligada, [this, ligada, define] {
            QTextCharFormat formato;
            define(formato, !ligada());
            Aplica(formato);
        });
    }

    void Alinhamento(const QString& icone, const QString& dica, Qt::AlignmentFlag alinhamento) {
        Chave(
            icone, dica, [this, alinhamento] { return editor_->alignment().testFlag(alinhamento); },
            [this, alinhamento] { editor_->Alinha(alinhamento); });
    }

    void Aplica(const QTextCharFormat& formato) {
        editor_->setFocus();
        editor_->Formata(formato);
    }

    void Acompanha() {
        setEnabled(!editor_->isReadOnly());
        const QFont fonte = editor_->currentFont().resolve(editor_->document()->defaultFont());
        familia_->setCurrentIndex(familia_->findText(QFontInfo(fonte).family(), Qt::MatchStartsWith));
        tamanho_->setCurrentIndex(tamanho_->findText(QString::number(fonte.pointSize())));
        for (const auto& [botao, ligada] : chaves_) botao->setChecked(ligada());
    }

    TEditorFormatado* editor_;
    QHBoxLayout* linha_ = new QHBoxLayout(this);
    QFontComboBox* familia_ = new QFontComboBox;
    QComboBox* tamanho_ = new QComboBox;
    std::vector<std::pair<QToolButton*, std::function<bool()>>> chaves_;
};

}  // namespace

QWidget* BarraDeFormatacao(TEditorFormatado* editor) {
    return new TBarraFormatacao(editor);
}

}  // namespace torvic
