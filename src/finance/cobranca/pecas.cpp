/*
 * Supplies the shared drawing pieces: cell colouring by delay and by return date, read-only grids,
 * row filling for calculated data sets, and framed cards. Cartao is the base of the other two
 * cards, which only prepare its content or adjust its margins. The functions keep no state; the
 * widgets they return have no parent yet, so the caller must place them in a layout.
 */
#include "finance/cobranca/pecas.h"

#include <QBoxLayout>

#include "core/estado/variaveis.h"
#include "platform/widgets/form.h"

namespace torvic {

void PintaAtraso(TCelula& celula, qint64 dias) {
    // Up to 30 days the cell keeps its colour; 31 to 90 take Atencao, and from 91 on Urgencia.
    if (dias > 30) celula.Cor = dias > 90 ? Cores::Urgencia : Cores::Atencao;
    celula.Negrito = dias > 30;
}

void PintaRetorno(TCelula& celula, TDataHora retorno) {
    // Only the day is compared, so a return set for 17:00 today is already marked in the morning.
    if (retorno.Vazia() || retorno.Data > Variaveis.DataHoje) return;
    celula.Cor = Cores::Urgencia;
    celula.Negrito = true;
}

TGrade* GradeDeLeitura(TDataset& dados, std::vector<TColunaGrade> colunas) {
    auto* grade = new TGrade(dados, std::move(colunas));
    grade->SomenteLeitura = true;
    return grade;
}

void AbreComLinhas(TDataset& dados, int linhas, int atual) {
    // Both guards live until the function returns, so they cover the row by row filling and the
    // final move as well.
    const auto congelados = dados.CongelaControles();
    const auto suspensos = dados.SuspendeEventos();
    dados.AbreEmMemoria();
    for (int i = 0; i < linhas; ++i) {
        dados.Inclui();
        dados.Grava();
    }
    // Keeps the target inside the rows: with 3 rows, 5 becomes 2; with none, the inner minimum is
    // -1 and the outer maximum makes it 0.
    dados.VaiPara(std::max(0, std::min(atual, linhas - 1)));
}

QFrame* Cartao(QWidget* conteudo) {
    auto* cartao = new QFrame;
    // The style sheet selects by this name, so the border and background do not spread to the
    // widgets inside.
    cartao->setObjectName("Cartao");
    cartao->setStyleSheet("#Cartao { background: white; border-radius: 4px; border: 1px solid " + Cores::Borda.name() +
                          " }");
    auto* leiaute = new QVBoxLayout(cartao);
    leiaute->setContentsMargins(Margem, Espaco, Margem, Espaco);
    leiaute->addWidget(conteudo);
    return cartao;
}

QFrame* Indicador(const QString& rotulo, QLabel* valor, const QColor& cor) {
    DefineFonte(valor, true, 13);
    DefineCor(valor, {}, cor);
    valor->setAlignment(Qt::AlignRight);
    QFrame* cartao = Cartao(TItem(rotulo, valor).Controle);
    // The caption is reachable only after TItem above has paired it with the value.
    RotuloDe(valor)->setAlignment(Qt::AlignRight);
    cartao->layout()->setContentsMargins(Margem, 3, Margem, 3);
    return cartao;
}

QFrame* CartaoDeListaVazia(const QString& icone, const QString& titulo, const QString& texto, QWidget* botao) {
    QLabel* figura = Figura(icone, 64);
    QLabel* chamada = Letreiro(titulo, Cores::Solida, 16, true);
    auto* explicacao = new QLabel(texto);
    explicacao->setTextFormat(Qt::RichText);
    DefineFonte(explicacao, false, 11);

    auto* conteudo = new QWidget;
    auto* coluna = new QVBoxLayout(conteudo);
    coluna->setSpacing(2 * Espaco);
    // Stretches of 2 above and 3 below place the content a little higher than the middle.
    coluna->addStretch(2);
    for (QWidget* item : std::initializer_list<QWidget*>{figura, chamada, explicacao, botao}) {
        coluna->addWidget(item, 0, Qt::AlignHCenter);
    }
    coluna->addStretch(3);
    return Cartao(conteudo);
}

}  // namespace torvic
