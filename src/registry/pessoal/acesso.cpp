/*
 * Grants, denies and copies users' rights without letting the last person who can manage them
 * disappear. The three public changes hand their writing to `Altera` as a function; it checks the
 * caller's right, opens the transaction, compares the administrators before and after, logs and
 * commits. `ExigeQueResteAcesso` does the same kind of check for changes to the person's own row,
 * inside the caller's transaction.
 */
#include "registry/pessoal/acesso.h"

#include "common/chaves/direitos.h"
#include "common/chaves/sincronia.h"
#include "common/sessao/listas.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TSql Administradores = ComDireito("utilitariodireitos");

const TSql Supervisores = "tipousuario='SUPERVISOR'";

/// Whether somebody who can log in meets the condition, from today on and on every day. People only go missing on the
/// first day of an absence.
bool HaUsuario(const TSql& condicao) {
    // Looks for a day on which nobody qualifies; no such day means true. Only today and the starts
    // of later absences need testing. If A is away from the 1st to the 10th and B, the only other
    // one, from the 5th, the 5th finds nobody and the answer is false.
    return LeSql({"select 1 from (select curdate() dia union select ostrelainiciodesativar from vendedor where "
                  "ostrelainiciodesativar>curdate()) dias where not exists (select 1 from vendedor where ? and ?) "
                  "limit 1",
                  PodemEntrar("dias.dia"), condicao})
        .Vazio();
}

void ExigeAdministrador() {
    if (!HaUsuario(Administradores))
        throw TErro("Ninguém mais poderia alterar direitos. Dê antes esse direito a outro usuário !!!");
}

void Altera(int idVendedor, const QString& descricao, const std::function<void()>& alteracao) {
    if (!AdministraUsuarios()) throw TErro("Você não tem direito de alterar direitos !!!");
    TTransacao transacao(TcDb->Rede);
    // Comes before the first read. Otherwise two changes at the same time could each rely on the
    // administrator whom the other one removes.
    transacao.TravaAteOFim("id_vendedor");
    const TResultado usuario = LeSql({"select apelido from vendedor where id_vendedor=?", idVendedor});
    if (usuario.Vazio()) throw TErro("O usuário não existe mais.");

    // The check applies only if there was an administrator before. Where there was none already, a
    // change is not refused for failing to provide one. A refusal leaves before `Confirma`.
    const bool havia = HaUsuario(Administradores);
    alteracao();
    if (havia) ExigeAdministrador();
    GravaLog("Direitos", "Usuário [" + usuario.Valor().Texto() + "]: " + descricao);
    transacao.Confirma();
}

void Marca(int idVendedor, TSql quais, bool concedidos) {
    // An update touches only rows that exist, so the user's list of rights is brought up to date
    // first; a right without a row would be skipped.
    if (DireitosDesatualizados(idVendedor)) AtualizaDireitosUsuario(idVendedor);
    // An empty `quais` leaves only the condition on the user, which is how `AlteraTodosOsDireitos`
    // reaches all the rows.
    GravaSql(
        {"update vensenblob set status=? where ?", concedidos ? "T" : "F", quais.E({"id_vendedor=?", idVendedor})});
}

}  // namespace

bool AdministraUsuarios() {
    return TemDireito("utilitariodireitos");
}

bool EhAdministrador(const TValor& idVendedor) {
    return Existe("vendedor", {"id_vendedor=? and (? or ?)", idVendedor, Supervisores, Administradores});
}

void AlteraDireitos(int idVendedor, const QStringList& chaves, bool concedidos) {
    Altera(idVendedor, (concedidos ? "concedido " : "negado ") + chaves.join(", "), [&] {
        Marca(idVendedor, {"nome in (?)", chaves}, concedidos);
    });
}

void AlteraTodosOsDireitos(int idVendedor, bool concedidos) {
    Altera(idVendedor, concedidos ? "todos concedidos" : "todos negados", [&] { Marca(idVendedor, {}, concedidos); });
}

void CopiaDireitos(int origem, int destino) {
    // Copying onto oneself would delete the very rows that the insert is to read.
    if (origem == destino) return;
    const QString modelo = LeSql({"select apelido from vendedor where id_vendedor=?", origem}).Valor().Texto();
    Altera(destino, "copiados de [" + modelo + "]", [&] {
        // One list serves both the insert and the select, so the columns cannot get out of step.
        const TSql colunas = "principal,secundario,terciario,quaternario,mobile,nome,status";
        GravaSql({"delete from vensenblob where id_vendedor=?", destino});
        if (GravaSql({"insert into vensenblob (id_vendedor,?) select ?,? from vensenblob where id_vendedor=?", colunas,
                      destino, colunas, origem}) == 0) {
            throw Erro("O usuário [" + modelo + "] não tem direitos para copiar !!!");
        }
        // The copied columns leave out `id_cfblob`, so the new rows get their own `recno` there.
        GravaSql("update vensenblob set id_cfblob=recno where id_cfblob is null");
    });
}

void ExigeQueResteAcesso(const TLinha& antes) {
    // Somebody without a password, or already dismissed, could not log in before, so the change
    // took no access away.
    if (antes["direitosenha"].Vazio() || !antes["demissao"].Data().Vazia()) return;
    // Finds the row only if it still exists and kept its password, type and days of absence. `<=>`
    // lets an empty date match an empty one.
    const TSql comoAntes{"recno=? and ? and tipousuario<=>? and ostrelainiciodesativar<=>? and ostrelafimdesativar<=>?",
                         antes["recno"],
                         ComSenha(),
                         antes["tipousuario"],
                         antes["ostrelainiciodesativar"],
                         antes["ostrelafimdesativar"]};
    if (Existe("vendedor", comoAntes)) return;
    if (Iguais(antes["tipousuario"].Texto(), "SUPERVISOR") && !HaUsuario(Supervisores)) {
        throw TErro("Este é o último supervisor. Defina antes outro supervisor, com senha e presente nesses dias !!!");
    }
    // The row may be deleted by now, so a derived table of one row supplies the id that the
    // condition on rights needs. The rights are still stored and tell whether the person had this
    // one.
    const TSql administrava{"select 1 from (select ? id_vendedor) antes where ?", antes["id_vendedor"],
                            Administradores};
    if (!LeSql(administrava).Valor().Nulo()) ExigeAdministrador();
}

}  // namespace torvic
