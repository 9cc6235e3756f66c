#include "maintenance/troca/titulos/avisos.h"

#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/comparacao.h"
#include "maintenance/troca/titulos/conflitos.h"
#include "maintenance/troca/titulos/noticias.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Somebody may have restored the backup to have them back. If it was the titles alone, the same deletion is still
/// remembered here.
QStringList AvisosDosExcluidosDeNovo(const TTitulosQueChegam& chegam) {
    TSql deNovo{
        "exists (select 1 from ? o join fatotitulo f using (id_titulo) where o.recno=v.recno and f.fato='X' and "
        "f.data=date(o.datahoraatualizado))",
        chegam.Origem};
    if (chegam.Captura.Mudancas && VoltouAUmBackup(chegam.Escopo.Empresa, *chegam.Captura.Mudancas)) deNovo = "true";
    QStringList excluidos;
    for (const char* tabela : {"recpag", "hstconta"}) {
        excluidos += LeSql({"select concat_ws(' de ',t.documento,t.cliente) from versoes v straight_join ? t using "
                            "(id_titulo) where v.entra and v.letra='X' and v.raiz=v.id_titulo and ? order by t.recno",
                            Identificador(QString(tabela)), deNovo})
                         .Textos();
    }
    if (excluidos.isEmpty()) return {};
    return {"Saíram daqui títulos que tinham sido excluídos depois do backup restaurado: " +
            OsPrimeiros(excluidos, 10) + ". Se o backup era para recuperá-los, lance-os de novo."};
}

/// Two suppliers of one name, such as the landlords of both, are known at the head office as one: its new name for him,
/// or its correction, may give the branch's bill to somebody else.
QStringList AvisosDeQuemRecebe(const TTitulosQueChegam& chegam) {
    if (chegam.Regra.ExcluiSoOsSeus || chegam.Regra.DeCaptura()) return {};
    const auto comoSePaga = [](const char* tabela) {
        return TSql{
            "coalesce((select concat_ws(' ',f.pix,f.dadosbancarios) from fornec f where f.fantasia=? order by "
            "coalesce(f.empresa,'')=? desc,f.recno limit 1),'')",
            Identificador(QString(tabela) + ".cliente"), Identificador(QString(tabela) + ".empresa")};
    };
    const QStringList contas =
        LeSql(
            {"select concat('[',t.documento,'] era de [',t.cliente,'], e agora é de [',o.cliente,']') from versoes v "
             "straight_join ? o using (recno) straight_join recpag t on t.id_titulo=v.id_titulo where v.entra and "
             "v.letra='A' and v.nossa and t.tipo in (?) and o.cliente<>t.cliente and trim(?)<>trim(?) order by v.recno",
             chegam.Origem, CodigosDaFamilia(TFamiliaTitulo::Pagar), comoSePaga("o"), comoSePaga("t")})
            .Textos();
    if (contas.isEmpty()) return {};
    return {"A Matriz passou contas a pagar a outro fornecedor: " + OsPrimeiros(contas, 10) +
            ". Confira a quem pagar, e corrija a conta se for o caso."};
}

/// Each end may have made an agreement of a title, or of a part of a split, or deleted there what the other one
/// renegotiated. What an agreement leaves in the place of a title is new at the other end.
QStringList AvisosDosAcordos(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    for (const TLinha& t :
         LeSql({"select distinct r.documento,r.cliente,v.letraaqui<=>'X' from versoes v straight_join ? r using "
                "(recno) where v.letra='R' and (v.letraaqui in ('R','X') or v.letraaqui is null and exists (select 1 "
                "from hstcobra h where h.id_origem=r.id_origem and h.vinculo='S' and h.documento=r.documento and "
                "h.datavencimento=r.datavencimento and h.id_titulo<>r.id_titulo)) and (r.cliente,?) in (select "
                "p.cliente,? from versoes n straight_join ? p using (recno) where n.entra and n.versaoaqui is null and "
                "n.letra in ('A','P') and p.documento like 'CO-%') and (r.cliente,?) not in (select p.cliente,? from "
                "versoes n straight_join ? p using (recno) where n.versaoaqui is not null and p.documento like 'CO-%')",
                chegam.Origem, NumeroDoAcordo, NumeroDaParcela, chegam.Origem, NumeroDoAcordo, NumeroDaParcela,
                chegam.Origem})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi " +
                      (t[2].Inteiro() != 0
                           ? "excluído aqui, e parcelado na outra instalação. Ficou o parcelamento: se o título "
                             "foi lançado de novo, exclua o novo."
                           : "parcelado nas duas instalações. Ficaram os dois parcelamentos: combine com a outra "
                             "qual vale, e exclua as parcelas do outro.");
    }
    return avisos;
}

