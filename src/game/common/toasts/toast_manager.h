#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/toasts/toast_consumer.h"
#include "game/common/toasts/toast_producer.h"

#include <algorithm>
#include <deque>

namespace Nuvo {

/// The queue between the producers and the one consumer. Types are served in the order in which their first
/// waiting toast came. The type at the head gets its toasts through at once, until the consumer has finished.
template <class T>
class ToastManager : public SingletonBehaviour<ToastManager<T>> {
public:
    using Toast = ToastDatum<T>;
    using Predicate = Callback<bool(const Toast&)>;

    static constexpr bool (*TRUE_PREDICATE)(const Toast&) = [](const Toast&) { return true; };

    /// After `StartProducers` it is started at once.
    void RegisterProducer(const Ref<IToastProducer>& producer) {
        producers.push_back(producer);
        if (isProducing)
            producer->StartProducing();
    }

    void StartProducers() {
        // By index, since one producer may register another.
        for (size_t i = 0; i < producers.size(); ++i)
            producers[i]->StartProducing();
        isProducing = true;
    }

    void Enqueue(const Ref<Toast>& toast) {
        const T type = toast->type;
        if (std::ranges::any_of(disabledToasts.Get(type), [&](const Predicate& drops) { return drops(*toast); }))
            return;
        if (std::ranges::count(toastTypeQueue, type) == 0)
            toastTypeQueue.push_back(type);
        toastList[type].push_back(toast);
        if (toastTypeQueue.front() == type)
            ServeHead();
    }

    /// Drops the type's toasts that the predicate accepts, both waiting and to come.
    void DisableToastType(T type, const Predicate& predicate = TRUE_PREDICATE) {
        disabledToasts[type].push_back(predicate);
        std::erase_if(toastList[type], [&](const Ref<Toast>& toast) { return predicate(*toast); });
    }

    /// Undoes one `DisableToastType` with an equal predicate.
    void EnableToastType(T type, const Predicate& predicate = TRUE_PREDICATE) {
        std::vector<Predicate>& predicates = disabledToasts[type];
        if (const auto found = std::ranges::find(predicates, predicate); found != predicates.end())
            predicates.erase(found);
    }

    /// Ends the turn of the type at the head.
    void DisplayNextToastType() {
        if (!toastTypeQueue.empty())
            toastTypeQueue.pop_front();
        if (!toastTypeQueue.empty())
            ServeHead();
    }

    void PreSingletonInstanceClear() override {
        for (const Ref<IToastProducer>& producer : std::vector(producers))
            RunLogged(this, [&] { producer->StopProducing(); });
    }

protected:
    /// An override sets `consumer`, then calls this one.
    void OnCreate() override {
        if (consumer)
            consumer->OnConsumed.Add({this, &ToastManager::DisplayNextToastType});
    }

    Handle<IToastConsumer<T>> consumer;

private:
    void ServeHead() {
        // Taken out first, so that the consumer may enqueue or finish from inside the call.
        const std::vector<Ref<Toast>> batch = std::exchange(toastList[toastTypeQueue.front()], {});
        if (consumer)
            consumer->Consume(batch);
    }

    Dictionary<T, std::vector<Predicate>> disabledToasts;
    std::deque<T> toastTypeQueue;
    /// What has not reached the consumer yet.
    Dictionary<T, std::vector<Ref<Toast>>> toastList;
    std::vector<Ref<IToastProducer>> producers;
    bool isProducing = false;
};

} // namespace Nuvo
