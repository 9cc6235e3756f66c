/*
 * Turns an account's settings for interest, fine, protest and write-off into charging terms, and
 * writes them on titles. The constructor reads the columns and, for an account with a CNAB layout,
 * refuses what the bank's remittance cannot carry and fills in instruction codes that were left
 * empty. Aplica then works from those settled fields and makes no checks of its own. An account
 * without a layout skips the checks, since its terms go on no remittance.
 */
#include "finance/boletos/conta/condicoes.h"

#include "boleto/regras_banco.h"
#include "boleto/texto.h"

namespace torvic {
namespace {

// Divides a monthly rate into days in Aplica, whatever the real length of the month.
constexpr int DiasDoMesComercial = 30;

}  // namespace

// Interest, fine and days of grace below zero are raised to zero, so the rest of the class need
// not deal with negative ones.
TCondicoesDeCobranca::TCondicoesDeCobranca(const TContaBancaria& conta)
    : jurosAoMes_(conta.Regras().JurosAoMes),
      juros_(std::max(conta["jurosmora"].Moeda(), TMoeda())),
      multa_(std::max(conta["multa"].Moeda(), TMoeda())),
      diasSemJuros_(std::max(0, static_cast<int>(conta["qtdediasjuros"].Inteiro()))),
      diasParaProtesto_(static_cast<int>(conta.Numero("diasprotesto"))),
      diasParaBaixa_(static_cast<int>(conta["diaslimiteretorno"].Inteiro())),
      instrucao1_(conta.Texto("codinstrucao1").toStdString()),
      instrucao2_(conta.Texto("codinstrucao2").toStdString()) {
    const std::optional<boleto::TLayoutRemessa> cnab = conta.Cnab();
    if (!cnab) return;
    const boleto::TRegrasDoLayout& layout = conta.Regras().Do(*cnab);
    if (cnab == boleto::c400) AjustaAoCnab400(conta);
    // The order counts: the fine may claim an instruction code, and the protest check must judge
    // the codes as they will be sent.
    if (multa_ > 0) ExigeMultaQueCabe(conta, layout);
    if (diasParaProtesto_ > 0) ExigeProtestoQueCabe(conta, layout);
    // Comes last, so the write-off code takes the second instruction only if neither the user nor
    // the fine has filled it.
    if (instrucao2_.empty()) instrucao2_ = diasParaBaixa_ > 0 ? layout.InstrucaoDeBaixa : layout.InstrucaoSemBaixa;
}

void TCondicoesDeCobranca::AjustaAoCnab400(const TContaBancaria& conta) {
    const boleto::TRegrasDoBanco& regras = conta.Regras();
    // Where the CNAB 400 has no date for interest, days of grace could not be told to the bank.
    // They are dropped, and Aplica starts interest on the day after the due date.
    if (!regras.JurosComData400) diasSemJuros_ = 0;
    if (!boleto::EstaNaLista(conta.Texto("carteira").toStdString(), regras.CarteirasSemEncargos400)) return;
    // Picks the first charge that is set, to have one column to blame; with none set the pointer
    // stays null and the carteira passes. With a fine and a protest, "multa" is named first, and
    // the protest is reported once the fine is gone.
    const char* coluna = juros_ > 0              ? "jurosmora"
                         : multa_ > 0            ? "multa"
                         : diasParaProtesto_ > 0 ? "diasprotesto"
                                                 : nullptr;
    if (coluna) conta.Recusa(coluna, "não vai na remessa CNAB 400 desta carteira; apague-o, ou use o CNAB 240");
}

void TCondicoesDeCobranca::ExigeMultaQueCabe(const TContaBancaria& conta, const boleto::TRegrasDoLayout& layout) {
    const int casas = layout.CasasDaMulta;
    // Truncating shows whether digits would be lost: with one decimal place, 2.55 becomes 2.5 and
    // is refused, while 2.50 passes.
    if (multa_ != multa_.Truncada(casas)) {
        if (casas == 0) conta.Recusa("multa", "deve ser um número inteiro neste banco");
        conta.Recusa("multa", QString("só pode ter %1 no CNAB %2 deste banco")
                                  .arg(casas == 1 ? "uma casa decimal" : QString("%1 casas decimais").arg(casas),
                                       conta.Texto("layoutcnab")));
    }
    const boleto::TInstrucaoDeMulta& pedida = layout.MultaPorInstrucao;
    // Zero means that this layout needs no instruction code for the fine.
    if (pedida.Qual == 0) return;
    // The fine's code already stands in the second instruction, which this layout accepts as long
    // as no protest is asked for, so the usual place is left alone.
    if (pedida.ServeNaSegunda && instrucao2_ == pedida.Codigo && diasParaProtesto_ == 0) return;
    // A reference, so that filling an empty instruction changes the member itself. A code that the
    // user typed is never replaced: it must be among the accepted ones or the account is refused.
    std::string& instrucao = pedida.Qual == 1 ? instrucao1_ : instrucao2_;
    if (instrucao.empty()) instrucao = pedida.Codigo;
    if (boleto::EstaNaLista(instrucao, pedida.Aceitos)) return;
    conta.Recusa(pedida.Qual == 1 ? "codinstrucao1" : "codinstrucao2",
                 QString("deve ficar vazio ou ser %1, para que a multa vá na remessa").arg(pedida.Codigo));
}

// Called only with a protest term above zero, and after the fine has settled its code, so an
// instruction filled in there is judged like a typed one.
void TCondicoesDeCobranca::ExigeProtestoQueCabe(const TContaBancaria& conta,
                                                const boleto::TRegrasDoLayout& layout) const {
    if (diasParaProtesto_ < layout.MenorPrazoDeProtesto) {
        conta.Recusa("diasprotesto", QString("deve ser %1 ou mais neste banco").arg(layout.MenorPrazoDeProtesto));
    }
    if (diasParaProtesto_ > layout.MaiorPrazoDeProtesto) {
        conta.Recusa("diasprotesto", QString("deve ser %1 ou menos neste banco").arg(layout.MaiorPrazoDeProtesto));
    }
    if (layout.SoDoisEncargos && juros_ > 0 && multa_ > 0) {
        conta.Recusa("diasprotesto", "não cabe na remessa deste banco junto com juros e multa; apague um dos três");
    }
    if (layout.ProtestoSoPorInstrucao && instrucao1_.empty() && instrucao2_.empty()) {
        conta.Recusa("diasprotesto",
                     "não vai na remessa deste banco; apague-o, ou ponha em Cod. Instrução 1 o código de protesto");
    }
    // A longer code is passed over when the layout takes only one-digit instructions, as it could
    // not displace the protest there.
    if (!instrucao1_.empty() && (instrucao1_.size() == 1 || !layout.SoInstrucaoDeUmDigito)) {
        // The first entry that fits the term decides, so the order of the table matters; an entry
        // without Prazos fits any term. When no entry fits, the instruction is not objected to.
        const auto aceitos = std::ranges::find_if(layout.Protesto, [&](const boleto::TInstrucaoDeProtesto& p) {
            return p.Prazos.empty() || boleto::EstaNaLista(std::to_string(diasParaProtesto_), p.Prazos);
        });
        if (aceitos != layout.Protesto.end() && !boleto::EstaNaLista(instrucao1_, aceitos->Codigos)) {
            conta.Recusa("codinstrucao1", "tiraria o protesto da remessa; apague-o, ou apague os Dias Protesto");
        }
    }
    if (boleto::EstaNaLista(instrucao2_, layout.NegativaNaSegunda)) {
        conta.Recusa("codinstrucao2", "pede negativação em vez de protesto; apague-o, ou apague os Dias Protesto");
    }
}

void TCondicoesDeCobranca::Aplica(boleto::TTitulo& titulo) const {
    titulo.TipoMoraJuros = jurosAoMes_ ? boleto::tmjTaxaMensal : boleto::tmjValorDia;
    // Banks that take a monthly rate get it as it is; the others get an amount per day. A title of
    // 1000.00 at 3% a month gives 1000.00 × 3 / 3000 = 1.00 a day.
    titulo.ValorMoraJuros = jurosAoMes_ ? juros_ : titulo.ValorDocumento.Proporcao(juros_, 100 * DiasDoMesComercial, 2);
    // Depends on the interest set just above. A title due on the 10th bears interest from the
    // 11th, or from the 14th with three days of grace.
    if (titulo.TemJuros()) titulo.DataMoraJuros = titulo.Vencimento + 1 + diasSemJuros_;
    titulo.TipoMulta = boleto::tmuPercentual;
    titulo.PercentualMulta = multa_;
    // Asked of the title once its fine is filled in, so it must stay below the percentage.
    titulo.DataMulta = titulo.InicioDaMulta();
    titulo.TipoProtesto = diasParaProtesto_ > 0 ? boleto::tprProtestarCorridos : boleto::tprNaoProtestar;
    // Protest and write-off both count calendar days from the due date. A term of zero leaves the
    // title's date untouched.
    if (diasParaProtesto_ > 0) titulo.SetDataProtesto(titulo.Vencimento + diasParaProtesto_);
    if (diasParaBaixa_ > 0) titulo.DataBaixa = titulo.Vencimento + diasParaBaixa_;
    // These are the codes as the constructor left them, including those it filled in for the fine
    // or the write-off.
    titulo.Textos->Instrucao1 = instrucao1_;
    titulo.Textos->Instrucao2 = instrucao2_;
}

}  // namespace torvic
