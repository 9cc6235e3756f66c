/*
 * Issues real certificates with the openssl program, stores them through the company form and
 * reads the table back. Emite makes the file and Guarda fills in path and password and presses the
 * button. A message expected from that button is announced to the robot beforehand, because it
 * comes up while Guarda is still running.
 */
#include <QProcess>

#include "apoio.h"
#include "db/segredos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/empresas/certificado_empresa.h"
#include "registry/empresas/tabela_empresa.h"

namespace torvic {
namespace {

class Certificado : public TTesteComUsuario {
protected:
    /// Valid for a day from the real today, with the password "Abre-te9".
    static QString Emite(const QString& nome, const QString& serial, const QStringList& opcoes = {}) {
        // The PEM file receives both key and certificate, and each call writes over it.
        const QString pem = PreparaCaminho("tmp/certificado.pem"), arquivo = PreparaCaminho("tmp/" + nome);
        const auto openssl = [](const QStringList& argumentos) {
            QProcess processo;
            processo.start("openssl", argumentos);
            EXPECT_TRUE(processo.waitForFinished() && processo.exitCode() == 0);
        };
        openssl({"req", "-x509", "-newkey", "ed25519", "-nodes", "-days", "1", "-utf8", "-subj",
                 "/O=Teste/CN=AÇAÍ LTDA:11222333000181", "-set_serial", serial, "-keyout", pem, "-out", pem});
        openssl(QStringList{"pkcs12", "-export", "-in", pem, "-passout", "pass:Abre-te9", "-out", arquivo} + opcoes);
        return arquivo;
    }
    static void Guarda(QWidget& form, const QString& caminho, const QString& senha) {
        PreencheCampos(form, {{"caminho", caminho}, {"senha", senha}});
        Clica(form, "Guardar certificado");
    }
    TRobo robo;
};

TEST_F(Certificado, OnlyAFileThatItsPasswordOpensIsStoredAndThePasswordIsSealed) {
    const QString arquivo = Emite("a.pfx", "0x1A2B");
    TAberto<TTabelaEmpresa> form;
    robo.Ok("a senha não abre");
    // Differs from the right password only in the case of one letter.
    Guarda(form, arquivo, "abre-te9");
    EXPECT_EQ(Focado(form), "senha");
    EXPECT_EQ(Linhas("select * from configfiscal"), "");

    Guarda(form, arquivo, "Abre-te9");
    EXPECT_EQ(ControleDe<TEdit>(form, "Titular")->Texto(), "AÇAÍ LTDA:11222333000181");
    // The last two columns compare the stored file with the one on disk and the stored hash with
    // the file's own; binary makes the case of the hash count.
    EXPECT_EQ(Linhas({"select id_empresa,serial,caminho,arquivo=?,binary hash_md5=md5(arquivo) from configfiscal",
                      LeArquivo(arquivo)}),
              "1|1A2B|" + arquivo + "|1|1");
    EXPECT_EQ(LeSegredo(Valor("select senha from configfiscal")), "Abre-te9");
    // Also serves at the end, to show that none of the refused attempts changed the row.
    const QString guardado = Linhas("select * from configfiscal");
    EXPECT_FALSE((guardado + LinhasDoLog().join(' ')).contains("Abre-te9"));
    SalvaPng(form, "empresa_certificado");

    const QString outro = PreparaCaminho("tmp/outro.pfx");
    // The padding brings the second file to 65536 bytes, so exactly 64 KB is already too much. The
    // third opens with its password but carries no private key.
    for (const auto& [conteudo, mensagem] : {std::pair{QByteArray("texto"), "não é um certificado"},
                                             {LeArquivo(arquivo).leftJustified(65536), "64 KB"},
                                             {LeArquivo(Emite("b.pfx", "1", {"-nokeys"})), "chave privada"}}) {
        GravaArquivo(outro, conteudo);
        robo.Ok(mensagem);
        Guarda(form, outro, "Abre-te9");
        EXPECT_EQ(Focado(form), "caminho");
    }
    DefineDireito("EmpresaAlterar", false);
    // Calls the storing function directly, without the form, so the refusal has to come from the
    // function itself.
    EXPECT_THROW(GravaCertificado(1, LeArquivoDeCertificado(Emite("c.pfx", "2"), "Abre-te9")), TErro);
    EXPECT_EQ(Linhas("select * from configfiscal"), guardado);
}

TEST_F(Certificado, AnExpiredOneInTheOldCipherReplacesTheStoredOneAfterAWarning) {
    Sql("insert into configfiscal (id_empresa,arquivo,serial,crt) values (1,'estragado','01','3'),"
        "(2,'de outra empresa','02','1')");
    // Moves the program's clock three days ahead, while openssl still issues for one day from the
    // real today: the certificate has expired by the time it is stored.
    FixaRelogio(TDataHora::DoRelogio().Data + 3);
    TAberto<TTabelaEmpresa> form;
    robo.Ok("venceu em");
    Guarda(form, Emite("a.pfx", "0xFF", {"-legacy"}), "Abre-te9");
    // The first company gets the serial FF and keeps its crt of 3. The second still has 02 and 1,
    // which read together as 021.
    EXPECT_EQ(Valor("select group_concat(serial,crt order by recno) from configfiscal"), "FF3,021");
    EXPECT_TRUE(TextoDaJanela(form).contains("Certificado vencido"));
}

}  // namespace
}  // namespace torvic
