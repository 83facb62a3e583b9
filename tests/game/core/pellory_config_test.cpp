#include "engine/data/type_registry.h"
#include "game/boot/game_registration.h"
#include "game/core/records/pellory_config.h"
#include "tests/engine/engine_fixture.h"

namespace Pellory {
namespace {

/// Registers the game's types for every test of this program, whatever its fixture.
class GameTypes : public testing::Environment {
    void SetUp() override { RegisterGameTypes(TypeRegistry::Instance()); }
};

const testing::Environment* const gameTypes = testing::AddGlobalTestEnvironment(new GameTypes);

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
