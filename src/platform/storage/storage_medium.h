#pragma once

#include "runtime/value.h"

namespace Engine {

/// Where the values of a `KeyValueStore` rest between launches.
class StorageMedium {
public:
    virtual ~StorageMedium() = default;

    /// Empty when nothing was saved. May throw `IoError` when it cannot tell.
    virtual ValueDictionary Load() = 0;
    /// The same without what cannot be read, which is given up.
    virtual ValueDictionary Salvage() { return Load(); }
    /// Replaces what was saved. Throws `IoError`.
    virtual void Save(const ValueDictionary& values) = 0;
};

} // namespace Engine
