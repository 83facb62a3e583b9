/*
 * Feeds server answers, config and tables into the shared hero store and checks what other code
 * can then read from it: hired and posted heroes, upgrade checks, attributes, timers,
 * notifications and the cache on disk. Most tests alternate two steps: `Receive` or an answered
 * API call changes the store, then queries or observers show the effect. An API call has to be
 * made before `ExpectCall`, which matches it against the expected path and fields and then
 * supplies the answer. State builds up within a test, so the order of the records and their row
 * versions matters.
 */
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "platform/storage/device_storage.h"
#include "runtime/files.h"
#include "tests/game/heroes/hero_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The expected JSON below spells out 401 and 403 as text keys, so changing a number here means
// changing those strings too.
constexpr int speedupToken = 101;
constexpr int paperback = 401;
constexpr int goldStar = 403;

// The count is the new total, not an addition: receiving 2 gold stars and then 1 leaves a hero
// without the 2 needed. The id appears twice, as a text key and as a number inside the record.
DictionaryRef Owning(int itemId, int count) {
    const DictionaryRef ownedItem{{"counter_unit_id", itemId}, {"count", count}};
    return {{"user_items", DictionaryRef{{std::to_string(itemId), ownedItem}}}};
}

// The tracker decides which call goes out: a tier-up tracker leads to the tier-up endpoint and a
// healing tracker to the healing one. The token must exist in the loaded tables because its record
// is dereferenced here. Read the outcome after the call has been answered.
void SpendSpeedups(int amount, const Ref<AbstractTimerTracker>& tracker, Outcome<>& outcome) {
    CounterUnitExtension::Consume(*TechTreeStore::Tables().items[speedupToken], amount, tracker, outcome.Success(),
                                  outcome.Failure());
}

std::filesystem::path CachePath() {
    return DeviceStorage::DataFolder() / "UserHeroes.bin";
}

TEST_F(HeroTest, HiringIsAnnouncedOnceAndOnlyWhenTheRecordIsAccepted) {
    Spy newHeroes;
    HeroStore::Instance().ObserveNewlyAddedHeroTypes(newHeroes.Observer<const HashSet<int>&>());
    Receive(Having(mabel));
    // Nine shards are one too few to hire Otto. The next record has ten under the same row version
    // and is still taken in, so an equal version does not count as stale.
    Receive(Having(otto, {{"active", false}, {"hero_rank", 0}, {"shards", 9}, {"row_version", 10}}));
    EXPECT_FALSE(HeroService::GetHatchCapableHeroType());
    Receive(Having(otto, {{"active", false}, {"hero_rank", 0}, {"shards", 10}, {"row_version", 10}}));
    EXPECT_EQ(HeroService::GetHatchCapableHeroType(), otto);

    // Version 9 is older than the stored 10, so the whole record is dropped. Had it been taken in,
    // Otto would be listed as hired and the status would rise above 10.
    Receive(Having(otto, {{"row_version", 9}}));
    // The count covers everything since the observer was attached, so Mabel's own arrival went
    // unannounced as well.
    EXPECT_EQ(newHeroes.TakeCount(), 0);
    EXPECT_THAT(HeroStoreUtils::GetHiredHeroTypes(), ElementsAre(mabel));
    EXPECT_EQ(AttributeService::Query("status"), 10);

    HeroAPI::HireHero(otto, {}, {}, true);
    // Version 11 is newer than 10, so this answer is accepted and hires Otto, which is the one
    // announcement counted at the end.
    ExpectCall("game/hero/hire/", {{"hero_type", otto}})
        .Answer(ToJson(Having(otto, {{"row_version", 11}, {"post_id", 3}})));
    EXPECT_THAT(HeroStoreUtils::GetHiredHeroTypes(), ElementsAre(mabel, otto));
    EXPECT_THAT(HeroStoreUtils::GetPostedHeroTypes(), ElementsAre(otto, mabel));
    EXPECT_EQ(AttributeService::Query("status"), 20);
    // The same version arrives again, this time without post 3. It is applied, which empties that
    // post, but Otto was already hired and is not announced a second time.
    Receive(Having(otto, {{"row_version", 11}}));
    EXPECT_EQ(newHeroes.TakeCount(), 1);
    EXPECT_FALSE(HeroStoreUtils::GetHeroTypeInPost(3));
}

