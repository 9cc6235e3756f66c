/*
 * Asks where the firm's data are kept and writes the answer to the installation settings. The
 * constructor builds the controls, fills them from the saved location and takes a snapshot,
 * against which closing later looks for changes. `Escolha` turns the controls back into a
 * `TInstalacao`, and both the visibility of the fields and the saving rest on it, so that they
 * agree. Saving checks the choice, asks about a new account, writes, and then ends the program or
 * accepts the form. `LigaBanco` hands this form and the notice of a failed server start to
 * `RotinaMySql`.
 */
#include "config/configuracao_mysql.h"

#include <QPlainTextEdit>

#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/encerramento.h"
#include "db/inicio.h"
#include "db/instalacao/servidor_local.h"
#include "platform/system/maquina.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr char ConselhoSobreSenha[] =
    "Gostaria de sua Particular Atenção antes de Preencher a senha do MySql\n\n"
    "1 ) Não é imperativo colocar senha no banco de dados MySql\n"
    "2 ) A senha do Banco de Dados só deve ser manipulado por técnico especializado\n"
    "     nesta operação para não causar transtornos operacionais.\n"
    "3 ) Só use essa senha se você sabe a razão para que ela exista.\n"
    "4 ) Se tiver dúvidas entre em contato com o suporte da Torvic ou com uma de\n"
    "     nossas Revendas.\n"
    "5 ) A senha é criptografada.";

QLabel* Paragrafo(const QString& texto) {
    QLabel* paragrafo = Legenda(texto);
    paragrafo->setWordWrap(true);
    return paragrafo;
}

QLabel* Destaque(const QString& texto) {
    QLabel* destaque = Legenda(texto);
    DefineFonte(destaque, true);
    destaque->setTextInteractionFlags(Qt::TextSelectableByMouse);
    return destaque;
}

/// Whether a computer that has become a workstation holds more than the example with which its own data begin.
bool TemDadosProprios(const TInstalacao& instalacao) {
    // Connects with the parameters for this computer's own data, because by now the saved location
    // already points to the server.
    TConexao local(ParametrosLocais(instalacao, instalacao.Banco));
    try {
        return local.Existe("recpag") || local.Existe("cliente", "recno>1");
    } catch (const TErroSql&) {
        return false;  // the tables were never made
    }
}

// Callers count on it not coming back: `GravarRedeClick` would otherwise go on to the next message
// or accept the form.
[[noreturn]] void Desliga(const QString& texto, const QColor& cor) {
    // The open connections are those of the old settings.
    Navegacao.ParaTimers();
    Mensagem({.Texto = texto, .Cor = cor});
    FecharModulo(EXIT_SUCCESS);
}

}  // namespace

TConfiguracaoMySql::TConfiguracaoMySql()
    : TForm("Configuração de Localização dos Dados", "ConfiguracaoMySql"),
      UsaRede(new TCombo({.Itens = {"Sim", "Não"}})),
      EsteMicroServidor(new TCombo({.Itens = {"Sim", "Não"}})),
      IpServidor(new TEdit({.Tamanho = 100, .Dica = "Endereço ou nome do servidor, com :porta se não for a 3306"})),
      PortaServidor(new TEdit({.Tamanho = 5, .Dica = "Outra que não a 3306, se algum programa já a usa neste micro"})),
      LoginBd(new TEdit({.Tamanho = 32, .Senha = true})),
      SenhaBd(new TEdit({.Tamanho = 60, .Senha = true})),
      AvisoDoServidor(Paragrafo("As estações só alcançam este servidor depois que ele tiver login e senha. O item 1, "
                                "abaixo, vale só para um micro sem rede.")) {
    // Must come before `MontaTela`, which shows the address, and `MostraLocalizacao`, which
    // compares with it.
    Variaveis.IpMaquina = IpDoMicro();
    MontaTela();
    MostraLocalizacao();
    // Taken once the fields are filled, so that the loaded values don't count as the user's
    // changes. The handlers are hooked after that, and filling the form can't set them off.
    retrato_.Tira(this);
    UsaRede->AoAlterar += [this] { UsaRedeChange(); };
    EsteMicroServidor->AoAlterar += [this] { EsteMicroServidorChange(); };
}

void TConfiguracaoMySql::MontaTela() {
    Barra()->Adiciona("&Salvar", "gravar", [this] { GravarRedeClick(); });
    Barra()->ADireita();
    Barra()->Adiciona("Esc", "saida", [this] { close(); });
    Monta({Linha({Figura("servidor", 40),
                  {"Nome deste Micro na Rede", Destaque(NomeDoMicro()), 1},
                  {"Endereço IP deste Micro", Destaque(Variaveis.IpMaquina), 1}}),
           Grupo("Localização", {Colunas(2, {{"Você está Instalando o Sistema em Rede ?", UsaRede},
                                             {"Este micro será o Servidor ?", EsteMicroServidor},
                                             {"Qual o Endereço IP do Servidor ?", IpServidor},
                                             {"Porta para as Estações", PortaServidor}}),
                                 AvisoDoServidor}),
           Grupo("Acesso ao banco de dados",
                 {Colunas(2, {{"Login MySql", LoginBd}, {"Senha MySql", SenhaBd}}), Legenda(ConselhoSobreSenha)})});
    DefineTamanho(620, 500);
}

