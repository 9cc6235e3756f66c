/*
 * Drives the global settings window as a user would, by typing, clicking and pressing keys, and
 * then checks the database, the files and the screen. The fixture builds the window on first use,
 * so rows written before that are in place when it opens, while later SQL plays the part of
 * another workstation. Answers to dialogs are queued on the robot before the action that raises
 * them. A test typically types into a page, saves with an expected message and reads the columns
 * back as one line of text. Several tests leave the save out on purpose, to show which controls
 * write at once.
 */
#include "config/global/configuracao_global.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <termios.h>
#include <unistd.h>

#include <QListWidget>
#include <QTest>

#include "common/chaves/arvore.h"
#include "common/chaves/interruptores.h"
#include "common/servicos/atalhos.h"
#include "common/sessao/empresa_em_uso.h"
#include "config/global/catalogo/catalogo.h"
#include "config/global/dados/impressoes.h"
#include "config/global/paginas/montador.h"
#include "core/arquivos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/segredos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/segredo.h"
#include "platform/widgets/controles.h"
#include "reports/editor_modelos/editor_modelo.h"
#include "reports/visor/visores.h"
#include "support/consultas.h"
#include "support/gestos_grade.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;

class Ajustes : public TTesteComUsuario {
protected:
    // The window is built at the first call and not in the constructor, so a test can first
    // prepare rows or the user's type. Even a call to Campo or Escreve counts as that first call.
    TConfiguracaoGlobal& Form() {
        if (!form_) {
            form_.emplace();
            Ativa(*form_);
        }
        return *form_;
    }

    template <class T = TEdit>
    T* Campo(const QString& pagina, const QString& nome) {
        // Casting to a reference makes a control of the wrong class throw std::bad_cast here
        // instead of handing a null pointer to the test. Revela also brings the page up, and some
        // tests call Campo for that effect alone and ignore the result.
        return &dynamic_cast<T&>(*Form().Revela(pagina, nome));
    }

    void Escreve(const QString& pagina, const QString& nome, const QString& texto) {
        // Asking for a plain QWidget lets the same helper fill edits, combos and memos; a narrower
        // type would make the cast in Campo throw for the others.
        Preenche(Campo<QWidget>(pagina, nome), texto);
    }

    void Salva(const QString& resposta = "Alterações Gravadas !!!") {
        // The answer is queued before the click because the dialog comes up while the click is
        // being handled. A test that expects a refusal passes part of that message in place of the
        // success text.
        robo.Ok(resposta);
        Clica(Form(), "Salvar configuração (Alt + S)");
    }

    // Columns come joined by a bar and rows by a slash, so two columns of one row read as
    // "500|77", and an expected text without a slash also proves that there is a single row.
    static QString Linha(const TSql& sql) { return TextosDasLinhas(LeSql(sql)).join('/'); }

    static void Alterna(TListaMarcavel* lista, const QString& item) {
        Foco(lista);
        // An item that is not in the list gives index -1, which leaves no current row, so the text
        // must match the entry exactly. The focus has to be on the list already, since the key is
        // sent to its window.
        lista->setCurrentRow(static_cast<int>(lista->Itens().indexOf(item)));
        Tecla(*lista->window(), Qt::Key_Space);
    }

    TRobo robo;

private:
    // Declared after the robot and therefore destroyed before it, so the robot still exists while
    // the window goes away.
    std::optional<TConfiguracaoGlobal> form_;
};

TEST_F(Ajustes, EveryNodeOpensItsPagesWithEveryFieldBoundAndNothingChanged) {
    // These rows go in before the window exists. The check below expects a single row with the
    // default firm name afterwards, so opening the window has to clear away both.
    Sql("insert into configgeral (empresa) values ('SOBRA'),('OUTRA')");
    Sql("update configgrla0 set balanca='Toledo Prix 4'");
    auto* tree = ControleDe<QListWidget>(Form(), "tree");
    EXPECT_EQ(Linha("select empresa from configgeral"), FirmaSemNome);
    ASSERT_EQ(tree->count(), 59);
    const TSql somas = "checksum table configgeral,configgrla0,configferrolimbado,configquilar,contador,cfblob";
    // Taken after the window is built, because opening it already tidies configgeral. From here
    // on, showing pages and closing must leave every one of these tables with the same checksum.
    const QString antes = Linha(somas);

    QSet<QString> vistas;
    for (const TNoAjuste& no : CatalogoAjustes().Nos) {
        for (const QString& nome : no.Paginas) {
            vistas << nome;
            QWidget* pagina = Form().Revela(nome);
            SalvaPng(Form(), nome);
            // Tabs that were never opened have to be built first, or the searches for children
            // below would pass over their controls and the test would prove less than it seems to.
            MontaTodasAsAbas(pagina);
            int foto = 0;
            for (auto* abas : pagina->findChildren<QTabWidget*>()) {
                Foco(abas);
                for (int i = 0; i < abas->count(); ++i) {
                    abas->setCurrentIndex(i);
                    // The first tab is already in the picture taken when the page was shown. A
                    // page with three tabs thus gives the plain name, then the name with 1 and
                    // with 2.
                    if (i > 0) SalvaPng(Form(), nome + QString::number(++foto));
                }
            }
            for (QWidget* controle : pagina->findChildren<QWidget*>()) {
                const auto* ligado = dynamic_cast<TControleDeDados*>(controle);
                // Passes for a widget that is no data control and for one without a dataset. What
                // fails is a control that has a dataset but found no field in it, as happens with
                // a mistyped column.
                EXPECT_TRUE(!ligado || !ligado->Dataset() || ligado->Campo()) << controle->objectName().toStdString();
                // What new payables start with differs from the receivables' in this letter alone.
                const QString letra = controle->objectName().right(1);
                // For example DbContaClienteR belongs to contaclientedefaultr, and a control
                // ending in P must be bound to a column ending in p. A swapped pair would look
                // right on screen and store payables as receivables.
                if (nome == "PgFinanceiro" && ligado && (letra == "P" || letra == "R"))
                    EXPECT_EQ(ligado->Campo()->Nome().right(1), letra.toLower());
            }
        }
    }
    // The set counts distinct pages. There are more of them than entries in the tree because one
    // node can hold several pages.
    EXPECT_EQ(vistas.size(), 61);
    EXPECT_TRUE(Campo<TMemo>("PgCobranca", "textocarta1")->Texto().contains("através dos números"));
    // No answer is queued for this close, since with nothing changed there is nothing to ask
    // about.
    EXPECT_TRUE(Form().close());
    EXPECT_FALSE(ConfiguracaoAlterada);
    EXPECT_EQ(Linha(somas), antes);
}

