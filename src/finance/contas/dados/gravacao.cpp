// The writes of TArqPr. Every question was asked before they begin.

#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "db/schema/identidades.h"
#include "finance/contas/dados/arq_pr.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// An excess paid back goes with its title until somebody gives it to another party. A card's fee always does.
bool DeixaOTitulo(const TTitulo& travado, const TDataset& titulos) {
    return travado.Vinculo.Como == TParentesco::Taxa && !travado.EhDistribuido() &&
           travado.ClienteConta != ContaInexistente && titulos["cliente"].Alterado();
}

/// The slip of an open one has a version of its own for an exchange.
const QStringList DoBoleto{"numerodocumento", "loteconta"};

/// A note corrects nothing of its title. Nor does whoever deletes a slip's number to issue another one, or its lot to
/// remit it again, or saves it as it was.
TSql MomentoDaEdicao(const TTitulo& travado, const QStringList& alterados) {
    const QStringList semCorrecao = travado.Pago() ? Anotacoes : Anotacoes + DoBoleto;
    const bool corrige =
        std::ranges::any_of(alterados, [&](const QString& campo) { return !semCorrecao.contains(campo); });
    return corrige ? MomentoDaAlteracao : MomentoDoBoleto();
}

}  // namespace

void TArqPr::RecusandoConflito(const TAcao& escrita) {
    try {
        const TCursorEspera espera;
        escrita();
    } catch (const TTituloMudou& erro) {
        Mensagem({.Texto = ParaQt(erro.what())});
        if (RecPag.ReleRegistro() && FamiliaDoTipo(mesa_.TituloAtual().Tipo) == FamiliaDoTipo(mesa_.TipoAtual())) {
            AoReler();
        } else {
            Depois(&mesa_.Janela(), [this] { mesa_.Recarrega(); });
        }
        Aborta();
    } catch (const TTituloOculto& erro) {
        // The edit of one that a colleague took over could never be saved, nor the row be left.
        if (RecPag.Incluindo() || Existe("recpag", TSql{"recno=?", RecPag["recno"].Valor()}.E(Visiveis("recpag"))))
            throw;
        Mensagem({.Texto = ParaQt(erro.what())});
        RecPag.Cancela();
        Aborta();
    }
}

void TArqPr::GravaTitulo() {
    const TDataHora agora = DataHoraServidor();
    RecusandoConflito([&] { GravaNaTransacao(agora); });
    AcompanhaMarca(mesa_.TituloAtual());
}

TTitulo TArqPr::TravaParaEditar(const TTitulo& editado) {
    // A note on a paid title has nothing to do with what a colleague corrected of it.
    const bool paga = editado.Pago() && !editado.MesmaSituacao(visto_);
    const TTitulo travado = paga ? TravaComoMostrado(visto_) : TravaTitulo(visto_);
    // An account is one company's, and a party's name may be somebody else's in another one: whoever changes one of the
    // three goes by the others as they are on show.
    const auto muda = [this](const char* campo) { return RecPag[campo].Alterado(); };
    if ((muda("empresa") || muda("cliente") || muda("clienteconta")) &&
        !(NaMesmaEmpresa(visto_, travado) && NaMesmaConta(visto_, travado)))
        throw TTituloMudou(visto_);
    return travado;
}

TSql TArqPr::EscreveLinha(const TTransacaoDeTitulos& transacao, const TTitulo& travado, TDataHora agora) {
    if (RecPag.Incluindo()) {
        RecPag["operador"] = Variaveis.UsuarioAtivo;
        RecPag["datahoraatualizado"] = agora;
        RecPag.GravaNaTabela();
        if (mesa_.TituloAtual().Pago())
            GravaSql({"update recpag set situacao=? where recno=?", PagoAgora, RecPag["recno"].Valor()});
        return MomentoDaAlteracao;
    }
    QStringList alterados;
    for (const TCampo* campo : RecPag.Alterados()) alterados << campo->Nome().toLower();
    const TSql momento = MomentoDaEdicao(travado, alterados);
    if (!AtualizaRegistro(RecPag, "recpag", visto_.Recno)) throw TTituloMudou(visto_);
    GravaSql({"update recpag set operador=?,? where recno=?", Variaveis.UsuarioAtivo, momento, visto_.Recno});
    alterados.removeIf([](const QString& campo) { return !Anotacoes.contains(campo) && campo != ColunaDaConta; });
    LembraAnotacoes(transacao, travado.Identidade, alterados);
    return momento;
}

