#include <QClipboard>
#include <QTextDocument>

#include "app/programa_de_teste.h"
#include "finance/baixa/baixa_multipla.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/form_contato.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "maintenance/backup/backup_arq.h"
#include "maintenance/backup/seletor_pasta.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/empresas/tabela_empresa.h"
#include "support/consultas.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"
#include "tables/abertura.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

struct TCaso {
    const char* Nome;
    QString Texto;
    /// As the name of a company or client, which loses quotes, percent signs and the like.
    QString Chave = Texto;
    /// What a one-line edit keeps of it, if it is wide enough.
    QString NaLinha = Texto;
    QString NoMemo = Texto;
};

void PrintTo(const TCaso& caso, std::ostream* saida) {
    *saida << caso.Nome;
}

const TCaso Casos[] = {
    {"Quotes", "X' OR '1'='1", "X OR 1=1"},
    {"Backslashes", R"(\";DROP--\)", "DROP--"},
    {"Wildcards", "%1_%2%?[X]", "1_2?[X]"},
    {"Paths", R"(../../..\X)", "../../..X"},
    {"Tags", "<B>X</B>&LT", "<B>X</B>&LT"},
    {"EdgesOfTheCodePage", "µƒßŸ€ÃX"},
    {"OutsideTheCodePage", "X☃YZ", "XYZ", "XYZ", "XYZ"},
    {"LineBreaks", "X\r\nY\tZ", "X Y Z", "X  Y Z"},
    {"TooLong", QString(300, 'W')},
};

/// Each step puts the same text in the fields of one window, and looks for it where it must arrive.
class TextoHostil : public TTesteDoPrograma, public testing::WithParamInterface<TCaso> {
protected:
    /// Pasted; what is refused whole is then typed, and so refused letter by letter.
    static void Poe(QWidget* controle, const QString& texto = GetParam().Texto) {
        QWidget& janela = *controle->window();
        Preenche(controle, {});
        QGuiApplication::clipboard()->setText(texto);
        Tecla(janela, Qt::CTRL | Qt::Key_V);
        if (TextoDoControle(controle).isEmpty()) Digita(janela, texto);
    }

    /// The columns of the table's last row hold the text, as far as it fits.
    static void EsperaEm(const QString& tabela, const QStringList& colunas, const QString& texto) {
        const TResultado linha = TcDb->Rede.Consulta(
            {"select ? from ? order by recno desc limit 1", Identificadores(colunas), Identificador(tabela)});
        for (int i = 0; i < colunas.size(); ++i) {
            EXPECT_EQ(linha.Valor(0, i).Texto(), texto.left(linha.Colunas()[i].Tamanho)) << qPrintable(colunas[i]);
        }
    }

    /// No label of the window would draw the text as markup.
    static void EsperaTextoSimples(QWidget& janela) {
        for (const QLabel* rotulo : janela.findChildren<QLabel*>()) {
            if (rotulo->text().contains("<B>")) EXPECT_EQ(rotulo->textFormat(), Qt::PlainText);
        }
    }

    /// The start of the text, as a line of print shows it.
    static QString Impresso() { return GetParam().NaLinha.simplified().left(12); }

    void EntraDuasVezes();
    void RenomeiaEmpresa();
    void IncluiContaEForma();
    void IncluiCliente();
    void IncluiTitulo(TCprContas& contas);
    void Filtra(TCprContas& contas);
    void EmiteBoleto(TCprContas& contas);
    void EmiteRecibo(TCprContas& contas);
    void RegistraContato();
    void LeRetorno();
    void CopiaParaAPasta();

    const TCaso& caso_ = GetParam();
    /// A folder named with the text, less the quotes, which a file dialog takes for a list of names.
    const QString pasta_ = PastaPrograma() + '/' + QString(caso_.Texto).remove('/').remove('"').left(100) + " fim";
    /// Accounts and payment forms refuse an apostrophe.
    const QString semApostrofo_ = QString(caso_.Texto).remove('\'');
    QString conta_, forma_;
    TRobo robo;
};

