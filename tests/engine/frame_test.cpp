/*
 * Tests routines, scheduled calls and worker threads, with the manual clock deciding when waits
 * are over. Routines and the repeating call are mostly tied to `owner`, a component on a node,
 * whose end must stop them. `step` counts how far a routine has come.
 */
#include "engine/frame/main_thread.h"
#include "engine/frame/scheduler.h"
#include "engine/frame/worker_pool.h"
#include "engine/scene/component.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class FrameTest : public EngineTest {
protected:
    Ref<RunningRoutine> Start(std::function<Routine()> routine) {
        return owner->StartRoutine(Routine::From(std::move(routine)));
    }

    Routine Fail() {
        co_await NextFrame();
        throw Error("inner");
    }

    Handle<Component> owner = SceneNode::Create("host")->AddComponent<Component>();
    int step = 0;
};

TEST_F(FrameTest, RoutinesWait) {
    bool isOpen = false;
    const Ref<RunningRoutine> routine = Start([&]() -> Routine {
        ++step;
        co_await NextFrame();
        ++step;
        co_await EndOfFrame();
        ++step;
        co_await Seconds(1);
        ++step;
        co_await RealSeconds(1);
        co_await Until([&] { return isOpen; });
    });
    // A routine runs up to its first wait as soon as it is started, before any frame.
    EXPECT_EQ(step, 1);
    RunFrames();
    EXPECT_EQ(step, 3);
    // At half speed, one second of game time takes two seconds of the clock, so 1.99 seconds
    // aren't enough.
    Time::SetTimeScale(0.5f);
    RunSeconds(1.99);
    EXPECT_EQ(step, 3);
    RunSeconds(0.01);
    EXPECT_EQ(step, 4);
    // RealSeconds ignores the time scale and is over after this second, which leaves only Until.
    RunSeconds(1);
    EXPECT_FALSE(routine->IsDone());
    isOpen = true;
    RunFrames();
    EXPECT_TRUE(routine->Succeeded());
}

TEST_F(FrameTest, ErrorsPassOutwardAndAreLoggedOnce) {
    LogCapture log;
    const Ref<RunningRoutine> routine = Start([&]() -> Routine {
        try {
            co_await Fail();
        } catch (const Error&) {
            ++step;
        }
        co_await Fail();
        ++step;
    });
    RunFrames(3);
    // The first error was caught and counted. The second one ended the routine before its last
    // line.
    EXPECT_EQ(step, 1);
    EXPECT_EQ(routine->ErrorMessage(), "inner");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("inner [Component on host]")));
}

TEST_F(FrameTest, RoutinesStopWithTheirOwnerEvenFromInside) {
    const auto count = [&]() -> Routine {
        while (true) {
            if (++step == 3)
                owner->Node().SetActive(false);
            co_await NextFrame();
        }
    };
    const Ref<RunningRoutine> routine = Start(count);
    // Disabling the component doesn't stop its routine. Only deactivating the node does, at step
    // 3.
    owner->SetEnabled(false);
    RunFrames(5);
    EXPECT_EQ(step, 3);
    EXPECT_EQ(routine->Status(), TaskStatus::Cancelled);

    // Nothing else holds this owner, so it is gone after the call, and the routine has run just
    // once.
    RunningRoutine::Start(New<Object>(), Routine::From(count));
    RunFrames(5);
    EXPECT_EQ(step, 4);
}

TEST_F(FrameTest, ScheduledCallsRunInOrderUntilCancelled) {
    std::string calls;
    Handle<ScheduledCall> doomed;
    // All three calls fall due within the first frame. They run by their due times, not in the
    // order of scheduling, and a call can still cancel a later one of the same frame.
    Scheduler::After(0.002, [&] { calls += "b", doomed->Cancel(); });
    doomed = Scheduler::After(0.003, [&] { calls += "x"; });
    Scheduler::After(0.001, [&] { calls += "a"; });
    const Handle<ScheduledCall> repeating = Scheduler::Repeat(1, 1, {owner, [&] { calls += "r"; }});
    RunSeconds(3);
    owner->Destroy();
    RunSeconds(2);
    EXPECT_EQ(calls, "abrrr");
    EXPECT_FALSE(repeating);
}

TEST_F(FrameTest, WorkersReportOnTheMainThread) {
    std::atomic<int> sum = 0;
    const Ref<RunningRoutine> routine = Start([&]() -> Routine {
        co_await WorkerPool::ForEach(100, [&](int index) {
            // An index counts only if it is handled off the main thread: 0 + 1 + ... + 99 = 4950.
            // `step` needn't be atomic, because only the main thread changes it.
            sum += MainThread::IsCurrent() ? 0 : index;
            MainThread::Run([&] { step += MainThread::IsCurrent(); });
        });
    });
    const Ref<Task> failing = WorkerPool::Run([] { throw IoError("disk"); });
    ASSERT_TRUE(RunUntil([&] { return routine->IsDone() && failing->IsDone(); }));
    EXPECT_EQ(sum, 4950);
    EXPECT_EQ(step, 100);
    EXPECT_EQ(failing->ErrorMessage(), "disk");
}

} // namespace
} // namespace Engine
