/*
 * Pairs arriving staff records with the people already registered here, so that what names a
 * person, by name or nickname, stays with that person. When rows name somebody unknown here whose
 * name could mean another, a note in `renome` ties that identity to a name; once the record itself
 * arrives, `AcertaNomes` turns that into the listed name and deletes the note. The constructor
 * must run first: it fills `mesmos` with pairs of arriving and local `recno`, which `AcertaNomes`
 * joins.
 */
#include "maintenance/troca/funcionarios.h"

#include <QSet>

#include "common/pessoal/referencias.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/renomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Some write a CPF without its dots, and zeros for none.
TSql MesmoCpf(const TBancoDeCaptura& captura) {
    // A null comparison neither joins two people nor keeps them apart, so the nickname can still
    // decide.
    if (!captura.TemColuna("vendedor", "cpf")) return "null";
    const auto cpf = [](const TSql& de) {
        // "000.000.000-00" ends up null, which equals nothing, so two people without a CPF do not
        // match by it. "012.345.678-90" gives "1234567890", just as it does when typed without its
        // first zero.
        return TSql{"nullif(trim(leading '0' from regexp_replace(coalesce(?.cpf,''),'[^0-9]','')),'')", de};
    };
    return {"?=?", cpf("la"), cpf("aqui")};
}

}  // namespace

// The number depends on `recno` and `inclusao` alone, so copies of one record get the same
// identity. Fifteen hexadecimal digits are 60 bits, which fit a signed 64-bit integer.
void IdentificaFuncionarios() {
    GravaSql(
        "update vendedor set id_pessoa=conv(left(md5(concat_ws('|',recno,inclusao)),15),16,10) where id_pessoa is "
        "null");
}

// Say identity 7 is Ana here but Ana Lima there, and identity 9, unknown here, is Ana there. Rows
// that say Ana mean 9, yet by name they would go to 7, so 9 is noted under a name with a number.
QStringList NomeiaQuemFaltaNaLista(const QString& tabela, const QString& coluna, const TSql& quais,
                                   const TMudancasDeNome& deLa) {
    const QString campo = DaPessoa + "cliente";
    const TMudancasDeNome la = MudancasDe(campo, deLa), nomesLa = MudancasDe("cliente", deLa);
    QHash<QString, QString> daqui;
    for (const TLinha& quem : LeSql(NomesDosFuncionarios)) daqui[quem[1].Texto()] = quem[0].Texto();
    QSet<QString> ocupados, deOutras;
    for (const QString& nome : daqui) ocupados << ChaveDoNome(nome);
    for (const TMudancaDeNome& quem : la) {
        const QString nome = daqui.value(quem.Antigo);
        if (nome.isEmpty() || MesmoNome(nome, quem.Novo)) continue;
        // By their names, these would be the one who is called so here.
        for (const QString& outro : NomesAtuais(nome, nomesLa) + QStringList{nome}) deOutras << ChaveDoNome(outro);
    }
    QStringList avisos;
    for (const TMudancaDeNome& quem : la) {
        const QString& nome = quem.Novo;
        if (daqui.contains(quem.Antigo) || !deOutras.contains(ChaveDoNome(nome)) ||
            !Existe(tabela, TSql{"?=?", Identificador(coluna), nome}.E(quais)))
            continue;
        const auto ocupado = [&](const QString& livre) { return ocupados.contains(ChaveDoNome(livre)); };
        const QString aqui = ocupado(nome) ? NomeComNumero(nome, 40, ocupado) : nome;
        // This is noted even if the name is free here, because the name alone could still lead to
        // the other person.
        AnotaRenome(campo, quem.Antigo, aqui);
        if (aqui == nome) continue;
        avisos << "[" + nome +
                      "] é na outra instalação outra pessoa, e não quem tem esse nome aqui. O que é dela veio como [" +
                      aqui + "]: peça à matriz que envie também Vendedor.";
    }
    return avisos;
}

TFuncionariosDaqui::TFuncionariosDaqui(const TBancoDeCaptura& captura, const QString& origem, const TSql& entram)
    : origem_(Identificador(origem)),
      entram_(entram),
      mesmoCpf_(MesmoCpf(captura)),
      mesmos_("mesmos", "(recno bigint primary key, aqui bigint unique) engine=MyISAM") {
    // Names tell only those who have no identity at one end: somebody new may have those of one who left.
    const TSql semIdentidade = "(la.id_pessoa is null or aqui.id_pessoa is null)";
    // A new colleague may have the nickname of one whom the branch registered itself.
    const TSql mesmoApelido = TSql(semIdentidade).E("la.apelido=aqui.apelido and la.apelido<>''");
    // The surest evidence goes first. Both columns of `mesmos` are unique and `insert ignore`
    // drops what collides, so once 5 is paired with 12, a later pass can add neither 5 with 13 nor
    // 6 with 12. In the last pass a missing CPF lets the nickname decide, while two different ones
    // forbid it.
    for (const TSql& mesma :
         {TSql("la.id_pessoa=aqui.id_pessoa"), TSql(semIdentidade).E("la.nome=aqui.nome and la.nome<>''"),
          // Somebody who came back may have two records.
          TSql(mesmoApelido).E(mesmoCpf_), TSql(semIdentidade).E(mesmoCpf_),
          TSql(mesmoApelido).E({"coalesce(?,true)", mesmoCpf_})}) {
        GravaSql(
            {"insert ignore into mesmos select la.recno,aqui.recno from (select * from ? where ?) la join vendedor "
             "aqui on ? order by la.recno,aqui.recno",
             origem_, entram_, mesma});
    }
    GravaSql(
        {"update ? la join mesmos using (recno) join vendedor aqui on aqui.recno=mesmos.aqui set "
         "la.id_pessoa=aqui.id_pessoa where la.id_pessoa is null",
         origem_});
}

