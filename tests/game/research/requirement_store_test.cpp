/*
 * Follows requirements from the start of a research through completion, expiry and renewal, and
 * checks what the rest of the game hears of it. Data arrives from the server into the store, and
 * from there it reaches attributes, prerequisites, timers and notifications. Time is advanced by
 * hand, either by running seconds or by receiving a later server time. Several tests depend on
 * whether a message is committed at once or together with others in the same batch, so the order
 * of their steps matters.
 */
#include "app/base_application.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/records/counter_unit.h"
#include "game/research/model/requirement_api.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/research_speedup_token_consumption_controller.h"
#include "game/research/model/research_timer_tracker.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/research/research_fixture.h"

namespace Pellory {
namespace {

using enum TimerState;
using testing::ElementsAre;
using testing::IsEmpty;

// Ids from the tables of the tests. The borrowed desk is a requirement that grants a research slot
// for a limited time.
constexpr int studyHabits = 301;
constexpr int powerTools = 302;
constexpr int borrowedDesk = 901;

Ref<ResearchTimerTracker> TrackerOf(int id) {
    return TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, id).Cast<ResearchTimerTracker>();
}

// Goes once through the whole life of a research. After each step it checks who was notified,
// because a store that notifies too early or twice would still end up with the right values.
TEST_F(ResearchTest, AResearchStartsCountsDownCompletesAndChangesAnAttributeAndAPrerequisite) {
    ReceiveTables(
        R"({"requirements": {"301": {"id": 301, "type": 2, "name": "Study Habits", "active": true, "max_level": 1,
        "levels": {"1": {"cost_res1": 50, "research_time": 600, "attributes": {"research_speed": 2000}}}}}})");
    Receive(OwnedRequirement(900, 1));
    const Ref<Requirement> requirement = TechTreeStore::Tables().requirements[studyHabits];
    const RequirementLevel& level = *requirement->levels.At(1);
    const Ref<PrerequisiteSet> gate = TechTreeStore::Tables().requirements[powerTools]->levels.At(1)->prerequisites;
    RequirementStore& store = RequirementStore::Instance();
    Spy researches(store.researches), levels(store.userRequirements), attribute, attributeRules, prerequisite, state;
    AttributeService::Observe("research_time", attribute.Observer<const std::string&>());
    PrerequisiteService::ObservePrerequisiteGroup("user_attribute_groups", attributeRules.Observer());
    PrerequisiteService::ObserveWithPrerequisiteSet(*gate, prerequisite.Observer());
    // Reads the five counts and sets them back to zero, so each call covers only what has happened
    // since the last one. The order is researches, levels, attribute, attribute rules,
    // prerequisite.
    const auto heard = [&] {
        return std::vector{researches.TakeCount(), levels.TakeCount(), attribute.TakeCount(),
                           attributeRules.TakeCount(), prerequisite.TakeCount()};
    };
    EXPECT_EQ(RequirementLevelExtension::GetComputedResearchTime(level, *requirement), 600);

    Outcome<> started;
    const auto costs = RequirementLevelExtension::GetCostsAsRewardDict(level);
    RequirementAPI::StartResearch(studyHabits, 1, costs.At(RewardType::RESOURCE), 0, costs.At(RewardType::ITEM),
                                  started.Success(), started.Failure(), true);
    // The answer holds the same research twice, in the list and as a single entry. This must still
    // cause only one notification.
    const DictionaryRef running = RunningResearch(studyHabits, 1, 600);
    ExpectCall("game/requirement/start_research/", {{"research_id", studyHabits},
                                                    {"level", 1},
                                                    {"resources", R"({"1":50,"2":0,"3":0,"4":0})"},
                                                    {"points", 0},
                                                    {"counter_units", "{}"}})
        .Answer(ToJson(DictionaryRef{{"researches", ListRef{running}}, {"research", running}}));
    EXPECT_EQ(started.successes, 1);
    EXPECT_THAT(heard(), ElementsAre(1, 0, 0, 0, 0));
    // The only slot is taken by the running research.
    EXPECT_FALSE(RequirementTypeExtension::IsTimerAvailable(RequirementType::RESEARCH));

    const Ref<ResearchTimerTracker> tracker = TrackerOf(studyHabits);
    tracker->ObserveState(state.Observer<TimerState>());
    EXPECT_EQ(tracker->GetDuration(), 600);
    RunSeconds(200);
    EXPECT_EQ(tracker->State(), STATE_VIDEO_WATCHABLE);
    EXPECT_NEAR(tracker->GetTimeRemaining(), 400, 1);
    // One second more than the 400 that remain, so the end is surely passed.
    RunSeconds(401);
    EXPECT_EQ(tracker->State(), STATE_FINISHED);
    // The tracker was already in the state of a watchable video when observation began, so
    // finishing is the only change.
    EXPECT_EQ(state.TakeCount(), 1);
    // The end of the countdown alone changes nothing in the store. The level, and all that depends
    // on it, comes only with the server's answer to the completion below.
    EXPECT_THAT(heard(), ElementsAre(0, 0, 0, 0, 0));
    EXPECT_FALSE(gate->AreMet());

    Outcome<Ref<ResearchResponsePacket>> completed;
    RequirementAPI::CompleteResearch(studyHabits, 1, completed.Success(), completed.Failure(), true);
    // This push arrives in the same frame as the answer, so the changes of both are committed together.
    Deliver(ToJson(OwnedRequirement(101, 1)));
    ExpectCall("game/requirement/complete_research/", {{"research_id", studyHabits}, {"level", 1}})
        .Answer(ToJson(OwnedRequirement(studyHabits, 1)));
    EXPECT_EQ(completed.answer->userRequirements.At(studyHabits)->level, 1);
    // Two messages have changed the levels, but each observer hears of it once, since both belong
    // to one batch.
    EXPECT_THAT(heard(), ElementsAre(1, 1, 1, 1, 1));
    EXPECT_EQ(tracker->State(), STATE_CLEANED);
    EXPECT_TRUE(gate->AreMet());
    EXPECT_TRUE(RequirementTypeExtension::IsTimerAvailable(RequirementType::RESEARCH));
    // The time must be the same as the server's, which divides with single precision. Double precision would give 500.
    EXPECT_EQ(RequirementLevelExtension::GetComputedResearchTime(level, *requirement), 499);
}

