/*
 * Checks how help requests for timers are split between the player's own and those of the group,
 * what the badge counts, and which type number each call carries. Requests come as a dictionary
 * keyed by id, in which null removes an entry.
 */
#include "game/common/badges/badge_controller.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_store.h"
#include "game/groups/ui/timer_help_badge_data_source.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using TimerHelpTest = GameTest;

TEST_F(TimerHelpTest, RequestsAreSortedByWhoAskedAndTheBadgeCountsThoseStillOpenToThePlayer) {
    const Handle<SceneNode> node = SceneNode::Create("Badge");
    // The node stays inactive until both components are on it, so the controller finds its data
    // source when it starts.
    node->SetActive(false);
    node->AddComponent<TimerHelpBadgeDataSource>();
    const Handle<BadgeController> badge = node->AddComponent<BadgeController>();
    node->SetActive(true);
    const TimerStore& store = TimerStore::Instance();

    Receive(R"({"timer_help_requests": {
        "own": {"user_id": 1, "max_help_count": 3},
        "open": {"user_id": 2, "max_help_count": 3, "helper_user_ids": null},
        "helped": {"user_id": 2, "max_help_count": 3, "helper_user_ids": [1]},
        "full": {"user_id": 2, "max_help_count": 2, "helper_user_ids": [3, 4]}}})");
    EXPECT_THAT(store.userHelpRequests.Keys(), ElementsAre("own"));
    // Only the open request counts. Player 1 has already helped with one, another has its 2 of 2
    // helpers, and the player's own is kept apart. Null helpers mean that nobody has helped yet.
    EXPECT_EQ(badge->Count(), 1);

    Receive(R"({"timer_help_requests": {"own": null, "open": null}})");
    // Null for the whole dictionary removes nothing, unlike null for a single key.
    Receive(R"({"timer_help_requests": null})");
    EXPECT_TRUE(store.userHelpRequests.IsEmpty());
    EXPECT_THAT(store.groupHelpRequests.Keys(), ElementsAre("helped", "full"));
    EXPECT_EQ(badge->Count(), 0);
}

TEST_F(TimerHelpTest, ARankIsAskedForUnderItsSiblingsTypeButHelpedUnderItsOwn) {
    TimerAPI::RequestTimerHelps(TimerType::HERO_RANK);
    ExpectCall("game/timer/request_timer_helps/", {{"timer_type", 5}}).Answer();
    TimerAPI::RequestTimerHelps(TimerType::ARTIFACT_RANK);
    ExpectCall("game/timer/request_timer_helps/", {{"timer_type", 12}}).Answer();
    // The same rank goes out as type 6 here but as 5 above: the mapping applies to asking, not to
    // helping.
    TimerAPI::SendTimerHelps(2, TimerType::HERO_RANK, 1);
    ExpectCall("game/timer/send_timer_helps/", {{"recipient_id", 2}, {"timer_type", 6}, {"slot", 1}});
}

} // namespace
} // namespace Pellory
