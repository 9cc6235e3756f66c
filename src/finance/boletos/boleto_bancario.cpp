/*
 * Shows the slips of the work table in a read-only grid and issues all of them at once, either as
 * pages to view, print or save as PDF, or as a remittance for the bank. The constructor loads the
 * rows, Siga turns them into TBoleto values and asks about slips that the bank would not accept,
 * and the check box then decides between Remete and Imprime. A "no" to any of those questions ends
 * the operation, so they come before anything is written or printed. Both outputs carry the typed
 * instructions and remember them, so that closing can tell whether text would be lost.
 */
#include "finance/boletos/boleto_bancario.h"

#include <QFileInfo>
#include <QLabel>
#include <QPushButton>

#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/datasets.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/boletos/pagador.h"
#include "finance/boletos/saidas.h"
#include "platform/system/processo.h"
#include "platform/texto.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/guarda.h"
#include "reports/impressoras.h"
#include "reports/visor/escolha_impressao.h"
#include "reports/visor/gravacao.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

// The values are the positions of the items in the radio group saida_, whose captions stand in the
// same order, so the two must change together.
enum TSaida { Visualizar, Imprimir, SalvarPdf };

/// Slips of one client are that client's document, and the viewer offers to send them there.
TSaidaRelatorio SaidaPara(const std::vector<TBoleto>& boletos) {
    const std::vector<TPagador> pagadores = PagadoresDe(boletos);
    // front() relies on there being a payer: LeBoletos throws when the table gives no slip, so the
    // list of slips that arrives here is not empty.
    const TPagador& cliente = pagadores.front();
    // Payers count as one client when both the printed description and the e-mail agree. A single
    // slip that differs in either leaves the result without an address to send to.
    const auto mesmo = [&](const TPagador& outro) {
        return outro.Descricao == cliente.Descricao && outro.Sacado.Email == cliente.Sacado.Email;
    };
    if (!std::ranges::all_of(pagadores, mesmo)) return {.NomeArquivo = "boleto", .DeVariosClientes = true};
    return {
        .NomeArquivo = "boleto", .EmailPendente = ParaQt(cliente.Sacado.Email), .AssociadoPendente = cliente.Fantasia};
}

bool AceitaIncompletos(const QStringList& documentos) {
    // The count leaves out the first document, which the message names itself: three documents
    // give "[first] e em mais 2", and one gives no addition.
    const QString outros = documentos.size() > 1 ? QString(" e em mais %1").arg(documentos.size() - 1) : QString();
    return Confirma(
        ", as instruções não cabem no boleto [" + documentos.first() + "]" + outros +
        ": as últimas linhas digitadas ficarão de fora. Multa, juros e protesto saem sempre. Continuar assim ?");
}

/// A slip that the bank does not know cannot be paid, so nobody is handed one unasked.
bool AceitaSemRemessa(const std::vector<TBoleto>& boletos) {
    // An account without a CNAB layout sends no remittance that the bank could refuse over an
    // incomplete registration, so there is nothing to ask.
    if (!ContaDe(boletos).Cnab()) return true;
    const QString clientes = CadastrosIncompletos(PagadoresDe(boletos));
    if (clientes.isEmpty()) return true;
    return Confirma(", o banco não registra o boleto de quem está com o cadastro incompleto:\n\n" + clientes +
                    "\n\nA remessa será recusada até que ele seja corrigido. Emitir assim mesmo ?");
}

/// As with a year mistyped in January, or the first slip for a title that is overdue.
bool AceitaVencidosAntesDoRegistro(const std::vector<TBoleto>& boletos, bool naRemessa) {
    const QStringList vencidos = VencidosAntesDoRegistro(boletos, naRemessa);
    if (vencidos.isEmpty()) return true;
    return Confirma(", o vencimento do título " + OsPrimeiros(vencidos) +
                    " é anterior à emissão do boleto, e o banco não registra um boleto assim: ninguém conseguiria "
                    "pagá-lo. Mude antes o vencimento do título e, para cobrar também o atraso, o valor.\n\nContinuar "
                    "mesmo assim ?");
}

/// The client would be handed a slip that the bank refuses, or charges otherwise.
bool AceitaRemetidosDeOutroModo(const std::vector<TBoleto>& boletos) {
    const QStringList remetidos = RemetidosDeOutroModo(boletos);
    if (remetidos.isEmpty()) return true;
    return Confirma(", o boleto já foi remetido com outros dados: " + OsPrimeiros(remetidos) + ".\n\n" +
                    ComoMudarNoBanco + "\n\nContinuar mesmo assim ?");
}

