/*
 * Enters stock, sales and cash for the branches, and keeps beside the database its own account of
 * what they must come to. Each document goes into the tables and also into saldos_ or caixa_;
 * Confere later holds the tables of a branch and of the head office against each other and against
 * that account. Cadastra comes first, since the later steps need the products. All steps write to
 * the installation that the caller entered last, and only Confere changes it, through `entra`.
 */
#include "app/passeio/loja.h"

#include <gmock/gmock.h>

#include "common/estoque/produto.h"
#include "common/estoque/saldos.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "maintenance/arquivamento/historico.h"
#include "platform/texto.h"
#include "support/consultas.h"

namespace torvic {
namespace {

// Only Venda and Devolucao post cash. Whether a type adds to the stock or takes from it is decided
// by TiposEntrada.
const QString Compra = "2", Entrada = "4", Saida = "5", Venda = "1", Devolucao = "7";

}  // namespace

// The first stock comes in as a purchase of 100, so saldos_ and the table start from the same
// document.
void TLoja::Cadastra() {
    for (const QString& filial : filiais_) {
        for (const QString& codigo : Produtos) {
            Sql({"insert into estoque (empresa,codigo,unidade,tipoproduto) values (?,?,'UN','PRODUTO')", filial,
                 codigo});
            Documento(filial, Compra, codigo, 100);
        }
    }
}

// One document has one line of one product. Its number comes from a counter shared by all
// branches, so a number alone names a document, as CancelaVenda and caixa_ need.
void TLoja::Documento(const QString& empresa, const QString& tipo, const QString& codigo, int qtde) {
    const QString numero = QString("D%1").arg(++documentos_);
    Sql({"insert into venda (empresa,numero,tipo,data,emissao,total) values (?,?,?,curdate(),now(),?)", empresa, numero,
         tipo, qtde});
    Sql({"insert into vendadet (empresa,numero,tipo,data,codigo,unidade,qtde) values (?,?,?,curdate(),?,'UN',?)",
         empresa, numero, tipo, codigo, qtde});
    AtualizaSaldoEstoque({empresa, codigo}, qtde, tipo);
    // Counted apart from the program's own update above, or Confere would have nothing to compare.
    // A purchase of 100 and a sale of 3 leave 97.
    saldos_[{empresa, codigo}] += EhDosTipos(tipo, TiposEntrada) ? qtde : -qtde;
    if (tipo == Venda) {
        Sql({"insert into danfe (empresa,numero,datahora) values (?,?,now())", empresa, numero});
        Caixa(empresa, numero);
    } else if (tipo == Devolucao) {
        Caixa(empresa, numero, 3);
    }
    passou_(QString("%1 of %2, type %3: %4 %5").arg(numero, empresa, tipo).arg(qtde).arg(codigo));
}

void TLoja::Caixa(const QString& empresa, const QString& documento, int atraso) {
    Sql(
        {"insert into caixa (empresa,dataemissao,datahoraemissao,documento,daqui) values "
         "(?,curdate()-interval ? day,now(),?,'S')",
         empresa, atraso, documento});
    caixa_[empresa] << documento;
}

// Does nothing without a sale today, or when fewer than two cash rows of today are there, so that
// one remains. A cancelled sale gets type C and so cannot be drawn again.
void TLoja::CancelaVenda(const QString& filial) {
    const TResultado vendas =
        LeSql({"select numero,codigo,qtde from vendadet where tipo=? and empresa=? and data=curdate()", Venda, filial});
    if (vendas.Vazio()) return;
    // What the head office has of a day stays there when no cash comes of it any more.
    if (Valor("select count(*) from caixa where dataemissao=curdate()").toInt() < 2) return;
    const TLinha venda = vendas[Sorteia(vendas.Total())];
    const QString numero = venda[0].Texto(), codigo = venda[1].Texto();
    for (const TSql& tabela : {TSql("venda"), TSql("vendadet")})
        Sql({"update ? set tipo='C' where empresa=? and numero=?", tabela, filial, numero});
    // Undoes the movement under its first type, though the rows now bear C. A sale of 3 had
    // brought 100 to 97, and this brings it back to 100.
    AtualizaSaldoEstoque({filial, codigo}, venda[2].Moeda(), Venda, TOperacaoSaldo::Excluir);
    saldos_[{filial, codigo}] += venda[2].Inteiro();
    Sql({"delete from caixa where empresa=? and documento=?", filial, numero});
    caixa_[filial].removeOne(numero);
    passou_("cancel " + numero);
}

// Replaces today's count, so counting twice leaves one row in each table. The value is the number
// of today's cash rows and differs from one count to the next as sales come in.
void TLoja::ContaCaixa(const QString& filial) {
    for (const TSql& tabela : {TSql("apurado"), TSql("apuradodet")}) {
        Sql({"delete from ? where data=curdate()", tabela});
        Sql({"insert into ? (empresa,numerocaixa,operador,data) values (?,'a0','ANA',curdate())", tabela, filial});
    }
    Sql("update apurado set apuradovalor=(select count(*) from caixa where dataemissao=curdate()) where "
        "data=curdate()");
    passou_("count the cash");
}

// On the 20th, the head office archives up to the 13th and a branch up to the 19th, so the same
// row may be archived at one and active at the other.
void TLoja::Arquiva(bool naMatriz) {
    Move(TSentido::Enviar, DataServidor() + (naMatriz ? -7 : -1));
    passou_("archive");
}

void TLoja::Ativa() {
    Move(TSentido::Trazer, DataServidor());
    passou_("bring the archived back");
}

// The qualified name is needed because the member Arquiva hides the free function. Both counts
// wait until both subjects have moved.
void TLoja::Move(TSentido sentido, TData ate) {
    for (const TAssunto assunto : {TAssunto::Movimento, TAssunto::Caixa}) {
        torvic::Arquiva(
            {.Sentido = sentido, .Assunto = assunto, .TodosOsTipos = true, .Inicio = {2024, 1, 1}, .Fim = ate});
    }
    ContagemHistorico();
    ContagemSaldo();
}

// Needs two branches, as the head office draws one of them at each step. Of eight draws, a branch
// cancels, counts and takes back once each and sells five times; the head office sets prices
// twice, posts cash, Saida and Entrada once each, and buys three times.
void TLoja::Trabalha(const QString& onde, int passos) {
    const bool naMatriz = !filiais_.contains(onde);
    for (int i = 0; i < passos; ++i) {
        const QString filial = naMatriz ? filiais_[Sorteia(2)] : onde, codigo = Produtos[Sorteia(3)];
        const int qual = Sorteia(8), qtde = 1 + Sorteia(5);
        if (!naMatriz) {
            if (qual == 0) CancelaVenda(filial);
            if (qual == 1) ContaCaixa(filial);
            if (qual > 1) Documento(filial, qual == 2 ? Devolucao : Venda, codigo, qtde);
        } else if (qual < 2) {
            // The counter gives a price never used before, so a branch left with an old one shows
            // up in Confere.
            Sql({"update estoque set precovenda=? where empresa=? and codigo=?", ++documentos_, filial, codigo});
        } else if (qual == 2) {
            Caixa(filial, QString("C%1").arg(++documentos_));
        } else {
            Documento(filial, qual == 3 ? Saida : qual == 4 ? Entrada : Compra, codigo, qtde);
        }
    }
}

void TLoja::Confere(const QString& filial, const std::function<void(const QString&)>& entra) {
    // Active and archived rows alike.
    const auto le = [&](const QString& onde, const TSql& colunas, const QStringList& tabelas) {
        entra(onde);
        QStringList linhas;
        for (const QString& tabela : tabelas) {
            if (TemNaRede(tabela)) {
                linhas +=
                    TextosDasLinhas(LeSql({"select ? from ? where empresa=?", colunas, Identificador(tabela), filial}));
            }
        }
        // Active and archived rows come in a different mix at each end, so only sorted lists can
        // be compared.
        linhas.sort();
        return linhas;
    };
    const std::pair<TSql, QStringList> iguais[] = {{"numero,tipo,total", {"venda", "movihst"}},
                                                   {"numero,tipo,codigo,qtde", {"vendadet", "dethst"}},
                                                   {"numero,datahora", {"danfe"}},
                                                   {"data,apuradovalor", {"apurado"}},
                                                   {"data,operador", {"apuradodet"}},
                                                   {"codigo,saldo,precovenda", {"estoque"}}};
    for (const auto& [colunas, tabelas] : iguais)
        EXPECT_EQ(le(filial, colunas, tabelas), le("MATRIZ", colunas, tabelas)) << filial.toStdString();
    for (const QString& codigo : Produtos) {
        // Read at whichever installation was entered last; the comparison above has already held
        // the two balances against each other.
        EXPECT_EQ(Valor({"select saldo from estoque where empresa=? and codigo=?", filial, codigo}).toInt(),
                  (saldos_[{filial, codigo}]))
            << filial.toStdString() << ' ' << codigo.toStdString();
    }
    // Sorted like the rows that are read. A document posted twice at the head office gives one
    // line too many, and a lost one a line too few.
    caixa_[filial].sort();
    EXPECT_EQ(le("MATRIZ", "documento", {"caixa", "caixahst"}), caixa_[filial]) << filial.toStdString();
}

}  // namespace torvic
