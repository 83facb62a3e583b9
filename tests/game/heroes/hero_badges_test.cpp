/*
 * Checks the numbers that the hero badges report while heroes, rooms, items and timers change.
 * Each test starts the badge sources it needs, feeds in server data with `Receive`, which also
 * runs a frame, and compares the counts step by step. State builds up within a test, so an
 * expectation depends on the data received before it as well as on the latest.
 */
#include "game/heroes/ui/hero_badges.h"
#include "tests/game/harness/answers.h"
#include "tests/game/heroes/hero_fixture.h"

namespace Pellory {
namespace {

class HeroBadgeTest : public HeroTest {
protected:
    template <class Source>
    static Handle<Source> StartBadge() {
        const Handle<Source> source = SceneNode::Create("Badge")->AddComponent<Source>();
        source->StartObserving();
        return source;
    }
};

TEST_F(HeroBadgeTest, HealingIsSuggestedUntilItIsSeenOrBegun) {
    ReceiveConfig(R"({"hero_health_ratio_to_treat_as_stressed": 0.5, "base_hero_healing_slots": 1})");
    const auto awayBadge = StartBadge<AwayHeroBadgeDataSource>();
    const auto menuBadge = StartBadge<HeroHealTimerMenuButtonBadgeDataSource>();
    const auto roomsBadge = StartBadge<RoomyHealBadgeDataSource>();
    const auto counts = [&] {
        return std::tuple(awayBadge->GetCount(), menuBadge->GetCount(), roomsBadge->GetCount());
    };

    // Mabel is badly hurt but away, and Wren is away but not active. So just Mabel counts, and
    // just for the first badge.
    Receive(Having(mabel, {{"health", 1}, {"location_type", 220}, {"location_id", 1}}));
    Receive(Having(wren, {{"active", false}, {"location_type", 220}, {"location_id", 2}}));
    EXPECT_EQ(counts(), std::tuple(1, 0, 0));
    Receive(Having(otto, {{"health", 1}}));
    EXPECT_EQ(counts(), std::tuple(1, 1, 1));
    // Acknowledging silences the rooms badge alone. The menu badge goes on suggesting Otto's
    // healing.
    HeroStore::Instance().AcknowledgeHeroesForHealBadge();
    EXPECT_EQ(counts(), std::tuple(1, 1, 0));
    HeroStore::Instance().UnacknowledgeHeroesForHealBadge();
    EXPECT_EQ(counts(), std::tuple(1, 1, 1));
    // The configuration has one healing slot, and Juniper's timer fills it. Nobody else can begin,
    // so both suggestions end although Otto's health is still 1.
    Receive(Healing(juniper, 60));
    Receive(Having(juniper));
    EXPECT_EQ(counts(), std::tuple(1, 0, 0));
}

TEST_F(HeroBadgeTest, ThoseWhoWaitCountOnlyAsFarAsThereArePosts) {
    const auto unassignedBadge = StartBadge<UnassignedHeroBadgeDataSource>();
    const auto floorBadge = StartBadge<UnassignedRoomyFloorBadgeDataSource>();
    const auto upgradableBadge = StartBadge<UpgradableHeroBadgeDataSource>();
    const auto counts = [&] {
        return std::tuple(unassignedBadge->GetCount(), floorBadge->GetCount(), upgradableBadge->GetCount());
    };

    Receive(Having(mabel));
    Receive(Having(otto, {{"post_id", nullptr}}));
    Receive(Having(juniper, {{"post_id", nullptr}, {"active", false}, {"hero_rank", 0}, {"shards", 1000}}));
    EXPECT_EQ(counts(), std::tuple(0, 0, 0));
    Receive(Answers::Land(11));
    EXPECT_EQ(counts(), std::tuple(0, 0, 1)) << "Mabel lives there, and Juniper can be hired";
    Receive(Answers::Land(12));
    EXPECT_EQ(counts(), std::tuple(1, 1, 1));
    // Lands 12, 13 and 14 are now free, which is more than the heroes waiting, so the free posts
    // no longer limit the counts.
    Receive(Answers::Land(13));
    Receive(Answers::Land(14));
    EXPECT_EQ(counts(), std::tuple(2, 1, 1));

    // The count of 2 is Juniper, who can be hired, plus Mabel, who can gain a level.
    Receive(R"({"user_items": {"401": {"counter_unit_id": 401, "count": 100, "last_modified": 1}}})");
    EXPECT_EQ(upgradableBadge->GetCount(), 2) << "of the two who could gain a level, only Mabel has a post";
}

TEST_F(HeroBadgeTest, ATierUpCountsFromWhenItCanBePaidUntilItBegins) {
    Receive(Answers::Land(11));
    Receive(Having(mabel, {{"level", 5}, {"level_experience_end", Value()}}));
    const auto upgradableBadge = StartBadge<UpgradableHeroBadgeDataSource>();
    Receive(R"({"user_items": {"403": {"counter_unit_id": 403, "count": 2, "last_modified": 1}},
                "resources": {"1": {"amount": 500}}})");
    EXPECT_EQ(upgradableBadge->GetCount(), 0);
    // The items and the first resource weren't enough. The count rises when the last part of the
    // price arrives.
    Receive(R"({"resources": {"2": {"amount": 200}}})");
    EXPECT_EQ(upgradableBadge->GetCount(), 1);
    // The second pass sends a timer for Otto: another hero's tier-up ends the suggestion for Mabel
    // too.
    for (const int heroType : {mabel, otto}) {
        Receive(DictionaryRef{{"hero_tier_timer", Timer(heroType, 2, 60)}});
        EXPECT_EQ(upgradableBadge->GetCount(), 0) << heroType;
    }
}

TEST_F(HeroBadgeTest, NobodyIsAskedToHealWhoIsNoLongerInPlay) {
    ReceiveConfig(R"({"hero_health_ratio_to_treat_as_stressed": 0.5, "base_hero_healing_slots": 1})");
    // Replaces Otto's table row with an inactive one. His own record stays active, so the counts
    // below show that the table decides.
    ReceiveTables(R"({"hero": {"2": {"hero_type": 2, "name": "Otto", "rarity": 1, "active": false}}})");
    const auto roomsBadge = StartBadge<RoomyHealBadgeDataSource>();
    const auto menuBadge = StartBadge<HeroHealTimerMenuButtonBadgeDataSource>();
    Receive(Having(mabel, {{"health", 1}}));
    Receive(Having(otto, {{"health", 1}}));
    EXPECT_EQ(roomsBadge->GetCount(), 1);
    HeroStore::Instance().AcknowledgeHeroesForHealBadge();
    EXPECT_EQ(roomsBadge->GetCount(), 0);
    EXPECT_EQ(menuBadge->GetCount(), 1);
    // Mabel is back at 200. Otto is still at 1, but he doesn't count.
    Receive(Having(mabel));
    EXPECT_EQ(menuBadge->GetCount(), 0);
}

} // namespace
} // namespace Pellory
