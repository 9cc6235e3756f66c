#include "maintenance/troca/formas.h"

#include "common/atividades/transacao.h"
#include "common/sessao/filial.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/lacunas.h"
#include "maintenance/troca/marcos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool Tem(const QStringList& nomes, const QString& nome) {
    return std::ranges::any_of(nomes, [&](const QString& outro) { return MesmoNome(outro, nome); });
}

struct TFormaDeLa {
    QString Nome;
    QStringList Identidades{};
    /// What it is called here: first of all by the same name. One end may tell apart what is one form at the other.
    QStringList Aqui{};
};

/// All forms whose identities the other end tells, and those that arrive from it.
class TFormasDeLa {
public:
    TFormasDeLa(const TMudancasDeNome& deLa, const QStringList& chegam, TDataHora sabemAte = {})
        : naFilial_(!FilialDaqui().isEmpty()),
          chegam_(chegam),
          sabemAte_(sabemAte),
          nomes_(MudancasDe("formapagamento", MudancasDaqui())),
          nomesLa_(MudancasDe("formapagamento", deLa)) {
        for (const TLinha& forma : LeSql({"select antigo,novo from renome where campo=?", IdentidadeDaForma}))
            daqui_[forma[0].Texto()] << forma[1].Texto();
        registradas_ = LeSql("select distinct descricao from formapag where descricao<>''").Textos();
        for (const QStringList& nomes : daqui_) registradas_ += nomes;
        for (const TMudancaDeNome& forma : MudancasDe(IdentidadeDaForma, deLa))
            Inclui(forma.Novo).Identidades << forma.Antigo;
        for (const QString& nome : chegam) Inclui(nome);
        for (TFormaDeLa& forma : formas_) Reconhece(forma);
    }

    const std::vector<TFormaDeLa>& Formas() const { return formas_; }
    const TFormaDeLa* DeNome(const QString& nome) const {
        const auto forma = std::ranges::find_if(formas_, [&](const TFormaDeLa& f) { return MesmoNome(f.Nome, nome); });
        return forma == formas_.end() ? nullptr : &*forma;
    }

    /// Whether it got its name here later than the one that it has there.
    bool ChamadaDepoisAqui(const TFormaDeLa& forma, const QString& aqui) const {
        return ChamadoDesde(aqui, nomes_) > ChamadoDesde(forma.Nome, nomesLa_);
    }

    /// Those that are not here get a name, and all are known by their identities from now on.
    QStringList Lembra() {
        QStringList avisos;
        for (TFormaDeLa& forma : formas_) {
            // Another branch may have one that concerns nobody here.
            const bool registrada = !forma.Aqui.isEmpty() && Tem(registradas_, forma.Aqui.first());
            if (!registrada && !Tem(chegam_, forma.Nome)) continue;
            if (forma.Aqui.isEmpty()) {
                forma.Aqui << NomeComNumero(
                    forma.Nome, 30, [&](const QString& livre) { return Tem(registradas_, livre) || DeNome(livre); });
                avisos << "A outra instalação chama de [" + forma.Nome +
                              "] outra forma de pagamento, e não a que tem esse nome aqui. O que é dela veio como [" +
                              forma.Aqui.first() + "]: " +
                              (naFilial_ ? "peça à matriz que envie também Forma de Pagamento."
                                         : "cadastre-a com a taxa dela.");
            }
            for (const QString& identidade : forma.Identidades) {
                if (!daqui_.contains(identidade)) AnotaRenome(IdentidadeDaForma, identidade, forma.Aqui.first());
            }
        }
        return avisos;
    }

private:
    TFormaDeLa& Inclui(const QString& nome) {
        for (TFormaDeLa& forma : formas_)
            if (MesmoNome(forma.Nome, nome)) return forma;
        return formas_.emplace_back(nome);
    }

