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

std::vector<CanvasContent::ItemList> currentItemLists;
uint64_t itemListsVersion = 0;
uint64_t meshesVersion = 0;

} // namespace

const std::vector<CanvasContent::ItemList>& CanvasContent::ItemLists() {
    const uint64_t currentVersion = Screen::PictureVersion();
    const bool areUpToDate = std::exchange(itemListsVersion, currentVersion) == currentVersion;
    if (areUpToDate)
        return currentItemLists;
    CanvasContent content;
    for (const Handle<Canvas>& root : Canvas::Roots()) {
        if (!content.ReuseItemLists(currentItemLists, *root))
            content.AddRoot(*root);
    }
    currentItemLists = std::move(content.itemLists);
    // Tells the clipped objects that aren't graphics which area remains visible. For reused lists, it hasn't changed.
    for (const auto& [mask, clip] : content.masks) {
        if (mask)
            mask->UpdateClippables(clip);
    }
    return currentItemLists;
}

void CanvasContent::BuildMeshes() {
    const uint64_t currentVersion = Screen::PictureVersion();
    const bool areUpToDate = std::exchange(meshesVersion, currentVersion) == currentVersion;
    if (areUpToDate)
        return;
    // The graphics are collected before any mesh is built, because building a mesh may change the node tree.
    std::vector<Handle<Graphic>> dirtyGraphics;
    for (const ItemList& itemList : ItemLists()) {
        // The list is replaced if one of its graphics becomes dirty later.
        if (itemList->hasCheckedMeshes)
            continue;
        itemList->hasCheckedMeshes = true;
        for (const CanvasItem& item : itemList->items) {
            if (item.graphic && item.alpha > 0 && item.graphic->IsMeshDirty())
                dirtyGraphics.push_back(item.graphic);
        }
    }
    for (const Ref<Graphic> graphic : dirtyGraphics) {
        const auto buildMesh = [&] { graphic->Mesh(); };
        if (graphic)
            RunAndLogErrors(graphic.Get(), buildMesh);
    }
}

/// Takes the item lists of a root canvas from `formerItemLists`, if they still have the current version. Otherwise
/// returns false.
bool CanvasContent::ReuseItemLists(const std::vector<ItemList>& formerItemLists, const Canvas& root) {
    const size_t count = itemLists.size();
    std::ranges::copy_if(formerItemLists, std::back_inserter(itemLists), [&](const ItemList& itemList) {
        return itemList->root == &root && itemList->version == Screen::PictureVersionOf(root.Node());
    });
    return itemLists.size() > count;
}

void CanvasContent::AddRoot(Canvas& root) {
    rootCanvas = &root;
    worldToCanvas = root.Node().WorldToLocal();
    Visit(root.Node(), {});
}

void CanvasContent::Visit(const SceneNode& node, InheritedSettings inherited) {
    if (!node.IsActiveInHierarchy())
        return;
    if (const RectTransform* rect = RectTransform::Of(node)) {
        const NodeRoles& roles = rect->ComponentsByRole();
        if (roles.canvas && !roles.canvas->IsEnabled())
            return;
        AddGraphicAndUpdateInherited(node, roles, inherited);
    }
    for (const Ref<SceneNode>& child : node.Children())
        Visit(*child, inherited);
}

void CanvasContent::AddGraphicAndUpdateInherited(const SceneNode& node, const NodeRoles& roles,
                                                 InheritedSettings& inherited) {
    if (Canvas* canvas = roles.canvas) {
        inherited.canvasReceivesRaycasts = canvas->ReceivesRaycasts();
        const bool getsOwnItemList = canvas == rootCanvas || canvas->OverridesSorting();
        if (getsOwnItemList) {
            inherited.itemListIndex = itemLists.size();
            inherited.clip.reset(); // Masks above such a canvas don't clip it.
            const uint64_t pictureVersion = Screen::PictureVersionOf(rootCanvas->Node());
            itemLists.push_back(std::make_shared<CanvasItemList>(canvas, rootCanvas, pictureVersion));
        }
    }
    if (const CanvasGroup* group = roles.canvasGroup; group && group->IsEnabled()) {
        const bool startsAfresh = group->IgnoresParentGroups();
        inherited.alpha = group->Alpha() * (startsAfresh ? 1 : inherited.alpha);
        inherited.groupsBlockRaycasts = group->BlocksRaycasts() && (startsAfresh || inherited.groupsBlockRaycasts);
    }
    if (Graphic* graphic = roles.graphic; graphic && graphic->IsEnabled()) {
        if (!inherited.clip || inherited.clip->Overlaps(InCanvasSpace(node, graphic->LocalRect()))) {
            AddItem(*itemLists[inherited.itemListIndex], node,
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

void CanvasContent::AddItem(CanvasItemList& itemList, const SceneNode& node, CanvasItem item) const {
    // Only a canvas in the world needs its area, which helps to find out whether a camera can see it.
    if (rootCanvas->GetRenderMode() == RenderMode::World) {
        const Rect area = InCanvasSpace(node, item.graphic->LocalRect());
        const Rect oldArea = itemList.items.empty() ? area : itemList.area;
        itemList.area =
            Rect::FromMinMax(Vector2::Min(oldArea.Min(), area.Min()), Vector2::Max(oldArea.Max(), area.Max()));
    }
    itemList.items.push_back(std::move(item));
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
