/*
 * Shows rewarded videos through a scripted ad service and checks what follows from each way they
 * can end. The first tests use RewardedVideoController alone, for sound, timing and loading. The
 * later ones go through UIRewardedVideoService, which asks the server for the current watches,
 * reuses or requests a ticket, shows the video and then lets the ticket be redeemed. Frames have
 * to run before a show so that a video can load.
 */
#include "engine/sound/sound_engine.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/store/model/video/rewarded_video_controller.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/format.h"
#include "tests/game/harness/game_fixture.h"
#include "ui/views/view_controller.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using Texts = std::vector<std::string>;
using RewardedVideoTest = GameTest;

TEST_F(RewardedVideoTest, EveryShowIsAnsweredOnceWithTheSoundBackOn) {
    using enum AdService::Viewing;
    for (const AdService::Viewing viewing : {ClosedEarly, FailsToDisplay, Watched}) {
        RunFrames(2);
        adService.viewing = viewing;
        std::vector<bool> answers;
        RewardedVideoController::Instance().ShowRewardedVideo([&](bool watched) { answers.push_back(watched); },
                                                              "Shop");
        EXPECT_TRUE(SoundEngine::IsMuted());
        RunFrames(2);
        // Comparing with a list of one element checks the value and also that the callback ran
        // exactly once.
        EXPECT_EQ(answers, std::vector{viewing == Watched});
        EXPECT_FALSE(SoundEngine::IsMuted());
    }
}

TEST_F(RewardedVideoTest, IsRewardedAtItsEndAndNoSooner) {
    RunFrames(2);
    adService.videoSeconds = 5;
    bool isWatched = false;
    RewardedVideoController::Instance().ShowRewardedVideo([&](bool watched) { isWatched = watched; }, "Shop");
    // After 4 of 5 seconds nothing may be rewarded yet. The next 1.2 seconds carry the video past
    // its end.
    RunSeconds(4);
    EXPECT_NEAR(adService.SecondsLeft(), 1, 0.1);
    EXPECT_FALSE(isWatched);
    RunSeconds(1.2);
    EXPECT_TRUE(isWatched);
}

TEST_F(RewardedVideoTest, WaitsLongerAfterEachFailedLoad) {
    adService.loadFailure = "No fill";
    RunFrames();
    // Tries fail for the first 2.5 seconds and could succeed afterwards. With a constant wait of
    // up to 5 seconds, one would fall between 2.5 and 5 and bring a video. None is there until the
    // last stretch, so the wait has grown.
    RunSeconds(2.5);
    adService.loadFailure.reset();
    RunSeconds(2.5);
    EXPECT_FALSE(RewardedVideoController::Instance().IsRewardedVideoAvailable());
    RunSeconds(2.5);
    EXPECT_TRUE(RewardedVideoController::Instance().IsRewardedVideoAvailable());
}

TEST_F(RewardedVideoTest, ReusesAnOpenTicketAndStopsAtTheLimit) {
    const char* watchesCall = "game/rewarded_video/get_current_rewarded_video_watches/";
    ReceiveConfig(R"({"rewarded_video_watch_limits_by_type": {"1": 1}})");
    const auto view = SceneNode::Create("View")->AddComponent<ViewController>();
    // The address of the view becomes the placement reported to the ad service, as the last check
    // shows.
    view->viewAddress = "Research";
    Texts heard;
    const auto show = [&] {
        UIRewardedVideoService::ShowRewardedVideoWithWatchLimit(
            *view, RewardedVideoRewardType::SPEEDUP, 2, 101, "speedup", nullptr,
            [&](const Ref<RewardedVideoWatch>& ticket) { heard.push_back(ticket->ticketId); },
            [&] { heard.push_back("failed"); });
    };

    show();
    // This open ticket belongs to target 7, not 101, so it cannot be reused and a new one is
    // requested. It is not redeemed, so it does not use up the limit of 1 either.
    ExpectCall(watchesCall).Answer(R"({"rewarded_video_watches": {"1": [{"target_type": 2, "target_key": 7}]}})");
    ExpectCall("game/rewarded_video/request_ticket_for_target/",
               {{"reward_type", 1}, {"target_type", 2}, {"target_key", 101}, {"timestamp", Now()}})
        .Answer(R"({"ticket_id": "new"})");
    RunFrames(2);

    show();
    // The redeemed watch alone reaches the limit of 1, but the open ticket for target 101 may
    // still be used. The type is given by name here and by number above, and both are understood.
    ExpectCall(watchesCall).Answer(R"({"rewarded_video_watches": {"SPEEDUP": [
            {"redeemed": true}, {"target_type": 2, "target_key": 101, "ticket_id": "open"}]}})");
    RunFrames(2);

    // The third show fails at once, without waiting for the server, and no third video appears.
    show();
    EXPECT_EQ(heard, (Texts{"new", "open", "failed"}));
    EXPECT_EQ(adService.shownPlacements, (Texts{"Research", "Research"}));
}

