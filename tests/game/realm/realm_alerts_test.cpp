/*
 * Checks how realm records sent to the client turn into timers, notifications, toasts and badge
 * counts. The tests build marches with Walk, pass them on with Send, SendGameState or Receive, let
 * time run, and then read the tracking controller, the pending notifications, the toast list or a
 * badge source. Records are matched by RealmKey, so sending a key again updates the object that
 * has it. Toasts are recorded only after StartToasts, and TakeToasts empties the list, so a check
 * covers just what came since the one before.
 */
#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_node.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/notifications/notification_producer_helper.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/ui/realm_badges.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "tests/game/realm/realm_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum TimerState;
using enum TimerType;

class RealmAlertsTest : public RealmTest {
protected:
    // Keys pair a type number with an id. Both cities share type 100 and take their owner's id.
    // Tracker looks a timer up by the id alone within a TimerType, so the timer of {220, 5} is
    // found under 5.
    static constexpr RealmKey myCity{100, playerId}, matesCity{100, mateId}, node{102, 30}, wonder{111, 40};

    void SetUp() override {
        Assets::Instantiate("Core/Toasts");
        RealmTest::SetUp();
    }

    /// Returns a march that sets out now and arrives in a minute.
    static DictionaryRef Walk(int ownerId, RealmKey key, RealmKey site, Intent intent,
                              const DictionaryRef& members = {}) {
        // The comma-separated text carries the owner in its fifth field and the intent in its
        // ninth. The empty fields must stay, because they hold the others in place. The first
        // field, Plaza, is the place name that some expected messages quote.
        const std::string description = Format("Plaza,,,7,{0},,,,{1},", ownerId, static_cast<int>(intent));
        const DictionaryRef march = MarchTo(site, ownerId, key, description,
                                            {{"owner_username", "Kit"},
                                             {"size", 3},
                                             {"departure_time", Now()},
                                             {"source_time", Now()},
                                             {"destination_time", Now() + 60},
                                             {"arrival_time", Now() + 60}});
        // Runs after the defaults, so a member given by a test replaces the default of the same
        // name. With arrival_time at Now() - 10, for example, the march has already arrived while
        // its other times stay as above.
        for (const auto& [name, value] : members)
            march.Set(name, value);
        return march;
    }

    // The result is empty once the controller has dropped the tracker. Tests that check the last
    // state of a dropped tracker take the reference beforehand, which keeps the object alive.
    static Ref<AbstractTimerTracker> Tracker(TimerType type, int64_t id) {
        return TimerTrackingController::Instance().GetTrackerObservableDictionary(type)->Get(id);
    }

    // Takes over the toast types before the producers start, so that no toast slips past the list.
    // Records that only set the scene are sent before this call, and the tests below expect no
    // toast for them.
    void StartToasts() {
        PelloryToastManager& manager = PelloryToastManager::Instance();
        for (const Ref<ToastAsset>& asset : manager.toastAssets) {
            manager.DisableToastType(asset->toastType, [this](const PelloryToastManager::Toast& toast) {
                toasts.push_back(toast.args.Get("message").ToString());
                return true;
            });
        }
        manager.StartProducers();
    }

    // Hands out the recorded texts and leaves an empty list, so the next check starts from
    // nothing.
    std::vector<std::string> TakeToasts() { return std::exchange(toasts, {}); }

    template <class Source>
    Handle<Source> StartBadge() {
        // The source sits on a node of its own and observes from the explicit call on, so a test
        // starts it before sending the marches it wants counted.
        const Handle<Source> source = SceneNode::Create("Badge")->AddComponent<Source>();
        source->StartObserving();
        return source;
    }

    const DictionaryRef rally{{"level", 2}};
    // Marks a march as standing at its site: the badge test no longer counts an attacker sent with
    // it, and counts an idle march only with it.
    const DictionaryRef inSite{{"stationing_model_type", 1}};
    std::vector<std::string> toasts;
};

