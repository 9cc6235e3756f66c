/*
 * Exercises what the catalogued tables do when a value is typed and a row is saved, inserted or
 * deleted, against the database and through TTabela. A test usually prepares rows with plain SQL,
 * opens a table with Abre, acts through Grava, Inclui or Exclui, and compares both the messages
 * and what SQL then finds. Plain SQL also plays another workstation, changing a row between its
 * opening and its saving. Refusals that end in TAborto come back as text, while TErro passes
 * through the helpers, so some checks compare strings and others expect an exception. Abre
 * replaces the table that the fixture holds, which ends the use of a dataset obtained before it.
 */
#include <gmock/gmock.h>

#include "common/clientes/clientes.h"
#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "support/consultas.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/filtro.h"
#include "tables/dados/precos.h"
#include "tables/dados/rotinas.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;
using TValores = std::vector<std::pair<QString, QString>>;

// Keeps one table open at a time, with what it has reported. The list of refusals starts afresh at
// each call of Recusas, whereas situacao keeps its last value, even across Abre, until a table
// reports another.
class RegrasDeTabela : public TTesteComUsuario {
protected:
    /// Opens the table on the first row that meets the condition.
    TDataset& Abre(const QString& ficha, const TSql& condicao = {}) {
        // The new table is built first and the former one destroyed on assignment, so a reference
        // to the former Dados must not be used after this.
        tabela = std::make_unique<TTabela>(CatalogoTabelas().Ficha(ficha));
        tabela->AoRecusar = [this](const TRecusa& recusa, const TFormaRecusa&) { recusas << recusa.what(); };
        tabela->AoMudarSituacao += [this](const QString& nova) { situacao = nova; };
        // A detail table has a handler of its own. Without this copy, its messages would be
        // missing from what Recusas returns.
        if (tabela->Detalhe) tabela->Detalhe->AoRecusar = tabela->AoRecusar;
        tabela->Abre({condicao});
        return tabela->Dados;
    }

    /// What the user is told.
    QString Recusas(const std::function<void()>& acao) {
        // Messages are gathered whether or not they stop the action, so a warning is returned just
        // as a refusal is; a test tells them apart by situacao or by the stored row. TErro is not
        // caught here and reaches the caller.
        recusas.clear();
        try {
            acao();
        } catch (const TAborto&) {
        }
        return recusas.join('|');
    }

    QString Grava(TDataset& dados, const TValores& valores) {
        return Recusas([&] {
            // Inclui comes through here too, with a new row already begun, and relies on Edita
            // leaving that insert as it is. Values are then set in the order given.
            dados.Edita();
            for (const auto& [coluna, valor] : valores) dados[coluna] = valor;
            dados.Grava();
        });
    }

    QString Inclui(TDataset& dados, const TValores& valores) {
        // A save that was refused leaves its edit pending; it is dropped here so that the insert
        // starts clean.
        dados.Cancela();
        dados.Inclui();
        return Grava(dados, valores);
    }

    // Rows are joined in the order in which the query gives them, so a test of several rows has to
    // order them or know their order. No rows and one empty text both give an empty string.
    static QString Lista(const TSql& sql) { return TcDb->Rede.Consulta(sql).Textos().join(','); }

    std::unique_ptr<TTabela> tabela;
    // Messages since the last call of Recusas, in the order in which they came.
    QStringList recusas;
    // Inclusão or Alteração while a row is still unsaved, Gravado once it has been saved, even if
    // a warning came with it.
    QString situacao;
};

TEST_F(RegrasDeTabela, TypedTextIsTreatedByItsColumn) {
    // An empty Recusa means that no message may come; otherwise it has to be part of the message.
    // Guardado is what the column holds afterwards: LPADRAO becomes lPadrao, while a refused blank
    // in tipo leaves C there. In numbers, the dot separates thousands if a comma follows, so
    // 1.234,5 reads 1.234,50, but is the decimal mark in 12.5, which reads 12,50.
    const struct {
        const char *Ficha, *Coluna, *Digitado, *Guardado, *Recusa;
    } casos[] = {{"conta", "layoutboleto", "LPADRAO", "lPadrao", ""},
                 {"conta", "layoutboleto", "Padrao", "", " [Padrao] está incorreto"},
                 {"conta", "layoutcnab", "lCarne", "", " [lCarne] está incorreto"},
                 {"conta", "nomebanco", "Itau", "", "só pode ser alterado por F3"},
                 {"conta", "tipo", " ", "C", "Tipo (C/I) não pode ficar em branco"},
                 {"conta", "ativa", "'", "S", "Apóstrofo"},
                 {"banco", "descricao", "BANCO DO NORTE ", "Banco do Norte", ""},
                 {"dolar", "data", "31/02/2024", "", ", data invalida"},
                 {"dolar", "data", "  /  /    ", "", ""},
                 {"bomba", "nome", "7", "07", ""},
                 {"bomba", "nome", "x", "", "só é permitido utilização de números"},
                 {"intervencao", "triba1", "1.234,5", "1.234,50", ""},
                 {"intervencao", "triba1", "12.5", "12,50", ""},
                 {"intervencao", "triba1", "l2", "", "está Incorreto"},
                 {"bordero", "dataemissao", "01/01/2024", "", "campos em cinza"},
                 {"bordero", "documento", "12345678901234567890", "12345678901234567890", ""},
                 {"convenio", "indicerelacionado", "xis", "", "Índice [ XIS ] não existe"}};
    for (const auto& caso : casos) {
        SCOPED_TRACE(std::string(caso.Coluna) + " " + caso.Digitado);
        TDataset& dados = Abre(caso.Ficha);
        // The new row is not saved in any of the cases, so what one case types does not reach the
        // next.
        dados.Inclui();
        const QString recusa = Recusas([&] { dados[caso.Coluna].Digita(caso.Digitado); });
        EXPECT_TRUE(*caso.Recusa ? recusa.contains(caso.Recusa) : recusa.isEmpty()) << recusa.toStdString();
        // Checked after a refusal as well, since the rejected text must not stay in the column.
        EXPECT_EQ(dados[caso.Coluna].Texto(), caso.Guardado);
    }
}

/// The window lists only the rows of the user's companies.
TEST_F(RegrasDeTabela, ATypedCompanyDoesNotTakeAnAgreementOutOfSight) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // Runs after the inserts because the companies that the user sees have to include what they
    // changed.
    MontaEmpresasVisiveis();
    Sql("insert into bordero (empresa,documento) values ('MATRIZ','CO-01/01-1')");
    // FILIAL exists but is not among the companies given to ANA, and MATRIS does not exist. Both
    // get the same message, so the user is not told which of the two it was.
    for (const char* empresa : {"FILIAL", "MATRIS"}) {
        TDataset& dados = Abre("bordero");
        EXPECT_TRUE(Grava(dados, {{"empresa", empresa}}).contains("empresa não cadastrada")) << empresa;
    }
    EXPECT_EQ(Lista("select empresa from bordero"), "MATRIZ");
    // The company matches in small letters too.
    EXPECT_EQ(Grava(Abre("bordero"), {{"empresa", "matriz"}, {"ocorrencia", "Cobrado"}}), "");
}

/// An invoice's number typed over one document left the sheet to sign without that instalment.
TEST_F(RegrasDeTabela, AnInstalmentKeepsWhatItsAgreementIsKnownBy) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    MontaEmpresasVisiveis();
    // The id_titulo ties this instalment to a title in the accounts; the checks on deletion below
    // look for the same 5.
    Sql("insert into bordero (empresa,cliente,documento,id_titulo) values ('MATRIZ','SOL','CO-01/01-1',5)");
    // Each column is tried on a freshly opened row, so a refused change cannot cause the next
    // refusal.
    for (const auto& [coluna, valor] : TValores{{"empresa", "FILIAL"}, {"cliente", "LUA"}, {"documento", "NF 123"}})
        EXPECT_TRUE(Grava(Abre("bordero"), {{coluna, valor}}).contains("não podem mudar")) << coluna.toStdString();
    EXPECT_TRUE(Grava(Abre("bordero"), {{"ocorrencia", "Liquidado"}}).contains("em Contas a Receber"))
        << "and it would be pending again at the next look";
    // What the transfer is worth does not identify the instalment and stays free to change.
    EXPECT_EQ(Grava(Abre("bordero"), {{"valorrepasse", "10"}}), "");
    EXPECT_EQ(Lista("select concat_ws(' ',empresa,cliente,documento,valorrepasse) from bordero"),
              "MATRIZ SOL CO-01/01-1 10.0000");
    // Without its row, the debt stays but the sheet to sign lacks it.
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"}) {
        // The title is put into one of the three tables at a time and removed at the end of the
        // turn, so each of them is shown to block the deletion on its own.
        Sql({"insert into ? (id_titulo) values (5)", Identificador(tabela)});
        // The amount of the instalment is tried while the title is in recpag, where the message
        // sends the user to correct it.
        if (tabela == QLatin1StringView("recpag"))
            EXPECT_TRUE(Grava(Abre("bordero"), {{"valorparcela", "90"}}).contains("corrija-o em Contas a Receber"));
        EXPECT_TRUE(Recusas([&] { Abre("bordero").Exclui(); }).contains("continua nas contas")) << tabela;
        Sql({"delete from ?", Identificador(tabela)});
    }
    // With the title in none of the three tables, the same row can go.
    EXPECT_EQ(Recusas([&] { Abre("bordero").Exclui(); }), "");
    EXPECT_EQ(ContaSql("select count(*) from bordero"), 0);
}

