/*
 * Fills one tile of the minimap with its picture, and tells which of its layers belongs to which
 * category of buildings.
 */
#include "game/realm/scene/minimap/minimap_grid.h"

#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

void MinimapGrid::LoadPicture(const std::string& address, Callback<> onShown) {
    const auto onLoaded = [this, onShown = std::move(onShown)](Ref<Sprite> picture) {
        // The tile can be destroyed while its picture loads. Its renderer must not be touched
        // then, and `onShown` doesn't run.
        if (IsDestroyed())
            return;
        spriteRenderer->SetSprite(std::move(picture));
        // Cleared before `onShown`, so that the callback already sees `IsLoading` return false.
        isLoading = false;
        onShown();
    };
    // Set before the request. If the answer came at once, setting it afterwards would leave the
    // tile loading forever.
    isLoading = true;
    AssetManager::LoadAssetWithContext<Sprite>(this, address, {this, onLoaded});
}

Dictionary<int, Handle<CanvasGroup>> MinimapGrid::LayerMapping() const {
    Dictionary<int, Handle<CanvasGroup>> layersByCategory;
    // The layers are in the order of the categories of buildings. `GYM` is the first category.
    int category = static_cast<int>(InteriorTypeCategory::GYM);
    // With three groups, the keys are those of `GYM`, `BOOKS` and `CAFE`. Categories beyond the
    // last group get no entry.
    for (const Handle<CanvasGroup>& group : canvasGroups)
        layersByCategory.Set(category++, group);
    return layersByCategory;
}

void MinimapGrid::Describe(Fields<MinimapGrid>& fields) {
    fields.Inherit<SegmentActorM3>()
        .Add("picture", &MinimapGrid::spriteRenderer)
        .Add("layers", &MinimapGrid::canvasGroups);
}

const Registration minimapGrid([](TypeRegistry& types) { types.Add<MinimapGrid>(); });

} // namespace Pellory
