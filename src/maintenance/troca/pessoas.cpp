#include "maintenance/troca/pessoas.h"

#include <set>

#include "common/atividades/transacao.h"
#include "common/clientes/referencias.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/filial.h"
#include "common/titulos/bordero.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "db/schema/identidades.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/marcos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char Cliente[] = "cliente", Fornecedor[] = "fornec";
/// What `renome` has in its first column where a branch's own supplier was taken for one of here: the identities of
/// both.
const QString FornecedorDeLa = "fornecdela";

/// Since when somebody is of a company, by the changes that one end remembers.
class TPassagens {
public:
    explicit TPassagens(const TMudancasDeNome& mudancas) {
        for (const TMudancaDeNome& mudanca : mudancas)
            if (mudanca.Campo == EmpresaDaPessoa)
                momentos_[{mudanca.Antigo, ChaveDoNome(mudanca.Novo)}] = mudanca.Momento;
    }
    TDataHora Desde(const TValor& pessoa, const TValor& empresa) const {
        return momentos_.value({pessoa.Texto(), ChaveDoNome(empresa.Texto())});
    }
    /// Who passed to another company or was deleted.
    std::vector<qint64> Pessoas() const {
        std::vector<qint64> pessoas;
        for (const auto& [pessoa, empresa] : momentos_.keys()) pessoas.push_back(pessoa.toLongLong());
        return pessoas;
    }

private:
    QHash<std::pair<QString, QString>, TDataHora> momentos_;
};

/// The server does not know how selective an index is that was filled a moment ago.
const TSql PelaIdentidade = "force index (id_pessoa) using (id_pessoa)";

/// Whether somebody `la` is of another company `aqui`.
TSql Passou(const TBancoDeCaptura& captura, const QString& tabela) {
    return tabela == Cliente && captura.TemColuna(tabela, "empresa")
               ? TSql("(la.empresa<>aqui.empresa and la.empresa<>'' and aqui.empresa<>'')")
               : TSql("false");
}

/// Whoever is on the list that arrives has the name and the company that he has here.
void SegueDaqui(const TSql& la, const TSql& daqui, const TSql& passou) {
    GravaSql(
        {"update ? la straight_join ? aqui ? set la.fantasia=if(la.fantasia=aqui.fantasia,la.fantasia,"
         "aqui.fantasia),la.empresa=if(?,aqui.empresa,la.empresa) where aqui.fantasia<>'' and "
         "(la.fantasia<>aqui.fantasia or ?)",
         la, daqui, PelaIdentidade, passou, passou});
}

/// The name with a number that nobody has in any of these tables.
QString NomeLivre(const QString& nome, const std::vector<TSql>& tabelas) {
    return NomeComNumero(nome, 60, [&](const QString& livre) {
        return std::ranges::any_of(tabelas, [&](const TSql& tabela) {
            return !LeSql({"select 1 from ? where fantasia=? limit 1", tabela, livre}).Vazio();
        });
    });
}

class TReconhecimento {
public:
    QStringList Avisos;
    /// What those who arrive for the first time are called here, where it is not what they are called there.
    std::vector<std::pair<TValor, QString>> OutrosNomes;

    TReconhecimento(const TBancoDeCaptura& captura, const QString& tabela, const TSql& entram, const TSql& cedeODaqui,
                    const TMudancasDeNome& mudancas)
        : tabela_(tabela),
          entram_(entram),
          cedeODaqui_(cedeODaqui),
          daqui_(Identificador(tabela)),
          la_(Identificador(captura.Tabela(tabela))),
          id_(Identificador(tabela == Cliente ? "id_cliente" : "id_fornecedor")),
          fiscal_(!TemFiscal(captura, tabela) ? TSql("null")
                  : tabela == Cliente         ? NumeroFiscal
                                              : FiscalDoFornecedor),
          passou_(Passou(captura, tabela)),
          titulosDeLa_(tabela == Cliente && captura.TemColuna("recpag", "id_pessoa")
                           ? Identificador(captura.Tabela("recpag"))
                           : TSql()),
          cobrado_(titulosDeLa_.Vazio() ? TSql("false")
                                        : TSql{"coalesce((aqui.id_pessoa,la.empresa) in (select id_pessoa,empresa from "
                                               "? where id_pessoa is not null and empresa<>''),false)",
                                               titulosDeLa_}),
          soVem_(!captura.Mudancas),
          nomes_(MudancasDe(Cliente, mudancas)),
          nomesLa_(MudancasDe(Cliente, captura.MudancasDeLa())),
          passagens_(mudancas),
          passagensLa_(captura.MudancasDeLa()) {}

    void Conclui(const QString& filial, bool naFilial) {
        Compara();
        Renomeia();
        if (diferem_) {
            SeparaRenomeados();
            SegueDaqui(la_, daqui_, passou_);
        }
        SeparaHomonimos(filial);
        SeparaCobrados(filial, naFilial);
    }

private:
    /// What somebody is called, and whose client he is, from now on. A moment is when the other end did it.
    struct TMudanca {
        TFichaDaqui Quem;
        QString Nome;
        TValor Empresa;
        TValor Pessoa = {};
        TDataHora Chamado = {};
        TDataHora Passou = {};
    };

