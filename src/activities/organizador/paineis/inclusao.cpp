/*
 * Collects the data of a new activity, checks them, has the activity created and announces its
 * number through AoIncluir. IncluirClick clears and shows the panel, the party is checked when the
 * focus leaves its edit, and SigaInclusaoClick checks the rest. These steps are tied by
 * conferido_, the name that last passed: idCliente_ and cadastrado_ are valid for that name alone.
 * What was picked from a registry is kept in escolhido_, which tells apart clients of the same
 * name in different companies.
 */
#include "activities/organizador/paineis/inclusao.h"

#include "activities/dados/atividade.h"
#include "activities/dados/cliente.h"
#include "activities/dados/criacao.h"
#include "activities/dados/equipe.h"
#include "activities/organizador/pecas.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/calendario.h"
#include "common/dialogs/f3.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/listas.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"
#include "platform/widgets/controles/lista_em_dia.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

// Labels and buttons are hidden along with the control. SigaInclusaoClick skips what is not
// visible, so switching a field off also stops it from being required.
QWidget* Opcional(const QString& interruptor, const TItens& itens) {
    return ConformeChave(interruptor, Linha(itens));
}

/// Beside its edit: a click inside one of these would only drop the edit's list.
QWidget* Pasta(const QString& dica, TAcao abre) {
    QPushButton* botao = Botao({}, "pasta", std::move(abre), dica);
    botao->setFocusPolicy(Qt::NoFocus);
    return botao;
}

}  // namespace

TInclusaoDeAtividade::TInclusaoDeAtividade(TForm* janela) : TPainelFlutuante(janela, "Inclusão de Atividade") {
    MontaCampos();
    Rodape()->Adiciona("&Siga", "siga", [this] { SigaInclusaoClick(); });
    // Taking the focus would run the checks of the party, which refuse to let go of an empty one.
    Rodape()->AdicionaSaida()->setFocusPolicy(Qt::NoFocus);
    // One Esc too many, after that which shuts a list, must not cost the description.
    AoFechar = [this] { Abandona(); };
    TerminaComODia(incluirPrazo_);
    LigaPesquisas();
    LigaEnter();

    // IncluirClick loads the team too; reading it again on use picks up people added while the
    // panel stayed open.
    LeAoUsar(incluirResponsavel_, [this] { CarregaEquipe(); });
    // Each departure from the edit runs the checks of the party, and a refusal sends the user back
    // to it. Buttons that must work while the name is blank therefore may not take the focus.
    AoSair(IncluirCliente, [this] { IncluirClienteExit(); });
    incluirResponsavel_->AoAlterar += [this] { IncluirResponsavelChange(); };
    for (TEdit* edit : {incluirProblema_, incluirAssunto_})
        Conecta(edit, &QLineEdit::textChanged, [this] { IncluirProblemaChange(); });
}

void TInclusaoDeAtividade::MontaCampos() {
    setMinimumWidth(760);
    IncluirCliente->setObjectName("IncluirCliente");
    incluirResponsavel_->setObjectName("responsavel");
    // The priority table opens as a modal window, so the reload that follows already sees what was
    // edited in it.
    const auto editaPrioridades = [this] {
        EditaPrioridades(incluirPrioridade_);
        CarregaPrioridades();
    };
    QWidget* tabela = Pasta("Tabela de Prioridade", editaPrioridades);
    QWidget* tipos = Pasta(DicaDosTipos, [this] { EditaTiposDeAtividade(incluirProblema_->Texto()); });
    QWidget* assuntos =
        Pasta("Click aqui para Editar a Tabela de Assunto", [this] { EditaAssuntos(incluirAssunto_->Texto()); });
    // A new activity has none. What is typed after the description is its value.
    TEdit* documento = EditFixo({});
    documento->setFocusPolicy(Qt::NoFocus);
    Monta({Linha({{"Cliente", IncluirCliente}, CkPrivado}),
           Linha({{Linha({{"Atividade:", incluirProblema_}, tipos}), 1},
                  {Opcional("ostrelaassuntoespecificovisivel", {{"Assunto :", incluirAssunto_}, assuntos}), 1}}),
           {"Descrição da Atividade", incluirDescricaoProblema_},
           Linha({{Coluna({Opcional("ostrelarelacionadovisivel", {{"Documento :", documento}}),
                           Linha({{Opcional("ostrelavalorvisivel", {{"Valor :", incluirValor_}}), 0},
                                  {Opcional("ostrelaprazovisivel", {{"Prazo :", incluirPrazo_}}), 0},
                                  Mola()}),
                           Opcional("ostrelaprioridadevisivel", {{"Prioridade :", incluirPrioridade_}, tabela}),
                           Opcional("ostrelacontatovisivel", {{"Contato :", incluirContato_}}),
                           {"Responsável :", incluirResponsavel_},
                           Mola()}),
                   1},
                  {"Cópia", PgDistribuir, 1}})});
}

