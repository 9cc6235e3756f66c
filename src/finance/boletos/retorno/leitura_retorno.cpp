/*
 * Reads a bank's return file and gives one entry for each title in it, in the order of the file.
 * The bytes are brought to the bank's encoding and parsed by the slip engine, and then the file is
 * looked at as a whole: how the bank takes its fee, which accounts may own the slips and which
 * numbers carry a year. Only with these answers is each title turned into an entry, matched to its
 * accounts and counted among equal payments. The list of accounts must not be empty, and its first
 * one leads.
 */
#include "finance/boletos/retorno/leitura_retorno.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>
#include <map>
#include <numeric>

#include "base/cp1252.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "finance/boletos/donos_de_numeros.h"
#include "finance/boletos/retorno/dono_retorno.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/codificacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Whether the amount received is what the fee left of a payment. Only an entry that was paid in full shows it, and one
/// that falls short by just the fee looks the same.
std::optional<bool> SemTarifa(const boleto::TTitulo& t) {
    // With 100 due and a fee of 2, 98 received gives true, since 98 + 2 is the debt, and 100
    // received gives false. An amount that fits neither way, such as 50, gives no answer. The sum
    // with the fee is tried first, so it wins where both would fit.
    const TMoeda devido = t.ValorDocumento - t.ValorAbatimento - t.ValorDesconto + t.ValorMoraJuros;
    for (const TMoeda pago : {t.ValorRecebido + t.ValorDespesaCobranca, t.ValorRecebido})
        if (pago == devido || pago == devido + t.ValorOutrosCreditos) return pago != t.ValorRecebido;
    return {};
}

/// How the bank takes its fee, as the entries of a file show it together.
class TTarifas {
public:
    TTarifas(const boleto::TMotorBoleto& motor, bool doBanco) {
        // Entries vote on the bank's habit: three that lack just the fee against one paid in full
        // give 2, so the fee counts as deducted. A tie, or a file in which no entry shows it,
        // leaves the bank's usual way. Entries that state the gross amount have no vote, as they
        // need no guess.
        int saldo = 0;
        for (const boleto::TTitulo& t : motor.ListadeBoletos) {
            if (t.ValorPago > 0 || t.ValorRecebido <= 0 || t.ValorDespesaCobranca <= 0) continue;
            const std::optional<bool> semTarifa = SemTarifa(t);
            if (semTarifa) saldo += *semTarifa ? 1 : -1;
            algumaInteira_ = algumaInteira_ || semTarifa == false;
        }
        descontadas_ = saldo == 0 ? doBanco : saldo > 0;
    }

    /// What the payer paid, and what it would be had the bank taken its fee the other way, where the entry alone does
    /// not show which. Where a reader has both amounts, `ValorPago` is the gross one and `ValorRecebido` may be net.
    std::pair<TMoeda, TMoeda> Pago(const boleto::TTitulo& t) const {
        if (t.ValorPago > 0 || t.ValorRecebido <= 0) return {t.ValorPago, t.ValorPago};
        // With 98 received and a fee of 2, a bank that deducts gives 100 and perhaps 98, and one
        // that does not gives 98 and perhaps 100. An entry paid in full is certain, so both
        // amounts are the same.
        const std::optional<bool> semTarifa = SemTarifa(t);
        const TMoeda bruto = t.ValorRecebido + t.ValorDespesaCobranca;
        if (semTarifa == false) return {t.ValorRecebido, t.ValorRecebido};
        if (descontadas_ || (semTarifa && !algumaInteira_)) return {bruto, t.ValorRecebido};
        return {t.ValorRecebido, bruto};
    }

private:
    bool descontadas_ = false, algumaInteira_ = false;
};

TData PrimeiraData(std::initializer_list<TData> datas) {
    // The search stops before the last date, which is returned when the others are empty. So the
    // result can be read as long as the list has one date.
    return *std::find_if(datas.begin(), datas.end() - 1, [](TData data) { return !data.Vazia(); });
}

