/*
 * Takes a client's documents through sending, receiving, removing and listing against a local FTP
 * server, where each client has a folder named by its id. Client 8 owns a file from the start, and
 * the work is done on client 7, so any step that leaves its own folder would show.
 */
#include "registry/clientes/documentos.h"

#include <QListWidget>

#include "apoio.h"
#include "core/estado/configuracoes.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/clientes/cadastro_cliente.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

using DocumentosDoCliente = TTesteComUsuario;

TEST_F(DocumentosDoCliente, FilesStayInTheFolderOfTheirClient) {
    Sql("delete from cliente");
    Sql("insert into cliente (id_cliente,fantasia) values (7,'JOSE'),(8,'MARIA')");
    const TServidorFtp servidor;
    // Puts the previous account back when the test ends, as the settings are global.
    const QScopedValueRollback conta(Configuracoes.FtpCliente, servidor.Conta("clientes"));
    GravaArquivo(servidor.Caminho("clientes/8/rg.pdf"), "de Maria");
    const QString arquivo = PastaPrograma() + "/Procuração.pdf";
    GravaArquivo(arquivo, "de José");

    TRobo robo;
    TAberto<TCadastroCliente> form;
    auto* lista = ControleDe<QListWidget>(form, "documentos");
    Foco(lista);
    ASSERT_TRUE(EsperaAte([&] { return TextoDaJanela(form).contains("Nenhum documento"); }));
    // Both replies name the same file. Its content changes between the two sends, so the text "de
    // José" on the server proves that answering no kept the first one.
    robo.Arquivo(arquivo).Arquivo(arquivo).Nao("[Procuração.pdf] já existe");
    Clica(form, "Enviar");
    GravaArquivo(arquivo, "outro");
    Clica(form, "Enviar");
    SalvaPng(form, "cliente_documentos");
    EXPECT_EQ(LeArquivo(servidor.Caminho("clientes/7/Procuração.pdf")), "de José");
    // The second round must get past the write-protected copy that the first one left behind.
    for (int vez = 0; vez < 2; ++vez) {
        const QString copia = RecebeDocumento(7, "Procuração.pdf");
        EXPECT_EQ(LeArquivo(copia), "de José");
        EXPECT_EQ(QFileInfo(copia).fileName(), "Procuração.pdf") << "saved under it, it takes the place of the old one";
        EXPECT_FALSE(QFile::permissions(copia) & QFile::WriteOwner) << "what is saved in it would be lost";
    }
    // Paths upwards, with either slash, and absolute ones are refused for removing as well as for
    // receiving.
    for (const char* nome : {"../8/rg.pdf", "..\\8\\rg.pdf", "/clientes/8/rg.pdf"}) {
        EXPECT_THROW(RemoveDocumento(7, nome), TErro);
        EXPECT_THROW(RecebeDocumento(7, nome), TErro);
    }

    // The replies serve two clicks: the client cannot be deleted while files remain, and then the
    // document itself is removed.
    robo.Sim("confirma a exclusão").Ok("remova antes os arquivos").Sim("remove o documento [Procuração.pdf]");
    Clica(form, "Excluir");
    Clica(form, "Remover");
    EXPECT_EQ(ListaDocumentos(7), QStringList());

    Preenche(ControleDe(form, "Busca"), "MARIA");
    Clica(form, "Listar");
    // Also shows that Maria's file outlived the attempts above.
    EXPECT_EQ(lista->count(), 1);
    Preenche(ControleDe(form, "Busca"), "JOSE");
    EXPECT_EQ(lista->count(), 0);
}

}  // namespace
}  // namespace torvic
