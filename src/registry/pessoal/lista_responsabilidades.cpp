/*
 * Fills a checklist from the activity catalogue and hands its ticks to the staff row as lines of
 * ids. Nothing is written to the database here: Gravou in regras_vendedor.cpp stores the ids,
 * after comparing lidas_ with what the table holds by then.
 */
#include "registry/pessoal/lista_responsabilidades.h"

#include "db/acesso/comandos.h"
#include "registry/pessoal/regras_vendedor.h"

namespace torvic {

TListaDeResponsabilidades::TListaDeResponsabilidades(TDataset& ficha) : ficha_(ficha) {
    setObjectName("responsabilidades");
    AoAlterar += [this] { PassaParaFicha(); };
}

void TListaDeResponsabilidades::Carrega() {
    const QStringList lidas = ResponsabilidadesDe(ficha_["id_vendedor"].Valor());
    lidas_ = lidas.isEmpty() ? "" : lidas.join('\n');
    const TResultado atividades =
        LeSql({"select recno,nomeatividade,recno in (select id_atividade from vendedoratividade where id_vendedor=?) "
               "atribuida from icatividade order by nomeatividade",
               ficha_["id_vendedor"].Valor()});
    // Ids and items come from the same result in the same order, which lets PassaParaFicha find
    // the id of item i at ids_[i].
    ids_ = atividades.Textos();
    clear();
    for (const TLinha& atividade : atividades)
        Adiciona(atividade["nomeatividade"].Texto(), atividade["atribuida"].Inteiro() != 0);
}

void TListaDeResponsabilidades::PassaParaFicha() {
    QStringList marcadas;
    for (int i = 0; i < count(); ++i) {
        if (item(i)->checkState() == Qt::Checked) marcadas << ids_[i];
    }
    // A refused edit takes the tick back.
    if (!Protege([this] { ficha_.Edita(); })) return Carrega();
    ficha_["responsabilidadeslidas"] = lidas_;
    // Gravou skips a null field, so clearing the last tick must still hand over a value.
    ficha_["responsabilidades"] = marcadas.isEmpty() ? "" : marcadas.join('\n');
}

}  // namespace torvic
