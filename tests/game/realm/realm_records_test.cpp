/*
 * Checks how single records read their own fields, mostly without a store: keys in text,
 * components of a site, the comma-separated description of a march or activity, and packets.
 * Records come from JSON or are filled in by hand, then changed between expectations to show which
 * field decides the answer. Since several fields share one description, an empty slot and a
 * missing one are tested separately.
 */
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/records/resource_gathering.h"
#include "game/realm/records/site.h"
#include "game/realm/records/user_city.h"
#include "game/realm/records/world_state_packet.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

Ref<March> NewMarch(MarchType type, std::string description) {
    const Ref<March> march = New<March>();
    march->objectType = static_cast<int>(type);
    march->description = std::move(description);
    return march;
}

TEST(RealmObject, FindsAKeyInAnyText) {
    // The first two whole numbers count, whatever stands between them, and a minus directly before
    // a digit belongs to the number, so "100-12" gives -12. The type must fit in 32 bits, which
    // 99999999999 does not, while the id may be larger.
    const std::pair<const char*, std::optional<RealmKey>> cases[] = {
        {"(100, 5000000000)", RealmKey(100, 5000000000)},
        {"100_12:3", RealmKey(100, 12)},
        {"-5:7", RealmKey(-5, 7)},
        {"100-12", RealmKey(100, -12)},
        {"100", std::nullopt},
        {"-", std::nullopt},
        {"99999999999,1", std::nullopt},
    };
    for (const auto& [text, key] : cases)
        EXPECT_EQ(RealmObject::GetObjectKey(text), key) << text;
}

TEST(Site, ReadsItsOwnerAndComponents) {
    const auto site = FromJson<Ref<Site>>(R"({
        "object_type": 100, "object_id": 42, "level": 3, "name": "Plot", "description": ",Bo,x",
        "owner_user_id": 42, "owner_username": "Ada", "owner_group_name": "OWL", "components": [
            {"component_type": 6, "component_id": 2, "size": 9}, {"component_type": 6, "component_id": 1, "level": 1, "size": 611},
            {"component_type": 10, "size": 2}, {"component_type": 10, "size": 3}, {"component_type": 15, "size": 8},
            {"component_type": 71, "component_id": 4, "level": 12}]})");
    EXPECT_EQ(site->DisplayName(), "[OWL] Ada");
    EXPECT_EQ(site->SpawnerUsername(), "Bo");
    // Two components have type 6, and the one with id 1 supplies the avatar, although it comes
    // second.
    EXPECT_EQ(site->OwnerAvatarInfo(), (AvatarInfo{1, 611}));
    // The two components of type 10 add up, 2 + 3 = 5. The 8 of type 15 is not part of this cap.
    EXPECT_EQ(site->GetReinforcementCap(/*offensive=*/false), 5u);
    EXPECT_EQ(site->GetScope(), (ScopeInfo{Scope::STORY_QUEST, 12}));
    EXPECT_EQ(ToJson(SiteExtension::GetNavigationLinkParams(*site)),
              R"({"site_type":"USER_CITY","target_id":"42","target_instance_id":"42"})");
    site->ownerUserId.reset();
    EXPECT_EQ(site->DisplayName(), "Plot");
}

TEST(March, ReadsItsDescriptionSlotBySlot) {
    // The crew id in the second slot is empty, so the tag "OWL" is not reported either. "x" is no
    // number, so there is no activity id. The last slot needs more than 32 bits.
    const Ref<March> march = NewMarch(MarchType::USER_REUSABLE, "Bo,,OWL,x,,,100,,5,5000000000");
    EXPECT_EQ(march->TargetName(), "Bo");
    EXPECT_EQ(march->TargetGroupTag(), "");
    EXPECT_FALSE(march->TargetGroupId() || march->TargetActivityId());
    EXPECT_EQ(march->TargetType(), SiteType::USER_CITY);
    EXPECT_TRUE(march->HasIdleIntent());
    EXPECT_EQ(march->TargetMarchId(), 5000000000);
    // A description that stops after three slots has no intent, which is not an error.
    march->description = "Bo,5,OWL";
    EXPECT_FALSE(march->GetIntent());
    EXPECT_EQ(march->DisplayTargetName(), "[OWL]Bo");
    march->destinationSiteObjectType = 100;
    EXPECT_EQ(march->DisplayTargetName(), "[OWL] Bo");
}