TEST_F(Ajustes, CtrlTabGoesToTheFirstFieldOfATabNeverOpenedBefore) {
    Foco(Form().Revela("PgFinanceiro")->findChild<QWidget*>("DbCustoPrincipalP"));
    // The receivables tab has not been shown yet, so the key has to get its controls ready before
    // the focus can land on the first of them.
    Tecla(Form(), Qt::CTRL | Qt::Key_Tab);
    EXPECT_EQ(Form().focusWidget()->objectName(), "DbCustoPrincipalR");
}

TEST_F(Ajustes, EveryLookupNamesColumnsThatExist) {
    // A std::function is needed because the lambda calls itself for nested pieces, which a lambda
    // held in an auto variable could not do by name.
    const std::function<void(const std::vector<TPecaAjuste>&)> confere = [&](const auto& pecas) {
        const auto le = [](const QString& tabela, const QString& coluna, const TSql& condicao) {
            // The query is really run, so a table, column or condition that the database does not
            // know throws, and the failing SQL is printed with the failure.
            const TSelecao selecao{.Tabela = tabela, .Colunas = Identificador(coluna), .Condicao = condicao};
            EXPECT_NO_THROW(std::ignore = LeSql(selecao.Sql())) << selecao.Sql();
        };
        for (const TPecaAjuste& peca : pecas) {
            for (const auto& fonte : {peca.Lista, peca.Confere, peca.Sugere}) {
                if (fonte) le(fonte->Tabela, fonte->Coluna, fonte->Condicao);
            }
            // A piece without a lookup yields a default one, whose empty column list keeps the
            // loop body, and with it the access through peca.Consulta, from running. The temporary
            // lives as long as the loop because the range refers to a member of it.
            for (const TColunaF3& coluna : peca.Consulta.value_or(TAjudaF3()).Colunas)
                le(peca.Consulta->Tabela, coluna.Nome, peca.Consulta->Condicao);
            confere(peca.Filhas);
        }
    };
    for (const TPaginaAjuste& pagina : CatalogoAjustes().Paginas) confere(pagina.Pecas);
}

TEST_F(Ajustes, SavingWritesOnlyWhatWasChangedHereAndKeepsSecrets) {
    Escreve("PgVariaveisGlobais", "DbJuros", "0.033");
    // Emptying the title does not store an empty text: the column is expected to hold "Nota de
    // Venda" after the save.
    Escreve("PgNotaSimples", "titulovenda", "\b");
    Escreve("PgNumeracaodocontador", "numnotafiscal", "77");
    Escreve("PgEmail", "senha", "segredo");
    Escreve("PgQuilar", "SenhaQuilar", "outro");
    Escreve("PgTurnela", "mesapadrao", "7a");
    // A number with a letter in it stops the whole save. The corrected 7 is then stored padded to
    // three digits, as 007, and the 0 typed for the yearly vaccines ends up as 1.
    Salva("[7a] não é um número");
    Escreve("PgTurnela", "mesapadrao", "7");
    Escreve("PgDavEzodivu", "qtdevacinaanual", "0");
    Form().Revela("PgCobranca");
    Sql("insert ignore into pais (pais) values ('ANGOLA')");
    Campo<TCombo>("PgVariaveisGlobais", "DbPais")->DefineTexto("ANGOLA");
    // Three changes made by another workstation while the window is open, in columns not touched
    // here. They must survive the save, even multaatraso, which shares its row with the jurosmora
    // written from this window.
    Sql("update contador set venda=500");
    Sql("update configferrolimbado set multaatraso=3");
    Sql("update configgeral set atividadenfeipibaseicms='COMERCIO'");
    Salva();

    EXPECT_TRUE(ConfiguracaoAlterada);
    EXPECT_EQ(Linha("select jurosmora,multaatraso from configferrolimbado"), "0,033|3");
    EXPECT_EQ(Linha("select venda,numnotafiscal from contador"), "500|77");
    // Choosing ANGOLA turned the price label into "Kz Venda", and going back to BRASIL below makes
    // it "R$ Venda" again.
    EXPECT_EQ(Linha("select titulovenda,nomeprecovenda,senha,atividadenfeipibaseicms from configgeral"),
              "Nota de Venda|Kz Venda|segredo|COMERCIO");
    EXPECT_EQ(Linha("select mesapadrao,qtdevacinaanual from configgrla0,configpet"), "007|1");
    // Linha showed the password in clear above, while Valor gives the column as stored, which has
    // to be the sealed form.
    EXPECT_TRUE(SegredoSelado(Valor("select senha from configgeral")));
    EXPECT_EQ(Campo("PgEmail", "senha")->echoMode(), QLineEdit::Password);
    Campo<TCombo>("PgVariaveisGlobais", "DbPais")->DefineTexto("BRASIL");
    Salva();
    EXPECT_EQ(Linha("select nomeprecovenda,nomeprecopromocaorevenda from configgeral"), "R$ Venda|R$ Prom Revenda");
    const QString log = LinhasDoLog().join('\n');
    // The log must name the changed column, yet carry neither the typed password nor the hash of
    // the other one.
    EXPECT_TRUE(log.contains("jurosmora") && !log.contains("segredo") && !log.contains("argon")) << log.toStdString();

    // Saving again with nothing new must leave the hash alone. If the stored hash were taken for
    // typed text and hashed once more, "outro" would no longer match it.
    Salva();
    EXPECT_TRUE(ConfereSenha("outro", Valor("select quilarsenha from configgrla0")));
    EXPECT_TRUE(Form().close());
}

