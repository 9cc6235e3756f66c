/*
 * Checks the e-mail composer from the addresses it suggests to the message that reaches a server.
 * The fixture seeds a client with its salesman, referrer and contacts, and the tests compare the
 * suggestion list with those rows or work the window itself. Answers to windows and messages are
 * queued on the robot before the call or click that raises them. What was sent is then read back
 * from a local SMTP server, and what was stored from the database. The last test does without a
 * window and checks the text built for a sales document.
 */
#include <gmock/gmock.h>

#include <QTextDocumentFragment>

#include "core/estado/variaveis.h"
#include "db/segredos.h"
#include "maintenance/correio/email_enviar.h"
#include "maintenance/correio/painel_lista.h"
#include "maintenance/correio/sugestoes.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "reports/listagens.h"
#include "reports/visor/email.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/servidor_smtp.h"
#include "support/usuario.h"

namespace torvic {
namespace {

class Compositor : public TTesteComUsuario {
protected:
    Compositor() {
        Sql({"update vendedor set emailassinatura='ana@x.com' where id_vendedor=?", Variaveis.IdUsuario});
        Sql("insert into cliente (fantasia,nome,email,email1,vendedor,indicacao) values "
            "('PADARIA SOL','SOL <&> LTDA','Sol@X.com','contas@x.com','RUI LIMA','TIAGO'),('SEM NADA','','','','','')");
        Sql("insert into vendedor (nome,email) values ('RUI LIMA','rui@x.com')");
        Sql("insert into indica (indicacao,email) values ('TIAGO','tiago@x.com')");
        Sql("insert into contat (fantasia,contato,setor,email) values ('PADARIA SOL','MARIA','COMPRAS','maria@x.com'),"
            "('PADARIA SOL','JOSE','','')");
    }

