/*
 * Drives periodic tasks through a real event loop and checks what they do when the server is
 * absent, mute or given up. The fixture's 1 ms task merely counts its turns, so a count that
 * stands still or grows tells whether turns were held back. Connection parameters, the length of
 * the wait and the request to quit are global state that the tests change and the destructor or
 * the next fixture sets right.
 */
#include "db/periodicas.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QScopeGuard>
#include <thread>

#include "db/acesso/comandos.h"
#include "db/encerramento.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/banco.h"
#include "support/robo.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

/// Any wait for the server would outlast the test, and any question fails it.
class Periodicas : public testing::Test {
protected:
    Periodicas() {
        ConectaBancoDeTeste();
        TcDb->EsperaPeloServidor = 24h;
    }
    // The request to quit is withdrawn before connecting, as it would end a wait for the server,
    // here and in the next test.
    ~Periodicas() override {
        SaidaPedida = false;
        ConectaBancoDeTeste();
    }

    static void DesligaServidor() { TcDb->Rede.Parametros.Socket = "/nonexistent"; }

    /// Lets a 1 ms task have many turns.
    static void PassaTempo() {
        QEventLoop laco;
        QTimer::singleShot(30, &laco, &QEventLoop::quit);
        laco.exec();
    }

    int vezes = 0;
    // Declared after the counter, so that it is destroyed before the number its turns increment.
    TTarefaPeriodica tarefa{1ms, [this] { ++vezes; }};
};

TEST_F(Periodicas, TurnsDoNotNestAndAllStopTogether) {
    {
        const TTrabalhoLongo trabalho("Arquivando");
        ExecutaVez([] { ADD_FAILURE() << "a turn in the middle of long work"; });
    }
    bool terminou = false;
    std::optional<TTarefaPeriodica> outra;
    outra.emplace(1ms, [&] {
        const int antes = vezes;
        PassaTempo();
        EXPECT_EQ(vezes, antes);
        // What is deferred runs once the turn is over, when the other task must tick again. The
        // count is captured by copy because the turn's local variable is gone by then.
        DepoisDaVez([&, antes] {
            EXPECT_TRUE(EsperaAte([&] { return vezes > antes; }));
            ParaTimers();
            outra.reset();
            terminou = true;
        });
    });
    tarefa.Liga();
    outra->Liga();
    ASSERT_TRUE(EsperaAte([&] { return terminou; }));
    EXPECT_FALSE(tarefa.Ligada());
}

TEST_F(Periodicas, AnAbsentServerCostsOnlyTheTurnAndOtherFailuresAreLogged) {
    const TParametrosConexao ligado = TcDb->Rede.Parametros;
    // The deferred step is registered before the write that fails. The count of 0 further down
    // therefore proves two things: the task had no completed turn, and a turn cut short drops what
    // it had deferred.
    ExecutaVez([&] {
        DepoisDaVez([&] { ++vezes; });
        DesligaServidor();
        GravaSql("do 1");
    });
    tarefa.Liga();
    PassaTempo();
    EXPECT_EQ(vezes, 0);

    TcDb->Rede.Parametros = ligado;
    EXPECT_TRUE(EsperaAte([&] { return vezes > 0; }));
    ExecutaVez([] { throw TErro("quebrou"); });
    EXPECT_THAT(LinhasDoLog("Tarefa periódica").join(' ').toStdString(), testing::HasSubstr("quebrou"));
}

TEST_F(Periodicas, AServerThatSaysNothingDoesNotHoldTheWindow) {
    const int mudo = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    const auto fecha = qScopeGuard([&] { close(mudo); });
    // The port is left at zero for the system to choose a free one, which getsockname then reads
    // back.
    sockaddr_in endereco{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* generico = reinterpret_cast<sockaddr*>(&endereco);
    socklen_t tamanho = sizeof endereco;
    ASSERT_TRUE(bind(mudo, generico, tamanho) == 0 && listen(mudo, 1) == 0 &&
                getsockname(mudo, generico, &tamanho) == 0);
    TcDb->Rede.Parametros = {.Host = "127.0.0.1", .Porta = ntohs(endereco.sin_port), .SegundosParaConectar = 30};

    tarefa.Liga();
    int chamada = -1;
    // The first half of the condition keeps an accepted descriptor from being overwritten by
    // another accept.
    ASSERT_TRUE(EsperaAte([&] { return chamada >= 0 || (chamada = accept(mudo, nullptr, nullptr)) >= 0; }));
    char byte;
    // With nothing to read, -1 means that the caller is still connected and waiting for a
    // greeting; 0 would mean that it had closed.
    EXPECT_EQ(recv(chamada, &byte, 1, MSG_DONTWAIT), -1) << "events were handled only after the caller had hung up";
    close(chamada);
    PassaTempo();
    EXPECT_EQ(vezes, 0);
}

TEST_F(Periodicas, WhoeverGaveTheServerUpIsNotMadeToWaitForItAgain) {
    DesligaServidor();
    TRobo robo;
    // With 0h the question comes at once and is answered no. With 24h the call can return in time
    // only if that refusal spares the wait.
    for (const std::chrono::hours espera : {0h, 24h}) {
        TcDb->EsperaPeloServidor = espera;
        robo.Nao("Devo continuar tentando");
        EXPECT_FALSE(RetomaConexao(TcDb->Rede, "P"));
    }
}

TEST_F(Periodicas, ARequestToQuitEndsTheWaitForTheServer) {
    DesligaServidor();
    const std::jthread sinal([] {
        std::this_thread::sleep_for(50ms);
        SaidaPedida = true;
    });
    EXPECT_FALSE(RetomaConexao(TcDb->Rede, "P"));
}

}  // namespace
}  // namespace torvic