TEST_F(HeroTest, AHeroLevelsUpAndTiersUp) {
    // Both conditions must hold for hero 1, who is Mabel: level 5 or higher and tier 2 or higher.
    // After feeding she meets the first, but the set stays unmet until the tier-up has finished.
    const auto tierUpConditions =
        FromJson<Ref<PrerequisiteSet>>(R"({"hero_levels": {"ge": ["1", 5]}, "hero_tiers": {"ge": ["1", 2]}})");
    Receive(Having(mabel));
    EXPECT_FALSE(UserHeroExtension::CanUpgradeLevel(StoredHero(mabel)));
    Receive(Owning(paperback, 1));
    EXPECT_TRUE(UserHeroExtension::CanUpgradeLevel(StoredHero(mabel)));

    Spy levelRules;
    PrerequisiteService::ObservePrerequisiteGroup("hero_levels", levelRules.Observer());
    HeroAPI::FeedHero(mabel, {{paperback, 1}}, {}, {}, true);
    ExpectCall("game/hero/feed_experience_items/", {{"hero_type", mabel}, {"counter_unit_amount_map", R"({"401":1})"}})
        .Answer(ToJson(Having(mabel, {{"level", 5}})));
    // The observer belongs to the "hero_levels" group, and one answer that raises the level must
    // wake it exactly once.
    EXPECT_EQ(levelRules.TakeCount(), 1);
    EXPECT_FALSE(UserHeroExtension::CanUpgradeLevel(StoredHero(mabel)));
    EXPECT_EQ(UserHeroExtension::GetMaxHealth(StoredHero(mabel)), 280);

    Receive(Owning(goldStar, 2));
    // 199.9 must not be rounded up to the 200 that the tier costs. The next answer names resource
    // 2 alone and brings it to exactly 200, which is enough.
    Receive(R"({"resources": {"1": {"resource_type": 1, "amount": 500}, "2": {"resource_type": 2, "amount": 199.9}}})");
    EXPECT_FALSE(HeroService::GetTierCapableHeroType());
    Receive(R"({"resources": {"2": {"resource_type": 2, "amount": 200}}})");
    EXPECT_EQ(HeroService::GetTierCapableHeroType(), mabel);
    // One star is below the two required, so the hero stops being tier capable as soon as the
    // stock drops. The next line restores the stock for the actual tier-up.
    Receive(Owning(goldStar, 1));
    EXPECT_FALSE(HeroService::GetTierCapableHeroType());
    Receive(Owning(goldStar, 2));

    HeroAPI::TierHero(mabel, 2, false, {{goldStar, 2}}, {}, {}, true);
    ExpectCall("game/hero/tier_up/", {{"hero_type", mabel},
                                      {"expected_tier", 2},
                                      {"use_points", false},
                                      {"counter_unit_amount_map", R"({"403":2})"}})
        .Answer(ToJson(DictionaryRef{{"hero_tier_timer", Timer(mabel, 2, 60)}}));
    // The answer brought a timer and no new hero record, so Mabel is still in her old tier. The
    // running timer by itself blocks another tier-up.
    EXPECT_FALSE(UserHeroExtension::CanTierUp(StoredHero(mabel)));
    EXPECT_FALSE(tierUpConditions->AreMet());

    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::HERO_TIER, mabel);
    Outcome<> outcome;
    SpendSpeedups(3, tracker, outcome);
    const DictionaryRef tierUpAnswer = Having(mabel, {{"level", 5}, {"hero_tier", 2}});
    // An explicit null ends the timer. Leaving the key out of an ordinary answer would let the
    // timer run on, so the finished hero and the null have to travel together.
    tierUpAnswer.Set("hero_tier_timer", nullptr);
    // The completion date is the one from the running timer, which was received with 60 to go, and
    // not a date reduced by the three tokens.
    ExpectCall("game/hero/speedup_tier_up_with_tokens/", {{"hero_type", mabel},
                                                          {"expected_tier", 2},
                                                          {"speedup_token_id", speedupToken},
                                                          {"amount", 3},
                                                          {"expected_completion_date", Now() + 60}})
        .Answer(ToJson(tierUpAnswer));
    EXPECT_EQ(outcome.successes, 1);
    // The reference was taken before the answer, so the final state can still be read after the
    // timer has ended.
    EXPECT_EQ(tracker->State(), TimerState::STATE_CLEANED);
    EXPECT_TRUE(tierUpConditions->AreMet());
    // In the hiring test Mabel alone gives a status of 10 with her starting record. At level 5 and
    // tier 2 she gives 20.
    EXPECT_EQ(AttributeService::Query("status"), 20);
}

