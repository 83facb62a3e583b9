#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <functional>
#include <utility>

namespace Nuvo {

/// A derived value that is made on first use, and again whenever a version number has changed.
/// A store's version starts over at a restart, so a static one must then be cleared.
template <class T>
class VersionedLazy {
public:
    /// `generateValue` is handed the stale value, so that it can refill a container; with
    /// `clearOnInvalidate` it is handed a default instead.
    VersionedLazy(std::function<uint32_t()> getVersion, std::function<T(T)> generateValue,
                  bool clearOnInvalidate = false)
        : getVersion(std::move(getVersion)), generateValue(std::move(generateValue)),
          clearOnInvalidate(clearOnInvalidate) {}

    /// For a generator that has no use for the stale value.
    VersionedLazy(std::function<uint32_t()> getVersion, std::function<T()> generate)
        : VersionedLazy(std::move(getVersion), [generate = std::move(generate)](T) { return generate(); }) {}

    /// The content behind the reference changes at the next generation.
    const T& GetValue() {
        CheckCacheInvalidation();
        if (!isCached) {
            cachedValue = generateValue(std::exchange(cachedValue, T()));
            isCached = true;
        }
        return cachedValue;
    }

    void Clear() {
        isCached = false;
        cachedValue = T();
    }

    void CheckCacheInvalidation() {
        const uint32_t current = getVersion();
        if (current == version)
            return;
        version = current;
        isCached = false;
        if (clearOnInvalidate)
            Clear();
    }

private:
    std::function<uint32_t()> getVersion;
    std::function<T(T)> generateValue;
    bool clearOnInvalidate;
    uint32_t version = 0;
    bool isCached = false;
    T cachedValue{};
};

} // namespace Nuvo
