#include "maintenance/troca/titulos/avisos.h"

#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/comparacao.h"
#include "maintenance/troca/titulos/correcoes.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QStringList AvisosDosRenegociados(const TTitulosQueChegam& chegam) {
    QStringList avisos =
        AvisosDosTitulos(chegam, chegam.Tabela,
                         "select id_titulo from versoes where raiz=id_titulo and entra and letra in ('A','P') and "
                         "letraaqui='R'",
                         RenegociadoLa) +
        AvisosDosTitulos(chegam, chegam.Tabela,
                         "select id_titulo from versoes where raiz=id_titulo and entra and letra='P' and unidade in "
                         "(select unidade from versoes where letra='D' and letraaqui in ('R','X'))",
                         SubstituidoLa) +
        AvisosDosTitulos(chegam, "recpag",
                         "select id_titulo from versoes where raiz=id_titulo and not entra and letra='R' and letraaqui "
                         "in ('A','P')",
                         RenegociadoLa);
    for (const TLinha& t :
         LeSql({"select distinct r.documento,r.cliente,v.letraaqui='X' from versoes v straight_join ? r using "
                "(recno) where v.letra='R' and v.letraaqui in ('R','X') and (r.cliente,?) in (select p.cliente,? "
                "from versoes n straight_join ? p using (recno) where n.entra and n.versaoaqui is null and n.letra "
                "in ('A','P') and p.documento like 'CO-%')",
                chegam.Origem, NumeroDoAcordo, NumeroDaParcela, chegam.Origem})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi " +
                      (t[2].Inteiro() != 0
                           ? "excluído aqui, e parcelado na outra instalação. Ficou o parcelamento: se o título "
                             "foi lançado de novo, exclua o novo."
                           : "parcelado nas duas instalações. Ficaram os dois parcelamentos: combine com a outra "
                             "qual vale, e exclua as parcelas do outro.");
    }
    return avisos;
}

/// Whoever deleted a title that stays may have posted it anew.
QStringList AvisosDosExcluidosLa(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const auto avisa = [&](const QString& tabela, const TSql& quais) {
        avisos += AvisosDosTitulos(
            chegam, tabela, {"select id_titulo from versoes where raiz=id_titulo and unidade is null and ?", quais},
            "na outra instalação foi excluído. Ele ficou: se foi lançado de novo, exclua o novo.");
    };
    avisa(chegam.Tabela, "entra and letra in ('A','P') and letraaqui='X'");
    // A card's fee or an excess that was deleted alone is not in what comes in with its title.
    for (const char* tabela : {"recpag", "hstconta"}) {
        avisa(tabela, {"not entra and letra='X' and letraaqui in ('A','P') and not exists (select 1 from ? p join "
                       "versoes t on t.id_titulo=p.id_origem where versoes.parte and p.id_titulo=versoes.id_titulo "
                       "and t.entra)",
                       Identificador(QString(tabela))});
    }
    return avisos;
}

/// Both ends may have been paid before one heard of the other, or one paid and the other undone a payment of its own.
/// Only the later of these stays, so a payment that gives way is named, unless both posted the same one. One that came
/// from the other end is none of its own.
QStringList AvisosDosDoisPagamentos(const TTitulosQueChegam& chegam) {
    const TNoticias desde = NoticiasDesde(chegam);
    if (!chegam.Captura.Mudancas || desde.DeLa.Vazia()) return {};
    QStringList avisos;
    // A moment further ahead is from when a clock was wrong, and tells nothing.
    const auto avisa = [&](const QString& tabela, const QString& daqui, const TSql& cede) {
        avisos += AvisosDosTitulos(
            chegam, tabela,
            {"select v.id_titulo from versoes v straight_join ? o using (recno) straight_join ? t on "
             "t.id_titulo=v.id_titulo where v.raiz=v.id_titulo and v.unidade is null and ? and "
             "left(v.versao,?)>? and not o.veiopor<=>? and left(v.versaoaqui,?)>? and not ?<=>? and "
             "greatest(v.versao,v.versaoaqui)<cast(now()+interval 1 day as char) and not "
             "(o.datapagamento<=>t.datapagamento and o.valorreal<=>t.valorreal and "
             "coalesce(o.clienteconta,'')=coalesce(t.clienteconta,''))",
             chegam.Origem, Identificador(daqui), cede, LarguraDoMomento, ParaQt(desde.DeLa.Iso()),
             chegam.Escopo.Empresa, LarguraDoMomento, ParaQt(desde.Daqui.Iso()), VersaoVeioPor("t", "fatotitulo"),
             chegam.Escopo.Empresa},
            "também recebido ou estornado na outra instalação, antes de uma saber da outra. Ficou o que foi feito "
            "por último: se esse valor também foi pago, combine com a outra quem o lança de novo.");
    };
    for (const char* tabela : {"recpag", "hstconta"}) {
        avisa(tabela, tabela, "v.entra and v.letraaqui='P' and v.letra in ('A','P')");
        avisa(chegam.Tabela, tabela, "not v.entra and v.letra='P' and v.letraaqui in ('A','P')");
    }
    return avisos;
}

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

