/*
 * Pins down who keeps an object alive and what others see once it is gone. Ref owns its target,
 * Handle and Callback only watch it, and Completion owns it until it has run. Expire ends an
 * object early: handles then read as null although references still reach it. The event tests
 * build on this by letting listeners, their owners or the event itself change or vanish in the
 * middle of a pass.
 */
#include "runtime/event.h"
#include "runtime/hash_set.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

using testing::ElementsAre;

struct IListener {
    virtual ~IListener() = default;
    virtual void Hear(int number) = 0;
};

struct Listener : Object, IListener {
    explicit Listener(std::vector<int>* heard = nullptr) : heard(heard) {}
    void Hear(int number) override { heard->push_back(number); }
    void HearTwice(int number) { heard->push_back(number * 2); }
    void Destroy() { Expire(); }

    std::vector<int>* heard;
};

TEST(Ref, HandlesReadAsNullOnceTheTargetIsGoneOrDestroyed) {
    Ref<Listener> listener = New<Listener>();
    const Handle<IListener> handle = listener;
    Ref<IListener> byInterface = handle.Lock();
    EXPECT_EQ(byInterface.As<Listener>(), listener);

    listener->Destroy();
    EXPECT_FALSE(handle);
    EXPECT_FALSE(handle.Lock());
    EXPECT_TRUE(byInterface);
    EXPECT_THROW(handle->Hear(1), NullReferenceError);

    const HashSet<Handle<IListener>> handles{handle};
    const int64_t before = Object::LiveCount();
    listener = nullptr;
    byInterface = nullptr;
    EXPECT_EQ(Object::LiveCount(), before - 1);
    // The target is freed by now, so a handle's hash and equality can't depend on reading it.
    EXPECT_TRUE(handles.Contains(handle));
    EXPECT_THROW(*listener, NullReferenceError);
    EXPECT_THROW(New<Object>().Cast<Listener>(), InvalidCastError);
}

TEST(Ref, CanBeMadeInAConstructorEvenOneThatThrows) {
    struct SelfRegistering : Object {
        SelfRegistering(Ref<Object>& registry, bool fails) {
            // This reference exists before construction is finished. If the constructor then
            // throws, the object is gone and registry must read as null instead of pointing at it.
            registry = this;
            if (fails)
                throw Error("failed");
        }
        // Taking and dropping a reference here mustn't start a second destruction.
        ~SelfRegistering() override { const Ref<Object> passing = this; }
        void OnConstructed() override { isFinished = true; }
        bool isFinished = false;
    };
    Ref<Object> registry;
    New<SelfRegistering>(registry, false);
    EXPECT_TRUE(registry.Cast<SelfRegistering>()->isFinished);
    EXPECT_THROW(New<SelfRegistering>(registry, true), Error);
    EXPECT_FALSE(registry);
    {
        // A local object dies with its scope whatever references exist, so registry must read as
        // null afterwards.
        const SelfRegistering local(registry, false);
        EXPECT_TRUE(registry);
    }
    EXPECT_FALSE(registry);
}

TEST(Ref, OnlyTheDraftOfASharedRecordCanBeWritten) {
    struct Row : SharedRecord {
        int amount = 1;
    };
    const auto draft = New<Row>();
    draft->amount = 2;
    // New gives a writable draft. Converting it to Ref<Row> shares the same object but allows only
    // reading.
    const Ref<Row> row = draft;
    EXPECT_EQ(row->amount, 2);
    static_assert(std::is_same_v<decltype(*row), const Row&>);
    static_assert(std::is_same_v<decltype(*Handle<Row>(row)), const Row&>);
}

