#include "finance/boletos/retorno/retorno.h"

#include <QFileInfo>
#include <QMap>
#include <QRegularExpression>

#include "base/lotes.h"
#include "common/chaves/interruptores.h"
#include "common/numeracao/numeracao.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "db/schema/formas.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/retorno/boletos_do_retorno.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/visao.h"
#include "finance/titulos/nomes.h"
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

/// Stores the payments of titles that the caller has locked. Those in `deOutraConta` go to `conta`.
void GravaBaixas(const TTransacaoDeTitulos& transacao, std::span<TTitulo* const> titulos,
                 const std::vector<qint64>& deOutraConta, const QString& conta) {
    constexpr std::size_t PorComando = 250;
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
    if (!deOutraConta.empty())
        GravaSql({"update recpag set clienteconta=?,? where recno in (?)", conta, MomentoDaAlteracao, deOutraConta});
    familia.Conclui();
    for (TTitulo* titulo : titulos) titulo->CodigoLido = CodigoDoTipo(Recebido);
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
    TBaixaDeRetorno(const TTransacaoDeTitulos& transacao, const TPedidoDeRetorno& pedido,
                    const std::vector<TContaBancaria>& contas, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                    TData hoje)
        : transacao_(transacao), pedido_(pedido), hoje_(hoje), boletos_(transacao, contas, ocorrencias) {
        // A fee and interest for each.
        lancamentos_.reserve(2 * ocorrencias.size());
    }

    void Trata(TOcorrenciaDeRetorno& ocorrencia) {
        boletos_.ReconheceContaAlterada(ocorrencia);
        const TDonoDoBoleto dono = boletos_.DonoDe(ocorrencia);
        const bool pago = !ocorrencia.NuncaPaga && (ocorrencia.Recebido > 0 || (usaPrevisto_ && ocorrencia.Pagamento));
        if (!ocorrencia.OutroDono.isEmpty()) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero + ", que é " + ocorrencia.OutroDono;
            if (pago) RelataNaoBaixado(ocorrencia);
            if (pago && ocorrencia.DeOutraConta)
                relatorio_ << " Se essa conta também é sua, leia este mesmo arquivo com ela";
        } else if (dono.Titulo && (ocorrencia.DigitoErrado || (ocorrencia.CopiaDifere && dono.Emitido)) &&
                   !NomeiaTitulo(ocorrencia, *dono.Titulo)) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero +
                              ": o próprio arquivo mostra que um dígito dele está errado. Confira com o banco o "
                              "documento [" +
                              ocorrencia.Documento + ']';
            if (pago) RelataNaoBaixado(ocorrencia);
        } else if (dono.Titulo && DeOutroAno(ocorrencia, *dono.Titulo)) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero + ", de " + QString::number(ocorrencia.Ano) +
                              ": o documento que tem aqui esse número é de " +
                              QString::number(dono.Titulo->DataDocumento.Ano());
            if (pago) RelataNaoBaixado(ocorrencia);
        } else if (pago && dono.Titulo && DeOutroBoleto(ocorrencia, dono)) {
            relatorio_ << " Ignorado o boleto número " + ocorrencia.Numero + ", do documento [" + ocorrencia.Documento +
                              "], de " + Formatada(ocorrencia.Valor) + ": aqui esse número é do documento [" +
                              dono.Titulo->Documento + "], de " + Formatada(dono.Titulo->ValorPrevisto) +
                              ". Confira com o banco de quem ele é";
            RelataNaoBaixado(ocorrencia);
        } else if (pago) {
            if (dono.Titulo) ComparaDocumento(ocorrencia, dono);
            Recebe(ocorrencia, dono);
        } else if (!ocorrencia.Estorno || !Estorna(ocorrencia, dono)) {
            RelataSemPagamento(ocorrencia, dono.Titulo);
            if (ocorrencia.Recusado && dono.Titulo) ApontaRecusado(ocorrencia, dono);
            if (ocorrencia.Baixado && dono.Titulo) ApontaBaixado(ocorrencia, dono);
            if (ocorrencia.Protesto && dono.Identidade != 0) ApontaProtesto(ocorrencia, dono);
            if (!ocorrencia.NovoVencimento.Vazia()) LembraVencimento(ocorrencia);
        }
        if (pedido_.Interpretar || ocorrencia.NuncaPaga) Interpreta(ocorrencia);
        relatorio_ << "";
    }

    /// Stores all that is left to store, and returns the report.
    QStringList Conclui() {
        Grava();
        const QString traco = "------------------------------------------";
        if (pedido_.Interpretar) {
            relatorio_ << traco << "Totais por ocorrências:"
                       << "";
            for (const auto& [codigo, quantas] : totais_.asKeyValueRange()) {
                relatorio_ << codigo + " = " + QString::number(quantas);
            }
        }
        const auto destaca = [&](const QString& aviso, const QStringList& boletos) {
            if (!boletos.isEmpty()) relatorio_ << traco << "ATENÇÃO: " + aviso << boletos;
        };
        if (devolveDocumentos_)
            destaca("o banco tem estes boletos com outro documento. Confira quem os pagou:", outroDocumento_);
        destaca("o banco tem estes boletos em nome de outro cliente. Se foi ele quem pagou, desfaça a baixa",
                deOutroPagador_);
        destaca(
            "estes títulos foram pagos por um boleto antigo. Se o novo foi ao banco, peça a baixa dele: o cliente "
            "ainda pode pagá-lo, ou ser protestado",
            substituidos_);
        destaca("estes boletos já tinham sido pagos. Se o cliente pagou duas vezes, devolva o que sobrou",
                pagosDeNovo_);
        QStringList baixados;
        for (const auto& [identidade, boleto] : baixadosPeloBanco_) {
            const TTitulo* const titulo = boletos_.Titulo(identidade);
            if (titulo && EmAberto(*titulo)) baixados << boleto;
        }
        destaca(
            "o banco deu baixa destes boletos, e ninguém mais consegue pagá-los. Se o cliente ainda vai pagar por "
            "boleto, apague o número do título, mude o vencimento e emita outro",
            baixados);
        destaca(
            "o banco está protestando clientes por boletos que eles não devem mais. Peça a ele ainda hoje que "
            "suste ou cancele o protesto",
            protestados_);
        destaca(
            "o banco recusou estes boletos. Se não estavam registrados, ninguém consegue pagá-los: corrija o que "
            "diz o motivo e faça outra remessa deles",
            recusados_);
        relatorio_ << traco << "Títulos baixados: " + recebidos_.Texto();
        TSoma faltas;
        for (const auto& [titulo, falta] : faltas_) {
            if (falta > 0) faltas.Soma(falta);
        }
        if (faltas.Quantos > 0) relatorio_ << "Diferenças dos que foram pagos a menor: " + faltas.Texto();
        if (naoBaixados_.Quantos > 0) relatorio_ << "Pagamentos que não baixaram título: " + naoBaixados_.Texto();
        if (devolvidos_ > 0) relatorio_ << "Pagamentos devolvidos pelo banco: " + QString::number(devolvidos_);
        return relatorio_;
    }

