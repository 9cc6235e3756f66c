#include "finance/boletos/retorno/boletos_no_banco.h"

#include <QRegularExpression>

#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {

TBoletosNoBanco::TBoletosNoBanco(const QString& conta, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                                 TBoletosDoRetorno& boletos, TFatosDoRetorno& fatos, TRelatorioDoRetorno& relatorio)
    : conta_(conta), boletos_(boletos), fatos_(fatos), relatorio_(relatorio) {
    constexpr qsizetype PorConsulta = 500;
    QStringList numeros;
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias)
        if (ocorrencia.Recusado || ocorrencia.Baixado) numeros << ocorrencia.Numero;
    for (qsizetype i = 0; i < numeros.size(); i += PorConsulta) {
        for (const TLinha& boleto :
             LeSql({"select id_titulo,numero,id_conta from fatotitulo where numero in (?) and fato=? and id_conta in "
                    "(select recno from conta) order by recno",
                    numeros.mid(i, PorConsulta), LetraDe(TFato::Emissao)}))
            emissores_[{boleto[0].Inteiro(), boleto[1].Texto()}] = boleto[2].Inteiro();
    }
}

void TBoletosNoBanco::Trata(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    if (ocorrencia.Recusado && dono.Titulo) TrataRecusado(ocorrencia, dono);
    if (ocorrencia.Baixado && dono.Titulo) TrataBaixado(ocorrencia, dono);
    if (ocorrencia.Protesto && dono.Identidade != 0) TrataProtesto(ocorrencia, dono);
    if (!ocorrencia.NovoVencimento.Vazia()) TrataVencimento(ocorrencia);
}

/// Nobody needs to see to it if the title was paid otherwise, or has another slip by now.
void TBoletosNoBanco::TrataRecusado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    const TTitulo& titulo = *dono.Titulo;
    if (!TalvezRegistrado(ocorrencia)) Anota(ocorrencia, dono, TFato::Recusa);
    if (!titulo.AReceber() || !EhBoletoAtual(ocorrencia, titulo)) return;
    const QString motivos = ocorrencia.Motivos.isEmpty() ? ocorrencia.Descricao : ocorrencia.Motivos.join("; ");
    relatorio_.Destaca(TAtencao::Recusado, " [" + titulo.Documento + "] de " + titulo.Cliente + ", boleto " +
                                               ocorrencia.Numero + ": " + motivos);
}

/// Whether the bank has the slip all the same: it was sent once more, or another remittance of it went through.
bool TBoletosNoBanco::TalvezRegistrado(const TOcorrenciaDeRetorno& ocorrencia) const {
    static const QRegularExpression repetido("duplic|ja (cadastr|exist|registr)");
    return ParaBusca(ocorrencia.Motivos.join(' ')).contains(repetido) ||
           fatos_.De(ocorrencia, TFato::Remessa).size() != fatos_.De(ocorrencia, TFato::Recusa).size() + 1;
}

void TBoletosNoBanco::TrataBaixado(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    const TTitulo& titulo = *dono.Titulo;
    Anota(ocorrencia, dono, TFato::BaixaDoBanco);
    if (!EhBoletoAtual(ocorrencia, titulo)) return;
    baixados_.emplace_back(titulo.Identidade,
                           " [" + titulo.Documento + "] de " + titulo.Cliente + ", boleto " + ocorrencia.Numero);
}

void TBoletosNoBanco::Conclui() {
    for (const auto& [identidade, boleto] : baixados_) {
        const TTitulo* const titulo = boletos_.Titulo(identidade);
        if (titulo && titulo->AReceber()) relatorio_.Destaca(TAtencao::Baixado, boleto);
    }
}

/// Nobody asked for the write-off of a slip whose title was paid at the counter, renegotiated or deleted, or got
/// another slip.
void TBoletosNoBanco::TrataProtesto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    using enum TParadeiro::TSituacao;
    const TParadeiro paradeiro = ParadeiroDe(dono.Identidade, dono.Titulo);
    if (paradeiro.Situacao == Perdido || paradeiro.Situacao == Desconhecido) return;
    // It was paid after that, perhaps to the notary.
    if (paradeiro.Pagamento > ocorrencia.Data) return;
    // What the bank still charges after a payment of that very slip is the rest of it.
    if (std::ranges::any_of(fatos_.De(ocorrencia, TFato::Pagamento),
                            [&](const TFatoDeTitulo* f) { return f->Titulo == dono.Identidade; })) {
        return;
    }
    // The client still owes what a bank has only credited ahead.
    if (Existe("fatotitulo", {"id_titulo=? and fato=?", dono.Identidade, LetraDe(TFato::Custodia)})) return;
    QString porque = TextoDaSituacao(paradeiro);
    if (paradeiro.Situacao == Aberto) {
        const TBoletoComConta ultimo = BoletosComConta({dono.Identidade}, conta_).value(dono.Identidade);
        if (ultimo.Numero.isEmpty() || ultimo.Numero == ocorrencia.Numero) return;
        porque += " e tem agora o boleto " + ultimo.Texto;
    }
    relatorio_.Destaca(
        TAtencao::Protestado,
        " Boleto " + ocorrencia.Numero + (dono.Titulo ? " de " + dono.Titulo->Cliente : QString()) + ": " + porque);
}

/// A copy of the slip with that date is then what the bank charges.
void TBoletosNoBanco::TrataVencimento(const TOcorrenciaDeRetorno& ocorrencia) {
    const std::vector<TFatoDeTitulo*> remetidos = fatos_.De(ocorrencia, TFato::Remessa);
    if (remetidos.empty()) return;
    TFatoDeTitulo agora = *remetidos.back();
    agora.Data = ocorrencia.NovoVencimento;
    if (ocorrencia.Valor > 0) agora.Valor = ocorrencia.Valor;
    const auto conhecido = [&](const TFatoDeTitulo* f) { return f->Data == agora.Data && f->Valor == agora.Valor; };
    if (std::ranges::none_of(remetidos, conhecido)) fatos_.Anota(agora);
}

/// That the bank does not have the slip any more, or never had it. The return may be read again.
void TBoletosNoBanco::Anota(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono, TFato porque) {
    const auto desteDia = [&](const TFatoDeTitulo* fato) { return fato->Data == ocorrencia.Data; };
    if (std::ranges::none_of(fatos_.De(ocorrencia, porque), desteDia))
        fatos_.Anota({dono.Identidade, porque, dono.Conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Valor});
}

/// Whether that title's present slip is the one that the entry refuses or writes off. Another account may have given it
/// the same number. One that was deleted may have been entered anew as this one.
bool TBoletosNoBanco::EhBoletoAtual(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    if (titulo.NumeroDocumento.trimmed() != ocorrencia.Numero) return false;
    const auto emissor = emissores_.find({titulo.Identidade, ocorrencia.Numero});
    return emissor == emissores_.end() || ocorrencia.PodeSerDaConta(*emissor);
}

}  // namespace torvic