// Level 1 of 302 is owned, so its research for level 1 is over and is dropped. For 301 the
// research is for level 2 while only level 1 is owned, so it goes on.
TEST_F(ResearchTest, LevelsAreMergedAndEndOnlyTheResearchThatTheyComplete) {
    RequirementStore& store = RequirementStore::Instance();
    ReceiveGameState(R"({"researches": [{"research_id": 301, "level": 2}, {"research_id": 302, "level": 1}],
                         "user_requirements": {"301": {"requirement_id": 301, "level": 1},
                                               "302": {"requirement_id": 302, "level": 1}}})");
    EXPECT_THAT(store.researches.Keys(), ElementsAre(studyHabits));

    // Null for a single id removes that level, and ids that aren't mentioned are kept. A null
    // "research" changes nothing.
    Receive(R"({"user_requirements": {"301": null, "101": {"requirement_id": 101, "level": 1}}, "research": null})");
    EXPECT_THAT(store.userRequirements.Keys(), ElementsAre(powerTools, 101));
    EXPECT_THAT(store.researches.Keys(), ElementsAre(studyHabits));

    // The two nulls mean different things: the levels stay as they are, while the list of
    // researches is emptied.
    Receive(R"({"user_requirements": null, "researches": null})");
    EXPECT_EQ(store.userRequirements.Count(), 2);
    EXPECT_TRUE(store.researches.IsEmpty());
}

// One slot is there from the start, and the two requirements add one each, which makes 3. The last
// argument is the number of seconds until the level expires.
TEST_F(ResearchTest, AnExpiredLevelStaysButGrantsNothing) {
    Receive(OwnedRequirement(305, 1, 100));
    Receive(OwnedRequirement(borrowedDesk, 1, 10));
    Spy levels(RequirementStore::Instance().userRequirements), slots;
    AttributeService::Observe("research_slots", slots.Observer<const std::string&>());
    EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 3);
    EXPECT_TRUE(RequirementUserDataUtils::IsExtraResearchSlotUnlocked());
    const auto countdown = RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker("research_slots");
    // Of the two levels that grant slots, the countdown follows the one that expires last.
    EXPECT_EQ(countdown->Id(), 305);
    EXPECT_EQ(countdown->GetDuration(), 100);

    // After 11 seconds the desk's 10 are over and 2 slots remain. After 91 more, 102 in all, the
    // 100 of the other are over too. Each expiry must notify exactly once.
    for (const auto& [seconds, slotCount] : {std::pair(11, 2), std::pair(91, 1)}) {
        RunSeconds(seconds);
        EXPECT_EQ(levels.TakeCount(), 1);
        EXPECT_EQ(slots.TakeCount(), 1);
        EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), slotCount);
    }
    EXPECT_EQ(countdown->State(), STATE_UNSTARTED);
    EXPECT_FALSE(RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker("research_slots"));
    // A prerequisite asks for the level, which is still owned. As a reward, however, an expired
    // requirement counts as not owned.
    EXPECT_TRUE(FromJson<Ref<PrerequisiteSet>>(R"({"requirements": {"ge": ["901", 1]}})")->AreMet());
    EXPECT_EQ(RewardService::GetRewardTypeDetailFactory(RewardType::REQUIREMENT).GetOwnedAmount(borrowedDesk, 0), 0);
}

TEST_F(ResearchTest, AnExpiredLevelGrantsAgainWhenItIsRenewed) {
    Receive(OwnedRequirement(borrowedDesk, 1, 10));
    RunSeconds(11);
    // Makes sure that the level has really expired. Otherwise the renewal below would prove
    // nothing.
    ASSERT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 1);
    // The level is 1 as before and only the expiry differs, so the store must not skip this as an
    // unchanged level.
    Receive(OwnedRequirement(borrowedDesk, 1, 60));
    EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 2);
    EXPECT_TRUE(
        TimerTrackingController::Instance().GetTracker(TimerType::REQUIREMENT_EXPIRY, borrowedDesk)->IsOngoing());
}

