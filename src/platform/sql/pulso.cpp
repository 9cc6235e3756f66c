#include "platform/sql/pulso.h"

#include <condition_variable>
#include <mutex>

#include "platform/sql/conexao.h"

namespace torvic {

using namespace std::chrono_literals;

namespace {
/// Of this thread's pulse.
thread_local const std::stop_token* fimDoPulso;
thread_local int olhadas;

/// True some seconds after the end: a server that hangs must not hold whoever is done.
bool EsperouDemais() {
    constexpr int Olhadas = 100;
    return fimDoPulso->stop_requested() && ++olhadas > Olhadas;
}
}  // namespace

TPulso::TPulso(TConexao& conexao)
    : thread_([&conexao](const std::stop_token& fim) {
          fimDoPulso = &fim;
          TConexao::EnquantoEspera = EsperouDemais;
          std::mutex mutex;
          std::condition_variable_any espera;
          std::unique_lock vez(mutex);
          try {
              while (!espera.wait_for(vez, fim, 2s, [&] { return fim.stop_requested(); })) conexao.Executa("do 0");
          } catch (const TErroSql&) {
              // The next statement of the transaction meets the same failure, and tells it.
          }
      }) {}

}  // namespace torvic