void TextoHostil::EntraDuasVezes() {
    const auto entra = [this](const QString& senha) {
        for (const char* campo : {"E-mail principal da empresa", "Usuário"}) Poe(ControleDe(Menu(), campo));
        Poe(ControleDe(Menu(), "Senha"), senha);
        if (QWidget* repita = ControleDe(Menu(), "Repita a senha"); repita->isVisible()) Poe(repita, senha);
        Clica(Menu(), "Siga");
    };
    robo.Ok("primeiro acesso");
    Abre();
    entra(caso_.Texto);
    EsperaEm("vendedor", {"apelido"}, caso_.NaLinha);
    TrocaUsuario();
    robo.Ok("senha não confere");
    entra("' or ''='");
    entra(caso_.Texto);
    ASSERT_EQ(Variaveis.UsuarioAtivo, caso_.NaLinha.left(40));
    EsperaTextoSimples(Menu());
}

void TextoHostil::RenomeiaEmpresa() {
    const QStringList campos{"fantasia", "razaosocial", "endereco", "complemento", "empresanomecompleto", "vendadados"};
    robo.Janela<TTabelaEmpresa>([&](TTabelaEmpresa& form) {
        for (const QString& campo : QStringList{"descricao"} + campos) Poe(ControleDe(form, campo));
        Clica(form, "Gravar");
        EsperaTextoSimples(form);
    });
    Aciona("Tabelas", "empresa");
    EsperaEm("empresa", campos, caso_.NaLinha);
    EsperaEm("empresa", {"descricao"}, caso_.Chave);
    ASSERT_EQ(Variaveis.EmpresaVisivel, QStringList{caso_.Chave.left(15)});
}

void TextoHostil::IncluiContaEForma() {
    using TCelulas = std::vector<std::pair<QString, QString>>;
    const auto inclui = [this](const QString& metodo, const QString& chave, const TCelulas& celulas, const auto& mais) {
        EditarTabela({.Metodo = metodo});
        TTabelasAdmin& editor = *FormAberto<TTabelasAdmin>();
        Clica(editor, "Incluir");
        PreencheCelula(editor.Grid1, chave, "x");
        Poe(editor.focusWidget(), semApostrofo_);
        Tecla(editor, Qt::Key_Return);
        for (const auto& [coluna, texto] : celulas) PreencheCelula(editor.Grid1, coluna, texto + "\n");
        mais(editor);
        Clica(editor, "Salvar");
        editor.close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    };
    const QString empresa = Variaveis.EmpresaPadrao;
    inclui("EditarConta", "clienteconta", {{"empresa", empresa}}, [](QWidget& editor) {
        for (const char* campo : {"Nome Cedente", "Local Pagamento"}) Poe(ControleDe(editor, campo));
    });
    inclui("EditarFormaPag", "descricao", {{"empresa", empresa}, {"usarboleto", "S"}}, [](QWidget&) {});

    EsperaEm("conta", {"nomecedente", "localpagamento"}, caso_.NaLinha);
    EsperaEm("conta", {"clienteconta"}, QString(caso_.NaLinha).remove('\''));
    EsperaEm("formapag", {"descricao"}, QString(caso_.NaLinha).remove('\''));
    conta_ = Valor("select clienteconta from conta order by recno desc");
    forma_ = Valor("select descricao from formapag order by recno desc");
    TcDb->Rede.Executa(
        "update conta set nomebanco='BRADESCO',agencia='1234-5',numeroconta='12345-6',carteira='9',layoutcnab='400',"
        "codigocedente='4567',cpfcnpj='11.222.333/0001-81',nossonumero='100' order by recno desc limit 1");
}

