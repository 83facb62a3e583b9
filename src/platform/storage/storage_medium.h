#pragma once

#include "runtime/value.h"

namespace Engine {

/// Where the values of a `KeyValueStore` rest between launches.
class StorageMedium {
public:
    virtual ~StorageMedium() = default;

    /// Empty when nothing was saved. May throw `IoError` when it cannot tell.
    virtual ValueDictionary Load() = 0;
    /// Replaces what was saved. Throws `IoError`.
    virtual void Save(const ValueDictionary& values) = 0;
};

} // namespace Engine
