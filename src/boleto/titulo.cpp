/*
 * Guards the fields of a title that must fit the bank or one another, and answers questions about
 * it. Whatever depends on the bank is asked of the engine's `Banco` at the time of the call, so
 * the engine must outlive its titles, and a change of bank also changes the answers of titles
 * already made. `SetVencimento` and `SetDataProtesto` both lead to `CompletaPrazo`, which fills in
 * a date or a count of days from the other.
 */
#include "boleto/titulo.h"

#include <cstdlib>

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

TData ProximoDiaUtil(TData data) {
    while (!data.DiaUtil()) data = data + 1;
    return data;
}

/// Derives the days from the date when that is set, else the date from the days.
void CompletaPrazo(TData vencimento, TTipoDias tipo, TData& data, int& dias) {
    if (vencimento.Vazia()) return;
    if (!data.Vazia() && tipo == dcCorridos) {
        // A date that is set wins over the days, even one derived earlier: when the due date
        // changes, it stays and the days are counted anew.
        dias = std::abs(data - vencimento);
    } else if (!data.Vazia()) {
        dias = 0;
        // Starts on the day after the due date: from a Friday to the next Tuesday only Monday and
        // Tuesday count, which makes 2.
        for (TData dia = vencimento + 1; dia <= data; dia = dia + 1) dias += dia.DiaUtil();
    } else if (dias > 0 && tipo == dcCorridos) {
        data = vencimento + dias;
    } else if (dias > 0) {
        data = vencimento;
        // The reverse of the count above: 2 days from a Friday step over the weekend to Monday,
        // then to Tuesday.
        for (int i = 0; i < dias; ++i) data = ProximoDiaUtil(data + 1);
    }
}

bool EhCarne(const TMotorBoleto& motor) {
    return motor.ImpressaoBoleto() && motor.ImpressaoBoleto()->LayOut == lCarne;
}

}  // namespace

std::string TOcorrencia::CodigoBanco() const {
    return CodigoLido.empty() ? motor_->Banco->CodigoRetornoDaOcorrencia(Tipo) : CodigoLido;
}

std::string TOcorrencia::Descricao() const {
    return CodigoLido.empty() ? motor_->Banco->DescricaoOcorrencia(Tipo)
                              : motor_->Banco->DescricaoOcorrenciaLida(Tipo, CodigoLido);
}

bool TOcorrencia::EhPagamento() const {
    return motor_->Banco->EhPagamento(Tipo, CodigoLido);
}

bool TOcorrencia::PodeRepetirOutra() const {
    return motor_->Banco->PodeRepetirOutra(CodigoLido);
}

TDinheiro TOcorrencia::Dinheiro() const {
    return motor_->Banco->Dinheiro(Tipo, CodigoLido);
}

bool TOcorrencia::RecusaRegistro() const {
    return motor_->Banco->RecusaRegistro(Tipo, CodigoLido);
}

// Copies the payee's defaults as they are now, so later changes to them do not reach this title.
// Every `ResponEmissao` but `tbCliEmite` counts as issued by the bank.
TTitulo::TTitulo(const TMotorBoleto& motor)
    : MotorBoleto(&motor),
      OcorrenciaOriginal(motor),
      Textos(motor.Banco.TextosIniciais()),
      DataProcessamento(motor.Agora),
      CaracTitulo(motor.Cedente.CaracTitulo),
      BancoEmiteBoleto(motor.Cedente.ResponEmissao != tbCliEmite) {}

void TTitulo::SetCarteira(std::string_view carteira) {
    Carteira = NumeroOuTexto(carteira, MotorBoleto->Banco->TamanhoCarteira, "carteira");
}

