/*
 * Puts its own mysql_send_query and rename before those of the libraries, so that each call passes
 * through AntesDoPasso first. A test arms one fall; when its step comes, the program, the server
 * or both are killed, or a shell command runs instead. DesarmaQueda then tells whether the step
 * came.
 */
#include "app/falhas/sabotagem.h"

#include <dlfcn.h>
#include <mysql.h>
#include <poll.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <QRegularExpression>
#include <csignal>
#include <mutex>
#include <thread>

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

/// A restore sends statements from two threads.
std::mutex trava;
std::optional<TQueda> armada;
bool caiu = false;
bool atrasados = false;
std::jthread carrasco;

void Mata(TVitima vitima, pid_t servidor) {
    if (vitima != TVitima::Programa) {
        // Opened before the kill, this handle becomes readable when that very process has ended,
        // so poll returns only once the server is gone.
        pollfd fim{.fd = static_cast<int>(syscall(SYS_pidfd_open, servidor, 0)), .events = POLLIN};
        kill(servidor, SIGKILL);
        if (fim.fd >= 0) poll(&fim, 1, -1);
        close(fim.fd);
    }
    if (vitima != TVitima::Servidor) kill(getpid(), SIGKILL);
}

void AntesDoPasso(const QString& passo) {
    if (atrasados) usleep(500);
    const std::scoped_lock sozinho(trava);
    if (!armada || !passo.contains(QRegularExpression(armada->Passo))) return;
    // An empty expression matches any text, so from here on every step counts. With Adiante at 1,
    // the matching step lowers it to 0 and the next step, whatever it is, sets off the fall.
    armada->Passo.clear();
    if (armada->Adiante-- > 0) return;
    const TQueda queda = *std::exchange(armada, {});
    caiu = true;
    if (!queda.Comando.isEmpty()) {
        if (std::system(qPrintable(queda.Comando)) != 0) qFatal("%s failed", qPrintable(queda.Comando));
        return;
    }
    const pid_t servidor = LeLinhas(CaminhoPrograma("mysql/mysql.pid")).value(0).toInt();
    if (servidor <= 0) qFatal("the server has no pid file");
    if (queda.Microssegundos == 0) return Mata(queda.Vitima, servidor);
    carrasco = std::jthread([queda, servidor] {
        std::this_thread::sleep_for(std::chrono::microseconds(queda.Microssegundos));
        Mata(queda.Vitima, servidor);
    });
}

template <typename TFuncao>
TFuncao* DaBiblioteca(TFuncao*, const char* nome) {
    // RTLD_NEXT finds the definition after this program's own; a plain call would come back here
    // for ever.
    return reinterpret_cast<TFuncao*>(dlsym(RTLD_NEXT, nome));
}

}  // namespace

void ArmaQueda(const TQueda& queda) {
    armada = queda;
}

bool DesarmaQueda() {
    // Assigning an empty thread joins the old one, so a delayed kill has struck before this
    // returns.
    carrasco = {};
    armada.reset();
    return std::exchange(caiu, false);
}

void AtrasaPassos() {
    atrasados = true;
}

}  // namespace torvic

extern "C" int mysql_send_query(MYSQL* mysql, const char* comando, unsigned long tamanho) {
    static const auto original = torvic::DaBiblioteca(mysql_send_query, "mysql_send_query");
    // The prefix is taken off so that an expression such as ^update meets the statement itself.
    torvic::AntesDoPasso(QString::fromUtf8(comando, std::min(tamanho, 200UL)).remove("begin not atomic "));
    return original(mysql, comando, tamanho);
}

extern "C" int rename(const char* antigo, const char* novo) noexcept {
    static const auto original = torvic::DaBiblioteca(rename, "rename");
    torvic::AntesDoPasso(QString("file ") + novo);
    return original(antigo, novo);
}
