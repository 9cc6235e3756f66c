// A month in the firm, by keys and clicks alone: one job's money crosses every area, and each must find what the one
// before it left.

#include <QAbstractItemView>
#include <QTest>
#include <QTreeWidget>

#include "activities/mensageiro/dialogo.h"
#include "activities/mensageiro/painel_usuarios.h"
#include "activities/organizador/organizador.h"
#include "app/firma_de_teste.h"
#include "config/global/configuracao_global.h"
#include "finance/acordos/form_acordo.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/cartas/form_carta.h"
#include "finance/condicoes/pagamento_venda.h"
#include "finance/dre/form_dre.h"
#include "maintenance/arquivamento/arquivamento.h"
#include "maintenance/correio/email_enviar.h"
#include "maintenance/troca/antena.h"
#include "platform/system/segredo.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/prospectos/cliente_potencial.h"
#include "reports/visor/visores.h"
#include "support/banco.h"
#include "support/consultas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"
#include "support/servidor.h"
#include "support/servidor_ftp.h"
#include "support/servidor_smtp.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using TOrganizador = TOstrelaOrganizerGestaoAtividade;

// Drives the program through its forms for a firm of two users, from a prospect to an agreement
// over its late slips, checking papers, mail, the bank's return and the database on the way. Steps
// hand their work on through the database, so their order in the test matters: each looks for what
// an earlier one stored. Answers to dialogs are given to robo before the click that brings them
// up. The list of titles read after the agreement is the yardstick for archiving, for the transfer
// to the head office and for the restored backup.
class Mes : public TTesteDaFirma {
protected:
    // One text to type into one field of one settings page. A line break in Texto moves on to the
    // next field, so a single entry can fill several neighbours.
    struct TAjuste {
        QString Pagina, Campo, Texto;
    };

    // Saves all the adjustments in one visit to the form. The handler must be in place before the
    // menu item is clicked, and the answer to the saved message before Salvar.
    void Configura(const std::vector<TAjuste>& ajustes) {
        robo.Janela<TConfiguracaoGlobal>([&](TConfiguracaoGlobal& form) {
            for (const auto& [pagina, campo, texto] : ajustes) Preenche(form.Revela(pagina, campo), texto);
            robo.Ok("Alterações Gravadas");
            Clica(form, "Salvar");
        });
        Aciona("Utilitários", "Configuração");
    }

    // Looks through nested tab widgets too, since findChildren descends the whole tree. A title
    // that matches no tab changes nothing, so a misspelt one shows up only in the step that
    // follows.
    static void VaiParaAba(QWidget& janela, const QString& titulo) {
        for (QTabWidget* abas : janela.findChildren<QTabWidget*>()) {
            for (int i = 0; i < abas->count(); ++i) {
                if (abas->tabText(i) == titulo) abas->setCurrentIndex(i);
            }
        }
    }

    /// Expects a preview that holds those texts, with nothing cut or overprinted.
    void EsperaImpresso(const QString& nome, const std::vector<std::string>& trechos) {
        // Captures by copy because the handler runs after this method has returned, when its
        // parameters no longer exist.
        robo.Janela<TVisorRelatorio>([=](TVisorRelatorio& visor) { ConfereImpresso(visor, nome, trechos); });
    }

    // The picture is saved before the checks, so a failing paper can be looked at. In the expected
    // texts a bar separates the cells of a row, as in "Totais | 666,67 | 684,00".
    static void ConfereImpresso(TVisorRelatorio& visor, const QString& nome, const std::vector<std::string>& trechos) {
        SalvaPng(visor.Documento(), "mes_" + nome);
        const std::string texto = TextoDoDocumento(visor.Documento()).toStdString();
        for (const std::string& trecho : trechos) EXPECT_THAT(texto, HasSubstr(trecho));
        EXPECT_EQ(DefeitosDoDocumento(visor.Documento()), QStringList()) << qPrintable(nome);
    }

    // Gives the current user a sector, then creates Bruno with the password and the rights that
    // the later sessions depend on. He is saved before the rights are granted.
    void CadastraEquipe() {
        Aciona("Utilitários", "Direitos");
        TForm& form = *FormAberto<TCadastroVendedor>();
        Clica(form, "Alterar");
        Preenche(ControleDe(form, "setor"), "Diretoria\n");
        Clica(form, "Gravar");
        Clica(form, "Incluir");
        // The text goes field by field from wherever the form put the focus; the empty line leaves
        // the third field as it is.
        Digita(form, "Bruno Lima\nBruno\n\nFinanceiro\n");
        VaiParaAba(form, "Acesso");
        // The password is typed twice, the second time into the field that follows.
        Preenche(ControleDe(form, "Senha Nova"), "b1\nb1\n");
        Preenche(ControleDe(form, "emailassinatura"), "bruno@aurora.com\n");
        Clica(form, "Gravar");
        VaiParaAba(form, "Direitos");
        robo.Sim("concede todos");
        Clica(form, "Conceder todos");
        Clica(form, "Saída");
    }