    /// Collects those who get the name or the company that they have there.
    void Compara() {
        const TSql atualizado = tabela_ == Cliente ? TSql("la.atualizado>=aqui.atualizado") : TSql("true");
        for (const TLinha& par :
             LeSql({"select aqui.recno,aqui.?,aqui.fantasia,aqui.empresa,la.fantasia,la.empresa,id_pessoa,"
                    "la.fantasia<>aqui.fantasia,?,coalesce(?,true) from ? la straight_join ? aqui ? where "
                    "la.fantasia<>'' and aqui.fantasia<>'' and (la.fantasia<>aqui.fantasia or ?)",
                    id_, passou_, atualizado, la_, daqui_, PelaIdentidade, passou_})) {
            diferem_ = true;
            const auto valeODeLa = [&](TDataHora desdeLa, TDataHora desdeAqui) {
                return desdeLa == desdeAqui ? par[9].Inteiro() != 0 : desdeLa > desdeAqui;
            };
            TMudanca mudanca{.Quem = {par[0].Inteiro(), par[1].Inteiro(), par[2].Texto(), par[3]},
                             .Nome = par[2].Texto(),
                             .Empresa = par[3],
                             .Pessoa = par[6]};
            bool muda = false;
            if (par[7].Inteiro()) {
                const TDataHora chamado = ChamadoDesde(par[4].Texto(), nomesLa_);
                if (valeODeLa(chamado, ChamadoDesde(mudanca.Nome, nomes_))) {
                    muda = true;
                    mudanca.Nome = par[4].Texto();
                    mudanca.Chamado = chamado;
                }
            }
            if (par[8].Inteiro()) {
                const TDataHora passou = passagensLa_.Desde(mudanca.Pessoa, par[5]);
                if (valeODeLa(passou, passagens_.Desde(mudanca.Pessoa, mudanca.Empresa))) {
                    muda = true;
                    mudanca.Empresa = par[5];
                    mudanca.Passou = passou;
                }
            }
            if (muda) mudam_.push_back(mudanca);
        }
    }

    /// Whether another company than his own bills him, at either end. Without a `nome` he is not here.
    TSql CobradoPorOutra(const TSql& pessoa, const TSql& empresa, const TSql& nome) const {
        TSql cobrado = "false";
        if (!titulosDeLa_.Vazio())
            cobrado.Ou({"exists (select 1 from ? t where t.id_pessoa=? and t.empresa>'' and not t.empresa<=>?)",
                        titulosDeLa_, pessoa, empresa});
        if (!nome.Vazio())
            cobrado.Ou(
                {"exists (select 1 from recpag t where t.cliente=? and t.tipo in (?) and t.empresa>'' and not "
                 "t.empresa<=>? and not exists (select 1 from ? c where c.fantasia=t.cliente and c.empresa=t.empresa))",
                 nome, CodigosDaFamilia(tabela_ == Cliente ? TFamiliaTitulo::Receber : TFamiliaTitulo::Pagar), empresa,
                 daqui_});
        return cobrado;
    }

    /// Whether titles could not tell somebody of here from another one of his name: they name that of their company.
    TSql NaoSeDistinguem(const TSql& pessoa, const TSql& empresa, const TSql& nome) const {
        TSql juntos{"aqui.empresa<=>?", empresa};
        if (tabela_ != Cliente && !soVem_) return juntos;
        return juntos.Ou(CobradoPorOutra("aqui.id_pessoa", "aqui.empresa", "aqui.fantasia"))
            .Ou(CobradoPorOutra(pessoa, empresa, nome));
    }

    /// Those who have that name here, so that he cannot get it.
    std::vector<qint64> Donos(const TMudanca& mudanca) const {
        const qint64 recno = mudanca.Quem.Recno;
        TSql juntos = NaoSeDistinguem({"?", mudanca.Pessoa}, {"?", mudanca.Empresa}, {"?", mudanca.Quem.Nome});
        // With one CNPJ it is one supplier, whom each end registered under a name of its own.
        if (tabela_ != Cliente)
            juntos.Ou({"coalesce(?<>(select ? from ? where recno=?),true)", fiscal_, fiscal_, daqui_, recno});
        return LeSql({"select recno from ? aqui where fantasia=? and recno<>? and (?)", daqui_, mudanca.Nome, recno,
                      juntos})
            .Inteiros();
    }

    /// Those of them who get no other one.
    std::vector<qint64> DonosQueFicam(const TMudanca& mudanca) const {
        std::vector<qint64> donos = Donos(mudanca);
        std::erase_if(donos, [&](qint64 dono) {
            return std::ranges::find(mudam_, dono, [](const TMudanca& m) { return m.Quem.Recno; }) != mudam_.end();
        });
        return donos;
    }

    /// False, with a notice, where a table has no room for the name.
    bool Da(TMudanca& mudanca, const QString& nome) try {
        TFichaDaqui& quem = mudanca.Quem;
        if (tabela_ == Cliente) {
            RenomeiaCliente(quem, nome, mudanca.Chamado);
            if (!(quem.Empresa == mudanca.Empresa)) {
                GravaSql({"update cliente set empresa=? where recno=?", mudanca.Empresa, quem.Recno});
                if (!mudanca.Passou.Vazia())
                    AnotaRenome(EmpresaDaPessoa, mudanca.Pessoa, mudanca.Empresa, mudanca.Passou);
                quem.Empresa = mudanca.Empresa;
            }
        } else {
            RenomeiaFornecedor(quem, nome, mudanca.Chamado);
        }
        quem.Nome = nome;
        return true;
    } catch (const TErroSql&) {
        throw;
    } catch (const TErro& erro) {
        Avisos << QString::fromUtf8(erro.what());
        return false;
    }

