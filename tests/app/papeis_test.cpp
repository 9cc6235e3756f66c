// Whose name, address, logo, client and bank a paper bears in a firm of two companies.

#include <QBuffer>

#include "app/programa_de_teste.h"
#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "db/relogio.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/saidas.h"
#include "finance/carne/carne.h"
#include "finance/cartas/carta.h"
#include "finance/cobranca/listagem.h"
#include "finance/contas/cpr_contas.h"
#include "finance/dre/saidas.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "registry/ponto/folha.h"
#include "reports/contrato.h"
#include "reports/visor/visores.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// MATRIZ, which the settings describe, and FILIAL have a client SOL, a supplier LUZ and an account COBRANCA each.
/// Whatever is of MATRIZ says "Alfa", has a 1 in its numbers and is red; of FILIAL, "Beta", a 2 and blue.
class Papeis : public TTesteComUsuario {
protected:
    // Numero is the digit from which phone, branch and account numbers are built, and Cor fills
    // the logo. Lados and the unpacking in Cadastra rely on the order of the fields.
    struct TLado {
        QString Empresa, Nome, Numero, Cnpj;
        QColor Cor;
    };

    // FILIAL must exist before the loop, because Cadastra updates the company's row instead of
    // inserting it. What the program keeps in memory is loaded last, after the tables are
    // complete.
    Papeis() {
        Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
        Sql("insert into ccustop (descricao,tipox) values ('VENDAS','A')");
        for (const TLado& lado : Lados) Cadastra(lado);
        // The general settings describe MATRIZ, so a paper of FILIAL that falls back on them shows
        // "Alfa" and is caught.
        Sql(
            {"update configgeral set empresa='Grupo Alfa',enderecoempresa2='Rua Alfa',enderecoempresa1='Alfa - BA',"
             "cidadeempresa='Alfa',cnpjempresa=?,logomarca=?",
             Lados[0].Cnpj, Logo(Lados[0].Cor)});
        // Each contract model gets some text, so that all four can be printed.
        Sql("update configferrolimbado set contrato1tipocabecalho='1',modelocontrato1='x',modelocontrato2='x',"
            "modelocontrato3='x',modelocontrato4='x'");
        // Only one of them wrote a heading.
        Sql("update empresa set empresanomecompleto='Grupo Beta',vendamensagem='Rua Beta',vendadados='Beta - BA' where "
            "descricao='FILIAL'");
        // Reads the rows written above into memory; a change made to the settings after this point
        // would need another load.
        CarregaConfiguracoes();
        MontaEmpresasVisiveis();
        Variaveis.LogoEmpresa = QImage::fromData(Logo(Lados[0].Cor));
        DefineInterruptor("financeirorecarrega50", false);
    }

    // One plain colour is enough, since the test looks at a single pixel. PNG keeps the colour
    // exact, which a lossy format would not.
    static QByteArray Logo(QColor cor) {
        QImage figura(8, 8, QImage::Format_RGB32);
        figura.fill(cor);
        QBuffer png;
        figura.save(&png, "PNG");
        return png.data();
    }

