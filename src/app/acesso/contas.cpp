#include "app/acesso/contas.h"

#include "common/chaves/sincronia.h"
#include "common/servicos/servicos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/sql/transacao.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {

// These ask the connection itself, so that a query that fails throws and is never taken for "no such row".

bool PrimeiroAcesso() {
    return !Existe("vendedor", "direitosenha<>''");
}

void CriaPrimeiroSupervisor(const QString& apelido, const QString& senha) {
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim("primeirosupervisor");
    if (!PrimeiroAcesso()) return;
    if (GravaSql({"update vendedor set tipousuario='SUPERVISOR' where apelido=?", apelido}) == 0) {
        GravaSql(
            {"insert into vendedor (tipousuario,salario,apelido,nome,empresa,sexo) "
             "values ('SUPERVISOR',1,?,?,'Empresa','M')",
             apelido, apelido});
    }
    GravaSql("update vendedor set id_vendedor=recno where id_vendedor is null or id_vendedor=0");
    AtivaPrimeiroAcesso(apelido, true);
    GravaSql(
        {"update vensenblob set status='T' where id_vendedor in (select id_vendedor from vendedor where apelido=?)",
         apelido});
    GravaSenha(apelido, senha);
    transacao.Confirma();
}

bool UsuarioBloqueado(const QString& apelido) {
    return Existe("usuario", {"usuario=? and bloqueio='S'", apelido});
}

TConferencia ConfereUsuario(const QString& apelido, const QString& senha) {
    const TResultado conta =
        LeSql({"select direitosenha from vendedor where apelido=? order by recno limit 1", apelido});
    if (conta.Vazio()) return TConferencia::SemUsuario;
    return ConfereSenha(senha, conta.Valor().Texto()) ? TConferencia::Confere : TConferencia::SenhaErrada;
}

bool SenhaMestra(const QString& senha) {
    return !senha.isEmpty() && Iguais(senha, Servico("acesso/senhamestra"));
}

void GravaSenha(const QString& apelido, const QString& senha) {
    GravaSql({"update vendedor set direitosenha=? where apelido=? order by recno limit 1",
              TSegredo{CodificaSenha(senha)}, apelido});
}

}  // namespace torvic
