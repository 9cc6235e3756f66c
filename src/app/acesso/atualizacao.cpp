/*
 * Compares the running version with the published one and, when it is older, fetches packages and
 * starts the updater program. `AtualizaVersao` leads: it reads the published version, makes sure
 * that the updater is installed, records both versions and only then calls `Atualiza`. Each
 * package goes through `InstalaPacote`, which checks the signature before unpacking. The program's
 * own package must be in place before the updater starts; the other modules are fetched after
 * that.
 */
#include "app/acesso/atualizacao.h"

#include <QFileInfo>
#include <QScopeGuard>

#include "common/servicos/downloads.h"
#include "common/servicos/servicos.h"
#include "core/arquivos.h"
#include "core/avisos.h"
#include "core/estado/variaveis.h"
#include "core/estado/versao.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"
#include "platform/system/segredo.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

const QString Atualizador = "torvicdesktopatualiza2022";

bool ConectaGoogle(TConexao& google) {
    // `Conecta` returns the error text, and an empty one means connected. Each failure asks the
    // user again, so the loop ends only with a connection or a refusal.
    for (QString erro; !(erro = Conecta(google)).isEmpty();) {
        const bool sim =
            Pergunta({.Texto = "Não estou conseguindo contactar a Google com a informação [" + erro +
                               "] devo continuar tentando ? se optar por (Não) não poderei dar prosseguimento ao "
                               "Sistema da Torvic !!!",
                      .Cor = Cores::Amarelo});
        if (!sim) return false;
    }
    return true;
}

QString VersaoPublicada() {
    TConexao google(BancoDoServico("versoes"));
    if (!ConectaGoogle(google)) return {};
    // Stays empty when the query fails or finds no row, and `AtualizaVersao` then stops without
    // updating.
    QString versao;
    // It is looked for again at the next start.
    SePuder([&] {
        versao = LeSql({"select versao from modulos where nomedownload=?", Variaveis.NomeModulo}, google)
                     .Valor()
                     .Texto()
                     .trimmed();
    });
    return versao;
}

/// Fetches a package with its signature and unpacks it into `pasta`, which is empty or ends in "/".
bool InstalaPacote(const QString& nome, const QString& pasta) {
    // With `nome` "torvicdesktopestoque" and `pasta` "dsk/", the archive becomes
    // `dsk/torvicdesktopestoque.zip`, with its signature beside it under the added ending ".sig".
    const QString origem = "/public/dazeziv/" + nome + ".zip";
    const QString zip = PreparaCaminho(pasta + nome + ".zip");
    const QString assinatura = zip + ".sig";
    // An archive that was not checked is never left where the updater looks.
    auto apagaZip = qScopeGuard([&] { ApagaArquivo(zip); });
    // This guard is not dismissed, so the signature file goes on success as well as on failure.
    const auto apagaAssinatura = qScopeGuard([&] { ApagaArquivo(assinatura); });
    if (!BaixaVarios({{origem, zip}, {origem + ".sig", assinatura}})) return false;
    // Has to stay ahead of both the dismissal and the unpacking below, since returning here is
    // what makes the guard delete the archive.
    if (!AssinaturaConfere(LeArquivo(zip), LeArquivo(assinatura), Servico("downloads/chavepublica"))) {
        AvisaFalha(", a assinatura do arquivo (" + nome + ".zip) não confere, a atualização não será feita !!!");
        return false;
    }
    // From here on the archive stays on disk, whatever `Descompacta` returns.
    apagaZip.dismiss();
    return Descompacta(zip, QFileInfo(zip).path());
}

bool GaranteAtualizador() {
    const QString programa = CaminhoPrograma(Atualizador + ".exe");
    if (QFile::exists(programa)) return true;
    // The older names are removed only when the present updater is absent, just before it is
    // fetched.
    for (const char* antigo : {"torvicdesktopatualiza.zip", "torvicdesktopatualiza.exe"}) {
        ApagaArquivo(CaminhoPrograma(antigo));
    }
    // The empty folder puts the package directly in the program's folder. The execute permission
    // is set only after a successful unpacking.
    return InstalaPacote(Atualizador, {}) && TornaExecutavel(programa);
}

void Atualiza() {
    MostraAlerta("Atualização em andamento aguarde terminar...");
    // Removed first, so that a failed download does not leave an earlier executable in `dsk/`.
    ApagaArquivo(CaminhoPrograma("dsk/" + Variaveis.ChavePrograma + ".exe"));
    if (!InstalaPacote(Variaveis.ChavePrograma, "dsk/")) return;
    // Its first argument is the drive, which paths here do not have.
    if (!IniciaPrograma(CaminhoPrograma(Atualizador + ".exe"), {"", PastaPrograma(), Variaveis.ChavePrograma})) {
        return AvisaFalha(", não consegui iniciar o programa de atualização !!!");
    }
    for (const char* modulo :
         {"estoque", "financeiro", "oficina", "petclinica", "producao", "cobranca", "otica", "sintegra"}) {
        // One failure ends the loop, and the modules later in the list are not fetched in this
        // run.
        if (!InstalaPacote(QString("torvicdesktop") + modulo, "dsk/")) return;
    }
}

}  // namespace

void AtualizaVersao() {
    if (Servico("versoes/endereco").isEmpty() || !DownloadsConfigurados()) return;
    MostraAlerta("Verificando versão nova...", 30);
    Protege([] {
        const QString publicada = VersaoPublicada();
        if (publicada.isEmpty() || !GaranteAtualizador()) return;
        // Both files are written before the comparison, so they are there even when no update
        // follows: the running version in the first, the published one in the second.
        GravaTexto(PreparaCaminho("dsk/versao1.txt"), Variaveis.VersaoSistema);
        GravaTexto(PreparaCaminho("dsk/versao2.txt"), publicada);
        if (VersaoParaNumero(Variaveis.VersaoSistema) < VersaoParaNumero(publicada)) return Atualiza();
        MostraAlerta("sua versão já é a mais nova !!! Não será necessário atualizar.", 5);
    });
    // The returns above leave only the lambda, so this line still runs after them.
    MostraAlerta({});
}

}  // namespace torvic
