/*
 * Edits the staff, together with their login, timetable, responsibilities and rights. The
 * constructor builds the pages, and `Exibiu` fits them to each record and to what the logged-in
 * user may change. The companies a user sees are not a column: their ticks travel to the rules
 * through the fields `visiveis` and `visiveislidas`. `VaiGravar` asks about risky changes and
 * notes in members what kind of change it is; `Mudou` reads and clears those notes after the save
 * to warn of work left behind.
 */
#include "registry/pessoal/cadastro_vendedor.h"

#include "common/chaves/direitos.h"
#include "common/pessoal/pendencias.h"
#include "common/sessao/senha_mestra.h"
#include "common/tabelas/rotulo_tabela.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/controles/dia_por_vir.h"
#include "platform/widgets/leiaute.h"
#include "registry/base/semana.h"
#include "registry/pessoal/acesso.h"
#include "registry/pessoal/form_senha_mestra.h"
#include "registry/pessoal/lista_responsabilidades.h"
#include "registry/pessoal/pagina_direitos.h"
#include "registry/pessoal/regras_vendedor.h"
#include "registry/ponto/batida.h"

namespace torvic {
namespace {

// Serves twice: `MontaHorario` marks the controls of these columns as days to come, and
// `VaiGravar` takes a change in one of them as a new absence.
constexpr const char* DiasDeAusencia[] = {"feriasinicio", "feriasfim", "ostrelainiciodesativar", "ostrelafimdesativar"};

/// For a column in which anything but "N" means yes.
class TCheckSalvoNao : public TCheck {
public:
    using TCheck::TCheck;

protected:
    // An empty column therefore shows as ticked.
    void Exibe(const QString& texto) override { setChecked(texto != "N"); }
};

// Gives the first reason that keeps the person out, in the order password, dismissal, absence.
// Somebody dismissed and without a password is thus reported as having no password.
QString SituacaoDoAcesso(const TDataset& ficha) {
    if (ficha["direitosenha"].Vazio()) return "Sem senha: não entra no sistema.";
    if (!ficha["demissao"].Data().Vazia()) return "Demitido: não entra no sistema.";
    // The login only says that there is no such user.
    const TData inicio = ficha["ostrelainiciodesativar"].Data(), fim = ficha["ostrelafimdesativar"].Data();
    // Both ends count: with an absence from the 1st to the 10th the person is still out on the
    // 10th and enters again on the 11th.
    if (inicio <= Variaveis.DataHoje && Variaveis.DataHoje <= fim)
        return "Ausente até " + Texto(fim) + " (Horário): não entra no sistema.";
    return "Tem senha e entra no sistema.";
}

}  // namespace

// Whoever administers users may add and change people without the registry's own rights, but
// deleting takes its own right. Any dismissal date makes a person inactive in the list, even one
// still to come.
TCadastroVendedor::TCadastroVendedor()
    : TCadastro({.Titulo = "Funcionário(s)",
                 .TituloInclusao = "Inclusão de Funcionário(s)",
                 .Nome = "CadastroVendedor",
                 .Regras = RegrasDeVendedor(),
                 .Direitos = {TemDireito("VendedorIncluir") || AdministraUsuarios(),
                              TemDireito("VendedorAlterar") || AdministraUsuarios(), TemDireito("VendedorExcluir")},
                 .Busca = {.Tabela = "vendedor",
                           .Chave = "nome",
                           .Colunas = "apelido,demissao>0 inativo",
                           .Nomes = {"apelido"},
                           .Numeros = {"cpf", "fonecelular", "foneresidencial"}},
                 .Colunas = {{"nome", "Nome"}, {"apelido", "Apelido"}},
                 .DicaBusca = "Nome, apelido, CPF ou telefone"}) {
    AdicionaImpressao(TemDireito("vendedorimprimir"),
                      {{{"Nome", "nome", 2}, {"Apelido", "apelido"}, {"CPF", "cpf"}},
                       {{"Função", "tipo"}, {"Setor", "setor"}, {"Admissão", "admissao"}, {"Demissão", "demissao"}},
                       {{"Endereço", "endereco", 2}, {"Bairro", "bairro"}, {"CEP", "cep"}},
                       {{"Cidade", "cidade", 2}, {"Estado", "estado"}, {"Empresa", "empresa"}},
                       {{"E-mail", "email", 2}, {"Telefone", "foneresidencial"}, {"Celular", "fonecelular"}}});
    // Comes before the pages are built, because `MontaAcesso` binds controls to fields of `Ficha`
    // by name.
    AcrescentaCamposDeAcesso(Ficha);
    MontaDados();
    MontaAcesso();
    MontaHorario();
    AdicionaPagina("Responsabilidades",
                   {responsabilidades_ = new TListaDeResponsabilidades(Ficha),
                    Nota("As atividades marcadas aparecem para o funcionário, com os procedimentos, no Rumbell.")});
    // For everybody else `direitos_` stays null, and the other methods test it.
    if (AdministraUsuarios()) AdicionaPagina("Direitos", {direitos_ = new TPaginaDireitos});
    // Put off until the click is dealt with, so that `currentWidget()` is the page turned to. One
    // click may raise both signals; the second run then finds the focus on the page and does
    // nothing.
    const auto entra = [this](int) { Depois(this, [this] { EntraNaPagina(); }); };
    Conecta(Paginas, &QTabWidget::currentChanged, entra);
    Conecta(Paginas, &QTabWidget::tabBarClicked, entra);  // also on the page that is on show
}

/// Whoever turns to these pages types a password or seeks a right. In the search of the list the password would show,
/// and the right's name would choose somebody else.
void TCadastroVendedor::EntraNaPagina() {
    QWidget* pagina = Paginas->currentWidget();
    // `situacao_` lies on the access page and so identifies it.
    const bool entra = pagina->isAncestorOf(situacao_) || (direitos_ && pagina->isAncestorOf(direitos_));
    // The focus moves only if it is not on the page already, so a field that was clicked keeps it.
    // Without a record there is nothing to type into.
    if (entra && !Ficha.Vazio() && !pagina->isAncestorOf(focusWidget())) Foco(VizinhoNoFoco(pagina, nullptr, true));
}

TFichaGravada TCadastroVendedor::EditarFuncionario(const TAberturaCadastro& abertura) {
    // An administrator passes without the second test, so `VendedorVer` is asked only of the
    // others.
    const bool pode = AdministraUsuarios() || TemDireito("VendedorVer", true);
    return pode ? Edita<TCadastroVendedor>(abertura) : TFichaGravada();
}

void TCadastroVendedor::MontaDados() {
    const TCamposFicha& c = Campos;
    QWidget* campos = Coluna(
        {Linha({c.Texto("Nome", "nome", 2), c.Texto("Apelido, para entrar no sistema", "apelido")}),
         Linha({c.Empresa(), c.Lista("Setor", "setor", {"setor", "descricao"}),
                c.Lista("Função", "tipo", {"funcao", "descricao"})}),
         Linha({MontaDepartamento(), c.Lista("Grupo de Salário", "gruposalario", {"vendedorgruposalario", "grupo"}),
                c.Sugestoes("Profissão", "profissao", {"profissao", "descricao"})}),
         Linha({c.Documento("cpf", TDocumentoFiscal::Cpf), c.Texto("Identidade", "identidade"),
                c.Data("Nascimento", "aniversario"),
                c.Combo("Sexo", "sexo",
                        {.Itens = {"", "Feminino", "Masculino"}, .Valores = {"", "F", "M"}, .Largura = 9})}),
         Linha({c.Data("Admissão", "admissao"), c.Data("Demissão", "demissao"),
                c.Numero("Comissão (%)", "percentual")})});
    AdicionaPagina("Dados",
                   {{Linha({campos, c.Imagem("Foto", "foto")}), 0},
                    Grupo("Endereço e contato",
                          {c.Texto("Endereço", "endereco", 0), c.Localidade("bairro", "cidade", "estado", "cep"),
                           Linha({c.Livre("Telefone", "foneresidencial"), c.Livre("Celular", "fonecelular"),
                                  c.Livre("E-mail", "email", 2)})}),
                    c.Memo("Observações", "observacao")});
}

/// A member belongs to the department of their sector.
TItem TCadastroVendedor::MontaDepartamento() {
    departamento_ = new TEdit({.SomenteLeitura = true, .Dica = "O departamento do setor, definido na Tabela de Setor"});
    // A click still gives it the focus, which F4 needs, while Tab passes over it.
    departamento_->setFocusPolicy(Qt::ClickFocus);
    const TItem item{"Departamento", departamento_};
    const auto edita = [this] {
        // The department is read again afterwards, as its name may have been changed in the table.
        Navegacao.AbrirTabelaPorNome({.Tabela = "departamento", .Direito = "tabelasdepartamentover"});
        ExibeDepartamento();
    };
    LigaRotuloATabela(departamento_, "Departamento (F4)", edita);
    AoTeclar(departamento_, Qt::Key_F4, edita);
    // Follows the sector as soon as it changes in the edit, without waiting for a save.
    Ficha["setor"].AoMudar += [this](TCampo&) { ExibeDepartamento(); };
    return item;
}

// The department is not stored with the person: it is looked up from the sector's name through the
// sector's `id_departamento`. A sector without a department gives no row, because the join is an
// inner one.
void TCadastroVendedor::ExibeDepartamento() {
    departamento_->DefineTexto(
        LeSql({"select d.descricao from setor s join departamento d on d.recno=s.id_departamento where s.descricao=?",
               Ficha["setor"].Valor()})
            .Valor()
            .Texto());
}

void TCadastroVendedor::MontaHorario() {
    const TCamposFicha& c = Campos;
    // Makes one time field for a column and gives it the column's name, by which `Exibiu` later
    // decides whether it may be changed. The quadro calls it for its cells.
    const auto hora = [this](const QString& campo) { return ComNome(campo, new TEdit(Ficha, campo, {.Largura = 8})); };
    AdicionaPagina(
        "Horário",
        {Grupo("Ponto eletrônico",
               {c.Marca("Registra ponto eletrônico", "registrapontoeletronico"),
                QuadroDaSemana(Ficha, {{"1º Turno", {{Batidas[0], "Entrada", hora}, {Batidas[1], "Saída", hora}}},
                                       {"2º Turno", {{Batidas[2], "Entrada", hora}, {Batidas[3], "Saída", hora}}}})}),
         Linha({Grupo("Férias", {Linha({c.Data("Início", "feriasinicio"), c.Data("Fim", "feriasfim"), Mola()})}),
                Grupo("Sem atividades do Ostrela, nem acesso ao sistema",
                      {Linha({c.Data("Início", "ostrelainiciodesativar"), c.Data("Fim", "ostrelafimdesativar"),
                              Mola()})})}),
         ComNome("exibiragendavisita",
                 new TCheckSalvoNao("Exibir na agenda de visitas", Ficha, "exibiragendavisita"))});
    // Has to follow `AdicionaPagina`, since the controls looked up here are made by the call
    // above.
    for (const char* dia : DiasDeAusencia) ControleDoCampo(dia)->setProperty(DiasAdiante, DiaPorVir);
}

void TCadastroVendedor::MontaAcesso() {
    const TCamposFicha& c = Campos;
    // The login takes passwords in upper case.
    const TOpcoesEdit senha{.Tamanho = 40, .Maiusculas = true, .Senha = true};
    TItens entrada;
    // Only an administrator can set a password without giving the present one.
    if (!AdministraUsuarios()) entrada.push_back(c.Edit("Senha Atual", "senhaatual", senha));
    entrada.push_back(c.Edit("Senha Nova", "senhanova", senha));
    entrada.push_back(c.Edit("Repita a Senha", "senharepetida", senha));
    // Not first, where an edit begins: a password with an S would make its owner a supervisor.
    entrada.push_back(c.Combo("Tipo de Usuário", "tipousuario", {.Itens = {"USUARIO", "SUPERVISOR", "MODELO"}}));
    tirarSenha_ = Botao(
        "&Tirar a senha", "bloqueio", [this] { TirarSenhaClick(); }, "Sem senha, não entra no sistema");
    // Without focus the button stays out of the Tab order, and a click leaves the focus in the
    // field being typed in.
    tirarSenha_->setFocusPolicy(Qt::NoFocus);
    situacao_ = Legenda();
    QPushButton* mestra =
        Botao("Senha &mestra", "chave", EditarSenhaMestra, "Trocar ou desligar a senha mestra de toda a empresa");
    mestra->setFocusPolicy(Qt::NoFocus);
    // The button is shown to all who open the page but works only for those who may set the master
    // password.
    mestra->setEnabled(PodeDefinirSenhaMestra());

    visiveis_ = new TListaMarcavel;
    visiveis_->setObjectName("visiveis");
    // The list is not bound to a column, so a tick has to open the edit itself. It writes down the
    // companies read earlier as well as those ticked now, one to a line, so that old and new can
    // be compared at the save. Ticking A and B after A alone gives "A" in `visiveislidas` and
    // "A\nB" in `visiveis`.
    visiveis_->AoAlterar += [this] {
        const QStringList marcadas = visiveis_->Marcados();
        Ficha.Edita();
        Ficha["visiveislidas"] = visiveisLidas_;
        // Joining an empty list would give a null `QString`, so empty text is written out.
        Ficha["visiveis"] = marcadas.isEmpty() ? "" : marcadas.join('\n');
    };

    AdicionaPagina(
        "Acesso",
        {Grupo("Entrada no sistema", {Linha(entrada), Linha({situacao_, Mola(), tirarSenha_, mestra})}),
         Grupo("Liberações",
               {Linha({c.Numero("Desconto Máximo (%)", "descontopercentual", {.Largura = 16, .Dica = "0 é sem limite"}),
                       // Whoever reads the formula can answer for its owner.
                       c.Edit("Fórmula de Liberação", "algoritimo",
                              {.Maiusculas = true, .Senha = !AdministraUsuarios()})}),
                Nota("Com uma fórmula, como A+B*C, a senha de liberação é o resultado dela para os dígitos sorteados, "
                     "de A a E.")}),
         Linha({{Grupo("Conta de e-mail", {Linha({c.Livre("Usuário", "emailusuario"), c.Livre("Senha", "emailsenha"),
                                                  c.Livre("E-mail de Retorno", "emailassinatura")})}),
                 2},
                {Grupo("Pasta da rede",
                       {Linha({c.Livre("Login da Rede", "loginrede"), c.Livre("Senha da Rede", "senharede")})}),
                 1}}),
         Grupo("Empresas visíveis", {visiveis_, Nota("Sem nenhuma marcada, o usuário vê todas.")})});
}

void TCadastroVendedor::TirarSenhaClick() {
    // The button takes no focus, so a field may still hold typed text. It is brought in before the
    // clearing, or it could come back afterwards.
    Ficha.Descarrega();
    Ficha.Edita();
    // Clears the stored password along with a new one that is half typed. This happens in the edit
    // only; the password is gone once the record is saved.
    for (const char* campo : {"direitosenha", "senhanova", "senharepetida"}) Ficha[campo].Limpa();
    // Called by hand to bring the status text and the button into line with the emptied field.
    Exibiu();
}

void TCadastroVendedor::Incluiu() {
    Ficha["admissao"] = Variaveis.DataHoje;
    // Only an administrator gets a type filled in; for others the field is left as it is.
    if (AdministraUsuarios()) Ficha["tipousuario"] = "USUARIO";
}

void TCadastroVendedor::Exibiu() {
    // Goes through the controls bound to `Ficha` and decides for each by its object name, which
    // must therefore be the name of its column. It is done for each record, because what may be
    // changed can depend on the person shown.
    for (QWidget* controle : Paginas->findChildren<QWidget*>()) {
        auto* ligado = dynamic_cast<TControleDeDados*>(controle);
        if (ligado && ligado->Dataset() == &Ficha)
            ligado->DefineSomenteLeitura(!PodeAlterarCampo(Ficha, controle->objectName()));
    }
    const bool temSenha = !Ficha["direitosenha"].Vazio();
    situacao_->setText(SituacaoDoAcesso(Ficha));
    tirarSenha_->setEnabled(temSenha && AdministraUsuarios());
    visiveis_->setEnabled(AdministraUsuarios());
    // An edit may have begun with a tick in one of the lists.
    if (Ficha.Estado() != TEstadoDataset::Editando) {
        // These read stored data. During an edit `ExibeVisiveis` would put the stored companies
        // over unsaved ticks and reset `visiveisLidas_`; `TirarSenhaClick` gets here in exactly
        // that state.
        ExibeDepartamento();
        ExibeVisiveis();
        responsabilidades_->Carrega();
    }
    if (direitos_) direitos_->DefineUsuario(static_cast<int>(Ficha["id_vendedor"].Inteiro()), Ficha["apelido"].Texto());
}

// First come the questions, where a "no" takes the user to the field concerned and aborts. The
// notes for `Mudou` are worked out here because they need the values from before the edit.
void TCadastroVendedor::VaiGravar() {
    if (HerdaApelido(Ficha) &&
        !Confirma(", [" + Ficha["apelido"].Texto() +
                  "] era o apelido de alguém que foi excluído, e quem o receber vê as atividades privadas e os "
                  "títulos daquela pessoa. Grava assim mesmo ?"))
        FocoEAborta(ControleDoCampo("apelido"));
    // A single letter chooses the type, also one that was meant for the field before it.
    const TCampo& tipo = Ficha["tipousuario"];
    if (tipo.Alterado() && Iguais(tipo.Texto(), "SUPERVISOR") &&
        !Confirma(", [" + Ficha["apelido"].Texto() +
                  "] passa a ser supervisor: vê as atividades privadas de todos e libera o que os outros não podem "
                  "fazer. Grava assim mesmo ?"))
        FocoEAborta(ControleDoCampo("tipousuario"));
    // Whoever unticks the only company means that the user is to see less. Where some colleagues do, a new user is
    // easily forgotten.
    const bool perde = !Ficha["visiveislidas"].Vazio();
    // `visiveislidas` is filled only when the ticks were touched and there had been some.
    // Unticking A, the only one, leaves "A" there and no ticks, so the question comes. For a user
    // who saw all companies already it stays empty, and an unrelated edit asks nothing.
    const bool ganhaSenha = Ficha["direitosenha"].ValorAnterior().Vazio() && !Ficha["senhanova"].Vazio();
    if (visiveis_->Marcados().isEmpty() && (perde || (ganhaSenha && TemLinhas("visiemp"))) &&
        !Confirma(", sem nenhuma empresa marcada, [" + Ficha["apelido"].Texto() +
                  "] passa a ver todas. Grava assim mesmo ?"))
        FocoEAborta(visiveis_);
    // 01/06, typed in December for last June, is next year's, and until then the time sheet would count no absence. A
    // later year is refused.
    const TData admissao = Ficha["admissao"].Data(), hoje = DataServidor();
    // On 15 December the limit is 15 January: an admission on 10 January passes without a
    // question, one on 1 June of the next year is asked about.
    if (Ficha["admissao"].Alterado() && admissao > hoje.MaisMeses(1) && admissao.Ano() <= hoje.Ano() + 1 &&
        !Confirma(", a admissão é só em " + Texto(admissao) + ". Grava assim mesmo ?"))
        FocoEAborta(ControleDoCampo("admissao"));
    const TData demissao = Ficha["demissao"].Data();
    // Removing a dismissal date also changes the field but is not a dismissal, hence the second
    // condition.
    demitindo_ = Ficha["demissao"].Alterado() && !demissao.Vazia();
    ausentando_ = std::ranges::any_of(DiasDeAusencia, [this](const char* dia) { return Ficha[dia].Alterado(); });
    const TData saiu = Ficha["demissao"].ValorAnterior().Data();
    // Recognises a dismissal that is taken back after at least a day, for somebody on the time
    // clock whose admission still lies on or before the day they left. Left on the 10th and
    // restored on the 20th with the old admission, `voltaDe_` holds the 10th; with the admission
    // moved to the 20th it stays empty.
    const bool volta = demissao.Vazia() && !saiu.Vazia() && saiu < DataServidor() && Ficha["admissao"].Data() <= saiu &&
                       Ficha["registrapontoeletronico"].Texto() == "S";
    voltaDe_ = volta ? saiu : TData();
    // A password that was taken away and replaced by a new one in the same edit does not count as
    // lost.
    perdeSenha_ =
        !Ficha["direitosenha"].ValorAnterior().Vazio() && Ficha["direitosenha"].Vazio() && Ficha["senhanova"].Vazio();
    // Any date keeps the person out, so one that is entered at the beginning of a notice period would end it.
    if (demitindo_ && demissao > DataServidor() && !Ficha["direitosenha"].Vazio() &&
        !Confirma(", a demissão é só em " + Texto(demissao) + ", mas [" + Ficha["apelido"].Texto() +
                  "] deixa de entrar no sistema desde já, e só bate o ponto até lá. Grava assim mesmo ?"))
        Aborta();
}

/// Nobody else would learn that the work of somebody who left, is away or can no longer log in stands still.
void TCadastroVendedor::Mudou() {
    // A dismissal that was only mistyped leaves the days since then owed.
    if (const TData saiu = std::exchange(voltaDe_, {}); !saiu.Vazia()) {
        Adverte(", se [" + Ficha["apelido"].Texto() + "] esteve fora desde " + Texto(saiu) +
                ", informe também a nova Admissão, ou a folha de ponto conta esses dias como falta !!!");
    }
    // The three notes are taken and cleared before the return below, so none of them can repeat
    // its warning after a later save.
    const bool demitiu = std::exchange(demitindo_, false);
    const bool perdeuSenha = std::exchange(perdeSenha_, false);
    const bool ausentou = std::exchange(ausentando_, false);
    if (!demitiu && !perdeuSenha && !ausentou) return;
    // Open work is looked up only when the person is gone for good or cannot log in. For an
    // absence only the visits are, and empty parts are left out of the text.
    const QString trabalho =
        JuntaPreenchidos({demitiu || perdeuSenha ? TrabalhoAberto(Ficha["apelido"].Texto(), true) : QString(),
                          VisitasMarcadas(Ficha["nome"].Texto(), demitiu)},
                         "\n\n");
    // If several things changed in one save, the gravest gives the opening words: dismissal, then
    // password, then absence. They appear only when there is work to report.
    const QString gravado = demitiu ? "Demissão gravada. " : perdeuSenha ? "Senha retirada. " : "Ausência gravada. ";
    if (!trabalho.isEmpty()) Adverte(gravado + trabalho);
}

void TCadastroVendedor::ExibeVisiveis() {
    PreencheChecklist(visiveis_, {"empresa", "descricao"});
    const QStringList visiveis = EmpresasVisiveisDe(Ficha["apelido"].Texto());
    for (const QString& empresa : visiveis) visiveis_->Marca(empresa);
    // Keeps what was stored, joined the same way as in the handler in `MontaAcesso`, as the
    // starting point for the next change of ticks.
    visiveisLidas_ = visiveis.isEmpty() ? "" : visiveis.join('\n');
}

}  // namespace torvic
