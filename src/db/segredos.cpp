/*
 * Knows which columns hold passwords and converts their values between sealed and plain text. The
 * queries by name all read the one list `Secretas`, so a pair added there is at once reported as
 * secret, hidden, and opened by `ComSegredosAbertos`.
 */
#include "db/segredos.h"

#include "platform/system/segredo.h"

namespace torvic {
namespace {

struct TColunaSecreta {
    /// A "*" at the end stands for the workstation code.
    std::string_view Tabela;
    std::string_view Coluna;
};

constexpr TColunaSecreta Secretas[] = {
    {"configfiscal", "senha"},
    {"configgeral", "senha"},
    {"configgrl*", "senhaftp"},
    {"configgrl*", "senhaprovedor"},
    {"configquilar", "ftpsenha"},
    {"configquilar", "ftpsenhacliente"},
    {"configquilar", "ftpsenhafinanceiro"},
    {"configquilar", "pop3senha"},
    {"configquilar", "smtpsenha"},
    {"empresa", "farmaciasenha"},
    {"empresa", "ifood_pass"},
    {"malacli", "senha"},
    {"vendedor", "algoritimo"},
    {"vendedor", "emailsenha"},
    {"vendedor", "senharede"},
};

// The star is cut off before comparing: "configgrl*" accepts "configgrla0" and also "configgrl"
// itself. Without a star the lengths must agree too, so "empresa" does not accept "empresas".
bool Casa(const QString& nome, std::string_view modelo) {
    const bool prefixo = modelo.ends_with('*');
    const QLatin1StringView texto(modelo.data(), std::ssize(modelo) - prefixo);
    return (prefixo || nome.size() == texto.size()) && nome.startsWith(texto, Qt::CaseInsensitive);
}

}  // namespace

bool ColunaSecreta(const QString& tabela, const QString& coluna) {
    return std::ranges::any_of(Secretas, [&](const TColunaSecreta& secreta) {
        return Casa(coluna, secreta.Coluna) && Casa(tabela, secreta.Tabela);
    });
}

bool ColunaSecreta(const TColunaDoResultado& coluna) {
    return ColunaSecreta(coluna.Tabela, coluna.NomeNaTabela);
}

QStringList ColunasSecretas(const QString& tabela) {
    QStringList colunas;
    for (const TColunaSecreta& secreta : Secretas) {
        if (Casa(tabela, secreta.Tabela))
            colunas << QString::fromLatin1(secreta.Coluna.data(), std::ssize(secreta.Coluna));
    }
    return colunas;
}

// Wider than the list: a name containing "senha" is hidden in whatever table, while "algoritimo"
// is hidden only in `vendedor`.
bool ColunaOculta(const QString& tabela, const QString& coluna) {
    return coluna.contains("senha", Qt::CaseInsensitive) || ColunaSecreta(tabela, coluna);
}

TSegredo Selado(const QString& senha) {
    // The limit is on the sealed text, which is what gets stored, not on what was typed.
    const QString selada = SelaSegredo(senha);
    // The server would cut it without a word, and a cut seal never opens.
    if (selada.size() > LarguraDeSegredo) throw TErro("A senha é longa demais.");
    return {selada};
}

// A value that does not open reads as an empty string, so the caller cannot tell it from an empty
// password.
QString LeSegredo(const TValor& guardado) {
    return AbreSegredo(guardado.Texto()).value_or(QString());
}

// Columns are judged by their table and name, and those not in the list pass through unchanged.
TResultado ComSegredosAbertos(TResultado linhas) {
    for (int i = 0; i < std::ssize(linhas.Colunas()); ++i) {
        if (!ColunaSecreta(linhas.Colunas()[i])) continue;
        linhas.FiltraColuna(i, [](const TValor& guardado) { return TValor(LeSegredo(guardado)); });
    }
    return linhas;
}

}  // namespace torvic
