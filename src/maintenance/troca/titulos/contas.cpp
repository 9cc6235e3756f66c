#include "maintenance/troca/titulos/contas.h"

#include <QSet>

#include "common/titulos/anotacoes.h"
#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// What `renome` has of an account that the other end calls otherwise, once the clerk was told so.
const QString OutroNomeDito = "outro nome dito";

/// Of the titles that arrive: those whose account is still to be found by its name of there. Others have that of here
/// by now, or go with a title.
const TSql SemContaDaqui = "comcontadaqui is null";

class TNomesDasContas {
public:
    explicit TNomesDasContas(const TTitulosQueChegam& chegam)
        : chegam_(chegam),
          daqui_(MudancasDaqui()),
          deLa_(chegam.Captura.MudancasDeLa()),
          copia_(AbertaEmCopia(chegam.Escopo.Empresa, deLa_)) {}

    QStringList Traz(TMudancasDeNome& ditas) const {
        SeguemOTitulo("parte.comcontadaqui=false", "parte.clienteconta=titulo.clienteconta");
        MantemAsDosTitulos();
        const std::vector<TDuvida> duvidas = PagosNumaQueTinhaOutroNome(), outras = PagosNumaDeOutroNome();
        for (const QString& empresa : LeSql({"select distinct coalesce(empresa,'') from ?", chegam_.Origem}).Textos()) {
            const TSql dela = TSql{"coalesce(empresa,'')=?", empresa}.E(SemContaDaqui);
            Traz(empresa, dela);
        }
        // A share of a discount goes with that.
        for (int nivel = 0; nivel < 2; ++nivel)
            SeguemOTitulo("parte.clienteconta=titulo.clienteconta", "not parte.comcontadaqui");
        return Avisos(duvidas) + AvisosDosQueSaem(duvidas) + AvisosDeOutroNome(outras, ditas);
    }

private:
    /// Titles that only the other end has paid, into what it calls `Conta`. What had that name here is called `Aqui` by
    /// now.
    struct TDuvida {
        QString Conta, Aqui;
        /// A newer one has the name here.
        bool Outra = false;
        std::vector<qint64> Titulos;
    };

    std::vector<qint64> PagosSoLa(const QString& conta) const {
        // Another company's titles only come in where they are already.
        TSql pagos = chegam_.Escopo.DaEmpresa()
                         .Ou("exists (select 1 from recpag t where t.id_titulo=o.id_titulo)")
                         .E({"clienteconta=? and ?", conta, TituloPago})
                         .E(SemContaDaqui);
        for (const char* tabela : {"recpag", "hstconta"})
            pagos.E(
                {"not exists (select 1 from ? t where t.id_titulo=o.id_titulo and t.datapagamento>0 and "
                 "t.datahoraatualizado>=o.datahoraatualizado)",
                 Identificador(QString(tabela))});
        return LeSql({"select id_titulo from ? o where ?", chegam_.Origem, pagos}).Inteiros();
    }

    std::vector<TDuvida> PagosNumaQueTinhaOutroNome() const {
        std::vector<TDuvida> duvidas;
        const TMudancasDeNome aqui = Comuns(daqui_, deLa_, chegam_.Escopo.Empresa);
        for (const TMudancaDeNome& mudanca : aqui) {
            const QString novo = NomeAtual(mudanca.Novo, mudanca.Momento, aqui);
            const bool outra = ChamadoDesde(mudanca.Antigo, aqui) > mudanca.Momento;
            // That of another company may have kept the name.
            if (mudanca.Antigo == mudanca.Novo || MesmoNome(novo, mudanca.Antigo) ||
                (!outra && Existe("conta", "clienteconta", mudanca.Antigo)))
                continue;
            const std::vector<qint64> titulos = PagosSoLa(mudanca.Antigo);
            if (!titulos.empty()) duvidas.push_back({mudanca.Antigo, novo, outra, titulos});
        }
        return duvidas;
    }

    /// Nobody can tell from the names whether it is one account, or each end has its till.
    QStringList Avisos(const std::vector<TDuvida>& duvidas) const {
        QStringList avisos;
        for (const auto& [conta, aqui, outra, titulos] : duvidas) {
            const QStringList documentos = Documentos(titulos, outra ? aqui : conta);
            if (documentos.isEmpty()) continue;
            const QString quais = OsPrimeiros(documentos, 10) + ". Se é a mesma conta, ";
            avisos << "O que a outra instalação pôs na conta [" + conta + "] " +
                          (outra ? "está aqui em [" + aqui + "], que tinha esse nome antes: " + quais +
                                       "dê a ela o nome novo também lá. Se são duas, inclua [" + aqui +
                                       "] lá, e depois corrija aqui a conta desses títulos."
                                 : "não está em nenhuma daqui, onde [" + aqui + "] tinha esse nome antes: " + quais +
                                       "corrija aqui a desses títulos, e use lá só o nome novo. Se são duas, inclua [" +
                                       conta + "] aqui.");
        }
        return avisos;
    }

