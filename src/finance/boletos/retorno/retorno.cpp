#include "finance/boletos/retorno/retorno.h"

#include <QFileInfo>

#include "common/chaves/interruptores.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "finance/boletos/retorno/boletos_no_banco.h"
#include "finance/boletos/retorno/conferencia_do_retorno.h"
#include "finance/boletos/retorno/estornos_do_retorno.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/visao.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// Whether the payment brings more than the title still lacks. One that was paid at a discount lacks that much.
bool PagaDeMais(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
    const TMoeda falta = titulo.ValorPrevisto.Arredondada() - titulo.ValorReal;
    return falta <= 0 || ocorrencia.Recebido - ocorrencia.Juros > falta;
}

/// The title and, where what was missing of it was paid in part in its turn, those that had that.
std::vector<qint64> ComRestos(qint64 titulo) {
    return LeSql({"with recursive pago as (select id_titulo from recpag where id_titulo=? union select r.id_titulo "
                  "from pago join recpag r on r.id_origem=pago.id_titulo and r.vinculo='S') select * from pago",
                  titulo})
        .Inteiros();
}

/// What was posted as still owed, if it was given up, or a split or an agreement has put other titles in its place;
/// otherwise 0.
qint64 EmOutrosTitulos(const TSql& resto) {
    return LeSql({"select id_titulo from recpag where ? and (concat(tipo) in (?) or documentoauxiliar like 'DT%{%') "
                  "union all select id_titulo from hstconta where ? and documentoauxiliar like 'DT%{%' union all "
                  "select id_titulo from hstcobra where ? limit 1",
                  resto, CodigosDoTipo(Perdido), resto, resto})
        .Valor()
        .Inteiro();
}

/// Takes the entries of one return, inside the caller's transaction: finds each one's title, decides what the entry
/// means for it, and hands it to whoever does that.
class TBaixaDeRetorno {
public:
    TBaixaDeRetorno(const TTransacaoDeTitulos& transacao, const TPedidoDeRetorno& pedido,
                    const std::vector<TContaBancaria>& contas, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                    TData hoje)
        : relatorio_(pedido.Interpretar),
          fatos_(transacao),
          boletos_(contas, ocorrencias, fatos_),
          conferencia_(pedido.Conta, ocorrencias, fatos_, relatorio_),
          lancamentos_(transacao, pedido, hoje, boletos_, fatos_),
          estornos_(pedido, boletos_, fatos_, lancamentos_, relatorio_),
          noBanco_(pedido.Conta, ocorrencias, boletos_, fatos_, relatorio_) {}

    void Trata(TOcorrenciaDeRetorno& ocorrencia) {
        boletos_.ReconheceContaAlterada(ocorrencia);
        const TDonoDoBoleto dono = boletos_.DonoDe(ocorrencia);
        const bool pago = !ocorrencia.NuncaPaga && (ocorrencia.Recebido > 0 || (usaPrevisto_ && ocorrencia.Pagamento));
        if (const QString porque = conferencia_.PorqueIgnora(ocorrencia, dono, pago); !porque.isEmpty()) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero + porque;
            if (pago) relatorio_.NaoBaixado(ocorrencia);
            if (pago && ocorrencia.DeOutraConta)
                relatorio_ << " Se essa conta também é sua, leia este mesmo arquivo com ela";
        } else if (pago) {
            conferencia_.ComparaDocumento(ocorrencia, dono);
            Recebe(ocorrencia, dono);
        } else if (!ocorrencia.Estorno || !estornos_.Estorna(ocorrencia, dono)) {
            relatorio_.SemPagamento(ocorrencia, dono.Titulo);
            noBanco_.Trata(ocorrencia, dono);
        }
        relatorio_.Encerra(ocorrencia);
    }

    /// Stores all that is left to store, and returns the report.
    QStringList Conclui() {
        lancamentos_.Grava();
        conferencia_.Conclui();
        noBanco_.Conclui();
        return relatorio_.Conclui();
    }

