#include "maintenance/troca/titulos/boletos.h"

#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/temporaria.h"
#include "db/schema/formas.h"
#include "maintenance/troca/titulos/chegada.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TSql Numero = "coalesce(t.numerodocumento,'')", Lote = "coalesce(t.loteconta,'')";
const TSql Diferem =
    "(coalesce(o.numerodocumento,''),coalesce(o.loteconta,''))<>(coalesce(t.numerodocumento,''),"
    "coalesce(t.loteconta,''))";
const TSql Anotado = "f.numero=" + Numero + " and coalesce(f.documento,'')=" + Lote;

/// All that a fact `f` tells of a slip that went to the bank, or that the bank wrote off.
const TSql NoBanco = "concat_ws('|',f.fato,f.numero,ifnull(f.data,''),ifnull(f.valor,''),ifnull(f.documento,''))";

/// Of a fact `f` about the title `t`.
TSql NaTroca() {
    return {"f.id_titulo=t.id_titulo and f.fato=?", LetraDe(TFato::BoletoNaTroca)};
}

/// By what two slips of a title compare, from tables with these columns.
TSql OrdemDoBoleto(const char* tabela) {
    const QString de(tabela);
    return {"(coalesce(?,0),coalesce(?,''),coalesce(?,''))", Identificador(de + ".versaoboleto"),
            Identificador(de + ".numerodocumento"), Identificador(de + ".loteconta")};
}

/// The number of `t`, a title of here, or `o`, one of there, is not that of a cheque, or of a supplier's slip, or a
/// note. What was remitted is a slip, whatever the client is to pay by now.
TSql TemBoleto(const QString& tabela) {
    return {"(? regexp '^[0-9]+$' and ? in (?) and (not ? or ?))",
            Identificador(tabela + ".numerodocumento"),
            Identificador(tabela + ".tipo"),
            CodigosDaFamilia(TFamiliaTitulo::Receber),
            PagoSemBoleto(tabela),
            tabela == "o" ? TSql("o.nobanco>''") : TSql{"? is not null", BoletoNoBanco("fatotitulo")}};
}

/// A fact `f` tells that the sender of the package had heard of that slip. The day of its last package from here may be
/// that of the slip: the list in the package says whether it was in there.
TSql SabidoLa(const TTitulosQueChegam& chegam) {
    return {"f.fato=? and (f.data is null or f.data<=?) and coalesce(find_in_set(f.numero,boletos),true)",
            LetraDe(TFato::BoletoNaTroca), std::max(chegam.SabemAte, chegam.Aberta).Data};
}

/// One end issued a slip while the other one was paid for its title, or closed that otherwise. Neither could tell that
/// somebody has to have the slip written off.
QStringList AvisosDosEncerrados(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const auto avisa = [&](const QString& boleto, const TSql& encerrado, const TSql& sabido) {
        const TSql de = Identificador(boleto);
        for (const TLinha& t :
             LeSql({"select ?.documento,?.cliente,?.numerodocumento,case if(v.entra,v.letra,v.letraaqui) when 'P' then "
                    "'recebido' when 'D' then 'distribuído' when 'R' then 'renegociado' when 'A' then 'dado por "
                    "perdido' else 'excluído' end from "
                    "versoes v straight_join ? o using (recno) left join recpag t on t.id_titulo=v.id_titulo where "
                    "v.raiz=v.id_titulo and ? and ? and not t.numerodocumento<=>o.numerodocumento and not exists "
                    "(select 1 from fatotitulo f where f.id_titulo=v.id_titulo and f.numero=?.numerodocumento and ?)",
                    de, de, de, chegam.Origem, encerrado, TemBoleto(boleto), de, sabido})) {
            avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi " + t[3].Texto() +
                          " numa instalação enquanto a outra emitia o boleto " + t[2].Texto() +
                          " dele: se o cliente não pagou por esse boleto, peça a baixa ao banco.";
        }
    };
    const QStringList perdido = CodigosDoTipo(TTipoTitulo::Perdido);
    avisa("t", {"v.entra and (v.letra<>'A' or concat(o.tipo) in (?)) and v.letraaqui='A'", perdido}, SabidoLa(chegam));
    avisa("o", {"not v.entra and v.letra='A' and (v.letraaqui<>'A' or concat(t.tipo) in (?))", perdido},
          {"f.fato in (?,?)", LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca)});
    return avisos;
}

