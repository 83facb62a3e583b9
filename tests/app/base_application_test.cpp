/*
 * Checks the life of an application: its delayed initialisation, a subscription that reconnects
 * with growing delays, and pausing, quitting and restarting. `WatchedApplication` counts the calls
 * that matter, and the fixture's helpers wait for these counters and for the server's sockets.
 * Tests that need a connection begin with `Subscribe`, which logs in first.
 */
#include "app/feedback_api.h"
#include "app/stores/base_auth_store.h"
#include "engine/frame/frame_loop.h"
#include "net/remote_client.h"
#include "observation/observer_controller.h"
#include "platform/runtime_platform.h"
#include "tests/app/application_fixture.h"
#include "tests/observation/journal.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::HasSubstr;

class WatchedApplication : public TestApplication {
public:
    using TestApplication::TestApplication;

    // Replaces the inherited version without calling it, unlike the two counting overrides below,
    // which pass the call on.
    void Initialize() override { ++initializeCount; }
    std::string GetBundleIdentifier() const override { return bundleIdentifier; }

    void RestartSubscription(bool force) override {
        ++restartCount;
        TestApplication::RestartSubscription(force);
    }

    void OnSubscriptionDisconnected() override {
        ++disconnectCount;
        TestApplication::OnSubscriptionDisconnected();
    }

    std::string bundleIdentifier = "org.example.game";
    int initializeCount = 0;
    int restartCount = 0;
    int disconnectCount = 0;
};

class Application : public ApplicationTest {
protected:
    [[nodiscard]] bool AwaitSubscription() {
        // Waits for both the client and the server. The client can notice that the socket is open before the server
        // counts it.
        return RunUntil([&] { return app->GetRemoteClient().IsSubscribing() && server.CountSockets() > 0; });
    }

    // Sets the counter back to 0, so that the next wait sees only a new disconnect. The result is
    // false if none comes in time or if several were counted.
    [[nodiscard]] bool AwaitDisconnect() {
        return RunUntil([&] { return app->disconnectCount > 0; }) && std::exchange(app->disconnectCount, 0) == 1;
    }

    void Subscribe() {
        LogIn();
        app->StartSubscription();
        ASSERT_TRUE(AwaitSubscription());
    }

    // Checks the delay from both sides. For 8 seconds, no restart may come in the first 7.9, and
    // exactly one in the last 0.1. Call it directly after `AwaitDisconnect`, because the delay
    // runs from the disconnect.
    void ExpectRestartAfter(double seconds) {
        app->restartCount = 0;
        RunSeconds(seconds - 0.1);
        EXPECT_EQ(app->restartCount, 0) << seconds;
        RunSeconds(0.1);
        EXPECT_EQ(app->restartCount, 1) << seconds;
    }

    Handle<WatchedApplication> app = StartApplication<WatchedApplication>();
    Journal journal;
};

TEST_F(Application, InitialisesAFrameLaterAndASecondOneMakesNothing) {
    // The stores exist as soon as the application is created, while `Initialize` waits for the
    // next frame.
    const BaseAuthStore* store = BaseAuthStore::TryInstance();
    ASSERT_NE(store, nullptr);
    const Handle<WatchedApplication> second = StartApplication<WatchedApplication>();
    EXPECT_EQ(app->initializeCount, 0);
    RunFrames();
    EXPECT_EQ(app->initializeCount, 1);
    // The second component is gone after the frame, and the first one and its store are still the
    // instances.
    EXPECT_FALSE(second);
    EXPECT_EQ(BaseApplication::TryInstance(), app.Get());
    EXPECT_EQ(BaseAuthStore::TryInstance(), store);
}

TEST_F(Application, DescribesTheClient) {
    // The package name is the part of the bundle identifier after the last dot, or all of it if
    // there is no dot.
    EXPECT_EQ(app->PackageName(), "game");
    app->bundleIdentifier = "plain";
    EXPECT_EQ(app->PackageName(), "plain");

    // The platform changes while the application runs, so the channel must not be fixed at the
    // start.
    SetCurrentPlatform(RuntimePlatform::IOS);
    EXPECT_EQ(app->ChannelId(), 12);
    SetCurrentPlatform(RuntimePlatform::Android);
    EXPECT_EQ(app->ChannelId(), 16);
}

TEST_F(Application, ReconnectsEverMoreSlowlyUntilItSucceeds) {
    Subscribe();
    server.SetOnline(false);
    // The delay doubles from 8 to 64 and then stays at 100, where doubling would give 128.
    for (const int seconds : {8, 16, 32, 64, 100, 100}) {
        ASSERT_TRUE(AwaitDisconnect());
        ExpectRestartAfter(seconds);
    }
    // The last restart of the loop has failed as well. The next one is due in another 100 seconds,
    // and by then the server is back.
    ASSERT_TRUE(AwaitDisconnect());
    server.SetOnline(true);
    RunSeconds(100);
    ASSERT_TRUE(AwaitSubscription());

    server.CloseSockets();
    ASSERT_TRUE(AwaitDisconnect());
    // The successful connection has reset the delay, so it begins at 8 again and not at 100.
    ExpectRestartAfter(8);
}

