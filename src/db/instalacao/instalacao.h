#pragma once

#include <QString>

#include "core/estado/variaveis.h"

/// The small files of the program folder that say where the data lives and how it is reached.
namespace torvic {

inline constexpr int PortaPadrao = 3306;

/// The database of this computer's server into which packages and other folders' tables are read.
inline constexpr char BancoDeCaptura[] = "captura";

/// The line of `torvic.ini`.
struct TLocalizacao {
    TTipoEstacao Tipo = TTipoEstacao::Unico;
    /// The firm's server, as "host" or "host:port". On the server itself only the port counts: the one it listens on.
    QString Endereco = {};

    static TLocalizacao DaLinha(const QString& linha);
    QString Linha() const;

    QString Host() const;
    /// Throws `TErro` for one that is no port number.
    int Porta() const;
};

/// The account of `torsql.ini`.
struct TContaBanco {
    QString Usuario = "root";
    QString Senha = {};

    bool operator==(const TContaBanco&) const = default;
};

struct TInstalacao {
    TLocalizacao Localizacao = {};
    TContaBanco Conta = {};
    /// The key "nome" of the section "banco" of `banco.ini`, a file that need not exist.
    QString Banco = "torvic";

    QString BancoTmp() const { return Banco + "tmp"; }
    bool GuardaOsDados() const { return Localizacao.Tipo != TTipoEstacao::Estacao; }
    /// Whether this computer's server has an account besides root on the socket.
    bool TemContaPropria() const { return GuardaOsDados() && !Conta.Senha.isEmpty(); }
    /// The port that this computer's server opens to the network; 0, for none, unless it is the firm's server and has
    /// an account with a password.
    int PortaAberta() const;
};

/// Missing files give the defaults. Throws `TErro` for a database name that cannot be one.
TInstalacao LerInstalacao();

bool ExisteLocalizacao();
TLocalizacao LerIP();
void GravaLocalizacao(const TLocalizacao& localizacao);

TContaBanco LerSenha();
/// Only this user can read the file.
void GravaSenha(const TContaBanco& conta);

/// The engine of new tables, from `enquil.ini`, which is written when missing.
QString LerMotorTabela();

}  // namespace torvic