    void PassaPara(const QString& usuario, const QString& senha) {
        TrocaUsuario();
        Entra(usuario, senha);
    }

    // Registers the bakery as a prospect and converts it into a client. Its name, address and
    // e-mail come back later in the activity, the collection letter and the mail with the slips.
    void ConquistaCliente() {
        Aciona("Tabelas", "Client Potêncial");
        TForm& form = *FormAberto<TClientePotencial>();
        Clica(form, "Incluir");
        // The last check digit is wrong on purpose. For 45723174/0001 the weighted sums are 175
        // and 187; modulo 11 they leave 10 and 0, which gives the digits 1 and 0, so the number
        // must end in 10 and not in 11.
        Digita(form, "Padaria Bom Dia\nPadaria Bom Dia Ltda\n\n45723174000111\n");
        Preenche(ControleDe(form, "endereco"), "Avenida Brasil\n1200\n\n\nGuanabara\nCampinas\nSP\n13073001\n");
        Preenche(ControleDe(form, "email1"), "contas@bomdia.com");
        robo.Ok("inválido");
        Clica(form, "Gravar");
        // Only the number is corrected; the second Gravar must find the other fields still filled
        // in.
        Preenche(ControleDe(form, "cgc"), "45723174000110");
        Clica(form, "Gravar");
        // Two questions follow one click, so both answers are queued before it.
        robo.Sim("deseja converter").Nao("marcar visita");
        Clica(form, "Converter");
        Clica(form, "Saída");
    }

    // The form stays open and belongs to the caller's step, which closes it when done.
    TForm& AbreOrganizador() {
        Clica(Menu(), "Ostrela");
        return *FormAberto<TOrganizador>();
    }

    /// There is one activity, on the tree's last node.
    static void EscolheAtividade(TForm& janela) {
        // End acts on the widget with the focus, so the tree needs it first. The follow-up grid
        // may take a while to show, hence the wait instead of an immediate check.
        Foco(ControleDe<QTreeWidget>(janela));
        Tecla(janela, Qt::Key_End);
        ASSERT_TRUE(EsperaAte([&] { return ControleDe(janela, "DbgAcompanhamento")->isVisible(); }));
    }

    // Ana opens an activity worth 1.000 under her own name, then makes Bruno responsible for it.
    // The value is what is later split into slips, and the new responsible is what the test reads
    // from the concluded activities.
    void EncaminhaServico() {
        TForm& janela = AbreOrganizador();
        Tecla(janela, Qt::Key_Insert);
        Digita(janela, "Padaria Bom Dia\n");
        Digita(janela, "Cardápios\n");
        Digita(janela, "500 em papel couché");
        Preenche(ControleDe(janela, "Responsável :"), "ANA");
        Preenche(ControleDe(janela, "Valor :"), "1.000");
        Clica(janela, "Siga");
        // The activity just saved has to be selected in the tree before it can be handed over.
        EscolheAtividade(janela);
        Clica(janela, "Responsabilizar");
        Digita(janela, "BRUNO\nEntregue e cobre");
        Clica(janela, "Siga");
        janela.close();
    }

    /// Three slips, due on 25 March, 4 April and 14 April.
    void CobraEConclui() {
        TForm& janela = AbreOrganizador();
        EscolheAtividade(janela);
        VaiParaAba(janela, "Pagamento");
        robo.Janela<TPagamentoVenda>([](TPagamentoVenda& form) {
            // Ten days between instalments and three of them, which gives the dates above.
            Preenche(ControleDe(form, "EdFrequencia"), "10\n3\n");
            Preenche(ControleDe(form, "Forma de pag parcelas"), "bol\nven\nven\n");
            Tecla(form, Qt::Key_F7);
            Tecla(form, Qt::Key_F8);
        });
        Clica(janela, "Associar Pagamento no Financeiro");
        // The handlers are nested because the preview opens from within the slip form's Siga, and
        // the mail form from within the preview.
        robo.Janela<TBoletoBancario>([&](TBoletoBancario& form) {
            robo.Janela<TVisorRelatorio>([&](TVisorRelatorio& visor) { EnviaPorEmail(visor); });
            Clica(form, "Siga");
        });
        Clica(janela, "Boleto");

        VaiParaAba(janela, "Acompanhamento");
        auto* grade = ControleDe<TGrade>(janela, "DbgAcompanhamento");
        // Finds Bruno's row anew at each call, since the grid may have changed after the first
        // Siga. The attendant's name picks the row because the activity has also been in Ana's
        // hands.
        const auto aciona = [&](const char* coluna) {
            DuploClique(grade, static_cast<int>(TextosDaColuna(grade, "atendente").indexOf("BRUNO")), coluna);
        };
        aciona("ciente");
        Clica(janela, "Siga");
        aciona("fim");
        Digita(janela, "Entregue");
        Clica(janela, "Siga");
        janela.close();
    }