// The first save warns about the field that both sides changed and writes nothing; the second
// counts as the user's consent and writes. Columns changed only elsewhere are kept in both cases.
TEST_F(Ajustes, AsksBeforeAChangeOfTheSameFieldElsewhereIsLost) {
    Escreve("PgVariaveisGlobais", "multaatraso", "2");
    Escreve("PgNotaSimples", "titulopedido", "Encomenda");
    Sql("update configferrolimbado set multaatraso=3,jurosmora=0.1");
    Sql("update configgeral set titulovenda='Cupom'");
    Salva("foi alterado em outra estação para [3]");
    // The 1 says that titulopedido was not stored either: a conflict in one table holds back the
    // changes to the other.
    EXPECT_EQ(Linha("select multaatraso,titulopedido<>'Encomenda' from configferrolimbado,configgeral"), "3|1");
    Salva();
    EXPECT_EQ(Linha("select multaatraso,jurosmora,titulopedido,titulovenda from configferrolimbado,configgeral"),
              "2|0,1|Encomenda|Cupom");
}

TEST_F(Ajustes, AStoredPasswordGoesToNoOtherServer) {
    // Both servers and their sealed passwords are stored before the window opens, so it starts
    // with them as known values.
    Sql({"update configgeral set servidor='smtp.firma.com',senha=?", Selado("s3nha")});
    Sql({"update configquilar set ftpenderecocliente='ftp.firma.com',ftpsenhacliente=?", Selado("f7p")});
    Escreve("PgEmail", "servidor", "alheio.com\n");
    Escreve("PgCliente", "ftpenderecocliente", "alheio.com\n");
    Salva("o servidor mudou: digite de novo a senha");
    EXPECT_EQ(Form().ControleAtivo()->objectName(), "senha");
    // Going back to the stored server lifts the demand, so the FTP password need not be typed
    // again and stays f7p, while the mail server does change and needs its own.
    Escreve("PgCliente", "ftpenderecocliente", "ftp.firma.com\n");
    Escreve("PgEmail", "senha", "outra");
    Salva();
    EXPECT_EQ(Linha("select servidor,senha from configgeral"), "alheio.com|outra");
    EXPECT_EQ(Linha("select ftpenderecocliente,ftpsenhacliente from configquilar"), "ftp.firma.com|f7p");
    // The same password, typed again, goes too.
    Escreve("PgEmail", "servidor", "smtp.firma.com\n");
    // The text equals what is already stored, so comparing values would show no change. It has to
    // count as typed, or the save would go on asking.
    Escreve("PgEmail", "senha", "outra");
    Salva();
    EXPECT_EQ(Linha("select servidor,senha from configgeral"), "smtp.firma.com|outra");
}

TEST_F(Ajustes, EveryServersPasswordIsAskedForAgain) {
    constexpr std::pair<const char*, const char*> contas[] = {
        {"configgeral.servidor", "senha"},          {"configgrl.enderecoftp", "senhaftp"},
        {"configquilar.ftpendereco", "ftpsenha"},   {"configquilar.ftpenderecofinanceiro", "ftpsenhafinanceiro"},
        {"configquilar.pop3servidor", "pop3senha"}, {"configquilar.smtpservidor", "smtpsenha"},
    };
    TAjustes ajustes;
    for (const auto& [servidor, senha] : contas) {
        const QString coluna(servidor);
        // The text before the dot is the table and the text after it the column, so
        // "configgrl.enderecoftp" leads to the enderecoftp field of the configgrl dataset.
        TDataset& dados = ajustes[coluna.section('.', 0, 0)];
        TAjustes::Define(dados[senha], "s3nha");
        // Marks the password as already stored, so that the change of server on the next line is
        // the only thing left pending.
        dados.DaPorGravado(dados[senha]);
        TAjustes::Define(dados[coluna.section('.', 1)], "alheio.com");
        const std::vector<TCampo*> porDigitar = ajustes.SenhasPorDigitar();
        // The same settings object serves all the rounds, so passwords from earlier ones may still
        // be listed. That is why this one is counted instead of the size of the list being
        // checked.
        EXPECT_EQ(std::ranges::count(porDigitar, &dados[senha]), 1) << servidor;
    }
}

TEST_F(Ajustes, OnlyASupervisorChangesTheMailAccount) {
    // Set before the first call to Campo, so the window is already built for an operator.
    Variaveis.TipoUsuarioAtivo = "OPERADOR";
    for (const char* campo : {"servidor", "emailporta", "conta", "senha"})
        EXPECT_TRUE(Campo("PgEmail", campo)->SomenteLeitura()) << campo;
    EXPECT_TRUE(Campo<TCombo>("PgEmail", "emailprotocolossl")->SomenteLeitura());
}

TEST_F(Ajustes, WhatTheShortcutsRunStaysOutOfReachOfTheDatabase) {
    Escreve("PgBotoesdeAtalho", "ExecBotao2", "xcalc -a");
    Salva();
    Sql("update configgrla0 set execbotao1='intruso',execbotao2='intruso'");
    // Five shortcuts with only the second filled in. The rows just changed in the database must
    // not show here, so the programs have to come from somewhere other than those columns.
    EXPECT_EQ(ProgramasDosAtalhos().join('|'), "|xcalc -a|||");
    Form().close();
    // A new window is opened because the first one could still be showing what was typed into it.
    EXPECT_EQ(TConfiguracaoGlobal().Revela("PgBotoesdeAtalho", "ExecBotao2")->property("text").toString(), "xcalc -a");
}

