#include "finance/boletos/retorno/estornos_do_retorno.h"

#include "common/titulos/familia.h"
#include "db/acesso/pesquisa.h"
#include "finance/boletos/boletos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// The payment date that it gave the title.
TData DiaDoPagamento(const TFatoDeTitulo& pagamento) {
    const TData dia = TData::DeIso(pagamento.Documento.toStdString());
    return dia.Vazia() ? pagamento.Data : dia;
}

/// Other titles have its money by now, or a seller his commission on it.
bool TemOutroUso(const std::vector<TTitulo>& juros) {
    const TSql comissoes{"id_origem in (?) and vinculo='C'", IdentidadesDe(juros)};
    return std::ranges::any_of(juros, &TTitulo::EhOrigemDeDivisao) || Existe("recpag", comissoes) ||
           Existe("hstconta", comissoes);
}

/// What those payments left in the title, whose other interest rows are `exceto`.
TMoeda SemOsJuros(const std::vector<TFatoDeTitulo*>& pagamentos, const TTitulo& titulo,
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

}  // namespace

bool TEstornosDoRetorno::Estorna(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    lancamentos_.Grava();
    // Whoever had heard of it took the payment back by hand before the bank did, and the payer brought the money since.
    TFatoDeTitulo* pagamento = Estornado(ocorrencia, TFato::Desfeito);
    const bool aMao = pagamento != nullptr;
    if (!pagamento) pagamento = Estornado(ocorrencia, TFato::Pagamento);
    if (!pagamento || fatos_.EstornoLido(ocorrencia)) return SemOQueDesfazer(ocorrencia, dono, pagamento != nullptr);

    const qint64 identidade = pagamento->Titulo;
    TTitulo* titulo = boletos_.Titulo(identidade);
    if (!titulo) titulo = dono.Titulo;
    const std::vector<TTitulo> juros = TLancamentosDoRetorno::JurosDe(*pagamento);
    const bool desfeito = titulo && !aMao && Desfaz(ocorrencia, *pagamento, *titulo, juros);
    const bool pagoDeOutroModo =
        titulo && titulo->Tipo == Recebido && !desfeito && (aMao || !VeioDoBoleto(ocorrencia, *titulo));
    const bool jaAberto = titulo && titulo->AReceber() && !desfeito;
    // Whoever took it back by hand saw only the title. Of two equal payments of a day, one may have stayed.
    if ((pagoDeOutroModo || jaAberto) && juros.size() == 1 && !TemOutroUso(juros)) lancamentos_.ExcluiJuros(juros);
    fatos_.Devolve(*pagamento, ocorrencia);

    relatorio_.Devolvido(ocorrencia, titulo);
    if (desfeito)
        RelataDesfeito(*titulo);
    else if (jaAberto)
        relatorio_ << " O título já está em aberto";
    else
        RelataMantido(identidade, pagoDeOutroModo, juros);
    if (titulo && titulo->AReceber()) LembraDosOutrosBoletos(ocorrencia, *titulo);
    return true;
}

/// The payment was taken back before, if it is `conhecido`, or no return has brought it yet.
bool TEstornosDoRetorno::SemOQueDesfazer(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono,
                                         bool conhecido) {
    const bool lido = fatos_.EstornoLido(ocorrencia);
    if (!lido && dono.Identidade != 0) {
        // The return with the payment may be read after this one.
        fatos_.Anota(
            {dono.Identidade, TFato::Estorno, dono.Conta, ocorrencia.Numero, ocorrencia.Data, ocorrencia.Recebido});
    }
    const TTitulo* const titulo = dono.Titulo;
    if (!titulo && !conhecido && dono.Identidade != 0) {
        // Whoever read that nothing took the payment booked it by hand, on what came in place of the title.
        relatorio_.Devolvido(ocorrencia, titulo);
        relatorio_ << " ATENÇÃO: se você deu baixa à mão por esse pagamento, desfaça-a. Situação: " +
                          TextoDaSituacao(ParadeiroDe(dono.Identidade));
        return true;
    }
    if (!titulo || !titulo->Pago() || titulo->DataPagamento > ocorrencia.Data) return false;
    const bool semPar = fatos_.EstornoSemPar(ocorrencia);
    // What the title has is another payment than the one that was taken back.
    if (!conhecido && boletos_.PagoPeloBoleto(ocorrencia, *titulo)) {
        if (!lido || semPar)
            relatorio_
                << " ATENÇÃO: o banco devolveu um pagamento do boleto que nenhum retorno lido trouxe, e o título "
                   "continua baixado por outro. Confira no extrato";
        return false;
    }
    // Another of that day and amount looks like the same one read again.
    const bool talvezRepetido = conhecido && !semPar;
    relatorio_.Devolvido(ocorrencia, titulo);
    RelataMantido(dono.Identidade, titulo->Tipo == Recebido && (talvezRepetido || !VeioDoBoleto(ocorrencia, *titulo)),
                  {});
    return true;
}

