/*
 * Opens the lookups that fill the party, company or bank account of a title. For a party, family
 * and key pick an entry of `Pesquisas`, except for the clients of receivables, who are looked up
 * through `Navegacao`. The chosen name is written first, and then `TrazEmpresaDaParte` settles the
 * company: it moves the title, puts the old name back, or leaves the matter to `OfereceEmpresaDe`.
 * Callers must therefore read the field again to know whether the choice stood. A distributed
 * share takes a simpler path that never touches the company.
 */
#include "finance/contas/pesquisas.h"

#include "common/dialogs/f3.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/maquina.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

struct TPesquisaDeParte {
    TFamiliaTitulo Familia;
    Qt::Key Tecla;
    TAjudaF3 Ajuda;
    /// Names the party in the question about its company; with none, the company is left alone.
    const char* Palavra = nullptr;
};

// Family and key together identify an entry. The list is built on each call because `empresa` goes
// into the conditions of the employee lookups. Receivables have no F3 here, as `PesquisaParte`
// sends that key to `PesquisaCliente`.
std::vector<TPesquisaDeParte> Pesquisas(const QString& empresa) {
    using enum TFamiliaTitulo;
    const TSql ativo = "demissao='' or demissao is null";
    const TAjudaF3 funcionarios{.Titulo = "Relação de Funcionários",
                                .Tabela = "vendedor",
                                .Colunas = {{"Nome", 75}, {"Pix", 25}},
                                .Largura = 500,
                                .Condicao = {"empresa=? and demissao='' or demissao is null", empresa}};
    const TAjudaF3 revendedores{.Titulo = "Relação de Revendedor",
                                .Tabela = "revenda",
                                .Colunas = {{"Fantasia", 40}, {"Estado", 15}, {"Pix", 45}},
                                .Largura = 550,
                                .Condicao = ativo};
    return {
        {Pagar,
         Qt::Key_F3,
         {"Relação de Fornecedores", "fornec", {{"Fantasia", 60}, {"Empresa", 20}, {"Pix", 20}}, 550},
         "fornecedor"},
        {Pagar, Qt::Key_F4, funcionarios, "funcionário"},
        {Pagar,
         Qt::Key_F5,
         {"Relação de Indicadores", "indica", {{"Indicacao", 40}, {"Comissao", 20}, {"ContaDeposito", 40}}, 400}},
        {Pagar, Qt::Key_F6, {"Relação de Revendas", "revenda", {{"Fantasia", 40}, {"Uf", 20}, {"Pix", 40}}, 500}},
        {Receber, Qt::Key_F4, funcionarios, "funcionário"},
        {Receber, Qt::Key_F5, revendedores},
        {Comissao, Qt::Key_F3, revendedores},
        {Comissao,
         Qt::Key_F4,
         {.Titulo = "Relação de Funcionários",
          .Tabela = "vendedor",
          .Colunas = {{"Nome", 55}, {"Tipo", 20}, {"Pix", 25}},
          .Largura = 550,
          .Condicao = {"(?) and empresa=?", ativo, empresa}}},
    };
}

/// Whether the name that the title has by now is, in its company, that of somebody else than of the one chosen, who
/// belongs to `empresa`.
bool EhDeOutro(const TDataset& titulos, const QString& tabela, const QString& empresa) {
    // Without a company from the lookup there is nothing to compare, and the caller goes on to the
    // ordinary offer.
    if (empresa.isEmpty()) return false;
    TTitulo aqui{.Tipo = tabela == "cliente" ? TTipoTitulo::Receber : TTipoTitulo::Pagar,
                 .Empresa = titulos["empresa"].Texto(),
                 .Cliente = titulos["cliente"].Texto()};
    // The two differ in company alone, so the answer is whether this name means one party in both.
    TTitulo la = aqui;
    la.Empresa = empresa;
    return !TPartesDosTitulos(std::array{aqui, la}).SaoUmaSo();
}

