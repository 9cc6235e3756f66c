#include "base/cp1252.h"

#include <gtest/gtest.h>

namespace torvic {

TEST(Cp1252, EveryByteSurvivesTheRoundTrip) {
    std::string bytes;
    for (int i = 0; i < 256; ++i) bytes += static_cast<char>(i);
    EXPECT_EQ(ParaCp1252(DeCp1252(bytes)), bytes);
    EXPECT_EQ(DeCp1252("\x80\xE7\x96"), "€ç–");
}

TEST(Cp1252, WhatItLacksTakesOneByte) {
    EXPECT_EQ(ParaCp1252("a😀Ωb"), "a??b");
    EXPECT_EQ(ParaCp1252("a\xC3", ' '), "a ");
}

}  // namespace torvic