    // Setting the index from code does not make the combo box emit activated, which Qt reserves
    // for a choice made by the user, so the signal is emitted by hand after the index is set.
    static void EscolheSugestao(QWidget& form, int indice) {
        TCombo* lista = ControleDe<TCombo>(form);
        lista->setCurrentIndex(indice);
        emit lista->activated(indice);
    }
};

TEST_F(Compositor, SuggestsTheAddressesAroundAClient) {
    // ElementsAre pins both the order and the number of entries: the billing address comes first,
    // then the main one, the salesman, the contact and the referrer. Tests below that choose index
    // 0 rely on this order.
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", true),
                testing::ElementsAre(
                    "Padaria Sol [email de cobrança] < contas@x.com >", "Padaria Sol [email principal] < sol@x.com >",
                    testing::Truly([](const QString& s) { return s.endsWith("cliente] < rui@x.com >"); }),
                    "Maria - Compras [Contato Cliente] < maria@x.com >", "Tiago [Indicador] < tiago@x.com >"));
    // The client's salesman, RUI LIMA, must also be found in revenda, whichever of the two columns
    // holds his name. Each pass fills one column and expects exactly one entry from that table.
    for (const char* coluna : {"nome", "fantasia"}) {
        Sql({"replace into revenda set recno=1,?='RUI LIMA',email='r@x.com'", Identificador(coluna)});
        EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", false).filter("[Revenda] < r@x.com >"), testing::SizeIs(1));
    }
    // A second RUI LIMA in another company makes the name ambiguous, so the salesman's entry
    // disappears instead of one of the two being picked.
    Sql("insert into vendedor (nome,email,empresa) values ('RUI LIMA','outro@x.com','FILIAL')");
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", false).filter("vendedor"), testing::IsEmpty()) << "which of the two ?";
    // SEM NADA is a client without addresses, so a namesake in fornec supplies one. Once clipot
    // has a row of that name, its address is the one obtained. SO FORNECEDOR is no client, and
    // being in fornec is not enough to be suggested.
    Sql("insert into fornec (fantasia,email) values ('SEM NADA','f@x.com'),('SO FORNECEDOR','g@x.com')");
    EXPECT_EQ(EnderecoDaSugestao(SugestoesDeEmail("SEM NADA", true).join("")), "f@x.com");
    Sql("insert into clipot (fantasia,email) values ('SEM NADA','p@x.com')");
    EXPECT_EQ(EnderecoDaSugestao(SugestoesDeEmail("SEM NADA", true).join("")), "p@x.com");
    EXPECT_TRUE(SugestoesDeEmail("SO FORNECEDOR", true).isEmpty());
}

TEST_F(Compositor, SuggestsNoAddressOfAnotherCompanysClientOfThatName) {
    // Two companies now have a client called PADARIA SOL with different cgc values. The name alone
    // no longer identifies one, so nothing is suggested.
    Sql("insert into cliente (fantasia,empresa,email,cgc) values ('PADARIA SOL','FILIAL','outra@x.com','2')");
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", true), testing::IsEmpty());
    EXPECT_TRUE(SugestoesDeEmail("PADARIA SOL", true, "outra@x.com").at(0).endsWith("< outra@x.com >"));
    EXPECT_TRUE(SugestoesDeEmail("PADARIA SOL", true, "sol@x.com").at(0).endsWith("< contas@x.com >"));
    Sql("update cliente set cgc='00.000.000/0000-00' where fantasia='PADARIA SOL'");
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", true), testing::IsEmpty()) << "zeros are nobody's CNPJ";
    // Equal, non-zero cgc values make the two rows count as the same client, even though just one
    // of them has a cpf, so suggestions come back.
    Sql("update cliente set cgc='1',cpf=if(empresa<=>'FILIAL','3','') where fantasia='PADARIA SOL'");
    EXPECT_TRUE(SugestoesDeEmail("PADARIA SOL", true).at(0).endsWith("< contas@x.com >"));

    // Nor when the other one is all that the user may see.
    Sql("update cliente set cgc=if(empresa<=>'FILIAL','2','1'),vendedor=if(empresa<=>'FILIAL','','RUI')");
    // Without this right, the row with the blank vendedor is the one left visible. The namesake
    // that the user cannot see must still make the name ambiguous; otherwise the visible client
    // would pass for the right one.
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", true), testing::IsEmpty());
}

/// One client's bill would have gone to the other.
TEST_F(Compositor, OffersNoContactOfTheClientBeforeWhereTheWaitForTheChosenOnesWasGivenUp) {
    TForm form("E-mail");
    TMemo destino({}), copia({});
    TPainelListaEmail painel(&form, &destino, &copia);
    Ativa(form);
    painel.Abre();
    // The panel's first grid lists the clients. Moving its dataset is what makes the panel fetch
    // the contacts of the chosen row.
    TDataset& clientes = *painel.findChildren<TGrade*>().at(0)->Dataset();
    clientes.Localiza("nome", "PADARIA SOL");
    // Raising the flag stands for a user who gives up waiting for the database. The move to SEM
    // NADA then leaves the panel without that client's contacts, and those fetched for PADARIA SOL
    // must not remain on offer.
    Protege([&] {
        TConexao::Desistiu = true;
        clientes.Localiza("nome", "SEM NADA");
    });
    TRobo robo;
    robo.Ok("não existe email para Transferir");
    // MARIA belongs to the client chosen before. If her address were still loaded, this click
    // would put it in the copy field instead of raising the message.
    Clica(form, "Enviar uma cópia para este contato");
    EXPECT_TRUE(copia.Vazio());
}

TEST_F(Compositor, SendsAReportFromTheUsersOwnAccountAndKeepsAMailThatFailed) {
    const TServidorSmtp servidor(TSegurancaSmtp::Nenhuma);
    GravaContaEmail(servidor.Conta());
    // A user name without a password is not a usable account, so the firm's account is still the
    // one taken. Storing the sealed password as well switches to her own, which the login seen by
    // the server confirms further down.
    Sql("update vendedor set emailusuario='ana@firma.com' where apelido='ANA'");
    EXPECT_EQ(AssimilaConfigEmail().Conta, servidor.Conta().Conta) << "hers has no password yet";
    Sql({"update vendedor set emailusuario='ana@firma.com',emailsenha=? where apelido='ANA'", Selado("s3nha")});
    DefineInterruptor("emailenviarpdf");
    Navegacao.CriarEmailUnico = TFormEmailEnviar::CriarEmailUnico;
    TRobo robo;
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
        // The same folder's other instance sends another client's report meanwhile.
        for (const QString& arquivo : QDir(PastaPrograma()).entryList({"*pdfrel*"}))
            GravaArquivo(CaminhoPrograma(arquivo), "ALHEIO");
        // Two refusals are queued in the order they will come: the first Enviar finds no
        // recipient, and the second, further down, finds "errado" in the copy field.
        robo.Ok("o destino deve ser preenchido").Ok("[errado] está incorreto");
        Clica(form, "Enviar");
        // Meant for the subject, which comes after the list: TIAGO is on that.
        Digita(form, "\nTítulo vencido");
        Tecla(form, Qt::Key_End);
        ControleDe<TCombo>(form)->hidePopup();
        EscolheSugestao(form, 0);
        Preenche(ControleDe(form, "Assunto"), "Boleto");
        Preenche(ControleDe(form, "Cópia"), "errado");
        Clica(form, "Enviar");
        // A refused send must leave the window open. This is an ASSERT because the remaining steps
        // need the window.
        ASSERT_TRUE(form.isVisible());
        ControleDe<TMemo>(form, "Cópia")->Limpa();
        SalvaPng(form, "email");

        Clica(form, "Lista");
        Digita(form, "pad");
        SalvaPng(form, "email-lista");
        Clica(form, "Enviar uma cópia para este contato");
        Clica(form, "Funcionarios");
        Digita(form, "rui");
        Clica(form, "Email Principal");
        // Escape closes the list here and not the window, whose Enviar button is pressed next.
        Tecla(form, Qt::Key_Escape);
        Clica(form, "Enviar");
        EXPECT_FALSE(form.isVisible());
    });
    const TGenerico01 listagem{
        .Titulos = {"Extrato"}, .Dados = LinhaUnica({{"nome", "PADARIA SOL"}}), .Colunas = {{"Nome", "nome", 300}}};
    // This call opens the window, so everything queued on the robot above runs inside it.
    EnviaRelatorioPorEmail(PreparaComProgresso(listagem.Layout()),
                           {.EmailPendente = "sol@x.com", .AssociadoPendente = "PADARIA SOL"}, false);

    // Recipients come before copies: contas and rui from the destination field, then maria from
    // the copy field.
    EXPECT_EQ(servidor.Recebido("rcpt"), "contas@x.com rui@x.com maria@x.com");
    EXPECT_EQ(servidor.Recebido("login"), "ana@firma.com");
    // The page goes as an inline picture ahead of the PDF. The attachment must begin with %PDF
    // although the files matching pdfrel were overwritten while the window was open.
    EXPECT_TRUE(servidor.Recebido("partes").startsWith("image/jpeg <IMAGE1>"));
    EXPECT_TRUE(servidor.Recebido("partes").endsWith("application/pdf pdfrel.pdf %PDF"));
    EXPECT_FALSE(servidor.Recebido("partes").contains("ALHE")) << "another client's report went out";
    const QStringList sobras{"*pdfrel*", "web*.htm"};
    EXPECT_EQ(QDir(PastaPrograma()).entryList(sobras).join(' '), "") << "the next user could read the report";
}