private:
    void Recebe(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        const TFatoDeTitulo* lido = fatos_.PagamentoLido(ocorrencia);
        const TData estorno = lido ? TData() : fatos_.EstornadoAntes(ocorrencia);
        if (estorno > ocorrencia.Data) {
            // The bank keeps its fee.
            if (dono.Titulo) lancamentos_.LancaTarifa(ocorrencia, *dono.Titulo, dono.Conta);
            fatos_.Anota({dono.Identidade, TFato::Devolvido, dono.Conta, ocorrencia.Numero, ocorrencia.Data,
                          ocorrencia.Recebido});
            lido = fatos_.PagamentoLido(ocorrencia);
        } else if (!estorno.Vazia()) {
            relatorio_ << " ATENÇÃO: o banco devolveu nesse mesmo dia um pagamento do boleto número " +
                              ocorrencia.Numero + ". Confira no extrato se este ficou na conta";
        }
        TTitulo* titulo = lido ? boletos_.Titulo(lido->Titulo) : nullptr;
        if (!titulo) titulo = dono.Titulo;
        const bool devolvido = lido && lido->Fato == TFato::Devolvido;
        if (titulo && !devolvido && titulo->AReceber()) {
            if (!dono.Emitido && titulo == dono.Titulo) {
                // The title only bore the number. From now on no edit parts it from its slip.
                fatos_.Anota({dono.Identidade, TFato::Emissao, dono.Conta, ocorrencia.Numero, TData(),
                              titulo->ValorDevido(), titulo->Documento});
            }
            Baixa(ocorrencia, *titulo, dono.Conta);
        } else if (titulo && !lido && ocorrencia.Pagamento && boletos_.PagoPeloBoleto(ocorrencia, *titulo)) {
            const TDonoDoBoleto outro =
                PagaDeMais(ocorrencia, *titulo) ? boletos_.OutroEmAberto(ocorrencia) : TDonoDoBoleto();
            if (outro.Titulo)
                Baixa(ocorrencia, *outro.Titulo, outro.Conta);
            else
                Completa(ocorrencia, *titulo, dono.Conta);
        } else {
            NaoBaixa(ocorrencia, dono, titulo, lido);
        }
    }

    /// No open title is left for the payment. The clerk is told all that helps her to see where it belongs.
    void NaoBaixa(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, const TTitulo* titulo,
                  const TFatoDeTitulo* lido) {
        const bool recebido = titulo && titulo->Tipo == Recebido;
        if (recebido) {
            relatorio_.JaBaixado(ocorrencia, *titulo);
        } else {
            relatorio_ << " Não localizado boleto número " + ocorrencia.Numero;
            relatorio_.NaoBaixado(ocorrencia);
        }
        if (lido && lido->Fato == TFato::Devolvido) {
            relatorio_ << " Situação: o banco devolveu esse pagamento depois";
        } else if (dono.Identidade != 0) {
            relatorio_ << " Situação: " + TextoDaSituacao(ParadeiroDe(dono.Identidade, titulo));
        }
        // Settled by hand on that day, it passes for this payment, whose interest would be missing, or all of it.
        if (recebido && !titulo->EhOrigemDeDivisao() && !lido && ocorrencia.Recebido > 0 &&
            !IguaisEmCentavos(titulo->ValorReal, ocorrencia.Recebido)) {
            const QString resto = OQueFica(*titulo, {TParentesco::Saldo});
            relatorio_ << " ATENÇÃO: ele está baixado com " + Formatada(titulo->ValorReal) +
                              ". Se foi por este pagamento, corrija o valor; se foi por outro, falta lançar este" +
                              (resto.isEmpty() ? "" : ". O que faltava pagar: " + resto);
        }
        // All that tells whose it is, as after a restore, which loses the titles posted since its backup.
        if (!titulo && !ocorrencia.Documento.isEmpty() && ocorrencia.Documento != ocorrencia.Numero)
            relatorio_ << " Documento no banco :" + ocorrencia.Documento;
    }

    void Baixa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
        const TMoeda recebido = lancamentos_.Baixa(ocorrencia, titulo, conta);
        relatorio_.Recebeu(titulo, recebido);
        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento;
        if (ocorrencia.Recebido <= 0) {
            relatorio_ << "    Utilizado o valor previsto [" + Formatada(titulo.ValorPrevisto) +
                              "], pois o campo valor recebido no arquivo está 0";
        } else if (!IguaisEmCentavos(recebido, titulo.ValorPrevisto)) {
            relatorio_ << "    Valor recebido diferente do previsto: " + Formatada(recebido);
        }
        relatorio_ << "    Baixado: " + titulo.Cliente + ", recebido " + Formatada(recebido);
        if (const TMoeda falta = titulo.ValorPrevisto.Arredondada() - recebido; ocorrencia.Recebido > 0 && falta > 0)
            relatorio_.PagoAMenor(titulo, falta, ocorrencia.Desconto);
        conferencia_.ComparaBoleto(ocorrencia, titulo);
    }

    /// A further payment of a slip whose title is settled: the bank lets a payer pay in parts. It pays what was posted
    /// as still owed, or else adds to what the title was paid.
    void Completa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
        lancamentos_.Grava();
        const TSql resto{"vinculo='S' and id_origem in (?)", ComRestos(titulo.Identidade)};
        const std::vector<TTitulo> restos = LeTitulos(
            TSelecao{.Tabela = "recpag",
                     .Condicao = {"? and concat(tipo) in (?) and ?", resto, CodigosDoTipo(Receber), SemPagamento},
                     .Ordem = "recno"});
        if (!restos.empty()) {
            TTitulo& devido = boletos_.Adota(TravaTitulo(restos.front()));
            if (PagaDeMais(ocorrencia, devido)) DestacaPagoDeNovo(ocorrencia, devido);
            Baixa(ocorrencia, devido, conta);
            return;
        }
        if (const qint64 outro = EmOutrosTitulos(resto)) {
            relatorio_.JaBaixado(ocorrencia, titulo);
            relatorio_ << " Situação do que faltava pagar: " + TextoDaSituacao(ParadeiroDe(outro));
            return;
        }
        // The client may have brought what was missing to the counter.
        if (PagaDeMais(ocorrencia, titulo) || Existe("recpag", resto) || Existe("hstconta", resto))
            DestacaPagoDeNovo(ocorrencia, titulo);
        lancamentos_.Acrescenta(ocorrencia, titulo, conta);
        relatorio_.Recebeu(titulo, ocorrencia.Recebido);
        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento
                   << "    Outro pagamento do mesmo boleto: " + titulo.Cliente + ", recebido " +
                          Formatada(ocorrencia.Recebido);
    }

    void DestacaPagoDeNovo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        relatorio_.Destaca(TAtencao::PagoDeNovo, " [" + titulo.Documento + "] de " + titulo.Cliente + ": boleto " +
                                                     ocorrencia.Numero + ", mais " + Formatada(ocorrencia.Recebido) +
                                                     " em " + FormataData("dd/mm/yyyy", ocorrencia.Data));
    }

    const bool usaPrevisto_ = ConfigAtiva("baixausarvalorprevisto");
    TRelatorioDoRetorno relatorio_;
    TFatosDoRetorno fatos_;
    TBoletosDoRetorno boletos_;
    TConferenciaDoRetorno conferencia_;
    TLancamentosDoRetorno lancamentos_;
    TEstornosDoRetorno estornos_;
    TBoletosNoBanco noBanco_;
};

