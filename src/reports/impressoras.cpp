/*
 * Keeps track of the chosen, the current and the default printer in one shared object, and sends
 * documents to them. Names are looked up in the installed list whenever they are needed, so a
 * printer that has gone gives way to the next candidate. `GuardaImpressoraAtual` does this for the
 * current one, and the paper size, the dialog and printing all go through it.
 */
#include "reports/impressoras.h"

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/log.h"
#include "platform/texto.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/visor/gravacao.h"

namespace torvic {
namespace {

/// The installed spelling of a name; empty when there is no such printer.
QString Instalada(const QString& nome) {
    // Gives back the system's own spelling, not the trimmed one that was compared.
    for (const QString& instalada : Impressoras.Instaladas())
        if (Iguais(Apara(instalada), Apara(nome))) return instalada;
    return {};
}

void MontaLista() {
    Impressoras.NomeImpressora.clear();
    // Keeps the order of the installed names, because the dialog pairs the two lists by position.
    for (const QString& nome : Impressoras.Instaladas()) Impressoras.NomeImpressora.append(Apara(nome).toUpper());
}

}  // namespace

TImpressoras Impressoras;

void CarregaImpressoras() {
    MontaLista();
    LeTamanhoPapel();
}

QString GuardaImpressoraAtual() {
    QString nome = Instalada(Impressoras.NomeImpressoraAtual);
    if (nome.isEmpty()) nome = Instalada(Impressoras.ImpressoraPadrao);
    if (nome.isEmpty()) nome = ImpressoraDoSistema();
    // The name found is stored as well, so a fallback becomes the current printer from here on.
    return Impressoras.NomeImpressoraAtual = nome;
}

QString ImpressoraAtual() {
    return MaiusculaSemAspas(GuardaImpressoraAtual());
}

QSizeF LeTamanhoPapel() {
    // The current printer is settled first, so the paper is never asked of one that is no longer
    // installed.
    const QSizeF papel = PapelDaImpressora(GuardaImpressoraAtual());
    Impressoras.LarguraPapel = papel.width();
    Impressoras.ComprimentoPapel = papel.height();
    return papel;
}

void DefineImpressoraPadrao() {
    if (!Impressoras.ImpressoraEscolhida.isEmpty()) Impressoras.ImpressoraPadrao = Impressoras.ImpressoraEscolhida;
}

void EscolheImpressora(const QString& nome) {
    if (!Apara(nome).isEmpty()) {
        Impressoras.PrintDos.PrinterName = Apara(nome);
        // A name that is not installed empties the choice, and `LeTamanhoPapel` below then settles
        // on the default. A blank name skips this and makes the earlier choice current again.
        Impressoras.ImpressoraEscolhida = Instalada(nome);
    }
    Impressoras.NomeImpressoraAtual = Impressoras.ImpressoraEscolhida;
    LeTamanhoPapel();
}

bool VerificaImpressora(const QString& nome, bool avisar, const QString& contexto) {
    if (nome.isEmpty()) return false;
    if (!Instalada(nome).isEmpty()) return true;
    // These contexts get no message, only the log entry. An empty one is ruled out first, since
    // any text contains the empty string.
    const bool semTela = !contexto.isEmpty() && QString("tablet,terminal,pocket").contains(contexto.toLower());
    if (avisar && !semTela) {
        Mensagem({.Texto = ", a impressora [" + nome +
                           "] não foi encontrada na lista de impressoras disponiveis não será possível "
                           "Imprimir !!!",
                  .Tempo = 5});
    }
    GravaLog(contexto, "Impressora [" + nome + "] não encontrada na relação de impressoras disponiveis para o micro [" +
                           Variaveis.IdentidadeMaquina + "]");
    return false;
}

TFrmEscolherImpressora::TFrmEscolherImpressora() : TForm("Escolher Impressora", "FrmEscolherImpressora") {
    MontaLista();
    NomeImpressora = new TCombo({.Itens = Impressoras.NomeImpressora, .Valores = Impressoras.Instaladas()});
    NomeImpressora->DefineTexto(GuardaImpressoraAtual());
    NomeImpressora->setMinimumWidth(380);
    Monta({{"Defina a impressora", NomeImpressora}});
    Atalho(Qt::Key_Return, Rodape()->Adiciona(
                               "&Siga", "siga", [this] { BtSigaClick(); }, "Executar função"));
    Rodape()->AdicionaSaida("Saída");
}

void TFrmEscolherImpressora::BtSigaClick() {
    EscolheImpressora(NomeImpressora->Texto());
    // Must follow the choice, which it copies. If that came out empty, the default stays as it
    // was.
    DefineImpressoraPadrao();
    accept();
}

void EscolheImpressoraForm() {
    TFrmEscolherImpressora().Executa();
}

bool ImprimePaginas(const TDocumento& documento, TTrabalhoImpressao trabalho) {
    // Filled in on the function's own copy, so the caller's job keeps its empty name and follows
    // the current printer next time.
    if (trabalho.Impressora.isEmpty()) trabalho.Impressora = GuardaImpressoraAtual();
    if (trabalho.Impressora == ImpressoraPdf) return GravaComDialogo(documento, FormatoPdf, trabalho.Paginas);
    TTrabalhoLongo progresso("Imprimindo");
    // `progresso` lives until the function returns, so it is still there while `Envia` reports to
    // it.
    trabalho.Progresso = progresso.Andamento();
    Impressoras.Envia(documento, trabalho);
    return true;
}

}  // namespace torvic
