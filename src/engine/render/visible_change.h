#pragma once

#include "engine/render/screen.h"

namespace Engine {

/// Stores a value that the picture depends on. Returns whether it differed.
template <class T>
bool ChangeVisibly(T& field, std::type_identity_t<T> value) {
    if (field == value)
        return false;
    field = std::move(value);
    Screen::Invalidate();
    return true;
}

} // namespace Engine
