/*
 * Exercises rewards that become available with time: errands, clan chests and daily check-ins. The
 * tests feed JSON into the stores as pushes or as answers to expected calls, move the clock with
 * RunSeconds, and compare the stores with the badges, toasts, timers and pending notifications
 * that follow from them. The errand tests depend on the date of each packet, because the store
 * ignores one that is older than what it has.
 */
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/notifications/notification_producer_helper.h"
#include "game/events/model/checkin/check_in_api.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/clanchests/clan_reward_utility.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_badges.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/ui/checkin/daily_login_view_populator.h"
#include "game/events/ui/checkin/ui_check_in_service.h"
#include "tests/game/groups/social_fixture.h"

namespace Pellory {
namespace {

using ErrandTest = SocialTest;
using ClanChestTest = GameTest;
using CheckInTest = GameTest;

/// Returns an answer with two errands and two slots, so both can run at the same time. `first` has the dates of the
/// first errand.
std::string Errands(DictionaryRef first) {
    first.Set("id", 5);
    first.Set("quest_type", 6);
    first.Set("quest", DictionaryRef{{"title", "Laundry"}});
    // The second errand has no dates, so it stays available while the first one runs, finishes or
    // is collected.
    const ListRef quests{first, DictionaryRef{{"id", 6}, {"quest_type", 6}}};
    // The date is 10 in each packet built here. An equal date is still merged, so a test can send
    // several of them in a row, but not after a packet with a later date.
    const DictionaryRef packet{{"last_updated", 10}, {"city_quest_total_slots", 2}, {"city_quests", quests}};
    return ToJson(DictionaryRef{{"duration_quests", packet}});
}

TEST_F(ErrandTest, AnErrandIsStartedAnnouncedAndCollected) {
    ReceiveConfig(R"({"unfolding_overrides": {"DURATION_QUEST": 1}})");
    StartToasts(ToastType::DurationQuestReadyToCollect);
    Receive(Errands({}));
    const auto available = StartBadge<DurationQuestAvailableSlotBadgeDataSource>();
    const auto menu = StartBadge<CityDurationQuestTimerMenuButtonBadgeDataSource>();
    // Two free slots and two errands that haven't been started give 2.
    EXPECT_EQ(available->GetCount(), 2);

    const DictionaryRef running{{"start_date", Now()}, {"completion_date", Now() + 600}};
    DurationQuestService::StartDurationQuest(DurationQuestStore::Instance().cityQuestMap.At(5), {}, {});
    // The answer carries the start and completion dates, and it is the answer that makes the
    // errand run in the store.
    ExpectCall("game/duration_quests/start_city_quest/", {{"quest_instance_id", 5}}).Answer(Errands(running));
    // The same packet comes again as a push. It must leave the badges and the notification as the
    // answer alone would.
    Receive(Errands(running));
    const auto collectable = StartBadge<DurationQuestCollectableBadgeDataSource>();
    // Reads all three badges anew on each call, in the order available, collectable, menu.
    const auto counts = [&] { return std::vector{available->GetCount(), collectable->GetCount(), menu->GetCount()}; };
    EXPECT_THAT(counts(), ElementsAre(0, 0, 0)) << "though one slot is free: it has to be more than are running";
    // The id of the notification ends with the errand's id, 5, and its text starts with the
    // errand's title.
    EXPECT_EQ(
        notifications.Pending().At(NotificationProducerHelper::IdOf("DurationQuestComplete_CITY_TIMER_QUEST_5")).body,
        "Laundry is checked off your todo list. Be sure to collect your hard-earned rewards!");

    // The errand takes 600 seconds, so this passes its completion date by one.
    RunSeconds(601);
    RunSeconds(2);
    EXPECT_THAT(counts(), ElementsAre(0, 1, 1));
    // ElementsAre with one matcher also fails if the toast was shown twice.
    EXPECT_THAT(TakeToasts(), ElementsAre(testing::StartsWith("Laundry - checked off")));
    EXPECT_FALSE(isOutdated());

    DurationQuestService::CollectDurationQuest(DurationQuestStoreUtils::GetOngoingCityQuest(), {}, {});
    ExpectCall("game/duration_quests/collect_city_quest/", {{"quest_instance_id", 5}})
        .Answer(Errands({{"start_date", 1}, {"completion_date", 2}, {"collection_date", 3}}));
    EXPECT_TRUE(isOutdated());
    EXPECT_EQ(collectable->GetCount(), 0);
    // A collected errand gives its slot back, so both of the two are free again.
    EXPECT_EQ(DurationQuestStoreUtils::GetRemainingCityQuestSlots(), 2);
}

TEST_F(ErrandTest, AFinishedErrandCausesOneToastEvenIfTheClockIsSetBack) {
    ReceiveConfig(R"({"unfolding_overrides": {"DURATION_QUEST": 1}})");
    StartToasts(ToastType::DurationQuestReadyToCollect);
    const std::string errands = Errands({{"start_date", Now()}, {"completion_date", Now() + 5}});
    Receive(errands);
    const auto collectable = StartBadge<DurationQuestCollectableBadgeDataSource>();
    // The errand's id is the key of its tracker.
    const auto timer =
        TimerTrackingController::Instance().GetTracker(TimerType::QUESTING_CITY_DURATION_QUEST_ACTIVE, 5);
    // Small steps end the loop at most about a tenth of a second after the timer has finished, so
    // the clock is still close to the completion date when it is set back.
    while (timer->State() != TimerState::STATE_FINISHED)
        RunSeconds(0.1);
    // The errand was to finish 5 seconds after its start. Setting the server time back by 5 gives
    // it about 5 seconds to run again, and the 8 seconds below let it finish a second time.
    Receive(DictionaryRef{{"server_time", Now() - 5}});
    Receive(errands);
    RunSeconds(8);
    EXPECT_EQ(collectable->GetCount(), 1);
    // The completion date was passed twice, yet only the first time may cause a toast.
    EXPECT_EQ(TakeToasts().size(), 1);
}

TEST_F(ErrandTest, ARemovedErrandIsNeitherShownNorAnnounced) {
    Receive(Errands({{"start_date", Now()}, {"completion_date", Now() + 600}}));
    // Only the first errand has a completion date, so there is one notification and not two.
    EXPECT_EQ(notifications.Pending().Count(), 1);
    // The later date makes the store take the empty list, which removes both errands and has to
    // withdraw the notification with them.
    Receive(R"({"duration_quests": {"last_updated": 11, "city_quests": []}})");
    EXPECT_TRUE(notifications.Pending().IsEmpty());

    Receive(Errands({}));
    Receive(R"({"duration_quests": {"last_updated": 12, "city_quests": [
        {"id": 5, "quest_type": 6, "start_date": 1, "completion_date": 2, "collection_date": 3},
        {"id": 6, "quest_type": 6}]}})");
    // Errand 5 has a collection date and is therefore left out of the map, although the packet
    // lists it.
    EXPECT_THAT(DurationQuestStore::Instance().cityQuestMap.Keys(), ElementsAre(6)) << "though the server keeps both";
    EXPECT_EQ(DurationQuestStoreUtils::GetNumAvailableCityQuests(), 1);
}

