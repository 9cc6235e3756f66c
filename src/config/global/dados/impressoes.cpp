/*
 * Reads and writes the texts that list prints or conversions one entry a line, each entry led by
 * its movement in brackets. Stored texts are split into lists first, and the movement functions
 * then filter or replace entries by comparing that bracketed prefix without regard to case.
 */
#include "config/global/dados/impressoes.h"

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {

const QStringList& TotalImpressao() {
    // The resource is read on the first call, and later calls return the same list.
    static const QStringList total = LinhasDaColuna(LeArquivo(":/config/global/tipos_impressao.txt"));
    return total;
}

const QStringList& TotalConversao() {
    static const QStringList total = LinhasDaColuna(LeArquivo(":/config/global/tipos_conversao.txt"));
    return total;
}

QStringList LinhasDaColuna(const QString& texto) {
    QStringList linhas;
    for (const QString& linha : texto.split('\n')) {
        if (!linha.trimmed().isEmpty()) linhas << linha.trimmed();
    }
    return linhas;
}

QString ColunaDeLinhas(const QStringList& linhas) {
    return linhas.isEmpty() ? QString() : linhas.join("\r\n") + "\r\n";
}

QStringList NomesDoMovimento(const QStringList& entradas, const QString& movimento) {
    QStringList nomes;
    for (const QString& entrada : entradas) {
        // "[Venda] Recibo" matches the movement "venda", and what follows the first "]" gives
        // "Recibo".
        if (movimento.isEmpty() || entrada.startsWith('[' + movimento + ']', Qt::CaseInsensitive))
            nomes << entrada.section(']', 1).trimmed();
    }
    // Without a movement, a name that stands under two movements would otherwise come twice.
    nomes.removeDuplicates();
    return nomes;
}

QStringList EntradasAtivas(const QString& guardado, const QStringList& total) {
    const QStringList linhas = LinhasDaColuna(guardado);
    return linhas.isEmpty() ? total : linhas;
}

QStringList TrocaNomesDoMovimento(QStringList entradas, const QString& movimento, const QStringList& nomes) {
    const QString prefixo = '[' + movimento + ']';
    entradas.removeIf([&](const QString& entrada) { return entrada.startsWith(prefixo, Qt::CaseInsensitive); });
    for (const QString& nome : nomes) entradas << prefixo + ' ' + nome;
    return entradas;
}

QString NomeDeFormulario(const QString& digitado) {
    const QString nome = digitado.trimmed().toLower();
    if (!NomeSimples(nome) || nome.contains("..") || nome.startsWith('.')) return {};
    // The cut is at the first dot, so "a.b.rtf" gives "a.fr3", while "a.b.fr3" is kept whole.
    return nome.endsWith(".fr3") ? nome : nome.section('.', 0, 0) + ".fr3";
}

}  // namespace torvic
