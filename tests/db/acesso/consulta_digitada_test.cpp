/*
 * Runs queries as a user would type them and compares the rows, joined as text, with what is
 * expected. Ordinary reading of the firm's tables must work with the secret columns left out,
 * while naming such a column, touching files or system tables, or changing data must be refused.
 */
#include "db/acesso/consulta_digitada.h"

#include "support/banco.h"
#include "support/consultas.h"

namespace torvic {
namespace {

class ConsultaDigitada : public TTesteComBanco {};

TEST_F(ConsultaDigitada, ReadsTheFirmsTablesWithoutTheirSecrets) {
    TcDb->Rede.Executa("create table vendedor (recno int, nome varchar(9), senha varchar(9), algoritimo varchar(9))");
    TcDb->Rede.Executa("insert into vendedor values (1,'ANA','h4sh','f0rm')");
    TcDb->Rede.Executa("create table conta (recno int, nome varchar(9))");
    TcDb->Rede.Executa("insert into conta values (7,'CAIXA')");
    const QString banco = TcDb->Rede.Parametros.Banco;
    // The star in a union shows that the hidden columns are really gone: vendedor has four, yet it
    // matches a select of two and fails against one of four.
    const std::pair<QString, QString> casos[] = {
        {"select * from vendedor", "1|ANA"},
        {" SELECT * from `" + banco + "`.VENDEDOR v join conta c on c.recno>v.recno", "1|ANA|7|CAIXA"},
        {"select 1,2 union all select * from vendedor", "1|2 1|ANA"},
        {"select * from conta", "7|CAIXA"},
        {"select senha from vendedor", "recusada"},
        {"select * from vendedor where algoritimo like 'f%'", "recusada"},
        {"select 1,2,3,4 union all select * from vendedor", "recusada"},
        {"select * from conta into outfile 'torvic.txt'", "recusada"},
        {"select 1e0into @a", "recusada"},
        {"select load_file('/etc/hostname')", "recusada"},
        {"select * from information_schema.processlist", "recusada"},
        {"select * from mysql.user", "recusada"},
        {"delete from conta", "recusada"},
    };
    for (const auto& [consulta, esperado] : casos) {
        // Stays "recusada" unless the reading succeeds.
        QString lido = "recusada";
        try {
            lido = TextosDasLinhas(LeConsultaDigitada(consulta)).join(' ');
        } catch (const TErro&) {
        }
        EXPECT_EQ(lido, esperado) << consulta.toStdString();
    }
    // The restriction must not linger on the connection, where the program itself still reads
    // senha.
    EXPECT_EQ(TcDb->Rede.Valor("select senha from vendedor").Texto(), "h4sh");
}

}  // namespace
}  // namespace torvic
