/*
 * Keeps the user's chosen companies in two text columns of the `vendedor` row, one company a line,
 * and reads them back without those that FiltrarEmpresa rejects.
 */
#include "finance/dre/empresas_guardadas.h"

#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/sql/blob.h"

namespace torvic {

TEmpresasGuardadas LeEmpresasDoDre() {
    const TLinha usuario =
        LeSql({"select rdeempresadespesa,rdeempresareceita from vendedor where id_vendedor=?", Variaveis.IdUsuario})
            .Primeira();
    const auto nomes = [](const TValor& linhas) {
        QStringList lista;
        // The lists are written with "\r\n" between the names, so a split at "\n" leaves a "\r" on
        // them that the trim takes off.
        for (const QString& linha : linhas.Texto().split('\n')) lista << linha.trimmed();
        // Some may have been taken from the user since, or closed.
        lista.removeIf(std::not_fn(FiltrarEmpresa));
        return lista;
    };
    return {.Despesa = nomes(usuario[0]), .Receita = nomes(usuario[1])};
}

void GravaEmpresasDoDre(const TEmpresasGuardadas& empresas) {
    GravaSql({"update vendedor set rdeempresadespesa=?,rdeempresareceita=? where id_vendedor=?",
              ParaBlob(empresas.Despesa.join("\r\n")), ParaBlob(empresas.Receita.join("\r\n")), Variaveis.IdUsuario});
}

}  // namespace torvic
