/*
 * Runs the application's own routines in a separate process on orders that come through standard
 * input. `AtendeOrdens` cuts each line at its tabs, finds the handler in `Ordens` by the first
 * word, and gives it the rest. What a handler returns becomes the answer, and a `TErro` becomes an
 * error answer, after which the loop goes on. The handlers share the database connections, the
 * program folder and the open menu, so the program must be installed and opened before orders that
 * touch the tables. "repoe" sets up the open titles that the settling, numbering and remittance
 * orders work on, and "arma" or "corta" prepares a cut that a later order runs into.
 */
#include "app/falhas/operador.h"

#include <sys/resource.h>

#include <csignal>
#include <iostream>
#include <tuple>

#include "app/acesso/contas.h"
#include "app/falhas/expediente.h"
#include "app/falhas/sabotagem.h"
#include "app/inicio/programa.h"
#include "common/numeracao/numeracao.h"
#include "config/configuracao_mysql.h"
#include "db/acesso/comandos.h"
#include "db/instalacao/servidor_local.h"
#include "db/relogio.h"
#include "finance/acordos/acordo.h"
#include "finance/baixa/baixa_em_lote.h"
#include "finance/condicoes/lancamento.h"
#include "finance/condicoes/planos.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/recibo/recibo.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/backup/catalogo_backup.h"
#include "maintenance/backup/copia.h"
#include "maintenance/backup/restauracao.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"
#include "registry/clientes/cadastro_cliente.h"
#include "support/financeiro/cobranca.h"

