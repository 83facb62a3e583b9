#pragma once

#include "game/realm/scene/map/segment_actor_m3.h"
#include "game/realm/scene/minimap/interior_type_category.h"
#include "runtime/dictionary.h"

namespace Engine {
class CanvasGroup;
class SpriteRenderer;
} // namespace Engine

namespace Pellory {

/// One picture of the minimap, with a layer for each kind of building.
class MinimapGrid final : public SegmentActorM3 {
public:
    /// Shows nothing until the picture has loaded.
    void LoadPicture(const std::string& address, Callback<> onShown);
    bool IsLoading() const { return isLoading; }
    /// By `InteriorTypeCategory`.
    Dictionary<int, Handle<CanvasGroup>> LayerMapping() const;

    static void Describe(Fields<MinimapGrid>& fields);

private:
    Handle<SpriteRenderer> spriteRenderer;
    /// From `GYM` on.
    std::vector<Handle<CanvasGroup>> canvasGroups;
    bool isLoading = false;
};

} // namespace Pellory
