/*
 * Brings one catalogue entry into being on a connection. `ExecutaEntrada` refuses to start inside
 * a transaction, takes the turn, runs a `TInterprete`, and records the outcome in
 * `Variaveis.ArquivoNaoCriado`. The interpreter runs the steps meant for before the creation,
 * creates or updates the table, seals its passwords, and then runs the remaining steps. A step
 * that fails is logged and remembered, and the ones after it still run. Steps may declare other
 * tables, so notices gather in `avisos` until the outermost call shows them.
 */
#include "db/schema/interprete.h"

#include <QScopedValueRollback>
#include <algorithm>

#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "db/schema/ganchos.h"
#include "db/schema/vez.h"
#include "db/segredos.h"
#include "platform/sql/transacao.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using TTeste = TCondicaoPasso::TTeste;

/// What the declarations under way have to tell the user.
std::vector<TMensagem> avisos;

// Serves one entry, once: `falhou_` and `declaracao_` gather results along the way and are not
// reset.
class TInterprete {
public:
    TInterprete(const TTabelaCatalogo& tabela, TConexao& conexao)
        : tabela_(tabela), conexao_(conexao), nome_(tabela.NomeGravado()) {}

    TDesfecho Executa() {
        ExecutaPassos(true);
        // Dropping a scratch table first makes it start empty and in its present form. If the drop
        // fails, the creation is still tried, and the outcome is at best `PassoFalhou`.
        if (tabela_.Rascunho) Tenta([&] { conexao_.Executa({"drop table if exists ?", Identificador(nome_)}); });
        declaracao_ =
            CriaArquivoSql(conexao_,
                           {.Nome = nome_,
                            .Colunas = tabela_.Colunas,
                            .Indices = tabela_.Indices,
                            .MyIsam = tabela_.MyIsam,
                            .DeTrabalho = tabela_.Local == TLocalTabela::Tmp || tabela_.Local == TLocalTabela::RedeTmp,
                            .Exatas = tabela_.Exatas},
                           [](const TMensagem& aviso) { avisos.push_back(aviso); });
        // Without a table there is nothing to seal or seed. This outcome also takes precedence
        // over an earlier step's failure.
        if (!declaracao_) return TDesfecho::NaoCriada;
        Tenta([&] { SelaSegredos(); });
        ExecutaPassos(false);
        return falhou_ ? TDesfecho::PassoFalhou : TDesfecho::Declarada;
    }

private:
    void ExecutaPassos(bool antesDeCriar) {
        const auto daFase = [&](const TPassoTabela& passo) { return passo.AntesDeCriar == antesDeCriar; };
        if (std::ranges::none_of(tabela_.Passos, daFase)) return;
        // Asked once for the phase, before its first step, so that one seed's rows do not keep the
        // next seed from running. If the question fails, the value stays unset.
        tinhaLinhas_.reset();
        Tenta([&] { tinhaLinhas_ = conexao_.Existe(nome_); });
        for (const TPassoTabela& passo : tabela_.Passos) {
            if (!daFase(passo)) continue;
            // Conditions are tested inside the guard and right before their step, so that a column
            // test comes after the changes of earlier steps. A step without conditions runs, since
            // `all_of` holds for an empty list.
            Tenta([&] {
                if (std::ranges::all_of(passo.Condicoes, [&](const auto& condicao) { return Vale(condicao); }))
                    ExecutaPasso(passo);
            });
        }
    }

    /// Passwords from before they were sealed. A workstation leaves them alone, since it may not have the firm's key
    /// yet.
    void SelaSegredos() {
        if (Variaveis.TipoEstacao == TTipoEstacao::Estacao) return;
        for (const QString& nome : ColunasSecretas(nome_)) {
            const TSql coluna = Identificador(nome);
            // Values that already begin with `$selo` are left out, so running this at each
            // declaration does not seal them twice.
            const TResultado abertas = conexao_.Consulta({"select recno,? from ? where ?<>'' and ? not like '$selo%'",
                                                          coluna, Identificador(nome_), coluna, coluna});
            for (const TLinha& linha : abertas) {
                const QString selado = SelaSegredo(linha[1].Texto());
                if (selado.size() > LarguraDeSegredo) continue;
                // Asking for the old text again keeps a password that was changed since the select
                // from being overwritten.
                conexao_.Executa({"update ? set ?=? where recno=? and ?=?", Identificador(nome_), coluna,
                                  TSegredo{selado}, linha[0], coluna, TSegredo{linha[1].Texto()}});
            }
        }
    }