void TextoHostil::IncluiCliente() {
    const QStringList campos{"nome", "endereco", "numero", "referencia"};
    Aciona("Tabelas", "Cliente");
    TForm& form = *FormAberto<TCadastroCliente>();
    Clica(form, "Incluir");
    for (const QString& campo : QStringList{"fantasia"} + campos) Poe(ControleDe(form, campo));
    Preenche(ControleDe(form, "cpf"), "11144477735");
    Preenche(ControleDe(form, "cep"), "01310100");
    Clica(form, "Gravar");
    EsperaTextoSimples(form);
    form.close();
    EsperaEm("cliente", campos, caso_.NaLinha);
    EsperaEm("cliente", {"fantasia"}, caso_.Chave);
    TcDb->Rede.Executa("update cliente set cidade='São Paulo',uf='SP'");
}

void TextoHostil::IncluiTitulo(TCprContas& contas) {
    Tecla(contas, Qt::Key_Insert);
    for (const auto& [coluna, texto] : {std::pair{"documento", caso_.Texto}, {"cliente", caso_.Chave}}) {
        PreencheCelula(&contas.Grade(), coluna, "x");
        Poe(contas.focusWidget(), texto);
        Tecla(contas, Qt::Key_Return);
    }
    PreencheCelula(&contas.Grade(), "datavencimento", "10032024\n");
    PreencheCelula(&contas.Grade(), "valorprevisto", "100\n");
    Foco(ControleDe(contas, "EformaPagamento"));
    for (const QString& nome : {forma_, conta_}) {
        ASSERT_TRUE(EsperaAte(QApplication::activePopupWidget));
        Digita(contas, nome + '\n');
    }
    Poe(ControleDe(contas, "EHistorico"));
    Tecla(contas, Qt::ALT | Qt::Key_S);
    EsperaEm("recpag", {"documento", "operador"}, caso_.NaLinha);
    EsperaEm("recpag", {"historico"}, caso_.NoMemo);
}

void TextoHostil::Filtra(TCprContas& contas) {
    Clica(contas, "Filtro");
    Poe(ControleDe(contas, "DocumentoFilter"), caso_.Texto.left(15));
    Clica(contas, "Filtrar");
    ASSERT_EQ(contas.RecPag().Total(), 1);
    EXPECT_EQ(contas.TituloAtual().ClienteConta, conta_);
    const QString dica = contas.Botao(TComando::Filtro)->toolTip();
    EXPECT_TRUE(QTextDocumentFragment::fromHtml(dica).toPlainText().contains(Impresso())) << qPrintable(dica);
}

void TextoHostil::EmiteBoleto(TCprContas& contas) {
    const QString pdf = pasta_ + "/boleto.pdf";
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
        EsperaTextoSimples(form);
        Poe(ControleDe(form, "Instruções para todos os boletos"));
        Clica(form, "Salvar em PDF");
        Clica(form, "Siga");
        Clica(form.CkLote);
        Clica(form, "Siga");
    });
    // The title was entered when it was overdue.
    const char* vencido = "é anterior à emissão";
    robo.Sim(vencido).Arquivo(pdf).Ok("gravados em PDF").Sim(vencido).Nao("remessa do lote 1");
    Clica(contas.Botao(TComando::Boleto));

    // The place of payment, the payee, the document and the payer, at least.
    EXPECT_GE(TextoDoPdf(pdf).count(Impresso()), 4) << qPrintable(TextoDoPdf(pdf));
    EXPECT_EQ(CodigosDoPdf(pdf).value(0).mid(9, 10), "0000010000");
    const QString remessa = QString::fromLatin1(LeArquivo(PastaDeRemessas() + "/cb150301.rem"));
    EXPECT_TRUE(remessa.contains(QRegularExpression(R"(\A([^\x00-\x1F]{400}\r\n){3,}\z)"))) << qPrintable(remessa);
    EXPECT_EQ(remessa.mid(402 + 126, 13), "0000000010000");
}

void TextoHostil::EmiteRecibo(TCprContas& contas) {
    const TImpressorasDeTeste impressoras;
    MarcaTitulo(contas.TituloAtual().Recno);
    robo.Janela<TReciboNovo>([](TReciboNovo& form) {
        EsperaTextoSimples(form);
        Poe(form.RcNotaFiscal);
        Clica(form, "Imprimir");
    });
    Clica(contas, "Recibo");
    const QString papel = TextoDoDocumento(impressoras.Impressos.at(0).Documento).simplified();
    for (const QString& trecho :
         {"Recebemos de " + caso_.Chave.left(12), caso_.NoMemo.simplified().left(12), Impresso()}) {
        EXPECT_TRUE(papel.contains(trecho)) << qPrintable(trecho + " in " + papel);
    }
}

