/*
 * Checks how waiting toasts reach their consumer and how producers are started and stopped.
 * Enqueue hands a toast to the manager, which passes the toasts of one type as a batch to the
 * Presenter; OnConsumed tells it to go on with the next type. The presenter keeps each batch as
 * one text, so the tests read order and grouping from a list of strings.
 */
#include "game/common/toasts/toast_manager.h"
#include "observation/observable_object.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;

enum class Kind { A, B, C };
using Toast = ToastDatum<Kind>;

/// Records the messages of each batch of toasts as one text.
struct Presenter : Object, IToastConsumer<Kind> {
    void Consume(const std::vector<Ref<Toast>>& toasts) override {
        batches.emplace_back();
        for (const Ref<Toast>& toast : toasts)
            batches.back() += toast->args.At("message").AsText();
        // Reports the end from within Consume, so the manager moves on while its own call is still
        // running.
        if (finishesAtOnce)
            OnConsumed.Invoke();
    }

    std::vector<std::string> batches;
    bool finishesAtOnce = false;
};

struct Manager : ToastManager<Kind> {
    explicit Manager(Presenter& presenter) { consumer = &presenter; }
};

struct Producer : AbstractToastProducer {
    void StartProducing() override {
        observations.Observe(source, {this, [this] { ++notificationCount; }});
    }

    ObservableObject<int> source;
    int notificationCount = 0;
};

struct BrokenProducer : Producer {
    void StopProducing() override { throw InvalidOperationError("broken"); }
};

class ToastQueueTest : public EngineTest {
protected:
    void Enqueue(Kind kind, const char* message) {
        manager->Enqueue(New<Toast>(kind, DictionaryRef{{"message", message}}));
    }

    Presenter presenter;
    Handle<Manager> manager = SceneNode::Create("Toasts")->AddComponent<Manager>(presenter);
};

TEST_F(ToastQueueTest, TheHeadTypeGoesStraightThroughWhileTheOthersGatherInTurn) {
    Enqueue(Kind::A, "a");
    Enqueue(Kind::B, "b");
    Enqueue(Kind::C, "c");
    Enqueue(Kind::B, "B");
    Enqueue(Kind::A, "A");
    EXPECT_THAT(presenter.batches, ElementsAre("a", "A"));

    presenter.finishesAtOnce = true;
    // Ends the turn of type A. B then comes before C because it queued first, and both its toasts
    // form one batch, bB.
    presenter.OnConsumed.Invoke();
    manager->DisplayNextToastType();
    Enqueue(Kind::A, "again");
    EXPECT_THAT(presenter.batches, ElementsAre("a", "A", "bB", "c", "again"));
}

TEST_F(ToastQueueTest, DisablingDropsWaitingAndLaterToastsUntilEachDisableIsUndone) {
    Enqueue(Kind::A, "a");
    Enqueue(Kind::B, "waiting");
    manager->DisableToastType(Kind::B);
    manager->DisableToastType(Kind::B);
    // Type B keeps its place in the queue although its toast was dropped, so its turn yields an
    // empty batch. Only one of two disables is then undone, so the later toast is dropped as well.
    presenter.OnConsumed.Invoke();
    manager->EnableToastType(Kind::B);
    Enqueue(Kind::B, "later");
    manager->EnableToastType(Kind::B);
    manager->DisableToastType(Kind::B, [](const Toast& toast) { return toast.args.At("message") == "muted"; });
    Enqueue(Kind::B, "muted");
    Enqueue(Kind::B, "b");
    EXPECT_THAT(presenter.batches, ElementsAre("a", "", "b"));
}

TEST_F(ToastQueueTest, ProducersRunFromTheStartUntilARestartEvenIfOneFailsToStop) {
    LogCapture log;
    const auto early = New<Producer>();
    const auto late = New<Producer>();
    Manager::Instance().RegisterProducer(New<BrokenProducer>());
    manager->RegisterProducer(early);
    early->source.SetVal(1);
    manager->StartProducers();
    // The producers already run, so this one is started at once. The value that early got before
    // the start went uncounted.
    manager->RegisterProducer(late);
    early->source.SetVal(2);
    late->source.SetVal(2);

    SingletonUtility::ClearSingletonInstances();
    early->source.SetVal(3);
    EXPECT_EQ(early->notificationCount, 1);
    EXPECT_EQ(late->notificationCount, 1);
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

} // namespace
} // namespace Nuvo