void TArqPr::GravaNaTransacao(TDataHora agora) {
    const auto semEventos = RecPag.SuspendeEventos();
    const bool novo = RecPag.Incluindo();
    TTransacaoDeTitulos transacao;
    AntesDeMudar(novo ? 0 : visto_.Recno);
    decisoes_.Aplica(RecPag);
    const TTitulo editado = mesa_.TituloAtual();
    const TTitulo travado = novo ? TTitulo() : TravaParaEditar(editado);
    const TAcompanhamento familia(transacao, {travado.Identidade});
    nomesDigitados_.Exige(transacao, std::array{editado});
    if (!novo && (RecPag["valorreal"].Alterado() || RecPag["valorprevisto"].Alterado()))
        ExigeParInteiro(transacao, visto_);
    const qint64 novoId = travado.Id == 0 ? ProximoIdTitulo(transacao) : 0;
    if (novoId != 0) RecPag["id_recpag"] = novoId;
    if (novo) RecPag["id_titulo"] = NovaIdentidade();
    if (DeixaOTitulo(travado, RecPag)) RecPag["vinculo"] = LetraDe(TParentesco::Saldo);
    AcompanhaCustodia(transacao, travado, RecPag, decisoes_.CreditoDoBanco);
    const TSql momento = EscreveLinha(transacao, travado, agora);

    const TTitulo titulo = mesa_.TituloAtual();
    if (novo)
        HerdaDeFora(transacao, titulo.Identidade, titulo.Documento,
                    ExcluidoDaAtividade(titulo.Documento, titulo.Empresa));
    AcompanhaParcelas(transacao, {"?", titulo.Identidade});
    for (const auto& [operacao, detalhe] : decisoes_.Logs) GravaLog(operacao, detalhe);
    if (novo) GravaLog("Inclusão de Financeiro", ResumoDoTitulo(titulo));

    mudanca_ = {.Recno = titulo.Recno,
                .Titulos = novo ? 1 : 0,
                .Outros = titulo.EhPar() || postagem_.Junto || AoGravarEstaEdicao};
    if (titulo.EhPar()) {
        GravaSql({"update recpag set valorprevisto=?,valorreal=?,? where documentoauxiliar=?", titulo.ValorReal,
                  titulo.ValorReal, momento, titulo.DocumentoAuxiliar});
    }
    // The shares that a title had go with the last rule too.
    if ((rateioCadastrado_ || travado.EhDistribuidor()) && RatAutomatico(titulo.Recno, agora.Data))
        mudanca_.Outros = true;
    if (AoGravarEstaEdicao) AoGravarEstaEdicao(titulo);
    if (postagem_.Junto) postagem_.Junto(titulo);
    if (familia.Conclui(momento)) mudanca_.Outros = true;
    transacao.Confirma();
}

void TArqPr::ExcluiTitulo() {
    const TTitulo titulo = RecPag.EmEdicao() ? visto_ : mesa_.TituloAtual();
    DataHoraServidor();
    RecusandoConflito([&] {
        AntesDeMudar(titulo.Recno);
        const bool comOutros = ExcluiComDependentes(titulo) > 1;
        // What was split is worth less without this part.
        mudanca_ = {.Recno = titulo.Recno, .Titulos = -1, .Outros = comOutros || titulo.NoGrupo("DT")};
    });
    if (TituloMarcado(titulo.Recno)) DesmarcaTitulo(titulo.Recno);
    // With the switch on, the release has logged it.
    if (!ConfigAtiva("confirmaexclusaocomsenha")) GravaLog("Exclusão de Financeiro", ResumoDoTitulo(titulo));
}

}  // namespace torvic
