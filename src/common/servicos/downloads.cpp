/*
 * Fetches files from the FTP account in the settings, unpacks the archives among them and opens
 * the help. Downloads shown to the user end in `Baixa`, which turns exceptions into one of three
 * results; the public functions reduce that to a bool. `BaixaSeMudou` takes a path of its own,
 * with a short limit and pauses that last as long as the process, so that a silent check does not
 * hold up the work. Without a server address nothing here tries to connect.
 */
#include "common/servicos/downloads.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>

#include "base/erro.h"
#include "common/servicos/internet.h"
#include "common/servicos/servicos.h"
#include "core/arquivos.h"
#include "core/ftp/ftp.h"
#include "core/ftp/transferir.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/system/processo.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

using namespace std::chrono_literals;

namespace {

// Counted from the start of a query for the same file, whatever came of it, and from the failure
// when the server could not be reached.
constexpr auto EntreConsultas = 10min;

bool TemArquivo(const QString& relativo) {
    return QFile::exists(CaminhoPrograma(relativo));
}

TContaFtp ContaDoFabricante(const QString& pasta = {}) {
    return {Servico("downloads/endereco"), pasta, Servico("downloads/usuario"), Servico("downloads/senha")};
}

// `SemServidor` is kept apart from `Falhou` so that a loop over several archives can stop at once
// instead of failing again at each of them.
enum class TBaixa { Completa, Falhou, SemServidor };

// Without an address it returns before any window or message. Files fetched before a failure stay
// where they are; the ones after it are not asked for.
TBaixa Baixa(const std::vector<TDownload>& arquivos, TExibicao exibicao) {
    if (!DownloadsConfigurados()) return TBaixa::Falhou;
    // Declared outside the `try` because it is also the index of the file that failed: when the
    // second of three fails it is 1, and the message below names `arquivos[1]`. A failure while
    // the window is being set up names the first.
    size_t baixados = 0;
    TBaixa falha = TBaixa::Falhou;
    try {
        TTransferir janela(ContaDoFabricante(), exibicao);
        janela.DefineEtapas(static_cast<int>(arquivos.size()));
        for (; baixados < arquivos.size(); ++baixados) {
            janela.Recebe(arquivos[baixados].Origem, arquivos[baixados].Destino);
        }
        return TBaixa::Completa;
    } catch (const TErroSemConexao&) {
        falha = TBaixa::SemServidor;
    } catch (const TErro&) {
        // Every cause gets the same explanation; the log has the true one.
    } catch (const TAborto&) {
        // Still `Falhou` here, and without a message. `InstalaImagens` therefore goes on to the
        // next pack after one is given up.
        return falha;  // the user gave up the download, not the login or command that wanted it
    }
    AvisaFalhaDownload(QFileInfo(arquivos[baixados].Destino).fileName());
    return falha;
}

/// False when the server is away: one message says so for all that it would be asked for.
bool InstalaImagens() {
    // The first name is both folder and archive on the server, the second is the word shown to the
    // user. "lumeira" is fetched from "/public/btn/lumeira/lumeira.zip" and unpacked into
    // "btn/lumeira", beside the archive.
    constexpr std::pair<const char*, const char*> pacotes[] = {
        {"caixa", "caixa"},         {"lumeira", "financeiro"}, {"boletologo", "boleto"},   {"erp", "Erp"},
        {"frentedecaixa", "caixa"}, {"padaria", "bakery"},     {"relatorio", "relatório"}, {"torvic", "torvic"}};
    TTrabalhoLongo trabalho("Instalando imagens");
    for (const auto& [pacote, titulo] : pacotes) {
        trabalho.Etapa(QString("Instalando imagens ") + titulo);
        const QString relativo = QString("btn/%1/%1.zip").arg(pacote);
        const QString zip = PreparaCaminho(relativo);
        const TBaixa baixa = Baixa({{"/public/" + relativo, zip}}, TExibicao::Oculta);
        if (baixa == TBaixa::Completa) Descompacta(zip, QFileInfo(zip).path());
        // The archive goes whether or not it was fetched and unpacked. Nothing looks for it later:
        // `VerificaArquivosApoio` tests for a picture that came out of it.
        ApagaArquivo(zip);
        if (baixa == TBaixa::SemServidor) return false;
    }
    return true;
}

// Unlike the picture packs, the archive stays in the program folder after it is unpacked.
void InstalaImpressoes() {
    const QString zip = CaminhoPrograma("fr3.zip");
    if (BaixaArquivo("/public/basearq/fr3.zip", zip)) Descompacta(zip, CaminhoPrograma("fastreport"));
}

}  // namespace

// The address alone decides. User and password may be blank without turning the downloads off.
bool DownloadsConfigurados() {
    return !Servico("downloads/endereco").isEmpty();
}

void AvisaFalha(const QString& texto) {
    Mensagem({.Texto = texto, .Tipo = TTipoMensagem::Stop, .Cor = Cores::Vermelho});
}

// `Baixa` leaves before this point when there is no address, so the first branch serves callers
// that come here directly.
void AvisaFalhaDownload(const QString& arquivo) {
    if (!DownloadsConfigurados()) {
        return AvisaFalha(", (" + arquivo +
                          ") não está instalado, e não há de onde baixar: falta o endereço do servidor " +
                          "em [downloads], no arquivo " + CaminhoPrograma(ArquivoServicos) + " !!!");
    }
    AvisaFalha(", não consegui baixar da internet (" + arquivo +
               ") isso pode ter 4 motivos prováveis.\n"
               " 1 - o arquivo pode não estar presente na área de FTP da Torvic (pouco provável).\n"
               " 2 - existe algum bloqueio na sua rede para download de arquivos.\n"
               " 3 - Pode ser bloqueio no seu antivírus nesse caso deve-se dar acesso configurando o antivírus.\n"
               " 4 - Pode ser algum bloqueio no seu provedor de internet, entre em contato com seu técnico de TI para "
               "que ele faça os devidos ajustes junto ao seu provedor.\n"
               " Tente de novo e se não funcionar e todas as possibilidades sugeridas também não então entre em "
               "contato com a Torvic que ajudará na solução do problema.");
}

