// Every bank, from what a user types in the accounts table to the settled title.

#include <QRegularExpression>

#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/emissao.h"
#include "finance/boletos/emissor.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"
#include "tables/catalogo/catalogo.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

using enum boleto::TTipoCobranca;

// A row pairs what a user types with the account that `ContaDeTeste` gives for `Banco`, altered by
// `Varia` where there is one. Both must describe the same account: the slip comes from the typed
// text, while the expected line and the bank's return are worked out from the other side.
struct TBancoDigitado {
    const char* Nome;
    boleto::TTipoCobranca Banco;
    const char* Codigo;
    const char* Agencia;
    const char* Conta;
    /// The edits of the complementary page, by column. Together these make the bank's `ContaDeTeste`.
    std::map<QString, QString> Campos;
    /// For a variant of that account.
    std::function<void(boleto::TContaDeTeste&)> Varia;
};

const QString Modalidade = "modalidadecobrancacedente";

// clang-format off
const TBancoDigitado Bancos[] = {
    {"Brasil", cobBancoDoBrasil, "001", "1234-5", "12.345-6", {{"carteira", "17"}, {"convenio", "1234567"}, {Modalidade, "019"}}},
    {"BrasilConvenioDe6", cobBancoDoBrasil, "001", "1234-5", "12345-6", {{"carteira", "17"}, {"convenio", "654321"}, {Modalidade, "019"}},
        [](boleto::TContaDeTeste& conta) { conta.Convenio = "654321"; }},
    {"Nordeste", cobBancoDoNordeste, "004", "1234", "12345-6", {{"carteira", "1"}}},
    {"Banestes", cobBanestes, "021", "123", "1.234.567-8", {{"carteira", "11"}}},
    {"Santander", cobSantander, "033", "1234-5", "130001234-6", {{"carteira", "101"}, {"codigocedente", "1234567"}, {"convenio", "123400001234567"}}},
    {"Banrisul", cobBanrisul, "041", "1234", "12345-6", {{"carteira", "1"}, {"codigocedente", "1234567"}, {"convenio", "1234123456789"}}},
    {"BanrisulCodigoComDigitos", cobBanrisul, "041", "1234", "12345-6", {{"carteira", "1"}, {"codigocedente", "1234567"}, {"convenio", "1234123456789"}},
        [](boleto::TContaDeTeste& conta) { conta.CodigoCedente = "123456789"; }},
    {"Brb", cobBRB, "070", "12", "1234-5", {{Modalidade, "1"}}},
    {"Caixa", cobCaixaEconomica, "104", "1234-5", "12345-6", {{"carteira", "RG"}, {"codigocedente", "123456"}, {"digitocodigocedente", "0"}}},
    {"CaixaCodigoDe7", cobCaixaEconomica, "104", "1234-5", "12345-6", {{"carteira", "14"}, {"codigocedente", "1100456"}},
        [](boleto::TContaDeTeste& conta) { conta.CodigoCedente = "1100456"; }},
    {"Bradesco", cobBradesco, "237", "1234-5", "12345-6", {{"carteira", "09"}, {"codigocedente", "4567"}}},
    {"Itau", cobItau, "341", "0057", "12345-8", {{"carteira", "109"}}},
    {"Mercantil", cobBancoMercantil, "389", "1234-5", "12345-6", {{"carteira", "01"}, {"codigocedente", "12345678-9"}}},
    {"Hsbc", cobHSBC, "399", "0057", "12345-8", {{"carteira", "CSB"}, {"convenio", "98765"}}},
    {"Safra", cobBancoSafra, "422", "01234", "12345678-5", {{"carteira", "1"}, {"codigocedente", "12345"}}},
    {"Sicredi", cobSicred, "748", "0100-68", "12345-6", {{"carteira", "1"}, {"codigocedente", "12345"}}},
    {"Sicoob", cobBancoob, "756", "4321-5", "12345-6", {{"carteira", "1"}, {"codigocedente", "12345"}, {"digitocodigocedente", "6"}, {Modalidade, "01"}}},
};
// clang-format on

