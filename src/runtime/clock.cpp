/*
 * Supplies the current time through one atomic pointer, which leads to the system's clock until a
 * `ManualClock` puts itself there. `Stopwatch` reads monotonic time through the same pointer, so a
 * manual clock also drives stopwatches. Manual clocks may be nested, but must be destroyed in
 * reverse order, since each one restores the clock it replaced.
 */
#include "runtime/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace Engine {
namespace {

template <class ChronoClock>
TimeSpan SinceEpoch() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::ticksPerSecond>>;
    return TimeSpan::FromTicks(std::chrono::duration_cast<Ticks>(ChronoClock::now().time_since_epoch()).count());
}

class SystemClock final : public Clock {
public:
    DateTime UtcNow() const override { return DateTime::UnixEpoch() + SinceEpoch<std::chrono::system_clock>(); }
    TimeSpan Monotonic() const override { return SinceEpoch<std::chrono::steady_clock>(); }

    TimeSpan UtcOffset(DateTime utc) const override {
        const auto moment = static_cast<std::time_t>(utc.ToUnixSeconds());
        std::tm local{};
        // `tm_gmtoff` is in seconds, positive east of UTC, and includes daylight saving time. If
        // the conversion fails, the offset is zero.
        return localtime_r(&moment, &local) ? TimeSpan::FromSeconds(static_cast<double>(local.tm_gmtoff)) : TimeSpan();
    }
};

// `constinit` rules out initialization at run time, so constructors of static objects elsewhere
// can already use the clock.
constinit const SystemClock systemClock;
constinit std::atomic<const Clock*> currentClock = &systemClock;

} // namespace

const Clock& Clock::Current() {
    return *currentClock;
}

ManualClock::ManualClock(DateTime utcNow, TimeSpan utcOffset) : calendarTicks(utcNow.Ticks()), utcOffset(utcOffset) {
    previousClock = currentClock.exchange(this);
}

ManualClock::~ManualClock() {
    currentClock = previousClock;
}

void ManualClock::Advance(TimeSpan span) {
    calendarTicks += span.Ticks();
    monotonicTicks += span.Ticks();
}

void ManualClock::AdvanceSeconds(double seconds) {
    Advance(TimeSpan::FromTicks(std::llround(seconds * TimeSpan::ticksPerSecond)));
}

Stopwatch Stopwatch::StartNew() {
    Stopwatch stopwatch;
    stopwatch.Start();
    return stopwatch;
}

void Stopwatch::Start() {
    if (!startedAt)
        startedAt = Clock::Current().Monotonic();
}

void Stopwatch::Stop() {
    // Must come before the reset, since `Elapsed` needs `startedAt`. Running for 3 s, stopping,
    // then running for 2 s gives 5 s.
    elapsedBeforeStart = Elapsed();
    startedAt.reset();
}

TimeSpan Stopwatch::Elapsed() const {
    return startedAt ? elapsedBeforeStart + (Clock::Current().Monotonic() - *startedAt) : elapsedBeforeStart;
}

} // namespace Engine
