// Feeds damaged return files of every bank and layout to the readers. Any bytes must give titles or a TErro; another
// exception, or a report of the sanitizers, ends the run. Build it with the "sanitize" preset.
//
//     tool_boleto_fuzz [rounds per bank and layout] [seed]

#include <iostream>
#include <random>

#include "support/financeiro/retorno_bancario.h"

namespace torvic::boleto {
namespace {

class TEstragador {
public:
    explicit TEstragador(std::uint64_t semente) : acaso_(semente) {}

    std::size_t Ate(std::size_t limite) { return acaso_() % limite; }

    std::string Estragado(std::string bytes) {
        for (std::size_t vezes = 1 + Ate(12); vezes > 0 && !bytes.empty(); --vezes) Estraga(bytes);
        return bytes;
    }

private:
    /// Mostly what the readers tell apart, sometimes any byte.
    char Byte() {
        constexpr std::string_view comuns = "00112345678999  -+ATUWY\r\n\x1A\xE7";
        return Ate(4) > 0 ? comuns[Ate(comuns.size())] : static_cast<char>(Ate(256));
    }

    void Estraga(std::string& bytes) {
        const std::size_t posicao = Ate(bytes.size());
        const std::size_t fimDaLinha = std::min(bytes.find('\r', posicao), bytes.size());
        const std::size_t quantos = std::min(1 + Ate(30), fimDaLinha - posicao);
        switch (Ate(16)) {
            case 0: bytes.erase(posicao, fimDaLinha - posicao); break;
            case 1: bytes.erase(posicao, Ate(900)); break;
            case 2: bytes.insert(posicao, bytes.substr(Ate(bytes.size()), Ate(900))); break;
            case 3:
            case 4:
            case 5: bytes.replace(posicao, quantos, quantos, Byte()); break;
            default: std::generate_n(bytes.begin() + posicao, quantos, [this] { return Byte(); });
        }
    }

    std::mt19937_64 acaso_;
};

/// Whether the file was read. Also asks each title what the collection desk will.
bool Le(const TContaDeTeste& conta, const std::string& bytes, bool leCedente) try {
    TMotorDeTeste motor(conta);
    motor.LeCedenteRetorno = leCedente;
    motor.LerRetorno(bytes);
    for (const TTitulo& titulo : motor.ListadeBoletos) {
        titulo.NumeroEmitido();
        titulo.OcorrenciaOriginal.Descricao();
        titulo.OcorrenciaOriginal.EhPagamento();
    }
    return true;
} catch (const TErro&) {
    return false;
}

void Roda(std::int64_t rodadas, std::uint64_t semente) {
    TEstragador estragador(semente);
    for (const TFormatoDeRetorno& formato : FormatosDeRetorno) {
        const TContaDeTeste& conta = ContaDeTeste(formato.Banco);
        std::int64_t lidos = 0;
        for (std::int64_t i = 0; i < rodadas; ++i) {
            const TPagamentoDeTeste qualquer{.NossoNumero = "2", .Ocorrencia = ZerosAEsquerda(estragador.Ate(100), 2)};
            const std::string bytes = MontaRetorno(conta, formato.Layout, {{"1"}, qualquer});
            lidos += Le(conta, estragador.Estragado(bytes), i % 2 == 0);
        }
        std::cout << TMotorDeTeste(conta).Banco->Nome << (formato.Layout == c400 ? " 400: " : " 240: ") << lidos
                  << " read, " << rodadas - lidos << " refused" << std::endl;
    }
}

}  // namespace
}  // namespace torvic::boleto

int main(int argc, char** argv) {
    using torvic::boleto::ComoInteiro;
    torvic::boleto::Roda(argc > 1 ? ComoInteiro(argv[1]) : 10'000, argc > 2 ? ComoInteiro(argv[2]) : 1);
}