TEST(March, IsClassifiedByTypeIntentAndTarget) {
    using enum MarchType;
    // The columns are march type, description, expected attack activity and whether it is PvP.
    // Activity type 301 alone decides nothing: with intent 12 it means combat, with intent 10 no
    // attack. For USER_REUSABLE, a target of type 100 or 110 makes an attack PvP, and 101 does
    // not.
    const std::tuple<MarchType, const char*, std::optional<ActivityType>, bool> cases[] = {
        {USER_REUSABLE, ",,,,,,102,,6", std::nullopt, false},
        {USER_REUSABLE, ",,,,,,100,,2", ActivityType::COMBAT, true},
        {USER_REUSABLE, ",,,,,301,101,,12", ActivityType::COMBAT, false},
        {USER_REUSABLE, ",,,,,306,110,,13", ActivityType::WONDER_CAPTURING, true},
        {USER_REUSABLE, ",,,,,301,100,,10", std::nullopt, false},
        {USER_OFFENSIVE_DYNAMIC, ",,,,,,,,1", ActivityType::COMBAT, false},
        {USER_OFFENSIVE_DYNAMIC, ",,,,,,,,5", ActivityType::WONDER_CAPTURING, false},
        {PVE_OFFENSIVE_STATIC, ",,,,,,101,,1", ActivityType::COMBAT, true},
    };
    for (const auto& [type, description, rally, isPvp] : cases) {
        EXPECT_EQ(NewMarch(type, description)->AttackActivityType(), rally) << description;
        EXPECT_EQ(NewMarch(type, description)->IsOffensivePvp(), isPvp) << description;
    }
}

TEST(March, ActsAtItsSourceOnTheWayHome) {
    const auto march = FromJson<Ref<March>>(R"({"source_x": 1, "source_y": 1, "destination_x": 4, "destination_y": 5,
                                                "destination_site_object_type": 100})");
    EXPECT_FALSE(march->Returning());
    EXPECT_EQ(march->ActionX(), 4);
    // The way is 3 tiles along x and 4 along y, so its length is 5 and the direction is 3/5 and
    // 4/5. The tile's y becomes the third component.
    EXPECT_EQ(march->Direction(), (Vector3{0.6f, 0, 0.8f}));
    // A city has its owner's user id as object id, so equal ids of 7 mean the march is bound for
    // its own city. Its action then lies at the source, x = 1.
    march->destinationSiteObjectId = march->ownerUserId = 7;
    EXPECT_FALSE(march->IsOutbound());
    EXPECT_EQ(march->ActionX(), 1);
}

TEST(March, TakesReinforcementsOnlyBelowItsCap) {
    const auto march = FromJson<Ref<March>>(R"({"level": 2, "description": ",,,,,,,,3",
        "components": [{"component_type": 15, "size": 3}, {"component_type": 16}]})");
    // Component 16 has no size yet, and such a march takes no reinforcements, although it is below
    // the cap of 3 in component 15. With a size, 2 is still below the cap, while 3 and 4 are not.
    EXPECT_FALSE(march->IsReinforceable());
    for (const uint64_t size : {2, 3, 4}) {
        march->components[1]->size = size;
        EXPECT_EQ(march->IsReinforceable(), size == 2) << size;
    }
}

