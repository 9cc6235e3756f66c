/*
 * Finds the titles that an activity has in the finance tables, warns when a change leaves them
 * behind, and posts its payment. The three warnings write nothing to the activity and stay silent
 * when their queries find nothing to settle. `LancaPagamento` checks the stored activity, hands it
 * to the payment form through `Navegacao`, then reads the new titles back with
 * `TitulosDaAtividade` to note the first one in the activity. Warnings and refusals share
 * `TemTitulos` and `FoiRenegociada`, so they agree on what counts as billed.
 */
#include "activities/dados/pagamento.h"

#include "activities/dados/equipe.h"
#include "activities/dados/pendencia.h"
#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "common/sessao/carga.h"
#include "common/titulos/documentos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {

TSelecao TitulosDaAtividade(const QString& numero) {
    // Without `coalesce`, a null `tipo` would make `not in` give null, and the title would drop
    // out of the selection.
    const TSql semComissao{"coalesce(tipo,'') not in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)};
    TSql condicao = DoDocumento(numero).E(semComissao);
    // One table serves the whole selection: a single match in `recpag` is enough to leave
    // `hstconta` out.
    const QString tabela = Existe("recpag", condicao) ? "recpag" : "hstconta";
    // What a split put in the place of some is still owed, though they look paid. It may have settled others too.
    QStringList distribuicoes, clientes;
    // The text before the first `{` identifies the split: "DT12{3" gives "DT12", which the
    // condition added at the end looks for as a whole `documentoauxiliar`. This has to run before
    // `RepeteOutro` narrows the condition, or the titles it rejects could not lead to their split.
    for (const TLinha& origem :
         LeSql({"select distinct substring_index(documentoauxiliar,'{',1),coalesce(cliente,'') from ? where ? and "
                "documentoauxiliar like 'DT%{%'",
                Identificador(tabela), condicao})) {
        distribuicoes << origem[0].Texto();
        clientes << origem[1].Texto();
    }
    condicao.E({"not ?", RepeteOutro});
    // Joined last with `Ou`, so the titles of a split need not match the document or pass the
    // tests above. It is skipped when there is no split, since the lists would have no values.
    if (!distribuicoes.isEmpty())
        condicao.Ou({"documentoauxiliar in (?) and coalesce(cliente,'') in (?)", distribuicoes, clientes});
    return {.Tabela = tabela,
            .Colunas = "recno,documento,datavencimento,valorprevisto,datapagamento,valorreal",
            .Condicao = condicao,
            .Ordem = "recno"};
}

// The first case that holds is the one reported. Titles already posted matter for a new total of
// zero too, while the other two cases need a value to bill.
void AvisaDoNovoValor(const QString& numero, TMoeda total) {
    if (TemTitulos(numero)) {
        Adverte(", o valor de [" + numero +
                "] mudou, mas os pagamentos dele já foram lançados. Acerte-os em Contas a Receber !!!");
    } else if (total > 0 && Existe("concluid", "numero", numero)) {
        Adverte(", a atividade [" + numero + "] já está arquivada. Lance agora o Pagamento dela !!!");
    } else if (total > 0) {
        // Only a row with an end date is read. An activity still in progress, or absent from
        // `atendcli`, gives a blank name and ends without a warning.
        const QString responsavel =
            LeSql({"select responsavel from atendcli where numero=? and ?", numero, ComData("fim")}).Valor().Texto();
        if (responsavel.isEmpty() || TemAcesso(responsavel)) return;
        Adverte(", a atividade [" + numero + "] já foi concluída, e o Responsável [" + responsavel +
                "] não entra mais no sistema. Lance agora o Pagamento dela !!!");
    }
}

// Both queries look for titles that still bear the previous client, so titles already moved to the
// new one raise no warning. `hstcobra` is searched as well because an agreement takes titles
// there.
void AvisaDoNovoCliente(const QString& numero, const QString& anterior) {
    const TSql dele{"cliente=?", anterior};
    if (!Existe("recpag", CobradosPor(numero).E(dele)) && !Existe("hstcobra", DoDocumento(numero).E(dele))) return;
    Adverte(", [" + numero + "] passou a outro cliente, mas os pagamentos dele continuam em nome de [" + anterior +
            "]. Acerte-os em Contas a Receber !!!");
}

// The two warnings are independent, and both appear when titles remain and others went into an
// agreement. `union` drops repeated rows, so a document present in both tables is listed once.
void AvisaDosOutrosTitulos(const QString& numero) {
    // Paid ones may be in the history by now.
    const QStringList outros =
        LeSql({"select documento from recpag where ? union select documento from hstconta where ? order by documento",
               DoDocumento(numero).E(Visiveis("recpag")), DoDocumento(numero).E(Visiveis("hstconta"))})
            .Textos();
    if (!outros.isEmpty()) {
        // The next visit gets an activity of its own then, which bills the whole value.
        Adverte(", no Financeiro ainda há lançamentos de [" + numero + "]: " + outros.join(", ") +
                ". Veja se continuam valendo !!!" +
                (TemTitulos(numero)
                     ? "\n\nSe eles pagam a visita que for marcada no lugar desta, ponha nela só o valor "
                       "que falta cobrar."
                     : ""));
    }
    if (FoiRenegociada(numero)) {
        Adverte(", títulos de [" + numero +
                "] já entraram em um parcelamento da Cobrança, e o cliente continua a pagar por eles. Acerte isso com "
                "ele !!!");
    }
}

void LancaPagamento(const TChaveAtividade& chave) {
    ExigeVisaoAlteravel(chave.Visao);
    // Tested before `TemTitulos`, which is also true for renegotiated titles: in the other order
    // the user would be told to delete payments instead of hearing about the agreement.
    Exige(!FoiRenegociada(chave.Numero), " não é possível gerar pagamento pois os títulos de [" + chave.Numero +
                                             "] já entraram em um parcelamento da Cobrança.");
    Exige(!TemTitulos(chave.Numero),
          " não é possível gerar pagamento pois já existem pagamentos associados a este Atendimento, para tal é "
          "necessário excluir todos os pagamentos referentes a [" +
              chave.Numero + "] no Módulo Financeiro.");
    const TLinha atividade = TAlteracaoDeAtividade(chave).Atividade;
    Exige(atividade["total"].Moeda() != 0,
          " não é possível gerar pagamento com Valor zerado !!!\nInforme-o na página Prazos e Tempos." +
              QString(ConfigAtiva("ostrelavalorvisivel") ? "" : " O campo é ligado em Configuração > Ostrela."));

    CarregaFinanceiro();
    // The sector of the active user goes first as the company, and the activity's own `empresa`
    // stands in when that is blank.
    const bool lancou = Navegacao.LancaPagamentoDeAtividade(
        {.Tabela = chave.Visao.TabelaAtividade,
         .Numero = chave.Numero,
         .Empresa = PrimeiroPreenchido({SetorDe(Variaveis.UsuarioAtivo), atividade["empresa"].Texto()}),
         .Cliente = atividade["cliente"].Texto(),
         .Vendedor = atividade["atendente"].Texto(),
         .Conta = Configuracoes.VendaContaCliente});

    // A colleague may have posted them meanwhile, and noted it.
    if (!lancou) return;
    // A card's fee bears the document of its instalment.
    TSelecao lancados = TitulosDaAtividade(chave.Numero);
    // The comparison gives 0 or 1, so rows of type 3 sort after the others, and `titulos[0]` below
    // is the earliest title of another type whenever there is one.
    lancados.Ordem = "tipo='3',recno";
    const TResultado titulos = LeSql(lancados.Sql());
    if (titulos.Vazio()) return;
    // Built anew after the form has run, instead of keeping the object that supplied the row
    // before it.
    TAlteracaoDeAtividade alteracao(chave);
    alteracao.AlteraAtividade(Acrescimo("problema", "Pagamento " + titulos[0]["documento"].Texto() + " " +
                                                        EmMoeda(titulos[0]["valorprevisto"].Moeda()) +
                                                        "  Usuário:" + Variaveis.UsuarioAtivo));
    alteracao.Confirma();
}

}  // namespace torvic
