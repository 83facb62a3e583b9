#pragma once

#include "app/base_application.h"
#include "tests/engine/engine_fixture.h"
#include "tests/localserver/test_server.h"

namespace Nuvo {

/// An application whose only stores are those of `src/app/`.
class TestApplication : public BaseApplication {
public:
    explicit TestApplication(Ref<RemoteClientConfiguration> configuration) : configuration(std::move(configuration)) {}

    Ref<RemoteClientConfiguration> ServerConfiguration() const override { return configuration; }

private:
    Ref<RemoteClientConfiguration> configuration;
};

/// A running engine and a local server, for tests of stores and calls. Call `StartApplication()` first.
class ApplicationTest : public EngineTest {
protected:
    void TearDown() override;

    /// Creates the application. Its constructor receives the configuration that makes it use `server`.
    template <class Application = TestApplication>
    Handle<Application> StartApplication() {
        return CreateApplicationNode()->AddComponent<Application>(LoadConfiguration());
    }

    /// Ends the application and removes all stores, as a restart does. Saved files stay.
    void StopApplication();

    /// Logs in as a new player, without sending a request.
    LocalServer::TestPlayer LogIn();

    /// Runs the hooks for the members of this JSON object, as if the server had answered with it. Observers are
    /// notified in the next frame.
    void Deliver(std::string_view json);
    /// Does the same as `Deliver`, and then runs the next frame.
    void Receive(std::string_view json);

    LocalServer::TestServer server;

private:
    Handle<SceneNode> CreateApplicationNode();
    Ref<RemoteClientConfiguration> LoadConfiguration();
};

} // namespace Nuvo