// F3 and F4 go through EscolheNaFicha, which also remembers the company of the choice and proposes
// a contact. F5 and F6 work on the edit alone, so for those parties the company in use applies.
void TInclusaoDeAtividade::LigaPesquisas() {
    AoF3(IncluirCliente, [this] { EscolheNaFicha(false); });
    AoTeclar(IncluirCliente, Qt::Key_F4, [this] { EscolheNaFicha(true); });
    const auto pesquisa = [this](Qt::Key tecla, const QString& titulo, const QString& tabela, const QString& nome,
                                 const TSql& condicao) {
        // The request is complete when the key is bound and is captured by copy. What differs
        // between the two tables is the column with the full name and the condition.
        const TAjudaF3 pedido{.Titulo = titulo,
                              .Tabela = tabela,
                              .Colunas = {{"fantasia", 45}, {"estado", 15}, {nome, 40}},
                              .Largura = 500,
                              .Condicao = condicao,
                              .Controle = IncluirCliente};
        AoTeclar(IncluirCliente, tecla, [pedido] { AjudaF3(pedido); });
    };
    pesquisa(Qt::Key_F5, "Relação de Revendedor", "revenda", "razaosocial", SemData("demissao"));
    pesquisa(Qt::Key_F6, "Relação de Fornecedores", "fornec", "nome", {});

    // The request is built at each entry because the next control depends on whether the subject
    // is visible, which cannot be known while the panel is still being constructed. A text that is
    // not in the table is accepted, as it is for the subject.
    ComboF3AoEntrar(incluirProblema_, [this] {
        return TComboF3{.Tabela = "icatividade",
                        .Coluna = "nomeatividade",
                        .Condicao = "visivel is null or visivel<>'N'",
                        .SomenteDaLista = false,
                        .Proximo = incluirAssunto_->isVisible() ? static_cast<QWidget*>(incluirAssunto_)
                                                                : incluirDescricaoProblema_};
    });
    ComboF3AoEntrar(
        incluirAssunto_,
        {.Tabela = "assunto", .Coluna = "assunto", .SomenteDaLista = false, .Proximo = incluirDescricaoProblema_});
}

/// The controls stand in the order that Enter follows; it only has to pass the check box and the tab bar by.
void TInclusaoDeAtividade::LigaEnter() {
    // Moving the focus takes it off the client, so Enter runs the checks of the party just as Tab
    // does.
    AoTeclar(IncluirCliente, Qt::Key_Return, [this] { Foco(incluirProblema_); });
    AoTeclar(incluirResponsavel_, Qt::Key_Return, [this] { Foco(PgDistribuir->Nomes); });
}

void TInclusaoDeAtividade::CarregaPrioridades() {
    PreencheCombo(incluirPrioridade_, {"priori", "prioridade"});
}