QStringList TFuncionariosDaqui::AcertaNomes() const {
    QStringList avisos;
    // Only the nickname tells that these are one, and one name is not the beginning of the other.
    for (const TLinha& par :
         LeSql({"select aqui.apelido,aqui.nome,la.nome from mesmos join ? la using (recno) join vendedor aqui on "
                "aqui.recno=mesmos.aqui where aqui.id_pessoa is null and la.nome<>'' and aqui.nome<>'' and "
                "locate(la.nome,aqui.nome)<>1 and locate(aqui.nome,la.nome)<>1 and (?) is not true",
                origem_, mesmoCpf_})) {
        avisos
            << "[" + par[0].Texto() + "] aqui é [" + par[1].Texto() + "], e na lista da Matriz é [" + par[2].Texto() +
                   "]. Ficou uma pessoa só, com a senha e as comissões: se são duas, peça à Matriz outro apelido para "
                   "uma delas.";
    }
    // References are renamed by name, so a name that two records share here is left out: the
    // change would take along what belongs to the other one.
    std::vector<TNomeNovo> nomes;
    for (const TLinha& par :
         LeSql({"select aqui.nome,la.nome from mesmos join ? la using (recno) join vendedor aqui on "
                "aqui.recno=mesmos.aqui where la.nome<>'' and aqui.nome<>'' and la.nome<>aqui.nome and aqui.nome in "
                "(select nome from vendedor group by nome having count(*)=1)",
                origem_}))
        nomes.push_back({par[0].Texto(), par[1].Texto()});
    // Of those who arrive for the first time there may be commissions already.
    const TSql faltavam{"renome join ? la on la.id_pessoa=renome.antigo where renome.campo=?", origem_,
                        DaPessoa + "cliente"};
    for (const TLinha& par : LeSql({"select renome.novo,la.nome from ? and la.nome<>''", faltavam}))
        nomes.push_back({par[0].Texto(), par[1].Texto()});
    // The query above reads these same rows, so they can go only after it.
    GravaSql({"delete renome from ?", faltavam});
    TrocaNomes(nomes, [](const QString& antigo, const QString& novo) {
        PropagaRenome(TcDb->Rede, ReferenciasAoVendedor(antigo) + PadroesComVendedor(),
                      {.Antigo = antigo, .Novo = novo});
    });

    struct TApelido {
        TValor Recno;
        QString DeLa;
        QString Daqui;
        bool FicaODeLa;
    };
    std::vector<TApelido> apelidos;
    QSet<QString> deLa;
    for (const TLinha& quem : LeSql({"select la.recno,la.apelido,coalesce(aqui.apelido,'') from (select * from ? where "
                                     "?) la left join mesmos using (recno) left join vendedor aqui on "
                                     "aqui.recno=mesmos.aqui",
                                     origem_, entram_})) {
        // Somebody without a pair, or without a nickname here, takes the one from the list.
        const QString la = quem[1].Texto(), aqui = quem[2].Texto();
        apelidos.push_back({quem[0], la, aqui, aqui.isEmpty() || MesmoNome(la, aqui)});
        if (apelidos.back().FicaODeLa) deLa << ChaveDoNome(la);
    }
    // Whoever makes room may take the nickname that another one has here.
    const auto semLugar = [&](const TApelido& a) {
        // Without a nickname in the list there is nothing to change to, so the one from here
        // stays.
        return !a.FicaODeLa && !a.DeLa.isEmpty() && deLa.contains(ChaveDoNome(a.Daqui));
    };
    std::vector<TNomeNovo> trocas;
    // The search starts over each time because a change may displace somebody already passed. If a
    // newcomer is Bia, our Bia becomes Bea as in the list, and then our Bea must become Bel. It
    // ends because each round sets one `FicaODeLa`, which is never cleared.
    for (auto a = apelidos.begin(); (a = std::ranges::find_if(apelidos, semLugar)) != apelidos.end();) {
        a->FicaODeLa = true;
        deLa << ChaveDoNome(a->DeLa);
        trocas.push_back({a->Daqui, a->DeLa});
        avisos << "Quem entrava aqui como [" + a->Daqui + "] agora entra como [" + a->DeLa + "], com a mesma senha: [" +
                      a->Daqui + "] é agora outra pessoa.";
    }
    TrocaNomes(trocas, PropagaApelido);
    // The others keep their nickname from here, written into the arriving record rather than into
    // `vendedor`.
    for (const TApelido& a : apelidos)
        if (!a.FicaODeLa) GravaSql({"update ? set apelido=? where recno=?", origem_, a.Daqui, a.Recno});
    return avisos;
}

}  // namespace torvic
