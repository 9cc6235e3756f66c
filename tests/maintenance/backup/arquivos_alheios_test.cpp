/*
 * Hands RestauraTabelas archives that unzip well but hold another table's files, or the right ones
 * with one byte changed. The first test makes a table `outra`, packs it with FazBackup and renames
 * its files; the second forges copies of one good archive of `recpag`. Both pass through Restaura,
 * which compares the table before and after a refusal and notices a server that fell meanwhile.
 */
#include <QRandomGenerator>

#include "apoio.h"
#include "support/esquema.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Archives that are sound as zip files, restored over the real `recpag`.
class ArquivosAlheios : public TTesteComEsquema {
protected:
    // Row n has a historico of n characters, so the rows differ in length. The byte test counts on
    // finding all 40 again.
    ArquivosAlheios() {
        TcDb->Local.Executa(
            "insert into recpag (id_recpag, tipo, documento, cliente, historico, datavencimento, valorprevisto) "
            "select seq, '2', seq, md5(seq), repeat('x', seq), curdate(), seq from seq_1_to_40");
    }

    /// The reason for the refusal, which must have changed nothing; empty when the archive was taken.
    QString Restaura(const QString& zip) {
        // The checksum stands for the rows and the create statement for the structure, as a change
        // in one need not show in the other.
        const auto estado = [] {
            return TcDb->Local.Consulta("checksum table recpag")[0][1].Texto() +
                   TcDb->Local.Consulta("show create table recpag")[0][1].Texto();
        };
        const QString antes = estado();
        // A connection made anew has another id, so an equal one shows that the same session
        // outlived the restore.
        const QStringList sessao = Valores("select connection_id()");
        const auto recusadas = RestauraTabelas({{"recpag", {zip}}}, [](auto&&...) {});
        EXPECT_EQ(Valores("select connection_id()"), sessao) << "the server died";
        if (recusadas.empty()) return {};
        EXPECT_EQ(estado(), antes);
        return recusadas[0].Motivo;
    }

    /// The archive of `tabela`, its files named as those of `recpag`.
    QString ComoRecpag(const QString& tabela) {
        EXPECT_THAT(FazBackup({.Tabelas = {tabela}, .Destino = pasta.path()}), IsEmpty());
        const QString zip = pasta.filePath(tabela + ".zip");
        ReescreveZip(zip, [&](TArquivos& arquivos) {
            for (const char* extensao : {".frm", ".myi", ".myd"})
                arquivos.insert(QString("recpag") + extensao, arquivos.take(tabela + extensao));
        });
        return zip;
    }

    const QTemporaryDir pasta;
};

TEST_F(ArquivosAlheios, OnlyTheTableOfThatNameIsTakenThoughItMayBeOlder) {
    const std::pair<TSql, const char*> casos[] = {
        {"like banco", "os campos não são os da tabela recpag"},
        {"(documento varchar(20), valorreal double)", "chave recno"},
        {"(recno int, documento varchar(20) primary key)", "chave recno"},
        {"(recno int primary key, valorprevisto double, valorreal double as (valorprevisto / 2))", "calculados"},
        {"(recno int primary key, valorreal double check (valorreal < 100))", "restrições"},
        {"(recno int primary key, valorreal double, constraint teto check (valorreal < recno))", "restrições"},
    };
    for (const auto& [definicao, motivo] : casos) {
        TcDb->Local.Executa({"create or replace table outra ?", definicao});
        EXPECT_THAT(Restaura(ComoRecpag("outra")).toStdString(), HasSubstr(motivo)) << definicao;
    }
    // Fewer fields than `recpag` has are no obstacle, and the one row replaces the forty.
    TcDb->Local.Executa(
        "create or replace table outra (recno int auto_increment primary key) select 'A' documento, 1 tipo, 2 antigo");
    EXPECT_EQ(Restaura(ComoRecpag("outra")), "");
    EXPECT_THAT(Valores("select documento from recpag"), ElementsAre("A"));
}

/// scripts/faults.sh asks for many more, at random.
TEST_F(ArquivosAlheios, OneWrongByteNeverReachesTheServer) {
    // Without the variable the value is 0 and the seed 1, so an ordinary run tries the same bytes
    // again.
    const int pedidos = qEnvironmentVariableIntValue("TORVIC_ARQUIVOS");
    QRandomGenerator sorte(pedidos > 0 ? QRandomGenerator::global()->generate() : 1);
    const QString bom = ComoRecpag("recpag");
    const auto tenta = [&](const QString& arquivo, quint32 lugar, int valor) {
        const QString zip = pasta.filePath("ruim.zip");
        CopiaArquivo(bom, zip);
        // The place is reduced to the file's size here, through the reference, so `caso` must be
        // built afterwards to name the byte that was set.
        ReescreveZip(zip, [&](TArquivos& a) { a[arquivo][lugar %= a[arquivo].size()] = static_cast<char>(valor); });
        const std::string caso = QString("%1, byte %2 set to %3").arg(arquivo).arg(lugar).arg(valor).toStdString();
        SCOPED_TRACE(caso);
        const QString motivo = Restaura(zip);
        if (pedidos > 0)
            std::cout << caso << ' ' << qUtf8Printable(motivo) << (motivo.isEmpty() ? ": accepted" : ": refused")
                      << std::endl;
        // An accepted archive is no failure, since the random value may equal the byte it
        // replaces.
        EXPECT_THAT(Valores("select count(*) from recpag"), ElementsAre("40"));
    };
    tenta("recpag.myi", 21, 202);
    tenta("recpag.myi", 420, 255);
    // Two in five go to the header of the index file, where a byte does most harm.
    for (int vez = 0; vez < std::max(pedidos, 8) && !HasFailure(); ++vez) {
        const char* const arquivos[] = {"recpag.myi", "recpag.frm", "recpag.myi", "recpag.myd", "recpag.myi"};
        // The remainders 0 and 4 give 0 here, hence a place below 1024 in recpag.myi; remainder 2
        // takes that file too, but at any place.
        const quint32 lugar = vez % 5 % 4 == 0 ? sorte.bounded(1024U) : sorte.generate();
        tenta(arquivos[vez % 5], lugar, sorte.bounded(256));
    }
}

}  // namespace
}  // namespace torvic
