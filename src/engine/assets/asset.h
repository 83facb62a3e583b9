#pragma once

#include "runtime/object.h"

namespace Engine {

/// Something loaded by address and shared by all who use it: a sprite, a sound map, settings.
/// A settings asset is a subclass with a `Describe`, registered in the `TypeRegistry`.
class Asset : public Object {
public:
    /// For one from a file, the last part of its address.
    const std::string& Name() const { return assetName; }
    void SetName(std::string name) { assetName = std::move(name); }

    std::string ToString() const override;

private:
    std::string assetName;
};

} // namespace Engine
