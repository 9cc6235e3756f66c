/*
 * Lists the instalments of a client's agreements beside the titles that the current one's
 * agreement replaced, and lets the clerk open, print or renegotiate. `Mostra` sets the client and
 * empties the lists, and reads at once only if the page is visible; otherwise `showEvent` does.
 * Moving to another row renews the buttons and the replaced titles. After the accounts form or a
 * new agreement, `AoMudarTitulos` leaves it to the listener to have things read again.
 */
#include "finance/acordos/painel_acordos.h"

#include "common/sessao/alcance.h"
#include "common/titulos/bordero.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/form_acordo.h"
#include "finance/acordos/plano.h"
#include "finance/cobranca/pecas.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"

namespace torvic {

// The datasets are declared before the grids in the class, and so already exist when the grids are
// built on them here.
TPainelAcordos::TPainelAcordos()
    : DbgParcelas(GradeDeLeitura(Parcelas, {{"documento", "Documento"},
                                            {"datavencimento", "Vence", 8, "dd/mm/yy"},
                                            {"valorparcela", "Parcela", 9, MascaraMoeda},
                                            {"falta", "Falta", 9, MascaraMoeda},
                                            {"ocorrencia", "Situação", 9},
                                            {"datapagamento", "Pago em", 8, "dd/mm/yy"}})),
      DbgSubstituidos(GradeDeLeitura(Substituidos, {{"documento", "Substituiu"},
                                                    {"valorprevisto", "Valor", 9, MascaraMoeda},
                                                    {"datavencimento", "Vencia", 8, "dd/mm/yy"}})) {
    DbgParcelas->LinhaInteira = true;
    // An instalment no longer pending is greyed, whatever its date. A pending one turns urgent the
    // day after it falls due: on the day itself it keeps the normal colour.
    DbgParcelas->AoPintar = [](const TRegistro& parcela, const TCampo&, TCelula& celula) {
        if (parcela["ocorrencia"].Texto() != Bordero::Pendente)
            celula.Cor = Cores::TextoSuave;
        else if (parcela["datavencimento"].Data() < Variaveis.DataHoje)
            celula.Cor = Cores::Urgencia;
    };
    Parcelas.DepoisDeMover += [this] { ParcelaMudou(); };
    AoTeclar(DbgParcelas, Qt::Key_Return, [this] { AbreParcela(); });
    AoDuploClique(DbgParcelas, [this] { AbreParcela(); });
    abrir_ = Botao(
        "Abrir parcela", "vinculo", [this] { AbreParcela(); }, "Abrir a parcela no contas a receber (Enter)");
    imprimir_ = Botao("Imprimir parcelamento", "imprimir", [this] {
        ImprimeFast(
            FolhaDoAcordo(cliente_, Parcelas["empresa"].Texto(), NumeroDoAcordo(Parcelas["documento"].Texto())));
    });
    renegociar_ = Botao(
        "Renegociar", "bordero", [this] { Renegocia(); }, "Trocar as parcelas que restam por outro plano");
    Encaixa(this, Coluna({Linha({{DbgParcelas, 2}, {DbgSubstituidos, 1}}),
                          {Linha({abrir_, imprimir_, renegociar_, Mola()}), 0}}));
}

void TPainelAcordos::Mostra(const TFichaDevedor& cliente) {
    const int posicao = Parcelas.Posicao();
    // Position and latest document are taken before the client is replaced and the rows are
    // closed. For another person the latter is empty, so his first row stays current.
    const QString ultimo = cliente.MesmaPessoa(cliente_) ? UltimoAcordo() : QString();
    cliente_ = cliente;
    // Emptied first: should the query fail, another client's rows must not stand under this name.
    Parcelas.Fecha();
    // Disables the buttons and hides the replaced titles at once, also when the page is hidden and
    // the reading waits.
    ParcelaMudou();
    if (!isVisible()) return;
    Le();
    // A new agreement comes first, and is the one to be printed now.
    if (UltimoAcordo() == ultimo) Parcelas.VaiPara(posicao);
}

QString TPainelAcordos::UltimoAcordo() const {
    return Parcelas.Vazio() ? QString() : Parcelas.Registro(0)["documento"].Texto();
}

void TPainelAcordos::showEvent(QShowEvent*) {
    // Mostra does not read while the page is hidden, so what it was last given is read now.
    Depois(this, [this] { Le(); });
}

void TPainelAcordos::Le() {
    if (!cliente_.Fantasia.isEmpty()) Parcelas.AbreEmMemoria(ParcelasDoCliente(cliente_));
}

void TPainelAcordos::ParcelaMudou() {
    abrir_->setEnabled(!Parcelas.Vazio());
    imprimir_->setEnabled(!Parcelas.Vazio());
    renegociar_->setEnabled(!Parcelas.Vazio() && PodeParcelar());
    // Closed before the new query: should that fail, the titles of another agreement must not
    // stand beside this instalment.
    Substituidos.Fecha();
    DbgSubstituidos->setVisible(!Parcelas.Vazio());
    if (Parcelas.Vazio()) return;
    Substituidos.AbreEmMemoria(TitulosSubstituidos(Parcelas["empresa"].Texto(),
                                                   NumeroDoAcordo(Parcelas["documento"].Texto()), cliente_.Fantasia));
}

void TPainelAcordos::AbreParcela() {
    // Enter and a double click come here without passing through the button, and so must respect
    // its state.
    if (!abrir_->isEnabled()) return;
    // Looked up anew by the title's id, since the title may have gone after the list was read. The
    // two checks are separate so that the clerk learns whether it is gone or merely out of his
    // sight.
    const qint64 recno = TituloDaParcela(Parcelas["id_titulo"].Inteiro());
    Exige(recno > 0, ", esta parcela não está mais no contas a receber: foi arquivada, renegociada ou excluída !!!");
    Exige(Existe("recpag", TSql{"recno=?", recno}.E(Visiveis("recpag"))),
          ", quem gravou esta parcela por último foi outro usuário, e você só vê os seus lançamentos !!!");
    Navegacao.AbrirDocumentoVinculado(
        {.Tipo = "Financeiro", .Documento = QString::number(recno), .FormChamador = window()});
    AoMudarTitulos();
}

// The desk's own command takes the company of an overdue title, which may be another one.
void TPainelAcordos::Renegocia() {
    const QString empresa = Parcelas["empresa"].Texto();
    // Handing over the titles of this agreement makes the form mark what remains of it, due or
    // not, instead of whatever is overdue.
    TFormAcordo(cliente_, empresa,
                TitulosDasParcelas(ParcelasDoAcordo(empresa, NumeroDoAcordo(Parcelas["documento"].Texto()))))
        .Executa();
    AoMudarTitulos();
}

}  // namespace torvic
