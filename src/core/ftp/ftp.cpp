/*
 * Sends, receives, removes and lists files through a `TTransferir` made anew for each operation.
 * Every operation goes to one wrapper as a function; it shows the error and answers false, so
 * callers need no handler for `TErro`. Sending, receiving and listing first demand a complete
 * account.
 */
#include "core/ftp/ftp.h"

#include <QFileInfo>

#include "core/ftp/transferir.h"
#include "core/mensagem.h"
#include "core/navegacao.h"

namespace torvic {
namespace {

bool ContaCompleta(const TContaFtp& conta) {
    const std::pair<const QString&, QString> partes[] = {
        {conta.Endereco, "o endereço"}, {conta.Pasta, "a pasta"}, {conta.Usuario, "o login"}, {conta.Senha, "a senha"}};
    // Gathered over the whole loop instead of returned at the first gap, so each empty part gets
    // its own message.
    bool completa = true;
    for (const auto& [valor, nome] : partes) {
        if (!valor.isEmpty()) continue;
        completa = false;
        Adverte(", defina primeiro na configuração de FTP na aba brisal qual " + nome +
                " na web para armazenar os arquivos !!!");
    }
    return completa;
}

bool Transfere(const TContaFtp& conta, const QString& operacao, const std::function<void(TTransferir&)>& transfere) {
    // Handlers are tried in order: a `TErroSemConexao` gets its own message only while no earlier
    // handler can take it.
    try {
        // Belongs to the try block, so it is gone before any message appears and nothing of it is
        // shared between operations.
        TTransferir janela(conta);
        transfere(janela);
        return true;
    } catch (const TErroSemConexao&) {
        // The internet is tested only now, since a server on the firm's own network needs none.
        Adverte(Navegacao.SemInternet() ? ", você não está conectado a internet !!!"
                                        : "(" + operacao + ") não foi possível conectar " + conta.Endereco + " !!!");
    } catch (const TErro& erro) {
        Adverte("(" + operacao + ") " + erro.what());
    }
    // Reached only after one of the handlers has shown its message.
    return false;
}

}  // namespace

bool EnviaFtpGeral(const TContaFtp& conta, const QString& arquivoLocal) {
    const QString nome = QFileInfo(arquivoLocal).fileName();
    // The remote name is the last part of the local path, so folders on this computer do not reach
    // the server.
    return ContaCompleta(conta) &&
           Transfere(conta, "InternetEnviarGeral", [&](TTransferir& ftp) { ftp.Envia(arquivoLocal, nome); });
}

bool RecebeFtpGeral(const TContaFtp& conta, const QString& arquivoLocal) {
    const QString nome = QFileInfo(arquivoLocal).fileName();
    return ContaCompleta(conta) &&
           Transfere(conta, "InternetReceberGeral", [&](TTransferir& ftp) { ftp.Recebe(nome, arquivoLocal); });
}

bool RemoveFtpGeral(const TContaFtp& conta, const QString& nome) {
    // Goes straight to the transfer, without asking for missing parts of the account.
    return Transfere(conta, "InternetRemoverGeral", [&](TTransferir& ftp) { ftp.Remove(nome); });
}

std::optional<QStringList> ListaFtpGeral(const TContaFtp& conta) {
    std::optional<QStringList> nomes;
    // `nomes` is set only when the listing returns. It stays without a value after an incomplete
    // account or a failure, which callers must tell apart from an empty list; that is why the
    // wrapper's answer is not needed.
    if (ContaCompleta(conta)) Transfere(conta, "InternetListarGeral", [&](TTransferir& ftp) { nomes = ftp.Lista(); });
    return nomes;
}

}  // namespace torvic