TEST_F(Compositor, GivesNoClientsAddressToWhoMaySeeOnlyTheirNames) {
    // The user may still find the client by name in the list, but neither the suggestions nor the
    // transfer button may reveal an address.
    DefineDireito("aeivercliente", false);
    EXPECT_THAT(SugestoesDeEmail("PADARIA SOL", true), testing::IsEmpty());
    TRobo robo;
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
        Clica(form, "Lista");
        Digita(form, "pad");
        robo.Ok("não existe email");
        Clica(form, "Enviar para este cadastro");
        // The first Escape leaves the list and the second the window. Nothing was typed into the
        // message, so no question about discarding it is expected.
        Tecla(form, Qt::Key_Escape);
        Tecla(form, Qt::Key_Escape);
    });
    TFormEmailEnviar::CriarEmail({});
}

TEST_F(Compositor, AStoredPasswordGoesToNoOtherServer) {
    const TServidorSmtp servidor(TSegurancaSmtp::Nenhuma);
    GravaContaEmail(servidor.Conta());
    TRobo robo;
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            Clica(form, "Configurar");
            // Typing a letter and undoing it leaves the panel as it was loaded, and saving then
            // must keep the whole account, password included.
            Digita(form, "x");
            Tecla(form, Qt::CTRL | Qt::Key_Z);
            Clica(form, "Gravar");
            EXPECT_EQ(LeContaEmail(), servidor.Conta());
            Clica(form, "Configurar");
            // A new server with the stored password is refused: the message asks for the password
            // again and the saved account keeps its old server. Otherwise anyone who can edit the
            // panel could have the password delivered elsewhere.
            Digita(form, "smtp.alheio.com");
            Clica(form, "Gravar");
            EXPECT_EQ(LeContaEmail().Servidor, servidor.Conta().Servidor);
            // After the refusal the typing lands in the password field. The new server is accepted
            // together with the password typed for it.
            Digita(form, "outra");
            Clica(form, "Gravar");
            Tecla(form, Qt::Key_Escape);
        })
        .Ok("digite de novo a senha");
    TFormEmailEnviar::CriarEmail({});
    EXPECT_EQ(LeContaEmail().Servidor + ' ' + LeContaEmail().Senha, "smtp.alheio.com outra");
}

