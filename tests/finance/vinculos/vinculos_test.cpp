/*
 * Checks what hangs on a financial title outside its own row: the service order behind its invoice
 * and the PDF kept for it on an FTP server. The tests post titles and drive the accounts form,
 * queuing the answers of robo before the click that opens the dialogs. Many of them follow an
 * order after its title was deleted, split, apportioned, archived or replaced by an agreement:
 * either the order opens, or the question asked names it.
 */
#include <QDir>

#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "core/recusa.h"
#include "db/acesso/traslado.h"
#include "finance/acordos/acordo.h"
#include "finance/comissao/comissao.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/taxa_cartao.h"
#include "finance/vinculos/documento_do_titulo.h"
#include "finance/vinculos/estoque_saida.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

// Both companies have a service under the code S1, but with other texts, units and taxes, so a
// service taken from the wrong company shows in the order.
class NotaDeServico : public TTesteDeContas {
protected:
    NotaDeServico() {
        Sql("update configferrolimbado set CprNfeServicoCodigoServico='S1'");
        Sql("insert into estoque (empresa,codigo,descricao,iss,unidade,tributaria,tipoproduto) values "
            "('FILIAL','S1','OUTRO',2,'UN','000','Serviço'),('MATRIZ','S1','CONSULTORIA',5,'HR','040','Serviço')");
    }
};

TEST_F(NotaDeServico, GetsOneOrderForThePaidValue) {
    const TTitulo titulo = Lanca({.Tipo = TTipoTitulo::Recebido,
                                  .Documento = "NF1",
                                  .ValorPrevisto = 150,
                                  .DataPagamento = HojeDoTeste,
                                  .ValorReal = 160});
    TCprContas& contas = Abre(TTipoTitulo::Recebido);
    const auto confere = [](TEstoqueSaida& form) {
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form), "total"), QStringList{"160,00"});
        SalvaPng(form, "ordem_de_servico");
    };
    // The first click is refused and writes nothing, the second creates the order, and the third
    // opens that same order without asking. Both windows show the 160 paid, not the 150 planned.
    robo.Nao("deseja gerar nota fiscal").Sim("deseja gerar nota fiscal").Janela<TEstoqueSaida>(confere);
    robo.Janela<TEstoqueSaida>(confere);
    for (int vez = 0; vez < 3; ++vez) Clica(contas, "NFS-e");

    const QString numero = Guardado(titulo.Recno).DocumentoAuxiliar;
    EXPECT_TRUE(numero.startsWith("OS-"));
    EXPECT_EQ(Valor("select group_concat(concat_ws('|',numero,data,placa,cliente,vendedor,tipo,total)) from os"),
              numero + "|2024-03-15|NF1|ACME|ANA|0|160.0000");
    EXPECT_EQ(Valor("select concat_ws('|',numero,descricao,unidade,sittrib,converte,iss,qtde,precovenda) from osdet"),
              numero + "|CONSULTORIA|HR|040|S|5.0000|1.0000|160.0000");

    MoveRegistros({.Origem = "os", .Destino = "oshst"});
    MoveRegistros({.Origem = "osdet", .Destino = "osdethst"});
    // No question is queued: the order must be found in the archive tables, not offered a second
    // time.
    robo.Janela<TEstoqueSaida>(confere);
    Clica(contas, "NFS-e");

    GeraOrdemDeServico(Lanca({.Empresa = "FILIAL"}), ServicoDaNota("FILIAL"));
    EXPECT_EQ(Valor("select concat(os.empresa,' ',osdet.empresa) from os join osdet using (numero)"), "FILIAL FILIAL");
}

TEST_F(NotaDeServico, WhoeverCorrectsItsTitleIsToldThatItsOrderStays) {
    GeraOrdemDeServico(Lanca(), ServicoDaNota("MATRIZ"));
    TCprContas& contas = AbreNoPrimeiro();
    // A new due date touches nothing that the order holds, so no message is expected on the first
    // save. A new value does, and the order keeps the old one.
    PreencheCelula(&contas.Grade(), "datavencimento", "20032024\n");
    Clica(contas, "Salvar");
    robo.Ok("continua com a empresa, o cliente e o valor de antes");
    PreencheCelula(&contas.Grade(), "valorprevisto", "150\n");
    Clica(contas, "Salvar");
}