private:
    bool DeOutroAno(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        return ocorrencia.Ano != 0 && !titulo.DataDocumento.Vazia() && ocorrencia.Ano != titulo.DataDocumento.Ano() &&
               !NomeiaTitulo(ocorrencia, titulo);
    }

    /// Whether the bank may have another slip under the number of that open title's own. Somebody set the account's
    /// last number back, or another program had given it out.
    static bool PodeSerOutro(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        return dono.Emitido && EmAberto(*dono.Titulo) && !ocorrencia.Documento.isEmpty() &&
               ocorrencia.Documento != ocorrencia.Numero;
    }

    /// Whether that holds for the document and the value which the title has, or its slip had.
    template <typename TCondicao>
    bool AlgumaVez(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, TCondicao condicao) {
        return condicao(titulo.Documento, titulo.ValorPrevisto) ||
               std::ranges::any_of(boletos_.Fatos(ocorrencia, TFato::Emissao), [&](const TFatoDeTitulo* f) {
                   return f->Titulo == titulo.Identidade && condicao(f->Documento, f->Valor);
               });
    }

    bool NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        return AlgumaVez(ocorrencia, titulo,
                         [&](const QString& documento, TMoeda) { return ocorrencia.NomeiaDocumento(documento); });
    }

    /// Neither the document nor the value is the slip's.
    bool DeOutroBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        const TTitulo& titulo = *dono.Titulo;
        return PodeSerOutro(ocorrencia, dono) && ocorrencia.Valor > 0 && PagamentosDe(ocorrencia, titulo).empty() &&
               !AlgumaVez(ocorrencia, titulo, [&](const QString& documento, TMoeda valor) {
                   return ocorrencia.NomeiaDocumento(documento) || IguaisEmCentavos(valor, ocorrencia.Valor);
               });
    }

    /// Another document of the same value may have been typed on the bank's site, but many clients owe the same.
    void ComparaDocumento(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        if (!PodeSerOutro(ocorrencia, dono)) return;
        const TTitulo& titulo = *dono.Titulo;
        if (NomeiaTitulo(ocorrencia, titulo)) {
            devolveDocumentos_ = true;
        } else {
            outroDocumento_ << " " + ocorrencia.Numero + ": [" + ocorrencia.Documento + "] no banco, [" +
                                   titulo.Documento + "] aqui, de " + titulo.Cliente;
        }
    }

    void Recebe(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        const TFatoDeTitulo* lido = boletos_.PagamentoLido(ocorrencia);
        const TData estorno = lido ? TData() : boletos_.EstornadoAntes(ocorrencia);
        if (estorno > ocorrencia.Data) {
            // The bank keeps its fee.
            if (dono.Titulo) LancaTarifa(ocorrencia, *dono.Titulo, dono.Conta);
            boletos_.Anota({dono.Identidade, TFato::Devolvido, dono.Conta, ocorrencia.Numero, ocorrencia.Data,
                            ocorrencia.Recebido});
            lido = boletos_.PagamentoLido(ocorrencia);
        } else if (!estorno.Vazia()) {
            relatorio_ << " ATENÇÃO: o banco devolveu nesse mesmo dia um pagamento do boleto número " +
                              ocorrencia.Numero + ". Confira no extrato se este ficou na conta";
        }
        TTitulo* titulo = lido ? boletos_.Titulo(lido->Titulo) : nullptr;
        if (!titulo) titulo = dono.Titulo;
        const bool devolvido = lido && lido->Fato == TFato::Devolvido;
        if (titulo && !devolvido && EmAberto(*titulo)) {
            if (!dono.Emitido && titulo == dono.Titulo) Lembra(ocorrencia, dono);
            Baixa(ocorrencia, *titulo, dono.Conta);
        } else if (titulo && !lido && ocorrencia.Pagamento && PagoPeloBoleto(ocorrencia, *titulo)) {
            const TDonoDoBoleto outro = FaltaPagar(*titulo) ? TDonoDoBoleto() : boletos_.OutroEmAberto(ocorrencia);
            if (outro.Titulo)
                Baixa(ocorrencia, *outro.Titulo, outro.Conta);
            else
                Completa(ocorrencia, *titulo, dono.Conta);
        } else {
            if (titulo && titulo->Tipo == Recebido) {
                relatorio_ << " Título encontra-se baixado número:" + ocorrencia.Numero
                           << " Documento :" + titulo->Documento << " Cliente :" + titulo->Cliente;
            } else {
                relatorio_ << " Não localizado boleto número " + ocorrencia.Numero;
            }
            RelataNaoBaixado(ocorrencia);
            if (devolvido) {
                relatorio_ << " Situação: o banco devolveu esse pagamento depois";
            } else if (dono.Identidade != 0) {
                relatorio_ << " Situação: " + Situacao(dono.Identidade, titulo);
            }
            // Settled by hand on that day, it passes for this payment, whose interest would be missing, or all of it.
            if (titulo && titulo->Tipo == Recebido && !titulo->EhOrigemDeDivisao() && !lido &&
                ocorrencia.Recebido > 0 && !IguaisEmCentavos(titulo->ValorReal, ocorrencia.Recebido)) {
                const QString resto = OQueFica(*titulo, {TParentesco::Saldo});
                relatorio_ << " ATENÇÃO: ele está baixado com " + Formatada(titulo->ValorReal) +
                                  ". Se foi por este pagamento, corrija o valor; se foi por outro, falta lançar este" +
                                  (resto.isEmpty() ? "" : ". O que faltava pagar: " + resto);
            }
            // All that tells whose it is, as after a restore, which loses the titles posted since its backup.
            if (!titulo && !ocorrencia.Documento.isEmpty() && ocorrencia.Documento != ocorrencia.Numero)
                relatorio_ << " Documento no banco :" + ocorrencia.Documento;
        }
    }

    /// The title only bore the number. From now on no edit parts it from its slip.
    void Lembra(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        boletos_.Anota({dono.Identidade, TFato::Emissao, dono.Conta, ocorrencia.Numero, TData(),
                        dono.Titulo->ValorPrevisto, dono.Titulo->Documento});
    }

    /// A copy of the slip with that date is then what the bank charges.
    void LembraVencimento(const TOcorrenciaDeRetorno& ocorrencia) {
        const std::vector<TFatoDeTitulo*> remetidos = boletos_.Fatos(ocorrencia, TFato::Remessa);
        if (remetidos.empty()) return;
        TFatoDeTitulo agora = *remetidos.back();
        agora.Data = ocorrencia.NovoVencimento;
        if (ocorrencia.Valor > 0) agora.Valor = ocorrencia.Valor;
        const auto conhecido = [&](const TFatoDeTitulo* f) { return f->Data == agora.Data && f->Valor == agora.Valor; };
        if (std::ranges::none_of(remetidos, conhecido)) boletos_.Anota(agora);
    }

    static bool FaltaPagar(const TTitulo& titulo) { return titulo.ValorReal < titulo.ValorPrevisto.Arredondada(); }

    /// The payments that the title has from that slip, in the order in which they were read.
    std::vector<TFatoDeTitulo*> PagamentosDe(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        std::vector<TFatoDeTitulo*> pagamentos = boletos_.Fatos(ocorrencia, TFato::Pagamento);
        std::erase_if(pagamentos, [&](const TFatoDeTitulo* f) { return f->Titulo != titulo.Identidade; });
        return pagamentos;
    }

    /// Whether all that the title was paid came by its slip. Its payment may have been taken back and made otherwise.
    bool PagoPeloBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        if (titulo.Tipo != Recebido || !titulo.Conciliado || titulo.EhDistribuido() || !boletos_.DaConta(titulo)) {
            return false;
        }
        TMoeda peloBoleto;
        for (const TFatoDeTitulo* fato : PagamentosDe(ocorrencia, titulo)) peloBoleto += fato->Valor;
        return peloBoleto > 0 && titulo.ValorReal <= peloBoleto;
    }

    /// Whether an earlier reading posted that fee or interest from this payment and its row is still there. The row's
    /// own payment may have been taken back, and is then made again.
    bool JaLancado(const TOcorrenciaDeRetorno& ocorrencia, TTipoTitulo tipo, TMoeda valor) {
        const TFamiliaTitulo familia = FamiliaDoTipo(tipo);
        int iguais = 0;
        for (TFatoDeTitulo* fato : boletos_.Fatos(ocorrencia, TFato::Lancamento)) {
            const bool deste =
                fato->Data.Vazia() ? fato->Valor == valor : ocorrencia.EhPagamentoDe(fato->Data, fato->Valor);
            if (!deste) continue;
            const TTitulo* const lancado = boletos_.Titulo(fato->Titulo);
            // That of an earlier payment has an earlier date.
            const TData desde = fato->Data.Vazia() ? ocorrencia.Data : TData();
            const bool existe = lancado ? FamiliaDoTipo(lancado->Tipo) == familia && lancado->DataDocumento >= desde
                                        : boletos_.Guardado(fato->Titulo) &&
                                              Existe("hstconta", {"id_titulo=? and tipo in (?) and "
                                                                  "coalesce(datadocumento,0)>=coalesce(?,0)",
                                                                  fato->Titulo, CodigosDaFamilia(familia), desde});
            if (!existe || iguais++ < ocorrencia.IguaisAntes) continue;
            fato->Data = ocorrencia.Data;
            fato->Valor = ocorrencia.Recebido;
            if (lancado && !lancado->Pago()) BaixaTitulo(*lancado, hoje_, valor, "conciliado='SIM'");
            return true;
        }
        return false;
    }

    void LancaTarifa(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta) {
        if (ocorrencia.Tarifa > 0 && !JaLancado(ocorrencia, Pago, ocorrencia.Tarifa) && pedido_.Tarifa.Completo()) {
            Lanca(ocorrencia, titulo, conta, Pago, ocorrencia.Tarifa, pedido_.Tarifa,
                  "Tarifa Bancária lançada por Baixa Automática");
        }
    }

    /// Posts the fee, and the interest if it has a row of its own. Returns that interest, which is then not counted in
    /// the title too.
    TMoeda LancaEncargos(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta) {
        LancaTarifa(ocorrencia, titulo, conta);
        const TMoeda juros = ocorrencia.Juros;
        if (juros <= 0 || (ocorrencia.Recebido > 0 && juros >= ocorrencia.Recebido)) return 0;
        if (JaLancado(ocorrencia, Recebido, juros)) return juros;
        if (!pedido_.Juros.Completo()) return 0;
        Lanca(ocorrencia, titulo, conta, Recebido, juros, pedido_.Juros,
              "Juros pago por cliente lançada por Baixa Automática");
        return juros;
    }

    /// The title was billed to the wrong client, who may have paid what another owes.
    bool ApontaOutroPagador(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        const QString outro = boletos_.OutroPagador(ocorrencia, titulo);
        if (outro.isEmpty()) return false;
        deOutroPagador_ << " [" + titulo.Documento + "] de " + titulo.Cliente + ": pago o " + ocorrencia.Numero +
                               ", em nome de " + outro;
        return true;
    }

    /// Nobody asked for the write-off of a slip whose title was paid at the counter, renegotiated or deleted, or got
    /// another slip.
    void ApontaProtesto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        using enum TParadeiro::TSituacao;
        const TParadeiro paradeiro = ParadeiroAtual(dono.Identidade, dono.Titulo);
        if (paradeiro.Situacao == Perdido || paradeiro.Situacao == Desconhecido) return;
        // It was paid after that, perhaps to the notary.
        if (paradeiro.Pagamento > ocorrencia.Data) return;
        // What the bank still charges after a payment of that very slip is the rest of it.
        if (std::ranges::any_of(boletos_.Fatos(ocorrencia, TFato::Pagamento),
                                [&](const TFatoDeTitulo* f) { return f->Titulo == dono.Identidade; })) {
            return;
        }
        // The client still owes what a bank has only credited ahead.
        if (Existe("fatotitulo", {"id_titulo=? and fato=?", dono.Identidade, LetraDe(TFato::Custodia)})) return;
        QString porque = Situacao(paradeiro);
        if (paradeiro.Situacao == Aberto) {
            const TBoletoComConta ultimo = BoletosComConta({dono.Identidade}, pedido_.Conta).value(dono.Identidade);
            if (ultimo.Numero.isEmpty() || ultimo.Numero == ocorrencia.Numero) return;
            porque += " e tem agora o boleto " + ultimo.Texto;
        }
        protestados_ << " Boleto " + ocorrencia.Numero + (dono.Titulo ? " de " + dono.Titulo->Cliente : QString()) +
                            ": " + porque;
    }

    /// That the bank does not have the slip any more, or never had it. The return may be read again.
    void AnotaForaDoBanco(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, TFato porque) {
        const auto desteDia = [&](const TFatoDeTitulo* fato) { return fato->Data == ocorrencia.Data; };
        if (std::ranges::none_of(boletos_.Fatos(ocorrencia, porque), desteDia))
            boletos_.Anota({dono.Identidade, porque, dono.Conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Valor});
    }

    /// A later entry of the same file may still bring the payment.
    void ApontaBaixado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        const TTitulo& titulo = *dono.Titulo;
        AnotaForaDoBanco(ocorrencia, dono, TFato::BaixaDoBanco);
        if (!boletos_.EhBoletoAtual(ocorrencia, titulo)) return;
        baixadosPeloBanco_.emplace_back(
            titulo.Identidade, " [" + titulo.Documento + "] de " + titulo.Cliente + ", boleto " + ocorrencia.Numero);
    }

    /// Whether the bank has the slip all the same: it was sent once more, or another remittance of it went through.
    bool TalvezRegistrado(const TOcorrenciaDeRetorno& ocorrencia) {
        static const QRegularExpression repetido("duplic|ja (cadastr|exist|registr)");
        return ParaBusca(ocorrencia.Motivos.join(' ')).contains(repetido) ||
               boletos_.Fatos(ocorrencia, TFato::Remessa).size() !=
                   boletos_.Fatos(ocorrencia, TFato::Recusa).size() + 1;
    }

    /// Unless the title was paid otherwise, or has another slip by now.
    void ApontaRecusado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        const TTitulo& titulo = *dono.Titulo;
        if (!TalvezRegistrado(ocorrencia)) AnotaForaDoBanco(ocorrencia, dono, TFato::Recusa);
        if (!EmAberto(titulo) || !boletos_.EhBoletoAtual(ocorrencia, titulo)) return;
        const QString motivos = ocorrencia.Motivos.isEmpty() ? ocorrencia.Descricao : ocorrencia.Motivos.join("; ");
        recusados_ << " [" + titulo.Documento + "] de " + titulo.Cliente + ", boleto " + ocorrencia.Numero + ": " +
                          motivos;
    }

    /// As far as an exchange told of the title's present number. It also tells of a note that was typed there.
    static bool EmitidoEmOutraInstalacao(qint64 titulo, const QString& numero) {
        return !numero.isEmpty() && numero == Digitos(numero) && !BoletosEmitidos({titulo}).contains(titulo, numero) &&
               Existe("fatotitulo",
                      {"id_titulo=? and fato=? and numero=?", titulo, LetraDe(TFato::BoletoNaTroca), numero}) &&
               SemNumeroDeBoleto({titulo}).empty();
    }

    /// The slip that took the place of the one that was paid is still out.
    void ApontaBoletoNovo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        const QString atual = titulo.NumeroDocumento.trimmed();
        if (atual == ocorrencia.Numero) return;
        const TBoletoComConta ultimo =
            EmitidoEmOutraInstalacao(titulo.Identidade, atual)
                ? TBoletoComConta{atual, atual}
                : BoletosComConta({titulo.Identidade}, pedido_.Conta).value(titulo.Identidade);
        if (ultimo.Numero.isEmpty() || ultimo.Numero == ocorrencia.Numero) return;
        substituidos_ << " [" + titulo.Documento + "] de " + titulo.Cliente + ": pago o " + ocorrencia.Numero +
                             ", falta a baixa do " + ultimo.Texto;
    }

    void Baixa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
        const TMoeda recebido = ocorrencia.Recebido;
        if (!boletos_.DaConta(titulo)) {
            titulo.ClienteConta = pedido_.Conta;
            deOutraConta_.push_back(titulo.Recno);
        }
        const TMoeda juros = LancaEncargos(ocorrencia, titulo, conta);
        const TMoeda pago = recebido > 0 ? recebido - juros : titulo.ValorPrevisto;
        titulo.Tipo = Recebido;
        titulo.DataPagamento = DiaDoPagamento(ocorrencia);
        titulo.ValorReal = pago;
        titulo.Conciliado = true;
        baixados_.push_back(&titulo);
        recebidos_.Soma(pago + juros);
        boletos_.DesfazPagamentos(ocorrencia.Numero, conta, titulo.Identidade);
        AnotaPagamento(ocorrencia, titulo, conta);

        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento;
        if (recebido <= 0) {
            relatorio_ << "    Utilizado o valor previsto [" + Formatada(pago) +
                              "], pois o campo valor recebido no arquivo está 0";
        } else if (!IguaisEmCentavos(recebido, titulo.ValorPrevisto)) {
            relatorio_ << "    Valor recebido diferente do previsto: " + Formatada(recebido);
        }
        relatorio_ << "    Baixado: " + titulo.Cliente + ", recebido " + Formatada(pago + juros);
        if (const TMoeda falta = titulo.ValorPrevisto.Arredondada() - pago - juros; recebido > 0 && falta > 0) {
            relatorio_ << "    PAGO A MENOR: o previsto era " + Formatada(titulo.ValorPrevisto) +
                              (ocorrencia.Desconto > 0 ? ". O banco deu desconto de " + Formatada(ocorrencia.Desconto) +
                                                             ": antes de cobrar o resto, veja se a firma o concedeu"
                                                       : QString());
            faltas_[titulo.Identidade] = falta;
        }
        if (!ApontaOutroPagador(ocorrencia, titulo)) ApontaBoletoNovo(ocorrencia, titulo);
    }

    /// A further payment of a slip whose title is settled: the bank lets a payer pay in parts. It pays what was posted
    /// as still owed, or else adds to what the title was paid.
    void Completa(const TOcorrenciaDeRetorno& ocorrencia, TTitulo& titulo, qint64 conta) {
        Grava();
        const TSql resto{"vinculo='S' and id_origem in (?)", ComRestos(titulo.Identidade)};
        const std::vector<TTitulo> restos = LeTitulos(
            TSelecao{.Tabela = "recpag",
                     .Condicao = {"? and concat(tipo) in (?) and ?", resto, CodigosDoTipo(Receber), SemPagamento},
                     .Ordem = "recno"});
        if (!restos.empty()) {
            Baixa(ocorrencia, boletos_.Adota(TravaTitulo(restos.front())), conta);
            return;
        }
        if (const qint64 outro = EmOutrosTitulos(resto)) {
            relatorio_ << " Título encontra-se baixado número:" + ocorrencia.Numero << " Documento :" + titulo.Documento
                       << " Cliente :" + titulo.Cliente;
            RelataNaoBaixado(ocorrencia);
            relatorio_ << " Situação do que faltava pagar: " + Situacao(outro, nullptr);
            return;
        }
        // The client may have brought what was missing to the counter.
        if (!FaltaPagar(titulo) || Existe("recpag", resto) || Existe("hstconta", resto))
            pagosDeNovo_ << " [" + titulo.Documento + "] de " + titulo.Cliente + ": boleto " + ocorrencia.Numero +
                                ", mais " + Formatada(ocorrencia.Recebido) + " em " +
                                FormataData("dd/mm/yyyy", ocorrencia.Data);
        const TMoeda pago = ocorrencia.Recebido - LancaEncargos(ocorrencia, titulo, conta);
        if (TemDiferenca(titulo.Identidade)) {
            Lanca(ocorrencia, titulo, conta, Recebido, pago, {titulo.CustoSecundario, titulo.CustoPrincipal},
                  "Outra parte do boleto lançada por Baixa Automática", TFato::Pagamento);
            Grava();
        } else {
            const TAcompanhamento familia(transacao_, {titulo.Identidade});
            titulo.ValorReal += pago;
            AlteraTitulo(titulo, {"valorreal=?", titulo.ValorReal});
            familia.Conclui();
            AnotaPagamento(ocorrencia, titulo, conta);
        }
        recebidos_.Soma(ocorrencia.Recebido);
        if (const auto falta = faltas_.find(titulo.Identidade); falta != faltas_.end())
            falta->second -= ocorrencia.Recebido;
        relatorio_ << " Localizado Boleto número:" + ocorrencia.Numero << "    Documento: " + titulo.Documento
                   << "    Outro pagamento do mesmo boleto: " + titulo.Cliente + ", recebido " +
                          Formatada(ocorrencia.Recebido);
    }

    /// The title and, where what was missing of it was paid in part in its turn, those that had that.
    static std::vector<qint64> ComRestos(qint64 titulo) {
        return LeSql({"with recursive pago as (select id_titulo from recpag where id_titulo=? union select r.id_titulo "
                      "from pago join recpag r on r.id_origem=pago.id_titulo and r.vinculo='S') select * from pago",
                      titulo})
            .Inteiros();
    }

    /// What was posted as still owed, if it was given up, or a split or an agreement has put other titles in its place;
    /// otherwise 0.
    static qint64 EmOutrosTitulos(const TSql& resto) {
        return LeSql(
                   {"select id_titulo from recpag where ? and (concat(tipo) in (?) or documentoauxiliar like 'DT%{%') "
                    "union all select id_titulo from hstconta where ? and documentoauxiliar like 'DT%{%' union all "
                    "select id_titulo from hstcobra where ? limit 1",
                    resto, CodigosDoTipo(Perdido), resto, resto})
            .Valor()
            .Inteiro();
    }

    void AnotaPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, qint64 conta) {
        boletos_.Anota({titulo.Identidade, TFato::Pagamento, conta, ocorrencia.Numero, ocorrencia.Data,
                        ocorrencia.Recebido, ParaQt(DiaDoPagamento(ocorrencia).Iso())});
    }

    /// The payment date of the title that it settles.
    TData DiaDoPagamento(const TOcorrenciaDeRetorno& ocorrencia) const {
        return pedido_.DataDeCredito ? ocorrencia.Credito : ocorrencia.Data;
    }
    static TData DiaDoPagamento(const TFatoDeTitulo& pagamento) {
        const TData dia = TData::DeIso(pagamento.Documento.toStdString());
        return dia.Vazia() ? pagamento.Data : dia;
    }

    void Lanca(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& origem, qint64 conta, TTipoTitulo tipo,
               TMoeda valor, const TDestinoDeLancamento& destino, const QString& historico,
               TFato fato = TFato::Lancamento) {
        const bool daqui = boletos_.DaConta(origem);
        // A fee or interest is of the day on which it is posted, whenever the client paid.
        const TData pagamento = fato == TFato::Pagamento ? DiaDoPagamento(ocorrencia) : hoje_;
        lancamentos_.push_back({.Tipo = tipo,
                                .Empresa = origem.Empresa,
                                .Cliente = origem.Cliente,
                                .DataDocumento = hoje_,
                                .DataVencimento = hoje_,
                                .ValorPrevisto = valor,
                                .DataPagamento = pagamento,
                                .ValorReal = valor,
                                .Conciliado = true,
                                .CustoPrincipal = destino.CentroDeResultado,
                                .CustoSecundario = destino.PlanoDeContas,
                                .FormaPagamento = dinheiro_,
                                .ClienteConta = daqui ? origem.ClienteConta : pedido_.Conta,
                                .NumeroDocumento = ocorrencia.Numero,
                                .Historico = historico,
                                .NovoVinculo = {TParentesco::Banco, origem.Identidade}});
        fatosDosLancamentos_.push_back({0, fato, conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Recebido,
                                        fato == TFato::Pagamento ? ParaQt(pagamento.Iso()) : QString()});
    }

    void Grava() {
        GravaBaixas(transacao_, baixados_, deOutraConta_, pedido_.Conta);
        baixados_.clear();
        deOutraConta_.clear();
        NumeraDocumentos(lancamentos_);
        InsereTitulos(lancamentos_);
        for (std::size_t i = 0; i < lancamentos_.size(); ++i) {
            fatosDosLancamentos_[i].Titulo = lancamentos_[i].Identidade;
            boletos_.Anota(fatosDosLancamentos_[i]);
        }
        lancamentos_.clear();
        fatosDosLancamentos_.clear();
        boletos_.Grava();
    }

    /// The bank took a payment back, such as a cheque that bounced. False when the title has none.
    bool Estorna(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
        Grava();
        const bool lido = boletos_.EstornoLido(ocorrencia);
        TFatoDeTitulo* const achado = Estornado(ocorrencia);
        TFatoDeTitulo* const pagamento = lido ? nullptr : achado;
        TTitulo* titulo = pagamento ? boletos_.Titulo(pagamento->Titulo) : nullptr;
        if (!titulo) titulo = dono.Titulo;
        const qint64 identidade = pagamento ? pagamento->Titulo : dono.Identidade;
        if (!pagamento && dono.Identidade != 0 && !lido) {
            // The return with the payment may be read after this one.
            boletos_.Anota(
                {dono.Identidade, TFato::Estorno, dono.Conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Recebido});
        }
        if (!pagamento) {
            if (!titulo || !titulo->Pago() || titulo->DataPagamento > ocorrencia.Data) return false;
            // What the title has is another payment than the one that was taken back.
            if (!achado && PagoPeloBoleto(ocorrencia, *titulo)) {
                if (!lido || boletos_.EstornoSemPar(ocorrencia))
                    relatorio_
                        << " ATENÇÃO: o banco devolveu um pagamento do boleto que nenhum retorno lido trouxe, e o "
                           "título continua baixado por outro. Confira no extrato";
                return false;
            }
        }
        // Another of that day and amount looks like the same one read again.
        const bool talvezRepetido = lido && achado && !boletos_.EstornoSemPar(ocorrencia);

        ++devolvidos_;
        relatorio_ << " PAGAMENTO DEVOLVIDO PELO BANCO, boleto número:" + ocorrencia.Numero;
        const std::vector<TTitulo> juros = pagamento ? JurosDe(*pagamento) : std::vector<TTitulo>();
        const bool aMao = pagamento && pagamento->Fato == TFato::Desfeito;
        const bool desfeito = pagamento && titulo && !aMao && Desfaz(ocorrencia, *pagamento, *titulo, juros);
        const bool pagoDeOutroModo = titulo && titulo->Tipo == Recebido && !desfeito &&
                                     (aMao || talvezRepetido || !VeioDoBoleto(ocorrencia, *titulo));
        // Whoever took it back by hand saw only the title. Of two equal payments of a day, one may have stayed.
        if ((pagoDeOutroModo || (titulo && !desfeito && EmAberto(*titulo))) && juros.size() == 1 && !TemOutroUso(juros))
            ExcluiJuros(juros);
        if (pagamento) boletos_.Devolve(*pagamento, ocorrencia);
        if (titulo) relatorio_ << " Documento :" + titulo->Documento << " Cliente :" + titulo->Cliente;
        if (desfeito && titulo->Pago()) {
            relatorio_ << " O título continua baixado pelo outro pagamento do boleto, com " +
                              Formatada(titulo->ValorReal);
            if (FaltaPagar(*titulo)) {
                relatorio_ << "    PAGO A MENOR: o previsto era " + Formatada(titulo->ValorPrevisto);
                faltas_[titulo->Identidade] = titulo->ValorPrevisto.Arredondada() - titulo->ValorReal;
            }
        } else if (desfeito) {
            faltas_.erase(titulo->Identidade);
            relatorio_ << " A baixa foi desfeita, e o título voltou a ficar em aberto";
        } else if (titulo && EmAberto(*titulo)) {
            relatorio_ << " O título já está em aberto";
        } else if (pagoDeOutroModo) {
            relatorio_ << " O título continua baixado, pois parece ter outro pagamento. Confira: ele " +
                              ParadeiroDe(identidade).Texto();
        } else {
            relatorio_ << " ATENÇÃO: o título CONTINUA BAIXADO e precisa ser reaberto à mão. Ele " +
                              ParadeiroDe(identidade).Texto();
            for (const TTitulo& linha : juros)
                relatorio_ << " Exclua também os juros lançados com esse pagamento, no documento [" + linha.Documento +
                                  "]";
        }
        if (titulo && EmAberto(*titulo)) LembraDosOutrosBoletos(ocorrencia, *titulo);
        return true;
    }

    /// A payment of the title's other slip was not booked while this one's stood.
    void LembraDosOutrosBoletos(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        QList<TBoletoComConta> outros = BoletosComConta({titulo.Identidade}, pedido_.Conta).values(titulo.Identidade);
        outros.removeIf([&](const TBoletoComConta& boleto) { return boleto.Numero == ocorrencia.Numero; });
        if (outros.isEmpty()) return;
        relatorio_ << " Este título tem também o boleto número " +
                          TextosDe(outros, &TBoletoComConta::Texto).join(", ") +
                          ". Se o cliente já o pagou, leia de novo o retorno com esse pagamento";
    }

    TFatoDeTitulo* Estornado(const TOcorrenciaDeRetorno& ocorrencia) {
        // Whoever knew of it before the bank took it back by hand, and the payer brought the money since.
        TFatoDeTitulo* const desfeito = Estornado(ocorrencia, TFato::Desfeito);
        return desfeito ? desfeito : Estornado(ocorrencia, TFato::Pagamento);
    }

    /// The payment that the entry takes back: of that value if there is one, and the last before that day.
    TFatoDeTitulo* Estornado(const TOcorrenciaDeRetorno& ocorrencia, TFato qual) {
        std::vector<TFatoDeTitulo*> pagamentos = boletos_.Fatos(ocorrencia, qual);
        // It cannot take back more than was paid, nor one part of a debt for another: that payment is in a return still
        // to be read. Some banks give a reversal the slip's amount, or none.
        const bool daParte = ocorrencia.Recebido > 0 && ocorrencia.Recebido != ocorrencia.Valor;
        // A cheque may bounce twice. If the later reversal was read first and took the first payment, this one has the
        // second in its place.
        TData ate = ocorrencia.Data;
        const auto desteValor = [&](const TFatoDeTitulo* f) { return f->Valor == ocorrencia.Recebido; };
        if (std::ranges::any_of(boletos_.Fatos(ocorrencia, TFato::Devolvido),
                                [&](const TFatoDeTitulo* f) { return desteValor(f) && f->Data <= ocorrencia.Data; })) {
            for (const TFatoDeTitulo* estorno : boletos_.Fatos(ocorrencia, TFato::Estorno))
                if (desteValor(estorno)) ate = std::max(ate, estorno->Data);
        }
        const bool soEste = pagamentos.size() == 1 && boletos_.EhValorDoBoleto(ocorrencia, ocorrencia.Recebido);
        std::erase_if(pagamentos, [&](const TFatoDeTitulo* f) {
            const bool outraParte = daParte && f->Valor != ocorrencia.Recebido && f->Valor < ocorrencia.Valor;
            const bool menor = f->Valor < ocorrencia.Recebido && !soEste;
            return f->Data > ate || (f->Valor > 0 && (menor || outraParte));
        });
        if (pagamentos.empty()) return nullptr;
        return *std::ranges::max_element(pagamentos, {}, [&](const TFatoDeTitulo* f) {
            return std::tuple(f->Valor == ocorrencia.Recebido, f->Data < ocorrencia.Data, f->Data);
        });
    }

    /// Whether the title's payment is of its slip, as far as is known. One that the bank took back may have been undone
    /// by hand by now, and the client may have paid at the counter.
    bool VeioDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
        if (!boletos_.DaConta(titulo)) return false;
        const TData dia = titulo.DataPagamento;
        bool lembrado = false;
        for (const TFato qual : {TFato::Pagamento, TFato::Devolvido}) {
            for (const TFatoDeTitulo* fato : boletos_.Fatos(ocorrencia, qual)) {
                if (fato->Titulo != titulo.Identidade) continue;
                const bool talvezNoCredito =
                    fato->Documento.isEmpty() && pedido_.DataDeCredito && fato->Data < dia && dia <= ocorrencia.Data;
                if (DiaDoPagamento(*fato) == dia || talvezNoCredito) return true;
                lembrado = true;
            }
        }
        // A title that was changed after its remittance has a second slip.
        return !lembrado &&
               !Existe("fatotitulo", {"id_titulo=? and fato='P' and numero<>?", titulo.Identidade, ocorrencia.Numero});
    }

    /// The interest that was posted apart from that payment, which the bank takes back too. It keeps its fee.
    static std::vector<TTitulo> JurosDe(const TFatoDeTitulo& pagamento) {
        return LeTitulos(TSelecao{
            .Tabela = "recpag",
            .Condicao = {
                "id_titulo in (select id_titulo from fatotitulo where numero=? and id_conta=? and fato='L' and "
                "data=? and valor=?) and tipo in (?)",
                pagamento.Numero, pagamento.Conta, pagamento.Data, pagamento.Valor, CodigosDoTipo(Recebido)}});
    }

    /// Other titles have its money by now, or a seller his commission on it.
    static bool TemOutroUso(const std::vector<TTitulo>& juros) {
        const TSql comissoes{"id_origem in (?) and vinculo='C'", IdentidadesDe(juros)};
        return std::ranges::any_of(juros, &TTitulo::EhOrigemDeDivisao) || Existe("recpag", comissoes) ||
               Existe("hstconta", comissoes);
    }

    void ExcluiJuros(const std::vector<TTitulo>& juros) {
        for (const TTitulo& linha : juros) boletos_.Larga(linha.Identidade);
        if (!juros.empty()) ExcluiFamilia(transacao_, IdentidadesDe(juros));
    }

    /// Takes the payment back if the title still is as its slip's payments left it, and nothing was made of it since.
    /// It stays settled by the others, if there are any.
    bool Desfaz(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& pagamento, TTitulo& titulo,
                const std::vector<TTitulo>& juros) {
        if (titulo.Tipo != Recebido || !titulo.Conciliado || !Iguais(titulo.TipoLancamento, Lancamento::Normal) ||
            titulo.DiferencaTratada || !titulo.DocumentoAuxiliar.isEmpty() ||
            titulo.Vinculo.Como == TParentesco::Banco || !VeioDoBoleto(ocorrencia, titulo)) {
            return false;
        }
        const TSql daFamilia{"id_origem=? and vinculo<>'B'", titulo.Identidade};
        if (Existe("recpag", daFamilia) || Existe("hstconta", daFamilia)) return false;
        if (TemOutroUso(juros)) return false;
        TMoeda resto = titulo.ValorReal - pagamento.Valor;
        for (const TTitulo& linha : juros) resto += linha.ValorReal;
        std::vector<TFatoDeTitulo*> outros = PagamentosDe(ocorrencia, titulo);
        const bool primeiro = !outros.empty() && outros.front() == &pagamento;
        std::erase(outros, &pagamento);
        if (outros.empty() ? pagamento.Valor > 0 && resto != 0
                           : pagamento.Valor == 0 || resto != SemOsJuros(outros, titulo, juros)) {
            return false;
        }

        ExcluiJuros(juros);
        if (outros.empty()) {
            AlteraTitulo(titulo, {"tipo=?,datapagamento=null,valorreal=null,conciliado='NÃO'", CodigoDoTipo(Receber)});
        } else {
            AlteraTitulo(titulo, {"datapagamento=?,valorreal=?",
                                  primeiro ? DiaDoPagamento(*outros.front()) : titulo.DataPagamento, resto});
        }
        titulo = LeTitulos({titulo.Recno}).front();
        return true;
    }

    /// What those payments left in the title, whose other interest rows are `exceto`.
    static TMoeda SemOsJuros(const std::vector<TFatoDeTitulo*>& pagamentos, const TTitulo& titulo,
                             const std::vector<TTitulo>& exceto) {
        TMoeda valor;
        for (const TFatoDeTitulo* pagamento : pagamentos) valor += pagamento->Valor;
        for (const TTitulo& linha : exceto) valor += linha.ValorReal;
        return valor -
               LeSql({"select coalesce(sum(valorreal),0) from recpag where id_origem=? and vinculo='B' and tipo in (?)",
                      titulo.Identidade, CodigosDoTipo(Recebido)})
                   .Valor()
                   .Moeda();
    }

    static TParadeiro ParadeiroAtual(qint64 identidade, const TTitulo* titulo) {
        // Most were paid, as the row at hand tells.
        const bool pago = titulo && titulo->Tipo == Recebido && !titulo->EhOrigemDeDivisao();
        return pago ? TParadeiro{.Situacao = TParadeiro::TSituacao::Quitado,
                                 .Pagamento = titulo->DataPagamento,
                                 .Conta = titulo->ClienteConta,
                                 .Documento = titulo->Documento}
                    : ParadeiroDe(identidade);
    }

    /// What became of a title that cannot be settled.
    static QString Situacao(qint64 identidade, const TTitulo* titulo) {
        return Situacao(ParadeiroAtual(identidade, titulo));
    }
    static QString Situacao(const TParadeiro& paradeiro) {
        return (paradeiro.Documento.isEmpty() ? "o título " : "o título [" + paradeiro.Documento + "] ") +
               paradeiro.Texto();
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
        if (ocorrencia.Pendente) relatorio_ << " O pagamento ainda não foi compensado: aguarde outro retorno";
        relatorio_ << " OBS: para qualquer dúvida, verifique a situação com o seu banco!";
    }

    void Interpreta(const TOcorrenciaDeRetorno& ocorrencia) {
        relatorio_ << " [" + ocorrencia.Descricao + "]"
                   << " Código Ocorrência banco: " + ocorrencia.Codigo;
        if (!ocorrencia.Motivos.isEmpty()) relatorio_ << " Descrição motivo: " + ocorrencia.Motivos.join("; ");
        ++totais_[ocorrencia.Codigo];
    }

    const TTransacaoDeTitulos& transacao_;
    const TPedidoDeRetorno& pedido_;
    const QString dinheiro_ = NomeAtualDaForma("DINHEIRO");
    const TData hoje_;
    const bool usaPrevisto_ = ConfigAtiva("baixausarvalorprevisto");
    TBoletosDoRetorno boletos_;
    // What is not stored yet.
    std::vector<TTitulo*> baixados_;
    std::vector<qint64> deOutraConta_;
    std::vector<TTitulo> lancamentos_;
    std::vector<TFatoDeTitulo> fatosDosLancamentos_;
    // The report.
    TSoma recebidos_, naoBaixados_;
    std::map<qint64, TMoeda> faltas_;
    int devolvidos_ = 0;
    QMap<QString, int> totais_;
    /// Of the slips that were paid: the bank gives documents back, and those that have another one there.
    bool devolveDocumentos_ = false;
    QStringList outroDocumento_;
    /// The titles whose slip went to the bank in another client's name.
    QStringList deOutroPagador_;
    /// The slips that the bank has written off.
    std::vector<std::pair<qint64, QString>> baixadosPeloBanco_;
    /// The slips that are being protested though nobody owes them.
    QStringList protestados_;
    /// The slips that the bank did not register, and why.
    QStringList recusados_;
    /// The slips that were paid once more, though nothing was owed of them.
    QStringList pagosDeNovo_;
    /// The titles that have a newer slip than the one that was paid.
    QStringList substituidos_;
    QStringList relatorio_;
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