TEST_F(Compositor, AnAccountThatAColleagueChangedMeanwhileIsNotPutBack) {
    const TServidorSmtp servidor(TSegurancaSmtp::Nenhuma);
    GravaContaEmail(servidor.Conta());
    TRobo robo;
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            Clica(form, "Configurar");
            // Writing the account directly while the panel is open stands for a colleague saving
            // it at another workstation.
            GravaContaEmail({"dela@x.com", "nova", "smtp.novo.com", "465", ProtocolosSsl[1]});
            Preenche(ControleDe(form, "Porta"), "26");
            Clica(form, "Gravar");
            EXPECT_EQ(LeContaEmail().Servidor + ' ' + LeContaEmail().Porta, "smtp.novo.com 465");
            // The first save was refused and left smtp.novo.com 465 in place. The port is filled
            // in again because the panel now starts from the colleague's account, so the second
            // save changes 465 to 26 and keeps her server.
            Preenche(ControleDe(form, "Porta"), "26");
            Clica(form, "Gravar");
        })
        .Ok("foi alterada em outra estação");
    TFormEmailEnviar::CriarEmail({});
    EXPECT_EQ(LeContaEmail().Servidor + ' ' + LeContaEmail().Porta, "smtp.novo.com 26");
}

TEST_F(Compositor, ATypedMessageGoesAsTextOnceASupervisorHasSetTheAccount) {
    const TServidorSmtp servidor(TSegurancaSmtp::StartTls);
    // Without this the client refuses the server's certificate and the StartTls connection ends
    // before the login.
    servidor.Confia();
    // A file left over from another mail; the message received must hold the text typed for this
    // one.
    GravaLinhas(CaminhoPrograma("email.htm"), {"another client's message"});
    const TEmailDireto email{
        .Mensagem = "Preço <b>bom</b>\nAté já", .Destinatario = "novo@x.com", .Assunto = "(Retorno) X"};
    TRobo robo;
    Variaveis.TipoUsuarioAtivo = "OPERADOR";
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            EXPECT_FALSE(ControleDe(form, "Assunto")->isEnabled());
            EXPECT_FALSE(BotaoDe(form, "Configurar")->isEnabled());
            EscolheSugestao(form, 0);
            Clica(form, "Enviar");
        })
        .Ok("fale com seu supervisor");
    TFormEmailEnviar::CriarEmail(email);

    // For a supervisor, sending without an account opens the account panel instead of ending in a
    // message. The typed line breaks move from server to user to password.
    Variaveis.TipoUsuarioAtivo = "SUPERVISOR";
    robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            EscolheSugestao(form, 0);
            Clica(form, "Enviar");
            Digita(form, "127.0.0.1\nfirma@x.com\ns3nha");
            ControleDe<TCombo>(form, "Protocolo SSL")->DefineTexto("Explicit (STARTTLS)");
            Preenche(ControleDe(form, "Porta"), servidor.Conta().Porta);
            SalvaPng(form, "email-conta");
            Clica(form, "Gravar");
            // Where the panel was, below the message.
            QWidget* folha = ControleDe<QTextBrowser>(form)->viewport();
            // Samples one pixel near the bottom left corner of the message area. White shows that
            // the panel is gone and that the area it covered was painted again.
            EXPECT_EQ(folha->grab(QRect(9, folha->height() - 9, 1, 1)).toImage().pixelColor(0, 0), QColor(Qt::white));
            Clica(form, "Enviar");
        })
        .Ok("antes de Enviar !!!");
    TFormEmailEnviar::CriarEmail(email);

    // The second EHLO is required because the session starts afresh once STARTTLS has encrypted
    // it.
    EXPECT_EQ(servidor.Comandos(), "EHLO STARTTLS EHLO AUTH MAIL RCPT DATA");
    EXPECT_EQ(servidor.Recebido("To") + servidor.Recebido("Subject"), "novo@x.com(Retorno) X");
    // The message is plain text, so its angle brackets arrive escaped and its line break becomes a
    // br element.
    EXPECT_TRUE(servidor.Recebido("html").contains("Preço &lt;b&gt;bom&lt;/b&gt;<br>Até já"));
    EXPECT_FALSE((Valor("select senha from configgeral") + LinhasDoLog().join("")).contains("s3nha"));
}

