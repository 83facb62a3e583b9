/*
 * Passes a number that needs more than 32 bits through the records of many parts of the game. For
 * most of them a JSON object with a single member is read into the record, written again and
 * compared. The key and the store product at the end are built directly, because they take the
 * number from a constructor argument or another record.
 */
#include "game/common/records/reward.h"
#include "game/common/records/timer_base.h"
#include "game/events/records/competition_instance.h"
#include "game/events/records/duration_quest.h"
#include "game/groups/records/gift_request.h"
#include "game/realm/records/realm_component.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/user_city.h"
#include "game/realm/records/user_march_reward.h"
#include "game/reports/model/encounter_report.h"
#include "game/store/model/product_in_cooldown.h"
#include "game/store/records/product_details.h"
#include "game/story/records/story_quest_state.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

// This is above 4,294,967,295, so it fits neither a signed nor an unsigned 32-bit integer. Cut to
// 32 bits it would become 705,032,704, which the comparisons notice.
constexpr int64_t large = 5'000'000'000;

template <class Record>
void ExpectUnchanged(std::initializer_list<const char*> members) {
    // Each member gets a record of its own, and the message names it, so a failure points to one
    // field. The doubled braces in the format string stand for single ones in the JSON.
    for (const char* member : members) {
        const std::string written = ToJson(FromJson<Record>(Format(R"({{"{0}": {1}}})", member, large)));
        EXPECT_EQ(Json::Parse(written).Get(member), Value(large)) << member;
    }
}

using LargeNumbers = GameTest;

// Ids, amounts and dates may not fit into 32 bits. Records must keep them unchanged, even if they copy them from other
// records.
TEST_F(LargeNumbers, IdsAmountsAndDatesMayExceed32Bits) {
    ExpectUnchanged<Reward>({"instance_id"});
    ExpectUnchanged<EncounterHero>({"id", "participant_id"});
    ExpectUnchanged<EncounterTurnHero>({"hero_id", "encounter_instance_id"});
    ExpectUnchanged<EncounterReport>({"site_id", "attacker_id", "defender_id"});
    ExpectUnchanged<EncounterParticipant>({"owner_id"});
    ExpectUnchanged<EncounterLoot>({"owner_id"});
    ExpectUnchanged<UserCity>({"site_object_id"});
    ExpectUnchanged<RealmComponent>({"level"});
    ExpectUnchanged<RewardDumpInstance>({"scope_id"});
    ExpectUnchanged<TimerBase>({"scope_id"});
    ExpectUnchanged<UserDurationQuest>({"id"});
    ExpectUnchanged<GiftRequest>({"gift_id", "amount", "request_date"});
    ExpectUnchanged<UserMarchReward>({"amount"});
    ExpectUnchanged<ResourceNodeInstance>({"instance_id", "amount"});
    ExpectUnchanged<CompetitionInstance>({"instance_id"});
    ExpectUnchanged<StoryQuestStageInstance>({"instance_id", "quest_instance_id"});

    const ParticipantKey target{EncounterParticipantType::PVE, large};
    EXPECT_EQ(target.participantId, large);

    LocalStoreProductDetails product;
    product.promoPurchaseCooldownEndDate = large;
    // The constructor copies the date, so the field in the copy must be as wide as the one in the
    // product.
    EXPECT_EQ(ProductInCooldown(product).purchaseCooldownEndDate, large);
}

} // namespace
} // namespace Pellory
