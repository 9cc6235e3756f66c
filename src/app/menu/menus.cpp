/*
 * Defines which entries the main window offers and what each one does when pressed. The entries
 * are returned as data, and small builders wrap calls in function objects, so that a window opens
 * at the click and not while the menu is built. An entry may name a right and a check for what it
 * lacks, and its button reads both to decide whether it can be pressed. The settings window is
 * opened from here too, both for its menu entry and for shortcut buttons with no program set, and
 * the menu is refreshed after it.
 */
#include "app/menu/menus.h"

#include <QFile>

#include "activities/agenda/agenda_visita.h"
#include "activities/mensageiro/painel_usuarios.h"
#include "activities/organizador/organizador.h"
#include "app/acesso/entrada.h"
#include "app/janelas/autoria.h"
#include "app/janelas/info_sistema.h"
#include "app/janelas/telefones.h"
#include "app/janelas/video_aulas.h"
#include "app/menu/companheiros.h"
#include "app/menu/menu_principal.h"
#include "common/chaves/direitos.h"
#include "common/dialogs/calculadora.h"
#include "common/servicos/downloads.h"
#include "common/servicos/servicos.h"
#include "common/sessao/carga.h"
#include "config/configuracao_mysql.h"
#include "config/global/configuracao_global.h"
#include "config/maquina/escolher_maquina.h"
#include "core/janelas/telas.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/log.h"
#include "finance/cobranca/cobranca.h"
#include "finance/dre/form_dre.h"
#include "maintenance/arquivamento/arquivamento.h"
#include "maintenance/console/form_sql.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "maintenance/importacao/importar_txt.h"
#include "maintenance/integridade/form_indexa.h"
#include "maintenance/log/cadastro_log.h"
#include "maintenance/troca/antena.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "registry/empresas/tabela_empresa.h"
#include "registry/ponto/ponto_eletronico.h"
#include "tables/abertura.h"