    // Gives both companies rows under the same keys: client SOL, supplier LUZ, account COBRANCA,
    // sale V1 and one agreement number. A query that leaves out the company can therefore pick the
    // wrong row, and the name, digit or colour in it gives that away.
    static void Cadastra(const TLado& lado) {
        const auto& [empresa, nome, n, cnpj, cor] = lado;
        // Turns 1111-1111 into 2222-2222 for FILIAL. The branch and account numbers below are made
        // the same way, so each holds the digit four times in a row, which is what the test
        // searches for.
        const QString fone = QString("1111-1111").replace('1', n);
        Sql(
            {"update empresa set razaosocial=concat(?,' Ltda'),fantasia=?,endereco=concat('Rua ',?),cidade=?,"
             "siglaestado='BA',cnpj=?,telefone=?,logomarca=? where descricao=?",
             nome, nome, nome, nome, cnpj, fone, Logo(cor), empresa});
        for (const char* tabela : {"cliente", "fornec"}) {
            Sql(
                {"insert into ? set fantasia=?,nome=concat('Sol ',?),empresa=?,cgc=?,endereco=concat('Rua ',?),"
                 "numero=?,bairro=?,cidade=?,uf='BA',cep='40000-000',fonecomercial=?,email=concat(?,'@x.com')",
                 Identificador(tabela), tabela == std::string_view("cliente") ? "SOL" : "LUZ", nome, empresa, cnpj,
                 nome, n, nome, nome, fone, nome});
        }
        Sql(
            {"insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
             "nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,numerolote) values ('S','COBRANCA',?,"
             "'BRADESCO',?,?,'9','4567',?,?,'J','400','100',7)",
             empresa, QString("1111-1").replace('1', n), QString("11111-1").replace('1', n), nome, cnpj});
        // The nickname is the name in capitals, ALFA or BETA, and the time sheet is opened by it.
        Sql({"insert into vendedor set apelido=?,nome=concat('José ',?),empresa=?", nome.toUpper(), nome, empresa});
        Sql({"insert into venda set empresa=?,cliente='SOL',numero='V1'", empresa});
        Sql({"insert into vendadet set empresa=?,numero='V1',codigo='1',descricao=concat('Mesa ',?),total=1", empresa,
             nome});
        Sql(
            {"insert into bordero set empresa=?,cliente='SOL',documento='CO-01/01-00000001',plano='01/01',"
             "dataemissao='2024-03-01'",
             empresa});
    }

    // Stores a title of 100 for the company's own client or supplier, nine days overdue unless
    // told otherwise, so that it counts as a debt to collect. Document, account and cost centre
    // are the same for both companies; the history carries the company's name.
    static TTitulo Lanca(const TLado& lado, TTipoTitulo tipo, TData vencimento = HojeDoTeste - 9) {
        return Gravado({.Tipo = tipo,
                        .Empresa = lado.Empresa,
                        .Cliente = tipo == Receber ? "SOL" : "LUZ",
                        .Documento = "V1-F01",
                        .DataDocumento = HojeDoTeste,
                        .DataVencimento = vencimento,
                        .ValorPrevisto = 100,
                        .CustoPrincipal = "VENDAS",
                        .FormaPagamento = "BOLETO",
                        .ClienteConta = "COBRANCA",
                        .Historico = lado.Nome});
    }

    // Takes a template request through to laid-out pages without opening a preview.
    static TDocumento DoModelo(const TPedidoFast& pedido) { return Prepara(CarregaModelo(pedido)); }

    // Goes through the real form, whose output is sent to the printer and not to a preview; the
    // test printers keep it, and the last document is the one just printed. Ticking the client's
    // data puts the party on the paper as well.
    TDocumento Recibo(const TTitulo& titulo) {
        TReciboNovo form(MontaRecibo(std::array{titulo}, HojeDoTeste));
        Ativa(form);
        form.CkDadosCliente->Marca();
        Tecla(form, Qt::ALT | Qt::Key_I);
        return impressoras.Impressos.back().Documento;
    }

    // Client and sale have the same keys in both companies, so the two company fields alone decide
    // whose contract this is.
    static TDocumento Contrato(const TLado& lado, int modelo) {
        return DoModelo(PedidoDeContrato({.Modelo = modelo,
                                          .Clausulas = DadosDe(LeSql("select * from configferrolimbado")),
                                          .Cliente = "SOL",
                                          .EmpresaDoCliente = lado.Empresa,
                                          .EmpresaDaVenda = lado.Empresa,
                                          .Venda = "V1"},
                                         HojeDoTeste));
    }