TEST_F(RegrasDeTabela, TheFirstFailingCheckKeepsTheRowUnsaved) {
    // Serves the case that types 0012 for a new city: codes are compared as numbers, so leading
    // zeros do not make it different from 12.
    Sql("insert into cidade (cidade,cidadecodigo) values ('Xique','12')");
    // Each case is an insert that breaks a rule and the text that must appear. The second breaks
    // two, an unknown company and a wrong tipo, and expects the company's message. CAI% must not
    // pass for CAIXA: the percent sign is not a wildcard when an account is looked up.
    const struct {
        const char* Ficha;
        TValores Valores;
        const char* Recusa;
    } casos[] = {{"conta", {{"clienteconta", "X"}, {"tipo", "IC"}}, ", use Tipo"},
                 {"conta", {{"empresa", "outra"}, {"tipo", "X"}}, ", empresa não cadastrada"},
                 {"conta", {{"clienteconta", "X"}, {"multa", "200"}}, "a multa não pode passar"},
                 {"conta", {{"clienteconta", "X"}, {"jurosmora", "400"}}, "os juros não podem passar"},
                 {"conta", {{"clienteconta", "caixa"}, {"nossonumero", "100"}}, "já existe outra conta com esse nome"},
                 {"conta", {{"clienteconta", "caixa"}, {"nomecedente", "SETE"}}, "já existe outra conta com esse nome"},
                 {"formapag", {{"descricao", "Vale"}}, "palavra reservada"},
                 {"formapag", {{"descricao", "visa"}}, "já existe uma forma de pagamento"},
                 {"formapag", {{"descricao", "Elo"}, {"administracao", "350"}}, "não pode chegar a 100%"},
                 {"formapag", {{"descricao", "Pix1"}, {"clienteconta", "CAI%"}}, "Conta corrente não existe"},
                 {"cidade", {{"cidade", "Nova"}, {"cidadecodigo", "0012"}}, "uma cidade com esse código"},
                 {"cidade", {{"cidade", "Nova"}, {"cidadecodigo", "35,4"}}, "[35,4] não é um número inteiro"},
                 {"ccustop", {{"descricao", "Novo"}, {"tipox", ""}}, "o tipo só pode ser"},
                 {"perfilgrupo", {{"descricao", "a&b[c"}}, "não é permitido -> [ no Grupo"},
                 {"pesquisaper", {{"nomepesquisa", "A"}, {"tipo", "sim"}}, "tipo de pesquisa só pode ser"},
                 {"unidade", {{"descricao", "zz"}, {"unidade", "ZZ"}}, "nao pode ser a mesma"}};
    for (const auto& caso : casos) {
        TDataset& dados = Abre(caso.Ficha);
        EXPECT_THAT(Inclui(dados, caso.Valores).toStdString(), HasSubstr(caso.Recusa));
        EXPECT_EQ(situacao, "Inclusão");
        // The dataset counts the row that is still being inserted and the database does not, hence
        // the difference of one. An equal count would mean that the refused row had been stored.
        EXPECT_EQ(ContaSql({"select count(*) from ?", Identificador(caso.Ficha)}), dados.Total() - 1);
    }
}

TEST_F(RegrasDeTabela, NoRowTakesTheNameOrTheCodeThatAnotherWorkstationTookDuringTheSave) {
    TDataset& assuntos = Abre("assunto");
    // Another workstation takes the name once the save is under way, when a check made at the
    // start would have found it free. The refusal then leaves as TRecusa, which Recusas does not
    // turn into text.
    assuntos.AntesDeGravar += [] { Sql("insert into assunto (assunto) values ('Entrega')"); };
    EXPECT_THROW(Inclui(assuntos, {{"assunto", "Entrega"}}), TRecusa);
    EXPECT_EQ(Lista("select count(*) from assunto where assunto='Entrega'"), "1");
    EXPECT_EQ(situacao, "Inclusão");

    TDataset& contas = Abre("conta");
    contas.AntesDeGravar += [&contas] {
        // Takes the very code that the new account holds at this moment, so the save has to find
        // another one instead of storing it twice.
        Sql({"insert into conta (id_contacorrente) values (?)", contas["id_contacorrente"].Valor()});
    };
    Inclui(contas, {{"clienteconta", "NOVA"}});
    // Rows less distinct codes gives 0 when no code repeats. A null code would show as well, as a
    // distinct count passes over nulls.
    EXPECT_EQ(Lista("select count(*)-count(distinct id_contacorrente) from conta"), "0");
}

TEST_F(RegrasDeTabela, AnInsertStoresBlanksAsEmptyAndAWarningLetsItThrough) {
    TDataset& formas = Abre("formapag");
    // The X in usarvenda brings a message about the letters that are expected, but the row is
    // saved with it, as the next checks show.
    EXPECT_THAT(Inclui(formas, {{"descricao", "Boleto X"}, {"usarvenda", "X"}}).toStdString(), HasSubstr("S=Sim"));
    EXPECT_EQ(situacao, "Gravado");
    EXPECT_EQ(formas["descricao"].Texto(), "Boleto X");
    // The condition finds the row only if the columns left out were stored as an empty text and a
    // zero: a comparison with null would not match.
    EXPECT_EQ(Lista("select usarvenda from formapag where usarboleto='' and tarifa=0 and descricao='Boleto X'"), "X");
    Inclui(formas, {{"descricao", "PIX"}});
    EXPECT_TRUE(ValidaFormaPagamento("PIX", "MATRIZ")) << "it is offered";

    // Changing the fee of a form leaves a row with campo apagado in renome. The insert alone
    // leaves none, so the count goes from 0 to 1 with the second save.
    const TSql lembradas = "select count(*) from renome where campo='apagado' and antigo='PIX'";
    EXPECT_EQ(Lista(lembradas), "0");
    Grava(formas, {{"administracao", "2"}});
    EXPECT_EQ(Lista(lembradas), "1") << "or a branch would keep a fee that is taken away";
}

TEST_F(RegrasDeTabela, ARateTypedWithoutItsCommaIsPointedOutOnce) {
    const struct {
        const char *Ficha, *Nome, *Taxa, *Aviso;
    } casos[] = {{"conta", "clienteconta", "multa", "confira a multa de 15%"},
                 {"conta", "clienteconta", "jurosmora", "confira os juros de 15% ao mês"},
                 {"formapag", "descricao", "administracao", "confira a taxa de 15%"}};
    for (const auto& [ficha, nome, taxa, aviso] : casos) {
        TDataset& dados = Abre(ficha);
        // A rate with its comma passes in silence. This comes first so that the 15 that follows is
        // a change.
        EXPECT_EQ(Grava(dados, {{taxa, "1,5"}}), "");
        EXPECT_THAT(Grava(dados, {{taxa, "15"}}).toStdString(), HasSubstr(aviso));
        EXPECT_EQ(situacao, "Gravado");
        // The rate is still 15, but this save does not touch it, so the question is not put again.
        EXPECT_EQ(Grava(dados, {{"empresa", "MATRIZ"}}), "") << taxa;
        // A new row has no former rate to compare with, and 15 brings the warning there too.
        EXPECT_THAT(Inclui(dados, {{nome, "NOVA"}, {taxa, "15"}}).toStdString(), HasSubstr(aviso));
    }
}

TEST_F(RegrasDeTabela, OtherWorkstationsChangesSurviveASave) {
    TDataset& contas = Abre("conta");
    // The edit begins before the other workstation's update, so the row in memory holds the old
    // numbers. Saving has to write agencia alone: writing the whole row would put the old
    // nossonumero and numerolote back.
    contas.Edita();
    Sql("update conta set nossonumero='500', numerolote='7'");
    Grava(contas, {{"agencia", "1234"}});
    EXPECT_EQ(Lista("select concat_ws('/',agencia,nossonumero,numerolote) from conta"), "1234/500/7");
    EXPECT_THAT(LinhasDoLog("Alteração Arquivo").join("").toStdString(), HasSubstr("(1234)"));

    contas.Inclui();
    // Code 2 is taken after the insert has begun and before it is saved, so the new account ends
    // up with 3.
    Sql("insert into conta (id_contacorrente) values (2)");
    Grava(contas, {{"clienteconta", "NOVA"}});
    EXPECT_EQ(contas["id_contacorrente"].Inteiro(), 3);
}

TEST_F(RegrasDeTabela, ARowWhoseAccountWasRenamedMeanwhileCanBeSaved) {
    Sql("update formapag set clienteconta='CAIXA'");
    TDataset& formas = Abre("formapag");
    // Account and form are both renamed behind the open dataset, which still holds CAIXA. Checking
    // that old name would refuse a save that merely changes dias, as no account is called so any
    // more.
    Sql("update conta set clienteconta='COFRE'");
    Sql("update formapag set clienteconta='COFRE'");
    EXPECT_EQ(Grava(formas, {{"dias", "5"}}), "");
    EXPECT_EQ(situacao, "Gravado");
}

TEST_F(RegrasDeTabela, AnAccountWhoseSlipsAreOutSaysThatTheirBarcodesWouldChange) {
    const auto muda = [&](const char* coluna, const char* valor) { return Grava(Abre("conta"), {{coluna, valor}}); };
    // No slip is out yet, so the change passes without a word. It shows that the later warning
    // comes from the slip and not from the column.
    EXPECT_EQ(muda("carteira", "9"), "");
    // Title 7 is receivable and in this account, and the row in fatotitulo links it by recno to
    // the account that issued its slip. The 1 in the messages counts this title.
    Sql("insert into recpag (id_titulo,tipo,clienteconta) select 7,'2',clienteconta from conta");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select 7,'E',recno,'101' from conta");
    EXPECT_EQ(muda("limite", "500"), "");
    EXPECT_THAT(muda("carteira", "26").toStdString(), HasSubstr("esta conta tem boletos a receber (1)"));
    // It is a warning: the new carteira is stored all the same.
    EXPECT_EQ(situacao, "Gravado");
    EXPECT_THAT(muda("ativa", "N").toStdString(), HasSubstr("boletos a receber (1), e inativa ela não aparece"));
    EXPECT_EQ(muda("limite", "600"), "");
    // Once the title has tipo 4 it no longer counts as receivable, and a column that the barcode
    // depends on can change in silence.
    Sql("update recpag set tipo='4'");
    EXPECT_EQ(muda("agencia", "4321-0"), "");
}

TEST_F(RegrasDeTabela, AnAccountTakesItsLettersInAnyCase) {
    EXPECT_EQ(Grava(Abre("conta"), {{"tipo", "i"}, {"ativavendas", "n"}}), "");
    // Without binary the comparison could match small letters too and would not prove that i and n
    // were stored as capitals.
    EXPECT_EQ(Lista("select concat(tipo,ativavendas) from conta where binary tipo='I' and binary ativavendas='N'"),
              "IN");
}

