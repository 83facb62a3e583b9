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

/// A graphic with what the nodes above it do to it.
struct CanvasItem {
    Handle<Graphic> graphic;
    /// In the root canvas's space.
    std::optional<Rect> clip;
    float alpha = 1;
    bool receivesRaycasts = true;
};

/// What is sorted as one: the graphics of a root canvas, or of one that overrides sorting, back first.
struct CanvasSheet {
    Handle<Canvas> canvas;
    Handle<Canvas> root;
    /// Of the root's picture, when this was found.
    uint64_t version;
    std::vector<CanvasItem> items = {};
    /// What they lie in, in the root canvas's space. Only known of a canvas in the world.
    Rect area = {};
    bool hasMeshes = false;
};

/// Finds what the canvases show, for drawing and for pointers alike.
class CanvasContent {
public:
    using Sheet = std::shared_ptr<CanvasSheet>;

    /// Without the graphics that masks hide wholly. A canvas is walked again only after a change within it, and keeps
    /// its sheets until then.
    static const std::vector<Sheet>& Sheets();

    /// Rebuilds the dirty meshes that can be seen.
    static void BuildMeshes();

private:
    struct Inherited {
        size_t sheet = 0;
        std::optional<Rect> clip = {};
        float alpha = 1;
        bool groupsBlockRaycasts = true;
        bool canvasReceivesRaycasts = true;
    };

    bool Keep(const std::vector<Sheet>& former, const Canvas& root);
    void AddRoot(Canvas& root);
    void Visit(const SceneNode& node, Inherited inherited);
    void Enter(const SceneNode& node, const NodeRoles& roles, Inherited& inherited);
    void AddItem(CanvasSheet& sheet, const SceneNode& node, CanvasItem item) const;
    Rect InCanvasSpace(const SceneNode& node, const Rect& local) const;

    std::vector<Sheet> sheets;
    std::vector<std::pair<Handle<RectMask>, Rect>> masks;
    Canvas* rootCanvas = nullptr;
    Affine worldToCanvas;
};

} // namespace Engine