TEST_F(RealmAlertsTest, ARallyWaitsThenWalksAndGetsAFreshTrackerForTheWayHome) {
    // Departure is now, the walk starts 20 seconds later and arrival comes after 60, so the delay
    // lasts 20 seconds and the walk 60 - 20 = 40.
    const DictionaryRef march =
        Walk(playerId, {220, 5}, node, Intent::RALLY_PVE, {{"level", 2}, {"source_time", Now() + 20}});
    Send({march});
    const auto shownTimer = [] {
        return MarchExtension::GetActivityOrMarchTimerTracker(*Store().marches.At({220, 5}));
    };
    const auto delayTimer = Tracker(REALM_MARCH_DELAY, 5), walkTimer = Tracker(REALM_USER_MARCH_REUSABLE, 5);
    EXPECT_EQ(delayTimer->GetDuration(), 20);
    EXPECT_EQ(walkTimer->GetDuration(), 40);
    EXPECT_EQ(shownTimer(), delayTimer);

    // One second past the delay of 20. The same record then moves the display on to the walk
    // tracker, which has existed since the first Send.
    RunSeconds(21);
    Send({march});
    EXPECT_EQ(delayTimer->State(), STATE_CLEANED);
    EXPECT_EQ(shownTimer(), walkTimer);

    // The same key now heads for the city. The old tracker is cleaned instead of rewound, so
    // whoever held it must ask for the shown tracker again.
    Send({Walk(playerId, {220, 5}, myCity, Intent::RALLY_PVE)});
    EXPECT_EQ(walkTimer->State(), STATE_CLEANED);
    EXPECT_EQ(shownTimer()->State(), STATE_RUNNING);

    // The deletion must take effect even though the same batch carries a march of type 299, a type
    // that gets no timer.
    Send({Deletion({220, 5}), Walk(playerId, {299, 6}, node, Intent::IDLE)});
    EXPECT_FALSE(Tracker(REALM_USER_MARCH_REUSABLE, 5));
}

TEST_F(RealmAlertsTest, AStationedMarchCountsUpAndAnActivityRunsToItsStartAndThenItsEnd) {
    // This march arrived ten seconds ago and stays, so its timer counts up: those 10 seconds and
    // the 5 that run below give the 15 expected from GetTimeRemaining.
    Send({Walk(playerId, {220, 5}, node, Intent::IDLE, {{"stationing_model_type", 1}, {"arrival_time", Now() - 10}}),
          Record({304, 7}, {{"scheduled_time", Now() + 3}})});
    const auto stayTimer = Tracker(REALM_USER_MARCH_REUSABLE, 5),
               gatheringTimer = Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 7);
    EXPECT_EQ(gatheringTimer->State(), STATE_RUNNING);
    Spy ticks;
    stayTimer->ObserveTicks(ticks.Observer());
    RunSeconds(5);
    EXPECT_GE(ticks.TakeCount(), 4);
    EXPECT_NEAR(stayTimer->GetTimeRemaining(), 15, 1);

    // The three seconds to the scheduled time are over. Now the record has a start and an end, and
    // the tracker taken earlier adopts the span between them, from -1 to 29 and thus 30 seconds,
    // instead of being replaced.
    Send({Record({304, 7}, {{"start_time", Now() - 1}, {"end_time", Now() + 29}})});
    EXPECT_EQ(gatheringTimer->State(), STATE_RUNNING);
    EXPECT_EQ(gatheringTimer->GetDuration(), 30);
    Send({Deletion({304, 7})});
    EXPECT_EQ(gatheringTimer->State(), STATE_CLEANED);

    // By the client's clock, this activity begins in one second. Its tracker must already count down to the end.
    Send({Record({304, 8}, {{"start_time", Now() + 1}, {"end_time", Now() + 31}})});
    // A countdown to the start would show about 1 here.
    EXPECT_NEAR(Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 8)->GetTimeRemaining(), 31, 1);
}