    /// One may wait for another's name, who gets a new one too.
    void Renomeia() {
        while (!mudam_.empty()) {
            const auto livre = std::ranges::find_if(mudam_, [&](const TMudanca& m) { return Donos(m).empty(); });
            if (livre != mudam_.end()) {
                Da(*livre, livre->Nome);
                mudam_.erase(livre);
                continue;
            }
            const auto presa =
                std::ranges::find_if(mudam_, [&](const TMudanca& m) { return !DonosQueFicam(m).empty(); });
            if (presa == mudam_.end()) {
                // They change names with each other.
                if (!Da(mudam_.front(), NomeLivre(mudam_.front().Quem.Nome))) mudam_.erase(mudam_.begin());
                continue;
            }
            if (DaoLugar(*presa)) continue;
            const QString nome = presa->Nome;
            if (presa->Quem.Empresa == presa->Empresa) {
                Avisos << "A outra instalação chama [" + presa->Quem.Nome + "] de [" + nome +
                              "], que aqui é o nome de outro. Os dois ficaram como estão: dê outro nome a um deles.";
            } else if (presa->Chamado = {}; Da(*presa, NomeLivre(nome))) {
                Avisos << "[" + nome + "] passou à empresa [" + presa->Empresa.Texto() +
                              "], que já tem outro cliente com esse nome, e agora é [" + presa->Quem.Nome +
                              "]: dê a ele um nome que o distinga.";
            }
            mudam_.erase(presa);
        }
    }

    /// Whoever the other end has not heard of makes room, as he would when he arrived there, and so does whoever got
    /// the name earlier.
    bool DaoLugar(const TMudanca& mudanca) {
        const bool antes = ChamadoDesde(mudanca.Nome, nomes_) < std::max(mudanca.Chamado, mudanca.Passou);
        const TResultado donos =
            LeSql({"select recno,?,fantasia,empresa from ? where recno in (?) and (? or id_pessoa not in (?)) limit 1",
                   id_, daqui_, DonosQueFicam(mudanca), antes ? TSql("true") : TSql("false"), Conhecidos(la_)});
        if (donos.Vazio()) return false;
        const TLinha dono = donos.Primeira();
        return Desvia({dono[0].Inteiro(), dono[1].Inteiro(), dono[2].Texto(), dono[3]});
    }

    bool Desvia(const TFichaDaqui& quem) {
        TMudanca desvio{.Quem = quem, .Nome = {}, .Empresa = quem.Empresa};
        const QString livre = NomeLivre(quem.Nome);
        if (!Da(desvio, livre)) return false;
        // By an identity from before there were any, the head office would take him for whoever has the name there.
        if (tabela_ == Fornecedor)
            GravaSql({"update fornec set id_pessoa=-id_pessoa where recno=? and id_pessoa<0 and id_pessoa not in (?)",
                      quem.Recno, Conhecidos(la_)});
        Avisos << "[" + quem.Nome + "] é o nome de outra pessoa na outra instalação. A que havia aqui passou a [" +
                      livre + "], com tudo o que é dela: dê a ela um nome que a distinga.";
        return true;
    }

    /// Whether the other end knows him by the same identity, if at all. A deletion tells it too.
    TSql EUmSo(const TSql& pessoa) const {
        return {"(?>0 or coalesce(? in (?),0) or coalesce(? in (?),0))",
                pessoa,
                pessoa,
                passagens_.Pessoas(),
                pessoa,
                passagensLa_.Pessoas()};
    }

    static TSql Conhecidos(const TSql& tabela) {
        return {"select id_pessoa from ? where id_pessoa is not null", tabela};
    }

    /// A branch gave a supplier another name, and his former one to a new one of its own, or one that the head office
    /// has since given to somebody else. That one would not hear of it, and would be paid for the other, or he for it.
    void SeparaRenomeados() {
        if (tabela_ != Fornecedor || soVem_) return;
        for (const TLinha& quem : LeSql(
                 {"select distinct aqui.recno,aqui.?,aqui.fantasia,aqui.empresa from ? la straight_join ? aqui on "
                  "aqui.fantasia=la.fantasia and not aqui.id_pessoa<=>la.id_pessoa left join ? mesmo on "
                  "mesmo.id_pessoa=la.id_pessoa left join ? ele on ele.id_pessoa=aqui.id_pessoa where la.fantasia<>'' "
                  "and ? and (ele.recno is null and mesmo.fantasia<>la.fantasia or ele.fantasia<>aqui.fantasia)",
                  id_, la_, daqui_, daqui_, la_, cedeODaqui_}))
            Desvia({quem[0].Inteiro(), quem[1].Inteiro(), quem[2].Texto(), quem[3]});
    }

