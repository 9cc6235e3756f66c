/*
 * Checks that text gathered between opening and closing a document reaches the queue as a single
 * job, and that nothing is sent for an aborted one.
 */
#include <gmock/gmock.h>

#include "support/impressao/fila_impressao.h"

namespace torvic {
namespace {

TEST(RawPrinter, SendsOneJobOnlyWhenTheDocumentIsClosed) {
    const auto fila = std::make_shared<TFilaDeTeste>();
    TRAWPrinter impressora;
    impressora.Fila = fila;
    EXPECT_FALSE(impressora.WriteLine("fechada"));
    EXPECT_TRUE(impressora.CloseDocument());

    ASSERT_TRUE(impressora.OpenDocument());
    impressora.WriteLine("abortada");
    impressora.AbortDocument();

    ASSERT_TRUE(impressora.OpenDocument());
    EXPECT_TRUE(impressora.WriteLine("ação"));
    // Opening again while open keeps what was already written.
    EXPECT_TRUE(impressora.OpenDocument());
    EXPECT_TRUE(impressora.Write(""));
    // A refused job is not lost: the next close sends it.
    fila->Recusa = true;
    EXPECT_FALSE(impressora.CloseDocument());
    fila->Recusa = false;
    EXPECT_TRUE(impressora.CloseDocument());
    EXPECT_THAT(fila->Trabalhos, testing::ElementsAre("a\xe7\xe3o\n\r"));

    impressora.PrinterName = "Outra";
    EXPECT_FALSE(impressora.OpenDocument());
}

}  // namespace
}  // namespace torvic
