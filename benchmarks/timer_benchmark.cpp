#include "app/base_application.h"
#include "engine/frame/frame_loop.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "net/remote_client_configuration.h"
#include "runtime/clock.h"

#include <benchmark/benchmark.h>

// Measures a frame in which every running tracker is ticked. Each tracker checks its state and notifies an observer,
// which reads the remaining time.

namespace Pellory {
namespace {

class Application : public BaseApplication {
    Ref<RemoteClientConfiguration> ServerConfiguration() const override {
        return RemoteClientConfiguration::LoadShipped();
    }

    // The next two functions do nothing, because timers work without the stores that these functions usually create.
    void InstantiatePreferenceStore() override {}
    void InstantiateAuthStore() override {}
};

class EndlessTracker : public TimerTrackerOf<Object> {
public:
    explicit EndlessTracker(int64_t id) : TimerTrackerOf(id, TimerType::CONSTRUCTION, New<Object>()) {}

    int GetDuration() const override { return INT32_MAX; }
    int64_t FinishTime() const override { return NEVER; }
};

void Tick(benchmark::State& state) {
    ManualClock clock;
    // Sets the game's time back to 0. From now on, the time follows `clock`.
    FrameLoop::Shutdown();
    SceneNode::Create("CoroutineRunner")->AddComponent<CoroutineRunner>();
    SceneNode::Create("Application")->AddComponent<Application>();
    New<TimeSyncStore>();
    SceneNode::Create("Timers")->AddComponent<TimerTrackingController>();

    int64_t ticks = 0;
    std::vector<Ref<EndlessTracker>> trackers;
    for (int64_t id = 0; id < state.range(); ++id) {
        EndlessTracker& tracker = *trackers.emplace_back(New<EndlessTracker>(id));
        tracker.ObserveTicks([&] { ticks += tracker.GetTimeRemaining() > 0; });
    }

    ticks = 0;
    for (auto _ : state) {
        clock.AdvanceSeconds(TimerTrackingController::TIMER_REFRESH_INTERVAL);
        FrameLoop::RunFrame();
    }
    if (ticks != state.iterations() * state.range())
        state.SkipWithError("Not every tracker was ticked in every frame");

    BaseApplication::Instance().Clean();
    SingletonUtility::ClearSingletonInstances();
    FrameLoop::Shutdown();
}

BENCHMARK(Tick)->Name("Timers/Tick")->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory
