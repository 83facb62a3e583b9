/*
 * Plays through tutorial progress against a small set of tables: server updates, completion
 * reports with retries, checkpoints and conversations kept on the device, and restarts of the
 * application. The fixture loads the tables before each test and again in a restart, while the
 * game state has to be received by the test itself. Calls to the server are recorded and must be
 * taken or expected by a test; a check for untaken calls then proves that nothing else was sent.
 * Time passes when a test runs seconds, which is how waits and expiries are reached.
 */
#include "app/base_application.h"
#include "app/storage/base_user_key_value_storage.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/tutorial/tutorial_service.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "game/story/records/tutorial_hook.h"
#include "tests/game/harness/game_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* completionPath = "game/tutorial/set_tutorial_stage/";

class TutorialStoreTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Track 2 has three active stages and an inactive fourth one. Checkpoints 1 and 2 belong
        // to its stage 1 and checkpoint 3 to its stage 2. No stage has a checkpoint 4, and there
        // is no track 9, so tests use these numbers for unknown content.
        ReceiveTables(R"({"tutorials": {"2": {
            "1": {"tutorial_track": 2, "tutorial_stage": 1, "active": true, "triggers": [{"trigger_type": 1}],
                  "hooks": [{"hook_type": 3000, "int_parameter1": 1, "int_parameter2": 1},
                            {"hook_type": 3000, "int_parameter1": 2, "int_parameter2": 1}]},
            "2": {"tutorial_track": 2, "tutorial_stage": 2, "active": true,
                  "hooks": [{"hook_type": 3000, "int_parameter1": 3, "int_parameter2": 1}]},
            "3": {"tutorial_track": 2, "tutorial_stage": 3, "active": true},
            "4": {"tutorial_track": 2, "tutorial_stage": 4}},
            "8": {"1": {"tutorial_track": 8, "tutorial_stage": 1}}}})");
    }

    static TutorialStore& Store() { return TutorialStore::Instance(); }
    static const TutorialStage& Stage(int number) { return *TechTreeStore::Tables().tutorials[2].At(number); }

    // Without minutes the checkpoint has no expiry, which differs from an expiry of zero.
    static void Mark(int id, bool onDevice, std::optional<int> minutes = {}) {
        TutorialCheckpointHook hook;
        hook.intParameter1 = id;
        hook.intParameter2 = onDevice;
        hook.expireAfterMinutes = minutes;
        TutorialService::MarkTutorialCheckpoint(hook);
    }

    // Injects the same conversation twice and completes it once. The queue must then be empty, so
    // the second injection may not add an entry. The queue must also be empty beforehand, because
    // the entry at index 0 is taken to be this conversation.
    static void Play(int track, int stage) {
        const auto conversation = New<TutorialConversation>();
        conversation->tutorialTrack = track;
        conversation->tutorialStage = stage;
        conversation->tutorialSubStep = 1;
        ConversationStore::Instance().InjectTutorialConversation(conversation);
        ConversationStore::Instance().InjectTutorialConversation(conversation);
        ConversationStore::Instance().conversationsByPriority[0]->PostComplete(nullptr);
        EXPECT_TRUE(ConversationStore::Instance().conversationsByPriority.IsEmpty());
    }

    // Runs the whole setup again, because the tables have to be received anew after a stop. What
    // was written to the device's storage is still there.
    void Restart() {
        StopApplication();
        SetUp();
    }
};

TEST_F(TutorialStoreTest, AStageNeedsItsTriggersAndMustBeActive) {
    // Without a list of active triggers, the stage can start just as if the initial trigger were
    // active. An explicit empty list means that none is.
    EXPECT_TRUE(TutorialStageExtension::CanStart(Stage(1)));
    EXPECT_FALSE(TutorialStageExtension::CanStart(Stage(1), {}));
    EXPECT_TRUE(
        TutorialStageExtension::CanStart(Stage(1), {New<TutorialTrigger>(TutorialTriggerType::INITIAL_TRIGGER)}));
    // Stages 3 and 4 differ only in their number and the active flag, so the flag decides here.
    EXPECT_TRUE(TutorialStageExtension::IsComplete(Stage(3)));
    EXPECT_FALSE(TutorialStageExtension::IsComplete(Stage(4)));
}

