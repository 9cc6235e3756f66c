#include "db/instalacao/conta.h"

#include <set>

namespace torvic {
namespace {

/// Host "%" covers the socket too, for any user but root, who has an account of its own there.
TSql Conta(const QString& usuario) {
    return {"?@'%'", usuario};
}

/// In a grant, "_" and "%" of a database name are wildcards.
TSql PadraoDeBanco(const QString& banco, const QString& final = {}) {
    if (!EhIdentificador(banco)) throw TErro("Nome de banco de dados incorreto.");
    return TSql::DeTextoConfiavel('`' + QString(banco).replace("_", "\\_") + final + '`');
}

}  // namespace

QString ContaDoPrograma(const QString& usuario) {
    return usuario == "root" ? "torvic.local" : usuario;
}

void ConcedeConta(TConexao& root, const TInstalacao& instalacao) {
    for (const QString& usuario : std::set{instalacao.Conta.Usuario, ContaDoPrograma(instalacao.Conta.Usuario)}) {
        const TSql conta = Conta(usuario);
        root.Executa({"grant reload on *.* to ? identified by ?", conta, TSegredo{instalacao.Conta.Senha}});
        for (const TSql& bancos : {PadraoDeBanco(instalacao.Banco), PadraoDeBanco(instalacao.BancoTmp()),
                                   PadraoDeBanco(instalacao.Banco, "\\_%"), PadraoDeBanco(BancoDeCaptura)}) {
            root.Executa({"grant all on ?.* to ?", bancos, conta});
        }
    }
}

void RetiraConta(TConexao& root, const QString& usuario) {
    root.Executa({"drop user if exists ?, ?", Conta(usuario), Conta(ContaDoPrograma(usuario))});
}

}  // namespace torvic
