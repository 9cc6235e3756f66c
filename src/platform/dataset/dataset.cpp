/*
 * Holds the rows of a query or of memory, with a current row, an order and a set of fields that
 * outlast reopening. `ordem_` maps each visible row to its source: a number from 0 up is a row of
 * `resultado_`, and a negative one is the complement of an index in `proprias_`. `Le` resolves
 * that map and puts the edit buffer first for the current row. Loading goes through `Carrega`,
 * after which observers are told before the events fire. Moves, sorts and reloads conclude an open
 * edit first, since saving may change the rows.
 */
#include "platform/dataset/dataset.h"

#include <numeric>

#include "platform/texto.h"

namespace torvic {

TValor TRegistro::operator[](const QString& campo) const {
    return (*this)[dados_->Campo(campo)];
}

TValor TRegistro::operator[](const TCampo& campo) const {
    return dados_->Le(linha_, campo);
}

TDataset::TDataset() = default;

TDataset::~TDataset() {
    // The list is emptied first, so an observer that calls `Esquece` in its answer does not
    // disturb this loop.
    for (TObservador* observador : std::exchange(observadores_, {})) observador->DadosDestruidos();
}

// The statement runs before any member changes, so a query that throws leaves the dataset with its
// former rows and state.
void TDataset::Abre(TConexao& conexao, const TSelecao& selecao) {
    const TSql sql = selecao.Sql();
    conexao.Retoma();
    Abre(&conexao, selecao, sql, conexao.Consulta(sql));
}

void TDataset::Abre(TConexao& conexao, const TSql& sql) {
    conexao.Retoma();
    Abre(&conexao, {}, sql, conexao.Consulta(sql));
}

void TDataset::AbreEmMemoria(const TResultado& linhas) {
    Abre(nullptr, {}, {}, linhas);
}

void TDataset::Abre(TConexao* conexao, TSelecao selecao, TSql sql, const TResultado& linhas) {
    conexao_ = conexao;
    selecao_ = std::move(selecao);
    sql_ = std::move(sql);
    Carrega(linhas);
    MudaEstado(TEstadoDataset::Navegando, TMudanca::Estrutura);
    Dispara(DepoisDeAbrir);
    Dispara(DepoisDeMover);
}

void TDataset::Carrega(const TResultado& linhas) {
    resultado_ = linhas;
    proprias_.clear();
    ordem_.resize(linhas.Total());
    std::iota(ordem_.begin(), ordem_.end(), 0);
    posicao_ = ordem_.empty() ? -1 : 0;

    // Fields are not removed, because handlers and settings hang on them; one without a column in
    // the new result merely stops being present.
    for (const auto& campo : campos_) campo->noResultado_ = -1;
    for (int i = 0; i < std::ssize(linhas.Colunas()); ++i) {
        const TColunaDoResultado& coluna = linhas.Colunas()[i];
        TCampo& campo = CampoOuNovo(coluna.Nome);
        // When two columns share a name, whatever their case, the first one keeps the field. A
        // calculated field is not replaced by a column.
        if (campo.noResultado_ >= 0 || campo.EhCalculado()) continue;
        campo.noResultado_ = i;
        campo.coluna_ = coluna;
        campo.secreto_ = Cofre.EhSecreta && Cofre.EhSecreta(coluna.Tabela, coluna.NomeNaTabela);
    }
    ListaPresentes();

    const TCampo* recno = AchaCampo("recno");
    // Rows in memory have no table. Otherwise the selection names it, or else the column `recno`
    // tells which table it came from.
    tabela_ = !conexao_ ? QString() : selecao_.Tabela.isEmpty() && recno ? recno->coluna_.Tabela : selecao_.Tabela;
}

void TDataset::Fecha() {
    if (!Aberto()) return;
    resultado_ = {};
    proprias_.clear();
    ordem_ = {};
    posicao_ = -1;
    MudaEstado(TEstadoDataset::Fechado, TMudanca::Estrutura);
}

void TDataset::Recarrega() {
    Recarrega(selecao_, sql_);
}

void TDataset::Recarrega(const TSelecao& selecao) {
    Recarrega(selecao, selecao.Sql());
}

// Takes both by value because the plain reload passes `selecao_` and `sql_` themselves, which are
// assigned further down.
void TDataset::Recarrega(TSelecao selecao, TSql sql) {
    if (!conexao_) return;
    ConcluiEdicao();
    RetomaConexao();
    const TResultado linhas = conexao_->Consulta(sql);
    // Read after the edit is concluded and before `Carrega` replaces the rows, so that it names
    // the row that was current at that moment.
    const qint64 recno = Recno();
    const int posicao = posicao_;
    const std::vector<TCampo*> camposAntes = Aberto() ? presentes_ : std::vector<TCampo*>();
    selecao_ = std::move(selecao);
    sql_ = std::move(sql);
    Carrega(linhas);

    // The fallback when `recno` is missing or its row is gone: from position 9 with 8 rows left,
    // the last one, 7, becomes current.
    if (!Vazio()) posicao_ = std::clamp(posicao, 0, Total() - 1);
    const int coluna = linhas.IndiceDe("recno");
    for (int i = 0; recno != 0 && coluna >= 0 && i < Total(); ++i) {
        if (linhas.Valor(i, coluna).Inteiro() != recno) continue;
        posicao_ = i;
        break;
    }
    // A closed dataset counts as having had no fields, so observers hear of a new structure when
    // fields appear.
    MudaEstado(TEstadoDataset::Navegando, camposAntes == presentes_ ? TMudanca::Linhas : TMudanca::Estrutura);
    Dispara(DepoisDeMover);
}

// Names are matched without regard to case, and each spelling used is kept as a further key so
// that the next lookup is direct. `indice_` is the field's position in `campos_`, which the row
// buffers rely on.
TCampo& TDataset::CampoOuNovo(const QString& nome) const {
    if (TCampo* campo = porNome_.value(nome)) return *campo;
    TCampo* campo = porNome_.value(nome.toLower());
    if (!campo) {
        campo = new TCampo(const_cast<TDataset&>(*this), static_cast<int>(campos_.size()), nome);
        campos_.emplace_back(campo);
        porNome_[nome.toLower()] = campo;
    }
    porNome_[nome] = campo;
    return *campo;
}

TCampo& TDataset::Campo(const QString& nome) const {
    TCampo& campo = CampoOuNovo(nome);
    // While the dataset is closed an unknown name is accepted and creates the field, so it can be
    // set up before opening.
    if (Aberto() && !campo.Presente()) throw Erro("Campo [" + nome + "] não encontrado.");
    return campo;
}

TCampo* TDataset::AchaCampo(const QString& nome) const {
    TCampo* campo = porNome_.value(nome.toLower());
    return campo && campo->Presente() ? campo : nullptr;
}

TCampo& TDataset::Acrescenta(const QString& nome, TTipoValor tipo, qint64 tamanho) {
    TCampo& campo = CampoOuNovo(nome);
    campo.proprio_ = true;
    campo.noResultado_ = -1;
    campo.coluna_ = {.Nome = nome, .Tipo = tipo, .Tamanho = tamanho};
    ListaPresentes();
    if (Aberto()) Avisa(TMudanca::Estrutura);
    return campo;
}

TCampo& TDataset::Calcula(const QString& nome, TTipoValor tipo, std::function<TValor(const TRegistro&)> calculo) {
    // Set before `Acrescenta`, whose notice may make observers read the field at once.
    CampoOuNovo(nome).calculo_ = std::move(calculo);
    return Acrescenta(nome, tipo);
}

void TDataset::ListaPresentes() {
    presentes_.clear();
    for (const auto& campo : campos_) {
        if (campo->Presente()) presentes_.push_back(campo.get());
    }
    // As an unsigned number, the -1 of a field without a column comes last.
    std::ranges::stable_sort(presentes_, {}, [](TCampo* campo) { return static_cast<unsigned>(campo->noResultado_); });
}

TValor TDataset::Le(int linha, const TCampo& campo) const {
    if (linha < 0 || linha >= Total()) return {};
    // A calculation may read other fields of the same row, which come back through here and so see
    // the values under edit.
    if (campo.calculo_) return campo.calculo_(Registro(linha)).Como(campo.Tipo());
    const bool editada = EmEdicao() && linha == posicao_;
    if (!editada && ordem_[linha] >= 0) return LeDoResultado(resultado_, ordem_[linha], campo.noResultado_, campo);
    const TValores& valores = editada ? emEdicao_ : proprias_[~ordem_[linha]];
    // Rows kept here may be older than the field; for those it is null.
    return campo.indice_ < std::ssize(valores) ? valores[campo.indice_] : TValor();
}

TValor TDataset::LeDoResultado(const TResultado& linhas, int linha, int coluna, const TCampo& campo) const {
    TValor valor = linhas.Valor(linha, coluna);
    // Opened at this single point, so values copied into a buffer from here are already open.
    if (campo.secreto_ && !valor.Vazio()) return Cofre.Abre(valor.Texto());
    return valor;
}

TDataset::TValores TDataset::ValoresDe(int linha) const {
    TValores valores(campos_.size());
    for (const TCampo* campo : presentes_) {
        // Calculated fields keep a null in their place, since `Le` does not take them from a
        // buffer.
        if (!campo->EhCalculado()) valores[campo->indice_] = Le(linha, *campo);
    }
    return valores;
}

void TDataset::Guarda(int linha, TValores valores) {
    if (ordem_[linha] >= 0) {
        // The first change to a row of the result gives it a place of its own: with two rows in
        // `proprias_` it gets ~2, that is -3, and ~-3 leads back to 2. The complement is used
        // because index 0 has no negative.
        ordem_[linha] = ~static_cast<int>(proprias_.size());
        proprias_.emplace_back();
    }
    proprias_[~ordem_[linha]] = std::move(valores);
}

qint64 TDataset::Recno() const {
    const TCampo* recno = AchaCampo("recno");
    return recno ? recno->Inteiro() : 0;
}

std::vector<qint64> TDataset::Recnos() const {
    std::vector<qint64> recnos;
    for (const TRegistro& linha : *this) recnos.push_back(linha["recno"].Inteiro());
    return recnos;
}

bool TDataset::VaiPara(int linha) {
    // Asking for the current row neither concludes the edit nor fires an event; -1 in an empty
    // dataset gives false.
    if (linha == posicao_) return linha >= 0;
    const auto recnoDe = [this](int i) {
        const TCampo* recno = AchaCampo("recno");
        return recno ? Le(i, *recno).Inteiro() : 0;
    };
    // A save may read the rows again, without the one that it took out of them or in another order.
    const qint64 destino = recnoDe(linha);
    ConcluiEdicao();
    // If `recno` 40 was in row 5 and saving took out row 2, it is found again in row 4. When it is
    // gone the search ends at -1 and the position is left alone.
    if (destino != 0 && recnoDe(linha) != destino) {
        for (linha = Total() - 1; linha >= 0 && recnoDe(linha) != destino;) --linha;
    }
    if (linha < 0 || linha >= Total()) return false;
    // Saving may already have made the wanted row current, and then there is no move to announce.
    if (linha == posicao_) return true;
    Dispara(AntesDeMover);
    posicao_ = linha;
    Avisa(TMudanca::Posicao);
    Dispara(DepoisDeMover);
    return true;
}

bool TDataset::Localiza(const QString& campo, const TValor& valor) {
    const TCampo& coluna = Campo(campo);
    const TValor procurado = valor.Como(coluna.Tipo());
    if (coluna.Tipo() != TTipoValor::Texto && coluna.Tipo() != TTipoValor::Memo) {
        return Localiza([&](const TRegistro& registro) { return registro[coluna] == procurado; });
    }
    // Both sides go through `ParaBusca`, so text is compared in its search form, while other kinds
    // must be equal once converted to the column's type.
    const QString texto = ParaBusca(procurado.Texto());
    return Localiza([&](const TRegistro& registro) { return ParaBusca(registro[coluna].Texto()) == texto; });
}

bool TDataset::Localiza(const std::function<bool(const TRegistro&)>& criterio) {
    // Comes before the walk because saving may read the rows again under the iteration.
    ConcluiEdicao();
    for (const TRegistro& registro : *this) {
        if (criterio(registro)) return VaiPara(registro.Linha());
    }
    return false;
}

void TDataset::Ordena(const QString& campo, bool decrescente) {
    ConcluiEdicao();
    if (Vazio()) return;
    const TCampo& coluna = Campo(campo);
    struct TLinhaOrdenada {
        TValor Valor;
        QString Texto;
        int Origem;
    };
    const bool porTexto = coluna.Tipo() == TTipoValor::Texto || coluna.Tipo() == TTipoValor::Memo;
    std::vector<TLinhaOrdenada> linhas;
    for (int i = 0; i < Total(); ++i) {
        const TValor valor = Le(i, coluna);
        // The search text is worked out once for each row and not at each comparison.
        linhas.push_back({valor, porTexto ? ParaBusca(valor.Texto()) : QString(), ordem_[i]});
    }
    const auto antes = [&](const auto& a, const auto& b) {
        return porTexto ? a.Texto < b.Texto : a.Valor.AntesDe(b.Valor);
    };
    // Descending order swaps the operands instead of reversing the result, so rows with equal keys
    // keep their present order both ways.
    std::ranges::stable_sort(linhas, [&](auto& a, auto& b) { return decrescente ? antes(b, a) : antes(a, b); });

    // The current row is remembered by its source, which sorting does not change, so the same row
    // stays current and no move is fired.
    const int atual = ordem_[posicao_];
    std::ranges::transform(linhas, ordem_.begin(), &TLinhaOrdenada::Origem);
    posicao_ = static_cast<int>(std::ranges::find(ordem_, atual) - ordem_.begin());
    Avisa(TMudanca::Linhas);
}

void TDataset::MudaEstado(TEstadoDataset estado, TMudanca mudanca) {
    const bool mudou = std::exchange(estado_, estado) != estado;
    modificado_ = false;
    Avisa(mudanca);
    // Fires even while events are suspended, unlike those that go through `Dispara`, but not when
    // the state stays the same.
    if (mudou) AoMudarEstado();
}

void TDataset::Dispara(const TEvento<>& evento) const {
    if (suspensoes_ == 0) evento();
}

void TDataset::Observa(TObservador* observador) {
    if (std::ranges::find(observadores_, observador) == observadores_.end()) observadores_.push_back(observador);
}

void TDataset::Esquece(TObservador* observador) {
    std::erase(observadores_, observador);
}

void TDataset::Avisa(TMudanca mudanca, TCampo* campo) {
    if (congelamentos_ > 0) {
        // One notice that covers all that may have happened.
        mudancaAdiada_ = std::min({mudanca, TMudanca::Linhas, mudancaAdiada_.value_or(TMudanca::Linhas)});
        return;
    }
    // Walks a copy and checks the real list again, because an observer may remove itself or
    // another one while it answers. One that is added meanwhile waits for the next notice.
    for (TObservador* observador : std::vector(observadores_)) {
        if (std::ranges::find(observadores_, observador) != observadores_.end())
            observador->DadosMudaram(mudanca, campo);
    }
}

void TDataset::Descongela() {
    // Only the outermost release delivers, and the pending notice is cleared first so that a new
    // freeze in an observer starts afresh.
    if (--congelamentos_ == 0 && mudancaAdiada_) Avisa(*std::exchange(mudancaAdiada_, std::nullopt));
}

bool TDataset::TemDigitacao() const {
    return std::ranges::any_of(observadores_, [](const TObservador* o) { return o && o->TemDigitacao(); });
}

void TDataset::Descarrega() {
    // An observer that hands over its text may cause another call to this method, which must not
    // start a second round.
    if (descarregando_) return;
    const QScopedValueRollback descarregando(descarregando_, true);
    for (TObservador* observador : std::vector(observadores_)) {
        if (std::ranges::find(observadores_, observador) != observadores_.end()) observador->Descarrega();
    }
}

}  // namespace torvic