namespace torvic {
namespace {

/// The server may die under the log row of a command that is done.
constexpr char FalhaDoLog[] = "Só o registro no log falhou";

using TPalavras = QStringList;

// T0 to T7 get the numbers 99 down to 92. `Retorno` pays those same numbers, so both loops must
// keep to this count and to `99 - i`.
constexpr int TitulosNumerados = 8;
// T8 to T11 start without a number, so that the numbering orders have something left to do.
constexpr int TitulosSemNumero = 4;
// T0 is due on this day and each title after it a day earlier, down to T11 on 20 January 2027.
const TData UltimoVencimento{2027, 1, 31};
// `Funda` inserts the activity under this key and `Parcela` looks it up by it.
const QString Atividade = "AT-00000001/a0";

// Set by `Abre`, used by `Entra` and released at the end of `AtendeOrdens`.
std::unique_ptr<TMenuPrincipal> menu;

// Takes four words. Any first word but "servidor" installs a workstation.
TPalavras Instala(const TPalavras& p) {
    const TTipoEstacao tipo = p[0] == "servidor" ? TTipoEstacao::Servidor : TTipoEstacao::Estacao;
    MudaInstalacao({{tipo, p[1]}, {p[2], p[3]}}, true);
    return {};
}

// An earlier menu is replaced only once `AbrePrograma` has returned, so it stays if the opening
// throws.
TPalavras Abre(const TPalavras&) {
    menu = AbrePrograma({}, [](const TEtapa& etapa) { LigaBanco(false, etapa); });
    return {};
}

// Works on the menu that `Abre` left. Whether the repeat field shows is looked up after the user
// name has been entered; if it does, the password and its line end are typed twice over.
TPalavras Entra(const TPalavras&) {
    Preenche(ControleDe(*menu, "E-mail principal da empresa"), "a@b.com\n");
    Preenche(ControleDe(*menu, "Usuário"), "ANA\n");
    const int vezes = ControleDe(*menu, "Repita a senha")->isVisible() ? 2 : 1;
    Preenche(ControleDe(*menu, "Senha"), (QString(SenhaDeAna) + '\n').repeated(vezes));
    ControleDe(*menu, "MenuErp");
    return {};
}

// The rows that later orders count on: ACME is the client of every title made here, the LUZ row
// gives `Rateia` its 100 percent for MATRIZ, and the activity's 200 is what `Parcela` divides.
TPalavras Funda(const TPalavras&) {
    EntraComoAna();
    CriaContaDeCobranca();
    TcDb->Rede.Executa(
        "insert into cliente set empresa='MATRIZ',fantasia='ACME',nome='ACME LTDA',cgc='11444777000161',"
        "endereco='Rua das Flores',bairro='Centro',cidade='Santos',uf='SP',cep='01310-100'");
    TcDb->Rede.Executa("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',100)");
    GravaSql({"insert into atendcli set numero=?,empresa='MATRIZ',cliente='ACME',total=200", Atividade});
    return {};
}

// The default due date, 2 March 2027, lies outside the range that `Lote` settles. The document
// number stays empty unless the caller fills it in.
TTitulo Titulo(const QString& documento, TData vencimento = UltimoVencimento + 30) {
    return {.Tipo = TTipoTitulo::Receber,
            .Empresa = "MATRIZ",
            .Cliente = "ACME",
            .Documento = documento,
            .DataDocumento = {2026, 12, 1},
            .DataVencimento = vencimento,
            .ValorPrevisto = 100,
            .FormaPagamento = "BOLETO",
            .ClienteConta = "COBRANCA"};
}

/// Back to the same counters and the same open titles, "T0" onwards. Their numbers and due dates run against their
/// keys, so that each command finds them in an order of its own.
TPalavras Repoe(const TPalavras&) {
    std::vector<TTitulo> titulos;
    for (int i = 0; i < TitulosNumerados + TitulosSemNumero; ++i) {
        titulos.push_back(Titulo("T" + QString::number(i), UltimoVencimento - i));
        if (i < TitulosNumerados) titulos.back().NumeroDocumento = QString::number(99 - i);
    }
    // `Confirma` comes last, so an exception on the way leaves the transaction unconfirmed.
    TTransacao transacao(TcDb->Rede);
    for (const char* tabela : {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero", "venda", "vendadet",
                               "movihst", "dethst", "saldohst"})
        TcDb->Rede.Executa({"delete from ?", Identificador(tabela)});
    // `seq_1_to_2` is MariaDB's built-in sequence, with the rows 1 and 2, so this makes two sales.
    TcDb->Rede.Executa(
        "insert into venda (empresa,numero,tipo,data) select 'MATRIZ',seq,'1','2026-03-10' from seq_1_to_2");
    // Crossing the two sales with the same sequence gives four items, two for each sale. It needs
    // the sales inserted just above.
    TcDb->Rede.Executa("insert into vendadet (empresa,numero,tipo) select empresa,numero,tipo from venda,seq_1_to_2");
    TcDb->Rede.Executa("replace into contador (recno) values (1)");
    // With 7 as the last lot, the next remittance is lot 8, which the tests expect. The slip
    // counter at 100 is above the 92 to 99 already given to titles.
    TcDb->Rede.Executa("update conta set nossonumero='100',numerolote=7 where clienteconta='COBRANCA'");
    GravaSql("delete from caixa");
    InsereTitulos(titulos);
    // The ids exist only after the insert, so the titles are made to point to themselves in a
    // second step.
    GravaSql("update recpag set id_titulo=id_recpag");
    transacao.Confirma();
    return {};
}

// Throws when no title is left, so an order repeated after it took effect answers with an error,
// not with an empty success.
std::vector<TTitulo> EmAberto() {
    const auto titulos = LeTitulos({.Tabela = "recpag", .Condicao = "documento like 'T%' and tipo='2'"});
    if (titulos.empty()) throw TErro("nothing is open");
    return titulos;
}

/// One word for each title that a command says it has settled.
TPalavras Baixas(qsizetype quantas) {
    return TPalavras(quantas, "baixa");
}

// Pays T0 to T7 by their numbers, each 100 with 2 of interest. The count comes from the lines of
// the result that report a slip as found, not from the payments sent.
TPalavras Retorno(const TPalavras&) {
    std::vector<boleto::TPagamentoDeTeste> pagamentos;
    for (int i = 0; i < TitulosNumerados; ++i)
        pagamentos.push_back({.NossoNumero = std::to_string(99 - i), .Valor = 100, .Juros = 2, .Tarifa = 1.5_rs});
    const std::string bytes = MontaRetorno(ContaDeTeste(boleto::cobBradesco), boleto::c400, pagamentos);
    return Baixas(LerRetornoBaixa(PedidoCompleto(bytes)).filter("Localizado Boleto").size());
}

// The range runs from 11 to 31 January 2027 and so takes in all twelve due dates.
TPalavras Lote(const TPalavras&) {
    return Baixas(BaixaTitulos({.Inicio = UltimoVencimento - 20, .Fim = UltimoVencimento}, {}));
}

TPalavras Recibo(const TPalavras&) {
    const std::vector<TTitulo> titulos = EmAberto();
    EfetivaRecibo(MontaRecibo(titulos, DataServidor()), {.Baixar = true});
    return Baixas(std::ssize(titulos));
}

// Makes as many new titles of 100 as there are origins, so both sides add up alike: 1200 against
// 1200 for twelve. `origens[0]` exists because `EmAberto` throws on an empty list.
TPalavras Distribui(const TPalavras&) {
    const std::vector<TTitulo> origens = EmAberto();
    const QString numero = DistribuiValores(origens, origens[0], std::vector(origens.size(), Titulo({})));
    return Baixas(std::ssize(origens)) << numero;
}

/// A title that an agreement replaces counts as settled.
TPalavras Acordo(const TPalavras&) {
    // Read once, so that the plan and the posting go by the same day even around midnight.
    const TData hoje = DataServidor();
    TAcordo acordo{.Cliente = {.Fantasia = "ACME"}, .Empresa = "MATRIZ", .Classificacao = {"BOLETO", "COBRANCA"}};
    for (const TTitulo& titulo : EmAberto()) acordo.Titulos.push_back({titulo, 0, 100, 100});
    acordo.Negociado = acordo.Principal();
    // The later of the two days keeps the plan's date ahead of the server's. Until 31 January 2027
    // it is 2 March; with the server at 10 February it is 12 March.
    acordo.Plano = GeraPlano({acordo.Negociado, 0, {}, 3, std::max(hoje, UltimoVencimento) + 30});
    return Baixas(std::ssize(acordo.Titulos)) << LancaAcordo(acordo, hoje).Numero;
}

/// Gives "document=number" for each slip.
TPalavras Numerados(const std::vector<TBoleto>& boletos) {
    TPalavras pares;
    for (const TBoleto& boleto : boletos) pares << boleto.Documento + '=' + boleto.Numero;
    return pares;
}

TPalavras Numera(const TPalavras&) {
    return Numerados(NumeraBoletos(EmAberto()));
}

TPalavras Remessa(const TPalavras&) {
    return {"lote " + QString::number(GravaRemessa(NumeraBoletos(EmAberto())).Lote)};
}

/// New titles, with their document numbers, slips and remittance.
TPalavras Fatura(const TPalavras&) {
    std::vector<TTitulo> titulos;
    // All five document numbers are taken before the first title is inserted.
    for (int i = 0; i < 5; ++i) titulos.push_back(Titulo(ProximoNumero("MATRIZ", "DC", "recpag")));
    InsereTitulos(titulos);
    const std::vector<TBoleto> boletos = NumeraBoletos(titulos);
    return Numerados(boletos) << "lote " + QString::number(GravaRemessa(boletos).Lote);
}

/// A title saved with its automatic apportionment, which takes its id first and a number after it.
TPalavras Rateia(const TPalavras&) {
    // The number is asked for before the transaction opens; the title and its apportionment are
    // then confirmed together.
    TTitulo titulo = Titulo(ProximoNumero("MATRIZ", "DC", "recpag"));
    titulo.CustoSecundario = "LUZ";
    TTransacao transacao(TcDb->Rede);
    RatAutomatico(InsereTitulo(titulo), HojeDoTeste);
    transacao.Confirma();
    return {titulo.Documento};
}

/// "titulos" or "vendas", then "envia" or "traz".
TPalavras Arquivo(const TPalavras& p) {
    // Both kinds are named whatever the subject, and the dates span every title and sale that
    // `Repoe` makes. Any word but "envia" brings back, and any but "titulos" means the sales.
    Arquiva({.Sentido = p[1] == "envia" ? TSentido::Enviar : TSentido::Trazer,
             .Assunto = p[0] == "titulos" ? TAssunto::Contas : TAssunto::Movimento,
             .Tipos = {"Contas Recebidas", "Venda"},
             .Inicio = {2000, 1, 1},
             .Fim = {2099, 12, 31}});
    return {};
}

/// The activity's total in three instalments, each with its cash row.
TPalavras Parcela(const TPalavras&) {
    const TDocumentoAPagar atividade({.Tabela = "atendcli", .Numero = Atividade, .ClienteFornecedor = "ACME"},
                                     DataServidor());
    // The 200 has no even split into three in whole cents, so the instalments cannot all be equal.
    const TParcelasAPagar parcelas = PagamentoPreDatado(
        {.Numero = Atividade, .Total = atividade.Total, .Modelo = {.Cliente = "ACME", .CustoPrincipal = "VENDAS"}},
        {.Forma = "CHEQUE", .DataContagem = UltimoVencimento, .Parcelas = 3, .Frequencia = 30});
    LancaCondicoes(atividade, {.Emissao = UltimoVencimento, .Parcelas = parcelas}, DataServidor());
    return {Atividade};
}

/// Back to the state that the commands of those names start from.
TPalavras Prepara(const TPalavras& nomes) {
    // Runs even without names, which gives the base state alone. The preparations follow the order
    // of the command list, not of the words, and a name that is not in the list is passed over.
    RepoeExpediente();
    for (const TComandoDoExpediente& comando : TodosOsComandos()) {
        if (comando.Prepara && nomes.contains(comando.Nome)) comando.Prepara();
    }
    return {};
}

TPalavras Expediente(const TPalavras& nome) {
    TRobo robo;
    robo.Tolera("já cadastrado").Tolera("em outra estação").Tolera("está no histórico").Tolera(FalhaDoLog);
    // Kept in a variable because the iterator that `find` gives points into it.
    const auto comandos = TodosOsComandos();
    try {
        std::ranges::find(comandos, nome[0], &TComandoDoExpediente::Nome)->Executa();
    } catch (const TAborto&) {
        // The messages that the robot saw go into the error, so the answer tells why the command
        // was refused.
        throw Erro("refused with " + (robo.Vistas().isEmpty() ? "no word" : robo.Vistas().join(" / ")));
    }
    return {};
}

/// Makes that nickname the first supervisor; with none, back to a firm in which nobody has a password.
TPalavras Supervisor(const TPalavras& apelido) {
    if (!apelido.isEmpty()) return CriaPrimeiroSupervisor(apelido[0], SenhaDeAna), TPalavras();
    // Only ANA and her rights stay, and her password mark is blanked as well.
    GravaSql("delete from vendedor where apelido<>'ANA'");
    GravaSql({"delete from vensenblob where id_vendedor<>?", IdDeAna});
    GravaSql("update vendedor set direitosenha=''");
    return {};
}

/// Types a new client, has the server killed, and saves. Gives the state that the window then shows.
TPalavras ClienteSemServidor(const TPalavras& nome) {
    TCadastroCliente form;
    form.Posiciona({});
    Ativa(form);
    Tecla(form, Qt::CTRL | Qt::Key_N);
    Digita(form, nome[0] + '\n');
    // `do 0` changes nothing and serves only as the trigger. The kill is disarmed before the save,
    // so the save meets a dead server but no second kill.
    ArmaQueda({TVitima::Servidor, "^do 0"});
    EXPECT_THROW(TcDb->Local.Executa("do 0"), TErroSql);
    DesarmaQueda();
    Tecla(form, Qt::CTRL | Qt::Key_S);
    return {form.Status()->Estado()};
}

/// Reads from the firm's server until asked whether to go on, and gives the milliseconds that this took.
TPalavras LeSemServidor(const TPalavras&) {
    QElapsedTimer relogio;
    // Stays 0 if the question never comes. The clock starts only after the robot has its answer
    // ready, so setting up is not counted.
    qint64 pergunta = 0;
    TRobo robo;
    robo.Janela("Devo continuar tentando", [&](QWidget& janela) {
        pergunta = relogio.elapsed();
        Clica(janela, "Não");
    });
    relogio.start();
    EXPECT_THROW(std::ignore = LeSql("select count(*) from recpag"), TErroSql);
    return {QString::number(pergunta)};
}

// Only the first failure is reported, as "table: reason".
TPalavras ExigeSemFalhas(const std::vector<TFalhaDeTabela>& falhas) {
    if (!falhas.empty()) throw Erro(falhas[0].Tabela + ": " + falhas[0].Motivo);
    return {};
}

/// Of the tables named, or of all.
TPalavras Backup(const TPalavras& tabelas) {
    const QString pasta = CaminhoPrograma("backup");
    QDir().mkpath(pasta);
    return ExigeSemFalhas(
        FazBackup({.Tabelas = tabelas.isEmpty() ? TabelasDoBackupCompleto() : tabelas, .Destino = pasta}));
}

// Asks only for the tables that have an archive in the folder, which after `BackupCurto` are four.
TPalavras Restaura(const TPalavras&) {
    std::vector<TTabelaARestaurar> tabelas;
    const QMap<QString, QString> zips = ArquivosZip(CaminhoPrograma("backup"));
    for (const auto& [tabela, zip] : zips.asKeyValueRange()) tabelas.push_back({tabela, {zip}});
    return ExigeSemFalhas(RestauraTabelas(tabelas, [](const QString&, double) {}));
}

/// "envia" makes a branch's package of this computer's own data, and "recebe" merges it.
TPalavras Troca(const TPalavras& p) {
    const TEscopo escopo{"MATRIZ", {2000, 1, 1}, {2099, 12, 31}};
    // Both directions use this one path, so "recebe" reads what "envia" left there.
    const QString zip = CaminhoPrograma("pacote.zip");
    if (p[0] == "envia") return Empacota(zip, escopo, EnviosDaFilial(escopo), {}), TPalavras();
    TBancoDeCaptura captura;
    const QStringList falhas = IncorporaPacoteDaFilial(captura, zip, escopo, DataServidor()).Falhas;
    if (!falhas.isEmpty()) throw Erro(falhas[0]);
    return {};
}

/// No file grows beyond that many bytes; with no number, any may again.
TPalavras LimitaArquivos(const TPalavras& p) {
    // The signal's default action would end the process. Ignored, it lets the write fail with an
    // error that the program can handle, much as on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limite{};
    getrlimit(RLIMIT_FSIZE, &limite);
    // Only the soft limit moves. The hard one stays as it was, so a process without privileges can
    // raise the limit again.
    limite.rlim_cur = p.isEmpty() ? limite.rlim_max : p[0].toULongLong();
    setrlimit(RLIMIT_FSIZE, &limite);
    return {};
}

// The words are the victim's number, the step's pattern, how many steps past it, and the delay in
// microseconds, in the order in which `Derruba` sends them.
TPalavras Arma(const TPalavras& p) {
    ArmaQueda({static_cast<TVitima>(p[0].toInt()), p[1], p[2].toInt(), p[3].toInt()});
    return {};
}

/// A shell command for just before the step.
TPalavras Corta(const TPalavras& p) {
    // A tab inside the command would split it, since tabs part the words of an order.
    ArmaQueda({.Passo = p[0], .Adiante = p[1].toInt(), .Comando = p[2]});
    return {};
}

// The names must match those that the tests send: `at` throws `std::out_of_range` for any other,
// and the loop catches only `TErro`. "desarma" answers without words when no kill took place,
// which `Derruba` reads as a step that never came.
const std::map<QString, std::function<TPalavras(const TPalavras&)>> Ordens = {
    {"instala", Instala},
    {"abre", Abre},
    {"entra", Entra},
    {"funda", Funda},
    {"repoe", Repoe},
    {"retorno", Retorno},
    {"lote", Lote},
    {"recibo", Recibo},
    {"distribui", Distribui},
    {"acordo", Acordo},
    {"numera", Numera},
    {"remessa", Remessa},
    {"fatura", Fatura},
    {"rateia", Rateia},
    {"parcela", Parcela},
    {"arquivo", Arquivo},
    {"prepara", Prepara},
    {"expediente", Expediente},
    {"supervisor", Supervisor},
    {"cliente", ClienteSemServidor},
    {"le", LeSemServidor},
    {"backup", Backup},
    {"restaura", Restaura},
    {"troca", Troca},
    {"limita", LimitaArquivos},
    {"arma", Arma},
    {"corta", Corta},
    {"desarma", [](const TPalavras&) { return TPalavras(DesarmaQueda(), "caiu"); }},
    {"atrasa", [](const TPalavras&) { return AtrasaPassos(), TPalavras(); }},
    {"relogio", [](const TPalavras&) { return TTcTempo::TmRelogioTimer(), TPalavras(); }},
};

}  // namespace

int AtendeOrdens(const QString& pasta) {
    // Comes before any order, since the handlers build their paths from this folder.
    DefinePastaPrograma(pasta);
    // Lives as long as the loop, so the windows tolerated here are tolerated during every order.
    TRobo robo;
    robo.Tolera("primeiro acesso").Tolera("desligado de maneira incorreta");
    robo.Tolera(FalhaDoLog);
    // Ends when the other side closes the input.
    for (std::string linha; std::getline(std::cin, linha);) {
        // `split` keeps empty words, so an empty step pattern still holds its place among the
        // words of "arma".
        const TPalavras ordem = ParaQt(linha).split('\t');
        TPalavras resposta;
        try {
            resposta = TPalavras{"=ok"} + Ordens.at(ordem[0])(ordem.mid(1));
        } catch (const TErro& erro) {
            // `simplified` turns line breaks and tabs into single spaces, so that a message stays
            // one word on one line.
            resposta = {"=erro", ParaQt(erro.what()).simplified()};
        }
        // `endl` flushes; without it the answer could sit in the buffer while the other side waits
        // for it.
        std::cout << resposta.join('\t').toStdString() << std::endl;
    }
    // Destroys the menu while the `ambiente` in `main` still exists, which would be gone by the
    // time static objects are destroyed.
    menu.reset();
    return EXIT_SUCCESS;
}

}  // namespace torvic
