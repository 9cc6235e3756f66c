/*
 * Joins a search box, a grid and a count over one dataset. Typing goes through Procura to Carrega,
 * which reads up to `limite_` rows, restores the current row and then calls AoMudar; stepping onto
 * the last row of a full batch makes Moveu double the limit and read again. Teclou gets the keys
 * of both controls. The column widths are worked out again when the size or the columns change.
 */
#include "registry/base/lista_busca.h"

#include "db/acesso/datasets.h"
#include "platform/quantos.h"
#include "platform/widgets/form.h"
#include "registry/base/campos.h"

namespace torvic {

TListaBusca::TListaBusca(TBusca busca, std::vector<TColunaGrade> colunas, const QString& dica)
    : busca_(std::move(busca)),
      texto_(new TEdit({.Tamanho = 60, .Maiusculas = true})),
      grade_(new TGrade),
      total_(Nota()) {
    linhas_.SomenteLeitura = true;
    linhas_.DepoisDeMover += [this] { Moveu(); };

    texto_->setObjectName("Busca");
    // Set before DefineColunas, because DivideLargura takes the box's placeholder from it.
    texto_->setToolTip(dica);
    texto_->setMinimumHeight(30);
    texto_->addAction(Icone("busca"), QLineEdit::LeadingPosition);
    texto_->AoAlterar += [this] { Procura(texto_->Texto()); };

    grade_->setObjectName("Lista");
    grade_->LinhaInteira = true;
    grade_->setFocusPolicy(Qt::ClickFocus);
    DefineColunas(std::move(colunas));
    grade_->AoPintar = [](const TRegistro& linha, const TCampo&, TCelula& celula) {
        if (linha["inativo"].Inteiro()) celula.Cor = Cores::TextoSuave;
    };
    AoDuploClique(grade_, [this] { Teclou({.Codigo = Qt::Key_Return}); });
    for (QWidget* controle : std::initializer_list<QWidget*>{texto_, grade_}) {
        AoTeclar(controle, [this](const TTecla& tecla) { return Teclou(tecla); });
    }

    total_->setWordWrap(true);  // in one line it would push the record beside it off a small screen
    Encaixa(this, Coluna({texto_, grade_, total_}));
}

void TListaBusca::DefineColunas(std::vector<TColunaGrade> colunas) {
    proporcoes_.clear();
    for (const TColunaGrade& coluna : colunas) proporcoes_.push_back(coluna.Largura);
    // Two columns are merely marked here by their count; DivideLargura works out their shares.
    if (colunas.size() == 2) proporcoes_.assign(2, 0);
    comDocumento_ = QStringList{"documento", "cnpj"}.contains(colunas.back().Campo);
    grade_->Liga(linhas_, std::move(colunas));
    DivideLargura();
}

void TListaBusca::DivideLargura() {
    if (proporcoes_.size() == 2) {
        // A narrow list shows names; what stands beside them is a scroll away. So is a CNPJ that would be cut: those of
        // two branches differ in their last digits only.
        constexpr int Estreita = 200, Habitual = 38, Folga = 16, Nomes = 100;
        const int area = std::max(1, width() - style()->pixelMetric(QStyle::PM_ScrollBarExtent) - 4);
        const int cnpj = comDocumento_ ? grade_->fontMetrics().horizontalAdvance("00.000.000/0000-00") + Folga : 0;
        // The 1 makes up for rounding down. A CNPJ of 140 pixels in an area of 300 needs 46 + 1 =
        // 47 per cent, which leaves 53 for the names; in an area of 400 it needs 36, and the usual
        // 38 wins.
        const int segunda = std::max(Habitual, 100 * cnpj / area + 1);
        const bool soNomes = width() < Estreita || area - cnpj < Nomes;
        proporcoes_ = soNomes ? std::vector{100, 100} : std::vector{100 - segunda, segunda};
    }
    grade_->DefineProporcoes(proporcoes_);
    // Half a hint would name half of what can be sought.
    constexpr int IconeEMargens = 44;
    const QString dica = texto_->toolTip();
    const bool cabe = texto_->fontMetrics().horizontalAdvance(dica) <= width() - IconeEMargens;
    texto_->setPlaceholderText(cabe ? dica : "Procurar");
}

void TListaBusca::resizeEvent(QResizeEvent* evento) {
    QWidget::resizeEvent(evento);
    DivideLargura();
}

void TListaBusca::Troca(TBusca busca, std::vector<TColunaGrade> colunas) {
    linhas_.Fecha();
    busca_ = std::move(busca);
    DefineColunas(std::move(colunas));
    limite_ = Lote;
    Carrega(0, 0);
    Seleciona();
}

TResultado TListaBusca::LeTodos(const TSql& colunas) const {
    return LeSql(busca_.Todos(Texto(), colunas));
}

void TListaBusca::Procura(const QString& texto) {
    texto_->DefineTexto(texto);
    limite_ = Lote;
    Carrega(0, 0);
}

void TListaBusca::Espera(const QString& texto) {
    texto_->DefineTexto(texto);
    linhas_.Fecha();
    total_->setText("Digite para procurar");
    if (AoMudar) AoMudar();
}

void TListaBusca::Atualiza() {
    // Row and position are read as arguments, before Carrega replaces the rows they come from.
    Carrega(Recno(), linhas_.Posicao());
}

void TListaBusca::VaiPara(qint64 recno, const QString& nome) {
    Carrega(recno, 0);
    // The row may not match the text in the box, or may lie beyond the rows fetched; then its name
    // is sought. If that fails too, the first row becomes current.
    if (Recno() == recno) return;
    texto_->DefineTexto(nome);
    Carrega(recno, 0);
}

void TListaBusca::Foca() {
    Foco(texto_);
    Seleciona();
}

void TListaBusca::Digita(const QString& texto) {
    Foca();
    // Foca has selected the old text, so the insertion replaces it.
    texto_->insert(texto);
}

void TListaBusca::Carrega(qint64 recno, int posicao) {
    {
        // Without this, landing on the last row could start Moveu, and with it another read inside
        // this one.
        const auto semEventos = linhas_.SuspendeEventos();
        LeSql(linhas_, busca_.Sql(texto_->Texto(), limite_));
        if (!linhas_.Localiza("recno", recno)) linhas_.VaiPara(std::min(posicao, linhas_.Total() - 1));
    }
    const int total = linhas_.Total();
    total_->setText(total == limite_ ? QString("Primeiros %1 registros; desça até o último para ver mais").arg(total)
                    : total == 0     ? "Nenhum registro encontrado"
                                     : Quantos(total, "registro", "registros"));
    if (AoMudar) AoMudar();
}

void TListaBusca::Moveu() {
    if (linhas_.Posicao() == limite_ - 1) {
        // At position 199 a limit of 200 becomes 400. Even if no more rows exist, 199 is then no
        // longer the limit's last position, so the reading does not repeat. Carrega calls AoMudar,
        // hence the else.
        limite_ *= 2;
        Atualiza();
    } else if (AoMudar) {
        AoMudar();
    }
}

bool TListaBusca::Teclou(const TTecla& tecla) {
    if (tecla == Qt::Key_Return) {
        if (!linhas_.Vazio() && AoEscolher) AoEscolher();
        return true;
    }
    if (tecla.Controle == grade_) {
        // The grid keeps the space and the keys that write nothing; the steps further down serve
        // the box.
        if (!tecla.Escreve() || tecla.Texto == " ") return false;
        Digita(tecla.Texto);
        return true;
    }
    static const QHash<int, int> passos{
        {Qt::Key_Up, -1}, {Qt::Key_Down, 1}, {Qt::Key_PageUp, -15}, {Qt::Key_PageDown, 15}};
    if (tecla.Modificadores || !passos.contains(tecla.Codigo)) return false;
    // With an empty list the upper bound would be -1, below the lower one, which std::clamp does
    // not allow.
    if (!linhas_.Vazio()) linhas_.VaiPara(std::clamp(linhas_.Posicao() + passos[tecla.Codigo], 0, linhas_.Total() - 1));
    return true;
}

}  // namespace torvic
