/*
 * Checks how notices are collected per category, when gaps in their ids lead to a poll, and which
 * toasts and badge counts follow. Ids in a category are expected to be consecutive, so a jump
 * marks notices that have not arrived. NoticePollController waits a few seconds for them and then
 * polls, besides a periodic poll about every 300 seconds. Most timing tests therefore start with
 * StartPolling and then move time on with RunSeconds.
 */
#include "game/chat/model/chat_badges.h"
#include "game/chat/model/notice_poll_controller.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/notice_store_utils.h"
#include "game/core/stores/connectivity_store.h"
#include "game/realm/model/realm_store.h"
#include "tests/game/groups/social_fixture.h"

namespace Pellory {
namespace {

constexpr const char* pollPath = "game/poll/notices/";

class NoticesTest : public SocialTest {
protected:
    // The map's key is the category's number as text. Each message is its own id, so toasts can be
    // told apart. The username holds a tag and a placeholder, to show that neither is interpreted
    // in a toast.
    static std::string Notices(NoticeCategory category, NoticeType type, const std::vector<int>& ids) {
        const ListRef notices;
        for (const int id : ids) {
            const DictionaryRef data{{"message", std::to_string(id)}, {"username", "<i>{0}"}};
            notices.Add(DictionaryRef{{"id", id}, {"type", type}, {"category", category}, {"data", data}});
        }
        return Json::Write(
            DictionaryRef{{"notices_map", DictionaryRef{{std::to_string(static_cast<int>(category)), notices}}}});
    }

    static std::string Sales(const std::vector<int>& ids) {
        return Notices(NoticeCategory::ALLY, NoticeType::ALLY_SOLD, ids);
    }

    /// Starts to poll for notices. The latest notice about allies has the id 4.
    void StartPolling() {
        // The id 4 is stored before the controller starts, so later ids are measured against it.
        Receive(Sales({4}));
        ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
        // The subscription is reported as up beforehand, because the controller does not poll
        // while it is down.
        SceneNode::Create("Notices")->AddComponent<NoticePollController>();
        RunFrames();
    }

    // Allies are category 2. For id 4 the expected field is {"0":0,"1":0,"2":4}, the other
    // categories having received nothing.
    SentCall ExpectPollAfter(int id) {
        return ExpectCall(pollPath, {{"notices_last_id_map", Format(R"({{"0":0,"1":0,"2":{0}}})", id)}});
    }

    void StartToastsFromAsset(ToastType type, const char* body) {
        const Ref<ToastAsset> asset = New<ToastAsset>();
        asset->toastType = type;
        asset->singular.body = body;
        auto& assets = PelloryToastManager::Instance().toastAssets;
        // The asset goes to the front, so a lookup from the start meets it before others of the
        // same type.
        assets.insert(assets.begin(), asset);
        StartToasts(type);
    }

