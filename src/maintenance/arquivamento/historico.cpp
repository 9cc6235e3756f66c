/*
 * Carries out one request to archive or bring back, from the plan to the log entry. Arquiva() logs
 * the start, lets the constructor of TMudanca prepare the tables, opens the transaction, runs
 * Executa(), recounts the history when stock lines moved, commits and logs the end. The
 * preparation must come before the transaction, because MySQL commits implicitly when a table is
 * created or altered. Within a step the heads move before their lines, so the conditions on lines
 * look for the heads in the target table.
 */
#include "maintenance/arquivamento/historico.h"

#include <QElapsedTimer>

#include "common/estoque/saldos.h"
#include "common/titulos/transacao.h"
#include "core/conversao/datas.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/temporaria.h"
#include "db/acesso/traslado.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using enum TAssunto;
using enum TSentido;

// Assunto and Sentido together are the key that TextosDe() searches for. Fim may be null, and then
// Arquiva() writes no closing entry in the log.
struct TTextos {
    TAssunto Assunto;
    TSentido Sentido;
    const char* Comeco;
    const char* Fim;
    const char* Sucesso;
};

// Danfe has no entry with Trazer, so such a request throws in TextosDe(), which Arquiva() calls
// before it logs or changes anything.
constexpr TTextos Textos[] = {
    {Contas, Enviar, "Começo do Arquivamento de Lançamentos de Contas Realizadas.",
     "Fim do Arquivamento de Lançamentos de Contas Realizadas.",
     "Arquivamento de Lançamentos de Contas Realizadas com Sucesso !!!"},
    {Contas, Trazer, "Começo do Ativamento de Lançamentos de Contas Realizadas.",
     "Fim do Ativamento de Lançamentos de Contas Realizadas.",
     "Ativamento de Lançamentos de Contas Realizada com Sucesso !!!"},
    {Caixa, Enviar, "Começo do Arquivamento de Movimento de Caixa.", "Fim do Arquivamento de Movimento de Caixa.",
     "Arquivamento de Movimento de Caixa Realizada com Sucesso !!!"},
    {Caixa, Trazer, "Começo do Ativamento de Movimento de Caixa.", "Fim do Ativamento de Movimento de Caixa Histórico.",
     "Ativamento de Movimento de Caixa Histórico Realizada com Sucesso !!!"},
    {Movimento, Enviar, "Começo do Arquivamento de Movimento de Estoque.",
     "Fim do Arquivamento de Movimento de Estoque.", "Arquivamento de Movimento de estoque realizado com Sucesso !!!"},
    {Movimento, Trazer, "Começo do Ativamento de Movimento de Estoque.", "Fim do Ativamento de Movimento de Estoque.",
     "Ativamento de Movimento de Estoque Realizado com Sucesso !!!"},
    {Producao, Enviar, "Começo do Arquivamento de Ordem de Produção.", "Fim do Arquivamento de Produção.",
     "Arquivamento de Produção Realizada com Sucesso !!!"},
    {Producao, Trazer, "Começo do Ativamento de Ordem de Produção.", "Fim do Ativamento de Produção.",
     "Ativamento de Produção Realizada com Sucesso !!!"},
    {Agenda, Enviar, "Começo do Arquivamento de Agendamento.", "Fim do Arquivamento de Agendamento.",
     "Arquivamento de Agendamento Concluído com Sucesso!!!"},
    {Agenda, Trazer, "Começo do Ativamento de Agendamento.", nullptr,
     "Ativamento de Agendamento Concluído com Sucesso!!!"},
    {Tratamentos, Enviar, "Começo do Arquivamento de Tratamento.", "Fim do Arquivamento de Tratamento.",
     "Arquivamento de Tratamento Concluído com Sucesso!!!"},
    {Tratamentos, Trazer, "Começo do Artivamento de Tratamento.", "Fim do Artivamento de Tratamento.",
     "Artivamento de Tratamento Concluído com Sucesso !!!"},
    {Danfe, Enviar, "Começo do Arquivamento de Danfe Nfce.", "Fim do Arquivamento de Danfe Nfce.",
     "Arquivamento de Danfe NFce realizado com Sucesso !!!"},
};