/// Each end may have given a seller his commission on a title, or on what came of it, before it heard of the other's.
/// By his name the server would read all that he ever had, for each of them.
QStringList AvisosDasComissoes(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const auto outra = [](const TSql& tabela) {
        return TSql{
            "exists (select 1 from ? t force index (id_origem) where t.id_origem=c.id_origem and t.vinculo='C' and "
            "t.cliente=c.cliente and t.id_titulo<>c.id_titulo)",
            tabela};
    };
    // It was deleted here, or gave way: whoever deletes one at the other end sees its commission there.
    const TSql semTitulo =
        "not exists (select 1 from recpag t where t.id_titulo=c.id_origem union all select 1 from hstconta t where "
        "t.id_titulo=c.id_origem union all select 1 from hstcobra t where t.id_titulo=c.id_origem union all select 1 "
        "from fatotitulo f where f.id_titulo=c.id_origem and f.fato='X' and f.documento is null)";
    // What came of a title is read one by one, and a first package has the commissions of years.
    const TDataHora desde = NoticiasDesde(chegam).DeLa;
    for (const TLinha& c :
         LeSql({"select distinct c.cliente,c.documento,c.id_origem,? or ?,coalesce(c.datahoraatualizado>?,false),? "
                "from ? c straight_join versoes v using (recno) where v.entra and v.versaoaqui is null and "
                "c.vinculo='C'",
                outra("recpag"), outra("hstconta"), desde, semTitulo, chegam.Origem})) {
        const bool mesmoTitulo = c[3].Inteiro() != 0, nova = c[4].Inteiro() != 0;
        if (nova && c[5].Inteiro() != 0)
            avisos << "[" + c[0].Texto() + "] tem comissão sobre [" + c[1].Texto() +
                          "], e esse título não ficou: veja se ela ainda vale, ou se ele tem outra pelo mesmo valor.";
        if (!mesmoTitulo && !(nova && Navegacao.TemOutraComissao(c[0].Texto(), c[2].Inteiro()))) continue;
        avisos << "[" + c[0].Texto() + "] tem duas comissões sobre [" + c[1].Texto() +
                      "], uma de cada instalação: combine com a outra qual das duas excluir.";
    }
    return avisos;
}

