#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/render/sort_key.h"

namespace Engine {

/// An `Overlay` canvas is drawn in front of everything, and its world coordinates are screen pixels. A `Camera` canvas
/// fills the view of its camera. Without a camera, it is like an `Overlay` canvas. A `World` canvas is an object in the
/// scene, and stays where its node is.
NAMED_ENUM(RenderMode, Overlay, Camera, World);

/// Draws the graphics on its node and below, in the order of the node tree. A canvas within another one uses the render
/// mode, camera and scale of the outermost canvas, which is called the root. A disabled canvas hides its node and
/// everything below.
class Canvas final : public UIComponent {
public:
    /// Returns the nearest enabled canvas on `node` or above it, or null.
    static Handle<Canvas> Above(const SceneNode& node);
    /// Returns the enabled canvases that are not within another canvas.
    static std::vector<Handle<Canvas>> Roots();
    /// Adapts the canvases to the size of the screen, and immediately performs all pending layout.
    static void UpdateLayouts();

    bool IsRoot() const { return &RootCanvas() == this; }
    Canvas& RootCanvas() const;

    RenderMode GetRenderMode() const { return RootCanvas().renderMode; }
    void SetRenderMode(RenderMode value);
    Handle<Camera> WorldCamera() const { return RootCanvas().worldCamera; }
    void SetWorldCamera(Handle<Camera> value);
    /// The camera with which points are converted between the screen and this canvas. Null for an overlay. For a world
    /// canvas without a camera of its own, this is the main camera.
    Handle<Camera> ViewingCamera() const;
    void SetPlaneDistance(float value);

    /// The number of screen pixels per unit of the canvas, unless it is a `World` canvas. A `CanvasScaler` on the
    /// root's node sets it.
    float ScaleFactor() const { return RootCanvas().scaleFactor; }
    void SetScaleFactor(float value);

    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);
    /// Of two canvases that the same camera draws, the one with the higher sorting layer is in front. If the layers are
    /// equal, the sorting order decides. A canvas within another one is only sorted in this way if it overrides
    /// sorting.
    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    /// Returns the key by which this canvas is sorted among everything that `camera` draws. For an overlay, `camera` is
    /// null.
    SortKey SortKeyFor(const Handle<Camera>& camera) const;

    /// Whether pointers can hit the graphics of this canvas. Graphics of a canvas within this one are not affected.
    bool ReceivesRaycasts() const { return receivesRaycasts; }

    static void Describe(Fields<Canvas>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void FitToView();

    RenderMode renderMode = RenderMode::Overlay;
    Handle<Camera> worldCamera;
    float planeDistance = 100;
    float scaleFactor = 1;
    bool overrideSorting = false;
    int sortingLayer = 0;
    int sortingOrder = 0;
    bool receivesRaycasts = true;
    /// The root canvas that was found last, and the value of `SceneNode::ChangeCount` at that time.
    mutable Canvas* rootCanvas = nullptr;
    mutable uint64_t rootVersion = 0;
};

} // namespace Engine
