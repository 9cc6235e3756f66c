/*
 * Guards the deletion of a title, words what it leaves behind or loses, and carries it out.
 * RecPagBeforeDelete does the refusing and asking before anything is written; ExcluiComDependentes
 * then locks the title and checks its pair again inside the transaction, since others may have
 * changed it meanwhile. OQueFica and OQueNaoVolta only read and return text for the user. The two
 * titles of a pair find each other through OutroDoPar, a condition that its users narrow further,
 * by date for instance.
 */
#include "finance/contas/dados/exclusao.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/liberacao.h"
#include "common/sessao/alcance.h"
#include "common/titulos/familia.h"
#include "core/conversao/valores.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/contas/dados/recusas.h"
#include "finance/titulos/paradeiro.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char AvisoDoParArquivado[] =
    ", o documento associado a esse doc está no histórico: traga-o antes, em Utilitários > Ativar !!!";

// The null-safe <=> lets two titles without a document date match as well, which a plain = would
// not.
bool OutroDoParArquivado(const TTitulo& titulo) {
    return titulo.EhPar() && Existe("hstconta", OutroDoPar(titulo).E({"datadocumento<=>?", titulo.DataDocumento}));
}

// Without the right, neither title of the pair may be reconciled. With it, only the question
// remains, and declining aborts the deletion.
void ConfirmaPar(const TTitulo& titulo) {
    if (!TemDireito("cprdocexcluir")) {
        const QString semDireito =
            " está conciliado e você não tem direito a excluir DOC conciliado, não poderá ser feita essa exclusão !!!";
        ExigeNoCampo(!OutroDoParConciliado(titulo), {}, ", o documento associado a esse doc" + semDireito);
        ExigeNoCampo(!titulo.Conciliado, {}, ", este documento" + semDireito);
    }
    if (!Confirma(", será tambem excluído o documento associado a este doc confirma ?")) Aborta();
}

}  // namespace

// The two share the auxiliary document and differ in type: from a Pago it looks for the Recebido,
// and from any other type for the Pago.
TSql OutroDoPar(const TTitulo& titulo) {
    const TTipoTitulo outro = titulo.Tipo == TTipoTitulo::Pago ? TTipoTitulo::Recebido : TTipoTitulo::Pago;
    return {"documentoauxiliar=? and tipo=?", titulo.DocumentoAuxiliar, CodigoDoTipo(outro)};
}

// Looks in recpag only, so an archived partner is not found here; RecPagBeforeDelete has refused
// that case by then.
bool OutroDoParConciliado(const TTitulo& titulo) {
    return Existe("recpag", "conciliado", "SIM", OutroDoPar(titulo));
}

void ExigeParInteiro(const TTitulo& titulo) {
    Exige(!OutroDoParArquivado(titulo), AvisoDoParArquivado);
}

// The transaction is not used inside: it selects this overload and makes the caller have one open.
// The partner must also be visible to the user, because it will be written too.
void ExigeParInteiro(const TTransacaoDeTitulos&, const TTitulo& titulo) {
    if (OutroDoParArquivado(titulo)) throw Erro(AvisoDoParArquivado);
    // Both are written alike.
    if (titulo.EhPar()) ExigeVisiveis("recpag", OutroDoPar(titulo));
}

void ExigeExcluivel(const TTitulo& titulo) {
    // A query run on demand: only a difference, or a title that Representa() holds for, needs to
    // know whether its origin is still in recpag.
    const auto consta = [&] { return Existe("recpag", {"id_titulo=?", titulo.Vinculo.Origem}); };
    ExigeNoCampo(!titulo.Conciliado || TemDireito("CprExcluirConciliado"), {},
                 "Você não tem direito a excluir lançamentos conciliados !!!");
    // Once the origin has left recpag, a difference can be deleted by itself.
    ExigeNoCampo(titulo.Vinculo.Como != TParentesco::Diferenca || !consta(), {},
                 ", não é possível excluir este lançamento pois é parte de um título pago com diferença, exclua o "
                 "próprio título !!!");
    // Keeps what precedes the first brace: "D7{2" gives "D7", and a text without a brace stays
    // whole. For the origin of a split, a row with exactly that auxiliary document blocks the
    // deletion.
    const QString distribuicao = titulo.DocumentoAuxiliar.section('{', 0, 0);
    const bool repete = titulo.Representa()
                            ? consta()
                            : titulo.EhOrigemDeDivisao() && Existe("recpag", "documentoauxiliar", distribuicao);
    ExigeNoCampo(!repete, {},
                 " não é possível excluir um lançamento (Distribuído) pois existe um (DISTRIBUIDOR) associado, será "
                 "necessário desfazer o rateio !!!");
}