    /// Whoever arrives for the first time under the name of somebody whom both ends have is another one, and makes
    /// room; the other end does not list those who passed to his company here. So is one whom each end registered, with
    /// another CPF or CNPJ: of these both ends choose the same, unless nothing goes back from here.
    void SeparaHomonimos(const QString& filial) {
        const TSql novos = TSql{"fantasia<>'' and id_pessoa not in (?)", Conhecidos(daqui_)}.E(entram_);
        if (LeSql({"select 1 from ? where ? limit 1", la_, novos}).Vazio()) return;
        const TSql soAqui{
            "(aqui.id_pessoa not in (?) and (aqui.id_pessoa,aqui.empresa) not in (select cast(antigo as signed),novo "
            "from renome where campo=?) and not ?)",
            Conhecidos(la_), EmpresaDaPessoa, cobrado_};
        // The head office knows a branch's own suppliers by their bills alone, and would pay its own ones for them.
        TSql juntos = NaoSeDistinguem("la.id_pessoa", "la.empresa", {});
        if (tabela_ != Cliente) juntos.Ou(TSql(soAqui).E(cedeODaqui_));
        // Where the head office has another branch's client of that name, this branch lets its own one make room.
        const TSql escolhem = tabela_ == Cliente ? TSql{"la.empresa<=>?", filial} : TSql("true");
        const TSql peloCnpj = tabela_ == Cliente ? TSql("false") : cedeODaqui_;
        // Several of one name may arrive, and he makes room once.
        std::set<qint64> desviados;
        for (const TLinha& par :
             LeSql({"select la.recno,la.fantasia,la.id_pessoa,? or ? and aqui.empresa<=>la.empresa and ? and "
                    "(coalesce(la.id_pessoa in (?),0) or aqui.id_pessoa>la.id_pessoa),aqui.recno,aqui.?,"
                    "aqui.empresa from (select *,? fiscal from ? where ?) la join (select *,? fiscal from ? where "
                    "fantasia in (select fantasia from ? where ?)) aqui on aqui.fantasia=la.fantasia and "
                    "(?) where (not ? or ? and ? and la.fiscal<>aqui.fiscal) group by la.recno",
                    cedeODaqui_, escolhem, soAqui, passagensLa_.Pessoas(), id_, fiscal_, la_, novos, fiscal_, daqui_,
                    la_, novos, juntos, soAqui, EUmSo("la.id_pessoa").Ou(peloCnpj),
                    TSql("not aqui.empresa<=>la.empresa")
                        .Ou(peloCnpj)
                        .Ou(EUmSo("aqui.id_pessoa"))
                        .Ou({"coalesce(la.id_pessoa in (?) or la.id_pessoa in (?),0)", passagens_.Pessoas(),
                             passagensLa_.Pessoas()})
                        .Ou(soVem_ ? TSql("true") : TSql("false"))})) {
            const QString nome = par[1].Texto();
            const qint64 daqui = par[4].Inteiro();
            if (desviados.contains(daqui)) continue;
            if (par[3].Inteiro() && Desvia({daqui, par[5].Inteiro(), nome, par[6]})) {
                desviados.insert(daqui);
                continue;
            }
            const QString livre = NomeLivre(nome);
            GravaSql({"update ? set fantasia=? where recno=?", la_, livre, par[0]});
            OutrosNomes.push_back({par[2], livre});
            AnotaRenome(Cliente, nome, livre);
            Avisos << "Cada instalação tem outra pessoa com o nome [" + nome + "]. A que veio agora entrou como [" +
                          livre + "], com os títulos dela: dê a ela um nome que a distinga.";
        }
    }

    /// The other end may bill somebody for the branch under a name by which its titles mean another one here. The
    /// branch knows best whom those mean that both have.
    void SeparaCobrados(const QString& filial, bool naFilial) {
        if (titulosDeLa_.Vazio()) return;
        TSql quais{"t.empresa=?", filial};
        if (naFilial) quais.E("t.id_titulo not in (select id_titulo from recpag where id_titulo is not null)");
        for (const TLinha& quem :
             LeSql({"select distinct aqui.recno,aqui.?,aqui.fantasia,aqui.empresa from ? t straight_join ? aqui ? "
                    "where ? and t.tipo in (?) and not aqui.empresa<=>t.empresa and aqui.fantasia<>'' and "
                    "exists (select 1 from ? outro where outro.fantasia=aqui.fantasia and (outro.empresa=t.empresa or "
                    "outro.recno<aqui.recno))",
                    id_, titulosDeLa_, daqui_, PelaIdentidade, quais, CodigosDaFamilia(TFamiliaTitulo::Receber),
                    daqui_})) {
            if (!Desvia({quem[0].Inteiro(), quem[1].Inteiro(), quem[2].Texto(), quem[3]})) continue;
            GravaSql(
                {"update ? t join ? aqui ? join recpag r on r.id_titulo=t.id_titulo set r.cliente=aqui.fantasia where "
                 "aqui.recno=? and r.cliente=? and ?",
                 titulosDeLa_, daqui_, PelaIdentidade, quem[0], quem[2], quais});
        }
    }

    QString NomeLivre(const QString& nome) const { return torvic::NomeLivre(nome, {daqui_, la_}); }

    const QString tabela_;
    const TSql entram_;
    /// Whether of two namesakes it is the one here who makes room: the other end hears of his new name, or need not.
    const TSql cedeODaqui_;
    const TSql daqui_, la_, id_, fiscal_;
    /// Whether somebody is of another company there than here.
    const TSql passou_;
    /// The titles that arrive, if they tell whose they are.
    const TSql titulosDeLa_;
    /// Whether the other end bills `aqui`, somebody of here, for the company of `la`, one of its list.
    const TSql cobrado_;
    /// Whether this is a capture.
    const bool soVem_;
    /// What each end renamed.
    const TMudancasDeNome nomes_, nomesLa_;
    /// Whom each end remembers to have passed to another company, or to have deleted. One who arrives and is remembered
    /// here was deleted: he is not his namesake who is still here.
    const TPassagens passagens_, passagensLa_;
    bool diferem_ = false;
    std::vector<TMudanca> mudam_;
};