/// The sender may have issued several for a title since the last exchange, or one that gives way to that of here. The
/// client still has it, so the bank's return may name it.
void AnotaOsDeLa(const TTransacaoDeTitulos& transacao, const TSql& origem) {
    std::vector<TFatoDeTitulo> novos;
    for (const TLinha& t :
         LeSql({"select o.id_titulo,o.boletos,(select group_concat(f.numero) from fatotitulo f where "
                "f.id_titulo=o.id_titulo and f.fato in (?,?)) from ? o straight_join versoes v using (recno) where "
                "(v.entra or v.versaoaqui is not null) and o.boletos>''",
                LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca), origem})) {
        const QStringList conhecidos = t[2].Texto().split(',');
        for (const QString& numero : t[1].Texto().split(',')) {
            if (numero == Digitos(numero) && !conhecidos.contains(numero))
                novos.push_back({.Titulo = t[0].Inteiro(), .Fato = TFato::BoletoNaTroca, .Numero = numero});
        }
    }
    AnotaFatos(transacao, novos);
}

/// Whoever prints a second copy here has to be asked first if the bank has the slip otherwise, or has written it off.
void AnotaOQueOBancoTem(const TSql& origem) {
    const auto parte = [](int qual) {
        return TSql{"nullif(substring_index(substring_index(o.nobanco,'|',?),'|',-1),'')", qual};
    };
    const qint64 ultimo = LeSql("select max(recno) from fatotitulo").Valor().Inteiro();
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,numero,data,valor,documento,id_conta) select o.id_titulo,?,?,?,?,?,"
         "coalesce(?,0) from ? o straight_join versoes v using (recno) where (v.entra or v.casa is not null) and "
         "o.nobanco>'' and not exists (select 1 from fatotitulo f where f.id_titulo=o.id_titulo and ?=o.nobanco)",
         parte(1), parte(2), parte(3), parte(4), parte(5), ContaDoTitulo("o"), origem, NoBanco});
    // What the bank wrote off had been remitted before, though the other end tells of that only now.
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,numero,data,valor,documento,id_conta) select k.id_titulo,k.fato,"
         "k.numero,k.data,k.valor,k.documento,k.id_conta from fatotitulo g straight_join fatotitulo k using "
         "(id_titulo,numero) where g.recno>? and g.fato=? and k.fato=? and k.recno<g.recno and not exists (select 1 "
         "from fatotitulo f where f.id_titulo=g.id_titulo and f.numero=g.numero and f.fato=g.fato and "
         "f.recno<g.recno)",
         ultimo, LetraDe(TFato::Remessa), LetraDe(TFato::BaixaDoBanco)});
}