TEST_F(RegrasDeTabela, AnAccountThatIsClosedSaysWhichTitlesWouldStillBePaidIntoIt) {
    // Of the two titles in this account, the one of tipo 2 is open and the one of tipo 4 is not,
    // hence the 1 in the message.
    Sql("insert into recpag (id_titulo,tipo,clienteconta) select 7,'2',clienteconta from conta");
    Sql("insert into recpag (id_titulo,tipo,clienteconta) select 8,'4',clienteconta from conta");
    EXPECT_THAT(Grava(Abre("conta"), {{"ativa", "N"}}).toStdString(),
                HasSubstr("há títulos em aberto nesta conta (1)"));
    // The message warns and does not prevent: the account is closed.
    EXPECT_EQ(Lista("select ativa from conta"), "N");
    Sql("update conta set ativa='S'");
    // The titles go on to the new one.
    Sql("insert into conta (clienteconta,ativa) select clienteconta,'S' from conta");
    // With an active account of the same name there is somewhere for the open title to go, so
    // closing the older one raises no message. The lowest recno picks the older of the two.
    EXPECT_EQ(Grava(Abre("conta", "recno=(select min(recno) from conta)"), {{"ativa", "N"}}), "");
}

/// Whoever takes the list for a search types the code sought over that of its first row.
TEST_F(RegrasDeTabela, TheBankOfAnAccountWhoseSlipsAreOutStaysWhatItIs) {
    Sql("update conta set nomebanco='BRADESCO'");
    const auto muda = [&](const char* codigo) {
        return Grava(Abre("banco", "descricao='BRADESCO'"), {{"codigo", codigo}}).toStdString();
    };
    // Before a slip is out the code can change freely. The second call puts 237 back, the value
    // that must survive the refusal below.
    EXPECT_EQ(muda("341"), "");
    EXPECT_EQ(muda("237"), "");
    // The slip belongs to an account, and the account names its bank in nomebanco. It is along
    // this path that the bank is found to be in use.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select 7,'E',recno,'101' from conta");
    EXPECT_THAT(muda("341"), HasSubstr("a conta [CAIXA] já emitiu boletos por este banco"));
    EXPECT_EQ(Lista("select codigo from banco where descricao='BRADESCO'"), "237");

    // Of two banks of one name, an account means the older.
    EXPECT_THAT(Grava(Abre("banco", "codigo='001'"), {{"descricao", "Bradesco"}}).toStdString(),
                HasSubstr("já existe um banco com esse nome"));
    // Renaming the bank itself is allowed although its slips are out, since it is the code that
    // must stay.
    EXPECT_EQ(Grava(Abre("banco", "descricao='BRADESCO'"), {{"descricao", "BRADESCO SA"}}), "");
}

TEST_F(RegrasDeTabela, DeactivatingAnAccountTakesItsOwnRight) {
    // The user loses this one right and can still save the account otherwise.
    DefineDireito("cpralterardesativarconta", false);
    TDataset& contas = Abre("conta");
    EXPECT_EQ(Grava(contas, {{"ativa", "N"}}), " você não tem direito a alterar esse campo !!!");
    // S is no change to an active account, so the missing right is not asked for.
    EXPECT_EQ(Grava(contas, {{"ativa", "S"}}), "");
    // A new account may start closed: the right concerns changing one that exists.
    EXPECT_EQ(Inclui(contas, {{"clienteconta", "NOVA"}, {"ativa", "N"}}), "");
}

TEST_F(RegrasDeTabela, AnAccountStaysOnItsListAfterADeleteKeyInTheColumnThatClosesIt) {
    // An emptied column is stored as S without a message. Left blank, the account would be neither
    // open nor closed.
    EXPECT_EQ(Grava(Abre("conta"), {{"ativa", ""}}), "");
    EXPECT_EQ(Lista("select ativa from conta"), "S");
}

TEST_F(RegrasDeTabela, ARenameAndItsCascadeHappenWholeOrNotAtAll) {
    // Written in small letters on purpose: the cascade has to match names without regard to case.
    // The query below raises this one to capitals so that the four results can be compared.
    Sql("insert into recpag (clienteconta) values ('caixa')");
    Sql("insert into hstconta (clienteconta) values ('CAIXA')");
    Sql("insert into hstcobra (clienteconta) values ('CAIXA')");
    Sql("update formapag set clienteconta='CAIXA' where descricao='VISA'");
    // Reads one name from each of four tables, so four equal names mean that the rename reached
    // them all, and a mixture that it stopped halfway.
    const TSql nomes =
        "select clienteconta from conta union all select upper(clienteconta) from recpag union all "
        "select clienteconta from hstconta union all "
        "select clienteconta from formapag where descricao='VISA'";
    TDataset& contas = Abre("conta");
    for (const char* recusante : {"conta", "hstconta"}) {
        // The trigger makes the database refuse the update first in the renamed table and then in
        // one of its destinations, which covers a failure at the row itself and one in the middle
        // of the cascade.
        Sql({"create trigger trava before update on ? for each row signal sqlstate '45000' set message_text='travada'",
             Identificador(recusante)});
        EXPECT_THAT([&] { Grava(contas, {{"clienteconta", "COFRE"}}); }, ThrowsMessage<TErro>(HasSubstr("travada")));
        EXPECT_EQ(Lista(nomes), "CAIXA,CAIXA,CAIXA,CAIXA");
        // The edit survives the failure with the new name in it, and that is what lets the bare
        // Grava after the loop complete the rename.
        EXPECT_EQ(situacao, "Alteração");
        Sql("drop trigger trava");
    }
    contas.Grava();
    EXPECT_EQ(Lista(nomes), "COFRE,COFRE,COFRE,COFRE");
    // The two failed attempts must leave nothing in the log either, hence a single entry.
    EXPECT_EQ(LinhasDoLog("Alteração Arquivo").size(), 1);
    EXPECT_EQ(Lista("select clienteconta from hstcobra"), "COFRE");
}

TEST_F(RegrasDeTabela, ARenameLeavesNamesakesAlone) {
    // Both companies have a form called Pix, and the titles tell them apart by their own company.
    // Renaming the one of MATRIZ must leave the title of FILIAL alone.
    Sql("insert into formapag (empresa,descricao) values ('MATRIZ','Pix'), ('FILIAL','Pix')");
    Sql("insert into recpag (empresa,formapagamento,cliente,tipo) values ('MATRIZ','Pix','Rui','2'), "
        "('FILIAL','Pix','Rui','5')");
    Grava(Abre("formapag", "empresa='MATRIZ' and descricao='Pix'"), {{"descricao", "Pix Loja"}});
    EXPECT_EQ(Lista("select formapagamento from recpag order by recno"), "Pix Loja,Pix");

    Sql("insert into indica (indicacao) values ('Rui')");
    // The supplier has the name of the referrer, and titles of both keep it in the column cliente.
    // The tipo of a title decides who is meant: of the three, the one of tipo 5 follows the
    // referrer.
    Sql("insert into fornec (fantasia) values ('RUI')");
    Sql("insert into recpag (cliente,tipo) values ('RUI','1')");
    Grava(Abre("indica", "indicacao='Rui'"), {{"indicacao", "rui costa"}});
    // The new name was typed in small letters and is stored as Rui Costa; the titles get that form
    // and not the typed one.
    EXPECT_EQ(Lista("select cliente from recpag order by recno"), "Rui,Rui Costa,RUI");
}

/// Clients and staff bring clients too, and are then registered twice under one name.
TEST_F(RegrasDeTabela, AReferrersNewNameLeavesTheSalaryOfStaffAndTheRefundOfAClientToThem) {
    Sql("insert into indica (indicacao) values ('ANA'),('EVA')");
    // ANA is also in vendedor and EVA in cliente, so a title with either name may belong to the
    // other registration.
    Sql("insert into vendedor (nome) values ('ANA')");
    Sql("insert into cliente (fantasia) values ('EVA')");
    // Title 5 is the one that may change. Those of ANA stay because she is also staff, even the
    // one of tipo 5 that would follow a plain referrer. Title 3 is EVA's as a client, and title 4
    // came from it, as its id_origem shows.
    Sql("insert into recpag (id_titulo,id_origem,vinculo,cliente,tipo) values (1,null,null,'ANA','1'), "
        "(2,null,null,'ANA','5'), (3,null,null,'EVA','4'), (4,3,'S','EVA','1'), (5,null,null,'EVA','3')");
    for (const char* nome : {"ANA", "EVA"})
        EXPECT_EQ(Grava(Abre("indica", {"indicacao=?", nome}), {{"indicacao", QString(nome) + " LIMA"}}), "");
    EXPECT_EQ(Lista("select cliente from recpag order by id_titulo"), "ANA,ANA,EVA,EVA,Eva Lima");
}

TEST_F(RegrasDeTabela, NoReferrerGetsTheNameUnderWhichAnotherHasHisCommissions) {
    Sql("insert into indica (id_indica,indicacao) values (1,'João')");
    TDataset& indicadores = Abre("indica");
    // Neither case nor accent makes another name: JOAO and João would share the commissions that
    // are found by name.
    EXPECT_THAT(Inclui(indicadores, {{"indicacao", "JOAO"}}).toStdString(), HasSubstr("já existe um indicador"));
    EXPECT_EQ(Lista("select indicacao from indica"), "João");
}

TEST_F(RegrasDeTabela, ARenameReachesTheSettingsThatProposeTheName) {
    // The settings hold names just as titles do, so the three kinds of row renamed below must
    // reach them: account, payment form, and centre with its chart account.
    Sql("update configferrolimbado set contaclientedefaultr='CAIXA',vendacontacliente='CAIXA',boletoplanoconta='FGTS',"
        "boletoformapagamento='VISA',cartaoprincipal='PESSOAL'");
    // An account may name another, or itself, as guarantor, so the cascade has to reach back into
    // the table being renamed.
    Sql("update conta set empresaavalista='CAIXA'");
    Grava(Abre("conta"), {{"clienteconta", "COFRE"}});
    EXPECT_EQ(Lista("select empresaavalista from conta"), "COFRE") << "the guarantor of its slips is found by it";
    Grava(Abre("formapag", "descricao='VISA'"), {{"descricao", "ELO"}});
    Grava(Abre("ccustos", "descricao='FGTS'"), {{"descricao", "Fundo"}});
    Grava(Abre("ccustop", "descricao='PESSOAL'"), {{"descricao", "Folha"}});
    EXPECT_EQ(Lista("select concat_ws('|',contaclientedefaultr,boletoformapagamento,boletoplanoconta) "
                    "from configferrolimbado"),
              "COFRE|ELO|Fundo");
    // These two are read from the settings in memory, which must follow the rename as well as the
    // stored ones.
    EXPECT_EQ(Configuracoes.VendaContaCliente + '|' + Configuracoes.CartaoPrincipal, "COFRE|Folha");
}

