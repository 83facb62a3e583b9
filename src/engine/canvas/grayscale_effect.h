#pragma once

namespace Engine {

/// A component that makes the graphic on its node grey, including its texture. This works with any material.
class IGrayscaleEffect {
public:
    virtual ~IGrayscaleEffect() = default;

    /// How grey the graphic is: 0 changes nothing, and 1 removes all colour. When this changes, the component must call
    /// the graphic's `SetVerticesDirty`.
    virtual float GrayscaleAmount() const = 0;
};

} // namespace Engine
