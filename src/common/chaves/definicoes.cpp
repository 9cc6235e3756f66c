/*
 * Cuts the text lines that define rights and switches into fields, and keeps the built-in ones
 * searchable by key. `Corta` does the cutting for two readers: `LeDefinicoes` accepts whatever a
 * line holds, while the `TDefinicoes` constructor throws on a faulty one. The three built-in sets
 * are read from resources on first use and do not change afterwards.
 */
#include "common/chaves/definicoes.h"

#include <QFile>

#include "base/erro.h"

namespace torvic {
namespace {

// Takes the first occurrence of each delimiter in the line. In "[Vendas]" they stand at 0 and 7,
// so 6 characters from position 1 are returned. A missing closing mark gives -1, which is below
// `inicio`, and so an empty text.
QString Entre(const QString& linha, QChar abre, QChar fecha) {
    const auto inicio = linha.indexOf(abre), fim = linha.indexOf(fecha);
    return inicio < 0 || fim < inicio ? QString() : linha.mid(inicio + 1, fim - inicio - 1);
}

// Returns fewer than `tamanho` characters when the line ends sooner.
QString Depois(const QString& linha, QChar marca, int tamanho) {
    const auto posicao = linha.indexOf(marca);
    return posicao < 0 ? QString() : linha.mid(posicao + 1, tamanho);
}

// Anything but an exact "T" is off, so a right without a "#" mark starts off.
bool Ligada(const QString& linha, TMarcador marcador) {
    if (marcador == TMarcador::Gravado) return linha.contains("[T]");
    return (marcador == TMarcador::Direito ? Depois(linha, '#', 1) : Entre(linha, '/', '\\')) == "T";
}

TDefinicao Corta(const QString& linha, TMarcador marcador) {
    return {.Linha = linha,
            .Principal = Entre(linha, '[', ']'),
            .Secundario = Entre(linha, '<', '>'),
            .Terciario = Entre(linha, '(', ')'),
            .Quaternario = Entre(linha, '|', '!'),
            .Nome = Entre(linha, '{', '}'),
            .Mobile = Depois(linha, '&', 50),
            .Ligada = Ligada(linha, marcador)};
}

// Dropping the carriage returns keeps them out of a field that runs to the end of the line, such
// as `Mobile`.
QStringList Linhas(QString texto) {
    return texto.remove('\r').split('\n');
}

TDefinicoes DoRecurso(const QString& nome, TMarcador marcador) {
    QFile arquivo(":/common/chaves/" + nome);
    if (!arquivo.open(QIODevice::ReadOnly)) throw TErro("Definições não encontradas: " + nome.toStdString());
    return {QString::fromUtf8(arquivo.readAll()), marcador, nome};
}

}  // namespace

std::vector<TDefinicao> LeDefinicoes(const QString& texto, TMarcador marcador) {
    std::vector<TDefinicao> definicoes;
    for (const QString& linha : Linhas(texto))
        if (!linha.trimmed().isEmpty()) definicoes.push_back(Corta(linha, marcador));
    return definicoes;
}

TDefinicoes::TDefinicoes(const QString& texto, TMarcador marcador, const QString& origem) {
    int numero = 0;
    for (const QString& linha : Linhas(texto)) {
        // Blank lines are counted before they are skipped, so the number in an error is that of
        // the line in the text.
        ++numero;
        if (linha.trimmed().isEmpty()) continue;
        const auto exige = [&](bool condicao, const char* falha) {
            if (!condicao) throw TErro(QString("%1:%2: %3").arg(origem).arg(numero).arg(falha).toStdString());
        };
        TDefinicao definicao = Corta(linha, marcador);
        exige(!definicao.Nome.isEmpty(), "falta a chave");
        exige(!definicao.Principal.isEmpty() && !definicao.Secundario.isEmpty() && !definicao.Terciario.isEmpty(),
              "falta um dos três primeiros níveis");
        // A slash within a level's text would be taken for the opening mark. A switch must
        // therefore yield exactly "T" or "F", or such a line would silently count as off.
        exige(marcador != TMarcador::Interruptor || definicao.Ligada || Entre(linha, '/', '\\') == "F",
              "falta o estado inicial, ou há uma barra antes dele");
        exige(!Busca(definicao.Nome), "chave repetida");
        // The index is the size before the line is added, and the key must be read before
        // `definicao` is moved from, so this step comes first. The lower-case key makes "Abc" and
        // "abc" a repetition.
        posicoes_.insert(definicao.Nome.toLower(), todas_.size());
        todas_.push_back(std::move(definicao));
    }
}

const TDefinicao* TDefinicoes::Busca(const QString& nome) const {
    const auto posicao = posicoes_.find(nome.toLower());
    // The pointer leads into `todas_`, so it holds only as long as this object does.
    return posicao == posicoes_.end() ? nullptr : &todas_[*posicao];
}

void ConfereChave(const TDefinicoes& definicoes, const QString& nome) {
    if (!nome.isEmpty() && !definicoes.Busca(nome)) qWarning("%s %s", AvisoChaveIndefinida, qUtf8Printable(nome));
}

const TDefinicoes& SenhaBase() {
    // Read once. When the constructor throws, the static stays unset and the next call tries
    // again.
    static const TDefinicoes definicoes = DoRecurso("direitos.txt", TMarcador::Direito);
    return definicoes;
}

const TDefinicoes& ConfigBase() {
    static const TDefinicoes definicoes = DoRecurso("config_rede.txt", TMarcador::Interruptor);
    return definicoes;
}

const TDefinicoes& ConfigBaseLocal() {
    static const TDefinicoes definicoes = DoRecurso("config_local.txt", TMarcador::Interruptor);
    return definicoes;
}

}  // namespace torvic
