#include "finance/boletos/retorno/retorno.h"

#include <QFileInfo>
#include <QMap>

#include "base/lotes.h"
#include "common/chaves/interruptores.h"
#include "common/numeracao/numeracao.h"
#include "common/titulos/familia.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/relogio.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/retorno/leitura_retorno.h"
#include "finance/contas/visao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

bool EmAberto(const TTitulo& titulo) {
    return titulo.Tipo == Receber && !titulo.Pago();
}

/// "3, total 450,00"
struct TSoma {
    int Quantos = 0;
    TMoeda Total;

    void Soma(TMoeda valor) {
        ++Quantos;
        Total += valor;
    }
    QString Texto() const { return QString::number(Quantos) + ", total " + Formatada(Total); }
};

/// Stores the payments of titles that the caller has locked.
void GravaBaixas(std::span<const TTitulo* const> titulos) {
    constexpr std::size_t PorComando = 250;
    TTransacaoDeTitulos transacao;
    std::vector<qint64> divididos;
    for (const TTitulo* titulo : titulos)
        if (titulo->EhDistribuidor()) divididos.push_back(titulo->Identidade);
    const TAcompanhamento familia(transacao, divididos);
    for (const auto lote : EmLotes(titulos, PorComando)) {
        std::vector<qint64> recnos;
        std::vector<TValor> datas, valores;
        for (const TTitulo* titulo : lote) {
            recnos.push_back(titulo->Recno);
            datas.emplace_back(titulo->DataPagamento);
            valores.emplace_back(titulo->ValorReal);
        }
        const qint64 baixados =
            GravaSql({"update recpag set tipo=?,datapagamento=elt(field(recno,?),?),valorreal=elt(field(recno,?),?),"
                      "conciliado='SIM',? where recno in (?) and concat(tipo) in (?) and ?",
                      CodigoDoTipo(Recebido), recnos, datas, recnos, valores, CarimboDoTitulo(), recnos,
                      CodigosDoTipo(Receber), SemPagamento});
        if (baixados != std::ssize(lote))
            throw TErro("Um título mudou durante a leitura do retorno. Nada foi baixado.");
    }
    familia.Conclui();
    transacao.Confirma();
}

void NumeraDocumentos(std::span<TTitulo> titulos) {
    std::map<QString, std::vector<TTitulo*>> porEmpresa;
    for (TTitulo& titulo : titulos) porEmpresa[titulo.Empresa].push_back(&titulo);
    for (const auto& [empresa, seus] : porEmpresa) {
        const QStringList numeros = ProximosNumeros(empresa, "DC", "recpag", std::ssize(seus));
        for (qsizetype i = 0; i < numeros.size(); ++i) seus[i]->Documento = numeros[i];
    }
}

/// The settlement of one return, inside the caller's transaction.
class TBaixaDeRetorno {
public:
    TBaixaDeRetorno(const TPedidoDeRetorno& pedido, const std::vector<TOcorrenciaDeRetorno>& ocorrencias, TData hoje)
        : pedido_(pedido), hoje_(hoje) {
        QStringList numeros = TextosDe(ocorrencias, &TOcorrenciaDeRetorno::Numero);
        // An entry without a number must not find the titles that have none.
        numeros.removeAll(QString());
        numeros.removeDuplicates();
        constexpr qsizetype PorConsulta = 500;
        for (qsizetype i = 0; i < numeros.size(); i += PorConsulta) TravaOsDeNumero(numeros.mid(i, PorConsulta));
    }

    void Trata(const TOcorrenciaDeRetorno& ocorrencia) {
        TTitulo* const titulo = TituloDe(ocorrencia);
        const bool pago = !ocorrencia.NuncaPaga && (ocorrencia.Recebido > 0 || (usaPrevisto_ && ocorrencia.Pagamento));
        if (!ocorrencia.OutroDono.isEmpty()) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero + ", que é " + ocorrencia.OutroDono;
            if (pago) RelataNaoBaixado(ocorrencia);
        } else if (!pago) {
            RelataSemPagamento(ocorrencia, titulo);
        } else if (!titulo) {
            relatorio_ << " Não localizado boleto número " + ocorrencia.Numero;
            RelataNaoBaixado(ocorrencia);
        } else if (!EmAberto(*titulo)) {
            relatorio_ << " Título encontra-se baixado número:" + ocorrencia.Numero
                       << " Documento :" + titulo->Documento << " Cliente :" + titulo->Cliente;
            RelataNaoBaixado(ocorrencia);
        } else {
            Baixa(ocorrencia, *titulo);
        }
        if (pedido_.Interpretar || ocorrencia.NuncaPaga) Interpreta(ocorrencia);
        relatorio_ << "";
    }

    /// Stores the payments, posts the fees and the interest, and returns the report.
    QStringList Conclui() {
        GravaBaixas(baixados_);
        NumeraDocumentos(lancamentos_);
        InsereTitulos(lancamentos_);

        const QString traco = "------------------------------------------";
        if (pedido_.Interpretar) {
            relatorio_ << traco << "Totais por ocorrências:"
                       << "";
            for (const auto& [codigo, quantas] : totais_.asKeyValueRange()) {
                relatorio_ << codigo + " = " + QString::number(quantas);
            }
        }
        relatorio_ << traco << "Títulos baixados: " + recebidos_.Texto();
        if (faltas_.Quantos > 0) relatorio_ << "Diferenças dos que foram pagos a menor: " + faltas_.Texto();
        if (naoBaixados_.Quantos > 0) relatorio_ << "Pagamentos que não baixaram título: " + naoBaixados_.Texto();
        return relatorio_;
    }