void TInclusaoDeAtividade::CarregaEquipe() {
    // One reading serves both controls, so the responsible person and the recipients are chosen
    // from the same names.
    const TEquipeDeAtividades equipe(DataServidor());
    incluirResponsavel_->DefineItens(equipe.NomesComOUsuario());
    PgDistribuir->Oferece(equipe.NomesComOUsuario(), equipe.Setores);
}

void TInclusaoDeAtividade::IncluirClick() {
    if (Aberto()) {
        raise();
        // The refusal ends the event here, before anything is cleared, so a second request just
        // brings the open panel to the front.
        Recusa(", esta inclusão ainda não terminou: conclua com Siga, ou feche com Esc, antes de começar outra !!!");
    }
    // Read at each opening and then kept, so that the label and the check in IncluirClienteExit
    // agree even if the setting changes meanwhile.
    clienteObrigatorio_ = ConfigAtiva("ostrelaclienteobrigatorio");
    RotuloDe(IncluirCliente)
        ->setText(clienteObrigatorio_
                      ? "[F3] Cliente ou Cliente Potencial, [F4] Fornecedor, [F5] Revenda"
                      : "Atividade ou [F3-Cliente] [F4-Cliente Potencial] [F5-Revenda] [F6-Fornecedor]");
    CarregaPrioridades();
    CarregaEquipe();
    PgDistribuir->Limpa();
    for (TControleDeDados* controle : std::initializer_list<TControleDeDados*>{
             IncluirCliente, incluirContato_, incluirProblema_, incluirDescricaoProblema_, incluirPrazo_,
             incluirPrioridade_, incluirResponsavel_})
        controle->Limpa();
    incluirValor_->DefineValor(0);
    CkPrivado->Marca(false);
    // Left over from the activity before, this name would let SigaInclusaoClick skip the checks if
    // the same party were typed again, and the choice would lend it its company.
    conferido_.clear();
    escolhido_ = {};
    // The snapshot comes after the clearing and before the user can type. Taken earlier, it would
    // count the clearing itself as a change.
    retrato_.Tira(this);
    Mostra(IncluirCliente);
}

void TInclusaoDeAtividade::Abandona() {
    // Closing what is not open does nothing, so callers need not test first.
    if (!Aberto()) return;
    // An untouched panel closes without a question. If the user would rather go on, Aborta leaves
    // the event and Esconde is not reached.
    if (retrato_.Mudou() && !Confirma(PerguntaSeDescarta)) Aborta();
    Esconde();
}

void TInclusaoDeAtividade::EscolheNaFicha(bool potencial) {
    const QString digitado = IncluirCliente->Texto();
    // The potential client comes as a bare name, without a company. For the other registry the
    // search starts in the company of the earlier choice, if the text still names that client.
    const TClienteEscolhido escolhido =
        potencial ? TClienteEscolhido{Navegacao.EscolheClientePotencial(digitado)}
                  : Navegacao.EscolheClienteDaAtividade(digitado, EmpresaDoCliente(digitado.trimmed()));
    const QString& nome = escolhido.Fantasia;
    // Nothing was chosen, so the typed name, the contact and the earlier choice stay as they were.
    if (nome.isEmpty()) return;
    // This must come before the contact is sought, because EmpresaDoCliente(nome) below reads it.
    escolhido_ = escolhido;
    IncluirCliente->DefineTexto(nome);
    conferido_.clear();  // It may be another company's client of the same name.
    const TLinha contato = ContatoDe(potencial ? "clipot" : "cliente", nome, EmpresaDoCliente(nome)).Primeira();
    // A client with telephone "3333" and nickname "ANA" gives "3333-ANA"; a potential client gives
    // "ANA" alone.
    PropoeContato(
        nome, JuntaPreenchidos({potencial ? "" : contato["fonecomercial"].Texto(), contato["apelido"].Texto()}, "-"));
}

void TInclusaoDeAtividade::PropoeContato(const QString& nome, const QString& contato) {
    incluirContato_->DefineTexto(contato);
    // The contact is read back from the edit because IncluirClienteExit compares it with the
    // edit's text, which may differ from the argument, for instance when it is cut to the edit's
    // size.
    contatoProposto_ = {nome.trimmed(), incluirContato_->Texto()};
}