TEST_F(HeroTest, AHealTakesASlotAndIsNotifiedUntilItIsSpedUp) {
    // With one slot, a single running heal is enough to make the healing tracker unavailable.
    ReceiveConfig(R"({"base_hero_healing_slots": 1, "hero_health_ratio_to_treat_as_stressed": 0.6})");
    Receive(Having(mabel, {{"health", 100}}));
    EXPECT_EQ(HeroService::GetUserHeroNeedingHealing().count, 1);
    // This is the local estimate for 100 health. The answer below sets 600 instead, and the
    // speedup then sends `Now() + 600`, so the server's timer is the one that counts.
    EXPECT_EQ(UserHeroExtension::GetHealTime(StoredHero(mabel), 100), 30);
    const TimerTrackingController& timers = TimerTrackingController::Instance();
    EXPECT_TRUE(timers.IsTrackerAvailable(TimerType::HERO_HEALING));
    // Filters by title so that other pending notifications cannot disturb the comparison, and
    // reads the list afresh on each call, so it can be used before and after the speedup.
    const auto pendingMessages = [&] {
        std::vector<std::string> messages;
        for (const auto& [id, notification] : notifications.Pending()) {
            if (notification.title == "Razeze Recovered!")
                messages.push_back(notification.body);
        }
        return messages;
    };

    // The price must be the same as the server's, which computes it with single precision. Double precision would give
    // 53.
    HeroAPI::HealHero(mabel, 100, UserHeroExtension::GetHeroHealCosts(StoredHero(mabel), 100), {}, {}, true);
    // Each cost is sent as reward type, id and amount, so [2,2,52] means 52 of resource 2.
    ExpectCall("game/hero/heal_hero_v2/",
               {{"hero_type", mabel}, {"heal_amount", 100}, {"expected_costs", "[[2,2,52]]"}})
        .Answer(ToJson(Healing(mabel, 600)));
    EXPECT_FALSE(UserHeroExtension::CanSendOrMoveHero(mabel));
    // A hero in treatment no longer counts as needing it, although her health has not changed yet.
    EXPECT_EQ(HeroService::GetUserHeroNeedingHealing().count, 0);
    EXPECT_FALSE(timers.IsTrackerAvailable(TimerType::HERO_HEALING));
    EXPECT_THAT(pendingMessages(), ElementsAre("Mabel is fully recovered."));
    const auto tracker = timers.GetTracker(TimerType::HERO_HEALING, mabel);
    EXPECT_EQ(TimerTrackerExtension::GetModelAssetInfo(*tracker).value().name, "Mabel");

    Outcome<> outcome;
    SpendSpeedups(10, tracker, outcome);
    // A null under the key "1" removes that hero's heal alone. This frees Mabel to be sent out and
    // also withdraws the notification scheduled for her recovery.
    ExpectCall("game/hero/speedup_hero_heal_with_tokens", {{"hero_type", mabel},
                                                           {"speedup_token_id", speedupToken},
                                                           {"amount", 10},
                                                           {"expected_completion_date", Now() + 600}})
        .Answer(R"({"hero_healing_timers": {"1": null}})");
    EXPECT_EQ(outcome.successes, 1);
    EXPECT_TRUE(UserHeroExtension::CanSendOrMoveHero(mabel));
    EXPECT_THAT(pendingMessages(), IsEmpty());
}

