/*
 * Turns the embedded text files into one catalogue, which is checked as a whole before anyone can
 * use it. The constructor parses the tables, indexes them by name and method, checks what their
 * steps refer to and then reads the passes. Both last stages look names up through `Procura`, so
 * the index must be complete by then. It holds positions in `tabelas_`, and the pointers handed
 * out lead into that vector too, so they last no longer than the catalogue.
 */
#include "db/schema/catalogo.h"

#include <QDir>
#include <QFile>

#include "core/estado/variaveis.h"
#include "db/schema/ganchos.h"
#include "db/schema/leitor_catalogo.h"

namespace torvic {
namespace {

TArquivoCatalogo LeRecurso(const QFileInfo& recurso) {
    QFile arquivo(recurso.filePath());
    if (!arquivo.open(QIODevice::ReadOnly)) FalhaNoCatalogo(recurso.fileName(), "arquivo ausente");
    return {recurso.fileName(), QString::fromUtf8(arquivo.readAll())};
}

TCatalogo LeCatalogoEmbutido() {
    std::vector<TArquivoCatalogo> arquivos;
    for (const QFileInfo& recurso : QDir(":/db/schema/tabelas").entryInfoList({"*.txt"}, QDir::Files, QDir::Name))
        arquivos.push_back(LeRecurso(recurso));
    return TCatalogo(arquivos, LeRecurso(QFileInfo(":/db/schema/passes.txt")));
}

}  // namespace

TCatalogo::TCatalogo(const std::vector<TArquivoCatalogo>& tabelas, const TArquivoCatalogo& passagens)
    : tabelas_(LeTabelasDoCatalogo(tabelas)) {
    for (std::size_t i = 0; i < tabelas_.size(); ++i) {
        posicoes_[tabelas_[i].Nome] = i;
        posicoes_[tabelas_[i].Metodo.toLower()] = i;
    }
    ConfereReferencias();
    LePassagens(passagens);
}

const TTabelaCatalogo* TCatalogo::Procura(const QString& nome) const {
    const QString chave = nome.toLower();
    if (posicoes_.contains(chave)) return &tabelas_[posicoes_[chave]];
    // With the workstation code "a0", "marcaa0" is cut to "marca" and found. The comparison with
    // `NomeGravado` below then refuses such an ending on a table that is stored without a code.
    const QString base = chave.left(chave.size() - Variaveis.CodigoMaquina.size());
    if (!posicoes_.contains(base)) return nullptr;
    const TTabelaCatalogo& tabela = tabelas_[posicoes_[base]];
    return tabela.NomeGravado() == chave ? &tabela : nullptr;
}

std::vector<const TTabelaCatalogo*> TCatalogo::Passagem(const QString& nome) const {
    std::vector<const TTabelaCatalogo*> tabelas;
    for (const QString& tabela : passagens_.value(nome)) tabelas.push_back(Procura(tabela));
    return tabelas;
}

void TCatalogo::ConfereReferencias() const {
    for (const TTabelaCatalogo& tabela : tabelas_) {
        for (const TPassoTabela& passo : tabela.Passos) {
            if (passo.Acao == TPassoTabela::TAcao::Declara && !Procura(passo.Texto))
                FalhaNoCatalogo(passo.Origem, "tabela desconhecida: " + passo.Texto);
            // Only the first word names the hook; what follows it is not checked here.
            if (passo.Acao == TPassoTabela::TAcao::Gancho && !ProcuraGancho(passo.Texto.section(' ', 0, 0)))
                FalhaNoCatalogo(passo.Origem, "gancho desconhecido: " + passo.Texto);
        }
    }
}

void TCatalogo::LePassagens(const TArquivoCatalogo& arquivo) {
    QString atual;
    for (const TLinhaCatalogo& linha : LinhasDoCatalogo(arquivo)) {
        if (linha.NaMargem) {
            if (!linha.Texto.startsWith("pass ")) FalhaNoCatalogo(linha.Origem, "esperado: pass GRUPO [FAMÍLIA]");
            // The family stays in the key: "pass rede X" is kept as "rede X", as `Passagem` is
            // asked for it.
            atual = linha.Texto.section(' ', 1);
            continue;
        }
        for (const QString& nome : linha.Texto.split(' ', Qt::SkipEmptyParts)) {
            if (!Procura(nome)) FalhaNoCatalogo(linha.Origem, "tabela desconhecida: " + nome);
            passagens_[atual] << nome;
        }
    }
}

const TCatalogo& Catalogo() {
    // When reading throws, nothing is kept, and the next call reads again.
    static const TCatalogo catalogo = LeCatalogoEmbutido();
    return catalogo;
}

}  // namespace torvic
