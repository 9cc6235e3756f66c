/*
 * Times the start of the real program as a separate process, and the login inside this process. A
 * first start gets an empty folder in each pass, while later starts share a folder that one
 * untimed start has already filled. Both hand their own clock readings to the library, because
 * stopping the program must not count.
 */
#include <benchmark/benchmark.h>

#include <QProcess>
#include <QTemporaryDir>

#include "app/programa_de_teste.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

/// Times the real executable from its start to the login, for which it writes the logo files.
void AteOLogin(benchmark::State& estado, const QTemporaryDir& pasta, bool mede) {
    const QString logo = pasta.filePath("btn/boletologo/logoboleto.bmp");
    // The file's return is the signal that the login was reached. A logo left by the start before
    // would end the wait at once.
    QFile::remove(logo);
    QElapsedTimer tempo;
    tempo.start();
    QProcess programa;
    programa.start(QCoreApplication::applicationDirPath() + "/torvic", {"--pasta", pasta.path()});
    if (!EsperaAte([&] { return QFile::exists(logo); }, 120000)) estado.SkipWithError("the login never came");
    // The library expects seconds: 2,500 ms becomes 2.5.
    if (mede) estado.SetIterationTime(static_cast<double>(tempo.elapsed()) / 1000);
    programa.terminate();
    programa.waitForFinished();
}

void FirstStart(benchmark::State& estado) {
    // The temporary folder lives until AteOLogin returns, so it is deleted only after the wait for
    // the program to end.
    for (auto _ : estado) AteOLogin(estado, QTemporaryDir(), true);
}
BENCHMARK(FirstStart)->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

void LaterStart(benchmark::State& estado) {
    const QTemporaryDir pasta;
    AteOLogin(estado, pasta, false);
    for (auto _ : estado) AteOLogin(estado, pasta, true);
}
BENCHMARK(LaterStart)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

double MegabytesResidentes() {
    // The kernel gives the figure in kB: a line with 204800 kB yields 200.
    return QString(LeArquivo("/proc/self/status")).section("VmRSS:", 1).simplified().section(' ', 0, 0).toDouble() /
           1024;
}

struct TPrograma : TTesteDoPrograma {
    void TestBody() override {}

    void Mede(benchmark::State& estado) {
        AbreComoAna();
        for (auto _ : estado) {
            estado.PauseTiming();
            TrocaUsuario();
            // Destroys what the logout left to deleteLater while the clock is paused; otherwise
            // the next login would pay for it.
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            estado.ResumeTiming();
            Entra("ANA", "123");
            AtualizaTela();
        }
        estado.counters["MB"] = MegabytesResidentes();
    }
};

void LoginToMenu(benchmark::State& estado) {
    TPrograma().Mede(estado);
}
BENCHMARK(LoginToMenu)->UseRealTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace torvic
