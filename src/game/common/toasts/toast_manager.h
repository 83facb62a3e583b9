#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/toasts/toast_consumer.h"
#include "game/common/toasts/toast_producer.h"

#include <algorithm>
#include <deque>

namespace Nuvo {

/// The queue between the toast producers and the consumer that shows the toasts. The consumer shows one type at a time,
/// in the order in which the first toasts of the types arrived. New toasts of the type that is being shown are passed
/// on immediately.
template <class T>
class ToastManager : public SingletonBehaviour<ToastManager<T>> {
public:
    using Toast = ToastDatum<T>;
    using Predicate = Callback<bool(const Toast&)>;

    static constexpr bool (*TRUE_PREDICATE)(const Toast&) = [](const Toast&) { return true; };

    /// Adds a producer. If `StartProducers` has already been called, the producer is started immediately.
    void RegisterProducer(const Ref<IToastProducer>& producer) {
        producers.push_back(producer);
        if (isProducing)
            producer->StartProducing();
    }

    void StartProducers() {
        // Uses an index, because a producer may register another one while it is started.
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
            PassFirstTypeToConsumer();
    }

    /// Drops the toasts of this type that `predicate` accepts. This applies to toasts that still wait in this queue,
    /// and to new ones.
    void DisableToastType(T type, const Predicate& predicate = TRUE_PREDICATE) {
        disabledToasts[type].push_back(predicate);
        std::erase_if(toastList[type], [&](const Ref<Toast>& toast) { return predicate(*toast); });
    }

    /// Reverts one call of `DisableToastType` that had an equal predicate.
    void EnableToastType(T type, const Predicate& predicate = TRUE_PREDICATE) {
        std::vector<Predicate>& predicates = disabledToasts[type];
        if (const auto found = std::ranges::find(predicates, predicate); found != predicates.end())
            predicates.erase(found);
    }

    /// Continues with the next type, even if toasts of the current type are still being shown.
    void DisplayNextToastType() {
        if (!toastTypeQueue.empty())
            toastTypeQueue.pop_front();
        if (!toastTypeQueue.empty())
            PassFirstTypeToConsumer();
    }

    void PreSingletonInstanceClear() override {
        for (const Ref<IToastProducer>& producer : std::vector(producers))
            RunAndLogErrors(this, [&] { producer->StopProducing(); });
    }

protected:
    /// A subclass must set `consumer` in its override, and then call this function.
    void OnCreate() override {
        if (consumer)
            consumer->OnConsumed.Add({this, &ToastManager::DisplayNextToastType});
    }

    Handle<IToastConsumer<T>> consumer;

private:
    void PassFirstTypeToConsumer() {
        // The waiting toasts are moved out first, because the consumer may enqueue more toasts or finish during the
        // call.
        const std::vector<Ref<Toast>> batch = std::exchange(toastList[toastTypeQueue.front()], {});
        if (consumer)
            consumer->Consume(batch);
    }

    Dictionary<T, std::vector<Predicate>> disabledToasts;
    std::deque<T> toastTypeQueue;
    /// The toasts that haven't been passed to the consumer yet.
    Dictionary<T, std::vector<Ref<Toast>>> toastList;
    std::vector<Ref<IToastProducer>> producers;
    bool isProducing = false;
};

} // namespace Nuvo