    void Reconhece(TFormaDeLa& forma) {
        for (const QString& identidade : forma.Identidades) {
            for (const QString& nome : daqui_.value(identidade))
                if (!Tem(forma.Aqui, nome)) forma.Aqui << nome;
        }
        std::ranges::stable_partition(forma.Aqui, [&](const QString& nome) { return MesmoNome(nome, forma.Nome); });
        if (!forma.Aqui.isEmpty()) return;
        // What has that name here is something else there. Only a branch may not have heard of the name when it
        // registered one, unless it gave that name up itself before. A new one that it got from here, and that a
        // restored backup lacks, is told by the former one's identity.
        const bool sabiam = naFilial_ || DeuANova(forma.Nome);
        if (TemOutroNomeLa(forma.Nome, sabiam)) return;
        forma.Aqui << PeloNome(forma.Nome);
        for (const QString& identidade : forma.Identidades) reconhecidas_[identidade] = forma.Aqui;
    }

    /// Whether the other end has given something else a name that it had given up.
    bool DeuANova(const QString& nome) const {
        const auto ultima = std::find_if(nomesLa_.rbegin(), nomesLa_.rend(), [&](const TMudancaDeNome& mudanca) {
            return MesmoNome(mudanca.Antigo, nome) || MesmoNome(mudanca.Novo, nome);
        });
        return ultima != nomesLa_.rend() && MesmoNome(ultima->Novo, nome) && Deixou(nome);
    }
    bool Deixou(const QString& nome) const { return !MesmoNome(NomeAtual(nome, {}, nomesLa_), nome); }

    /// Either end may have given it another name before they knew it by an identity.
    QString PeloNome(const QString& nome) const {
        if (Tem(registradas_, nome)) {
            if (sabemAte_.Vazia()) return nome;
            // What had it here until lately is still called so there, though something newer has it here by now.
            const QString atual = NomeAtual(nome, std::max(sabemAte_, ChamadoDesde(nome, nomesLa_)), nomes_);
            return Tem(registradas_, atual) ? atual : nome;
        }
        for (const QString& daqui : registradas_) {
            // A branch that renamed one got it again, under the head office's name, with each list of former versions.
            if (naFilial_ && TemOutroNomeLa(daqui)) continue;
            TDataHora desde = ChamadoDesde(daqui, nomes_);
            // Where the other end has a new one of that name, only a change since its last package tells the two.
            if (naFilial_ && DeNome(daqui)) {
                const TDataHora sabemosAte = TemDaMatrizAte(FilialDaqui());
                if (sabemosAte.Vazia()) continue;
                desde = std::max(desde, sabemosAte);
            }
            if (MesmoNome(NomeAtual(daqui, desde, nomesLa_), nome)) return daqui;
        }
        const QString atual = NomeAtual(nome, ChamadoDesde(nome, nomesLa_), nomes_);
        return Tem(registradas_, atual) && !TemOutroNomeLa(atual) ? atual : nome;
    }

    /// Whether the other end knows what is called so here, which `Reconhece` has not found under the same name; by an
    /// identity alone unless `peloNome`.
    bool TemOutroNomeLa(const QString& nome, bool peloNome = true) const {
        return std::ranges::any_of(formas_, [&](const TFormaDeLa& outra) {
            return std::ranges::any_of(outra.Identidades, [&](const QString& identidade) {
                return Tem(daqui_.value(identidade, peloNome ? reconhecidas_.value(identidade) : QStringList()), nome);
            });
        });
    }

    const bool naFilial_;
    const QStringList chegam_;
    const TDataHora sabemAte_;
    /// What each end renamed.
    const TMudancasDeNome nomes_, nomesLa_;
    /// By identity, and those that were recognized just now.
    QHash<QString, QStringList> daqui_, reconhecidas_;
    QStringList registradas_;
    std::vector<TFormaDeLa> formas_;
};

QStringList NomesEm(const TSql& tabela, const QString& coluna) {
    const TSql nome = Identificador(coluna);
    return LeSql({"select distinct ? from ? where ?>''", nome, tabela, nome}).Textos();
}

