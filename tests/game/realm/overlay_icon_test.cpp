/*
 * Checks which icon the overlay shows for marches and activities. The cases fill in a type and a
 * comma-separated description, ask the icon configuration for a reference, and compare its address
 * with that of the expected icon.
 */
#include "engine/assets/assets.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using OverlayIconTest = GameTest;

std::string AddressOf(const std::optional<OverlayIconConfig::Icon>& icon) {
    return icon ? icon->address : "none";
}

TEST_F(OverlayIconTest, AnAttackIsFriendlyOnlyAgainstACollaborativeTargetOfTheTables) {
    const auto icons = Assets::Get<OverlayIconConfig>("OverlayIconConfig");
    const std::string collab = icons->collabAttackOverlayIconReference.address;
    const std::string drama = icons->dramaAttackOverlayIconReference.address;

    // In the sample world, heroes help rival 2 and fight rival 1. So only marches to rival 2 have the friendly icon.
    const std::tuple<int, const char*, std::string> marches[] = {
        {220, ",2,,,,,101,,1", collab},  {220, ",1,,,,,101,,1", drama},
        {220, ",999,,,,,101,,1", drama}, {220, ",,,,,,101,,1", drama},
        {220, ",2,,,,,,,2", drama},      {201, "", icons->scoutOverlayIconReference.address},
        {201, ",,,,,,,,8", "none"},      {250, "", "none"}};
    // Counted from 0, field 1 of a description is the rival and field 6 the type of its site. So
    // ",2,,,,,101,,1" names rival 2 and gets the friendly icon, while rival 999 or an empty field
    // 1 gets the other one.
    for (const auto& [type, description, expected] : marches) {
        const auto march = New<March>();
        march->objectType = type;
        march->description = description;
        EXPECT_EQ(AddressOf(icons->GetMarchOverlayIconReference(*march)), expected) << type << description;
    }

    const auto combat = New<Activity>();
    combat->objectType = static_cast<int>(ActivityType::COMBAT);
    combat->siteObjectType = static_cast<int>(SiteType::WORLD_PVE);
    combat->description = ",,,2";
    EXPECT_EQ(AddressOf(icons->GetActivityOverlayIconReference(*combat)), collab);
    // The description still names rival 2, but the icon of a rally comes before the friendly one.
    combat->level = static_cast<int>(ActivityLevel::RALLY_COMBAT);
    EXPECT_EQ(AddressOf(icons->GetActivityOverlayIconReference(*combat)), icons->rallyOverlayIconReference.address);
}

} // namespace
} // namespace Pellory
