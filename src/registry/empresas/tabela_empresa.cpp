/*
 * Builds the form that edits the companies and connects it to their rules and to the certificate
 * page. The base class drives it: `Exibiu` passes the record on show to the certificate page,
 * `VaiGravar` may stop a save, and `Mudou` refreshes what the session keeps about companies.
 * `EditarEmpresa` is the way in and checks the right to see the table before the form is built.
 */
#include "registry/empresas/tabela_empresa.h"

#include "common/chaves/direitos.h"
#include "common/sessao/carga.h"
#include "common/sessao/listas.h"
#include "core/mensagem.h"
#include "platform/widgets/leiaute.h"
#include "registry/empresas/pagina_certificado.h"
#include "registry/empresas/regras_empresa.h"

namespace torvic {

TTabelaEmpresa::TTabelaEmpresa()
    : TCadastro({.Titulo = "Empresas",
                 .Nome = "TabelaEmpresa",
                 .Regras = RegrasDeEmpresa(),
                 .Direitos = {TemDireito("EmpresaIncluir"), TemDireito("EmpresaAlterar"), TemDireito("EmpresaExcluir")},
                 .Busca = {.Tabela = "empresa",
                           .Chave = "descricao",
                           .Colunas = "cnpj,ativo='N' inativo",
                           .Nomes = {"fantasia", "razaosocial"},
                           .Numeros = {"cnpj"}},
                 .Colunas = {{"descricao", "Empresa"}, {"cnpj", "CNPJ"}},
                 .DicaBusca = "Nome ou CNPJ"}) {
    const TCamposFicha& c = Campos;
    // Built ahead of the page so that it can stand on one line with the logo at the bottom.
    QWidget* cabecalho = Grupo(
        "Cabeçalho de boletos e relatórios",
        {c.Livre("Nome Completo", "empresanomecompleto", 0), c.Livre("Segunda Linha", "vendamensagem", 0),
         c.Livre("Terceira Linha", "vendadados", 0), Nota("Sem o nome completo, saem a razão social e o endereço.")});
    AdicionaPagina(
        "Dados",
        {Linha({c.Edit("Empresa", "descricao",
                       {.Largura = 18, .Maiusculas = true, .Dica = "O nome curto que os títulos e os cadastros levam"}),
                c.Texto("Nome Fantasia", "fantasia"), c.Texto("Razão Social", "razaosocial")}),
         Linha({c.Documento("cnpj", TDocumentoFiscal::Cnpj), c.Texto("Inscrição Estadual", "inscricaoestadual"),
                c.Texto("Inscrição Municipal", "inscricaomunicipal"), c.Texto("Contato", "contato"),
                c.Livre("Telefone", "telefone"), c.Ativo("Ativa")}),
         Grupo("Endereço", {Linha({c.Texto("Endereço", "endereco", 2),
                                   c.Edit("Número", "numero", {.Largura = 7, .Maiusculas = true}),
                                   c.Texto("Complemento", "complemento")}),
                            c.Localidade("bairro", "cidade", "siglaestado", "cep")}),
         {Linha({cabecalho, c.Imagem("Logomarca", "logomarca")}), 0}});
    // Without this right the page is never made and `certificado_` stays null, so each use has to
    // test it.
    if (TemDireito("EmpresaAlterar")) AdicionaPagina("Certificado Digital", {certificado_ = new TPaginaCertificado});
}

void TTabelaEmpresa::EditarEmpresa() {
    if (!TemDireito("EmpresaVer", true)) return;
    TTabelaEmpresa form;
    form.Posiciona({});
    form.Executa();
}

void TTabelaEmpresa::Exibiu() {
    // Passes the `recno` and not the name, so a rename leaves the certificate with its company.
    // The page itself ignores a call for the company that it already shows.
    if (certificado_) certificado_->DefineEmpresa(Ficha.Recno());
}

void TTabelaEmpresa::VaiGravar() {
    // The text is empty unless this edit deactivates a company with open titles, so an ordinary
    // save asks nothing. A "no" aborts the save.
    const QString abertos = TitulosQueSomem(Ficha);
    if (!abertos.isEmpty() &&
        !Confirma(", [" + Ficha["descricao"].ValorAnterior().Texto() + "] tem " + abertos +
                  ", que não aparecem na Cobrança nem em Contas enquanto ela estiver inativa. Desativa assim mesmo ?"))
        Aborta();
}

void TTabelaEmpresa::Mudou() {
    // The session holds settings and a list of visible companies that were read earlier; both are
    // rebuilt here, or the change would not show in them.
    RecarregaConfiguracoes();
    MontaEmpresasVisiveis();
}

}  // namespace torvic
