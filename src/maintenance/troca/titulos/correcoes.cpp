/*
 * Warns of corrections that get lost when both installations wrote the same title before either
 * knew of it, and remembers which versions came from the other one. NoticiasDesde gives for each
 * end the moment after which its writes are news to the other, and AvisosDosCorrigidos compares
 * the version that stays with the one that gives way. AnotaRecebidos leaves a fact with received
 * titles, by which VersaoVeioPor later tells a received version from one written here. The
 * warnings must be made before GravaTitulos, which replaces the rows that give way and renews
 * those facts.
 */
#include "maintenance/troca/titulos/correcoes.h"

#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Each slip, remittance, note or new name makes the last write of a title a second later.
const TSql SemCorrecao = "interval 10 second";

/// Of a title that nobody collects or pays any more.
QString MarcaDeDesistencia(const QString& codigo) {
    switch (TipoDoCodigo(codigo)) {
        case TTipoTitulo::Perdido: return "Perdido";
        case TTipoTitulo::NaoPagar: return "Não Pagar";
        default: return {};
    }
}

}  // namespace

// A moment that is missing is taken from the other one, so either both are filled or both are
// empty, and the caller needs to look at DeLa alone. With SabemosAte empty and SabemAte at 10:00,
// both become 10:00.
TNoticias NoticiasDesde(const TTitulosQueChegam& chegam) {
    TDataHora deLa = chegam.SabemosAte, daqui = chegam.SabemAte;
    // Rows with the same version at both ends were there when the folder was copied, so the latest
    // of them before the opening stands for the moment of the copy. If that is on Monday and the
    // branch was opened on Thursday, a write of Tuesday still counts as news.
    if (std::max(deLa, daqui).Vazia() && !chegam.Aberta.Vazia()) {
        // The folder may have been copied days before somebody opened the branch in it.
        const TDataHora copiada =
            LeSql({"select max(o.datahoraatualizado) from versoes v straight_join ? o using (recno) "
                   "where v.versao=v.versaoaqui and o.datahoraatualizado<?",
                   chegam.Origem, chegam.Aberta})
                .Valor()
                .DataHora();
        deLa = copiada.Vazia() ? chegam.Aberta : copiada;
    }
    return {deLa.Vazia() ? daqui : deLa, daqui.Vazia() ? deLa : daqui};
}

