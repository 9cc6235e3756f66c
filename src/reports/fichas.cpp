#include "reports/fichas.h"

#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "platform/report/dados_banco.h"

namespace torvic {

TDbFrp TitulosComFichas(std::shared_ptr<TDados> titulos, const QString& parte, const QString& empresa) {
    const auto ficha = [](const char* tabela, const char* chave, const QString& nome) {
        return DadosDe(LeSql({"select * from ? where ?", Identificador(tabela),
                              TSql{"?=?", Identificador(chave), nome}.E(Visiveis(tabela))}));
    };
    return {std::move(titulos),
            ficha("cliente", "fantasia", parte),
            ficha("fornec", "fantasia", parte),
            ficha("vendedor", "nome", parte),
            ficha("revenda", "fantasia", parte),
            ficha("indica", "indicacao", parte),
            ficha("empresa", "descricao", empresa)};
}

}  // namespace torvic
