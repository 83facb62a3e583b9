/*
 * Keeps one running total, shared by all callers, of the time that loading steps take in a frame,
 * and makes steps wait once it exceeds the limit.
 */
#include "engine/assets/load_pace.h"

#include "engine/frame/frame_time.h"
#include "engine/frame/main_thread.h"

#include <chrono>
#include <utility>

namespace Engine {
namespace {

int64_t measuredFrame = -1;
std::chrono::steady_clock::duration usedTime{};

} // namespace

void LoadPace::Run(std::function<void()> step) {
    MainThread::Post([step = std::move(step)] {
        if (!TryRun(step))
            Run(step);
    });
}

bool LoadPace::TryRun(const std::function<void()>& step) {
    const bool isNewFrame = std::exchange(measuredFrame, Time::FrameCount()) != Time::FrameCount();
    if (isNewFrame)
        usedTime = {};
    // Time is checked only before a step: with a 5 ms limit and 4 ms used, a 10 ms step still
    // runs.
    if (limit && std::chrono::duration<double>(usedTime).count() > limit->TotalSeconds())
        return false;
    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    step();
    usedTime += std::chrono::steady_clock::now() - start;
    return true;
}

} // namespace Engine
