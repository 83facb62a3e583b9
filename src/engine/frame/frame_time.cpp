/*
 * Keeps game time and unscaled time, which stand still during a frame. `BeginFrame` measures the
 * frame with a stopwatch and adds its length to both totals, which the getters then read.
 */
#include "engine/frame/frame_time.h"

#include "runtime/clock.h"

#include <algorithm>

namespace Engine {
namespace {

struct TimeState {
    Stopwatch sinceStartup;
    int64_t frameCount = 0;
    double gameTime = 0;
    double unscaledTime = 0;
    double deltaTime = 0;
    double unscaledDeltaTime = 0;
    float timeScale = 1;
};

constinit TimeState state;

} // namespace

int64_t Time::FrameCount() {
    return state.frameCount;
}

double Time::GameTime() {
    return state.gameTime;
}

float Time::DeltaTime() {
    return static_cast<float>(state.deltaTime);
}

double Time::UnscaledTime() {
    return state.unscaledTime;
}

float Time::UnscaledDeltaTime() {
    return static_cast<float>(state.unscaledDeltaTime);
}

double Time::RealtimeSinceStartup() {
    return state.sinceStartup.Elapsed().TotalSeconds();
}

void Time::SetTimeScale(float scale) {
    // A negative scale becomes 0, which stops game time instead of turning it back.
    state.timeScale = std::max(scale, 0.0f);
}

void Time::BeginFrame() {
    // This only has an effect in the first frame.
    state.sinceStartup.Start();
    state.unscaledDeltaTime = std::max(RealtimeSinceStartup() - state.unscaledTime, 0.0);
    // The limit applies before the scale: after a pause of 2 seconds, a scale of 0.5 adds 1/6
    // second to game time, while unscaled time gains all 2.
    state.deltaTime = std::min<double>(state.unscaledDeltaTime, maxDeltaTime) * state.timeScale;
    state.unscaledTime += state.unscaledDeltaTime;
    state.gameTime += state.deltaTime;
    ++state.frameCount;
}

void Time::Reset() {
    state = TimeState();
    state.sinceStartup.Start();
}

} // namespace Engine
