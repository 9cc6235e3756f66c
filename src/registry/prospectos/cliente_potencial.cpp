/*
 * Builds the register of prospects on `TCadastro`, with pages for their data, competitor,
 * contacts, visits and activities, and commands that open an activity, book, write, put on the
 * waiting list or convert. Apart from the one that just opens the agenda, the commands need a
 * saved row, and `Exibiu` enables them accordingly. Each command first concludes an edit in the
 * contacts page, which also has to be told when another row is shown. Visits and activities are
 * found by the prospect's name and read again at each display.
 */
#include "registry/prospectos/cliente_potencial.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"
#include "registry/base/consulta.h"
#include "registry/clientes/pagina_contatos.h"
#include "registry/prospectos/colunas.h"
#include "registry/prospectos/pedidos.h"
#include "reports/textos.h"

namespace torvic {

TClientePotencial::TClientePotencial()
    : TCadastro({.Titulo = "Clientes Potenciais",
                 .TituloInclusao = "Inclusão de Cliente Potencial",
                 .Nome = "ClientePotencial",
                 .Regras = RegrasDeProspecto(),
                 .Direitos = {TemDireito("AeiIncluirCliente"), TemDireito("AeiAlterarCliente"),
                              TemDireito("AeiExcluirCliente")},
                 .Busca = BuscaDeProspectos(),
                 .Colunas = ColunasDeProspectos(),
                 .DicaBusca = "Nome, CPF, CNPJ ou telefone"}) {
    // What is compulsory may have been changed at another workstation since the login.
    MontaMemoConfigDireito();
    MontaDados();
    MontaComplemento();
    MontaConcorrente();
    AdicionaPagina("Contatos", {contatos_ = new TPaginaContatos(Ficha, "clipotcontato")});
    MontaVisitas();
    MontaComandos();
}

// The question is asked only when a name was given, was not found and the user may include it. A
// refusal returns an empty result without opening the register; a user who may not include goes
// straight to it.
TFichaGravada TClientePotencial::EditarCliente(const TAberturaCadastro& abertura) {
    if (!TemDireito("clientepotencialver", true)) return {};
    const QString nome = abertura.Nome.trimmed();
    // The name is searched both as it was given and as `MaiusculaSemAspas` turns it, and either
    // match is enough.
    const bool novo = !nome.isEmpty() && !Existe("clipot", {"fantasia in (?,?)", nome, MaiusculaSemAspas(nome)});
    if (novo && TemDireito("AeiIncluirCliente") &&
        !Confirma(", o cliente potencial [" + nome + "] não está cadastrado. Deseja incluir ?")) {
        return {};
    }
    return Edita<TClientePotencial>(abertura);
}

// `fantasia` matters beyond this page: the visits, the activities and the question in `VaiExcluir`
// find the prospect by it.
void TClientePotencial::MontaDados() {
    const TCamposFicha& c = Campos;
    AdicionaPagina(
        "Dados",
        {Linha({c.Texto("Nome Fantasia", "fantasia"), c.Texto("Razão Social ou Nome Completo", "nome")}),
         Linha({c.Documento("cpf", TDocumentoFiscal::Cpf), c.CnpjComConsulta(),
                c.Texto("Apelido ou Contato", "apelido")}),
         Linha({c.Empresa(), c.Vendedor(), c.Lista("Situação", "situacao", {"situacao", "situacao"})}), c.Endereco(),
         Grupo("Contato", {Linha({c.Livre("Telefone Comercial", "fonecomercial"),
                                  c.Livre("Telefone Residencial", "foneresidencial"), c.Livre("Celular", "celular"),
                                  c.Livre("WhatsApp", "whatsapp")}),
                           Linha({c.Livre("E-mail", "email"), c.Livre("E-mail de Cobrança", "email1")})})});
}

// The last two text fields take their labels from the configuration, and are called "Extra 1" and
// "Extra 2" when it has none. Among the suggestions for `indicacao`, an empty `ativo` counts as
// active, and only "N" is left out.
void TClientePotencial::MontaComplemento() {
    const TCamposFicha& c = Campos;
    AdicionaPagina("Complemento",
                   {Linha({c.Texto("Inscrição Estadual", "inscricaoestadual"),
                           c.Texto("Inscrição Municipal", "inscricaomunicipal"), c.Texto("Identidade", "identidade"),
                           c.Data("Nascimento", "nascimento")}),
                    Linha({c.Sugestoes("Atividade", "atividade", {"atividad", "atividade"}),
                           c.Sugestoes("Indicação", "indicacao", {"indica", "indicacao", "coalesce(ativo,'')<>'N'"}),
                           c.Sugestoes("Origem de Indicação", "ciente", {"ciente", "descricao"})}),
                    Linha({c.Lista("Tipo", "tipocli", {"tipocli", "tipo"}),
                           c.Lista("Convênio", "planosaude", {"convenio", "planosaude"}), c.Texto("Código", "codigo")}),
                    Linha({c.Livre("Fax", "fax"), c.Livre("Facebook", "facebook"), c.Livre("Twitter", "twitter")}),
                    Linha({c.Texto(PrimeiroPreenchido({Configuracoes.ClienteExtra1, "Extra 1"}), "extra1"),
                           c.Texto(PrimeiroPreenchido({Configuracoes.ClienteExtra2, "Extra 2"}), "extra2")}),
                    Notas("Observações", "historico")});
}

void TClientePotencial::MontaConcorrente() {
    const TCamposFicha& c = Campos;
    AdicionaPagina("Concorrente",
                   {Linha({c.Texto("Concorrente", "concorrentenome"), c.Texto("Serviço", "concorrenteservico"),
                           c.Numero("Valor", "concorrentevalor")}),
                    Notas("Observações sobre o concorrente", "concorrenteobs")});
}

// The grids are only laid out here. `Exibiu` fills their datasets, since the rows depend on the
// prospect shown.
void TClientePotencial::MontaVisitas() {
    TGrade* visitas = GradeDeConsulta(visitas_, "visitas",
                                      {{"datainicio", "Data", 13, "dd/mm/yy hh:mm"},
                                       {"vendedor", "Vendedor", 14},
                                       {"tipo", "Tipo", 10},
                                       {"situacao", "Situação", 10},
                                       {"contato", "Contato", 10},
                                       {"assunto", "Assunto", 16}});
    AdicionaPagina(
        "Visitas e atividades",
        {{"Visitas", visitas}, {"Atividades", GradeDeConsulta(atividades_, "atividades", ColunasDeAtividades())}});
}

void TClientePotencial::MontaComandos() {
    // The action comes as a pointer to a method, which lets one handler put the same step before
    // each of them and lets the test below recognise the agenda.
    const auto comando = [this](const char* rotulo, const char* icone, void (TClientePotencial::*acao)(),
                                const char* dica, bool permitido) {
        // A bar button leaves the focus in the grid, where a contact may be half typed.
        QToolButton* botao = AdicionaComando(
            rotulo, icone,
            [this, acao] {
                contatos_->ConcluiEdicao();
                (this->*acao)();
            },
            dica);
        PermiteBotao(botao, permitido);
        botao->setEnabled(permitido);
        // `Exibiu` enables whatever is in `doGravado_`, so a button that the user has no right to
        // must stay out of it. The agenda stays out too, because it needs no prospect and must
        // work without a saved row.
        if (botao->isEnabled() && acao != &TClientePotencial::BtAgendaVisitaClick) doGravado_.push_back(botao);
    };
    const bool altera = TemDireito("AeiAlterarCliente");
    const bool veAgenda = TemDireito("agendavisitaver");
    comando("&Prospectar", "ostrela", &TClientePotencial::ProspectarClick,
            "Abrir uma atividade para este cliente potencial", altera);
    // This one stamps the prospect and then opens the agenda, so it takes both rights.
    comando("Agen&dar", "data", &TClientePotencial::AgendarSigaClick, "Registrar o contato e abrir a agenda de visitas",
            altera && veAgenda);
    comando("Agendar visita", "agenda", &TClientePotencial::BtAgendaVisitaClick, "Abrir a agenda de visitas", veAgenda);
    comando("E-&mail", "email", &TClientePotencial::BtEmailClick, "Escrever para este cliente potencial", true);
    comando("Em espera", "relogio", &TClientePotencial::EsperaClick, "Copiar para a lista de clientes em espera",
            altera);
    comando("Con&verter", "cliente", &TClientePotencial::ConverterClick, "Converter em cliente definitivo",
            TemDireito("AeiIncluirCliente"));
}

// The handlers outlive this call, so `amplia` holds its own copies of the label and of the pointer
// to the memo.
TItem TClientePotencial::Notas(const QString& rotulo, const QString& campo) {
    auto* memo = new TMemo(Ficha, campo);
    memo->setObjectName(campo);
    const TAcao amplia = [this, rotulo, memo] { Amplia(memo, rotulo); };
    AoDuploClique(memo, amplia);
    AoTeclar(memo, Qt::Key_F3, amplia);
    return {rotulo + " (F3 ou duplo clique amplia)", memo};
}

void TClientePotencial::Amplia(TMemo* memo, const QString& titulo) {
    Ficha.Descarrega();
    // Saving the text must not save the rest of an edit that is under way.
    TDataset rascunho;
    // The draft is a dataset in memory with one text field, so the viewer can save without
    // touching `Ficha`. The handler below then carries the text over.
    rascunho.Acrescenta("texto", TTipoValor::Memo);
    rascunho.AbreEmMemoria();
    rascunho.DepoisDeGravar += [&] {
        // This is read before `Edita`, which changes the state. A row that was saved is saved
        // again at once with the new text; one that was already being edited only receives it, and
        // waits for the user to save.
        const bool estavaGravado = Gravado();
        Ficha.Edita();
        *memo->Campo() = rascunho["texto"];
        if (estavaGravado) Grava();
    };
    // The draft is offered only when the row is being edited or may enter an edit by itself;
    // otherwise the viewer gets no dataset. The draft and its handler live in this method, so the
    // call must not return while the viewer is still open.
    VisualizarTexto({.Texto = memo->Texto(),
                     .Titulo = titulo,
                     .Controle = memo,
                     .Dataset = Ficha.EmEdicao() || Ficha.AutoEdita ? &rascunho : nullptr,
                     .Campo = "texto"});
}

void TClientePotencial::ProspectarClick() {
    const auto prospeccao = PedeProspeccao(Ficha["fantasia"].Texto());
    // Giving up in the dialog ends here, before anything is stored.
    if (!prospeccao) return;
    const QString numero = Prospecta(Ficha.Recno(), *prospeccao);
    // The activity was created through the record number and not through `Ficha`, so the screen
    // has to be read again.
    Relista();
    Informa(", atividade [" + numero + "] criada !!!");
}

// The contact is stamped before the agenda opens, so it stays registered even if no visit is
// booked there.
void TClientePotencial::AgendarSigaClick() {
    CarimbaContato(Ficha.Recno());
    Relista();
    BtAgendaVisitaClick();
}

// Opens the agenda of the logged-in user and not that of the prospect's seller.
void TClientePotencial::BtAgendaVisitaClick() {
    Navegacao.AgendaExecutar(Variaveis.NomeCompletoUsuario);
}

void TClientePotencial::BtEmailClick() {
    Ficha.ReleRegistro();  // another workstation may have corrected the address
    const QString nome = Ficha["fantasia"].Texto();
    const auto mensagem = PedeMensagem(nome);
    if (!mensagem) return;
    // The recipient is `email`; the billing address in `email1` is not used here.
    Navegacao.CriarEmail({.Mensagem = *mensagem,
                          .Cliente = nome,
                          .Destinatario = Ficha["email"].Texto(),
                          .Assunto = "(Retorno) " + nome});
}

// Works by record number and leaves `Ficha` as it is, so the list is not read again.
void TClientePotencial::EsperaClick() {
    PoeEmEspera(Ficha.Recno());
    Informa(", [" + Ficha["fantasia"].Texto() + "] está na lista de clientes em espera !!!");
}

void TClientePotencial::ConverterClick() {
    if (!Confirma(", deseja converter o cliente potencial em cliente definitivo ?")) return;
    // Another workstation may have changed it since it was shown; one that is gone is refused by the conversion.
    Ficha.ReleRegistro();
    // Without a conversion there is nothing to list again, and no visit is offered.
    if (!ConverteClientePotencial(Ficha.Atual())) return;
    Relista();
    // The right is tested first, so that a user who cannot open the agenda is not asked.
    if (TemDireito("agendavisitaver") && Confirma(", deseja marcar visita ?")) BtAgendaVisitaClick();
}

// Fills in a new row. A user without the right `cliveroutrovendedor` starts as its seller; for the
// others the field is left as it was.
void TClientePotencial::Incluiu() {
    Ficha["pais"] = Variaveis.Pais;
    if (!TemDireito("cliveroutrovendedor")) Ficha["vendedor"] = Variaveis.NomeCompletoUsuario;
}

/// Whoever is to go there would find no address.
void TClientePotencial::VaiExcluir() {
    // The stored name is used, since the agenda knows nothing of one that is being typed.
    const QString nome = Ficha["fantasia"].ValorAnterior().Texto();
    // Looks for the nearest visit from today on that has no `datafim`. One is enough for the
    // question.
    const TResultado visitas =
        LeSql({"select datainicio,vendedor from agenda where fantasia=? and datainicio>=curdate() and ? order by "
               "datainicio limit 1",
               nome, SemData("datafim")});
    // When a customer has the same name, the address can still be found there, and the deletion
    // goes on without a question.
    if (visitas.Vazio() || Existe("cliente", "fantasia", nome)) return;
    const TLinha visita = visitas.Primeira();
    if (!Confirma(", [" + visita["vendedor"].Texto() + "] tem uma visita marcada a ele em " +
                  Texto(visita["datainicio"].Data()) + ", que continua na agenda. Exclui assim mesmo ?"))
        Aborta();
}

void TClientePotencial::Exibiu() {
    // The list has only buttons that the user may press, so the state of the row is all that is
    // left to test.
    for (QWidget* comando : doGravado_) comando->setEnabled(Gravado());
    contatos_->Acompanha();
    // Visits and activities are kept under the saved name, so an edit of the field does not change
    // what is listed.
    const TValor nome = Ficha["fantasia"].ValorAnterior();
    // Both are closed before either is read, so that a query that fails does not leave the rows of
    // the previous prospect on the screen.
    for (TDataset* dados : {&visitas_, &atividades_}) dados->Fecha();
    LeSql(visitas_, VisitasDe(nome));
    LeSql(atividades_, AtividadesDe(nome));
}

void TClientePotencial::Fechando() {
    // A contact may still be half typed, and has to be concluded before `TCadastro` closes the
    // register.
    contatos_->ConcluiEdicao();
    TCadastro::Fechando();
}

}  // namespace torvic
