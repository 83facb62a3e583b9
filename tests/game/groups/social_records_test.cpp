/*
 * Checks the small rules that belong to the records themselves: limits, sort orders, conversions
 * and fallback values. The records are parsed straight from JSON, without a running application,
 * so absent fields show which defaults the parser and the helpers supply.
 */
#include "game/chat/records/notice.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/groups/records/ally.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_role.h"
#include "game/groups/records/pellory_group_member.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

TEST(Group, LimitsARoleByItsOwnNumberWithinTheRolesCap) {
    const auto group = FromJson<Ref<Group>>(R"({"role_limit": {"2": 8}})");
    // The group's own number comes first, then the role's default, and the maximum caps the
    // result. For role 2 the group says 8, which beats the default of 3 but is cut to 5 by a
    // maximum of 5. For role 3 the group says nothing, so the default of 3 applies, or else the
    // maximum. With none of them there is no limit.
    const std::pair<const char*, std::optional<int>> cases[] = {
        {R"({"role": 2, "default_cap": 3})", 8},
        {R"({"role": 2, "max_cap": 5})", 5},
        {R"({"role": 3, "default_cap": 3, "max_cap": 5})", 3},
        {R"({"role": 3, "max_cap": 5})", 5},
        {R"({"role": 3})", std::nullopt},
    };
    for (const auto& [role, limit] : cases)
        EXPECT_EQ(GroupExtension::GetRoleLimit(*group, *FromJson<Ref<GroupRole>>(role)), limit) << role;
}

TEST(PelloryGroupMember, ComesByRankThenPowerThenName) {
    const auto members = FromJson<std::vector<Ref<PelloryGroupMember>>>(R"([
        {"role": 1, "username": "Zed"}, {"role": 2, "username": "Yan", "power": 200},
        {"role": 2, "username": "ada", "power": 100}, {"role": 2, "username": "Bo"}])");
    // The list is already in the expected order, so comparing neighbours is enough. Yan's 200
    // comes before ada's 100, and Bo, who has no power, comes after both.
    for (size_t index = 1; index < members.size(); ++index)
        EXPECT_LT(PelloryGroupMemberExtension::Compare(*members[index - 1], *members[index]), 0) << index;
    EXPECT_THROW(PelloryGroupMemberExtension::ToUser(*members[0], *FromJson<Ref<Group>>(R"({"id": 5})")),
                 ArgumentError);
}

TEST(GiftRequest, OnlyFurnitureCarriesAnInstance) {
    const auto gifts = FromJson<std::vector<Ref<GiftRequest>>>(R"([{}, {"reward_type": 4, "reward_id": 3},
        {"reward_type": 4, "reward_instance_info": {"b_progression": 2, "attribute_unlocks": {"11": 12}}}])");
    // The reward type decides which class the parser creates: type 4 gives an equipment gift, and
    // an empty object stays a plain request.
    EXPECT_FALSE(gifts[0].Is<EquipmentGiftRequest>());
    using Extension = GiftEquipmentInstanceInfoExtension;
    const auto bare = gifts[1].Cast<EquipmentGiftRequest>();
    // This gift came without instance details. The conversion still has to yield a usable piece,
    // with its progression at 1.
    EXPECT_EQ(Extension::ToUserEquipmentInstance(bare->rewardInstanceInfo, *bare)->aProgression, 1);
    const auto improved = gifts[2].Cast<EquipmentGiftRequest>();
    EXPECT_EQ(Extension::ToUserEquipmentInstance(improved->rewardInstanceInfo, *improved)->bProgression, 2);
    EXPECT_EQ(Extension::GetUserEquipmentAttributeUnlocks(improved->rewardInstanceInfo).At(11)->poolItemId, 12);
}

TEST(Ally, ComesDearestFirstAndHelpsByStat) {
    const auto allies =
        FromJson<std::vector<Ref<Ally>>>(R"([{"cost": 500, "ally_id": 7, "biome5_attack_multiplier": 250},
        {"cost": 900, "ally_id": 9}, {"cost": 500, "ally_id": 3, "user_id": 2}, {"cost": 500, "ally_id": 3, "user_id": 1}])");
    std::vector<Ref<Ally>> sorted = allies;
    Sort(sorted, AllyComparer());
    // Higher cost comes first, then lower ally id, then lower user id. So 900 leads, the two
    // allies with id 3 follow in the order of users 1 and 2, and id 7 is last.
    EXPECT_THAT(sorted, ElementsAre(allies[1], allies[3], allies[2], allies[0]));
    EXPECT_EQ(AllyExtension::GetMultiplier(*allies[0], "luck"), 250);
    // A stat without a multiplier of its own is an error, not a silent 0.
    EXPECT_THROW(AllyExtension::GetMultiplier(*allies[0], "damage"), KeyNotFoundError);
}

TEST(Notice, ReadsItsDetailsByType) {
    const auto notice = FromJson<Ref<Notice>>(
        R"({"type": 41, "data": {"gathering_instance_id": 5000000000, "user_id": "8", "success": true}})");
    // The id exceeds 2147483647, so it would be damaged if it passed through a 32-bit integer.
    EXPECT_EQ(NoticeExtension::GetInstanceId(*notice), 5000000000);
    // The id arrives as text here, yet must be read as a number.
    EXPECT_EQ(notice->FromUserId(), 8);
    EXPECT_EQ(notice->CombatInstanceId(), -1);
    EXPECT_EQ(notice->TargetName(), "building");
    // The success flag is set, but it has a meaning for casting results only. The same data gives
    // true once the type changes.
    EXPECT_FALSE(notice->IsCastingSuccess());
    notice->type = NoticeType::CASTING_RESULT;
    EXPECT_TRUE(notice->IsCastingSuccess());
    // The data still holds the gathering id. The type decides which key is read, so a casting
    // result gives -2.
    EXPECT_EQ(NoticeExtension::GetInstanceId(*notice), -2);
}

} // namespace
} // namespace Pellory