/// Beside its own clients a branch lists those who passed to another company, whom it bills, and whose record was
/// written lately. These only matter if they are not here, or if the branch has corrected that record since its last
/// package: what an upgrade there wrote into it is no correction.
void TiraOsDeOutrasEmpresas(const TBancoDeCaptura& captura, const QString& filial) {
    const TMudancasDeNome deLa = captura.MudancasDeLa();
    std::vector<qint64> pessoas = TPassagens(deLa).Pessoas();
    const std::vector<qint64> daqui = TPassagens(MudancasDaqui()).Pessoas();
    pessoas.insert(pessoas.end(), daqui.begin(), daqui.end());
    QStringList nomes;
    for (const TMudancaDeNome& mudanca : MudancasDe(FichaDoCliente, deLa)) nomes << mudanca.Antigo;
    // Each end may call him otherwise.
    GravaSql(
        {"update ? la straight_join cliente aqui force index (id_pessoa) on aqui.id_pessoa=la.id_pessoa and "
         "aqui.empresa=la.empresa set la.fantasia=aqui.fantasia where la.empresa<>? and aqui.fantasia<>'' and not "
         "coalesce(la.id_pessoa in (?),0) and not coalesce(la.fantasia in (?),0)",
         Identificador(captura.Tabela(Cliente)), filial, pessoas, nomes});
    const TDataHora sabemos = DadosDaFilialAte(filial, captura.Mudancas ? MudancasDaqui() : TMudancasDeNome());
    const TSql corrigidos =
        captura.TemColuna(Cliente, "atualizado")
            ? TSql{"exists (select 1 from cliente aqui force index (id_pessoa) where aqui.id_pessoa=la.id_pessoa and "
                   "aqui.fantasia=la.fantasia and aqui.empresa=la.empresa and not aqui.atualizado<=>la.atualizado and "
                   "la.atualizado>coalesce(?,0))",
                   sabemos}
            : TSql("false");
    // Whoever has a name that somebody has here, or had, or got another one there, may just have another identity here.
    QStringList dados;
    for (const TMudancaDeNome& mudanca : MudancasDe(Cliente, deLa))
        if (!MesmoNome(mudanca.Antigo, mudanca.Novo)) dados << mudanca.Novo;
    const TSql novos =
        TSql(TrazidosDeOutras(captura))
            .E({"id_pessoa not in (select id_pessoa from cliente where id_pessoa is not null) and fantasia not in "
                "(select fantasia from cliente where fantasia is not null) and fantasia not in (select antigo from "
                "renome where antigo is not null) and not coalesce(fantasia in (?),0)",
                dados});
    GravaSql(
        {"delete la from ? la where empresa<>? and not coalesce(id_pessoa in (?),0) and not coalesce(fantasia in "
         "(?),0) and (?) is not true and not ?",
         Identificador(captura.Tabela(Cliente)), filial, pessoas, nomes, novos, corrigidos});
}

