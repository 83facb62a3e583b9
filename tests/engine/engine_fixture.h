#pragma once

#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

#include <functional>

namespace Engine {

/// A newly started engine with an empty folder for saved files and a clock that only the test moves.
class EngineTest : public testing::Test {
protected:
    static constexpr double frameSeconds = 1.0 / 60;

    EngineTest();
    ~EngineTest() override;

    /// Shuts the engine down before the members of the test's class are destroyed, since the scene may refer to them.
    void TearDown() override;

    void RunFrames(int count = 1);

    /// Runs frames until exactly this many seconds have passed. For more than ten seconds, it runs fewer but longer
    /// frames.
    void RunSeconds(double seconds);

    /// Waits for work on other threads: runs frames, without moving the clock, until `isDone` returns true. Returns
    /// false if this takes more than some 20 seconds of real time.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& isDone);

    ManualClock clock;

private:
    TempFolder dataFolder;
    DeviceStorage storage{dataFolder.Path()};
};

} // namespace Engine