void TTitulo::SetNossoNumero(std::string_view numero) {
    const std::string digitos = SoDigitos(numero);
    const std::size_t maximo = MotorBoleto->Banco->CalculoTamanhoNossoNumero(Carteira, digitos);
    const std::string_view significativos = SemZerosAEsquerda(digitos);
    // Leading zeros do not count against the limit: with 8 places, "0000012345" is kept as
    // "00012345".
    if (significativos.size() > maximo) throw TErro("Tamanho Máximo do Nosso Número é: " + std::to_string(maximo));
    NossoNumero = ZerosAEsquerda(significativos, maximo);
}

void TTitulo::SetCodigoMoraJuros(std::string_view codigo) {
    if (codigo == Textos->CodigoMoraJuros) return;
    // The size is tested as well because `find` would also accept an empty code or several
    // neighbouring characters.
    if (codigo.size() != 1 || MotorBoleto->Banco->CodigosMoraPermitidos.find(codigo) == std::string::npos) {
        throw TErro("Código de Mora/Juros informado não é permitido para este banco!");
    }
    Textos->CodigoMoraJuros = codigo;
}

void TTitulo::SetVencimento(TData data) {
    if (data == Vencimento) return;
    Vencimento = data;
    AtualizaProtesto();
    AtualizaNegativacao();
}

void TTitulo::SetDataProtesto(TData data) {
    if (data == DataProtesto) return;
    // `TipoDiasProtesto` has to be set before this call: only with `dcUteis` does a Saturday move
    // on to Monday.
    DataProtesto = TipoDiasProtesto == dcUteis && !data.Vazia() ? ProximoDiaUtil(data) : data;
    // Without this, an emptied date would be filled in again from the old days.
    DiasDeProtesto = 0;
    AtualizaProtesto();
}

void TTitulo::AtualizaProtesto() {
    CompletaPrazo(Vencimento, TipoDiasProtesto, DataProtesto, DiasDeProtesto);
}

void TTitulo::AtualizaNegativacao() {
    CompletaPrazo(Vencimento, TipoDiasNegativacao, DataNegativacao, DiasDeNegativacao);
}

void TTitulo::SetParcela(int parcela) {
    // Checked only when a printer is set and its model is `lCarne`. With a total of 12, parcel 12
    // passes and 13 throws.
    if (EhCarne(*MotorBoleto) && TotalParcelas < parcela) {
        throw TErro("Numero da Parcela Atual deve ser menor que o Total de Parcelas do Carnê");
    }
    Parcela = parcela;
}

void TTitulo::SetTotalParcelas(int total) {
    if (EhCarne(*MotorBoleto) && total < Parcela) {
        throw TErro("Numero da Parcela Atual deve ser menor ou igual o Total de Parcelas do Carnê");
    }
    TotalParcelas = total;
}

void TTitulo::SetValorDocumento(TMoeda valor) {
    ValorDocumento = valor.Arredondada(2, TArredondamento::Bancario);
}

std::string TTitulo::NumeroEmitido() const {
    return std::string(SemZerosAEsquerda(MotorBoleto->Banco->NumeroEmitido(*this)));
}

std::string TTitulo::Rotulo() const {
    for (const std::string* nome : {&NumeroDocumento, &SeuNumero, &NossoNumero}) {
        if (!Aparado(*nome).empty()) return Junta("Título ", Aparado(*nome));
    }
    return "Título sem número";
}

TMoeda TTitulo::MultaEmPercentual() const {
    if (!MultaEmValor) return PercentualMulta;
    // A fine of 5,00 on a title of 250,00 gives 2. Without an amount there is nothing to divide
    // by, so the answer is zero.
    return ValorDocumento > 0 ? PercentualMulta.Proporcao(100, ValorDocumento) : TMoeda();
}

TMoeda TTitulo::MultaEmReais() const {
    return MultaEmValor ? PercentualMulta : ValorDocumento.Percentual(PercentualMulta);
}

TData TTitulo::InicioDaMulta() const {
    if (!TemMulta()) return {};
    return DataMulta.Vazia() ? Vencimento + 1 : DataMulta;
}

}  // namespace torvic::boleto
