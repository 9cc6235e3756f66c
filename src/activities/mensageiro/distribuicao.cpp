/*
 * Fills a floating panel with two lists of colleagues, on line and off line, and hands the ticked
 * names to the function given by the chat. Abre() reads the colleagues anew each time, so ticks
 * from an earlier opening do not carry over.
 */
#include "activities/mensageiro/distribuicao.h"

#include "activities/mensageiro/colegas.h"
#include "common/sessao/listas.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

constexpr char MarcarTodos[] = "Marcar Todos";

}  // namespace

TPainelDistribuir::TPainelDistribuir(TForm* form, std::function<void(const QStringList&)> envia)
    : TPainelFlutuante(form, "Defina Destino") {
    Exclusivo = true;
    onLine_.Lista->setObjectName("CbOnLine");
    offLine_.Lista->setObjectName("CbOffLine");
    Monta(
        {Colunas(2, {MontaLado(onLine_, "On Line", Cores::Verde), MontaLado(offLine_, "Off Line", Cores::Urgencia)})});
    AoClicar(onLine_.Marcar, [this] { offLine_.Oferece(true); });
    Rodape()->Adiciona("&Enviar", "enviar", [this, envia = std::move(envia)] {
        // The ticks are cleared only after `envia` returns, so a failed sending can be repeated
        // with the same choice.
        envia(onLine_.Lista->Marcados() + offLine_.Lista->Marcados());
        onLine_.Lista->MarcaTodos(false);
        offLine_.Lista->MarcaTodos(false);
        Esconde();
    });
    Rodape()->Adiciona("&Sair", "saida", [this] { Esconde(); });
}

QWidget* TPainelDistribuir::MontaLado(TLado& lado, const QString& titulo, const QColor& cor) {
    QLabel* faixa = Faixa(titulo);
    DefineCor(faixa, cor, Cores::Branco);
    lado.Lista->setMinimumSize(190, 190);
    // The caption is the button's only state: it tells whether the click ticks or unticks. The
    // lambda holds `lado` by reference, so it must be a member that lives as long as the button.
    lado.Marcar = Botao(MarcarTodos, "marcar", [&lado] {
        const bool marcar = lado.Marcar->text() == MarcarTodos;
        lado.Lista->MarcaTodos(marcar);
        lado.Oferece(!marcar);
    });
    return Coluna({faixa, lado.Lista, lado.Marcar});
}

void TPainelDistribuir::TLado::Oferece(bool marcar) const {
    Marcar->setText(marcar ? MarcarTodos : "Desmarcar Todos");
}

void TPainelDistribuir::Abre() {
    QStringList presentes, ausentes;
    for (const TColega& colega : LeColegas()) {
        // Names that begin with QUILAR are offered on neither side.
        if (colega.Apelido.startsWith("QUILAR", Qt::CaseInsensitive)) continue;
        (colega.OnLine() ? presentes : ausentes) << NomeDeAcesso(colega.Apelido);
    }
    onLine_.Lista->DefineItens(presentes, true);
    offLine_.Lista->DefineItens(ausentes);
    // The captions must match the lists just filled: those on line start ticked, so their button
    // offers to untick.
    onLine_.Oferece(false);
    offLine_.Oferece(true);
    Mostra(onLine_.Lista);
}

}  // namespace torvic
