#include "maintenance/troca/pares.h"

#include "db/acesso/pesquisa.h"
#include "db/schema/reparos.h"

namespace torvic {
namespace {

TSql ComoNome(const QString& coluna) {
    return {"convert(rtrim(ifnull(?,'')) using latin1)", Identificador(coluna)};
}

/// Sixteen bytes that are the same for rows that agree in the columns, however long these are.
TSql Resumo(const QStringList& colunas) {
    std::vector<TSql> partes;
    for (const QString& coluna : colunas) partes.push_back({"ifnull(hex(weight_string(?)),'')", ComoNome(coluna)});
    return {"unhex(md5(concat_ws('|',?)))", partes};
}

TSql OuTodos(const TSql& condicao) {
    return condicao.Vazio() ? TSql("true") : condicao;
}

}  // namespace

TPares::TPares(const TPedidoDePares& pedido)
    : origem_(pedido.Origem),
      id_(Identificador(pedido.Id)),
      chegam_("chegam",
              "(recno bigint primary key, par int, id bigint, vindo bigint, chave binary(16)) engine=MyISAM") {
    TSql entram{"? where (?)", Identificador(origem_), OuTodos(pedido.Entram)};
    if (!pedido.Conhecidos.Vazio()) {
        GravaSql({"insert into chegam (recno,vindo,id,par) select recno,vindo,id,0 from (?) c", pedido.Conhecidos});
        entram += " and recno not in (select recno from chegam where par=0)";
    }
    // Most agree in every column, so the keys of fewer are only made for the rest.
    const TSql inteira = Resumo(pedido.Chave + pedido.Desempates);
    if (GravaSql({"insert into chegam (recno,vindo,chave) select recno,?,? from ?", pedido.IdVindo, inteira, entram}) ==
        0)
        return;

    const TTabelaTemporaria daqui(
        "daqui",
        "(par int primary key auto_increment, antigo bigint, id bigint, tabela int, chave binary(16)) engine=MyISAM");
    const TSql primeira = ComoNome(pedido.Chave.first());
    qint64 livres = 0;
    for (std::size_t i = 0; i < pedido.Daqui.size(); ++i) {
        livres += GravaSql(
            {"insert into daqui (antigo,id,tabela,chave) select recno,nullif(?,0),?,? from ? "
             "where (?) and ? in (select ? from ?) and coalesce(?,0) not in (select id from chegam where par=0)",
             id_, i, inteira, Identificador(pedido.Daqui[i].Tabela), OuTodos(pedido.Daqui[i].Condicao), primeira,
             primeira, entram, id_});
    }
    for (qsizetype i = pedido.Desempates.size(); livres > 0; --i) {
        livres -= Pareia();
        if (i == 0 || livres == 0) break;
        GravaSql("delete daqui from chegam straight_join daqui on daqui.par=chegam.par");
        const TSql resumo = Resumo(pedido.Chave + pedido.Desempates.first(i - 1));
        GravaSql({"update chegam set chave=(select ? from ? o where o.recno=chegam.recno) where par is null", resumo,
                  Identificador(origem_)});
        for (std::size_t j = 0; j < pedido.Daqui.size(); ++j) {
            GravaSql({"update daqui set chave=(select ? from ? o where o.recno=daqui.antigo) where tabela=?", resumo,
                      Identificador(pedido.Daqui[j].Tabela), j});
        }
    }
}

/// Of the free rows with one key, the first goes with the first and the second with the second. Those of here are taken
/// in the order of their ids, which a replacement keeps, so that the same package always makes the same pairs. Returns
/// how many it made.
qint64 TPares::Pareia() {
    const TTabelaTemporaria fila("fila",
                                 "(primary key (chave,ordem)) engine=MyISAM select par,id,chave,"
                                 "row_number() over (partition by chave order by id,antigo) ordem from daqui");
    return GravaSql(
        "update (select recno,chave,row_number() over (partition by chave order by recno) ordem from chegam "
        "where par is null) livres straight_join fila on fila.chave=livres.chave and fila.ordem=livres.ordem "
        "straight_join chegam c on c.recno=livres.recno "
        "set c.par=fila.par,c.id=fila.id");
}

void TPares::AceitaIdsAcimaDe(qint64 ultimo) {
    GravaSql({"update chegam set id=vindo where id is null and vindo>?", ultimo});
}

void TPares::Numera(qint64 ultimo) {
    NumeraLinhas(TcDb->Rede, "chegam", "id", "id is null", std::max(ultimo, UltimoRegistro("chegam", "id")));
}

TSql TPares::Id() const {
    return {"(select id from chegam where chegam.recno=?.recno)", Identificador(origem_)};
}

}  // namespace torvic
