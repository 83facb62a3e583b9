/*
 * Checks the path of an authentication answer from the call into the stores, their observers and
 * the caller, and what the client says about itself when it sends such a call. Resume sends the
 * call and hands it to the test, which decides when and how it is answered; the result lands in
 * the shared outcome. Further tests cover the reports about slow calls, driven by a clock that the
 * test moves, and controllers that are registered before their manager exists.
 */
#include "game/boot/pellory_application.h"
#include "game/boot/pellory_game_state_observer.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/api/auth_api.h"
#include "game/core/records/game_state.h"
#include "game/core/records/login_packet.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/core/util/singleton_manager.h"
#include "net/remote_client_configuration.h"
#include "platform/device/crash_reporter.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PelloryApplicationTest : public GameTest {
protected:
    SentCall Resume() {
        // Empty arguments stand for a client that holds nothing yet.
        AuthAPI::ResumeConnection({}, {}, {}, 0, outcome.Success(), outcome.Failure());
        return TakeCall(AuthAPI::resumeConnectionPath);
    }

    Outcome<Ref<LoginPacket>> outcome;
};

TEST_F(PelloryApplicationTest, AnAnswerReachesTheStoresTheirObserversAndTheCallerInOneFrame) {
    Spy user(UserStore::Instance().observableGameUser);
    Spy states;
    PelloryGameStateObserver::gameStateObservable.Observe(states.Observer<const GameState*>());

    const SentCall call = Resume();
    EXPECT_TRUE(APIStatusManager::Instance().IsAPICallOnGoing(call.Path()));
    call.Answer(R"({"user": {"user_id": 1, "power": 12}, "game_state": {}, "cluster_id": 4})");

    // No frame is run between the answer and these checks, so the stores, the observers and the
    // caller must have been served by the time Answer returns.
    EXPECT_EQ(UserStore::Instance().GetGameUser()->power, 12u);
    EXPECT_EQ(user.TakeCount(), 1);
    EXPECT_EQ(states.TakeCount(), 1);
    EXPECT_EQ(outcome.answer->clusterId, 4);
    EXPECT_FALSE(APIStatusManager::Instance().IsAPICallOnGoing(call.Path()));

    Resume().Refuse("Too late");
    EXPECT_THAT(outcome.failures, ElementsAre("Too late"));
}

TEST_F(PelloryApplicationTest, AuthCallsSayWhatTheClientHolds) {
    const SentCall bare = Resume();
    EXPECT_EQ(bare.Field("version"), "1");
    EXPECT_EQ(bare.Field("notices_last_id_map"), "{}");
    // A value that the client lacks is left out of the call, where the notices map is sent even
    // when empty.
    for (const char* name : {"include_tech_tree", "quests_last_update_date", "existing_competition_instance_ids",
                             "competition_last_update_date"})
        EXPECT_EQ(bare.Field(name), std::nullopt) << name;

    // The map is sent as JSON with its keys as strings, and the list of ids is joined by commas.
    AuthAPI::ResumeConnection({{2, 30}}, 5, {7, 8}, 9, {}, {});
    const SentCall full = TakeCall(AuthAPI::resumeConnectionPath);
    EXPECT_EQ(full.Field("notices_last_id_map"), R"({"2":30})");
    EXPECT_EQ(full.Field("quests_last_update_date"), "5");
    EXPECT_EQ(full.Field("existing_competition_instance_ids"), "7,8");
    EXPECT_EQ(full.Field("competition_last_update_date"), "9");

    const Ref<TechTree> french = New<TechTree>();
    french->version = 8;
    french->techTreeLanguage = "fr";
    TechTreeStore::Instance().UpdateTechTree(french);
    AuthAPI::Login(outcome.Success(), outcome.Failure());
    const SentCall login = TakeCall("game/auth/oauth/");
    // Login gives version 0 although the store has just received version 8, which is in French.
    EXPECT_EQ(login.Field("version"), "0");
    EXPECT_EQ(login.Field("include_tech_tree"), "False");
}

TEST_F(PelloryApplicationTest, ANullUserSaysNothing) {
    Receive(R"({"user": null})");
    // The user from before stays in the store, since a null is not taken as a removal.
    EXPECT_EQ(UserStore::Instance().UserId(), playerId);
}

TEST_F(PelloryApplicationTest, SlowResumeCallsAreReportedByTheirDurationAlone) {
    // Returns what was reported during one resume call that took this long. Taking the reports
    // also empties the list for the next call.
    const auto resumeIn = [&](double seconds) {
        const SentCall call = Resume();
        clock.AdvanceSeconds(seconds);
        call.Answer();
        return CrashReporter::Instance().TakeExceptions();
    };
    // Drops whatever was reported while the fixture started up.
    CrashReporter::Instance().TakeExceptions();
    configuration->metricsEnabled = true;
    // Without the analytics app, even a call that is slow enough is not reported.
    PelloryApplication::Instance().analyticsApp = nullptr;
    EXPECT_THAT(resumeIn(10), IsEmpty());
    PelloryApplication::Instance().analyticsApp = New<Object>();
    EXPECT_THAT(resumeIn(9), IsEmpty());
    // Nine seconds passed unreported and ten did not, so the limit lies above 9 and includes 10.
    EXPECT_THAT(resumeIn(10), ElementsAre("Long resuming call: 10.0 s"));

    // This call is left unanswered. It is reported by the time another call has been sent and
    // answered, with its age of 31 seconds.
    Resume();
    clock.SetUtcNow(clock.UtcNow().AddSeconds(31));
    AuthAPI::ShouldShowNuvoSignupInStore({}, {});
    ExpectCall("game/auth/should_show_nuvo_signup_in_store").Answer();
    EXPECT_THAT(CrashReporter::Instance().TakeExceptions(), ElementsAre("Resuming call not returned: 31.0 s"));
}

class ToolManager : public SingletonManager<ToolManager, int, Object> {};

TEST_F(PelloryApplicationTest, ControllersWaitForTheirManagerButNotThroughARestart) {
    const Ref<Object> early = New<Object>();
    ToolManager::RegisterController(1, New<Object>());
    // No manager exists yet, so the controllers wait. A second one under the same key replaces the
    // first.
    ToolManager::RegisterController(1, early);
    EXPECT_EQ(ToolManager::GetController(1), early);

    const Handle<ToolManager> manager = SceneNode::Create("Tools")->AddComponent<ToolManager>();
    EXPECT_EQ(ToolManager::GetController(1), early);
    // The manager takes its controllers with it: they do not return to waiting, although early
    // itself is still alive.
    manager->DestroyImmediately();
    EXPECT_FALSE(ToolManager::GetController(1));

    // This one waits for a manager again, and stopping the application must drop it, so that it
    // does not reach the next run.
    ToolManager::RegisterController(2, early);
    StopApplication();
    EXPECT_FALSE(ToolManager::GetController(2));
}

} // namespace
} // namespace Pellory
