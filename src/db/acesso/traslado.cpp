/*
 * Copies rows between two tables with `insert ... select`, in batches of `recno`, and deletes
 * those that were moved or replaced. `TCopia` settles the columns and the insert command once,
 * locks the rows and offers the single steps, which `MoveRegistros` and `SubstituiRegistros` put
 * in order. That order depends on whether the tables can roll back: if so the transaction undoes a
 * failure, otherwise table locks and a cleanup by hand take its place. The rows are named before
 * `Escreve` starts, and it sets the flag that the steps inside it read.
 */
#include "db/acesso/traslado.h"

#include <QSet>
#include <memory>
#include <optional>
#include <span>

#include "base/lotes.h"
#include "db/acesso/comandos.h"
#include "db/acesso/temporaria.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using TRecnos = std::span<const qint64>;

constexpr std::size_t LinhasPorComando = 10'000;

/// `recnos` is in order. An unbroken run is read much faster as a range.
TSql Dentre(TRecnos recnos) {
    // Holds only for distinct, ascending numbers, and the span must not be empty. 5,6,7 gives
    // 7-5+1=3, its own size, and becomes a range; 5,7,8 gives 4 against 3 and is listed.
    if (recnos.back() - recnos.front() + 1 == std::ssize(recnos))
        return {"recno between ? and ?", recnos.front(), recnos.back()};
    return {"recno in (?)", recnos};
}

TConexao& ConexaoDe(const TTraslado& traslado) {
    return traslado.Conexao ? *traslado.Conexao : TcDb->Rede;
}

TResultado Estrutura(const QString& tabela, TConexao& conexao) {
    // No row is fetched: the empty result still carries the names, types and sizes of the columns.
    return LeSql({"select * from ? limit 0", Identificador(tabela)}, conexao);
}

/// The condition of a row whose value in `de` would not reach `para` whole; empty when every value does.
TSql NaoCabe(const TColunaDoResultado& de, const TColunaDoResultado& para, bool semPerdas) {
    using enum TTipoValor;
    const TSql coluna = Identificador(de.Nome);
    if (para.Tipo == Texto || para.Tipo == Memo || para.Tipo == Blob) {
        // The declared widths settle it without reading a row: 30 into 50 always fits.
        if (para.Tamanho >= de.Tamanho) return {};
        // A blob is measured in bytes, a text in characters without its trailing spaces, whose
        // loss does not count.
        return para.Tipo == Blob ? TSql{"length(?)>?", coluna, para.Tamanho}
                                 : TSql{"char_length(rtrim(?))>?", coluna, para.Tamanho};
    }
    // 2.5 differs from its rounded value and is reported; 2.0 passes.
    if (de.Tipo == Real && para.Tipo == Inteiro) return {"?<>round(?)", coluna, coluna};
    if (de.Tipo == Real && para.Tipo == Real && para.Decimais >= 0) {
        const qint64 inteiros = para.Tamanho - para.Decimais;
        // From (8,2) to (10,2) there are 6 whole digits for 8 places, so nothing needs testing. A
        // source without fixed decimals goes on to the test by value.
        if (de.Decimais >= 0 && de.Decimais <= para.Decimais && de.Tamanho - de.Decimais <= inteiros) return {};
        // For (10,2), 3.125 is 0.005 away from its rounding and 100000000 reaches 10^8, so both
        // are reported. The 1e-9 forgives what binary fractions cannot express.
        return {"abs(?-round(?,?))>1e-9 or abs(?)>=pow(10,?)", coluna, coluna, para.Decimais, coluna, inteiros};
    }
    if (semPerdas && de.Tipo == DataHora && para.Tipo == Data) return {"time(?)<>0", coluna};
    return {};
}

// Keeps both tables locked while the object lives. Under `lock tables` MySQL lets the session use
// only the locked tables and its temporary ones, so a condition that reads other tables has to be
// evaluated before.
class TTabelasTravadas {
public:
    TTabelasTravadas(TConexao& conexao, const TTraslado& traslado) : conexao_(conexao) {
        GravaSql({"lock tables ? write, ? write", Identificador(traslado.Origem), Identificador(traslado.Destino)},
                 conexao);
    }
    TTabelasTravadas(const TTabelasTravadas&) = delete;
    TTabelasTravadas& operator=(const TTabelasTravadas&) = delete;

