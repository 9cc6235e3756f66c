/*
 * Builds the SQL that settles which of several namesakes a record means: the one of the record's
 * company, else the one with the lowest recno. The rule is written as an ordering, as a filter on
 * registry rows and, in EmpresasDoHomonimo, the other way round, as the companies whose records
 * mean a given person. These forms must change together.
 */
#include "common/tabelas/homonimos.h"

#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TSql FichasParaAEmpresa(const QString& empresa) {
    // The comparison gives 1 or 0, so descending order puts the company's own row first and recno
    // settles the rest.
    return {"coalesce(empresa,'')=? desc,recno", empresa};
}

TSql FichaChamada(const QString& cadastro, const QString& chave, const QString& nome, const QString& empresa) {
    return {"?=(select recno from ? where ?=? order by ? limit 1)",
            Identificador(cadastro + ".recno"),
            Identificador(cadastro),
            Identificador(chave),
            nome,
            FichasParaAEmpresa(empresa)};
}

TSql FichasQueChama(const QString& cadastro, const QString& chave, const TSql& empresa) {
    const TSql tabela = Identificador(cadastro), dela = Identificador(cadastro + ".empresa");
    // With namesakes in rows 3 (A), 5 (B) and 7 (C), a record of B keeps only row 5, and one of D
    // only row 3. `<=>` also matches null with null.
    return {"(?<=>? or not exists (select 1 from ? outro where outro.?=? and (outro.empresa<=>? or outro.recno<?)))",
            dela,
            empresa,
            tabela,
            Identificador(chave),
            Identificador(cadastro + '.' + chave),
            empresa,
            Identificador(cadastro + ".recno")};
}

TSql SeuCliente(const QString& tabela) {
    return {"cliente.fantasia=? and ?", Identificador(tabela + ".cliente"),
            FichasQueChama("cliente", "fantasia", Identificador(tabela + ".empresa"))};
}

std::function<TSql(const TSql& coluna)> EmpresasDoHomonimo(const QString& cadastro, const QString& chave,
                                                           const QString& nome, const QString& empresa) {
    QStringList empresas = LeSql({"select trim(coalesce(empresa,'')) from ? where ?=? order by recno",
                                  Identificador(cadastro), Identificador(chave), nome})
                               .Textos();
    const QString aMaisAntiga = empresas.value(0), dele = empresa.trimmed();
    empresas.removeIf([&](const QString& uma) { return Iguais(uma, aMaisAntiga); });
    if (empresas.isEmpty()) return {};
    // With the same name in A (oldest), B and C, the one of B is meant only by B's records. The
    // one of A is meant by all except those of B and C, so also by D's and by those without a
    // company.
    if (empresas.contains(dele, Qt::CaseInsensitive))
        return [dele](const TSql& coluna) { return TSql{"coalesce(?,'')=?", coluna, dele}; };
    return [empresas](const TSql& coluna) { return TSql{"coalesce(?,'') not in (?)", coluna, empresas}; };
}

}  // namespace torvic