TEST_F(NotaDeServico, IsForTheTitleAndNotForTheRowOfACardsFullValueAsAreReceiptsCommissionsAndClones) {
    DefineInterruptor("vidaclientebaixacartaovalorcheio");
    Sql("insert into vendedor (nome) values ('JOSE')");
    const TTitulo titulo = Lanca({.Tipo = TTipoTitulo::Recebido,
                                  .Documento = "NF1",
                                  .ValorPrevisto = 97,
                                  .DataPagamento = HojeDoTeste,
                                  .ValorReal = 97,
                                  .ValorComTaxa = 100});
    // Though SoTaxa is set, NF1 has no total yet, so a row of 100 is written beside the fee: the
    // 97 received plus 3.
    LancaTaxaCartao({.Titulo = titulo.Identidade,
                     .Documento = "NF1",
                     .Empresa = "MATRIZ",
                     .Cliente = "ACME",
                     .Hoje = HojeDoTeste,
                     .Vencimento = HojeDoTeste,
                     .ClienteConta = "CAIXA",
                     .ValorTaxa = 3,
                     .ValorTotal = 100,
                     .SoTaxa = true});
    TCprContas& contas = Abre(TTipoTitulo::Recebido);
    ASSERT_TRUE(contas.RecPag().Localiza("valorprevisto", 100));
    const TTitulo total = TTitulo::De(contas.RecPag().Atual());
    // A commission started from the total is linked to the title itself, while the invoice, the
    // receipt and the clone are refused from that row.
    EXPECT_EQ(NovaComissao(total, HojeDoTeste).NovoVinculo.Origem, titulo.Identidade);
    robo.Ok("escolha o próprio título");
    Clica(contas, "NFS-e");
    MarcaTitulo(total.Recno);
    robo.Ok("escolha o próprio título");
    Clica(contas, "Recibo");
    DesmarcaTitulos();
    robo.Ok("escolha o próprio título");
    Clica(contas, "Clonar");
}

TEST_F(NotaDeServico, TellsThatATitleThatWasDeletedAndEnteredAnewWasInvoiced) {
    Sql("insert into os (empresa,numero,placa,cliente,total) values ('FILIAL','OS-00000009/b0','NF1','ACME',70)");
    const TTitulo lancado = Lanca({.Documento = "NF1"});
    GeraOrdemDeServico(lancado, ServicoDaNota("MATRIZ"));
    Lanca({.Documento = "NF1", .DataVencimento = HojeDoTeste + 30});
    TCprContas& form = Abre();
    // Another instalment of the document, whose first one has its own order.
    form.RecPag().Ultimo();
    robo.Nao("esse valor financeiro ?");
    Clica(form, "NFS-e");
    EXPECT_FALSE(robo.Vistas().last().contains("já têm a sua"));
    // The order is told of only once the title that bore it is gone. The title entered anew
    // repeats its document, and the question then names the order.
    form.RecPag().Primeiro();
    Clica(form, "Excluir");
    Lanca({.Documento = "NF1"});
    robo.Nao("já têm a sua: NF1 [OS-00000001");
    Clica(Abre(), "NFS-e");
}

TEST_F(NotaDeServico, TellsThatWhatAnAgreementReplacedWasInvoiced) {
    GeraOrdemDeServico(Lanca({.Documento = "NF1"}), ServicoDaNota("MATRIZ"));
    // Of this one, 40,00 remained to be paid.
    const TTitulo outro = Lanca({.Documento = "NF2"});
    GeraOrdemDeServico(outro, ServicoDaNota("MATRIZ"));
    // Settling 60 of 100 leaves a new title of 40, NF2-D, without an order of its own. With the
    // other title's 100, the agreement covers 140.
    BaixaTitulo(Guardado(outro.Recno), HojeDoTeste, 60);
    LancaDiferenca(outro.Recno, LancamentoDaDiferenca(TTipoTitulo::Receber, Guardado(outro.Recno),
                                                      {.Tipo = TTipoTitulo::Receber, .Vencimento = HojeDoTeste}));
    // The order still holds the text NF1, so the question can give NF9 only if the title is traced
    // by something other than its document.
    Sql("update recpag set documento='NF9' where documento='NF1'");
    // The second one replaces the first.
    for (const char* ordem : {"NF2-D [OS-00000002", "já têm a sua: NF2-D [OS-00000002/a0], NF9 [OS-00000001"}) {
        LancaAcordo({.Cliente = {.Fantasia = "ACME"},
                     .Empresa = "MATRIZ",
                     .Titulos = TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste),
                     .Negociado = 140,
                     .Plano = GeraPlano({140, 0, {}, 2, HojeDoTeste})},
                    HojeDoTeste);
        // In the second round the trace passes through two agreements, back to the titles behind
        // the first, and must still name both orders.
        robo.Nao(ordem);
        Clica(Abre(), "NFS-e");
    }
}