TEST_F(TutorialStoreTest, ProgressOnlyGrowsAndALostStageIsReportedAgain) {
    // Track 9 isn't in the tables and is left out. Stage 2 has no completion date, so the current
    // stage is 1.
    ReceiveGameState(R"({"tutorial": {"2": {"1": {"completion_date": 1}, "2": {}}, "9": {"1": {}}}})");
    EXPECT_THAT(Store().userTutorials.Keys(), ElementsAre(2));
    EXPECT_EQ(Store().currentTutorialStage.At(2), 1);
    EXPECT_TRUE(Store().completedTutorials.IsEmpty());

    // Stage 2 is deleted while stage 3 is completed. That leaves a gap below the current stage,
    // and exactly one report, for stage 2, must fill it.
    Receive(R"({"tutorial": {"2": {"2": null, "3": {"completion_date": 1}}}})");
    Receive(R"({"tutorial": {"2": {"1": {"completion_date": 1}}}})");
    ExpectCall(completionPath, {{"tutorial_track", 2}, {"tutorial_stage", 2}});
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    Receive(R"({"tutorial": {"2": null}})");
    EXPECT_TRUE(Store().userTutorials.IsEmpty());
    // Deleting the track removes its records but doesn't lower the progress. The track counts as
    // completed at stage 3, since stage 4 isn't active.
    EXPECT_EQ(Store().currentTutorialStage.At(2), 3);
    EXPECT_TRUE(Store().completedTutorials.Contains(2));
}

TEST_F(TutorialStoreTest, AReportIsSentAgainWithGrowingWaitsUntilAccepted) {
    Outcome<> outcome;
    TutorialService::ReportTutorialStage(2, 1, outcome.Success(), outcome.Failure());
    // The wait doubles after each refusal and stops growing at 60 seconds.
    for (const double wait : {1, 2, 4, 8, 16, 32, 60, 60}) {
        TakeCall(completionPath).Refuse("Busy");
        // A report made during the wait must not send a call early. The checks lie 0.2 seconds
        // before and after the end of the wait, so the retry falls between them and is taken in
        // the next round.
        TutorialService::ReportTutorialStage(2, 1, outcome.Success(), outcome.Failure());
        RunSeconds(wait - 0.2);
        ASSERT_THAT(UntakenCalls(), IsEmpty()) << wait;
        RunSeconds(0.4);
    }
    TakeCall(completionPath).Answer();
    // Eight refusals give eight failures and the one answer gives one success, although nine
    // reports were made with these callbacks.
    EXPECT_EQ(outcome.failures.size(), 8u);
    EXPECT_EQ(outcome.successes, 1);
    TutorialService::ReportTutorialStage(2, 1);
    TakeCall(completionPath);
}

TEST_F(TutorialStoreTest, AReportCutOffByARestartCanBeMadeAgain) {
    for (int launch = 0; launch < 2; ++launch) {
        TutorialService::ReportTutorialStageStart(2, 1);
        TutorialService::ReportTutorialStage(2, 1);
        ExpectCall("game/tutorial/on_tutorial_stage_starts/", {{"tutorial_track", 2}, {"tutorial_stage", 1}});
        TakeCall(completionPath).Refuse("Busy");
        Restart();
        // Two seconds exceed the first wait of one second, so a retry that outlived the restart
        // would show up here. The second round proves that neither report is still held back as a
        // duplicate.
        RunSeconds(2);
        EXPECT_THAT(UntakenCalls(), IsEmpty());
    }
}

TEST_F(TutorialStoreTest, TheDeviceKeepsOnlyWhatIsReachedAndUnexpired) {
    ReceiveGameState("{}");
    // The last mark for checkpoint 1 has no expiry and replaces the one of a minute. Otherwise the
    // checkpoint would be gone after the 61 seconds below.
    Mark(1, false);
    Mark(1, true, 1);
    Mark(1, true);
    Mark(2, true, 1);
    Mark(3, true);
    Mark(4, false);
    EXPECT_THAT(Store().tutorialCheckpoints.Items(), ElementsAre(1, 2, 3, 4));
    Play(2, 1);
    Play(2, 2);
    Play(9, 1);

    RunSeconds(61);
    Restart();
    ReceiveGameState(R"({"tutorial": {}})");
    // Checkpoint 2 has expired, 3 belongs to a stage that isn't reached yet, and 4 was never meant
    // for the device. The stored null stands for no expiry. Of the conversations, stage 2 and the
    // unknown track 9 are dropped in the same way.
    EXPECT_THAT(Store().tutorialCheckpoints.Items(), ElementsAre(1));
    const auto& storage = BaseUserKeyValueStorage::Instance();
    EXPECT_EQ(storage.GetString("tutorial_checkpoints_dict"), R"({"1":null})");
    EXPECT_EQ(storage.GetString("tutorial_conversation_dictionary"), R"({"2":{"1":[1]}})");
}

TEST_F(TutorialStoreTest, AResumeAfterTenMinutesForgetsRecentConversations) {
    ReceiveGameState(R"({"tutorial": {}})");
    Play(2, 1);
    // The first resume comes after 330 seconds, the second after 660, which is past ten minutes.
    // The first one must not restart the count, or the second would see only 330 seconds again.
    for (const bool isForgotten : {false, true}) {
        RunSeconds(330);
        BaseApplication::Instance().OnApplicationResumed.Invoke();
        EXPECT_EQ(Store().sessionTutorialConversations.IsEmpty(), isForgotten);
    }
    EXPECT_TRUE(Store().storedTutorialConversations->Contains(2));
}

} // namespace

} // namespace Pellory
