#pragma once

#include "engine/math/affine.h"
#include "engine/math/rect.h"
#include "runtime/ref.h"

#include <memory>
#include <optional>
#include <vector>

namespace Engine {

class Canvas;
class Graphic;
class RectMask;
class SceneNode;
struct NodeRoles;

/// A graphic, with the settings that canvases, canvas groups and masks give it.
struct CanvasItem {
    Handle<Graphic> graphic;
    /// The area in which masks leave the graphic visible, in the space of the root canvas. Null if no mask applies.
    std::optional<Rect> clip;
    float alpha = 1;
    /// Whether the canvas and the canvas groups let pointers hit the graphic.
    bool allowsRaycasts = true;
};

/// The graphics of a root canvas, or of a canvas that overrides sorting. `items` lists them from back to front.
struct CanvasItemList {
    Handle<Canvas> canvas;
    Handle<Canvas> root;
    /// The result of `Screen::PictureVersionOf` for the root canvas when `items` was made. If the result is greater
    /// now, `items` may be outdated.
    uint64_t version;
    std::vector<CanvasItem> items = {};
    /// The rectangle that contains all items, in the space of the root canvas. It is only set if the root is a `World`
    /// canvas.
    Rect area = {};
    bool hasCheckedMeshes = false;
};

/// Finds out which graphics the canvases show. Both the drawing code and the search for the graphic under a pointer use
/// the result.
class CanvasContent {
public:
    using ItemList = std::shared_ptr<CanvasItemList>;

    /// Returns one `CanvasItemList` for each shown canvas that is a root or overrides sorting.
    static const std::vector<ItemList>& ItemLists();

    /// Rebuilds the meshes of those visible graphics whose mesh is dirty.
    static void BuildMeshes();

private:
    struct InheritedSettings {
        size_t itemListIndex = 0;
        std::optional<Rect> clip = {};
        float alpha = 1;
        bool groupsBlockRaycasts = true;
        bool canvasReceivesRaycasts = true;
    };

    bool ReuseItemLists(const std::vector<ItemList>& formerItemLists, const Canvas& root);
    void AddRoot(Canvas& root);
    void Visit(const SceneNode& node, InheritedSettings inherited);
    void AddGraphicAndUpdateInherited(const SceneNode& node, const NodeRoles& roles, InheritedSettings& inherited);
    void AddItem(CanvasItemList& itemList, const SceneNode& node, CanvasItem item) const;
    Rect InCanvasSpace(const SceneNode& node, const Rect& local) const;

    std::vector<ItemList> itemLists;
    std::vector<std::pair<Handle<RectMask>, Rect>> masks;
    Canvas* rootCanvas = nullptr;
    Affine worldToCanvas;
};

} // namespace Engine
