/*
 * Changes a preference, triggers an occasion for saving and reads the file itself, so a value that
 * exists only in memory does not pass. Quitting is checked more closely: the file must be up to
 * date before the components hear of the quit, and must also hold what they change then.
 */
#include "engine/frame/frame_loop.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_node.h"
#include "runtime/files.h"
#include "tests/engine/engine_fixture.h"

namespace Engine {
namespace {

using PreferenceSaving = EngineTest;

std::string ReadPreferences() {
    return ReadFile(DeviceStorage::DataFolder() / "preferences.json");
}

TEST_F(PreferenceSaving, HappensSoonAfterAChangeAndAtPauseAndQuit) {
    const std::pair<const char*, std::function<void()>> occasions[] = {
        {"soon", [&] { RunSeconds(1); }},
        {"pause", [] { FrameLoop::SetPaused(true); }},
        {"quit", FrameLoop::Quit},
    };
    for (const auto& [name, happen] : occasions) {
        // All passes use the same key with a new value, so text left by an earlier occasion cannot
        // satisfy the check.
        DeviceStorage::Preferences().Set("occasion", name);
        happen();
        EXPECT_THAT(ReadPreferences(), testing::HasSubstr(name));
    }
}

TEST_F(PreferenceSaving, DoesNotWaitForAnythingElseAtQuitButMissesNothingEither) {
    struct SlowToLeave : Component {
        void OnApplicationQuit() override {
            // The first save must already have happened here, so a slow component cannot delay it.
            // The change below then needs a second save.
            EXPECT_THAT(ReadPreferences(), testing::HasSubstr("latest"));
            DeviceStorage::Preferences().Set("change", "parting");
        }
    };
    SceneNode::Create("a")->AddComponent<SlowToLeave>();
    DeviceStorage::Preferences().Set("change", "latest");
    FrameLoop::Quit();
    EXPECT_THAT(ReadPreferences(), testing::HasSubstr("parting"));
}

} // namespace
} // namespace Engine
