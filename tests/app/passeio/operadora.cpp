/*
 * Drives the accounts form as a clerk would, with choices drawn by lot from a seed. A window
 * handler, armed before the form first opens, passes messages and questions to `Atende`, which
 * answers them, writes them in `Diario` and marks refusals in `Recusado`. `Comeca` goes before the
 * draws of a step, since it seeds them and clears that mark. Gestures act on whatever `form_`
 * holds, so `ComOutroForm` can lend them a second form by swapping it.
 */
#include "app/passeio/operadora.h"

#include <QApplication>
#include <QScopeGuard>
#include <QScopedValueRollback>

#include "core/mensagem.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

// Looks up by name, since two accounts share a bank: "CARNES" gives the one at `cobBradesco`, an
// unknown name gives null. The pointer holds only while `Contas` is not changed.
const TContaDeBoleto* TMemoria::ContaDe(const QString& nome) const {
    const auto conta = std::ranges::find(Contas, nome, &TContaDeBoleto::Nome);
    return conta == Contas.end() ? nullptr : &*conta;
}

// A commission goes when either end is gone: the pair 12, 7 is dropped if title 7 was deleted,
// even if 12 is still there.
void TMemoria::EsqueceExcluidos(const TLivro& livro) {
    std::erase_if(Comissoes, [&](const auto& item) {
        return !livro.Titulos.contains(item.first) || !livro.Titulos.contains(item.second);
    });
    std::erase_if(PagosNaDivisao, [&](const auto& item) { return !livro.Titulos.contains(item.first); });
}

TOperadora::TOperadora(unsigned semente) : semente_(semente) {
    Vigia();
    Reabre();
}

void TOperadora::Comeca(int passo) {
    std::seed_seq mistura{semente_, unsigned(passo)};
    dados_.seed(mistura);
    Recusado = false;
    Queixas.clear();
}

// The form closes while `Vigia` still arms itself again, so questions on closing find an answer.
// Only then does `saindo_` let the last handler be used up by the message.
TOperadora::~TOperadora() {
    form_->close();
    // The robot is still waiting for one more window.
    saindo_ = true;
    Informa("Fim");
}

// A handler serves one window. The next is armed before `Atende` clicks, because the answer may
// itself open another window.
void TOperadora::Vigia() {
    robo_.Janela("", [this](QWidget& janela) {
        if (!saindo_) Vigia();
        Atende(janela);
    });
}

void TOperadora::Atende(QWidget& janela) {
    const QString texto = TextoDaJanela(janela).simplified();
    if (BotaoDe(janela, "Sim")) {
        // No is a way on from the first nine of these questions, and Yes from the next two.
        const bool diferenca = texto.contains("Existe uma diferença"), credito = texto.contains("o banco creditou");
        const bool naConta = texto.contains("a diferença entra junto");
        const bool doCliente = texto.contains("são o que o cliente paga");
        const bool naoImpede = diferenca || credito || naConta || texto.contains("outro vendedor") ||
                               texto.contains("Abrir a pasta") || texto.contains("Deseja abater") ||
                               texto.contains("Deseja corrigi-lo") || texto.contains("Deseja cadastrar") || doCliente ||
                               texto.contains("mudasse para a Segunda");
        // Questions that stop the command get No once in twelve, except those about unmarking or
        // abandoning, which always get Yes. Only a No of that kind counts as backing out.
        const bool sim = naoImpede
                             ? (diferenca   ? LancaDiferenca
                                : credito   ? !LancaDiferenca
                                : naConta   ? !UmaEm(4)
                                : doCliente ? UmaEm(2)
                                            : texto.contains("forma de pagamento", Qt::CaseInsensitive) && !UmaEm(4))
                             : texto.contains("desmarcar") || texto.contains("abandonar") || !UmaEm(12);
        Recusado |= !sim && !naoImpede;
        Anota(texto + (sim ? " > Sim" : " > Não"));
        Clica(janela, sim ? "Sim" : "Não");
    } else if (BotaoDe(janela, "OK")) {
        // A save reads the list again, and the title to which she was going may be settled by now.
        Recusado |= !texto.contains("Sucesso") && !texto.contains("Informativo") &&
                    !texto.contains("Diferença lançada") && !texto.contains("escolhido saiu da lista");
        Anota(texto);
        Clica(janela, "OK");
    } else if (NaJanela) {
        // Emptied before it runs, so that the handler can set another for a window that it opens
        // itself.
        std::exchange(NaJanela, {})(janela);
    } else {
        ADD_FAILURE() << "Unexpected window: " << texto.toStdString();
    }
}