QStringList AvisosDosCorrigidos(const TTitulosQueChegam& chegam) {
    const TNoticias desde = NoticiasDesde(chegam);
    if (!chegam.Captura.Mudancas || desde.DeLa.Vazia()) return {};
    QStringList avisos;
    // Compares the two versions of each title where they differ and the one that gives way,
    // `cede`, was written more than ten seconds after `sabido` and did not come from the sending
    // company. `la` and `aqui` say which of the aliases `fica` and `cede` the arriving row and
    // ours take. A column stays null when there is nothing to tell: a value of 120 is told against
    // an original and kept 100, but not if the kept version was paid with 120.
    const auto avisa = [&](const QString& daqui, const TSql& quais, const TSql& la, const TSql& aqui,
                           const TSql& veioPor, TDataHora sabido) {
        // What a card keeps may have been taken off at one end only.
        TSql comTaxa = "coalesce(fica.valorcomtaxa,0)", tipo = "concat(fica.tipo)";
        // Titles that an agreement replaced have no such columns.
        if (daqui == "hstcobra") comTaxa = "0", tipo = "''";
        // Two payments are no corrections, unless it is one that both ends knew, or the same one.
        for (const TLinha& t :
             LeSql({"select if(cedeu=ficou,'A',ficou),fica.documento,fica.cliente,if(cede.valorprevisto not in "
                    "(coalesce(cede.valororiginal,0),fica.valorprevisto) and coalesce(nullif(cede.valorcomtaxa,0),"
                    "cede.valorprevisto) not in (fica.valorprevisto,coalesce(fica.valorreal,0),?),cede.valorprevisto,"
                    "null),if(coalesce(cede.cliente,'')<>coalesce(fica.cliente,''),cede.cliente,null),"
                    "if(cedeu='A' and ficou='A' and cede.datavencimento<>coalesce(cede.datacompetencia,0) and not "
                    "cede.datavencimento<=>fica.datavencimento,cede.datavencimento,null),if(cedeu='P' and (ficou<>'A' "
                    "or cede.valorreal<>cede.valorprevisto) and not (cede.datapagamento<=>fica.datapagamento and "
                    "cede.valorreal<=>fica.valorreal and coalesce(cede.clienteconta,'')=coalesce(fica.clienteconta,'')"
                    "),cede.valorreal,null),cede.datapagamento,cede.clienteconta,if(cedeu='A',concat(cede.tipo),''),"
                    "if(cedeu='A',?,'') from (select *,if(entra,letra,letraaqui) ficou,if(entra,letraaqui,letra) cedeu,"
                    "if(entra,versaoaqui,versao) versaoquecede from versoes where raiz=id_titulo and "
                    "versao<>versaoaqui) v straight_join ? ? using (recno) straight_join ? ? on "
                    "?.id_titulo=v.id_titulo where ? and ficou<>'X' and (cedeu='A' or cedeu='P' and "
                    "(left(versaoquecede,?)<=? or left(versao,?)=left(versaoaqui,?))) and cede.datahoraatualizado>?+? "
                    "and not ?<=>?",
                    comTaxa, tipo, chegam.Origem, la, Identificador(daqui), aqui, aqui, quais, LarguraDoMomento,
                    ParaQt(sabido.Iso()), LarguraDoMomento, LarguraDoMomento, sabido, SemCorrecao, veioPor,
                    chegam.Escopo.Empresa})) {
            // This is the letter of the version that stays, or A when both have the same one, so
            // two different payments read as a title corrected at both ends.
            const QString feito = t[0].Texto();
            QStringList tinha;
            if (!t[3].Nulo()) tinha << "o valor de " + Formatada(t[3].Moeda());
            if (!t[4].Nulo()) tinha << "o nome [" + t[4].Texto() + "]";
            if (!t[5].Nulo()) tinha << "o vencimento em " + Texto(t[5].Data());
            // A payment that gives way to a version with the letter A is told only if the amount
            // paid was not the expected one.
            if (!t[6].Nulo()) {
                tinha << "o pagamento de " + Formatada(t[6].Moeda()) + " em " + Texto(t[7].Data()) +
                             (t[8].Texto().isEmpty() ? "" : " na conta " + t[8].Texto());
            }
            const QString tinhaMarca = MarcaDeDesistencia(t[9].Texto()), temMarca = MarcaDeDesistencia(t[10].Texto());
            // Setting a mark at one end and taking it off at the other are both losses, so either
            // of the two may be the empty one. Equal marks say nothing.
            if (tinhaMarca != temMarca)
                tinha << (tinhaMarca.isEmpty() ? "o título em aberto, e não como [" + temMarca + "]"
                                               : "a marca de " + tinhaMarca);
            // The versions may differ only in something that none of these columns shows.
            if (tinha.isEmpty()) continue;
            avisos << "O título [" + t[1].Texto() + "] de [" + t[2].Texto() + "] foi " +
                          (feito == "P"   ? "pago numa instalação e corrigido na outra"
                           : feito == "R" ? "renegociado numa instalação e corrigido na outra"
                           : feito == "D" ? "distribuído numa instalação e corrigido na outra"
                                          : "corrigido nas duas instalações") +
                          ", antes de uma saber da outra. A versão que não ficou tinha " + tinha.join(", ") +
                          ": confira.";
        }
    };
    // Where the arriving version comes in, ours gives way, and its origin is known from the fact
    // that AnotaRecebidos left.
    avisa("recpag", "v.entra", "fica", "cede", VersaoVeioPor("cede", "fatotitulo"), desde.Daqui);
    // Where ours stays it may be in any of these tables, and the arriving row tells its origin in
    // its own column `veiopor`.
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"})
        avisa(tabela, "not v.entra", "cede", "fica", "cede.veiopor", desde.DeLa);
    return avisos;
}

// Keeps the write time of the arriving version as `numero` and the sending company as `documento`.
// Shares get no such fact, nor do versions from before the other end last knew of this one.
void AnotaRecebidos(const TTransacaoDeTitulos&, const TTitulosQueChegam& chegam) {
    const TDataHora sabemAte = std::max(chegam.SabemAte, chegam.Aberta);
    if (sabemAte.Vazia()) return;
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select o.id_titulo,?,0,"
         "o.datahoraatualizado,? from versoes v straight_join ? o using (recno) where v.entra and "
         "v.raiz=v.id_titulo and v.letra in ('A','P') and o.datahoraatualizado>?+?",
         LetraDe(TFato::Recebido), chegam.Escopo.Empresa, chegam.Origem, sabemAte, SemCorrecao});
}

// Gives the company while the title is still as it was received, else null. Received with
// 10:00:00, a row at 10:00:08 still counts as theirs, but at 10:00:15 it was changed here, and the
// `<=>` in AvisosDosCorrigidos then takes the null as not theirs.
TSql VersaoVeioPor(const QString& titulo, const TSql& fatos) {
    return {
        "(select f.documento from ? f where f.id_titulo=? and f.fato=? and ?<=cast(f.numero as datetime)+? limit 1)",
        fatos,
        Identificador(titulo + ".id_titulo"),
        LetraDe(TFato::Recebido),
        Identificador(titulo + ".datahoraatualizado"),
        SemCorrecao};
}

}  // namespace torvic
