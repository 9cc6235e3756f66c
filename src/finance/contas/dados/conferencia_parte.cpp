/*
 * Settles whether the party named on the title being saved may stand there. ConfereParte chooses
 * between the staff, supplier and client checks by the title's family; a check that is satisfied
 * just returns, and one that is not refuses on the field "cliente". On the way the user may be
 * offered a registration through Cadastra, or the company of the member of staff. Both answers are
 * written to the open dataset, so a TTitulo read earlier is stale afterwards, and a newly
 * registered name is looked up again before it is accepted.
 */
#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/dados/conferencia.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool EhFuncionario(const QString& nome) {
    return Existe("vendedor", "nome", nome);
}

bool EhRevenda(const QString& nome) {
    return Existe("revenda", "fantasia", nome);
}

// Only the supplier's record depends on the title's company; a referrer counts by name alone.
bool EhFornecedor(const TTitulo& titulo) {
    const QString& nome = titulo.Cliente;
    return FichaVisivel("fornec", nome, titulo.Empresa) || Existe("indica", "indicacao", nome);
}

// Declining is no refusal: the company stays as typed and the party has already passed.
void OfereceEmpresaDoFuncionario(TDataset& dados, const TTitulo& titulo) {
    if (!dados.Incluindo()) return;
    const QString empresa = Localiza({.Tabela = "vendedor",
                                      .Chaves = {{"nome", titulo.Cliente}},
                                      .Campos = {"empresa"},
                                      .Ordem = FichasParaAEmpresa(titulo.Empresa)})
                                .Valor()
                                .Texto();
    // A title of one that the user may not see, or that was closed, would be refused.
    if (empresa.isEmpty() || Iguais(empresa, titulo.Empresa) || !FiltrarEmpresa(empresa)) return;
    if (Confirma(" a Empresa [" + titulo.Empresa + "] está diferente do que a do Funcionário(a) [" + empresa +
                 "] Deseja que eu corrija isso ?")) {
        dados["empresa"] = empresa;
    }
}

/// Opens the registry on the title's party. Whoever adds it may put its name in order there, and the title follows.
TTitulo Cadastra(TMesaDeContas& mesa, const TPonte<QString(const TAberturaCadastro&)>& edita) {
    const TTitulo titulo = mesa.TituloAtual();
    if (const QString nome = edita({titulo.Cliente, titulo.Empresa}); !nome.isEmpty()) {
        // Held only while the name is written, so that the dataset's events do not answer this
        // change.
        const auto semPerguntas = mesa.RecPag().SuspendeEventos();
        mesa.RecPag()["cliente"] = nome;
    }
    // Read again because the copy above still has the old name. If the registry gave none back,
    // the title is unchanged and the caller's second look-up decides.
    return mesa.TituloAtual();
}

void ConfereFuncionario(TMesaDeContas& mesa, const TTitulo& titulo) {
    QString nome = titulo.Cliente;
    // A commission needs a name whatever the settings say, while ConfereParte lets them decide for
    // the other families.
    ExigeNoCampo(!nome.isEmpty(), "cliente", ", Nome do Funcionário em Branco !!! ");
    if (EhFuncionario(nome)) return OfereceEmpresaDoFuncionario(mesa.RecPag(), titulo);
    if (EhRevenda(nome) || !TemDireito("VendedorIncluir")) return;
    if (Confirma(" Funcionário(a) ( " + nome + " ) não Encontrado(a). Deseja Criar ?")) {
        nome = Cadastra(mesa, Navegacao.EditarFuncionario).Cliente;
    }
    // Reached only by a user who may register staff. After a declined offer the name is still
    // unknown and is refused here.
    ExigeNoCampo(EhFuncionario(nome), "cliente", ", Funcionário não Cadastrado, use F3 para Pesquisar Funcionários. ");
}

/// Money that a client paid too much, and gets back, perhaps in parts.
bool EhDevolucao(const TTitulo& titulo) {
    // The party must be a client, and the title either has an origin itself or is the whole whose
    // parts have one. With "D7" as its auxiliary document, a part "D7{1" of the same client
    // counts; the brace keeps "D71{1" out.
    if (!Existe("cliente", "fantasia", titulo.Cliente)) return false;
    return titulo.Vinculo.Origem != 0 || (titulo.NoGrupo("DT") && Existe("recpag", "cliente", titulo.Cliente,
                                                                         {"documentoauxiliar like ? and id_origem<>0",
                                                                          ComecaCom(titulo.DocumentoAuxiliar + "{")}));
}

