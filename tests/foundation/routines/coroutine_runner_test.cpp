#include "foundation/routines/coroutine_runner.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

struct Poller : Object {
    Routine Loop() {
        for (;; co_await NextFrame())
            ++steps;
    }

    Routine Once() {
        ++steps;
        if (fails)
            throw IoError("offline");
        co_return;
    }

    Routine StopItself() {
        CoroutineRunner::Instance().StopCoroutine({this, &Poller::StopItself});
        co_await Loop();
    }

    int steps = 0;
    bool fails = false;
};

struct CoroutineRunnerTest : EngineTest {
    static Handle<Component> NewOwner() { return SceneNode::Create("Owner")->AddComponent<Component>(); }

    int StepsInNextFrame() {
        poller->steps = 0;
        RunFrames();
        return poller->steps;
    }

    Handle<CoroutineRunner> runner = SceneNode::Create("Runner")->AddComponent<CoroutineRunner>();
    Ref<Poller> poller = New<Poller>();
    CoroutineFunction loop{poller, &Poller::Loop};
    CoroutineFunction once{poller, &Poller::Once};
};

TEST_F(CoroutineRunnerTest, RunsOneCopyOnEachOwnerAndStopsEachSeparately) {
    const Handle<Component> owner = NewOwner();
    runner->StartCoroutine(loop);
    runner->StartCoroutine({poller, &Poller::Loop});
    runner->StartCoroutine(loop, owner);
    EXPECT_EQ(poller->steps, 2);
    EXPECT_EQ(StepsInNextFrame(), 2);

    runner->StopCoroutine({poller, &Poller::Loop});
    EXPECT_EQ(StepsInNextFrame(), 1);
    EXPECT_FALSE(runner->IsCoroutineRunning(nullptr, loop));
    EXPECT_TRUE(runner->IsCoroutineRunning(owner, loop));

    runner->StartCoroutine(loop);
    EXPECT_EQ(StepsInNextFrame(), 2);
    runner->DestroyImmediately();
    EXPECT_EQ(StepsInNextFrame(), 0);
}

TEST_F(CoroutineRunnerTest, ARoutineStopsWithItsOwnerItsObjectOrItsOwnRequest) {
    const Handle<Component> owner = NewOwner();
    runner->StartCoroutine(loop, owner);
    owner->Node().SetActive(false);
    runner->StartCoroutine({poller, &Poller::StopItself});
    EXPECT_EQ(StepsInNextFrame(), 0);

    runner->StartCoroutine(loop);
    poller = nullptr;
    RunFrames(2);
    EXPECT_THAT(runner->GetRunningCoroutines(), testing::IsEmpty());
}

TEST_F(CoroutineRunnerTest, OnlyARoutineThatReachedItsEndStartsAgainWithoutAStop) {
    LogCapture log;
    runner->StartCoroutine(once);
    poller->fails = true;
    runner->StartCoroutine(once);
    runner->StartCoroutine(once);
    EXPECT_EQ(poller->steps, 2);
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("offline")));

    EXPECT_TRUE(runner->IsCoroutineRunning(nullptr, once, true));
    EXPECT_FALSE(runner->IsCoroutineRunning(nullptr, once, true));
}

TEST_F(CoroutineRunnerTest, ACompletionHearsOfTheEndOrTheErrorButNotOfAStop) {
    std::vector<bool> failures;
    const auto record = [&](const std::exception_ptr& error) { failures.push_back(error != nullptr); };
    for (const bool fails : {true, false}) {
        poller->fails = fails;
        runner->StartCoroutineWithCompletionCallback(once, nullptr, record);
        EXPECT_EQ(StepsInNextFrame(), 1);
    }
    runner->StartCoroutineWithCompletionCallback(loop, nullptr, record);
    RunFrames(2);
    runner->StopCoroutine(loop);
    EXPECT_EQ(StepsInNextFrame(), 0);
    EXPECT_THAT(failures, testing::ElementsAre(true, false));
}

} // namespace
} // namespace Nuvo