const TTextos& TextosDe(const TPedidoDeArquivo& pedido) {
    for (const TTextos& textos : Textos)
        if (textos.Assunto == pedido.Assunto && textos.Sentido == pedido.Sentido) return textos;
    throw Erro("Estes registros não podem ser trazidos do histórico.");
}

QString OperacaoNoLog(const TPedidoDeArquivo& pedido) {
    if (pedido.Sentido == Enviar) return "Arquivamento";
    return pedido.Assunto == Tratamentos ? "Artivamento" : "Ativamento";
}

/// The lines of `itens` that have a head in `cabecas`, one that meets `condicao` if that is given.
TSql ComCabeca(const QString& itens, TLigacao ligacao, const QString& cabecas, const TSql& condicao = {}) {
    const TSql tabela = Identificador(itens);
    const auto existe = [&](TSql chave) {
        return TSql{"exists (select 1 from ? c where ?)", Identificador(cabecas), chave.E(condicao)};
    };
    const TSql peloNumero{"c.numero=?.numero", tabela};
    // With this link the company is not compared at all: the number alone must identify the head.
    if (ligacao == TLigacao::Numero) return existe(peloNumero);
    // The operator <=> is MySQL's null-safe equality: a line and a head that both lack a company
    // match, where a plain = would give null and leave the line behind.
    TSql naEmpresa = existe({"? and c.empresa<=>?.empresa", peloNumero, tabela});
    // A line without a company is also accepted by number alone. With a head 7 of company A, the
    // line (7, null) matches through this part, while the line (7, B) matches through neither.
    if (ligacao == TLigacao::NumeroEEmpresaSeTiver)
        naEmpresa.Ou(TSql{"?.empresa is null", tabela}.E(existe(peloNumero)));
    return naEmpresa;
}

/// Creates the target when it is missing, and gives it the columns that those rows need. Returns whether a move
/// between the two can be undone.
bool Acomoda(const QString& origem, const QString& destino, const TSql& condicao) {
    if (!GaranteTabela(destino)) throw Erro("Não foi possível criar a tabela [" + destino + "].");
    const QStringList cortadas =
        ColunasCortadas({.Origem = origem, .Destino = destino, .Condicao = condicao, .SemPerdas = true});
    std::vector<TSql> mudancas;
    // Each column named in cortadas takes the full type it has in the source: it is added if the
    // target lacks it and modified if it is there already.
    for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, origem)) {
        if (!cortadas.contains(coluna.Nome, Qt::CaseInsensitive)) continue;
        mudancas.push_back({"? ? ?", ColunaExiste(TcDb->Rede, destino, coluna.Nome) ? TSql("modify") : TSql("add"),
                            Identificador(coluna.Nome), TSql::DeTextoConfiavel(coluna.TipoCompleto)});
    }
    // All the changes go in one statement, and none is sent when there is nothing to change.
    if (!mudancas.empty()) GravaSql({"alter table ? ?", Identificador(destino), TSql::Junta(mudancas, ",")});
    // Both ends count: rows are deleted from one table and inserted in the other, so one that
    // cannot undo is enough to spoil a rollback.
    return SabeDesfazer(origem) && SabeDesfazer(destino);
}

