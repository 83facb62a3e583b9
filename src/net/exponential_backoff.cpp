#include "net/exponential_backoff.h"

#include "runtime/random.h"

#include <algorithm>

namespace Nuvo {

float ExponentialBackoff::MoveNext() {
    return current = GrowBackoff(current);
}

void ExponentialBackoff::Reset() {
    current = baseValue;
}

float ExponentialBackoff::GrowBackoff(float value) const {
    const float grown = std::max(value * multiplier, MIN_BACKOFF);
    const bool isLimited = max >= 0;
    if (!isLimited)
        return grown;
    return value >= max ? value : std::min(grown, max);
}

float ExponentialBackoffWithJitter::MoveNext() {
    currentBase = GrowBackoff(currentBase);
    // A random delay between 1 and `currentBase`.
    return current = (currentBase - 1) * static_cast<float>(Random::Shared().NextDouble()) + 1;
}

void ExponentialBackoffWithJitter::Reset() {
    current = currentBase = baseValue;
}

} // namespace Nuvo
