/*
 * Drives the forms for rows of clipot as a user would, by field name and button caption, and then
 * reads the tables back with SQL to see what was really stored. The fixture leaves a single
 * prospect with two contacts and an empty cliente table, and the tests add the clients, titles,
 * activities or visits that their rule turns on. Dialogs are answered by robo, so each expected
 * question, message or window has to be queued before the click or key that raises it. Several
 * tests change a row by SQL while its form is open, to show that the form acts on the stored data
 * and not on what it loaded earlier.
 */
#include "apoio.h"
#include "core/estado/variaveis.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/vida_cliente.h"
#include "registry/fornecedores/cadastro_fornecedor.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/prospectos/cliente_potencial.h"
#include "reports/textos.h"

namespace torvic {
namespace {

// The member initialisers run before the constructor body, so navegacao has saved the global
// Navegacao by the time AgendaExecutar is replaced. The new callback captures this, and the
// rollback takes it out of the global again when the fixture ends.
class Prospecto : public TTesteComUsuario {
protected:
    Prospecto() {
        Sql("delete from cliente");
        // The id is given as 4 because the insertion test looks for the next prospect under
        // id_cliente 5. The CPF is stored with its punctuation, while other tests enter the same
        // digits bare.
        Sql("insert into clipot (id_cliente,fantasia,nome,empresa,vendedor,cpf,email,referencia) values "
            "(4,'MERCADO LUA','LUA LTDA','MATRIZ','ANA SOUZA','529.982.247-25','lua@exemplo.com','LOJA 2')");
        // RUI goes in before EVA, so a list that shows EVA first must have been sorted.
        Sql("insert into clipotcontato (fantasia,contato) values ('MERCADO LUA','RUI'),('MERCADO LUA','EVA')");
        Navegacao.AgendaExecutar = [this](const QString& nome) { agendas << nome; };
    }