/// The head office has given it to a company's form of payment, while another company's keeps the old name.
void SegueFormasDasEmpresas(const TSql& lista, const TNomeNovo& nome) {
    for (const QString& empresa :
         LeSql({"select daqui.empresa from formapag daqui join ? la on la.empresa=daqui.empresa where "
                "daqui.descricao=? and daqui.empresa<>'' and la.descricao=? and (daqui.descricao,daqui.empresa) not in "
                "(select coalesce(descricao,''),coalesce(empresa,'') from ?)",
                lista, nome.Antigo, nome.Novo, lista})
             .Textos()) {
        const auto dela = [&](const TSql& coluna) { return TSql{"?=?", coluna, empresa}; };
        PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                      {.Antigo = nome.Antigo, .Novo = nome.Novo, .Empresas = dela, .DeFora = true, .Anotado = true});
    }
}

/// What was one form here is several from now on, each with its identities.
void SeparaIdentidades(const TFormasDeLa& formas, const std::vector<const TFormaDeLa*>& apartadas) {
    for (const TFormaDeLa* forma : apartadas) {
        for (const QString& identidade : forma->Identidades) {
            // Two companies' forms may have one until the head office gave one of them another name.
            const auto tambemDela = [&](const TFormaDeLa& f) { return f.Identidades.contains(identidade); };
            const bool soDela = std::ranges::count_if(formas.Formas(), tambemDela) == 1;
            if (soDela) GravaSql({"delete from renome where campo=? and antigo=?", IdentidadeDaForma, identidade});
            if (soDela || !Tem(forma->Aqui, forma->Nome)) AnotaRenome(IdentidadeDaForma, identidade, forma->Nome);
        }
    }
}

/// What the head office calls by another name now is called so here, too, with the titles, clients and settings that
/// name it, unless this branch has renamed it since.
void SegueFormas(const TBancoDeCaptura& captura) {
    const TMudancasDeNome deLa = captura.MudancasDeLa();
    const TSql origem = Identificador(captura.Tabela("formapag"));
    const QStringList lista = NomesEm(origem, "descricao");
    const TFormasDeLa formas(deLa, lista);
    std::vector<TNomeNovo> trocas;
    /// Of what is one form here the head office tells these apart.
    std::vector<const TFormaDeLa*> apartadas;
    for (const TFormaDeLa& forma : formas.Formas()) {
        if (!Tem(lista, forma.Nome)) continue;
        for (const QString& aqui : forma.Aqui) {
            if (MesmoNome(aqui, forma.Nome)) continue;
            const TFormaDeLa* xara = formas.DeNome(aqui);
            const bool deOutra =
                std::ranges::any_of(trocas, [&](const TNomeNovo& t) { return MesmoNome(t.Antigo, aqui); });
            if (deOutra || (xara && Tem(xara->Aqui, aqui))) {
                apartadas.push_back(&forma);
                SegueFormasDasEmpresas(origem, {aqui, forma.Nome});
                continue;
            }
            const TResultado daqui = LeSql({"select coalesce(empresa,'') from formapag where descricao=?", aqui});
            if (formas.ChamadaDepoisAqui(forma, aqui) || daqui.Total() > 1 ||
                (!daqui.Vazio() && !Existe(captura.Tabela("formapag"),
                                           {"descricao=? and coalesce(empresa,'')=?", forma.Nome, daqui.Valor()})))
                continue;
            trocas.push_back({aqui, forma.Nome});
        }
    }
    const auto tomado = [&](const TNomeNovo& troca) {
        const auto comEsse = [&](const TFormaDeLa& outra) {
            return !MesmoNome(outra.Nome, troca.Novo) && Tem(outra.Aqui, troca.Novo);
        };
        return std::ranges::any_of(formas.Formas(), comEsse) &&
               std::ranges::none_of(trocas,
                                    [&](const TNomeNovo& outra) { return MesmoNome(outra.Antigo, troca.Novo); });
    };
    // Another one that keeps its name here would get all that names this one.
    for (auto presa = std::ranges::find_if(trocas, tomado); presa != trocas.end();
         presa = std::ranges::find_if(trocas, tomado))
        trocas.erase(presa);
    TrocaNomes(trocas, [&](const QString& antigo, const QString& novo) {
        PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                      {.Antigo = antigo,
                       .Novo = novo,
                       .DeFora = true,
                       .Momento = ChamadoDesde(novo, MudancasDe("formapagamento", deLa))});
        if (!Existe("formapag", "descricao", novo))
            GravaSql({"update formapag set descricao=? where descricao=?", novo, antigo});
    });
    SeparaIdentidades(formas, apartadas);
}

