/*
 * Builds the catalogue of tables from embedded text files and answers searches in it. The
 * constructor reads each file into blocks, which become either entries, the ways to open an
 * editor, or table sheets, and then checks that the tables they name exist. Searches return
 * pointers or references into the catalogue itself, so its contents must not change after
 * construction. Permite combines an entry's rules with the user's rights.
 */
#include "tables/catalogo/catalogo.h"

#include <QDir>
#include <QFile>

#include <algorithm>

#include "common/chaves/direitos.h"
#include "common/sessao/supervisor.h"
#include "core/estado/variaveis.h"
#include "platform/texto.h"
#include "tables/catalogo/leitura.h"

namespace torvic {
namespace {

// Answers the first match in reading order, or null. The pointer is good only while the vector is
// left unchanged.
template <class T, class TCriterio>
const T* PrimeiroQue(const std::vector<T>& itens, TCriterio criterio) {
    const auto achado = std::ranges::find_if(itens, criterio);
    return achado == itens.end() ? nullptr : &*achado;
}

// The map sorts by file name, which fixes the reading order and so which of two matching entries
// is found first. A file that cannot be opened is left out.
std::map<QString, QString> ArquivosEmbutidos() {
    std::map<QString, QString> arquivos;
    for (const QFileInfo& info : QDir(":/tables/catalogo").entryInfoList(QDir::Files)) {
        QFile arquivo(info.filePath());
        if (arquivo.open(QIODevice::ReadOnly)) arquivos[info.fileName()] = QString::fromUtf8(arquivo.readAll());
    }
    return arquivos;
}

}  // namespace

const TColunaFicha* TFichaTabela::Coluna(const QString& nome) const {
    return PrimeiroQue(Colunas, [&](const TColunaFicha& coluna) { return Iguais(coluna.Nome, nome); });
}

const TCalculoFicha* TFichaTabela::Calculo(const QString& nome) const {
    return PrimeiroQue(Calculos, [&](const TCalculoFicha& calculo) { return Iguais(calculo.Coluna, nome); });
}

const TListagemFicha* TFichaTabela::Listagem(const QString& tipo) const {
    return PrimeiroQue(Listagens, [&](const TListagemFicha& listagem) { return listagem.Tipos.contains(tipo); });
}

bool TEntradaTabela::Oferece(TComandoTabela comando) const {
    using enum TComandoTabela;
    if (comando == Salvar || comando == Cancelar || comando == DigitarNaGrade) return true;
    return PrimeiroQue(Permissoes, [&](const TPermissaoTabela& permissao) { return permissao.Comando == comando; });
}

// Each rule for the command must pass, but within a rule one key is enough: with rules {A, B} and
// {C}, the user needs C and either A or B. A supervisor rule ignores its keys, and a rule without
// keys passes. Salvar, Cancelar and DigitarNaGrade need no rule, yet Negados can still refuse
// them.
bool TEntradaTabela::Permite(TComandoTabela comando) const {
    if (!Oferece(comando) || Negados.contains(static_cast<char>(comando))) return false;
    return std::ranges::all_of(Permissoes, [&](const TPermissaoTabela& permissao) {
        if (permissao.Comando != comando) return true;
        if (permissao.SoSupervisor) return UsuarioSupervisor();
        return permissao.Chaves.isEmpty() ||
               std::ranges::any_of(permissao.Chaves, [](const QString& chave) { return TemDireito(chave); });
    });
}

TCatalogoTabelas::TCatalogoTabelas(const std::map<QString, QString>& arquivos) {
    // A record may be named before it is read, so names are checked at the end.
    std::vector<std::pair<TPalavras, QString>> citadas;
    for (const auto& [nome, texto] : arquivos) {
        std::vector<TPalavras> linhas = TPalavras::LeArquivo(nome, texto);
        for (const TBlocoFicha bloco : BlocosDeLinhas(linhas)) {
            if (bloco[0].Escolha<bool>({{"entry", true}, {"table", false}})) {
                entradas_.push_back(LeEntrada(bloco));
                // The line is copied because linhas ends with this file, while the check runs
                // after the last one. An entry without a table is accepted and has nothing to
                // check.
                if (!entradas_.back().Ficha.isEmpty()) citadas.emplace_back(bloco[0], entradas_.back().Ficha);
                continue;
            }
            for (const QString& tabela : bloco[0].Palavras()) {
                // Creates the sheet or continues an existing one, so several blocks, even in
                // different files, can add to one table. The test below keeps a later block from
                // resetting Tabela.
                TFichaTabela& ficha = fichas_[tabela];
                if (ficha.Nome.isEmpty()) ficha.Nome = ficha.Tabela = tabela;
                std::vector<TPalavras> corpo;
                // A block may head several tables; its lines are adapted to each one and grouped
                // again into items.
                for (const TPalavras& linha : bloco.subspan(1)) corpo.push_back(linha.Para(tabela));
                for (const TBlocoFicha item : BlocosDeLinhas(corpo)) LeItemDaFicha(item, ficha);
                if (!ficha.Detalhe.isEmpty()) citadas.emplace_back(bloco[0], ficha.Detalhe);
            }
        }
    }
    for (const auto& [linha, nome] : citadas) {
        if (!fichas_.contains(nome)) linha.Falha("não há table " + nome);
    }
}

const TEntradaTabela& TCatalogoTabelas::Entrada(const QString& metodo) const {
    const auto* entrada = PrimeiroQue(entradas_, [&](const TEntradaTabela& e) { return Iguais(e.Metodo, metodo); });
    if (!entrada) throw TErro("O catálogo de tabelas não tem a entrada " + metodo.toStdString());
    return *entrada;
}

const TFichaTabela& TCatalogoTabelas::Ficha(const QString& nome) const {
    const auto ficha = fichas_.find(nome);
    if (ficha == fichas_.end()) throw TErro("O catálogo de tabelas não tem a tabela " + nome.toStdString());
    return ficha->second;
}

// An entry with no variant accepts any argument and the first match wins, so it must come after
// the specific ones: placed before variant "X", it would answer for "X" too.
const TEntradaTabela* TCatalogoTabelas::Variante(const QString& metodo, const QString& argumento) const {
    return PrimeiroQue(entradas_, [&](const TEntradaTabela& e) {
        return Iguais(e.Metodo, metodo) && (e.Variante.isEmpty() || e.Variante == argumento);
    });
}

const TEntradaTabela* TCatalogoTabelas::EntradaPorNome(const QString& nome) const {
    return PrimeiroQue(entradas_, [&](const TEntradaTabela& e) { return e.Nomes.contains(nome, Qt::CaseInsensitive); });
}

const TEntradaTabela* TCatalogoTabelas::EntradaDoDocumento(const QString& tipo) const {
    // Without the first test, an empty type would match an entry that has no document.
    return PrimeiroQue(entradas_, [&](const TEntradaTabela& e) { return !tipo.isEmpty() && e.Documento == tipo; });
}

const TCatalogoTabelas& CatalogoTabelas() {
    // Built on the first call and kept until the program ends. If reading throws, the next call
    // tries again.
    static const TCatalogoTabelas catalogo(ArquivosEmbutidos());
    return catalogo;
}

}  // namespace torvic