bool EhBaixa(boleto::TEspecieOcorrencia tipo) {
    switch (tipo) {
        case boleto::toRetornoBaixado:
        case boleto::toRetornoBaixadoViaArquivo:
        case boleto::toRetornoBaixadoInstAgencia:
        case boleto::toRetornoBaixadoPorDevolucao:
        case boleto::toRetornoBaixaAutomatica:
        case boleto::toRetornoBaixaManualConfirmada:
        case boleto::toRetornoBaixaSimples:
        case boleto::toRetornoBaixaSolicitada:
        // This one counts in EhProtesto too, so a single entry can set both Baixado and Protesto.
        case boleto::toRetornoBaixaPorProtesto: return true;
        default: return false;
    }
}

bool EhProtesto(boleto::TEspecieOcorrencia tipo) {
    switch (tipo) {
        case boleto::toRetornoRecebimentoInstrucaoProtestar:
        case boleto::toRetornoEncaminhadoACartorio:
        case boleto::toRetornoEntradaEmCartorio:
        case boleto::toRetornoProtestado:
        case boleto::toRetornoBaixaPorProtesto: return true;
        default: return false;
    }
}

bool MudouVencimento(boleto::TEspecieOcorrencia tipo) {
    return tipo == boleto::toRetornoVencimentoAlterado ||
           tipo == boleto::toRetornoRecebimentoInstrucaoAlterarVencimento;
}

TOcorrenciaDeRetorno OcorrenciaDe(const boleto::TTitulo& titulo, const TTarifas& tarifas) {
    const boleto::TMotorBoleto& motor = *titulo.MotorBoleto;
    const boleto::TOcorrencia& lida = titulo.OcorrenciaOriginal;
    const boleto::TDinheiro dinheiro = lida.Dinheiro();
    // The second amount is the one that holds if the fee was taken the other way.
    const auto [recebido, talvez] = tarifas.Pago(titulo);
    // Without an amount, a code that may also move the title to another carteira is no payment.
    const bool pagamento = recebido > 0 ? lida.EhPagamento() : motor.Banco->EhPagamento(lida.Tipo);
    // The entry's own date is preferred, then the credit, then the file's date and at last the
    // present day. Credito falls back on this date in turn.
    const TData data = PrimeiraData({titulo.DataOcorrencia, titulo.DataCredito, motor.DataArquivo, motor.Agora.Data});
    TOcorrenciaDeRetorno ocorrencia{.Numero = ParaQt(titulo.NumeroEmitido()),
                                    .Codigo = ParaQt(lida.CodigoBanco()),
                                    .Descricao = ParaQt(lida.Descricao()),
                                    .Documento = ParaQt(Aparado(titulo.NumeroDocumento)),
                                    .Pagamento = pagamento,
                                    .NuncaPaga = dinheiro != boleto::TDinheiro::Recebido,
                                    .Pendente = dinheiro == boleto::TDinheiro::Pendente,
                                    .Estorno = dinheiro == boleto::TDinheiro::Estornado,
                                    .Recusado = lida.RecusaRegistro(),
                                    .Baixado = EhBaixa(lida.Tipo),
                                    .Protesto = EhProtesto(lida.Tipo),
                                    .NovoVencimento = MudouVencimento(lida.Tipo) ? titulo.Vencimento : TData(),
                                    .Valor = titulo.ValorDocumento,
                                    .Recebido = recebido,
                                    .RecebidoTalvez = talvez,
                                    .Juros = titulo.ValorMoraJuros,
                                    .Tarifa = titulo.ValorDespesaCobranca,
                                    .Desconto = titulo.ValorDesconto + titulo.ValorAbatimento,
                                    .Data = data,
                                    .Credito = PrimeiraData({titulo.DataCredito, data})};
    for (const std::string& motivo : titulo.Informe->DescricaoMotivoRejeicaoComando) {
        // Blank reasons are left out, and runs of blanks within the others shrink to one.
        if (!Aparado(motivo).empty()) ocorrencia.Motivos << ParaQt(motivo).simplified();
    }
    return ocorrencia;
}

