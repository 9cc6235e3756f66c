/*
 * Damages sound returns in many ways and checks that each is refused or settles the same as
 * before. The fixture builds one return of three payments for a bank and layout and reads it once
 * as the reference. Each test changes a copy of the bytes and gives it to a fresh engine, so a
 * refused file can't affect the next one. Structural damage must be refused, while damage to
 * single bytes goes through `Erro`, which also accepts a right reading.
 */
#include <cstdlib>
#include <tuple>

#include "boleto/apoio.h"

// A damaged return is refused or read right. Each test takes a sample of the damages; with TORVIC_DANOS=1 it takes them
// all, which is a few minutes.

namespace torvic::boleto {
namespace {

/// What a settlement takes from an entry. An entry that brings no money, or names another account, settles nothing.
auto Baixa(const TTitulo& t) {
    return std::tuple(t.NumeroEmitido(), t.ValorDocumento, t.ValorPago, t.ValorRecebido, t.ValorMoraJuros,
                      t.ValorDesconto, t.ValorAbatimento, t.ValorDespesaCobranca, t.ValorOutrosCreditos,
                      t.DataOcorrencia, t.DataCredito);
}

class Danos : public testing::TestWithParam<TFormatoDeRetorno> {
protected:
    // Members are set up in the order of their declaration, not of this list. `conta_` and
    // `pagamentos_` must therefore stay above `bytes_`, and `bytes_` above `passo_`.
    Danos() : bytes_(ComNumeracao(MontaRetorno(conta_, GetParam().Layout, pagamentos_))) { motor_.LerRetorno(bytes_); }

    std::string Linha(std::size_t indice) const { return bytes_.substr(indice * passo_, passo_); }

    /// What is wrong with the reading of `bytes`; empty when it was refused, or right.
    std::string Erro(const std::string& bytes) const {
        TMotorDeTeste motor(conta_);
        try {
            motor.LerRetorno(bytes);
        } catch (const TErro&) {
            // A refusal is a good outcome here. Other exceptions pass through and fail the test.
            return {};
        }
        if (motor.ListadeBoletos.size() != motor_.ListadeBoletos.size()) return "another number of entries";
        for (std::size_t i = 0; i < motor.ListadeBoletos.size(); ++i) {
            const TTitulo &lido = motor.ListadeBoletos[i], &certo = motor_.ListadeBoletos[i];
            const TInformeDoBanco &dele = *lido.Informe, &dono = *certo.Informe;
            const TOcorrencia& codigo = lido.OcorrenciaOriginal;
            // An entry that settles nothing may differ from the reference. That holds when its
            // code is not one of money received, or when both amounts are zero and the code is no
            // payment.
            const bool semDinheiro = codigo.Dinheiro() != TDinheiro::Recebido ||
                                     (lido.ValorPago + lido.ValorRecebido == 0 && !codigo.EhPagamento());
            // A damaged carteira, agency, account or convênio makes it another account's entry,
            // which is not settled here either.
            const bool deOutro = lido.Carteira != certo.Carteira ||
                                 std::tie(dele.AgenciaDoRegistro, dele.ContaDoRegistro, dele.ConvenioDoRegistro) !=
                                     std::tie(dono.AgenciaDoRegistro, dono.ContaDoRegistro, dono.ConvenioDoRegistro);
            if (!semDinheiro && !deOutro && Baixa(lido) != Baixa(certo)) {
                return Junta("entry ", std::to_string(i + 1), " became ", lido.NumeroEmitido(), " of ",
                             std::to_string(lido.ValorRecebido.Centavos()));
            }
        }
        return {};
    }

