/*
 * Checks how the occurrence codes of a return are classed, as money received, pending, taken back
 * or none, and as a refused registration or not. Each check builds a return with one entry that
 * carries the code, reads it and asks the entry's `OcorrenciaOriginal`. The answer depends on
 * bank, layout and code together: 44 takes a payment back at Banco do Brasil but moves no money in
 * the CNAB 400 of Itaú.
 */
#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

// A cheque that has not cleared is no money yet, and one that bounced takes its payment back.
TEST(DinheiroDoRetorno, EachCodeSaysWhatBecameOfThePayment) {
    using enum TDinheiro;
    const struct {
        // A row holds one outcome for one bank and layout. Its codes have two characters each with
        // one blank between them, a form that the loop below relies on.
        TTipoCobranca Banco;
        TLayoutRemessa Layout;
        TDinheiro Dinheiro;
        std::string_view Codigos;
    } casos[] = {
        {cobBancoDoBrasil, c400, Pendente, "46"},
        {cobBancoDoBrasil, c400, Estornado, "44"},
        {cobBancoDoBrasil, c400, Recebido, "05 06 07 08 15"},
        {cobBancoDoBrasil, c240, Pendente, "50"},
        {cobBancoDoBrasil, c240, Estornado, "44"},
        {cobBancoDoNordeste, c400, Pendente, "16"},
        {cobBancoDoNordeste, c400, Estornado, "22"},
        {cobBancoDoNordeste, c400, Nenhum, "33"},
        {cobHSBC, c400, Pendente, "16"},
        {cobHSBC, c400, Estornado, "22"},
        {cobHSBC, c400, Recebido, "06 31 38"},
        {cobBanrisul, c400, Pendente, "30 31"},
        {cobBanrisul, c240, Pendente, "AB"},
        {cobBradesco, c400, Pendente, "16"},
        {cobBradesco, c400, Estornado, "22 40"},
        {cobBradesco, c240, Pendente, "50"},
        {cobBradesco, c240, Estornado, "44"},
        {cobBradesco, c240, Recebido, "06 17 45"},
        {cobCaixaEconomica, c400, Estornado, "33"},
        {cobCaixaEconomica, c240, Estornado, "44 47"},
        {cobCaixaEconomica, c240, Recebido, "06 46"},
        {cobCaixaEconomica, c240, Pendente, "50"},
        {cobItau, c400, Pendente, "65"},
        {cobItau, c400, Estornado, "69"},
        {cobItau, c400, Nenhum, "44"},
        {cobItau, c240, Pendente, "65"},
        {cobItau, c240, Estornado, "69"},
        {cobSicred, c400, Pendente, "07"},
        {cobSicred, c240, Pendente, "91"},
        {cobBancoob, c400, Recebido, "05 06"},
        // Not in these banks' tables: the interbank meaning.
        {cobSantander, c240, Pendente, "50"},
        {cobBanestes, c240, Estornado, "44"},
        {cobBancoSafra, c240, Nenhum, "44"},
        {cobBancoMercantil, c400, Recebido, "06"},
        {cobBancoMercantil, c400, Nenhum, "09 10 11"},
    };
    for (const auto& caso : casos) {
        // The step of 3 passes over a code and its blank, so "05 06 07" is read at 0, 3 and 6.
        for (std::size_t i = 0; i < caso.Codigos.size(); i += 3) {
            const std::string codigo(caso.Codigos.substr(i, 2));
            TMotorDeTeste motor(caso.Banco, caso.Layout);
            motor.LerRetorno(
                MontaRetorno(ContaDeTeste(caso.Banco), caso.Layout, {{.NossoNumero = "1", .Ocorrencia = codigo}}));
            EXPECT_EQ(motor.ListadeBoletos.at(0).OcorrenciaOriginal.Dinheiro(), caso.Dinheiro)
                << motor.Banco->Nome << (caso.Layout == c400 ? " 400 " : " 240 ") << codigo;
        }
    }
}

// Nobody can pay such a slip.
TEST(DinheiroDoRetorno, EveryBankSaysWhichTitlesItDidNotRegister) {
    for (const TFormatoDeRetorno& formato : FormatosDeRetorno) {
        TMotorDeTeste motor(formato.Banco, formato.Layout);
        // The list of formats may name a layout that the engine's bank does not read, and such a
        // pair is passed over.
        if (!motor.Banco->LeLayout(formato.Layout)) continue;
        const bool caixa400 = formato.Banco == cobCaixaEconomica && formato.Layout == c400;
        // The CNAB 400 of Caixa reports a refused registration as 99, and the other formats as 03.
        const std::string recusa = caixa400 ? "99" : "03";
        // 26 refuses an instruction, and the title stays registered.
        for (const std::string& codigo : {recusa, std::string("02"), std::string("26")}) {
            motor.LerRetorno(MontaRetorno(ContaDeTeste(formato.Banco), formato.Layout,
                                          {{.NossoNumero = "1", .Ocorrencia = codigo}}));
            // The engine is used for all three codes, and entry 0 is that of the latest reading.
            // Only the refusal code may give true, so 02 and 26 guard against a test that is too
            // wide.
            EXPECT_EQ(motor.ListadeBoletos.at(0).OcorrenciaOriginal.RecusaRegistro(), codigo == recusa)
                << motor.Banco->Nome << (formato.Layout == c400 ? " 400 " : " 240 ") << codigo;
        }
    }
}

}  // namespace
}  // namespace torvic::boleto
