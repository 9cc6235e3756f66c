#pragma once

#include <QHash>
#include <QScopeGuard>
#include <memory>
#include <optional>
#include <vector>

#include "platform/dataset/campo.h"
#include "platform/sql/conexao.h"

namespace torvic {

enum class TEstadoDataset { Fechado, Navegando, Editando, Incluindo };

/// One row of a dataset, read without moving its cursor. The row being edited shows what was assigned so far.
class TRegistro {
public:
    TRegistro(const TDataset& dados, int linha) : dados_(&dados), linha_(linha) {}

    TValor operator[](const QString& campo) const;
    TValor operator[](const TCampo& campo) const;
    int Linha() const { return linha_; }

    const TRegistro& operator*() const { return *this; }
    void operator++() { ++linha_; }
    bool operator==(const TRegistro&) const = default;

private:
    const TDataset* dados_;
    int linha_;
};

/// A control that shows a dataset. It calls Observa, and Esquece before it dies.
class TObservador {
public:
    enum class TMudanca {
        /// Opened or closed: the fields may be others.
        Estrutura,
        /// Rows came, went or were reordered; position and state may have changed too.
        Linhas,
        Posicao,
        /// An edit began or ended, or the current row was read again.
        Estado,
        /// One value of the current row.
        Valor,
    };

    /// `campo` is set for TMudanca::Valor only.
    virtual void DadosMudaram(TMudanca mudanca, TCampo* campo) = 0;
    /// Hands over text that was typed and is not yet in its field. Called before a post or a move; may throw.
    virtual void Descarrega() {}
    virtual bool TemDigitacao() const { return false; }
    virtual void DadosDestruidos() = 0;

protected:
    ~TObservador() = default;
};

/// Rows with a cursor, which are edited one at a time and written through to their table by `recno`.
///
///     dados.Abre(conexao, {.Tabela = "banco", .Ordem = "descricao"});
///     dados.Edita();
///     dados["descricao"] = "BRADESCO";
///     dados.Grava();
///
/// A handler refuses an action by throwing, and the state is then what it was before the call.
class TDataset {
public:
    TDataset();
    TDataset(const TDataset&) = delete;
    TDataset& operator=(const TDataset&) = delete;
    ~TDataset();

    /// Opening drops an edit in progress and starts on the first row. When the query fails, the earlier rows stay.
    void Abre(TConexao& conexao, const TSelecao& selecao);
    /// Writes go to the table that the `recno` column comes from.
    void Abre(TConexao& conexao, const TSql& sql);
    /// Rows with no table behind them: none at first (see Acrescenta), or those of a result.
    void AbreEmMemoria(const TResultado& linhas = {});
    void Fecha();
    /// Runs the statement again and stays on the same `recno`, or else at the same position. Posts an edit first.
    void Recarrega();
    /// The same with another selection, as for a new order or filter.
    void Recarrega(const TSelecao& selecao);
    /// Reads the current row again from its table, dropping an edit. False, and the row is left, when it is gone.
    bool ReleRegistro();

    /// Empty unless it was opened with one.
    const TSelecao& Selecao() const { return selecao_; }
    /// Where it writes; empty for rows in memory.
    const QString& Tabela() const { return tabela_; }
    /// Null for rows in memory.
    TConexao* Conexao() const { return conexao_; }

    /// By name, without regard to case. While closed, any name gives a field that can be set up ahead; while open, an
    /// unknown name throws TErro.
    TCampo& Campo(const QString& nome) const;
    TCampo& operator[](const QString& nome) const { return Campo(nome); }
    /// Null when it is not present.
    TCampo* AchaCampo(const QString& nome) const;
    /// Those present: the statement's, in its order, then the added and calculated ones.
    const std::vector<TCampo*>& Campos() const { return presentes_; }
    /// A field that lives in memory only.
    TCampo& Acrescenta(const QString& nome, TTipoValor tipo = TTipoValor::Texto, qint64 tamanho = 0);
    /// A field worked out from the others of its row whenever it is read.
    TCampo& Calcula(const QString& nome, TTipoValor tipo, std::function<TValor(const TRegistro&)> calculo);

