#pragma once

#include "engine/render/texture.h"

#include <map>
#include <optional>

namespace Engine {

/// Finds places for rectangular blocks of pixels on a large square texture, which is called a page. The blocks are
/// placed in rows, and the blocks of a row have similar heights.
class PagePacker {
public:
    static constexpr int side = 2048;

    /// Reserves a block of this size. Returns its top left corner, or null if there is no room.
    std::optional<Vector2Int> Reserve(Vector2Int size);
    void GiveBack(const PixelBlock& block);

private:
    struct Row {
        bool IsEmpty() const { return gaps.contains(0) && gaps.at(0) == side; }

        int height = 0;
        /// The free parts of the row. Maps the x coordinate where each of them begins to its width.
        std::map<int, int> gaps{{0, side}};
    };

    /// The keys are the y coordinates of the rows' upper edges. The rows always cover the whole page. Empty rows next
    /// to each other are joined.
    std::map<int, Row> rowsByY{{0, {side}}};
};

} // namespace Engine
