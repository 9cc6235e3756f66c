/*
 * Keeps the facts of slips in memory by slip number and gathers the changes to them in three
 * queues, which Grava writes to fatotitulo. Memory changes at once and the table later, so the
 * entries that follow in the same return already see what earlier ones noted. Lookups such as De
 * hand out pointers into the stored vectors, through which a fact can be changed in place; a later
 * Anota for the same number may leave them dangling.
 */
#include "finance/boletos/retorno/fatos_do_retorno.h"

#include "db/acesso/comandos.h"

namespace torvic {

const std::vector<TFatoDeTitulo>& TFatosDoRetorno::DoNumero(const QString& numero) const {
    static const std::vector<TFatoDeTitulo> Nenhum;
    const auto achados = fatos_.find(numero);
    return achados == fatos_.end() ? Nenhum : achados->second;
}

std::vector<TFatoDeTitulo*> TFatosDoRetorno::De(const TOcorrenciaDeRetorno& ocorrencia, TFato qual) {
    std::vector<TFatoDeTitulo*> fatos;
    const auto achados = fatos_.find(ocorrencia.Numero);
    if (achados == fatos_.end()) return fatos;
    for (TFatoDeTitulo& fato : achados->second)
        if (fato.Fato == qual && ocorrencia.PodeSerDaConta(fato.Conta)) fatos.push_back(&fato);
    return fatos;
}

std::vector<TFatoDeTitulo*> TFatosDoRetorno::PagamentosDe(const TOcorrenciaDeRetorno& ocorrencia,
                                                          const TTitulo& titulo) {
    std::vector<TFatoDeTitulo*> pagamentos = De(ocorrencia, TFato::Pagamento);
    std::erase_if(pagamentos, [&](const TFatoDeTitulo* f) { return f->Titulo != titulo.Identidade; });
    return pagamentos;
}

TFatoDeTitulo* TFatosDoRetorno::PagamentoLido(const TOcorrenciaDeRetorno& ocorrencia) {
    // The count runs on from the payments to those taken back. With IguaisAntes 1 and one match of
    // each kind, the Devolvido one is returned.
    int iguais = 0;
    for (const TFato qual : {TFato::Pagamento, TFato::Devolvido}) {
        for (TFatoDeTitulo* fato : De(ocorrencia, qual)) {
            const bool igual = ocorrencia.EhPagamentoDe(fato->Data, fato->Valor);
            if (igual && iguais++ == ocorrencia.IguaisAntes) return fato;
        }
    }
    return nullptr;
}

bool TFatosDoRetorno::EstornoLido(const TOcorrenciaDeRetorno& ocorrencia) {
    return std::ranges::any_of(De(ocorrencia, TFato::Estorno), [&](const TFatoDeTitulo* fato) {
        return ocorrencia.EhPagamentoDe(fato->Data, fato->Valor);
    });
}

bool TFatosDoRetorno::EstornoSemPar(const TOcorrenciaDeRetorno& ocorrencia) {
    // Devolve leaves one Estorno beside the Devolvido it makes, so equal counts are pairs, and two
    // against one leaves a reversal without its payment.
    return De(ocorrencia, TFato::Estorno).size() > De(ocorrencia, TFato::Devolvido).size();
}

TData TFatosDoRetorno::EstornadoAntes(const TOcorrenciaDeRetorno& pagamento) {
    TData dia;
    if (!EstornoSemPar(pagamento)) return dia;
    for (const TFatoDeTitulo* estorno : De(pagamento, TFato::Estorno)) {
        // Some banks give a reversal no amount, or the slip's.
        const bool deste =
            estorno->Valor == pagamento.Recebido || estorno->Valor == 0 || estorno->Valor == pagamento.Valor;
        if (deste && estorno->Data >= pagamento.Data) dia = std::max(dia, estorno->Data);
    }
    return dia;
}

void TFatosDoRetorno::Anota(const TFatoDeTitulo& fato) {
    std::vector<TFatoDeTitulo>& fatos = fatos_[fato.Numero];
    // A payment booked again takes the place of its undone fact, or the slip would show both. The
    // title is not compared, as another one may now bear the payment.
    const auto desfeito = std::ranges::find_if(fatos, [&](const TFatoDeTitulo& f) {
        return f.Fato == TFato::Desfeito && f.Conta == fato.Conta && f.Data == fato.Data && f.Valor == fato.Valor;
    });
    if (fato.Fato == TFato::Pagamento && desfeito != fatos.end()) {
        refeitos_.push_back(*desfeito);
        fatos.erase(desfeito);
    }
    fatos.push_back(fato);
    novos_.push_back(fato);
}

void TFatosDoRetorno::DesfazPagamentos(const QString& numero, const std::function<bool(const TFatoDeTitulo&)>& quais) {
    for (TFatoDeTitulo& fato : fatos_[numero]) {
        if (fato.Fato != TFato::Pagamento || !quais(fato)) continue;
        fato.Fato = TFato::Desfeito;
        desfeitos_.push_back(fato.Titulo);
    }
}

void TFatosDoRetorno::Devolve(TFatoDeTitulo& pagamento, const TOcorrenciaDeRetorno& estorno) {
    // The update below looks for the payment's row, which may still be waiting in novos_.
    Grava();
    GravaSql(
        {"update fatotitulo set fato='V' where numero=? and id_conta=? and id_titulo=? and fato=? and data=? and "
         "valor=? limit 1",
         pagamento.Numero, pagamento.Conta, pagamento.Titulo, LetraDe(pagamento.Fato), pagamento.Data,
         pagamento.Valor});
    pagamento.Fato = TFato::Devolvido;
    // This comes last, since Anota may move the vector that pagamento refers into.
    Anota({pagamento.Titulo, TFato::Estorno, pagamento.Conta, pagamento.Numero, estorno.Data, estorno.Recebido});
}

void TFatosDoRetorno::Grava() {
    // The undone go first, because this update takes every 'P' row of the title and would also
    // catch a new payment inserted before it. The delete comes next, as its 'H' row may have been
    // made just now.
    if (!desfeitos_.empty())
        GravaSql({"update fatotitulo set fato='H' where id_titulo in (?) and fato='P'", desfeitos_});
    desfeitos_.clear();
    for (const TFatoDeTitulo& fato : refeitos_) {
        GravaSql({"delete from fatotitulo where id_titulo=? and numero=? and fato='H' and data=? and valor=? limit 1",
                  fato.Titulo, fato.Numero, fato.Data, fato.Valor});
    }
    refeitos_.clear();
    AnotaFatos(transacao_, novos_);
    novos_.clear();
}

}  // namespace torvic
