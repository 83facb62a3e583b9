#pragma once

#include "runtime/value.h"

#include <future>

namespace Engine {

/// The place where a `KeyValueStore` saves its values, such as a file.
class StorageMedium {
public:
    virtual ~StorageMedium() = default;

    /// Returns an empty dictionary if nothing was saved. May throw `IoError` if the values can't be read.
    virtual DictionaryRef Load() = 0;
    /// Asks the player for everything that `Load` needs, such as a password. The future is ready when the player has
    /// answered. If there is nothing to ask, it may be a deferred future, which never becomes ready by itself.
    virtual std::future<void> Unlock() {
        return std::async(std::launch::deferred, [] {});
    }
    /// Loads only the values that can be read. The others aren't deleted.
    virtual DictionaryRef Salvage() { return Load(); }
    /// Replaces all saved values. Throws `IoError` if this fails.
    virtual void Save(const DictionaryRef& values) = 0;
};

} // namespace Engine