boleto::TContaDeTeste OutraContaDaFirma(boleto::TContaDeTeste conta) {
    // Each character becomes '8' and the length stays, so "12345" turns into "88888" and an empty
    // number stays empty. `conta` is a copy, which leaves the caller's account as it was.
    for (std::string* numero : {&conta.Conta, &conta.CodigoCedente, &conta.Convenio}) std::ranges::fill(*numero, '8');
    return conta;
}

/// What the slip says about interest, fine and protest must reach the bank too.
void ExigeEncargosNaRemessa(const QString& conta) {
    // Gives the remittance text under one changed setting. The account is read after the update,
    // so that the emissor works with the change; title, payer and date are the same in each call,
    // which leaves the setting to explain a difference.
    const auto remessa = [&](const TSql& mudanca) {
        const TTransacao desfeita(TcDb->Rede);
        TcDb->Rede.Executa({"update conta set ?", mudanca});
        TEmissor emissor(TContaBancaria::Le(conta), {HojeDoTeste, {}});
        emissor.Adiciona(BoletosGravados().front(),
                         {.NomeSacado = "ACME", .CNPJCPF = "11144477735", .CEP = "01310100"});
        return emissor.Motor.TextoRemessa(1);
    };
    // Neither side is zero: a record that merely flagged that there is interest would come out
    // equal for 3 and 6, and fail here.
    EXPECT_NE(remessa("jurosmora=3"), remessa("jurosmora=6"));
    EXPECT_NE(remessa("multa=2"), remessa("multa=1"));
    // Mercantil's record has no room for the days, and BRB's none beside both interest and fine.
    if (TContaBancaria::Le(conta).Banco() == cobBancoMercantil) return;
    EXPECT_NE(remessa("multa=0,diasprotesto='10'"), remessa("multa=0,diasprotesto='15'"));
}

class CadaBanco : public TTesteDeCobranca, public testing::WithParamInterface<const TBancoDigitado*> {
protected:
    CadaBanco() : TTesteDeCobranca(TEmpresas::SoMatriz) {}

    // `digita` runs between "Incluir" and "Salvar", so it fills in a new record and leaves the
    // saving to this method.
    static void Inclui(const char* entrada, const std::function<void(TTabelasAdmin&)>& digita) {
        TTabelasAdmin editor(CatalogoTabelas().Entrada(entrada));
        Ativa(editor);
        Clica(editor, "Incluir");
        digita(editor);
        Clica(editor, "Salvar");
    }

    /// The account is named after its layout.
    void CadastraConta(const QString& cnab) {
        Inclui("EditarConta", [&](TTabelasAdmin& editor) {
            // An array keeps the cells in this typing order, where a map would sort them by
            // column.
            const std::pair<QString, QString> celulas[] = {{"clienteconta", cnab},
                                                           {"numeroconta", banco_.Conta},
                                                           {"agencia", banco_.Agencia},
                                                           {"layoutcnab", cnab}};
            for (const auto& [coluna, texto] : celulas) PreencheCelula(editor.Grid1, coluna, texto + "\n");
            // The answer to the search window has to be in place before F3 opens it. The bank it
            // picks is the "Meu Banco" that the test included beforehand.
            robo.Janela("Relação de Bancos", [](QWidget& busca) { Digita(busca, "Meu Banco\n"); });
            editor.Grid1->SelecionaColuna("nomebanco");
            Tecla(editor, Qt::Key_F3);
            // `insert` keeps a key that is already there, so a row of `Bancos` may set its own
            // value for one of the common fields below.
            std::map<QString, QString> campos = banco_.Campos;
            campos.insert({{"nomecedente", "Torvic Comércio Ltda"},
                           {"cpfcnpj", "11.222.333/0001-81"},
                           {"nossonumero", "100"},
                           {"jurosmora", "3"},
                           {"multa", "2"},
                           {"diaslimiteretorno", "30"}});
            for (const auto& [coluna, texto] : campos) {
                Preenche(ControleDe(editor, editor.Tabela.Dados[coluna].Titulo()), texto);
            }
        });
    }

