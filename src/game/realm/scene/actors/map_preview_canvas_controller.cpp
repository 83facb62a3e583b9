/*
 * Moves one text label around the map preview, and shows or hides it through the alpha of its
 * canvas group. Hiding leaves the node active, with its last text and position, until `ShowInfo`
 * replaces them.
 */
#include "game/realm/scene/actors/map_preview_canvas_controller.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Pellory {

void MapPreviewCanvasController::ShowInfo(float x, float y, const std::string& text) {
    SceneNode& label = infoTransform->Node();
    // Keeps the label's present z, because the caller only chooses the point in the plane.
    label.SetLocalPosition({x, y, label.LocalPosition().z});
    label.SetAsLastSibling();
    infoText->SetText(text);
    infoCanvasGroup->SetAlpha(1);
}

void MapPreviewCanvasController::HideInfo() {
    infoCanvasGroup->SetAlpha(0);
}

void MapPreviewCanvasController::Describe(Fields<MapPreviewCanvasController>& fields) {
    fields.Add("text", &MapPreviewCanvasController::infoText)
        .Add("transform", &MapPreviewCanvasController::infoTransform)
        .Add("group", &MapPreviewCanvasController::infoCanvasGroup);
}

const Registration mapPreviewCanvasController([](TypeRegistry& types) { types.Add<MapPreviewCanvasController>(); });

} // namespace Pellory
