/*
 * Converts the marker's stored world position into an anchored position within its parent's
 * rectangle. The result holds for one camera view.
 */
#include "game/realm/scene/minimap/minimap_marker.h"

#include "engine/canvas/rect_transform.h"
#include "game/realm/model/realm_utility.h"

namespace Pellory {

void MinimapMarker::PlaceOnCanvas(const Camera& realmCamera, const Canvas& canvas) {
    RectTransform& rect = GetRectTransform();
    rect.SetAnchoredPosition(
        RealmUtility::CalculatePositionOnCanvas(realmCamera, worldPosition, canvas, *rect.ParentRect()));
}

} // namespace Pellory