void TConfiguracaoMySql::MostraLocalizacao() {
    const TLocalizacao atual = LerIP();
    // A station whose server address is this computer's own is shown as the server, and saving the
    // form then stores it as one.
    const bool estacao = atual.Tipo == TTipoEstacao::Estacao && atual.Endereco != Variaveis.IpMaquina;
    UsaRede->DefineTexto(atual.Tipo == TTipoEstacao::Unico ? "Não" : "Sim");
    EsteMicroServidor->DefineTexto(estacao ? "Não" : "Sim");
    IpServidor->DefineTexto(atual.Endereco);
    // A server's address holds just the port: ":3307" gives "3307", and an empty address falls
    // back to `PortaPadrao`. A station's port stays within the address field.
    const QString porta = atual.Tipo == TTipoEstacao::Servidor ? atual.Endereco.section(':', 1) : QString();
    PortaServidor->DefineTexto(porta.isEmpty() ? QString::number(PortaPadrao) : porta);
    AjustaPerguntas();
}

void TConfiguracaoMySql::AjustaPerguntas() {
    // Reads the controls, not the saved settings, so the questions follow an answer before it is
    // saved.
    const TTipoEstacao tipo = Escolha().Localizacao.Tipo;
    EsteMicroServidor->setVisible(tipo != TTipoEstacao::Unico);
    IpServidor->setVisible(tipo == TTipoEstacao::Estacao);
    PortaServidor->setVisible(tipo == TTipoEstacao::Servidor);
    AvisoDoServidor->setVisible(tipo == TTipoEstacao::Servidor);
}

void TConfiguracaoMySql::UsaRedeChange() {
    // If the user goes back to "Sim" afterwards, the computer starts out as a station and the
    // server's address is asked for.
    if (UsaRede->Texto() != "Sim") EsteMicroServidor->DefineTexto("Não");
    AjustaPerguntas();
    if (!UsaRede->Digitando()) Foco(EsteMicroServidor);
}

void TConfiguracaoMySql::EsteMicroServidorChange() {
    AjustaPerguntas();
    if (!EsteMicroServidor->Digitando()) Foco(IpServidor);
}

TInstalacao TConfiguracaoMySql::Escolha() const {
    // Starts from the saved installation, so that what is not asked here, such as the account, is
    // kept. Only the location is replaced.
    TInstalacao escolha = LerInstalacao();
    const TTipoEstacao emRede = EsteMicroServidor->Texto() == "Não" ? TTipoEstacao::Estacao : TTipoEstacao::Servidor;
    const TTipoEstacao tipo = UsaRede->Texto() == "Sim" ? emRede : TTipoEstacao::Unico;
    const QString porta = PortaServidor->Texto().trimmed();
    // The default port is left out of the address. A server with 3307 typed gets ":3307", while
    // one with the field empty or at `PortaPadrao` gets an empty address, as does a computer that
    // works alone.
    const bool outraPorta = !porta.isEmpty() && porta != QString::number(PortaPadrao);
    escolha.Localizacao = {tipo, tipo == TTipoEstacao::Estacao                  ? IpServidor->Texto().trimmed()
                                 : tipo == TTipoEstacao::Servidor && outraPorta ? ':' + porta
                                                                                : QString()};
    return escolha;
}

void TConfiguracaoMySql::GravarRedeClick() {
    TInstalacao escolha = Escolha();
    // An empty address is normal for a computer that keeps the data itself; only a station can't
    // do without one.
    Exige(escolha.GuardaOsDados() || !escolha.Localizacao.Endereco.isEmpty(),
          "É Necessário colocar o Endereço IP do Servidor !!!", IpServidor);
    // `toUShort` gives 0 for what is not a number or doesn't fit, so "abc" and "70000" are both
    // refused. An empty field passes and means the default port.
    Exige(!PortaServidor->isVisible() || PortaServidor->Vazio() || PortaServidor->Texto().trimmed().toUShort() > 0,
          "A porta vai de 1 a 65535 !!!", PortaServidor);
    // It would go on with the data of before, and what is entered there would be left behind.
    Exige(!OutraCopiaAberta(),
          ", o programa está aberto também em outra janela deste computador. Feche-a antes de salvar !!!", UsaRede);
    // Read before `Grava` replaces it, since the warning further down compares the old role with
    // the new one.
    const TInstalacao atual = LerInstalacao();
    // The workstations would be cut off at once, whatever they are in the middle of.
    if (atual.Localizacao.Tipo == TTipoEstacao::Servidor && atual.TemContaPropria() &&
        escolha.Localizacao.Tipo != TTipoEstacao::Servidor &&
        !Confirma(", as estações da rede deixarão de acessar os dados deste micro. Confirma ?", "Muita Atenção")) {
        FocoEAborta(UsaRede);
    }
    // The last question before anything is written. Giving up in it aborts the whole save, so the
    // location isn't stored without the account.
    const bool contaNova = ConfirmaConta();
    if (contaNova) escolha.Conta = {LoginBd->Texto().trimmed(), SenhaBd->Texto().trimmed()};
    Grava(escolha, contaNova);
    // What was saved is now the starting point, so closing the form doesn't ask about discarding
    // it.
    retrato_.Tira(this);

    if (atual.GuardaOsDados() && !escolha.GuardaOsDados() && TemDadosProprios(escolha)) {
        Adverte(
            ", os clientes e títulos que este micro já tinha não vão para o servidor. Eles continuam guardados aqui, "
            "mas não aparecem enquanto ele for uma estação. Para voltar a vê-los, abra o programa com torvic --rede e "
            "responda Não em \"Você está Instalando o Sistema em Rede ?\".");
    }
    // A new account ends the program even with nobody logged in. Without one, a change made before
    // the login just closes the form and the start goes on.
    if (contaNova) Desliga("O sistema será desligado em seguida pode executa-lo outra vez !!!", Cores::Vermelho);
    if (!Variaveis.UsuarioAtivo.isEmpty()) Desliga(", Será necessário reiniciar o sistema !!!", Cores::Amarelo);
    accept();
}

