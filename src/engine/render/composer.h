#pragma once

#include "engine/render/draw_list.h"

namespace Engine {

/// Turns what the cameras and canvases show into draw lists.
class Composer {
public:
    /// One list for each render texture, then the screen's. They are made again only after a change.
    static const std::vector<DrawList>& Compose();
};

} // namespace Engine