/// The client would be handed a slip that nobody takes.
bool AceitaBaixadosPeloBanco(const std::vector<TBoleto>& boletos) {
    const QStringList baixados = BaixadosPeloBanco(boletos);
    if (baixados.isEmpty()) return true;
    return Confirma(", o banco já deu baixa do boleto " + OsPrimeiros(baixados) +
                    ", e ninguém consegue pagá-lo. Apague o número do título, mude o vencimento e emita outro "
                    "boleto.\n\nContinuar mesmo assim ?");
}

/// As above, but another remittance is all that it takes.
bool AceitaRecusadosPeloBanco(const std::vector<TBoleto>& boletos) {
    const QStringList recusados = RecusadosPeloBanco(boletos);
    if (recusados.isEmpty()) return true;
    return Confirma(", o banco recusou o boleto " + OsPrimeiros(recusados) +
                    ". Se ele não estava registrado, ninguém consegue pagá-lo: faça outra remessa.\n\nEmitir assim "
                    "mesmo ?");
}

}  // namespace

TBoletoBancario::TBoletoBancario() : TForm("Emitir Boleto Bancário", "BoletoBancario") {
    ArqBoleto.SomenteLeitura = true;
    // The rows come from the Tmp connection, the one that GravaBoletos writes to. Reading the
    // table through another would not be sure to find them.
    LeSql(ArqBoleto, SelecaoDeBoletos(), TcDb->Tmp);
    auto* grade = new TGrade(ArqBoleto, {{"documento", "Documento"},
                                         {"cliente", "Cliente", 30},
                                         {"numerodocumento", "Nosso Número", 14},
                                         {"nf", "Nota Fiscal", 10},
                                         {"datadocumento", "Emissão", 10},
                                         {"datavencimento", "Vencimento", 10},
                                         {"valorprevisto", "Valor", 12, MascaraMoeda}});
    grade->SomenteLeitura = grade->LinhaInteira = true;
    auto* pagador = new TMemo(ArqBoleto, "complemento", {.Linhas = 4, .SomenteLeitura = true});
    // NoFocus keeps Tab and clicks out of a text that cannot be edited, so the keyboard goes on to
    // the instructions.
    pagador->setFocusPolicy(Qt::NoFocus);

    Monta({conta_, grade, Linha({{"Pagador", pagador, 1}, {"Instruções para todos os boletos", instrucoes_, 1}}),
           Linha({{saida_, 1}, {"Gravar a remessa para o banco", CkLote, 0}})});
    Rodape()->AdicionaAEsquerda(total_);
    Rodape()->Adiciona("&Impressora", "imprimir", EscolheImpressoraForm, "Escolher a impressora");
    QPushButton* siga = Rodape()->Adiciona("&Siga", "siga", [this] { SigaBoletoClick(); });
    Rodape()->Adiciona("Saída", "saida", [this] { reject(); });
    DefineTamanho(920, 560);

    saida_->DefineIndice(Visualizar);
    // A remittance takes the right to change receivables. Without it the user cannot tick the box,
    // and Siga is left with the printed outputs.
    CkLote->setEnabled(PodeRegistrarBoletos());
    // The choice between viewing, printing and PDF means nothing to a remittance, so it is
    // disabled while the box is ticked.
    CkLote->AoAlterar += [this] { saida_->setEnabled(!CkLote->Marcado()); };
    MostraResumo();
    // Taken once, while the form opens, so that Imprime can tell ExigeInalterados which slips were
    // already altered by then. An empty table is skipped because LeBoletos throws on one, and the
    // form could not open.
    if (!ArqBoleto.Vazio()) segundasVias_ = BoletosAlterados(LeBoletos(ArqBoleto));
    siga->setFocus();
}

void TBoletoBancario::Fechando() {
    // Blank text counts as nothing typed, and text equal to that of the last output has already
    // been used. Anything else makes closing go through ExigeDescarte.
    if (!instrucoes_->Texto().trimmed().isEmpty() && instrucoes_->Texto() != emitidas_) ExigeDescarte();
}

// Runs at opening and again after a remittance: the account's row is read anew each time, so the
// lot number shown follows the one just used.
void TBoletoBancario::MostraResumo() {
    TMoeda total;
    // Each amount is rounded before it is added, as Remete does for its message, so the total is
    // the sum of the rounded slips and not a rounded sum.
    for (const TRegistro& boleto : ArqBoleto) total += boleto["valorprevisto"].Moeda().Arredondada();
    total_->setText(QString("Boletos: %1     Total: %2").arg(ArqBoleto.Total()).arg(Formatada(total)));

    const QString nome = ArqBoleto["clienteconta"].Texto();
    const TLinha conta = LeSql({"select * from conta where recno=?", ArqBoleto["id_conta"].Inteiro()}).Primeira();
    const QString cnab = conta["layoutcnab"].Texto().trimmed();
    const QString remessa =
        cnab.isEmpty() ? "sem layout CNAB" : QString("CNAB %1, próximo lote %2").arg(cnab).arg(ProximoLote(conta));
    QStringList partes{"Conta " + nome, conta["nomebanco"].Texto(), remessa};
    // The firm's and the clients' rates are per day; this one is not, and its caption does not say so.
    if (const TMoeda juros = conta["jurosmora"].Moeda(); juros > 0)
        partes << "juros de " + Formatada(juros) + "% ao mês";
    conta_->setText(partes.join("   ·   "));
}