TEST_F(NotaDeServico, TellsThatATitleOfTheSplitThatAnAgreementTookWasInvoiced) {
    const TTitulo outro = Lanca({.Documento = "NF1"}), faturado = Lanca({.Documento = "NF2"});
    GeraOrdemDeServico(faturado, ServicoDaNota("MATRIZ"));
    TTitulo soma = outro;
    soma.ValorPrevisto = 200;
    // Two titles of 100, one of them invoiced, become a single part of 200. faturado is read again
    // because its order was written to the stored row after this copy was taken. The question
    // names the part by the split's reference, not by NF2.
    DistribuiValores(std::vector{outro, Guardado(faturado.Recno)}, outro, {soma});
    LancaAcordo({.Cliente = {.Fantasia = "ACME"},
                 .Empresa = "MATRIZ",
                 .Titulos = TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste),
                 .Negociado = 200,
                 .Plano = GeraPlano({200, 0, {}, 2, HojeDoTeste})},
                HojeDoTeste);
    robo.Nao("já têm a sua: DT-00000001/a0 [OS-00000001");
    Clica(Abre(), "NFS-e");
}

TEST_F(NotaDeServico, TellsOfAPartOfAnInstalmentThatWhatTheAgreementReplacedWasInvoiced) {
    GeraOrdemDeServico(Lanca({.Documento = "NF1"}), ServicoDaNota("MATRIZ"));
    LancaAcordo({.Cliente = {.Fantasia = "ACME"},
                 .Empresa = "MATRIZ",
                 .Titulos = TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste),
                 .Negociado = 100,
                 .Plano = GeraPlano({100, 0, {}, 1, HojeDoTeste})},
                HojeDoTeste);
    const TTitulo parcela = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "empresa='MATRIZ'"}).at(0);
    // From this part the trace goes back to the instalment, then through the agreement to the
    // title NF1 that it replaced.
    DistribuiValores({&parcela, 1}, parcela, {parcela});
    EXPECT_EQ(OrdensDosSubstituidos(PartesDaDistribuicao(Guardado(parcela.Recno)).at(0)), "NF1 [OS-00000001/a0]");
}

TEST_F(NotaDeServico, IsForThePartsOfASplitWhichThenStays) {
    const TTitulo origem = Lanca({.Documento = "NF1"});
    TTitulo parte = origem;
    parte.ValorPrevisto = 50;
    DistribuiValores({&origem, 1}, origem, {parte, parte});
    TCprContas& contas = Abre();
    contas.RecPag().Primeiro();
    // The first click makes an order for one part of 50 and the second opens it. From then on
    // ExigeDesfazivel refuses to let the split be undone.
    robo.Sim("deseja gerar nota fiscal").Janela<TEstoqueSaida>([](auto&) {}).Janela<TEstoqueSaida>([](auto&) {});
    for (int vez = 0; vez < 2; ++vez) Clica(contas, "NFS-e");
    EXPECT_EQ(Valor("select group_concat(total) from os"), "50.0000");
    EXPECT_THAT([&] { ExigeDesfazivel(Guardado(origem.Recno)); },
                testing::ThrowsMessage<TRecusa>(testing::HasSubstr("já tem a ordem de serviço")));
}

TEST_F(NotaDeServico, TellsThatWhatASplitReplacedWasInvoicedAndFindsTheOrderOfAnApportionedTitle) {
    const TTitulo lancado = Lanca({.Documento = "NF1"});
    GeraOrdemDeServico(lancado, ServicoDaNota("MATRIZ"));
    const TTitulo origem = Guardado(lancado.Recno);
    // A split puts its part in the title's place, so the part has no order and the question only
    // tells of the title's.
    DistribuiValores({&origem, 1}, origem, {origem});
    robo.Nao("já têm a sua: NF1 [OS-00000001");
    Clica(Abre(), "NFS-e");

    DesfazDistribuicao(Guardado(origem.Recno));
    // An apportioned title keeps its order, so the window opens without a question. The title is
    // read again here because undoing the split changed the stored row.
    RateiaTitulo(Guardado(origem.Recno), {origem});
    robo.Janela<TEstoqueSaida>([](auto&) {});
    Clica(Abre(), "NFS-e");
}

