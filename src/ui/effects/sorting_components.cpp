/*
 * Copies sorting settings from the components' fields to a canvas or a renderer when they start,
 * and gives the list of meshes a default root. Changing a field later has no effect by itself; for
 * a renderer, `SetSorting` applies it.
 */
#include "ui/effects/sorting_components.h"

#include "engine/canvas/canvas.h"
#include "engine/render/renderer.h"
#include "runtime/fields.h"

namespace Nuvo {

void CanvasSortingLayer::OnStart() {
    GetComponent<Canvas>()->SetSortingLayer(sortingLayer);
}

void CanvasSortingLayer::Describe(Fields<CanvasSortingLayer>& fields) {
    fields.Add("layer", &CanvasSortingLayer::sortingLayer);
}

void SetSortOrder::SetSorting() {
    // A renderer that is already set takes precedence. One found here is kept, so later calls
    // don't search again.
    if (!sortedRenderer)
        sortedRenderer = GetComponent<Renderer>();
    sortedRenderer->SetSortingLayer(sortingLayer);
    sortedRenderer->SetSortingOrder(sortingOrder);
}

void SetSortOrder::Describe(Fields<SetSortOrder>& fields) {
    fields.Add("renderer", &SetSortOrder::sortedRenderer)
        .Add("layer", &SetSortOrder::sortingLayer)
        .Add("order", &SetSortOrder::sortingOrder);
}

void RuntimeMeshMerger::OnCreate() {
    if (!combineRoot)
        combineRoot = &Node();
}

void RuntimeMeshMerger::Describe(Fields<RuntimeMeshMerger>& fields) {
    fields.Add("root", &RuntimeMeshMerger::combineRoot).Add("meshes", &RuntimeMeshMerger::meshObjects);
}

} // namespace Nuvo
