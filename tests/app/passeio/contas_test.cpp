// A seeded random walk over the bank accounts of several companies, which titles know only by name.

#include <random>

#include "app/passeio/sementes.h"
#include "common/sessao/listas.h"
#include "common/titulos/conta_do_titulo.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "support/consultas.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

// Checks that a title naming its account only by text keeps resolving to the same account while
// accounts change around it. Each step adds, renames, moves, deletes, closes or reopens an
// account, or posts a title, and then every title posted so far is resolved again and compared
// with a remembered answer. That answer is set at posting and moves only through Reconhece, after
// the changes that may rightly redirect a title.
const QStringList Nomes{"ITAU", "BRADESCO", "SAFRA"}, Empresas{"MATRIZ", "FILIAL", "SUL", ""};

class PasseioDasContas : public TTesteComUsuario, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDasContas() : dados_(GetParam()) {
        Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S'),(3,'SUL','S')");
        // With no accounts at the start, the first step has to add one.
        Sql("delete from conta");
        MontaEmpresasVisiveis();
    }

    // The plain remainder of the generator's output repeats the same walk for a seed on any
    // standard library, which a distribution would not promise. The count must not be zero.
    int Sorteia(std::size_t quantos) { return static_cast<int>(dados_() % quantos); }

    // Several companies may hold an account of the same name, so the title's company goes into the
    // ordering and the first row wins.
    static qint64 ContaDe(const TLinha& titulo) {
        return LeSql({"select recno from conta where clienteconta=? order by ? limit 1", titulo["clienteconta"],
                      ContasParaAEmpresa({"?", titulo["empresa"]})})
            .Valor()
            .Inteiro();
    }

    /// What the clerk does to the chosen account, 0 for a new one. A refusal is as good as an answer.
    void Altera(qint64 recno, const QString& oQue, const std::function<void(TDataset&)>& altera) {
        diario_ << oQue;
        TTabela contas(CatalogoTabelas().Ficha("conta"));
        contas.AoRecusar = [this](const TRecusa& recusa, const TFormaRecusa&) { diario_ << recusa.what(); };
        contas.Abre({{"recno=?", recno}});
        // A refused change doesn't fail the test: the walk goes on, and the titles are checked
        // against whatever state the table was left in.
        try {
            altera(contas.Dados);
        } catch (const TAborto&) {
        } catch (const TErro& erro) {
            diario_ << erro.what();
        }
    }

    void Passo() {
        const QString nome = Nomes[Sorteia(Nomes.size())], empresa = Empresas[Sorteia(Empresas.size())];
        // Later code reads these columns by position, 0 to 3, so their order matters. A null
        // company comes back as an empty string.
        const TResultado contas = LeSql("select recno,clienteconta,coalesce(empresa,'') empresa,ativa from conta");
        // Of nine draws, 0 and 1 add, 2 to 5 each change an account in one way, and 6 to 8 post a
        // title.
        const int acao = contas.Vazio() ? 0 : Sorteia(9);
        if (acao <= 1) {
            Altera(0, "adds " + nome + " of " + empresa, [&](TDataset& conta) {
                conta.Inclui();
                for (const auto& [campo, valor] :
                     {std::pair("clienteconta", nome), {"empresa", empresa}, {"nossonumero", "100"}})
                    conta[campo] = valor;
                conta.Grava();
            });
            return Reconhece(Empresas);
        }
        const TLinha conta = contas[Sorteia(contas.Total())];
        const QString qual = conta[1].Texto() + " of " + conta[2].Texto();
        const auto muda = [&](const char* campo, const QString& valor) {
            Altera(conta[0].Inteiro(), qual + " becomes " + valor, [&](TDataset& ficha) {
                ficha.Edita();
                ficha[campo] = valor;
                ficha.Grava();
            });
        };
        // Neither a rename nor a deletion calls Reconhece, so titles must still reach the account
        // they had before.
        if (acao == 2) return muda("clienteconta", nome);
        if (acao == 3) {
            muda("empresa", empresa);
            return Reconhece(Empresas);
        }
        if (acao == 4) return Altera(conta[0].Inteiro(), "deletes " + qual, [](TDataset& ficha) { ficha.Exclui(); });
        if (acao == 5) {
            muda("ativa", conta[3].Texto() == "N" ? "S" : "N");
            return Reconhece(Empresas);
        }
        // An account without a company can take a title from any of them, so one is drawn.
        const QString de = conta[2].Vazio() ? Empresas[Sorteia(Empresas.size())] : conta[2].Texto();
        diario_ << "posts a title of " + de + " to " + conta[1].Texto();
        Sql({"insert into recpag (tipo,empresa,clienteconta) values ('2',?,?)", de, conta[1]});
        const qint64 titulo = LeSql("select max(recno) from recpag").Valor().Inteiro();
        donas_[titulo] = ContaDe(Titulo(titulo));
    }

    /// A company's titles mean its own account as soon as it has one, and that of no company once its own is closed.
    void Reconhece(const QStringList& empresas) {
        for (auto& [recno, conta] : donas_) {
            const TLinha titulo = Titulo(recno);
            const QString empresa = titulo["empresa"].Texto();
            if (!empresas.contains(empresa, Qt::CaseInsensitive)) continue;
            const qint64 atual = ContaDe(titulo);
            // If a FILIAL title now resolves to an account of SUL, the old expectation stays and
            // the test's comparison fails.
            if (Existe("conta", {"recno=? and coalesce(empresa,'') in ('',?)", atual, empresa})) conta = atual;
        }
    }

    static TLinha Titulo(qint64 recno) { return LeSql({"select * from recpag where recno=?", recno}).Primeira(); }

    std::mt19937 dados_;
    QStringList diario_;
    // Maps a title's recno to the recno of the account it is expected to reach.
    std::map<qint64, qint64> donas_;
};

TEST_P(PasseioDasContas, NoTitleIsLeftToAnotherAccount) {
    for (int passo = 0; passo < 60; ++passo) {
        Passo();
        for (const auto& [titulo, conta] : donas_) {
            // The title is read afresh because a step may have rewritten its account name.
            ASSERT_EQ(ContaDe(Titulo(titulo)), conta)
                << diario_.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Sementes, PasseioDasContas, Sementes());

}  // namespace
}  // namespace torvic