QString TInclusaoDeAtividade::EmpresaDoCliente(const QString& nome) const {
    // The chosen company counts only while the name is still the chosen one. Once another name is
    // typed over it, the default company applies, as it does for a choice that came without a
    // company.
    return Iguais(nome, escolhido_.Fantasia) && !escolhido_.Empresa.isEmpty() ? escolhido_.Empresa
                                                                              : Variaveis.EmpresaPadrao;
}

void TInclusaoDeAtividade::IncluirClienteExit() {
    const QString nome = IncluirCliente->Texto().trimmed();
    // The checks run from the cheapest to those that ask the user something. Whichever stops the
    // event leaves conferido_ as it was, since that is assigned at the end.
    Exige(!nome.isEmpty(), ", nome do cliente não pode ficar em branco !!!", IncluirCliente);
    // With the switch off, a name found in no registry is accepted; cadastrado_ then records that
    // it is in none.
    Exige(!clienteObrigatorio_ || ClienteCadastrado(nome),
          ", esse nome [" + nome +
              "] não foi encontrado em cliente, cliente potencial, fornecedor e revenda, você pode definir na "
              "configuração global rede se deve ser obrigatório preencher esse campo exclusivamente com  clientes "
              "cadastrados !!!",
          IncluirCliente);
    // The text "IncluirCliente" is the object name that MontaCampos gives the edit, so the two
    // have to change together.
    RecusandoEm(this, [&] { ExigeClienteAoAlcance(nome, "IncluirCliente"); });

    // A contact typed since the same party was checked stays, and that of the party before it goes.
    const QString empresa = EmpresaDoCliente(nome);
    // If "ANA" was proposed for ALFA and the name is now BETA with "ANA" still there, the contact
    // belongs to another party: it is replaced by BETA's, or cleared if BETA has none. Had the
    // user typed "RUI" over it, it would not be cleared, though a contact registered for the new
    // name would still replace it.
    const bool deOutro = !Iguais(contatoProposto_.first, nome) && contatoProposto_.second == incluirContato_->Texto();
    if (nome != conferido_ || deOutro) {
        if (const QString contato = ContatoDoCliente(nome, empresa); !contato.isEmpty()) {
            PropoeContato(nome, contato);
        } else if (deOutro) {
            incluirContato_->Limpa();
        }
    }
    // The notice is for whoever deals with the client.
    const TSql cliente = TSql{"fantasia=?", nome}.E(Visiveis("cliente"));
    // Several clients may share the name, and just one notice is shown: the ordering by company
    // decides whose.
    const QString aviso =
        LeSql({"select historico from cliente where ? order by ? limit 1", cliente, FichasParaAEmpresa(empresa)})
            .Valor()
            .Texto()
            .trimmed();
    if (!aviso.isEmpty()) {
        // Answering no returns to the name without accepting it. Answering yes is logged along
        // with the text that was acknowledged.
        if (!Confirma(", " + aviso + ", Tecle em (SIM) para estar Ciente !!!", "Aviso Importante, Responda !!!"))
            FocoEAborta(IncluirCliente);
        GravaLog("Aviso", aviso);
    }
    // The privacy condition limits which activities count, so one that is kept from this user does
    // not give itself away through the question.
    if (Existe("atendcli", "cliente", nome, CondicaoDePrivacidade("atendcli")) &&
        !Confirma(", já existe atendimento aberta para este cliente gostaria de criar mesmo assim ?")) {
        IncluirCliente->Limpa();
        FocoEAborta(IncluirCliente);
    }
    // The comparison needs the old conferido_, so this line must stay above its assignment.
    // EscolheNaFicha empties it, which makes a newly picked client of the same name get its own
    // id.
    if (nome != conferido_) idCliente_ = IdDoClienteChamado(nome, empresa);
    conferido_ = nome;
    cadastrado_ = ClienteCadastrado(nome);
}

