/*
 * Keeps a query's rows as the text the server sent, packed into blocks, and converts a cell each
 * time it is read. Columns are set at construction, then `Acrescenta` copies each row into space
 * from `Reserva`. Reading by index, by name or by whole column ends in `TDados::Valor`, which
 * checks bounds and null before it converts and filters.
 */
#include "platform/sql/resultado.h"

#include <charconv>
#include <cstring>

#include "platform/texto.h"

namespace torvic {
namespace {

// The top bit of a cell's end offset, which leaves 31 bits for the offset: the bytes of one row
// must stay below 2 GiB.
constexpr quint32 MarcaDeNulo = 0x80000000;
// In bytes. It limits how far blocks grow, not a row: a larger row gets a block of its own size.
constexpr std::size_t MaiorBloco = 1 << 20;

// Stops at the first character that does not fit, so "12abc" gives 12. Text that does not start
// with a number, or a number out of range, gives 0.
template <typename T>
T Numero(std::string_view texto) {
    T numero = 0;
    std::from_chars(texto.data(), texto.data() + texto.size(), numero);
    return numero;
}

TValor Converte(std::string_view texto, TTipoValor tipo) {
    switch (tipo) {
        case TTipoValor::Inteiro: return Numero<qint64>(texto);
        case TTipoValor::Real: return Numero<double>(texto);
        case TTipoValor::Data: return TData::DeIso(texto);
        // An unreadable time becomes a default `THora`, not null.
        case TTipoValor::Hora: return THora::DeTexto(texto).value_or(THora{});
        case TTipoValor::DataHora: return TDataHora::DeIso(texto);
        case TTipoValor::Blob: return QByteArray(texto.data(), static_cast<qsizetype>(texto.size()));
        default: return ParaQt(texto);
    }
}

}  // namespace

/// A row is the end offset of each cell, followed by the bytes of all its cells. Rows are packed into blocks.
struct TResultado::TDados {
    std::vector<TColunaDoResultado> Colunas;
    QHash<QString, int> Indices;
    QHash<int, TValor (*)(const TValor&)> Filtros;
    // Points into `Blocos`. Growing that vector moves only the owning pointers, so the rows stay
    // where they are.
    std::vector<const quint32*> Linhas;
    std::vector<std::unique_ptr<quint32[]>> Blocos;
    quint32* Livre = nullptr;
    std::size_t Restantes = 0;
    std::size_t Reservadas = 0;

    // Counts in words of four bytes, which keeps the offsets aligned. A new block is as large as
    // everything reserved before it, within the limit: rows of 10 words get blocks of 10, 10, 20
    // and 40. What was left of the previous block is abandoned.
    quint32* Reserva(std::size_t palavras) {
        if (palavras > Restantes) {
            Restantes = std::max(palavras, std::min(Reservadas, MaiorBloco / sizeof(quint32)));
            Reservadas += Restantes;
            Livre = Blocos.emplace_back(std::make_unique_for_overwrite<quint32[]>(Restantes)).get();
        }
        Restantes -= palavras;
        return std::exchange(Livre, Livre + palavras);
    }

    int IndiceDe(const QString& coluna) const {
        // Most callers write it in small letters, as it is kept.
        const auto achado = Indices.constFind(coluna);
        return achado != Indices.cend() ? *achado : Indices.value(coluna.toLower(), -1);
    }

