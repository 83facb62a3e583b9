#include "engine/assets/assets.h"
#include "tests/engine/engine_fixture.h"

namespace Pellory {
namespace {

using ShippedDataTest = EngineTest;

TEST_F(ShippedDataTest, EveryFileLoads) {
    EXPECT_THAT(Assets::CheckAll(), testing::IsEmpty());
}

} // namespace
} // namespace Pellory
