#pragma once

#include <QStringList>
#include <map>

#include "finance/boletos/retorno/leitura_retorno.h"
#include "finance/titulos/paradeiro.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// What somebody of the firm has to see to, in the order in which the report ends with it.
enum class TAtencao { OutroDocumento, OutroPagador, BoletoAntigo, PagoDeNovo, Baixado, Protestado, Recusado };

/// What the clerk is told of a return: a paragraph on each entry, what she has to see to, and the totals.
class TRelatorioDoRetorno {
public:
    /// `interpretar` is that of TPedidoDeRetorno.
    explicit TRelatorioDoRetorno(bool interpretar) : interpretar_(interpretar) {}

    TRelatorioDoRetorno& operator<<(const QString& linha);
    /// The entry's paragraph ends, with what the bank says of it.
    void Encerra(const TOcorrenciaDeRetorno& ocorrencia);

    /// The payment settled no title,
    void NaoBaixado(const TOcorrenciaDeRetorno& ocorrencia);
    /// since that one was settled before.
    void JaBaixado(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo);
    void SemPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo);
    void Devolvido(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo);

    /// The title got that much by a payment. What it still lacks is counted until it has that too, or is open again.
    void Recebeu(const TTitulo& titulo, TMoeda valor);
    void PagoAMenor(const TTitulo& titulo, TMoeda falta, TMoeda desconto = 0);
    void Reaberto(const TTitulo& titulo) { faltas_.erase(titulo.Identidade); }

    void Destaca(TAtencao porque, const QString& boleto) { destaques_[porque] << boleto; }

    QStringList Conclui();

private:
    struct TSoma {
        int Quantos = 0;
        TMoeda Total;

        void Soma(TMoeda valor);
        /// "3, total 450,00"
        QString Texto() const;
    };

    const bool interpretar_;
    QStringList linhas_;
    std::map<QString, int> ocorrencias_;  ///< by the bank's code
    std::map<TAtencao, QStringList> destaques_;
    TSoma recebidos_, naoBaixados_, devolvidos_;
    std::map<qint64, TMoeda> faltas_;
};

/// "o título [DC-1] foi recebido em 15/03/2024 na conta CAIXA"
QString TextoDaSituacao(const TParadeiro& paradeiro);

}  // namespace torvic
