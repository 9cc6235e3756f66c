#include "boleto/cnab/numeracao.h"

#include "boleto/texto.h"

namespace torvic::boleto::cnab {
namespace {

/// One file, line by line.
class TConferencia {
public:
    explicit TConferencia(const std::vector<std::string_view>& linhas) : linhas_(linhas) {}

    bool Linhas400() const {
        std::size_t primeiro = 1;
        while (primeiro + 1 < linhas_.size() && Aparado(linhas_[primeiro]).empty()) ++primeiro;
        const bool numerado = primeiro + 1 < linhas_.size() && Numero(primeiro, 395, 6) != 0;
        int anterior = Numero(0, 395, 6);
        for (std::size_t i = primeiro; i < linhas_.size(); ++i) {
            if (Aparado(linhas_[i]).empty()) continue;
            const int numero = Numero(i, 395, 6);
            // The header and the trailer may be the only ones without a number, or with one.
            const bool livre = i + 1 == linhas_.size() && (numero == 0 || !numerado);
            const int esperado = !numerado ? 0 : i == primeiro && anterior == 0 ? numero : anterior + 1;
            if (numero != esperado && !livre) RecusaSequencia(i, numero, esperado);
            anterior = esperado;
        }
        return numerado;
    }

    bool Lotes240() const {
        constexpr int Limite = 100'000;
        int registros = 0, lotes = 0, doLote = 0, esperada = 1;
        bool numerado = false, todos = true;
        for (std::size_t i = 0; i < linhas_.size(); ++i) {
            if (Aparado(linhas_[i]).empty()) continue;
            ++registros;
            ++doLote;
            const std::string_view tipo = Trecho(linhas_[i], 8, 1);
            if (tipo == "1") {
                ++lotes;
                doLote = esperada = 1;
            } else if (tipo == "3") {
                const int numero = Numero(i, 9, 5);
                if (esperada == 1) numerado = numero != 0;
                todos = todos && numerado;
                if (numero != (numerado ? esperada % Limite : 0)) RecusaSequencia(i, numero, numerado ? esperada : 0);
                ++esperada;
            } else if (tipo == "5") {
                ConfereTotal(i, 18, doLote, "registros no lote");
            } else if (tipo == "9") {
                ConfereTotal(i, 18, lotes, "lotes");
                ConfereTotal(i, 24, registros, "registros");
            }
        }
        return todos;
    }

private:
    /// 0 when blank.
    int Numero(std::size_t indice, int posicao, int largura) const {
        const std::string_view bytes = Trecho(linhas_[indice], posicao, largura);
        const std::string_view digitos = bytes.substr(std::min(bytes.find_first_not_of(' '), bytes.size()));
        if (digitos.empty()) return 0;
        if (!TodoDigitos(digitos))
            RecusaLinha(indice, Junta("número ilegível na posição ", ZerosAEsquerda(posicao, 3)));
        return static_cast<int>(ComoInteiro(digitos));
    }

    void ConfereTotal(std::size_t indice, int posicao, int contados, std::string_view deQue) const {
        const int total = Numero(indice, posicao, 6);
        if (total == 0 || total == contados % 1'000'000) return;
        RecusaLinha(indice, Junta("o arquivo diz ter ", std::to_string(total), " ", deQue, ", e tem ",
                                  std::to_string(contados)));
    }

    [[noreturn]] static void RecusaSequencia(std::size_t indice, int numero, int esperada) {
        RecusaLinha(indice, Junta("tem o número ", std::to_string(numero), " em vez de ", std::to_string(esperada),
                                  ", por falta, repetição ou troca de linhas"));
    }

    const std::vector<std::string_view>& linhas_;
};

}  // namespace

void RecusaLinha(std::size_t indice, std::string_view motivo) {
    throw TErro(Junta("Linha ", std::to_string(indice + 1), " do retorno: ", motivo, "; o arquivo está danificado"));
}

bool ConfereNumeracao(const std::vector<std::string_view>& linhas, TLayoutRemessa layout) {
    const TConferencia conferencia(linhas);
    return layout == c400 ? conferencia.Linhas400() : conferencia.Lotes240();
}

}  // namespace torvic::boleto::cnab