    // Covers a single day, which is enough for the heading with the employee and the company.
    static TDocumento FolhaDePonto(const TLado& lado) {
        TFolha folha;
        folha.Abre(lado.Nome.toUpper(), HojeDoTeste, HojeDoTeste, DataHoraServidor());
        return Prepara(folha.Impressa());
    }

    using TConfere = std::function<void(const QString& nome, const TDocumento& documento)>;

    /// All that the accounts form prints of the company's titles, as listings and as templates.
    void ConfereAsContas(const TLado& lado, const TTitulo& titulo, const TConfere& confere) {
        // The period reaches back 99 days, so it also takes in the other company's titles, 20 days
        // overdue. The company filter is what has to keep them out.
        TCprContas form({.CentroResultado = "VENDAS",
                         .TipoSelecionado = titulo.Tipo,
                         .DataInicial = HojeDoTeste - 99,
                         .DataFinal = HojeDoTeste,
                         .Empresas = {lado.Empresa}});
        Ativa(form);
        // Clears earlier marks first, so that entries that print the marked titles get this one
        // alone.
        DesmarcaTitulos();
        MarcaTitulo(titulo.Recno);
        Tecla(form, Qt::ALT | Qt::Key_P);
        auto* lista = ControleDe<QListWidget>(form, "CbTipoListagem");
        for (int i = 0; i < lista->count(); ++i) {
            const QString entrada = lista->item(i)->text();
            // These entries can be printed in two ways, plainly or through a template. "Listagem
            // Fr3" is left out because it is a template already.
            const bool listagem = entrada.startsWith("Listagem") && entrada != "Listagem Fr3";
            // Writes a text file, so there is no document to check.
            if (entrada == "Gerar Arquivo TXT") continue;
            // Each entry runs with the box clear, and the listings once more with it ticked:
            // "Listagem Sintética" is checked under that name and again as "Listagem Sintética
            // fr3".
            for (const bool modelo : {false, true}) {
                if (modelo && !listagem) continue;
                const auto le = [&](TVisorRelatorio& visor) {
                    confere(entrada + (modelo ? " fr3" : ""), visor.Documento());
                };
                // Printing may close the list, so it is reopened if needed before the next choice.
                if (!lista->isVisible()) Tecla(form, Qt::ALT | Qt::Key_P);
                lista->setCurrentRow(i);
                // Set in each round, because the box could still hold the state of the one before.
                static_cast<TCheck*>(BotaoDe(form, "Fast report"))->Marca(modelo);
                // Templates and the other entries show their preview in a window that robo has to
                // answer while the key is being handled. Plain listings and those beginning with
                // "Romaneio" leave theirs open, and it is picked up after the key. Registering a
                // handler for these would leave it waiting for a window that comes another way.
                if (!entrada.startsWith("Romaneio") && (modelo || !listagem)) robo.Janela<TVisorRelatorio>(le);
                Tecla(form, Qt::Key_Return);
                if (auto* visor = FormAberto<TVisorRelatorio>()) {
                    le(*visor);
                    visor->close();
                }
            }
        }
        FechaSemGravar(form);
    }

    // The constructor takes the first entry as the company of the settings, and the test tells the
    // two apart by address, so neither the order nor the count can change freely.
    static inline const TLado Lados[] = {{"MATRIZ", "Alfa", "1", "11.111.111/0001-91", Qt::red},
                                         {"FILIAL", "Beta", "2", "22.222.222/0001-91", Qt::blue}};

    // Stands in for the printers and keeps what is sent to them; Recibo reads its document from
    // here.
    TImpressorasDeTeste impressoras;
    TRobo robo;
};

