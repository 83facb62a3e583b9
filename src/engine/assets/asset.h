#pragma once

#include "runtime/object.h"

namespace Engine {

/// An object that is loaded by address and shared by all who use it, such as a sprite, a sound clip or settings. For
/// settings, derive a class with a `Describe` function, and register it in the `TypeRegistry`.
class Asset : public Object {
public:
    /// Returns the name of the asset. If the asset comes from a file, this is the last part of its address.
    const std::string& Name() const { return assetName; }
    void SetName(std::string name) { assetName = std::move(name); }

    std::string ToString() const override;

private:
    std::string assetName;
};

} // namespace Engine