void ConfereNumero(const boleto::TTitulo& titulo, const TDonoDoRetorno& dono, TOcorrenciaDeRetorno& ocorrencia) {
    const std::string_view copia = SemZerosAEsquerda(Aparado(titulo.SeuNumero));
    const std::string numero = ocorrencia.Numero.toStdString();
    // A copy that equals the number settles the matter, and the year and the two warnings keep
    // their initial values.
    if (copia == numero) return;
    ocorrencia.Ano = titulo.MotorBoleto->Banco->AnoDoNumero(titulo);
    const std::optional<bool> confere = dono.DigitoConfere(titulo);
    ocorrencia.DigitoErrado = confere == false;
    // The test asks whether confere holds an answer, not which one. A check digit that proves
    // right or wrong therefore ends it here, and the copy is compared only where the digit tells
    // nothing.
    if (confere || !TodoDigitos(copia)) return;
    const std::size_t largura = std::max(copia.size(), numero.size());
    const std::string a = ZerosAEsquerda(copia, largura), b = ZerosAEsquerda(numero, largura);
    // Counts the places where the two differ, after zeros made them equally long. 1234 and 1284
    // differ in one, which is reported; 1234 and 1342 differ in three and are simply two numbers.
    ocorrencia.CopiaDifere =
        std::inner_product(a.begin(), a.end(), b.begin(), 0, std::plus(), std::not_equal_to()) == 1;
}

/// A shorter number might be part of any other.
std::vector<std::string> NumerosDoCedente(const TContaBancaria& conta) {
    constexpr std::size_t Menor = 4;
    std::vector<std::string> numeros;
    for (const QString& numero : {conta.Conta().Numero, conta.CodigoCedente().Numero, conta.Texto("convenio")})
        numeros.emplace_back(SemZerosAEsquerda(SoDigitos(numero.toStdString())));
    // The length counts after the leading zeros are gone, so 00123 is dropped as 123.
    std::erase_if(numeros, [](const std::string& numero) { return numero.size() < Menor; });
    return numeros;
}

/// The rows of the account that the file may speak of.
class TDonos {
public:
    TDonos(const boleto::TMotorBoleto& lido, const std::vector<TContaBancaria>& contas) {
        // The leading account is made outside the try, so its error reaches the caller and ends
        // the reading. The others are merely passed over.
        donos_.emplace_back(contas.front().Recno(), std::make_unique<TDonoDoRetorno>(lido, contas.front()));
        for (const TContaBancaria& irma : std::span(contas).subspan(1)) {
            try {
                donos_.emplace_back(irma.Recno(), std::make_unique<TDonoDoRetorno>(lido, irma));
            } catch (const TErro&) {
                // It has another convênio, and returns of its own.
            }
        }
    }

    void Identifica(const boleto::TTitulo& titulo, TOcorrenciaDeRetorno& ocorrencia) const {
        // An account that names no other owner is a candidate, and there may be several. The
        // number is checked only with the first candidate, and the first other owner named is
        // remembered.
        for (const auto& [conta, dono] : donos_) {
            const QString outro = dono->OutroDono(titulo);
            if (outro.isEmpty()) {
                if (ocorrencia.Contas.empty()) ConfereNumero(titulo, *dono, ocorrencia);
                ocorrencia.Contas.push_back(conta);
            } else if (ocorrencia.OutroDono.isEmpty()) {
                ocorrencia.OutroDono = outro;
            }
        }
        // Another owner counts only if no account takes the slip. Whether it is of another account
        // is then asked of the leading one alone.
        if (!ocorrencia.Contas.empty()) ocorrencia.OutroDono.clear();
        ocorrencia.DeOutraConta = ocorrencia.Contas.empty() && donos_.front().second->DeOutraConta(titulo);
    }

private:
    std::vector<std::pair<qint64, std::unique_ptr<TDonoDoRetorno>>> donos_;
};