private:
    void TravaOsDeNumero(const QStringList& numeros) {
        const TSql consulta{"select * from recpag where numerodocumento in (?) and ? for update", numeros,
                            TituloDaConta({pedido_.Conta}, {Receber, Recebido})};
        for (const TLinha& linha : LeSql(consulta)) {
            TTitulo titulo = TTitulo::De(linha);
            // A row of interest whose payment was taken back is not what the slip charged.
            if (titulo.Historico == HistoricoDosJuros && EmAberto(titulo)) continue;
            const QString numero = titulo.NumeroDocumento.trimmed();
            titulos_[numero].push_back(std::move(titulo));
        }
    }

    /// Of several titles with one number: the one that this very payment settled before, else one of the slip's value,
    /// else an open one, else the oldest. A cheque's number is typed in the same column, and may equal a slip's.
    TTitulo* TituloDe(const TOcorrenciaDeRetorno& ocorrencia) {
        const auto achados = titulos_.find(ocorrencia.Numero);
        if (achados == titulos_.end()) return nullptr;
        return &*std::ranges::min_element(achados->second, {}, [&](const TTitulo& t) {
            const bool pagoPorEla =
                t.Conciliado && (t.DataPagamento == ocorrencia.Data || t.DataPagamento == ocorrencia.Credito);
            const bool mesmoValor = IguaisEmCentavos(t.ValorPrevisto, ocorrencia.Valor);
            return std::tuple(t.Historico == HistoricoDosJuros, !pagoPorEla, !mesmoValor, !EmAberto(t), t.Recno);
        });
    }

    void Baixa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo) {
        const TMoeda recebido = ocorrencia.Recebido;
        const bool jurosAParte =
            pedido_.Juros.Completo() && ocorrencia.Juros > 0 && (recebido <= 0 || ocorrencia.Juros < recebido);
        const TMoeda juros = jurosAParte ? ocorrencia.Juros : TMoeda();
        // Interest that gets a row of its own is not counted in the title too.
        const TMoeda pago = recebido > 0 ? recebido - juros : titulo.ValorPrevisto;
        titulo.Tipo = Recebido;
        titulo.DataPagamento = pedido_.DataDeCredito ? ocorrencia.Credito : ocorrencia.Data;
        titulo.ValorReal = pago;
        titulo.Conciliado = true;
        baixados_.push_back(&titulo);
        recebidos_.Soma(pago + juros);

        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento;
        if (recebido <= 0) {
            relatorio_ << "    Utilizado o valor previsto [" + Formatada(pago) +
                              "], pois o campo valor recebido no arquivo está 0";
        } else if (!IguaisEmCentavos(recebido, titulo.ValorPrevisto)) {
            relatorio_ << "    Valor recebido diferente do previsto: " + Formatada(recebido);
        }
        relatorio_ << "    Baixado: " + titulo.Cliente + ", recebido " + Formatada(pago + juros);
        if (const TMoeda falta = titulo.ValorPrevisto.Arredondada() - pago - juros; recebido > 0 && falta > 0) {
            relatorio_ << "    PAGO A MENOR: o previsto era " + Formatada(titulo.ValorPrevisto);
            faltas_.Soma(falta);
        }
        if (pedido_.Tarifa.Completo() && ocorrencia.Tarifa > 0) {
            Lanca(titulo, Pago, ocorrencia.Tarifa, pedido_.Tarifa, "Tarifa Bancária lançada por Baixa Automática");
        }
        if (jurosAParte) Lanca(titulo, Recebido, juros, pedido_.Juros, HistoricoDosJuros);
    }

    void Lanca(const TTitulo& origem, TTipoTitulo tipo, TMoeda valor, const TDestinoDeLancamento& destino,
               const QString& historico) {
        lancamentos_.push_back({.Tipo = tipo,
                                .Empresa = origem.Empresa,
                                .Cliente = origem.Cliente,
                                .DataDocumento = hoje_,
                                .DataVencimento = hoje_,
                                .ValorPrevisto = valor,
                                .DataPagamento = hoje_,
                                .ValorReal = valor,
                                .Conciliado = true,
                                .CustoPrincipal = destino.CentroDeResultado,
                                .CustoSecundario = destino.PlanoDeContas,
                                .FormaPagamento = "DINHEIRO",
                                .ClienteConta = origem.ClienteConta,
                                .NumeroDocumento = origem.NumeroDocumento,
                                .Historico = historico,
                                .NovoVinculo = {TParentesco::Banco, origem.Identidade}});
    }

    void RelataNaoBaixado(const TOcorrenciaDeRetorno& ocorrencia) {
        relatorio_ << " Valor recebido :" + Formatada(ocorrencia.Recebido);
        naoBaixados_.Soma(ocorrencia.Recebido);
    }

    void RelataSemPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo) {
        relatorio_ << (ocorrencia.Recebido > 0 ? " OCORRÊNCIA SEM PAGAMENTO" : " VALOR RECEBIDO ZERADO")
                   << " Título no arquivo de retorno número : " + ocorrencia.Numero;
        if (titulo) {
            relatorio_ << " Documento no sistema :" + titulo->Documento
                       << " Valor previsto no sistema :" + Formatada(titulo->ValorPrevisto)
                       << " Cliente :" + titulo->Cliente;
        } else {
            relatorio_ << " Título não encontrado no contas a receber / recebido";
        }
        relatorio_ << " OBS: para qualquer dúvida, verifique a situação com o seu banco!";
    }

    void Interpreta(const TOcorrenciaDeRetorno& ocorrencia) {
        relatorio_ << " [" + ocorrencia.Descricao + "]"
                   << " Código Ocorrência banco: " + ocorrencia.Codigo;
        if (!ocorrencia.Motivos.isEmpty()) relatorio_ << " Descrição motivo: " + ocorrencia.Motivos.join("; ");
        ++totais_[ocorrencia.Codigo];
    }

    const TPedidoDeRetorno& pedido_;
    const TData hoje_;
    const bool usaPrevisto_ = ConfigAtiva("baixausarvalorprevisto");
    std::unordered_map<QString, std::vector<TTitulo>> titulos_;
    std::vector<const TTitulo*> baixados_;
    TSoma recebidos_, faltas_, naoBaixados_;
    std::vector<TTitulo> lancamentos_;
    QMap<QString, int> totais_;
    QStringList relatorio_;
};

