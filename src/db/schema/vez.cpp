#include "db/schema/vez.h"

#include "db/conexoes.h"
#include "db/periodicas.h"
#include "platform/sql/pulso.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

/// A session of its own, since the work may lose its connection and open another.
struct TVezDeEstruturar::TSessao {
    explicit TSessao(const TParametrosConexao& parametros) : Conexao(parametros) {
        // The pulse keeps it from running out.
        Conexao.AoConectar += [this] { Conexao.Executa("set wait_timeout=8"); };
        Espera();
        Pulso.emplace(Conexao);
    }

    void Espera() {
        const auto veio = [&](int segundos) {
            return Conexao.Valor({"select get_lock(?,?)", Conexao.Parametros.Banco + ".estrutura", segundos})
                       .Inteiro() == 1;
        };
        if (veio(0)) return;
        if (EmVezPeriodica()) throw TErro("Outra cópia do programa está preparando as tabelas.");
        TTrabalhoLongo trabalho("Outra cópia do programa está preparando as tabelas");
        trabalho.Etapa("Outra cópia do programa está preparando as tabelas. Aguarde...");
        while (!veio(1)) TTrabalhoLongo::Respira();
    }

    TConexao Conexao;
    std::optional<TPulso> Pulso;
};

TVezDeEstruturar::TVezDeEstruturar(const TConexao& conexao) {
    static std::vector<std::weak_ptr<TSessao>> emCurso;
    const bool daRede = &conexao == &TcDb->Rede || &conexao == &TcDb->RedeTmp;
    const TParametrosConexao& parametros = (daRede ? TcDb->Rede : TcDb->Local).Parametros;
    std::erase_if(emCurso, [](const auto& sessao) { return sessao.expired(); });
    for (const auto& sessao : emCurso) {
        if (sessao.lock()->Conexao.Parametros == parametros) sessao_ = sessao.lock();
    }
    if (sessao_) return;
    try {
        sessao_ = std::make_shared<TSessao>(parametros);
        emCurso.push_back(sessao_);
    } catch (const TErroSql& erro) {
        // With the server away, the work itself finds out, and asks the user.
        if (erro.Falha() != TFalhaSql::Conexao) throw;
    }
}

}  // namespace torvic