/// The number with its year in front, as a slip has it once an account's numbers begin anew each year; else empty.
QString NumeroComAno(const boleto::TTitulo& titulo, int digitos) {
    const int ano = titulo.MotorBoleto->Banco->AnoDoNumero(titulo);
    const std::string numero = titulo.NumeroEmitido();
    // Nothing is made up where the account has no yearly numbers, the year is unknown or the
    // number is longer than its digits allow.
    if (digitos == 0 || ano == 0 || numero.empty() || std::ssize(numero) > digitos) return {};
    // With five digits, number 123 of 2024 becomes 2400123. The year is not padded, so 2005 gives
    // 500123.
    return ParaQt(std::to_string(ano % 100) + ZerosAEsquerda(numero, digitos));
}

/// Those of them that the account gave to slips. Of another installation's slips only the titles tell, which the
/// exchange brought.
QSet<QString> EmitidosComAno(const boleto::TMotorBoleto& motor, const std::vector<TContaBancaria>& contas) {
    constexpr qsizetype PorConsulta = 500;
    QStringList numeros;
    for (const boleto::TTitulo& titulo : motor.ListadeBoletos)
        numeros << NumeroComAno(titulo, contas.front().Regras().DigitosPorAno);
    numeros.removeAll(QString());
    QSet<QString> emitidos;
    if (numeros.isEmpty()) return emitidos;
    const TContasDoBanco doBanco(contas);
    // The numbers are asked for in portions, so that no query has a list of more than 500.
    for (qsizetype i = 0; i < numeros.size(); i += PorConsulta) {
        const QStringList lote = numeros.mid(i, PorConsulta);
        for (const TFatoDeTitulo& fato : FatosDosBoletos(lote, doBanco.Recnos, {TFato::Emissao}))
            emitidos << fato.Numero;
        for (const auto& [tabela, titulos] : DonosDeNumeros(doBanco)) {
            for (const QString& numero :
                 LeSql({"select numerodocumento from ? where numerodocumento in (?) and ? and not ?",
                        Identificador(tabela), lote, titulos, PagoSemBoleto(tabela)})
                     .Textos())
                emitidos << numero.trimmed();
        }
    }
    return emitidos;
}

/// A file that somebody opened and saved may be in UTF-8, where an accent makes its line longer. Some banks leave out
/// the blanks that end a line, which may then still be short.
std::string BytesDoRetorno(const QString& arquivo) {
    const QByteArray bytes = LeArquivo(arquivo);
    const auto inteira = [](const QByteArray& linha) {
        const qsizetype largura = linha.size() - linha.endsWith('\r');
        // A 240 column line with one accent in UTF-8 has 241 bytes and fails. The empty piece
        // after the last line break counts as whole, and a carriage return is not measured.
        return largura == 0 || largura == 240 || largura == 400;
    };
    if (std::ranges::all_of(bytes.split('\n'), inteira)) return bytes.toStdString();
    // A single odd line is enough to have the whole file decoded and written anew in the one-byte
    // encoding, where columns and bytes agree again.
    return ParaCp1252(TextoDosBytes(bytes).toStdString());
}

/// "Nº 1 de março" goes to the bank as "N  1 DE MARCO".
QString ComoNaRemessa(const QString& documento) {
    QString texto = ParaBusca(documento);
    // What is beyond plain ASCII becomes a blank. Blanks are then merged, so it does not matter
    // how many a letter left behind.
    for (QChar& letra : texto)
        if (letra > u'~') letra = ' ';
    return texto.simplified();
}

}  // namespace