TEST_F(Ajustes, AFailedSaveWritesNothingAndKeepsWhatWasTyped) {
    Escreve("PgVariaveisGlobais", "multaatraso", "2");
    Escreve("PgRevenda", "revendanome", "SUL");
    // Makes every update of configgrla0 fail. The two values typed above belong to different
    // tables, so the test shows that a failure in one also undoes the write to the other.
    Sql("create trigger recusa before update on configgrla0 for each row signal sqlstate '45000'");
    Salva("");
    EXPECT_FALSE(robo.Vistas().last().contains("Alterações Gravadas"));
    // The "is true" turns a null column into 0 as well, so the check holds whether the fine was
    // empty or zero before.
    EXPECT_EQ(Linha("select multaatraso>0 is true from configferrolimbado"), "0");
    // Answering yes on closing tries the save again, which fails again, so the window has to stay
    // open with the typed values in it.
    robo.Sim("deseja gravar").Ok();
    EXPECT_FALSE(Form().close());

    Sql("drop trigger recusa");
    robo.Sim("deseja gravar");
    EXPECT_TRUE(Form().close());
    EXPECT_EQ(Linha("select multaatraso,revendanome from configferrolimbado,configgrla0"), "2|SUL");
}

TEST_F(Ajustes, AServiceCodeOrSalesPersonThatDoesNotFitStopsTheSave) {
    Sql("insert into estoque (codigo,tipoproduto,iss,codigoservico) values ('1','Serviço',5,''),('2','Produto',5,'x'),"
        "('3','Serviço',0,'x'),('4','Serviço',5,'x')");
    // An ordinary, valid change that goes along with the refused ones. It must not reach the table
    // until a save goes through.
    Escreve("PgReserva", "diasreservacancelar", "9");
    // Code 9 does not exist, 1 is a service without a service code, 2 is a product and 3 has a
    // zero ISS rate. Only 4, used further down, meets all the conditions.
    for (const auto& [codigo, recusa] : {std::pair{"9", "não encontrado no cadastro"},
                                         {"1", "o cód Serviço de [1]"},
                                         {"2", "está como [Produto]"},
                                         {"3", "o valor so Iss de [3]"}}) {
        Escreve("PgNotaFiscalEletronicadeServico", "DbCprCodigoNotaServico", codigo);
        // Moves to another page first, so the refusal has to bring back the right page and put the
        // focus on the field at fault.
        Form().Revela("PgAngola");
        Salva(recusa);
        EXPECT_EQ(Form().ControleAtivo()->objectName(), "DbCprCodigoNotaServico");
    }
    Escreve("PgNotaFiscalEletronicadeServico", "DbCprCodigoNotaServico", "4");

    Sql("insert into vendedor (nome,tipo) values ('RUI','Gerente')");
    Escreve("PgFrentedeCaixa", "DbVendedor", "RUI");
    Salva("deve ser [VENDEDOR]");
    EXPECT_EQ(Linha("select diasreservacancelar=9 is true from configgeral"), "0");
    // The refused sales person was emptied from the field, so the next save passes and stores the
    // 9 with an empty caixavendedor.
    Salva();
    EXPECT_EQ(Linha("select diasreservacancelar,caixavendedor from configgeral,configgrla0"), "9|");
}

TEST_F(Ajustes, AnUnknownNameIsEmptiedHoweverItsFieldIsLeft) {
    // Queued before the typing because the tab at the end of the text leaves the field, and
    // leaving it raises the message.
    robo.Ok("Conteúdo Inexistente [X] !!!");
    Escreve("PgBoletoBancario", "boletocontacorrente", "X\t");
    EXPECT_EQ(Form().ControleAtivo()->objectName(), "boletocontacorrente");
    EXPECT_TRUE(Campo("PgBoletoBancario", "boletocontacorrente")->Vazio());
    // Here the field is not left by any key: the save itself has to notice the unknown name.
    Digita(Form(), "Y");
    Salva("Conteúdo Inexistente [Y]");

    Escreve("PgVariaveisGlobais", "baixaplanocontatarifa", "Z");
    robo.Ok("Conteúdo Inexistente [Z]");
    // Switching the tab from code is a third way out of the field. The message may come only
    // later, through the event loop, hence the wait on the next line.
    Form().findChild<QWidget*>("PgVariaveisGlobais")->findChild<QTabWidget*>()->setCurrentIndex(1);
    EXPECT_TRUE(EsperaAte([&] { return robo.Terminou(); }));

    robo.Janela("Conta corrente", [](QWidget& lista) { Digita(lista, "CAIXA\n\n"); });
    // Called only to put the focus back on the account field, so that F3 opens its lookup.
    Campo("PgBoletoBancario", "boletocontacorrente");
    Tecla(Form(), Qt::Key_F3);
    Salva();
    EXPECT_EQ(Linha("select boletocontacorrente,baixaplanocontatarifa from configferrolimbado"), "CAIXA|");
}

TEST_F(Ajustes, ANameThatWasRenamedElsewhereSinceItWasChosenIsNotStored) {
    auto* conta = Campo<TCombo>("PgFinanceiro", "DbContaClienteR");
    conta->DefineTexto("CAIXA");
    // The name was valid when it was chosen, so a check made only at that moment would let a stale
    // one through. The save has to look it up again.
    Sql("update conta set clienteconta='COFRE' where clienteconta='CAIXA'");
    Salva("Conteúdo Inexistente [CAIXA]");
    EXPECT_EQ(Form().ControleAtivo(), conta);
    EXPECT_EQ(Linha("select contaclientedefaultr from configferrolimbado"), "");
}

TEST_F(Ajustes, AListAlsoTakesTheChoicesThatItsTableLacks) {
    Campo<TCombo>("PgFrentedeCaixa", "CbPapelVenda")->DefineTexto("A5");
    Salva();
    EXPECT_EQ(Linha("select caixapapel from configgrla0"), "A5");
}