// Works in two phases. The constructor changes table structures and decides which steps are worth
// running; Executa() moves rows. Between the two, Arquiva() asks Desfaz() and opens its
// transaction. It keeps a reference to the progress object, which must outlive it.
class TMudanca {
public:
    /// Leaves out the tables that have nothing, and makes the others ready.
    TMudanca(const TPlano& plano, TTrabalhoLongo& trabalho) : trabalho_(trabalho) {
        // The step is taken by value, since its empty item tables are erased here and the rest is
        // moved into passos_.
        for (TPassoDoPlano passo : plano.Passos) {
            std::erase_if(passo.Itens, [](const TItensDoPlano& itens) { return !TemLinhas(itens.Origem); });
            // A step whose head table is empty is still kept if an item table has lines: they may
            // belong to heads that are already in the target, and Seguem() picks those up.
            if (!TabelaExiste(TcDb->Rede, passo.Origem) || (passo.Itens.empty() && !TemLinhas(passo.Origem))) continue;
            trabalho.Etapa(passo.Etapa);
            // The &= evaluates the call even when desfaz_ is already false, where && would skip it
            // and leave the remaining tables unprepared.
            desfaz_ &= Acomoda(passo.Origem, passo.Destino, passo.Condicao);
            for (const TItensDoPlano& itens : passo.Itens) {
                // Nothing has moved yet, so the lines about to leave are those whose head meets
                // the condition in the source, plus those whose head is already in the target
                // alone. Executa() cannot use this condition, because by then the heads are gone
                // from the source.
                TSql saem = ComCabeca(itens.Origem, itens.Ligacao, passo.Origem, passo.Condicao);
                desfaz_ &= Acomoda(itens.Origem, itens.Destino, saem.Ou(Seguem(passo, itens, itens.Origem, 0)));
            }
            passos_.push_back(std::move(passo));
        }
    }

    bool Desfaz() const { return desfaz_; }

    TArquivados Executa() {
        TArquivados movidos;
        for (const TPassoDoPlano& passo : passos_) {
            TTraslado traslado{passo.Origem, passo.Destino, passo.Condicao};
            // A workstation takes its marks off by `recno`, which a moved title does not keep.
            if (passo.Origem == "recpag") traslado.Trocas["anexado"] = "nullif(anexado,'Z')";
            // The heads go first. The recno returned here is the point in the target from which
            // MoveItens() looks for the heads that have just arrived.
            const TTrasladados cabecas = Move(passo.Etapa, traslado);
            movidos.Registros += cabecas.Linhas;
            movidos.Itens += MoveItens(passo, cabecas.Recno);
        }
        return movidos;
    }

private:
    /// The lines of `tabela` whose head has just arrived, from `primeira` on, or is in the target alone.
    static TSql Seguem(const TPassoDoPlano& passo, const TItensDoPlano& itens, const QString& tabela, qint64 primeira) {
        TSql condicao = ComCabeca(tabela, itens.Ligacao, passo.Destino);
        // While the source still has a head that matches, the line stays with it, even if the
        // target has one with the same number.
        condicao.E({"not (?)", ComCabeca(tabela, itens.Ligacao, passo.Origem)});
        // Zero is what the constructor passes, before any head has moved, so only lines with a
        // head in the target alone count.
        if (primeira == 0) return condicao;
        // With primeira at 501, a line follows a matching head whose recno is 501 or more, even if
        // the source keeps another head with that number. Otherwise its head must be in the target
        // alone.
        return ComCabeca(tabela, itens.Ligacao, passo.Destino, {"c.recno>=?", primeira}).Ou(condicao);
    }

