#pragma once

#include "game/realm/scene/map/segment_actor_m3.h"
#include "game/realm/scene/minimap/interior_type_category.h"
#include "runtime/dictionary.h"

namespace Engine {
class CanvasGroup;
class SpriteRenderer;
} // namespace Engine

namespace Pellory {

/// One picture of the minimap. On top of it can be marks for buildings, with one layer for each category.
class MinimapGrid final : public SegmentActorM3 {
public:
    /// Loads and shows the picture. `onShown` runs after that, even if the picture couldn't be loaded.
    void LoadPicture(const std::string& address, Callback<> onShown);
    bool IsLoading() const { return isLoading; }
    /// Maps the values of `InteriorTypeCategory` to the layers with the marks for buildings of this category.
    Dictionary<int, Handle<CanvasGroup>> LayerMapping() const;

    static void Describe(Fields<MinimapGrid>& fields);

private:
    Handle<SpriteRenderer> spriteRenderer;
    /// The marks for buildings, with one canvas group for each category of buildings. The categories are in the order
    /// of `InteriorTypeCategory`, from `GYM` on. Empty if this part of the minimap has no marks.
    std::vector<Handle<CanvasGroup>> canvasGroups;
    bool isLoading = false;
};

} // namespace Pellory
