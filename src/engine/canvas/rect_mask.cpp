/*
 * Finds the mask that applies to a node, and tells registered objects which area of them stays
 * visible. `reportedRect` remembers the last area sent, so an unchanged one isn't sent twice;
 * resetting it forces the next report.
 */
#include "engine/canvas/rect_mask.h"

#include "engine/canvas/canvas.h"
#include "runtime/fields.h"

namespace Engine {

Handle<RectMask> RectMask::Above(const SceneNode& node) {
    for (const SceneNode* each = &node; each; each = each->NodeAbove()) {
        const RectTransform* rect = RectTransform::Of(*each);
        if (!rect)
            continue;
        const NodeRoles& roles = rect->ComponentsByRole();
        // A mask doesn't clip its own node. It is tested before the canvas, so a mask on the same
        // node as a sorting canvas still clips the nodes beneath.
        if (each != &node && roles.mask && roles.mask->IsActiveAndEnabled())
            return roles.mask;
        // The masks above such a canvas don't clip it.
        if (roles.canvas && roles.canvas->OverridesSorting())
            break;
    }
    return nullptr;
}

void RectMask::AddClippable(Handle<IClippable> clippable) {
    // This also drops handles that have become null, and keeps an object from being listed twice.
    std::erase_if(clippables, [&](const Handle<IClippable>& each) { return !each || each == clippable; });
    clippables.push_back(std::move(clippable));
    reportedRect.reset();
    InvalidatePicture();
}

void RectMask::RemoveClippable(const Handle<IClippable>& clippable) {
    if (std::erase(clippables, clippable) > 0 && clippable)
        clippable->SetClipRect({}, /*isValid=*/false);
}

void RectMask::OnDisable() {
    reportedRect.reset();
    // The loop runs over a copy, because an object may add or remove itself during the call, which
    // changes `clippables`.
    for (const Handle<IClippable>& clippable : std::vector(clippables)) {
        if (clippable)
            clippable->RecalculateClipping();
    }
}

void RectMask::UpdateClippables(const Rect& clipRect) {
    // The new area is stored before the objects are called. After a reset, the empty optional
    // differs from any rectangle, so even the same area is reported.
    const bool hasChanged = std::exchange(reportedRect, clipRect) != clipRect;
    if (!hasChanged)
        return;
    const bool isAnythingVisible = clipRect.width > 0 && clipRect.height > 0;
    for (const Handle<IClippable>& clippable : std::vector(clippables)) {
        if (clippable)
            clippable->SetClipRect(clipRect, isAnythingVisible);
    }
}

void RectMask::Describe(Fields<RectMask>& fields) {
    fields.Add("padding", &RectMask::padding);
}

} // namespace Engine