    ~TTabelasTravadas() {
        // A cancel here would leave the tables locked for everybody else, and a destructor must
        // not throw.
        const TTrabalhoLongo::TSemCancelar inteiro;
        try {
            // Releases the tables, and gives the caller's further writes a transaction again.
            conexao_.Executa("begin");
        } catch (const TErroSql&) {
            // The locks end with the session.
            conexao_.Desconecta();
        }
    }

private:
    TConexao& conexao_;
};

class TCopia {
public:
    // Keeps a reference to `traslado`, which must outlive the object.
    explicit TCopia(const TTraslado& traslado) : traslado_(traslado), conexao_(ConexaoDe(traslado)) {
        const QStringList doDestino = Colunas(traslado.Destino);
        // `recno` stays out so that the destination numbers the rows itself. Both lists are in
        // lower case, so the spelling of a name does not matter.
        for (const QString& coluna : Colunas(traslado.Origem))
            if (coluna != "recno" && doDestino.contains(coluna)) colunas_[coluna] = Identificador(coluna);
        if (colunas_.isEmpty())
            throw TErro("As tabelas [" + traslado.Origem.toStdString() + "] e [" + traslado.Destino.toStdString() +
                        "] não têm campos em comum.");
        // The lower-case key replaces the twin column instead of naming it twice, and adds the
        // column when there was no twin.
        for (auto troca = traslado.Trocas.begin(); troca != traslado.Trocas.end(); ++troca)
            colunas_[troca.key().toLower()] = troca.value();
        // The map is sorted by name, so the column list and the expressions come out in the same
        // order. With `codigo` in common and an exchange for `nome`, it reads `(codigo,nome)
        // select codigo,<expression>`. `Insere` appends the condition.
        insercao_ = {"insert into ? (?) select ? from ?", Identificador(traslado.Destino),
                     Identificadores(colunas_.keys()), TSql::Junta({colunas_.begin(), colunas_.end()}, ","),
                     Identificador(traslado.Origem)};
    }

    TConexao& Conexao() const { return conexao_; }

    /// The rows are named once and for all: a condition read again could select one that was not copied.
    std::vector<qint64> Trava(const QString& tabela, const TSql& condicao) const {
        // The ascending order is relied upon by `Dentre` and by the binary search in
        // `DeixaOsIguais`.
        const TSelecao selecao{.Tabela = tabela, .Colunas = "recno", .Condicao = condicao, .Ordem = "recno"};
        return LeSql(selecao.Sql() + " for update", conexao_).Inteiros();
    }