/// Without the list of suppliers, which no branch sends, a bill tells by its identity alone whose it is. So whoever is
/// not here is registered. Somebody else may have his name here, who would be paid for him: one whom both ends know,
/// and who gave it up there, or whoever got it after he was deleted here. Then he gets another one. `outrosPagos` is a
/// select of those who are paid and are no suppliers.
QStringList RegistraFornecedoresDasContas(TTransacao& transacao, const TBancoDeCaptura& captura, const QString& filial,
                                          const TSql& outrosPagos) {
    if (captura.TemColuna(Fornecedor, "fantasia") || !captura.TemColuna("recpag", "id_pessoa") || !captura.Mudancas)
        return {};
    const TSql contas = Identificador(captura.Tabela("recpag"));
    // A salary or the like stays so where only the other end has a supplier of that name.
    GravaSql(
        {"update ? t straight_join recpag r using (id_titulo) set t.id_pessoa=null where t.tipo in (?) and r.cliente "
         "not in (select fantasia from fornec where fantasia is not null) and r.cliente in (?) and "
         "(r.cliente=t.cliente "
         "or exists (select 1 from renome n where coalesce(n.campo,'cliente')='cliente' and n.antigo=t.cliente and "
         "n.novo=r.cliente))",
         contas, CodigosDaFamilia(TFamiliaTitulo::Pagar), outrosPagos});
    const TSql desconhecidos{
        "t.empresa=? and t.tipo in (?) and t.id_pessoa not in (select id_pessoa from fornec where id_pessoa is not "
        "null union all select id_pessoa from cliente where id_pessoa is not null)",
        filial, CodigosDaFamilia(TFamiliaTitulo::Pagar)};
    // Each branch may have one of a name, such as its landlord.
    const TSql semNomeAqui{
        "not exists (select 1 from fornec f where f.fantasia=t.cliente and (f.empresa<=>t.empresa or "
        "coalesce(f.empresa,'') not in (select antigo from renome where campo=?)))",
        Chegou};
    // Whoever was taken for somebody here before is that one still, whatever he is called here since. Where the branch
    // gave him another name, or somebody else has his name here by now, that name tells who he is.
    const TMudancasDeNome tomados = MudancasDe(FornecedorDeLa, MudancasDaqui());
    const TMudancasDeNome renomes = MudancasDe(Cliente, *captura.Mudancas),
                          feitos = MudancasDe(Feito, *captura.Mudancas);
    // The present one is the last.
    const auto tomadoPor = [&](const TValor& pessoa, const TValor& nome) {
        const TDataHora chamado = ChamadoDesde(nome.Texto(), renomes);
        std::vector<qint64> daqui;
        for (const TMudancaDeNome& tomado : tomados)
            if (tomado.Antigo == pessoa.Texto() && tomado.Momento > chamado) daqui.push_back(tomado.Novo.toLongLong());
        return daqui;
    };
    for (const TLinha& conta :
         LeSql({"select distinct t.id_pessoa,t.cliente,? from ? t where ? and not exists (select 1 "
                "from fornec f where f.fantasia=t.cliente and f.empresa<=>t.empresa)",
                semNomeAqui, contas, desconhecidos})) {
        std::vector<qint64> antes = tomadoPor(conta[0], conta[1]);
        if (antes.empty()) continue;
        const qint64 daqui = antes.back();
        std::erase(antes, daqui);
        // Whom the head office registered for the branch is not another company's namesake. Of others, whoever got
        // somebody's bills with his name, and gave that up, may have been told from him.
        const TSql dele = FilialDaqui().isEmpty() ? TSql{"empresa=?", filial} : TSql("false");
        if (!Existe(Fornecedor,
                    {"id_pessoa=? and (? or ? and not exists (select 1 from fornec f where f.id_pessoa in (?)))", daqui,
                     dele, conta[2], antes}))
            continue;
        // A bill that is here under that name already is of whoever is called so here.
        GravaSql(
            {"update ? t straight_join recpag r using (id_titulo) straight_join fornec on fornec.fantasia=t.cliente "
             "and ? set t.id_pessoa=fornec.id_pessoa where t.id_pessoa=? and t.cliente=? and r.cliente=t.cliente and "
             "fornec.id_pessoa is not null",
             contas, FichasQueChama(Fornecedor, "fantasia", "t.empresa"), conta[0], conta[1]});
        GravaSql({"update ? set id_pessoa=? where id_pessoa=? and cliente=?", contas, daqui, conta[0], conta[1]});
    }
    // What is blank here stays as it is there. A list only has those who have a `nome`, be it empty: of another name
    // the branch has to hear.
    const auto registra = [&](const TValor& pessoa, const QString& fantasia, const TValor& empresa, const TSql& nome) {
        GravaSql(
            {"insert into fornec (ativo,id_fornecedor,id_pessoa,fantasia,nome,empresa,inclusao) values "
             "('S',?,?,?,?,?,now())",
             ProximoId(transacao, Fornecedor, "id_fornecedor"), pessoa, fantasia, nome, empresa});
    };
    // Known by his name alone, he would be whoever gets that name here.
    for (const TLinha& novo : LeSql({"select id_pessoa,cliente,empresa from ? t where id_pessoa>0 and cliente<>'' and "
                                     "? and ? group by cliente",
                                     contas, desconhecidos, semNomeAqui}))
        registra(novo[0], novo[1].Texto(), novo[2], "null");
    QHash<QString, QString> nomesLa;
    for (const TMudancaDeNome& la : MudancasDe(DoFornecedor, *captura.Mudancas)) nomesLa[la.Antigo] = la.Novo;
    const TSql excluido{
        "t.id_pessoa in (select cast(antigo as signed) from renome where campo=? and "
        "left(novo,if(length(novo)=14,8,11))<>?)",
        FornecedorExcluido, FiscalDoFornecedor};
    QStringList avisos;
    for (const TLinha& novo :
         LeSql({"select t.id_pessoa,t.cliente,fornec.id_pessoa,t.empresa from ? t straight_join fornec on "
                "fornec.fantasia=t.cliente and ? where ? and (fornec.id_pessoa in (?) or ?) group by t.id_pessoa",
                contas, FichasQueChama(Fornecedor, "fantasia", "t.empresa"), desconhecidos, QStringList(nomesLa.keys()),
                excluido})) {
        const QString nome = novo[1].Texto();
        if (MesmoNome(nomesLa[novo[2].Texto()], nome)) continue;
        const QString livre = NomeLivre(nome, {Fornecedor});
        registra(novo[0], livre, novo[3], "''");
        avisos << "Há contas de [" + nome +
                      "] que são de outro fornecedor, e não do que tem esse nome aqui. Ele foi "
                      "cadastrado como [" +
                      livre + "], com as contas dele: dê a ele um nome que o distinga.";
    }
    // The others of these are taken for whoever has their name here.
    for (const TLinha& novo :
         LeSql({"select t.id_pessoa,t.cliente,fornec.id_pessoa from ? t straight_join fornec on "
                "fornec.fantasia=t.cliente and ? where ? and fornec.id_pessoa is not null group by t.id_pessoa",
                contas, FichasQueChama(Fornecedor, "fantasia", "t.empresa"), desconhecidos})) {
        const std::vector<qint64> tomado = tomadoPor(novo[0], novo[1]);
        const qint64 antes = tomado.empty() ? 0 : tomado.back();
        if (antes == novo[2].Inteiro()) continue;
        // By the branch's clock, as its names.
        AnotaRenome(FornecedorDeLa, novo[0], novo[2], feitos.empty() ? TDataHora() : feitos.back().Momento);
        const TResultado outro =
            LeSql({"select fantasia from fornec where id_pessoa=? and fantasia<>?", antes, novo[1]});
        if (!outro.Vazio())
            avisos << "As contas de [" + novo[1].Texto() + "] que vêm da outra instalação eram aqui de [" +
                          outro.Valor().Texto() +
                          "]. Agora são do fornecedor que tem aquele nome aqui: confira a quem pagar.";
        for (const TMudancaDeNome& dela : tomados) {
            const QString agora = nomesLa.value(dela.Antigo);
            if (FilialDaqui().isEmpty() && dela.Novo == novo[2].Texto() && !agora.isEmpty() &&
                !MesmoNome(agora, novo[1].Texto()))
                avisos << "[" + novo[1].Texto() + "] é agora outro fornecedor na outra instalação, que chama de [" +
                              agora + "] o que tinha esse nome. Confira a quem pagar as contas de [" + novo[1].Texto() +
                              "].";
        }
    }
    return avisos;
}

}  // namespace

