#pragma once

#include <QString>
#include <QStringList>

#include <initializer_list>
#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace torvic {

/// One line of a catalogue file, with its continuations, read word by word. Whatever is not as expected throws `TErro`
/// with the file and the line.
class TPalavras {
public:
    template <class T>
    using TVocabulario = std::initializer_list<std::pair<const char*, T>>;

    /// Without comments and empty lines.
    static std::vector<TPalavras> LeArquivo(const QString& nome, const QString& texto);

    int Recuo() const { return recuo_; }
    bool Acabou() const { return posicao_ == pedacos_.size(); }
    bool VemTexto() const { return !Acabou() && pedacos_[posicao_].EntreAspas; }
    bool Vem(const char* palavra) const { return !Acabou() && !VemTexto() && pedacos_[posicao_].Texto == palavra; }

    /// Takes the next word if it is that one.
    bool Aceita(const char* palavra);
    template <class T>
    std::optional<T> Aceita(TVocabulario<T> vocabulario) {
        for (const auto& [palavra, valor] : vocabulario) {
            if (Aceita(palavra)) return valor;
        }
        return std::nullopt;
    }
    template <class T>
    T Escolha(TVocabulario<T> vocabulario) {
        const auto valor = Aceita<T>(vocabulario);
        if (!valor) Inesperada();
        return *valor;
    }
    /// Takes "w120" if it comes next.
    std::optional<int> AceitaLargura();

    QString Palavra();
    /// "a,b,c".
    QStringList Lista() { return Palavra().split(','); }
    /// All words up to the end of the line or its conditions.
    QStringList Palavras();
    QString Texto();
    QStringList Textos();
    int Numero();

    /// A copy in which "#" in a word stands for the digits that end `nome`.
    TPalavras Para(const QString& nome) const;

    void ExigeFim() const;
    [[noreturn]] void Inesperada() const;
    [[noreturn]] void Falha(const QString& motivo) const;

private:
    struct TPedaco {
        QString Texto;
        bool EntreAspas;
    };

    void Acrescenta(QStringView linha);

    QString origem_;
    int recuo_ = 0;
    std::vector<TPedaco> pedacos_;
    std::size_t posicao_ = 0;
};

using TBlocoDeLinhas = std::span<TPalavras>;

/// Cuts lines into blocks, each a line with those indented under it.
std::vector<TBlocoDeLinhas> BlocosDeLinhas(TBlocoDeLinhas linhas);

}  // namespace torvic
