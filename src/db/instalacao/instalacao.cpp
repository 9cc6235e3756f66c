/*
 * Translates between the small settings files of the program folder and the structures that
 * describe the installation. `LerInstalacao` gathers location, account and database name, and what
 * is absent leaves the defaults of the structures. Reading and writing come in pairs that must
 * agree on the text: `DaLinha` with `Linha`, `LerSenha` with `GravaSenha`. An address keeps its
 * port in the same string, and `Host` and `Porta` split it when asked.
 */
#include "db/instalacao/instalacao.h"

#include <QFile>

#include "core/conversao/codigo_digitos.h"
#include "platform/sql/sql.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/maquina.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char ArquivoLocalizacao[] = "torvic.ini";
constexpr char ArquivoConta[] = "torsql.ini";
constexpr char MotorPadrao[] = "InnoDB";

// With no colon `indexOf` gives -1 and the line is taken from its start, which is how a password
// standing alone is read.
QString ValorCodificado(const QString& linha) {
    return DecodificaDigitos(linha.mid(linha.indexOf(':') + 1).left(200).trimmed()).trimmed();
}

}  // namespace

TLocalizacao TLocalizacao::DaLinha(const QString& linha) {
    if (linha.contains("LOCAL IP")) return {};
    if (linha.contains("SERVIDOR IP")) return {TTipoEstacao::Servidor, linha.section("SERVIDOR IP", 1).trimmed()};
    QString endereco = linha;
    // From "REDE IPSERVIDOR=srv:3307  IPLOCAL=x" the cuts before IPLOCAL and after the first "="
    // leave "srv:3307". A line without IPSERVIDOR is taken whole as the address, and a blank one
    // means a lone computer.
    if (linha.contains("IPSERVIDOR")) {
        endereco = linha.contains("IPLOCAL") ? linha.section("IPLOCAL", 0, 0).section('=', 1) : QString();
    }
    return endereco.trimmed().isEmpty() ? TLocalizacao{} : TLocalizacao{TTipoEstacao::Estacao, endereco.trimmed()};
}

QString TLocalizacao::Linha() const {
    if (Tipo == TTipoEstacao::Unico) return "LOCAL IP";
    if (Tipo == TTipoEstacao::Servidor) return "SERVIDOR IP" + Endereco;
    return "REDE IPSERVIDOR=" + Endereco + "  IPLOCAL=" + IpDoMicro();
}

QString TLocalizacao::Host() const {
    // Several colons make an IPv6 address.
    return Endereco.count(':') == 1 ? Endereco.section(':', 0, 0).trimmed() : Endereco;
}

int TLocalizacao::Porta() const {
    if (Endereco.count(':') != 1) return PortaPadrao;
    // `toUShort` gives 0 for text that is no number and for a number above 65535, so "srv:70000"
    // is refused just like "srv:abc".
    const int porta = Endereco.section(':', 1).toUShort();
    if (porta == 0) throw Erro("A porta do endereço [" + Endereco + "] está incorreta.");
    return porta;
}

int TInstalacao::PortaAberta() const {
    // `Porta` is asked last, so a malformed port does not throw here on a computer that opens
    // none.
    return Localizacao.Tipo == TTipoEstacao::Servidor && TemContaPropria() ? Localizacao.Porta() : 0;
}

TInstalacao LerInstalacao() {
    TInstalacao instalacao{LerIP(), LerSenha()};
    const QString banco = LeIni(CaminhoPrograma("banco.ini"), "banco/nome").trimmed().toLower();
    if (banco.isEmpty()) return instalacao;
    // An incorrect name throws instead of falling back to `torvic`, which would lead to a
    // different database.
    if (!EhIdentificador(banco) || banco.contains('.') || banco.size() > 30) {
        throw Erro("O nome do banco de dados [" + banco + "] está incorreto.");
    }
    instalacao.Banco = banco;
    return instalacao;
}

bool ExisteLocalizacao() {
    return QFile::exists(CaminhoPrograma(ArquivoLocalizacao));
}

TLocalizacao LerIP() {
    return TLocalizacao::DaLinha(LeLinhas(CaminhoPrograma(ArquivoLocalizacao)).value(0));
}

void GravaLocalizacao(const TLocalizacao& localizacao) {
    GravaLinhas(CaminhoPrograma(ArquivoLocalizacao), {localizacao.Linha()});
}

TContaBanco LerSenha() {
    const QStringList linhas = LeLinhas(CaminhoPrograma(ArquivoConta));
    TContaBanco conta{.Senha = ValorCodificado(linhas.value(0))};
    // The older form of the file is the password alone.
    const QString usuario = linhas.value(0).contains("senha") ? ValorCodificado(linhas.value(1)) : QString();
    if (!usuario.isEmpty()) conta.Usuario = usuario;
    return conta;
}

void GravaSenha(const TContaBanco& conta) {
    // The word "senha" in the first line is what tells `LerSenha` to look for the user in the
    // second.
    GravaLinhas(CaminhoPrograma(ArquivoConta),
                {"senha:" + CodificaDigitos(conta.Senha), "usuario:" + CodificaDigitos(conta.Usuario)},
                TAcessoArquivo::SoDoUsuario);
}

QString LerMotorTabela() {
    const QString arquivo = CaminhoPrograma("enquil.ini");
    // A `TErro` while writing or reading the file yields InnoDB, so it does not stop the start.
    try {
        if (!QFile::exists(arquivo)) GravaLinhas(arquivo, {MotorPadrao});
        const QString motor = LeLinhas(arquivo).value(0).trimmed();
        return motor.isEmpty() ? MotorPadrao : motor;
    } catch (const TErro&) {
        return MotorPadrao;
    }
}

}  // namespace torvic
