#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <functional>
#include <utility>

namespace Nuvo {

/// Caches a value that is calculated from other data. It is calculated when it is first needed, and again if the
/// version number of that data has changed.
///
/// At a restart, the version numbers of stores begin again, so a static `VersionedLazy` must then be cleared.
template <class T>
class VersionedLazy {
public:
    /// `generateValue` calculates the value. It receives the outdated value, for example to reuse its memory. If
    /// `clearOnInvalidate` is true, it receives a default value instead.
    VersionedLazy(std::function<uint32_t()> getVersion, std::function<T(T)> generateValue,
                  bool clearOnInvalidate = false)
        : getVersion(std::move(getVersion)), generateValue(std::move(generateValue)),
          clearOnInvalidate(clearOnInvalidate) {}

    /// `generate` calculates the value. It runs when the value is first needed, and again when the result of
    /// `getVersion` has changed.
    VersionedLazy(std::function<uint32_t()> getVersion, std::function<T()> generate)
        : VersionedLazy(std::move(getVersion), [generate = std::move(generate)](T) { return generate(); }) {}

    /// Returns the value, and calculates it first if necessary. The reference stays valid, but the value behind it
    /// changes when it is calculated again.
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