    /// The digitable line of title 102, worked out by an engine that was set up by hand.
    std::string LinhaEsperada(const boleto::TContaDeTeste& conta, boleto::TLayoutRemessa layout) const {
        boleto::TMotorDeTeste motor(conta, layout);
        // Taken by the row "CaixaCodigoDe7", whose "1100456" has seven digits; a code of another
        // length keeps the version that the engine chose.
        if (conta.Banco == cobCaixaEconomica && conta.CodigoCedente.size() == 7) motor.Banco->LayoutVersaoArquivo = 7;
        boleto::TTitulo& titulo = motor.Emite("102", 150);
        titulo.DataDocumento = HojeDoTeste;
        return motor.Banco->MontaLinhaDigitavel(motor.Banco->MontaCodigoBarras(titulo));
    }

    // Issues, remits and settles three titles on the account `nome`. `doRetorno` is apart from
    // `layout` for the banks that answer in CNAB 240 but are sent CNAB 400. `nome` must be a
    // number, as it is also the expected record length.
    void Percorre(boleto::TLayoutRemessa layout, boleto::TLayoutRemessa doRetorno, const QString& nome);

    const TBancoDigitado& banco_ = *GetParam();
};

void CadaBanco::Percorre(boleto::TLayoutRemessa layout, boleto::TLayoutRemessa doRetorno, const QString& nome) {
    boleto::TContaDeTeste conta = boleto::ContaDeTeste(banco_.Banco);
    if (banco_.Varia) banco_.Varia(conta);
    // A test may come through here twice, so titles and slips of the first round go, and the
    // counter returns to 100 to number the new ones 101 to 103 again.
    Sql("delete from recpag");
    Sql("delete from fatotitulo");
    Sql("update conta set nossonumero='100'");
    // DC-1, DC-2 and DC-3 become 101, 102 and 103. The return settles the middle one, and its
    // neighbours show whether anything else was touched.
    for (const char* documento : {"DC-1", "DC-2", "DC-3"}) {
        LancaBoleto(
            {.Documento = documento, .DataVencimento = {2027, 1, 15}, .ValorPrevisto = 150, .ClienteConta = nome});
    }
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) {
            Clica(form.CkLote);
            Clica(form, "Siga");
        })
        .Nao("remessa do lote");
    // Files left by an earlier round would spoil the count of one expected below.
    QDir(PastaDeRemessas()).removeRecursively();
    BoletoEmitir({.Tabela = "recpag", .Ordem = "recno"});

    const TDocumento paginas = PaginasDosBoletos(BoletosGravados());
    SalvaPng(paginas, QString("boleto_") + banco_.Nome);
    EXPECT_TRECHO(TextoDoDocumento(paginas, 2), LinhaEsperada(conta, layout));
    const QFileInfoList remessas = QDir(PastaDeRemessas()).entryInfoList(QDir::Files);
    // An assertion that stops the test, because `first()` needs a list that isn't empty.
    ASSERT_EQ(remessas.size(), 1);
    const QStringList linhas = LeLinhas(remessas.first().filePath());
    EXPECT_EQ(linhas.last().size(), nome.toInt());
    // Title 102 must be on exactly one line, with its due date and its value in cents: 15/01/2027
    // and 150 give "150127" or "15012027", then zeros and "15000". The number may come before or
    // after these, according to the bank's record.
    EXPECT_EQ(linhas.filter(QRegularExpression("00102.*1501(20)?270+15000|1501(20)?270+15000.*102070")).size(), 1);
    EXPECT_EQ(linhas.filter("ACME COMERCIO LTDA").size(), 3);
    // Accented capitals must lose the accent and stay capitals: "É" turned into a small "e" would
    // leave "COMeRCIO".
    EXPECT_EQ(linhas.filter(QRegularExpression("COMeRCIO|SaO PAULO")), QStringList{});

    ExigeEncargosNaRemessa(nome);

    const std::string retorno = MontaRetorno(
        conta, doRetorno, {{.NossoNumero = "102", .Valor = 150, .Juros = 2, .Tarifa = 1.5_rs, .Emissao = HojeDoTeste}});
    // Same bank and layout, but with the account numbers replaced. It names title 101, which is
    // still open in the list checked further down, so the refusal must leave it unsettled.
    const std::string alheio = MontaRetorno(OutraContaDaFirma(conta), doRetorno, {{.NossoNumero = "101"}});
    EXPECT_TRECHO(RecusaDe([&] { LerRetornoBaixa(PedidoCompleto(alheio, nome)); }), "não é da conta");
    TPedidoDeRetorno pedido = PedidoCompleto(retorno, nome);
    // Without `Juros` in the request, the interest is settled within the title itself. The second
    // reading below keeps it, and then the interest becomes a title apart.
    pedido.Juros = {};
    LerRetornoBaixa(pedido);
    // 102 is settled at 152, the 150 plus 2 of interest, and the bank's fee of 1.5 enters as a
    // title of its own, of type 3. 101 and 103 stay at type 2 with neither value nor date.
    EXPECT_EQ(ColunasDosTitulos("numerodocumento,tipo,valorreal,datapagamento"),
              (QStringList{"101|2||", "102|4|152|14/01/2027", "103|2||", "102|3|1,5|15/03/2024"}));

    // DC-2 is opened again so that the same return can settle it once more. The fee of the first
    // reading is still there, hence the check by type 4, which now finds 150 and 2 on separate
    // titles.
    Sql("update recpag set tipo='2',valorreal=null,datapagamento=null where documento='DC-2'");
    LerRetornoBaixa(PedidoCompleto(retorno, nome));
    EXPECT_EQ(ColunasDosTitulos("valorreal", "tipo='4'"), (QStringList{"150", "2"}));
}

