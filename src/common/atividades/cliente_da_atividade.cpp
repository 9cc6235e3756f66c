#include "common/atividades/cliente_da_atividade.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"

namespace torvic {
namespace {

/// An activity made by hand keeps its creator's sector in place of a company, and a title of no company would never be
/// collected.
QString EmpresaQueCobra(const QString& empresa) {
    return Existe("empresa", "descricao", empresa) ? empresa : Variaveis.EmpresaPadrao;
}

}  // namespace

qint64 IdDoClienteChamado(const QString& nome, const QString& empresa) {
    const QString daqui = EmpresaQueCobra(empresa);
    const TResultado fichas =
        LeSql({"select id_cliente,coalesce(empresa,'')=? from cliente where ? order by ? limit 2", daqui,
               TSql{"fantasia=? and fantasia<>''", nome}.E(Visiveis("cliente")), FichasParaAEmpresa(daqui)});
    return fichas.Total() == 1 || fichas.Valor(0, 1).Inteiro() ? fichas.Valor().Inteiro() : 0;
}

QString EmpresaDaAtividade(const TLinha& atividade) {
    const QString empresa = EmpresaQueCobra(atividade["empresa"].Texto()), nome = atividade["cliente"].Texto();
    const TResultado outra =
        LeSql({"select empresa from cliente where id_cliente=? and id_cliente>0 and fantasia=? and not ?",
               atividade["id_cliente"], nome, FichaChamada("cliente", "fantasia", nome, empresa)});
    return outra.Vazio() ? empresa : outra.Valor().Texto();
}

}  // namespace torvic
