/*
 * Runs FTP transfers under a progress window and turns their errors into messages. Sending and
 * receiving first check that the account is complete, then pass the actual operation as a function
 * to a common wrapper, which catches `TErro` and answers true or false. Callers that want the
 * exception itself use `TransfereComProgresso` directly.
 */
#include "core/ftp.h"

#include <QFileInfo>

#include "core/mensagem.h"
#include "platform/widgets/trabalho_longo.h"

namespace torvic {
namespace {

bool ContaCompleta(const TContaFtp& conta) {
    // The values are references into `conta`, so the table must not outlive it.
    const std::pair<const QString&, QString> partes[] = {
        {conta.Endereco, "o endereço"}, {conta.Pasta, "a pasta"}, {conta.Usuario, "o login"}, {conta.Senha, "a senha"}};
    bool completa = true;
    for (const auto& [valor, nome] : partes) {
        // The loop goes on after a gap, so that one attempt names all the missing parts.
        if (!valor.isEmpty()) continue;
        completa = false;
        Adverte(", defina primeiro na configuração de FTP na aba brisal qual " + nome +
                " na web para armazenar os arquivos !!!");
    }
    return completa;
}

bool Transfere(const TContaFtp& conta, const QString& titulo, const QString& operacao,
               const std::function<void(TClienteFtp&)>& transfere) {
    try {
        // An exception skips the `return true`, and it destroys the client and the progress window
        // before the message is shown. Errors of types other than `TErro` pass through.
        TransfereComProgresso(conta, titulo, transfere);
        return true;
    } catch (const TErro& erro) {
        Adverte("(" + operacao + ") " + erro.what());
        return false;
    }
}

}  // namespace

void TransfereComProgresso(const TContaFtp& conta, const QString& titulo,
                           const std::function<void(TClienteFtp&)>& transfere) {
    // Declared before the client, so it is destroyed after it: the client's progress callback
    // comes from this object.
    TTrabalhoLongo trabalho(titulo);
    TClienteFtp cliente(conta);
    cliente.Progresso = trabalho.Andamento();
    transfere(cliente);
}

bool EnviaFtpGeral(const TContaFtp& conta, const QString& arquivoLocal) {
    const QString nome = QFileInfo(arquivoLocal).fileName();
    // && stops at an incomplete account, so no connection is tried.
    return ContaCompleta(conta) && Transfere(conta, "Enviando " + nome, "InternetEnviarGeral",
                                             [&](TClienteFtp& ftp) { ftp.Envia(arquivoLocal, nome); });
}

bool RecebeFtpGeral(const TContaFtp& conta, const QString& arquivoLocal) {
    const QString nome = QFileInfo(arquivoLocal).fileName();
    return ContaCompleta(conta) && Transfere(conta, "Recebendo " + nome, "InternetReceberGeral",
                                             [&](TClienteFtp& ftp) { ftp.Recebe(nome, arquivoLocal); });
}

bool RemoveFtpGeral(const TContaFtp& conta, const QString& nome) {
    // The account is not checked here; a gap in it shows only as a failure of the transfer.
    return Transfere(conta, "Removendo " + nome, "InternetRemoverGeral", [&](TClienteFtp& ftp) { ftp.Remove(nome); });
}

}  // namespace torvic