TEST_F(HeroTest, EqualHealCostsAreSentAsOne) {
    using enum RewardType;
    // The two amounts of resource 1 are added up, 100 + 50 = 150, and keep the place of the first
    // one. The item between them has another type and id and stays separate.
    HeroAPI::HealHero(mabel, 1, {New<Reward>(RESOURCE, 1, 100), New<Reward>(ITEM, 77, 2), New<Reward>(RESOURCE, 1, 50)},
                      {}, {}, false);
    EXPECT_EQ(TakeCall("game/hero/heal_hero_v2/").Field("expected_costs"), "[[2,1,150],[3,77,2]]");
}

TEST_F(HeroTest, AGameStateEndsTheTierUpButKeepsHealsThatItDoesNotName) {
    Receive(Healing(mabel, 60));
    Receive(DictionaryRef{{"hero_tier_timer", Timer(otto, 2, 60)}});
    // A full game state that leaves out the tier-up timer ends it, whereas heals are merged:
    // Otto's is added and Mabel's, which is not named, stays.
    ReceiveGameState(ToJson(Healing(otto, 60)));
    EXPECT_TRUE(HeroStore::Instance().heroTierTimers.IsEmpty());
    EXPECT_THAT(HeroStore::Instance().heroHealingTimers.Keys(), ElementsAre(mabel, otto));
}

TEST_F(HeroTest, TheCacheFollowsAcceptedChangesAndItsFailureStopsNothing) {
    Receive(Having(mabel, {{"row_version", 2}}));
    EXPECT_THAT(ReadFile(CachePath()), HasSubstr(R"("row_version":2)"));
    // Deleting the file makes a later write visible. Version 1 is older than the stored 2, so it
    // is rejected and must not bring the file back.
    std::filesystem::remove(CachePath());
    Receive(Having(mabel, {{"row_version", 1}}));
    EXPECT_FALSE(std::filesystem::exists(CachePath()));

    // A folder with something in it now occupies the path of the cache file, so saving fails. The
    // error is logged, and the removal of Mabel still takes effect in memory.
    std::filesystem::create_directories(CachePath() / "in_the_way");
    Receive(R"({"user_heroes": {"1": null}})");
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Could not save local user heroes")));
    EXPECT_TRUE(HeroStore::Instance().userHeroes.IsEmpty());
}

TEST_F(HeroTest, OnlyHeroesAtHomeAreAcknowledgedAndOnlyWithAFreeSlot) {
    ReceiveConfig(R"({"base_hero_healing_slots": 1, "hero_health_ratio_to_treat_as_stressed": 0.5})");
    Receive(Having(mabel, {{"health", 1}}));
    Receive(Having(otto, {{"health", 1}, {"location_type", 220}, {"location_id", 9}}));
    // Wren's heal takes the single slot, so the first acknowledgement changes nothing although
    // Mabel is hurt and at home.
    Receive(Healing(wren, 60));
    HeroStore& store = HeroStore::Instance();
    Spy changes(store.acknowledgedHeroesForHealingObservable);
    store.AcknowledgeHeroesForHealBadge();
    EXPECT_EQ(changes.TakeCount(), 0);

    Receive(R"({"hero_healing_timers": {"4": null}})");
    // The slot is free now. Otto is hurt too, but his location is away from home, so Mabel alone
    // is acknowledged.
    store.AcknowledgeHeroesForHealBadge();
    EXPECT_EQ(changes.TakeCount(), 1);
    EXPECT_THAT(store.AcknowledgedHeroesForHealing().ToVector(), ElementsAre(mabel));
}

