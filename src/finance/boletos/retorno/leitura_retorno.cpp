#include "finance/boletos/retorno/leitura_retorno.h"

#include <QFileInfo>

#include "finance/boletos/retorno/dono_retorno.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Where a reader has both amounts, `ValorPago` is the gross one and `ValorRecebido` may be net. Where it has only
/// `ValorRecebido`, that is gross unless the record's own figures show that the fee was taken from it.
TMoeda PagoPeloCliente(const boleto::TTitulo& t) {
    if (t.ValorPago > 0) return t.ValorPago;
    if (t.ValorRecebido <= 0) return 0;
    const TMoeda devido = t.ValorDocumento - t.ValorAbatimento - t.ValorDesconto + t.ValorMoraJuros;
    const TMoeda comTarifa = t.ValorRecebido + t.ValorDespesaCobranca;
    return comTarifa == devido || comTarifa == devido + t.ValorOutrosCreditos ? comTarifa : t.ValorRecebido;
}

TData PrimeiraData(std::initializer_list<TData> datas) {
    return *std::find_if(datas.begin(), datas.end() - 1, [](TData data) { return !data.Vazia(); });
}

TOcorrenciaDeRetorno OcorrenciaDe(const boleto::TTitulo& titulo, const TDonoDoRetorno& dono) {
    const boleto::TMotorBoleto& motor = *titulo.MotorBoleto;
    const boleto::TOcorrencia& lida = titulo.OcorrenciaOriginal;
    const boleto::TDinheiro dinheiro = lida.Dinheiro();
    const TData data = PrimeiraData({titulo.DataOcorrencia, titulo.DataCredito, motor.DataArquivo, motor.Agora.Data});
    TOcorrenciaDeRetorno ocorrencia{.Numero = ParaQt(titulo.NumeroEmitido()),
                                    .Codigo = ParaQt(lida.CodigoBanco()),
                                    .Descricao = ParaQt(lida.Descricao()),
                                    .OutroDono = dono.OutroDono(titulo),
                                    .Pagamento = lida.EhPagamento(),
                                    .NuncaPaga = dinheiro != boleto::TDinheiro::Recebido,
                                    .Pendente = dinheiro == boleto::TDinheiro::Pendente,
                                    .Estorno = dinheiro == boleto::TDinheiro::Estornado,
                                    .Valor = titulo.ValorDocumento,
                                    .Recebido = PagoPeloCliente(titulo),
                                    .Juros = titulo.ValorMoraJuros,
                                    .Tarifa = titulo.ValorDespesaCobranca,
                                    .Data = data,
                                    .Credito = PrimeiraData({titulo.DataCredito, data})};
    for (const std::string& motivo : titulo.Informe->DescricaoMotivoRejeicaoComando) {
        if (!Aparado(motivo).empty()) ocorrencia.Motivos << ParaQt(motivo).simplified();
    }
    return ocorrencia;
}

}  // namespace

std::vector<TOcorrenciaDeRetorno> LeRetorno(const QString& arquivo, const TContaBancaria& conta, TDataHora agora) {
    const QByteArray bytes = LeArquivo(arquivo);
    // The payee starts empty, so that all it holds afterwards is the file's word.
    boleto::TMotorBoleto motor(agora);
    motor.Banco.SetTipoCobranca(conta.Banco());
    motor.LeCedenteRetorno = true;
    if (conta.Regras().LeComConvenio) motor.Cedente.Convenio = conta.Texto("convenio").remove('.').toStdString();
    motor.NomeArqRetorno = QFileInfo(arquivo).fileName().toStdString();
    try {
        motor.LerRetorno(std::string_view(bytes.constData(), bytes.size()), motor.NomeArqRetorno);
    } catch (const TErro& erro) {
        ExigeMesmoBanco(motor, conta);
        throw Erro(ParaQt(erro.what()) + "\nNada foi baixado.");
    }
    const TDonoDoRetorno dono(motor, conta);

    std::vector<TOcorrenciaDeRetorno> ocorrencias;
    for (const boleto::TTitulo& titulo : motor.ListadeBoletos) ocorrencias.push_back(OcorrenciaDe(titulo, dono));
    return ocorrencias;
}

}  // namespace torvic