TEST_F(ResearchTest, AnExpiryDuringAPauseIsNoticedOnResume) {
    Receive(OwnedRequirement(borrowedDesk, 1, 3600));
    // Moves the server's clock 4000 seconds ahead, past the expiry at 3600, without letting that
    // time run in the game.
    Receive(DictionaryRef{{"server_time", Now() + 4000}});
    RunFrames();
    // Still the old count: the jump of the clock alone doesn't trigger the expiry, so the resume
    // below has to.
    EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 2);
    BaseApplication::Instance().OnApplicationResumed.Invoke();
    EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 1);
}

TEST_F(ResearchTest, AnExpiryIsNotLostWhenItFallsInsideAnOpenBatch) {
    Receive(OwnedRequirement(borrowedDesk, 1, 3600));
    Receive(DictionaryRef{{"server_time", Now() + 4000}});
    RunFrames();
    // Leaves a batch open, because the message is delivered but no frame has committed it yet. The
    // resume then finds the expired level in the middle of that batch.
    Deliver(ToJson(DictionaryRef{{"research", RunningResearch(studyHabits, 1, 60)}}));
    BaseApplication::Instance().OnApplicationResumed.Invoke();
    // Gives the batch time to be committed. The expiry must be part of it or follow it, but must
    // not get lost.
    RunFrames(2);
    EXPECT_EQ(RequirementUserDataUtils::GetResearchSlotCount(), 1);
}

// The third research has the same id as the first and replaces it with a shorter time, so two
// notifications remain instead of three.
TEST_F(ResearchTest, OneNotificationFollowsEachResearch) {
    ReceiveResearch(studyHabits, 2, 600);
    ReceiveResearch(77, 1, 900);
    ReceiveResearch(studyHabits, 2, 300);
    const std::vector<LocalNotification> pending = notifications.Pending().Values();
    ASSERT_EQ(pending.size(), 2u);
    for (const LocalNotification& notification : pending) {
        // Tells the two apart by time: the replaced one is due after 300 seconds, the other after
        // 900. Id 77 has no name in the tables, so its text falls back to "Research".
        const bool isSooner = notification.deliveryTime < DateTime::UtcNow().AddSeconds(301);
        EXPECT_EQ(notification.body,
                  std::string(isSooner ? "Study Habits level 2" : "Research level 1") + " is ready to complete!");
    }
    // An empty list means that nothing is running, so nothing may be announced any more.
    Receive(R"({"researches": []})");
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

// A token needs a running research. The call also carries the level and the expected end, both
// taken from that research.
TEST_F(ResearchTest, ATokenSpeedsUpARunningResearchAndFailsOnAnother) {
    ReceiveResearch(studyHabits, 2, 600);
    const CounterUnit& token = *TechTreeStore::Tables().items[101];
    ResearchSpeedupTokenConsumptionController controller;
    Outcome<> outcome;
    controller.Consume(token, 3, *TrackerOf(studyHabits), outcome.Success(), outcome.Failure());
    ExpectCall("game/requirement/speedup_research_with_tokens/",
               {{"research_id", studyHabits},
                {"level", 2},
                {"speedup_token_id", 101},
                {"amount", 3},
                {"expected_completion_date", TrackerOf(studyHabits)->FinishTime()}})
        .Answer();
    EXPECT_TRUE(outcome.answer.Is<Ref<ResearchResponsePacket>>());

    // Research 302 was never started. The client finds this out by itself and reports the failure
    // without a call, which the last check confirms.
    controller.Consume(token, 1, *TrackerOf(powerTools), outcome.Success(), outcome.Failure());
    EXPECT_THAT(outcome.failures, ElementsAre("This research is no longer running."));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(ResearchTest, ARequirementServesAsAReward) {
    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(RewardType::REQUIREMENT);
    EXPECT_EQ(factory.GetDetail(borrowedDesk)->assetName, "Research/Icons/SecondDesk");
    EXPECT_TRUE(factory.ShouldDisplayReward(borrowedDesk));
    EXPECT_FALSE(factory.ShouldDisplayReward(900));
    // An unknown id gives no detail, but still a sort key, so a list of rewards can be sorted
    // without a check for it.
    EXPECT_FALSE(factory.GetDetail(77));
    EXPECT_EQ(factory.GetSortKey(77), RewardSortKey(1, 1));

    std::vector<std::pair<int64_t, int64_t>> changes;
    const Callback<> stop = factory.AddObservationOnAmountChange(
        studyHabits, [&](int64_t before, int64_t after) { changes.emplace_back(before, after); });
    Receive(OwnedRequirement(studyHabits, 1));
    // Ends the observation before the second level arrives, so only the step from 0 to 1 may be
    // recorded.
    stop();
    Receive(OwnedRequirement(studyHabits, 2));
    EXPECT_THAT(changes, ElementsAre(std::pair(0, 1)));
}

} // namespace
} // namespace Pellory