TEST_F(NotaDeServico, TellsOfWhatRemainsOfAnArchivedSplitThatItWasInvoiced) {
    const TTitulo lancado = Lanca({.Documento = "NF1"});
    GeraOrdemDeServico(lancado, ServicoDaNota("MATRIZ"));
    const TTitulo origem = Guardado(lancado.Recno);
    DistribuiValores({&origem, 1}, origem, {origem});
    const TTitulo parte = PartesDaDistribuicao(Guardado(origem.Recno)).at(0);
    const TTitulo resto = Lanca({.Documento = "NF1-D", .NovoVinculo = {TParentesco::Saldo, parte.Identidade}});
    // Only the remainder stays in recpag. Its link leads to parte, which is now archived, so the
    // search has to go on in hstconta to reach the order of NF1.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "documentoauxiliar like 'DT%'"});
    EXPECT_EQ(OrdensDosSubstituidos(resto), "NF1 [OS-00000001/a0]");
}

TEST_F(NotaDeServico, ItsOrderIsFoundAfterTheTitleWentToACompanyThatHasOneOfThatNumber) {
    const QString numero = GeraOrdemDeServico(Lanca({.Documento = "NF1"}), ServicoDaNota("MATRIZ"));
    MostraFilial();
    // This order has the same number and the company the title is about to get, but another
    // document, client and total. A search by company and number alone would show 70,00.
    Sql({"insert into os (empresa,numero,placa,cliente,total) values ('FILIAL',?,'NF7','BETA',70)", numero});
    Sql({"insert into osdet (empresa,numero,total) values ('FILIAL',?,70)", numero});
    Sql("update recpag set empresa='FILIAL'");
    robo.Janela<TEstoqueSaida>([](TEstoqueSaida& form) {
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form), "total"), QStringList{"100,00"});
    });
    Clica(Abre(), "NFS-e");
}

TEST_F(NotaDeServico, IsForATitleThatWasApportionedByARuleToo) {
    Sql("insert into rateio (secundario,empresa,percentual) values ('MENSAL','MATRIZ',60),('MENSAL','FILIAL',40)");
    // The shares are tied to their title by a common reference. When the order's number takes its
    // place, it has to do so on all three rows, or the shares would lose their title.
    RatAutomatico(Lanca({.CustoSecundario = "MENSAL"}).Recno, HojeDoTeste);
    robo.Sim("deseja gerar nota fiscal").Janela<TEstoqueSaida>([](auto&) {});
    Clica(Abre(), "NFS-e");
    EXPECT_THAT(ColunasDosTitulos("left(documentoauxiliar,3),tipolancamento,valorprevisto"),
                testing::ElementsAre("OS-|DISTRIBUIDOR|100", "OS-|DISTRIBUIDO|60", "OS-|DISTRIBUIDO|40"));
}

TEST_F(NotaDeServico, LeavesNothingBehindWhenRefusedOrWhenItFails) {
    const auto tenta = [&](const TSql& preparo, const char* mensagem) {
        Sql(preparo);
        robo.Ok(mensagem);
        Clica(Abre(), "NFS-e");
        EXPECT_EQ(Valor("select count(*) from os"), "0");
    };
    const TTitulo titulo = Lanca();
    robo.Sim("deseja gerar nota fiscal");
    // A title posted by default is worth 100, so this constraint makes the detail row fail. The
    // order's header and its number on the title must be undone with it.
    tenta("alter table osdet add constraint recusa check (total<>100)", "recusa");
    EXPECT_EQ(Guardado(titulo.Recno).DocumentoAuxiliar, "");
    Sql("alter table osdet drop constraint recusa");
    tenta("update estoque set ativo='N'", "Inativo");
    tenta("delete from estoque", "não foi encontrado o serviço configurado [S1]");
    tenta("update configferrolimbado set CprNfeServicoCodigoServico=''", "não foi configurado qual o código");
    // The setting is still empty in these last two cases, yet the messages concern the title: its
    // own obstacles are looked at before the service.
    tenta("update recpag set vinculo='D'", "pago com diferença");
    tenta("update recpag set documentoauxiliar='DOC1'", "faz parte do grupo [DOC1]");
}