/// Each form goes on into the account that somebody chose for it at this branch, or else follows the head office's
/// choice. While that account is not here, the clerk is told. One that only got another name there, and is the head
/// office's own beside it here, is no new choice: so it is with its till.
QStringList MantemContas(const TMudancasDeNome& deLa, TTraslado& novos) {
    const TSql origem = Identificador(novos.Origem);
    const auto daqui = [&](const char* coluna) {
        return TSql{
            "coalesce((select ? from formapag where descricao=?.descricao order by "
            "coalesce(empresa,'')=coalesce(?.empresa,'') desc,? limit 1),'')",
            Identificador(QString(coluna)), origem, origem, FormasParaAEmpresa({"?", FilialDaqui()})};
    };
    const TSql conta = daqui("clienteconta"), daLista{"coalesce(?.clienteconta,'')", origem},
               segue{"? in ('',?)", conta, daqui("contadamatriz")},
               emUso{"? in (select clienteconta from conta where coalesce(ativa,'')<>'N')", daLista};
    TSql escolhida = emUso;
    const TMudancasDeNome contas = MudancasDe("clienteconta", deLa);
    for (const QString& nome : LeSql("select clienteconta from conta where clienteconta<>''").Textos()) {
        const QString nomeLa = NomeAtual(nome, {}, contas);
        if (!MesmoNome(nome, nomeLa) &&
            Existe("conta", {"clienteconta=? and coalesce(empresa,'') not in ('',?)", nomeLa, FilialDaqui()}))
            escolhida.E({"not (?=? and ?=?)", conta, nome, daLista, nomeLa});
    }
    novos.Trocas["clienteconta"] = {"if(? and ?,?,?)", segue, escolhida, daLista, conta};
    novos.Trocas["contadamatriz"] = {"if(? and not (?),?,?)", segue, escolhida, conta, daLista};
    QStringList avisos;
    for (const TLinha& forma : LeSql({"select descricao,?,? from ? where ? and not ? and ?<>'' and ?<>'' and "
                                      "coalesce(empresa,'') in ('',?)",
                                      daLista, conta, origem, segue, emUso, daLista, conta, FilialDaqui()})) {
        avisos << "Na Matriz, [" + forma[0].Texto() + "] vai para a conta [" + forma[1].Texto() +
                      "], que aqui não está em uso com esse nome. Aqui ficou [" + forma[2].Texto() +
                      "]: se é a mesma, dê a ela o nome de lá; senão, inclua a outra.";
    }
    return avisos;
}

