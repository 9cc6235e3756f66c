/*
 * Builds the report of a bank return as one growing list of lines, while totals are kept beside
 * it. For each entry the caller first adds what happened to it, through the stream operator or the
 * methods that write fixed wording, and then calls Encerra, which closes the paragraph. Payments,
 * shortfalls and warnings gather in sums and maps meanwhile, and reach the text only through
 * Conclui. That one appends to the same list, so it belongs after the last entry and must run
 * once: a second call would repeat the closing part.
 */
#include "finance/boletos/retorno/relatorio_do_retorno.h"

#include "platform/texto.h"

namespace torvic {
namespace {

QString Aviso(TAtencao porque) {
    switch (porque) {
        case TAtencao::OutroDocumento: return "o banco tem estes boletos com outro documento. Confira quem os pagou:";
        case TAtencao::OutroPagador:
            return "o banco tem estes boletos em nome de outro cliente. Se foi ele quem pagou, desfaça a baixa";
        case TAtencao::BoletoAntigo:
            return "estes títulos foram pagos por um boleto antigo. Se o novo foi ao banco, peça a baixa dele: o "
                   "cliente ainda pode pagá-lo, ou ser protestado";
        case TAtencao::PagoDeNovo:
            return "estes boletos já tinham sido pagos. Se o cliente pagou duas vezes, devolva o que sobrou";
        case TAtencao::Baixado:
            return "o banco deu baixa destes boletos, e ninguém mais consegue pagá-los. Se o cliente ainda vai pagar "
                   "por boleto, apague o número do título, mude o vencimento e emita outro";
        case TAtencao::Protestado:
            return "o banco está protestando clientes por boletos que eles não devem mais. Peça a ele ainda hoje que "
                   "suste ou cancele o protesto";
        case TAtencao::Recusado:
            return "o banco recusou estes boletos. Se não estavam registrados, ninguém consegue pagá-los: corrija o "
                   "que diz o motivo e faça outra remessa deles";
    }
    // Reached only by a value that is none of the enumerators. Without a `default`, the compiler
    // can warn of a new TAtencao that has no text here.
    return {};
}

}  // namespace

// Counts payments, not titles: two payments of one slip make two.
void TRelatorioDoRetorno::TSoma::Soma(TMoeda valor) {
    ++Quantos;
    Total += valor;
}

QString TRelatorioDoRetorno::TSoma::Texto() const {
    return QString::number(Quantos) + ", total " + Formatada(Total);
}

TRelatorioDoRetorno& TRelatorioDoRetorno::operator<<(const QString& linha) {
    linhas_ << linha;
    return *this;
}

void TRelatorioDoRetorno::Encerra(const TOcorrenciaDeRetorno& ocorrencia) {
    // An entry that never pays is explained even when no interpretation was asked for, since the
    // bank's words tell why no money came. It is counted by code then too, but Conclui prints
    // those counts only with `interpretar_`.
    if (interpretar_ || ocorrencia.NuncaPaga) {
        linhas_ << " [" + ocorrencia.Descricao + "]"
                << " Código Ocorrência banco: " + ocorrencia.Codigo;
        if (!ocorrencia.Motivos.isEmpty()) linhas_ << " Descrição motivo: " + ocorrencia.Motivos.join("; ");
        ++ocorrencias_[ocorrencia.Codigo];
    }
    linhas_ << "";
}

void TRelatorioDoRetorno::NaoBaixado(const TOcorrenciaDeRetorno& ocorrencia) {
    linhas_ << " Valor recebido :" + Formatada(ocorrencia.Recebido);
    naoBaixados_.Soma(ocorrencia.Recebido);
}

void TRelatorioDoRetorno::JaBaixado(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
    linhas_ << " Título encontra-se baixado número:" + ocorrencia.Numero << " Documento :" + titulo.Documento
            << " Cliente :" + titulo.Cliente;
    // This adds the payment to the unsettled total, so a caller that uses JaBaixado must not call
    // NaoBaixado for it as well.
    NaoBaixado(ocorrencia);
}

void TRelatorioDoRetorno::SemPagamento(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo) {
    // An amount above zero can stand in an entry that pays nothing. It goes into no total here.
    linhas_ << (ocorrencia.Recebido > 0 ? " OCORRÊNCIA SEM PAGAMENTO" : " VALOR RECEBIDO ZERADO")
            << " Título no arquivo de retorno número : " + ocorrencia.Numero;
    if (titulo) {
        linhas_ << " Documento no sistema :" + titulo->Documento
                << " Valor previsto no sistema :" + Formatada(titulo->ValorDevido()) << " Cliente :" + titulo->Cliente;
    } else {
        linhas_ << " Título não encontrado no contas a receber / recebido";
    }
    if (ocorrencia.Pendente) linhas_ << " O pagamento ainda não foi compensado: aguarde outro retorno";
    linhas_ << " OBS: para qualquer dúvida, verifique a situação com o seu banco!";
}

void TRelatorioDoRetorno::Devolvido(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo* titulo) {
    devolvidos_.Soma(ocorrencia.Recebido);
    linhas_ << " PAGAMENTO DEVOLVIDO PELO BANCO, boleto número:" + ocorrencia.Numero
            << " Valor devolvido :" + Formatada(ocorrencia.Recebido);
    if (titulo) linhas_ << " Documento :" + titulo->Documento << " Cliente :" + titulo->Cliente;
}

void TRelatorioDoRetorno::Recebeu(const TTitulo& titulo, TMoeda valor) {
    recebidos_.Soma(valor);
    // Only a shortfall already noted shrinks, so the payment that causes one has to come here
    // before PagoAMenor. Of 100,00 expected, 60,00 finds nothing to reduce and PagoAMenor then
    // notes 40,00; a further 25,00 for the same title leaves 15,00.
    if (const auto falta = faltas_.find(titulo.Identidade); falta != faltas_.end()) falta->second -= valor;
}

void TRelatorioDoRetorno::PagoAMenor(const TTitulo& titulo, TMoeda falta, TMoeda desconto) {
    linhas_ << "    PAGO A MENOR: o previsto era " + Formatada(titulo.ValorPrevisto) +
                   (desconto > 0 ? ". O banco deu desconto de " + Formatada(desconto) +
                                       ": antes de cobrar o resto, veja se a firma o concedeu"
                                 : QString());
    // Replaces what was noted for the title before, so `falta` must be all that it still lacks.
    faltas_[titulo.Identidade] = falta;
}

QStringList TRelatorioDoRetorno::Conclui() {
    const QString traco = "------------------------------------------";
    if (interpretar_) {
        linhas_ << traco << "Totais por ocorrências:"
                << "";
        for (const auto& [codigo, quantas] : ocorrencias_) linhas_ << codigo + " = " + QString::number(quantas);
    }
    // The map sorts by the enumerators' values, so their order in TAtencao sets the order of the
    // warnings. A reason with no slip has no key, and prints no heading.
    for (const auto& [porque, boletos] : destaques_) linhas_ << traco << "ATENÇÃO: " + Aviso(porque) << boletos;
    linhas_ << traco << "Títulos baixados: " + recebidos_.Texto();
    TSoma faltas;
    // A title since paid in full, or beyond, stays in the map with zero or less. Added in, it
    // would hide what others lack: 40,00 and -5,00 would give "2, total 35,00" and not "1, total
    // 40,00".
    for (const auto& [titulo, falta] : faltas_)
        if (falta > 0) faltas.Soma(falta);
    if (faltas.Quantos > 0) linhas_ << "Diferenças dos que foram pagos a menor: " + faltas.Texto();
    if (naoBaixados_.Quantos > 0) linhas_ << "Pagamentos que não baixaram título: " + naoBaixados_.Texto();
    if (devolvidos_.Quantos > 0) linhas_ << "Pagamentos devolvidos pelo banco: " + devolvidos_.Texto();
    return linhas_;
}

QString TextoDaSituacao(const TParadeiro& paradeiro) {
    // With no document to show, the brackets are left out too.
    return (paradeiro.Documento.isEmpty() ? "o título " : "o título [" + paradeiro.Documento + "] ") +
           paradeiro.Texto();
}

}  // namespace torvic
