/*
 * Cuts a catalogue text into lines of words and quoted texts, which the caller then takes one
 * after another. `LeArquivo` fills the pieces of each line; the reading methods share one position
 * and move it only past a piece they accept, so alternatives can be tried in turn. `ExigeFim` then
 * tells whether anything was left over.
 */
#include "platform/palavras.h"

#include "base/erro.h"

namespace torvic {

std::vector<TPalavras> TPalavras::LeArquivo(const QString& nome, const QString& texto) {
    std::vector<TPalavras> linhas;
    int numero = 0;
    for (const QStringView linha : QStringView(texto).split('\n')) {
        ++numero;
        const QStringView aparada = linha.trimmed();
        if (aparada.isEmpty() || aparada.startsWith('#')) continue;
        if (aparada.startsWith('+') && !linhas.empty()) {
            linhas.back().Acrescenta(aparada.sliced(1));
            continue;
        }
        TPalavras& nova = linhas.emplace_back();
        // Lines passed over are counted too, so the number matches the file. An error in a
        // continuation names the line that it continues.
        nova.origem_ = nome + ':' + QString::number(numero);
        // Characters trimmed from the left; a tab counts as one.
        nova.recuo_ = static_cast<int>(aparada.data() - linha.data());
        nova.Acrescenta(aparada);
    }
    return linhas;
}

void TPalavras::Acrescenta(QStringView linha) {
    while (!(linha = linha.trimmed()).isEmpty()) {
        const bool entreAspas = linha.startsWith('"');
        if (entreAspas) linha = linha.sliced(1);
        // A quote opens a text only at the start of a piece, and the next quote ends it, so a text
        // cannot contain one.
        qsizetype fim = linha.indexOf(entreAspas ? '"' : ' ');
        if (fim < 0 && entreAspas) Falha("faltam as aspas finais");
        if (fim < 0) fim = linha.size();
        pedacos_.push_back({linha.first(fim).toString(), entreAspas});
        linha = linha.mid(fim + 1);
    }
}

bool TPalavras::Aceita(const char* palavra) {
    if (!Vem(palavra)) return false;
    ++posicao_;
    return true;
}

std::optional<int> TPalavras::AceitaLargura() {
    if (Acabou() || VemTexto() || !pedacos_[posicao_].Texto.startsWith('w')) return std::nullopt;
    bool numero = false;
    // "w120" gives 120. "where" also begins with "w" but has no number after it, so it stays for
    // the next reader.
    const int largura = pedacos_[posicao_].Texto.mid(1).toInt(&numero);
    if (!numero) return std::nullopt;
    ++posicao_;
    return largura;
}

QString TPalavras::Palavra() {
    if (Acabou() || VemTexto()) Inesperada();
    return pedacos_[posicao_++].Texto;
}

QStringList TPalavras::Palavras() {
    QStringList palavras{Palavra()};
    while (!Acabou() && !Vem("if") && !Vem("where")) palavras << Palavra();
    return palavras;
}

QString TPalavras::Texto() {
    if (!VemTexto()) Falha("falta um texto entre aspas");
    return pedacos_[posicao_++].Texto;
}

QStringList TPalavras::Textos() {
    QStringList textos{Texto()};
    while (VemTexto()) textos << Texto();
    return textos;
}

int TPalavras::Numero() {
    bool valido = false;
    const int numero = Palavra().toInt(&valido);
    if (!valido) Falha("falta um número");
    return numero;
}

// For a `nome` ending in 12, "campo#" becomes "campo12"; without final digits the "#" just goes.
// Quoted texts keep theirs. The copy starts at the position this line has reached.
TPalavras TPalavras::Para(const QString& nome) const {
    qsizetype inicio = nome.size();
    while (inicio > 0 && nome[inicio - 1].isDigit()) --inicio;
    TPalavras copia = *this;
    for (TPedaco& pedaco : copia.pedacos_) {
        if (!pedaco.EntreAspas) pedaco.Texto.replace('#', nome.mid(inicio));
    }
    return copia;
}

void TPalavras::ExigeFim() const {
    if (!Acabou()) Inesperada();
}

void TPalavras::Inesperada() const {
    Falha(Acabou() ? "a linha está incompleta" : "não se esperava " + pedacos_[posicao_].Texto);
}

void TPalavras::Falha(const QString& motivo) const {
    throw TErro((origem_ + ": " + motivo).toStdString());
}

// Indents 0, 2, 4, 0 give a block of three lines and one of a single line. The blocks are views of
// the caller's lines, which must outlive them.
std::vector<TBlocoDeLinhas> BlocosDeLinhas(TBlocoDeLinhas linhas) {
    std::vector<TBlocoDeLinhas> blocos;
    while (!linhas.empty()) {
        std::size_t fim = 1;
        while (fim < linhas.size() && linhas[fim].Recuo() > linhas[0].Recuo()) ++fim;
        blocos.push_back(linhas.first(fim));
        linhas = linhas.subspan(fim);
    }
    return blocos;
}

}  // namespace torvic