QString OQueFica(const TTitulo& titulo, std::initializer_list<TParentesco> parentes) {
    QStringList linhas, vinculos;
    for (const TParentesco parente : parentes) vinculos << LetraDe(parente);
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"}) {
        // Rows point back to the title by id_origem, and the letter in vinculo tells which
        // relation they have to it.
        TSql dele{"id_origem=? and vinculo in (?)", titulo.Identidade, vinculos};
        // The bank keeps its fee whatever becomes of the title. Only receivables are renegotiated.
        if (tabela != QLatin1StringView("hstcobra"))
            dele.E({"not (vinculo='B' and tipo in (?))", CodigosDaFamilia(TFamiliaTitulo::Pagar)});
        // Limited to what the user may see in each table. The fields are read by position below,
        // so the order of the select matters.
        for (const TLinha& fica :
             LeSql({"select id_titulo,documento,cliente,valorprevisto from ? where ? order by recno",
                    Identificador(tabela), dele.E(Visiveis(tabela))})) {
            linhas << "[" + fica[1].Texto() + "] de " + fica[2].Texto() + ", " + EmMoeda(fica[3].Moeda()) + ", " +
                          ParadeiroDe(fica[0].Inteiro()).Texto();
        }
    }
    return linhas.join(";\n");
}

// The first reason that applies is the only one told: a share of a split, then an open balance,
// then an instalment.
QString OQueNaoVolta(const TTitulo& titulo) {
    if (titulo.NoGrupo("DT") && !titulo.EhOrigemDeDivisao()) {
        return "este registro foi feito por uma distribuição, e a exclusão não traz de volta o título distribuído: o "
               "valor dele se perde.\nPara desfazer a distribuição, escolha o título original no Tipo " +
               QString(VisaoDoTipo(TipoQuitado(titulo.Tipo)).Entrada) + " e clique em Distribuir.";
    }
    if (titulo.Vinculo.Como == TParentesco::Saldo && !EhQuitado(titulo.Tipo)) {
        const TParadeiro pago = ParadeiroDe(titulo.Vinculo.Origem);
        // If the origin is not settled, nothing is said of the balance and the search goes on to
        // the instalments.
        if (pago.Situacao == TParadeiro::TSituacao::Quitado)
            return "este registro é o que ficou em aberto de [" + pago.Documento +
                   "], e deixa de ser devido, a menos que você desfaça ou corrija depois a baixa dele.";
    }
    QStringList antigos;
    for (const TLinha& antigo : SubstituidosPelaParcela(titulo.Identidade))
        antigos << "[" + antigo["documento"].Texto() + "]";
    if (antigos.isEmpty()) return {};
    return "este registro é uma parcela do parcelamento de " + antigos.join(", ") +
           ", e esses títulos não voltam ao contas a receber: o valor dela deixa de ser cobrado.\nPara mudar um "
           "parcelamento, faça outro com as parcelas que restam, em Cobrança.";
}

void RecPagBeforeDelete(TMesaDeContas& mesa) {
    const TVisao& visao = VisaoDoPagamento(mesa);
    const TTitulo titulo = mesa.TituloAtual();
    ExigeNoCampo(Concedido(visao.Direitos.Excluir), {},
                 ", você não pode Excluir esse lançamento, Verifique com o supervisor !!!");
    // Comes before the question about the pair, so that nobody confirms a deletion that would then
    // be refused.
    ExigeParInteiro(titulo);
    if (titulo.EhPar()) ConfirmaPar(titulo);
    // Asked last, after every refusal. With this switch on, ExcluiTitulo writes no log entry of
    // its own, so TextoLog has to describe the title. A reconciled title asks for the release of
    // its own right instead of the view's.
    if (ConfigAtiva("confirmaexclusaocomsenha") &&
        !SolicitaLiberacao({.Titulo = "Exclusão de Financeiro",
                            .Chave = titulo.Conciliado ? "CprExcluirConciliado" : visao.Direitos.Excluir,
                            .TextoLog = visao.RotuloExclusao + ("  Cli/For=" + DescricaoDoTitulo(titulo))})) {
        Aborta();
    }
}

qint64 ExcluiComDependentes(const TTitulo& visto) {
    TTransacaoDeTitulos transacao;
    // From here on the locked title is used, not the copy that was on show.
    const TTitulo titulo = TravaComoMostrado(visto);
    ExigeParInteiro(transacao, titulo);
    std::vector<qint64> identidades{titulo.Identidade};
    if (titulo.EhPar()) {
        // Saving a pair gives both titles the same valorprevisto, so the value helps to tell the
        // partner from other rows with that auxiliary document.
        for (const TLinha& outro :
             LeSql({"select id_titulo from recpag where ? and datadocumento<=>? and valorprevisto=?",
                    OutroDoPar(titulo), titulo.DataDocumento, titulo.ValorPrevisto}))
            identidades.push_back(outro[0].Inteiro());
    }
    // Both identities go in one call, and an exception before Confirma leaves all rows in place.
    // ExcluiTitulo takes a count above 1 as a sign that other rows went too.
    const qint64 excluidos = ExcluiFamilia(transacao, identidades);
    transacao.Confirma();
    return excluidos;
}

}  // namespace torvic