void TBoletoBancario::SigaBoletoClick() {
    const std::vector<TBoleto> boletos = LeBoletos(ArqBoleto);
    // The chain stops at the first "no", so the user sees no further question after it. These
    // three checks concern both outputs; incomplete registrations and refused slips are left to
    // Imprime.
    if (!AceitaVencidosAntesDoRegistro(boletos, CkLote->Marcado()) || !AceitaRemetidosDeOutroModo(boletos) ||
        !AceitaBaixadosPeloBanco(boletos)) {
        return;
    }
    CkLote->Marcado() ? Remete(boletos) : Imprime(boletos);
}

void TBoletoBancario::Imprime(const std::vector<TBoleto>& boletos) {
    // A slip that the bank refused does not hold up a remittance, since sending it again is the
    // remedy; the question therefore belongs to printing alone.
    if (!AceitaSemRemessa(boletos) || !AceitaRecusadosPeloBanco(boletos)) return;
    QStringList incompletos;
    // The pages are built before the question because building them is what finds the slips whose
    // instructions do not fit. A "no" discards them and puts the cursor back in the instructions.
    TDocumento documento = PaginasDosBoletos(boletos, instrucoes_->Texto(), &incompletos);
    if (!incompletos.isEmpty() && !AceitaIncompletos(incompletos)) return instrucoes_->setFocus();
    // Last, since a colleague may settle one while a question stands.
    ExigeInalterados(boletos, segundasVias_);
    emitidas_ = instrucoes_->Texto();
    if (saida_->Indice() == Imprimir) {
        // The first slip's account can name the whole job, since LeBoletos lets through slips of
        // one account only.
        ImprimeComDialogo(documento, {.Nome = "boleto " + boletos.front().Conta});
    } else if (saida_->Indice() == SalvarPdf) {
        if (GravaComDialogo(documento, FormatoPdf)) Informa(", boletos gravados em PDF !!!");
    } else {
        // The document is moved into the viewer, so nothing after this may use it.
        TPreImprimeNovo(std::move(documento), SaidaPara(boletos), true).Executa();
    }
}

void TBoletoBancario::Remete(const std::vector<TBoleto>& boletos) {
    // The lambda confines the wait cursor to the writing: it is gone before the message below
    // appears, and also when GravaRemessa throws.
    const TRemessaGravada remessa = [&] {
        const TCursorEspera espera;
        return GravaRemessa(boletos, instrucoes_->Texto());
    }();
    // Reached only when GravaRemessa did not throw. After a failure the box stays ticked and the
    // instructions still count as not issued, so Siga can be tried again.
    emitidas_ = instrucoes_->Texto();
    // So that one more Siga does not send the same titles twice.
    CkLote->Marca(false);
    saida_->setEnabled(true);
    const QFileInfo arquivo(remessa.Arquivo);
    TMoeda total;
    for (const TBoleto& boleto : boletos) total += boleto.Valor.Arredondada();
    QString aviso = QString(", remessa do lote %1 gravada.\n\nTítulos: %2, total %3")
                        .arg(remessa.Lote)
                        .arg(boletos.size())
                        .arg(Formatada(total));
    aviso += QString("\nBanco: %1\nConta: %2\nArquivo: %3\nPasta: %4")
                 .arg(remessa.Banco, boletos.front().Conta, arquivo.fileName(), arquivo.path());
    if (!remessa.Recuperadas.isEmpty()) {
        aviso +=
            "\n\nFoi concluída também uma remessa anterior, interrompida quando já tinha o seu lote. Ela pode "
            "trazer os mesmos títulos:\n" +
            remessa.Recuperadas.join('\n');
    }
    const bool abre = Confirma(aviso + "\n\nAbrir a pasta ?");
    MostraResumo();  // not before: whoever gives up this wait would not hear of the remittance
    // The short circuit keeps the folder closed after a "no" and makes the condition true, so only
    // a failed opening raises the error.
    Exige(!abre || AbreArquivoNoDesktop(arquivo.path()), ", não foi possível abrir a pasta !!!");
}

}  // namespace torvic