void TextoHostil::RegistraContato() {
    Aciona("Cobrança", "Cobrança");
    TCobranca& mesa = *FormAberto<TCobranca>();
    Digita(mesa, "11144477735\n");
    EsperaTextoSimples(mesa);
    robo.Janela<TFormContato>([](TFormContato& form) {
        Poe(form.Contato);
        form.Ocorrencia->DefineTexto("DEVEDOR PEDE PRAZO");
        Poe(form.Observacao);
        Clica(form, "Gravar");
    });
    Tecla(mesa, Qt::Key_Insert);
    mesa.close();
    EsperaEm("ocorreu", {"contato", "documento"}, caso_.NaLinha);
    EsperaEm("ocorreu", {"observacao"}, caso_.NoMemo);
}

void TextoHostil::LeRetorno() {
    using namespace boleto;
    std::string bytes = MontaRetorno(ContaDeTeste(cobBradesco), c400, {{"101", 100}, {"102", 100}});
    // Over the document of the second payment. Over the slip's number, it would have the file refused.
    const std::string texto = TValor(caso_.NaLinha).Bytes().leftJustified(10, ' ', true).toStdString();
    bytes.replace(2 * 402 + 116, texto.size(), texto);
    const QString arquivo = pasta_ + '/' + QFileInfo(pasta_).fileName();
    GravaArquivo(arquivo, QByteArray::fromStdString(bytes));

    TBaixaMultipla form(TTipoTitulo::Receber);
    Ativa(form);
    form.Paginas->setCurrentIndex(1);
    Foco(form.EdArquivoBanco);
    robo.Arquivo(arquivo);
    Tecla(form, Qt::Key_F3);
    form.CbBancoConta->DefineTexto(conta_);
    Clica(form, "Siga");
    EXPECT_EQ(ColunasDosTitulos("tipo,valorreal"), (QStringList{"2|", "4|100"}));
}

void TextoHostil::CopiaParaAPasta() {
    TBackupArq form(TModoBackup::Manual);
    Clica(form, "Desmarcar Tudo");
    ControleDe<TListaMarcavel>(form)->Marca("Fin - Contas a receber e a pagar");
    ControleDe<TSeletorPasta>(form)->Abre(pasta_);
    robo.Ok("backup foi concluído");
    Clica(form, "Siga");
    EXPECT_TRUE(QFile::exists(pasta_ + "/recpag.zip"));
}

TEST_P(TextoHostil, ArrivesAsItWasShownAndChangesNothingElse) {
    ASSERT_TRUE(QDir().mkdir(pasta_));
    ASSERT_NO_FATAL_FAILURE(EntraDuasVezes());
    ASSERT_NO_FATAL_FAILURE(RenomeiaEmpresa());
    IncluiContaEForma();
    IncluiCliente();
    // Its document is what the wildcards would find.
    InsereTitulo({.Tipo = TTipoTitulo::Receber,
                  .Empresa = Variaveis.EmpresaPadrao,
                  .Cliente = "OUTRO",
                  .Documento = "A1A2?[X]",
                  .DataVencimento = HojeDoTeste,
                  .ValorPrevisto = 7});
    {
        TCprContas contas({.TipoSelecionado = TTipoTitulo::Receber});
        IncluiTitulo(contas);
        ASSERT_NO_FATAL_FAILURE(Filtra(contas));
        EmiteBoleto(contas);
        EmiteRecibo(contas);
        contas.close();
    }
    RegistraContato();
    LeRetorno();
    CopiaParaAPasta();
}

INSTANTIATE_TEST_SUITE_P(, TextoHostil, testing::ValuesIn(Casos), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
