/*
 * Reads a company's certificate from a file, stores it with its password, and opens the stored one
 * again. Reading proves that the password opens the file before anything goes to the database, and
 * its result is what the saving step takes. Saving updates the company's row of `configfiscal` or
 * creates it.
 */
#include "registry/empresas/certificado_empresa.h"

#include <QCryptographicHash>
#include <QFileInfo>

#include "common/chaves/direitos.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/segredos.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "registry/base/regras.h"

namespace torvic {
namespace {

// What the columns hold.
constexpr int MaiorArquivo = 65535;
// Longer values lose their start, not their end, so a long path keeps its file name side.
constexpr int LarguraDoCaminho = 150;
constexpr int LarguraDoSerial = 40;

}  // namespace

TArquivoDeCertificado LeArquivoDeCertificado(const QString& caminho, const QString& senha) {
    const QFileInfo arquivo(caminho);
    ExigeNoCampo(arquivo.isFile(), "caminho", ", escolha o arquivo do certificado !!!");
    // Checked before reading, so a huge file is never loaded: 65535 bytes pass, 65536 do not.
    ExigeNoCampo(arquivo.size() <= MaiorArquivo, "caminho", ", o arquivo do certificado não pode passar de 64 KB !!!");
    QByteArray conteudo;
    std::optional<TCertificado> certificado;
    try {
        conteudo = LeArquivo(arquivo.absoluteFilePath());
        certificado = AbreCertificado(conteudo, senha);
    } catch (const TErro& erro) {
        // A file that cannot be read or parsed is blamed on the path; a wrong password comes back
        // as an empty result and is blamed on the password below.
        throw TRecusa(erro.what(), "caminho");
    }
    ExigeNoCampo(certificado.has_value(), "senha", ", a senha não abre o certificado, verifique !!!");
    return {arquivo.absoluteFilePath(), conteudo, senha, *certificado};
}

void GravaCertificado(qint64 empresa, const TArquivoDeCertificado& arquivo) {
    if (!TemDireito("EmpresaAlterar")) throw TErro("Você não tem direito de alterar a empresa !!!");
    const TSegredo senha = Selado(arquivo.Senha);
    const QString md5 = QCryptographicHash::hash(arquivo.Conteudo, QCryptographicHash::Md5).toHex();

    TTransacao transacao(TcDb->Rede);
    // The lock makes two saves for one company wait for each other; otherwise both could find no
    // row in `configfiscal` and both insert one.
    const TResultado nome = LeSql({"select descricao from empresa where recno=? for update", empresa});
    if (nome.Vazio()) throw TErro("A empresa não existe mais: foi excluída em outra estação.");
    const TSql colunas{"arquivo=?,hash_md5=?,senha=?,caminho=?,serial=?",
                       arquivo.Conteudo,
                       md5,
                       senha,
                       arquivo.Caminho.right(LarguraDoCaminho),
                       arquivo.Certificado.Serial.right(LarguraDoSerial)};
    // A count of zero is taken to mean that the company has no row yet.
    if (GravaSql({"update configfiscal set ? where id_empresa=?", colunas, empresa}) == 0) {
        GravaSql({"insert into configfiscal set id_empresa=?,?", empresa, colunas});
    }
    GravaLog("Alteração",
             "Certificado digital da empresa [" + nome.Valor().Texto() + "]: série " + arquivo.Certificado.Serial);
    transacao.Confirma();
}

TCertificadoGuardado CertificadoDaEmpresa(qint64 empresa) {
    // Should a company have several rows, the one with the lowest `recno` is read.
    const TLinha linha =
        LeSql({"select arquivo,senha,caminho,serial from configfiscal where id_empresa=? order by recno", empresa})[0];
    if (linha["arquivo"].Vazio()) return {};
    // Path and serial come from their own columns, so they can be shown even when the file does
    // not open.
    TCertificadoGuardado guardado{true, linha["caminho"].Texto(), linha["serial"].Texto(), {}};
    try {
        guardado.Aberto = AbreCertificado(linha["arquivo"].Bytes(), linha["senha"].Texto());
    } catch (const TErro&) {
        // A damaged file is shown as one that does not open, so that it can be replaced.
    }
    return guardado;
}

}  // namespace torvic