struct TRetornoLido {
    std::vector<TContaBancaria> Contas;
    std::vector<TOcorrenciaDeRetorno> Ocorrencias;
};

/// Companies may each have an account of that name, and the file tells whose it is.
TRetornoLido LeDaContaCerta(const TPedidoDeRetorno& pedido, TDataHora agora) {
    const TResultado homonimas = LeSql({"select * from conta where clienteconta=? order by recno", pedido.Conta});
    if (homonimas.Total() < 2) {
        const std::vector<TContaBancaria> contas = TContaBancaria::Le(pedido.Conta).ComIrmas();
        return {contas, LeRetorno(pedido.Arquivo, contas, agora)};
    }
    std::optional<TRetornoLido> melhor;
    const auto alheias = [](const TRetornoLido& lido) {
        return std::ranges::count_if(lido.Ocorrencias, [](const auto& o) { return o.Contas.empty(); });
    };
    std::exception_ptr recusa;
    for (const TLinha& linha : homonimas) {
        try {
            TRetornoLido lido{TContaBancaria(linha).ComIrmas(), {}};
            lido.Ocorrencias = LeRetorno(pedido.Arquivo, lido.Contas, agora);
            if (!melhor || alheias(lido) < alheias(*melhor)) melhor = std::move(lido);
        } catch (const TErroSql&) {
            throw;
        } catch (const TErro&) {
            if (!recusa) recusa = std::current_exception();
        }
    }
    if (!melhor) std::rethrow_exception(recusa);
    return std::move(*melhor);
}