/// The clerk may have typed what the branch's own operator charges, or who gets slips and credit there, also as a form
/// of her company's beside that of all.
QStringList AvisaDoQueMuda(const TBancoDeCaptura& captura, const TTraslado& novos) {
    const TSql lista = Identificador(novos.Origem), daqui = "formapag",
               paraAFilial{"coalesce(empresa,'') in ('',?)", FilialDaqui()};
    QStringList mudadas;
    // What a blank means; a number has none.
    const std::tuple<const char*, const char*, const char*> campos[] = {
        {"administracao", "% Adm Cartão", ""},     {"tarifa", "Tarifa", ""},
        {"dias", "Dias p/ Receber", ""},           {"debitarlimitecreditocliente", "Debitar limite cliente", "N"},
        {"usarboleto", "Usar emitir boleto", "S"}, {"ativo", "Ativo", "S"}};
    for (const auto& [coluna, titulo, vazio] : campos) {
        const bool numero = !*vazio;
        if (!captura.TemColuna("formapag", coluna) || !ColunaExiste(TcDb->Rede, "formapag", coluna)) continue;
        const TSql campo = Identificador(QString(coluna)),
                   valor = numero ? campo : TSql{"coalesce(nullif(?,''),?)", campo, QString(vazio)};
        const auto emUso = [&](const TSql& tabela) {
            return TSql{"(select ? from ? formapag where descricao=nomes.descricao and ? order by ? limit 1)", valor,
                        tabela, paraAFilial, FormasParaAEmpresa({"?", FilialDaqui()})};
        };
        const auto escrito = [&](const TValor& qual) { return numero ? Texto(qual.Moeda()) : qual.Texto(); };
        for (const TLinha& forma :
             LeSql({"select * from (select descricao,? aqui,coalesce(?,?) la from (select "
                    "distinct descricao from ? where ?) nomes) t where aqui<>la",
                    emUso(daqui), emUso(lista), numero ? TSql("0") : TSql{"?", QString(vazio)}, lista, paraAFilial})) {
            mudadas << "[" + forma[0].Texto() + "] " + titulo + ": era " + escrito(forma[1]) + ", agora é " +
                           escrito(forma[2]);
        }
    }
    if (mudadas.isEmpty()) return {};
    return {
        "A lista da Matriz mudou estas formas de pagamento. Se o daqui estava certo, peça à Matriz que o corrija:\n" +
        mudadas.join('\n')};
}

}  // namespace

QStringList TrazFormas(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa, TDataHora sabemAte) {
    const TSql onde = Identificador(tabela), campo = Identificador(coluna);
    const QStringList chegam = NomesEm(onde, coluna);
    TFormasDeLa formas(deLa, chegam, sabemAte);
    const QStringList avisos = formas.Lembra();
    const TSql noTitulo =
        "coalesce((select t.formapagamento from recpag t where t.id_titulo=o.id_titulo limit 1),(select "
        "t.formapagamento from hstconta t where t.id_titulo=o.id_titulo limit 1))";
    std::vector<TSql> trocas;
    QStringList trocadas;
    for (const QString& nome : chegam) {
        const QStringList& aqui = formas.DeNome(nome)->Aqui;
        const bool varias = aqui.size() > 1 && coluna == "formapagamento" && tabela.endsWith(".recpag");
        // Of several, a title has the one of its company, or else stays in the one that it has here.
        if (varias)
            trocas.push_back(
                {"when o.?=? then coalesce((select f.descricao from formapag f where f.descricao in (?) "
                 "and f.empresa=o.empresa order by f.descricao=? desc,f.recno limit 1),if(? in (?),?,?))",
                 campo, nome, aqui, noTitulo, noTitulo, aqui, noTitulo, aqui.first()});
        else if (aqui.first() != nome)
            trocas.push_back({"when o.?=? then ?", campo, nome, aqui.first()});
        if (varias || aqui.first() != nome) trocadas << nome;
    }
    if (!trocas.empty())
        GravaSql({"update ? o set o.?=case ? else o.? end where o.? in (?)", onde, campo, TSql::Junta(trocas, " "),
                  campo, campo, trocadas});
    return avisos;
}

QStringList FundeFormas(const TBancoDeCaptura& captura, TTraslado novos, const TSql& saem) {
    const TSql origem = Identificador(novos.Origem);
    const QString filial = FilialDaqui();
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(TravaDosTitulos);
    transacao.TravaAteOFim(TravaDasAtividades);
    SegueFormas(captura);
    QStringList avisos = TrazFormas(novos.Origem, "descricao", captura.MudancasDeLa());
    if (captura.TemColuna("formapag", "clienteconta")) avisos += MantemContas(captura.MudancasDeLa(), novos);
    TLacunas(captura, novos).CompletaFormasDaFilial();
    avisos += AvisaDoQueMuda(captura, novos);
    // The head office may have one of that name for another company alone.
    SubstituiRegistros(novos,
                       TSql(saem).E({"(descricao in (select la.descricao from ? la where coalesce(la.empresa,'') "
                                     "in ('',?,coalesce(formapag.empresa,''))) or not ?)",
                                     origem, filial, FormaEmUso("formapag.descricao")}));
    transacao.Confirma();
    return avisos;
}

}  // namespace torvic
