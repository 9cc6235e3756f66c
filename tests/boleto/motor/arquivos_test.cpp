/*
 * Exercises the engine's file side: writing remittances into a directory, and reading bank returns
 * from bytes, a file or a stream. A fixture gives each test its own temporary directory and a
 * Bradesco engine. The reading tests build a sound return with MontaRetorno, overwrite a chosen
 * line and position (both counted from 1) with Alterado, and then look at the title list or at the
 * message Recusa caught. Record sizes run through the numbers: 400 or 240 characters plus CR LF,
 * hence 402 and 242.
 */
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>

#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

namespace fs = std::filesystem;

class Arquivos : public testing::Test {
protected:
    Arquivos() {
        std::string modelo = fs::temp_directory_path() / "torvic-boleto-XXXXXX";
        // mkdtemp replaces the six X's in place, so it needs the string's own writable buffer, and
        // each test gets a directory of its own.
        pasta = mkdtemp(modelo.data());
        // These two levels are named but not created, so a successful write also shows that the
        // engine makes them.
        motor.DirArqRemessa = pasta / "nova/remessa";
    }
    ~Arquivos() override { fs::remove_all(pasta); }

    // The ocorrencia goes to title 1 only; title 2 keeps the default.
    static std::string Retorno(TLayoutRemessa layout, const char* ocorrencia = "06") {
        return MontaRetorno(ContaDeTeste(cobBradesco), layout, {{.NossoNumero = "1", .Ocorrencia = ocorrencia}, {"2"}});
    }
    // Adds a title before reading, so the empty list afterwards proves that a refused return
    // neither keeps the earlier titles nor leaves half of its own.
    std::string RecusaAoLer(std::string_view bytes) {
        motor.AdicionaTitulo();
        const std::string mensagem = Recusa([&] { motor.LerRetorno(bytes, "a.ret"); });
        EXPECT_THAT(motor.ListadeBoletos, IsEmpty());
        return mensagem;
    }

    fs::path pasta;
    TMotorDeTeste motor{cobBradesco};
    // Must stay below motor: it refers to a member of it, and members are initialised in the order
    // they are declared.
    const TListadeBoletos& titulos = motor.ListadeBoletos;
};

TEST_F(Arquivos, RemittanceTakesTheFirstFreeNameOfTheDay) {
    EXPECT_EQ(Recusa([&] { motor.GravaArquivoRemessa(1); }), "Lista de Boletos está vazia");
    motor.Emite();
    // The name is cb, day, month and a two-digit sequence: 26 December, first file, gives
    // cb261201.
    EXPECT_EQ(motor.GravaArquivoRemessa(1), motor.DirArqRemessa + "/cb261201.rem");
    const std::string segundo = motor.GravaArquivoRemessa(2);
    EXPECT_THAT(segundo, testing::EndsWith("/cb261202.rem"));
    // One title makes three records: header, title and trailer.
    EXPECT_EQ(fs::file_size(segundo), 3 * 402u);
    // Uses up sequences 03 to 99, so the next call finds no free two-digit name.
    for (int i = 3; i <= 99; ++i) motor.GravaArquivoRemessa(i);
    EXPECT_THAT(Recusa([&] { motor.GravaArquivoRemessa(100); }), HasSubstr("99 arquivos"));

    // A name set by the caller skips the search for a free one and replaces the existing file:
    // with a second title it grows from three records to four.
    motor.NomeArqRemessa = "cb261202.rem";
    motor.Emite();
    EXPECT_EQ(fs::file_size(motor.GravaArquivoRemessa(2)), 4 * 402u);
    motor.NomeArqRemessa = "falta/a.rem";
    EXPECT_THAT(Recusa([&] { motor.GravaArquivoRemessa(1); }), HasSubstr("Não foi possível gravar"));
    // segundo is a file, so it cannot serve as the output directory.
    motor.DirArqRemessa = segundo;
    EXPECT_THAT(Recusa([&] { motor.GravaArquivoRemessa(1); }), HasSubstr("Diretório inválido"));
}

