/*
 * Turns a `TPesquisa` into a select and reads it. `SemChaves` copies everything but the keys, then
 * either `Igual` adds them as exact matches (`Selecao`, `Localiza`) or `Casa` adds them loosely
 * (`PesquisaCampo`). `Abre` sends the result on the connection of the search.
 */
#include "db/acesso/pesquisa.h"

#include "core/conversao/textos.h"

namespace torvic {
namespace {

TValor Aparado(const TValor& valor) {
    return std::holds_alternative<QString>(valor.Conteudo()) ? Apara(valor.Texto()) : valor;
}

/// Null is asked for as the empty text, which is how an empty key is stored.
TSql Igual(const TCampoValor& chave) {
    return {"?=?", Identificador(chave.Campo), chave.Valor.Nulo() ? TValor("") : chave.Valor};
}

// Among several keys, an empty `codigo` becomes `codigo=''` or `codigo is null`. As the only key
// it stays `codigo=''`, so null rows are not found.
TSql Casa(const TCampoValor& chave, bool entreVarias) {
    const TSql campo = Identificador(chave.Campo);
    if (chave.Valor.Texto().contains('%')) return {"? like ?", campo, chave.Valor};
    if (entreVarias && chave.Valor.Vazio()) return Igual(chave).Ou({"? is null", campo});
    return Igual(chave);
}

TSelecao SemChaves(const TPesquisa& pesquisa) {
    return {.Tabela = pesquisa.Tabela,
            .Colunas = Identificadores(pesquisa.Campos),
            .Condicao = pesquisa.Condicao,
            .Ordem = pesquisa.Ordem};
}

TResultado Abre(const TSelecao& selecao, const TPesquisa& pesquisa) {
    return LeSql(selecao.Sql(), pesquisa.Conexao ? *pesquisa.Conexao : TcDb->Rede);
}

}  // namespace

TSelecao TPesquisa::Selecao() const {
    TSelecao selecao = SemChaves(*this);
    for (const TCampoValor& chave : Chaves) selecao.Condicao.E(Igual(chave));
    return selecao;
}

TValor TResultadoPesquisa::operator[](const QString& campo) const {
    return Aparado(consulta_.Primeira()[campo]);
}

TValor TResultadoPesquisa::operator[](int posicao) const {
    return Aparado(consulta_.Primeira()[posicao]);
}

TResultadoPesquisa PesquisaCampo(const TPesquisa& pesquisa) {
    const bool varias = pesquisa.Chaves.size() > 1;
    // The test for several keys must stay: `all_of` is also true for no keys at all, and a search
    // by `Condicao` alone has to go on.
    if (varias && std::ranges::all_of(pesquisa.Chaves, [](const TCampoValor& chave) { return chave.Valor.Vazio(); })) {
        return TResultadoPesquisa();
    }
    TSelecao selecao = SemChaves(pesquisa);
    for (const TCampoValor& chave : pesquisa.Chaves) selecao.Condicao.E(Casa(chave, varias));
    selecao.Limite = 1;
    return TResultadoPesquisa(Abre(selecao, pesquisa));
}

QString PesquisaCampo(const QString& tabela, const QString& chave, const TValor& valor, const QString& campo,
                      const TSql& condicao, TConexao& conexao) {
    TPesquisa pesquisa{.Tabela = tabela, .Campos = {campo}, .Condicao = condicao, .Conexao = &conexao};
    // Without a key name the row is chosen by `condicao` alone.
    if (!chave.isEmpty()) pesquisa.Chaves.push_back({chave, valor});
    return Apara(PesquisaCampo(pesquisa)[0].Texto());
}

TResultado Localiza(const TPesquisa& pesquisa) {
    return Abre(pesquisa.Selecao(), pesquisa);
}

bool Existe(const QString& tabela, const TSql& condicao) {
    return !LeSql(SelecaoDeExistencia(tabela, condicao)).Vazio();
}

bool Existe(const QString& tabela, const QString& coluna, const QString& valor, const TSql& condicao) {
    // Built with `Igual`, not `Casa`, so a value such as "10%" is compared as it stands and is no
    // pattern.
    return Existe(tabela, Igual({coluna, valor}).E(condicao));
}

}  // namespace torvic
