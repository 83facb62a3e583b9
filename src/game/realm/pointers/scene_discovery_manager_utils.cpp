/*
 * Builds the polygon of the free area from a base rectangle and the hitboxes of registered
 * interface elements, and reports when those elements have changed. Both methods read the same
 * element list from PersistentReferenceSingleton and manage without it if there is no instance.
 */
#include "game/realm/pointers/scene_discovery_manager_utils.h"

#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"
#include "foundation/ui/rect_transform_extension.h"
#include "foundation/ui/ui_polygon.h"
#include "game/common/scenes/persistent_reference_singleton.h"

namespace Pellory {

void SceneDiscoveryManagerUtils::UpdateUiPolygonForDiscovery(UIPolygon& uiPoly, const Rect& guiScreenRect,
                                                             const Canvas& discoveryCanvas,
                                                             const RectTransform& discoveryRect) {
    uiPoly.ClearPaths();
    uiPoly.AddRect(guiScreenRect);
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    // The polygon already holds `guiScreenRect` here, so without an instance it is the whole area
    // rather than an empty one.
    if (!references)
        return;
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vector2 scale{discoveryRect.Width() / screen.x, discoveryRect.Height() / screen.y};
    for (const Handle<UIHitbox>& element : references->uiElements) {
        if (!element || !element->hitbox)
            continue;
        const Rect pixels = RectTransformExtension::GetScreenRect(*element->hitbox, discoveryCanvas);
        // Hitboxes are measured from the top of the screen, the polygon from the bottom. On a
        // screen 1000 high with a `discoveryRect` 500 high, a hitbox with y 100 and height 200
        // gets y (1000 - 300) * 0.5 = 350 and height 100.
        const Rect rect{pixels.x * scale.x, (screen.y - pixels.YMax()) * scale.y, pixels.width * scale.x,
                        pixels.height * scale.y};
        if (element->soft)
            uiPoly.AddRectSoft(rect, element->softnessOffset);
        else
            uiPoly.AddRect(rect);
    }
}

bool SceneDiscoveryManagerUtils::TakeFreeAreaChange() {
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    if (!references)
        return false;
    bool hasChanged = references->uiListDirty;
    // TakeChange must run for each live element, even once a change is known. Stopping at the
    // first would leave the other changes to be reported by a later call.
    for (const Handle<UIHitbox>& element : references->uiElements)
        hasChanged |= element && element->TakeChange();
    return hasChanged;
}

} // namespace Pellory
