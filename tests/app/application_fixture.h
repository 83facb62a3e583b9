#pragma once

#include "app/base_application.h"
#include "tests/engine/engine_fixture.h"
#include "tests/localserver/test_server.h"

namespace Nuvo {

/// An application with nothing but the base stores.
class TestApplication : public BaseApplication {
public:
    explicit TestApplication(Ref<RemoteClientConfiguration> configuration) : configuration(std::move(configuration)) {}

    Ref<RemoteClientConfiguration> ServerConfiguration() const override { return configuration; }

private:
    Ref<RemoteClientConfiguration> configuration;
};

/// A running engine and a local server, for tests of stores and calls. Start with `StartApplication()`.
class ApplicationTest : public EngineTest {
protected:
    void TearDown() override;

    /// `Application` is constructed from the configuration that leads to `server`.
    template <class Application = TestApplication>
    Handle<Application> StartApplication() {
        return CreateApplicationNode()->AddComponent<Application>(LoadConfiguration());
    }

    /// Ends the application and every store as a restart does. The data folder stays.
    void StopApplication();

    /// As a new player, without any request.
    LocalServer::TestPlayer LogIn();

    /// Feeds the hooks as an answer of the server would. Observers hear of it in the next frame.
    void Deliver(std::string_view json);
    /// `Deliver`, and that frame.
    void Receive(std::string_view json);

    LocalServer::TestServer server;

private:
    Handle<SceneNode> CreateApplicationNode();
    Ref<RemoteClientConfiguration> LoadConfiguration();
};

} // namespace Nuvo