TEST_F(RegrasDeTabela, EachCompanyMayHaveAnAccountOfThatNameWhoseTitlesFollowItsNewOne) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    for (const char* empresa : {"MATRIZ", "FILIAL"}) {
        // The same name is accepted twice because the companies differ. A title then means the
        // account of its own company.
        EXPECT_EQ(Inclui(Abre("conta"), {{"clienteconta", "ITAU"}, {"empresa", empresa}, {"nossonumero", "100"}}), "");
        Sql({"insert into recpag (empresa,clienteconta) values (?,'ITAU')", empresa});
    }
    EXPECT_EQ(Grava(Abre("conta", "empresa='FILIAL'"), {{"clienteconta", "ITAU 2"}}), "");
    // The title of MATRIZ was inserted first and keeps ITAU; the one of FILIAL follows its
    // account.
    EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), "ITAU,ITAU 2");
}

/// Left behind, a share would be money that the other company's account never had.
TEST_F(RegrasDeTabela, ATitlesSharesStayInItsAccountWhicheverCompanyTheyAreOf) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    for (const char* empresa : {"MATRIZ", "FILIAL"})
        EXPECT_EQ(Inclui(Abre("conta"), {{"clienteconta", "ITAU"}, {"empresa", empresa}, {"nossonumero", "100"}}), "");
    for (const char* tabela : {"recpag", "hstconta"}) {
        // Titles 2 and 4 are shares of 1 and 3, tied by id_origem and vinculo R, and each is of
        // the other company than its origin. The account of a share is that of its origin:
        // renaming the one of MATRIZ takes 1 and 2 along and leaves 3 and 4, though 4 is of MATRIZ
        // itself.
        Sql(
            {"insert into ? (id_titulo,id_origem,vinculo,empresa,clienteconta) values (1,null,null,'MATRIZ','ITAU'),"
             "(2,1,'R','FILIAL','ITAU'),(3,null,null,'FILIAL','ITAU'),(4,3,'R','MATRIZ','ITAU')",
             Identificador(tabela)});
    }
    EXPECT_EQ(Grava(Abre("conta", "empresa='MATRIZ' and clienteconta='ITAU'"), {{"clienteconta", "ITAU 2"}}), "");
    for (const char* tabela : {"recpag", "hstconta"})
        EXPECT_EQ(Lista({"select clienteconta from ? order by id_titulo", Identificador(tabela)}),
                  "ITAU 2,ITAU 2,ITAU,ITAU");
}

TEST_F(RegrasDeTabela, NoAccountLeavesItsCompanysSlipsToAnotherOfItsName) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S'),('SUL','S')");
    // One account for each of two companies and one for no company, which serves whoever has none
    // of its own.
    Sql("insert into conta (ativa,tipo,clienteconta,empresa,nossonumero) values ('S','C','ITAU','MATRIZ','100'), "
        "('S','C','ITAU','FILIAL','100'), ('S','C','ITAU','','100')");
    const auto passa = [&](const char* de, const char* a) {
        return Grava(Abre("conta", {"clienteconta='ITAU' and empresa=?", de}), {{"empresa", a}}).toStdString();
    };
    for (const char* titulo : {"FILIAL", "OESTE", ""}) {
        Sql({"insert into recpag (tipo,empresa,clienteconta) values ('2',?,'ITAU')", titulo});
        // A title of FILIAL is in that company's own account, so that is the one moved. Titles of
        // OESTE or of no company are in the shared one, and that is moved instead. The std::string
        // makes this a comparison of text rather than of pointers.
        EXPECT_THAT(passa(titulo == std::string("FILIAL") ? titulo : "", "SUL"), HasSubstr("sairiam por outra conta"));
        Sql("delete from recpag");
    }
    // Neither title stands in the way: the open one is of MATRIZ, which has its own account, and
    // the one of FILIAL has tipo 4.
    Sql("insert into recpag (tipo,empresa,clienteconta) values ('2','MATRIZ','ITAU'),('4','FILIAL','ITAU')");
    EXPECT_EQ(passa("FILIAL", "SUL"), "");
}

TEST_F(RegrasDeTabela, AnAccountThatIsClosedLeavesItsSlipsToNoOtherOfItsName) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into conta (ativa,tipo,clienteconta,empresa,nossonumero) values ('S','C','ITAU','MATRIZ','100'), "
        "('S','C','ITAU','FILIAL','100')");
    const auto fecha = [&](const char* empresa, const char* nome = "ITAU") {
        // An account inserted without a company has null there, which a plain comparison with an
        // empty text would miss.
        return Grava(Abre("conta", {"clienteconta='ITAU' and coalesce(empresa,'')=?", empresa}),
                     {{"clienteconta", nome}, {"ativa", "N"}})
            .toStdString();
    };
    Sql("insert into recpag (tipo,empresa,clienteconta) values ('2','FILIAL','ITAU')");
    // No shared account exists yet, and the one of MATRIZ does not serve FILIAL. The slips
    // therefore stay with the closed account, which is a warning and not a refusal.
    EXPECT_THAT(fecha("FILIAL"), HasSubstr("continua a ser lançado nela")) << "they do not go to another company's";
    Sql("insert into conta (ativa,tipo,clienteconta,nossonumero) values ('S','C','ITAU','100')");
    // FILIAL's account is closed by now, so its open title has passed to the shared one. Closing
    // that too would send the slip elsewhere.
    EXPECT_THAT(fecha(""), HasSubstr("sairiam por outra conta")) << "the shared one took over from FILIAL's";
    Sql("update conta set ativa='S'");
    // With all accounts active again, closing the one of FILIAL would hand its slip to the shared
    // one, and is refused.
    EXPECT_THAT(fecha("FILIAL"), HasSubstr("sairiam por outra conta"));
    EXPECT_EQ(fecha("MATRIZ"), "") << "they are not its own";
    // Renaming it in the same save takes the title along to the new name, which no other account
    // has. There is then nobody to take the slip over.
    EXPECT_EQ(fecha("FILIAL", "ITAU FILIAL"), "");
    EXPECT_EQ(Lista("select clienteconta from recpag"), "ITAU FILIAL");
}

TEST_F(RegrasDeTabela, NoPaymentFormLeavesItsCompanysTitlesToAnotherOfItsName) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S'),('SUL','S')");
    // The two forms called Pix charge different fees, so a title that passed from one to the other
    // would change in what it yields.
    Sql("insert into formapag (empresa,descricao,administracao) values "
        "('','Pix',0),('FILIAL','Pix',2),(null,'Troco',0)");
    const auto passa = [&](const char* de, const char* a) {
        return Grava(Abre("formapag", {"descricao='Pix' and empresa=?", de}), {{"empresa", a}}).toStdString();
    };
    Sql("insert into recpag (tipo,empresa,formapagamento) values ('2','FILIAL','Pix')");
    // Once FILIAL's form belongs to SUL, FILIAL has none of its own and its title would fall to
    // the shared one.
    EXPECT_THAT(passa("FILIAL", "SUL"), HasSubstr("passariam de uma a outra")) << "to the shared one";
    Sql("update recpag set empresa='SUL'");
    // The other direction: SUL has been using the shared form and would be given one of its own,
    // with the fee of 2.
    EXPECT_THAT(passa("FILIAL", "SUL"), HasSubstr("passariam de uma a outra")) << "from the shared one";
    Sql("update recpag set empresa='MATRIZ'");
    // MATRIZ uses the shared form before and after the move, so nothing changes hands.
    EXPECT_EQ(passa("FILIAL", "SUL"), "");
    Sql("insert into recpag (tipo,empresa,formapagamento) values ('2','SUL','Troco')");
    EXPECT_EQ(Grava(Abre("formapag", "descricao='Troco'"), {{"empresa", "FILIAL"}}), "") << "there is no other";
}

TEST_F(RegrasDeTabela, NoCentreLosesItsChartAccountsToAnotherCompanysOfItsNewName) {
    // Two companies have a centre each, and the rename would give both the same name.
    Sql("insert into ccustop (empresa,descricao,tipox,ativo) values "
        "('MATRIZ','Obra','A','S'),('FILIAL','Reforma','A','S')");
    Sql("insert into prisec (principal,secundario) values ('Obra','FGTS')");
    const auto renomeia = [&] {
        return Grava(Abre("ccustop", "empresa='MATRIZ'"), {{"descricao", "Reforma"}}).toStdString();
    };
    // FILIAL's Reforma has no chart accounts listed in prisec, and such a centre takes any. The
    // refusal keeps the list of Obra from being confused with that.
    EXPECT_THAT(renomeia(), HasSubstr("aceita qualquer plano de contas"));
    // With an account listed for Reforma, both centres have a list and the same rename passes.
    Sql("insert into prisec (principal,secundario) values ('Reforma','Luz')");
    EXPECT_EQ(renomeia(), "");
}

TEST_F(RegrasDeTabela, AnAccountOfNoCompanyIsNotDeletedWhileOneCompanysSlipsWouldGoToAnothersOfItsName) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into conta (ativa,tipo,clienteconta,empresa,nossonumero) values ('S','C','ITAU','FILIAL','100'), "
        "('S','C','ITAU','','100')");
    const auto exclui = [&] { return Recusas([&] { Abre("conta", "clienteconta='ITAU' and empresa=''").Exclui(); }); };
    for (const char* tabela : {"recpag", "hstconta"}) {
        // MATRIZ has no ITAU of its own, so its title is in the shared account and blocks the
        // deletion, from the open titles and from the archive alike.
        Sql({"insert into ? (tipo,empresa,clienteconta) values ('2','MATRIZ','ITAU')", Identificador(tabela)});
        EXPECT_EQ(exclui(), ", impossível excluir. Registro usado em Contas a Pagar e Receber !!!") << tabela;
        // Handing the title to FILIAL frees the shared account again before the other table is
        // tried, and leaves one title of FILIAL in each table for what follows.
        Sql({"update ? set empresa='FILIAL'", Identificador(tabela)});
    }
    // With its own account closed, FILIAL's titles count as being in the shared one, which cannot
    // be deleted any more.
    Sql("update conta set ativa='N' where empresa='FILIAL'");
    EXPECT_NE(exclui(), "") << "it took over from FILIAL's";
    Sql("update conta set ativa='S'");
    EXPECT_EQ(exclui(), "") << "it is not FILIAL's account";
}

