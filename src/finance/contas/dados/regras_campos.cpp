/*
 * Attaches to the columns of the titles the rules that run during an edit. One kind of handler
 * turns typed text into the column's value and may write to other columns; the other examines a
 * changed field and refuses it. The paid amount and the payment date are kept in step: filling one
 * can fill the other, and emptying one empties the other and takes back a mark set in the same
 * edit. Some refusals just leave the field unwritten, while others reread the record and abort, so
 * a new rule has to choose between the two.
 */
#include "finance/contas/dados/regras_campos.h"

#include "common/sessao/listas.h"
#include "common/titulos/familia.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/dados/recusas.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The refusal for a document that is tied to another record of the firm; empty for a free one.
QString VinculoDoDocumento(const QString& documento) {
    const QString prefixo = documento.left(2);
    // The number keeps its prefix: "OS123-F1" gives the prefix "OS" and the number "OS123", which
    // is looked up whole. A document without "-F" counts as free.
    const QString numero = documento.contains("-F") ? documento.section("-F", 0, 0) : QString();
    if (numero.isEmpty()) return {};
    const auto recusa = [](const QString& inicio) {
        return inicio + " e não pode ser alterado, será necessário Excluir e Lançar Novamente !!!";
    };
    const auto seHouver = [&](bool existe, const QString& inicio) { return existe ? recusa(inicio) : QString(); };
    // In SQL a null tipo compared with 'C' gives null, which would drop the row; coalesce makes
    // such a sale count as not cancelled.
    const TSql naoCancelada = "coalesce(tipo,'')<>'C'";

    if (QStringList{"VC", "FR", "PP", "EI", "PD", "SI", "VN", "CP"}.contains(prefixo)) {
        return seHouver(Existe("venda", "numero", numero, naoCancelada),
                        ", esse Documento está Vinculado a uma Movimentação de Estoque");
    }
    if (prefixo == "OS")
        return seHouver(Existe("os", "numero", numero), ", esse Documento está Vinculado a uma Ordem de Serviço");
    if (prefixo == "OP") {
        return seHouver(Existe("producao", "numero", numero),
                        ", esse documento está vinculado a uma ordem de produção");
    }
    if (prefixo == "AT") {
        if (Existe("radiog", "numero", numero)) return recusa(", esse Documento está Vinculado a uma Odontograma");
        return seHouver(Existe("concluid", "numero", numero) || Existe("atendcli", "numero", numero),
                        ", esse documento está vinculado a uma atendimento aberto do OstrelA");
    }
    // With any other prefix the part before "-F" is sought as an invoice number, in the nf column
    // instead of numero: "1234-F2" looks for nf "1234".
    return seHouver(Existe("venda", "nf", numero, naoCancelada) || Existe("os", "nf", numero, "tipo='0'"),
                    ", esse documento está vinculado a uma Nota Fiscal na Movimentação de Estoque");
}

/// How to take back the payment of a title whose difference was posted. One that only waits for the rest need not be
/// entered anew.
QString ComoDesfazer(const TTitulo& titulo) {
    if (titulo.Representa()) return {};
    const TSql restos{"select min(?) from recpag where id_origem=? and vinculo='S'", SemPagamento, titulo.Identidade};
    // The minimum is nonzero only if SemPagamento holds for each remainder. With one unpaid (1)
    // and one paid (0) it is 0, and the advice becomes to delete the title and enter it again.
    if (LeSql(restos).Valor().Inteiro() != 0 && !DivididoPorDiferenca(titulo.Identidade))
        return "\n\nPara desfazer ou corrigir a baixa, exclua antes o que ficou em aberto:\n" +
               OQueFica(titulo, {TParentesco::Saldo}) + ".";
    return "\n\nPara desfazer a baixa, exclua-o e lance-o de novo, com o mesmo documento e número de boleto.";
}

/// A new title begins in this column, where the name of its client is easily typed.
QString EmpresaDigitada(const QString& texto) {
    const QString empresa = MaiusculaSemAspas(texto);
    // A blank company passes here without a lookup.
    if (!empresa.trimmed().isEmpty() && !FiltrarEmpresa(empresa)) {
        Recusa(", [" + empresa +
               "] não é uma empresa do grupo. Nesta coluna vai a empresa do lançamento: F3 mostra quais há !!!");
    }
    return empresa;
}

