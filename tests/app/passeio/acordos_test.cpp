// A seeded random walk over the clients of three companies, who are called alike, and their agreements, which know them
// only by their names.

#include <random>

#include "app/passeio/sementes.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/bordero.h"
#include "db/acesso/datasets.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/acordo.h"
#include "registry/clientes/regras_cliente.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

// Plays sixty drawn steps for each seed and, after every one, compares two answers to who owes an
// instalment: what the name on the title means according to Chamado, and what ParcelasDoCliente
// lists for each client. Passo draws the step, which changes a client, brings one in by plain SQL,
// makes an agreement or passes a title to another name. Three names shared by three companies soon
// produce homonyms. All draws come from one seeded generator and the steps go into a diary, so
// that a failure prints how it came about.
const QStringList Nomes{"ALFA", "BETA", "GAMA"}, RazoesSociais{"LIMA LTDA", "REIS SA"},
    Empresas{"MATRIZ", "FILIAL", "SUL"};

class PasseioDosAcordos : public TTesteComUsuario, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDosAcordos() : dados_(GetParam()) {
        Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S'),(3,'SUL','S')");
        Sql("delete from cliente");
        MontaEmpresasVisiveis();
        robo_.Tolera("");
    }

    QString Um(const QStringList& lista) { return lista[dados_() % lista.size()]; }

    /// What the clerk does to that client, 0 for a new one. A refusal is as good as an answer.
    void Altera(qint64 recno, const QString& oQue, const std::function<void(TDataset&)>& altera) {
        diario_ << oQue;
        TDataset ficha;
        LeSql(ficha, TSelecao{.Tabela = "cliente", .Condicao = {"recno=?", recno}});
        AplicaRegras(ficha, RegrasDeCliente());
        try {
            altera(ficha);
        } catch (const TErro& erro) {
            diario_ << QString("    ") + erro.what();
        }
    }

    /// From a branch or an old database, which have people of names that are taken here.
    void Traz(const QString& nome, const QString& empresa) {
        if (Existe("cliente", {"fantasia=? and empresa=?", nome, empresa})) return;
        diario_ << nome + " of " + empresa + " arrives";
        // RegrasDeCliente does not run for a row inserted like this, so AcompanhaNomesNoBordero is
        // called separately. In an empty table max gives null, and coalesce makes the first
        // id_cliente 1.
        Sql(
            {"insert into cliente (id_cliente,fantasia,nome,empresa) select coalesce(max(id_cliente),0)+1,?,?,? from "
             "cliente",
             nome, Um(RazoesSociais), empresa});
        AcompanhaNomesNoBordero();
    }

    void Passo() {
        const QString nome = Um(Nomes), empresa = Um(Empresas), razao = Um(RazoesSociais);
        const TResultado fichas = LeSql("select recno,fantasia,nome,empresa,id_cliente from cliente order by recno");
        // 0 adds, 1 brings in, 2 to 5 change a field, 6 deletes, 7 and 8 make an agreement, 9 and
        // 10 pass a title on. Without clients, as at the start, it is always 0, which also keeps
        // the draw from fichas from dividing by zero.
        const int acao = fichas.Vazio() ? 0 : static_cast<int>(dados_() % 11);
        if (acao == 0) {
            return Altera(0, "adds " + nome + " of " + empresa, [&](TDataset& ficha) {
                ficha.Inclui();
                for (const auto& [campo, valor] : {std::pair("fantasia", nome), {"nome", razao}, {"empresa", empresa}})
                    ficha[campo] = valor;
                ficha.Grava();
            });
        }
        if (acao == 1) return Traz(nome, empresa);
        if (acao >= 9) return Passa();
        const TLinha cliente = fichas[dados_() % fichas.Total()];
        const QString quem = cliente[1].Texto() + " of " + cliente[3].Texto();
        const auto muda = [&](const char* campo, const QString& valor) {
            Altera(cliente[0].Inteiro(), quem + " becomes " + valor, [&](TDataset& ficha) {
                ficha.Edita();
                ficha[campo] = valor;
                ficha.Grava();
            });
        };
        if (acao == 2) return muda("fantasia", nome);
        if (acao <= 4) return muda("nome", razao);
        if (acao == 5) return muda("empresa", empresa);
        if (acao == 6) return Altera(cliente[0].Inteiro(), "deletes " + quem, [](TDataset& ficha) { ficha.Exclui(); });
        // The company is the drawn one, not necessarily the client's own. If the name means a
        // homonym there, the agreement would be the other's, so nothing is done.
        if (Chamado(cliente[1].Texto(), empresa) == cliente[0].Inteiro()) Parcela(Ficha(cliente), empresa);
    }

    /// As the accounts form does.
    void Passa() {
        const std::vector<TTitulo> titulos = LeTitulos(TSelecao{.Tabela = "recpag", .Ordem = "recno"});
        if (titulos.empty()) return;
        const TTitulo& titulo = titulos[dados_() % titulos.size()];
        const QString nome = Um(Nomes);
        // The new name must mean somebody for the title's company, or the title would be on
        // nobody's page.
        if (Chamado(nome, titulo.Empresa) == 0 || nome == titulo.Cliente) return;
        diario_ << titulo.Empresa + " has " + nome + " pay " + titulo.Documento + " of " + titulo.Cliente;
        // The title gets its new name first and AcompanhaParcelas follows inside the same
        // transaction, so both changes are confirmed together. Unlike in Altera, a refusal here is
        // not caught.
        TTransacaoDeTitulos transacao;
        AlteraTitulo(titulo, {"cliente=?", nome});
        AcompanhaParcelas(transacao, {"?", titulo.Identidade});
        transacao.Confirma();
    }

    void Parcela(const TFichaDevedor& cliente, const QString& empresa) {
        InsereTitulo({.Tipo = TTipoTitulo::Receber,
                      .Empresa = empresa,
                      .Cliente = cliente.Fantasia,
                      .DataDocumento = HojeDoTeste,
                      .DataVencimento = HojeDoTeste,
                      .ValorPrevisto = 100});
        TAcordo acordo{cliente, empresa, TitulosNegociaveis(cliente.Fantasia, empresa, HojeDoTeste)};
        // The title inserted above was given no Documento and stays; those that have one go, so
        // that they do not enter the 100 negotiated below.
        std::erase_if(acordo.Titulos, [](const auto& t) { return !t.Titulo.Documento.isEmpty(); });
        acordo.Negociado = 100;
        acordo.Plano = GeraPlano({100, 0, {}, 1, HojeDoTeste + 30});
        diario_ << empresa + " agrees with " + cliente.Fantasia + LancaAcordo(acordo, HojeDoTeste).Numero;
    }

    // Reads by position: the queries in Passo and in the test must both keep the order recno,
    // fantasia, nome, empresa, id_cliente.
    static TFichaDevedor Ficha(const TLinha& cliente) {
        return {.Fantasia = cliente[1].Texto(), .Id = cliente[4].Inteiro(), .Nome = cliente[2].Texto()};
    }

    /// Whom a title of that company means by the name.
    static qint64 Chamado(const QString& nome, const QString& empresa) {
        // Several clients may bear the name; the order from FichasParaAEmpresa decides, and the
        // first counts. The answer is a recno, and Passa takes 0 for nobody.
        return LeSql(
                   {"select recno from cliente where fantasia=? order by ? limit 1", nome, FichasParaAEmpresa(empresa)})
            .Valor()
            .Inteiro();
    }

    TRobo robo_;
    std::mt19937 dados_;
    QStringList diario_;
};

TEST_P(PasseioDosAcordos, EachIsOnThePageOfWhoOwesItsInstalments) {
    for (int passo = 0; passo < 60; ++passo) {
        Passo();
        QStringList devidos, mostrados;
        for (const TLinha& parcela : LeSql("select documento,empresa,cliente from recpag"))
            devidos << QString("%1 %2").arg(Chamado(parcela[2].Texto(), parcela[1].Texto())).arg(parcela[0].Texto());
        for (const TLinha& cliente : LeSql("select recno,fantasia,nome,empresa,id_cliente from cliente")) {
            for (const TLinha& parcela : ParcelasDoCliente(Ficha(cliente)))
                mostrados << cliente[0].Texto() + ' ' + parcela["documento"].Texto();
        }
        // The two loops meet the instalments in different orders, hence the sorting. Duplicates
        // are kept: an instalment on the pages of clients 3 and 5 gives two entries against one
        // owed, and fails.
        devidos.sort();
        mostrados.sort();
        ASSERT_EQ(mostrados, devidos) << diario_.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
    }
}

INSTANTIATE_TEST_SUITE_P(Sementes, PasseioDosAcordos, Sementes());

}  // namespace
}  // namespace torvic