    // Covers the whole of Navegacao, so a test may also replace another callback, such as
    // CriarEmail, with one that refers to its own local variables.
    const QScopedValueRollback<TNavegacao> navegacao{Navegacao};
    QStringList agendas;
    TRobo robo;
};

// Answering no to the first question must end the call without a form. The second call answers yes
// and gets the form, where three bad values are refused in turn before the record is stored.
TEST_F(Prospecto, AnUnknownNameIsAddedOnlyWhenAskedForAndSound) {
    DefineInterruptor("clipotemailobriga");
    Sql("insert into situacao (situacao) values ('QUENTE')");
    robo.Nao("[padaria] não está cadastrado");
    TClientePotencial::EditarCliente({"padaria"});

    robo.Sim("Deseja incluir").Janela<TClientePotencial>([](TClientePotencial& form) {
        // Each tuple holds a field, a value to be refused and one to be accepted. Their order must
        // match the three messages queued below. The last bad value, 52998224725, has the same
        // digits as 529.982.247-25 of MERCADO LUA, so the duplicate has to be found whatever the
        // punctuation.
        for (const auto& [campo, errado, certo] : {std::tuple{"email", "", "p@exemplo.com"},
                                                   {"cep", "400", "40020000"},
                                                   {"cpf", "52998224725", "11144477735"}}) {
            // Filling apelido after the bad value means the refused field was not the last one
            // touched, so the focus check shows that the refusal led back to it.
            PreencheCampos(form, {{campo, errado}, {"apelido", "ZE"}});
            Clica(form, "Gravar");
            EXPECT_EQ(Focado(form), campo);
            PreencheCampos(form, {{campo, certo}});
        }
        PreencheCampos(form, {{"situacao", "QUENTE"}, {"concorrentevalor", "1.500"}});
        Clica(form, "Gravar");
    });
    // These are queued after the window but before EditarCliente, since the messages appear while
    // the window's own steps are running.
    robo.Ok("E-mail não pode ficar em Branco").Ok("8 dígitos").Ok("já cadastrado em cliente potencial [MERCADO LUA]");
    TClientePotencial::EditarCliente({"padaria"});
    // The typed name comes back in capitals in both fantasia and nome, and 1.500 is read with the
    // dot as a thousands separator, giving 1500.
    EXPECT_EQ(Linhas("select fantasia,nome,date(inclusao),situacao,concorrentevalor from clipot where id_cliente=5"),
              "PADARIA|PADARIA|15/03/2024|QUENTE|1500");
}

TEST_F(Prospecto, ARenameLeavesAClientOfThatNameItsHistory) {
    Sql("insert into agenda (fantasia) values ('MERCADO LUA')");
    for (const char* tabela : {"atendcli", "concluid", "recpag"})
        Sql({"insert into ? (cliente) values ('MERCADO LUA')", Identificador(tabela)});
    // The tables are joined without a condition, so the result is one line only while each holds
    // exactly one row. The prospect has two contacts, which is why clipotcontato is reduced to its
    // min(fantasia) in a subquery.
    const TSql nomes =
        "select (select min(fantasia) from clipotcontato),fantasia,atendcli.cliente,concluid.cliente,recpag.cliente "
        "from agenda,atendcli,concluid,recpag";
    TAberto<TClientePotencial> form;
    const auto renomeia = [&](const QString& nome) {
        robo.Sim("passa a se chamar");
        PreencheCampos(form, {{"fantasia", nome}});
        Clica(form, "Gravar");
        return Linhas(nomes);
    };
    // No client is called MERCADO LUA, so the contacts, visit, activities and title all follow the
    // prospect to its new name.
    EXPECT_EQ(renomeia("LUA"), "LUA|LUA|LUA|LUA|LUA");
    EXPECT_EQ(ControleDe<TGrade>(form, "visitas")->Dataset()->Total(), 1);
    // From here the rows under LUA may belong to this client. The next rename therefore takes only
    // the prospect's own contacts to SOL and leaves the other four tables as they are.
    Sql("insert into cliente (fantasia) values ('LUA')");
    EXPECT_EQ(renomeia("SOL"), "SOL|LUA|LUA|LUA|LUA");

    robo.Sim("confirma a exclusão de [SOL]");
    Clica(form, "Excluir");
    // The deletion goes through because nothing is recorded under SOL any more, and it takes the
    // contacts along with the prospect.
    EXPECT_EQ(Linhas("select recno from clipot union all select recno from clipotcontato"), "");
}

// The opposite case to a client having the old name: here the new name is a client's, and whatever
// the rename carried over would end up as that client's.
TEST_F(Prospecto, AMistypedNameHandsNothingToTheClientWhoHasIt) {
    Sql("insert into cliente (fantasia) values ('SOL')");
    TAberto<TClientePotencial> form;
    const auto renomeia = [&](const QString& nome) {
        PreencheCampos(form, {{"fantasia", nome}});
        Clica(form, "Gravar");
    };
    Sql("insert into recpag (cliente,tipo) values ('MERCADO LUA','2')");
    // The rename is confirmed first and refused afterwards, so both dialogs are queued in that
    // order for a single save.
    robo.Sim("passa a se chamar").Ok("[SOL] já é cliente, e ficaria com os títulos");
    renomeia("SOL");
    EXPECT_EQ(Linhas("select fantasia from clipot union all select cliente from recpag"), "MERCADO LUA;MERCADO LUA");
    Sql("delete from recpag");
    Sql("insert into atendcli (cliente) values ('MERCADO LUA')");
    robo.Sim("passa a se chamar").Ok("[SOL] já é cliente");
    renomeia("SOL");
    Sql("delete from atendcli");
    // With neither title nor activity left there is nothing to hand over, and the same rename is
    // accepted although the client SOL still exists.
    robo.Sim("passa a se chamar");
    renomeia("SOL");
    EXPECT_EQ(Linhas("select fantasia from clipot"), "SOL");
}

/// A supplier who may buy too, or somebody's own business.
TEST_F(Prospecto, TheDebtOfOneStaysWhenTheSupplierOrStaffOfThatNameIsRenamed) {
    Sql("insert into fornec (id_fornecedor,fantasia,empresa) values (5,'MERCADO LUA','MATRIZ')");
    Sql("insert into vendedor (id_vendedor,nome,apelido,empresa) values (9,'MERCADO LUA','LUA','MATRIZ')");
    // Three titles under one name that differ only in tipo. Their insertion order matters, because
    // the final check reads them by recno.
    Sql("insert into recpag (cliente,tipo) values ('MERCADO LUA','2'),('MERCADO LUA','1'),('MERCADO LUA','5')");
    const auto renomeia = [](TCadastro& form, const char* campo, const QString& nome) {
        PreencheCampos(form, {{campo, nome}});
        Clica(form, "Gravar");
    };
    robo.Sim("passa a se chamar [LUA ATACADO]").Sim("passa a se chamar [LUA MELO]");
    TAberto<TCadastroFornecedor> fornecedor("MERCADO LUA");
    renomeia(fornecedor, "fantasia", "LUA ATACADO");
    TAberto<TCadastroVendedor> pessoal("MERCADO LUA");
    renomeia(pessoal, "nome", "LUA MELO");
    // Each rename takes only the titles of its own kind: tipo 1 goes with the supplier, tipo 5
    // with the staff member, and tipo 2 stays with the prospect.
    EXPECT_EQ(Linhas("select cliente from recpag order by recno"), "MERCADO LUA;LUA ATACADO;LUA MELO");
}

TEST_F(Prospecto, OneWhoOwesOrIsToBeBilledIsNotDeletedNorUnseenOneWhoIsToBeVisited) {
    Sql("insert into recpag (cliente,tipo) values ('MERCADO LUA','2')");
    TAberto<TClientePotencial> form;
    robo.Sim("confirma a exclusão de [MERCADO LUA]").Ok("usado em Contas a Pagar e Receber");
    Clica(form, "Excluir");
    Sql("delete from recpag");
    // The earlier obstacle is removed before the next is set up, so each message can only come
    // from the one being tested. Here it is an activity with a total of 500.
    Sql("insert into atendcli (cliente,total) values ('MERCADO LUA',500)");
    robo.Sim("confirma a exclusão de [MERCADO LUA]").Ok("tem atividades a cobrar");
    Clica(form, "Excluir");
    Sql("delete from atendcli");
    // Today is 15/03/2024 in these tests, so the visit of 10/03 is past and the one of 20/03 is
    // still ahead. Only the latter may be named in the question, and answering no to it keeps the
    // prospect.
    Sql("insert into agenda (fantasia,vendedor,datainicio) values ('MERCADO LUA','BETO REIS','2024-03-10 09:00'),"
        "('MERCADO LUA','BETO REIS','2024-03-20 09:00')");
    robo.Sim("confirma a exclusão de [MERCADO LUA]").Nao("[BETO REIS] tem uma visita marcada a ele em 20/03/2024");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select fantasia from clipot"), "MERCADO LUA");
}

TEST_F(Prospecto, AConversionHappensWholeOrNotAtAll) {
    // Clients, client contacts, prospects and prospect contacts, in that order. A refused
    // conversion must leave the last two at 1|2, and a complete one must bring them to 0|0.
    const TSql contagens =
        "select (select count(*) from cliente),(select count(*) from contat),"
        "(select count(*) from clipot),(select count(*) from clipotcontato)";
    TAberto<TClientePotencial> form;
    // Makes one attempt and returns the counts. An empty recusa means the conversion should
    // succeed, in which case the offer to schedule a visit follows; otherwise the given refusal is
    // expected in its place.
    const auto converte = [&](const QString& recusa) {
        robo.Sim("deseja converter o cliente potencial em cliente definitivo ?");
        recusa.isEmpty() ? robo.Sim("ANA, deseja marcar visita ?") : robo.Ok(recusa);
        Clica(form, "Converter");
        return Linhas(contagens);
    };
    Sql("insert into cliente (fantasia,cpf) values ('JOSE','52998224725')");
    EXPECT_EQ(converte("[529.982.247-25] já cadastrado em cliente"), "1|0|1|2");
    // Clearing the CPF removes the first clash, so only the shared codigo 0041 can cause the next
    // refusal.
    Sql("update cliente set cpf='',codigo='0041'");
    Sql("update clipot set codigo='0041'");
    EXPECT_EQ(converte("[0041] já cadastrado em cliente"), "1|0|1|2") << "its titles would be JOSE's in the filter";
    Sql("delete from cliente");
    // Makes the copying of contacts fail inside the database. The expected 0|0|1|2 shows that no
    // client remains either, so the steps have to be undone together.
    Sql("create trigger falha before insert on contat for each row signal sqlstate '45000' set "
        "message_text='sabotado'");
    EXPECT_EQ(converte("sabotado"), "0|0|1|2");
    Sql("drop trigger falha");

    // The new client is expected to start with this value as its limitecredito.
    Sql("update configferrolimbado set limiteinicialcliente=500");
    Sql("insert into atendcli (cliente,total) values ('MERCADO LUA',500)");
    EXPECT_EQ(converte({}), "1|2|0|0");
    // The activity was recorded by name only, so conversion must also write the new client's id on
    // it.
    EXPECT_EQ(Linhas("select id_cliente from atendcli"), Linhas("select id_cliente from cliente"))
        << "another company's client may be given the name, too";
    EXPECT_EQ(Linhas("select fantasia,clientedesde,id_vendedor,date(atualizado),referencia,limitecredito from cliente"),
              "MERCADO LUA|15/03/2024|3|15/03/2024|LOJA 2|500");
    EXPECT_EQ(Linhas("select count(*) from lg032024 where operacao='Cenversão'"), "1");
    // One entry after four attempts: the refused ones never reached the schedule.
    EXPECT_EQ(agendas, QStringList{"ANA SOUZA"});
    EXPECT_EQ(Listados(form), QStringList());
}

TEST_F(Prospecto, StandByKeepsOneUpToDateCopy) {
    // A row of the same name in another company. It has no celular, so the query in the loop
    // leaves it out, and the count further down shows that it was neither reused nor removed.
    Sql("insert into clistdby (empresa,fantasia) values ('FILIAL','MERCADO LUA')");
    TAberto<TClientePotencial> form;
    for (const char* nota : {"Ligar em maio", "Ligar em junho"}) {
        // Changed behind the open form, so the button has to read the row again. On the second
        // pass the copy must be updated in place, as a second copy would add another line to the
        // result.
        Sql({"update clipot set historico=?,celular='11 99999-0000'", nota});
        robo.Ok("[MERCADO LUA] está na lista de clientes em espera");
        Clica(form, "Em espera");
        EXPECT_EQ(Linhas("select fantasia,celular,observacao from clistdby where celular<>''"),
                  QString("MERCADO LUA|11 99999-0000|") + nota);
    }
    EXPECT_EQ(Linhas("select fantasia from clipot"), "MERCADO LUA");
    EXPECT_EQ(Linhas("select count(*) from clistdby where empresa='FILIAL'"), "1");

    auto* busca = ControleDe<TEdit>(form, "Busca");
    Foco(busca);
    Digita(form, "mercado");
    robo.Ok("está na lista de clientes em espera");
    // Pressing the button ends the search in progress, so the letters typed next start a new text
    // instead of being added to the old one.
    Clica(form, "Em espera");
    Digita(form, "lua");
    EXPECT_EQ(busca->Texto(), "LUA") << "nobody is called MERCADOLUA";
}

TEST_F(Prospecto, ProspectingAndSchedulingStampTheContact) {
    TAberto<TClientePotencial> form;
    // This button opens the schedule but leaves contato empty, unlike Agendar, which stamps it
    // further down.
    Clica(form, "Agendar visita");
    EXPECT_EQ(Valor("select contato from clipot"), "");

    // Siga is pressed three times: with no activity chosen, with a deadline of 14/03/2024 10:00,
    // which is before today, and with 20/03/2024. The first two are refused and leave the window
    // open.
    robo.Janela("Prospectar MERCADO LUA", [](QWidget& pedido) {
        Clica(pedido, "Siga");
        PreencheCampos(pedido,
                       {{"Atividade", "Agendamento"}, {"Descrição", "Apresentação"}, {"Prazo", "140320241000"}});
        Clica(pedido, "Siga");
        PreencheCampos(pedido, {{"Prazo", "20032024"}});
        SalvaPng(pedido, "prospectar");
        Clica(pedido, "Siga");
    });
    robo.Ok("escolha a atividade").Ok("anterior a hoje").Ok("atividade [AT-");
    Clica(form, "Prospectar");
    EXPECT_EQ(Linhas("select cliente,resumoproblema,problema,prazoconclusao from atendcli"),
              "MERCADO LUA|Agendamento de Visita|Apresentação|20/03/2024 23:59:00")
        << "it would be late all through its last day";
    EXPECT_EQ(Listados(form, "contato"), QStringList{"15/03/2024"});
    auto* paginas = ControleDe<QTabWidget>(form);
    for (int i = 0; i < paginas->count(); ++i) {
        paginas->setCurrentIndex(i);
        SalvaPng(form, "prospecto" + QString::number(i));
    }

    // Clears the stamp left by Prospectar, so the date found next can only come from Agendar.
    Sql("update clipot set contato=null");
    Clica(form, "Agendar");
    EXPECT_EQ(Valor("select date(contato) from clipot"), "15/03/2024");
    // One entry for Agendar visita and one for Agendar; Prospectar adds none.
    EXPECT_EQ(agendas, QStringList(2, "ANA SOUZA"));
}

TEST_F(Prospecto, TheMessageGoesToTheComposerAndEnlargedNotesAreSaved) {
    QStringList pedido;
    Navegacao.CriarEmail = [&](const TEmailDireto& e) { pedido = {e.Mensagem, e.Cliente, e.Destinatario, e.Assunto}; };
    TAberto<TClientePotencial> form;
    Sql("update clipot set email='nova@exemplo.com'");  // at another workstation
    robo.Janela("E-mail para", [](QWidget& janela) {
        PreencheCampos(janela, {{"Mensagem", "Bom dia"}});
        Clica(janela, "Siga");
    });
    Clica(form, "E-mail");
    EXPECT_EQ(pedido, QStringList({"Bom dia", "MERCADO LUA", "nova@exemplo.com", "(Retorno) MERCADO LUA"}));

    // F3 opens the field in a larger window whose Salvar must reach the table by itself, since
    // Gravar is not pressed on the form afterwards.
    robo.Janela<TVisualizar>([](TVisualizar& janela) {
        Preenche(janela.MemoView, "Preço alto");
        Clica(janela, "Salvar");
    });
    Foco(ControleDe(form, "concorrenteobs"));
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(Valor("select concorrenteobs from clipot"), "Preço alto");
}

TEST_F(Prospecto, TheDeskHidesOtherSellersProspectsAndPrivateActivities) {
    Sql("insert into clipot (fantasia,vendedor) values ('MERCADO ALHEIO','BRUNO')");
    // Both activities are another person's and differ only in privado, so the missing AT-2 is due
    // to that flag alone.
    Sql("insert into atendcli (numero,cliente,privado,atendente,responsavel) values "
        "('AT-1','MERCADO LUA','F','BRUNO','BRUNO'),('AT-2','MERCADO LUA','T','BRUNO','BRUNO')");
    DefineDireito("cliveroutrovendedor", false);
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    robo.Janela<TVidaCliente>([](TVidaCliente& vida) {
        EXPECT_EQ(Listados(vida), QStringList{"MERCADO LUA"});
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(vida, "atividades"), "numero"), QStringList{"AT-1"});
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(vida, "contatos"), "contato"), QStringList({"EVA", "RUI"}));
        SalvaPng(vida, "vida_potencial");
        Tecla(vida, Qt::Key_Return);
    });
    // The window opens inside this call, and Enter in the queued steps picks the row whose name is
    // returned. MERCADO ALHEIO also matches MERC but must not be offered.
    EXPECT_EQ(TVidaCliente(TTipoVida::Potenciais).VidaMostrar("MERC"), "MERCADO LUA");
}