/// Gives each title that both ends have the slip that stays, after `versoes` has said which end's title does.
class TJuncaoDeBoletos {
public:
    TJuncaoDeBoletos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, const QString& tabela)
        : transacao_(transacao), chegam_(chegam), origem_(chegam.Origem), tabela_(Identificador(tabela)) {}

    QStringList Junta() {
        const TTabelaTemporaria boletos(
            "boletos",
            {"(id_titulo bigint primary key, numerodocumento varchar(30), loteconta varchar(20), versaoboleto int) "
             "engine=MyISAM select t.id_titulo,t.numerodocumento,t.loteconta,? versaoboleto from versoes v "
             "straight_join ? o using (recno) straight_join ? t on t.id_titulo=v.id_titulo where "
             "v.raiz=v.id_titulo and v.letra not in ('R','X') and v.letraaqui<>'X' and (o.versaoboleto>0 or ?)",
             VersaoDoBoleto("fatotitulo"), origem_, tabela_, Diferem});
        chegam_.BoletosContados ? MantemOsEmitidos() : ContaOsDeLa();
        const TSql daqui{"?>?", OrdemDoBoleto("b"), OrdemDoBoleto("o")};
        const TSql deLa{"?>?", OrdemDoBoleto("o"), OrdemDoBoleto("b")};
        AvisaDosDois(daqui);
        // What was issued here since the last package is as new for the next one as before this merge.
        AnotaBoletos(transacao_, "boletos", "curdate()");
        Grava(TSql("v.entra").E(daqui), "t", "o", "na outra instalação");
        Grava(TSql("not v.entra").E(deLa), "o", "t", "aqui");
        GravaSql(
            {"update ? set b.numerodocumento=o.numerodocumento,b.loteconta=o.loteconta,b.versaoboleto="
             "o.versaoboleto where ?",
             ambos_, deLa});
        AnotaBoletos(transacao_, "boletos");
        return avisos_;
    }

private:
    /// An older installation does not count its slips. One that is new to this end, or that its latest correction has,
    /// counts as the next, unless that installation had not heard of the one of here: a fact has no hour, and after an
    /// exchange in the afternoon the slips of that day are known.
    void ContaOsDeLa() const {
        GravaSql(
            {"update boletos b join versoes v using (id_titulo) straight_join ? o using (recno) set "
             "o.versaoboleto=b.versaoboleto+1 where (v.entra or o.numerodocumento>'' and not exists "
             "(select 1 from fatotitulo f where f.id_titulo=b.id_titulo and f.fato in (?,?) and "
             "f.numero=o.numerodocumento)) and not (o.numerodocumento<=>b.numerodocumento and "
             "coalesce(o.loteconta,'')='') and not exists (select 1 from fatotitulo f where f.id_titulo=b.id_titulo "
             "and f.fato=? and f.numero=b.numerodocumento and f.data>=coalesce(date(?+interval 12 hour),0))",
             origem_, LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca), LetraDe(TFato::Emissao),
             chegam_.SabemAte});
    }

    /// Whoever deletes a number does not mean a slip of which they have not heard.
    void MantemOsEmitidos() const {
        const auto mantem = [&](const TSql& boleto, const TSql& apagado, const TSql& sabido) {
            GravaSql(
                {"update ? set ?.versaoboleto=?.versaoboleto+1 where ?.numerodocumento>'' and "
                 "coalesce(?.numerodocumento,'')='' and ?.versaoboleto<=?.versaoboleto and not ?",
                 ambos_, boleto, apagado, boleto, apagado, boleto, apagado, sabido});
        };
        mantem("b", "o", "find_in_set(b.numerodocumento,o.boletos)");
        mantem("o", "b",
               {"exists (select 1 from fatotitulo f where f.id_titulo=b.id_titulo and f.fato in (?,?) and "
                "f.numero=o.numerodocumento)",
                LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca)});
    }

    /// One of two that the ends issued before they heard of each other's: no package that came in has told of it yet.
    void AvisaDosDois(const TSql& ficaODaqui) {
        for (const TLinha& t :
             LeSql({"select documento,cliente,fica,cede from (select t.id_titulo,t.documento,t.cliente,o.boletos,"
                    "if(?,b.numerodocumento,o.numerodocumento) fica,if(?,o.numerodocumento,b.numerodocumento) cede "
                    "from ? where coalesce(o.datapagamento,0)=0 and coalesce(t.datapagamento,0)=0 and if(?,?,?)) dois "
                    "where fica>'' and fica<>cede and not exists (select 1 from fatotitulo f where "
                    "f.id_titulo=dois.id_titulo and f.numero=cede and ?)",
                    ficaODaqui, ficaODaqui, ambos_, ficaODaqui, TemBoleto("o"), TemBoleto("t"), SabidoLa(chegam_)})) {
            avisos_ << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() +
                           "] teve um boleto emitido em cada instalação. Ficou o " + t[2].Texto() +
                           ": peça ao banco a baixa do " + t[3].Texto() + ".";
        }
    }

    /// The titles `fica` get the slips of `boleto`. One whose client, value, due date or account was corrected, `onde`,
    /// after the slip had gone out is named.
    void Grava(const TSql& quais, const TSql& boleto, const TSql& fica, const QString& onde) {
        for (const TLinha& t :
             LeSql({"select t.documento,t.cliente,?.numerodocumento from ? where ? and ? and "
                    "not o.numerodocumento<=>t.numerodocumento and coalesce(?.datapagamento,0)=0 and not "
                    "(o.cliente<=>t.cliente and o.valorprevisto<=>t.valorprevisto and "
                    "o.datavencimento<=>t.datavencimento and coalesce(o.clienteconta,'')=coalesce(t.clienteconta,''))",
                    boleto, ambos_, quais, TemBoleto(boleto.Texto()), fica})) {
            avisos_ << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() +
                           "] teve o cliente, o valor, o vencimento ou a conta corrigido " + onde + ", e o boleto " +
                           t[2].Texto() +
                           " já tinha saído sem isso: apague o número, emita outro e peça ao banco a baixa desse.";
        }
        // As a later version, which an older installation takes too.
        GravaSql(
            {"update ? set ?.numerodocumento=?.numerodocumento,?.loteconta=?.loteconta,?.datahoraatualizado="
             "?.datahoraatualizado+interval 1 second where ? and ?",
             ambos_, fica, boleto, fica, boleto, fica, fica, quais, Diferem});
    }

    const TTransacaoDeTitulos& transacao_;
    const TTitulosQueChegam& chegam_;
    const TSql origem_, tabela_;
    /// The title and the slip of here, `t` and `b`, and the title of there, `o`.
    const TSql ambos_{
        "boletos b join versoes v using (id_titulo) straight_join ? o using (recno) straight_join ? t on "
        "t.id_titulo=b.id_titulo",
        origem_, tabela_};
    QStringList avisos_;
};

}  // namespace

