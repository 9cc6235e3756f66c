// A seeded random walk over the stock, the sales and the cash of a head office and two branches. They exchange by the
// steps of the guide, with the period that the window proposes. On most days somebody forgets a step.

#include <random>

#include "app/passeio/sementes.h"
#include "common/estoque/produto.h"
#include "common/estoque/saldos.h"
#include "common/sessao/listas.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/troca/instalacoes.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/procedimentos.h"
#include "platform/texto.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

constexpr int Semanas = 2;
const QString Matriz = "MATRIZ", Compra = "2", Entrada = "4", Saida = "5", Venda = "1", Devolucao = "7";
const QStringList Filiais{"NORTE", "SUL"}, Produtos{"P1", "P2", "P3"};

class PasseioDoEstoque : public TTesteComInstalacoes, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDoEstoque() : dados_(GetParam()) {
        Configuracoes.FtpTroca = ftp.Conta();
        robo.Tolera("");
        Vai(Matriz);
        for (const QString& filial : Filiais) {
            Sql({"insert into empresa (descricao) values (?)", filial});
            for (const QString& codigo : Produtos) {
                Sql({"insert into estoque (empresa,codigo,unidade,tipoproduto) values (?,?,'UN','PRODUTO')", filial,
                     codigo});
                Documento(filial, Compra, codigo, 100);
            }
        }
        MontaEmpresasVisiveis();
    }

    void Vai(const QString& onde) {
        Entra(onde);
        onde_ = onde;
        Bate();
    }
    void Bate() {
        minuto_ += 2;
        FixaRelogio(hoje_, {8 + minuto_ / 60, minuto_ % 60, 0});
    }
    void Amanhece(TData dia) {
        hoje_ = dia;
        minuto_ = 0;
    }
    void Anota(const QString& texto) { diario_ << Texto(DataHoraServidor()) + " " + onde_ + ": " + texto; }

    void Documento(const QString& empresa, const QString& tipo, const QString& codigo, int qtde) {
        const QString numero = QString("D%1").arg(++documentos_);
        Sql({"insert into venda (empresa,numero,tipo,data,emissao,total) values (?,?,?,curdate(),now(),?)", empresa,
             numero, tipo, qtde});
        Sql({"insert into vendadet (empresa,numero,tipo,data,codigo,unidade,qtde) values (?,?,?,curdate(),?,'UN',?)",
             empresa, numero, tipo, codigo, qtde});
        AtualizaSaldoEstoque({empresa, codigo}, qtde, tipo);
        saldos_[{empresa, codigo}] += EhDosTipos(tipo, TiposEntrada) ? qtde : -qtde;
        if (tipo == Venda) {
            Sql({"insert into danfe (empresa,numero,datahora) values (?,?,now())", empresa, numero});
            Caixa(empresa, numero);
        }
        Anota(QString("%1 of %2, type %3: %4 %5").arg(numero, empresa, tipo).arg(qtde).arg(codigo));
    }

    void Caixa(const QString& empresa, const QString& documento) {
        Sql({"insert into caixa (empresa,dataemissao,datahoraemissao,documento,daqui) values (?,curdate(),now(),?,'S')",
             empresa, documento});
        caixa_[empresa] << documento;
    }

    void CancelaVenda(const QString& filial) {
        const TResultado vendas = LeSql(
            {"select numero,codigo,qtde from vendadet where tipo=? and empresa=? and data=curdate()", Venda, filial});
        if (vendas.Vazio()) return;
        const TLinha venda = vendas[Sorteia(vendas.Total())];
        const QString numero = venda[0].Texto(), codigo = venda[1].Texto();
        for (const TSql& tabela : {TSql("venda"), TSql("vendadet")})
            Sql({"update ? set tipo='C' where empresa=? and numero=?", tabela, filial, numero});
        AtualizaSaldoEstoque({filial, codigo}, venda[2].Moeda(), Venda, TOperacaoSaldo::Excluir);
        saldos_[{filial, codigo}] += venda[2].Inteiro();
        Sql({"delete from caixa where empresa=? and documento=?", filial, numero});
        caixa_[filial].removeOne(numero);
        Anota("cancel " + numero);
    }

    void ContaCaixa(const QString& filial) {
        for (const TSql& tabela : {TSql("apurado"), TSql("apuradodet")}) {
            Sql({"delete from ? where data=curdate()", tabela});
            Sql({"insert into ? (empresa,numerocaixa,operador,data) values (?,'a0','ANA',curdate())", tabela, filial});
        }
        Sql("update apurado set apuradovalor=(select count(*) from caixa where dataemissao=curdate()) where "
            "data=curdate()");
        Anota("count the cash");
    }

    /// A branch archives all until yesterday, of which the head office may lack the evening.
    void Arquiva() {
        for (const TAssunto assunto : {TAssunto::Movimento, TAssunto::Caixa}) {
            torvic::Arquiva({.Assunto = assunto,
                             .TodosOsTipos = true,
                             .Inicio = {2024, 1, 1},
                             .Fim = hoje_ + (onde_ == Matriz ? -7 : -1)});
        }
        ContagemHistorico();
        ContagemSaldo();
        Anota("archive");
    }

    void Trabalha(const QString& onde) {
        Vai(onde);
        for (int i = Sorteia(5); i >= 0; --i) {
            Bate();
            const QString filial = onde == Matriz ? Filiais[Sorteia(2)] : onde, codigo = Produtos[Sorteia(3)];
            const int qual = Sorteia(8), qtde = 1 + Sorteia(5);
            if (onde != Matriz) {
                if (qual == 0) CancelaVenda(filial);
                if (qual == 1) ContaCaixa(filial);
                if (qual > 1) Documento(filial, qual == 2 ? Devolucao : Venda, codigo, qtde);
            } else if (qual < 2) {
                Sql({"update estoque set precovenda=? where empresa=? and codigo=?", minuto_, filial, codigo});
            } else if (qual == 2) {
                Caixa(filial, QString("C%1").arg(++documentos_));
            } else {
                Documento(filial, qual == 3 ? Saida : qual == 4 ? Entrada : Compra, codigo, qtde);
            }
        }
        if (Sorteia(8) == 0) Arquiva();
    }

    TEscopo Desde(TData ultima) {
        const TEscopo escopo{onde_, ultima.Vazia() ? hoje_ : std::min(ultima, hoje_), hoje_};
        Anota("exchange " + escopo.Periodo());
        return escopo;
    }
    void FilialEnvia(const QString& filial) {
        Vai(filial);
        FilialEnviarMatriz(Desde(EnviadoAte(hoje_)));
    }
    void MatrizRecebe() {
        Vai(Matriz);
        MatrizReceberFilial(Desde(RecebidoAte(hoje_)), Filiais);
    }
    void MatrizEnvia() {
        Vai(Matriz);
        MatrizEnviarFilial(Desde(EnviadoAte(hoje_)), {"Estoque", "Movimento de Estoque", "Movimento Financeiro"});
    }
    void FilialRecebe(const QString& filial) {
        Vai(filial);
        FilialReceberMatriz(Desde(hoje_));
    }

    /// Active and archived rows alike.
    QStringList Le(const QString& onde, const TSql& colunas, const QStringList& tabelas, const QString& filial) {
        Entra(onde);
        QStringList linhas;
        for (const QString& tabela : tabelas) {
            if (TemNaRede(tabela))
                linhas += Linhas({"select ? from ? where empresa=?", colunas, Identificador(tabela), filial});
        }
        linhas.sort();
        return linhas;
    }

    void Confere(const QString& filial) {
        const std::pair<TSql, QStringList> iguais[] = {{"numero,tipo,total", {"venda", "movihst"}},
                                                       {"numero,tipo,codigo,qtde", {"vendadet", "dethst"}},
                                                       {"numero,datahora", {"danfe"}},
                                                       {"data,apuradovalor", {"apurado"}},
                                                       {"data,operador", {"apuradodet"}},
                                                       {"codigo,saldo,precovenda", {"estoque"}}};
        for (const auto& [colunas, tabelas] : iguais)
            EXPECT_EQ(Le(filial, colunas, tabelas, filial), Le(Matriz, colunas, tabelas, filial))
                << filial.toStdString();
        for (const QString& codigo : Produtos) {
            EXPECT_EQ(Valor({"select saldo from estoque where empresa=? and codigo=?", filial, codigo}).toInt(),
                      (saldos_[{filial, codigo}]))
                << filial.toStdString() << ' ' << codigo.toStdString();
        }
        caixa_[filial].sort();
        EXPECT_EQ(Le(Matriz, "documento", {"caixa", "caixahst"}, filial), caixa_[filial]) << filial.toStdString();
        if (HasFailure())
            FAIL() << (diario_ + robo.Vistas()).join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam();
    }

    int Sorteia(int limite) { return static_cast<int>(dados_() % limite); }

    TServidorFtp ftp;

