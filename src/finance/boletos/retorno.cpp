/*
 * Settles the titles that a bank's return file reports as paid, posts the fees and interest that
 * came with them, and gives back a report in text. `LerRetornoBaixa` drives it in a fixed order:
 * read the file, open the transaction, lock the account, load and lock the titles, treat the
 * entries in file order, insert the gathered postings, commit. `TBaixaDeRetorno` keeps titles,
 * postings, totals and report between those steps. The log is written only after the commit, so it
 * never tells of a settlement that failed.
 */
#include "finance/boletos/retorno.h"

#include <QFileInfo>
#include <QMap>

#include "common/chaves/interruptores.h"
#include "common/numeracao/numeracao.h"
#include "core/avisos.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/relogio.h"
#include "finance/boletos/leitura_retorno.h"
#include "finance/boletos/nosso_numero.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

bool EmAberto(const TTitulo& titulo) {
    return titulo.Tipo == Receber && !titulo.Pago();
}

/// The settlement of one return, inside the caller's transaction.
class TBaixaDeRetorno {
public:
    TBaixaDeRetorno(const TPedidoDeRetorno& pedido, const std::vector<TOcorrenciaDeRetorno>& ocorrencias, TData hoje)
        : pedido_(pedido), hoje_(hoje) {
        QStringList numeros = TextosDe(ocorrencias, &TOcorrenciaDeRetorno::Numero);
        // An entry without a number must not find the titles that have none.
        numeros.removeAll(QString());
        constexpr qsizetype PorConsulta = 500;
        // A number that recurs in two batches reads its rows again, without effect, since only a
        // strictly better row replaces the one held.
        for (qsizetype i = 0; i < numeros.size(); i += PorConsulta) TravaOsDeNumero(numeros.mid(i, PorConsulta));
    }

    void Trata(const TOcorrenciaDeRetorno& ocorrencia) {
        TTitulo* const titulo = TituloDe(ocorrencia.Numero);
        // `NuncaPaga` outweighs any amount. An entry with nothing received settles its title only
        // if it is a payment and the setting allows the expected value to stand in; otherwise it
        // is merely reported.
        if (ocorrencia.NuncaPaga || (ocorrencia.Recebido <= 0 && !(usaPrevisto_ && ocorrencia.Pagamento))) {
            RelataSemPagamento(ocorrencia, titulo);
        } else if (!titulo) {
            // An amount received for an unknown number changes no title; the report line is its
            // only trace.
            relatorio_ << " Não localizado boleto número " + ocorrencia.Numero;
        } else if (!Baixa(ocorrencia, *titulo)) {
            relatorio_ << " Título encontra-se baixado número:" + ocorrencia.Numero
                       << " Documento :" + titulo->Documento << " Cliente :" + titulo->Cliente;
        }
        if (pedido_.Interpretar) Interpreta(ocorrencia);
        relatorio_ << "";
    }

    /// Posts the fees and the interest, and returns the report.
    QStringList Conclui() {
        // Must run before the commit, and once: the list is not emptied, so a second call would
        // insert the same postings again.
        InsereTitulos(lancamentos_);
        // Totals exist only when the request asked for interpretation. The map lists them in order
        // of code.
        if (totais_.isEmpty()) return relatorio_;
        relatorio_ << "------------------------------------------"
                   << "Totais por ocorrências:"
                   << "";
        for (const auto& [codigo, quantas] : totais_.asKeyValueRange()) {
            relatorio_ << codigo + " = " + QString::number(quantas);
        }
        return relatorio_;
    }

private:
    void TravaOsDeNumero(const QStringList& numeros) {
        // `for update` holds the rows until the transaction ends, so nobody else can settle them
        // between this read and `Baixa`. Received titles are read too, so that one already settled
        // is reported as such and not as unknown.
        const TSql consulta{"select * from recpag where numerodocumento in (?) and ? for update", numeros,
                            TituloDaConta(pedido_.Conta, {Receber, Recebido})};
        for (const TLinha& linha : LeSql(consulta)) {
            const TTitulo titulo = TTitulo::De(linha);
            const auto [lugar, novo] = titulos_.try_emplace(titulo.NumeroDocumento.trimmed(), titulo);
            // The open one, or else the oldest: a later one is the row of its interest.
            const auto ordem = [](const TTitulo& t) { return std::pair(!EmAberto(t), t.Recno); };
            // An open title with `Recno` 90 gives (false, 90) and goes before a received one with
            // 12, (true, 12). The rows that `Lanca` makes carry the number of their title, so
            // several rows for one number are normal.
            if (!novo && ordem(titulo) < ordem(lugar->second)) lugar->second = titulo;
        }
    }

    // The pointer stays good because the map does not change after the constructor.
    TTitulo* TituloDe(const QString& numero) {
        const auto achado = titulos_.find(numero);
        return achado == titulos_.end() ? nullptr : &achado->second;
    }

