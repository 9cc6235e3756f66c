#include "app/janelas.h"
#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "support/curioso.h"

namespace torvic {
namespace {

/// ANA is no supervisor, and has every right to see and no other.
class SoVer : public TTesteDeJanela {
protected:
    SoVer() {
        QStringList deVer;
        for (const TDefinicao& direito : SenhaBase().Todas()) {
            if (direito.Rotulo().split(' ').contains("Ver")) deVer << direito.Nome;
        }
        Sql({"update vensenblob set status=if(nome in (?),'T','F')", deVer});
        Sql("update vendedor set tipousuario=if(apelido='ANA','USUARIO','SUPERVISOR')");
        Variaveis.TipoUsuarioAtivo = "USUARIO";
        CarregaDireitos(IdDeAna);
    }

    /// The tables whose rows changed since the last call, but for the log, the slips printed, the sessions, the marks
    /// and what is everybody's.
    QStringList Mudadas() {
        const QString escritas = Escritas(TcDb->Rede) + Escritas(TcDb->Local);
        if (std::exchange(escritas_, escritas) == escritas) return {};
        static const QRegularExpression livres(R"(\A(lg\d{6}|usuario|fatotitulo)\z)");
        QStringList tabelas = ListaTabelas(TcDb->Rede);
        tabelas.removeIf([](const QString& tabela) {
            return tabela.contains(livres) || GetParam().DeTodos.split(' ').contains(tabela);
        });
        QStringList mudadas;
        for (const TLinha& linha : TcDb->Rede.Consulta({"checksum table ?", Identificadores(tabelas)})) {
            const QString tabela = linha[0].Texto().section('.', 1);
            const qint64 soma = tabela == "recpag" ? SomaDosTitulos() : linha[1].Inteiro();
            if (std::exchange(somas_[tabela], soma) != soma) mudadas << tabela;
        }
        return mudadas;
    }

private:
    /// A mark is kept in the title itself.
    static qint64 SomaDosTitulos() {
        const QStringList colunas = TcDb->Rede.Consulta("show columns from recpag where field<>'anexado'").Textos();
        return TcDb->Rede.Valor({"select sum(crc32(concat_ws('|',?))) from recpag", Identificadores(colunas)})
            .Inteiro();
    }

    /// Far cheaper to ask than the checksums.
    static QString Escritas(TConexao& conexao) {
        return conexao
            .Valor(
                "select sum(variable_value) from information_schema.session_status "
                "where variable_name in ('HANDLER_WRITE','HANDLER_UPDATE','HANDLER_DELETE','COM_TRUNCATE')")
            .Texto();
    }

    QString escritas_;
    /// That of an empty table is 0.
    QHash<QString, qint64> somas_;
};

TEST_P(SoVer, NoCommandChangesATable) {
    Mudadas();
    if (GetParam().Fechada) {
        robo.Ok("não tem direito");
        Protege(GetParam().Abre);
        EXPECT_THAT(Mudadas(), testing::IsEmpty());
        return;
    }
    TCurioso([&](const QString& tentativa) {
        for (const QString& tabela : Mudadas()) ADD_FAILURE() << qPrintable(tabela + " changed after " + tentativa);
    }).Explora(GetParam().Abre);
}

/// Each type of title has rights of its own.
const TJanela OutrasContas[] = {
    {"Recebido", Contas(TTipoTitulo::Recebido)},
    {"Pagar", Contas(TTipoTitulo::Pagar)},
    {"Perdido", Contas(TTipoTitulo::Perdido)},
    {"NaoPagar", Contas(TTipoTitulo::NaoPagar)},
    {"ComissaoPaga", Contas(TTipoTitulo::ComissaoPaga)},
    {"SegundaVia", Contas(TTipoTitulo::Receber), {"update recpag set numerodocumento=recno"}},
};

INSTANTIATE_TEST_SUITE_P(Contas, SoVer, testing::ValuesIn(OutrasContas), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(, SoVer, testing::ValuesIn(Janelas), testing::PrintToStringParamName());

TEST(JanelasDoMenu, EachHasARowOrWritesNothingOfTheFirms) {
    // Backup, Indexa and Máquina are everybody's. The restore, the network and the console are tested with the
    // release or the right that each takes, and "Direitos" is the staff registry.
    const QStringList dispensados{"Backup",       "Indexa",         "Máquina", "Restaurar", "Rede",
                                  "Comandos Sql", "Direitos",       "Rumbell", "Autoria",   "Calculadora",
                                  "Informações",  "Trocar usuário", "Ajuda"};
    for (const TItemMenu& item : ItensDosMenus()) {
        if (!item.Acao || item.Falta) continue;  // it lies outside the program
        EXPECT_THAT(RotulosComJanela + dispensados, testing::Contains(item.Rotulo));
    }
}

}  // namespace
}  // namespace torvic