    /// A table that does not exist yet holds nothing to repair, so its absence is no failure.
    void Tenta(const std::function<void()>& acao) {
        try {
            acao();
        } catch (const TErro& erro) {
            const auto* erroSql = dynamic_cast<const TErroSql*>(&erro);
            if (erroSql && erroSql->Falha() == TFalhaSql::SemTabela) return;
            falhou_ = true;
            RegistraFalhaDeEstrutura(nome_, erro);
        }
    }

    bool Vale(const TCondicaoPasso& condicao) const {
        switch (condicao.Teste) {
            // An unset `tinhaLinhas_` equals neither false nor true, so for a table that could not
            // be read both row tests fail and no seed runs.
            case TTeste::Vazia: return tinhaLinhas_ == false;
            case TTeste::Preenchida: return tinhaLinhas_ == true;
            case TTeste::Tem: return !TipoDaColuna(condicao).isEmpty();
            case TTeste::Falta: return TipoDaColuna(condicao).isEmpty();
            // Covers `char` and `varchar`. A missing column gives an empty type, which does not
            // match.
            case TTeste::Texto: return TipoDaColuna(condicao).endsWith("char");
            // In a table that was just created, all columns count as gained.
            case TTeste::Ganhou: return declaracao_.Criada || declaracao_.ColunasNovas.contains(condicao.Coluna);
        }
        return false;
    }

    /// Empty when the column is missing.
    QString TipoDaColuna(const TCondicaoPasso& condicao) const {
        for (const auto& coluna : ColunasDaTabela(conexao_, condicao.Tabela.isEmpty() ? nome_ : condicao.Tabela)) {
            if (Iguais(coluna.Nome, condicao.Coluna)) return coluna.Tipo;
        }
        return {};
    }

    void ExecutaPasso(const TPassoTabela& passo) {
        switch (passo.Acao) {
            case TPassoTabela::TAcao::Sql:
                // The text is copied because `replace` changes it in place, and the step belongs
                // to the catalogue.
                conexao_.Executa(TSql::DeTextoConfiavel(
                    QString(passo.Texto).replace("{table}", nome_).replace("{code}", Variaveis.CodigoMaquina)));
                break;
            case TPassoTabela::TAcao::Declara:
                // `DeclaraTabela` tells of failure by its result, which `Tenta` would not notice.
                if (!DeclaraTabela(passo.Texto)) falhou_ = true;
                break;
            case TPassoTabela::TAcao::Gancho: {
                // The first word names the hook and the others are its arguments. `LeAcao` refuses
                // an empty text, so there is a word to take.
                QStringList palavras = passo.Texto.split(' ', Qt::SkipEmptyParts);
                const TGancho gancho = ProcuraGancho(palavras.takeFirst());
                gancho({conexao_, tabela_, palavras});
                break;
            }
        }
    }

    const TTabelaCatalogo& tabela_;
    TConexao& conexao_;
    const QString nome_;
    TDeclaracao declaracao_;
    /// As the present phase began; unknown for a table that could not be read.
    std::optional<bool> tinhaLinhas_;
    bool falhou_ = false;
};

}  // namespace

TDesfecho ExecutaEntrada(const TTabelaCatalogo& tabela, TConexao& conexao) {
    // The server would commit the open transaction at the first change of structure.
    if (TTransacao::AlgumaAberta())
        throw TErro("A tabela " + tabela.Nome.toStdString() + " não pode ser declarada dentro de uma transação");
    // Two copies of the program that find a table empty would each give it its first rows.
    std::optional<TVezDeEstruturar> vez;
    if (!tabela.Rascunho) vez.emplace(conexao);
    static bool emCurso = false;
    const bool aninhada = emCurso;
    const TDesfecho desfecho = [&] {
        // Puts the former value back even when the interpreter throws. A nested call finds true
        // here and leaves the notices to the outer one.
        const QScopedValueRollback guarda(emCurso, true);
        return TInterprete(tabela, conexao).Executa();
    }();
    // Removing before adding keeps the name in the list at most once, and clears it when a later
    // attempt succeeds.
    Variaveis.ArquivoNaoCriado.removeAll(tabela.NomeGravado());
    if (desfecho != TDesfecho::Declarada) Variaveis.ArquivoNaoCriado << tabela.NomeGravado();
    // A message may stand unanswered, and must keep nobody else waiting for the turn.
    vez.reset();
    if (!aninhada) {
        // The list is emptied before the first message opens, so a declaration made meanwhile can
        // add to it without disturbing this loop.
        for (const TMensagem& aviso : std::exchange(avisos, {})) Mensagem(aviso);
    }
    return desfecho;
}

}  // namespace torvic
