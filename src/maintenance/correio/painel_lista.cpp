/*
 * Searches one registry at a time by the beginning of a name and appends the address of the chosen
 * row to one of two memo fields owned by the caller. A registry button sets cadastro_ and runs
 * Pesquisa(), which fills Lista; moving through Lista fills Contato when the registry is that of
 * the clients. The transfer buttons read whichever row is current in Lista or Contato. cadastro_
 * is null until Abre() chooses the first registry, so Abre() has to come before any search.
 */
#include "maintenance/correio/painel_lista.h"

#include "common/chaves/direitos.h"
#include "common/clientes/referencias.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/datasets.h"
#include "platform/texto.h"

namespace torvic {

// One searchable registry: its button, the word for its people, and the table and name column that
// Pesquisa() puts into the query.
struct TPainelListaEmail::TCadastro {
    const char* Botao;
    const char* Icone;
    const char* Quem;
    const char* Tabela;
    const char* ColunaDoNome;
    /// The right to see more than the names; null for everybody's.
    const char* Direito = nullptr;

    bool MostraEnderecos() const { return !Direito || TemDireito(Direito); }
};

/// The clients come first: only they have contacts.
const TPainelListaEmail::TCadastro TPainelListaEmail::Cadastros[] = {
    {"&Cliente", "cliente", "Cliente", "cliente", "fantasia", "aeivercliente"},
    {"&Amigos", "feliz", "Parceiro", "amigos", "nome"},
    {"&Fornecedor", "empresa", "Fornecedor", "fornec", "fantasia"},
    {"F&uncionarios", "usuarios", "Vendedor", "vendedor", "nome"},
    {"&Potencial", "clipot", "Potencial", "clipot", "fantasia", "clientepotencialver"},
    {"&Indicador", "origemindicacao", "Indicador", "indica", "indicacao"},
};

void AcrescentaEndereco(TMemo* campo, const QString& endereco) {
    campo->DefineTexto(JuntaPreenchidos({campo->Texto().trimmed(), endereco.trimmed()}, ";"));
}

TPainelListaEmail::TPainelListaEmail(TForm* form, TMemo* destino, TMemo* copia)
    : TPainelFlutuante(form, "Lista de E-mails"), destino_(destino), copia_(copia) {
    Exclusivo = true;
    TItens tipos;
    // The handler may keep a reference to the element because the static array outlives the panel.
    for (const TCadastro& cadastro : Cadastros) {
        tipos.emplace_back(Botao(cadastro.Botao, cadastro.Icone, [this, &cadastro] { BtTipoClick(cadastro); }));
    }
    auto* gradeContatos = new TGrade(Contato, {{"contato", "Nome do Contato", 30}, {"email", "Email", 30}});
    gradeContatos->DefineProporcoes({45, 55});
    for (TGrade* grade : {GradeLista, gradeContatos}) grade->SomenteLeitura = grade->LinhaInteira = true;
    QWidget* achados = Coluna({{"Nome para pesquisa", NomePesquisa},
                               GradeLista,
                               {"Email", new TEdit(Lista, "email", {.SomenteLeitura = true})},
                               BotoesDeTransferencia(Lista, "cadastro")});
    PnContatos = Coluna({{"Contatos do cliente", gradeContatos}, BotoesDeTransferencia(Contato, "contato")});
    Monta({Linha(tipos), Linha({{achados, 1}, {PnContatos, 1}})});
    Rodape()->AdicionaSaida();

    NomePesquisa->AoAlterar += [this] { Pesquisa(); };
    AoTeclar(NomePesquisa, Qt::Key_Down, [this] { Foco(GradeLista); });
    Lista.DepoisDeMover += [this] { ListaContatos(); };
}

QWidget* TPainelListaEmail::BotoesDeTransferencia(TDataset& origem, const QString& deQuem) {
    // Builds a click handler for one target field. The dataset is held by reference, so the
    // address is that of the row current at the click, not at construction.
    const auto transfere = [&origem](TMemo* campo) {
        return [&origem, campo] {
            const QString endereco = origem["email"].Texto().trimmed();
            Exige(!endereco.isEmpty(), ", não existe email para Transferir !!!");
            AcrescentaEndereco(campo, endereco);
        };
    };
    return Linha({Botao("Email Principal", "email", transfere(destino_), "Enviar para este " + deQuem),
                  Botao("Cópia", "clonar", transfere(copia_), "Enviar uma cópia para este " + deQuem), Mola()});
}

void TPainelListaEmail::Abre() {
    BtTipoClick(Cadastros[0]);
    Mostra(NomePesquisa);
}

void TPainelListaEmail::BtTipoClick(const TCadastro& cadastro) {
    // Set before the search field is cleared, since a change of that field runs Pesquisa(), which
    // reads cadastro_.
    cadastro_ = &cadastro;
    // The array decays to a pointer to its first element, so this is true for the clients only as
    // long as they stay first.
    const bool clientes = cadastro_ == Cadastros;
    NomePesquisa->Limpa();
    RotuloDe(NomePesquisa)->setText(QString("Nome para pesquisa de ") + cadastro.Quem);
    PnContatos->setVisible(clientes);
    GradeLista->Liga(Lista, {{"nome", clientes ? "Nome Fantasia" : "Nome", 40}});
    Pesquisa();
    Foco(NomePesquisa);
}

void TPainelListaEmail::Pesquisa() {
    const TSql nome = Identificador(cadastro_->ColunaDoNome);
    // All registries come back with the same three columns, so grid and email field need no
    // variants. The id is 0 where there are no contacts to look up, and without the right the
    // address is selected as an empty text and never leaves the database.
    Lista.AbreEmMemoria(LeSql(
        {"select ? as nome,? id,? email from ? where ? order by 1", nome,
         cadastro_ == Cadastros ? TSql("id_cliente") : TSql("0"),
         cadastro_->MostraEnderecos() ? TSql("email") : TSql("''"), Identificador(cadastro_->Tabela),
         TSql{"? like ?", nome, ComecaCom(MaiusculaSemAspas(NomePesquisa->Texto()))}.E(Visiveis(cadastro_->Tabela))}));
    // An empty result has no row to move to, so the contacts are refreshed by hand; otherwise
    // those of the previous client could stay listed.
    if (Lista.Vazio()) ListaContatos();
}

void TPainelListaEmail::ListaContatos() {
    if (cadastro_ != Cadastros || !cadastro_->MostraEnderecos()) return;
    LeEmMemoria(Contato, {"select contato,email from contat where ?",
                          ContatosDoCliente(Lista["nome"].Valor(), Lista["id"].Valor())});
}

}  // namespace torvic
