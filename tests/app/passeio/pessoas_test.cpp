// A seeded random walk over the clients, suppliers, staff and prospects of two companies, who are called alike. Titles
// know them only by name.

#include <random>

#include "app/passeio/sementes.h"
#include "common/clientes/clientes.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "db/acesso/datasets.h"
#include "platform/widgets/guarda.h"
#include "registry/clientes/regras_cliente.h"
#include "registry/fornecedores/regras_fornecedor.h"
#include "registry/pessoal/regras_vendedor.h"
#include "registry/prospectos/regras_prospecto.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

// Drives a walk in which a step changes a record in one of four registries, brings one in by plain
// SQL, or books a title on somebody. `donos_` remembers whom each title was booked for, and after
// each step the test reads every title again and asks `Chamada` whom its name and company now
// mean. The answer must be the remembered record, so a rename, a move or a deletion has to take
// the titles along or be refused. Where titles rightly pass to somebody else, `Reconhece` changes
// the remembered owner. One seeded generator makes all the draws, so a seed repeats its walk.
const QStringList Nomes{"ALFA", "BETA", "GAMA", "DELTA"}, Empresas{"MATRIZ", "FILIAL"};
const QString Titulos[] = {"recpag", "hstconta"};

class PasseioDasPessoas : public TTesteComUsuario, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDasPessoas() : dados_(GetParam()) {
        Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S')");
        // Nobody bears these names when the walk begins, so the first step has to add somebody.
        for (const TRegrasCadastro& cadastro : cadastros_)
            Sql({"delete from ? where ? in (?)", Identificador(cadastro.Tabela), Identificador(cadastro.Chave), Nomes});
        MontaEmpresasVisiveis();
        robo_.Tolera("");
    }

    // From 0 to `quantos` - 1: a draw of 10 among 4 gives 2. `quantos` must not be 0, which is why
    // `Passo` looks for an empty result before it draws from it.
    int Sorteia(std::size_t quantos) { return static_cast<int>(dados_() % quantos); }

    // Two are the same when they point to the same element of `cadastros_` and have the same
    // `recno`. The comparison is by address, so a copy of the rules would make another person.
    struct TPessoa {
        const TRegrasCadastro* Cadastro;
        qint64 Recno;
        bool operator==(const TPessoa&) const = default;
    };
    /// Its table and `recno`.
    using TTituloDela = std::pair<QString, qint64>;

    static TLinha Linha(const TTituloDela& titulo) {
        return LeSql({"select * from ? where recno=?", Identificador(titulo.first), titulo.second}).Primeira();
    }

    /// Whom a title of that company means by the name.
    static TPessoa Chamada(const TRegrasCadastro& cadastro, const QString& nome, const QString& empresa) {
        // The company decides the order and the first record wins, so one name can mean different
        // people in MATRIZ and in FILIAL. `Passo` takes a `recno` of 0 to mean nobody.
        return {&cadastro, LeSql({"select recno from ? where ?=? order by ? limit 1", Identificador(cadastro.Tabela),
                                  Identificador(cadastro.Chave), nome, FichasParaAEmpresa(empresa)})
                               .Valor()
                               .Inteiro()};
    }

    /// What the clerk does to that record, 0 for a new one. A refusal is as good as an answer.
    void Altera(const TPessoa& pessoa, const QString& oQue, const std::function<void(TDataset&)>& altera) {
        diario_ << pessoa.Cadastro->Tabela + ": " + oQue;
        TDataset ficha;
        if (pessoa.Cadastro->Tabela == "vendedor") AcrescentaCamposDeAcesso(ficha);
        LeSql(ficha, TSelecao{.Tabela = pessoa.Cadastro->Tabela, .Condicao = {"recno=?", pessoa.Recno}});
        // The rules have to be on the dataset before `altera` writes or deletes, or the walk would
        // test bare tables.
        AplicaRegras(ficha, *pessoa.Cadastro);
        try {
            altera(ficha);
        } catch (const TErro& erro) {
            diario_ << QString("    ") + erro.what();
        }
    }

    /// Somebody new may be the one whom titles mean from now on: a client has those of the prospect of his name, and a
    /// company's titles mean its own.
    void Reconhece(const TRegrasCadastro& cadastro, const QString& nome) {
        // Only titles that bear this name are looked at, and `Chamada` decides again, so the
        // newcomer gets them only if he comes first for their company. When a client ALFA is
        // added, the titles of a prospect ALFA pass to the client.
        for (auto& [titulo, dono] : donos_) {
            const TLinha linha = Linha(titulo);
            const bool doProspecto = cadastro.Tabela == "cliente" && dono.Cadastro->Tabela == "clipot";
            if ((dono.Cadastro == &cadastro || doProspecto) && linha["cliente"].Texto() == nome)
                dono = Chamada(cadastro, nome, linha["empresa"].Texto());
        }
    }

    void Inclui(const TRegrasCadastro& cadastro, const QString& nome, const QString& empresa) {
        // The diary gets a line with each addition, so no two of them share this: after 12 lines
        // it is P12.
        const QString apelido = QString("P%1").arg(diario_.size());
        Altera({&cadastro, 0}, "adds " + nome + " of " + empresa, [&](TDataset& ficha) {
            ficha.Inclui();
            ficha[cadastro.Chave] = nome;
            ficha["empresa"] = empresa;
            if (cadastro.Tabela == "vendedor") ficha["apelido"] = apelido;
            ficha.Grava();
            // Within the lambda and after `Grava`, so that a refused record, which throws, leaves
            // the owners as they were.
            Reconhece(cadastro, nome);
        });
    }

    /// From a branch or an old database, which have people of names that are taken here.
    void Traz(const TRegrasCadastro& cadastro, const QString& nome, const QString& empresa) {
        const TSql tabela = Identificador(cadastro.Tabela), chave = Identificador(cadastro.Chave),
                   id = Identificador(cadastro.ColunaId);
        if (cadastro.Tabela == "clipot" ||
            !LeSql({"select 1 from ? where ?=? and empresa=?", tabela, chave, nome, empresa}).Vazio())
            return;
        diario_ << cadastro.Tabela + ": " + nome + " of " + empresa + " arrives";
        // Plain SQL, past the registry's rules. The new id is one above the highest, 8 after 7,
        // and 1 in an empty table, where `max` is null.
        Sql({"insert into ? (?,?,empresa) select coalesce(max(?),0)+1,?,? from ?", tabela, id, chave, id, nome, empresa,
             tabela});
        Sql("update vendedor set apelido=concat(nome,' ',empresa) where apelido is null");
        Reconhece(cadastro, nome);
    }

    void Passo() {
        const TRegrasCadastro& cadastro = cadastros_[Sorteia(std::size(cadastros_))];
        const QString nome = Nomes[Sorteia(Nomes.size())], empresa = Empresas[Sorteia(Empresas.size())];
        const TResultado fichas = LeSql({"select recno,?,empresa from ? where ? in (?)", Identificador(cadastro.Chave),
                                         Identificador(cadastro.Tabela), Identificador(cadastro.Chave), Nomes});
        // Of the nine, 0 adds, 1 brings in, 2 and 3 rename, 4 moves to a company, 5 deletes, and 6
        // converts a prospect. What is left books a title: 7 and 8, and for the other registries 6
        // as well.
        const int acao = fichas.Vazio() ? 0 : Sorteia(9);
        if (acao == 0) return Inclui(cadastro, nome, empresa);
        if (acao == 1) return Traz(cadastro, nome, empresa);

        const TLinha ficha = fichas[Sorteia(fichas.Total())];
        const TPessoa pessoa{&cadastro, ficha[0].Inteiro()};
        const QString chamada = ficha[1].Texto(), dela = ficha[2].Texto(), quem = chamada + " of " + dela;
        const auto muda = [&](const QString& campo, const QString& valor) {
            Altera(pessoa, quem + " becomes " + valor, [&](TDataset& dados) {
                dados.Edita();
                dados[campo] = valor;
                dados.Grava();
            });
        };
        if (acao <= 3) return muda(cadastro.Chave, nome);
        if (acao == 4) return muda("empresa", empresa);
        if (acao == 5) return Altera(pessoa, "deletes " + quem, [](TDataset& dados) { dados.Exclui(); });
        if (acao == 6 && cadastro.Tabela == "clipot") {
            return Altera(pessoa, quem + " becomes a client", [&](TDataset& dados) {
                if (ConverteClientePotencial(dados.Atual())) Reconhece(cadastros_[0], chamada);
            });
        }
        // A title of a prospect who is called like a client is the client's.
        if (Chamada(cadastro, chamada, dela) != pessoa ||
            (cadastro.Tabela == "clipot" && Chamada(cadastros_[0], chamada, dela).Recno != 0))
            return;
        const QString tabela = Titulos[Sorteia(std::size(Titulos))];
        diario_ << cadastro.Tabela + ": a title of " + quem + " in " + tabela;
        // Clients and prospects share a `tipo`, so the title itself cannot tell which of the two
        // it means.
        const char* tipo = cadastro.Tabela == "fornec" ? "1" : cadastro.Tabela == "vendedor" ? "5" : "2";
        Sql({"insert into ? (tipo,empresa,cliente,id_titulo) values (?,?,?,?)", Identificador(tabela), tipo, dela,
             chamada, diario_.size()});
        // The row just inserted has the highest `recno`. The table is part of the key because both
        // tables number their own rows.
        donos_[{tabela, LeSql({"select max(recno) from ?", Identificador(tabela)}).Valor().Inteiro()}] = pessoa;
    }

    TRobo robo_;
    std::mt19937 dados_;
    // `TPessoa` points into this array, and `Passo` counts on the clients being first.
    const TRegrasCadastro cadastros_[4] = {RegrasDeCliente(), RegrasDeFornecedor(), RegrasDeVendedor(),
                                           RegrasDeProspecto()};
    QStringList diario_;
    std::map<TTituloDela, TPessoa> donos_;
};

TEST_P(PasseioDasPessoas, NoTitleIsLeftToSomebodyElse) {
    for (int passo = 0; passo < 80; ++passo) {
        Passo();
        for (const auto& [titulo, dono] : donos_) {
            const TLinha linha = Linha(titulo);
            // Had a deletion gone through under a title, the name would now mean a namesake or
            // nobody, and the numbers would differ.
            ASSERT_EQ(Chamada(*dono.Cadastro, linha["cliente"].Texto(), linha["empresa"].Texto()).Recno, dono.Recno)
                << diario_.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Sementes, PasseioDasPessoas, Sementes());

}  // namespace
}  // namespace torvic