TEST_F(RealmAlertsTest, OnlyThePlayersTimersAndNotificationsOutlastAPause) {
    const DictionaryRef times{{"start_time", Now() - 1}, {"end_time", Now() + 50}};
    const DictionaryRef myMarch = Walk(playerId, {220, 1}, node, Intent::GATHERING);
    // Ids 1, 2 and 4 belong to the player, 3 and 5 to a stranger. Marches and activities are told
    // apart by these ids in the checks below.
    Send({myMarch, Walk(playerId, {220, 2}, node, Intent::IDLE), Walk(strangerId, {220, 3}, node, Intent::IDLE),
          Owned(playerId, {304, 4}, times), Owned(strangerId, {304, 5}, times)});
    const auto keptTimer = Tracker(REALM_USER_MARCH_REUSABLE, 1), endedTimer = Tracker(REALM_USER_MARCH_REUSABLE, 2);
    const auto strangersTimer = Tracker(REALM_USER_MARCH_REUSABLE, 3);

    FrameLoop::SetPaused(true);
    EXPECT_FALSE(Tracker(REALM_USER_MARCH_REUSABLE, 3) || Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 5));
    EXPECT_TRUE(Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 4));
    // The pause takes the stranger's tracker out of the dictionary but does not clean it, so a
    // reference held elsewhere still reads as running.
    EXPECT_EQ(strangersTimer->State(), STATE_RUNNING);
    EXPECT_TRUE(notifications.Pending().Contains(
        NotificationProducerHelper::GetId(NotificationType::MarchArrived, RealmKey(220, 1))));

    FrameLoop::SetPaused(false);
    // This full state names march 1 alone, so what it leaves out counts as gone: the tracker of
    // march 2 is cleaned, and gathering 4 loses its timer and notification. Tracker 1 must remain
    // the same object, so that those who hold it stay up to date.
    SendGameState({myMarch});
    EXPECT_EQ(Tracker(REALM_USER_MARCH_REUSABLE, 1), keptTimer);
    EXPECT_EQ(endedTimer->State(), STATE_CLEANED);
    EXPECT_FALSE(Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 4));
    const auto isPending = [this](NotificationType type, RealmKey key) {
        return notifications.Pending().Contains(NotificationProducerHelper::GetId(type, key));
    };
    EXPECT_TRUE(isPending(NotificationType::MarchArrived, {220, 1}));
    EXPECT_FALSE(isPending(NotificationType::MarchArrived, {220, 2})) << "it ended during the pause";
    EXPECT_FALSE(isPending(NotificationType::ResourceGatheringComplete, {304, 4}));
}

TEST_F(RealmAlertsTest, WhatIsOfAnUnknownTypeHasNoTimerAndHarmsNobody) {
    // These two lie 4294967295 apart, more than a 32-bit int can hold. The durations computed from
    // them below must still not come out as 0.
    constexpr int farPast = INT32_MIN, farFuture = INT32_MAX;
    Send({Walk(strangerId, {299, 1}, node, Intent::IDLE), Record({399, 2}),
          Walk(playerId, {220, 3}, {102, 5}, Intent::GATHERING,
               {{"departure_time", farPast}, {"source_time", farPast}, {"arrival_time", farFuture}}),
          Record({304, 4}, {{"start_time", farPast}, {"end_time", farFuture}})});
    // Both records are stored all the same, since At finds them; they merely have no timer to
    // show.
    EXPECT_FALSE(MarchExtension::GetActivityOrMarchTimerTracker(*Store().marches.At({299, 1})));
    EXPECT_FALSE(ActivityExtension::GetActivityTimerTracker(*Store().activities.At({399, 2})));
    EXPECT_NE(Tracker(REALM_USER_MARCH_REUSABLE, 3)->GetDuration(), 0);
    EXPECT_NE(Tracker(REALM_ACTIVITY_RESOURCE_GATHERING, 4)->GetDuration(), 0);

    const March& march = *Store().marches.At({220, 3});
    // The rewards are keyed by march id, here 3, and have a type that is not known. The cap check
    // must then answer false, and the hero's asset must name a sprite that can really be found,
    // not just a text that isn't empty.
    Receive(R"({"user_march_rewards": {"3": [{"reward_type": 9999, "reward_id": 1, "amount": 3}]}})");
    EXPECT_FALSE(MarchExtension::IsOverCap(march));
    EXPECT_FALSE(march.PrimaryHeroTierDisplayedAsset().empty());
    EXPECT_TRUE(Assets::Find<Sprite>(march.PrimaryHeroTierDisplayedAsset()));
}

