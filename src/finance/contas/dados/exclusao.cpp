#include "finance/contas/dados/exclusao.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/liberacao.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/dados/recusas.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/rateio_automatico.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char RecusaDoParArquivado[] =
    ", o documento associado a esse doc está no histórico: traga-o antes, em Utilitários > Ativar !!!";

bool OutroDoParArquivado(const TTitulo& titulo) {
    return titulo.EhPar() && Existe("hstconta", OutroDoPar(titulo).E({"datadocumento<=>?", titulo.DataDocumento}));
}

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

TSql OutroDoPar(const TTitulo& titulo) {
    const TTipoTitulo outro = titulo.Tipo == TTipoTitulo::Pago ? TTipoTitulo::Recebido : TTipoTitulo::Pago;
    return {"documentoauxiliar=? and tipo=?", titulo.DocumentoAuxiliar, CodigoDoTipo(outro)};
}

bool OutroDoParConciliado(const TTitulo& titulo) {
    return Existe("recpag", "conciliado", "SIM", OutroDoPar(titulo));
}

void ExigeParInteiro(const TTitulo& titulo) {
    Exige(!OutroDoParArquivado(titulo), RecusaDoParArquivado);
}

void ExigeParInteiro(const TTransacaoDeTitulos&, const TTitulo& titulo) {
    if (OutroDoParArquivado(titulo)) throw Erro(RecusaDoParArquivado);
}

void RecPagBeforeDelete(TMesaDeContas& mesa) {
    const TVisao& visao = VisaoDoPagamento(mesa);
    const TTitulo titulo = mesa.TituloAtual();
    ExigeNoCampo(Concedido(visao.Direitos.Excluir), {},
                 ", você não pode Excluir esse lançamento, Verifique com o supervisor !!!");
    ExigeParInteiro(titulo);
    if (titulo.EhPar()) ConfirmaPar(titulo);
    if (ConfigAtiva("confirmaexclusaocomsenha") &&
        !SolicitaLiberacao({.Titulo = "Exclusão de Financeiro",
                            .Chave = titulo.Conciliado ? "CprExcluirConciliado" : visao.Direitos.Excluir,
                            .TextoLog = visao.RotuloExclusao + ("  Cli/For=" + DescricaoDoTitulo(titulo))})) {
        Aborta();
    }
}

qint64 ExcluiComDependentes(const TTitulo& titulo) {
    TTransacaoDeTitulos transacao;
    TravaTitulo(titulo);
    ExigeParInteiro(transacao, titulo);
    qint64 excluidos = GravaSql({"delete from recpag where recno=?", titulo.Recno});
    if (titulo.EhPar()) {
        excluidos += GravaSql({"delete from recpag where ? and datadocumento<=>? and valorprevisto=?",
                               OutroDoPar(titulo), titulo.DataDocumento, titulo.ValorPrevisto});
    }
    if (titulo.EhDistribuidor() && !titulo.EhPar() && !titulo.NoGrupo("DT")) excluidos += ApagaPartes(titulo);
    excluidos += ApagaPartesDaDiferenca(titulo);
    transacao.Confirma();
    return excluidos;
}

}  // namespace torvic