// The bank comes first, since each account looks it up by name. CNAB 400 is gone through for every
// row; what follows depends on the engine: nothing more if it can't read CNAB 240, a CNAB 240
// return for the "400" account if it reads but doesn't write it, or else a second account and a
// full round.
TEST_P(CadaBanco, AnAccountAsTypedIssuesRemitsAndSettles) {
    Inclui("EditarBanco", [&](TTabelasAdmin& editor) { Digita(editor, banco_.Codigo + QString("\nMeu Banco")); });
    CadastraConta("400");
    Percorre(boleto::c400, boleto::c400, "400");

    // Some banks send returns in a layout in which they take no remittance.
    SCOPED_TRACE("CNAB 240");
    const boleto::TMotorDeTeste motor(banco_.Banco);
    if (!motor.Banco->LeLayout(boleto::c240)) return;
    if (!motor.Banco->EscreveLayout(boleto::c240)) return Percorre(boleto::c400, boleto::c240, "400");
    CadastraConta("240");
    Percorre(boleto::c240, boleto::c240, "240");
}

// The pointers stay valid because `Bancos` has static storage, and `banco_` refers to the row
// itself.
std::vector<const TBancoDigitado*> Todos() {
    std::vector<const TBancoDigitado*> todos;
    for (const TBancoDigitado& banco : Bancos) todos.push_back(&banco);
    return todos;
}

// `Nome` becomes part of the test's name, so GoogleTest needs it unique and made of letters,
// digits or underscores. It also names the picture of the slip.
INSTANTIATE_TEST_SUITE_P(, CadaBanco, testing::ValuesIn(Todos()), [](const auto& caso) { return caso.param->Nome; });

}  // namespace
}  // namespace torvic
