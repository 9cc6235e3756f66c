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

TSql ColunaDeResumo(qsizetype desempates) {
    return Identificador("chave" + QString::number(desempates));
}

TSql OuTodos(const TSql& condicao) {
    return condicao.Vazio() ? TSql("true") : condicao;
}

}  // namespace

TPares::TPares(const TPedidoDePares& pedido) : origem_(pedido.Origem), id_(Identificador(pedido.Id)) {
    std::vector<TSql> colunas;
    std::vector<TSql> definicoes;
    std::vector<TSql> resumos;
    for (qsizetype i = 0; i <= pedido.Desempates.size(); ++i) {
        colunas.push_back(ColunaDeResumo(i));
        definicoes.push_back({"? binary(16)", colunas.back()});
        resumos.push_back(Resumo(pedido.Chave + pedido.Desempates.first(i)));
    }
    chegam_.emplace("chegam",
                    TSql{"(recno bigint primary key, par int, id bigint, vindo bigint, ?) engine=MyISAM", definicoes});
    TSql entram{"? where (?)", Identificador(origem_), OuTodos(pedido.Entram)};
    if (!pedido.Conhecidos.Vazio()) {
        GravaSql({"insert into chegam (recno,vindo,id,par) select recno,vindo,id,0 from (?) c", pedido.Conhecidos});
        entram += " and recno not in (select recno from chegam where par=0)";
    }
    if (GravaSql({"insert into chegam (recno,vindo,?) select recno,?,? from ?", colunas, pedido.IdVindo, resumos,
                  entram}) == 0)
        return;

    const TTabelaTemporaria daqui(
        "daqui", {"(par int primary key auto_increment, antigo bigint, id bigint, ?) engine=MyISAM", definicoes});
    const TSql primeira = ComoNome(pedido.Chave.first());
    qint64 livres = 0;
    for (const TCandidatos& candidatos : pedido.Daqui) {
        livres += GravaSql(
            {"insert into daqui (antigo,id,?) select recno,nullif(?,0),? from ? "
             "where (?) and ? in (select ? from ?) and coalesce(?,0) not in (select id from chegam where par=0)",
             colunas, id_, resumos, Identificador(candidatos.Tabela), OuTodos(candidatos.Condicao), primeira, primeira,
             entram, id_});
    }
    for (qsizetype i = pedido.Desempates.size(); i >= 0 && livres > 0; --i) {
        livres -= Pareia(ColunaDeResumo(i));
        if (i > 0 && livres > 0) GravaSql("delete daqui from chegam straight_join daqui on daqui.par=chegam.par");
    }
}

/// Of the free rows with one key, the first goes with the first and the second with the second. Those of here are taken
/// in the order of their ids, which a replacement keeps, so that the same package always makes the same pairs. Returns
/// how many it made.
qint64 TPares::Pareia(const TSql& chave) {
    const TTabelaTemporaria fila("fila", {"(primary key (chave,ordem)) engine=MyISAM select par,id,? chave,"
                                          "row_number() over (partition by ? order by id,antigo) ordem from daqui",
                                          chave, chave});
    return GravaSql(
        {"update (select recno,? chave,row_number() over (partition by ? order by recno) ordem from chegam "
         "where par is null) livres straight_join fila on fila.chave=livres.chave and fila.ordem=livres.ordem "
         "straight_join chegam c on c.recno=livres.recno "
         "set c.par=fila.par,c.id=fila.id",
         chave, chave});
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