bool BaixaVarios(const std::vector<TDownload>& arquivos, TExibicao exibicao) {
    return Baixa(arquivos, exibicao) == TBaixa::Completa;
}

bool BaixaArquivo(const QString& origem, const QString& destino) {
    return BaixaVarios({{origem, destino}});
}

// An empty result has several meanings: the file is current, it is absent, the server failed, or a
// pause has not run out. Callers cannot tell these apart and should keep the file that they have.
std::optional<TArquivoRemoto> BaixaSeMudou(const QString& origem, const QDateTime& desde) {
    // Each file has its own pause; the one without a name is that of a server that is away.
    static QHash<QString, QDeadlineTimer> pausas;
    // A name not yet in the table gives a default timer, which counts as expired, so the first
    // query for a file goes through.
    if (!DownloadsConfigurados() || !pausas.value({}).hasExpired() || !pausas.value(origem).hasExpired()) return {};
    // Set before the query, so that a failed one counts too. A file asked for at 10:00 gives
    // nothing at 10:05 and is asked for again from 10:10.
    pausas[origem].setRemainingTime(EntreConsultas);
    TTrabalhoLongo trabalho("Procurando uma versão nova de " + QFileInfo(origem).fileName());
    TClienteFtp cliente(ContaDoFabricante());
    cliente.LimiteSegundos = 5;
    cliente.Progresso = trabalho.Andamento();
    try {
        return cliente.RecebeSeMudou(origem, desde);
    } catch (const TErroSemConexao&) {
        pausas[{}].setRemainingTime(EntreConsultas);
    } catch (const TErro&) {
        // Most files are not on the server.
    } catch (const TAborto&) {
        // Giving up one search silences the searches for other files as well, as if the server
        // were away; otherwise the next file would make the user wait again.
        pausas[{}].setRemainingTime(EntreConsultas);
    }
    return {};
}

bool EnviaFtp(const QString& arquivoLocal, const QString& pastaRemota) {
    return DownloadsConfigurados() && EnviaFtpGeral(ContaDoFabricante(pastaRemota), arquivoLocal);
}

// `TErro` is explained here and becomes false, but `TAborto` passes through to the caller, which
// has to decide what giving up means.
bool Descompacta(const QString& zip, const QString& destino, const QString& somente) {
    const QString nome = QFileInfo(zip).fileName();
    try {
        const TTrabalhoLongo trabalho("Descomprimindo " + nome, TTrabalhoLongo::Inteiro);
        QDir().mkpath(destino);
        // The function gives the name under which an entry is written, and an empty one leaves the
        // entry out. "Logo.BMP" becomes "logo.bmp", the form in which `VerificaArquivosApoio`
        // looks for files where case matters.
        ExtraiZip(zip, destino, [&](const QString& entrada) {
            TTrabalhoLongo::Respira();
            return somente.isEmpty() || Iguais(entrada, somente) ? entrada.toLower() : QString();
        });
        return true;
    } catch (const TErro& erro) {
        AvisaFalha(
            ", não consegui descompactar o arquivo (" + nome + ") a mensagem original reportada pelo sistem a é \n(" +
            erro.what() +
            ")\n Isso pode ter 3 motivos prováveis.\n"
            " 1 - o arquivo pode estar corrompido na internet, se for isso comunique a Torvic para que irá "
            "atualizar o arquivo.\n"
            " 2 - o arquivo foi baixado porém não de forma completa devido a algum problema durante o download, "
            "nesse caso repita a operação e veja se resolveu se não funcionar entre em contato com a Torvic que "
            "verificará o que está realmente acontecendo e solucionará o problema.\n"
            " 3 - o componente de descompactação pode estar desatualizado para isso basta repetir a operação que "
            "o sistema fará a atualização do componente na sua próxima tentativa.");
        return false;
    }
}

// One picture stands for the whole set of packs, and two templates for the set of reports;
// deleting one of these brings its set back at the next call. The disk is looked at before
// `InternetAtiva`, which may put a question to the user and is not needed when the files are
// there.
void VerificaArquivosApoio() {
    if (!DownloadsConfigurados()) return;
    if (!TemArquivo("btn/lumeira/comissaopagarrateio1.bmp") && InternetAtiva()) {
        try {
            // The templates come from the same server, so they are not tried when it is away.
            if (!InstalaImagens()) return;
        } catch (const TAborto&) {
            // The user gave up the pictures, not the login.
        }
    }
    const bool temModelos =
        TemArquivo("fastreport/centroresultadoanalitica.fr3") && TemArquivo("fastreport/listagemdecustosstoque27.fr3");
    if (!temModelos && InternetAtiva()) InstalaImpressoes();
}

// The default keeps just its file name, because "help/" is put in front again below. A name
// without a dot gets the extension: "fiscal" becomes "help/fiscal.chm". The result of the download
// is not looked at; opening the file decides what is returned.
bool AbreAjuda(const QString& topico, const QString& arquivo) {
    QString nome = arquivo.isEmpty() ? QFileInfo(ArquivoDeAjuda).fileName() : arquivo;
    if (!nome.contains('.')) nome += ".chm";
    const QString caminho = PreparaCaminho("help/" + nome);
    if (!QFile::exists(caminho)) BaixaArquivo("/public/basearq/help/" + nome, caminho);
    return AbreArquivoNoDesktop(caminho, topico);
}

}  // namespace torvic
