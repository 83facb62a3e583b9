/*
 * Replaces the configuration singleton with an empty one, then clears the singletons and checks
 * that the next access gives the shipped asset again, not a copy of it.
 */
#include "game/core/records/pellory_config.h"
#include "tests/engine/engine_fixture.h"

namespace Pellory {
namespace {

using PelloryConfigTest = EngineTest;

TEST_F(PelloryConfigTest, IsTheShippedOneAgainAfterARestart) {
    PelloryConfig::SetInstance(New<PelloryConfig>());
    EXPECT_EQ(PelloryConfig::Instance().techTreeDataModelVersion, 0);
    SingletonUtility::ClearSingletonInstances();
    EXPECT_GT(PelloryConfig::Instance().techTreeDataModelVersion, 0);
    EXPECT_EQ(Assets::Get<PelloryConfig>(PelloryConfig::CONFIG_ASSET_PATH), &PelloryConfig::Instance());
}

} // namespace
} // namespace Pellory