    const TContaDeTeste& conta_ = ContaDeTeste(GetParam().Banco);
    const std::vector<TPagamentoDeTeste> pagamentos_{
        {.NossoNumero = "1234", .Valor = 900, .Juros = 1.5_rs, .Tarifa = 2},
        {.NossoNumero = "123", .Valor = 30, .Desconto = 1},
        {.NossoNumero = "12", .Valor = 77.7_rs},
    };
    const std::string bytes_;
    // The length of a line with its line end, 402 or 242 bytes. The tests find a line by
    // multiplying, so all lines of the sample must be equally long.
    const std::size_t passo_ = bytes_.find('\n') + 1;
    TMotorDeTeste motor_{conta_};
};

TEST_P(Danos, ALineMissingDoubledOrSwappedIsRefused) {
    const std::size_t linhas = bytes_.size() / passo_;
    for (std::size_t i = 0; i < linhas; ++i) {
        const std::size_t inicio = i * passo_;
        EXPECT_NE(Recusa([&] { TMotorDeTeste(conta_).LerRetorno(std::string(bytes_).erase(inicio, passo_)); }), "")
            << i;
        EXPECT_NE(Recusa([&] { TMotorDeTeste(conta_).LerRetorno(std::string(bytes_).insert(inicio, Linha(i))); }), "")
            << i;
        for (std::size_t j = i + 1; j < linhas; ++j) {
            // Both pieces are `passo_` long, so the first replacement leaves the offset of line
            // `j` as it was.
            std::string trocado = bytes_;
            trocado.replace(inicio, passo_, Linha(j)).replace(j * passo_, passo_, Linha(i));
            EXPECT_NE(Recusa([&] { TMotorDeTeste(conta_).LerRetorno(trocado); }), "") << i << " and " << j;
        }
    }
}

TEST_P(Danos, AnUnreadableByteChangesNoTitleAndNoAmount) {
    const std::size_t passo = std::getenv("TORVIC_DANOS") ? 1 : 11;
    for (std::size_t i = 0; i < bytes_.size(); i += passo) {
        // Line ends are left alone, as this test is about what stands in the columns.
        if (bytes_[i] == '\r' || bytes_[i] == '\n') continue;
        // A letter O looks like a zero, a blank can pass for an empty field, and E7 lies outside
        // ASCII.
        for (const char ilegivel : {'?', ' ', 'O', '\xE7'}) {
            std::string estragado = bytes_;
            estragado[i] = ilegivel;
            const std::string erro = Erro(estragado);
            EXPECT_EQ(erro, "") << "line " << i / passo_ + 1 << ", column " << i % passo_ + 1 << ", '" << ilegivel
                                << "'";
        }
    }
}

TEST_P(Danos, AChangedDigitOfTheNumberShowsInItsCheckDigit) {
    // The last digit of the number, at the banks that work its check digit out over the number alone.
    const std::tuple<TTipoCobranca, TLayoutRemessa, int> colunas[] = {
        {cobBancoDoNordeste, c400, 69}, {cobBanestes, c400, 70}, {cobBanrisul, c400, 70},
        {cobBanestes, c240, 45},        {cobBanrisul, c240, 45}, {cobSantander, c240, 52}};
    for (const auto& [banco, layout, coluna] : colunas) {
        if (banco != GetParam().Banco || layout != GetParam().Layout) continue;
        // The digit that was there is among the ten and must read right. The other nine no longer
        // fit the check digit.
        for (char digito = '0'; digito <= '9'; ++digito) {
            std::string mudado = bytes_;
            mudado[(layout == c400 ? 1 : 2) * passo_ + coluna - 1] = digito;
            EXPECT_EQ(Erro(mudado), "") << digito;
        }
    }
}

TEST_P(Danos, AChangedValueShowsInTheTotalOfItsLot) {
    if (GetParam().Layout == c400) return;
    std::string mudado = bytes_;
    // This is the last digit of the first title's amount, column 92 at Santander and 96 elsewhere.
    // 900,00 becomes 900,01, and the sum no longer agrees with the lot's trailer.
    mudado[2 * passo_ + (GetParam().Banco == cobSantander ? 91 : 95)] = '1';
    EXPECT_THAT(Recusa([&] { TMotorDeTeste(conta_).LerRetorno(mudado); }), HasSubstr("total do lote"));
}

// Names each case by bank number and layout, such as 001Cnab400. The test framework needs these
// names to be unique.
INSTANTIATE_TEST_SUITE_P(Retornos, Danos, testing::ValuesIn(FormatosDeRetorno), [](const auto& caso) {
    return ZerosAEsquerda(TMotorDeTeste(caso.param.Banco).Banco->Numero, 3) +
           (caso.param.Layout == c400 ? "Cnab400" : "Cnab240");
});

}  // namespace
}  // namespace torvic::boleto