    /// Each end gave another name to what both called alike before.
    std::vector<TDuvida> PagosNumaDeOutroNome() const {
        std::vector<TDuvida> duvidas;
        const QString& filial = chegam_.Escopo.Empresa;
        const TMudancasDeNome aqui = Comuns(daqui_, deLa_, filial), la = Comuns(deLa_, daqui_, filial);
        for (const TMudancaDeNome& mudanca : la) {
            const QString nomeLa = NomeAtual(mudanca.Novo, mudanca.Momento, la);
            const QStringList nomesAqui = NomesAtuais(mudanca.Antigo, aqui);
            if (mudanca.Antigo == mudanca.Novo || nomesAqui.isEmpty() || MesmoNome(nomesAqui.last(), nomeLa) ||
                Existe("renome", {"campo=? and antigo=? and novo=?", OutroNomeDito, nomeLa, nomesAqui.last()}))
                continue;
            const std::vector<qint64> titulos = PagosSoLa(nomeLa);
            if (!titulos.empty()) duvidas.push_back({nomeLa, nomesAqui.last(), false, titulos});
        }
        return duvidas;
    }

    /// Once: a bank account may well have another name at each end.
    QStringList AvisosDeOutroNome(const std::vector<TDuvida>& duvidas, TMudancasDeNome& ditas) const {
        QStringList avisos;
        for (const auto& [conta, aqui, outra, titulos] : duvidas) {
            const QStringList documentos = Documentos(titulos, aqui);
            if (documentos.isEmpty()) continue;
            ditas.push_back({OutroNomeDito, conta, aqui, {}});
            avisos << "A conta que a outra instalação chama de [" + conta + "] é aqui [" + aqui +
                          "], porque as duas tinham o mesmo nome antes. Se são duas, inclua [" + conta +
                          "] aqui, e depois corrija a conta destes títulos, e dos que vierem até lá: " +
                          OsPrimeiros(documentos, 100) + '.';
        }
        return avisos;
    }

    /// Of those that are in that account by now.
    QStringList Documentos(const std::vector<qint64>& titulos, const QString& conta) const {
        return LeSql({"select if(documento>'',documento,cliente) from ? where id_titulo in (?) and clienteconta=?",
                      chegam_.Origem, titulos, conta})
            .Textos();
    }

    /// A title that is here, too, stays in its account, whatever each end calls that one by now. Not if only one end
    /// knows that somebody moved it, or if the other one was paid for it.
    void MantemAsDosTitulos() const {
        // An older installation does not tell, so its latest write has the say.
        TSql mesma =
            chegam_.ContasContadas
                ? TSql{"o.contadesde<=>(select max(f.numero) from fatotitulo f where f.id_titulo=t.id_titulo and "
                       "f.fato=? and f.documento=?)",
                       LetraDe(TFato::Anotacao), ColunaDaConta}
                : TSql{"coalesce(o.datahoraatualizado,'')<=?", ParaQt(chegam_.SabemosAte.Iso())};
        mesma
            .E("(coalesce(o.datapagamento,0)=0 or t.datapagamento>0 and coalesce(o.situacao,'')="
               "coalesce(t.situacao,''))")
            .E(SemContaDaqui);
        // One that nobody registered here may have been mistyped there, and corrected since.
        MantemNomesDosTitulos(chegam_.Tabela, ColunaDaConta, deLa_,
                              TSql(mesma).E("t.clienteconta in (select clienteconta from conta)"));
        for (const char* tabela : {"recpag", "hstconta"})
            GravaSql(
                {"update ? o straight_join ? t using (id_titulo) set o.comcontadaqui=true where "
                 "o.clienteconta=t.clienteconta and ?",
                 chegam_.Origem, Identificador(QString(tabela)), mesma});
    }

    /// A payment leaves an account of here for one that nobody has here.
    QStringList AvisosDosQueSaem(const std::vector<TDuvida>& ditos) const {
        QStringList avisos, contas;
        for (const TDuvida& dito : ditos) contas << dito.Conta;
        const TSql cadastradas = "(select clienteconta from conta)";
        std::map<QString, QStringList> documentos;
        for (const TLinha& t :
             LeSql({"select o.clienteconta,if(o.documento>'',o.documento,o.cliente) from ? o straight_join recpag t "
                    "using (id_titulo) where o.comcontadaqui is null and o.datapagamento>0 and t.datapagamento>0 and "
                    "o.clienteconta>'' and "
                    "o.clienteconta not in ? and t.clienteconta in ? and o.datahoraatualizado>t.datahoraatualizado",
                    chegam_.Origem, cadastradas, cadastradas}))
            documentos[t[0].Texto()] << t[1].Texto();
        for (const auto& [conta, seus] : documentos) {
            if (contas.contains(conta, Qt::CaseInsensitive)) continue;
            avisos << "A outra instalação passou para a conta [" + conta +
                          "], que não está aqui: " + OsPrimeiros(seus, 10) +
                          ". Se é uma das daqui, dê a ela esse nome; senão, inclua-a.";
        }
        return avisos;
    }