/// Enter leaves the cursor in this column after an amount paid. The date of the next payment, typed on, would be
/// dropped without a word, and the client asked for it again.
void ConfereMarca(TCampo& marca) {
    // Neither SIM nor NÃO has a digit, so a single one is enough to refuse the text.
    if (TemDigitos(marca.Texto()))
        Recusa(", [" + marca.Texto() + "] não é SIM nem NÃO. A data vai na coluna Pagamento !!!");
}

/// A new title's dates begin one column further on. Taken for a lot, one would keep it out of the next remittance.
void ConfereLote(TCampo& lote) {
    if (!lote.Dataset().Incluindo()) return;
    // toInt gives 0 for a text without digits or a number too large for an int, so such a lot is
    // tested as 0.
    const TData data = DataQueParece(Digitos(lote.Texto()).toInt(), DataServidor());
    if (!data.Vazia() &&
        !ConfirmaEntreCampos(", o Lote Banco digitado, [" + lote.Texto() + "], parece a data " + Texto(data) +
                             ". Um título com lote conta como já remetido ao banco. Confirma o lote ?"))
        Aborta();
}

/// A rule that refuses a typed text leaves the field as it is, and the edit goes on.
class TRegrasDosCampos {
public:
    TRegrasDosCampos(TMesaDeContas& mesa, TDataset& dados) : mesa_(mesa), dados_(dados) {}

    void Documento(const QString& texto) const {
        // The link is sought for the document the field holds now, not for the typed one: what
        // matters is whether the old number may be given up.
        if (const QString vinculo = VinculoDoDocumento(dados_["documento"].Texto()); !vinculo.isEmpty()) {
            // There is no abort here. The field is not written, so the handler that called this
            // rule returns the document it already had.
            Mensagem({.Texto = vinculo, .Cor = Cores::Amarelo});
        } else if (texto.trimmed().isEmpty()) {
            dados_["documento"] = "";
        } else {
            // Declined, the text stays in the cell to be corrected.
            if (Existe("recpag", "documento", texto, {"recno<>?", dados_["recno"].Inteiro()}) &&
                !ConfirmaEntreCampos(", Número de Documento já existe, confirma duplicação ?")) {
                Aborta();
            }
            dados_["documento"] = texto;
        }
    }

    void NumeroDocumento(const QString& texto) const {
        if (Liberado(mesa_.Visao().Direitos.Numero)) return dados_["numerodocumento"].Atribui(texto);
        Adverte(", você não tem direito a Alterar o campo de Número do Cheque / Boleto !!!");
    }

    // The right is checked before the text is converted, so a user without it is not asked about
    // the amount. The question about a date is only for titles that already exist.
    void ValorPrevisto(const QString& texto) const {
        if (!PodeMudarValor(&TDireitosDaVisao::ValorPrevisto)) return;
        const TMoeda valor = TMoeda::DeReal(TextoParaReal(texto));
        if (const TData data = DataQueParece(valor, DataServidor()); !dados_.Incluindo() && !data.Vazia())
            ConfirmaDigitado(
                dados_, dados_["valorprevisto"],
                ", o valor digitado, de " + EmMoeda(valor) + ", parece a data " + Texto(data) + ". Confirma o valor ?");
        dados_["valorprevisto"] = valor;
    }

    void ValorReal(const QString& texto) const {
        if (!PodeMudarValor(&TDireitosDaVisao::ValorPago)) return;
        dados_["valorreal"] = TextoParaReal(texto);
        // The amount is read back from the field, so the tests below use it as money and not as
        // the typed real number.
        const TMoeda valor = dados_["valorreal"].Moeda();
        // An amount of 50 on a title without a payment date dates it today by the server's clock;
        // a date already there stays. A negative amount neither sets nor clears the date.
        if (valor > 0 && dados_["datapagamento"].Nulo()) dados_["datapagamento"] = DataServidor();
        if (valor != 0) return;
        dados_["datapagamento"].Limpa();
        TiraMarca();
    }

