/*
 * Drives SolicitaLiberacao through its dialogs and checks who may release an action, with what
 * secret, and what reaches the log. The fixture stores two supervisors beside the logged-in ANA. A
 * test adjusts the request or a vendedor row and queues on the robot the windows and messages it
 * expects; this has to come before the call, which returns only when the dialog is done. Taking
 * the right from ANA with DefineDireito is what makes the dialog appear in many of the tests.
 */
#include "common/dialogs/liberacao.h"

#include "common/chaves/direitos.h"
#include "platform/system/segredo.h"
#include "platform/widgets/controles.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

constexpr char Direito[] = "CprExcluirReceber";

class Liberacao : public TTesteComUsuario {
protected:
    Liberacao() {
        static const QString senha = CodificaSenha("ABC");
        // CAIO holds the right too, but is dismissed and has no password, so he must neither be
        // listed nor count as somebody who can release.
        TcDb->Rede.Executa(
            {"insert into vendedor (id_vendedor, apelido, tipousuario, direitosenha, demissao) values"
             " (50, 'BETO', 'SUPERVISOR', ?, null), (51, 'CAIO', 'SUPERVISOR', null, '2020-01-01')",
             senha});
        GravaDireito(50, Direito, true);
        GravaDireito(51, Direito, true);
    }

    static void Muda(const QString& apelido, const TSql& atribuicao) {
        TcDb->Rede.Executa({"update vendedor set ? where apelido=?", atribuicao, apelido});
    }

    static void Responde(QWidget& janela, const QString& senha) {
        ControleDe<TCombo>(janela)->DefineTexto("BETO");
        Preenche(ControleDe(janela, "Senha"), senha + "\n");
    }

    TLiberacao pedido{.Titulo = "Excluir", .Chave = Direito, .TextoLog = "título 7"};
    TRobo robo;
};

TEST_F(Liberacao, AnEntitledUserNeedsNobodyAndWithNobodyEntitledItIsRefused) {
    EXPECT_TRUE(SolicitaLiberacao(pedido));
    EXPECT_TRUE(LinhasDoLog("Excluir").value(0).endsWith("título 7\r\nUsuário Logado:ANA"));
    DefineDireito(Direito, false);
    GravaDireito(50, Direito, false);
    robo.Ok("nenhum usuário tem direito a liberar [Excluir]");
    EXPECT_FALSE(SolicitaLiberacao(pedido));
}

TEST_F(Liberacao, ASupervisorGivesPasswordAndReason) {
    QString motivo, liberador;
    pedido.Liberador = &liberador;
    pedido.Chave = "supervisor";
    pedido.PedirMotivo = true;
    pedido.Motivo = &motivo;
    robo.Janela("Excluir [ SUPERVISOR ]",
                [](QWidget& janela) {
                    const QStringList nomes = ControleDe<TCombo>(janela)->Itens();
                    EXPECT_TRUE(nomes.contains("ANA") && !nomes.contains("CAIO"));
                    // Two Enters are typed: the first goes on to the reason, the second confirms
                    // with it empty. The reason is demanded before the password is checked, hence
                    // the order of the two messages. The reason typed next is kept while the
                    // password is entered again.
                    Responde(janela, "errada\n");
                    Digita(janela, "engano\n");
                    SalvaPng(janela, "liberacao");
                    Responde(janela, "abc\n");
                })
        .Ok("tem que preencher o motivo")
        .Ok("senha incorreta");
    EXPECT_TRUE(SolicitaLiberacao(pedido));
    EXPECT_EQ(motivo, "engano");
    EXPECT_EQ(liberador, "BETO");
    EXPECT_TRUE(LinhasDoLog("Excluir [ SUPERVISOR ]").value(0).endsWith("7\r\nJustificativa:engano\r\nLiberador:BETO"));
}

TEST_F(Liberacao, ABlankAtTheEndOfAPasswordKeepsNobodyFromReleasing) {
    DefineDireito(Direito, false);
    // The typed blank must not matter whether the stored password has one or not. Letter case does
    // not matter either, as abc matches ABC.
    for (const char* guardada : {"ABC ", "ABC"}) {
        Muda("BETO", {"direitosenha=?", CodificaSenha(guardada)});
        robo.Janela("Excluir", [](QWidget& janela) { Responde(janela, "abc "); });
        EXPECT_TRUE(SolicitaLiberacao(pedido)) << guardada;
    }
}

