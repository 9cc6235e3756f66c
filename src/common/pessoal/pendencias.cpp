/*
 * Counts what still waits for a member of staff and words it as a message that says how to hand it
 * on. Each function first builds its condition, then counts in the database, and returns an empty
 * text when the count is zero. `saiu` narrows the count of activities but widens that of visits.
 */
#include "common/pessoal/pendencias.h"

#include "common/pessoal/pessoal.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {

QString TrabalhoAberto(const QString& apelido, bool saiu) {
    const auto conta = [](const TSql& consulta) { return LeSql(consulta).Valor().Inteiro(); };
    // The same condition serves twice, the second time negated, so that no activity counts in both
    // figures: responsible for 3, with open parts in 2 of them and in 1 other, gives 3 and 1.
    const TSql responde{"a.responsavel=?", apelido};
    const qint64 atividades = conta({"select count(*) from atendcli a where ?", responde});
    const qint64 partes = saiu ? 0
                               : conta({"select count(distinct a.numero) from andamat f join atendcli a using "
                                        "(numero) where f.atendente=? and ? and not (?)",
                                        apelido, SemData("f.fim"), responde});
    if (atividades + partes == 0) return {};
    return QString(
               "Atividades de [%1] ainda não arquivadas: %2. Outros acompanhamentos abertos: %3.\n"
               "No Ostrela, clique em Filtro e em Limpar, e ponha [%1] em Responsável. Capturar, e depois "
               "Responsabilizar, passa a atividade a outra pessoa (reabra antes a que já foi concluída).\n"
               "Para ver os acompanhamentos, clique em Filtro e em Limpar, e ponha [%1] em Acompanhamento, com "
               "Andamento Não Concluído. Excluir retira cada um.")
        .arg(apelido)
        .arg(atividades)
        .arg(partes);
}

QString VisitasMarcadas(const QString& nome, bool saiu) {
    // Whoever left misses every visit. For the others `AusenteEm` receives a column of `agenda`,
    // so the absence is checked on each visit's own day.
    const TSql semNinguem =
        saiu ? TSql("true")
             : TSql{"exists (select 1 from vendedor where nome=agenda.vendedor and ?)", AusenteEm("date(datainicio)")};
    // The count yields one row even without visits, but the earliest date is then null, so the
    // count is tested before the date is used.
    const TLinha marcadas =
        LeSql({"select count(*),min(datainicio) from agenda where vendedor=? and datainicio>=curdate() and ? and ?",
               nome, SemData("datafim"), semNinguem})
            .Primeira();
    if (marcadas[0].Inteiro() == 0) return {};
    return QString(
               "Visitas marcadas para [%1]: %2, a primeira em %3.\nEm Visitas, deixe o Funcionário em branco para "
               "vê-las, e passe-as a outra pessoa.")
        .arg(nome, marcadas[0].Texto(), Texto(marcadas[1].Data()));
}

}  // namespace torvic
