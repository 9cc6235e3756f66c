#include "platform/sql/transacao.h"

#include <mysqld_error.h>

namespace torvic {
namespace {

thread_local int abertas = 0;

TSql Ponto(int nivel) {
    return Identificador("ponto" + QString::number(nivel));
}

}  // namespace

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
        if (!conexao_.transacaoPerdida_) {
            conexao_.Executa(nivel_ == 0 ? TSql("rollback") : TSql{"rollback to ?", Ponto(nivel_)});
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
    conexao_.Executa("commit");
    const auto acoes = std::exchange(conexao_.aoConfirmar_, {});
    Encerra();
    for (const auto& acao : acoes) acao();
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
    if (conexao.Valor({"select get_lock(?, ?)", nome_, segundos}).Inteiro() != 1) {
        throw TErroSql(ER_LOCK_WAIT_TIMEOUT, "Outra estação está usando [" + nome + "]. Tente novamente.");
    }
}

TTrava::~TTrava() {
    try {
        if (conexao_.Conectada()) conexao_.Executa({"do release_lock(?)", nome_});
    } catch (const TErroSql&) {
        // A lock ends with its session.
        conexao_.Desconecta();
    }
}

}  // namespace torvic
