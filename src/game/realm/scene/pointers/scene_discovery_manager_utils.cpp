#include "game/realm/scene/pointers/scene_discovery_manager_utils.h"

#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"
#include "foundation/pools/base_object_pool.h"
#include "foundation/ui/rect_transform_extension.h"
#include "foundation/ui/ui_polygon.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/realm/records/march.h"

namespace Pellory {

void SceneDiscoveryManagerUtils::UpdateUiPolygonForDiscovery(UIPolygon& uiPoly, const RectOffset& padding,
                                                             const Canvas& pointerCanvas,
                                                             const BaseObjectPool& pointerPool) {
    const Vector2 areaSize = pointerPool.GetComponent<RectTransform>()->Size();
    // Pointers can't cross these outlines. The first is the edge of the screen, moved inwards by `padding`. The others
    // belong to controls.
    uiPoly.ClearPaths();
    uiPoly.AddRect(padding.Shrink({0, 0, areaSize.x, areaSize.y}));
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    if (!references)
        return;
    const Vector2 screenSize{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vector2 unitsPerPixel{areaSize.x / screenSize.x, areaSize.y / screenSize.y};
    for (const Handle<UIHitbox>& element : references->uiElements) {
        if (!element || !element->hitbox || !element->IsShown())
            continue;
        const Rect pixels = RectTransformExtension::GetScreenRect(*element->hitbox, pointerCanvas);
        // The rectangle in pixels counts from the top of the screen, and the polygon from its bottom.
        const Rect rect{pixels.x * unitsPerPixel.x, (screenSize.y - pixels.YMax()) * unitsPerPixel.y,
                        pixels.width * unitsPerPixel.x, pixels.height * unitsPerPixel.y};
        const bool hasCutCorners = element->soft;
        if (hasCutCorners)
            uiPoly.AddRectSoft(rect, element->softnessOffset);
        else
            uiPoly.AddRect(rect);
    }
}

bool SceneDiscoveryManagerUtils::DetectControlChanges() {
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    if (!references)
        return false;
    // `uiListDirty` stays set until the observers of the controls have been notified. Also asks all controls, because
    // `DetectChange` remembers where each of them is now.
    bool hasChanged = references->uiListDirty;
    for (const Handle<UIHitbox>& element : references->uiElements)
        hasChanged |= element && element->DetectChange();
    return hasChanged;
}

bool SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(const March& march) {
    // Marches of these types keep their pointer while they are stationed.
    const MarchType type = march.GetMarchType();
    const bool keepsPointer = type == MarchType::USER_OFFENSIVE_DYNAMIC || type == MarchType::USER_REUSABLE;
    return march.IsStationing() && !keepsPointer;
}

} // namespace Pellory
