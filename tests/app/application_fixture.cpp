/*
 * Starts and ends a test application against the local server, and feeds it logins and answers
 * without network requests. `TearDown` and tests that restart share `StopApplication`, while the
 * last two functions prepare what the `StartApplication` template needs.
 */
#include "tests/app/application_fixture.h"

#include "app/auth/login_auth.h"
#include "app/stores/base_auth_store.h"
#include "app/stores/base_records.h"
#include "foundation/routines/coroutine_runner.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"

namespace Nuvo {

void ApplicationTest::TearDown() {
    StopApplication();
    // The override is static and outlasts a stop, so without this reset the next test would log in
    // with it.
    BaseAuthStore::overrideLogin = nullptr;
    EngineTest::TearDown();
}

void ApplicationTest::StopApplication() {
    // A test may have stopped the application already, so there may be none to clean.
    if (BaseApplication* application = BaseApplication::TryInstance())
        application->Clean();
    SingletonUtility::ClearSingletonInstances();
    RunFrames();
}

LocalServer::TestPlayer ApplicationTest::LogIn() {
    const LocalServer::TestPlayer player = server.CreatePlayer();
    BaseLoginPacket packet;
    packet.accessToken = player.accessToken;
    packet.refreshToken = player.refreshToken;
    BaseAuthStore::Instance().ProcessLoginPacket(packet);
    return player;
}

void ApplicationTest::Deliver(std::string_view json) {
    BaseApplication::Instance().GetRemoteClient().TriggerResponseHooks(Json::Parse(json));
}

void ApplicationTest::Receive(std::string_view json) {
    Deliver(json);
    RunFrames();
}

Handle<SceneNode> ApplicationTest::CreateApplicationNode() {
    // A second start in the same test reuses a runner that still exists.
    if (!CoroutineRunner::TryInstance())
        SceneNode::Create("CoroutineRunner")->AddComponent<CoroutineRunner>();
    return SceneNode::Create("Application");
}

Ref<RemoteClientConfiguration> ApplicationTest::LoadConfiguration() {
    return RemoteClientConfiguration::Load(server.WriteClientConfiguration());
}

} // namespace Nuvo