    /// What goes with a title is in its account, also where that is another company's.
    void SeguemOTitulo(const TSql& troca, const TSql& quais) const {
        GravaSql(
            {"update ? parte straight_join ? titulo on titulo.id_titulo=parte.id_origem set ? where "
             "parte.vinculo in ('R','D','T') and ?",
             chegam_.Origem, chegam_.Origem, troca, quais});
    }

    void Traz(const QString& empresa, const TSql& quais) const {
        for (const auto& [conta, nomeLa] :
             TrazNomes({chegam_.Tabela, "clienteconta", "clienteconta", quais,
                        DaEmpresa(Comuns(daqui_, deLa_, empresa), empresa), deLa_},
                       "select clienteconta nome from conta", Comuns(deLa_, daqui_, empresa),
                       chegam_.Captura.Mudancas.has_value())) {
            if (Existe(chegam_.Tabela, chegam_.Escopo.DaEmpresa().E(quais).E({"clienteconta=?", conta})))
                throw Erro("a conta [" + conta + "] daqui é a que a outra instalação hoje chama de [" + nomeLa +
                           "], e lá [" + conta +
                           "] é outra conta. Em Tabelas > Forma Pagam, F3 na coluna Conta Corrente, Editar: dê à daqui "
                           "o nome [" +
                           nomeLa + "], inclua a outra como [" + conta +
                           "] e receba de novo. Se são duas contas desde antes, inclua só [" + nomeLa + ']');
        }
    }

    /// Without what one end changed before it knew of the other, if that one does not remember it too: it tells nothing
    /// of the other's accounts. Each installation begins with one called "CAIXA", which many people rename to that of
    /// their bank.
    TMudancasDeNome Comuns(const TMudancasDeNome& mudancas, const TMudancasDeNome& outras,
                           const QString& empresa) const {
        TMudancasDeNome contas = MudancasDe("clienteconta", mudancas);
        if (!chegam_.Captura.Mudancas || chegam_.Regra.DeCaptura()) return contas;
        QSet<QByteArray> lembradas;
        for (const TMudancaDeNome& mudanca : MudancasDe("clienteconta", outras))
            lembradas << TextoDasMudancas({mudanca});
        const TDataHora desde = ConhecemSeDesde(chegam_.Escopo.Empresa, deLa_, mudancas);
        std::erase_if(contas, [&](const TMudancaDeNome& mudanca) {
            return (desde.Vazia() || mudanca.Momento < desde) && !lembradas.contains(TextoDasMudancas({mudanca})) &&
                   !(Iguais(empresa, chegam_.Escopo.Empresa) && EraSoDaFilial(mudanca));
        });
        return contas;
    }

    /// Whether a branch that was opened in a copy renamed an account that the head office had for it alone, beside
    /// others of that name: it is the same one at both ends.
    bool EraSoDaFilial(const TMudancaDeNome& mudanca) const {
        if (copia_.Vazia() || mudanca.Momento < copia_) return false;
        const TMudancasDeNome daqui = MudancasDe("clienteconta", daqui_);
        if (ChamadoDesde(mudanca.Antigo, daqui) > mudanca.Momento) return false;
        return LeSql({"select count(distinct coalesce(empresa,'')=?)=2 from conta where clienteconta in (?)",
                      chegam_.Escopo.Empresa, NomesAtuais(mudanca.Antigo, daqui) + QStringList{mudanca.Antigo}})
                   .Valor()
                   .Inteiro() != 0;
    }

    /// Those of the accounts that the company's titles mean: another one may have an account of the same name, which
    /// got another one here.
    static TMudancasDeNome DaEmpresa(const TMudancasDeNome& todas, const QString& empresa) {
        // As for any title here, an account of its company comes first, and then one of no company.
        const auto proximidade = [&](const QStringList& contas) {
            return LeSql({"select max(if(coalesce(empresa,'')=?,2,coalesce(empresa,'')='')) from conta where "
                          "clienteconta in (?)",
                          empresa, contas})
                .Valor()
                .Inteiro();
        };
        const auto deOutra = [&](const TMudancaDeNome& mudanca) {
            const QString& nome = mudanca.Antigo;
            if (nome == mudanca.Novo) return false;
            const qint64 maior = proximidade(NomesAtuais(nome, todas) + QStringList{nome});
            // Without a company of its own, what got the name later is just something newer.
            const bool retomado = std::ranges::any_of(todas, [&](const TMudancaDeNome& outra) {
                return outra.Momento >= mudanca.Momento && Iguais(outra.Novo, nome);
            });
            return maior > proximidade({NomeAtual(mudanca.Novo, mudanca.Momento, todas)}) && (maior == 2 || !retomado);
        };
        TMudancasDeNome delas;
        std::ranges::remove_copy_if(todas, std::back_inserter(delas), deOutra);
        return delas;
    }

    const TTitulosQueChegam& chegam_;
    /// What each end renamed.
    const TMudancasDeNome daqui_, deLa_;
    /// When the branch was opened in a copy of the other end's folder, if it was.
    const TDataHora copia_;
};

}  // namespace

QStringList TrazNomesDasContas(const TTitulosQueChegam& chegam, TMudancasDeNome& ditas) {
    return TNomesDasContas(chegam).Traz(ditas);
}

}  // namespace torvic
