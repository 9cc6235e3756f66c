#pragma once

#include <QHash>
#include <QStringList>
#include <memory>
#include <vector>

#include "platform/sql/valor.h"

namespace torvic {

struct TColunaDoResultado {
    QString Nome;
    /// Where the values come from; both are empty for an expression.
    QString Tabela;
    QString NomeNaTabela;
    TTipoValor Tipo = TTipoValor::Texto;
    /// The most characters, or bytes of a blob, that the column holds; for a number, its digits.
    qint64 Tamanho = 0;
    /// The declared decimals of a number, or -1.
    int Decimais = -1;
};

/// The rows of a query, held compactly as the server sent them and converted when read. Copies share the rows.
///
///     for (const TLinha& linha : conexao.Consulta("select * from conta")) total += linha["saldo"].Moeda();
class TResultado {
    struct TDados;

public:
    /// One row. It keeps the rows alive, so it may outlive its result.
    class TLinha {
    public:
        TValor operator[](int coluna) const;
        /// By name, without regard to case. Throws TErro when there is no such column.
        TValor operator[](const QString& coluna) const;
        bool Tem(const QString& coluna) const;

        const TLinha& operator*() const { return *this; }
        void operator++() { ++linha_; }
        bool operator==(const TLinha&) const = default;

    private:
        friend class TResultado;
        TLinha(std::shared_ptr<const TDados> dados, int linha) : dados_(std::move(dados)), linha_(linha) {}
        std::shared_ptr<const TDados> dados_;
        int linha_;
    };

    TResultado();

    int Total() const;
    bool Vazio() const { return Total() == 0; }
    const std::vector<TColunaDoResultado>& Colunas() const;
    /// The first column of that name, or -1.
    int IndiceDe(const QString& coluna) const;

    /// A row past the end reads as all null.
    TLinha operator[](int linha) const { return {dados_, linha}; }
    TLinha Primeira() const { return (*this)[0]; }
    TValor Valor(int linha, int coluna) const;
    /// The first column of the first row; null when there is no row.
    TValor Valor() const { return Valor(0, 0); }
    /// One column of every row.
    QStringList Textos(int coluna = 0) const;
    std::vector<qint64> Inteiros(int coluna = 0) const;

    /// From now on the values of that column are read through `filtro`, in every copy of this result.
    void FiltraColuna(int coluna, TValor (*filtro)(const TValor&));

    TLinha begin() const { return (*this)[0]; }
    TLinha end() const { return (*this)[Total()]; }

private:
    friend class TConexao;
    explicit TResultado(std::vector<TColunaDoResultado> colunas);
    void Acrescenta(const char* const* celulas, const unsigned long* tamanhos);

    std::shared_ptr<TDados> dados_;
};

using TLinha = TResultado::TLinha;

}  // namespace torvic
