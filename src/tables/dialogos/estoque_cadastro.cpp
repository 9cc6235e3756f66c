#include "tables/dialogos/estoque_cadastro.h"

#include "db/acesso/comandos.h"
#include "platform/widgets/controles/edit.h"

namespace torvic {

TEstoqueCadastro::TEstoqueCadastro(qint64 recno) : TForm("Estoque Cadastro", "EstoqueCadastro") {
    const TLinha item = LeSql({"select * from estoque where recno=?", recno}).Primeira();
    const auto campo = [&](const QString& rotulo, const QString& coluna) {
        return TItem(rotulo, EditFixo(item[coluna].Texto()));
    };
    Monta(
        {Linha(
             {{"Registro", EditFixo(QString::number(recno))}, campo("Empresa", "empresa"), campo("Código", "codigo")}),
         campo("Descrição", "descricao"),
         Grupo("Fiscal", {Linha({campo("Situação tributária", "tributaria"), campo("Natureza", "natureza"),
                                 campo("CEST", "cest")})})});
    Rodape()->AdicionaSaida();
}

}  // namespace torvic
