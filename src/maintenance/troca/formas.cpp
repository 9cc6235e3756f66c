#include "maintenance/troca/formas.h"

#include "common/atividades/transacao.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "maintenance/troca/lacunas.h"
#include "maintenance/troca/marcos.h"

namespace torvic {
namespace {

/// What the head office calls by another name now is the same form here, with the titles, clients and settings that
/// name it, unless it was registered here since. Where that one has a new form of the former name, only a change since
/// its last package tells the two.
void SegueFormas(const TBancoDeCaptura& captura) {
    const TMudancasDeNome deLa = MudancasDe("formapagamento", captura.MudancasDeLa());
    if (deLa.empty()) return;
    const TMudancasDeNome daqui = MudancasDe("formapagamento", MudancasDaqui());
    const TDataHora sabemosAte = TemDaMatrizAte(FilialDaqui());
    const TSql origem = Identificador(captura.Tabela("formapag"));
    for (const TLinha& aqui : LeSql(
             {"select min(recno),descricao,coalesce(max(empresa),''),descricao in (select coalesce(descricao,'') from "
              "?) from formapag where descricao<>'' group by descricao having count(*)=1",
              origem})) {
        const QString antigo = aqui[1].Texto();
        const bool temNova = aqui[3].Inteiro() != 0;
        if (temNova && sabemosAte.Vazia()) continue;
        const TDataHora desde = ChamadoDesde(antigo, daqui);
        const QString novo = NomeAtual(antigo, temNova ? std::max(desde, sabemosAte) : desde, deLa);
        if (temNova && (novo == antigo || Existe("formapag", "descricao", novo))) continue;
        if (LeSql({"select 1 from ? where descricao=? and coalesce(empresa,'')=? limit 1", origem, novo, aqui[2]})
                .Vazio())
            continue;
        PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                      {.Antigo = antigo, .Novo = novo, .DeFora = true, .Momento = ChamadoDesde(novo, deLa)});
        if (!Existe("formapag", "descricao", novo))
            GravaSql({"update formapag set descricao=? where recno=?", novo, aqui[0]});
    }
}

}  // namespace

void FundeFormas(const TBancoDeCaptura& captura, TTraslado novos, const TSql& saem) {
    const TSql origem = Identificador(novos.Origem);
    if (captura.TemColuna("formapag", "clienteconta")) {
        novos.Trocas["clienteconta"] = {
            "if(?.clienteconta in (select clienteconta from conta),?.clienteconta,(select f.clienteconta from "
            "formapag f where f.descricao=?.descricao order by f.recno limit 1))",
            origem, origem, origem};
    }
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(TravaDosTitulos);
    transacao.TravaAteOFim(TravaDasAtividades);
    SegueFormas(captura);
    TLacunas(captura, novos).CompletaFormasDaFilial();
    SubstituiRegistros(novos, TSql(saem).E({"(descricao in (select descricao from ?) or not exists (select 1 from "
                                            "(select formapagamento from recpag union select formapagamento from "
                                            "hstconta union select formapagamento from cliente) t where "
                                            "t.formapagamento=formapag.descricao))",
                                            origem}));
    transacao.Confirma();
}

}  // namespace torvic