// False keeps the account as it is, true means that both fields are filled and confirmed. Anything
// in between aborts the save: a password without a login, a login without a password, or a "no" to
// the question.
bool TConfiguracaoMySql::ConfirmaConta() {
    if (LoginBd->Vazio()) {
        Exige(SenhaBd->Vazio(), ", para mudar a senha digite também o login !!!", LoginBd);
        return false;
    }
    if (SenhaBd->Vazio()) {
        Mensagem({.Texto = ", a senha nao pode ficar em Branco !!!", .Titulo = "Muita Atenção", .Cor = Cores::Amarelo});
        FocoEAborta(SenhaBd);
    }
    const bool sim = Confirma(
        " - Tem certeza que quer colocar senha no seu Banco de Dados, o Sistema desligará "
        "Automaticamente ao final da Tarefa ?",
        "Muita Atenção");
    if (!sim) FocoEAborta(LoginBd);
    return true;
}

void TConfiguracaoMySql::Grava(const TInstalacao& instalacao, bool contaNova) {
    try {
        // Both live inside the `try`, so the wait cursor and the progress are gone before the
        // handler shows its message.
        const TCursorEspera espera;
        const TTrabalhoLongo trabalho("Preparando o banco de dados", TTrabalhoLongo::Inteiro);
        MudaInstalacao(instalacao, contaNova);
    } catch (const TErroSql& erro) {
        // With the data on this computer the failure is not one of reaching a server, so it goes
        // on to the caller. For a station it is shown with the address that was tried, and the
        // abort keeps `GravarRedeClick` from treating the choice as saved.
        if (instalacao.GuardaOsDados()) throw;
        MostraErroDeRede("02M", instalacao.Localizacao.Endereco, erro.what());
        FocoEAborta(IpServidor);
    }
}

void TConfiguracaoMySql::Fechando() {
    // Once a location is stored, closing asks only when the snapshot differs from the fields.
    if (ExisteLocalizacao()) return retrato_.Mudou() ? ExigeDescarte() : void();
    if (Pergunta({.Texto =
                      "O sistema não criou o arquivo (torvic.ini), não será possível continuar sem a criação desse "
                      "arquivo. Deseja sair mesmo assim ?"})) {
        EncerraPrograma();
    }
    // Without a stored location the form can't simply close: whoever declines to leave is brought
    // back to the first question.
    FocoEAborta(UsaRede);
}

void TConfiguracaoMySql::ConfigMySql() {
    TConfiguracaoMySql().Executa();
}

// Only shows the reason and returns when the window is closed; the ending that its text announces
// is not done here.
void TConfiguracaoMySql::AtivacaoMySql(const QString& motivo) {
    TForm aviso("Ativação do serviço MySql");
    auto* detalhe = new QPlainTextEdit(motivo);
    detalhe->setReadOnly(true);
    aviso.Monta({Linha({Figura("exclamacao", 40),
                        {Paragrafo("O Sistema da Torvic detectou que o serviço do banco de dados MySql não está "
                                   "ativado.\nEssa ativação é automática e feita pelo próprio Sistema, mas desta vez "
                                   "falhou pelo motivo abaixo.\nO Sistema será encerrado: corrija a causa e execute-o "
                                   "outra vez."),
                         1}}),
                 detalhe});
    // Capturing `aviso` by reference holds because `Executa` waits, so the window outlives each
    // click.
    aviso.Rodape()->Adiciona("&Saída", "saida", [&aviso] { aviso.close(); });
    aviso.DefineTamanho(760, 340);
    aviso.Executa();
}

void LigaBanco(bool configurar, const std::function<void(const QString& titulo)>& etapa) {
    // The form is finished before `RotinaMySql` begins, which then works with the location just
    // saved. If a new account was set there, the program ends inside the form and the next line is
    // not reached.
    if (configurar) TConfiguracaoMySql::ConfigMySql();
    RotinaMySql({etapa, TConfiguracaoMySql::ConfigMySql, TConfiguracaoMySql::AtivacaoMySql});
}

}  // namespace torvic
