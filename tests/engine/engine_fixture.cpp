/*
 * Base fixture for engine tests. The frame loop is shut down before and after a test, and game
 * time passes only as the helpers advance the manual clock ahead of each frame.
 */
#include "tests/engine/engine_fixture.h"

#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"

#include <cmath>

namespace Engine {

EngineTest::EngineTest() {
    FrameLoop::Shutdown();
}

EngineTest::~EngineTest() {
    FrameLoop::Shutdown();
}

void EngineTest::TearDown() {
    FrameLoop::Shutdown();
}

void EngineTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i) {
        clock.AdvanceSeconds(frameSeconds);
        FrameLoop::RunFrame();
    }
}

void EngineTest::RunSeconds(double seconds) {
    // Whole ticks keep rounding errors from adding up. The last step is cut to the rest, so 0.01
    // seconds is one short frame.
    const int64_t step = std::llround((seconds > 10 ? 0.25 : frameSeconds) * TimeSpan::ticksPerSecond);
    for (int64_t left = std::llround(seconds * TimeSpan::ticksPerSecond); left > 0; left -= step) {
        clock.Advance(TimeSpan::FromTicks(std::min(left, step)));
        FrameLoop::RunFrame();
    }
}

bool EngineTest::RunUntil(const std::function<bool()>& isDone) {
    for (int frames = 0; frames < 20'000 && !isDone(); ++frames) {
        MainThread::WaitForWork(TimeSpan::FromMilliseconds(1));
        FrameLoop::RunFrame();
    }
    return isDone();
}

} // namespace Engine