/// Each end may have posted what remained to be paid of a title, before it heard of the other's, and even have made an
/// agreement of it.
QStringList AvisosDosRestos(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const TSql aReceber{"o.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)};
    const auto avisa = [&](const TSql& tabela, const TSql& quais) {
        for (const TLinha& resto :
             LeSql({"select distinct s.cliente,s.documento from ? o straight_join versoes v using (recno) "
                    "straight_join ? s on s.id_origem=o.id_origem and s.vinculo='S' where v.entra and v.versaoaqui is "
                    "null and o.vinculo='S' and ? and s.id_titulo not in (select id_titulo from versoes)",
                    chegam.Origem, tabela, quais})) {
            avisos << "O que faltava pagar de [" + resto[0].Texto() + "] foi lançado em cada instalação, como [" +
                          resto[1].Texto() + "]: combine com a outra qual dos dois excluir.";
        }
    };
    avisa("recpag", TSql(aReceber).Ou("v.letra='R'").E({"s.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)}));
    avisa("hstcobra", aReceber);
    return avisos;
}

/// Each end may have posted one document, as the accounts form lets nobody do unasked. An agreement, a commission and
/// what is posted with a payment have their own notices.
QStringList AvisosDosLancadosNosDois(const TTitulosQueChegam& chegam) {
    const TDataHora desde = NoticiasDesde(chegam).Daqui;
    if (!chegam.Captura.Mudancas || desde.Vazia()) return {};
    QStringList avisos;
    for (const TLinha& t : LeSql(
             {"select distinct t.documento,t.cliente from versoes v straight_join ? o using (recno) straight_join "
              "(select id_titulo,documento,empresa,cliente,valorprevisto,datavencimento,vinculo,documentoauxiliar from "
              "recpag where datahoraatualizado>? and documento>'') t on t.documento=o.documento and "
              "t.empresa=o.empresa and "
              "t.cliente=o.cliente and "
              "t.valorprevisto=o.valorprevisto and t.datavencimento<=>o.datavencimento where v.entra and v.versaoaqui "
              "is null and v.letra in ('A','P') and o.documento>'' and o.documento not like 'CO-%' and "
              "coalesce(o.vinculo,'')='' and coalesce(t.vinculo,'')='' and coalesce(t.documentoauxiliar,'') not like "
              "'DT%' and t.id_titulo not in (select id_titulo from versoes)",
              chegam.Origem, desde})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() +
                      "] foi lançado em cada instalação: se é o mesmo, combine com a outra qual dos dois excluir.";
    }
    return avisos;
}

/// Each end may have deleted a title of an activity, and one of them posted it anew, which the other did not mean, or
/// did too.
QStringList AvisosDosRelancados(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    // Only whoever deleted it tells its company.
    for (const TLinha& t :
         LeSql({"select distinct t.documento,t.cliente from versoes v straight_join ? o using (recno) straight_join "
                "fatotitulo f on f.id_titulo=v.id_titulo and f.fato=? straight_join recpag t on t.documento=f.numero "
                "and t.empresa=o.documento and coalesce(t.vinculo,'')='' where v.letra='X' and v.letraaqui='X' and "
                "o.datahoraatualizado>?",
                chegam.Origem, LetraDe(TFato::DeFora), chegam.SabemosAte})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() +
                      "] foi excluído nas duas instalações, e lançado de novo: veja com a outra se ele ainda vale, e "
                      "se ela não o lançou também.";
    }
    return avisos;
}

}  // namespace

/// People at a branch may work for another company without noticing: one that was opened in a copy of the head office's
/// folder does so until somebody chooses its own.
QStringList AvisosDosQueNaoEntram(const TTitulosQueChegam& chegam) {
    if (!chegam.Regra.ExcluiSoOsSeus) return {};
    const QStringList novos =
        LeSql({"select if(o.documento>'',o.documento,o.cliente) from versoes v join ? o using (recno) where not "
               "v.nossa and v.versaoaqui is null and v.raiz=v.id_titulo and v.id_titulo>0 and v.letra in ('A','P') "
               "and o.datahoraatualizado>=coalesce(?,0) order by v.recno",
               chegam.Origem, chegam.SabemosAte})
            .Textos();
    if (novos.isEmpty()) return {};
    return {"A filial [" + chegam.Escopo.Empresa + "] lançou títulos para outras empresas, e eles não entraram aqui: " +
            OsPrimeiros(novos, 10) + ". Se são da filial, troque lá a empresa deles e envie de novo."};
}

QStringList AvisosDosQueCedem(const TTitulosQueChegam& chegam, const TVersoes& versoes) {
    return AvisosDosConflitos(chegam, versoes) + AvisosDosAcordos(chegam) + AvisosDosExcluidosDeNovo(chegam) +
           AvisosDeQuemRecebe(chegam);
}

QStringList AvisosDosRepetidos(const TTitulosQueChegam& chegam) {
    return AvisosDasComissoes(chegam) + AvisosDosRestos(chegam) + AvisosDosLancadosNosDois(chegam) +
           AvisosDosRelancados(chegam);
}

}  // namespace torvic