TEST_F(Prospecto, ClientsAndProspectsTakeAResellerAndRefuseABadContactAddress) {
    Sql("insert into cliente (fantasia,empresa,vendedor,id_vendedor) values ('JOSE','MATRIZ','ANA',3)");
    // Only the reseller without a demissao date may be offered. Its id, 3, is the same as the
    // id_vendedor JOSE starts with, so an id left in the record would point to a seller.
    Sql("insert into revenda (id_revenda,nome,demissao) values (3,'REVENDA NORTE',null),(4,'ANTIGA','2020-01-01')");
    const auto confere = [&](TForm&& form, const char* tabela, const char* contatos) {
        PreencheCampos(form, {{"vendedor", "REVENDA"}});
        EXPECT_FALSE(ControleDe<TCombo>(form, "vendedor")->Itens().contains("ANTIGA"));
        Clica(form, "Gravar");
        // The nullif lets 0 and null both count as no seller.
        EXPECT_EQ(Linhas({"select vendedor,nullif(id_vendedor,0) from ?", Identificador(tabela)}), "REVENDA NORTE|");

        auto* grade = ControleDe<TGrade>(form, "contatos");
        Foco(grade);
        // Renamed while the form is open: the contact added next must be stored under the current
        // name, not the one on the screen.
        Sql({"update ? set fantasia='RENOMEADO'", Identificador(tabela)});
        Clica(form, "Novo contato");
        PreencheCelula(grade, "contato", "LIA\n");
        robo.Ok("e-mail [nao e email] inválido");
        PreencheCelula(grade, "email", "nao e email\n");
        PreencheCelula(grade, "email", "Lia@Exemplo.com\n");
        EXPECT_EQ(Linhas({"select fantasia,email from ? where contato='LIA'", Identificador(contatos)}),
                  "RENOMEADO|lia@exemplo.com");

        // The record now belongs to another seller and the right to see those is withdrawn, so the
        // removal is refused even after being confirmed. The question must name BIA, the contact's
        // current name, not LIA.
        Sql({"update ? set vendedor='BRUNO'", Identificador(tabela)});
        DefineDireito("cliveroutrovendedor", false);
        Sql({"update ? set contato='BIA' where contato='LIA'", Identificador(contatos)});
        robo.Sim("remove o contato [BIA]").Ok("passou a outra empresa ou a outro vendedor");
        Clica(form, "Remover contato");
        EXPECT_EQ(Linhas({"select count(*) from ? where contato='BIA'", Identificador(contatos)}), "1");
        DefineDireito("cliveroutrovendedor", true);
    };
    // Each form is a temporary that lasts until its call returns, so the first is gone before the
    // second opens.
    confere(TAberto<TCadastroCliente>(), "cliente", "contat");
    confere(TAberto<TClientePotencial>(), "clipot", "clipotcontato");
}