void ConfereFornecedor(TMesaDeContas& mesa, TTitulo titulo) {
    const QString nome = titulo.Cliente;
    // Suppliers come first, so somebody who is also on the staff is not asked about the company.
    if (EhFornecedor(titulo)) return;
    if (EhFuncionario(nome)) return OfereceEmpresaDoFuncionario(mesa.RecPag(), titulo);
    if (EhRevenda(nome) || EhDevolucao(titulo)) return;
    if (TemDireito("AeiIncluirFornec") && Confirma(" Fornecedor ( " + nome + " ) não Encontrado. Deseja Criar ?")) {
        titulo = Cadastra(mesa, Navegacao.EditarFornecedor);
    }
    // Takes the title that Cadastra returned, not the name copied above, since both name and
    // company decide whether the record is visible.
    ExigeNoCampo(EhFornecedor(titulo), "cliente",
                 ", Fornecedor / Funcionário / Indicador / Revenda não Cadastrado, use F3/F4/F5 para Pesquisar. ");
}

void ConfereCliente(TMesaDeContas& mesa, const TTitulo& titulo) {
    QString nome = titulo.Cliente;
    if (ParteCadastrada(TFamiliaTitulo::Receber, titulo)) return;
    // A missing right and a declined offer end in the same refusal, which also tells where the
    // rule can be switched off.
    if (!TemDireito("AeiIncluirCliente") || !Confirma(" Cliente ( " + nome + " ) não Encontrado. Deseja Criar ?")) {
        throw TRecusa(", Cliente [" + nome + "] não Cadastrado, use F3 para Pesquisar Clientes. " + PodeDefinirNaConfig,
                      "cliente");
    }
    nome = Cadastra(mesa, Navegacao.EditarCliente).Cliente;
    ExigeNoCampo(Existe("cliente", "fantasia", nome), "cliente",
                 "Cliente [" + nome + "] não Cadastrado, Operacao Abortada !!!");
}

}  // namespace

// Client and supplier records are looked up for the title's company, staff and resellers by name
// alone. Any family but Receber is checked as a payable.
bool ParteCadastrada(TFamiliaTitulo familia, const TTitulo& titulo) {
    const QString& nome = titulo.Cliente;
    return (familia == TFamiliaTitulo::Receber ? FichaVisivel("cliente", nome, titulo.Empresa)
                                               : EhFornecedor(titulo)) ||
           EhFuncionario(nome) || EhRevenda(nome);
}

void ConfereParte(TMesaDeContas& mesa) {
    const TTitulo titulo = mesa.TituloAtual();
    const TFamiliaTitulo familia = FamiliaDoTipo(mesa.TipoAtual());
    if (familia == TFamiliaTitulo::Nenhuma) return;
    if (familia == TFamiliaTitulo::Comissao) return ConfereFuncionario(mesa, titulo);

    const bool aPagar = familia == TFamiliaTitulo::Pagar;
    const char* cadastro = aPagar ? "fornec" : "cliente";
    // Somebody of the staff may have a record that is kept from the user too, as another company's client or supplier.
    if (Existe(cadastro, "fantasia", titulo.Cliente) && !ParteCadastrada(familia, titulo)) {
        // Whose record has passed to somebody else since keeps the title. In another company it may be a namesake's.
        const TDataset& dados = mesa.RecPag();
        // With the name untouched, a record already hidden under the previous company lets the
        // title pass. Moving the title from company A to B, when the record shows in A but not in
        // B, is refused, as is a newly typed name.
        const bool eraOutro = FichaVisivel(cadastro, titulo.Cliente, dados["empresa"].ValorAnterior().Texto());
        ExigeNoCampo(!dados["cliente"].Alterado() && !eraOutro, "cliente", AvisoDeOculta(titulo.Cliente));
        return;
    }
    if (!titulo.Cliente.isEmpty()) return aPagar ? ConfereFornecedor(mesa, titulo) : ConfereCliente(mesa, titulo);
    // Only a blank name gets this far. A distributor may go without one, and so may any title
    // whose type does not make the field compulsory.
    if (titulo.EhDistribuidor() ||
        !CampoObrigatorio(TipoQuitado(mesa.TipoAtual()), "clienteobrigatoriop", "ClienteObrigatorioR")) {
        return;
    }
    throw TRecusa(
        (aPagar ? ", Nome do Fornecedor em Branco !!! " : ", Nome do Cliente em Branco !!! ") + PodeDefinirNaConfig,
        "cliente");
}

}  // namespace torvic