TEST_F(RewardedVideoTest, AWatchedSpeedupRedeemsItsTicket) {
    const int end = Now() + 600;
    // Doubled braces come out of Format as single ones. Both timers get the same end, which the
    // redeeming calls must repeat as expected_completion_date.
    ReceiveGameState(Format(R"({{"researches": [{{"research_id": 301, "level": 2, "completion_date": {0} }}],
        "constructions": {{"1": {{"land_id": 1, "level_regen_unit_id": 1, "level": 2, "completion_date": {0} }} }} }})",
                            end));
    const auto view = SceneNode::Create("View")->AddComponent<ViewController>();
    // Leads one speedup up to the end of its video, or into the middle of it if videoSeconds is
    // long. What is sent after that is left for the caller to check.
    const auto watchFor = [&](TimerType type, int id) {
        RunFrames(2);
        UIRewardedVideoService::SpeedupWithRewardedVideo(*TimerTrackingController::Instance().GetTracker(type, id),
                                                         nullptr, *view, nullptr);
        TakeCall("game/rewarded_video/get_current_rewarded_video_watches/").Answer();
        TakeCall("game/rewarded_video/request_ticket_for_target/").Answer(R"({"ticket_id": "t"})");
        RunFrames(2);
    };

    watchFor(TimerType::RESEARCH, 301);
    ExpectCall("game/item/speedup_research_rewarded_video/",
               {{"ticket_id", "t"}, {"research_id", 301}, {"level", 2}, {"expected_completion_date", end}})
        .Answer();
    watchFor(TimerType::CONSTRUCTION, 1);
    ExpectCall("game/city/speedup_building_construction_rewarded_video/",
               {{"ticket_id", "t"}, {"land_id", 1}, {"expected_completion_date", end}})
        .Answer();

    // A video closed early yields no reward, so the ticket must not be redeemed.
    adService.viewing = AdService::Viewing::ClosedEarly;
    watchFor(TimerType::RESEARCH, 301);
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/item/speedup_research_rewarded_video/")));

    adService.viewing = AdService::Viewing::Watched;
    adService.videoSeconds = 5;
    watchFor(TimerType::CONSTRUCTION, 1);
    // Arrives while the five-second video still runs and ends the construction now. When the video
    // finishes there is nothing left to speed up, so no redeeming call may follow.
    Receive(Format(R"({{"constructions": {{"1": {{"completion_date": {0} }} }} }})", Now()));
    clock.AdvanceSeconds(5);
    RunFrames(2);
    EXPECT_THAT(UntakenCalls(),
                testing::Not(testing::Contains("game/city/speedup_building_construction_rewarded_video/")))
        << "somebody has helped to finish it";
}

TEST_F(RewardedVideoTest, TheServerIsAskedWhetherAReachedLimitStillHolds) {
    ReceiveConfig(R"({"rewarded_video_watch_limits_by_type": {"1": 1}})");
    Receive(R"({"rewarded_video_watches": {"1": [{"redeemed": true}]}})");
    // The empty answer changes nothing, so the limit still holds in the second round and the
    // server is asked again after five minutes. The empty list then lifts the limit, and the
    // asking stops.
    for (const char* answer : {"", R"({"rewarded_video_watches": {"1": []}})"}) {
        EXPECT_TRUE(RewardedVideoService::HasReachedWatchLimitForType(RewardedVideoRewardType::SPEEDUP));
        RunSeconds(301);
        TakeCall("game/rewarded_video/get_current_rewarded_video_watches/").Answer(answer);
    }
    EXPECT_FALSE(RewardedVideoService::HasReachedWatchLimitForType(RewardedVideoRewardType::SPEEDUP));
    RunSeconds(301);
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(RewardedVideoTest, ARestartInTheMiddleBringsTheSoundBack) {
    RunFrames(2);
    adService.videoSeconds = 5;
    RewardedVideoController::Instance().ShowRewardedVideo({}, "Shop");
    // Stops the application while the video plays and the sound is muted, so the video's own
    // ending never gets to restore it.
    StopApplication();
    SetUp();
    EXPECT_FALSE(SoundEngine::IsMuted());
}

} // namespace
} // namespace Pellory
