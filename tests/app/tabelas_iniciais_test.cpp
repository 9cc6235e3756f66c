/*
 * Plants table files in the program folder and checks what the first start makes of them: a good
 * copy of a missing table is taken in, a damaged one is reported, and a table that exists keeps
 * its rows.
 */
#include "app/programa_de_teste.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

using TabelasIniciais = TTesteDoPrograma;

TEST_F(TabelasIniciais, OnlySoundFilesOfAMissingTableAreTakenIn) {
    const QStringList extensoes{".frm", ".MYD", ".MYI"};
    GravaSql("drop table if exists biblia,dicas");
    GravaSql("create table biblia (recno int auto_increment primary key, descricao blob) engine=MyISAM");
    GravaSql("insert into biblia (descricao) values ('Bom dia')");
    // Writes the table out and closes it, so that the copied files are complete.
    GravaSql("flush tables biblia");
    const QString origem = ValorSql("select concat(@@datadir, database(), '/biblia')").Texto();
    for (const QString& extensao : extensoes) {
        CopiaArquivo(origem + extensao, PastaPrograma() + "/biblia" + extensao);
        for (const char* tabela : {"pais", "dicas"}) GravaArquivo(CaminhoPrograma(tabela + extensao), "lixo");
    }
    GravaSql("drop table biblia");

    TRobo robo;
    robo.Ok("Não foi possível copiar a tabela dicas").Ok("primeiro acesso");
    Abre();
    EXPECT_EQ(ValorSql("select descricao from biblia").Texto(), "Bom dia");
    // The files taken in are gone, and the junk ones stay.
    EXPECT_EQ(QDir(PastaPrograma()).entryList({"*.MYD"}), QStringList({"dicas.myd", "pais.myd"}));
    EXPECT_EQ(ValorSql("select count(*) from pais").Inteiro(), 3);
}

}  // namespace
}  // namespace torvic
