#pragma once

namespace Engine {

/// A component that has the graphic on its node drawn grey, texture and all, whatever its material.
class IGrayscaleEffect {
public:
    virtual ~IGrayscaleEffect() = default;

    /// From 0 to 1. A change must mark the graphic's vertices dirty.
    virtual float GrayscaleAmount() const = 0;
};

} // namespace Engine