    qint64 MoveItens(const TPassoDoPlano& passo, qint64 primeiraCabeca) {
        // True for a plan such as that of production, where some tables point at the lines of
        // another. The table pointed at must come first in Itens and be the only one that does not
        // point, as a second would replace its pair of temporary tables.
        const bool apontados = std::ranges::any_of(passo.Itens, &TItensDoPlano::ApontaProduto);
        std::optional<TTabelaTemporaria> antigos, novos;
        // Numbers the chosen rows from 1 in order of recno. If products 10, 14 and 20 arrive as
        // 101, 102 and 103, both lists number them 1, 2 and 3, so an id_produto of 14 has order 2
        // and becomes 102.
        const auto emOrdem = [](const QString& tabela, const TSql& condicao) {
            return TSql{
                "(index (recno), index (ordem)) select recno,row_number() over (order by recno) ordem from ? where ?",
                Identificador(tabela), condicao};
        };

        qint64 linhas = 0;
        for (const TItensDoPlano& itens : passo.Itens) {
            TTraslado traslado{itens.Origem, itens.Destino, Seguem(passo, itens, itens.Origem, primeiraCabeca)};
            // Products get a new `recno` and keep their order, which is how those that point at them find it.
            const bool produtos = apontados && !itens.ApontaProduto;
            // This must run before the move, while the rows and their old recno are still in the
            // source.
            if (produtos) antigos.emplace("produtosantes", emOrdem(itens.Origem, traslado.Condicao));
            // The variable novos is empty if the product table had no lines and was dropped from
            // the step; pointers then move unchanged. The coalesce does the same for a single
            // pointer that finds no pair.
            if (itens.ApontaProduto && novos) {
                traslado.Trocas["id_produto"] =
                    "coalesce((select n.recno from produtosantes a inner join produtosdepois n using (ordem) "
                    "where a.recno=id_produto),id_produto)";
            }
            const TTrasladados movidos = Move(itens.Etapa, traslado);
            if (produtos) {
                // The limit on recno leaves out lines that were already in the target, which would
                // otherwise shift the numbering against the old list.
                novos.emplace(
                    "produtosdepois",
                    emOrdem(itens.Destino,
                            Seguem(passo, itens, itens.Destino, primeiraCabeca).E({"recno>=?", movidos.Recno})));
            }
            linhas += movidos.Linhas;
        }
        return linhas;
    }

    // Takes the request by value in order to add the progress and the no-loss option, so heads and
    // lines move under the same settings.
    TTrasladados Move(const QString& etapa, TTraslado traslado) {
        trabalho_.Etapa(etapa);
        trabalho_.Avanca(0, 1);
        traslado.Andamento = trabalho_.Andamento();
        traslado.SemPerdas = true;
        return MoveRegistros(traslado);
    }

    TTrabalhoLongo& trabalho_;
    std::vector<TPassoDoPlano> passos_;
    bool desfaz_ = true;
};

}  // namespace

TArquivados Arquiva(const TPedidoDeArquivo& pedido) {
    QElapsedTimer relogio;
    relogio.start();
    const TTextos& textos = TextosDe(pedido);
    const TPlano plano = MontaPlano(pedido);
    const QString condicao = " " + plano.Condicao.Texto();
    // Written before the transaction opens, so a rollback does not take it away.
    GravaLog(OperacaoNoLog(pedido), textos.Comeco + condicao);

    TTrabalhoLongo trabalho(pedido.Sentido == Enviar ? "Enviar para Histórico" : "Trazer do Histórico");
    TMudanca mudanca(plano, trabalho);
    const bool moveEstoque = pedido.Assunto == Movimento || pedido.Assunto == Producao;
    // Ensured here for the same reason as the other tables: creating it after the transaction has
    // begun would commit what was moved so far.
    if (moveEstoque) GaranteTabela("saldohst");
    std::optional<TTrabalhoLongo::TSemCancelar> inteiro;
    // When a table cannot undo, cancelling is blocked for the whole move, since stopping halfway
    // would leave part of the rows on each side.
    if (!mudanca.Desfaz()) inteiro.emplace();

    // Whatever the subject: a rename would miss the rows on their way, and a move the other way part heads from lines.
    TTransacaoDeTitulos transacao;
    const TArquivados movidos = mudanca.Executa();
    // Or the next recount of a product would miss what was archived, or count twice what came back.
    if (moveEstoque && movidos.Itens > 0) ContagemHistorico(std::bind_front(&TTrabalhoLongo::Etapa, &trabalho));
    transacao.Confirma();

    // After the commit a cancel could no longer undo anything, so it is blocked from here on,
    // unless it already was, and the closing entry still gets written.
    if (!inteiro) inteiro.emplace();
    if (textos.Fim) {
        GravaLog(OperacaoNoLog(pedido),
                 textos.Fim + condicao + " (Duração=" + DuracaoRelogio(relogio.elapsed() / 1000) + ")");
    }
    return movidos;
}

QString TextoDeSucesso(const TPedidoDeArquivo& pedido) {
    return TextosDe(pedido).Sucesso;
}

}  // namespace torvic
