#include "maintenance/backup/restauracao.h"

#include <QFileInfo>

#include "common/clientes/referencias.h"
#include "common/numeracao/series.h"
#include "common/pessoal/referencias.h"
#include "common/sessao/senha_mestra.h"
#include "common/titulos/bordero.h"
#include "common/titulos/fatos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/instalacao/marca.h"
#include "db/instalacao/servidor_local.h"
#include "db/schema/carimbo.h"
#include "db/schema/catalogo.h"
#include "db/schema/formas.h"
#include "db/schema/maquina.h"
#include "maintenance/backup/copia.h"
#include "maintenance/integridade/indexacao.h"
#include "maintenance/myisam/montagem.h"
#include "maintenance/troca/titulos/boletos.h"
#include "platform/sql/disco_cheio.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

bool FicaEmMyIsam(const QString& tabela) {
    const TTabelaCatalogo* declarada = DeclaracaoDeQualquerEstacao(tabela);
    return Iguais(Variaveis.MotorTabela, "MyISAM") || (declarada && declarada->MyIsam);
}

bool Volta(const std::vector<TTabelaARestaurar>& tabelas, const QString& tabela) {
    return std::ranges::find(tabelas, tabela, &TTabelaARestaurar::Tabela) != tabelas.end();
}

/// A table that is missing, damaged or older than the column has nothing to adjust. It may be what the restore is to
/// mend.
void SeLegivel(const std::function<void()>& ajuste) {
    try {
        ajuste();
    } catch (const TErroSql& erro) {
        using enum TFalhaSql;
        if (erro.Falha() == Conexao || erro.Falha() == Bloqueio || DiscoCheio(erro)) throw;
    }
}

void AjustaConfiguracao(TConexao& conexao, const TSql& configuracao, const TSql& mudanca) {
    SeLegivel([&] { conexao.Executa({"update ? set ?", configuracao, mudanca}); });
}

/// Done before the swap, so that old tables never stand under a stamp that calls them current, however the run ends.
void PedeEstruturacao(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    const TSql semVersao{"?=''", Identificador(Variaveis.NomeVariavelVersaoConfig)};
    for (const TTabelaARestaurar& item : tabelas) {
        if (item.Tabela.startsWith("configgrl"))
            AjustaConfiguracao(provisorio.Conexao(), provisorio.Tabela(item.Tabela), semVersao);
    }
    AjustaConfiguracao(provisorio.Conexao(), Identificador(Variaveis.NomeConfigGrl()), semVersao);
    // By this stamp a workstation that is opened before the server's program knows that the tables are not ready.
    AjustaConfiguracao(provisorio.Conexao(), "configversao", {"?=''", Identificador(ColunaDaEstrutura)});
    QFile::remove(CaminhoMarcaVersao());
}

/// With an older stamp the clock would at once write the restored data over today's backup.
void MantemUltimoBackup(TBancoProvisorio& provisorio) {
    const QString tabela = Variaveis.NomeConfigGrl();
    AjustaConfiguracao(provisorio.Conexao(), provisorio.Tabela(tabela),
                       {"ultimobackup=(select max(ultimobackup) from ?)", Identificador(tabela)});
}

/// A backup from before the firm changed the master password, or turned it off, must not bring the old one back.
/// One that nobody here has set yet, as on a new computer, gives way to the backup's.
void MantemSenhaMestra(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    const QString tabela = "senhamestra";
    if (!Volta(tabelas, tabela)) return;
    SeLegivel([&] {
        if (!ListaTabelas(provisorio.Conexao()).contains(tabela) || SenhaMestraDeFabrica()) return;
        provisorio.Conexao().Executa({"replace into ? (recno,senha) select recno,senha from ?",
                                      provisorio.Tabela(tabela), Identificador(tabela)});
    });
}

/// Clients who came after the backup may have documents on the FTP server. Nobody else may get their ids, which name
/// the folders there.
void AnotaIdsDeClientes(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    if (!Volta(tabelas, "cliente")) return;
    AjustaConfiguracao(provisorio.Conexao(), "contador",
                       "maioridcliente=greatest(coalesce(maioridcliente,0),coalesce((select max(id_cliente) from "
                       "cliente),0))");
}