// Points the financial FTP settings at a server of the test's own and writes a small PDF to send.
// Both members exist before the constructor's body uses them.
class DocumentoDoTitulo : public TTesteDeContas {
protected:
    DocumentoDoTitulo() {
        Configuracoes.FtpFinanceiro = servidor.Conta("fin");
        GravaArquivo(pdf, "%PDF nota");
    }

    TServidorFtp servidor;
    const QString pdf = PreparaCaminho("tmp/nota.pdf");
};

TEST_F(DocumentoDoTitulo, IsSentUnderANewIdAndComesBackForThatTitleOnly) {
    Lanca({.DataVencimento = HojeDoTeste - 1});
    Lanca();
    // The first title has no id and the highest in use is 41. Sending must therefore give it 42
    // first, since the stored name is built from the id.
    Sql("update recpag set id_recpag=if(recno=1,null,41)");
    TCprContas& contas = Abre();
    contas.RecPag().Localiza("recno", 1);
    const QAbstractButton* ver = contas.Botao(TComando::VerDocumento);
    EXPECT_FALSE(ver->isEnabled());

    robo.Arquivo(pdf);
    Clica(contas, "Enviar");
    EXPECT_EQ(Valor("select concat(id_recpag,docftp) from recpag where recno=1"), "42doc_id42");
    EXPECT_TRUE(ver->isEnabled());

    // Sent from the wrong row, or a receipt after the invoice.
    GravaArquivo(PreparaCaminho("tmp/outra.pdf"), "%PDF outra");
    robo.Arquivo(CaminhoPrograma("tmp/outra.pdf")).Nao("já tem um PDF guardado");
    Clica(contas, "Enviar");

    // With the local folder gone, the PDF has to come from the server. Its content shows that the
    // second file, declined above, did not replace the first.
    QDir(CaminhoPrograma("brisa/finpdf")).removeRecursively();
    robo.Ok("finpdf/doc_id42.pdf");  // there is no desktop to take it
    Clica(contas, "Ver doc");
    EXPECT_EQ(LeArquivo(CaminhoPrograma("brisa/finpdf/doc_id42.pdf")), "%PDF nota");

    contas.RecPag().Localiza("recno", 2);
    EXPECT_FALSE(ver->isEnabled());

    // A branch's title 41 would have the same name in the folder that both use.
    Sql("insert into renome (campo,antigo,momento) values ('feito','',now())");
    robo.Arquivo(pdf);
    Clica(contas, "Enviar");
    // With that row in renome, the name is built from id_titulo in base 36 and lower case instead
    // of from id_recpag; 42, for example, would be written 16.
    EXPECT_EQ(Valor("select docftp from recpag where recno=2"),
              Valor("select concat('doc_id',lower(conv(id_titulo,10,36))) from recpag where recno=2"));
}

TEST_F(DocumentoDoTitulo, IsNotRecordedUnlessItArrived) {
    Lanca();
    TCprContas& contas = Abre();
    // Nothing is expected to answer at this port, so the transfer fails. docftp must stay empty,
    // or the title would point to a document that was not stored.
    Configuracoes.FtpFinanceiro.Endereco = "127.0.0.1:1";
    robo.Arquivo(pdf).Ok("InternetEnviarGeral").Ok("transferência não foi efetivada");
    Clica(contas, "Enviar");
    EXPECT_EQ(Valor("select docftp from recpag"), "");

    Configuracoes.FtpFinanceiro.Senha = "";
    // The missing password is noticed before a file is asked for, so none is queued.
    robo.Ok("defina primeiro na configuração de FTP do financeiro");
    Clica(contas, "Enviar");
}

TEST_F(DocumentoDoTitulo, NeitherItsNameNorItsArchiveWritesAnythingElse) {
    EXPECT_THROW(RecebeDocumentoDoTitulo("../../torvic"), TErro);
    // The archive is named for document 7 but holds a file for 8, which must not be unpacked. The
    // old doc_id7.pdf makes sure that the call fails instead of handing back a local copy.
    AdicionaAoZip(servidor.Caminho("fin/doc_id7.zip"), {{pdf, "doc_id8.pdf"}});
    GravaArquivo(PreparaCaminho("brisa/finpdf/doc_id7.pdf"), "stale");
    EXPECT_THROW(RecebeDocumentoDoTitulo("doc_id7"), TErro);
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("brisa/finpdf/doc_id8.pdf")));
}

}  // namespace
}  // namespace torvic