    /// At first as on a workstation to which nobody copied the key.
    void EnviaPorEmail(TVisorRelatorio& visor) {
        robo.Janela<TFormEmailEnviar>([&](TFormEmailEnviar& form) {
            auto* sugestoes = ControleDe<TCombo>(form, "Sugestões de destino");
            Foco(sugestoes);
            Tecla(form, Qt::Key_Down);
            // Typing a letter in a Qt item view jumps to the entry that begins with it, here the
            // bakery, whose address the test expects as the recipient.
            QTest::keyClick(sugestoes->view(), Qt::Key_P);
            QTest::keyClick(sugestoes->view(), Qt::Key_Return);
            Preenche(ControleDe(form, "Assunto"), "Boletos");
            const QString chave = CaminhoPrograma(ArquivoChave);
            // With the key file moved away the first Enviar must end in a message that names it.
            // Once the file is back, the same form, still filled in, must send.
            QFile::rename(chave, chave + ".fora");
            robo.Ok(ArquivoChave);
            Clica(form, "Enviar");
            QFile::rename(chave + ".fora", chave);
            Clica(form, "Enviar");
        });
        Clica(visor, "E-mail");
    }

    // Issues the slips as a batch from the accounts form and declines the question about the
    // remittance of batch 1. The test then expects the titles to be numbered 1 to 3.
    void Remete(TCprContas& contas) {
        robo.Janela<TBoletoBancario>([&](TBoletoBancario& form) {
            Clica(form.CkLote);
            robo.Nao("remessa do lote 1");
            Clica(form, "Siga");
        });
        Clica(contas, "Boleto");
    }

    // Opens the first colleague on the panel and then looks the dialogue up by name, so the first
    // row has to be that colleague. The dialogue is left open for the caller.
    TRumbelDialogo& ConversaCom(const QString& colega) {
        Clica(Menu(), "Rumbell");
        TForm& painel = *FormAberto<TRumbellUsuario>();
        ControleDe<QListWidget>(painel, "Tree")->setCurrentRow(0);
        Tecla(painel, Qt::Key_Return);
        return *TRumbelDialogo::Aberto(colega);
    }

    /// On 15 April two slips are late, by 11 days and by one: 2% and 0,1% a day make 666,67 into 684,00.
    void CobraENegocia() {
        // The messenger is opened first so that there is a panel for the accounts form to
        // minimise. The amounts come to 333,33 x 1,031 = 343,66 and 333,34 x 1,021 = 340,34,
        // together 684,00.
        Clica(Menu(), "Rumbell");
        Aciona("Cobrança", "Cobrança");
        TCobranca& mesa = *FormAberto<TCobranca>();
        // Nothing is done in the accounts form: opening it is enough for the check on the panel
        // below.
        robo.Janela<TCprContas>([](TCprContas&) {});
        Clica(mesa, "Contas a Receber");
        EXPECT_TRUE(FormAberto<TRumbellUsuario>()->isMinimized()) << "it would cover the amounts";

        robo.Janela<TFormCarta>([&](TFormCarta& form) {
            robo.Sim("telefone de exemplo");
            EsperaImpresso("carta", {"RUA BARÃO DE JAGUARA, 950, CENTRO CAMPINAS - SP Cep:13015-001\n",
                                     "AVENIDA BRASIL, 1200", "Totais | 666,67 | 684,00"});
            robo.Sim("registra o envio de 1");
            Clica(form, "Imprimir");
        });
        Clica(mesa, "Carta");

        robo.Janela<TFormAcordo>([&](TFormAcordo& form) {
            // After 84 down, 600,00 remain for four instalments of 150,00. The down payment counts
            // as the first of five, so the first instalment is CO-02/05 and the last falls on 15
            // August.
            Preenche(form.Entrada, "84");
            Preenche(form.Parcelas, "4\n");
            robo.Sim("peça a baixa deles ao banco");
            Clica(form, "Confirmar");
            EsperaImpresso("acordo", {"Total negociado | 684,00"});
            Clica(form, "Imprimir");
            EsperaImpresso("carne", {"CO-02/05-00000001", "15/08/2024", "150,00"});
            Clica(form, "Carnê");
        });
        Clica(mesa, "Parcelamento");
        Clica(mesa, "Saída");
    }