    // Looks at the calls without taking them, so a later ExpectPollAfter can still find one.
    bool IsPolling() { return std::ranges::count(UntakenCalls(), pollPath) > 0; }
};

TEST_F(NoticesTest, AGapIsPolledAndWhatDoesNotComeIsGivenUp) {
    StartPolling();
    StartToasts(ToastType::AllySold);
    // After 4, the ids 5 and 9 leave 6, 7 and 8 open; 7 then arrives by itself.
    Receive(Sales({5, 9}));
    Receive(Sales({7}));
    RunSeconds(4);
    EXPECT_FALSE(IsPolling());

    RunSeconds(2);
    // The poll asks from 5, just below the oldest open id 6. The answer repeats 7 and 9, which
    // must not raise toasts again, and lacks 8. That id is then given up, so no poll follows and
    // the next start is 9.
    ExpectPollAfter(5).Answer(Sales({6, 7, 9}));
    EXPECT_THAT(TakeToasts(), ElementsAre("5", "9", "7", "6"));
    RunSeconds(60);
    EXPECT_FALSE(IsPolling());
    EXPECT_EQ(NoticeStoreUtils::GetNoticeIdsToPoll().At(2), 9);
}

TEST_F(NoticesTest, AGapThatOpensDuringAPollGetsItsOwn) {
    StartPolling();
    Receive(Sales({6}));
    RunSeconds(6);
    const SentCall first = ExpectPollAfter(4);
    // Id 7 goes missing after the first poll was sent, so that poll's answer proves nothing about
    // it. It must not be given up, and a second poll starts from 6.
    Receive(Sales({8}));
    first.Answer(Sales({5, 6}));
    RunSeconds(6);
    ExpectPollAfter(6);
}

TEST_F(NoticesTest, AGapThatOpensDuringThePeriodicPollIsNotLeftToTheNext) {
    StartPolling();
    RunSeconds(301);
    const SentCall periodic = ExpectPollAfter(4);
    // The periodic poll is still unanswered when id 5 goes missing. The gap gets its own poll
    // within seconds, instead of waiting for the next period.
    Receive(Sales({6}));
    RunSeconds(6);
    ExpectPollAfter(4);
}

TEST_F(NoticesTest, ADeviceClockThatIsSetBackPutsOffNoPoll) {
    StartPolling();
    // If the interval were measured with this clock, the periodic poll would come an hour late.
    clock.SetUtcNow(clock.UtcNow().AddHours(-1));
    RunSeconds(301);
    ExpectPollAfter(4);
}

TEST_F(NoticesTest, AHugeJumpOfTheIdsIsOneGap) {
    StartPolling();
    // The jump leaves 5 to 1,999,999,999 open. Kept as a range, this is a single entry; one entry
    // per id would fill the memory. Id 1,000,000 splits it into two ranges.
    Receive(Sales({2'000'000'000}));
    Receive(Sales({1'000'000}));
    EXPECT_EQ(NoticeStore::Instance().missingNoticeIdsToTimestamps.at(NoticeCategory::ALLY).Count(), 2);
    EXPECT_EQ(NoticeStoreUtils::OldestMissingNoticeIds().At(2), 5);
    // An id at the edge of a range shortens it, so the oldest open id moves from 5 to 6.
    Receive(Sales({5}));
    EXPECT_EQ(NoticeStoreUtils::OldestMissingNoticeIds().At(2), 6);
}

TEST_F(NoticesTest, AFailedPollKeepsTheGapForThePeriodicOne) {
    StartPolling();
    Receive(Sales({6}));
    RunSeconds(6);
    ExpectPollAfter(4).Refuse("Busy");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("Error when polling notices: Busy")));
    // 6 + 293 = 299 seconds have passed, so the failed poll was not retried on its own. Two
    // seconds later the periodic one is due and still asks from 4.
    RunSeconds(293);
    EXPECT_FALSE(IsPolling());
    RunSeconds(2);
    ExpectPollAfter(4);
}

TEST_F(NoticesTest, NothingIsPolledForAGapThatClosesOrWhileTheSubscriptionIsDown) {
    StartPolling();
    Receive(Sales({6}));
    // Id 5 closes the gap before the waiting time is over, which cancels the poll.
    Receive(Sales({5}));
    RunSeconds(10);
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(false);
    Receive(Sales({8}));
    // This exceeds both the waiting time for a gap and the period of the regular poll.
    RunSeconds(400);
    EXPECT_FALSE(IsPolling());
}

TEST_F(NoticesTest, ViewingOnlyRaisesTheMarkButTheServerMayLowerIt) {
    const auto badge = StartBadge<CombatNoticeBadgeDataSource>();
    Receive(Notices(NoticeCategory::COMBAT, NoticeType::COMBAT, {1, 2, 3}));
    EXPECT_EQ(badge->GetCount(), 3);

    // The mark goes to 2, leaving notice 3 unread. The following 1 is lower, so it changes nothing
    // and sends no call.
    NoticeStore::Instance().SetLastViewedId(NoticeCategory::COMBAT, 2);
    NoticeStore::Instance().SetLastViewedId(NoticeCategory::COMBAT, 1);
    ExpectCall("game/message/set_notices_last_viewed_id/", {{"category", 1}, {"last_viewed_id", 2}});
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    EXPECT_EQ(badge->GetCount(), 1);

    // The server's value is taken even though it is lower than the local mark, and all three
    // notices count again.
    Receive(R"({"notices_last_viewed_id_map": {"1": 0}})");
    EXPECT_EQ(badge->GetCount(), 3);
}

TEST_F(NoticesTest, ABattleIsAnnouncedInTheToastsOwnWords) {
    StartToastsFromAsset(ToastType::BattleComplete, "It is over.");
    Receive(Notices(NoticeCategory::COMBAT, NoticeType::COMBAT, {1}));
    EXPECT_THAT(TakeToasts(), ElementsAre("It is over."));
}

TEST_F(NoticesTest, ADefaultNoticeIsViewedOnceToastedFromItsAsset) {
    StartToastsFromAsset(ToastType::Scouted, "{1} scouted your {2}");

    Receive(Notices(NoticeCategory::DEFAULT, NoticeType::SCOUTED, {1}));
    // {1} is filled with the username, whose own {0} stays literal. The notice names no building,
    // so {2} becomes the general word "building". Once toasted, the notice no longer counts as
    // new.
    EXPECT_THAT(TakeToasts(), ElementsAre("<i>{0} scouted your building"));
    EXPECT_EQ(NoticeStoreUtils::GetNewOtherNoticeCount(), 0);
}

TEST_F(NoticesTest, AReinforcementToastsByWhoseMarchItIs) {
    StartToastsFromAsset(ToastType::IncomingAttackOnDefendedCity, "{2}, held by {1}, is attacked");
    StartToastsFromAsset(ToastType::DefensiveReinforcementReturn, "{1} left {2}");
    StartToastsFromAsset(ToastType::DefensiveReinforcementRecall, "{2} recalled {1}");
    // One march is stored twice: under id 1 among the player's marches and under id 2 among those
    // of others. Its size of 30 stands for the troops in the texts, not the 10 in the description.
    const auto march = FromJson<Ref<March>>(R"({"size": 30, "owner_username": "Al", "description": "Bo,,,,,,,,10"})");
    RealmStore::Instance().userMarches.Put({MarchType::USER_REUSABLE, 1}, march);
    RealmStore::Instance().marches.Put({MarchType::USER_REUSABLE, 2}, march);

    // For type 45, the player's own march 1 reports a return and march 2 a recall by its owner. Of
    // the two notices of type 14, only one raises a toast. The unknown march 3, the notice without
    // data and the null entry stay silent.
    Receive(R"({"notices_map": {"0": [null, 
        {"id": 1, "type": 14, "data": {"march_id": 1}}, {"id": 2, "type": 14, "data": {"march_id": 2}},
        {"id": 3, "type": 45, "data": {"march_id": 1}}, {"id": 4, "type": 45, "data": {"march_id": 2}},
        {"id": 5, "type": 45, "data": {"march_id": 3}}, {"id": 6, "type": 45}]}})");
    EXPECT_THAT(TakeToasts(), ElementsAre("Bo, held by 30, is attacked", "30 left Bo", "Al recalled 30"));
}