TEST_F(RealmAlertsTest, TheShieldTimerFollowsTheCity) {
    Send({Owned(playerId, myCity, {{"state", 1}, {"state_expiry_time", Now() + 30}})});
    // The shield's end arrives both as the expiry of the city's state and in the user's own city
    // entry. The tracker is listed under the city's id, which is playerId.
    Receive({{"user_city", DictionaryRef{{"site_object_id", playerId}, {"shield_expiry_time", Now() + 30}}}});
    EXPECT_TRUE(TimerTrackingController::Instance().IsTrackerAvailable(SHIELD_EXPIRY));
    EXPECT_FALSE(TimerTrackingController::Instance().IsTrackerAvailable(SHIELD_PREVENTION_EXPIRY));
    EXPECT_NEAR(Tracker(SHIELD_EXPIRY, playerId)->GetDuration(), 30, 1);
    RunSeconds(31);
    // A timer that runs out is finished and can still be looked up, whereas one whose subject is
    // deleted is cleaned.
    EXPECT_EQ(Tracker(SHIELD_EXPIRY, playerId)->State(), STATE_FINISHED);
}

TEST_F(RealmAlertsTest, NotificationsComeAndGoWithMarchesAndGatherings) {
    const auto bodies = [this] {
        std::vector<std::string> texts;
        for (const auto& [id, notification] : notifications.Pending())
            texts.push_back(notification.body);
        return texts;
    };
    // March 3 arrived a second ago, so there is nothing left to announce. It went to the same node
    // as march 1 and would bring the same text, which Times(1) rules out.
    Send({Walk(playerId, {220, 1}, node, Intent::GATHERING), Walk(playerId, {220, 2}, myCity, Intent::IDLE),
          Walk(playerId, {220, 3}, node, Intent::IDLE, {{"arrival_time", Now() - 1}}),
          Owned(playerId, {304, 4}, {{"end_time", Now() + 50}})});
    for (const char* text :
         {"Your Razeze has reached Plaza, come check in on them!",
          "Your Razeze has returned home, come see how they are doing.", "Your Razeze has finished their side hustle!"})
        EXPECT_THAT(bodies(), testing::Contains(text).Times(1));

    Send({Deletion({220, 1}), Deletion({220, 2}), Deletion({304, 4})});
    EXPECT_THAT(bodies(), testing::Not(testing::Contains(testing::StartsWith("Your Razeze"))));
}