TSql VersaoDoBoleto(const TSql& fatos) {
    const TSql ultimo = "order by f.id_conta desc,f.numero desc,f.documento desc limit 1";
    return {"coalesce((select f.id_conta+if(?,0,1) from ? f where ? ?),?>'' or ?>'')",
            Anotado,
            fatos,
            NaTroca(),
            ultimo,
            Numero,
            Lote};
}

TSql BoletosConhecidos(const TSql& fatos) {
    return {
        "coalesce((select left(group_concat(distinct f.numero order by f.recno desc),250) from ? f where "
        "f.id_titulo=t.id_titulo and f.fato in (?,?) and f.numero>''),'')",
        fatos, LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca)};
}

TSql BoletoNoBanco(const TSql& fatos) {
    return {
        "(select ? from ? f where f.id_titulo=t.id_titulo and f.fato in (?,?) and f.numero=t.numerodocumento order "
        "by f.recno desc limit 1)",
        NoBanco, fatos, LetraDe(TFato::Remessa), LetraDe(TFato::BaixaDoBanco)};
}

void AnotaBoletos(const TTransacaoDeTitulos&, const TSql& titulos, const TSql& dia) {
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento,data) select t.id_titulo,?,t.versaoboleto,"
         "?,?,? from ? t where t.versaoboleto>0 and not exists (select 1 from fatotitulo f where ? and "
         "f.id_conta=t.versaoboleto and ?)",
         LetraDe(TFato::BoletoNaTroca), Numero, Lote, dia, titulos, NaTroca(), Anotado});
}