void IdentificaPessoas() {
    for (const char* cadastro : {Cliente, Fornecedor}) {
        if (TemNaRede(cadastro)) IdentificaPessoas(TcDb->Rede, cadastro);
    }
}

TSql NomesDasPartes(const QStringList& menos) {
    std::vector<TSql> nomes{{"select novo nome from renome where campo=?", DaPessoa + "cliente"}};
    for (const auto& [tabela, coluna] : ListasDosNomes) {
        if (!menos.contains(tabela) && TemNaRede(tabela))
            nomes.push_back({"select ? nome from ?", Identificador(coluna), Identificador(tabela)});
    }
    return TSql::Junta(nomes, " union all ");
}

TSql DeFornecedores() {
    return {"tipo in (?)",
            CodigosDaFamilia(TFamiliaTitulo::Pagar) + QStringList{CodigoDoTipo(TTipoTitulo::NaoPagar), "K", "Z"}};
}

TPessoasDoPacote::TPessoasDoPacote(TBancoProvisorio& provisorio)
    : TPessoasDoPacote(provisorio, [](const QString& nome) { return TemNaRede(nome) ? Identificador(nome) : TSql(); }) {
}

TPessoasDoPacote::TPessoasDoPacote(TBancoProvisorio& provisorio, const std::function<TSql(const QString& nome)>& tabela)
    : Tabela(provisorio.Tabela("pessoas")) {
    // Whoever else may be named has no identity, and is not taken for one who has.
    std::vector<TSql> pessoas{
        "select fantasia nome,empresa dona,id_pessoa pessoa,false paga,recno ficha from cliente where false"};
    for (const auto& [lista, nome] : ListasDosNomes) {
        const TSql origem = tabela(lista);
        if (origem.Vazio()) continue;
        const bool deClientes = lista == QString(Cliente), identifica = deClientes || lista == QString(Fornecedor);
        pessoas.push_back({"select ?,?,?,recno from ?", Identificador(nome),
                           identifica ? TSql("empresa,id_pessoa") : TSql("null,null"),
                           deClientes ? TSql("false") : TSql("true"), origem});
    }
    provisorio.Executa(
        {"create or replace table ? (key (nome), key (pessoa)) engine=MyISAM select *,nome aqui from (?) p where "
         "nome<>''",
         Tabela, TSql::Junta(pessoas, " union all ")});
}

TSql TPessoasDoPacote::Identidade(const TSql& paga, const TSql& deFornecedor) const {
    return {
        "(select pessoa from ? where nome=cliente and paga>=(?) order by paga=(?) desc,pessoa is null<>(?) desc,"
        "dona<=>empresa desc,ficha limit 1)",
        Tabela, paga, paga, deFornecedor};
}

QStringList ReconhecePessoas(const TBancoDeCaptura& captura, const QString& filial, bool naFilial) {
    IdentificaPessoas();
    const TSql outrosPagos = NomesDasPartes({Cliente, Fornecedor});
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(TravaDosTitulos);
    transacao.TravaAteOFim(TravaDasAtividades);
    QStringList avisos;
    std::vector<std::pair<TValor, QString>> outrosNomes;
    for (const QString cadastro : {Cliente, Fornecedor}) {
        if (!captura.TemColuna(cadastro, "id_pessoa")) continue;
        // The head office takes a branch's own clients, and those whom it bills or gave away.
        const bool deClientes = cadastro == Cliente;
        if (deClientes && !naFilial) TiraOsDeOutrasEmpresas(captura, filial);
        TReconhecimento reconhecimento(
            captura, cadastro,
            deClientes && !naFilial ? TSql{"empresa=?", filial}.Ou(TrazidosDeOutras(captura)) : TSql("true"),
            !naFilial    ? TSql("false")
            : deClientes ? TSql{"(la.empresa<>? or aqui.empresa<>?)", filial, filial}
                         : TSql{"aqui.empresa=?", filial},
            MudancasDaqui());
        reconhecimento.Conclui(filial, naFilial);
        avisos += reconhecimento.Avisos;
        outrosNomes.insert(outrosNomes.end(), reconhecimento.OutrosNomes.begin(), reconhecimento.OutrosNomes.end());
    }
    avisos += RegistraFornecedoresDasContas(transacao, captura, filial, outrosPagos);
    SegueNomesDaqui(captura);
    for (const QString& tabela : NomeiamPessoas) {
        if (!captura.TemColuna(tabela, "id_pessoa")) continue;
        for (const auto& [pessoa, nome] : outrosNomes)
            GravaSql({"update ? set cliente=? where id_pessoa=?", Identificador(captura.Tabela(tabela)), nome, pessoa});
    }
    transacao.Confirma();
    return avisos;
}