TEST_F(Application, StaysDisconnectedOnceStoppedEvenWithAReconnectPending) {
    Subscribe();
    app->StopSubscription(/*mayReconnect=*/false);
    ASSERT_TRUE(AwaitDisconnect());
    // 20 seconds are well beyond the first reconnect delay of 8.
    RunSeconds(20);

    Subscribe();
    // The lost connection schedules a reconnect in 8 seconds, and the stop has to cancel it while
    // it is pending.
    server.DropSockets();
    ASSERT_TRUE(AwaitDisconnect());
    app->StopSubscription(/*mayReconnect=*/false);
    RunSeconds(20);
    // The counter is not reset anywhere in this test, so it covers both stops.
    EXPECT_EQ(app->restartCount, 0);
}

TEST_F(Application, APauseStopsTheSubscriptionAndAResumeSurvivesItsListeners) {
    Subscribe();
    app->OnLogin();
    app->OnDidOnPause.Add(journal.Entry("did pause"));
    app->OnApplicationPaused.Add(journal.Entry("paused"));
    // Added before "did resume", so its error keeps that listener from running. The separate event
    // `OnApplicationResumed` must still be raised, and the subscription must still come back.
    app->OnDidOnResume.Add([] { throw Error("clumsy listener"); });
    app->OnDidOnResume.Add(journal.Entry("did resume"));
    app->OnApplicationResumed.Add(journal.Entry("resumed"));

    FrameLoop::SetPaused(true);
    EXPECT_EQ(journal.Take(), "did pause; paused");
    EXPECT_TRUE(app->Pausing() && !app->LoginCompleted());
    ASSERT_TRUE(RunUntil([&] { return server.CountSockets() == 0; }));

    LogCapture log;
    FrameLoop::SetPaused(false);
    EXPECT_EQ(journal.Take(), "resumed");
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("clumsy listener")));
    EXPECT_TRUE(!app->Pausing() && app->LoginCompleted());
    EXPECT_TRUE(AwaitSubscription());
}

// Is a component, an observer and a singleton at once, so that a single journal shows in which
// order these three systems let go of it.
struct Bystander : Component, IObserver, IClearableSingleton {
    explicit Bystander(Journal& journal) : journal(journal) {}

    void OnDisable() override { journal.Write("disabled"); }
    void StartObservation() override {}
    void StartLateObservation() override { journal.Write("logged in"); }
    void StopObservation() override { journal.Write("stopped"); }
    void PreSingletonInstanceClear() override { journal.Write("pre-cleared"); }
    void ClearSingletonInstance() override {}

    Journal& journal;
};

TEST_F(Application, QuitsInOrder) {
    const Ref<Bystander> bystander = SceneNode::Create("Bystander")->AddComponent<Bystander>(journal);
    app->GetObserverController().AddObserver(bystander);
    SingletonUtility::RegisterSingleton(bystander);
    app->OnApplicationQuitEvent.Add(journal.Entry("quit"));
    LogIn();

    FrameLoop::Quit();
    // Only the beginning is compared, which leaves open what the bystander hears after
    // "pre-cleared".
    EXPECT_THAT(journal.Take(), testing::StartsWith("logged in; quit; disabled; stopped; pre-cleared"));
    EXPECT_FALSE(app);
}

TEST_F(Application, ARestartTakesTheClientAndItsUnansweredCallsWithIt) {
    LogIn();
    const std::string path = "game/feedback/debug_info/";
    // Holds the answer back until `ReleaseDelayed`, so the call is still open when the application
    // stops.
    server.Inject(path, LocalServer::Fault::Delay());
    const Handle<RemoteClient> client = &app->GetRemoteClient();
    // Serves as both callbacks, because neither success nor failure may reach a caller whose
    // client is gone.
    const auto unexpected = [](const auto&...) { ADD_FAILURE(); };
    app->GetFeedbackAPI().SendDebugInfo("NaN", {app, unexpected}, {app, unexpected});
    // Without this wait, the application could stop before the request has reached the server.
    ASSERT_TRUE(RunUntil([&] { return !server.Requests(path).empty(); }));
    EXPECT_EQ(server.Requests(path)[0].body, "debug_info=NaN");

    StopApplication();
    EXPECT_FALSE(client);
    // The late answer now meets no client, and a new application must still be able to log in and
    // subscribe.
    server.ReleaseDelayed();
    app = StartApplication<WatchedApplication>();
    Subscribe();
}

} // namespace
} // namespace Nuvo
