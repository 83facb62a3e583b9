/*
 * Checks how a land's state and level combine into one number, and which members decide whether
 * two constructions are equal.
 */
#include "game/home/model/user_land_state_extension.h"
#include "game/home/records/construction.h"
#include "runtime/fields.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

TEST(UserLandState, OnlyABuiltLandCountsItsLevel) {
    const auto value = [](std::string_view json) {
        return UserLandStateExtension::GetLandStateWithBuildingLevel(FromJson<UserLandState>(json));
    };
    // 600 + 4 gives 604, a missing level adds 0, and state 500 ignores the level.
    EXPECT_EQ(value(R"({"state": 600, "building_level": 4})"), 604);
    EXPECT_EQ(value(R"({"state": 600})"), 600);
    EXPECT_EQ(value(R"({"state": 500, "building_level": 4})"), 500);
}

TEST(Construction, EveryMemberButTheLandTellsTwoApart) {
    const auto construction = New<Construction>();
    // Sets one key at a time, so a member that the comparison overlooks is named in the failure.
    for (const std::string& key : ToValue(construction).AsDictionary().Keys())
        EXPECT_EQ(AreEqual(construction, FromValue<Ref<Construction>>(DictionaryRef{{key, 1}})), key == "land_id")
            << key;
}

} // namespace
} // namespace Pellory