// Some paths end in a slash and others do not, and the difference is part of the contract with the
// server. Making them uniform would break the calls.
TEST_F(HeroTest, CallsKeepTheServersSpellingToTheClosingSlash) {
    // Without a hero type the field is left out altogether, not sent as zero or null.
    HeroAPI::GetHeroGamestate({}, {}, {}, false);
    ExpectCall("game/hero/gamestate/", {}).Answer();
    HeroAPI::GetHeroGamestate(otto, {}, {}, false);
    ExpectCall("game/hero/gamestate/", {{"hero_type", otto}}).Answer();
    HeroAPI::SpeedupHeroHeal(otto, {}, {}, false);
    ExpectCall("game/hero/speedup_hero_heal", {{"hero_type", otto}}).Answer();
    // The map of resources travels as JSON text in a single field, with the ids turned into text
    // keys.
    HeroAPI::SpeedupTierUpWithResources(otto, 3, {{1, 50}, {4, 7}}, {}, {}, false);
    ExpectCall("game/hero/speedup_tier_up_with_resources",
               {{"hero_type", otto}, {"expected_tier", 3}, {"resources", R"({"1":50,"4":7})"}})
        .Answer();
    HeroAPI::RankUp(otto, 3, false, {}, {}, false);
    ExpectCall("game/hero/rank_up/", {{"hero_type", otto}, {"expected_rank", 3}, {"use_points", false}}).Answer();
    HeroAPI::AssignHero(otto, true, 11, {}, {}, false);
    ExpectCall("game/hero/assign_hero", {{"hero_type", otto}, {"defending", true}, {"post_id", 11}}).Answer();
    HeroAPI::UnassignHero(otto, {}, {}, false);
    ExpectCall("game/hero/unassign_hero", {{"hero_type", otto}}).Answer();
    HeroAPI::ChooseStartingHero(otto, {}, {}, false);
    ExpectCall("game/hero/choose_starting_hero", {{"starting_hero_type", otto}}).Answer();
}

TEST_F(HeroTest, AnAnswerWithNullTablesOfHeroesOrHealsChangesNothing) {
    Receive(Having(mabel));
    Receive(Healing(mabel, 60));
    // A null in place of a whole table is ignored, unlike a null under one hero's key, which
    // removes that entry.
    Receive(R"({"user_heroes": null, "hero_healing_timers": null})");
    EXPECT_THAT(HeroStoreUtils::GetHiredHeroTypes(), ElementsAre(mabel));
    EXPECT_TRUE(UserHeroExtension::IsHealing(StoredHero(mabel)));
}

TEST_F(HeroTest, WhoeverHearsOfAHeroFindsTheirTimersUpToDate) {
    std::vector<bool> healingWhenNotified;
    const auto recordHealing = [&](const Ref<UserHero>&, const Ref<UserHero>& hero) {
        healingWhenNotified.push_back(UserHeroExtension::IsHealing(*hero));
    };
    HeroStore::Instance().userHeroes.ObserveKey(mabel, {recordHealing});
    // `DictionaryRef` is a handle, so its contents can be filled in below even though the variable
    // is const.
    const DictionaryRef hurt = Having(mabel, {{"health", 20}});
    const DictionaryRef healed = Having(mabel);
    hurt["hero_healing_timers"] = Healing(mabel, 600)["hero_healing_timers"];
    healed["hero_healing_timers"] = DictionaryRef{{"1", Value()}};
    Receive(hurt);
    Receive(healed);
    // Each answer carries both the hero and the heal. The observer must see true and then false,
    // which requires the timers to be updated before hero observers run. The reverse order would
    // give false and then true.
    EXPECT_THAT(healingWhenNotified, ElementsAre(true, false));
}

TEST_F(HeroTest, NewTablesBringAndWithdrawHeroesWhoAreHeld) {
    constexpr int bear = 21;
    Receive(Having(otto));
    // The tables do not know hero 21 yet, so the store keeps the record while the list of hired
    // heroes leaves it out.
    Receive(Having(bear));
    EXPECT_THAT(HeroStoreUtils::GetHiredHeroTypes(), ElementsAre(otto));
    Spy screens(HeroStore::Instance().userHeroes);
    ReceiveTables(R"({
        "hero": {"21": {"hero_type": 21, "active": true}, "2": {"hero_type": 2, "active": false}},
        "hero_tiers": {"21": {"1": {"hero_type": 21, "hero_tier": 1, "name": "Bear", "active": true}}},
        "hero_ranks": {"21": {"1": {"hero_type": 21, "hero_rank": 1, "active": true}}}})");
    EXPECT_THAT(HeroStoreUtils::GetHiredHeroTypes(), ElementsAre(bear));
    // The new tables activate one held hero and deactivate another without any new hero record.
    // Observers of the whole collection are told once, not once per hero.
    EXPECT_EQ(screens.TakeCount(), 1);
}

} // namespace
} // namespace Pellory