private:
    std::mt19937 dados_;
    QString onde_;
    TData hoje_{2024, 3, 3};
    int minuto_ = 0, documentos_ = 0;
    QStringList diario_;
    std::map<std::pair<QString, QString>, int> saldos_;
    QMap<QString, QStringList> caixa_;
};

TEST_P(PasseioDoEstoque, StockSalesAndCashAreTheSameAtBothEnds) {
    MatrizEnvia();
    for (const QString& filial : Filiais) FilialRecebe(filial);
    for (int dia = 0; dia < 7 * Semanas && !HasFailure(); ++dia) {
        const bool sexta = dia % 7 == 4;
        const auto lembra = [&] { return sexta || Sorteia(3) > 0; };
        if (dia % 7 > 4) continue;
        Amanhece(TData{2024, 3, 4} + dia);
        for (const QString& onde : QStringList{Matriz} + Filiais) Trabalha(onde);
        for (const QString& filial : Filiais) {
            if (lembra()) FilialEnvia(filial);
            if (!sexta && Sorteia(4) == 0) Trabalha(filial);
        }
        if (lembra()) MatrizRecebe();
        if (lembra()) MatrizEnvia();
        for (const QString& filial : Filiais)
            if (lembra()) FilialRecebe(filial);
        for (const QString& filial : Filiais)
            if (sexta && !HasFailure()) Confere(filial);
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDoEstoque, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
