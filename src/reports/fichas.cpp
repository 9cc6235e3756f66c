#include "reports/fichas.h"

#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"

namespace torvic {

TDbFrp TitulosComFichas(std::shared_ptr<TDados> titulos, const QString& parte, const QString& empresa) {
    const auto ficha = [](const char* tabela, const char* chave, const QString& nome, const TSql& ordem = "recno") {
        return DadosDe(LeSql({"select * from ? where ? order by ?", Identificador(tabela),
                              TSql{"?=?", Identificador(chave), nome}.E(Visiveis(tabela)), ordem}));
    };
    // Branches may each have somebody of that name.
    const TSql dela{"coalesce(empresa=?,0) desc,recno", empresa};
    return {std::move(titulos),
            ficha("cliente", "fantasia", parte, dela),
            ficha("fornec", "fantasia", parte, dela),
            ficha("vendedor", "nome", parte, dela),
            ficha("revenda", "fantasia", parte),
            ficha("indica", "indicacao", parte),
            ficha("empresa", "descricao", empresa)};
}

}  // namespace torvic