TEST_F(RegrasDeTabela, ARowThatWasAddedUnderATakenNameLeavesTheTitlesOfTheOldOneWhereTheyAre) {
    const auto lanca = [](const char* quando) {
        Sql(
            {"insert into recpag (tipo,empresa,formapagamento,clienteconta,datahoraatualizado) values "
             "('2','MATRIZ','VISA','CAIXA',now()+interval ? day)",
             quando});
    };
    lanca("-1");
    // The client was last changed long before the new form came, so its VISA means the old form.
    Sql("insert into cliente (empresa,fantasia,formapagamento,atualizado) values ('MATRIZ','SOL','VISA','2020-01-01')");
    EXPECT_EQ(Inclui(Abre("formapag"), {{"empresa", "MATRIZ"}, {"descricao", "VISA"}}), "");
    EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "MATRIZ"}, {"clienteconta", "CAIXA"}}), "");
    lanca("1");
    // The renamed rows are the ones added here. The title from after them becomes VISA 2X and
    // COFRE; the one from the day before keeps both old names.
    EXPECT_EQ(Grava(Abre("formapag", "descricao='VISA' and empresa='MATRIZ'"), {{"descricao", "VISA 2X"}}), "");
    EXPECT_EQ(Grava(Abre("conta", "clienteconta='CAIXA' and empresa='MATRIZ'"), {{"clienteconta", "COFRE"}}), "");
    EXPECT_EQ(Lista("select concat(formapagamento,' ',clienteconta) from recpag order by recno"),
              "VISA CAIXA,VISA 2X COFRE");
    EXPECT_EQ(Lista("select formapagamento from cliente where fantasia='SOL'"), "VISA");
}

TEST_F(RegrasDeTabela, TheOldAccountTakesItsTitlesAlongWhenItsNameIsLeftToANewOne) {
    const auto lanca = [](const char* quando) {
        Sql(
            {"insert into recpag (tipo,empresa,clienteconta,datahoraatualizado) values "
             "('2','MATRIZ','CAIXA',now()+interval ? day)",
             quando});
    };
    lanca("-1");
    EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "MATRIZ"}, {"clienteconta", "CAIXA"}}), "");
    lanca("1");
    // Here it is the old account that gets another name, and the titles divide the other way
    // round: the earlier one follows it and the later one stays with the new CAIXA.
    EXPECT_EQ(Grava(Abre("conta", "clienteconta='CAIXA' and coalesce(empresa,'')=''"), {{"clienteconta", "VELHA"}}),
              "");
    EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), "VELHA,CAIXA");
    // The rename is also recorded in renome, though the name CAIXA remains in use.
    EXPECT_EQ(ContaSql("select count(*) from renome where antigo='CAIXA' and novo='VELHA'"), 1)
        << "a branch would not know VELHA for its CAIXA";
}

TEST_F(RegrasDeTabela, TheOldAccountDoesSoAlsoWhereBothAreOfOneCompany) {
    // The last pair covers an account that is added as ITAU NOVO and given the taken name
    // afterwards. In the other two it has that name from the start, and renaming it to ITAU
    // changes nothing.
    for (const auto& [empresa, primeiroNome] : {std::pair("", "ITAU"), {"MATRIZ", "ITAU"}, {"", "ITAU NOVO"}}) {
        const auto inclui = [&](const char* nome) {
            EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", empresa}, {"clienteconta", nome}}), "");
        };
        const auto lanca = [](const char* quando) {
            Sql(
                {"insert into recpag (tipo,empresa,clienteconta,datahoraatualizado) values "
                 "('2','MATRIZ','ITAU',now()+interval ? day)",
                 quando});
        };
        // Each turn begins without accounts and titles, so the lowest recno is the old account and
        // the highest the new one.
        Sql("delete from conta");
        Sql("delete from recpag");
        inclui("ITAU");
        lanca("-1");
        inclui(primeiroNome);
        // Comes before the second title is entered, so that this title is later than the moment at
        // which the new account got the name.
        EXPECT_EQ(Grava(Abre("conta", "recno=(select max(recno) from conta)"), {{"clienteconta", "ITAU"}}), "");
        lanca("1");
        EXPECT_EQ(Grava(Abre("conta", "recno=(select min(recno) from conta)"), {{"clienteconta", "ITAU ANTIGO"}}), "");
        EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), "ITAU ANTIGO,ITAU")
            << empresa << primeiroNome;
        // The latest record about account names has to end in ITAU, the name that is still in use,
        // although the last rename was to ITAU ANTIGO.
        EXPECT_EQ(Lista("select novo from renome where campo='clienteconta' order by recno desc limit 1"), "ITAU")
            << "a branch would take the new one for the old one";
    }
    // The next year.
    EXPECT_EQ(Inclui(Abre("conta"), {{"clienteconta", "ITAU"}}), "");
    // ITAU ANTIGO is by now the name of the first account, so a further rename to it would merge
    // two accounts and ends in TErro.
    EXPECT_THAT(([&] {
                    Grava(Abre("conta", "clienteconta='ITAU'"), {{"clienteconta", "ITAU ANTIGO"}});
                }),
                ThrowsMessage<TErro>(HasSubstr("já é o nome de outro registro")));
}

TEST_F(RegrasDeTabela, OfTwoThatWereAddedUnderATakenNameTheFirstLeavesTheOldOnesTitlesWhereTheyAre) {
    // The title is older than both accounts added below, so it belongs to the CAIXA that was there
    // before them.
    Sql("insert into recpag (tipo,empresa,clienteconta,datahoraatualizado) values "
        "('2','MATRIZ','CAIXA',now()-interval 1 day)");
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "MATRIZ"}, {"clienteconta", "CAIXA"}}), "");
    // The condition fits both new accounts, and the table opens on the first. Neither has a claim
    // to the earlier title, which must stay CAIXA.
    EXPECT_EQ(Grava(Abre("conta", "clienteconta='CAIXA' and empresa='MATRIZ'"), {{"clienteconta", "COFRE"}}), "");
    EXPECT_EQ(Lista("select clienteconta from recpag"), "CAIXA");
}

/// Often on different days.
TEST_F(RegrasDeTabela, TheSharedAccountKeepsEachCompanysTitlesFromBeforeThatGotItsOwn) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    EXPECT_EQ(Inclui(Abre("conta"), {{"clienteconta", "ITAU"}}), "");
    for (const char* empresa : {"MATRIZ", "FILIAL"}) {
        EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", empresa}, {"clienteconta", "ITAU"}}), "");
        // Pushes what has happened so far one day back. MATRIZ thus gets its own account two days
        // ago and FILIAL one day ago, while the titles of the first turn end up 25 hours old and
        // those of the second one hour old.
        Sql("update renome set momento=momento-interval 1 day");
        Sql("update recpag set datahoraatualizado=datahoraatualizado-interval 1 day");
        Sql("insert into recpag (tipo,empresa,clienteconta,datahoraatualizado) values "
            "('2','MATRIZ','ITAU',now()-interval 1 hour),('2','FILIAL','ITAU',now()-interval 1 hour)");
    }
    EXPECT_EQ(Grava(Abre("conta", "coalesce(empresa,'')='' and clienteconta='ITAU'"), {{"clienteconta", "ANTIGA"}}),
              "");
    // One title is the shared account's: that of FILIAL from 25 hours ago, an hour before FILIAL
    // got its own. The title of MATRIZ from the same moment is later than MATRIZ's account, and
    // both titles of the second turn are later than either.
    EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), "ITAU,ANTIGA,ITAU,ITAU");
}

/// Its titles were there before the head office registered the account that they are in.
TEST_F(RegrasDeTabela, ABranchsTitlesAreInItsOwnAccountHoweverLateThatIsRegistered) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    // With this row for FILIAL in renome, the age of its titles no longer speaks against its own
    // account. In the test above, a title older than the account stayed with the shared one.
    Sql("insert into renome (campo,antigo,momento) values ('primeira','FILIAL',now())");
    EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "MATRIZ"}, {"clienteconta", "ITAU"}}), "");
    Sql("insert into recpag (tipo,empresa,clienteconta,datahoraatualizado) values "
        "('2','MATRIZ','ITAU',now()-interval 1 day),('2','FILIAL','ITAU',now()-interval 1 day)");
    EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "FILIAL"}, {"clienteconta", "ITAU"}}), "");
    // MATRIZ is renamed first and changes its own title alone. FILIAL's then follows its account,
    // though the title is a day older than that.
    for (const auto& [empresa, contas] :
         {std::pair("MATRIZ", "ITAU MATRIZ,ITAU"), {"FILIAL", "ITAU MATRIZ,ITAU FILIAL"}}) {
        EXPECT_EQ(Grava(Abre("conta", {"clienteconta='ITAU' and empresa=?", empresa}),
                        {{"clienteconta", QString("ITAU ") + empresa}}),
                  "");
        EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), contas);
    }
}

/// Also one that was corrected since the new account has the name. A second copy is looked for by it.
TEST_F(RegrasDeTabela, ATitleWhoseSlipIsOutFollowsTheAccountThatIssuedItToItsNewName) {
    Sql("insert into conta (recno,empresa,clienteconta,tipo,tipoinscricao) values (901,'','BANCO','C','J')");
    EXPECT_EQ(Inclui(Abre("conta"), {{"empresa", "MATRIZ"}, {"clienteconta", "BANCO"}}), "");
    // By date alone, title 1 would belong to the new account and title 2 to the old one.
    Sql("insert into recpag (tipo,empresa,clienteconta,id_titulo,numerodocumento,datahoraatualizado) values "
        "('2','MATRIZ','BANCO',1,'5',now()+interval 1 day),('2','MATRIZ','BANCO',2,'6',now()-interval 1 day)");
    // The slips say the opposite: 901 issued that of title 1 and the new account that of title 2.
    // The account that issued the slip prevails over the date, so title 1 becomes ANTIGO and title
    // 2 stays.
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select 1,'E',901,'5' union all "
        "select 2,'E',recno,'6' from conta where clienteconta='BANCO' and empresa='MATRIZ'");
    EXPECT_EQ(Grava(Abre("conta", "recno=901"), {{"clienteconta", "ANTIGO"}}), "");
    EXPECT_EQ(Lista("select clienteconta from recpag order by id_titulo"), "ANTIGO,BANCO");
}