TEST_F(ErrandTest, ACrewsErrandsAreMarkedOnlyForItsMembers) {
    ReceiveConfig(R"({"unfolding_overrides": {"DURATION_QUEST": 1}})");
    // Errand 5 is finished and errand 6 hasn't been started, so a member sees one of each, even
    // though there are three slots.
    Receive(R"({"duration_quests": {"last_updated": 12, "clan_quest_total_slots": 3, "clan_quests": [
        {"id": 5, "quest_type": 7, "start_date": 1, "completion_date": 2}, {"id": 6, "quest_type": 7}]}})");
    const auto available = StartBadge<DurationQuestAvailableSlotBadgeDataSource>();
    const auto collectable = StartBadge<DurationQuestCollectableBadgeDataSource>();
    const auto counts = [&] { return std::vector{available->GetCount(), collectable->GetCount()}; };
    EXPECT_THAT(counts(), ElementsAre(0, 0));
    // No new packet arrives between the checks. The badges have to follow the membership alone, in
    // both directions.
    Join(7, member);
    EXPECT_THAT(counts(), ElementsAre(1, 1));
    Leave();
    EXPECT_THAT(counts(), ElementsAre(0, 0));
}

TEST_F(ErrandTest, OnlyADatedPacketThatIsNotOlderIsMerged) {
    DurationQuestStore& store = DurationQuestStore::Instance();
    // Before the first packet the result is 0, while a packet without a refresh date makes it
    // nullopt, as checked below. Callers have to tell the two apart.
    EXPECT_EQ(DurationQuestStoreUtils::GetNextClanQuestRefresh(), 0);
    Receive(Errands({}));
    // Observes the packet only after the first one is in place, so that the count covers just the
    // two that must be ignored.
    Spy spy(store.durationQuestPacket);
    // This packet has no date, and the next one has 9, which is older than the stored 10. Merging
    // either would empty the errands.
    Receive(R"({"duration_quests": {"city_quests": []}})");
    Receive(R"({"duration_quests": {"last_updated": 9, "city_quests": []}})");
    EXPECT_EQ(spy.TakeCount(), 0);
    EXPECT_EQ(DurationQuestStoreUtils::GetNextClanQuestRefresh(), std::nullopt);

    // An equal date is accepted. The packet doesn't mention city_quests, so the errands stay,
    // unlike with the empty list further down.
    Receive(R"({"duration_quests": {"last_updated": 10, "clan_quest_update": {"next_refresh": 77}}})");
    EXPECT_THAT(store.cityQuestMap.Keys(), ElementsAre(5, 6));
    EXPECT_EQ(TimerTrackingController::Instance()
                  .GetTracker(TimerType::QUESTING_CLAN_DURATION_QUEST_REFRESH, 0)
                  ->FinishTime(),
              77);
    Receive(R"({"duration_quests": {"last_updated": 11, "city_quests": []}})");
    EXPECT_TRUE(store.cityQuestMap.IsEmpty());
}