    void DataPagamento(const QString& texto) const {
        // This copy is taken before any field is written, so the tests below see the title as it
        // was when the rule began.
        const TTitulo titulo = mesa_.TituloAtual();
        if (titulo.EhPar() && titulo.Conciliado) return Adverte(", não é permitido alterar esse evento específico !!!");
        if (!TemDigitos(texto)) {
            // The right to change the paid amount is needed only if there is one to clear.
            if (titulo.ValorReal != 0 && !PodeMudarValor(&TDireitosDaVisao::ValorPago)) return;
            dados_["valorreal"].Limpa();
            TiraMarca();
        }
        const TData data = DataValida(texto);
        // Nothing changes, and the payment was meant for another title. Realizado says so, too.
        if (!data.Vazia() && data == titulo.DataPagamento && !dados_["datapagamento"].Alterado())
            Adverte(", este lançamento já estava pago: " + DescricaoDoPagamento(titulo) + " !!!");
        // Reached with an empty date too, which is how a blank text clears the payment date.
        dados_["datapagamento"] = data;
        // A date alone means paid in full: with 150 expected and nothing paid, valorreal becomes
        // 150. If 140 was already there, it stays.
        if (!data.Vazia() && titulo.ValorReal == 0) dados_["valorreal"] = titulo.ValorPrevisto;
    }

    /// Guards the titles that belong to a group, or whose difference was dealt with.
    void NaoPodeAlterar(TCampo& campo) const {
        // Without this test, a field validated with no change would be refused on each restricted
        // title.
        if (!campo.Alterado()) return;
        const TTitulo titulo = mesa_.TituloAtual();
        const auto eh = [&](const QStringList& nomes) { return nomes.contains(campo.Nome(), Qt::CaseInsensitive); };
        const bool valor = eh({"valorreal", "valorprevisto"});

        if (valor && ValoresPresos(titulo)) {
            Recusa(
                ", não é possível alterar o valor previsto nem o valor real desse registro pois ele já foi lançado "
                "a difrença entre os valores." +
                ComoDesfazer(titulo));
        }
        // Only the expected value is barred by a manual apportionment; the paid one goes on to the
        // checks for pairs.
        if (eh({"valorprevisto"})) ExigeSemRateioManual(titulo, "alterar o valor previsto de");
        if (valor) ExigeParInteiro(titulo);
        if (valor && titulo.EhPar() && !titulo.Conciliado && OutroDoParConciliado(titulo)) {
            CancelaERele(", o documento associado a esse doc está conciliado não poderá ser feita essa alteração !!!");
        }
        const bool classificacao = eh({"clienteconta", "formapagamento", "custoprincipal", "custosecundario"});
        const bool quitacao = eh({"numerodocumento", "datapagamento", "valorreal", "datavencimento"});
        // Three groups have their own lists of open fields. A pair lets only the amounts,
        // clienteconta and conciliado change. A DT title not yet reconciled lets the
        // classification and settlement fields change; once reconciled this list no longer
        // applies, but cliente stays barred. A title with {M} lets only the classification change,
        // so there valorreal is refused although it is a settlement field.
        if ((titulo.EhPar() && !valor && !eh({"clienteconta", "conciliado"})) ||
            (titulo.NoGrupo("DT") && !titulo.Conciliado && !classificacao && !quitacao) ||
            // What the split settled stays with its own party.
            (titulo.NoGrupo("DT") && eh({"cliente"})) || (titulo.DocumentoAuxiliar.contains("{M}") && !classificacao)) {
            CancelaERele(", não é permitido alterar esse campo nesse evento específico !!!");
        }
        if (eh({"conciliado"}) && !dados_.Incluindo() && !Concedido(mesa_.Visao().Direitos.Conciliar)) {
            CancelaERele(", você não tem direito a conciliar conta !!!");
        }
        // The shares of an invoiced title bear the link to its order.
        const auto temPartes = [&] { return Existe("recpag", {"id_origem=? and vinculo='R'", titulo.Identidade}); };
        // The former type decides, since the field already holds the new one. temPartes is called
        // last, so the table is queried only for a distributor outside the group RT.
        if (eh({"tipolancamento"}) && Iguais(campo.ValorAnterior().Texto(), Lancamento::Distribuidor) &&
            (titulo.NoGrupo("RT") || temPartes())) {
            CancelaERele(", não é permitido alterar o tipo de lançamento pois existe raterio [" +
                         titulo.DocumentoAuxiliar + "] relacionado !!!");
        }
        // By its kind each sum tells what to count in its place, or in that of the titles that a split made.
        if (eh({"tipolancamento"}) &&
            (titulo.Representa() || titulo.Vinculo.Como == TParentesco::Taxa || titulo.NoGrupo("DT"))) {
            CancelaERele(
                ", não é permitido alterar o tipo de lançamento deste evento, que faz parte de outro: ele passaria a "
                "contar duas vezes, ou nenhuma !!!");
        }
        if (eh({"tipolancamento"}) && DivididoPorDiferenca(titulo.Identidade)) {
            CancelaERele(", não é permitido alterar o tipo de lançamento de um título pago com diferença !!!");
        }
    }

private:
    // The caller picks the right by a pointer to member, so one check serves both the expected and
    // the paid amount. An existing title needs that right and the general one to alter; a new
    // title needs neither.
    bool PodeMudarValor(const char* TDireitosDaVisao::*direito) const {
        const TVisao& visao = VisaoDoPagamento(mesa_);
        if (dados_.Incluindo() || (Concedido(visao.Direitos.Alterar) && Liberado(visao.Direitos.*direito))) return true;
        const char* qual = " a Receber";
        switch (visao.Tipo) {
            case TTipoTitulo::Pagar: qual = " a Pagar"; break;
            case TTipoTitulo::Pago: qual = " de um Evento já Pago"; break;
            case TTipoTitulo::Recebido:
            case TTipoTitulo::ComissaoPaga: qual = " de um evento já Recebido"; break;
            default: break;
        }
        Adverte(QString(" Você não tem Direito a Alterar o Valor") + qual + ", operação Abortada !!!");
        return false;
    }