TEST_F(RegrasDeTabela, ASharedRowsRenameReachesTheCompaniesThatHaveNoneOfTheirOwn) {
    Sql("insert into formapag (empresa,descricao) values ('','Pix'), ('FILIAL','Pix')");
    Sql("insert into recpag (empresa,formapagamento) values ('MATRIZ','Pix'), ('FILIAL','Pix'), (null,'Pix')");
    Grava(Abre("formapag", "empresa='' and descricao='Pix'"), {{"descricao", "Pix Loja"}});
    // MATRIZ has no Pix of its own and the third title has no company, so both follow the shared
    // form. FILIAL's title means FILIAL's form.
    EXPECT_EQ(Lista("select formapagamento from recpag order by recno"), "Pix Loja,Pix,Pix Loja");
}

TEST_F(RegrasDeTabela, WhatASharedRowTookOverFromACompanysClosedOneStaysWithItAtARename) {
    const auto renomeia = [&](const char* qual, const char* nome) {
        // Rows are set up anew for each call, since a rename changes the very names that the next
        // call starts from.
        Sql("delete from formapag");
        Sql("delete from recpag");
        Sql("insert into formapag (empresa,descricao,ativo) values ('','Pix','S'), ('FILIAL','Pix','N')");
        Sql("insert into recpag (tipo,empresa,formapagamento) values ('2','MATRIZ','Pix'), ('2','FILIAL','Pix')");
        Grava(Abre("formapag", {"empresa=?", qual}), {{"descricao", nome}});
        return Lista("select formapagamento from recpag order by recno");
    };
    // FILIAL's own form is inactive, so its title counts as the shared one's and is renamed
    // together with that of MATRIZ.
    EXPECT_EQ(renomeia("", "Pix Loja"), "Pix Loja,Pix Loja");
    // For the same reason, renaming the closed form moves no title at all.
    EXPECT_EQ(renomeia("FILIAL", "Pix Antigo"), "Pix,Pix");
}

TEST_F(RegrasDeTabela, ARenamedAccountKeepsItsCompanysApportionmentAndCentres) {
    // The two accounts share the name Luz and differ in company and id_planoconta, so rows that
    // keep the number can tell which is meant.
    Sql("insert into ccustos (empresa,descricao,tipox,ativo,id_planoconta) values ('MATRIZ','Luz','D','S',901), "
        "('FILIAL','Luz','D','S',902)");
    Sql("delete from prisec");
    Sql("insert into prisec (principal,secundario,id_planoconta) values ('PESSOAL','Luz',902)");
    // In the first row Luz of MATRIZ is the source, in the second the target. The third has no
    // company for its source and so applies to both accounts.
    Sql("insert into rateio (empresarateio,secundario,empresa,secundarioratiar) values "
        "('MATRIZ','Luz','FILIAL','Luz'), "
        "('FILIAL','Luz','MATRIZ','Luz'), ('','Luz','FILIAL','FGTS')");
    EXPECT_EQ(Grava(Abre("ccustos", "empresa='MATRIZ' and descricao='Luz'"), {{"descricao", "Energia"}}), "");
    // The first two rows change on the side that means MATRIZ. The third has to go on serving
    // FILIAL under Luz, so it stays and a copy with Energia is added for MATRIZ.
    EXPECT_EQ(Lista("select concat(secundario,'>',secundarioratiar) from rateio order by recno"),
              "Energia>Luz,Luz>Energia,Luz>FGTS,Energia>FGTS");
    // The row in prisec carries 902, the number of FILIAL's account, and keeps Luz. Energia gets a
    // row of its own with 901, so the centre goes on accepting both.
    EXPECT_EQ(Lista("select concat(secundario,id_planoconta) from prisec order by recno"), "Luz902,Energia901");

    Sql("insert into ccustop (empresa,descricao,tipox,ativo,id_centroresultado) values "
        "('MATRIZ','Obra','D','S',801),('FILIAL','Obra','D','S',802)");
    Sql("update prisec set principal='Obra',id_centroresultado=802 where secundario='Luz'");
    EXPECT_EQ(Grava(Abre("ccustop", "empresa='MATRIZ' and descricao='Obra'"), {{"descricao", "Reforma"}}), "");
    // A centre is treated as its accounts were: the row with 802 stays with Obra and another is
    // added for Reforma with 801.
    EXPECT_EQ(Lista("select concat(principal,id_centroresultado) from prisec where secundario='Luz' order by recno"),
              "Obra802,Reforma801");
}

TEST_F(RegrasDeTabela, AnAccountsTitlesAreNeitherTakenMergedNorOrphaned) {
    // Together with the account that is already there, three are called CAIXA and differ in tipo.
    // The title below belongs to the one of tipo C.
    Sql("insert into conta (ativa,tipo,clienteconta) values ('S','C','BANCO'), ('S','I','CAIXA'), ('S','S','CAIXA')");
    Sql("insert into recpag (clienteconta) values ('CAIXA')");
    Sql("insert into hstconta (clienteconta) values ('BANCO')");
    const auto exclui = [&](const TSql& qual) { return Recusas([&] { Abre("conta", qual).Exclui(); }).toStdString(); };

    EXPECT_EQ(Grava(Abre("conta", "tipo='I'"), {{"clienteconta", "OUTRA"}}), "");
    EXPECT_THAT(
        [&] {
            Grava(Abre("conta", "clienteconta='BANCO'"), {{"clienteconta", "CAIXA"}});
        },
        ThrowsMessage<TErro>(HasSubstr("já é o nome de outro registro")));
    // BANCO is held by an archived title and the CAIXA of tipo C by a current one. The CAIXA of
    // tipo S has the same name but no titles, and can go.
    EXPECT_THAT(exclui("clienteconta='BANCO'"), HasSubstr("impossível excluir"));
    EXPECT_THAT(exclui("clienteconta='CAIXA' and tipo='C'"), HasSubstr("impossível excluir"));
    EXPECT_EQ(exclui("tipo='S'"), "");
    EXPECT_EQ(Lista("select clienteconta from conta order by recno"), "CAIXA,BANCO,OUTRA");
    EXPECT_EQ(Lista("select clienteconta from recpag union all select clienteconta from hstconta"), "CAIXA,BANCO");
    Sql("delete from hstconta");
    Sql("update formapag set clienteconta='BANCO' where descricao='VISA'");
    EXPECT_THAT(exclui("clienteconta='BANCO'"), HasSubstr("usado em Forma de Pagamento")) << "cards would pay into it";
    // The second name shows that a rename in the same save does not get round the rule: the
    // payment form would follow to the new name and still pay into a closed account.
    for (const char* nome : {"BANCO", "BANCO ENCERRADO"}) {
        EXPECT_THAT(
            Grava(Abre("conta", "clienteconta='BANCO'"), {{"clienteconta", nome}, {"ativa", "N"}}).toStdString(),
            HasSubstr("impossível desativar. Esta conta está em Forma de Pagamento"));
    }
    Sql("update conta set ativa='N' where clienteconta='OUTRA'");
    // The rule from the other side: a form may not be pointed at an account that is already
    // closed, whether by a change or in a new row.
    EXPECT_THAT(Grava(Abre("formapag", "descricao='VISA'"), {{"clienteconta", "OUTRA"}}).toStdString(),
                HasSubstr("a conta está inativa"));
    EXPECT_THAT(Inclui(tabela->Dados, {{"descricao", "PIX"}, {"clienteconta", "OUTRA"}}).toStdString(),
                HasSubstr("a conta está inativa"));
}

/// The account of the cash in hand and the payment forms that come with the program have no company.
TEST_F(RegrasDeTabela, ARowOfNoCompanyAndOneOfTheFirmsAreNotMergedByARename) {
    Sql("insert into conta (ativa,tipo,clienteconta,empresa) values ('S','C','ITAU','MATRIZ')");
    Sql("insert into recpag (empresa,clienteconta) values ('MATRIZ','CAIXA'),('MATRIZ','ITAU')");
    // Tried in both directions, because the row without a company serves MATRIZ too. Afterwards,
    // titles of the two could not be told apart by name.
    for (const auto& [de, para] : {std::pair{"CAIXA", "ITAU"}, {"ITAU", "CAIXA"}}) {
        EXPECT_THAT(([&] {
                        Grava(Abre("conta", {"clienteconta=?", de}), {{"clienteconta", para}});
                    }),
                    ThrowsMessage<TErro>(HasSubstr("já é o nome de outro registro")));
    }
    EXPECT_EQ(Lista("select clienteconta from recpag order by recno"), "CAIXA,ITAU");
    // An accent does not make it another name, so the account is not taken for a duplicate of
    // itself.
    EXPECT_EQ(Grava(Abre("conta", "clienteconta='ITAU'"), {{"clienteconta", "Itaú"}}), "");
    Sql("delete from recpag where clienteconta='CAIXA'");
    // The name is the same as the other account's, but no title of CAIXA is left that could be
    // mixed up with those of ITAU.
    EXPECT_EQ(Grava(Abre("conta", "clienteconta='CAIXA'"), {{"clienteconta", "Itaú"}}), "") << "nothing means it";
    EXPECT_EQ(Grava(Abre("conta", "empresa='MATRIZ'"), {{"clienteconta", "ITAU"}}), "");
}

TEST_F(RegrasDeTabela, ANameInUseIsNotBlanked) {
    Sql("insert into recpag (custosecundario) values ('FGTS')");
    TDataset& contas = Abre("ccustos", "descricao='FGTS'");
    // A blank carried over to the title would leave it without a chart account, so the rename ends
    // in TErro and the title keeps FGTS.
    EXPECT_THAT([&] { Grava(contas, {{"descricao", ""}}); }, ThrowsMessage<TErro>(HasSubstr("está em uso")));
    EXPECT_EQ(Lista("select custosecundario from recpag"), "FGTS");
}

