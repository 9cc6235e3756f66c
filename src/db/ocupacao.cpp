/*
 * Tells a waiting user who holds a lock and what that person is doing. `IdentificaSessao` makes a
 * session hold a lock named after its user, and `Dono` looks for the `vendedor` row whose lock
 * belongs to the blocking session. `OcupacaoDaTrava` joins that name to the phrase that `Afazer`
 * picks.
 */
#include "db/ocupacao.h"

#include "core/estado/variaveis.h"
#include "db/conexoes.h"

namespace torvic {
namespace {

/// By how the lock's name begins.
constexpr std::pair<const char*, const char*> Afazeres[] = {
    {"titulos", "gravando títulos"},
    {"id_", "gravando um cadastro"},
    {"codigoparticipante", "gravando um cadastro"},
    {"agenda", "gravando um cadastro, uma atividade ou um recado"},
    {"ponto", "gravando o ponto"},
    {"envelope", "gerando envelopes"},
    {"maquinarede", "registrando a sua máquina"},
    {"primeirosupervisor", "criando o primeiro supervisor"},
    {"backup", "fazendo ou restaurando um backup"},
    {"cf", "gravando configurações"},
    {"vensenblob", "gravando direitos de usuários"},
};

// The first prefix that fits wins, so a longer one must stand before a shorter one that it begins
// with.
QString Afazer(const QString& trava) {
    for (const auto& [inicio, afazer] : Afazeres) {
        if (trava.startsWith(inicio, Qt::CaseInsensitive)) return afazer;
    }
    return "gravando os mesmos dados";
}

// MySQL's lock names are shared by the whole server; the database's name keeps equal ids in two
// databases apart.
QString PrefixoDoUsuario(const TConexao& conexao) {
    return conexao.Parametros.Banco.toLower() + ".usuario.";
}

QString Dono(TConexao& conexao, qint64 sessao) {
    const TResultado usuario =
        conexao.Consulta({"select apelido from vendedor where is_used_lock(concat(?,id_vendedor))=? limit 1",
                          PrefixoDoUsuario(conexao), sessao});
    if (!usuario.Vazio()) return usuario.Valor().Texto();
    // The host comes with its port: "micro7:50312" is cut to "micro7", and a text without a colon
    // to nothing.
    const QString endereco = conexao.Valor({"select host from information_schema.processlist where id=?", sessao})
                                 .Texto()
                                 .section(':', 0, -2);
    return endereco.isEmpty() ? "Outra estação" : "Outra estação (" + endereco + ")";
}

}  // namespace

void IdentificaSessao() {
    // Remembers the last name, so that a change of user gives up the former user's lock.
    static QString marca;
    TConexao& rede = TcDb->Rede;
    if (Variaveis.IdUsuario.isEmpty()) return;
    const QString anterior = std::exchange(marca, PrefixoDoUsuario(rede) + Variaveis.IdUsuario);
    // The same user may be at two computers; the first is named.
    rede.Consulta({"select release_lock(?), get_lock(?, 0)", anterior, marca});
}

QString OcupacaoDaTrava(TConexao& conexao, const QString& nome, qint64 sessao) {
    QString dono = "Outra estação";
    try {
        dono = Dono(conexao, sessao);
    } catch (const TErroSql&) {
        // The lock is what matters to the caller.
    }
    return dono + " está " + Afazer(nome);
}

}  // namespace torvic