void AnotaBoletosDeAntes(const TTransacaoDeTitulos& transacao) {
    if (Existe("fatotitulo", {"fato=? and id_conta>0", LetraDe(TFato::BoletoNaTroca)})) return;
    AnotaBoletos(transacao,
                 "(select id_titulo,numerodocumento,loteconta,1 versaoboleto from recpag where "
                 "numerodocumento>'' or loteconta>'')",
                 {"(select max(f.data) from fatotitulo f where f.id_titulo=t.id_titulo and f.fato=? and "
                  "f.numero=t.numerodocumento)",
                  LetraDe(TFato::Emissao)});
    // Where there was none yet, the first one that is issued is a new one.
    AnotaBoletos(transacao, "(select 0 id_titulo,'' numerodocumento,'' loteconta,1 versaoboleto)");
}

void AnotaBoletosNovos(const TTransacaoDeTitulos& transacao) {
    // Found first, or the server would work out the version of every title that there is.
    const std::vector<qint64> novos =
        LeSql({"select id_titulo from recpag t where coalesce(datapagamento,0)=0 and (numerodocumento>'' or "
               "loteconta>'' or exists (select 1 from fatotitulo f force index (id_titulo) where ? and f.numero>'')) "
               "and not exists (select 1 from fatotitulo f force index (id_titulo) where ? and ?)",
               NaTroca(), NaTroca(), Anotado})
            .Inteiros();
    if (novos.empty()) return;
    AnotaBoletos(transacao,
                 {"(select id_titulo,numerodocumento,loteconta,? versaoboleto from recpag t where id_titulo in (?))",
                  VersaoDoBoleto("fatotitulo"), novos},
                 "curdate()");
}

QStringList JuntaBoletos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam) {
    if (chegam.AsQueTem({"numerodocumento", "loteconta", "formapagamento"}).size() < 3) return {};
    QStringList avisos = AvisosDosEncerrados(chegam);
    for (const char* tabela : {"recpag", "hstconta"}) avisos += TJuncaoDeBoletos(transacao, chegam, tabela).Junta();
    AnotaBoletos(transacao,
                 {"(select o.* from ? o straight_join versoes v using (recno) where v.entra and v.casa is null)",
                  chegam.Origem});
    AnotaOsDeLa(transacao, chegam.Origem);
    AnotaOQueOBancoTem(chegam.Origem);
    return avisos;
}

QStringList AvisosDosBoletosQueCaem(const std::vector<qint64>& titulos) {
    QStringList avisos;
    if (titulos.empty()) return avisos;
    for (const TLinha& t : LeSql({"select documento,cliente,numerodocumento from recpag t where id_titulo in (?) and "
                                  "coalesce(datapagamento,0)=0 and ?",
                                  titulos, TemBoleto("t")})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() +
                      "] saiu daqui, porque ficou o que a outra instalação fez, mas o boleto " + t[2].Texto() +
                      " dele já tinha sido emitido: se o cliente não pagou por esse boleto, peça a baixa ao banco.";
    }
    return avisos;
}

void EnvelheceBoletosRestaurados() {
    TTransacaoDeTitulos transacao;
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
        const TTabelaTemporaria voltaram(
            "voltaram",
            {"(primary key (id_titulo)) engine=MyISAM select id_titulo,numero,lote,ultima from (select "
             "t.id_titulo,? numero,? lote,? versao,(select max(f.id_conta) from fatotitulo f where ?) ultima from ? t "
             "where id_titulo in (select id_titulo from fatotitulo where fato=?)) t where versao>ultima and ultima>0",
             Numero, Lote, VersaoDoBoleto("fatotitulo"), NaTroca(), tabela, LetraDe(TFato::BoletoNaTroca)});
        GravaSql({"update voltaram straight_join fatotitulo f using (id_titulo) set f.id_conta=0 where f.fato=?",
                  LetraDe(TFato::BoletoNaTroca)});
        GravaSql(
            {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select id_titulo,?,ultima-1,numero,"
             "lote from voltaram",
             LetraDe(TFato::BoletoNaTroca)});
    }
    transacao.Confirma();
}

}  // namespace torvic
