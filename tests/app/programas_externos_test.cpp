/*
 * Tries what the program fetches or reads from outside itself: companion programs, its own update
 * and the list of video lessons. A test publishes small shell scripts on an FTP server of its own,
 * writes their address and their checksum or public key into servicos.ini, and then calls the
 * program's routine. Each script leaves a marker file when it runs, which tells a program that was
 * started from one that was merely fetched. The robot's messages are queued before the call that
 * shows them.
 */
#include <sodium.h>

#include <QCryptographicHash>

#include "app/acesso/atualizacao.h"
#include "app/janelas/video_aulas.h"
#include "app/menu/companheiros.h"
#include "app/programa_de_teste.h"
#include "common/servicos/downloads.h"
#include "core/arquivos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/zip.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

class Downloads : public TTesteDoPrograma {
protected:
    // The whole file is written anew at each call, so nothing of an earlier setting survives. The
    // text passed in follows the password line: keys at its start still belong to [downloads],
    // until it opens a section of its own.
    void Configura(const QString& resto) {
        const TContaFtp conta = ftp_.Conta();
        GravaArquivo(CaminhoPrograma("servicos.ini"),
                     QString("[downloads]\nendereco=%1\nusuario=%2\nsenha=\"%3\"\n%4\n")
                         .arg(conta.Endereco, conta.Usuario, conta.Senha, resto)
                         .toUtf8());
    }

    /// Publishes a program that leaves a file NOME.rodou in the folder where it runs. Returns the archive.
    QByteArray Publica(const QString& nome) {
        // The script is written outside the public folder, where only the archive is put. Its
        // marker has a relative name and so lands in the folder where the script was started.
        const QString programa = ftp_.Caminho(nome + ".exe");
        GravaArquivo(programa, ("#!/bin/sh\ntouch " + nome + ".rodou\n").toUtf8());
        AdicionaAoZip(Remoto(nome + ".zip"), {{programa}});
        return LeArquivo(Remoto(nome + ".zip"));
    }

    QString Remoto(const QString& arquivo) { return ftp_.Caminho("public/dazeziv/" + arquivo); }
    static bool Existe(const QString& arquivo) { return QFile::exists(CaminhoPrograma(arquivo)); }

    TServidorFtp ftp_;
};

TEST_F(Downloads, ACompanionRunsOnlyWithItsChecksum) {
    const QByteArray zip = Publica("torvicdesktopestoque");
    // Declares the checksum of the given bytes, whatever the server holds, so other bytes give a
    // well-formed sum that does not match.
    const auto comSoma = [&](const QByteArray& conteudo) {
        Configura("[programas]\ntorvicdesktopestoque.zip=" +
                  QCryptographicHash::hash(conteudo, QCryptographicHash::Sha256).toHex());
        return IniciaCompanheiro("estoque", TAvisosProprios::Nenhum);
    };
    TRobo robo;
    // One message for each refusal, in order: no checksum declared, then a wrong one.
    robo.Ok("falta o SHA-256").Ok("não confere");
    Configura({});
    EXPECT_FALSE(IniciaCompanheiro("estoque", TAvisosProprios::Nenhum));
    EXPECT_FALSE(comSoma("outro"));
    // Neither refusal may leave the program unpacked.
    EXPECT_FALSE(Existe("torvicdesktopestoque.exe"));

    EXPECT_TRUE(comSoma(zip));
    // The script runs in a process of its own, so its marker may appear only after the call has
    // returned.
    EXPECT_TRUE(EsperaAte([] { return Existe("torvicdesktopestoque.rodou"); }));

    // This file is already in place but is plain text, so the case gets as far as the start, which
    // fails.
    GravaTexto(CaminhoPrograma("torvicdesktopsped.exe"), "no program");
    robo.Ok("consegui iniciar o programa");
    EXPECT_FALSE(IniciaCompanheiro("sped", TAvisosProprios::Todos));
}

/// The lines of `servicos.ini` that point a section at the test's own database.
QString SecaoNoBancoDeTeste(const QString& secao) {
    const TParametrosConexao& banco = TcDb->Rede.Parametros;
    return QString("[%1]\nendereco=%2\nusuario=%3\nbanco=%4\n").arg(secao, banco.Socket, banco.Usuario, banco.Banco);
}