TEST_F(Ajustes, ASwitchFlipsAtOnceAndOnlyWhenItWasStored) {
    auto* arvore = Campo<QTreeWidget>("PgGeralRede", "TreeDirRede");
    robo.Ok("não foi encontrado nenhum texto com [zzz]").Ok("foram encontrados [1]");
    Preenche(ControleDe(Form(), "EdBusca"), "zzz\n");
    Preenche(ControleDe(Form(), "EdBusca"), "SEPARADAMENTE\n");
    // With no match value(0) is null, and so is the result of the cast; the assertion then ends
    // the test before the pointer is used.
    auto* folha = dynamic_cast<TFolhaConfig*>(
        arvore->findItems("separadamente", Qt::MatchContains | Qt::MatchRecursive).value(0));
    ASSERT_TRUE(folha && folha->Encontrada() && !folha->Ligada());

    const QPoint ponto = arvore->visualItemRect(folha).center();
    QTest::mouseClick(arvore->viewport(), Qt::LeftButton, {}, ponto);
    // A click followed by a double click must leave the switch on. Counting every press as a flip
    // could bring it back to where it started.
    DuploClique(arvore->viewport(), ponto);
    EXPECT_EQ(Valor("select status from cfblob where nome='numeracaomultiempresa'"), "T");
    EXPECT_TRUE(ConfiguracaoAlterada && ConfigAtiva("numeracaomultiempresa"));

    // From here the database refuses to change cfblob. The switch must go on showing what is
    // stored, so it stays on although Space asked for off.
    Sql("create trigger recusa before update on cfblob for each row signal sqlstate '45000'");
    robo.Ok();
    Tecla(Form(), Qt::Key_Space);
    EXPECT_TRUE(folha->Ligada());

    arvore = Campo<QTreeWidget>("PgMicroLocal", "TreeDirLocal");
    arvore->setCurrentItem(arvore->findItems("backup ao sair", Qt::MatchContains | Qt::MatchRecursive).value(0));
    Tecla(Form(), Qt::Key_Space);
    // The blank between the two words is the catch: on its own, that key flips the current switch,
    // but inside a search it must be taken as text.
    Digita(Form(), "backup sair");  // looks for it, and changes nothing
    EXPECT_EQ(Valor("select status from cfgrlbloba0 where nome='backupautomatico'"), "T");
}

TEST_F(Ajustes, ACounterIsWrittenAtOnceAndNeverByAMistake) {
    // The point separates thousands, so 1.234 becomes 1234, and Enter alone stores it without a
    // save.
    Escreve("PgNumeracaodocontador", "venda", "1.234\n");
    EXPECT_EQ(Valor("select venda from contador"), "1234");
    Sql("update contador set venda=1300");
    robo.Ok("Venda está Incorreto").Ok("grande demais");
    for (const char* texto : {"-\n", "\b\n", "99999999999\n"}) Escreve("PgNumeracaodocontador", "venda", texto);
    EXPECT_EQ(Campo("PgNumeracaodocontador", "venda")->Texto(), "1234");
    // The field still shows 1234 while another workstation has moved the counter to 1300. Since no
    // new value was accepted, the save must not write the old number back, which would repeat
    // numbers already used.
    Salva();
    EXPECT_EQ(Valor("select venda from contador"), "1300");
}

TEST_F(Ajustes, TheWorkstationsCodeIsNotTypedAnywhere) {
    for (const char* pagina : {"PgMicroLocal", "PgFrentedeCaixa", "PgSandomira", "PgTurnela"})
        EXPECT_TRUE(Campo(pagina, "numerocaixa")->isReadOnly()) << pagina;
}

TEST_F(Ajustes, AnAbsurdRateIsRefusedAndAHighOneIsAskedAbout) {
    TEdit* multa = Campo("PgVariaveisGlobais", "multaatraso");
    QCoreApplication::processEvents();
    // The answers follow the order of the texts below: 2000 and -2 fall outside 0 to 100 and are
    // refused, while 20 is possible but high and is only asked about.
    robo.Ok("deve ficar entre 0 e 100").Ok("deve ficar entre 0 e 100").Sim("acréscimo de 20%");
    for (const char* taxa : {"2000\n", "-2\n", "20\n"}) Preenche(multa, taxa);
    Escreve("PgVariaveisGlobais", "DbJuros", "1");
    // One percent a day times 30 days gives the 30% in the question. Alt+S is also the key that
    // saves, so pressing it here must not answer yes to a question the user may not have read.
    robo.Janela("1% ao dia são 30% ao mês", [](QWidget& pergunta) {
        QTest::qWait(900);
        BateTecla(pergunta, Qt::ALT | Qt::Key_S);
        EXPECT_TRUE(pergunta.isVisible()) << "it was to save the settings";
    });
    Clica(Form(), "Salvar configuração (Alt + S)");
    // The question was not answered with yes, so nothing may have been saved.
    EXPECT_FALSE(ConfiguracaoAlterada);

    Escreve("PgVariaveisGlobais", "DbJuros", "0,33");
    Salva();
    EXPECT_EQ(Linha("select multaatraso,jurosmora from configferrolimbado"), "20|0,33");
}

TEST_F(Ajustes, FieldsKeepTheirOwnRules) {
    robo.Ok("só pode ser preenchido com os número");
    // 135 is accepted and 16 refused with the queued message, so the column is expected to keep
    // 135.
    for (const char* texto : {"135\n", "16\n"}) Escreve("PgFrentedeCaixa", "CxCfDbPrecosPraticados", texto);
    Campo<TRadio>("PgFinanceiro", "HistoricoPagar")->Item(1)->click();
    Escreve("PgImposto", "LbExt01", "Frete");
    // Half past midnight is expected to leave the column empty, whereas 0730 is stored as
    // 07:30:00.
    for (const auto& [digitado, guardado] : {std::pair{"0030", ""}, {"0730", "07:30:00"}}) {
        Escreve("PgBackupProgramado", "DbHorarioBackup", digitado);
        Salva();
        EXPECT_EQ(Valor("select backupprogramado from configgrla0"), guardado);
    }
    robo.Ok("[24:00] não é um horário válido");
    Escreve("PgBackupProgramado", "DbHorarioBackup", "2400\n");
    Escreve("PgBackupProgramado", "DbHorarioBackup", "0730\n");
    EXPECT_EQ(Linha("select tipoprecoaplicar,historicodefaultp from configgrla0,configferrolimbado"), "135|SECUNDARIO");
    EXPECT_EQ(RotuloDe(Campo("PgImposto", "LbExt01"))->text(), "Frete");

    // What is written at once takes no other change with it.
    Escreve("PgRevenda", "revendanome", "SUL");
    Campo("PgBackupProgramado", "DbHorarioBackup");
    robo.Sim("desliga o backup programado");
    Tecla(Form(), Qt::Key_Delete);
    Campo<TRadio>("PgOficina", "tipooficina")->Item(5)->click();
    EXPECT_EQ(Linha("select backupprogramado,revendanome,tipooficina from configgrla0,configoficina"), "||MOTO");
}

