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
                                                             const Canvas& discoveryCanvas,
                                                             const BaseObjectPool& pointers) {
    const Vector2 area = pointers.GetComponent<RectTransform>()->Size();
    uiPoly.ClearPaths();
    uiPoly.AddRect(padding.Shrink({0, 0, area.x, area.y}));
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    if (!references)
        return;
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vector2 scale{area.x / screen.x, area.y / screen.y};
    for (const Handle<UIHitbox>& element : references->uiElements) {
        if (!element || !element->hitbox)
            continue;
        const Rect pixels = RectTransformExtension::GetScreenRect(*element->hitbox, discoveryCanvas);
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
    for (const Handle<UIHitbox>& element : references->uiElements)
        hasChanged |= element && element->TakeChange();
    return hasChanged;
}

bool SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(const March& march) {
    const MarchType type = march.GetMarchType();
    return type != MarchType::USER_OFFENSIVE_DYNAMIC && type != MarchType::USER_REUSABLE && march.IsStationing();
}

} // namespace Pellory
