#include "net/exponential_backoff.h"

#include "runtime/random.h"

#include <algorithm>

namespace Nuvo {

float ExponentialBackoff::MoveNext() {
    return current = Step(current);
}

void ExponentialBackoff::Reset() {
    current = baseValue;
}

float ExponentialBackoff::Step(float value) const {
    const float grown = std::max(value * multiplier, MIN_BACKOFF);
    if (max < 0)
        return grown;
    return value >= max ? value : std::min(grown, max);
}

float ExponentialBackoffWithJitter::MoveNext() {
    currentBase = Step(currentBase);
    return current = (currentBase - 1) * static_cast<float>(Random::Shared().NextDouble()) + 1;
}

void ExponentialBackoffWithJitter::Reset() {
    current = currentBase = baseValue;
}

} // namespace Nuvo