    /// Takes out of both lists the rows that would come back to their place just as they are, byte by byte.
    void DeixaOsIguais(std::vector<qint64>& saem, std::vector<qint64>& entram) const {
        // What arrives without a column empties it.
        const auto vem = [&](const QString& coluna) { return colunas_.contains(coluna); };
        // `recno` is a column of the destination too, and is in `colunas_` only as an exchange,
        // which `SubstituiRegistros` adds before it calls this.
        if (saem.empty() || !std::ranges::all_of(Colunas(traslado_.Destino), vem)) return;
        std::vector<TSql> valores, iguais;
        for (const auto& [coluna, valor] : colunas_.asKeyValueRange()) {
            if (coluna == "recno") continue;
            const TSql nome = Identificador("novo_" + coluna);
            valores.push_back({"? ?", valor, nome});
            // `binary` makes a difference in case or accent count, and `<=>` takes two nulls as
            // equal.
            iguais.push_back({"binary la.? <=> binary aqui.?", nome, Identificador(coluna)});
        }
        QSet<qint64> ficam, repetidos;
        // Source rows, with their values already exchanged, find the old place by identity and
        // then the row that stands there. `straight_join` holds the server to that order.
        for (const TLinha& par :
             LeSql({"select aqui.recno,la.recno from (select recno,? from ? where ?) la straight_join lugares on "
                    "lugares.id=la.? straight_join ? aqui on aqui.recno=lugares.registro where ? for update",
                    valores, Identificador(traslado_.Origem),
                    traslado_.Condicao.Vazio() ? TSql("true") : traslado_.Condicao,
                    Identificador("novo_" + traslado_.Identidade.toLower()), Identificador(traslado_.Destino),
                    TSql::Junta(iguais, " and ")},
                   conexao_)) {
            // The condition is read again here, so a row that `Trava` did not name is passed over.
            // If source rows 3 and 4 both match row 9, the pair (9,3) is taken and 4 stays in
            // `entram`.
            const qint64 aqui = par[0].Inteiro(), la = par[1].Inteiro();
            // Two may have had one identity.
            if (ficam.contains(aqui) || repetidos.contains(la) || !std::ranges::binary_search(entram, la)) continue;
            ficam << aqui;
            repetidos << la;
        }
        // Erasing keeps the order of what remains, which the later batches need.
        std::erase_if(saem, [&](qint64 recno) { return ficam.contains(recno); });
        std::erase_if(entram, [&](qint64 recno) { return repetidos.contains(recno); });
    }

    /// Runs `escritas` under table locks, when the tables cannot undo, and then commits `transacao`.
    TTrasladados Escreve(TTransacao& transacao, bool desfaz, const std::function<void()>& escritas) {
        {
            // The inner block ends the locks before `Confirma`: their release begins a new
            // transaction, and that is the one left to commit.
            std::optional<TTabelasTravadas> travadas;
            if (!desfaz) travadas.emplace(conexao_, traslado_);
            // Has to be set before `escritas` runs, because `SemParar` and `TudoOuNada` choose
            // their way by it.
            desfaz_ = desfaz;
            escritas();
        }
        transacao.Confirma();
        return feitos_;
    }

    /// Runs `escritas`, which a cancel may interrupt only when the tables can undo them.
    void SemParar(const std::function<void()>& escritas) const {
        std::optional<TTrabalhoLongo::TSemCancelar> inteiro;
        if (!desfaz_) inteiro.emplace();
        escritas();
    }

    /// Runs `insercoes`. When that fails under table locks, what it had added is taken out by hand.
    void TudoOuNada(const std::function<void()>& insercoes) {
        if (desfaz_) return insercoes();
        const TSql destino = Identificador(traslado_.Destino);
        // New rows are numbered above the present maximum, and under the lock nobody else can add
        // any, so whatever lies above it came from `insercoes`.
        const qint64 ultimo = LeSql({"select max(recno) from ?", destino}, conexao_).Valor().Inteiro();
        try {
            insercoes();
        } catch (...) {
            // The cleanup must not be cancelled as well; the first error then goes on to the
            // caller.
            const TTrabalhoLongo::TSemCancelar inteiro;
            GravaSql({"delete from ? where recno>?", destino, ultimo}, conexao_);
            throw;
        }
    }

    void Insere(TRecnos lote) {
        // The sorted select makes the new numbers follow the old order. The count is checked
        // before anything is added to `feitos_`.
        Confere(GravaSql({"? where ? order by recno", insercao_, Dentre(lote)}, conexao_), lote);
        // Only the first batch sets it: for an insert of many rows MySQL reports the first number
        // that it generated.
        if (feitos_.Linhas == 0) feitos_.Recno = conexao_.UltimoId();
        feitos_.Linhas += std::ssize(lote);
    }

    void Apaga(const QString& tabela, TRecnos lote) {
        GravaSql({"delete from ? where ?", Identificador(tabela), Dentre(lote)}, conexao_);
    }

    void Informa(TRecnos todos) const {
        if (traslado_.Andamento) traslado_.Andamento(feitos_.Linhas, std::ssize(todos));
    }

private:
    QStringList Colunas(const QString& tabela) const {
        const TResultado vazia = Estrutura(tabela, conexao_);
        QStringList nomes;
        for (const TColunaDoResultado& coluna : vazia.Colunas()) nomes << coluna.Nome.toLower();
        return nomes;
    }