void TOperadora::Reabre() {
    const TTipoTitulo tipo = form_ ? form_->TipoAtual() : TTipoTitulo::Receber;
    if (form_) form_->close();
    form_.reset();
    form_ = std::make_unique<TCprContas>(TAberturaContas{.TipoSelecionado = tipo});
    Ativa(*form_);
}

void TOperadora::EmOutraEstacao(const TAcao& acao) {
    Anota("at another workstation");
    const QScopedValueRollback<TEvento<>> semAviso(TitulosMudaram, {});
    acao();
}

// The guard runs even if `acao` throws. It tidies and closes the second form before swapping the
// first one back, all while `TitulosMudaram` is still silenced.
void TOperadora::ComOutroForm(const TAcao& acao) {
    EmOutraEstacao([&] {
        auto seu = std::make_unique<TCprContas>(TAberturaContas{.TipoSelecionado = form_->TipoAtual()});
        Ativa(*seu);
        std::swap(form_, seu);
        const auto volta = qScopeGuard([&] {
            Arruma();
            form_->close();
            std::swap(form_, seu);
            Ativa(*form_);
        });
        acao();
    });
}

void TOperadora::MudaPara(TTipoTitulo tipo) {
    if (form_->TipoAtual() == tipo) return;
    Anota(QString("view ") + VisaoDoTipo(tipo).Entrada);
    auto* combo = ControleDe<TCombo>(*form_, "CbTipoConta");
    combo->DefineTexto(CodigoDoTipo(tipo));
    combo->AoAlterar();
}

std::vector<TTitulo> TOperadora::Listados(const std::function<bool(const TTitulo&)>& criterio) {
    std::vector<TTitulo> titulos;
    for (const TRegistro& linha : form_->RecPag()) titulos.push_back(TTitulo::De(linha));
    // An empty `criterio` keeps the whole list; calling it would throw.
    if (criterio) std::erase_if(titulos, std::not_fn(criterio));
    return titulos;
}

// With nothing to choose from, it draws no lot and leaves the cursor where it was.
std::optional<TTitulo> TOperadora::Escolhe(const std::function<bool(const TTitulo&)>& criterio) {
    const std::vector<TTitulo> titulos = Listados(criterio);
    if (titulos.empty()) return {};
    const TTitulo t = UmDe(titulos);
    form_->RecPag().Localiza("recno", t.Recno);
    Anota(QStringList{"recno", QString::number(t.Recno), t.Cliente, t.Documento, "tipo", t.CodigoLido,
                      Texto(t.ValorPrevisto), "pago", Texto(t.ValorReal), t.TipoLancamento, t.DocumentoAuxiliar,
                      t.NumeroDocumento}
              .join(' '));
    return t;
}

// True says only that the button was clicked; a refusal shows in `Recusado`.
bool TOperadora::Aperta(TComando comando) {
    QAbstractButton* botao = form_->Botao(comando);
    if (!botao->isVisible() || !botao->isEnabled()) return false;
    Clica(botao);
    return true;
}

void TOperadora::Arruma() {
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    if (TPainelFlutuante* painel = form_->PainelAberto()) painel->Fecha();
    form_->RecPag().Cancela();
    QCoreApplication::processEvents();  // the reload that follows a refused save comes before her next gesture
    // Cleared after the pending events, so a window that they open can still find its handler.
    NaJanela = {};
    LancaDiferenca = false;
}

}  // namespace torvic
