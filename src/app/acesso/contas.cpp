/*
 * Reads and writes the login accounts kept in `vendedor`, finding each by nickname. Where a
 * nickname is repeated, the password and e-mail functions all take the row with the lowest
 * `recno`, so checking and saving act on the same one. `CriaPrimeiroSupervisor` works only while
 * `PrimeiroAcesso` holds, and by saving a password it ends that state.
 */
#include "app/acesso/contas.h"

#include "common/chaves/sincronia.h"
#include "common/sessao/senha_do_usuario.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/condicoes.h"
#include "platform/sql/transacao.h"

namespace torvic {

bool PrimeiroAcesso() {
    return !Existe("vendedor", "direitosenha<>''");
}

void CriaPrimeiroSupervisor(const QString& apelido, const QString& senha) {
    TTransacao transacao(TcDb->Rede);
    // The lock must come before the test below. A second computer waits here, then finds the
    // password already saved and leaves; testing first would let both go on.
    transacao.TravaAteOFim("primeirosupervisor");
    if (!PrimeiroAcesso()) return;
    // Zero rows updated means that nobody has this nickname, so a new row is inserted instead.
    if (GravaSql({"update vendedor set tipousuario='SUPERVISOR' where apelido=?", apelido}) == 0) {
        GravaSql(
            {"insert into vendedor (tipousuario,salario,apelido,nome,empresa,sexo) "
             "values ('SUPERVISOR',1,?,?,'Empresa','M')",
             apelido, apelido});
    }
    // The inserted row has no `id_vendedor` of its own, and the rights updated below are found
    // through it, so it must be filled first.
    GravaSql("update vendedor set id_vendedor=recno where id_vendedor is null or id_vendedor=0");
    AtivaPrimeiroAcesso(apelido, true);
    GravaSql(
        {"update vensenblob set status='T' where id_vendedor in (select id_vendedor from vendedor where apelido=?)",
         apelido});
    // Within the same transaction as the rights, so nobody sees an account that has a password but
    // not yet its rights.
    GravaSenha(apelido, senha);
    transacao.Confirma();
}

bool UsuarioBloqueado(const QString& apelido) {
    return Existe("usuario", {"usuario=? and bloqueio='S'", apelido});
}

bool BarradoPorDemissao(const QString& apelido) {
    const TValor demissao =
        LeSql({"select demissao from vendedor where apelido=? order by recno limit 1", apelido}).Valor();
    return !demissao.Data().Vazia() && Existe("vendedor", SemData("demissao").E("direitosenha<>''"));
}

TConferencia ConfereUsuario(const QString& apelido, const QString& senha) {
    // `recno` is read along with the password because `ConfereERenovaSenha` receives the whole
    // row.
    const TResultado conta =
        LeSql({"select recno,direitosenha from vendedor where apelido=? order by recno limit 1", apelido});
    if (conta.Vazio()) return TConferencia::SemUsuario;
    return ConfereERenovaSenha(senha, conta.Primeira()) ? TConferencia::Confere : TConferencia::SenhaErrada;
}

void GravaSenha(const QString& apelido, const QString& senha) {
    GravaSenhaDoUsuario(
        LeSql({"select recno from vendedor where apelido=? order by recno limit 1", apelido}).Valor().Inteiro(), senha);
}

QString EmailDeRetorno(const QString& apelido) {
    return LeSql({"select emailassinatura from vendedor where apelido=? order by recno limit 1", apelido})
        .Valor()
        .Texto();
}

void GravaEmailDeRetorno(const QString& apelido, const QString& email) {
    // The order and limit confine the change to the row that `EmailDeRetorno` reads.
    GravaSql({"update vendedor set emailassinatura=? where apelido=? order by recno limit 1", email, apelido});
}

}  // namespace torvic