    // The choice of listing is a panel inside the accounts form, not a window of its own, and the
    // preview stays open to be fetched with FormAberto. The 600,00 equals the four instalments of
    // 150,00.
    static void ConfereListagem(TCprContas& contas) {
        Clica(contas, "Imprimir");
        auto* lista = ControleDe<QListWidget>(*contas.PainelAberto());
        lista->setCurrentItem(lista->findItems("Listagem Sintética", Qt::MatchExactly).at(0));
        Clica(contas, "Siga");
        auto* visor = FormAberto<TVisorRelatorio>();
        ASSERT_TRUE(visor);
        ConfereImpresso(*visor, "listagem", {"CO-05/05-00000001", "600,00"});
        visor->close();
    }

    // March to August gives six monthly columns and a total: the slip paid in March, the 84,00
    // down in April and four instalments, 333,33 + 84,00 + 4 x 150,00 = 1.017,33. It runs again on
    // the restored database, where the figures must be the same.
    void ConfereResultado() {
        Aciona("Relatórios", "DRE");
        TForm& form = *FormAberto<TFormDre>();
        Preenche(ControleDe(form, "Início"), "01032024");
        Preenche(ControleDe(form, "Fim"), "31082024");
        Clica(form, "Executar");
        EsperaImpresso("dre", {"(+) Vendas | 333,33 | 84,00 | 150,00 | 150,00 | 150,00 | 150,00 | 1.017,33"});
        Clica(form, "Preview");
        form.close();
    }

    // Archives or brings back what was received in March, depending on the menu item. The one
    // record is the first slip, paid on 25 March; the agreement's titles fall outside the period.
    void TransfereMarco(const QString& botao) {
        robo.Janela<TArquivamento>([&](TArquivamento& form) {
            ControleDe<TListaMarcavel>(form, "CkContas")->Marca("Contas Recebidas");
            Preenche(ControleDe(form, "Início"), "01032024\n31032024");
            robo.Sim("Histórico").Ok("Registros transferidos: 1");
            Clica(form, "Siga");
        });
        Aciona("Utilitários", botao);
    }

    /// Both sides register the two companies, and differ in which they are.
    void LigaATroca(const QString& estaEmpresa) {
        robo.Janela<TTabelaEmpresa>([](TTabelaEmpresa& form) {
            Clica(form, "Incluir");
            Digita(form, "Sede\nSede\nAurora Sede Ltda\n");
            Clica(form, "Gravar");
        });
        Aciona("Tabelas", "empresa");
        const TContaFtp conta = ftp.Conta();
        // The head office is SEDE on both sides; the last field says which company this database
        // is.
        Configura({{"PgFtpantena", "enderecoftp", conta.Endereco + "\n" + conta.Usuario + "\n" + conta.Senha},
                   {"PgFtpantena", "CbEmpresaMatriz", "SEDE"},
                   {"PgFtpantena", "CbEmpresaFilial", estaEmpresa}});
    }

    // Fills in what sending and receiving have in common and leaves the rest to the caller.
    // Capturing by reference works here because the form opens and closes within Aciona.
    void Troca(const QString& botao, const std::function<void(TAntena&)>& resto) {
        robo.Janela<TAntena>([&](TAntena& form) {
            Clica(form, botao);
            Digita(form, "01032024\n");
            resto(form);
        });
        Aciona("Utilitários", "FTP");
    }

    // Every title as one line of text. Record numbers are left out, so that lists from different
    // databases can be compared.
    static QStringList Livro() {
        return ColunasDosTitulos("documento,empresa,tipo,datavencimento,valorprevisto,valorreal", "1=1");
    }

    // A member, so that it outlives both sides of the exchange: the branch leaves its file here
    // before the head office exists.
    const TServidorFtp ftp;
};

