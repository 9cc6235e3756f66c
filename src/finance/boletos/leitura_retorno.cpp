#include "finance/boletos/leitura_retorno.h"

#include <QFileInfo>

#include "boleto/motor_boleto.h"
#include "core/variaveis.h"
#include "platform/system/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

std::string Significativo(std::string_view numero) {
    return std::string(SemZerosAEsquerda(SoDigitos(numero)));
}

[[noreturn]] void RecusaArquivo(const TContaBancaria& conta, const QString& deQuem) {
    throw Erro("O arquivo de retorno não é da conta [" + conta.Nome() + "]: ele é " + deQuem + ". Nada foi baixado.");
}

void ExigeMesmoBanco(const boleto::TMotorBoleto& lido, const TContaBancaria& conta) {
    if (lido.Banco.TipoCobranca() != conta.Banco()) RecusaArquivo(conta, "de outro banco, " + ParaQt(lido.Banco->Nome));
}

void ExigeMesmaFirma(const boleto::TCedente& lido, const TContaBancaria& conta) {
    const std::string doArquivo = Significativo(lido.CNPJCPF);
    const std::string daConta = Significativo(conta.Texto("cpfcnpj").toStdString());
    if (doArquivo.empty() || daConta.empty() || doArquivo == daConta) return;
    RecusaArquivo(conta, "de outro cedente, de CPF/CNPJ " + ParaQt(lido.CNPJCPF));
}

/// Banks wrap a number in its agency, an operation or check digits, and no two in the same way.
bool UmContemOOutro(const std::string& a, const std::string& b) {
    constexpr std::size_t MenorTrecho = 4;
    if (a.size() > b.size()) return UmContemOOutro(b, a);
    return !a.empty() && (a == b || (a.size() >= MenorTrecho && b.find(a) != b.npos));
}

/// Two accounts of one firm issue the same numbers, and some files carry no CPF or CNPJ. So a file that names its
/// account, payee code or convênio must share at least one of them with the account.
void ExigeMesmaConta(const boleto::TCedente& lido, const TContaBancaria& conta) {
    QStringList daConta{conta.Texto("convenio")};
    for (const auto& [numero, digito] : {conta.Conta(), conta.CodigoCedente()}) daConta << numero << numero + digito;
    if (daConta.join("").isEmpty()) return;
    QStringList doArquivo;
    for (const std::string& campo : {lido.Conta, lido.CodigoCedente, lido.Convenio}) {
        const std::string numero = Significativo(campo);
        for (const QString& meu : daConta) {
            if (UmContemOOutro(numero, Significativo(meu.toStdString()))) return;
        }
        if (!numero.empty()) doArquivo << ParaQt(numero);
    }
    doArquivo.removeDuplicates();
    if (!doArquivo.isEmpty()) RecusaArquivo(conta, "da conta ou convênio " + doArquivo.join(" / "));
}

/// Where a reader has both amounts, `ValorPago` is the gross one and `ValorRecebido` may be net. Where it has only
/// `ValorRecebido`, that is gross unless the record's own figures show that the fee was taken from it.
TMoeda PagoPeloCliente(const boleto::TTitulo& t) {
    if (t.ValorPago > 0) return t.ValorPago;
    if (t.ValorRecebido <= 0) return 0;
    const TMoeda devido = t.ValorDocumento - t.ValorAbatimento - t.ValorDesconto + t.ValorMoraJuros;
    const TMoeda comTarifa = t.ValorRecebido + t.ValorDespesaCobranca;
    return comTarifa == devido || comTarifa == devido + t.ValorOutrosCreditos ? comTarifa : t.ValorRecebido;
}

bool NuncaPaga(const boleto::TOcorrencia& ocorrencia) {
    using enum boleto::TEspecieOcorrencia;
    constexpr boleto::TEspecieOcorrencia Tipos[] = {
        toRetornoRegistroConfirmado,     toRetornoRegistroRecusado, toRetornoBaixaOuLiquidacaoEstornada,
        toRetornoEstornoBaixaLiquidacao, toRetornoEstornoPagamento, toRetornoEstornoLiquidacaoOnLine,
        toRetornoChequeDevolvido};
    return std::ranges::count(Tipos, ocorrencia.Tipo) > 0;
}

TData PrimeiraData(std::initializer_list<TData> datas) {
    return *std::find_if(datas.begin(), datas.end() - 1, [](TData data) { return !data.Vazia(); });
}

TOcorrenciaDeRetorno OcorrenciaDe(const boleto::TTitulo& titulo) {
    const boleto::TMotorBoleto& motor = *titulo.MotorBoleto;
    const boleto::TOcorrencia& lida = titulo.OcorrenciaOriginal;
    const TData data = PrimeiraData({titulo.DataOcorrencia, titulo.DataCredito, motor.DataArquivo, motor.Agora.Data});
    TOcorrenciaDeRetorno ocorrencia{.Numero = ParaQt(titulo.NumeroEmitido()),
                                    .Codigo = ParaQt(lida.CodigoBanco()),
                                    .Descricao = ParaQt(lida.Descricao()),
                                    .Pagamento = lida.EhPagamento(),
                                    .NuncaPaga = NuncaPaga(lida),
                                    .Recebido = PagoPeloCliente(titulo),
                                    .Juros = titulo.ValorMoraJuros,
                                    .Tarifa = titulo.ValorDespesaCobranca,
                                    .Data = data,
                                    .Credito = PrimeiraData({titulo.DataCredito, data})};
    for (const std::string& motivo : titulo.DescricaoMotivoRejeicaoComando) {
        if (!Aparado(motivo).empty()) ocorrencia.Motivos << ParaQt(motivo).simplified();
    }
    return ocorrencia;
}

}  // namespace

std::vector<TOcorrenciaDeRetorno> LeRetorno(const QString& arquivo, const TContaBancaria& conta) {
    const QByteArray bytes = LeArquivo(arquivo);
    // The payee starts empty, so that all it holds afterwards is the file's word.
    boleto::TMotorBoleto motor(Variaveis.DataHoraHoje);
    motor.Banco.SetTipoCobranca(conta.Banco());
    motor.LeCedenteRetorno = true;
    motor.NomeArqRetorno = QFileInfo(arquivo).fileName().toStdString();
    try {
        motor.LerRetorno(std::string_view(bytes.constData(), bytes.size()), motor.NomeArqRetorno);
    } catch (const TErro&) {
        ExigeMesmoBanco(motor, conta);
        throw;
    }
    ExigeMesmoBanco(motor, conta);
    ExigeMesmaFirma(motor.Cedente, conta);
    ExigeMesmaConta(motor.Cedente, conta);

    std::vector<TOcorrenciaDeRetorno> ocorrencias;
    for (const boleto::TTitulo& titulo : motor.ListadeBoletos) ocorrencias.push_back(OcorrenciaDe(titulo));
    return ocorrencias;
}

}  // namespace torvic
