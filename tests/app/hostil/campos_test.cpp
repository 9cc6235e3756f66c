// Every text field of every window. texto_hostil_test.cpp follows fewer of them further, to slips and bank files.

#include <dlfcn.h>
#include <mysql.h>

#include <QDirIterator>

#include "app/hostil/intruso.h"
#include "app/janelas.h"
#include "config/global/catalogo/catalogo.h"
#include "config/global/configuracao_global.h"
#include "config/global/paginas/montador.h"
#include "db/acesso/tabelas.h"
#include "platform/widgets/grade.h"
#include "reports/textos.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

/// The statements of this thread that held the text.
thread_local QStringList enviados;

class CamposHostis : public TTesteDeJanela {
protected:
    /// What windows show and print holds the text from the start.
    CamposHostis() {
        for (const QString lugar :
             {"cliente.nome", "cliente.endereco", "cliente.historico", "empresa.razaosocial", "conta.nomecedente",
              "recpag.historico", "ocorreu.observacao", "atendcli.resumoproblema", "atendcli.problema",
              "andamat.andamento", "agenda.observacao", "amigos.nome"}) {
            Sql({"update ? set ?=?", Identificador(lugar.section('.', 0, 0)), Identificador(lugar.section('.', 1)),
                 TValor(TextoDoIntruso).Bytes()});
        }
        enviados.clear();
    }

    /// Returns the tables that were written to.
    static QStringList ConfereComandos() {
        static const QRegularExpression escrita(R"(\A(?:insert into|replace into|update) `?(\w+))",
                                                QRegularExpression::CaseInsensitiveOption);
        static const QRegularExpression curinga(R"(like '[^']*ZQ[^_]*[^\\]_<)",
                                                QRegularExpression::CaseInsensitiveOption);
        QStringList tabelas;
        for (const QString& comando : std::exchange(enviados, {})) {
            if (const auto achado = escrita.match(comando); achado.hasMatch()) tabelas << achado.captured(1).toLower();
            EXPECT_FALSE(comando.contains(curinga)) << "A typed wildcard works: " << qPrintable(comando.left(300));
        }
        tabelas.removeDuplicates();
        return tabelas;
    }

    void ConfereResultado() const {
        const QStringList escritas = ConfereComandos();
        EXPECT_THAT(escritas, testing::IsSupersetOf(GetParam().Recebem.split(' ', Qt::SkipEmptyParts)));
        for (const QString& tabela : escritas) {
            if (!TabelaExiste(TcDb->Rede, tabela)) continue;  // a work table
            for (const QString& linha : TextosDasLinhas(LeSql({"select * from ?", Identificador(tabela)}))) {
                // Column by column: a cut text would run on into the next one, such as a password's cipher.
                for (const QString& valor : linha.split('|')) ConfereTexto(valor, tabela);
            }
        }
        EXPECT_THAT(LinhasDoLog("Executa Sql Rede"), testing::IsEmpty());
        for (const auto& impresso : impressoras_.Impressos) ConfereTexto(TextoDoDocumento(impresso.Documento), "paper");
        QDirIterator fugidos(QFileInfo(PastaPrograma()).path(), {"ZQ*"}, QDir::AllEntries,
                             QDirIterator::Subdirectories);
        EXPECT_FALSE(fugidos.hasNext()) << "A path was followed to " << qPrintable(fugidos.next());
    }
};

TEST_P(CamposHostis, AreStoredShownAndPrintedAsTypedOrRefused) {
    TIntruso().Explora(GetParam().Abre);
    ConfereResultado();
}

/// Only a switch brings it up, and the window that opens it checks the right.
const TJanela Complemento{
    "Complemento", [] { TFrmComplementarMemo::Ativar("recpag", "historico", UltimoRegistro("recpag")); }, {}, "recpag"};

INSTANTIATE_TEST_SUITE_P(, CamposHostis, testing::ValuesIn(Janelas), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Avulsa, CamposHostis, testing::Values(Complemento), testing::PrintToStringParamName());

/// The layout is stored only with positions, which the text is not.
void InvadeImportacao(TIntruso& intruso, TConfiguracaoGlobal& form) {
    for (const char* medida : {"PosicaoInicial", "PosicaoFinal"}) Preenche(ControleDe(form, medida), "1");
    intruso.Invade(form);
}

/// The row is stored only once the cells that refuse the text are mended.
void InvadeImpressaoExtra(TIntruso& intruso, TConfiguracaoGlobal& form) {
    TDataset& impressao = *ControleDe<TGrade>(form, "DbgTipoImpressao")->Dataset();
    Clica(form, "Incluir");
    impressao["modulo"] = "Financeiro";
    intruso.Invade(form);
    ASSERT_THAT(intruso.Mensagens.join('\n').toStdString(), testing::HasSubstr("só o nome de um arquivo"));
    impressao["nomeformulario"] = "extra";
    impressao["ativo"] = "S";
    Clica(form, "Gravar impressão");
}

/// Its pages are built as the user turns to them.
void PercorreConfiguracao() {
    for (const TNoAjuste& no : CatalogoAjustes().Nos) {
        TIntruso intruso;
        TConfiguracaoGlobal form;
        Ativa(form);
        for (const QString& pagina : no.Paginas) MontaTodasAsAbas(form.Revela(pagina));
        if (no.Paginas.contains("PgImportarTxt")) {
            InvadeImportacao(intruso, form);
        } else if (no.Paginas.contains("PgImpressaoExtra")) {
            InvadeImpressaoExtra(intruso, form);
        } else {
            intruso.Invade(form);
            const QString mensagens = intruso.Mensagens.join('\n');
            EXPECT_TRUE(mensagens.contains("Alterações Gravadas")) << qPrintable(no.Titulo + ":\n" + mensagens);
        }
    }
}

using AjustesHostis = CamposHostis;

TEST_P(AjustesHostis, AreStoredAndShownAsTypedOrRefused) {
    GetParam().Abre();
    ConfereResultado();
}

INSTANTIATE_TEST_SUITE_P(, AjustesHostis,
                         testing::Values(TJanela{
                             "TodasAsPaginas",
                             PercorreConfiguracao,
                             {},
                             "configgeral configgrla0 configquilar configferrolimbado configoficina configpet "
                             "migratxt impressaotipo"}),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic

extern "C" int mysql_send_query(MYSQL* mysql, const char* comando, unsigned long tamanho) {
    static const auto original = reinterpret_cast<decltype(mysql_send_query)*>(dlsym(RTLD_NEXT, "mysql_send_query"));
    // Blobs go in hexadecimal.
    const QString texto = QString::fromUtf8(comando, tamanho);
    if (texto.contains("ZQ", Qt::CaseInsensitive) || texto.contains("2f5a51", Qt::CaseInsensitive))
        torvic::enviados << texto;
    return original(mysql, comando, tamanho);
}