/// Numbers only go up. Those given since the backup are still out: on slips at the bank, on agreements and documents of
/// clients, at the other end of an exchange. Given again, they would have somebody's payment settle what another owes.
void MantemNumeracao(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    struct TNumeracao {
        QString Tabela;
        QStringList Colunas;
        TSql MesmaLinha = "true";
    };
    const TNumeracao todas[] = {{"contador", ColunasDosContadores(false) << "maioridcliente"},
                                {"empresa", ColunasDosContadores(true)},
                                // An account that got its bank since the backup has to be given it again. The backup
                                // may be of another collation.
                                {"conta",
                                 {"nossonumero", "numerolote"},
                                 "(coalesce(volta.nomebanco,'')='' or binary aqui.nomebanco=volta.nomebanco)"}};
    for (const auto& [tabela, colunas, mesmaLinha] : todas) {
        if (!Volta(tabelas, tabela)) continue;
        // One at a time: an older backup may lack some.
        for (const QString& coluna : colunas) {
            const TSql volta = Identificador("volta." + coluna), aqui = Identificador("aqui." + coluna);
            AjustaConfiguracao(provisorio.Conexao(),
                               {"? volta join ? aqui on aqui.recno=volta.recno and ?", provisorio.Tabela(tabela),
                                Identificador(tabela), mesmaLinha},
                               {"?=? where cast(coalesce(?,0) as unsigned)>cast(coalesce(?,0) as unsigned)", volta,
                                aqui, aqui, volta});
        }
    }
}

/// Adds to a table of the backup what was written into the present one since then. With its place, which no later row
/// gets: by it a second restore, of the right day after a wrong one, still tells it.
void MantemPosteriores(TBancoProvisorio& provisorio, const QString& tabela, const TSql& colunas, const TSql& quais) {
    TConexao& conexao = provisorio.Conexao();
    const TSql volta = provisorio.Tabela(tabela), aqui = Identificador(tabela);
    const qint64 noBackup = conexao.Valor({"select coalesce(max(recno),0) from ?", volta}).Inteiro();
    SeLegivel([&] {
        const qint64 seguinte = conexao.Valor({"select coalesce(max(recno),0)+1 from ?", aqui}).Inteiro();
        conexao.Executa({"insert into ? (recno,?) select recno,? from ? where recno>? and ?", volta, colunas, colunas,
                         aqui, noBackup, quais});
        conexao.Executa({"alter table ? auto_increment=?", volta, seguinte});
    });
}

/// The bank still has the slips that were issued since the backup. Their payments find the title, if it came back,
/// whoever gives it another slip is told of the former one, and no other title gets the number.
void MantemBoletos(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    if (!Volta(tabelas, "fatotitulo")) return;
    QStringList doBanco;
    for (const TFato fato : {TFato::Emissao, TFato::Remessa, TFato::BaixaDoBanco, TFato::Recusa})
        doBanco << LetraDe(fato);
    MantemPosteriores(provisorio, "fatotitulo", "id_titulo,fato,id_conta,numero,data,valor,documento",
                      {"fato in (?)", doBanco});
}

/// A column of the titles, and the tables and columns that register its names.
struct TNomesDosTitulos {
    QString Coluna;
    std::vector<std::pair<QString, QString>> Cadastros;
};

const std::vector<TNomesDosTitulos>& TodosOsNomes() {
    static const std::vector<TNomesDosTitulos> todos{{"cliente",
                                                      {{"cliente", "fantasia"},
                                                       {"clipot", "fantasia"},
                                                       {"fornec", "fantasia"},
                                                       {"revenda", "fantasia"},
                                                       {"vendedor", "nome"},
                                                       {"indica", "indicacao"}}},
                                                     {"empresa", {{"empresa", "descricao"}}},
                                                     {"clienteconta", {{"conta", "clienteconta"}}},
                                                     {"formapagamento", {{"formapag", "descricao"}}},
                                                     {"custoprincipal", {{"ccustop", "descricao"}}},
                                                     {"custosecundario", {{"ccustos", "descricao"}}},
                                                     {"operador", {{"vendedor", "apelido"}}}};
    return todos;
}

/// Of a part of the data, what was renamed since the backup keeps its new name, by which the rest knows it.
std::vector<TNomesDosTitulos> NomesDeHoje(const std::vector<TTabelaARestaurar>& tabelas) {
    bool tudo = Volta(tabelas, "recpag");
    for (const TNomesDosTitulos& deUmaColuna : TodosOsNomes()) {
        for (const auto& cadastro : deUmaColuna.Cadastros) tudo = tudo && Volta(tabelas, cadastro.first);
    }
    return tudo ? std::vector<TNomesDosTitulos>() : TodosOsNomes();
}

void MantemNomes(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    for (const auto& [coluna, cadastros] : NomesDeHoje(tabelas)) {
        const TSql renomes{"from renome where coalesce(campo,'cliente')=? and binary antigo<>binary novo", coluna};
        for (const auto& [cadastro, nome] : cadastros) {
            if (!Volta(tabelas, cadastro)) continue;
            const TSql volta = Identificador("volta." + nome), aqui = Identificador("aqui." + nome);
            // After a restore of another day the same place may be somebody else's.
            AjustaConfiguracao(
                provisorio.Conexao(),
                {"? volta join ? aqui using (recno)", provisorio.Tabela(cadastro), Identificador(cadastro)},
                {"?=? where binary ? in (select binary antigo ?) and binary ? in (select binary novo ?)", volta, aqui,
                 volta, renomes, aqui, renomes});
        }
    }
}