/// A long report takes several rows, since one holds 64 KB.
void RegistraNoLog(const QString& arquivo, const QStringList& relatorio) {
    constexpr qsizetype PorLinhaDoLog = 60'000;
    QString parte;
    for (qsizetype i = 0; i < relatorio.size(); ++i) {
        parte += "\r\n" + relatorio[i];
        if (parte.size() < PorLinhaDoLog && i + 1 < relatorio.size()) continue;
        GravaLog("Baixa Banco Automática", "Arquivo:" + QFileInfo(arquivo).fileName() + std::exchange(parte, {}));
    }
}

}  // namespace

QStringList LerRetornoBaixa(const TPedidoDeRetorno& pedido) {
    // The form that asks for this opens from the payables too.
    if (!Concedido(VisaoDoTipo(Receber).Direitos.Ver))
        throw Erro(", para ler o retorno do banco é preciso o direito de ver contas a receber !!!");
    const TDataHora agora = DataHoraServidor();
    const std::vector<TOcorrenciaDeRetorno> ocorrencias =
        LeRetorno(pedido.Arquivo, TContaBancaria::Le(pedido.Conta), agora);
    if (ocorrencias.empty()) return {"O arquivo de retorno não traz nenhum título."};
    TTrabalhoLongo trabalho("Baixando os títulos do retorno");

    TTransacaoDeTitulos transacao;
    TContaBancaria::Trava(transacao, pedido.Conta);
    TBaixaDeRetorno baixa(pedido, ocorrencias, agora.Data);
    for (std::size_t i = 0; i < ocorrencias.size(); ++i) {
        trabalho.Avanca(static_cast<qint64>(i), std::ssize(ocorrencias));
        baixa.Trata(ocorrencias[i]);
    }
    const QStringList relatorio = baixa.Conclui();
    transacao.Confirma();

    RegistraNoLog(pedido.Arquivo, relatorio);
    return relatorio;
}

}  // namespace torvic