TEST_F(Mes, FromAProspectToTheHeadOfficeAndBackFromABackup) {
    AbreComoAna();
    const TServidorSmtp correio(TSegurancaSmtp::Nenhuma);
    CadastraEmpresa();
    CadastraConta();
    CadastraEquipe();
    for (const char* opcao : {"rumbelativo", "ostrelavalorvisivel", "ostrelasolucaodataretorno", "emailenviarpdf"})
        DefineInterruptor(opcao);
    // The 2 and the 0,1 are the fine and the daily interest behind the 684,00. The mail settings
    // point to the local server started above.
    Configura({{"PgVariaveisGlobais", "multaatraso", "2\n0,1"},
               {"PgVidadocliente", "vendacontacliente", "ITAÚ"},
               {"PgEmail", "servidor", "127.0.0.1\n" + correio.Conta().Porta + "\nN\nfirma@aurora.com\ns3nha"}});
    ConquistaCliente();
    EncaminhaServico();

    PassaPara("BRUNO", "b1");
    CobraEConclui();
    EXPECT_EQ(Valor("select responsavel from concluid"), "BRUNO");
    EXPECT_EQ(correio.Recebido("rcpt"), "contas@bomdia.com");
    EXPECT_TRUE(correio.Recebido("partes").endsWith("%PDF"));
    EmContasAReceber([&](TCprContas& contas) { Remete(contas); });
    // 1.000 does not divide by three: two slips get 333,33 and the last takes the odd cent.
    ASSERT_THAT(ColunasDosTitulos("numerodocumento,valorprevisto"), ElementsAre("1|333,33", "2|333,33", "3|333,34"));

    // The return is read the day after the payment, which was made on the due date, so the amount
    // carries no fine.
    FixaRelogio({2024, 3, 26});
    EmContasAReceber([&](TCprContas& contas) {
        EXPECT_THAT(LeRetorno(contas, {.NossoNumero = "1", .Valor = 333.33_rs, .Pagamento = {2024, 3, 25}}),
                    HasSubstr("AT-00000001/a0-F01"));
    });
    Digita(ConversaCom("ANA"), "A padaria pagou a primeira\n");

    // The clock moves before Ana logs in; this date makes the two open slips 11 days and one day
    // late.
    FixaRelogio({2024, 4, 15});
    PassaPara("ANA", "123");
    TRumbelDialogo& conversa = ConversaCom("BRUNO");
    EXPECT_TRUE(ControleDe<QTextEdit>(conversa, "rich")->toPlainText().contains("A padaria pagou a primeira"));
    conversa.close();
    CobraENegocia();
    EmContasAReceber(ConfereListagem);
    ConfereResultado();

    const QStringList livro = Livro();
    // The paid slip plus the five titles of the agreement; the two slips it replaced are no longer
    // listed.
    ASSERT_EQ(livro.size(), 6);
    TransfereMarco("Arquivar");
    // The paid slip comes first in the list, so exactly that line must be missing. Once brought
    // back it may take another place, so the next comparison ignores order.
    EXPECT_EQ(Livro(), livro.mid(1));
    TransfereMarco("Ativar");
    EXPECT_THAT(Livro(), testing::UnorderedElementsAreArray(livro));

    LigaATroca("AURORA");
    Troca("Enviar Movimento para Matriz", [&](TAntena& form) {
        robo.Ok("[Aurora.zip] enviado");
        Digita(form, "\n");
    });
    // Taken after the exchange was set up and before the database is replaced, while Ana's session
    // is still open.
    FazBackup();

    // The head office, on its first day.
    TrocaUsuario();
    // From here on the database is a new one: user, company and exchange settings have to be
    // entered again.
    PreparaBancoEstruturado();
    FixaRelogio({2024, 4, 15});
    AbreComoAna();
    CadastraEmpresa();
    LigaATroca("SEDE");
    TcDb->ArqCaptura.Parametros = BancoDeTeste("captura");
    Troca("Receber dados das Filiais", [&](TAntena& form) {
        robo.Ok("danfe da empresa [Aurora] está vazio").Ok("concluída com Sucesso");
        Digita(form, "\n\n");
    });
    // The new database had no titles of its own, so equal lists mean that none was lost, added or
    // altered on the way.
    EXPECT_THAT(Livro(), testing::UnorderedElementsAreArray(livro));

    // The branch's backup makes a new computer into the branch.
    Restaura();
    // The message may appear or not; neither fails the test.
    robo.Tolera("desligado de maneira incorreta");
    Abre();
    // Logging in as Bruno shows that users and passwords came with the backup, and the mail
    // password must still be readable.
    Entra("BRUNO", "b1");
    EXPECT_THAT(Livro(), testing::UnorderedElementsAreArray(livro));
    EXPECT_EQ(LeContaEmail().Senha, "s3nha");
    ConfereResultado();
}

}  // namespace
}  // namespace torvic
