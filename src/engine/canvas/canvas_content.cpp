#include "engine/canvas/canvas_content.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_mask.h"
#include "engine/render/screen.h"
#include "runtime/console.h"

#include <algorithm>

namespace Engine {
namespace {

std::vector<CanvasContent::Sheet> currentSheets;
uint64_t sheetsVersion = 0;
uint64_t meshesVersion = 0;

} // namespace

/// A sheet is a list of the graphics that a canvas shows.
const std::vector<CanvasContent::Sheet>& CanvasContent::Sheets() {
    const uint64_t currentVersion = Screen::PictureVersion();
    const bool areUpToDate = std::exchange(sheetsVersion, currentVersion) == currentVersion;
    if (areUpToDate)
        return currentSheets;
    CanvasContent content;
    for (const Handle<Canvas>& root : Canvas::Roots()) {
        if (!content.ReuseSheets(currentSheets, *root))
            content.AddRoot(*root);
    }
    currentSheets = std::move(content.sheets);
    // The masks are notified last, because this can run code that asks for the sheets.
    for (const auto& [mask, clip] : content.masks) {
        if (mask)
            mask->UpdateClippables(clip);
    }
    return currentSheets;
}

void CanvasContent::BuildMeshes() {
    const uint64_t currentVersion = Screen::PictureVersion();
    const bool areUpToDate = std::exchange(meshesVersion, currentVersion) == currentVersion;
    if (areUpToDate)
        return;
    // The graphics are collected before any mesh is built, because building a mesh may change the node tree.
    std::vector<Handle<Graphic>> dirtyGraphics;
    for (const Sheet& sheet : Sheets()) {
        if (sheet->hasMeshes)
            continue;
        sheet->hasMeshes = true;
        for (const CanvasItem& item : sheet->items) {
            if (item.graphic && item.alpha > 0 && item.graphic->IsMeshDirty())
                dirtyGraphics.push_back(item.graphic);
        }
    }
    // `Mesh` builds the mesh if it is dirty.
    for (const Ref<Graphic> graphic : dirtyGraphics) {
        if (graphic)
            RunLogged(graphic.Get(), [&] { graphic->Mesh(); });
    }
}

/// Takes the sheets of a root canvas from `formerSheets`, if nothing within this canvas has changed since they were
/// made. Otherwise returns false.
bool CanvasContent::ReuseSheets(const std::vector<Sheet>& formerSheets, const Canvas& root) {
    const size_t count = sheets.size();
    std::ranges::copy_if(formerSheets, std::back_inserter(sheets), [&](const Sheet& sheet) {
        return sheet->root == &root && sheet->version == Screen::PictureVersionOf(root.Node());
    });
    return sheets.size() > count;
}

void CanvasContent::AddRoot(Canvas& root) {
    rootCanvas = &root;
    worldToCanvas = root.Node().WorldToLocal();
    Visit(root.Node(), {});
}

void CanvasContent::Visit(const SceneNode& node, Inherited inherited) {
    if (!node.IsActiveInHierarchy())
        return;
    if (const RectTransform* rect = RectTransform::Of(node)) {
        const NodeRoles& roles = rect->Roles();
        if (roles.canvas && !roles.canvas->IsEnabled())
            return;
        ApplyRoles(node, roles, inherited);
    }
    for (const Ref<SceneNode>& child : node.Children())
        Visit(*child, inherited);
}

void CanvasContent::ApplyRoles(const SceneNode& node, const NodeRoles& roles, Inherited& inherited) {
    if (Canvas* canvas = roles.canvas) {
        inherited.canvasReceivesRaycasts = canvas->ReceivesRaycasts();
        const bool getsOwnSheet = canvas == rootCanvas || canvas->OverridesSorting();
        if (getsOwnSheet) {
            inherited.sheetIndex = sheets.size();
            // The masks above such a canvas don't clip it.
            inherited.clip.reset();
            // `ReuseSheets` takes the sheet again as long as this version doesn't change.
            const uint64_t version = Screen::PictureVersionOf(rootCanvas->Node());
            sheets.push_back(std::make_shared<CanvasSheet>(canvas, rootCanvas, version));
        }
    }
    if (const CanvasGroup* group = roles.canvasGroup; group && group->IsEnabled()) {
        const bool startsAfresh = group->IgnoresParentGroups();
        inherited.alpha = group->Alpha() * (startsAfresh ? 1 : inherited.alpha);
        inherited.groupsBlockRaycasts = group->BlocksRaycasts() && (startsAfresh || inherited.groupsBlockRaycasts);
    }
    if (Graphic* graphic = roles.graphic; graphic && graphic->IsEnabled()) {
        if (!inherited.clip || inherited.clip->Overlaps(InCanvasSpace(node, graphic->LocalRect()))) {
            AddItem(*sheets[inherited.sheetIndex], node,
                    {graphic, inherited.clip, inherited.alpha,
                     inherited.groupsBlockRaycasts && inherited.canvasReceivesRaycasts});
        }
    }
    // A mask only clips the nodes beneath its own, so it comes after the graphic.
    if (RectMask* mask = roles.mask; mask && mask->IsEnabled()) {
        const Rect area = InCanvasSpace(node, mask->Padding().Shrink(mask->GetRectTransform().LocalRect()));
        inherited.clip = inherited.clip.value_or(area).Intersection(area);
        masks.emplace_back(mask, *inherited.clip);
    }
}

void CanvasContent::AddItem(CanvasSheet& sheet, const SceneNode& node, CanvasItem item) const {
    // Only a canvas in the world needs its area, which says whether a camera can see it.
    if (rootCanvas->GetRenderMode() == RenderMode::World) {
        const Rect area = InCanvasSpace(node, item.graphic->LocalRect());
        const Rect oldArea = sheet.items.empty() ? area : sheet.area;
        sheet.area = Rect::FromMinMax(Vector2::Min(oldArea.Min(), area.Min()), Vector2::Max(oldArea.Max(), area.Max()));
    }
    sheet.items.push_back(std::move(item));
}

/// Returns the smallest upright rectangle, in the space of the root canvas, that contains a rectangle of the node.
Rect CanvasContent::InCanvasSpace(const SceneNode& node, const Rect& local) const {
    const Affine& toWorld = node.LocalToWorld();
    const Vector2 center = worldToCanvas.MapPoint(toWorld.MapPoint(Vector3::FromXY(local.Center()))).XY();
    const Vector3 across = worldToCanvas.MapVector(toWorld.xAxis * std::max(local.width / 2, 0.0f));
    const Vector3 up = worldToCanvas.MapVector(toWorld.yAxis * std::max(local.height / 2, 0.0f));
    const Vector2 extents{std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)};
    return Rect::FromMinMax(center - extents, center + extents);
}

} // namespace Engine