TEST_F(NoticesTest, AGiftToastsOnlyWhileGiftingIsUnfolded) {
    StartToastsFromAsset(ToastType::GiftReceived, "sent you a gift");
    Receive(Notices(NoticeCategory::DEFAULT, NoticeType::GIFT_REQUEST_RECEIVED, {1}));
    // The first gift notice has arrived before this setting, so it raises a toast; the second
    // comes after it and must not.
    ReceiveConfig(R"({"unfolding_overrides": {"GIFTING": 0}})");
    Receive(Notices(NoticeCategory::DEFAULT, NoticeType::GIFT_REQUEST_RECEIVED, {2}));
    EXPECT_THAT(TakeToasts("title"), ElementsAre("<i>{0}"));
}

TEST_F(NoticesTest, OnlyTheCountOfATransientNoticeIsAFormat) {
    StartToasts(ToastType::ClanTimerHelpReceived);
    Receive(R"({"transient_notices": [{"type": 1}, {"type": 34, "message_plural": "B{o helped {0} times"}]})");
    EXPECT_EQ(toasts.size(), 1u);
    // The stray brace in "B{o" has to survive while {0} remains a working placeholder, so that the
    // count can be filled in later.
    EXPECT_EQ(Format(TakeToasts("message_plural").at(0), 2), "B{o helped 2 times");
}

} // namespace
} // namespace Pellory
