/*
 * Pins how typed dates, times and numbers become SQL values, with a table that pairs a routine and
 * its input with the expected literal.
 */
#include "core/conversao/literais_sql.h"

#include <gmock/gmock.h>

namespace torvic {
namespace {

// Blank and unreadable differ: an empty mask or 00/00/0000 gives null, month 13 gives
// '0001-01-01'. A blank time beside a good date becomes midnight.
TEST(LiteraisSql, TypedTextBecomesAValueOrNull) {
    const struct {
        TSql (*Rotina)(const QString&);
        const char* Texto;
        const char* Esperado;
    } casos[] = {
        {DataSql, "5/3/2024", "'2024-03-05'"},
        {DataSql, "31/02/2023", "'2023-02-28'"},
        {DataSql, "10/13/2024", "'0001-01-01'"},
        {DataSql, "00/00/0000", "null"},
        {DataSql, "  /  /    ", "null"},
        {DataHoraSql, "05/03/2024 14:07", "'2024-03-05 14:07:00'"},
        {DataHoraSql, "31/02/24 10:00:00", "'2024-02-29 10:00:00'"},
        {DataHoraSql, "15/03/2024   :  ", "'2024-03-15 00:00:00'"},
        {DataHoraSql, "  /  /       :  ", "null"},
        {HoraSql, "9:05:30", "'09:05'"},
        {HoraSql, "  :  ", "null"},
    };
    for (const auto& caso : casos) EXPECT_EQ(caso.Rotina(caso.Texto).Texto(), caso.Esperado) << caso.Texto;
    // As a double, 0.1 + 0.2 is slightly more than 0.3, so equality shows that the parameter is
    // rounded first.
    EXPECT_EQ(RealParaTextoSql(0.1 + 0.2), TSql("?", 0.3));
}

}  // namespace
}  // namespace torvic