    // Between `Trava` and the table locks a row may vanish where rows cannot be locked. If 500
    // were named and 499 copied, this throws before the batch is deleted.
    void Confere(qint64 copiadas, TRecnos lote) const {
        if (copiadas == std::ssize(lote)) return;
        throw TErro("A tabela [" + traslado_.Origem.toStdString() + "] mudou durante a cópia. Tente novamente.");
    }

    const TTraslado& traslado_;
    TConexao& conexao_;
    QMap<QString, TSql> colunas_;
    TSql insercao_;
    // Meaningful only once `Escreve` has set it.
    bool desfaz_ = true;
    TTrasladados feitos_;
};

/// The places that the rows `saem` leave, by their identity.
std::unique_ptr<TTabelaTemporaria> LugaresDe(const TTraslado& novos, TRecnos saem) {
    // Must run before the old rows are deleted, since their identities are read from the
    // destination.
    if (novos.Identidade.isEmpty()) return nullptr;
    TConexao& conexao = ConexaoDe(novos);
    auto lugares =
        std::make_unique<TTabelaTemporaria>("lugares", "(id bigint, registro bigint, key (id)) engine=MyISAM", conexao);
    const TSql id = Identificador(novos.Identidade);
    for (const TRecnos lote : EmLotes(saem, LinhasPorComando)) {
        // Zero, negative and null identities identify nobody and leave no place.
        GravaSql({"insert into lugares select ?,recno from ? where ?>0 and ?", id, Identificador(novos.Destino), id,
                  Dentre(lote)},
                 conexao);
    }
    return lugares;
}

/// Null where nobody, or more than one, had that identity.
TSql LugarDe(const TSql& identidade) {
    // With (7,120) in `lugares`, identity 7 gives 120; with (7,300) there as well the count is 2
    // and the result null. An insert of null into `recno` takes the next automatic number.
    return {"(select if(count(*)=1,min(registro),null) from lugares where lugares.id=?)", identidade};
}

}  // namespace

bool SabeDesfazer(const QString& tabela, TConexao& conexao) {
    // The second column of the answer is the table's definition, which names its engine. Whatever
    // is not InnoDB counts as unable to undo.
    return LeSql({"show create table ?", Identificador(tabela)}, conexao).Valor(0, 1).Texto().contains("ENGINE=InnoDB");
}

QStringList ColunasCortadas(const TTraslado& traslado) {
    TConexao& conexao = ConexaoDe(traslado);
    const TResultado origem = Estrutura(traslado.Origem, conexao);
    const TResultado destino = Estrutura(traslado.Destino, conexao);
    // These do not take the source's value, so its size is of no concern.
    const QStringList trocadas = traslado.Trocas.keys() << "recno";

    QStringList suspeitas;
    std::vector<TSql> testes;
    for (const TColunaDoResultado& coluna : origem.Colunas()) {
        if (trocadas.contains(coluna.Nome, Qt::CaseInsensitive)) continue;
        TSql cortada;
        if (const int gemea = destino.IndiceDe(coluna.Nome); gemea >= 0) {
            cortada = NaoCabe(coluna, destino.Colunas()[gemea], traslado.SemPerdas);
        } else if (traslado.SemPerdas) {
            // A zero equals the empty text, and is no more of a value.
            cortada = {"?<>''", Identificador(coluna.Nome)};
        }
        if (cortada.Vazio()) continue;
        suspeitas << coluna.Nome.toLower();
        // The maximum of a condition is 1 as soon as one row meets it, so one pass over the rows
        // tests the suspect columns together.
        testes.push_back({"max(?)", cortada});
    }
    if (suspeitas.isEmpty()) return {};

    const TSelecao selecao{
        .Tabela = traslado.Origem, .Colunas = TSql::Junta(testes, ","), .Condicao = traslado.Condicao};
    const TLinha achados = LeSql(selecao.Sql(), conexao).Primeira();
    QStringList cortadas;
    // Names and tests were added in pairs, so position `i` means the same column in both.
    for (int i = 0; i < suspeitas.size(); ++i)
        if (achados[i].Inteiro()) cortadas << suspeitas[i];
    return cortadas;
}

