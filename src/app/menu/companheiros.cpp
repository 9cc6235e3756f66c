/*
 * Starts another program from the program folder, and first downloads and unpacks its archive when
 * it is not there. Each start deletes the archive left by an earlier one and then looks for the
 * program. If that is missing, the zip is downloaded, its SHA-256 is compared with the one in the
 * settings, and only a match is unpacked. A failure at one step returns false and skips the rest.
 */
#include "app/menu/companheiros.h"

#include <QCryptographicHash>
#include <QFile>

#include "common/servicos/downloads.h"
#include "common/servicos/servicos.h"
#include "core/arquivos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"

namespace torvic {
namespace {

bool Instala(const QString& arquivo, TAvisosProprios avisos) {
    const QString zip = CaminhoPrograma(arquivo);
    // An entry without hexadecimal digits decodes to no bytes and is treated as missing, before
    // anything is downloaded.
    const QByteArray soma = QByteArray::fromHex(Servico("programas/" + arquivo).toLatin1());
    if (!DownloadsConfigurados()) {
        AvisaFalhaDownload(arquivo);
        return false;
    }
    if (soma.isEmpty()) {
        AvisaFalha(", (" + arquivo + ") não foi baixado: falta o SHA-256 dele em [programas], no arquivo " +
                   CaminhoPrograma(ArquivoServicos) + " !!!");
        return false;
    }
    if (!BaixaArquivo("/public/dazeziv/" + arquivo, zip)) {
        // The parameter avisos governs only this message and the one about unpacking; missing
        // settings and a wrong checksum are reported whatever its value.
        if (avisos == TAvisosProprios::Todos) AvisaFalhaDownload(arquivo);
        return false;
    }
    if (QCryptographicHash::hash(LeArquivo(zip), QCryptographicHash::Sha256) != soma) {
        // Deleted at once, so that the rejected archive does not stay in the program folder.
        ApagaArquivo(zip);
        AvisaFalha(", o arquivo baixado (" + arquivo + ") não confere com o que foi publicado e foi descartado !!!");
        return false;
    }
    if (Descompacta(zip, PastaPrograma())) return true;
    if (avisos != TAvisosProprios::Nenhum) {
        AvisaFalha(", não consegui descompactar o arquivo (" + arquivo +
                   ") isso pode ter 2 motivos prováveis.\n"
                   " 1 - o arquivo pode estar corrompido na internet, se for isso comunique a Torvic para que ela "
                   "atualize o arquivo.\n"
                   " 2 - o arquivo foi baixado porém não de forma completa devido a algum problema durante o download, "
                   "nesse caso repita a operação e veja se resolveu se não funcionar entre em contato com a Torvic que "
                   "verificará o que está realmente acontecendo e solucionará o problema.");
    }
    return false;
}

}  // namespace

bool IniciaCompanheiro(const QString& membro, TAvisosProprios avisos) {
    const QString nome = "torvicdesktop" + membro;
    const QString programa = CaminhoPrograma(nome + ".exe");
    ApagaArquivo(CaminhoPrograma(nome + ".zip"));
    if (!QFile::exists(programa)) {
        if (!Instala(nome + ".zip", avisos)) return false;
        // Done only after an install; a program found in place is started with the permissions it
        // has.
        TornaExecutavel(programa);
    }
    if (IniciaPrograma(programa)) return true;
    AvisaFalha(", não consegui iniciar o programa (" + nome + ".exe) !!!");
    return false;
}

}  // namespace torvic