// An empty choice passes here, since clearing the combo is a change as well; SigaInclusaoClick
// asks for the name separately and then calls this again.
void TInclusaoDeAtividade::IncluirResponsavelChange() {
    Exige(
        incluirResponsavel_->Vazio() || !SetorDe(incluirResponsavel_->Texto()).isEmpty(),
        ", o setor do responsável está vazio no arquivo de senhas e direitos do usuário, não será possível definir [" +
            incluirResponsavel_->Texto() + "] como Responsável !!!\nInforme o setor em Tabelas > Vendedor.",
        incluirResponsavel_);
}

// The type of activity sets the deadline. With a prazo of 2, it becomes the server's time plus
// 172800 seconds, the same hour two days on. A type that is unknown or has no days leaves the
// deadline blank.
void TInclusaoDeAtividade::IncluirProblemaChange() {
    const qint64 dias =
        LeSql({"select prazo from icatividade where nomeatividade=?", incluirProblema_->Texto()}).Valor().Inteiro();
    if (dias > 0) {
        incluirPrazo_->DefineDataHora(DataHoraServidor().MaisSegundos(dias * 86400));
    } else {
        incluirPrazo_->Limpa();
    }
    // A deadline that comes from the type cannot be edited; without one the field is open to
    // typing.
    incluirPrazo_->setEnabled(dias <= 0);
}

void TInclusaoDeAtividade::SigaInclusaoClick() {
    // Covers a party that was not checked, or whose text has changed since. One that has passed is
    // not checked again, which spares the user from answering the same questions twice.
    if (conferido_.isEmpty() || IncluirCliente->Texto().trimmed() != conferido_) IncluirClienteExit();
    // A control hidden by its switch passes even when empty, as the user has no way to fill it.
    const auto obrigatorio = [](auto* controle, const QString& nome) {
        Exige(!controle->isVisible() || !controle->Vazio(), ", " + nome + " não pode ficar em branco !!!", controle);
    };
    obrigatorio(incluirContato_, "Nome do Contato");
    obrigatorio(incluirPrioridade_, "Prioridade");
    obrigatorio(incluirAssunto_, "Assunto");
    obrigatorio(incluirProblema_, "Atividade");
    if (incluirPrazo_->isVisible()) ValidaDataHora(incluirPrazo_->Texto(), "a data do Prazo", incluirPrazo_);
    obrigatorio(incluirDescricaoProblema_, "Descrição da Atividade");
    obrigatorio(incluirResponsavel_, "Responsável");
    IncluirResponsavelChange();

    // The party is taken from conferido_ and not from the edit, because the id and the registry
    // flag beside it were found for exactly that name.
    const TNovaAtividade nova{.Cliente = conferido_,
                              .ClienteCadastrado = cadastrado_,
                              .IdCliente = idCliente_,
                              .Contato = incluirContato_->Texto(),
                              .ResumoProblema = incluirProblema_->Texto(),
                              .Assunto = incluirAssunto_->Texto(),
                              .Prioridade = incluirPrioridade_->Texto(),
                              .Problema = incluirDescricaoProblema_->Texto(),
                              .Responsavel = incluirResponsavel_->Texto(),
                              .Copias = PgDistribuir->Escolhidos(),
                              .Prazo = incluirPrazo_->DataHora(),
                              .Total = incluirValor_->Valor(),
                              .Privado = CkPrivado->Marcado()};
    // A refusal during the creation is reported on the panel and skips the lines below, so the
    // texts stay there to be corrected.
    const QString numero = RecusandoEm(this, [&] { return CriaAtividade(nova); });
    // Hidden directly, because Abandona would ask about discarding texts that have just been
    // saved. Listeners are told afterwards and so find the panel closed, ready for another
    // activity.
    Esconde();
    AoIncluir(numero);
}

}  // namespace torvic
