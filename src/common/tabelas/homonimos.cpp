#include "common/tabelas/homonimos.h"

#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

TSql FichasParaAEmpresa(const QString& empresa) {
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

TSql SeuCliente(const QString& tabela) {
    const TSql nome = Identificador(tabela + ".cliente"), empresa = Identificador(tabela + ".empresa");
    return {
        "cliente.fantasia=? and (cliente.empresa<=>? or not exists (select 1 from cliente outro where "
        "outro.fantasia=? and (outro.empresa<=>? or outro.recno<cliente.recno)))",
        nome, empresa, nome, empresa};
}

std::function<TSql(const TSql& coluna)> EmpresasDoHomonimo(const QString& cadastro, const QString& chave,
                                                           const QString& nome, const QString& empresa) {
    QStringList empresas = LeSql({"select trim(coalesce(empresa,'')) from ? where ?=? order by recno",
                                  Identificador(cadastro), Identificador(chave), nome})
                               .Textos();
    const QString aMaisAntiga = empresas.value(0), dele = empresa.trimmed();
    empresas.removeIf([&](const QString& uma) { return Iguais(uma, aMaisAntiga); });
    if (empresas.isEmpty()) return {};
    if (empresas.contains(dele, Qt::CaseInsensitive))
        return [dele](const TSql& coluna) { return TSql{"coalesce(?,'')=?", coluna, dele}; };
    return [empresas](const TSql& coluna) { return TSql{"coalesce(?,'') not in (?)", coluna, empresas}; };
}

}  // namespace torvic
