/*
 * Guards changes to the partners: the function hung on a dataset checks the right and the fields
 * before it saves and logs, while a deletion goes straight to SQL behind the same right and into
 * the same log.
 */
#include "registry/telefones/regras_parceiro.h"

#include "common/chaves/direitos.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/relogio.h"
#include "registry/base/conferencias.h"

namespace torvic {
namespace {

void ExigeDireito() {
    if (!AlteraParceiros()) throw TErro("Você não tem direito de alterar parceiros !!!");
}

void Registra(const QString& operacao, const QString& nome) {
    GravaLog(operacao, operacao + " de parceiro [" + nome + "]");
}

}  // namespace

bool AlteraParceiros() {
    return TemDireito("agendaalterarparceiro");
}

void AplicaRegrasDeParceiro(TDataset& ficha) {
    // The function is stored in `ficha` and refers back to it, so the dataset must stay at its
    // address.
    ficha.Gravador = [&ficha] {
        ExigeDireito();
        ConfereChaveUnica(ficha, "nome", "Nome", "parceiros");
        ConfereNascimento(ficha["nascimento"], DataServidor());
        ConfereEmail(ficha["email"]);
        ConfereCep(ficha["cep"]);
        ficha.GravaNaTabela();
        Registra(ficha.Incluindo() ? "Inclusão" : "Alteração", ficha["nome"].Texto());
    };
}

QString NomeDoParceiro(qint64 recno) {
    return LeSql({"select nome from amigos where recno=?", recno}).Valor().Texto();
}

void ExcluiParceiro(qint64 recno) {
    ExigeDireito();
    // Read before the delete, since the row that holds the name for the log is gone afterwards.
    const QString nome = NomeDoParceiro(recno);
    if (GravaSql({"delete from amigos where recno=?", recno}) > 0) Registra("Exclusão", nome);
}

}  // namespace torvic