    /// One that was put in this edit would settle the title again.
    void TiraMarca() const {
        // A mark stored before this edit is left alone.
        if (dados_["conciliado"].Alterado()) dados_["conciliado"] = "NÃO";
    }

    // The record has to be reread before Aborta, which does not return: this function is noreturn
    // and ends with it.
    [[noreturn]] void CancelaERele(const QString& texto) const {
        Adverte(texto);
        dados_.ReleRegistro();
        Aborta();
    }

    // The handlers keep copies of this object, but the copies share these references, so the form
    // and the dataset must outlive the handlers.
    TMesaDeContas& mesa_;
    TDataset& dados_;
};

}  // namespace

TData DataValida(const QString& texto) {
    const TData data = TData::DeBrasileiro(texto.trimmed().toStdString());
    // Digits tell a wrong date from an untouched mask: "99/99/9999" is refused, while a mask with
    // only its slashes returns no date and no message.
    if (data.Vazia() && TemDigitos(texto)) Recusa(", Data Invalida !!!");
    return data;
}

void LigaRegrasDosCampos(TMesaDeContas& mesa, TDataset& titulos) {
    using R = TRegrasDosCampos;
    const R regras(mesa, titulos);
    titulos["empresa"].AoDigitar = EmpresaDigitada;
    titulos["conciliado"].AoValidar += ConfereMarca;
    titulos["loteconta"].AoValidar += ConfereLote;
    // AoDigitar is assigned, which replaces a handler set earlier, while AoValidar is added to.
    // That is why conciliado can have both its own check and the general one below.
    titulos["datadocumento"].AoDigitar = titulos["datavencimento"].AoDigitar = DataValida;

    const std::pair<const char*, void (R::*)(const QString&) const> aoDigitar[] = {
        {"documento", &R::Documento}, {"numerodocumento", &R::NumeroDocumento}, {"valorprevisto", &R::ValorPrevisto},
        {"valorreal", &R::ValorReal}, {"datapagamento", &R::DataPagamento},
    };
    for (const auto& [nome, regra] : aoDigitar) {
        TCampo& campo = titulos[nome];
        // The rule writes the field itself and returns nothing, so the handler returns what the
        // field holds afterwards. A rule that left early thus gives back the former value. The
        // rules object is captured by copy because the local one ends with this function.
        campo.AoDigitar = [regras, regra, &campo](const QString& texto) {
            (regras.*regra)(texto);
            return campo.Valor();
        };
    }
    // A column that NaoPodeAlterar tests by name must also be listed here, or its check never
    // runs.
    for (const char* nome : {"empresa", "cliente", "documento", "datadocumento", "datavencimento", "valorprevisto",
                             "datapagamento", "valorreal", "conciliado", "custosecundario", "custoprincipal",
                             "formapagamento", "clienteconta", "tipolancamento", "numerodocumento"}) {
        titulos[nome].AoValidar += [regras](TCampo& campo) { regras.NaoPodeAlterar(campo); };
    }
}

}  // namespace torvic
