// The part of TDataset that changes rows.

#include "platform/dataset/dataset.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Outside a transaction a statement is one by itself, and its failure is reported as an undone transaction's is.
auto Altera(TConexao& conexao, const TSql& sql) {
    try {
        return conexao.Executa(sql);
    } catch (const TErroSql& erro) {
        if (!conexao.EmTransacao()) conexao.AoDesfazer(erro);
        throw;
    }
}

/// Reads again what a write has left. The write has ended, so neither a failure nor a user who gives up the wait may
/// end the rest.
bool Rele(const std::function<bool()>& leitura) {
    try {
        return leitura();
    } catch (const TErro&) {
    } catch (const TAborto&) {
    }
    return false;
}

/// Another workstation changed the same field.
struct TConflitoDeEdicao : TErro {
    TConflitoDeEdicao(const QString& texto, std::vector<TValor> guardados)
        : TErro(Erro(texto)), Guardados(std::move(guardados)) {}

    // Indexed by field. With a connection only the fields of digitados_ were read into it, so
    // Escreve then reads the whole row again instead of using it.
    std::vector<TValor> Guardados;
};

bool Iguala(const TValor& a, const TValor& b) {
    return a == b || (a.Vazio() && b.Vazio());
}

/// What was stored elsewhere, when it is short and fit to be shown.
QString ParaOConflito(const TCampo& campo, const TValor& guardado) {
    constexpr int Maximo = 60;
    const QString texto = campo.Secreto() || campo.Tipo() == TTipoValor::Blob ? QString() : guardado.Texto().trimmed();
    return texto.isEmpty() || texto.size() > Maximo || texto.contains('\n') ? QString() : " para [" + texto + ']';
}

}  // namespace

void TDataset::ExigeAlteravel() const {
    if (!Aberto()) throw TErro("A tabela não está aberta.");
    if (SomenteLeitura) throw TErro("Estes dados são somente para consulta.");
}

void TDataset::IniciaEdicao(TEstadoDataset estado, TValores valores) {
    anteriores_ = valores;
    emEdicao_ = std::move(valores);
    digitados_.clear();
    MudaEstado(estado, estado == TEstadoDataset::Incluindo ? TMudanca::Linhas : TMudanca::Estado);
}

void TDataset::Inclui() {
    ExigeAlteravel();
    ConcluiEdicao();
    Dispara(AntesDeIncluir);
    // Total() is read before the row is added: with three rows and the cursor on 1, 1 is
    // remembered and posicao_ becomes 3, the index of the new row.
    posicaoAntesDeIncluir_ = std::exchange(posicao_, Total());
    ordem_.push_back(0);
    // The 0 just pushed is a placeholder that would mean row 0 of resultado_. Cancela pops the
    // last entry of ordem_ and of proprias_, so the new row must be the last of both.
    Guarda(posicao_, {});
    try {
        IniciaEdicao(TEstadoDataset::Incluindo, TValores(campos_.size()));
        Dispara(DepoisDeIncluir);
    } catch (...) {
        const auto semEventos = SuspendeEventos();
        Cancela();
        throw;
    }
    // Cleared after the handlers have set their defaults, so that ConcluiEdicao cancels an
    // untouched insert instead of posting it.
    modificado_ = false;
    Dispara(DepoisDeMover);
}

void TDataset::Edita() {
    if (EmEdicao()) return;
    if (Vazio()) return Inclui();
    ExigeAlteravel();
    Dispara(AntesDeEditar);
    if (EmEdicao() || Vazio()) return;
    IniciaEdicao(TEstadoDataset::Editando, ValoresDe(posicao_));
    Dispara(DepoisDeEditar);
}

void TDataset::RetomaConexao() const {
    if (conexao_) conexao_->Retoma();
}

void TDataset::Escreve() {
    const TValores antesDeGravar = emEdicao_;
    try {
        Gravador ? Gravador() : GravaNaTabela();
    } catch (const TConflitoDeEdicao& conflito) {
        emEdicao_ = antesDeGravar;
        conexao_ ? AssumeGuardados() : Assume(conflito.Guardados);
        Avisa(TMudanca::Estado);
        throw;
    } catch (...) {
        // A writer's transaction was undone, and with it any record number that it gave the row.
        if (EmEdicao()) emEdicao_ = antesDeGravar;
        Avisa(TMudanca::Estado);
        throw;
    }
}

void TDataset::ReleAposIncerteza() {
    // The doubt about the write is what the user must hear of.
    Rele([this] {
        // The edit ends first, because Recarrega posts one that is open and would send the
        // doubtful write again. Rele swallows a TErro here, so the caller's rethrow still carries
        // the doubt.
        Cancela();
        Recarregador ? Recarregador() : Recarrega();
        return true;
    });
}