TEST_F(Ajustes, ListsCompareWholeLines) {
    Sql("insert into atividad (atividade) values ('COMERCIO')");
    // The stored line begins with the word that is added below. Searching for COMERCIO anywhere in
    // the text would call it a duplicate, so whole lines have to be compared.
    Sql("update configgeral set atividadenfeipibaseicms='COMERCIO VAREJISTA\r\n',tipoimpressao=''");
    Sql({"update configoficina set tipoimpressaooficina=?", TValor("Serviço Aberto sem Linhas").Bytes()});
    auto* atividades = Campo<TCombo>("PgNotaFiscaleletronicaeConsumidor", "CbAtividades");
    atividades->DefineTexto("COMERCIO");
    robo.Ok("já existe esta atividade");
    atividades->AoAlterar();
    // The first call adds the line and the second finds it there, which raises the one message
    // queued.
    atividades->AoAlterar();

    Campo<QListWidget>("PgMovimentacaodeestoque", "TipoMovimentacao")->setCurrentRow(19);
    Alterna(Campo<TListaMarcavel>("PgMovimentacaodeestoque", "TipoImpressao"), "Recibo");
    // Read before any save, as marking an entry in this list is stored at once.
    const QStringList impressoes = LinhasDaColuna(Valor("select tipoimpressao from configgeral"));
    EXPECT_EQ(impressoes.size(), 225);
    // Only the kind of movement selected in the other list gets the receipt; plain Venda, whose
    // name starts the same way, must not.
    EXPECT_THAT(impressoes, AllOf(Contains("[Venda Consignada] Recibo"), Not(Contains("[Venda] Recibo"))));

    Alterna(Campo<TListaMarcavel>("PgOficina", "CkImp"), "Carta Rápido");
    // Marking one entry keeps the line that was already stored, and the lines are separated by a
    // carriage return and a line feed.
    EXPECT_EQ(Valor("select tipoimpressaooficina from configoficina"), "Carta Rápido\r\nServiço Aberto sem Linhas");
    Salva();
    EXPECT_EQ(Valor("select atividadenfeipibaseicms from configgeral"), "COMERCIO VAREJISTA\r\nCOMERCIO\r\n");
}

TEST_F(Ajustes, AnExtraPrintIsCheckedBeforeItIsStored) {
    auto* grade = Campo<TGrade>("PgImpressaoExtra", "DbgTipoImpressao");
    Foco(grade);
    Tecla(Form(), Qt::Key_Insert);
    robo.Ok("[Ven] está incorreto");
    // Puts the text straight into the dataset, past the grid's own editor, so the refusal is shown
    // to come from the field itself.
    Protege([&] { (*grade->Dataset())["modulo"].Digita("Ven"); });
    PreencheCelula(grade, "modulo", "venda\n");
    Salva("o título do formulário deve ser preenchido");
    PreencheCelula(grade, "tituloformulario", "Pedido\n");
    // Leaves the page, so the refusal has to bring the grid back into view, as checked below.
    Form().Revela("PgReserva");
    Salva("o nome do formulário deve ser preenchido");
    EXPECT_TRUE(grade->isVisible());
    PreencheCelula(grade, "nomeformulario", "../x.fr3\n");
    Salva("só o nome de um arquivo");
    // The name is stored in lower case and with the extension fr3, whatever extension was typed:
    // Orcamento.rtf becomes orcamento.fr3.
    PreencheCelula(grade, "nomeformulario", "Orcamento.rtf\n");
    // This statement does contain "* from", so looking for those words alone would let it through.
    // It has to be refused all the same.
    PreencheCelula(grade, "sintaxesql", "delete conta.* from conta\n");
    robo.Ok("não encontrei (* from_");
    Clica(Form(), "Alterar design");
    EXPECT_EQ(Linha("select modulo,nomeformulario,ativo from impressaotipo"), "Venda|orcamento.fr3|S");

    // Begins as a proper query but would write a file on the server. The message refuses it, and
    // the editor still opens after that.
    PreencheCelula(grade, "sintaxesql", "select * from conta into outfile 'conta.txt'\n");
    robo.Ok("só pode ler as tabelas da firma").Janela<TEditorModelo>([](TEditorModelo&) {});
    Clica(Form(), "Alterar design");

    PreencheCelula(grade, "sintaxesql", "select * from conta\n");
    PreencheCelula(grade, "modulo", "Financeiro\n");
    robo.Janela<TEditorModelo>([](TEditorModelo& editor) {
        const auto arvores = editor.findChildren<QTreeWidget*>();
        EXPECT_TRUE(std::ranges::any_of(arvores, [](const QTreeWidget* arvore) {
            return !arvore->findItems("Frx07", Qt::MatchExactly).isEmpty();
        }));
    });
    Clica(Form(), "Alterar design");
    DefineDireito("alterarfastreport", false);
    robo.Ok("não tem direito a alterar formulários").Sim("excluir impressão [Pedido]").Ok("arquivo vazio");
    // Each click uses up one group of the answers above: the missing right, the confirmed
    // deletion, and then the grid with nothing left to delete.
    for (const char* botao : {"Alterar design", "Excluir", "Excluir"}) Clica(Form(), botao);
}

