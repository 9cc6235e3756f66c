/*
 * Finds one row of `estoque` by its key and answers whether it may go into a document, or moves
 * its balance. The checks read the row afresh, and a refusal passes through `Barra`, which tells
 * the user and yields the false that the check returns. When the balance is too low,
 * `ChecaSaldoEstoque` hands over to a recount, whose outcome becomes the answer.
 * `AtualizaSaldoEstoque` asks `Sinal` for a direction first and adds the signed quantity only if
 * there is one.
 */
#include "common/estoque/produto.h"

#include "common/chaves/interruptores.h"
#include "common/estoque/recontagem.h"
#include "common/estoque/saldos.h"
#include "common/tabelas/integridade.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

/// A restaurant's tip, service charge and cover charge.
const QStringList ServicosDeRestaurante{"REPIQUE", "TXSERVICO", "COUVERT"};

// A `Recno` other than 0 wins, and the company and code are then ignored. `Campo` goes through
// `Identificador` because it is a column name, while the code is a value.
TSql Condicao(const TChaveProduto& produto) {
    if (produto.Recno) return {"recno=?", produto.Recno};
    return {"?=? and empresa=?", Identificador(produto.Campo), produto.Codigo, produto.Empresa};
}

// The order by `recno` makes `[0]` the row with the lowest one when several share the key.
TResultado Le(const TChaveProduto& produto) {
    return LeSql(
        {"select recno,codigo,empresa,descricao,unidade,tipoproduto,ativo,saldo from estoque where ? "
         "order by recno",
         Condicao(produto)});
}

bool EhServico(const TLinha& produto) {
    return Iguais(produto["tipoproduto"].Texto(), "Serviço");
}

// Gives false in every case, so that a check can end in `condition || Barra(...)`.
bool Barra(const QString& texto, const QString& titulo) {
    Mensagem({.Texto = texto, .Titulo = titulo});
    return false;
}

// Only "N" bars the product; any other value, an empty one included, counts as active.
bool ChecaAtivo(const TChaveProduto& chave, const TLinha& produto, const QString& titulo) {
    return produto["ativo"].Texto() != "N" ||
           Barra(", ítem [" + chave.Empresa + " " + chave.Codigo + "] Inativo. Verifique no cadastro de estoque !!!",
                 titulo);
}

// Looks at existence and activity, not at the balance.
bool ChecaCadastro(const TChaveProduto& chave) {
    TResultado produto = Le(chave);
    // The second search takes the code as the supplier's. An empty code is kept out of it, since
    // it would match products that have no supplier code.
    if (produto.Vazio() && !chave.Codigo.isEmpty())
        produto = Le({.Empresa = chave.Empresa, .Codigo = chave.Codigo, .Campo = "codigofornecedor"});
    if (!produto.Vazio()) return ChecaAtivo(chave, produto[0], "Atenção (3)");
    return Barra(
        ", ítem [ " + chave.Empresa + " " + chave.Codigo + " ] não encontrado na tabela de estoque, verifique !!!",
        "Atenção (2)");
}

bool RecontagemResolve(const TLinha& produto, TMoeda qtde) {
    const QString codigo = produto["codigo"].Texto();
    const QString empresa = produto["empresa"].Texto();
    if (!Confirma(", deseja que reconte o código [ " + codigo + " " + empresa + "] ?")) return false;
    {
        // The block ends `trabalho` before the message below can open.
        const TTrabalhoLongo trabalho("Recontando Produto código=" + codigo + "  Empresa:" + empresa);
        RecontaProduto(codigo, empresa);
    }
    // `produto` still holds the balance from before the recount, so the row is read again.
    const TMoeda saldo = Le({.Recno = produto["recno"].Inteiro()})[0]["saldo"].Moeda();
    return qtde <= saldo ||
           Barra(", mesmo depois da contagem o saldo não é suficiente, solicitado [ " + Texto(qtde) +
                     " ] disponível [ " + Texto(saldo) +
                     " ] !!! você pode  definir em configuração se não deve vender com saldo insuficiente ou ajustar o "
                     "saldo do produto.",
                 "Alerta Saldo");
}

// Gives the factor for the quantity: 1, -1 or 0. Including an exit gives 0 - 1 = -1, and deleting
// it gives 1. `Somar` and `Subtrair` ignore whether the type enters or leaves, but a neutral type
// stops them too.
int Sinal(const QString& tipo, TOperacaoSaldo operacao) {
    if (EhDosTipos(tipo, TiposNeutros)) return 0;
    const int aoIncluir = EhDosTipos(tipo, TiposEntrada) - EhDosTipos(tipo, TiposSaida);
    switch (operacao) {
        case TOperacaoSaldo::Incluir: return aoIncluir;
        case TOperacaoSaldo::Excluir: return -aoIncluir;
        case TOperacaoSaldo::Somar: return 1;
        case TOperacaoSaldo::Subtrair: break;
    }
    return -1;
}

}  // namespace