TEST_F(ClanChestTest, OnlyTheAnswerToOpeningOneChestKeepsTheRestOfItsGroup) {
    ClanRewardStore& store = ClanRewardStore::Instance();
    // Chests 1 to 3 share clan_chest_id 1. Chest 4 has another one and shows that changes to the
    // first group leave it alone.
    ReceiveGameState(R"({"user_clan_chests": {"1": {"clan_chest_id": 1}, "2": {"clan_chest_id": 1},
                                              "3": {"clan_chest_id": 1}, "4": {"clan_chest_id": 2}}})");
    ClanRewardAPI::CollectClanChest(1, true, false, {}, {}, true);
    ExpectCall("game/clan_reward/open_user_clan_chest/",
               {{"instance_id", 1}, {"with_mail_receipt", true}, {"clear_on_open", false}})
        .Answer(R"({"user_clan_chests": {"1": {"clan_chest_id": 1, "collected": true}}})");
    // The answer names only chest 1, but 2 and 3 stay. Chest 1 stays too, as a collected chest
    // that no longer counts as unopened.
    EXPECT_THAT(store.chests.Keys(), ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(store.unopenedChestsByChestId.At(1).ToVector(), ElementsAre(2, 3));

    // The same kind of data as a push replaces the whole group: chests 1 and 3 vanish because they
    // aren't listed. Chest 2 is collected, so nothing unopened is left.
    Receive(R"({"user_clan_chests": {"2": {"clan_chest_id": 1, "collected": true}}})");
    EXPECT_THAT(store.chests.Keys(), ElementsAre(2, 4));
    EXPECT_TRUE(store.unopenedChestsByChestId.Get(1).IsEmpty());

    ClanRewardAPI::ClearAll(1, {}, {}, true);
    ExpectCall("game/clan_reward/clear_all_user_clan_chest/", {{"clan_chest_group_id", 1}})
        .Answer(R"({"user_clan_chests": {"2": null}})");
    EXPECT_TRUE(store.chestsByGroup.Get(1).IsEmpty());
}

TEST_F(ClanChestTest, UnopenedLoyaltyGiftsAreListedNewestFirstAndExpiredLast) {
    // Has to work before any chest has been received.
    EXPECT_THAT(ClanRewardStoreUtility::UnopenedLoyaltyGifts(), IsEmpty());
    Receive(R"({"user_clan_chests": {"1": {"instance_id": 1, "clan_chest_id": 2, "receive_date": 9, "expired_date": 10},
                                     "2": {"instance_id": 2, "clan_chest_id": 2, "receive_date": 5},
                                     "3": {"instance_id": 3, "clan_chest_id": 2, "receive_date": 7},
                                     "4": {"instance_id": 4, "clan_chest_id": 2, "collected": true}}})");
    const auto& chests = ClanRewardStore::Instance().chests;
    // Chest 1 has the latest receive date, 9, but expired at 10 and so comes last. Of the others,
    // 3 was received at 7 and 2 at 5. Chest 4 has been collected and is left out.
    EXPECT_EQ(ClanRewardStoreUtility::UnopenedLoyaltyGifts(), std::vector({chests.At(3), chests.At(2), chests.At(1)}));
}