/// Asks about the company of whoever the title names by now, unless it is that one's already.
void OfereceEmpresaDe(TDataset& titulos, const QString& tabela, const QString& coluna, const QString& palavra) {
    // Several records may bear the name; the order, made for the title's present company, decides
    // which one is read.
    const QString daParte = Localiza({.Tabela = tabela,
                                      .Chaves = {{coluna, titulos["cliente"].Texto()}},
                                      .Campos = {"empresa"},
                                      .Condicao = Visiveis(tabela),
                                      .Ordem = FichasParaAEmpresa(titulos["empresa"].Texto())})
                                .Valor()
                                .Texto();
    const QString atual = titulos["empresa"].Texto();
    // One that is kept from the user, or was closed, takes no title.
    const bool alheia = !daParte.trimmed().isEmpty() && !FiltrarEmpresa(daParte);
    // The title keeps the company it has. Only a blank one goes on, to receive the default
    // company.
    if (alheia && !atual.isEmpty()) return;
    const QString empresa = PrimeiroPreenchido({alheia ? QString() : daParte, Variaveis.EmpresaPadrao});
    // A blank company is filled without a question, and an equal one raises none. A title in A
    // whose party belongs to B is asked about, and stays in A on No.
    if (atual.isEmpty() || Iguais(atual, empresa) ||
        Confirma(", a empresa definida nesse lançamento [" + atual + "] está diferente da empresa do " + palavra +
                     " escolhido [" + empresa + "] deseja alterar ?",
                 TResposta::Sim)) {
        titulos["empresa"] = empresa;
    }
}

/// `escolhida` is the company of the one chosen, where the lookup tells it, and `anterior` the name that was there.
void TrazEmpresaDaParte(TDataset& titulos, const QString& tabela, const QString& coluna, const QString& palavra,
                        const QString& escolhida, const TValor& anterior) {
    // The name is already in the title here, so the comparison is between its bearer in the
    // title's company and the one chosen.
    if (EhDeOutro(titulos, tabela, escolhida)) {
        const QString nome = titulos["cliente"].Texto();
        // The save asks whether a title of his namesake's becomes his.
        if ((!titulos.Incluindo() && !titulos["cliente"].Alterado()) ||
            Confirma(", em [" + titulos["empresa"].Texto() + "], a empresa deste lançamento, [" + nome + "] é outro " +
                         palavra + ". Deseja passar o lançamento para [" + escolhida +
                         "], a do escolhido ?\n\nCom Não, o lançamento fica com o nome que tinha.",
                     TResposta::Sim)) {
            titulos["empresa"] = escolhida;
        } else {
            // Events are suspended so that putting the old name back does not set off the handlers
            // of a typed change.
            const auto semPerguntas = titulos.SuspendeEventos();
            titulos["cliente"] = anterior;
        }
        // The company has been decided by now; going on would ask about it a second time.
        return;
    }
    OfereceEmpresaDe(titulos, tabela, coluna, palavra);
}

bool PesquisaCliente(TDataset& titulos, const TAcao& recarrega) {
    // Kept because the reload below may leave the cursor on another title, which must not receive
    // the chosen client.
    const qint64 titulo = titulos.Recno();
    const auto [cliente, empresa] =
        Navegacao.VidaMostrar(titulos["cliente"].Texto(), titulos["empresa"].Texto(), titulo);
    // The desk can number and settle titles. What is being typed stays, and its save finds out about such a change.
    if (!titulos.EmEdicao()) recarrega();
    if (cliente.isEmpty() || titulos.Recno() != titulo) return false;
    titulos.Edita();
    // Read before the new name is written, as it is what a No puts back.
    const TValor anterior = titulos["cliente"].Valor();
    titulos["cliente"] = cliente;
    TrazEmpresaDaParte(titulos, "cliente", "fantasia", "cliente", empresa, anterior);
    // False when the chosen name did not stay, for instance because the user kept the old one.
    return titulos["cliente"].Texto() == cliente;
}

}  // namespace

bool PesquisaEmpresa(TCampo& campo) {
    campo.Dataset().Descarrega();
    campo.Dataset().Edita();
    // The companies come from a table named for this machine, read through the `Tmp` connection.
    return !AjudaF3({.Titulo = "Empresas do Grupo",
                     .Tabela = TabelaDaMaquina("tempempresav"),
                     .Colunas = {{"Descricao"}},
                     .Largura = 250,
                     .Campo = &campo,
                     .Conexao = &TcDb->Tmp})
                .isEmpty();
}

