/*
 * Lets the clerk mark a client's open receivables, agree on terms and post the plan that replaces
 * them. Marks fill the agreement's titles and reset the negotiated value. A change of terms works
 * the plan out anew, lays over it what was typed by hand and reads the rows back into `acordo_`,
 * which is what gets posted. Confirming moves on to the server's day, checks fields and plan, asks
 * for a release if interest is forgiven, puts the question and posts. From then on `lancado_`
 * holds the result: marks and fields are frozen, and the documents can be issued.
 */
#include "finance/acordos/form_acordo.h"

#include "common/dialogs/liberacao.h"
#include "common/sessao/alcance.h"
#include "common/titulos/documentos.h"
#include "db/relogio.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/cobranca/pecas.h"
#include "platform/quantia.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// While it is being typed, a text may be no amount yet.
std::optional<TMoeda> Digitado(const TEditNumero* edit) {
    // An empty field counts as zero, so that a plan without a down payment needs no typing.
    // `LeProposta` turns a missing result into a refusal on the field.
    return edit->Vazio() ? TMoeda() : LeQuantia(edit->Texto());
}

/// The oldest that is paid by slip, or else the oldest. Of a former agreement, the client had promised to pay some
/// instalments by cheque, or the first one in cash, and only those.
const TTitulo& ModeloDe(const std::vector<TTituloNegociavel>& titulos) {
    std::vector<qint64> identidades;
    for (const TTituloNegociavel& titulo : titulos) identidades.push_back(titulo.Titulo.Identidade);
    const std::vector<qint64> semBoleto = SemNumeroDeBoleto(identidades);
    // The titles come oldest first, so the first match is the oldest. The list must hold at least
    // one title, since the fallback takes its first element.
    const auto porBoleto = std::ranges::find_if(titulos, [&](const TTituloNegociavel& titulo) {
        return std::ranges::count(semBoleto, titulo.Titulo.Identidade) == 0;
    });
    return (porBoleto == titulos.end() ? titulos.begin() : porBoleto)->Titulo;
}

}  // namespace

// The fields get their defaults before the titles are read, because that reading ends in
// `RefazPlano`, which takes the terms from them: one instalment, a month from today. The 30 days
// count only once the interval is set to days.
TFormAcordo::TFormAcordo(TFichaDevedor cliente, QString empresa, const std::optional<std::vector<qint64>>& renegociados)
    : TForm("Parcelamento", "Parcelamento"), hoje_(DataServidor()), acordo_{std::move(cliente), std::move(empresa)} {
    MontaTitulos();
    MontaPlano();
    MontaControles();
    LigaListas();
    DataEntrada->DefineData(hoje_);
    Parcelas->DefineValor(1);
    PrimeiroVencimento->DefineData(hoje_.MaisMeses(1));
    Intervalo->setCurrentIndex(0);
    Dias->DefineValor(30);
    LeTitulosDoCliente(renegociados);
    Exige(!abertos_.empty(), ", este cliente não tem títulos a receber em aberto em [" + acordo_.Empresa + "] !!!");
}

void TFormAcordo::Fechando() {
    if (mexeu_ && !lancado_ && !Confirma(", abandona o parcelamento sem confirmar ?")) Aborta();
}

void TFormAcordo::LeTitulosDoCliente(const std::optional<std::vector<qint64>>& renegociados) {
    // Read into a local first: should the query fail, the rows on show and `abertos_` still belong
    // together. The dataset is then closed before the exchange, because its columns look up
    // `abertos_` by row number.
    auto lidos = TitulosNegociaveis(acordo_.Cliente.Fantasia, acordo_.Empresa, hoje_);
    Titulos.Fecha();
    const auto anteriores = std::exchange(abertos_, std::move(lidos));
    // When they are read again, the clerk's own choice stays.
    for (const TTituloNegociavel& titulo : abertos_) {
        const qint64 recno = titulo.Titulo.Recno;
        const bool proposto = renegociados ? std::ranges::count(*renegociados, recno) > 0 : titulo.Dias > 0;
        // Only a first reading proposes marks. A mark whose title is gone stays in `marcados_`
        // without effect, since `MarcasMudaram` goes through the titles that were read.
        if (anteriores.empty() && proposto && titulo.PodeEntrar()) marcados_ << recno;
    }
    AbreComLinhas(Titulos, static_cast<int>(abertos_.size()), 0);
    MarcasMudaram();
}