TEST_F(CheckInTest, EachDayWaitsForItsTimeUntilTheTrackEnds) {
    // Builds a status in which the next check-in is `seconds` from the current time.
    const auto status = [](int day, int seconds) {
        const DictionaryRef members{{"track_id", 1},
                                    {"next_check_in_day", day},
                                    {"max_check_in_day", 30},
                                    {"next_check_in_time", Now() + seconds}};
        return ToJson(DictionaryRef{{"check_in_reward_status", members}});
    };
    const auto canCheckIn = [] {
        return UserCheckInRewardStatusExtension::CanCheckIn(*CheckInStore::Instance().checkInRewardStatus.Val());
    };
    ReceiveGameState(status(6, 0));
    EXPECT_TRUE(canCheckIn());

    CheckInAPI::CollectUserCheckInReward(false, {}, {});
    // The answer moves the status to day 7 and puts the next check-in 600 seconds ahead, which
    // starts the timer and schedules the notification.
    ExpectCall("game/check_in/collect_user_check_in_reward", {{"include_rewards", false}}).Answer(status(7, 600));
    // The key is the track_id from the status.
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::NEXT_CHECK_IN, 1);
    EXPECT_FALSE(canCheckIn());
    EXPECT_EQ(tracker->GetTimeRemaining(), 600);
    EXPECT_EQ(notifications.Pending().Count(), 1);
    RunSeconds(601);
    EXPECT_TRUE(canCheckIn());
    EXPECT_EQ(tracker->State(), TimerState::STATE_FINISHED);
    EXPECT_EQ(UICheckInService::GetRewardRevealType(7, 1), RewardRevealType::CHEST_OPENING);

    // With day 8 the track is over, although the status names a maximum of 30 and a time that is
    // 600 seconds ahead. The notification goes and the finish time falls back to 0.
    Receive(status(8, 600));
    EXPECT_TRUE(notifications.Pending().IsEmpty());
    EXPECT_EQ(tracker->FinishTime(), 0);
}

TEST_F(CheckInTest, AnOutdatedStatusIsRequestedAgain) {
    const auto status = [](int seconds) {
        const DictionaryRef members{{"track_id", 1},
                                    {"next_check_in_day", 1},
                                    {"max_check_in_day", 7},
                                    {"next_activate_time", Now() + seconds}};
        return ToJson(DictionaryRef{{"check_in_reward_status", members}});
    };
    Spy day;
    UICheckInService::ObserveNextDay(day.Observer());
    // The status becomes outdated after 5 seconds. After 4 there must be no request yet.
    Receive(status(5));
    RunSeconds(4);
    EXPECT_EQ(day.TakeCount(), 1);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    // The first run passes the 5 seconds, the second gives a repeated request the chance to
    // appear. ExpectCall takes one call, so another would be found by the last check.
    RunSeconds(2);
    RunSeconds(2);
    ExpectCall("game/check_in/get_user_check_in_reward_status", {{"include_rewards", false}}).Answer(status(600));
    RunSeconds(1);
    // Both statuses have day 1, yet the observer is told once more after the new one has arrived.
    EXPECT_EQ(day.TakeCount(), 1);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(CheckInTest, AStatusWithATooLargeDateNeverBecomesOutdated) {
    Receive(ToJson(DictionaryRef{{"check_in_reward_status", DictionaryRef{{"track_id", 1},
                                                                          {"next_check_in_day", 1},
                                                                          {"max_check_in_day", 7},
                                                                          {"next_activate_time", INT64_MAX}}}}));
    EXPECT_TRUE(UserCheckInRewardStatusExtension::CanCheckIn(*CheckInStore::Instance().checkInRewardStatus.Val()));
}

TEST(DailyLoginMilestones, AreEquallyFarFromEachOther) {
    const auto progress = &DailyLoginViewPopulator::GetMilestoneProgress;
    EXPECT_FLOAT_EQ(progress({7, 14}, 1), 0);
    // Each of the two milestones gets half of the bar. Day 10 has passed the first, which gives
    // 0.5, and is 3 of 7 days into the second half: 0.5 + 3/7/2, about 0.714.
    EXPECT_FLOAT_EQ(progress({7, 14}, 10), 0.5f + 3 / 7.f / 2);
    // A day after the last milestone stays at 1.
    EXPECT_FLOAT_EQ(progress({7, 14}, 15), 1);
    EXPECT_FLOAT_EQ(progress({}, 1), 1);
    // The first part begins at day 1, so a milestone on day 1 gives it a length of 0.
    EXPECT_FLOAT_EQ(progress({1, 7}, 1), 0) << "without a division by the first part's length";
}

TEST_F(CheckInTest, OnlyTheCurrentTrackSchedulesANotification) {
    // Track 2 needs rewards up to day 2, the next day in the status below.
    ReceiveTables(R"({"checkin_reward_tracks": {"2": {"id": 2, "rewards": {"1": {}, "2": {}}}}})");
    for (const int trackId : {1, 2}) {
        Receive({{"check_in_reward_status", DictionaryRef{{"track_id", trackId},
                                                          {"next_check_in_day", 2},
                                                          {"max_check_in_day", 7},
                                                          {"next_check_in_time", Now() + 600}}}});
        // In the second round the count has to stay 1: the notification of track 2 takes the place
        // of that of track 1.
        EXPECT_EQ(notifications.Pending().Count(), 1);
    }
}

} // namespace
} // namespace Pellory