/// The payment that the entry takes back: of that value if there is one, and the last before that day.
TFatoDeTitulo* TEstornosDoRetorno::Estornado(const TOcorrenciaDeRetorno& ocorrencia, TFato qual) const {
    std::vector<TFatoDeTitulo*> pagamentos = fatos_.De(ocorrencia, qual);
    // It cannot take back more than was paid, nor one part of a debt for another: that payment is in a return still to
    // be read. Some banks give a reversal the slip's amount, or none.
    const bool daParte = ocorrencia.Recebido > 0 && ocorrencia.Recebido != ocorrencia.Valor;
    // A cheque may bounce twice. If the later reversal was read first and took the first payment, this one has the
    // second in its place.
    TData ate = ocorrencia.Data;
    const auto desteValor = [&](const TFatoDeTitulo* f) { return f->Valor == ocorrencia.Recebido; };
    if (std::ranges::any_of(fatos_.De(ocorrencia, TFato::Devolvido),
                            [&](const TFatoDeTitulo* f) { return desteValor(f) && f->Data <= ocorrencia.Data; })) {
        for (const TFatoDeTitulo* estorno : fatos_.De(ocorrencia, TFato::Estorno))
            if (desteValor(estorno)) ate = std::max(ate, estorno->Data);
    }
    const bool valorDoBoleto = std::ranges::any_of(fatos_.De(ocorrencia, TFato::Emissao), [&](const TFatoDeTitulo* f) {
        return IguaisEmCentavos(f->Valor, ocorrencia.Recebido);
    });
    const bool soEste = pagamentos.size() == 1 && valorDoBoleto;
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

/// Whether the title's payment is of its slip, as far as is known. One that the bank took back may have been undone by
/// hand by now, and the client may have paid at the counter.
bool TEstornosDoRetorno::VeioDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    if (!boletos_.DaConta(titulo)) return false;
    const TData dia = titulo.DataPagamento;
    bool lembrado = false;
    for (const TFato qual : {TFato::Pagamento, TFato::Devolvido}) {
        for (const TFatoDeTitulo* fato : fatos_.De(ocorrencia, qual)) {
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

/// Takes the payment back if the title still is as its slip's payments left it, and nothing was made of it since. It
/// stays settled by the others, if there are any.
bool TEstornosDoRetorno::Desfaz(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& pagamento, TTitulo& titulo,
                                const std::vector<TTitulo>& juros) {
    if (titulo.Tipo != Recebido || !titulo.Conciliado || !Iguais(titulo.TipoLancamento, Lancamento::Normal) ||
        titulo.DiferencaTratada || !titulo.DocumentoAuxiliar.isEmpty() || titulo.Vinculo.Como == TParentesco::Banco ||
        !VeioDoBoleto(ocorrencia, titulo)) {
        return false;
    }
    const TSql daFamilia{"id_origem=? and vinculo<>'B'", titulo.Identidade};
    if (Existe("recpag", daFamilia) || Existe("hstconta", daFamilia)) return false;
    if (TemOutroUso(juros)) return false;
    TMoeda resto = titulo.ValorReal - pagamento.Valor;
    for (const TTitulo& linha : juros) resto += linha.ValorReal;
    std::vector<TFatoDeTitulo*> outros = fatos_.PagamentosDe(ocorrencia, titulo);
    const bool primeiro = !outros.empty() && outros.front() == &pagamento;
    std::erase(outros, &pagamento);
    if (outros.empty() ? pagamento.Valor > 0 && resto != 0
                       : pagamento.Valor == 0 || resto != SemOsJuros(outros, titulo, juros)) {
        return false;
    }

    lancamentos_.ExcluiJuros(juros);
    if (outros.empty()) {
        AlteraTitulo(titulo, {"tipo=?,datapagamento=null,valorreal=null,conciliado='NÃO'", CodigoDoTipo(Receber)});
    } else {
        AlteraTitulo(titulo, {"datapagamento=?,valorreal=?",
                              primeiro ? DiaDoPagamento(*outros.front()) : titulo.DataPagamento, resto});
    }
    titulo = LeTitulos({titulo.Recno}).front();
    return true;
}

void TEstornosDoRetorno::RelataDesfeito(const TTitulo& titulo) {
    if (!titulo.Pago()) {
        relatorio_.Reaberto(titulo);
        relatorio_ << " A baixa foi desfeita, e o título voltou a ficar em aberto";
        return;
    }
    relatorio_ << " O título continua baixado pelo outro pagamento do boleto, com " + Formatada(titulo.ValorReal);
    if (const TMoeda falta = titulo.ValorPrevisto.Arredondada() - titulo.ValorReal; falta > 0)
        relatorio_.PagoAMenor(titulo, falta);
}

void TEstornosDoRetorno::RelataMantido(qint64 titulo, bool pagoDeOutroModo, const std::vector<TTitulo>& juros) {
    const QString situacao = ParadeiroDe(titulo).Texto();
    if (pagoDeOutroModo) {
        relatorio_ << " O título continua baixado, pois parece ter outro pagamento. Confira: ele " + situacao;
        return;
    }
    relatorio_ << " ATENÇÃO: o título CONTINUA BAIXADO e precisa ser reaberto à mão. Ele " + situacao;
    for (const TTitulo& linha : juros)
        relatorio_ << " Exclua também os juros lançados com esse pagamento, no documento [" + linha.Documento + "]";
}

/// A payment of the title's other slip was not booked while this one's stood.
void TEstornosDoRetorno::LembraDosOutrosBoletos(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
    QList<TBoletoComConta> outros = BoletosComConta({titulo.Identidade}, pedido_.Conta).values(titulo.Identidade);
    outros.removeIf([&](const TBoletoComConta& boleto) { return boleto.Numero == ocorrencia.Numero; });
    if (outros.isEmpty()) return;
    relatorio_ << " Este título tem também o boleto número " + TextosDe(outros, &TBoletoComConta::Texto).join(", ") +
                      ". Se o cliente já o pagou, leia de novo o retorno com esse pagamento";
}

}  // namespace torvic