// Four rounds: the papers of each company, printed while each of the two is in use. The company of
// the rows must decide what is on the paper, even when the user is working in the other one.
TEST_F(Papeis, EachBearsTheCompanyAndThePartyOfItsRowsAloneWhicheverCompanyIsInUse) {
    for (const TLado& lado : Lados) {
        // Compares addresses, which works because the loop refers to the elements of Lados and
        // does not copy them.
        const TLado& outro = &lado == &Lados[0] ? Lados[1] : Lados[0];
        const TTitulo titulo = Lanca(lado, Receber), aPagar = Lanca(lado, Pagar);
        // The other company owes and is owed under the same document number, and for longer, so a
        // query without the company filter has a wrong row to find.
        Lanca(outro, Receber, HojeDoTeste - 20);
        Lanca(outro, Pagar, HojeDoTeste - 20);
        for (const TLado& emUso : Lados) {
            UsaEmpresa(emUso.Empresa);
            const TConfere confere = [&](const QString& nome, const TDocumento& documento) {
                const std::string qual = (nome + " of " + lado.Empresa + ", used in " + emUso.Empresa).toStdString();
                SalvaPng(documento, "papeis " + lado.Empresa + " em " + emUso.Empresa + " " + nome);
                const QString texto = TextoDoDocumento(documento);
                EXPECT_TRUE(texto.contains(lado.Nome)) << qual << '\n' << texto.toStdString();
                // For a paper of MATRIZ these are "Beta", "22.222.222" and "2222": the name, the
                // root of the CNPJ and the run of digits in phone, branch and account. Case is
                // ignored because names may be printed in capitals.
                for (const QString& alheio : {outro.Nome, outro.Cnpj.left(10), outro.Numero.repeated(4)})
                    EXPECT_FALSE(texto.contains(alheio, Qt::CaseInsensitive)) << qual << '\n' << texto.toStdString();
                // Looks through each image on each page for the other company's colour. A paper
                // without a logo passes, since the check is for the wrong one and not for the
                // presence of the right one.
                for (const TPagina& pagina : documento.Paginas)
                    for (const TOperacao& operacao : pagina.Operacoes)
                        if (const auto* figura = std::get_if<TOpImagem>(&operacao))
                            EXPECT_NE(figura->Imagem.pixelColor(0, 0), outro.Cor) << "the logo on the " << qual;
            };
            // The slip printed for the former company has given it a number.
            confere("recibo", Recibo(LeTitulos(std::vector{titulo.Recno}).front()));
            confere("recibo de fornecedor", Recibo(aPagar));
            confere("boleto", PaginasDosBoletos(NumeraBoletos({titulo})));
            confere("carnê", TEstoqueMovimentoCarne{TConfigCarne::Le(), FolhasDoCarne({titulo})}.Paginas());
            // Read for both companies and filtered afterwards, so the filter is put to the test
            // too. One debtor must remain: at(0) throws if the list is empty.
            const auto devedores = LeDevedores(HojeDoTeste);
            const auto dividas = FiltraDevedores(devedores, {.Empresa = lado.Empresa});
            confere("carta", DoModelo(MontaCartas(dividas, "Pague.", HojeDoTeste).Pedido));
            confere("extrato", Prepara(ExtratoDoDevedor(dividas.at(0), HojeDoTeste, {})));
            // The ending picks the agreement CO-01/01-00000001, which exists in both companies, so
            // the company passed along has to decide.
            confere("parcelamento", DoModelo(FolhaDoAcordo({.Fantasia = "SOL"}, lado.Empresa, "-00000001")));
            for (const int modelo : {1, 2, 3, 4})
                confere("contrato " + QString::number(modelo), Contrato(lado, modelo));
            confere("folha de ponto", FolhaDePonto(lado));
            const TPedidoDre pedido{HojeDoTeste, HojeDoTeste + 60, {lado.Empresa}, {lado.Empresa}};
            confere("DRE", DoModelo(ImpressaoDoDre(CalculaDre(pedido, HojeDoTeste))));
            for (const TTitulo& listado : {titulo, aPagar}) ConfereAsContas(lado, listado, confere);
        }
        // Without this the next company would start with these titles still there, beside new ones
        // with the same document number.
        Sql("delete from recpag");
    }
}

}  // namespace
}  // namespace torvic