TEST(Callback, EqualByOwnerAndMethod) {
    using Hearing = Callback<void(int)>;
    const Ref<Listener> a = New<Listener>();
    const Ref<Listener> b = New<Listener>();
    EXPECT_EQ(Hearing(a, &Listener::Hear), Hearing(a.Get(), &Listener::Hear));
    EXPECT_NE(Hearing(a, &Listener::Hear), Hearing(b, &Listener::Hear));
    EXPECT_NE(Hearing(a, &Listener::Hear), Hearing(a, &Listener::HearTwice));
    const auto lambda = [](int) {};
    const Hearing once(a, lambda);
    // Lambdas can't be compared, so copies of one callback are equal, but two callbacks made from
    // the same lambda aren't.
    EXPECT_EQ(once, Hearing(once));
    EXPECT_NE(once, Hearing(a, lambda));
    EXPECT_THROW(Hearing()(1), NullReferenceError);
}

TEST(Callback, IsWeakWhereACompletionKeepsItsOwner) {
    std::vector<int> heard;
    Ref<Listener> listener = New<Listener>(&heard);
    const Callback<void(int)> observer{listener, &Listener::Hear};
    Completion<void(int)> completion{listener, &Listener::HearTwice};
    listener->Destroy();
    listener = nullptr;

    // The completion is now the last owner. The observer does nothing, the first RunOnce hears 2 *
    // 2 = 4 and releases the listener, and the second finds nothing to run.
    const int64_t before = Object::LiveCount();
    observer(1);
    completion.RunOnce(2);
    completion.RunOnce(3);
    EXPECT_THAT(heard, ElementsAre(4));
    EXPECT_EQ(Object::LiveCount(), before - 1);
}

TEST(Callback, OwnerOutlivesACallThatDropsIt) {
    std::vector<int> heard;
    Ref<Listener> listener = New<Listener>(&heard);
    const Handle<Listener> handle = listener;
    auto event = std::make_unique<Event<int>>();
    event->Add({listener, [&, self = listener.Get()](int number) {
                    // This drops the test's own reference and the next line deletes the event, yet
                    // self must stay valid and the second callback must still run, which gives 5
                    // and then 10.
                    listener = nullptr;
                    event.reset();
                    self->Hear(number);
                }});
    event->Add({listener, &Listener::HearTwice});
    event->Invoke(5);
    EXPECT_THAT(heard, ElementsAre(5, 10));
    EXPECT_FALSE(handle);
}

TEST(Event, EachPassSeesTheListAsItBegan) {
    std::vector<int> heard;
    Listener listener(&heard);
    Event<int> event;
    // The pass with 1 began with Hear in its list. The nested pass with 10 finds HearTwice
    // instead, which adds 20. The outer pass then goes on with its own list, and Hear adds 1.
    event.Add([&](int number) {
        if (number != 1)
            return;
        event.Remove({&listener, &Listener::Hear});
        event.Add({&listener, &Listener::HearTwice});
        event.Invoke(10);
    });
    EXPECT_TRUE(event.Add({&listener, &Listener::Hear}));
    EXPECT_FALSE(event.Add({&listener, &Listener::Hear}));
    event.Invoke(1);
    EXPECT_THAT(heard, ElementsAre(20, 1));

    listener.Destroy();
    event.Invoke(2);
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_EQ(event.Count(), 1);
}

TEST(Event, WhatADroppedListenerCapturedMayChangeTheListAsItGoes) {
    struct Subscriber : Listener {
        explicit Subscriber(Event<int>& event) : Listener(&numbers), event(event) {
            event.Add({this, &Listener::Hear});
        }
        ~Subscriber() override { event.Remove({this, &Listener::Hear}); }
        std::vector<int> numbers;
        Event<int>& event;
    };
    Listener first, second;
    Event<int> event;
    // Each round adds two entries: the subscriber's own, made in its constructor, and the callback
    // that keeps the subscriber. Dropping the callback of first destroys its subscriber, whose
    // destructor removes the other entry while the list is being cleaned. Two of the four entries
    // remain.
    for (const Listener* owner : {&first, &second})
        event.Add({owner, [kept = New<Subscriber>(event)](int) {}});
    event.Invoke(1);

    first.Destroy();
    event.Count();
    EXPECT_EQ(event.Count(), 2);
}

} // namespace
} // namespace Engine
