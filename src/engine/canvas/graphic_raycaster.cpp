/*
 * Finds what a pointer hits in two passes. The first walks the item lists of the canvases and
 * gathers graphics whose flags, clip area and rectangle admit the point, each with the rank of its
 * camera and canvas. The hits are then sorted in drawing order and read backwards, so the front
 * comes first. The raycast filters run only in this last walk, on hits that passed all the other
 * tests.
 */
#include "engine/canvas/graphic_raycaster.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_content.h"
#include "engine/canvas/graphic.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

struct RankedHit {
    /// The position of the canvas's camera in the drawing order. Overlays have the highest rank, because they are drawn
    /// last.
    std::ptrdiff_t cameraRank;
    SortKey canvasOrder;
    GraphicHit hit;
};

bool PassesFilters(const GraphicHit& hit, Vector2 screenPoint) {
    // One enabled filter that refuses is enough to lose the hit. Disabled filters are passed over,
    // and a graphic without filters passes.
    return std::ranges::all_of(hit.graphic->Node().GetComponentsInParent<IRaycastFilter>(), [&](const auto& filter) {
        return !filter.template As<Component>()->IsEnabled() || filter->IsRaycastLocationValid(screenPoint, hit.camera);
    });
}

void AddHits(const CanvasItemList& itemList, const std::vector<Handle<Camera>>& cameras, Vector2 screenPoint,
             std::vector<RankedHit>& hits) {
    if (std::ranges::none_of(itemList.items, &CanvasItem::allowsRaycasts))
        return;
    const Handle<Camera> camera = itemList.canvas->ViewingCamera();
    // Without a camera, a `Camera` canvas is like an overlay.
    const bool isOverlay = !camera && itemList.canvas->GetRenderMode() != RenderMode::World;
    // For an overlay the search finds nothing and ends at `end()`. So with three cameras, canvases
    // with a camera get ranks 0 to 2, and overlays get 3.
    const auto drawnCamera = std::ranges::find(cameras, camera);
    const bool isDrawn = drawnCamera != cameras.end();
    // A `World` canvas without a camera is neither an overlay nor drawn, so it gets no hits.
    // `isDrawn` must be tested before the camera is used.
    const bool isInView = isOverlay || (isDrawn && camera->PixelRect().Contains(screenPoint));
    if (!isInView)
        return;
    // An overlay has no camera in the list, so it gets the highest rank.
    const std::ptrdiff_t cameraRank = drawnCamera - cameras.begin();
    const SortKey canvasOrder = itemList.canvas->SortKeyFor(camera);
    const std::optional<Vector2> pointOnRootCanvas =
        itemList.canvas->RootCanvas().GetRectTransform().ScreenPointToLocal(screenPoint, camera);
    for (const CanvasItem& item : itemList.items) {
        if (!item.allowsRaycasts || !item.graphic || !item.graphic->IsRaycastTarget())
            continue;
        const RectTransform& rect = item.graphic->GetRectTransform();
        // Clip areas are in the space of the root canvas, not of the graphic. If the point misses
        // the plane of that canvas, a clipped item counts as hidden.
        const bool isMasked = item.clip && !(pointOnRootCanvas && item.clip->Contains(*pointOnRootCanvas));
        // `ContainsScreenPoint` must come first. It is true only if the same ray meets the
        // rectangle's plane, so `ScreenPointToWorld` then has a value to dereference.
        if (!isMasked && rect.ContainsScreenPoint(screenPoint, camera, item.graphic->RaycastPadding()))
            hits.push_back(
                {cameraRank, canvasOrder, {item.graphic, camera, *rect.ScreenPointToWorld(screenPoint, camera)}});
    }
}

} // namespace

std::vector<GraphicHit> GraphicRaycaster::HitsAt(Vector2 screenPoint) {
    std::vector<RankedHit> ranked;
    const std::vector<Handle<Camera>> cameras = Camera::DrawOrder();
    for (const CanvasContent::ItemList& itemList : CanvasContent::ItemLists())
        AddHits(*itemList, cameras, screenPoint, ranked);
    SortBy(ranked, [](const RankedHit& each) { return std::pair(each.cameraRank, each.canvasOrder); });

    // The graphic that is drawn last is in front.
    std::vector<GraphicHit> hits;
    for (auto each = ranked.rbegin(); each != ranked.rend(); ++each) {
        // Filters of earlier hits have run since this handle was gathered, so it is tested again
        // before `PassesFilters` uses it.
        if (each->hit.graphic && PassesFilters(each->hit, screenPoint))
            hits.push_back(each->hit);
    }
    return hits;
}

} // namespace Engine
