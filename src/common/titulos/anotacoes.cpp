#include "common/titulos/anotacoes.h"

#include "common/sessao/filial.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"

namespace torvic {

void LembraAnotacoes(const TTransacaoDeTitulos& transacao, qint64 titulo, const QStringList& colunas) {
    if (colunas.isEmpty() || !TrocaTitulos()) return;
    GravaSql({"delete from fatotitulo where id_titulo=? and fato=? and documento in (?)", titulo,
              LetraDe(TFato::Anotacao), colunas});
    std::vector<TSql> fatos;
    for (const QString& coluna : colunas)
        fatos.push_back({"(?,?,0,now(),curdate(),?)", titulo, LetraDe(TFato::Anotacao), coluna});
    GravaSql({"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,documento) values ?", fatos});
    if (!colunas.contains(ContaDoTitulo)) return;
    for (const qint64 parte :
         LeSql({"select id_titulo from recpag where id_origem=? and ?", titulo, VaoJunto}).Inteiros())
        LembraAnotacoes(transacao, parte, {ContaDoTitulo});
}

}  // namespace torvic