/// Each end may have given a seller his commission on a title before it heard of the other's. By his name the server
/// would read all that he ever had, for each of them.
QStringList AvisosDasComissoes(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const auto outra = [](const TSql& tabela) {
        return TSql{
            "exists (select 1 from ? t force index (id_origem) where t.id_origem=c.id_origem and t.vinculo='C' and "
            "t.cliente=c.cliente and t.id_titulo<>c.id_titulo)",
            tabela};
    };
    for (const TLinha& c : LeSql({"select distinct c.cliente,c.documento from ? c straight_join versoes v using "
                                  "(recno) where v.entra and v.versaoaqui is null and c.vinculo='C' and (? or ?)",
                                  chegam.Origem, outra("recpag"), outra("hstconta")})) {
        avisos << "[" + c[0].Texto() + "] tem duas comissões sobre [" + c[1].Texto() +
                      "], uma de cada instalação: combine com a outra qual das duas excluir.";
    }
    return avisos;
}

/// Each end may have posted what remained to be paid of a title, before it heard of the other's.
QStringList AvisosDosRestos(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const QStringList receber = CodigosDaFamilia(TFamiliaTitulo::Receber);
    for (const TLinha& resto :
         LeSql({"select distinct s.cliente,s.documento from ? o straight_join versoes v using (recno) straight_join "
                "recpag s on s.id_origem=o.id_origem and s.vinculo='S' where v.entra and v.versaoaqui is null and "
                "o.vinculo='S' and o.tipo in (?) and s.tipo in (?) and s.id_titulo not in (select id_titulo from "
                "versoes)",
                chegam.Origem, receber, receber})) {
        avisos << "O que faltava pagar de [" + resto[0].Texto() + "] foi lançado em cada instalação, como [" +
                      resto[1].Texto() + "]: combine com a outra qual dos dois excluir.";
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
               chegam.Origem, chegam.SabemosAte.Data})
            .Textos();
    if (novos.isEmpty()) return {};
    return {"A filial [" + chegam.Escopo.Empresa + "] lançou títulos para outras empresas, e eles não entraram aqui: " +
            OsPrimeiros(novos, 10) + ". Se são da filial, troque lá a empresa deles e envie de novo."};
}

QStringList AvisosDosQueCedem(const TTitulosQueChegam& chegam) {
    return AvisosDosRenegociados(chegam) + AvisosDosExcluidosLa(chegam) + AvisosDosCorrigidos(chegam) +
           AvisosDosDoisPagamentos(chegam) + AvisosDosExcluidosDeNovo(chegam);
}

QStringList AvisosDosRepetidos(const TTitulosQueChegam& chegam) {
    return AvisosDasComissoes(chegam) + AvisosDosRestos(chegam);
}

QStringList AvisosDosTitulos(const TTitulosQueChegam& chegam, const QString& tabela, const TSql& quais,
                             const QString& fim) {
    const std::vector<qint64> identidades = LeSql(quais).Inteiros();
    if (identidades.empty()) return {};
    const TSql daConta = chegam.AsQueTem({"clienteconta"}).isEmpty() ? TSql("''") : TSql("clienteconta");
    QStringList avisos;
    for (const TLinha& t : LeSql({"select documento,cliente,datapagamento,valorreal,? from ? where id_titulo in (?)",
                                  daConta, Identificador(tabela), identidades})) {
        const QString conta = t[4].Texto();
        const QString pagamento = "foi pago em " + Texto(t[2].Data()) + " com " + Formatada(t[3].Moeda()) +
                                  (conta.isEmpty() ? "" : " na conta " + conta);
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] " +
                      (t[2].Data().Vazia() ? "voltou a ficar em aberto" : pagamento) + ", e " + fim;
    }
    return avisos;
}

}  // namespace torvic
