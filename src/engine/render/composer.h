#pragma once

#include "engine/render/draw_list.h"

namespace Engine {

/// Converts everything that cameras and canvases show into draw lists.
class Composer {
public:
    /// Returns the lists for render textures, followed by the list for the screen. The lists are only made again after
    /// something has changed.
    static const std::vector<DrawList>& Compose();
};

} // namespace Engine
