/*
 * Connects commands of the accounts desk to the actions that carry a title on to another window,
 * or its PDF to and from the server. The constructor binds them all: six share a preamble that
 * saves the list and returns the focus before the action runs, and two are bound directly. The
 * actions then read the current or marked titles from the desk, and several refuse through Exige
 * before going further. The object also observes the desk's dataset, so that the button that shows
 * the PDF follows the row's docftp.
 */
#include "finance/vinculos/acoes_vinculadas.h"

#include <QFileDialog>

#include "common/numeracao/codigos.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/baixa/baixa_multipla.h"
#include "finance/comissao/lancar_comissao.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "finance/vinculos/documento_do_titulo.h"
#include "finance/vinculos/estoque_saida.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "platform/system/processo.h"

namespace torvic {

TAcoesVinculadas::TAcoesVinculadas(TMesaDeContas& mesa) : mesa_(mesa), observado_(&mesa.RecPag()) {
    const std::pair<TComando, void (TAcoesVinculadas::*)()> acoes[] = {
        {TComando::Recibo, &TAcoesVinculadas::BtReciboClick},
        {TComando::Comissao, &TAcoesVinculadas::ComissaoClick},
        {TComando::BaixaMultipla, &TAcoesVinculadas::BtBaixaMultiplaClick},
        {TComando::NfeServico, &TAcoesVinculadas::BtNfeServicoClick},
        {TComando::EnviarDocumento, &TAcoesVinculadas::NewUploadClick},
        {TComando::VerDocumento, &TAcoesVinculadas::NewLupaClick},
    };
    for (const auto& [comando, acao] : acoes) {
        // The receipt takes the marked titles and the multiple write-off just the type, so neither
        // cares which row is current after the save. The other four read the current title, so
        // their save has to stay on it.
        const bool doTituloAtual = comando != TComando::Recibo && comando != TComando::BaixaMultipla;
        mesa.Liga(comando, [this, acao, doTituloAtual] {
            doTituloAtual ? mesa_.GravaEFicaNoTitulo() : mesa_.Grava();
            mesa_.Foca();
            (this->*acao)();
        });
    }
    mesa.Liga(TComando::Vinculado, [this] { BtVinculadoClick(); });
    mesa.Liga(TComando::Ostrela, [this] { Navegacao.AbreOrganizador({.Cliente = mesa_.TituloAtual().Cliente}); });
    observado_->Observa(this);
}

TAcoesVinculadas::~TAcoesVinculadas() {
    // The dataset may go first: DadosDestruidos has then cleared the pointer, and there is nothing
    // left to unsubscribe from.
    if (observado_) observado_->Esquece(this);
}

void TAcoesVinculadas::BtReciboClick() {
    ConfereMarcas(mesa_);
    const std::vector<TTitulo> titulos = TitulosMarcados();
    std::vector<TTitulo> vistos;
    for (const TRegistro& linha : mesa_.RecPag())
        if (TituloMarcado(linha["recno"].Inteiro())) vistos.push_back(TTitulo::De(linha));
    // The second list is rebuilt from the rows on screen, so that the titles are held to what the
    // user is looking at and not to what TitulosMarcados returned.
    TravaComoMostrados(vistos);
    TReciboNovo recibo(MontaRecibo(titulos, DataServidor(), mesa_.RazaoSocialFiltro()));
    // A receipt that is given up keeps the marks, so the same titles can be tried again.
    if (recibo.Executa()) DesmarcaTitulos();
}

void TAcoesVinculadas::ComissaoClick() {
    const TTitulo titulo = mesa_.TituloAtual();
    // A document made of blanks alone counts as missing.
    Exige(!titulo.Documento.trimmed().isEmpty(),
          "É necessário ter o Documento Preenchido, pois é o vínculo entre a Conta e a Comissão");
    TFrmCprLancarComissao(titulo).Executa();
}

void TAcoesVinculadas::BtBaixaMultiplaClick() {
    TBaixaMultipla(mesa_.TipoAtual()).Executa();
}

void TAcoesVinculadas::BtNfeServicoClick() {
    ExigeNumeroCaixa();
    const TTitulo titulo = TituloEscolhido();
    // A title that already has an order skips every refusal and the question below, and its order
    // is simply shown.
    QString numero = OrdemDoTitulo(titulo);
    if (numero.isEmpty()) {
        const QString& grupo = titulo.DocumentoAuxiliar;
        // Passes a title without a group, one in RT, and one in DT unless it is the title that was
        // divided. A title in group OS does not get this far, since OrdemDoTitulo has returned its
        // number.
        Exige(grupo.isEmpty() || titulo.NoGrupo("RT") || (titulo.NoGrupo("DT") && !titulo.EhOrigemDeDivisao()),
              ", não é possível gerar Nota Fiscal Eletrônica de serviço pois este lançamento faz parte do grupo [" +
                  grupo + "] !!!");
        Exige(!titulo.Representa() && titulo.Vinculo.Como != TParentesco::Taxa,
              ", não é possível gerar Nota Fiscal Eletrônica de serviço pois este lançamento é parte de um título pago "
              "com diferença ou por cartão, escolha o próprio título !!!");
        // Comes before the question, so that a missing or refused service stops the user before
        // anything is confirmed.
        const TServicoDaNota servico = ServicoDaNota(titulo.Empresa);
        const QString ordens = OrdensDosSubstituidos(titulo);
        if (!Confirma(
                ", deseja gerar nota fiscal eletrônica de serviço pra esse valor financeiro ?" +
                (ordens.isEmpty() ? ordens : "\n\nEle está no lugar de títulos que já têm a sua: " + ordens + "."))) {
            return;
        }
        numero = GeraOrdemDeServico(titulo, servico);
    }
    // The window looks the order up by company and number, and refuses when the pair does not
    // match. The company is therefore taken from the order itself, for one just found as for one
    // just made.
    TEstoqueSaida(numero, EmpresaDaOrdem(titulo, numero)).Executa();
}

void TAcoesVinculadas::NewUploadClick() {
    ExigeFtpFinanceiro();
    const TTitulo titulo = TituloEscolhido();
    const QString pdf =
        QFileDialog::getOpenFileName(&mesa_.Janela(), "Documento do lançamento", {}, "Pdf (*.pdf *.PDF)");
    if (pdf.isEmpty()) return;
    // It keeps one only, and the row may be the wrong one.
    if (Existe("recpag", {"recno=? and trim(docftp)<>''", titulo.Recno}) &&
        !Confirma(", o lançamento [" + titulo.Documento + "] de [" + titulo.Cliente +
                  "] já tem um PDF guardado, que se perde. Substitui ?"))
        return;
    Exige(EnviaDocumentoDoTitulo(titulo, pdf), ", transferência não foi efetivada !!!");
}

void TAcoesVinculadas::NewLupaClick() {
    ExigeFtpFinanceiro();
    const QString pdf = RecebeDocumentoDoTitulo(DocFtp());
    // An empty path means that the fetch has already told the user why, so just a failure to open
    // the file is reported here.
    Exige(pdf.isEmpty() || AbreArquivoNoDesktop(pdf), ", não há programa instalado que abra o arquivo " + pdf);
}

void TAcoesVinculadas::BtVinculadoClick() {
    mesa_.RecPag().Descarrega();
    const TTitulo titulo = mesa_.TituloAtual();
    mesa_.Foca();
    Exige(!titulo.Documento.isEmpty(),
          " o documento que você selecionou para procurar relacionamentos está em branco !!!");
    Navegacao.VerificarModulos(titulo.Documento, titulo.Empresa, &mesa_.Janela());
}

TTitulo TAcoesVinculadas::TituloEscolhido() {
    Exige(!mesa_.RecPag().Vazio(), ", não há lançamento selecionado !!!");
    return mesa_.TituloAtual();
}

QString TAcoesVinculadas::DocFtp() {
    // The empty list is tested first because DadosMudaram calls this on any change, including one
    // that leaves no row to read.
    return mesa_.RecPag().Vazio() ? QString() : mesa_.RecPag()["docftp"].Texto().trimmed();
}

void TAcoesVinculadas::DadosMudaram(TMudanca, TCampo*) {
    // Worked out afresh at each notice, whatever changed, so the arguments are not needed.
    mesa_.Botao(TComando::VerDocumento)->setEnabled(!DocFtp().isEmpty());
}

}  // namespace torvic