void TFormAcordo::AlternaMarca() {
    if (lancado_ || Titulos.Vazio()) return;
    const TTituloNegociavel& titulo = abertos_.at(Titulos.Posicao());
    // A successful removal means that the title was marked, and that is all there is to do.
    // Otherwise a title that may not enter is first put through the check as an agreement of its
    // own, so that the clerk gets its refusal before any mark is set.
    if (!marcados_.remove(titulo.Titulo.Recno)) {
        if (!titulo.PodeEntrar()) RecusandoEm(this, [&] { ConfereAcordo({.Titulos = {titulo}}, hoje_); });
        marcados_ << titulo.Titulo.Recno;
    }
    mexeu_ = true;
    MarcasMudaram();
}

void TFormAcordo::MarcasMudaram() {
    // Rebuilt from `abertos_` and not in the order of marking, so that the oldest stays first, as
    // `ModeloDe` expects.
    acordo_.Titulos.clear();
    for (const TTituloNegociavel& titulo : abertos_)
        if (marcados_.contains(titulo.Titulo.Recno)) acordo_.Titulos.push_back(titulo);
    DbgTitulos->viewport()->update();
    Principal->DefineValor(acordo_.Principal());
    // New marks replace an amount typed before: it was agreed for another set of titles.
    // `SegueODia`, which keeps the marks, puts a typed one back.
    Negociado->DefineValor(acordo_.Corrigido());
    RefazPlano();  // first: whoever gives up the wait for the settings would confirm the plan of the former marks
    if (classificacaoProposta_ && !acordo_.Titulos.empty()) {
        const TClassificacao proposta = ClassificacaoProposta(ModeloDe(acordo_.Titulos));
        Forma->DefineTexto(proposta.FormaPagamento);
        Conta->DefineTexto(proposta.ClienteConta);
        Centro->DefineTexto(proposta.CustoPrincipal);
        PlanoDeContas->DefineTexto(proposta.CustoSecundario);
    }
}

TPropostaDeAcordo TFormAcordo::LeProposta() const {
    // Without titles the principal is zero. Checking the agreement first makes the refusal speak
    // of the titles and not of an amount.
    if (acordo_.Titulos.empty()) ConfereAcordo(acordo_, hoje_);
    const auto negociado = Digitado(Negociado), entrada = Digitado(Entrada);
    ExigeNoCampo(negociado.has_value(), "negociado", ", o valor negociado está incorreto !!!");
    ExigeNoCampo(entrada.has_value(), "entrada", ", o valor da entrada está incorreto !!!");
    const bool emDias = Intervalo->currentIndex() == 1;
    const TPropostaDeAcordo proposta{.Negociado = negociado->Arredondada(),
                                     .Entrada = entrada->Arredondada(),
                                     .DataEntrada = DataEntrada->Data(),
                                     .Parcelas = Parcelas->Texto().toInt(),
                                     .PrimeiroVencimento = PrimeiroVencimento->Data(),
                                     .Dias = emDias ? Dias->Texto().toInt() : 0};
    // `GeraPlano` takes zero days to mean monthly. Without this check, "Em dias" with an empty
    // field would quietly give a monthly plan.
    ExigeNoCampo(!emDias || proposta.Dias >= 1, "dias", ", informe os dias entre as parcelas !!!");
    ConfereProposta(proposta, acordo_.Principal(), hoje_);
    return proposta;
}

