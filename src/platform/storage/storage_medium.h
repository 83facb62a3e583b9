#pragma once

#include "runtime/value.h"

#include <future>

namespace Engine {

/// Where the values of a `KeyValueStore` rest between launches.
class StorageMedium {
public:
    virtual ~StorageMedium() = default;

    /// Empty when nothing was saved. May throw `IoError` when it cannot tell.
    virtual ValueDictionary Load() = 0;
    /// Asks the player for what loading needs, such as a password. Ends when they have answered.
    virtual std::future<void> Unlock() {
        return std::async(std::launch::deferred, [] {});
    }
    /// The same without what cannot be read, which is left where it is.
    virtual ValueDictionary Salvage() { return Load(); }
    /// Replaces what was saved. Throws `IoError`.
    virtual void Save(const ValueDictionary& values) = 0;
};

} // namespace Engine
