/*
 * Lets a report read its rows from a query result or from a dataset through the same interface.
 * `DadosDe` wraps either one, and `DadoDe` turns each database value into a report value with its
 * text. Both wrappers keep their own current row, so reading a report does not move anything in
 * the source. Hidden columns and secret fields are held back here, before their values reach the
 * report.
 */
#include "platform/report/dados_banco.h"

#include "platform/dataset/dataset.h"

namespace torvic {
namespace {

class TDadosResultado : public TDados {
public:
    explicit TDadosResultado(TResultado resultado) : resultado_(std::move(resultado)) {
        // Worked out once for each column, in the order of the result, so that `Valor` can look it
        // up by index. With no `EhOculta` set, no column is hidden.
        for (const auto& coluna : resultado_.Colunas())
            ocultas_.push_back(Cofre.EhOculta && Cofre.EhOculta(coluna.Tabela, coluna.NomeNaTabela));
    }

    int Linhas() override { return resultado_.Total(); }
    void Posiciona(int linha) override { atual_ = linha; }
    int Coluna(const QString& nome) override { return resultado_.IndiceDe(nome); }
    TDado Valor(int coluna) override { return ocultas_[coluna] ? TDado() : DadoDe(resultado_.Valor(atual_, coluna)); }

    QStringList Colunas() override {
        QStringList nomes;
        for (const auto& coluna : resultado_.Colunas()) nomes << coluna.Nome;
        return nomes;
    }

private:
    TResultado resultado_;
    std::vector<bool> ocultas_;
    int atual_ = 0;
};

// Reads the dataset in place: the number of rows is asked for again at each call, so it follows
// changes to the dataset.
class TDadosDataset : public TDados {
public:
    explicit TDadosDataset(const TDataset& dataset) : dataset_(dataset) {}

    int Linhas() override { return dataset_.Total(); }
    void Posiciona(int linha) override { atual_ = linha; }

    int Coluna(const QString& nome) override {
        const auto achado = std::ranges::find(dataset_.Campos(), dataset_.AchaCampo(nome));
        return achado == dataset_.Campos().end() ? -1 : static_cast<int>(achado - dataset_.Campos().begin());
    }

    QStringList Colunas() override {
        QStringList nomes;
        for (const TCampo* campo : dataset_.Campos()) nomes << campo->Nome();
        return nomes;
    }

    TDado Valor(int coluna) override {
        if (atual_ >= Linhas()) return {};
        const TCampo& campo = *dataset_.Campos()[coluna];
        // Gives the displayed text alone, so the content cannot be reached through `Valor` or
        // `Numero`.
        if (campo.Secreto()) return campo.TextoExibido(atual_);
        const TDado dado = DadoDe(dataset_.Registro(atual_)[campo]);
        // A field with its own display keeps its content for calculations and changes only the
        // printed text.
        return campo.Formato.isEmpty() && !campo.AoExibir ? dado : TDado(dado.Valor(), campo.TextoExibido(atual_));
    }

private:
    const TDataset& dataset_;
    int atual_ = 0;
};

}  // namespace

TDado DadoDe(const TValor& valor) {
    // The text stays empty because `TDado::Texto` decodes the bytes itself.
    if (const auto* bytes = std::get_if<QByteArray>(&valor.Conteudo())) return {*bytes, {}};
    if (std::holds_alternative<TData>(valor.Conteudo()) || std::holds_alternative<TDataHora>(valor.Conteudo()))
        return {valor.DataHora(), valor.Texto()};
    // A whole number too large for money is some kind of code, and prints as its text.
    constexpr double MaiorValor = 9e14;
    // 1234 becomes an amount that can be added up; 1e15 goes on as text only.
    if (valor.EhNumero() && std::abs(valor.Real()) < MaiorValor) return {valor.Moeda(), valor.Texto()};
    return valor.Texto();
}

std::shared_ptr<TDados> DadosDe(TResultado resultado) {
    return std::make_shared<TDadosResultado>(std::move(resultado));
}

// Only a reference is kept, so the dataset must outlive what is returned; the other overload takes
// the result over.
std::shared_ptr<TDados> DadosDe(const TDataset& dataset) {
    return std::make_shared<TDadosDataset>(dataset);
}

}  // namespace torvic
