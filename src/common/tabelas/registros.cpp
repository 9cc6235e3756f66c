/*
 * Copies rows from a dataset into a table by column name, and adds up a field over a dataset.
 * `DuplicaRegistro` reads the target's columns once; then, for each chosen row, `ValoresDe` picks
 * the values, the fixed ones are laid over them and `Insere` writes the result. Column names are
 * lowered on both sides, so that they meet as keys of the same maps.
 */
#include "common/tabelas/registros.h"

#include <optional>

#include "common/numeracao/codigos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/relogio.h"
#include "db/segredos.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using TValores = QMap<QString, TValor>;

QStringList NomesDasColunas(TConexao& conexao, const QString& tabela) {
    QStringList nomes;
    for (const TColunaDaTabela& coluna : ColunasDaTabela(conexao, tabela)) nomes << coluna.Nome.toLower();
    return nomes;
}

// With the keys everything passes, even empty values, so that test comes first. A clone drops its
// empty values, and the new row then has the table's defaults in those columns.
bool Copiada(const QString& coluna, const TValor& valor, TModoCopia modo) {
    if (modo == TModoCopia::TodosComChaves) return true;
    if (coluna == "id_pessoa") return false;
    if (modo == TModoCopia::Clone) return coluna != "recno" && coluna != "logomarca" && !valor.Vazio();
    return coluna != "recno" && coluna != "idc_perfil";
}

TValores ValoresDe(const TDataset& origem, int linha, TModoCopia modo) {
    TValores valores;
    for (const TCampo* campo : origem.Campos()) {
        const QString coluna = campo->Nome().toLower();
        const TValor valor = origem.Registro(linha)[*campo];
        if (Copiada(coluna, valor, modo)) valores[coluna] = valor;
    }
    return valores;
}

void Insere(TConexao& conexao, const QString& tabela, const QStringList& colunas, const TValores& valores) {
    std::vector<TSql> nomes, literais;
    for (const QString& coluna : colunas) {
        // Going by the target's columns drops without notice whatever the source or `trocas` has
        // beyond them.
        if (!valores.contains(coluna)) continue;
        const TValor valor = valores[coluna];
        nomes.push_back(Identificador(coluna));
        literais.push_back(ColunaSecreta(tabela, coluna) ? TSql{"?", Selado(valor.Texto())} : TSql{"?", valor});
    }
    GravaSql(
        {"insert into ? (?) values (?)", Identificador(tabela), TSql::Junta(nomes, ","), TSql::Junta(literais, ",")},
        conexao);
}

}  // namespace

TMoeda SomaCampoDataset(const TDataset& dados, const QString& campo,
                        const std::function<bool(const TRegistro&)>& filtro, bool comProgresso) {
    std::optional<TTrabalhoLongo> trabalho;
    if (comProgresso) trabalho.emplace("Somando");
    // Looked up once, before the loop, rather than by name for each row.
    const TCampo& somado = dados[campo];
    TMoeda soma;
    for (const TRegistro& linha : dados) {
        if (!filtro || filtro(linha)) soma += linha[somado].Moeda();
        if (trabalho) trabalho->Avanca(linha.Linha(), dados.Total());
    }
    return soma;
}

int IndiceTexto(const QString& texto, const QStringList& lista) {
    // In {"A", "", "B"} the text "a" gives 0 but "b" gives -1, since the blank entry ends the
    // search.
    for (int i = 0; i < lista.size() && !lista[i].isEmpty(); ++i)
        if (Iguais(lista[i], texto)) return i;
    return -1;
}

QStringList CamposComuns(const QString& tabelaDestino, const QString& tabelaOrigem, TConexao& conexaoDestino,
                         TConexao& conexaoOrigem) {
    const QStringList doDestino = NomesDasColunas(conexaoDestino, tabelaDestino);
    QStringList comuns = NomesDasColunas(conexaoOrigem, tabelaOrigem);
    comuns.removeIf([&](const QString& coluna) { return coluna == "recno" || !doDestino.contains(coluna); });
    return comuns;
}

qint64 DuplicaRegistro(const TDataset& origem, TConexao& conexao, const QString& tabela, TModoCopia modo,
                       const TValores& trocas) {
    if (origem.Vazio()) return 0;
    const bool todos = modo == TModoCopia::Todos || modo == TModoCopia::TodosComChaves;
    const QStringList colunas = NomesDasColunas(conexao, tabela);

    TTransacao transacao(conexao);
    TValores fixos;
    // The id is drawn inside the transaction that inserts the row, so the transaction has to be
    // open by now.
    if (modo == TModoCopia::Clone && Iguais(tabela, "cliente")) {
        fixos = {{"id_cliente", ProximoId(transacao, "cliente", "id_cliente")},
                 {"fantasia", "CLONE ALTERE AQUI O NOME FANTASIA"},
                 {"clientedesde", DataServidor()}};
    }
    // Entered after the clone's own values, so the caller's win where both name a column.
    for (auto troca = trocas.begin(); troca != trocas.end(); ++troca) fixos[troca.key().toLower()] = troca.value();

    // With the cursor on row 4 a single copy runs from 4 to below 5; a copy of all of 10 rows runs
    // from 0 to below 10.
    const int fim = todos ? origem.Total() : origem.Posicao() + 1;
    for (int linha = todos ? 0 : origem.Posicao(); linha < fim; ++linha) {
        TValores valores = ValoresDe(origem, linha, modo);
        // This overwrites what the row brought, and also fills columns that `Copiada` held back.
        // Every row copied gets the same fixed values.
        valores.insert(fixos);
        Insere(conexao, tabela, colunas, valores);
    }
    // Read before the commit, while the insert is still the last statement on this connection.
    const qint64 recno = conexao.UltimoId();
    transacao.Confirma();
    return recno;
}

}  // namespace torvic