TEST_F(RealmAlertsTest, MarchesOfOthersAreAnnounced) {
    // These records set the scene for the cases: Mo is the owner name of matesCity, Tower the name
    // of wonder, and X: 3 Y: 4 the place of gathering 8.
    Send({Owned(playerId, myCity), Owned(mateId, matesCity, {{"owner_username", "Mo"}}),
          Owned(mateId, wonder, {{"name", "Tower"}}),
          Owned(playerId, {301, 7}, {{"start_time", Now() - 1}, {"end_time", Now() + 50}}),
          Owned(playerId, {304, 8}, {{"x", 3}, {"y", 4}})});
    StartToasts();
    // The cases use march ids 1 to 7, so none updates another. Owner and key type vary along with
    // the intent: DEFENSIVE_REINFORCE reads as help from a mate's 220 and as spying from a
    // stranger's 201.
    const std::pair<DictionaryRef, std::string> cases[] = {
        {Walk(mateId, {220, 1}, node, Intent::OFFENSIVE_REINFORCE_PVE_RALLY), "Kit is coming to join your rally!"},
        {Walk(strangerId, {220, 2}, node, Intent::GATHERING,
              {{"stationing_model_type", 3}, {"destination_x", 3}, {"destination_y", 4}}),
         "Kit has taken the job at X: 3 Y: 4 before your Razeze got there!"},
        {Walk(mateId, {220, 3}, myCity, Intent::DEFENSIVE_REINFORCE), "Kit is coming to help defend your home!"},
        {Walk(strangerId, {201, 4}, myCity, Intent::DEFENSIVE_REINFORCE), "Kit is coming to spy on your home!"},
        {Walk(mateId, {208, 5}, node, Intent::RALLY_PVE, rally),
         "Kit is gathering a group to attack Plaza. Join the rally!"},
        {Walk(strangerId, {220, 6}, matesCity, Intent::RALLY_PVP, rally),
         "Kit is gathering a group to attack your Crewmate Mo!"},
        {Walk(strangerId, {208, 7}, wonder, Intent::RALLY_PVP, rally),
         "Kit is gathering a group to attack your Crew's landmark, Tower!"},
    };
    for (const auto& [march, text] : cases) {
        Send({march});
        EXPECT_THAT(TakeToasts(), ElementsAre(text));
        // The same record a second time is no news and must stay silent.
        Send({march});
        EXPECT_THAT(TakeToasts(), IsEmpty()) << text;
    }
    // March 99 matches the third case apart from its id, and that case did raise a toast. Here it
    // shares a batch with march 98, which set out 11 seconds ago.
    Send({Walk(mateId, {220, 98}, myCity, Intent::DEFENSIVE_REINFORCE, {{"source_time", Now() - 11}}),
          Walk(mateId, {220, 99}, myCity, Intent::DEFENSIVE_REINFORCE)});
    EXPECT_THAT(TakeToasts(), IsEmpty()) << "old news silences what comes with it";

    // The player walks to the node of the mate's rally, march 5 from the cases above. When march 5
    // then turns to another site, its rally counts as cancelled.
    Send({Walk(playerId, {220, 8}, node, Intent::OFFENSIVE_REINFORCE_PVE_RALLY)});
    Send({Walk(mateId, {208, 5}, matesCity, Intent::RALLY_PVE, rally)});
    EXPECT_THAT(TakeToasts(), ElementsAre("Kit has cancelled the group attack on Plaza."));

    // Three successive states of one march give two toasts. The list is read once after all three,
    // so the test fixes the order of the toasts but not which state raised which.
    Send({Walk(mateId, {208, 9}, wonder, Intent::RALLY_PVP, {{"stationing_model_type", 3}})});
    Send({Walk(mateId, {208, 9}, wonder, Intent::RALLY_PVP, inSite)});
    Send({Walk(mateId, {208, 9}, wonder, Intent::RALLY_PVP, {{"state", 3}, {"state_expiry_time", Now() + 9}})});
    EXPECT_THAT(TakeToasts(), ElementsAre("Kit has captured the landmark Plaza for your Crew!",
                                          "Another user has taken the landmark Plaza from your Crew!"));
}

