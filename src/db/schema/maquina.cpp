/*
 * Readies the databases when the program starts, and settles which workstation this is.
 * `IniciaEsquema` sets the order: the log, the station's code, the tables the start needs, then
 * the clearing of temporary ones. The code, a letter and a digit in `Variaveis.CodigoMaquina`,
 * ends the names of the station's own tables, so it must be known before they are named. The rest
 * repairs the settings, finds the entry behind a station's table, and drops a station's tables.
 */
#include "db/schema/maquina.h"

#include <QRegularExpression>

#include "core/estado/variaveis.h"
#include "db/acesso/reacoes.h"
#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/log.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "platform/sql/defeito.h"
#include "platform/sql/transacao.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr auto CodigoPadrao = "a0";

void ApagaTabela(TConexao& conexao, const QString& nome) {
    conexao.Executa({"drop table if exists ?", Identificador(nome)});
}

void DeclaraSeFalta(const QString& tabela, const QString& aviso) {
    if (TabelaExiste(TcDb->Local, tabela)) return;
    const TTrabalhoLongo trabalho(aviso, TTrabalhoLongo::Inteiro);
    DeclaraTabela(tabela, &TcDb->Local);
}

/// The settings are MyISAM and written at every start, so a power cut can damage them; and the windows that could mend
/// or restore them lie beyond the start.
void ReparaConfiguracao() {
    TConexao& local = TcDb->Local;
    const QString nome = Variaveis.NomeConfigGrl();
    if (!TabelaExiste(local, nome)) return;
    const TSql tabela = Identificador(nome);
    // Checks the table anew at each call; an empty answer means that no defect was found.
    const auto defeito = [&] { return DefeitoEm(local.Consulta({"check table ?", tabela})); };
    if (const QString achado = defeito(); !achado.isEmpty()) {
        local.Executa({"repair table ?", tabela});
        // This makes a new index file, for one whose header is gone.
        const TSql pelaDefinicao{"repair table ? use_frm", tabela};
        // Goes on to the definition only if the plain repair left a defect. What remains after
        // both is reported to the user along with the statement.
        if (!defeito().isEmpty()) local.Executa(pelaDefinicao);
        if (const QString resto = defeito(); !resto.isEmpty())
            RelataArquivoCorrompido(nome, pelaDefinicao.Texto() + '\n' + resto);
        GravaLog("Reparar Arquivo", "A tabela " + nome + " estava danificada e foi reparada: " + achado);
    }
    // A repair can leave the table without rows. Declaring it again gives the steps for an empty
    // table their chance.
    if (!local.Existe(nome)) DeclaraTabela(nome, &local);
}

}  // namespace

void IniciaEsquema() {
    CriaTabelaLog();
    DefineMaquina();
    DeclaraSeFalta("configversao", "Criando config versão");
    // A network database that is only now being set up knows no workstation yet.
    if (!TabelaExiste(TcDb->Rede, "configversao")) DefineCodigoMaquina(CodigoPadrao);
    GaranteTabela("maquinarede");
    GravaLog("Iniciando Sistemas", "Iniciando Sistemas");
    ApagaTabelasTmp();
    CriaConfiguracao();
}

bool CodigoMaquinaValido(const QString& codigo) {
    // `\z` refuses a line break at the end, which `$` would let through. "a0" and "B7" pass, "a10"
    // does not.
    static const QRegularExpression padrao(R"(\A[A-Za-z][0-9]\z)");
    return padrao.match(codigo).hasMatch();
}

// A blank code becomes "a0". An invalid one returns false and leaves the present code standing.
bool DefineCodigoMaquina(const QString& codigo) {
    const QString novo = codigo.trimmed().isEmpty() ? CodigoPadrao : codigo.trimmed();
    if (!CodigoMaquinaValido(novo)) return false;
    Variaveis.CodigoMaquina = novo.toLower();
    return true;
}

QString TabelaDaMaquina(const QString& base) {
    return base + Variaveis.CodigoMaquina;
}