bool TOcorrenciaDeRetorno::NomeiaDocumento(const QString& documento) const {
    // Matches the zeros in front of a number but leaves its last digit, so 007 becomes 7 and 000
    // becomes 0.
    static const QRegularExpression Zeros(R"(\b0+(?=\d))");
    constexpr qsizetype Inteiro = 10;
    const QString doBanco = ComoNaRemessa(Documento);
    if (doBanco.isEmpty()) return false;
    if (doBanco == ComoNaRemessa(documento)) return true;
    // Only a document of more than ten characters may have been shortened for the bank, so only
    // there is an ending enough. 00000012345 loses its zeros and is then named by 12345, and by
    // 2345 too.
    return documento.size() > Inteiro && ComoNaRemessa(QString(documento).remove(Zeros)).endsWith(doBanco);
}

std::vector<TOcorrenciaDeRetorno> LeRetorno(const QString& arquivo, const std::vector<TContaBancaria>& contas,
                                            TDataHora agora) {
    const TContaBancaria& conta = contas.front();
    const std::string bytes = BytesDoRetorno(arquivo);
    // The payee starts empty, so that all it holds afterwards is the file's word.
    boleto::TMotorBoleto motor(agora);
    // The bank, the payee's numbers and the convênio have to be set before LerRetorno, which reads
    // the file by them.
    motor.Banco.SetTipoCobranca(conta.Banco());
    motor.LeCedenteRetorno = true;
    motor.NumerosDoCedente = NumerosDoCedente(conta);
    if (conta.Regras().LeComConvenio) motor.Cedente.Convenio = conta.Texto("convenio").remove('.').toStdString();
    motor.NomeArqRetorno = QFileInfo(arquivo).fileName().toStdString();
    try {
        motor.LerRetorno(bytes, motor.NomeArqRetorno);
    } catch (const TErro& erro) {
        // If this throws, its error goes out in place of the reader's.
        ExigeMesmoBanco(motor, conta);
        throw Erro(ParaQt(erro.what()) + "\nNada foi baixado.");
    }
    const TDonos donos(motor, contas);

    // Made after the whole file is read, since the votes of later entries also decide the amounts
    // of the first.
    const TTarifas tarifas(motor, conta.Regras().Do(motor.LayoutRemessa).CreditaSemTarifa);
    const QSet<QString> comAno = EmitidosComAno(motor, contas);
    std::vector<TOcorrenciaDeRetorno> ocorrencias;
    std::map<std::tuple<QString, bool, std::vector<qint64>, TData, TMoeda>, int> pagamentos;
    for (const boleto::TTitulo& titulo : motor.ListadeBoletos) {
        // The reference holds only for this round, as the next emplace_back may move the entries.
        TOcorrenciaDeRetorno& ocorrencia = ocorrencias.emplace_back(OcorrenciaDe(titulo, tarifas));
        const QString numero = NumeroComAno(titulo, conta.Regras().DigitosPorAno);
        const bool temAno = comAno.contains(numero);
        // The number with its year is put in before Identifica, so that the bank's copy is
        // compared with that form. The year is cleared afterwards, because the number already
        // tells it.
        if (temAno) ocorrencia.Numero = numero;
        donos.Identifica(titulo, ocorrencia);
        if (temAno) ocorrencia.Ano = 0;
        // The first of equal payments gets 0, the second 1. When the file is read again,
        // PagamentoLido uses this to match each to its own stored payment. It comes after
        // Identifica because the accounts are part of the key.
        if (motor.LinhasNumeradas && ocorrencia.Pagamento && ocorrencia.Recebido > 0)
            ocorrencia.IguaisAntes = pagamentos[{ocorrencia.Numero, titulo.OcorrenciaOriginal.PodeRepetirOutra(),
                                                 ocorrencia.Contas, ocorrencia.Data, ocorrencia.Recebido}]++;
    }
    return ocorrencias;
}

}  // namespace torvic