    TEstadoDataset Estado() const { return estado_; }
    bool Aberto() const { return estado_ != TEstadoDataset::Fechado; }
    bool Incluindo() const { return estado_ == TEstadoDataset::Incluindo; }
    /// In an edit or an insert.
    bool EmEdicao() const { return estado_ == TEstadoDataset::Editando || Incluindo(); }
    /// Something was assigned in this edit; the defaults that the insert handlers set do not count.
    bool Modificado() const { return modificado_; }
    /// The fields of its table that differ from when this edit began.
    std::vector<TCampo*> Alterados() const;

    /// A row being inserted counts.
    int Total() const { return static_cast<int>(ordem_.size()); }
    bool Vazio() const { return ordem_.empty(); }
    /// From 0; -1 when there is no row.
    int Posicao() const { return posicao_; }
    /// Of the current row; 0 when it has none.
    qint64 Recno() const;
    /// Of all its rows.
    std::vector<qint64> Recnos() const;
    TRegistro Registro(int linha) const { return {*this, linha}; }
    TRegistro Atual() const { return Registro(posicao_); }
    TRegistro begin() const { return Registro(0); }
    TRegistro end() const { return Registro(Total()); }

    /// A move first ends an edit as ConcluiEdicao does, and goes to the row that stood there before. False, without
    /// moving, when there is no such row.
    bool VaiPara(int linha);
    bool Primeiro() { return VaiPara(0); }
    bool Ultimo() { return VaiPara(Total() - 1); }
    bool Proximo() { return VaiPara(posicao_ + 1); }
    bool Anterior() { return VaiPara(posicao_ - 1); }
    /// Moves to the first row that matches. Texts compare without case and accents.
    bool Localiza(const QString& campo, const TValor& valor);
    bool Localiza(const std::function<bool(const TRegistro&)>& criterio);
    /// Reorders the rows held, staying on the current one.
    void Ordena(const QString& campo, bool decrescente = false);

    /// Starts a row after the last.
    void Inclui();
    /// Does nothing in an edit; starts an insert when there is no row.
    void Edita();
    /// Does nothing outside an edit.
    void Grava();
    void Cancela();
    /// Posts what was modified, cancels what was not.
    void ConcluiEdicao();
    /// Deletes the current row; in an insert it only cancels.
    void Exclui();
    /// Has the controls hand over what was typed.
    void Descarrega();
    /// Whether some control has typed text to hand over.
    bool TemDigitacao() const;

    /// Refuses every insert, edit and delete.
    bool SomenteLeitura = false;
    /// Typing into a bound control starts an edit.
    bool AutoEdita = true;

    TEvento<> DepoisDeAbrir, AntesDeIncluir, DepoisDeIncluir, AntesDeEditar, DepoisDeEditar, AntesDeGravar,
        DepoisDeGravar, AntesDeExcluir, DepoisDeExcluir, AntesDeCancelar, DepoisDeCancelar, AntesDeMover;
    /// Whenever another row becomes the current one, also by opening, inserting and deleting.
    TEvento<> DepoisDeMover;
    /// Not suspended with the others: it is for buttons that follow the state.
    TEvento<> AoMudarEstado;

    /// Replace GravaNaTabela and ExcluiDaTabela, which they may call. A writer runs after AntesDeGravar, still in the
    /// edit, and assigns `recno` to a row that it inserted itself. Afterwards the row is read again from its table.
    std::function<void()> Gravador, Excluidor;
    /// A post or a delete that throws `TGravacaoIncerta` ends the edit, so that it cannot be sent twice, and reads the
    /// rows again: with this when it is set, else with Recarrega.
    std::function<void()> Recarregador;
    /// One insert, or one update of the columns changed. Throws TErro when the row is gone, and as ExigeSemConflito.
    void GravaNaTabela();
    /// For a writer that updates the row in its own way, inside its transaction. Throws TErro when another workstation
    /// has stored something else in a field that the user changed in this edit. The edit stays open over the row as it
    /// is now stored, so that posting again is the user's decision.
    void ExigeSemConflito() const;
    /// The same for a row in memory, whose writer has read in its transaction what is stored.
    void ExigeSemConflito(const TLinha& guardada) const;
    void ExcluiDaTabela();