void MantemRenomes(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    if (!Volta(tabelas, "renome")) return;
    const std::vector<TNomesDosTitulos> deHoje = NomesDeHoje(tabelas);
    if (deHoje.empty()) return;
    QStringList colunas{IdentidadeDaForma};
    for (const TNomesDosTitulos& nomes : deHoje) colunas << nomes.Coluna;
    MantemPosteriores(provisorio, "renome", "campo,antigo,novo,momento", {"coalesce(campo,'cliente') in (?)", colunas});
    AjustaConfiguracao(provisorio.Conexao(),
                       {"? volta join renome aqui using (recno,campo,antigo)", provisorio.Tabela("renome")},
                       {"volta.novo=aqui.novo where campo=?", IdentidadeDaForma});
}

/// The server moves no table that a defect of the disk has destroyed: it can only be dropped.
void ApagaPerdidas(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    for (const TTabelaARestaurar& item : tabelas) {
        const TSql tabela = Identificador(item.Tabela);
        try {
            provisorio.Conexao().Consulta({"select 1 from ? limit 0", tabela});
        } catch (const TErroSql& erro) {
            constexpr unsigned SemArquivo = 1030, Danificada = 1877;
            if (DiscoCheio(erro) || (erro.Numero() != SemArquivo && erro.Numero() != Danificada)) continue;
            provisorio.Conexao().Executa({"drop table ?", tabela});
        }
    }
}

/// The tables replaced go to the staging database, and are dropped with it.
void Troca(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    ApagaPerdidas(provisorio, tabelas);
    const QStringList existentes = ListaTabelas(provisorio.Conexao());
    std::vector<TSql> trocas;
    for (const TTabelaARestaurar& item : tabelas) {
        const TSql real = Identificador(item.Tabela);
        if (existentes.contains(item.Tabela))
            trocas.push_back({"? to ?", real, provisorio.Tabela("antiga_" + item.Tabela)});
        trocas.push_back({"? to ?", provisorio.Tabela(item.Tabela), real});
    }
    try {
        // Straight to the connection: this one must never be cancelled, since its outcome would be in doubt.
        provisorio.Conexao().Executa({"rename table ?", trocas});
    } catch (const TErroSql& erro) {
        if (erro.Falha() != TFalhaSql::Bloqueio) throw;
        throw Erro("Outra estação está usando os arquivos. Todos os usuários têm que sair do sistema.");
    }
}

/// Where the names that titles have in a column stand under another heading, such as a client's in his contacts.
std::vector<TReferencia> ForaDosTitulos(const QString& coluna) {
    if (coluna == "operador") return ReferenciasAoApelido();
    if (coluna == "empresa") return {{"visiemp", "descricao"}, {"conta", "empresaavalista"}};
    if (coluna == "custoprincipal")
        return {{"fornec", "ccustop"}, {"prisec", "principal"}, {"rateio", "principalratiar"}};
    if (coluna == "custosecundario") {
        return {
            {"fornec", "ccustos"}, {"prisec", "secundario"}, {"rateio", "secundario"}, {"rateio", "secundarioratiar"}};
    }
    if (coluna != "cliente") return {};
    return ReferenciasAoCliente({}) + ReferenciasDosContatos() + ReferenciasAoVendedor({});
}

/// What comes back without the registries, such as the titles, names clients, accounts and the like as they were called
/// then. So does what comes back with registries that kept their present names.
void DaNomesDeHoje(const std::vector<TTabelaARestaurar>& tabelas) {
    for (const auto& [coluna, cadastros] : NomesDeHoje(tabelas)) {
        std::vector<TSql> registrados;
        for (const auto& [cadastro, nome] : cadastros)
            registrados.push_back({"select ? nome from ?", Identificador(nome), Identificador(cadastro)});
        std::vector<TReferencia> referencias;
        SePuder([&] { referencias = ForaDosTitulos(coluna); });
        std::erase_if(referencias, [&](const TReferencia& uma) { return !Volta(tabelas, uma.Tabela); });
        for (const TTabelaARestaurar& item : tabelas) referencias.push_back({item.Tabela, coluna});
        for (const TReferencia& uma : referencias) {
            SePuder([&] {
                if (ColunaExiste(TcDb->Rede, uma.Tabela, uma.Coluna))
                    AtualizaNomes(uma.Tabela, uma.Coluna, TSql::Junta(registrados, " union all "), "true", coluna);
            });
        }
        // There a client's name has another after it.
        if (coluna == "cliente" && (Volta(tabelas, "bordero") || Volta(tabelas, "cliente")))
            SePuder([] { AcompanhaNomesNoBordero(); });
    }
}

