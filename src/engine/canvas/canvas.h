#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/render/sort_key.h"

namespace Engine {

/// `Overlay` is drawn over everything, and its world is the screen in pixels. `Camera` fills its
/// camera's view, or is an overlay while it has none. `World` stands wherever its node does.
NAMED_ENUM(RenderMode, Overlay, Camera, World);

/// Draws the graphics beneath it, in the order of the tree. A nested one takes its mode, camera and
/// scale from the root, and is drawn in its place unless it overrides sorting. A disabled one hides
/// all that lies beneath it.
class Canvas final : public UIComponent {
public:
    /// The nearest enabled canvas at or above `node`, or null.
    static Handle<Canvas> Above(const SceneNode& node);
    /// The enabled ones that lie in no other.
    static std::vector<Handle<Canvas>> Roots();
    /// Fits the canvases to the screen and does all pending layout now.
    static void ForceUpdate();

    bool IsRoot() const { return &RootCanvas() == this; }
    Canvas& RootCanvas() const;

    RenderMode GetRenderMode() const { return RootCanvas().renderMode; }
    void SetRenderMode(RenderMode value);
    Handle<Camera> WorldCamera() const { return RootCanvas().worldCamera; }
    void SetWorldCamera(Handle<Camera> value);
    /// The camera for conversions from and to the screen: null for an overlay, and the main one for
    /// a world canvas that names none.
    Handle<Camera> EventCamera() const;
    void SetPlaneDistance(float value);

    /// Screen pixels to a unit. A `CanvasScaler` sets it.
    float ScaleFactor() const { return RootCanvas().scaleFactor; }
    void SetScaleFactor(float value);

    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);
    /// Higher layers are in front, and within one layer higher orders.
    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    /// Null is for an overlay.
    SortKey SortKeyFor(const Handle<Camera>& camera) const;

    /// Whether pointers can hit the graphics whose nearest canvas this is.
    bool ReceivesRaycasts() const { return receivesRaycasts; }

    static void Describe(Fields<Canvas>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Fit();

    RenderMode renderMode = RenderMode::Overlay;
    Handle<Camera> worldCamera;
    float planeDistance = 100;
    float scaleFactor = 1;
    bool overrideSorting = false;
    int sortingLayer = 0;
    int sortingOrder = 0;
    bool receivesRaycasts = true;
    /// As found at that count of the scene's changes.
    mutable Canvas* rootCanvas = nullptr;
    mutable uint64_t rootVersion = 0;
};

} // namespace Engine