// Terms that are still being typed are often unsound, so a refusal is shown as a text and empties
// the grid instead of interrupting. `acordo_` then keeps its former plan, and `ConfirmarClick`
// reads the terms again before it uses anything.
void TFormAcordo::RefazPlano() {
    Dias->setEnabled(Intervalo->currentIndex() == 1);
    TPropostaDeAcordo proposta;
    TPlanoDoAcordo plano;
    QString motivo;
    try {
        proposta = LeProposta();
        plano = digitado_.Propoe(GeraPlano(proposta), proposta.Entrada > 0);
    } catch (const TRecusa& recusa) {
        motivo = recusa.what();
    }
    {
        // With events on, each cell filled here would count as typed by the clerk: it would set
        // `mexeu_` and have `LePlano` store a half-filled plan.
        const auto congelados = Plano.CongelaControles();
        const auto suspensos = Plano.SuspendeEventos();
        Plano.AbreEmMemoria();
        for (const TParcelaDoAcordo& parcela : plano) {
            Plano.Inclui();
            Plano["vencimento"] = parcela.Vencimento;
            Plano["valor"] = parcela.Valor;
            Plano["cheque"] = parcela.Cheque;
            Plano["banco"] = parcela.Banco;
            Plano.Grava();
        }
        Plano.Primeiro();
    }
    DbgPlano->SomenteLeitura = plano.empty();
    if (!motivo.isEmpty()) {
        diferenca_->setText(ComUsuario(motivo));
        return DefineCor(diferenca_, {}, Cores::Urgencia);
    }
    // Both must be set before `LePlano`, which spreads the principal over the negotiated value and
    // shows the difference from it.
    acordo_.Negociado = proposta.Negociado;
    acordo_.ComEntrada = proposta.Entrada > 0;
    LePlano();
}

// Takes the rows as they stand, typed changes included, into `acordo_`, and remembers them in
// `digitado_` for the next time the plan is worked out. With 1.000,00 negotiated and rows adding
// up to 990,00, the difference shows -10,00 in the colour of urgency.
void TFormAcordo::LePlano() {
    acordo_.Plano.clear();
    for (const TRegistro& linha : Plano) {
        acordo_.Plano.push_back({.Vencimento = linha["vencimento"].Data(),
                                 .Valor = linha["valor"].Moeda(),
                                 .Cheque = linha["cheque"].Texto().trimmed(),
                                 .Banco = linha["banco"].Texto().trimmed()});
    }
    digitado_.Guarda(acordo_.Plano);
    DescontaEncargos(acordo_.Plano, acordo_.Principal(), acordo_.Negociado);
    const TMoeda total = TotalDoPlano(acordo_.Plano);
    const bool refeitos = !lancado_ && digitado_.ValoresRefeitos(acordo_.Plano);
    diferenca_->setText("Total das parcelas " + Formatada(total) + "   ·   Diferença " +
                        Formatada(total - acordo_.Negociado) +
                        (refeitos ? "   ·   Os valores digitados no plano foram refeitos" : ""));
    DefineCor(diferenca_, {}, total == acordo_.Negociado && !refeitos ? Cores::Texto : Cores::Urgencia);
    DbgPlano->viewport()->update();
}

// Left open overnight, it would forgive the interest since then, without the release that this takes.
void TFormAcordo::SegueODia() {
    const TData anterior = std::exchange(hoje_, DataServidor());
    if (hoje_ == anterior) return;
    const QString negociado = Negociado->Texto();
    // Compared before the titles are read again, as that changes both sides. Only an amount that
    // differed from the corrected debt was the clerk's own, and is put back below.
    const bool proposto = Negociado->Valor() == acordo_.Corrigido();
    // A down payment meant for today moves along with the day. A date chosen otherwise stays.
    if (DataEntrada->Data() == anterior) DataEntrada->DefineData(hoje_);
    LeTitulosDoCliente();
    if (!proposto) {
        Negociado->DefineTexto(negociado);
        RefazPlano();
    }
    // The plan was worked out anew, perhaps over instalments typed by hand.
    Recusa(", o parcelamento foi aberto em " + Texto(anterior) + ". Com os encargos até hoje, a dívida é de " +
               Formatada(acordo_.Corrigido()) + ": confira e confirme de novo !!!",
           Negociado);
}

