#include "maintenance/troca/titulos/fatos.h"

#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"

namespace torvic {
namespace {

/// Another activity of here has got the number of the one that such a title billed.
bool TemOutroDono(const QString& atividade, TData emissao) {
    return std::ranges::any_of(std::array{"atendcli", "concluid"}, [&](const char* tabela) {
        return Existe(tabela, {"numero=? and date(inicio)>?", atividade, emissao});
    });
}

}  // namespace

TSql FatosQueVao(const TSql& fatos, const TSql& daquelaPonta) {
    return {
        "(select group_concat(distinct case f.fato when 'B' then 'O' when 'O' then if(?='S','B','O') else f.fato end,"
        "f.numero order by f.recno separator '\\n') from ? f where f.id_titulo=t.id_titulo and (f.fato in ('J','M') or "
        "f.fato in ('B','O') and f.numero like 'AT-%' or f.fato in ('D','F') and f.numero like 'OS%'))",
        daquelaPonta, fatos};
}

void GuardaFatos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam) {
    // What a title had before it was split here says nothing of the split that comes in its place.
    GravaSql(
        "delete f from versoes v straight_join fatotitulo f on f.id_titulo=v.id_titulo and f.fato='D' where v.entra "
        "and v.letra='D' and v.unidade is not null");
    TSql fatos = "o.fatos";
    if (chegam.AsQueTem({"fatos"}).isEmpty()) {
        // An older installation tells one activity, and perhaps the order.
        const TSql ordem = chegam.AsQueTem({"ordem"}).isEmpty() ? TSql("null") : "concat('D',nullif(o.ordem,''))";
        fatos = {"concat_ws('\\n',concat(if(o.defora='S','B','O'),nullif(o.atividade,'')),?)", ordem};
    }
    std::vector<TFatoDeTitulo> novos;
    for (const TLinha& t :
         LeSql({"select o.id_titulo,? fatos,if(v.entra and o.documento like 'AT-%',left(o.documento,30),'') documento,"
                "o.datadocumento,coalesce(o.vinculo,'') in ('','S') proprio,o.empresa<=>? nossa,v.entra,v.versaoaqui "
                "is null novo,a.documento<>o.documento corrigido,(select group_concat(f.fato,f.numero separator '\\n') "
                "from fatotitulo f where f.id_titulo=o.id_titulo and f.fato in ('B','D','F','J','M','O')) conhecidos "
                "from versoes v straight_join ? o using (recno) left join recpag a on a.id_titulo=v.id_titulo where "
                "v.entra or v.casa is not null having fatos>'' or documento>''",
                fatos, chegam.Escopo.Empresa, chegam.Origem})) {
        const QStringList conhecidos = t["conhecidos"].Texto().split('\n');
        const auto anota = [&](TFato fato, const QString& numero) {
            if (!conhecidos.contains(LetraDe(fato) + numero))
                novos.push_back({.Titulo = t["id_titulo"].Inteiro(),
                                 .Fato = fato,
                                 .Numero = numero,
                                 .Documento = fato == TFato::DeFora ? chegam.Escopo.Empresa : QString()});
        };
        const bool entra = t["entra"].Inteiro() != 0, novo = entra && t["novo"].Inteiro() != 0;
        const QString documento = t["documento"].Texto(), todos = t["fatos"].Texto();
        QStringList daqui, deFora;
        if (!documento.isEmpty()) deFora << documento;
        for (const QString& linha : todos.split('\n', Qt::SkipEmptyParts)) {
            const auto fato = static_cast<TFato>(linha[0].toLatin1());
            const QString numero = linha.mid(1), atividade = numero.section("-F", 0, 0);
            if (fato == TFato::Cobranca && t["nossa"].Inteiro() != 0 &&
                !TemOutroDono(atividade, t["datadocumento"].Data())) {
                daqui << numero;
            } else if (fato == TFato::Cobranca || fato == TFato::DeFora) {
                if (!documento.startsWith(numero)) deFora << numero;
            } else if (entra || fato == TFato::OrdemDeServico) {
                // An order writes no title of a group.
                anota(fato, numero);
            }
        }
        // Activities do not travel, and have the numbers of others here. But what came from here may come back after a
        // restored backup, and then bills its own again. A clone bills another month.
        const bool cobrava = !conhecidos.filter(QRegularExpression("^[BO]")).isEmpty();
        if (!daqui.isEmpty()) {
            for (const QString& numero : daqui) {
                if (novo && t["proprio"].Inteiro() != 0 && !numero.contains("-C"))
                    anota(TFato::Cobranca, numero.section("-F", 0, 0));
            }
        } else if (novo || (entra && t["corrigido"].Inteiro() != 0 && !cobrava)) {
            for (const QString& numero : deFora) anota(TFato::DeFora, numero);
        }
    }
    AnotaFatos(transacao, novos);
}

}  // namespace torvic