TEST_F(RegrasDeTabela, ARowInUseIsNotDeleted) {
    // The titles differ in tipo because that decides both whether a title blocks the deletion and
    // what the message calls it: 4 is named Contas Recebidas, 8 does not block AMERICAN, and 7 has
    // no name and appears as the number.
    Sql("insert into recpag (formapagamento,custosecundario,tipo) values ('VISA','Solta','7'), ('VISA','','4'), "
        "('AMERICAN','','8')");
    Sql("insert into ccustos (descricao) values ('Solta')");
    const auto exclui = [&](const QString& ficha, const QString& descricao) {
        TDataset& dados = Abre(ficha, {"descricao=?", descricao});
        const QString recusa = Recusas([&] { dados.Exclui(); });
        // Ties the message to the outcome: the row is gone exactly when nothing was said. A
        // message with the row deleted, or silence with it still there, fails.
        EXPECT_EQ(ContaSql({"select count(*) from ? where descricao=?", Identificador(ficha), descricao}) == 0,
                  recusa.isEmpty());
        return recusa;
    };
    EXPECT_EQ(exclui("formapag", "VISA"), ", impossível excluir. Registro usado em Contas Recebidas !!!");
    EXPECT_EQ(exclui("formapag", "AMERICAN"), "");
    Sql("insert into banco (descricao) values ('Azul')");
    Sql("update conta set nomebanco='Azul'");
    EXPECT_EQ(exclui("banco", "Azul"), ", impossível excluir. Registro usado em Conta Corrente !!!");
    EXPECT_EQ(exclui("ccustos", "Solta"), ", impossível excluir. Registro usado em 7 !!!");
    EXPECT_EQ(exclui("ccustop", "PESSOAL"),
              "Impossível Excluir. Registro Usado em Centro de Resultado x Plano de Contas !!!");

    // Archived titles can be brought back.
    Sql("insert into ccustop (descricao) values ('Obra')");
    // One archived title names all three kinds of row, so each of them has to be refused for the
    // sake of the archive alone.
    Sql("insert into hstconta (formapagamento,custoprincipal,custosecundario,tipo) values ('ELO','Obra','Areia','4')");
    Sql("insert into formapag (descricao) values ('ELO')");
    Sql("insert into ccustos (descricao) values ('Areia')");
    for (const auto& [ficha, nome] : {std::pair("formapag", "ELO"), {"ccustop", "Obra"}, {"ccustos", "Areia"}})
        EXPECT_THAT(exclui(ficha, nome).toStdString(), HasSubstr("usado em Histórico de Contas"));

    // Money that is still to come would be posted under a name that is gone.
    Sql("delete from hstconta");
    Sql("insert into rateio (secundario,principalratiar,secundarioratiar) values ('FGTS','Obra','Areia')");
    for (const auto& [ficha, nome] : {std::pair("ccustop", "Obra"), {"ccustos", "Areia"}})
        EXPECT_THAT(exclui(ficha, nome).toStdString(), HasSubstr("usado em Rateio"));
    Sql("insert into cliente (fantasia,formapagamento) values ('ACME','ELO')");
    EXPECT_THAT(exclui("formapag", "ELO").toStdString(), HasSubstr("usado em Cliente"));
    Sql("insert into ccustop (descricao) values ('Taxas')");
    // Written in capitals while the centre is Taxas: the settings are searched without regard to
    // case. This refusal is a TErro and not a message.
    Sql("update configferrolimbado set cartaoprincipal='TAXAS'");
    EXPECT_THAT([&] { exclui("ccustop", "Taxas"); },
                ThrowsMessage<TErro>(HasSubstr("[Taxas] está em Utilitários > Configuração")));
    Sql("update configferrolimbado set vendacontacliente='CAIXA'");
    // A closed namesake of another company does not release the account that the settings propose.
    Sql("insert into conta (empresa,clienteconta,ativa) values ('FILIAL','CAIXA','N')");
    EXPECT_THAT(
        [&] {
            Grava(Abre("conta", "clienteconta='CAIXA'"), {{"ativa", "N"}});
        },
        ThrowsMessage<TErro>(HasSubstr("impossível desativar. [CAIXA] está em Utilitários")));
}

TEST_F(RegrasDeTabela, ARowThatATitleTakesDuringItsDeletionIsNotDeleted) {
    TDataset& formas = Abre("formapag", "descricao='VISA'");
    // The title arrives after the deletion has begun, when a check for use made beforehand would
    // have found none. The row has to survive, or the title would name a form that is gone.
    formas.AntesDeExcluir += [] { Sql("insert into recpag (formapagamento,tipo) values ('VISA','2')"); };
    EXPECT_THROW(formas.Exclui(), TErro);
    EXPECT_EQ(Lista("select descricao from formapag where descricao='VISA'"), "VISA");
}

TEST_F(RegrasDeTabela, WhatAColleagueChangedStaysThoughTheRowIsTidiedWhenSaved) {
    Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S')");
    TDataset& conta = Abre("conta", "clienteconta='CAIXA'");
    // Changes the account after it was opened and before the edit begins, so the edit meets
    // another company than the one first loaded.
    Sql("update conta set empresa='MATRIZ',tipo='C'");
    conta.Edita();
    conta["agencia"] = "1234-5";
    // This second change comes during the edit. The save tidies the company's name, and has to
    // tidy the colleague's: the result is Filial, neither MATRIZ nor the name in capitals.
    Sql("update conta set empresa='FILIAL'");
    EXPECT_EQ(Recusas([&] { conta.Grava(); }), "");
    EXPECT_EQ(Lista("select concat(empresa,' ',agencia) from conta where clienteconta='CAIXA'"), "Filial 1234-5");
}

TEST_F(RegrasDeTabela, ARowRenamedElsewhereSinceItWasShownIsNotChangedForTheFormerOne) {
    TDataset& forma = Abre("formapag", "descricao='VISA'");
    Sql("update formapag set descricao='PIX' where descricao='VISA'");
    // Edita compares the row with the stored one before letting it be changed. What the user is
    // about to type was meant for VISA, so he is told of the new name first.
    EXPECT_THAT([&] { forma.Edita(); }, ThrowsMessage<TErro>(HasSubstr("[VISA] passou a se chamar [PIX]")));
    // The failed attempt has put PIX on show, so the second one goes ahead.
    EXPECT_EQ(Grava(forma, {{"ativo", "N"}}), "") << "once it is on show";
}

/// Whoever takes the list for a search types over its first row.
TEST_F(RegrasDeTabela, ARowRenamedElsewhereSinceItWasShownIsNotDeletedForTheFormerOne) {
    TDataset& forma = Abre("formapag", "descricao='VISA'");
    Sql("update formapag set descricao='CIELO' where descricao='VISA'");
    // The deletion was meant for VISA. Going by the row alone would delete CIELO, which the user
    // has not seen.
    EXPECT_THAT([&] { forma.Exclui(); }, ThrowsMessage<TErro>(HasSubstr("foi alterado em outra estação")));
    EXPECT_EQ(forma["descricao"].Texto(), "CIELO");
    Sql("insert into recpag (tipo,formapagamento) values ('2','CIELO')");
    // The second attempt looks for titles under the name now shown. Looking for VISA would find
    // none and let a form in use go.
    EXPECT_THAT(Recusas([&] { forma.Exclui(); }).toStdString(), HasSubstr("Registro usado em Contas a Receber"));
    EXPECT_EQ(ContaSql("select count(*) from formapag where descricao='CIELO'"), 1);
}

TEST_F(RegrasDeTabela, AnAccountGoesToItsCentreThoughAnotherWorkstationHasRenamedIt) {
    Sql("insert into ccustop (descricao,id_centroresultado) values ('Vendas',77)");
    Sql("insert into ccustos (descricao) values ('Frete'),('Brindes')");
    Sql("insert into prisec (principal,secundario,id_centroresultado) values ('Vendas','Frete',77)");
    // Loads the centre as Vendas before it is renamed elsewhere. The detail rows added later get
    // their centre from here, so this order is what is being tested.
    Abre("ccustop", "id_centroresultado=77");
    Sql("update ccustop set descricao='Comercial' where id_centroresultado=77");
    Sql("update prisec set principal='Comercial' where id_centroresultado=77");
    // The new detail row is stored under Comercial although the table was opened on Vendas; the
    // number 77 is what identifies the centre.
    EXPECT_EQ(Inclui(tabela->Detalhe->Dados, {{"secundario", "Brindes"}}), "");
    EXPECT_EQ(Lista("select principal from prisec where id_centroresultado=77"), "Comercial,Comercial");
    Sql("update ccustop set descricao='Loja' where id_centroresultado=77");
    tabela->Detalhe->Dados.Inclui();
    // Here the rename falls between the start of the detail row and its saving. The row was begun
    // under Loja, and the save is refused with that name in the message instead of being stored
    // under it.
    Sql("update ccustop set descricao='Casa' where id_centroresultado=77");
    EXPECT_THAT(Grava(tabela->Detalhe->Dados, {{"secundario", "Frete"}}).toStdString(), HasSubstr("[Loja] foi"));
}

TEST_F(RegrasDeTabela, ADistrictWrittenInFullFitsTheCompanysAddressToo) {
    Sql("insert into bairro (bairro) values ('JD PAULISTANO')");
    Sql("update empresa set bairro='JD PAULISTANO'");
    // The new name has 17 characters against 13, and has to fit the company's column as well as
    // that of the district table.
    EXPECT_EQ(Grava(Abre("bairro", "bairro='JD PAULISTANO'"), {{"bairro", "JARDIM PAULISTANO"}}), "");
    EXPECT_EQ(Lista("select bairro from empresa"), "JARDIM PAULISTANO");
}

TEST_F(RegrasDeTabela, AStateIsNotLostToItsClients) {
    Sql("insert into cliente (fantasia,uf) values ('ACME','AC')");
    // Clients refer to a state by its code, so those of AC and BA would be mixed if one took the
    // code of the other.
    EXPECT_EQ(Grava(Abre("estado", "codigo='AC'"), {{"codigo", "BA"}}),
              ", já existe um estado com esse código, verifique !!!");
    // Inclui first drops the refused change to AC, so this message is about the new row.
    EXPECT_EQ(Inclui(tabela->Dados, {{"codigo", "BA"}, {"descricao", "BAHIA"}}),
              ", já existe um estado com esse código, verifique !!!");
    EXPECT_EQ(Grava(Abre("estado", "codigo='AC'"), {{"descricao", ""}}),
              ", a descrição do estado não pode ficar em branco, verifique !!!");
}