TEST_F(Arquivos, RefusalNamesTitleAndFieldAndWritesNothing) {
    // Amounts and percentages are quoted as the scaled integers that go into the record, two
    // decimals without a comma: a fine of 100% appears as 10000 and a discount of -1 as -100.
    const std::pair<std::function<void(TTitulo&)>, const char*> casos[] = {
        {[](TTitulo& t) { t.SetDataProtesto(t.Vencimento + 120); }, "dias de protesto (120) não cabe"},
        {[](TTitulo& t) { t.SetVencimento({}); }, "vencimento não informado"},
        {[](TTitulo& t) { t.DataDocumento = {}; }, "data do documento não informado"},
        {[](TTitulo& t) { t.PercentualMulta = 100; }, "multa (10000) não cabe"},
        {[](TTitulo& t) { t.ValorDesconto = -1; }, "desconto (-100) não pode ser negativo"},
        {[](TTitulo& t) { t.Sacado->CEP = "01310-1000"; }, "CEP do sacado"},
        {[](TTitulo& t) { t.Sacado->CNPJCPF = "12.ABC.345/01DE-3A"; }, "CNPJ/CPF do sacado"},
    };
    for (const auto& [estraga, mensagem] : casos) {
        // Starting over each round keeps one case's damage out of the next. The first title stays
        // sound, so the message has to single out DOC2.
        motor.ListadeBoletos.clear();
        motor.Emite();
        TTitulo& titulo = motor.Emite();
        titulo.NumeroDocumento = "DOC2";
        estraga(titulo);
        EXPECT_THAT(Recusa([&] { motor.GravaArquivoRemessa(1); }), HasSubstr(Junta("Título DOC2: Campo ", mensagem)));
    }
    // Not even nova/remessa exists, so the titles are checked before the disk is touched.
    EXPECT_TRUE(fs::is_empty(pasta));
}

TEST_F(Arquivos, AccentsCanBeLeftOut) {
    motor.Emite().Sacado->NomeSacado = "SÃO JOSÉ Ç Ü Ñ nº";
    motor.RemoveAcentosArqRemessa = true;
    // Record 0 is the header, so 1 is the title. Each accented letter must shrink to one character
    // to keep the columns in place; the n is upper-cased and the º leaves only blanks.
    Confere(motor.Remessa()[1], {{235, "SAO JOSE C U N N  "}});
}

TEST_F(Arquivos, ReturnIsReadFromAFileOrAStreamWithAnyLineEnd) {
    EXPECT_EQ(Recusa([&] { motor.LerArquivoRetorno(); }), "NomeArqRetorno deve ser informado.");
    motor.DirArqRetorno = pasta;
    motor.NomeArqRetorno = "a.ret";
    EXPECT_THAT(Recusa([&] { motor.LerArquivoRetorno(); }),
                HasSubstr("Arquivo não encontrado:\r\n" + (pasta / "a.ret").string()));
    // The spare line end and the 0x1A byte, the old DOS end-of-file mark, must not count as a
    // further record.
    std::ofstream(pasta / "a.ret") << Alterado(Retorno(c400), 1, 109, "00042") << "\r\n\x1A";
    motor.LerArquivoRetorno();
    EXPECT_EQ(titulos.size(), 2u);
    EXPECT_EQ(motor.NumeroArquivo, 42);
    EXPECT_EQ(motor.DataArquivo, TData(2027, 1, 14));

    std::string semCR = Retorno(c240);
    // Without CR each line is one byte shorter, so records have to be split at line ends and not
    // at fixed offsets. The layout is recognised from the content: the engine had just read a
    // CNAB400 file.
    std::erase(semCR, '\r');
    std::istringstream entrada(semCR);
    motor.LerArquivoRetorno(&entrada);
    EXPECT_EQ(motor.LayoutRemessa, c240);
    EXPECT_EQ(titulos.at(1).DataCredito, TData(2027, 1, 18));
}

