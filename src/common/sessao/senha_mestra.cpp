/*
 * Keeps one master password as a hash in the row recno=1 of `senhamestra`, and every read, check
 * and change goes to that row. The first value comes from the services file, later ones from
 * DefineSenhaMestra, and both pass through Linha, so they are stored in one form. Linha turns the
 * text to upper case before hashing, which is why the check must do the same to what was typed.
 */
#include "common/sessao/senha_mestra.h"

#include <QRegularExpression>

#include "common/servicos/servicos.h"
#include "common/sessao/senha_do_usuario.h"
#include "common/sessao/supervisor.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "platform/maiusculas.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QString Guardada() {
    return LeSql("select senha from senhamestra where recno=1").Valor().Texto();
}

/// The table's one row.
TSql Linha(const QString& senha) {
    // An empty password stays an empty string instead of being hashed, because SenhaMestraLigada
    // takes an empty column as turned off.
    return {"senhamestra set recno=1, senha=?", TSegredo{senha.isEmpty() ? "" : CodificaSenha(EmMaiusculas(senha))}};
}

}  // namespace

void IniciaSenhaMestra() {
    if (Variaveis.TipoEstacao == TTipoEstacao::Estacao) return;
    const QString primeira = Servico("acesso/senhamestra");
    // A row that exists is kept even when its password is empty, so a master password that was
    // turned off is not revived at the next start.
    if (!Existe("senhamestra", "recno=1")) GravaSql({"insert ignore ?", Linha(primeira)});
    if (primeira.isEmpty()) return;

    // `\K` leaves the key out of the match, so only the value is removed: "senhamestra=abc"
    // becomes "senhamestra=".
    static const QRegularExpression valor(R"(^\h*senhamestra\h*=\K.*)", QRegularExpression::MultilineOption);
    const QString arquivo = CaminhoPrograma(ArquivoServicos);
    GravaArquivo(arquivo, QString(LeArquivo(arquivo)).remove(valor).toUtf8(), TAcessoArquivo::SoDoUsuario);
}

bool SenhaMestraLigada() {
    return !Guardada().isEmpty();
}

bool SenhaMestraDeFabrica() {
    const TResultado guardada = LeSql("select senha from senhamestra where recno=1");
    return guardada.Vazio() || ConfereSenha(ServicoDeFabrica("acesso/senhamestra"), guardada.Valor().Texto());
}

bool ConfereSenhaMestra(const QString& digitada) {
    return SenhaDoUsuarioConfere(EmMaiusculas(digitada), Guardada());
}

bool PodeDefinirSenhaMestra() {
    return UsuarioSupervisor();
}

void DefineSenhaMestra(const QString& senha) {
    if (!PodeDefinirSenhaMestra()) throw TErro("Só um supervisor pode alterar a senha mestra !!!");
    GravaSql({"replace ?", Linha(senha)});
    GravaLog("Senha Alterar", senha.isEmpty() ? "Senha mestra desligada" : "Senha mestra alterada");
}

}  // namespace torvic
