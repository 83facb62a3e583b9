/*
 * Keeps the list of enabled canvases, fits each root canvas to its view, and finds the root whose
 * settings a nested canvas uses. Setters that affect size or place lead to `FitToView`, as does
 * enabling a canvas. In the layout phase, `UpdateLayouts` fits the canvases again if the picture
 * version has changed, and only then rebuilds the marked layout, so that layout works with the new
 * sizes.
 */
#include "engine/canvas/canvas.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas_content.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/frame/frame_loop.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"

namespace Engine {
namespace {

// In the order of enabling. `OnEnable` appends to it and `OnDisable` erases from it.
std::vector<Handle<Canvas>> enabledCanvases;
uint64_t fittedScreenVersion = 0;

Canvas* CanvasOn(const SceneNode& node) {
    const RectTransform* rect = RectTransform::Of(node);
    return rect ? rect->ComponentsByRole().canvas : nullptr;
}

} // namespace

Handle<Canvas> Canvas::Above(const SceneNode& node) {
    for (const SceneNode* each = &node; each; each = each->NodeAbove()) {
        if (Canvas* canvas = CanvasOn(*each); canvas && canvas->IsEnabled())
            return canvas;
    }
    return nullptr;
}

std::vector<Handle<Canvas>> Canvas::Roots() {
    std::vector<Handle<Canvas>> roots = enabledCanvases;
    // `IsRoot` also counts disabled canvases, so an enabled canvas below a disabled one is left
    // out.
    std::erase_if(roots, [](const Handle<Canvas>& canvas) { return !canvas->IsRoot(); });
    return roots;
}

void Canvas::UpdateLayouts() {
    // The screen, or a camera to which a canvas is fitted, may have changed.
    if (fittedScreenVersion != Screen::PictureVersion()) {
        // The loop runs over a copy, because fitting can announce a change to other components,
        // and these may enable or disable canvases. For the same reason, each handle is checked
        // before use.
        for (const Handle<Canvas>& canvas : std::vector(enabledCanvases)) {
            if (canvas)
                canvas->FitToView();
        }
        // Fitting a canvas can change the version, too.
        fittedScreenVersion = Screen::PictureVersion();
    }
    LayoutRebuilder::RebuildMarked();
}

// The result is kept until the change count of the node tree differs, so repeated calls needn't
// walk up the tree. Unlike `Above`, the walk includes disabled canvases and goes on to the topmost
// one.
Canvas& Canvas::RootCanvas() const {
    const SceneNode& node = Node();
    const uint64_t currentVersion = SceneNode::ChangeCount();
    if (std::exchange(rootVersion, currentVersion) != currentVersion) {
        // The root is the last canvas on the way up.
        for (const SceneNode* each = &node; each; each = each->NodeAbove()) {
            if (Canvas* canvas = CanvasOn(*each))
                rootCanvas = canvas;
        }
    }
    return *rootCanvas;
}

Handle<Camera> Canvas::ViewingCamera() const {
    const Canvas& root = RootCanvas();
    if (root.renderMode == RenderMode::Overlay)
        return nullptr;
    // A `Camera` canvas returns its own camera even if that is null, and is then treated as an
    // overlay. Only a `World` canvas falls back to the main camera.
    return root.worldCamera || root.renderMode == RenderMode::Camera ? root.worldCamera : Camera::Main();
}

// After a change to `World`, `FitToView` returns at once, so the canvas keeps the size and place
// it had.
void Canvas::SetRenderMode(RenderMode value) {
    if (SetAndRedraw(renderMode, value))
        FitToView();
}

void Canvas::SetWorldCamera(Handle<Camera> value) {
    if (SetAndRedraw(worldCamera, std::move(value)))
        FitToView();
}

void Canvas::SetPlaneDistance(float value) {
    if (SetAndRedraw(planeDistance, value))
        FitToView();
}

void Canvas::SetScaleFactor(float value) {
    // Zero and negative values are ignored, because `FitToView` divides by the scale.
    if (value > 0 && SetAndRedraw(scaleFactor, value)) {
        FitToView();
        AnnounceInSubtree(Node(), &UIComponent::OnCanvasChanged);
    }
}

void Canvas::SetOverrideSorting(bool value) {
    SetAndRedraw(overrideSorting, value);
}

void Canvas::SetSortingLayer(int value) {
    SetAndRedraw(sortingLayer, value);
}

void Canvas::SetSortingOrder(int value) {
    SetAndRedraw(sortingOrder, value);
}

// A nested canvas uses its own layer and order, but the position of its root. The depth is
// negated: of two roots at a view depth of 4 and 10, the first gets -4, which is the greater key.
SortKey Canvas::SortKeyFor(const Handle<Camera>& camera) const {
    const Vector3 position = RootCanvas().Node().Position();
    return {sortingLayer, sortingOrder, camera ? -camera->WorldToView().MapPoint(position).z : 0};
}

void Canvas::OnEnable() {
    // These functions are added only once, because adding an equal listener again does nothing.
    FrameLoop::On(FramePhase::Layout).Add(&UpdateLayouts);
    FrameLoop::On(FramePhase::Meshes).Add(&CanvasContent::BuildMeshes);
    enabledCanvases.emplace_back(this);
    FitToView();
    AnnounceInSubtree(Node(), &UIComponent::OnCanvasChanged);
}

void Canvas::OnDisable() {
    // The canvas leaves the list before the announcement, so a listener that calls `Roots` no
    // longer finds it.
    std::erase(enabledCanvases, this);
    AnnounceInSubtree(Node(), &UIComponent::OnCanvasChanged);
}

void Canvas::FitToView() {
    if (renderMode == RenderMode::World || !IsActiveAndEnabled() || !IsRoot())
        return;
    const Handle<Camera> camera = ViewingCamera();
    const Vector2 pixels = camera ? camera->PixelRect().Size() : Screen::Size().ToFloat();
    // If this changes the scale, `SetScaleFactor` calls `FitToView` again. That inner call finds
    // the scale already set, which ends the recursion.
    if (const Handle<CanvasScaler> scaler = GetComponent<CanvasScaler>(); scaler && scaler->IsEnabled())
        SetScaleFactor(CanvasScaler::ScaleFor(pixels));

    RectTransform& rect = GetRectTransform();
    rect.SetAnchors(Vector2::Zero(), Vector2::Zero());
    // The pivot is in the middle because the position set below is the middle of the view.
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(pixels / scaleFactor);
    // In front of a camera, the canvas exactly fills the view. Without one, the world's units are the screen's pixels.
    const float unitsPerPixel = camera ? camera->ViewHeightAt(planeDistance) / pixels.y : 1;
    // Undoes the division above. With a view 1000 pixels and 10 world units high and a scale
    // factor of 2, the canvas is 500 units high and its local scale is 0.02, which again makes 10
    // world units.
    Node().SetLocalScale(Vector3::One() * (scaleFactor * unitsPerPixel));
    Node().SetRotation(camera ? camera->Node().Rotation() : Quaternion());
    Node().SetPosition(camera ? camera->ViewportToWorldPoint({0.5f, 0.5f, planeDistance})
                              : Vector3::FromXY(pixels / 2));
}

void Canvas::Describe(Fields<Canvas>& fields) {
    fields.Add("renderMode", &Canvas::renderMode)
        .Add("camera", &Canvas::worldCamera)
        .Add("planeDistance", &Canvas::planeDistance)
        .Add("scaleFactor", &Canvas::scaleFactor)
        .Add("overrideSorting", &Canvas::overrideSorting)
        .Add("sortingLayer", &Canvas::sortingLayer)
        .Add("sortingOrder", &Canvas::sortingOrder)
        .Add("receivesRaycasts", &Canvas::receivesRaycasts);
}

} // namespace Engine