void SegueNomesDaqui(const TBancoDeCaptura& captura) {
    for (const QString cadastro : {Cliente, Fornecedor}) {
        if (!TemNaRede(cadastro)) continue;
        const TSql daqui = Identificador(cadastro);
        if (captura.TemColuna(cadastro, "id_pessoa"))
            SegueDaqui(Identificador(captura.Tabela(cadastro)), daqui, Passou(captura, cadastro));
        for (const QString& tabela : NomeiamPessoas) {
            if (!captura.TemColuna(tabela, "id_pessoa")) continue;
            GravaSql(
                {"update ? t straight_join ? c ? set t.cliente=c.fantasia where t.cliente<>c.fantasia and "
                 "c.fantasia<>''",
                 Identificador(captura.Tabela(tabela)), daqui, PelaIdentidade});
        }
    }
}

bool TemFiscal(const TBancoDeCaptura& captura, const QString& tabela) {
    return std::ranges::all_of(std::array{"cpf", "cgc"}, [&](const char* coluna) {
        return captura.TemColuna(tabela, coluna) && ColunaExiste(TcDb->Rede, tabela, coluna);
    });
}

TSql SemParEm(const TBancoDeCaptura& captura, const QString& tabela, const TSql& outra) {
    if (!captura.TemColuna(tabela, "id_pessoa")) return "true";
    return {"coalesce(id_pessoa,0) not in (select coalesce(id_pessoa,0) from ?)", outra};
}

TSql TrazidosDeOutras(const TBancoDeCaptura& captura) {
    std::vector<qint64> dados, excluidos;
    for (const TMudancaDeNome& mudanca : captura.MudancasDeLa())
        if (mudanca.Campo == EmpresaDaPessoa && !mudanca.Novo.isEmpty()) dados.push_back(mudanca.Antigo.toLongLong());
    for (const TMudancaDeNome& mudanca : MudancasDaqui())
        if (mudanca.Campo == EmpresaDaPessoa && mudanca.Novo.isEmpty())
            excluidos.push_back(mudanca.Antigo.toLongLong());
    TSql trazidos{"coalesce(id_pessoa in (?),0) and not coalesce(id_pessoa in (?),0)", dados, excluidos};
    if (captura.TemColuna("recpag", "id_pessoa"))
        trazidos.Ou({"id_pessoa in (select id_pessoa from ? where id_pessoa is not null)",
                     Identificador(captura.Tabela("recpag"))});
    return trazidos;
}

void RenomeiaCliente(const TFichaDaqui& cliente, const QString& novo, TDataHora momento) {
    TRenome renome{.Antigo = cliente.Nome, .Novo = novo, .Id = cliente.Id, .DeFora = true, .Momento = momento};
    // Another company's client of that name keeps his own.
    renome.Empresas = EmpresasDoHomonimo(Cliente, "fantasia", cliente.Nome, cliente.Empresa.Texto());
    if (renome.Empresas) {
        renome.OutrosIds = LeSql({"select id_cliente from cliente where id_cliente>0 and fantasia=? and recno<>?",
                                  cliente.Nome, cliente.Recno})
                               .Inteiros();
    }
    PropagaRenome(TcDb->Rede, ReferenciasAoCliente(cliente.Nome) + PadroesComCliente() + ReferenciasDosContatos(),
                  renome);
    // Agreements may name him by both his names. An instalment that was deleted has no title to follow.
    const QString nome = LeSql({"select nome from cliente where recno=?", cliente.Recno}).Valor().Texto();
    PropagaRenome(TcDb->Rede, EmTabelas("cliente", "bordero"),
                  {.Antigo = ClienteDoBordero(cliente.Nome, nome),
                   .Novo = ClienteDoBordero(novo, nome),
                   .Empresas = renome.Empresas});
    GravaSql({"update cliente set fantasia=? where recno=?", novo, cliente.Recno});
}

void RenomeiaFornecedor(const TFichaDaqui& fornecedor, const QString& novo, TDataHora momento) {
    PropagaRenome(
        TcDb->Rede,
        ReferenciasAoFornecedor(fornecedor.Nome) + AtividadesDoFornecedor(fornecedor.Nome) + PadroesComFornecedor(),
        {.Antigo = fornecedor.Nome,
         .Novo = novo,
         .Empresas = EmpresasDoHomonimo(Fornecedor, "fantasia", fornecedor.Nome, fornecedor.Empresa.Texto()),
         .DeFora = !momento.Vazia(),
         .Momento = momento});
    // The registry fills the full name in with the short one.
    GravaSql({"update fornec set nome=if(nome=fantasia and ?,?,nome),fantasia=? where recno=?", int{!momento.Vazia()},
              novo, novo, fornecedor.Recno});
}

}  // namespace torvic