// The length test is needed because `contains` also accepts an empty text and a run of
// neighbouring letters.
bool EhDosTipos(const QString& tipo, QLatin1StringView tipos) {
    return tipo.size() == 1 && tipos.contains(tipo);
}

void AtualizaSaldoEstoque(const TChaveProduto& produto, TMoeda qtde, const QString& tipo, TOperacaoSaldo operacao) {
    if (const int sinal = Sinal(tipo, operacao)) {
        const TLinha linha = Le(produto)[0];
        if (!EhServico(linha)) {
            // The server adds to the balance it holds at that moment, not to the one read above.
            // An exit of 3 on a balance of 10 adds -3 and leaves 7; a null balance starts from 0.
            GravaSql({"update estoque set saldo=coalesce(saldo,0)+?,atualizadodatahora=now() where recno=?",
                      qtde * sinal, linha["recno"]});
        }
    }
    // Stands outside the test of the sign, so it runs even when the balance did not move.
    if (tipo == "H") RecalculaReserva();
}

bool ChecaSaldoEstoque(const TChaveProduto& chave, TMoeda qtde) {
    if (ServicosDeRestaurante.contains(chave.Codigo)) return true;
    // With the switch on, the quantity plays no part in the answer.
    if (ConfigAtiva("estoquenegativo")) return ChecaCadastro(chave);

    const TResultado achados = Le(chave);
    // Exactly one row must match: two rows for the same key are refused just as none is.
    if (achados.Total() != 1) {
        const QString procurado = chave.Recno ? QString::number(chave.Recno) : chave.Empresa + ";" + chave.Codigo;
        return Barra(", ítem [ " + procurado + "] não encontrado na tabela de estoque, verifique !!!", "Atenção (1)");
    }
    const TLinha produto = achados[0];
    if (!ChecaAtivo(chave, produto, "Atenção")) return false;
    const TMoeda saldo = produto["saldo"].Moeda();
    // A service passes whatever its balance, so it never reaches the recount.
    if (EhServico(produto) || qtde <= saldo) return true;
    Barra(", [" + produto["descricao"].Texto() + "] solicitado [ " + Texto(qtde) + " ] Disponível [ " + Texto(saldo) +
              " ] , está definido na configuração não permitir venda sem saldo.",
          "Alerta Saldo");
    return RecontagemResolve(produto, qtde);
}

bool ChecaSaldoKit(const QString& empresa, const QString& codigo) {
    if (codigo.isEmpty() || !TemLinhas("kitprima")) return true;
    bool basta = true;
    // The loop goes on after a shortage, so the user hears of each one. A material that is not in
    // `estoque`, or is a service, holds nothing back.
    for (const TLinha& parte :
         LeSql({"select if(empresabaixa<>'',empresabaixa,empresa) empresa,codigo,qtde from kitprima "
                "where empresa=? and codigoproduto=? order by recno",
                empresa, codigo})) {
        const TResultado materia = Le({parte["empresa"].Texto(), parte["codigo"].Texto()});
        const TMoeda saldo = materia[0]["saldo"].Moeda();
        if (materia.Vazio() || EhServico(materia[0]) || saldo >= parte["qtde"].Moeda()) continue;
        basta = Barra(", matéria prima [" + materia[0]["descricao"].Texto() + " empresa " + parte["empresa"].Texto() +
                          "] com saldo insuficiente Solicitado [ " + parte["qtde"].Texto() + " ] Disponível [ " +
                          Texto(saldo) + " ]",
                      "Atenção");
    }
    return basta;
}

bool ChecaQuantidadeInteira(const QString& empresa, const QString& codigo, TMoeda qtde) {
    // 2.5 truncates to 2 and goes on to the unit; 2 equals its truncation and passes without
    // reading the product.
    if (qtde == qtde.Truncada(0) || Configuracoes.UnidadeInteira.isEmpty()) return true;
    const TLinha produto = Le({empresa, codigo})[0];
    const QString unidade = produto["unidade"].Texto().trimmed();
    // A product with no unit passes before the setting is searched.
    return unidade.isEmpty() || !Configuracoes.UnidadeInteira.contains(unidade) ||
           Barra(" o ítem [" + produto["descricao"].Texto() + " ] só pode ter quantidade inteira !!!",
                 "Dados Incorretos !!!");
}

TMoeda PrecoPorHorario(const QString& codigo, const QString& empresa) {
    if (!TemLinhas("precohora")) return 0;
    const TDataHora agora = Variaveis.DataHoraHoje;
    // Both sides are compared as hours and minutes, so the last minute counts in full: a range
    // that ends at 18:00 still holds at 18:00:45. Where ranges overlap, the highest `recno` wins.
    return LeSql({"select precovenda from precohora where id_estoque=? and diasemana=? and "
                  "? between time_format(horainicio,'%H:%i') and time_format(horafim,'%H:%i') order by recno desc "
                  "limit 1",
                  Le({empresa, codigo})[0]["recno"], QString::number(agora.Data.DiaDaSemana()),
                  FormataData("hh:nn", agora)})
        .Valor()
        .Moeda();
}

}  // namespace torvic