TEST(Activity, CombatsThatEndComeFirst) {
    const auto combats = FromJson<std::vector<Ref<Activity>>>(
        R"([{"scheduled_time": 30}, {"end_time": 50, "scheduled_time": 1}, {"scheduled_time": 10}, {"end_time": 20}])");
    std::vector<Ref<Activity>> sorted = combats;
    Sort(sorted, [](const auto& a, const auto& b) { return ActivityExtension::CombatActivityCompare(*a, *b); });
    // Combats with an end time come first, 20 before 50, and the early scheduled time of 1 plays
    // no part there. The others follow by scheduled time, 10 before 30.
    EXPECT_THAT(sorted, ElementsAre(combats[3], combats[1], combats[2], combats[0]));
}

TEST(Activity, ComplainsOfADescriptionWithoutATarget) {
    LogCapture log;
    Activity activity;
    activity.description = "220,77,";
    EXPECT_EQ(activity.InitiatorMarchKey(), RealmKey(MarchType::USER_REUSABLE, 77));
    // The trailing comma makes an empty third slot, which is accepted silently. Without it the
    // slot is missing, and that logs the single error expected below.
    EXPECT_FALSE(activity.TargetId());
    activity.description = "220,77";
    EXPECT_FALSE(activity.TargetId());
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

TEST(UserCity, TellsAnEndlessStatusFromNone) {
    const auto city = FromJson<Ref<UserCity>>(R"({"user_city_statuses": {"1000": {"0": -1}}})");
    // The value -1 stands for a status without end. Its expiry time reads 0, so callers have to
    // ask the indefinite check as well, and the -1 has to survive being written to JSON and read
    // back.
    EXPECT_TRUE(city->IsShieldPreventionIndefinite());
    EXPECT_EQ(city->ShieldPreventionExpiryTime(), 0);
    EXPECT_TRUE(FromJson<Ref<UserCity>>(ToJson(city))->IsShieldPreventionIndefinite());
    EXPECT_FALSE(UserCity().IsShieldPreventionIndefinite());
}

TEST(UserMarchPacket, FindsTheRequestedMarchByItsOwnKey) {
    // The entry whose name matches is null, and the march sits under an unrelated name. The search
    // must therefore skip nulls and compare the type and id inside the records.
    const auto packet = FromJson<Ref<UserMarchPacket>>(R"json({"request_march_type": 220, "request_march_id": 77,
        "world_state": {"marches": {"(220, 77)": null, "other": {"object_type": 220, "object_id": 77}}}})json");
    EXPECT_EQ(packet->RequestMarch(), packet->worldState->marches.At("other"));
    packet->requestMarchId = 78;
    EXPECT_FALSE(packet->RequestMarch());
}

TEST(ResourceGathering, DropsAreTheLootBeyondWhatWasGathered) {
    const auto report = FromJson<Ref<ResourceGathering>>(R"({"reward_type": 2, "reward_id": 1, "amount_gathered": 500,
        "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 800, "amount_not_collected": 4, "drop_type": 1},
                    {"reward_type": 3, "reward_id": 1, "amount": 20}]})");
    const auto drops = report->DroppedRewards();
    ASSERT_EQ(drops.size(), 2u);
    // The gathered 500 are taken off the matching reward, 800 - 500 = 300, and its other fields
    // are kept. The reward of type 3 was not gathered and stays whole.
    EXPECT_EQ(std::tuple(drops[0]->amount, drops[0]->amountNotCollected, drops[0]->dropType),
              std::tuple(300, 4, LootDropType::NORMAL));
    // With 800 gathered nothing is left of the first reward, so it is dropped from the list
    // instead of appearing with an amount of 0.
    report->amountGathered = 800;
    EXPECT_THAT(report->DroppedRewards(), ElementsAre(report->rewards[1]));

    report->result = ActivityModelResult::CANCEL;
    EXPECT_TRUE(report->IsSuccess());
    // The result decides and `completed` does not: a cancelled gathering is a success, while a
    // successful attack on it is not, even when completed.
    report->result = ActivityModelResult::ATTACK_SUCCESS;
    report->completed = true;
    EXPECT_FALSE(report->IsSuccess());
}

} // namespace
} // namespace Pellory
