#include "engine/frame/frame_loop.h"

#include "engine/frame/main_thread.h"
#include "engine/frame/routine.h"
#include "engine/frame/scheduler.h"
#include "engine/frame/worker_pool.h"
#include "engine/input/event_system.h"
#include "engine/input/gestures.h"
#include "engine/input/input.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_manager.h"
#include "platform/storage/device_storage.h"

namespace Engine {
namespace {

struct LoopState {
    Deadline nextFixedStep{Time::fixedDeltaTime};
    bool isPaused = false;
    bool isQuitRequested = false;
};

constinit LoopState state;

void RunFixedSteps() {
    while (state.nextFixedStep.HasPassed()) {
        Lifecycle::Tick(TickKind::Fixed);
        state.nextFixedStep.moment += Time::fixedDeltaTime;
    }
}

} // namespace

void FrameLoop::RunFrame() {
    Time::BeginFrame();
    MainThread::RunPosted();
    Input::BeginFrame();
    RunAndLogErrors(/*context=*/nullptr, &EventSystem::Process);
    RunAndLogErrors(/*context=*/nullptr, &Gestures::Process);
    On(FramePhase::Input).InvokeAndLogErrors();
    RunFixedSteps();
    Lifecycle::Tick(TickKind::Update);
    On(FramePhase::Tweens).InvokeAndLogErrors();
    Scheduler::RunDue();
    RunningRoutine::ResumeDue(/*isEndOfFrame=*/false);
    // The late updates can react to everything that the steps above have changed.
    Lifecycle::Tick(TickKind::Late);
    On(FramePhase::Layout).InvokeAndLogErrors();
    On(FramePhase::Meshes).InvokeAndLogErrors();
    On(FramePhase::Draw).InvokeAndLogErrors();
    RunningRoutine::ResumeDue(/*isEndOfFrame=*/true);
    Lifecycle::DestroyPending();
    DeviceStorage::SaveIfDue();
}

Event<>& FrameLoop::On(FramePhase phase) {
    static std::array<Event<>, static_cast<size_t>(FramePhase::Draw) + 1> events;
    return events[static_cast<size_t>(phase)];
}

void FrameLoop::SetPaused(bool paused) {
    if (std::exchange(state.isPaused, paused) != paused)
        Lifecycle::AnnouncePause(paused);
    if (paused)
        DeviceStorage::Save();
}

bool FrameLoop::IsPaused() {
    return state.isPaused;
}

void FrameLoop::RequestQuit() {
    state.isQuitRequested = true;
}

bool FrameLoop::IsQuitRequested() {
    return state.isQuitRequested;
}

void FrameLoop::Quit() {
    // Saves first, because the player may force the program to end before the steps below are done.
    DeviceStorage::Save();
    Lifecycle::AnnounceQuit();
    Shutdown();
    // Saves again, because screens may have stored something while they were closing.
    DeviceStorage::Save();
}

void FrameLoop::Shutdown() {
    WorkerPool::WaitUntilIdle();
    // Closing the scenes runs code that can start routines, and schedule or post calls. So these are dropped later.
    SceneManager::Reset();
    Lifecycle::Reset();
    RunningRoutine::StopAll();
    Scheduler::Reset();
    OnShutdown().InvokeAndLogErrors();
    MainThread::DropPosted();
    Input::Reset();
    EventSystem::Reset();
    Gestures::Reset();
    Time::Reset();
    state = LoopState();
}

Event<>& FrameLoop::OnShutdown() {
    static Event<> event;
    return event;
}

} // namespace Engine