    /// Interest that gets a row of its own is not counted in the title too.
    static TMoeda ValorPago(const TOcorrenciaDeRetorno& ocorrencia, TMoeda previsto, bool jurosAParte) {
        if (ocorrencia.Recebido <= 0) return previsto;
        if (!jurosAParte) return ocorrencia.Recebido;
        // With 100 expected and 3 of interest, a receipt of 103 puts 100 in the title; a receipt
        // of 60 puts 57. The expected value is rounded first, so that a fraction of a cent does
        // not make a full payment look short.
        const bool pagouMenos = ocorrencia.Recebido < previsto.Arredondada();
        return pagouMenos ? ocorrencia.Recebido - ocorrencia.Juros : previsto;
    }

    bool Baixa(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        const TMoeda recebido = ocorrencia.Recebido;
        // Interest must be less than the amount received, or `ValorPago` could subtract its way to
        // zero or below. With nothing received, the title takes the expected value and no
        // subtraction happens.
        const bool jurosAParte =
            pedido_.Juros.Completo() && ocorrencia.Juros > 0 && (recebido <= 0 || ocorrencia.Juros < recebido);
        const TData data = pedido_.DataDeCredito ? ocorrencia.Credito : ocorrencia.Data;
        const TMoeda pago = ValorPago(ocorrencia, titulo.ValorPrevisto, jurosAParte);
        // Comes before any report line or posting, so a refused title leaves neither. The copies
        // in `titulos_` are not updated by a settlement: for a second entry of the same number,
        // the answer of `BaixaTitulo` decides, not `EmAberto`.
        if (!EmAberto(titulo) || !BaixaTitulo(titulo, data, pago, "conciliado='SIM'")) return false;

        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento;
        if (recebido <= 0) {
            relatorio_ << "    Utilizado o valor previsto [" + Formatada(pago) +
                              "], pois o campo valor recebido no arquivo está 0";
        } else if (!IguaisEmCentavos(recebido, titulo.ValorPrevisto)) {
            relatorio_ << "    Valor recebido diferente do previsto: " + Formatada(recebido);
        }
        // Without a complete destination the fee is not posted, and the title is settled all the
        // same.
        if (pedido_.Tarifa.Completo() && ocorrencia.Tarifa > 0) {
            Lanca(titulo, Pago, ocorrencia.Tarifa, pedido_.Tarifa, "Tarifa Bancária lançada por Baixa Automática");
        }
        if (jurosAParte) {
            Lanca(titulo, Recebido, ocorrencia.Juros, pedido_.Juros,
                  "Juros pago por cliente lançada por Baixa Automática");
        }
        return true;
    }

    // Only queues the row; `Conclui` inserts it. It is born settled, with today's date throughout
    // and not that of the return, and takes its document number at once, so each posting draws its
    // own.
    void Lanca(const TTitulo& origem, TTipoTitulo tipo, TMoeda valor, const TDestinoDeLancamento& destino,
               const QString& historico) {
        lancamentos_.push_back({.Tipo = tipo,
                                .Empresa = origem.Empresa,
                                .Cliente = origem.Cliente,
                                .Documento = ProximoNumero(origem.Empresa, "DC", "recpag"),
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
                                .Historico = historico});
    }

    void RelataSemPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo) {
        // An amount above zero gets here only through `NuncaPaga`.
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

    // Held by reference: the request must outlive this object.
    const TPedidoDeRetorno& pedido_;
    const TData hoje_;
    // Read once, so that all entries of a return follow the same rule.
    const bool usaPrevisto_ = ConfigAtiva("baixausarvalorprevisto");
    std::unordered_map<QString, TTitulo> titulos_;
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
        // A row is closed after the line that reaches the limit, so no line is split, and the last
        // line closes whatever is left. An empty report writes no row.
        if (parte.size() < PorLinhaDoLog && i + 1 < relatorio.size()) continue;
        GravaLog("Baixa Banco Automática", "Arquivo:" + QFileInfo(arquivo).fileName() + std::exchange(parte, {}));
    }
}

}  // namespace

QStringList LerRetornoBaixa(const TPedidoDeRetorno& pedido) {
    const TData hoje = DataServidor();
    // Read before the transaction opens, so a file that cannot be read fails without holding any
    // lock.
    const std::vector<TOcorrenciaDeRetorno> ocorrencias = LeRetorno(pedido.Arquivo, TContaBancaria::Le(pedido.Conta));
    TProgresso progresso("Baixando os títulos do retorno", static_cast<int>(ocorrencias.size()));

    TTransacaoDeTitulos transacao;
    TContaBancaria::Trava(transacao, pedido.Conta);
    // Its constructor already locks titles, so it must come after the transaction and the lock on
    // the account.
    TBaixaDeRetorno baixa(pedido, ocorrencias, hoje);
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias) {
        baixa.Trata(ocorrencia);
        progresso.Avanca();
    }
    const QStringList relatorio = baixa.Conclui();
    transacao.Confirma();

    RegistraNoLog(pedido.Arquivo, relatorio);
    return relatorio;
}

}  // namespace torvic