TEST_F(RegrasDeTabela, ASectorThatIsNamedForACompanySaysWhoBillsItsActivitiesFromNowOn) {
    Sql("insert into setor (descricao) values ('Matriz'),('Suporte')");
    // The sector has the name of the company MATRIZ, in other letters. Renaming it is allowed but
    // brings a warning; Suporte is no company's name and changes in silence.
    EXPECT_THAT(Grava(Abre("setor", "descricao='Matriz'"), {{"descricao", "Vendas"}}).toStdString(),
                HasSubstr("a empresa [MATRIZ] cobrava"));
    EXPECT_EQ(Grava(Abre("setor", "descricao='Suporte'"), {{"descricao", "Oficina"}}), "");
    // Both renames were stored, the one with the warning included.
    EXPECT_EQ(Lista("select count(*) from setor where descricao in ('Vendas','Oficina')"), "2");
}

TEST_F(RegrasDeTabela, AnOccurrenceThatLettersRecordKeepsItsName) {
    const auto renomeia = [&](const char* nome) {
        TDataset& dados = Abre("taboco", {"ocorrencia=?", nome});
        return Recusas([&] {
            dados.Edita();
            dados["ocorrencia"] = "OUTRA";
            dados.Grava();
        });
    };
    // This name is protected while JUDICIAL can be changed, so the rule depends on the occurrence
    // and does not lock the table.
    EXPECT_TRUE(renomeia("EMITIDA CARTA 1. AVISO").contains("não pode mudar"));
    EXPECT_EQ(renomeia("JUDICIAL"), "");
    TDataset& dados = Abre("taboco", {"ocorrencia=?", "TÍTULO RENEGOCIADO"});
    // A protected occurrence cannot be deleted either, as that would remove the name just as a
    // rename does.
    EXPECT_TRUE(Recusas([&] { dados.Exclui(); }).contains("não pode ser excluída"));
}

/// A visit booked again after its cancellation takes up the activity that was left, which it finds by this name.
TEST_F(RegrasDeTabela, TheKindOfActivityThatVisitsMakeKeepsItsName) {
    const auto renomeia = [&](const TSql& qual) {
        return Grava(Abre("icatividade", qual), {{"nomeatividade", "Visita ao cliente"}});
    };
    // One kind of activity keeps its name; the other shows that the rest of the table is open to
    // the same change.
    EXPECT_TRUE(renomeia("nomeatividade='Agendamento de Visita'").contains("não pode mudar"));
    EXPECT_EQ(renomeia("nomeatividade='Ata de Reunião'"), "");
}

TEST_F(RegrasDeTabela, AKitTakesItsFirstItemAndSumsItsCost) {
    // M1 exists in both companies with another description and cost, so taking it from the wrong
    // one would show as Farelo and 9 instead of Farinha and 3,5.
    Sql("insert into estoque (empresa,codigo,descricao,tipoproduto,precocusto) values "
        "('FILIAL','K2','Torta','Produto',0), ('FILIAL','M1','Farelo','Matéria Prima',9), "
        "('MATRIZ','K1','Bolo','Produto',0), ('MATRIZ','M1','Farinha','Matéria Prima',3.5)");
    Sql("insert into kitprima (empresa,codigoproduto) values ('MATRIZ','Z9')");
    TDataset& kits = Abre("kitprima");
    // K2 is a product of FILIAL, so for a kit of MATRIZ it does not exist.
    EXPECT_EQ(Inclui(kits, {{"empresa", "MATRIZ"}, {"codigoproduto", "K2"}}),
              ", não existe Produto/Serviço no estoque com este código, Verifique !!!");
    EXPECT_EQ(Inclui(kits, {{"empresa", "MATRIZ"}, {"codigoproduto", "K1"}}), "");
    TDataset& itens = tabela->Detalhe->Dados;
    EXPECT_EQ(Inclui(itens, {{"codigo", "M1"}, {"qtde", "0"}}), " quantidade tem que ser maior que zero !!!");
    EXPECT_EQ(itens["DescricaoRelacionada"].Texto(), "Farinha");
    // Completes the insert that the zero quantity held up: the item is still being added, with its
    // code in place.
    EXPECT_EQ(Grava(itens, {{"qtde", "2"}}), "");
    // Two of M1 at 3,5 make 7,00. The total is read from the kit, which has to follow a change to
    // its items.
    EXPECT_EQ(kits["custo"].TextoExibido(), "7,00");
    // Kit and first item share one row: K1M1 appears and no K1 without an item remains beside it.
    // The coalesce lets Z9, which has no item, appear too, since concat with a null gives null.
    EXPECT_EQ(Lista("select concat(codigoproduto,coalesce(codigo,'')) from kitprima order by 1"), "K1M1,Z9");
}

TEST_F(RegrasDeTabela, APriceTableImportsOnceAndIsDeletedWhole) {
    Sql("delete from estoque");
    Sql("insert into estoque (empresa,codigo,precovenda) values ('MATRIZ','A',1), ('MATRIZ','B',2), ('FILIAL','C',3)");
    Sql("insert into estoquepreco (empresa,tabelacodigo,codigo,preco) values ('MATRIZ',1,'A',9), ('MATRIZ',2,'B',8), "
        "('FILIAL',1,'B',7)");
    // The second import must add nothing. A already has a price of 9 in table 1 and keeps it, B is
    // added at its sale price of 2, and C belongs to FILIAL.
    for (int vez = 0; vez < 2; ++vez) ImportaEstoqueParaTabelaDePreco("MATRIZ", 1);
    // Ordered by table, code and company: 9 for A, then 2 and 7 for B of MATRIZ and of FILIAL, and
    // 8 from table 2. A price imported twice would make it five.
    EXPECT_EQ(Lista("select preco from estoquepreco order by tabelacodigo,codigo,empresa desc"), "9,2,7,8");
    TDataset& tabelas = Abre("estoquepreco");
    EXPECT_EQ(Inclui(tabela->Detalhe->Dados, {{"codigo", "C"}, {"preco", "1"}}),
              ", código de produto não encontrado, verifique !!!");
    // The refused line is still being added and is dropped before the table itself is deleted.
    tabela->Detalhe->Dados.Cancela();
    tabelas.Exclui();
    // The three prices of table 1 are gone with the one row deleted in the list, and that of table
    // 2 remains.
    EXPECT_EQ(Lista("select preco from estoquepreco"), "8");
}

TEST_F(RegrasDeTabela, AnApportionmentProposesWhatIsLeft) {
    // The 30 is FILIAL's and must not count against MATRIZ, or the proposal below would be 10 and
    // not 40.
    Sql("insert into rateio (empresarateio,secundario,percentual) values ('FILIAL','FGTS',30)");
    TDataset& rateios = Abre("rateio");
    const TValores destino{
        {"empresa", "MATRIZ"}, {"secundario", "FGTS"}, {"principalratiar", "PESSOAL"}, {"secundarioratiar", "INSS"}};
    TValores parte = destino;
    parte.emplace_back("percentual", "60");
    EXPECT_EQ(Inclui(rateios, parte), "");
    // No percentage is given here, so the proposal of 100 less the 60 already apportioned is what
    // gets stored.
    EXPECT_EQ(Inclui(rateios, destino), "");
    rateios.Inclui();
    EXPECT_EQ(Lista("select percentual from rateio order by recno"), "30,60,40");
    // The 40 completed FGTS, so the next row starts with no account and a full 100. The two texts
    // are joined, and an account left over would show before the number.
    EXPECT_EQ(rateios["secundario"].Texto() + rateios["percentual"].Texto(), "100");
}

TEST_F(RegrasDeTabela, FiltersMatchTypedTextLiterallyAndWholeDays) {
    GaranteTabela("sindicatodocumento");
    Sql("insert into cidade (cidade) values ('Dias D''Avila'), ('Dias Gomes')");
    Sql("insert into correio (objeto,quemconfirmou) values ('a',null), ('b',''), ('c','ANA')");
    Sql("insert into sindicatodocumento (conclusao) values ('2024-03-15 00:00'), ('2024-03-15 23:59:30'), "
        "('2024-03-16')");
    const auto linhas = [&](const QString& ficha, const TRespostasFiltro& respostas) {
        return Abre(ficha, MontaFiltro(*CatalogoTabelas().Ficha(ficha).Filtro, respostas).Condicao).Total();
    };
    // The apostrophe neither breaks the query nor hides the row, and in the next line one that the
    // name lacks is passed over: G'OMES finds Dias Gomes.
    EXPECT_EQ(linhas("cidade", {{"FtCidadeDescricao", "D'A"}}), 1);
    EXPECT_EQ(linhas("cidade", {{"FtCidadeDescricao", "G'OMES"}}), 1);
    // The percent sign is searched for as text. As a wildcard it would find both cities.
    EXPECT_EQ(linhas("cidade", {{"FtCidadeDescricao", "%"}}), 0);
    // Waiting for confirmation covers both a null and an empty name. With the two boxes ticked,
    // the conditions add up to all three rows instead of excluding each other.
    EXPECT_EQ(linhas("correio", {{"CkPendenteConfirmacao", "S"}}), 2);
    EXPECT_EQ(linhas("correio", {{"CkPendenteConfirmacao", "S"}, {"CkConfirmado", "S"}}), 3);
    // A date stands for its whole day: midnight and 23:59:30 on the 15th are found, and the start
    // of the 16th is not.
    EXPECT_EQ(linhas("sindicatodocumento", {{"FtSecretariaConclusao", "15/03/2024"}}), 2);
}

TEST_F(RegrasDeTabela, TheWorkstationsCardNetworksEndThePickList) {
    // The list is split at semicolons. The spaces around a name go, the letters become capitals,
    // and the last semicolon must not leave an empty option, which would show among the last
    // three.
    TcDb->Local.Executa("update configgrla0 set redescartoestef=' uma; outra;'");
    Abre("formapag");
    EXPECT_EQ(tabela->Opcoes("tefredecartao").last(3), (QStringList{"OUTROS", "UMA", "OUTRA"}));
}

TEST(RotinasDeTabela, ADownloadIsNamedByTheEndOfItsLink) {
    // Both kinds of slash separate the parts, so the dots that lead to other folders are dropped
    // with the path.
    EXPECT_EQ(NomeDoDownload("/public/..\\..\\a.zip"), "a.zip");
    // An empty end, two dots or a single dot are no file name, and give TErro instead of a name
    // that would mean a folder.
    for (const char* link : {"/public/", "/public/..", "x\\."}) EXPECT_THROW(NomeDoDownload(link), TErro) << link;
}

}  // namespace
}  // namespace torvic
