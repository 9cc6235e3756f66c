/*
 * Records in `fatotitulo` when columns of a title were noted, one row for each column, and only
 * where `TrocaTitulos` holds.
 */
#include "common/titulos/anotacoes.h"

#include "common/sessao/filial.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"

namespace torvic {

void LembraAnotacoes(const TTransacaoDeTitulos&, qint64 titulo, const QStringList& colunas) {
    if (colunas.isEmpty() || !TrocaTitulos()) return;
    // Earlier rows for these columns go first, so noting one again renews its time.
    GravaSql({"delete from fatotitulo where id_titulo=? and fato=? and documento in (?)", titulo,
              LetraDe(TFato::Anotacao), colunas});
    std::vector<TSql> fatos;
    for (const QString& coluna : colunas)
        fatos.push_back({"(?,?,0,now(),curdate(),?)", titulo, LetraDe(TFato::Anotacao), coluna});
    GravaSql({"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,documento) values ?", fatos});
}

}  // namespace torvic