void TFormAcordo::ConfirmarClick() {
    SegueODia();
    RecusandoEm(this, [this] { LeProposta(); });
    // A cell still being edited must reach the dataset first, or `LePlano` would read the value it
    // had before.
    Plano.ConcluiEdicao();
    LePlano();
    acordo_.FormaDaEntrada = FormaDaEntrada->Texto().trimmed();
    acordo_.Classificacao = {Forma->Texto().trimmed(), Conta->Texto().trimmed(), Centro->Texto().trimmed(),
                             PlanoDeContas->Texto().trimmed()};
    RecusandoEm(this, [this] { ConfereAcordo(acordo_, DataServidor()); });

    // Negotiating 1.000,00 on a corrected debt of 1.050,00 forgives 50,00 and takes a release. An
    // equal or higher amount passes without one. When it is denied, nothing has been posted yet.
    if (acordo_.Negociado < acordo_.Corrigido() &&
        !SolicitaLiberacao({.Titulo = "Liberação de Juros",
                            .Chave = "liberajuros",
                            .TextoLog = QString("Parcelamento de %1: corrigido %2, negociado %3")
                                            .arg(acordo_.Cliente.Fantasia, Formatada(acordo_.Corrigido()),
                                                 Formatada(acordo_.Negociado))})) {
        FocoEAborta(Negociado);
    }
    if (!Confirma(PerguntaDoAcordo(acordo_, hoje_))) return;
    SegueODia();  // it may have been answered the next morning, when a down payment that was still to come is due
    try {
        lancado_ = LancaAcordo(acordo_, hoje_);
    } catch (const TTituloMudou&) {
        // The list then shows the titles as they are now, with the marks kept on those still open,
        // and the exception goes on to tell the clerk why nothing was posted.
        LeTitulosDoCliente();
        throw;
    } catch (const TTituloOculto&) {
        LeTitulosDoCliente();
        throw;
    } catch (const TGravacaoIncerta&) {
        // Whatever becomes of the reading, the clerk must hear of the doubt.
        Protege([this] { LeTitulosDoCliente(); });
        throw;
    }
    MostraLancado();
}

void TFormAcordo::MostraLancado() {
    LePlano();
    faixa_->setText(HistoricoDoAcordo(lancado_->Numero) + " lançado   ·   " + faixa_->text());
    DefineCor(faixa_, Cores::Verde, Cores::Branco);
    folha_->setEnabled(true);
    carne_->setEnabled(PodeEmitir(TDocumentoDeTitulos::Carne));
    // Qt moves the focus away from a field that gets disabled, and the handlers for leaving and
    // entering fields would run. So the focus goes first to the print button, which had to be
    // enabled before it could take it.
    SemEventosDeFoco([this] {
        Foco(folha_);
        campos_->setEnabled(false);
        confirmar_->setEnabled(false);
    });
    DbgPlano->SomenteLeitura = true;
    DbgPlano->viewport()->update();
    // Last: whoever gives up that wait has an agreement all the same.
    boletos_->setEnabled(PodeEmitir(TDocumentoDeTitulos::Boleto) && !ParcelasComBoleto(*lancado_).empty());
}

// A down payment that counts as received is already paid, and so gets no page in the booklet.
// Needs `lancado_`, which is set before the booklet's button is enabled.
std::vector<qint64> TFormAcordo::NovosEmAberto() const {
    std::vector<qint64> recnos;
    for (const TTitulo& titulo : lancado_->Titulos)
        if (!titulo.Pago()) recnos.push_back(titulo.Recno);
    return recnos;
}

}  // namespace torvic