TEST_F(Arquivos, ReturnThatIsNotWholeOrNotOursIsRefused) {
    const std::string r400 = Retorno(c400), r240 = Retorno(c240);
    // The spoilt header and title cases change one field each; for example, a 9 at position 19
    // turns CNPJ 11222333000181 into 91222333000181. The next three cut whole records off the end.
    // The last two shorten a single line and resume at its CR LF, which is why the second substr
    // starts 2 bytes before the following record.
    const std::pair<std::string, const char*> casos[] = {
        {"\r\n", "está vazio."},
        {r400.substr(1), "CNAB240 ou CNAB400"},
        {Alterado(r400, 1, 1, "01REMESSA"), "com layout CNAB400"},
        {Alterado(r240, 1, 143, "1"), "com layout CNAB240"},
        {Alterado(r400, 1, 77, "341"), "banco diferente do Cedente"},
        {Alterado(r400, 1, 46, "8"), "Código da Empresa do arquivo inválido"},
        {Alterado(r400, 2, 26, "4321"), "Agencia: 4321 \\ Conta: 0012345 do arquivo"},
        {Alterado(r240, 1, 19, "9"), "CNPJ\\CPF: 91222333000181 do arquivo"},
        {r400.substr(0, 402), "incompleto"},
        {r400.substr(0, 3 * 402), "incompleto"},
        {r240.substr(0, 5 * 242), "incompleto"},
        {r400.substr(0, 2 * 402 + 264) + r400.substr(3 * 402 - 2), "Linha 3 do retorno: tem 264 posições"},
        {r240.substr(0, 3 * 242 + 90) + r240.substr(4 * 242 - 2), "Linha 4 do retorno: Valor incompleto"},
    };
    for (const auto& [bytes, mensagem] : casos) EXPECT_THAT(RecusaAoLer(bytes), HasSubstr(mensagem));
    // With the payee taken from the file there is nothing to compare the bank with, but its number
    // must still be a known one.
    motor.LeCedenteRetorno = true;
    EXPECT_THAT(RecusaAoLer(Alterado(r400, 1, 77, "999")), HasSubstr("Número do Banco inválido: 999"));
}

TEST_F(Arquivos, PayeeIsTakenFromTheFileOnlyWhenAskedAndThere) {
    TContaDeTeste pessoa = ContaDeTeste(cobBradesco);
    pessoa.CNPJCPF = "111.444.777-35";
    pessoa.Nome = "João";
    const std::string daPessoa = MontaRetorno(pessoa, c240, {{"1"}});
    // An empty string from Recusa means that nothing was thrown: a payee with a CPF can read its
    // own return.
    EXPECT_EQ(Recusa([&] { TMotorDeTeste(pessoa).LerRetorno(daPessoa); }), "");

    motor.LeCedenteRetorno = true;
    // Erasing two records after the header leaves header and trailer only. Such a file is
    // accepted, and the account 0012345 and branch digit 5 must not be blanked.
    motor.LerRetorno(Retorno(c400).erase(402, 2 * 402));
    EXPECT_THAT(titulos, IsEmpty());
    EXPECT_EQ(motor.Cedente.Conta + motor.Cedente.AgenciaDigito, "00123455");
    motor.LerRetorno(daPessoa);
    EXPECT_EQ(motor.Cedente.CNPJCPF, "111.444.777-35");
    EXPECT_EQ(motor.Cedente.Nome, "João");
}

TEST_F(Arquivos, Reasons) {
    const auto motivos = [&](TLayoutRemessa layout, const char* ocorrencia, int posicao, const char* codigos) {
        motor.LerRetorno(Alterado(Retorno(layout, ocorrencia), layout == c400 ? 2 : 3, posicao, codigos));
        EXPECT_EQ(titulos.size(), 2u);
        return titulos.at(0).Informe->DescricaoMotivoRejeicaoComando;
    };
    // Blank codes count as 00 for ocorrencia 06, which has a text for it, while ocorrencia 03
    // answers Sem Motivo.
    EXPECT_THAT(motivos(c400, "06", 319, "  "), ElementsAre("00-Titulo pago com dinheiro"));
    EXPECT_THAT(motivos(c400, "03", 319, "  "), ElementsAre("Sem Motivo"));
    // Codes are read in pairs: 48, 00, A1, 08, 99. The 00 is skipped, and a pair without a text of
    // its own is still listed as Outros Motivos.
    EXPECT_THAT(motivos(c400, "03", 319, "4800A10899"),
                ElementsAre("CEP invalido", "A1 - Outros Motivos", "08-Nosso número inválido", "99 - Outros Motivos"));
    EXPECT_THAT(motivos(c400, "19", 295, "A"), ElementsAre("A - Aceito"));
    EXPECT_THAT(motivos(c240, "03", 214, "00  09"), ElementsAre("Nosso numero duplicado"));
}

TEST_F(Arquivos, OtherRecordsLeaveThePaymentAlone) {
    std::string bytes = Retorno(c240);
    bytes.insert(4 * 242, Alterado(bytes.substr(3 * 242, 242), 1, 14, "Y 06" + std::string(200, '9')));
    motor.LerRetorno(bytes);
    EXPECT_EQ(titulos.at(0).ValorRecebido, 150);
    // Record type 3 in place of title 2 is passed over, so one title remains.
    motor.LerRetorno(Alterado(Retorno(c400), 3, 1, "3"));
    EXPECT_EQ(titulos.size(), 1u);
}

}  // namespace
}  // namespace torvic::boleto