TEST_F(Liberacao, TheEnterOfATypedNameGoesToThePassword) {
    DefineDireito(Direito, false);
    robo.Janela("Excluir", [](QWidget& janela) {
        Digita(janela, "b");
        QCoreApplication::processEvents();  // opens the list
        // The Enter after the name must both accept it from the open list and move the focus, or
        // abc would not reach the password.
        Digita(janela, "eto\nabc\n");
    });
    EXPECT_TRUE(SolicitaLiberacao(pedido));
}

TEST_F(Liberacao, AMistypedPasswordIsTypedAgainWhereItStood) {
    DefineDireito(Direito, false);
    robo.Janela("Excluir",
                [](QWidget& janela) {
                    Responde(janela, "abd");
                    // No field is chosen here: after the message the focus must be back on the
                    // password, and the new text must take the place of abd.
                    Digita(janela, "abc\n");
                })
        .Ok("senha incorreta");
    EXPECT_TRUE(SolicitaLiberacao(pedido));
}

TEST_F(Liberacao, ADiscountMustBeWithinTheReleasersLimit) {
    // Limits are inclusive: 5 passes on ANA's own limit without a dialog, 10 needs BETO, and 12 is
    // refused despite his correct password.
    Muda("ANA", "descontopercentual=5");
    Muda("BETO", "descontopercentual=10");
    const auto beto = [](QWidget& janela) { Responde(janela, "abc"); };
    pedido.Desconto = 5;
    EXPECT_TRUE(SolicitaLiberacao(pedido));
    pedido.Desconto = 10;
    robo.Janela("Excluir", beto);
    EXPECT_TRUE(SolicitaLiberacao(pedido));
    pedido.Desconto = 12;
    robo.Janela("Excluir", beto).Ok("insuficiente");
    EXPECT_FALSE(SolicitaLiberacao(pedido));
    EXPECT_EQ(LinhasDoLog("Desconto Liberação").size(), 1);
}

TEST_F(Liberacao, AFormulaReplacesThePasswordAndMustGiveAWholeNumber) {
    DefineDireito(Direito, false);
    Muda("BETO", "algoritimo='A*B+E'");
    robo.Janela("Excluir",
                [](QWidget& janela) {
                    // The number is read once and used after a failed try, so a wrong answer must
                    // not draw a new one. For 53812, A*B+E is 5*3+2 = 17.
                    const QString n = ControleDe<QLabel>(janela, "PnNumeroRandomico")->text();
                    Responde(janela, "abc");
                    Responde(janela, QString::number(n[0].digitValue() * n[1].digitValue() + n[4].digitValue()));
                })
        .Ok("senha incorreta");
    EXPECT_TRUE(SolicitaLiberacao(pedido));

    // A/10 can give a fraction such as 0.5, and A/0 an error whose Value is 0. The answer 0 must
    // match neither, so the result can't be truncated and ErrorCode can't be ignored.
    for (const char* formula : {"A/10", "A/0"}) {
        Muda("BETO", {"algoritimo=?", formula});
        robo.Janela("Excluir", [](QWidget& janela) { Responde(janela, "0"); }).Ok("senha incorreta");
        EXPECT_FALSE(SolicitaLiberacao(pedido));
    }
    EXPECT_TRUE(LinhasDoLog("Desconto Liberação").value(0).contains("Tentativa com Senha Errada"));
}

TEST_F(Liberacao, ANoteIsAcknowledgedByTheUserAlone) {
    DefineDireito(Direito, false);
    pedido.Nota = "Cliente com restrição";
    pedido.PedirMotivo = true;
    robo.Janela(pedido.Nota, [](QWidget& janela) {
        SalvaPng(janela, "liberacao_nota");
        // The first Enter only moves on to the password, which is ANA's own. No releaser is
        // picked, and no reason is typed although PedirMotivo is set.
        Digita(janela, QString("\n") + SenhaDeAna + "\n");
    });
    EXPECT_TRUE(SolicitaLiberacao(pedido));
}

}  // namespace
}  // namespace torvic