/// A long report takes several rows, since one holds 64 KB.
void RegistraNoLog(const QString& arquivo, const QStringList& relatorio) {
    constexpr qsizetype PorLinhaDoLog = 60'000;
    QStringList partes;
    QString parte;
    for (qsizetype i = 0; i < relatorio.size(); ++i) {
        parte += "\r\n" + relatorio[i];
        if (parte.size() < PorLinhaDoLog && i + 1 < relatorio.size()) continue;
        partes << "Arquivo:" + QFileInfo(arquivo).fileName() + std::exchange(parte, {});
    }
    GravaLog("Baixa Banco Automática", partes);
}

}  // namespace

QStringList LerRetornoBaixa(const TPedidoDeRetorno& pedido) {
    // The form that asks for this opens from the payables too.
    if (!Concedido(VisaoDoTipo(Receber).Direitos.Ver))
        throw Erro(", para ler o retorno do banco é preciso o direito de ver contas a receber !!!");
    const TDataHora agora = DataHoraServidor();
    auto [contas, ocorrencias] = LeDaContaCerta(pedido, agora);
    if (ocorrencias.empty()) return {"O arquivo de retorno não traz nenhum título."};
    TTrabalhoLongo trabalho("Baixando os títulos do retorno");

    TTransacaoDeTitulos transacao;
    ExigeNomeCadastrado(transacao, &TTitulo::ClienteConta, pedido.Conta);
    for (const TDestinoDeLancamento& destino : {pedido.Tarifa, pedido.Juros}) {
        if (!destino.Completo()) continue;
        ExigeNomeCadastrado(transacao, &TTitulo::CustoPrincipal, destino.CentroDeResultado);
        ExigeNomeCadastrado(transacao, &TTitulo::CustoSecundario, destino.PlanoDeContas);
    }
    TravaComIrmas(transacao, contas.front().Linha());
    TBaixaDeRetorno baixa(transacao, pedido, contas, ocorrencias, agora.Data);
    for (std::size_t i = 0; i < ocorrencias.size(); ++i) {
        trabalho.Avanca(static_cast<qint64>(i), std::ssize(ocorrencias));
        baixa.Trata(ocorrencias[i]);
    }
    const QStringList relatorio = baixa.Conclui();
    // Whoever cancels too late is told what was settled.
    const TTrabalhoLongo::TSemCancelar inteiro;
    transacao.Confirma();

    RegistraNoLog(pedido.Arquivo, relatorio);
    return relatorio;
}

}  // namespace torvic
