#pragma once

#include "engine/render/texture.h"

#include <map>
#include <optional>

namespace Engine {

/// Shares out the room of a square page to blocks of pixels, in rows of similar height.
class PagePacker {
public:
    static constexpr int side = 2048;

    /// Its top left corner, or nothing when there is no room.
    std::optional<Vector2Int> Take(Vector2Int size);
    void GiveBack(const PixelBlock& block);

private:
    struct Row {
        bool IsEmpty() const { return gaps.contains(0) && gaps.at(0) == side; }

        int height = 0;
        /// Where each begins, and its width.
        std::map<int, int> gaps{{0, side}};
    };

    /// By their top. They fill the page, and no two empty ones are neighbours.
    std::map<int, Row> rows{{0, {side}}};
};

} // namespace Engine
