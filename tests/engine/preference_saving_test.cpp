#include "engine/frame/frame_loop.h"
#include "runtime/files.h"
#include "tests/engine/engine_fixture.h"

namespace Engine {
namespace {

using PreferenceSaving = EngineTest;

TEST_F(PreferenceSaving, HappensSoonAfterAChangeAndAtPauseAndQuit) {
    const std::pair<const char*, std::function<void()>> occasions[] = {
        {"soon", [&] { RunSeconds(1); }},
        {"pause", [] { FrameLoop::SetPaused(true); }},
        {"quit", FrameLoop::Quit},
    };
    for (const auto& [name, happen] : occasions) {
        DeviceStorage::Preferences().Set("occasion", name);
        happen();
        EXPECT_THAT(ReadFile(DeviceStorage::DataFolder() / "preferences.json"), testing::HasSubstr(name));
    }
}

} // namespace
} // namespace Engine
