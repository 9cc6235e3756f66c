#include "maintenance/backup/catalogo_backup.h"

#include <QDir>
#include <QRegularExpression>

#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/log.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr int MesesDeLog = 31;

/// By an archiving, an agreement, or the end of an activity or a contact. The last four are deleted together: whoever
/// came back without his rows in `visiemp` would see every company.
constexpr const char* TrocamLinhas[] = {"recpag hstconta hstcobra bordero",
                                        "caixa caixahst",
                                        "venda vendadet movihst dethst saldohst",
                                        "os osdet oshst osdethst",
                                        "atendcli concluid andamat andamhs atendclianexo concluidanexo",
                                        "ocorreu ocorreuhst",
                                        "producao produtos matprima processo prodhst prodthst matphst prochst",
                                        "domingo segunda terca quarta quinta sexta sabado agnhst",
                                        "radiog radiogdt fotorad radioghst radiogdthst fotoradhst",
                                        "danfe danfehst",
                                        "cliente contat",
                                        "clipot clipotcontato",
                                        "fornec forneccontato fornecavaliacao",
                                        "vendedor vensenblob visiemp vendedoratividade vendedorrotina"};

struct TTabelaDoBackup {
    QString Descricao;
    bool DaEstacao = false;
};

QHash<QString, TTabelaDoBackup> LeCatalogo() {
    static const QRegularExpression formato(R"(\A([a-z0-9_]+(?:<estacao>|<mes>)?) +([RL])(?: +(.*))?\z)");
    QHash<QString, TTabelaDoBackup> catalogo;
    int numero = 0;
    for (const QString& linha : QString(LeArquivo(":/maintenance/backup/tabelas.txt")).split('\n')) {
        ++numero;
        if (linha.isEmpty() || linha.startsWith('#')) continue;
        const QRegularExpressionMatch campos = formato.match(linha);
        const QString nome = campos.captured(1);
        if (!campos.hasMatch() || catalogo.contains(nome))
            throw Erro(QString("tabelas.txt:%1: linha incorreta ou repetida").arg(numero));
        catalogo[nome] = {campos.captured(3).isEmpty() ? nome : campos.captured(3), campos.captured(2) == "L"};
    }
    return catalogo;
}

/// The name that the catalogue lists the table under, and what tells it from the others listed so.
std::pair<QString, QString> Familia(const QString& tabela) {
    for (int meses = 0; meses < MesesDeLog && tabela.startsWith("lg"); ++meses) {
        const TData mes = Variaveis.DataHoje.MaisMeses(-meses);
        if (tabela == NomeTabelaLog(mes)) return {"lg<mes>", FormataData("mm/yyyy", mes)};
    }
    const QString codigo = tabela.right(2);
    if (CodigoMaquinaValido(codigo)) return {tabela.chopped(2) + "<estacao>", codigo.toUpper()};
    return {};
}

/// One that cannot be read is not: the backup is to report it.
bool Vazia(const QString& tabela) {
    try {
        return !TcDb->Local.Existe(tabela);
    } catch (const TErroSql&) {
        return false;
    }
}

/// The catalogue's tables that wait for their first use. One of the basic pass is not among them: if it is missing it
/// was lost, and its earlier archive is all there is of it.
QStringList PorDeclarar(const QStringList& existentes) {
    if (Variaveis.TipoEstacao == TTipoEstacao::Estacao) return {};
    const std::vector<const TTabelaCatalogo*> basicas = Catalogo().Passagem("rede Básico");
    QStringList nomes;
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        const QString nome = tabela.NomeGravado();
        if (tabela.Local != TLocalTabela::Rede || tabela.Rascunho || existentes.contains(nome)) continue;
        if (std::ranges::count(basicas, &tabela) == 0 && !ItensDoCatalogo({nome}).empty()) nomes << nome;
    }
    return nomes;
}

}  // namespace

std::vector<TItemBackup> ItensDoCatalogo(const QStringList& nomes) {
    static const QHash<QString, TTabelaDoBackup> catalogo = LeCatalogo();
    QMap<QString, TItemBackup> ordenados;
    for (const QString& nome : nomes) {
        const auto [chave, sufixo] = catalogo.contains(nome) ? std::pair(nome, QString()) : Familia(nome);
        const auto linha = catalogo.find(chave);
        if (linha == catalogo.end() || !EhIdentificador(nome)) continue;
        if (Variaveis.TipoEstacao == TTipoEstacao::Estacao && !linha->DaEstacao) continue;
        // Months go by year first.
        ordenados[ParaBusca(linha->Descricao) + '\n' + sufixo.right(4) + nome] = {
            nome, (linha->Descricao + ' ' + sufixo).trimmed()};
    }
    return {ordenados.begin(), ordenados.end()};
}

std::vector<TItemBackup> ItensParaBackup() {
    Reconecta(TcDb->Local);
    std::vector<TItemBackup> itens = ItensDoCatalogo(ListaTabelas(TcDb->Local));
    std::erase_if(itens, [](const TItemBackup& item) { return Vazia(item.Tabela); });
    return itens;
}

QStringList TabelasDoBackupCompleto() {
    Reconecta(TcDb->Local);
    for (const QString& tabela : PorDeclarar(ListaTabelas(TcDb->Local))) {
        TTrabalhoLongo::Respira();
        const TTrabalhoLongo::TSemCancelar inteira;
        GaranteTabela(tabela);
    }
    return TabelasDe(ItensDoCatalogo(ListaTabelas(TcDb->Local)));
}

qsizetype TotalDoBackupCompleto() {
    const QStringList existentes = ListaTabelas(TcDb->Local);
    return std::ssize(ItensDoCatalogo(existentes + PorDeclarar(existentes)));
}

std::vector<TItemBackup> FaltamParaCompleto(const QStringList& noBackup) {
    if (Variaveis.TipoEstacao == TTipoEstacao::Estacao) return {};
    QStringList faltam;
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        const QString nome = tabela.NomeGravado();
        // An older backup has no log of this month.
        const bool deSempre = tabela.Local == TLocalTabela::Rede && !tabela.Rascunho && nome != NomeTabelaLog();
        if (deSempre && !noBackup.contains(nome)) faltam << nome;
    }
    std::vector<TItemBackup> itens = ItensDoCatalogo(faltam);
    if (std::ssize(itens) >= noBackup.size()) itens.clear();
    return itens;
}

QMap<QString, QString> ArquivosZip(const QString& pasta) {
    QMap<QString, QString> arquivos;
    // In this order, of names that differ only in case the last is the one in lower case, which a backup writes.
    for (const QDir& lugar : {QDir(pasta), QDir(pasta + PastaDosProntos)}) {
        if (lugar.path().endsWith(PastaDosProntos) && QFileInfo(lugar.path()).isSymLink()) continue;
        for (const QFileInfo& arquivo : lugar.entryInfoList({"*.zip"}, QDir::Files, QDir::Name))
            arquivos[arquivo.completeBaseName().toLower()] = arquivo.filePath();
    }
    return arquivos;
}

QStringList TabelasDe(const std::vector<TItemBackup>& itens) {
    QStringList tabelas;
    for (const TItemBackup& item : itens) tabelas << item.Tabela;
    return tabelas;
}

QStringList ComAsQueTrocamLinhas(const QStringList& tabelas) {
    QStringList todas = tabelas;
    for (const char* grupo : TrocamLinhas) {
        const QStringList juntas = QString(grupo).split(' ');
        if (std::ranges::any_of(juntas, [&](const QString& tabela) { return tabelas.contains(tabela); }))
            todas << juntas;
    }
    todas.removeDuplicates();
    return todas;
}

}  // namespace torvic
