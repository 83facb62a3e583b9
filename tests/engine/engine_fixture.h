#pragma once

#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

#include <functional>

namespace Engine {

/// A fresh engine whose time moves only with the frames that the test runs, with an empty data folder.
class EngineTest : public testing::Test {
protected:
    static constexpr double frameSeconds = 1.0 / 60;

    EngineTest();
    ~EngineTest() override;

    /// Shuts the engine down while a subclass's members still exist.
    void TearDown() override;

    void RunFrames(int count = 1);

    /// Runs frames until exactly that much time has passed. Long spans use long frames.
    void RunSeconds(double seconds);

    /// Runs frames without moving the clock, for work on other threads. Gives up, with false, after
    /// some 20 s of real time.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& isDone);

    ManualClock clock;

private:
    TempFolder dataFolder;
    DeviceStorage storage{dataFolder.Path()};
};

} // namespace Engine