void TDataset::Grava() {
    if (gravando_) return;
    Descarrega();
    if (!EmEdicao()) return;
    {
        const QScopedValueRollback gravando(gravando_, true);
        RetomaConexao();
        // Taken before AntesDeGravar, so a value that only a handler assigns takes no part in the
        // conflict check.
        digitados_ = Alterados();
        Dispara(AntesDeGravar);
    }
    if (!EmEdicao()) return;
    try {
        const QScopedValueRollback gravando(gravando_, true);
        Escreve();
    } catch (const TGravacaoIncerta&) {
        ReleAposIncerteza();
        throw;
    }
    if (!EmEdicao()) return;
    // Starts from the assigned values, because LeDaTabela overwrites the table's fields only, and
    // leaves them alone when it finds no row. It runs while the edit is still open, so that
    // Recno() finds the number given to a new row.
    TValores valores = emEdicao_;
    // The row is stored, so the edit must end: failing this, it shows what was assigned.
    Rele([&] { return LeDaTabela(valores); });
    Guarda(posicao_, std::move(valores));
    MudaEstado(TEstadoDataset::Navegando, TMudanca::Estado);
    Dispara(DepoisDeGravar);
}

// Dropping an edit needs no copying back, since the values assigned were kept in emEdicao_, apart
// from the held row. An insert loses its row, and the cursor returns to where it was, or to -1 if
// there were no rows.
void TDataset::Cancela() {
    if (!EmEdicao()) return;
    Dispara(AntesDeCancelar);
    const bool incluia = Incluindo();
    if (incluia) {
        ordem_.pop_back();
        proprias_.pop_back();
        posicao_ = posicaoAntesDeIncluir_;
    }
    MudaEstado(TEstadoDataset::Navegando, incluia ? TMudanca::Linhas : TMudanca::Estado);
    Dispara(DepoisDeCancelar);
    if (incluia) Dispara(DepoisDeMover);
}

// Typed text is handed over before modificado_ is looked at, else an edit with only pending text
// would be cancelled. The throw refuses an insert or a move from within a post.
void TDataset::ConcluiEdicao() {
    if (gravando_) throw TErro("O registro está sendo gravado.");
    Descarrega();
    modificado_ ? Grava() : Cancela();
}

void TDataset::Exclui() {
    if (Incluindo()) return Cancela();
    ExigeAlteravel();
    if (Vazio()) return;
    RetomaConexao();
    Dispara(AntesDeExcluir);
    try {
        Excluidor ? Excluidor() : ExcluiDaTabela();
    } catch (const TGravacaoIncerta&) {
        ReleAposIncerteza();
        throw;
    }
    // Reached only when the delete did not throw. An own row stays in proprias_ unused, so the
    // other negative entries of ordem_ keep their meaning.
    ordem_.erase(ordem_.begin() + posicao_);
    // Deleting the last of three rows moves the cursor from 2 to 1; deleting the only row gives
    // -1.
    posicao_ = std::min(posicao_, Total() - 1);
    MudaEstado(TEstadoDataset::Navegando, TMudanca::Linhas);
    Dispara(DepoisDeExcluir);
    Dispara(DepoisDeMover);
}

bool TDataset::EhDaTabela(const TCampo& campo) const {
    if (campo.noResultado_ < 0) return false;
    // The server names a table without its database.
    return Iguais(campo.coluna_.Tabela, tabela_.section('.', -1));
}

std::vector<TCampo*> TDataset::Alterados() const {
    std::vector<TCampo*> alterados;
    for (TCampo* campo : presentes_) {
        if ((!conexao_ || EhDaTabela(*campo)) && !campo->EhCalculado() && campo->Alterado()) alterados.push_back(campo);
    }
    return alterados;
}

qint64 TDataset::RecnoObrigatorio() const {
    const TCampo* recno = AchaCampo("recno");
    if (!recno || tabela_.isEmpty()) throw TErro("Esta consulta não pode ser alterada.");
    // The value from before the edit, so that assigning `recno` does not redirect the update or
    // delete to another row.
    return recno->ValorAnterior().Inteiro();
}

void TDataset::GravaNaTabela() {
    if (!conexao_) return;
    const qint64 recno = RecnoObrigatorio();
    ExigeSemConflito();
    std::vector<TSql> colunas, valores, atribuicoes;
    for (const TCampo* campo : presentes_) {
        // A new row keeps an empty text that was assigned, which a query may tell from null.
        if (!EhDaTabela(*campo) || (Incluindo() ? campo->Nulo() : !campo->Alterado())) continue;
        colunas.push_back(Identificador(campo->coluna_.NomeNaTabela));
        valores.push_back(campo->ValorSql());
        atribuicoes.push_back({"?=?", colunas.back(), valores.back()});
    }
    if (Incluindo()) {
        Altera(*conexao_, {"insert into ? (?) values (?)", Identificador(tabela_), TSql::Junta(colunas, ","),
                           TSql::Junta(valores, ",")});
        emEdicao_[Campo("recno").indice_] = conexao_->UltimoId();
    } else if (!atribuicoes.empty() &&
               Altera(*conexao_, {"update ? set ? where recno=?", Identificador(tabela_), atribuicoes, recno}) == 0) {
        // An update that touches no row is taken to mean that the row is gone. With no column
        // changed, no statement is sent and this is not reached.
        throw TErro("O registro não existe mais: foi excluído em outra estação.");
    }
}