    TValor Valor(int linha, int coluna) const {
        if (linha < 0 || linha >= std::ssize(Linhas) || coluna < 0 || coluna >= std::ssize(Colunas)) return {};
        const quint32* fins = Linhas[linha];
        // Comes before the filter, so a filter is not called for a null cell.
        if (fins[coluna] & MarcaDeNulo) return {};
        // A cell starts where the previous one ends, and that one may be null, hence the mask. For
        // "ab", null, "xyz" the ends are 2, 2 with the mark, and 5, so the third cell starts at 2.
        const quint32 inicio = coluna == 0 ? 0 : fins[coluna - 1] & ~MarcaDeNulo;
        const auto* bytes = reinterpret_cast<const char*>(fins + Colunas.size());
        const std::string_view texto(bytes + inicio, fins[coluna] - inicio);
        if (const auto filtro = Filtros.value(coluna)) return filtro(Converte(texto, Colunas[coluna].Tipo));
        return Converte(texto, Colunas[coluna].Tipo);
    }
};

TResultado::TResultado() : dados_(std::make_shared<TDados>()) {}

TResultado::TResultado(std::vector<TColunaDoResultado> colunas) : TResultado() {
    dados_->Colunas = std::move(colunas);
    // Runs backwards so that the first of several columns with the same name is written last and
    // wins: with "id" at 0 and 3, the name leads to 0.
    for (int i = static_cast<int>(dados_->Colunas.size()); i-- > 0;)
        dados_->Indices[dados_->Colunas[i].Nome.toLower()] = i;
}

// Both arrays need one entry per column. A null pointer means a null cell, which differs from an
// empty text of length 0.
void TResultado::Acrescenta(const char* const* celulas, const unsigned long* tamanhos) {
    const std::size_t colunas = dados_->Colunas.size();
    std::size_t total = 0;
    for (std::size_t i = 0; i < colunas; ++i) total += tamanhos[i];

    // The bytes are rounded up to whole words: 3 columns with 5 bytes take 3 + 2 = 5 words.
    quint32* fins = dados_->Reserva(colunas + (total + sizeof(quint32) - 1) / sizeof(quint32));
    auto* bytes = reinterpret_cast<char*>(fins + colunas);
    quint32 fim = 0;
    for (std::size_t i = 0; i < colunas; ++i) {
        if (celulas[i]) std::memcpy(bytes + fim, celulas[i], tamanhos[i]);
        fim += tamanhos[i];
        fins[i] = celulas[i] ? fim : fim | MarcaDeNulo;
    }
    dados_->Linhas.push_back(fins);
}

int TResultado::Total() const {
    return static_cast<int>(dados_->Linhas.size());
}

const std::vector<TColunaDoResultado>& TResultado::Colunas() const {
    return dados_->Colunas;
}

int TResultado::IndiceDe(const QString& coluna) const {
    return dados_->IndiceDe(coluna);
}

TValor TResultado::Valor(int linha, int coluna) const {
    return dados_->Valor(linha, coluna);
}

// A second filter for the same column replaces the first, and a null pointer restores plain
// reading.
void TResultado::FiltraColuna(int coluna, TValor (*filtro)(const TValor&)) {
    dados_->Filtros[coluna] = filtro;
}

// Null cells keep their place, so entry i belongs to row i.
QStringList TResultado::Textos(int coluna) const {
    QStringList textos;
    for (int i = 0; i < Total(); ++i) textos << Valor(i, coluna).Texto();
    return textos;
}

std::vector<qint64> TResultado::Inteiros(int coluna) const {
    std::vector<qint64> numeros;
    numeros.reserve(Total());
    for (int i = 0; i < Total(); ++i) numeros.push_back(Valor(i, coluna).Inteiro());
    return numeros;
}

TValor TResultado::TLinha::operator[](int coluna) const {
    return dados_->Valor(linha_, coluna);
}

TValor TResultado::TLinha::operator[](const QString& coluna) const {
    const int indice = dados_->IndiceDe(coluna);
    // A result without columns stands for a query that did not run.
    if (indice < 0 && !dados_->Colunas.empty()) throw Erro("Campo [" + coluna + "] não encontrado.");
    // Without columns the index is -1 here, which the bounds check turns into null.
    return dados_->Valor(linha_, indice);
}

bool TResultado::TLinha::Tem(const QString& coluna) const {
    return dados_->IndiceDe(coluna) >= 0;
}

}  // namespace torvic
