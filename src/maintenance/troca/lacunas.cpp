/*
 * Fills blank columns of two matching rows through SQL updates that join `la`, the table with the
 * arriving rows, to `aqui`, the table they are bound for. Each public method picks its own way to
 * match the rows, gets its assignments from `Completadas` and puts them into one `set`.
 * `ApagadosAgora` first tells which blanks are deletions that must stay blank. It also notes them
 * here, so it has to run once for each batch of arrivals.
 */
#include "maintenance/troca/lacunas.h"

#include <QSet>

#include "common/tabelas/enderecos.h"
#include "common/tabelas/referencias.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/pares.h"
#include "platform/texto.h"

namespace torvic {

void TLacunas::CompletaOsDaFilial(const QString& id, const QString& nome) const {
    const std::vector<TSql> completadas =
        Completadas("la", "aqui", {"recno", "id_pessoa", id, nome, "empresa", "demissao"}, ApagadosAgora("id_pessoa"));
    // With no column to fill, the update would have an empty `set`, which is no valid SQL.
    if (completadas.empty()) return;
    // Suppliers have no index by their id.
    const TSql mesmo =
        novos_.Destino == "fornec" ? TSql("force index (cliente) on aqui.fantasia=la.fantasia and") : TSql("on");
    // For a supplier whose pair is marked `achado`, the name must not have been given up since the
    // record here was made. Without an `inclusao` the limit is 0, so a removal at any time rules
    // the pair out.
    TSql conhecido = "true";
    // Where somebody lost that name at the head office since, it may mean whoever got it then.
    if (novos_.Destino == "fornec" && captura_.Mudancas)
        conhecido =
            "not achado or not exists (select 1 from excluidosla where quem=la.fantasia and "
            "momento>=coalesce(aqui.inclusao,0))";
    // An older program may have narrower columns.
    GravaSql(
        {"update ignore (?) p join ? la using (recno) straight_join ? aqui ? aqui.?=p.id set ? where p.id>0 and (?)",
         TPares::Gemeos, Identificador(novos_.Origem), Identificador(novos_.Destino), mesmo, Identificador(id),
         TSql::Junta(completadas, ","), conhecido});
}

void TLacunas::CompletaRegistradosNosDois() const {
    const QStringList proprias{"recno",   "id_cliente",  "id_pessoa",       "fantasia",
                               "empresa", "id_vendedor", "vendedorarquivo", "atualizado"};
    std::vector<TSql> mudancas;
    for (const auto& [um, outro] : {std::pair(TSql("la"), TSql("aqui")), {TSql("aqui"), TSql("la")}}) {
        mudancas.push_back(TSql::Junta(Completadas(um, outro, proprias), ","));
        // Both directions start from the same columns, so this leaves before anything is written.
        if (mudancas.back().Vazio()) return;
    }
    // The one that stays is later than either was, or the next list would empty it again.
    if (captura_.TemColuna("cliente", "atualizado"))
        mudancas.push_back(
            "la.atualizado=la.atualizado+interval 1 second,aqui.atualizado=aqui.atualizado+interval 1 second");
    // Each change is an update of its own, and all repeat the same join and condition. That works
    // because the columns they test are in `proprias` and keep their values. Identities 0 and 57
    // qualify, while 57 and 57 do not.
    for (const TSql& mudanca : mudancas)
        GravaSql(
            {"update ignore (?) p join ? la using (recno) straight_join cliente aqui force index "
             "(clientefantasia) on aqui.fantasia=la.fantasia and aqui.id_cliente=p.id set ? where p.id>0 and "
             "(la.id_pessoa>0 or aqui.id_pessoa>0) and la.id_pessoa<>aqui.id_pessoa",
             TPares::GemeosAchados, Identificador(novos_.Origem), mudanca});
}

void TLacunas::CompletaFormasDaFilial() const {
    const QStringList taxas{"administracao", "tarifa", "dias"};
    if (captura_.AsQueTem(novos_.Destino, taxas).size() < taxas.size()) return;
    // The subquery yields one row for each arriving name: that of the same company if there is
    // one, else the lowest `recno`. With recno 4 of company A and 9 of company B, a form of B
    // takes 9, and one of C takes 4.
    const auto completa = [&](const std::vector<TSql>& colunas, const TSql& quais) {
        if (colunas.empty()) return;
        GravaSql(
            {"update ignore ? la join formapag aqui on aqui.recno=(select f.recno from formapag f where "
             "f.descricao=la.descricao order by coalesce(f.empresa,'')=coalesce(la.empresa,'') desc,f.recno limit "
             "1) set ? where ?",
             Identificador(novos_.Origem), TSql::Junta(colunas, ","), quais});
    };
    const std::map<QString, QStringList> apagados = ApagadosAgora("descricao");
    completa(Completadas("la", "aqui", taxas + QStringList{"recno", "id_formapag", "descricao", "empresa"}, apagados,
                         "descricao"),
             "true");
    // A fee, a charge and days belong together, and blanks among them may be meant.
    std::vector<TSql> daqui;
    // The fixed first entry keeps `not in` from getting an empty list when no deletion is known.
    TSql semTaxa{"la.descricao not in (?)",
                 QStringList{""} + (apagados.contains("taxa") ? apagados.at("taxa") : QStringList())},
        comTaxa;
    for (const QString& nome : taxas) {
        const TSql taxa = Identificador(nome);
        daqui.push_back({"la.?=aqui.?", taxa, taxa});
        semTaxa.E({"coalesce(la.?,0)=0", taxa});
        comTaxa.Ou({"aqui.?<>0", taxa});
    }
    // All three are copied or none: 0, 0, 0 there and 2, 0, 30 here gives 2, 0, 30, but 0, 0, 30
    // there stays as it came.
    completa(daqui, semTaxa.E(comTaxa));
}

std::map<QString, QStringList> TLacunas::ApagadosAgora(const QString& quem) const {
    QSet<QByteArray> sabidas;
    for (const TMudancaDeNome& mudanca : MudancasDaqui()) sabidas << TextoDasMudancas({mudanca});
    QSet<QString> vindos;
    for (const QString& nome : LeSql({"select ? from ?", Identificador(quem), Identificador(novos_.Origem)}).Textos())
        vindos << ChaveDoNome(nome);
    const TMudancasDeNome deLa = captura_.MudancasDeLa();
    const TMudancasDeNome formas = MudancasDe("formapagamento", deLa);
    std::map<QString, QStringList> apagados;
    for (const TMudancaDeNome& mudanca : deLa) {
        const auto& [campo, deQuem, coluna, momento] = mudanca;
        // The text includes the moment, so the same value deleted again later counts as news.
        if (campo != ValorApagado || sabidas.contains(TextoDasMudancas({mudanca}))) continue;
        // Only forms of payment go by a name, which may have changed since.
        const QString atual = NomeAtual(deQuem, momento, formas);
        // A deletion whose row does not arrive now is not noted either, and still counts when that
        // row comes.
        if (!vindos.contains(ChaveDoNome(atual))) continue;
        apagados[coluna] << atual;
        AnotaRenome(campo, deQuem, coluna, momento);
    }
    return apagados;
}

std::vector<TSql> TLacunas::Completadas(const TSql& um, const TSql& outro, const QStringList& menos,
                                        const std::map<QString, QStringList>& apagados, const QString& quem) const {
    QStringList colunas;
    for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, novos_.Destino)) colunas << coluna.Nome.toLower();
    std::vector<TSql> completadas;
    for (const QString& nome : captura_.AsQueTem(novos_.Destino, colunas)) {
        if (menos.contains(nome) || novos_.Trocas.contains(nome)) continue;
        const TSql coluna = Identificador(nome);
        // Null and empty text are blank, but a zero is not, as `coalesce` with a text turns it
        // into '0'.
        TSql vazia{"coalesce(?.?,'')=''", um, coluna};
        // The registries of clients and suppliers fill it in.
        if (nome == "nome" && novos_.Destino != "vendedor")
            vazia = {"coalesce(?.nome,'') in ('',?.fantasia) and ?.nome<>''", um, um, outro};
        // Part of an address is only taken if the streets do not contradict each other, or a town
        // could end up beside another one's street. The test still holds if the same update has
        // already filled in the street.
        if (const QString rua = RuaDe(nome); captura_.TemColuna(novos_.Destino, rua)) {
            const TSql sua{"coalesce(?.?,'')", um, Identificador(rua)};
            const TSql outra{"coalesce(?.?,'')", outro, Identificador(rua)};
            vazia.E({"? in ('',?) or ?=''", sua, outra, outra});
        }
        if (apagados.contains(nome)) {
            // By its text an identity would be compared as a number with few digits.
            std::vector<qint64> pessoas;
            for (const QString& pessoa : apagados.at(nome)) pessoas.push_back(pessoa.toLongLong());
            const TSql deles = quem == "id_pessoa" ? TSql{"?", pessoas} : TSql{"?", apagados.at(nome)};
            vazia.E({"?.? not in (?)", um, Identificador(quem), deles});
        }
        // A column that is not blank is set to its own value, so one statement serves rows with
        // different gaps.
        completadas.push_back({"?.?=if(?,?.?,?.?)", um, coluna, vazia, outro, coluna, um, coluna});
    }
    return completadas;
}

}  // namespace torvic