    // For an edit that is written without `Grava`, such as one of several rows that are saved together.

    /// Has the fields that this edit left alone take what is stored now, and then throws as ExigeSemConflito.
    void PoeEmDia();
    /// That field has been stored as it is, and is no change of this edit any more.
    void DaPorGravado(const TCampo& campo);

    /// No handler of the dataset or of its fields runs while the result lives. Guards nest.
    [[nodiscard]] auto SuspendeEventos() {
        ++suspensoes_;
        return qScopeGuard([this] { --suspensoes_; });
    }
    /// The controls hear nothing while the result lives, and catch up afterwards. Guards nest.
    [[nodiscard]] auto CongelaControles() {
        ++congelamentos_;
        return qScopeGuard([this] { Descongela(); });
    }

    void Observa(TObservador* observador);
    void Esquece(TObservador* observador);

private:
    friend class TCampo;
    friend class TRegistro;
    using TMudanca = TObservador::TMudanca;
    using TValores = std::vector<TValor>;

    TCampo& CampoOuNovo(const QString& nome) const;
    void ListaPresentes();
    void Carrega(const TResultado& linhas);
    void Abre(TConexao* conexao, TSelecao selecao, TSql sql, const TResultado& linhas);
    void Recarrega(TSelecao selecao, TSql sql);

    TValor Le(int linha, const TCampo& campo) const;
    TValor LeDoResultado(const TResultado& linhas, int linha, int coluna, const TCampo& campo) const;
    TValores ValoresDe(int linha) const;
    void Guarda(int linha, TValores valores);
    bool EhDaTabela(const TCampo& campo) const;
    qint64 RecnoObrigatorio() const;
    bool LeDaTabela(TValores& valores) const { return LeDaTabela(valores, presentes_, {}); }
    bool LeDaTabela(TValores& valores, const std::vector<TCampo*>& lidos, const TSql& modo) const;
    void Confronta(const TValores& guardados) const;
    /// What others stored meanwhile becomes the row that this edit changes, and that a cancel goes back to.
    void Assume(TValores guardados);
    void AssumeGuardados();

    void RetomaConexao() const;
    void Escreve();
    void ReleAposIncerteza();
    void ExigeAlteravel() const;
    void IniciaEdicao(TEstadoDataset estado, TValores valores);
    void MudaEstado(TEstadoDataset estado, TMudanca mudanca);
    void Dispara(const TEvento<>& evento) const;
    void Avisa(TMudanca mudanca, TCampo* campo = nullptr);
    void Descongela();

    mutable std::vector<std::unique_ptr<TCampo>> campos_;
    /// By lower-case name, and by every spelling asked for so far.
    mutable QHash<QString, TCampo*> porNome_;
    std::vector<TCampo*> presentes_;

    TConexao* conexao_ = nullptr;
    TSelecao selecao_;
    TSql sql_;
    QString tabela_;

    /// Rows stay in the compact result until they are changed. An entry n >= 0 of `ordem_` is row n of `resultado_`;
    /// a negative one is `proprias_[~n]`.
    TResultado resultado_;
    std::vector<TValores> proprias_;
    std::vector<int> ordem_;
    int posicao_ = -1;

    TEstadoDataset estado_ = TEstadoDataset::Fechado;
    TValores emEdicao_, anteriores_;
    /// The fields that differed when the post began: what code adds on the way to the table is nobody's decision.
    std::vector<TCampo*> digitados_;
    int posicaoAntesDeIncluir_ = -1;
    bool modificado_ = false;
    bool gravando_ = false;
    bool descarregando_ = false;

    int suspensoes_ = 0;
    int congelamentos_ = 0;
    std::optional<TMudanca> mudancaAdiada_;
    std::vector<TObservador*> observadores_;
};

}  // namespace torvic
