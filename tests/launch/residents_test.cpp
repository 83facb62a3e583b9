/*
 * The test follows two heroes through the home: they walk about, one moves out, and the other
 * moves to a room on another floor. Changes are made on the server, and the test waits until the
 * scene or the stores show them before it goes on. Selecting a furniture slot must then log an
 * error for the homeless hero, but lead the camera to the housed one.
 */
#include "engine/scene/scene_manager.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/home/scene/agents/home_agent_manager.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "tests/launch/launch_fixture.h"
#include "ui/utility/fixed_axis_path_mover.h"

namespace Pellory {
namespace {

using ResidentsLaunch = LaunchTest;

TEST_F(ResidentsLaunch, HeroesWalkAboutUntilOneMovesOutAndASlotLeadsToTheOthersFloor) {
    // Fixes the random numbers, so that the walks are the same in every run.
    const ScopedRandom random(3);
    StartNewGame();
    const auto& agents = SceneManager::FindComponent<HomeAgentManager>()->Agents();
    EXPECT_THAT(agents.Keys(), testing::ElementsAre(1, 2));
    EXPECT_TRUE(agents.At(1)->Agent().GetComponent<FixedAxisPathMover>()) << "they never tilt";
    // Reads the position anew at each call, which lets the wait below compare it with the start.
    const auto place = [&] { return agents.At(1)->Agent().Node().Position(); };
    const Vector3 start = place();
    Await([&] { return Vector3::Distance(place(), start) > 1; });
    player.SaveScreenshot("residents");

    server.ChangePlayer(R"({"user_heroes": {"2": {"post_id": null}}})");
    Await([&] { return !agents.Contains(2); });

    UIEquipmentService::SelectEquipmentSlot(EntityType::Hero, 2, "furniture_west");
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("is not in post")))
        << "he has no room any more";
    server.ChangePlayer(R"({"user_heroes": {"1": {"post_id": 15}}, "user_lands": {
        "13": {"land_id": 13, "state": 601, "building_id": 13, "building_level": 1},
        "14": {"land_id": 14, "state": 601, "building_id": 14, "building_level": 1},
        "15": {"land_id": 15, "state": 601, "building_id": 14, "building_level": 1}}})");
    // The slot leads to the hero's current post, so the move must have arrived first. The floor is
    // still 0 here, which shows that the later change to 2 comes from selecting the slot.
    Await([] { return HeroStoreUtils::GetHeroTypeInPost(15) == 1; });
    EXPECT_EQ(HomeSceneLayerManager::Instance().CurrentLayer(), 0);

    UIEquipmentService::SelectEquipmentSlot(EntityType::Hero, 1, "furniture_west");
    Await([] { return HomeSceneReferences::Instance().homeCamera->IsFocused(); });
    EXPECT_EQ(HomeSceneLayerManager::Instance().CurrentLayer(), 2);
    // Leaves a second in which an overlay of the room could still open.
    Play(1);
    EXPECT_FALSE(player.SeesView("Home/RazezeRoomOverlay")) << "the slot has taken the focus from its room";
}

} // namespace
} // namespace Pellory