bool PesquisaLote(TCampo& campo) {
    campo.Dataset().Descarrega();
    campo.Dataset().Edita();
    // Only accounts with a `layoutcnab` are offered.
    return !AjudaF3({.Titulo = "Contas bancárias",
                     .Tabela = "conta",
                     .Colunas = {{"ClienteConta"}},
                     .Largura = 250,
                     .Condicao = "layoutcnab<>''",
                     .Campo = &campo})
                .isEmpty();
}

// Other families have no party table to read a company from, and nothing happens.
void OfereceEmpresaDaParte(TDataset& titulos, TFamiliaTitulo familia) {
    if (familia == TFamiliaTitulo::Receber) OfereceEmpresaDe(titulos, "cliente", "fantasia", "cliente");
    if (familia == TFamiliaTitulo::Pagar) OfereceEmpresaDe(titulos, "fornec", "fantasia", "fornecedor");
}

// Empty when the family has no lookup on that key, false when nothing was chosen or the name did
// not stay, true when the title now bears the chosen name.
std::optional<bool> PesquisaParte(TDataset& titulos, TFamiliaTitulo familia, int tecla, const TAcao& recarrega) {
    if (familia == TFamiliaTitulo::Receber && tecla == Qt::Key_F3) return PesquisaCliente(titulos, recarrega);
    for (auto& [daFamilia, daTecla, ajuda, palavra] : Pesquisas(titulos["empresa"].Texto())) {
        if (daFamilia != familia || daTecla != tecla) continue;
        titulos.Edita();
        ajuda.Campo = &titulos["cliente"];
        QString empresa;
        // Only the supplier lookup is given a place for the company. For the other tables
        // `empresa` stays empty, so `EhDeOutro` answers false and the company is read from the
        // party's record.
        if (ajuda.Tabela == "fornec") {
            empresa = titulos["empresa"].Texto();
            ajuda.Empresa = &empresa;
        }
        const TValor anterior = titulos["cliente"].Valor();
        const QString escolhido = AjudaF3(ajuda);
        // The first column of the lookup is the one that holds the name, and serves as the key to
        // find the record again.
        if (!escolhido.isEmpty() && palavra)
            TrazEmpresaDaParte(titulos, ajuda.Tabela, ajuda.Colunas[0].Nome, palavra, empresa, anterior);
        return !escolhido.isEmpty() && titulos["cliente"].Texto() == escolhido;
    }
    return {};
}

void PesquisaParteDistribuida(TCampo& campo, TFamiliaTitulo familia, int tecla) {
    using enum TFamiliaTitulo;
    // These two replace entries of the common list: clients get a plain lookup here, and employees
    // are listed from all companies.
    std::vector<TPesquisaDeParte> pesquisas{
        {Receber,
         Qt::Key_F3,
         {.Titulo = "Relação de Clientes",
          .Tabela = "cliente",
          .Colunas = {{"Fantasia", 80}, {"Empresa", 20}},
          .TabelaEditor = "cliente",
          .DireitoEditor = "aeivercliente"}},
        {Pagar, Qt::Key_F4, {"Relação de Funcionários", "vendedor", {{"Nome", 55}, {"Tipo", 20}, {"Pix", 25}}, 550}},
    };
    for (const TPesquisaDeParte& doTitulo : Pesquisas({})) {
        // What results is F3 to F6 for payables and F3 and F5 for receivables. F4 is left out of
        // the copy because the employee lookup there is bound to a company, and none is given.
        if (doTitulo.Familia != Comissao && doTitulo.Tecla != Qt::Key_F4) pesquisas.push_back(doTitulo);
    }
    for (TPesquisaDeParte& pesquisa : pesquisas) {
        if (pesquisa.Familia != familia || pesquisa.Tecla != tecla) continue;
        pesquisa.Ajuda.Campo = &campo;
        // Clients and suppliers are narrowed further by the company in the share's own dataset,
        // since no question about the company follows the choice.
        if (pesquisa.Ajuda.Tabela == "cliente" || pesquisa.Ajuda.Tabela == "fornec")
            pesquisa.Ajuda.Condicao.E(
                FichasQueChama(pesquisa.Ajuda.Tabela, "fantasia", {"?", campo.Dataset()["empresa"].Texto()}));
        AjudaF3(pesquisa.Ajuda);
    }
}

}  // namespace torvic
