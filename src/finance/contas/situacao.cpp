/*
 * Turns a title's dates and amounts into a status bar notice and a cell colour. Both start from
 * `Prazo`, but rank the signs differently: the notice lets the due date speak before a coming move
 * to another list, while the colour puts the mark first, then a fresh loss, then the due date.
 */
#include "finance/contas/situacao.h"

#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

enum class TPrazo { Normal, Atrasado, Hoje, Distante };

// A title with a payment date, or without a due date, counts as Normal. Due 30 days from today is
// still Normal; 31 days is Distante.
TPrazo Prazo(const TRegistro& titulo, TData hoje) {
    const TData vencimento = titulo["datavencimento"].Data();
    if (vencimento.Vazia() || !titulo["datapagamento"].Data().Vazia()) return TPrazo::Normal;
    if (vencimento == hoje) return TPrazo::Hoje;
    return vencimento < hoje ? TPrazo::Atrasado : vencimento - hoje > 30 ? TPrazo::Distante : TPrazo::Normal;
}

bool RecemPerdido(const TRegistro& titulo, TTipoTitulo atual) {
    return atual == Receber && titulo["tipo"].Texto() == CodigoDoTipo(Perdido);
}

bool ListaDeAbertos(TTipoTitulo atual) {
    return atual == Pagar || atual == Receber || atual == ComissaoPagar;
}

QString Destino(TTipoTitulo atual) {
    switch (atual) {
        case Pagar: return "Contas Pagas.";
        case Receber: return "Contas Recebidas.";
        case Pago: return "Contas a Pagar.";
        case Recebido: return "Contas a Receber.";
        case ComissaoPagar: return "Comissões Pagas.";
        default: return "Comissões a Pagar.";
    }
}

}  // namespace

QString AvisoDoTitulo(const TRegistro& titulo, TTipoTitulo atual, TData hoje) {
    if (titulo["valorprevisto"].Moeda() <= 0) return {};
    switch (Prazo(titulo, hoje)) {
        case TPrazo::Atrasado: return "Atenção. Documento Está com Atraso na Execução !!!";
        case TPrazo::Hoje: return "Atenção. Documento Vence Hoje !!!";
        case TPrazo::Distante: return "Documento a Vencer com mais de 30 dias !!!";
        case TPrazo::Normal: break;
    }
    const QString transferido = "Documento Será Transferido para ";
    if (RecemPerdido(titulo, atual)) return transferido + "Fundos Perdidos.";
    // With a paid value of 50, a title in `Pagar` is announced for "Contas Pagas."; with 0, one in
    // `Pago` is announced for "Contas a Pagar."
    const bool pago = titulo["valorreal"].Moeda() > 0;
    return (pago ? ListaDeAbertos(atual) : EhQuitado(atual)) ? transferido + Destino(atual) : QString();
}

void PintaTitulo(const TRegistro& titulo, TTipoTitulo atual, TData hoje, bool marcado, TCelula& celula) {
    const TPrazo prazo = Prazo(titulo, hoje);
    if (marcado && atual != Perdido) {
        celula.Fundo = Cores::Marcada;
        celula.Cor = Cores::Preto;
    } else if (RecemPerdido(titulo, atual)) {
        celula.Fundo = Cores::Vermelho;
        celula.Cor = Cores::Branco;
    } else if (prazo != TPrazo::Normal) {
        celula.Cor = prazo == TPrazo::Atrasado ? Cores::Vermelho : prazo == TPrazo::Hoje ? Cores::Azul : Cores::Verde;
    } else if (ListaDeAbertos(atual) ? titulo["valorreal"].Moeda() > 0
                                     : EhQuitado(atual) && titulo["datapagamento"].Data().Vazia()) {
        // The title is about to leave: an open list looks at the paid value, a settled one at the
        // emptied payment date, unlike the notice, which looks at the value in both.
        celula.Cor = Cores::Marinho;
    }
}

}  // namespace torvic