namespace torvic {
namespace {

/// For what is either in the program folder or fetched from the download server.
std::function<QString()> SemArquivo(const QString& arquivo) {
    // The test is returned, not run, so each call looks at the disk and the settings anew: a
    // button can become usable once the file has arrived and the user comes back to the window.
    return [arquivo] {
        return QFile::exists(CaminhoPrograma(arquivo)) || DownloadsConfigurados()
                   ? ""
                   : "Não está instalado, e não há de onde baixar (servicos.ini)";
    };
}

QString SemVideoAulas() {
    // An empty text means that nothing is lacking; any other greys the button and becomes its
    // tooltip.
    return Servico("videoaula/endereco").isEmpty() ? "Não há endereço das vídeo aulas (servicos.ini)" : "";
}

// Completes an entry that was given only its caption, hint, icon and right. With a membro of
// "sped", both the action and the availability check refer to torvicdesktopsped.exe. Under the
// default Nenhum, the extra explanations of a failed download or unpacking are left out.
TItemMenu Companheiro(TItemMenu item, const QString& membro, TAvisosProprios avisos = TAvisosProprios::Nenhum) {
    item.Acao = [=] {
        // The main window is minimised only once the other program has started; after a failure it
        // stays in view.
        if (IniciaCompanheiro(membro, avisos)) FormAberto<TMenuPrincipal>()->showMinimized();
    };
    item.Falta = SemArquivo("torvicdesktop" + membro + ".exe");
    return item;
}

TAcao Tabela(const QString& metodo) {
    // The name is copied into the action, which outlives this call.
    return [metodo] { EditarTabela({.Metodo = metodo}); };
}

/// For a table that is never open twice: one whose caption holds `titulo` is brought forward instead.
TAcao TabelaUnica(const QString& metodo, const QString& titulo, bool modal = false) {
    return [=] {
        // The search goes by the window's caption, not by the button's, so titulo must match what
        // the table shows there: the entry "Dolar" passes "Dolar diário". With a text that matches
        // no caption, each click would open one more window.
        if (!AcharForm({.Texto = titulo})) EditarTabela({.Metodo = metodo, .Modal = modal});
    };
}

TAcao Cadastro(const TPonte<QString(const TAberturaCadastro&)>& edita) {
    // Holds a reference and not a copy, so edita must outlive the menus. Each use passes a member
    // of Navegacao; a temporary would leave the action with a dangling reference. The empty braces
    // open the screen with default options.
    return [&edita] { edita({}); };
}

TAcao Backup(TModoBackup modo) {
    // Backup and restore share one routine, and modo alone tells them apart.
    return [modo] { Navegacao.BackupGenerico(modo); };
}

void FtpClick() {
    // The stock count opens only when the transfer window returns true.
    if (TAntena::MostraAntena(TModoAntena::Matriz)) TFrmContagemEstoque::MostraContagem(TTipoContagem::Curta);
}

/// Saving there ends the program, and would take the other windows' unsaved work with it.
void RedeClick() {
    // When a window refuses to close, this call abandons the event and the next line is not
    // reached. The messenger is not among the windows it closes.
    FormAberto<TMenuPrincipal>()->FechaJanelasDeTrabalho();
    TConfiguracaoMySql::ConfigMySql();
}

void MostraMensageiro() {
    // False means that the messenger was not shown, and the warning then says where to turn it on.
    if (MostraRumbellUsuario()) return;
    Adverte(
        ", o rumbell esta desativado verificar configuração local !!!\nEm Utilitários > Configuração > Micro Local, "
        "ligue \"Ativar o mensageiro entre usuários\".");
}

}  // namespace

void AbreConfiguracao(const QString& pagina, const QString& campo) {
    // Tested here as well as on the menu's button, because an unset shortcut calls this function
    // directly and its own entry names no right.
    if (!TemDireito("utilitarioconfigurar", true)) return;
    GravaLog("Configuração", "Configuração Global");
    TConfiguracaoGlobal form;
    // Comes before Executa so that the window opens at the right place: the third shortcut passes
    // "PgBotoesdeAtalho" and "hintbotao3". Without a page, campo is ignored.
    if (!pagina.isEmpty()) form.Revela(pagina, campo);
    form.Executa();
    // The settings in memory are read again only after a change, and before RefazMenu, which shows
    // the logo and company taken from them.
    if (ConfiguracaoAlterada) {
        // It needs a name to live until the end of the block and span both loads; an unnamed
        // temporary would end on this line.
        const TTrabalhoLongo trabalho("Fazendo carga de configuração", TTrabalhoLongo::Inteiro);
        RecarregaConfiguracoes();
        CarregaLogomarca();
    }
    // Runs with or without a change. The pointer is tested because this function can be called
    // from elsewhere, while the menu's own actions run only with the main window open.
    if (auto* principal = FormAberto<TMenuPrincipal>()) principal->RefazMenu();
}

// clang-format off
std::vector<TMenu> Menus() {
    using enum TAvisosProprios;
    // An entry holds caption, hint, icon, right, action and, where given, the check for what is
    // lacking. An empty right leaves it open to every user, and {} as the action keeps it grey.
    // The true that closes "Utilitários" adds the workstation's shortcuts below its cards.
    return {
        {"Cobrança", "boleto", {
            {"Cobrança", "Relação de clientes em débito", "cobranca", "CobrancaVer", AbreCobranca},
            {"Ocorrência", "Tabela de ocorrência de débito", "ocorrencia", "OcorrenciaVer", Tabela("EditarTabOco")},
            {"Borderô", "Borderô de cobrança", "bordero", "BorderoVer", Tabela("EditarBordero")},
            {"Histórico", "Histórico de eventos de cobrança", "historicocobranca", "", Tabela("EditarOcorreuHst")},
        }},
        {"Módulos", "modulos", {
            Companheiro({"Financeiro", "Acesso ao módulo Financeiro", "banco", ""}, "financeiro"),
            Companheiro({"Cobrança", "Acesso ao módulo de Cobrança", "boleto", ""}, "cobranca"),
            Companheiro({"Estoque", "Acesso ao módulo de Estoque", "estoque", ""}, "estoque"),
        }},
        {"Vídeo aula", "videoaula", {
            {"Vídeo aula", "Treinamento com vídeo aula", "videoaula", "", MostraVideoAulas, SemVideoAulas},
        }},
        {"Fiscal", "fiscal", {
            Companheiro({"Sped Pis Cofins", "Gerar Sped Pis Cofins", "comissao", ""}, "spedpiscofins", Todos),
            Companheiro({"Sped Fiscal", "Gerar Sped Fiscal", "fiscal", ""}, "sped", Todos),
            Companheiro({"Sintegra", "Gerar Sintegra", "exportar", ""}, "sintegra", AoDescompactar),
        }},
        {"Tabelas", "tabela", {
            {"Cliente", "Tabela de clientes", "cliente", "AeiVerCliente", Cadastro(Navegacao.EditarCliente)},
            {"Fornecedor", "Fornecedores", "estoque", "FornecedorVer", Cadastro(Navegacao.EditarFornecedor)},
            {"Vendedor", "Vendedores", "usuario", "VendedorVer", Cadastro(Navegacao.EditarFuncionario)},
            {"empresa", "Relação de empresas do grupo", "empresa", "EmpresaVer", TTabelaEmpresa::EditarEmpresa},
            {"Forma Pagam", "Forma de Pagamento", "cartao", "FormaPagamentoVer",
             TabelaUnica("EditarFormaPag", "Forma de Pagamento")},
            {"Dolar", "Tabela de dolar diário", "dolar", "DolarVer", TabelaUnica("EditarDolar", "Dolar diário", true)},
            {"Estado", "Tabela de estados", "estado", "estadover", Tabela("EditarEstado")},
            {"Cidade", "Tabela de cidades", "cidade", "cidadever", Tabela("EditarCidade")},
            {"Setor", "Setores da Empresa", "setor", "ostrelaorganizersetorver", Tabela("EditarSetor")},
            {"Origem Indicação", "Tabela de origem da indicação", "origemindicacao", "origemindicacaover",
             TabelaUnica("EditarCiente", "Mídia de indicação")},
            {"Client Potêncial", "Cliente Potencial", "clipot", "clientepotencialver",
             Cadastro(Navegacao.EditarClientePotencial)},
        }},
        {"Relatórios", "relatorio", {
            Companheiro({"Gráfico", "Gráficos", "grafico", ""}, "relatorio"),
            Companheiro({"Relatório", "Relatórios", "relatorio", "geralrelatoriover"}, "relatorio"),
            {"DRE", "DRE", "dre", "drever", TFormDre::Abre},
        }},
        {"Utilitários", "util", {
            {"Configuração", "Configuração", "config", "utilitarioconfigurar", [] { AbreConfiguracao(); }},
            {"Direitos", "Usuários e Direitos", "direito", "utilitariodireitos", Cadastro(Navegacao.EditarFuncionario)},
            {"Log - Usuário", "Relação das principais atividades do sistema", "log", "", {}},
            {"FTP", "Transferir dados via internet", "ftp", "utilitarioftp", FtpClick},
            {"Importar", "Importa arquivos txt", "importartxt", "utilitarioimportartxt", TImportarTxt::MostraCapturarTxt},
            {"Máquina", "Relação de máquinas usadas nas brisal", "micro", "", EscolherMaquina},
            {"Sys Msg", "Arquivo de mensagens do sistema", "sysmsg", "",
             TabelaUnica("EditarSysInt", "Mensagens do sistema")},
            {"Capturar Empresa", "Capturar dados de empresa remota", "capturarempresa", "utilitariocapturarempresa",
             [] { TAntena::MostraAntena(TModoAntena::Local); }},
            {"Log - Técnico", "Relação das principais atividades do sistema", "log", "verlog", TCadastroLog::EditarLog},
            {"Rede", "Configurar o sistema em rede", "rede", "systemrede", RedeClick},
            {"Arquivar", "Enviar do ativo para histórico", "arquivar", "utilitarioarquivar",
             [] { TArquivamento(TSentido::Enviar).Executa(); }},
            {"Ativar", "Trazer do histórico para ativo", "ativar", "utilitarioativar",
             [] { TArquivamento(TSentido::Trazer).Executa(); }},
            {"Backup", "Backup - cópia de segurança dos arquivos", "backup", "", Backup(TModoBackup::Manual)},
            {"Restaurar", "Restaurar backup", "restaura", "", Backup(TModoBackup::Restauracao)},
            {"Indexa", "Verificação de integridade dos arquivos", "indexa", "", [] { TFormIndexa().Executa(); }},
            {"Comandos Sql", "Executa comandos sql", "comandosql", "systemsql", [] { AbreUnico<TFormSql>(); }},
        }, true},
    };
}

// The position of the last entry matters: FrameSubMenu sets it apart at the far end of the bar, so
// a new entry belongs before "Trocar usuário". That one closes the main window, which, while the
// menus are on show, logs the user off and returns to the login instead of ending the program.
std::vector<TItemMenu> BarraDeAtalhos() {
    return {
        {"Suporte", "Telefones da Torvic", "suporte", "", MostraTelefonesTorvic, SemArquivo("telefonetorvic.bmp")},
        {"Ponto", "Ponto Eletrônico", "relogio", "", [] { TPontoEletronico().Executa(); }},
        {"Rumbell", "Rumbell", "conversa", "", MostraMensageiro},
        {"Telefones", "Agenda de telefone", "contatos", "agendaver", [] { Navegacao.AgendaDeTelefones(); }},
        {"Curso", "Curso áudio visual", "videoaula", "", MostraVideoAulas, SemVideoAulas},
        {"Ostrela", "Ostrela", "ostrela", "", TOstrelaOrganizerGestaoAtividade::MostraDoUsuario},
        {"Visitas", "Agenda de visita", "agenda", "agendavisitaver", TAgendaVisita::MostraDoUsuario},
        {"Autoria", "Direitos Autorais", "autor", "", MostraAutoria},
        {"Ajuda", "Como usar o sistema", "help", "", [] { Navegacao.AbreAjuda({}, {}); }},
        {"Calculadora", "Calculadora", "teclas", "", [] { AbreCalculadora(); }},
        {"Informações", "Informações do sistema", "info", "", MostrarInfo},
        {"Trocar usuário", "Trocar de Usuário", "saida", "", [] { FormAberto<TMenuPrincipal>()->close(); }},
    };
}
// clang-format on

}  // namespace torvic