TEST_F(Ajustes, AnImportLayoutIsStoredLineByLineAndReadBack) {
    auto* campos = Campo<QListWidget>("PgImportarTxt", "CkCampo");
    EXPECT_TRUE(campos->findItems("(recno)", Qt::MatchStartsWith).isEmpty());
    campos->setCurrentItem(campos->findItems("(nome)", Qt::MatchStartsWith).value(0));
    campos->currentItem()->setCheckState(Qt::Checked);
    robo.Ok("Posição do Campo tem que ser maior que zero");
    Clica(Form(), "Gravar daos da Importação");
    // The refusal left the focus on the position fields, so the three texts go to the start, the
    // end and the characters to discard.
    Digita(Form(), "1\n40\n#,[x]");
    // Another marked field without its place is not stored, and what was typed about this one stays.
    auto* cpf = campos->findItems("(cpf)", Qt::MatchStartsWith).value(0);
    cpf->setCheckState(Qt::Checked);
    robo.Ok("Posição do Campo tem que ser maior que zero");
    Clica(Form(), "Gravar daos da Importação");
    EXPECT_EQ(campos->currentItem(), cpf);
    Digita(Form(), "41\n14");
    Escreve("PgReserva", "diasreservacancelar", "9");
    Form().Revela("PgImportarTxt");
    robo.Ok("Alterações Gravadas");
    // On this page the shortcut stores the layout and the other pending settings together, as the
    // 9 typed on another page shows.
    Tecla(Form(), Qt::ALT | Qt::Key_S);
    EXPECT_EQ(Valor("select diasreservacancelar from configgeral"), "9");
    // The name is padded to 27 characters, 6 and 21 here and 5 and 22 for (cpf), and positions
    // take three digits. The layout is matched by this exact text, so the widths matter.
    const QString linha = "(nome)" + QString(21, ' ') + "[Ini=001 Fim=040]";
    EXPECT_EQ(Valor("select cliente from migratxt"),
              "descartar[#,[x]]\r\n" + linha + "\r\n(cpf)" + QString(22, ' ') + "[Ini=041 Fim=014]\r\n");
    cpf->setCheckState(Qt::Unchecked);
    Salva();

    // Going to another target and back makes the layout be read from the table again. The discard
    // text contains brackets itself, so reading has to stop at the last one and not at the first.
    for (const int destino : {2, 0}) Campo<QListWidget>("PgImportarTxt", "LxArquivo")->setCurrentRow(destino);
    EXPECT_EQ(campos->findItems(linha, Qt::MatchExactly).at(0)->checkState(), Qt::Checked);
    EXPECT_EQ(Campo("PgImportarTxt", "Descartar")->Texto(), "#,[x]");

    Escreve("PgImportarTxt", "Descartar", ";");
    Salva("tem que ser maior que zero");
    campos->setCurrentItem(campos->findItems(linha, Qt::MatchExactly).at(0));
    Salva();
    EXPECT_EQ(Valor("select cliente from migratxt"), "descartar[;]\r\n" + linha + "\r\n");

    GravaSql("update migratxt set cliente='descartar[dela]'");
    Escreve("PgImportarTxt", "Descartar", "meu");
    robo.Ok("foi alterado em outra estação");
    Clica(Form(), "Gravar daos da Importação");
    EXPECT_EQ(Valor("select cliente from migratxt"), "descartar[dela]");
    // The first click only warned and left the other workstation's text alone. The second one
    // writes, and replaces the whole layout rather than just the discard line.
    Clica(Form(), "Gravar daos da Importação");
    EXPECT_EQ(Valor("select cliente from migratxt"), "descartar[meu]\r\n" + linha + "\r\n");
}

TEST_F(Ajustes, AFieldWhosePositionIsTypedIsPartOfTheImportLayout) {
    auto* campos = Campo<QListWidget>("PgImportarTxt", "CkCampo");
    for (const auto& [campo, lugar] : {std::pair{"(fantasia)", "1\n30"}, {"(nome)", "31\n40"}}) {
        // Raises the signal directly, so the field becomes the one being edited without its box
        // being ticked by the test. Typing a position must be enough to include it.
        campos->itemClicked(campos->findItems(campo, Qt::MatchStartsWith).value(0));
        Digita(Form(), lugar);
    }
    Salva();
    EXPECT_EQ(Valor("select cliente from migratxt").count("[Ini="), 2);
}

TEST_F(Ajustes, AScaleModelBringsItsOwnSerialParameters) {
    auto* modelo = Campo<TCombo>("PgBalanca", "CbBalanca");
    for (const auto& [nome, parametros] : {std::pair{"Toledo Prix 4", "0 - 2400|1 - 8|0 - Nula"},
                                           {"Filizola BP15", "3 - cbr9600|4 - da8|0 - paNone"},
                                           {"Filizola BPS15", "3 - cbr9600|4 - da8|0 - paNone"}}) {
        modelo->DefineTexto(nome);
        modelo->AoAlterar();
        // The stop bits are offered for the Filizola models only, which the first letter of the
        // name tells apart here.
        EXPECT_EQ(ControleDe(Form(), "ComboStopBits")->isVisible(), nome[0] == 'F');
        Salva();
        EXPECT_EQ(Linha("select balancabaudrate,balancadatabits,balancaparity from configgrla0"), parametros);
    }
    EXPECT_EQ(LeTexto(CaminhoPrograma("sclpars0.sys")), "052096000000.000.000.0000000");
}

