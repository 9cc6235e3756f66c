/*
 * Brings a seeded database and the global Variaveis to the state of a logged-in supervisor,
 * without going through a login screen. EntraComoAna first writes the company and user rows, then
 * the session variables, and only then loads rights, settings and visible companies from them. The
 * other functions change single rights or switches afterwards.
 */
#include "support/usuario.h"

#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/chaves/sincronia.h"
#include "common/sessao/carga.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/system/segredo.h"

namespace torvic {

void EntraComoAna() {
    // Encoded once per process and reused by the later calls.
    static const QString senha = CodificaSenha(SenhaDeAna);
    TConexao& rede = TcDb->Rede;
    rede.Executa("update empresa set descricao='MATRIZ'");
    for (const char* tabela : {"vendedor", "cliente", "fornec", "estoque"})
        rede.Executa({"update ? set empresa='MATRIZ' where empresa='Empresa'", Identificador(tabela)});
    rede.Executa(
        {"insert into vendedor set id_vendedor=?,empresa='MATRIZ',apelido='ANA',nome='ANA SOUZA',sexo='F',"
         "tipo='VENDEDOR',tipousuario='SUPERVISOR',direitosenha=?",
         IdDeAna, senha});
    TcDb->Local.Executa({"update ? set empresalocal='MATRIZ'", Identificador(Variaveis.NomeConfigGrl())});

    Variaveis.UsuarioAtivo = "ANA";
    Variaveis.IdUsuario = QString::number(IdDeAna);
    Variaveis.NomeCompletoUsuario = "ANA SOUZA";
    Variaveis.SexoUsuario = "F";
    Variaveis.TipoUsuarioAtivo = "SUPERVISOR";

    AtivaPrimeiroAcesso("ANA", true);
    CarregaDireitos(IdDeAna);
    CarregaConfiguracoes();
    MontaEmpresasVisiveis();
}

void GravaDireito(int idVendedor, const QString& chave, bool concedido) {
    ConfereChave(SenhaBase(), chave);
    const TSql gravacao{"update vensenblob set status=? where id_vendedor=? and nome=?", concedido ? "T" : "F",
                        idVendedor, chave};
    // No row changed means the user may lack a row for this right, so the user's rights are
    // updated and the same statement runs again.
    if (GravaSql(gravacao) > 0) return;
    AtualizaDireitosUsuario(idVendedor);
    GravaSql(gravacao);
}

void DefineDireito(const QString& chave, bool concedido) {
    GravaDireito(IdDeAna, chave, concedido);
    // Must follow the write, or the running program would keep the old right.
    CarregaDireitos(IdDeAna);
}

void DefineInterruptor(const QString& nome, bool ligado) {
    // The name alone decides: a switch found in ConfigBaseLocal is written for the workstation,
    // and another one through GravaConfigAtiva.
    ConfigBaseLocal().Busca(nome) ? GravaConfigLocal(nome, ligado) : GravaConfigAtiva(nome, ligado);
}

}  // namespace torvic