// The whole name comes first, so that a table whose own name ends in a letter and a digit is found
// as itself. Failing that, "xyzb3" is looked up as "xyz". Null when neither is declared.
const TTabelaCatalogo* DeclaracaoDeQualquerEstacao(const QString& tabela) {
    const TTabelaCatalogo* declarada = Catalogo().Procura(tabela);
    return declarada || !CodigoMaquinaValido(tabela.right(2)) ? declarada : Catalogo().Procura(tabela.chopped(2));
}

void DefineMaquina() {
    TConexao& local = TcDb->Local;
    GaranteTabela("maq");
    if (const TResultado gravado = local.Consulta("select numero from maq order by recno limit 1"); !gravado.Vazio())
        DefineCodigoMaquina(gravado.Valor().Texto());
    ReparaConfiguracao();
    GaranteTabela("configgrl", "numerocaixa");
    const TSql configuracao = Identificador(Variaveis.NomeConfigGrl());
    // Read last, so the settings prevail: with "b3" in `maq` and "c1" in `numerocaixa`, the code
    // ends as "c1". Below, both tables get the result, so that they agree at the next start.
    DefineCodigoMaquina(local.Valor({"select numerocaixa from ? order by recno limit 1", configuracao}).Texto());
    {
        TTransacao transacao(local);
        local.Executa("delete from maq");
        local.Executa({"insert into maq (numero) values (?)", Variaveis.CodigoMaquina});
        local.Executa({"update ? set numerocaixa=?", configuracao, Variaveis.CodigoMaquina});
        transacao.Confirma();
    }
    // Must stay after the block, since `ExecutaEntrada` refuses to declare a table while a
    // transaction is open.
    CriaConfiguracao();
}

void CriaConfiguracao() {
    GaranteTabela("usuario", "logoff");
    ReparaConfiguracao();
    DeclaraSeFalta(Variaveis.NomeConfigGrl(), "Criando configuração...");
    GaranteTabela("cfgrlblob");
    MontaNomesTabelasMaquina();
}

void MontaNomesTabelasMaquina() {
    Variaveis.CodigoMaquina = Variaveis.CodigoMaquina.toLower();
    const QString copia = TabelaDaMaquina("grademovimento");
    // `like` copies the structure without the rows, for example into `grademovimentoa0`. `if not
    // exists` covers another program that makes the copy after the test.
    if (!TabelaExiste(TcDb->Rede, copia) && TabelaExiste(TcDb->Rede, "grademovimento"))
        TcDb->Rede.Executa({"create table if not exists ? like grademovimento", Identificador(copia)});
}

void ApagaTabelasMaquina(const QString& codigo) {
    // An empty code would make the names below those of the shared tables, such as
    // `grademovimento` itself.
    if (!CodigoMaquinaValido(codigo)) throw TErro("Código de máquina inválido: " + codigo.toStdString());
    const QString sufixo = codigo.toLower();
    std::vector<std::pair<TLocalTabela, QString>> tabelas = {{TLocalTabela::Rede, "grademovimento" + sufixo}};
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        if (tabela.PorEstacao) tabelas.emplace_back(tabela.Local, tabela.NomeGravado(sufixo));
    }
    {
        TTrabalhoLongo trabalho("Apagando tabelas temporárias..", TTrabalhoLongo::Inteiro);
        for (int feitas = 0; const auto& [local, nome] : tabelas) {
            trabalho.Avanca(feitas++, std::ssize(tabelas));
            trabalho.Etapa("Apagando " + nome);
            ApagaTabela(TcDb->Conexao(local), nome);
        }
    }
    // The running program still needs its own settings and its copy of `grademovimento`, so they
    // are made again at once.
    if (sufixo == Variaveis.CodigoMaquina) CriaConfiguracao();
}

void ApagaTabelasTmp() {
    for (TConexao* conexao : {&TcDb->Tmp, &TcDb->Local}) {
        for (const QString& nome : ListaTabelas(*conexao, "tmp%")) {
            if (EhIdentificador(nome)) ApagaTabela(*conexao, nome);
        }
    }
}

}  // namespace torvic