TEST_F(RealmAlertsTest, OneToastStandsForAllAttackersAndEachIsCountedUntilTheyArrive) {
    Send({Owned(playerId, myCity)});
    StartToasts();
    const auto attacks = StartBadge<IncomingAttackBadgeDataSource>();
    const auto idle = StartBadge<IdleMarchBadgeDataSource>();

    Send({Walk(strangerId, {220, 1}, myCity, Intent::SOLO_PVP)});
    EXPECT_THAT(TakeToasts(), ElementsAre("Kit is coming to attack your home!"));
    // A second attacker raises the count but no further toast. Of the two idle marches only number
    // 3 counts, because number 4 is still on its way.
    Send({Walk(strangerId, {220, 2}, myCity, Intent::SOLO_PVP), Walk(playerId, {220, 3}, node, Intent::IDLE, inSite),
          Walk(playerId, {220, 4}, node, Intent::IDLE)});
    EXPECT_THAT(TakeToasts(), IsEmpty());
    EXPECT_EQ(attacks->GetCount(), 2);
    EXPECT_EQ(idle->GetCount(), 1);

    // Attackers keep coming while the game is paused, so the badge still counts them.
    FrameLoop::SetPaused(true);
    EXPECT_EQ(attacks->GetCount(), 2);
    FrameLoop::SetPaused(false);
    // The full state names both attackers but not the player's marches, so attacks stay at 2 and
    // idle falls to 0. Attackers known from before the pause are not announced again.
    SendGameState({Owned(playerId, myCity), Walk(strangerId, {220, 1}, myCity, Intent::SOLO_PVP),
                   Walk(strangerId, {220, 2}, myCity, Intent::SOLO_PVP)});
    EXPECT_THAT(TakeToasts(), IsEmpty());
    EXPECT_EQ(attacks->GetCount(), 2);
    EXPECT_EQ(idle->GetCount(), 0);

    Send({Deletion({220, 1}), Walk(strangerId, {220, 2}, myCity, Intent::SOLO_PVP, inSite)});
    EXPECT_EQ(attacks->GetCount(), 0) << "who has arrived is coming no more";
    // March 2 still stands in the city, so this one joins an attack that was already announced.
    // Once both are deleted, the next attacker raises a toast again.
    Send({Walk(strangerId, {220, 5}, myCity, Intent::SOLO_PVP)});
    EXPECT_THAT(TakeToasts(), IsEmpty()) << "somebody is still there";
    Send({Deletion({220, 2}), Deletion({220, 5})});
    // The owner's name has the form of a markup tag. HasSubstr asks that its characters reach the
    // message and leaves open what surrounds them.
    Send({Walk(strangerId, {220, 5}, myCity, Intent::SOLO_PVP, {{"owner_username", "<size=900>"}})});
    EXPECT_THAT(TakeToasts(), ElementsAre(testing::HasSubstr("<size=900>")));

    Send({Deletion({220, 5})});
    // Null takes away the owner's id and name, and the message then uses the march's own name.
    Send({Walk(strangerId, {250, 6}, myCity, Intent::SOLO_PVP,
               {{"owner_user_id", Value()}, {"owner_username", Value()}, {"name", "A Raccoon"}})});
    EXPECT_THAT(TakeToasts(), ElementsAre("A Raccoon is coming to attack your home!"));
}

TEST_F(RealmAlertsTest, AnAttackOnTheHomeIsAnnouncedBesideOneOnAnIdleHero) {
    constexpr RealmKey lobby{104, 50};
    Send({Owned(playerId, myCity), Walk(playerId, {220, 3}, lobby, Intent::IDLE, inSite)});
    StartToasts();
    // Replaces the text made by Walk: the player's id stands in the eighth field, which Walk
    // leaves empty, and the intent stays in the ninth.
    const std::string description = Format("Plaza,,,,,,,{0},{1},3", playerId, static_cast<int>(Intent::IDLE_ATTACK));
    Send({Walk(strangerId, {220, 1}, lobby, Intent::IDLE_ATTACK,
               {{"description", description}, {"arrival_time", Now() + 10}})});
    EXPECT_THAT(TakeToasts(), IsEmpty());
    // The attack on the hero is still under way and arrives first, after 10 seconds against 60. A
    // second attacker of the same target would stay silent, as in the test above, but the home is
    // a different target.
    Send({Walk(strangerId, {220, 2}, myCity, Intent::SOLO_PVP)});
    EXPECT_THAT(TakeToasts(), ElementsAre("Kit is coming to attack your home!"));
}

TEST_F(RealmAlertsTest, AReportThatCompletesAsWithdrawnIsAnnounced) {
    StartToasts();
    Receive(R"({"encounter_reports": [{"instance_id": 7, "attacker_id": 9, "attacker_name": "Kit", "defender_id": 1,
                                       "is_rally": true, "result": 7}]})");
    EXPECT_THAT(TakeToasts(), IsEmpty());

    auto& reports = RealmActivityReportStore::Instance().encounterReportsByInstanceId;
    // Works on a copy, so the stored report keeps its state until Put swaps in the completed one.
    // Put bypasses Receive, so the test runs the frames itself before it looks for the toast.
    const Ref<EncounterReport> completed = New<EncounterReport>(*reports.At(7));
    completed->completed = true;
    reports.Put(7, completed);
    RunFrames();
    EXPECT_THAT(TakeToasts(), ElementsAre("Kit has cancelled the group attack on you."));
}

} // namespace
} // namespace Pellory
