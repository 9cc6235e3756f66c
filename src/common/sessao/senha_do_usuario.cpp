#include "common/sessao/senha_do_usuario.h"

#include "base/cp1252.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A character for each pair of neighbours among the digits of the password's character codes. Stored passwords depend
/// on the numbers below.
QString CodigoAntigo(const QString& senha, int tamanho) {
    QString digitos;
    for (const uchar codigo : ParaCp1252(senha.toStdString())) digitos += QString::number(codigo);
    QString codigos;
    for (qsizetype i = 0; i < digitos.size() && i < tamanho; ++i) {
        const int par = digitos.mid(i, 2).toInt();
        codigos += QChar(par < 50 ? par + 40 : par - 10);
    }
    return codigos;
}

bool EhHash(const QString& guardada) {
    return guardada.startsWith("$argon2");
}

bool Serve(const QString& senha, const QString& guardada) {
    if (EhHash(guardada)) return ConfereSenha(senha, guardada);
    // Passwords are typed in capitals, whatever somebody once stored.
    return !senha.isEmpty() &&
           (guardada == CodigoAntigo(senha, 20) || guardada == CodigoAntigo(senha, 10) || Iguais(guardada, senha));
}

/// The password that was meant, if it is the right one.
std::optional<QString> SenhaCerta(const QString& digitada, const QString& guardada) {
    if (Serve(digitada, guardada)) return digitada;
    if (TemEspacoNasPontas(digitada) && Serve(digitada.trimmed(), guardada)) return digitada.trimmed();
    return {};
}

}  // namespace

bool TemEspacoNasPontas(const QString& senha) {
    return senha != senha.trimmed();
}

bool SenhaDoUsuarioConfere(const QString& digitada, const QString& guardada) {
    return SenhaCerta(digitada, guardada).has_value();
}

bool ConfereERenovaSenha(const QString& digitada, const TLinha& pessoa) {
    const QString guardada = pessoa["direitosenha"].Texto().trimmed();
    const std::optional<QString> senha = SenhaCerta(digitada, guardada);
    if (!senha) return false;
    if (EhHash(guardada)) return true;
    try {
        SePuder([&] { GravaSenhaDoUsuario(pessoa["recno"].Inteiro(), *senha); });
    } catch (const TErro&) {
        // The old form still serves.
    }
    return true;
}

void GravaSenhaDoUsuario(qint64 recno, const QString& senha) {
    const QString hash = CodificaSenha(senha);
    for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, "vendedor")) {
        if (Iguais(coluna.Nome, "direitosenha") && coluna.Tamanho < hash.size())
            throw TErro("A senha só pode ser gravada depois que o programa do servidor for atualizado.");
    }
    GravaSql({"update vendedor set direitosenha=? where recno=?", TSegredo{hash}, recno});
}

}  // namespace torvic