void TDataset::ExcluiDaTabela() {
    if (conexao_) Altera(*conexao_, {"delete from ? where recno=?", Identificador(tabela_), RecnoObrigatorio()});
}

void TDataset::ExigeSemConflito() const {
    if (!conexao_ || estado_ != TEstadoDataset::Editando || digitados_.empty()) return;
    TValores guardados;
    // In a transaction the read asks for a lock on the row, so that nobody stores between this
    // check and the update. A row that is gone counts as no conflict here; the update then finds
    // it missing.
    if (LeDaTabela(guardados, digitados_, conexao_->EmTransacao() ? TSql("for update") : TSql())) Confronta(guardados);
}

void TDataset::ExigeSemConflito(const TLinha& guardada) const {
    TValores guardados = anteriores_;
    for (const TCampo* campo : presentes_) {
        if (!campo->EhCalculado() && guardada.Tem(campo->Nome())) guardados[campo->indice_] = guardada[campo->Nome()];
    }
    Confronta(guardados);
}

// A field conflicts only when the stored value differs from both the earlier and the assigned one.
// With A before and B assigned, a stored A or B passes and a stored C throws. digitados_ must have
// been filled by Grava or PoeEmDia.
void TDataset::Confronta(const TValores& guardados) const {
    // Posting again replaces them all, so all are named.
    QString mudados;
    for (const TCampo* campo : digitados_) {
        const TValor& guardado = guardados[campo->indice_];
        if (Iguala(guardado, campo->ValorAnterior()) || Iguala(guardado, campo->Valor())) continue;
        const QString nome = '[' + campo->Titulo() + ']';
        mudados += mudados.isEmpty() ? nome + " foi alterado em outra estação" : ", e também " + nome;
        mudados += ParaOConflito(*campo, guardado);
    }
    if (mudados.isEmpty()) return;
    throw TConflitoDeEdicao(mudados + ". Nada foi gravado: confira, e grave de novo para que fique o que você digitou.",
                            guardados);
}

// Fields in digitados_ keep their assigned value; the table's others take the stored one. As
// anteriores_ becomes what is stored, C in place of A, posting B again passes Confronta unless
// somebody stores yet another value.
void TDataset::Assume(TValores guardados) {
    for (const TCampo* campo : presentes_) {
        if ((!conexao_ || EhDaTabela(*campo)) && std::ranges::find(digitados_, campo) == digitados_.end())
            emEdicao_[campo->indice_] = guardados[campo->indice_];
    }
    anteriores_ = guardados;
    Guarda(posicao_, std::move(guardados));
}

void TDataset::AssumeGuardados() {
    TValores guardados = anteriores_;
    // The conflict is what the user must hear of, and the next post finds it again.
    if (Rele([&] { return LeDaTabela(guardados); })) Assume(std::move(guardados));
}

void TDataset::PoeEmDia() {
    if (!EmEdicao()) return;
    RetomaConexao();
    digitados_ = Alterados();
    const auto assume = [this] {
        AssumeGuardados();
        Avisa(TMudanca::Estado);
    };
    try {
        // Only a conflict is caught, and the stored values are taken in either way. Any other
        // error passes on before they are.
        ExigeSemConflito();
    } catch (const TConflitoDeEdicao&) {
        assume();
        throw;
    }
    assume();
}

void TDataset::DaPorGravado(const TCampo& campo) {
    if (!EmEdicao()) return;
    TValores guardados = anteriores_;
    // Goes into both anteriores_ and the held row: the field no longer counts as changed, and a
    // later cancel keeps it.
    guardados[campo.indice_] = emEdicao_[campo.indice_];
    anteriores_ = guardados;
    Guarda(posicao_, std::move(guardados));
}

// `valores` is touched only once a row was found, and then only at the fields read; callers rely
// on this to keep what they had.
bool TDataset::LeDaTabela(TValores& valores, const std::vector<TCampo*>& lidos, const TSql& modo) const {
    const qint64 recno = Recno();
    if (!conexao_ || tabela_.isEmpty() || recno == 0) return false;
    std::vector<const TCampo*> campos;
    QStringList colunas;
    for (const TCampo* campo : lidos) {
        if (!EhDaTabela(*campo)) continue;
        campos.push_back(campo);
        colunas << campo->coluna_.NomeNaTabela;
    }
    if (campos.empty()) return false;
    const TResultado linha = conexao_->Consulta(
        {"select ? from ? where recno=? ?", Identificadores(colunas), Identificador(tabela_), recno, modo});
    if (linha.Vazio()) return false;
    valores.resize(campos_.size());
    for (int i = 0; i < std::ssize(campos); ++i) valores[campos[i]->indice_] = LeDoResultado(linha, 0, i, *campos[i]);
    return true;
}

bool TDataset::ReleRegistro() {
    Cancela();
    RetomaConexao();
    TValores valores = ValoresDe(posicao_);
    if (!LeDaTabela(valores)) return false;
    Guarda(posicao_, std::move(valores));
    Avisa(TMudanca::Estado);
    return true;
}

}  // namespace torvic
