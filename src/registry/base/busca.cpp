#include "registry/base/busca.h"

#include <QRegularExpression>

#include "common/sessao/alcance.h"
#include "core/conversao/documentos.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Each word must be in some column, but not all in the same one: ANA LIMA finds a row with ANA in
// one and LIMA in another. The split is at single spaces, so the text has to come simplified.
TSql ComAsPalavras(const QStringList& colunas, const QString& texto) {
    TSql todas;
    for (const QString& palavra : texto.split(' ')) {
        TSql alguma;
        for (const QString& coluna : colunas) alguma.Ou(NomeComo(Identificador(coluna), Contem(palavra)));
        todas.E(alguma);
    }
    return todas;
}

/// Empty unless the text may be a number and its punctuation. Only a CNPJ has letters too.
TSql ComONumero(const QStringList& colunas, const QString& texto) {
    static const QRegularExpression soDigitos("^[0-9 ()./-]+$"), comLetras("^[0-9A-Za-z./-]+$");
    const bool digitos = soDigitos.match(texto).hasMatch();
    const QString numero = SemPontuacao(texto);
    // SILVA fits the pattern with letters too, and only its lack of a digit keeps it out.
    if (!TemDigitos(numero) || !(digitos || comLetras.match(texto).hasMatch())) return {};

    // "%1%2%3%" is cheap, and spares most rows the regular expression.
    const QString emOrdem = numero.split("").join('%'), sobras = digitos ? "[^0-9]+" : "[^0-9A-Za-z]+";
    TSql alguma;
    for (const QString& coluna : colunas) {
        const TSql campo = Identificador(coluna);
        alguma.Ou({"? like ? and regexp_replace(?,?,'') like ?", campo, emOrdem, campo, sobras, Contem(numero)});
    }
    return alguma;
}

/// A name is found by any part of it. Whoever knows the F3 lists writes "%" before that.
QString Pedido(const QString& texto) {
    const QString pedido = texto.simplified();
    return pedido.size() > 1 && pedido.startsWith('%') ? pedido.mid(1) : pedido;
}

TSql ComOTexto(const TBusca& busca, const QString& texto) {
    if (texto.isEmpty()) return {};
    // As a telephone copies a number.
    const QString numero = texto.mid(texto.startsWith("+55") ? 3 : 0);
    // Only the number search loses the +55, as neither of its patterns admits a plus.
    return ComAsPalavras(QStringList{busca.Chave} + busca.Nomes, texto).Ou(ComONumero(busca.Numeros, numero));
}

}  // namespace

TSql TBusca::Sql(const QString& texto, int limite) const {
    const TSql chave = Identificador(Chave);
    const TSql daEmpresa = Empresa.isEmpty() ? TSql("null") : TSql{"coalesce(empresa,'')=?", Empresa};
    const auto selecao = [&](int grupo, TSql condicao) {
        return TSelecao{.Tabela = Tabela,
                        .Colunas = {"recno,?,?,? grupo,? daempresa", chave, Colunas, grupo, daEmpresa},
                        .Condicao = condicao.E(Visiveis(Tabela)),
                        .Ordem = chave,
                        .Limite = limite}
            .Sql();
    };
    const QString pedido = Pedido(texto);
    if (pedido.isEmpty()) return {"select * from (?) t order by ?,daempresa desc,recno", selecao(0, {}), chave};

    // Without `coalesce`, a null key would make the `not` below null, and lose a row that matches
    // by another column.
    const TSql comeca = NomeComo({"coalesce(?,'')", chave}, ComecaCom(pedido));
    TSql contem = ComOTexto(*this, pedido);
    // `union all` drops no duplicates, so the second half shuts out what the first one finds. Each
    // half is cut before the whole is: with a limit of 50, up to 100 rows are joined and 50
    // remain, group 0 first.
    return {"(?) union all (?) order by grupo,?,daempresa desc,recno limit ?",
            selecao(0, NomeComo(chave, ComecaCom(pedido))), selecao(1, contem.E({"not (?)", comeca})), chave, limite};
}

TSql TBusca::Todos(const QString& texto, const TSql& colunas) const {
    return TSelecao{.Tabela = Tabela,
                    .Colunas = colunas,
                    .Condicao = ComOTexto(*this, Pedido(texto)).E(Visiveis(Tabela)),
                    .Ordem = Identificador(Chave)}
        .Sql();
}

}  // namespace torvic
