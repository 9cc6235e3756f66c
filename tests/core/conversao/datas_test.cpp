/*
 * Pins how typed dates and times are read, written and turned into durations. A blank date gives
 * the empty value, an unreadable one gives DataIlegivel, and a day past the end of its month is
 * lowered, so reading needs no error path.
 */
#include "core/conversao/datas.h"

#include <gmock/gmock.h>

namespace torvic {
namespace {

TEST(Datas, TheReaderLowersAnImpossibleDayAndNeverFails) {
    // Day 31 of February becomes 28 in 2023 and 29 in the leap year 2024, but day 32 is
    // unreadable, as is month 13.
    const std::pair<const char*, TData> casos[] = {
        {"5/3/24", {2024, 3, 5}},
        {"15/03/2024 10:30", {2024, 3, 15}},
        {"31/02/2023", {2023, 2, 28}},
        {"31/02/2024", {2024, 2, 29}},
        {"31/04/24", {2024, 4, 30}},
        {"15-03-2024", {2024, 3, 15}},
        {"", {}},
        {"  /  /    ", {}},
        {"10/13/2024", DataIlegivel},
        {"32/02/2023", DataIlegivel},
        {"amanhã", DataIlegivel},
        {"15/03/  ", DataIlegivel},
    };
    for (const auto& [texto, data] : casos) EXPECT_EQ(TextoParaData(texto), data) << texto;
    // One bad part spoils the whole: hour 25 makes the valid date unreadable too.
    EXPECT_EQ(TextoParaDataHora("10/05/2024 25:00"), (TDataHora{DataIlegivel, {12, 12}}));
    EXPECT_EQ(TextoParaHora("24:10"), THora{});
}

TEST(Datas, Texts) {
    const TDataHora momento{{2024, 3, 5}, {9, 5}};
    EXPECT_EQ(DataCurta(momento.Data), "05/03/24");
    // Day and month are padded but hour and minute are not, hence 9:5.
    EXPECT_EQ(DiaMesHora(momento), "05/03 9:5");
    EXPECT_EQ(DataPorExtenso(momento.Data), "05 de Março de 2024");
    EXPECT_EQ(NomeDiaSemana(momento.Data), "Terça");
    EXPECT_EQ(NormalizaSeparadorData("5.3.2024"), "5/3/2024");
    EXPECT_EQ(NormalizaDataHora("5/3/24 10:00:00.5"), "05/03/2024 10:00:00");
    // Midnight is moved to 00:01; another time is kept.
    EXPECT_EQ(CompletaHora("15/03/2024 00:00:00"), "15/03/2024 00:01");
    EXPECT_EQ(CompletaHora("15/03/2024 08:00"), "15/03/2024 08:00");
}

TEST(Datas, Durations) {
    // Each pair is checked in both directions. In -00:30 the sign has to survive an hour of zero.
    for (const auto& [hora, minutos] : {std::pair{"01:15", 75}, {"-01:15", -75}, {"-00:30", -30}, {"100:00", 6000}}) {
        EXPECT_EQ(HoraParaMinutos(hora), minutos);
        EXPECT_EQ(MinutosParaHora(minutos), hora);
    }
    // 86461 is 86400 + 60 + 1. The zero hours stay because a day precedes them, while 59 seconds
    // drop all the leading parts.
    EXPECT_EQ(DuracaoTexto(86461), "01d 00h 01m 01s");
    EXPECT_EQ(DuracaoTexto(59), "59s");
    EXPECT_EQ(DuracaoRelogio(90061), "01.01:01:01");
    EXPECT_EQ(DuracaoRelogio(5), "00:05");
    EXPECT_EQ(IdadeTexto({2020, 1, 1}, {2024, 3, 15}), "04a 02m 15d ");
    // The first and last months both count: November 2021 to February 2024 is 27 months apart, so
    // 28, whatever the days. A reversed range gives 0.
    EXPECT_EQ(MesesEntreDatas({2021, 11, 15}, {2024, 2, 10}), 28);
    EXPECT_EQ(MesesEntreDatas({2024, 5, 1}, {2024, 2, 1}), 0);
}

}  // namespace
}  // namespace torvic
