/*
 * Reads and stores the yes/no switches of the firm and of the workstation.
 * `MontaMemoConfigDireito` loads the names that are on into two sets. `ConfigLocal` and some of
 * the firm's switches answer from these, while the others are queried each time. A store goes to
 * the table first and then to the set, so both kinds of reader see it.
 */
#include "common/chaves/interruptores.h"

#include "common/chaves/definicoes.h"
#include "common/chaves/sincronia.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

bool Ligado(const QSet<QString>& ligados, const TDefinicoes& definicoes, const QString& nome) {
    // The sets hold lower-case names only, so a lookup must be lowered as well. A name that is
    // absent counts as off.
    if (ligados.contains(nome.toLower())) return true;
    ConfereChave(definicoes, nome);
    return false;
}

bool LidoNaEntrada(const QString& nome) {
    // The list is read once and kept until the program ends.
    static const QStringList nomes = QString(LeArquivo(":/common/chaves/lidos_na_entrada.txt")).split('\n');
    return nomes.contains(nome, Qt::CaseInsensitive);
}

QSet<QString> Ligados(TConexao& conexao, const QString& tabela) {
    QSet<QString> nomes;
    for (const TLinha& linha : LeSql({"select nome from ? where status='T'", Identificador(tabela)}, conexao))
        nomes.insert(linha[0].Texto().toLower());
    return nomes;
}

void Grava(TConexao& conexao, const QString& tabela, void (*sincroniza)(), const QString& nome, bool ligada) {
    const TSql gravacao{"update ? set status=? where nome=?", Identificador(tabela), ligada ? "T" : "F", nome};
    // No row changed is taken to mean that the switch has no row yet. The sync adds it in its
    // defined initial state, so the update has to run again to store the wanted one.
    if (GravaSql(gravacao, conexao) > 0) return;
    sincroniza();
    GravaSql(gravacao, conexao);
}

void Anota(QSet<QString>& ligados, const QString& nome, bool ligada) {
    if (ligada) {
        ligados.insert(nome.toLower());
    } else {
        ligados.remove(nome.toLower());
    }
}

}  // namespace

bool ConfigAtiva(const QString& nome) {
    if (LidoNaEntrada(nome)) return Ligado(Variaveis.ListaConfigRede, ConfigBase(), nome);
    ConfereChave(ConfigBase(), nome);
    // Queried although the set holds the name too, so a change made at another workstation is seen
    // without a new login.
    return LeSql({"select status from cfblob where nome=?", nome}).Valor().Texto() == "T";
}

bool ConfigAtiva(const QString& nome, const QString& empresa) {
    if (empresa.isEmpty()) return ConfigAtiva(nome);
    // Here `nome` is a column of `empresa`, not a key of the definitions, so `ConfereChave` is not
    // called.
    return LeSql({"select ? from empresa where descricao=?", Identificador(nome), empresa}).Valor().Texto() == "T";
}

bool ConfigLocal(const QString& nome) {
    return Ligado(Variaveis.ListaConfigLocal, ConfigBaseLocal(), nome);
}

void MontaMemoConfigDireito() {
    // The sets are replaced, not added to, so a switch turned off since the last load disappears
    // from them.
    Variaveis.ListaConfigRede = Ligados(TcDb->Rede, "cfblob");
    Variaveis.ListaConfigLocal = Ligados(TcDb->Local, Variaveis.NomeCfGrlBlob());
}

void GravaConfigAtiva(const QString& nome, bool ligada) {
    ConfereChave(ConfigBase(), nome);
    Grava(TcDb->Rede, "cfblob", AtualizaCfBlob, nome, ligada);
    // Runs only when the store did not throw, so the set does not get ahead of the table.
    Anota(Variaveis.ListaConfigRede, nome, ligada);
}

void GravaConfigLocal(const QString& nome, bool ligada) {
    ConfereChave(ConfigBaseLocal(), nome);
    Grava(TcDb->Local, Variaveis.NomeCfGrlBlob(), AtualizaCfGrlBlob, nome, ligada);
    Anota(Variaveis.ListaConfigLocal, nome, ligada);
}

}  // namespace torvic
