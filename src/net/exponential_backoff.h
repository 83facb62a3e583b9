#pragma once

#include "runtime/namespaces.h"

namespace Nuvo {

/// A delay in seconds that grows with each failure, up to a maximum. Either wait for `Current()` and then call
/// `MoveNext()`, or wait for the value that `MoveNext()` returns.
class ExponentialBackoff {
public:
    /// The smallest value that `MoveNext()` returns, unless `max` is smaller.
    static constexpr float MIN_BACKOFF = 1;

    /// A negative `max` means no limit.
    ExponentialBackoff(float baseValue, float multiplier, float max)
        : baseValue(baseValue), multiplier(multiplier), max(max), current(baseValue) {}
    virtual ~ExponentialBackoff() = default;

    float BaseValue() const { return baseValue; }
    float Multiplier() const { return multiplier; }
    float Max() const { return max; }
    float Current() const { return current; }

    virtual float MoveNext();
    virtual void Reset();

protected:
    float GrowBackoff(float value) const;

    float baseValue;
    float multiplier;
    float max;
    float current;
};

/// An exponential backoff with random delays. `MoveNext()` returns a delay between 1 second and a limit that grows with
/// each failure.
class ExponentialBackoffWithJitter : public ExponentialBackoff {
public:
    using ExponentialBackoff::ExponentialBackoff;

    float MoveNext() override;
    void Reset() override;

private:
    float currentBase = baseValue;
};

} // namespace Nuvo