TEST_F(Prospecto, AContactIsSavedHoweverItIsLeft) {
    // Clients and prospects get the same two names, JOSE and ZE, so one check serves both forms
    // and there is a second record to move to.
    Sql("insert into cliente (fantasia,empresa) values ('JOSE','MATRIZ'),('ZE','MATRIZ')");
    Sql("update clipot set fantasia='JOSE'");
    Sql("insert into clipot (fantasia,empresa) values ('ZE','MATRIZ')");
    using TModo = std::pair<const char*, std::function<void(TForm&)>>;
    const TModo modos[] = {
        {"the next page", [](TForm& form) { Tecla(form, Qt::CTRL | Qt::Key_Tab); }},
        {"a click on a page", [](TForm& form) { ControleDe<QTabWidget>(form)->setCurrentIndex(0); }},
        {"the search", [](TForm& form) { Tecla(form, Qt::CTRL | Qt::Key_F); }},
        {"Alterar", [](TForm& form) { Clica(form, "Alterar"), Clica(form, "Cancelar"); }},
        {"Incluir", [](TForm& form) { Clica(form, "Incluir"), Clica(form, "Cancelar"); }},
        {"Saída", [](TForm& form) { Clica(form, "Saída"); }},
    };
    // Leaves a half-typed contact in the given way and checks that it was saved under the record
    // it was typed for.
    const auto confere = [&](TForm&& form, const QString& contatos, const TModo& modo) {
        SCOPED_TRACE(contatos.toStdString() + ", left by " + modo.first);
        Sql({"delete from ?", Identificador(contatos)});
        auto* grade = ControleDe<TGrade>(form, "contatos");
        Foco(grade);
        Clica(form, "Novo contato");
        // Enter after LIA moves on to cargo, and DONA is left without one, so the cell is still
        // being edited when the form is left.
        Digita(form, "LIA\nDONA");
        modo.second(form);
        QCoreApplication::processEvents();
        // Saída closes the form. In the other cases the search moves down to the next record,
        // which would expose a contact saved late under ZE instead of JOSE.
        if (form.isVisible()) {
            Tecla(form, Qt::CTRL | Qt::Key_F);
            Tecla(form, Qt::Key_Down);
        }
        EXPECT_EQ(Linhas({"select fantasia,contato,cargo from ?", Identificador(contatos)}), "JOSE|LIA|DONA");
    };
    for (const TModo& modo : modos) {
        confere(TAberto<TCadastroCliente>(), "contat", modo);
        confere(TAberto<TClientePotencial>(), "clipotcontato", modo);
    }
}