TEST_F(Ajustes, TheReaderTestShowsTheDigitsThatArrive) {
    Escreve("PgLeitorSerial", "leitorporta", "ttyNada");
    robo.Ok("abrir a porta [ttyNada]");
    Clica(Form(), "Testar Leitor");

    // A pseudo terminal stands in for the reader: the test keeps the master end, and the window
    // opens the other end as if it were a serial port. O_NOCTTY keeps it from becoming the
    // controlling terminal of the test.
    const int leitor = posix_openpt(O_RDWR | O_NOCTTY);
    // Set up before the assertion, because a failed one returns from the test at once and the
    // descriptor would stay open.
    const auto fecha = qScopeGuard([=] { ::close(leitor); });
    ASSERT_TRUE(leitor >= 0 && grantpt(leitor) == 0 && unlockpt(leitor) == 0);
    // The field takes the port's name without the /dev/ in front.
    Campo<TCombo>("PgLeitorSerial", "leitorporta")->DefineTexto(QString(ptsname(leitor)).remove("/dev/"));
    Campo<TCombo>("PgLeitorSerial", "leitorbaudrate")->DefineTexto("4800");
    Clica(Form(), "Testar Leitor");
    termios linha{};
    ASSERT_EQ(tcgetattr(leitor, &linha), 0);
    // Both ends share one set of line settings, so the speed the window chose can be read from
    // this side.
    EXPECT_EQ(cfgetospeed(&linha), B4800);
    const TEdit* resultado = Campo("PgLeitorSerial", "CxCfEdResultadoTesteLeitor");
    // Letters are dropped and digits pile up over the readings: ABC123 shows 123, and a following
    // 45 makes it 12345, padded with blanks to 50 characters.
    for (const auto& [enviado, digitos] : {std::pair{"ABC123", "123"}, {"45", "12345"}}) {
        ASSERT_GT(write(leitor, enviado, strlen(enviado)), 0);
        const QString esperado = QString(digitos).leftJustified(50);
        EXPECT_TRUE(EsperaAte([&] { return resultado->Texto() == esperado; }));
    }
    EXPECT_EQ(Valor("select leitorbaudrate from configgrla0"), "4800");
}

TEST_F(Ajustes, PicturesAreCheckedAndTheLogoIsDeletedAtOnce) {
    const QString figura = CaminhoPrograma("figura.bmp");
    const QString texto = CaminhoPrograma("texto.bmp");
    // At 400 pixels the picture is wider than the 300 allowed for the logo, yet it is accepted for
    // the back of the workshop form.
    QImage imagem(400, 100, QImage::Format_RGB32);
    imagem.fill(Qt::red);
    imagem.save(figura);
    // Has the extension of a picture but holds plain text, so only looking at the content can tell
    // that it is none.
    GravaTexto(texto, "nada");

    Form().Revela("PgLogomarca");
    robo.Arquivo(figura).Ok("largura limite da imagem tem que ser 300");
    Clica(Form(), "Escolher imagem");
    Campo<TImagem>("PgOficina", "DbLogoVerso");
    robo.Arquivo(figura);
    Clica(Form(), "Escolher imagem");
    Salva();
    EXPECT_EQ(QImage(CaminhoPrograma("bmp/logoverso.jpg")).size(), imagem.size());

    Sql("update configgeral set logomarca='x'");
    Form().Revela("PgLogomarca");
    robo.Nao("apaga a logomarca");
    Clica(Form(), "Delete");
    EXPECT_EQ(Valor("select logomarca from configgeral"), "x");
    robo.Sim("apaga a logomarca");
    Clica(Form(), "Delete");
    EXPECT_EQ(Valor("select logomarca from configgeral"), "");

    auto* botao = Campo<QAbstractButton>("PgBotoesdeAtalho", "Botao2");
    const QString doBotao = CaminhoPrograma("bmp/botao2.bmp");
    robo.Arquivo(texto).Ok("não é uma imagem");
    botao->click();
    // The message may come after the click has returned. Waiting for it keeps the next queued file
    // from being taken by the wrong dialog.
    EXPECT_TRUE(EsperaAte([&] { return robo.Terminou(); }));
    robo.Arquivo(figura);
    botao->click();
    EXPECT_TRUE(EsperaAte([&] { return QFile::exists(doBotao); }));
    robo.Sim("apaga a imagem 2");
    botao->click();
    botao->click();
    EXPECT_FALSE(QFile::exists(doBotao));
}

TEST_F(Ajustes, AContractIsPreviewedAsItStandsOnTheScreen) {
    Sql("insert into cliente (fantasia,cgc) values ('LOJA','11.222.333/0001-81')");
    Sql("insert into venda (empresa,cliente,numero) values ('MATRIZ','LOJA','V2')");
    Sql("insert into recpag (empresa,tipo,cliente,documento) values ('MATRIZ','2','LOJA','V2-F01')");
    // A small template that draws on the client, the receivable and the contract text, so the
    // single line compared below shows whether each source was filled.
    GravaArquivo(PreparaCaminho("fastreport/contrato4-17022017.fr3"),
                 "modelo 1\nsumario 30\n  texto 0 0 150 6 \"[TituloTerciario] [Frx02.fantasia] [Frx04.documento]\"\n"
                 "  rico 0 8 150 20 \"[Frx01.modelocontrato4]\"\n");
    Campo<QWidget>("PgContrato", "QrContrato4");
    auto* cliente = ControleDe<TEdit>(Form(), "EdClienteContrato4");
    cliente->DefineTexto("LOJA");
    robo.Ok("defina primeiro as cláusulas do contrato modelo 4");
    Clica(Form(), "Preview");
    // Typed but not saved: the preview has to take the clauses from the screen, as the column is
    // only written by the save at the end.
    Digita(Form(), "Primeira");
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        EXPECT_EQ(TextoDoDocumento(visor.Documento()).simplified(), "CGC LOJA V2-F01 Primeira");
    });
    Clica(Form(), "Preview");
    // Without the right to see clients, the preview still opens but must not show the client's
    // name.
    DefineDireito("aeivercliente", false);
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        EXPECT_FALSE(TextoDoDocumento(visor.Documento()).contains("LOJA")) << "read through the preview";
    });
    Clica(Form(), "Preview");
    Salva();
    EXPECT_TRUE(Valor("select modelocontrato4 from configferrolimbado").contains("Primeira"));
}

}  // namespace
}  // namespace torvic
