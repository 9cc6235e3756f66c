// A long trial on a real display, which scripts/mouse.sh runs: focus, activation and double clicks are those of a
// window manager, which the offscreen tests do not have.

#include "app/descuido/mao.h"
#include "app/janelas.h"

namespace torvic {
namespace {

class Descuido : public TTesteDeJanela {};

TEST_P(Descuido, ChangesNoTitleThatWasNotUnderThePointer) {
    DefineInterruptor("confirmaexclusao");
    TMao(qEnvironmentVariableIntValue("TORVIC_SEMENTES"))
        .Passeia(GetParam().Abre, std::max(300, qEnvironmentVariableIntValue("TORVIC_PASSOS")));
}

INSTANTIATE_TEST_SUITE_P(, Descuido, testing::ValuesIn(Janelas), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