TEST_F(Prospecto, ARefusedContactComesBackWithItsPage) {
    TAberto<TClientePotencial> form;
    auto* grade = ControleDe<TGrade>(form, "contatos");
    Foco(grade);
    // No Enter at the end: the value is still pending when Ctrl+Tab leaves the page, and that is
    // what triggers the check.
    PreencheCelula(grade, "email", "eva");
    robo.Ok("e-mail [eva] inválido");
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    // The page may come back only after the message has been answered, so the test waits for both
    // conditions instead of checking at once.
    EXPECT_TRUE(EsperaAte([&] { return robo.Terminou() && grade->isVisible(); }));
    EXPECT_TRUE(grade->NaColuna("email"));
    PreencheCelula(grade, "email", "eva@exemplo.com");
    Sql("delete from clipot");
    robo.Ok("não existe mais");
    Tecla(form, Qt::CTRL | Qt::Key_Tab);
    EXPECT_TRUE(EsperaAte([&] { return robo.Terminou() && grade->isVisible(); }));
    // Drops the pending edit, which can no longer be saved because its prospect is gone, so that
    // Saída can close the form.
    Tecla(form, Qt::Key_Escape);
    Clica(form, "Saída");
    EXPECT_FALSE(form.isVisible());
}

}  // namespace
}  // namespace torvic
