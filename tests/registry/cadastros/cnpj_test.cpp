/*
 * Runs the CNPJ lookup against a small HTTP server on loopback, so no outside service is needed.
 * Each test gives the server its answers in order, writes its address into the services file, and
 * then drives the client form or the lookup window through the robot. The robot's replies are set
 * before the action that opens the windows. The answers are used up one per connection, so the
 * order of lookups in a test must match the order of its list.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QSettings>

#include <thread>

#include "apoio.h"
#include "common/servicos/servicos.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/cnpj/consulta_cnpj.h"

namespace torvic {
namespace {

/// Answers the requests on loopback, in turn, with those statuses and bodies. An empty status answers nothing.
class TServicoWeb {
public:
    // The port is left at zero, so the system picks a free one, and getsockname then reads it back
    // for the address. Listening starts before the thread does, so a client that connects early
    // waits in the queue instead of being refused.
    explicit TServicoWeb(std::vector<std::pair<QByteArray, QByteArray>> respostas) {
        sockaddr_in endereco{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t tamanho = sizeof endereco;
        EXPECT_EQ(bind(escuta_, reinterpret_cast<sockaddr*>(&endereco), tamanho), 0);
        listen(escuta_, 1);
        getsockname(escuta_, reinterpret_cast<sockaddr*>(&endereco), &tamanho);
        Endereco = QString("http://127.0.0.1:%1/firma/{cnpj}").arg(ntohs(endereco.sin_port));
        atendente_ = std::jthread([this, respostas] {
            for (const auto& [situacao, corpo] : respostas) Atende(situacao, corpo);
        });
    }

    // The shutdown wakes an accept that is still waiting when a test made fewer requests than it
    // has answers; the calls on the failed descriptor then fail as well and the loop runs out. The
    // socket is closed only after the join, so the thread never works on a descriptor number that
    // was given to something else.
    ~TServicoWeb() {
        shutdown(escuta_, SHUT_RDWR);
        atendente_.join();
        close(escuta_);
    }

    // Keeps {cnpj} as a placeholder for the code under test to fill in; only the port is put in
    // here.
    QString Endereco;

private:
    // Serves one connection. The request must carry one of the two expected numbers as bare
    // digits, otherwise the status becomes 400, so a wrongly built address shows up as a failed
    // lookup.
    void Atende(const QByteArray& situacao, const QByteArray& corpo) const {
        const int cliente = accept(escuta_, nullptr, nullptr);
        char pedido[4096] = {};
        // One byte is left out so that the text always ends in a zero, which QByteArray needs to
        // find its length.
        recv(cliente, pedido, sizeof pedido - 1, 0);
        const bool certo = QByteArray(pedido).startsWith("GET /firma/11222333000181 ") ||
                           QByteArray(pedido).startsWith("GET /firma/11444777000161 ");
        // No length header is sent: under HTTP/1.0 the body ends where the connection closes.
        const QByteArray resposta = "HTTP/1.0 " + (certo ? situacao : "400") + "\r\n\r\n" + corpo;
        // With an empty status this waits until the client sends more or hangs up, which leaves
        // the client to run into its own time limit.
        situacao.isEmpty() ? recv(cliente, pedido, 1, 0)
                           : send(cliente, resposta.data(), resposta.size(), MSG_NOSIGNAL);
        close(cliente);
    }

    // Declared before the thread, and so created before the constructor's body binds it.
    const int escuta_ = socket(AF_INET, SOCK_STREAM, 0);
    std::jthread atendente_;
};

// Holds the awkward cases on purpose: markup, a line break and a symbol in the name, numbers
// instead of texts, a postal code without its leading zero, a district longer than its column, a
// nested city and a null telephone.
const QByteArray Firma = R"({"razao_social": "Sol <b>Comércio</b>\n☃Ltda", "nome_fantasia": "Sol Nascente",
    "situacao": "Ativa", "logradouro": "Rua Chile", "numero": 12, "bairro": "Conjunto Habitacional Nossa Senhora da Luz",
    "sede": {"cidade": "Salvador"}, "uf": "BA", "cep": 4002000, "telefone": null, "email": "Sol@Exemplo.com"})";

class Cnpj : public TTesteComUsuario {
protected:
    Cnpj() {
        Sql("delete from cliente");
        Sql("insert into cliente (fantasia,nome,empresa,cgc,endereco,referencia,fonecomercial) values "
            "('SOL','SOL','MATRIZ','11.222.333/0001-81','RUA VELHA','FUNDOS','3333-1234')");
    }
    // The next test must start without a configured service.
    ~Cnpj() override { QFile::remove(CaminhoPrograma(ArquivoServicos)); }

    static void Configura(const QString& endereco) {
        Servico("cnpj/endereco");  // writes the file
        QSettings ini(CaminhoPrograma(ArquivoServicos), QSettings::IniFormat);
        ini.setValue("cnpj/endereco", endereco);
        // The dot leads into the nested object: "sede.cidade" finds "Salvador" in the answer
        // above.
        ini.setValue("cnpj/cidade", "sede.cidade");
    }

    TRobo robo;
};

TEST_F(Cnpj, TheAnswerFillsTheRowAndIsNotStoredUntilSaved) {
    {
        TAberto<TCadastroCliente> semServico;
        EXPECT_FALSE(BotaoDe(semServico, "Consultar")->isEnabled());
    }
    const TServicoWeb servico({{"200", Firma}, {"200", Firma}});
    Configura(servico.Endereco);
    const TSql gravado =
        "select fantasia,nome,endereco,numero,referencia,bairro,cidade,cep,fonecomercial,email from cliente";
    TAberto<TCadastroCliente> form;
    // The second round works on the row that the first one saved. "Não" keeps the old street and
    // leaves number, district, city and postal code empty too, so that no mixed address arises;
    // only the empty e-mail is filled. "Sim" takes the whole address and empties the complement,
    // since FUNDOS belonged to the old street. The trade name and the telephone stay in both
    // rounds. The district is cut to 30 characters and 4002000 becomes 04002-000.
    for (const auto& [resposta, esperado] :
         {std::pair{"Não", "SOL|SOL|RUA VELHA||FUNDOS||||3333-1234|sol@exemplo.com"},
          {"Sim",
           "SOL|SOL <B>COMÉRCIO</B> LTDA|RUA CHILE|12||CONJUNTO HABITACIONAL NOSSA SE|SALVADOR|04002-000|"
           "3333-1234|sol@exemplo.com"}}) {
        const QString antes = Linhas(gravado);
        robo.Janela<TConsultaCnpj>([](TConsultaCnpj& consulta) {
            EXPECT_FALSE(BotaoDe(consulta, "Receita Federal")->isEnabled());
            Tecla(consulta, Qt::Key_Return);
            EXPECT_EQ(TextoDoControle(ControleDe(consulta, "Situação")), "Ativa");
            SalvaPng(consulta, "cnpj");
            Clica(consulta, "Usar");
        });
        robo.Responde("preenchido em Razão Social, Endereço, Complemento ?", resposta);
        Foco(ControleDe(form, "cgc"));
        Tecla(form, Qt::Key_F3);
        // The answer is so far only in the form; the table changes with "Gravar".
        EXPECT_EQ(Linhas(gravado), antes);
        Clica(form, "Gravar");
        EXPECT_EQ(Linhas(gravado), esperado);
    }
}

TEST_F(Cnpj, WhatItToldOfTheWrongFirmDoesNotStayWithTheRightOne) {
    const TServicoWeb servico(
        {{"200", Firma}, {"200", R"({"razao_social": "Lua Ltda", "logradouro": "Rua Nova", "telefone": "4444"})"}});
    Configura(servico.Endereco);
    TAberto<TCadastroCliente> form;
    Clica(form, "Incluir");
    // The second answer has no trade name, number or e-mail, so those of the first must be emptied
    // rather than left beside the new name. The nickname was typed by hand and stays.
    for (const char* cnpj : {"11222333000181", "11444777000161"}) {
        Preenche(ControleDe(form, "cgc"), cnpj);
        robo.Janela<TConsultaCnpj>([](TConsultaCnpj& consulta) {
            Tecla(consulta, Qt::Key_Return);
            Clica(consulta, "Usar");
        });
        Tecla(form, Qt::Key_F3);
        PreencheCampos(form, {{"apelido", "Rui"}});
    }
    QStringList textos;
    for (const char* campo : {"cgc", "nome", "fantasia", "endereco", "numero", "fonecomercial", "email", "apelido"})
        textos << TextoDoControle(ControleDe(form, campo));
    EXPECT_EQ(textos.join('|'), "11.444.777/0001-61|LUA LTDA||RUA NOVA||4444||RUI");
}

TEST_F(Cnpj, AFailedLookupGivesOneMessageAndNothingToUse) {
    // The first answer is good, so that each failure after it must also take away what could
    // already be used. The object in place of the name counts as a missing name, and the spaces
    // before the big answer are valid JSON, so only its size of over 2 MiB can be the reason for
    // refusing it.
    const TServicoWeb servico({{"200", Firma},
                               {"404", Firma},
                               {"200", "<html>"},
                               {"200", R"({"razao_social": {}})"},
                               {"200", QByteArray(2 << 20, ' ') + Firma},
                               {}});
    Configura(servico.Endereco);
    TDataset ficha;
    ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente"});
    TDadosCnpj usados;
    TConsultaCnpj consulta(ficha, usados);
    Clica(consulta, "Consultar");
    for (const char* motivo : {"código 404", "não traz a razão social", "não traz a razão social", "grande demais"}) {
        robo.Ok(motivo);
        Clica(consulta, "Consultar");
        EXPECT_FALSE(BotaoDe(consulta, "Usar")->isEnabled());
    }
    // The last digit is wrong (2 instead of 1), so the number fails its check digits.
    robo.Ok("CNPJ [11222333000182] inválido");
    Preenche(ControleDe(consulta, "CNPJ"), "11222333000182\n");
    // Meets the silent last entry of the list, so only the time limit can end the call.
    EXPECT_THAT([] { ConsultaCnpj("11222333000181", 1); },
                testing::ThrowsMessage<TErro>(testing::HasSubstr("a tempo")));
}

}  // namespace
}  // namespace torvic