/// A former name may be somebody else's by now, such as a new client's. Whose it was the titles tell that were here
/// before the restore, too, if those of a company all have one new name.
void SegueTitulosDeAntes(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas) {
    for (const auto& nomes : NomesDeHoje(tabelas)) {
        const TSql nome = Identificador(nomes.Coluna);
        for (const QString tabela : {"recpag", "hstconta"}) {
            if (!Volta(tabelas, tabela)) continue;
            SePuder([&] {
                GravaSql(
                    {"update ? t join (select volta.? antigo,volta.empresa,min(aqui.?) novo from ? volta join ? aqui "
                     "using (id_titulo) group by volta.?,volta.empresa having min(aqui.?)=max(aqui.?)) n on "
                     "n.antigo=t.? and n.empresa<=>t.empresa set t.?=n.novo where n.novo<>n.antigo and "
                     "(n.antigo,n.novo) in (select antigo,novo from renome where coalesce(campo,'cliente')=?)",
                     Identificador(tabela), nome, nome, Identificador(tabela), provisorio.Tabela("antiga_" + tabela),
                     nome, nome, nome, nome, nome, nomes.Coluna});
            });
        }
    }
}

/// Its share of the work: the size of its archive, plus what even an empty table costs.
double Peso(const TTabelaARestaurar& item) {
    return 10'000.0 + QFileInfo(item.Zips.value(0)).size();
}

/// Returns the tables that were refused.
std::vector<TFalhaDeTabela> MontaTodas(TBancoProvisorio& provisorio, const std::vector<TTabelaARestaurar>& tabelas,
                                       const TAndamentoTabela& andamento) {
    double total = 0;
    double feito = 0;
    for (const TTabelaARestaurar& item : tabelas) total += Peso(item);

    std::vector<TFalhaDeTabela> recusadas;
    for (const TTabelaARestaurar& item : tabelas) {
        andamento(item.Tabela, feito / total);
        feito += Peso(item);
        try {
            // After a refusal the rest are only checked, so that all the bad archives are named at once.
            if (!recusadas.empty() || FicaEmMyIsam(item.Tabela)) {
                MontaTabelas(provisorio, item.Zips, {item.Tabela});
            } else {
                MontaEConverte(provisorio, item.Zips, item.Tabela, Variaveis.MotorTabela);
            }
        } catch (const TArquivoRecusado& erro) {
            recusadas.push_back({item.Tabela, erro.what()});
        }
    }
    return recusadas;
}

}  // namespace

void ExigeUmaSoCopia() {
    // The start takes its first lists while another copy may wait for it.
    if (Variaveis.UsuarioAtivo.isEmpty() || !OutraCopiaAberta()) return;
    throw Erro("O programa está aberto também em outra janela deste computador. Feche-a antes de restaurar.");
}

std::vector<TFalhaDeTabela> RestauraTabelas(const std::vector<TTabelaARestaurar>& tabelas,
                                            const TAndamentoTabela& andamento) {
    const TTrava sozinha(TcDb->Local, TravaDoBackup, 0);
    TBancoProvisorio provisorio(TcDb->Local.Parametros);
    const std::vector<TFalhaDeTabela> recusadas = MontaTodas(provisorio, tabelas, andamento);
    provisorio.ExigeCondicoes();
    if (recusadas.empty()) {
        // It may have been opened since: the archives take minutes.
        ExigeUmaSoCopia();
        PedeEstruturacao(provisorio, tabelas);
        MantemUltimoBackup(provisorio);
        MantemSenhaMestra(provisorio, tabelas);
        AnotaIdsDeClientes(provisorio, tabelas);
        MantemNumeracao(provisorio, tabelas);
        MantemBoletos(provisorio, tabelas);
        MantemRenomes(provisorio, tabelas);
        MantemNomes(provisorio, tabelas);
        const TTrabalhoLongo::TSemCancelar inteiro;
        // Before the swap, which takes seconds: a save that waited for it would go to the restored tables.
        // Without the new mark the workstations that are open would not notice, so then there is no swap.
        RemarcaBanco(provisorio.Conexao());
        Troca(provisorio, tabelas);
        SegueTitulosDeAntes(provisorio, tabelas);
        DaNomesDeHoje(tabelas);
        if (Volta(tabelas, "recpag") && !Volta(tabelas, "fatotitulo")) SePuder(EnvelheceBoletosRestaurados);
    }
    return recusadas;
}

}  // namespace torvic