TTrasladados MoveRegistros(const TTraslado& traslado) {
    TCopia copia(traslado);
    TConexao& conexao = copia.Conexao();
    // One table that cannot undo is enough to need the locks.
    const bool desfaz = SabeDesfazer(traslado.Origem, conexao) && SabeDesfazer(traslado.Destino, conexao);

    TTransacao transacao(conexao);
    const auto recnos = copia.Trava(traslado.Origem, traslado.Condicao);
    // Tested after the rows are locked, so that the values examined are the values copied.
    if (const QStringList cortadas = recnos.empty() ? QStringList() : ColunasCortadas(traslado); !cortadas.isEmpty()) {
        throw Erro("A tabela [" + traslado.Destino + "] não comporta o que [" + traslado.Origem + "] tem em [" +
                   cortadas.join(", ") + "].");
    }
    return copia.Escreve(transacao, desfaz, [&] {
        for (const TRecnos lote : EmLotes(TRecnos(recnos), LinhasPorComando)) {
            // Copy and delete of a batch form one step: without a rollback, a cancel between them
            // would leave its rows in both tables.
            copia.SemParar([&] {
                copia.TudoOuNada([&] { copia.Insere(lote); });
                copia.Apaga(traslado.Origem, lote);
            });
            // Outside the protected step, so a caller that gives up by throwing finds the batch
            // complete.
            copia.Informa(recnos);
        }
    });
}

TTrasladados SubstituiRegistros(const TTraslado& novos, const TSql& antigos) {
    // Only the destination matters, as the source is not written to.
    const bool desfaz = SabeDesfazer(novos.Destino, ConexaoDe(novos)), comLugar = !novos.Identidade.isEmpty();
    TTraslado traslado = novos;
    if (comLugar && desfaz) {
        // The column is qualified by its table because the subquery reads `lugares`: a bare `id`
        // would mean `lugares.id` there.
        traslado.Trocas["recno"] =
            LugarDe(novos.Trocas.value(novos.Identidade, Identificador(novos.Origem + '.' + novos.Identidade)));
    }
    TCopia copia(traslado);

    TTransacao transacao(copia.Conexao());
    auto saem = copia.Trava(novos.Destino, antigos);
    auto entram = copia.Trava(novos.Origem, novos.Condicao);
    // Filled while the old rows still exist, and before `DeixaOsIguais`, which joins with it.
    const auto lugares = LugaresDe(novos, saem);
    if (comLugar && desfaz) copia.DeixaOsIguais(saem, entram);
    const auto apaga = [&] {
        copia.SemParar([&] {
            for (const TRecnos lote : EmLotes(TRecnos(saem), LinhasPorComando)) copia.Apaga(novos.Destino, lote);
        });
    };
    return copia.Escreve(transacao, desfaz, [&] {
        // The places have to be free by then, and a rollback gives them back.
        const bool antes = comLugar && desfaz;
        if (antes) apaga();
        copia.TudoOuNada([&] {
            for (const TRecnos lote : EmLotes(TRecnos(entram), LinhasPorComando)) {
                copia.Insere(lote);
                copia.Informa(entram);
            }
        });
        // Without places to free beforehand, the old rows go only after the new ones are all in,
        // so a failed copy leaves them standing.
        if (!antes) apaga();
        if (comLugar && !antes) {
            const TSql destino = Identificador(novos.Destino), id = Identificador(novos.Identidade);
            // The new rows already have numbers of their own and now move to the free places: with
            // (7,120), row 501 of identity 7 becomes 120. `coalesce` keeps the number where there
            // is no place, and `ignore` where another row already took it.
            GravaSql({"update ignore ? set recno=coalesce(?,recno) where ?>0", destino, LugarDe(id), id},
                     copia.Conexao());
        }
    });
}

}  // namespace torvic