TEST_F(Downloads, AnUpdateRunsOnlyWithItsSignature) {
    // It returns 1 when the library was already initialised and -1 on failure, so both 0 and 1 are
    // good.
    ASSERT_GE(sodium_init(), 0);
    std::array<unsigned char, crypto_sign_PUBLICKEYBYTES> publica{};
    std::array<unsigned char, crypto_sign_SECRETKEYBYTES> secreta{};
    crypto_sign_keypair(publica.data(), secreta.data());
    // The signature is detached and lies beside the archive under the same name with .sig added.
    const auto assina = [&](const QString& nome, const QByteArray& conteudo) {
        QByteArray assinatura(crypto_sign_BYTES, 0);
        crypto_sign_detached(reinterpret_cast<unsigned char*>(assinatura.data()), nullptr,
                             reinterpret_cast<const unsigned char*>(conteudo.data()), conteudo.size(), secreta.data());
        GravaArquivo(Remoto(nome + ".zip.sig"), assinatura);
    };
    Configura("chavepublica=\"" + QByteArrayView(publica).toByteArray().toBase64() + "\"\n" +
              SecaoNoBancoDeTeste("versoes"));
    GravaSql("create or replace table modulos select 'COBRANCA' nomedownload, '99.0.0-1' versao");
    const QString atualizador = "torvicdesktopatualiza2022";
    const QByteArray zip = Publica(atualizador);
    // The main program is signed correctly in both rounds, so the updater's signature alone
    // decides the outcome.
    assina(Variaveis.ChavePrograma, Publica(Variaveis.ChavePrograma));

    TRobo robo;
    // Signed with the right key but over other bytes, as if the archive had been exchanged after
    // signing.
    assina(atualizador, "outro");
    robo.Ok("assinatura do arquivo");
    AtualizaVersao();
    EXPECT_FALSE(Existe(atualizador + ".exe") || Existe(atualizador + ".zip"));

    assina(atualizador, zip);
    // The stock companion is not published here, so its download fails with this message, and the
    // update has to go on regardless.
    robo.Ok("(torvicdesktopestoque.zip) isso pode ter 4 motivos");
    AtualizaVersao();
    EXPECT_TRUE(Existe("dsk/torvicdesktopcobranca.exe"));
    EXPECT_TRUE(EsperaAte([&] { return Existe(atualizador + ".rodou"); }));
}

TEST_F(Downloads, AServerThatIsAwayCostsTheLoginOneMessage) {
    // Nothing is expected to listen on port 1, so the connection fails at once. A single answer is
    // queued, although more than one support file may be wanted.
    GravaTexto(CaminhoPrograma("servicos.ini"), "[downloads]\nendereco=127.0.0.1:1\n");
    TRobo robo;
    robo.Ok("(caixa.zip) isso pode ter 4 motivos");
    VerificaArquivosApoio();
}

using VideoAulas = TTesteDoPrograma;

TEST_F(VideoAulas, AreListedNewestFirstAndCannotBeChanged) {
    GravaArquivo(CaminhoPrograma("servicos.ini"), SecaoNoBancoDeTeste("videoaula").toUtf8());
    // The older lesson goes in first, and the latest of all belongs to another module, so both the
    // sorting and the filter show in the result.
    GravaSql(
        "insert into videoaula (modulo,titulo,datahora) values ('cobranca','Antiga','2020-01-01'),"
        "('cobranca','Nova','2023-01-01'),('estoque','Outra','2024-01-01')");
    TRobo robo;
    robo.Janela("Vídeo aula = 2", [](QWidget& janela) {
        SalvaPng(janela, "video_aulas");
        auto* grade = ControleDe<TGrade>(janela);
        EXPECT_EQ(grade->Celula(0, "titulo").Texto, "Nova");
        Foco(grade);
        Tecla(janela, Qt::Key_Insert);
        EXPECT_FALSE(grade->Dataset()->EmEdicao());
    });
    MostraVideoAulas();
}

}  // namespace
}  // namespace torvic
