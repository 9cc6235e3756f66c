/*
 * Lets GoogleMock take its flags from the arguments, then runs the tests while the environment
 * lives.
 */
#include <gmock/gmock.h>

#include "support/ambiente.h"

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    torvic::TAmbienteDeTeste ambiente(argc, argv);
    return RUN_ALL_TESTS();
}
