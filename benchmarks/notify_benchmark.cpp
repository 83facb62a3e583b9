#include "observation/simple_observable.h"

#include <benchmark/benchmark.h>
#include <sigc++/sigc++.h>

#include <cstdlib>

namespace {

constinit thread_local int64_t allocationCount = 0;

} // namespace

// Replaces `operator new` in the whole program, to count the allocations. `operator delete` needn't be replaced,
// because it can free memory from `malloc`.
void* operator new(size_t size) {
    ++allocationCount;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}

namespace Nuvo {
namespace {

constexpr int observerCount = 100;

template <class Base>
struct Listener : Base {
    void Hear(int amount) { total += amount; }

    int64_t total = 0;
};

template <class Listeners, class Notify>
void Measure(benchmark::State& state, const Listeners& listeners, Notify notify) {
    // Sends the first notification before measuring, because it copies the list of observers.
    notify();
    const int64_t allocationsBefore = allocationCount;
    for (auto _ : state)
        notify();
    const auto allocations = static_cast<double>(allocationCount - allocationsBefore);
    state.counters["allocations"] = {allocations, benchmark::Counter::kAvgIterations};
    if (listeners.back().total != state.iterations() + 1)
        state.SkipWithError("An observer missed a notification");
}

void NotifyObservable(benchmark::State& state) {
    std::vector<Listener<Object>> listeners(observerCount);
    SimpleObservable<int> observable;
    for (Listener<Object>& listener : listeners)
        observable.Observe({&listener, &Listener<Object>::Hear});
    Measure(state, listeners, [&] { observable.NotifyObserversSafe(1); });
}

void NotifySigc(benchmark::State& state) {
    std::vector<Listener<sigc::trackable>> listeners(observerCount);
    sigc::signal<void(int)> signal;
    for (Listener<sigc::trackable>& listener : listeners)
        signal.connect(sigc::mem_fun(listener, &Listener<sigc::trackable>::Hear));
    Measure(state, listeners, [&] { signal.emit(1); });
}

BENCHMARK(NotifyObservable)->Name("Notify/Observable");
BENCHMARK(NotifySigc)->Name("Notify/Sigc");

} // namespace
} // namespace Nuvo
