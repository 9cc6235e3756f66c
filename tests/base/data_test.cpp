#include "base/data.h"

#include <gtest/gtest.h>

namespace torvic {

TEST(Data, ReadsOnlyDaysThatExist) {
    EXPECT_EQ(TData::DeBrasileiro("29/2/24"), TData(2024, 2, 29));
    EXPECT_EQ(TData::DeIso("2024-03-15 10:00:00").Brasileiro(), "15/03/2024");
    for (const char* texto :
         {"", "29/02/2023", "1/13/2024", "15/03", "15/03/2", "15/03/202", "  /  /    ", "1/1/2024/1"}) {
        EXPECT_TRUE(TData::DeBrasileiro(texto).Vazia()) << texto;
    }
    EXPECT_TRUE(TData::DeIso("0000-00-00").Vazia());
}

TEST(Data, CountsDaysAndMonths) {
    EXPECT_EQ(TData(1900, 1, 1).Serial(), 2);
    EXPECT_EQ(TData(2026, 12, 26).DiaDaSemana(), 7);
    EXPECT_EQ(TData(2024, 1, 31).MaisMeses(1), TData(2024, 2, 29));
    EXPECT_EQ(TData(2024, 1, 31).MaisMeses(-2), TData(2023, 11, 30));
    EXPECT_EQ(TData(2024, 10, 31).MaisMeses(4), TData(2025, 2, 28));
}

TEST(Data, TimesCrossMidnightAndMayBeNegative) {
    EXPECT_EQ(TDataHora::DeBrasileiro("01/03/2024 00:00").MaisSegundos(-1).Iso(), "2024-02-29 23:59:59");
    EXPECT_TRUE(TDataHora::DeBrasileiro("01/03/2024 24:00").Vazia());
    EXPECT_EQ(THora::DeTexto("-1:15")->Texto(), "-01:15:00");
    EXPECT_FALSE(THora::DeTexto("10:60"));
}

}  // namespace torvic