TEST_F(Compositor, ClosingAsksOnlyWhenSomethingTypedWouldBeLost) {
    const struct {
        QString Mensagem, Campo;
        bool Pergunta;
    } casos[] = {{"", "", false}, {"Bom dia", "", true}, {"", "Assunto", true}, {"", "Cópia", true}};
    // Escape on an untouched window closes it at once. Otherwise the question comes twice: Não
    // keeps the window open after Escape, and Sim lets close() succeed.
    for (const auto& caso : casos) {
        TRobo robo;
        robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            if (!caso.Campo.isEmpty()) Preenche(ControleDe(form, caso.Campo), "x");
            Tecla(form, Qt::Key_Escape);
            EXPECT_EQ(form.isVisible(), caso.Pergunta);
            if (form.isVisible()) {
                EXPECT_TRUE(form.close());
            }
        });
        if (caso.Pergunta) robo.Nao("descarta o e-mail").Sim("descarta o e-mail");
        TFormEmailEnviar::CriarEmail({.Mensagem = caso.Mensagem});
    }
}

TEST_F(Compositor, ADocumentListsItsItemsVehiclePaymentsAndTotals) {
    Sql("insert into venda (empresa,numero,cliente,vendedor,data,total,descontototal,observacao) values "
        "('MATRIZ','OR-1','PADARIA SOL','RUI','2024-03-01',1200,34.5,'urgente')");
    // The rows called Alheio are decoys, one under another number of the same company and one
    // under the same number of another company. Both parts of the key must be used to keep them
    // out.
    Sql("insert into vendadet (empresa,numero,codigo,detalhada,lote,qtde,precovenda,total) values "
        "('MATRIZ','OR-1','7','Forno','5 dias',1,1234.5,1234.5),('MATRIZ','OR-2','8','Alheio','',1,1,1),"
        "('FILIAL','OR-1','8','Alheio','',1,1,1)");
    Sql("insert into veiculos (placa,cliente,marca) values ('ABC1234','PADARIA SOL','KOMBI')");
    // One title is paid and one is open; the third belongs to FILIAL and must not be listed.
    Sql("insert into recpag (empresa,documento,datavencimento,valorprevisto,datapagamento,valorreal,formapagamento) "
        "values ('MATRIZ','OR-1/1','2024-03-01',600,'2024-03-02',580,'CARTÃO'),"
        "('MATRIZ','OR-1/2','2024-04-01',600,null,null,'BOLETO'),"
        "('FILIAL','OR-1/3','2024-04-01',600,null,null,'Alheio')");
    const QStringList corpo = CorpoDeDocumento(
        {.Tabela = "Venda", .Empresa = "MATRIZ", .Numero = "OR-1", .Cliente = "PADARIA SOL", .Placa = "ABC1234"});
    // Reading the HTML back as plain text decodes its entities and evens out the spacing, so the
    // checks do not depend on layout. The client's name survives only if it was escaped.
    const QString texto = QTextDocumentFragment::fromHtml(corpo.join('\n')).toPlainText().simplified();
    // The items total 1.234,50, the discount is 34,50 and 1.200,00 remains. The paid title shows
    // its expected 600,00 and not the 580,00 received.
    for (const char* trecho : {"Razão Social : SOL <&> LTDA", "7 Forno( Prazo:5 dias ) 1 1.234,50", "Marca : KOMBI",
                               "Observação:urgente", "Pago:02/03/2024 R$:600,00 CARTÃO",
                               "Pag a Vencer :OR-1/2 Venc:01/04/2024 R$:600,00", "1.234,50 34,50 1.200,00"}) {
        EXPECT_TRUE(texto.contains(trecho)) << trecho << " in " << texto.toStdString();
    }
    EXPECT_FALSE(texto.contains("Alheio"));
}

}  // namespace
}  // namespace torvic
