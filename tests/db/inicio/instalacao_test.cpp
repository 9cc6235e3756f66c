/*
 * Checks how the place of the database and its account are read from text. The location line is
 * parsed straight from a string, while the account goes through torsql.ini in the program folder,
 * which the second test writes, reads back and removes.
 */
#include "db/instalacao/instalacao.h"

#include <gtest/gtest.h>

#include <QFile>

#include "core/conversao/codigo_digitos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

TEST(Instalacao, ReadsEveryFormOfTheLocationLine) {
    using enum TTipoEstacao;
    // Host and Porta default to an empty name and 3306, so a row names them just where the line
    // gives something else. REDE without IPLOCAL= yields Unico, while an empty IPLOCAL= still
    // yields Estacao.
    const struct {
        const char* Linha;
        TTipoEstacao Tipo;
        const char* Host = "";
        int Porta = 3306;
    } casos[] = {
        {"LOCAL IP", Unico},
        {"", Unico},
        {"SERVIDOR IP", Servidor},
        {"SERVIDOR IP:3307", Servidor, "", 3307},
        {"REDE IPSERVIDOR=192.168.0.10  IPLOCAL=192.168.0.22", Estacao, "192.168.0.10"},
        {"REDE IPSERVIDOR=caixa:3307  IPLOCAL=", Estacao, "caixa", 3307},
        {"REDE IPSERVIDOR=192.168.0.10", Unico},
        {" 10.0.0.1 ", Estacao, "10.0.0.1"},
    };
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Linha);
        const TLocalizacao lida = TLocalizacao::DaLinha(caso.Linha);
        EXPECT_EQ(lida.Tipo, caso.Tipo);
        EXPECT_EQ(lida.Host(), caso.Host);
        EXPECT_EQ(lida.Porta(), caso.Porta);
    }
}

TEST(Instalacao, ReadsEveryFormOfTheAccountFile) {
    const QString arquivo = CaminhoPrograma("torsql.ini");
    GravaSenha({"firma", "çedilha:1"});
    EXPECT_EQ(LerSenha(), (TContaBanco{"firma", "çedilha:1"}));
    EXPECT_FALSE(QFile::permissions(arquivo) & (QFile::ReadGroup | QFile::ReadOther));
    // A blank user comes back as root.
    GravaSenha({" ", "abc"});
    EXPECT_EQ(LerSenha(), (TContaBanco{"root", "abc"}));
    // With the name in digits after usuario:, the user also comes back as root.
    GravaLinhas(arquivo, {CodificaDigitos("abc"), "usuario:" + CodificaDigitos("outro")});
    EXPECT_EQ(LerSenha(), (TContaBanco{"root", "abc"}));
    QFile::remove(arquivo);
    EXPECT_EQ(LerSenha(), TContaBanco{});
}

}  // namespace
}  // namespace torvic
