/*
 * Holds the minimap's bookmark pointers by bookmark id, refreshes them when the stored bookmarks
 * change, and places them again when the camera moves.
 */
#pragma once

#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"

namespace Pellory {

/// Shows the player's pins.
class MinimapBookmarkManager final : public AbstractMinimapManager {
public:
    static void Describe(Fields<MinimapBookmarkManager>& fields);

protected:
    void Start() override;
    void Cleanup() override { pointers.Clear(); }
    void OnCameraMoved() override;

private:
    void OnBookmarksUpdated();

    MinimapPointers<int> pointers;
};

} // namespace Pellory
