#include "platform/sql/transacao.h"

#include <mysqld_error.h>

#include "platform/sql/ocupacao.h"

namespace torvic {
namespace {

thread_local int abertas = 0;
/// The locks that this thread holds, by the object that stands for each.
thread_local std::map<const TTrava*, QString> presas;

TSql Ponto(int nivel) {
    return Identificador("ponto" + QString::number(nivel));
}

/// Ends the transaction and frees its locks in one statement: a workstation lost between two would leave the firm
/// locked out until its session ends.
void Termina(TConexao& conexao, const TSql& comando, const std::vector<std::shared_ptr<TTrava>>& travas) {
    std::vector<TSql> solturas;
    for (const auto& trava : travas) solturas.push_back({"release_lock(?)", presas.at(trava.get())});
    conexao.Executa(solturas.empty() ? comando : TSql{"begin not atomic ?; do ?; end", comando, solturas});
    for (const auto& trava : travas) presas.erase(trava.get());
}

}  // namespace

QString (*Ocupacao)(TConexao&, const QString&, qint64) = nullptr;

TTransacao::TTransacao(TConexao& conexao)
    : conexao_(conexao), nivel_(conexao.nivel_), acoesAnteriores_(conexao.aoConfirmar_.size()) {
    if (nivel_ == 0) conexao.Retoma();
    conexao.Executa(nivel_ == 0 ? TSql("begin") : TSql{"savepoint ?", Ponto(nivel_)});
    ++conexao.nivel_;
    ++abertas;
}

TTransacao::~TTransacao() {
    if (!aberta_) return;
    const auto falhas = nivel_ == 0 ? conexao_.falhas_ : decltype(conexao_.falhas_)();
    try {
        if (nivel_ == 0) {
            // Whatever the server has undone by itself, the locks are still to be freed.
            conexao_.transacaoPerdida_ = false;
            Termina(conexao_, "rollback", conexao_.travas_);
        } else if (!conexao_.transacaoPerdida_) {
            conexao_.Executa({"rollback to ?", Ponto(nivel_)});
        }
    } catch (const TErroSql&) {
        // The server undoes the work of a session that ends.
        conexao_.Desconecta();
    }
    conexao_.aoConfirmar_.resize(acoesAnteriores_);
    Encerra();
    try {
        for (const auto& falha : falhas) conexao_.AoDesfazer(falha.Erro);
    } catch (...) {
        // The failure itself is on its way to the caller.
    }
}

void TTransacao::Confirma() {
    if (!aberta_) return;
    if (nivel_ > 0) {
        conexao_.Conecta();
        return Encerra();
    }
    Termina(conexao_, "commit", conexao_.travas_);
    TConexao::Consuma();
    const auto acoes = std::exchange(conexao_.aoConfirmar_, {});
    Encerra();
    for (const auto& acao : acoes) {
        try {
            acao();
        } catch (const TAborto&) {
            // Long work was given up in it. To the caller it would look as if nothing had been stored.
        }
    }
}

void TTransacao::TravaAteOFim(const QString& nome, int segundos) {
    conexao_.travas_.push_back(std::make_shared<TTrava>(conexao_, nome, segundos));
}

void TTransacao::DepoisDeConfirmar(TConexao& conexao, std::function<void()> acao) {
    if (!conexao.EmTransacao()) return acao();
    conexao.aoConfirmar_.push_back(std::move(acao));
}

bool TTransacao::AlgumaAberta() {
    return abertas > 0;
}

void TTransacao::Encerra() noexcept {
    aberta_ = false;
    --abertas;
    conexao_.nivel_ = nivel_;
    if (nivel_ > 0) return;
    conexao_.transacaoPerdida_ = false;
    conexao_.falhas_.clear();
    conexao_.travas_.clear();
}

TTrava::TTrava(TConexao& conexao, const QString& nome, int segundos)
    : conexao_(conexao), nome_((conexao.Parametros.Banco + '.' + nome).toLower()) {
    if (conexao.Valor({"select get_lock(?, ?)", nome_, segundos}).Inteiro() == 1) {
        presas[this] = nome_;
        return;
    }
    const qint64 dono = conexao.Valor({"select is_used_lock(?)", nome_}).Inteiro();
    const QString ocupacao = Ocupacao ? Ocupacao(conexao, nome, dono) : "Outra estação está gravando os mesmos dados";
    throw TErroSql(ER_LOCK_WAIT_TIMEOUT, ocupacao + ". Tente novamente em alguns instantes.");
}

TTrava::~TTrava() {
    if (presas.erase(this) == 0) return;
    try {
        if (conexao_.Conectada()) conexao_.Executa({"do release_lock(?)", nome_});
    } catch (const TErroSql&) {
        // A lock ends with its session.
        conexao_.Desconecta();
    }
}

}  // namespace torvic
