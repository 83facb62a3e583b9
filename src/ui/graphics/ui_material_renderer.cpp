#include "ui/graphics/ui_material_renderer.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "foundation/ui/geometry_extension.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

/// Converts a point of a canvas into a position in the world, and rounds it to a whole pixel of the screen.
Vector3 SnapToPixel(const Canvas& canvas, Vector2 point, Vector3 (*round)(Vector3)) {
    const Vector3 world = canvas.Node().TransformPoint(Vector3::FromXY(point));
    const Handle<Camera> camera = canvas.ViewingCamera();
    // An overlay has no camera. There, one unit of the world is one pixel.
    if (!camera)
        return round(world);
    const Vector3 screen = camera->WorldToScreenPoint(world);
    return camera->ScreenToWorldPoint(Vector3::FromXY(round(screen).XY(), screen.z));
}

} // namespace

void UIMaterialRenderer::SetClipping(bool value) {
    const bool wasClipping = std::exchange(clipping, value);
    if (!wasClipping)
        RecalculateClipping();
}

void UIMaterialRenderer::SetGrayscaleAmount(float amount) {
    grayscaleAmount = Clamp01(amount);
    ApplyFloat(Material::grayscaleProperty, grayscaleAmount);
}

void UIMaterialRenderer::SetOverlayAmount(float amount) {
    overlayAmount = Clamp01(amount);
    ApplyFloat(overlayProperty, overlayAmount);
}

void UIMaterialRenderer::SetClipRect(const Rect& clipRect, bool isValid) {
    const Handle<Canvas> canvas = Canvas::Above(Node());
    // While this component follows masks, an invalid rectangle is one without an area, which hides everything.
    // Otherwise, it means that no mask applies.
    const bool isClipped = isValid || followsMasks;
    if (!canvas || !isClipped)
        return StopClipping();
    const Vector3 min = SnapToPixel(canvas->RootCanvas(), clipRect.Min(), Vector3Extension::Floor);
    const Vector3 max = SnapToPixel(canvas->RootCanvas(), clipRect.Max(), Vector3Extension::Ceil);
    for (const Ref<Material>& material : MaterialsWith(Material::clipRectProperty)) {
        material->SetVector(Material::clipRectProperty, {min.x, min.y, max.x, max.y});
        material->SetKeyword(Material::clipKeyword, true);
    }
}

void UIMaterialRenderer::RecalculateClipping() {
    if (clipping)
        UpdateMask();
}

void UIMaterialRenderer::OnCreate() {
    if (renderers.empty())
        renderers = Node().GetComponents<Renderer>();
}

void UIMaterialRenderer::OnEnable() {
    followsMasks = true;
    RecalculateClipping();
    ApplyFloat(Material::grayscaleProperty, grayscaleAmount);
    ApplyFloat(overlayProperty, overlayAmount);
}

void UIMaterialRenderer::OnDisable() {
    followsMasks = false;
    RecalculateClipping();
}

void UIMaterialRenderer::UpdateMask() {
    const Handle<RectMask> mask = followsMasks && Node().IsActiveInHierarchy() ? RectMask::Above(Node()) : nullptr;
    if (parentMask && parentMask != mask) {
        parentMask->RemoveClippable(this);
        // Turns off the clipping, because `RemoveClippable` may have set an empty clipping rectangle, which would hide
        // the renderers.
        StopClipping();
    }
    // Even if the mask is still the same, this makes it report its rectangle again.
    if (mask)
        mask->AddClippable(this);
    parentMask = mask;
}

void UIMaterialRenderer::StopClipping() const {
    for (const Ref<Material>& material : MaterialsWith(Material::clipRectProperty))
        material->SetKeyword(Material::clipKeyword, false);
}

void UIMaterialRenderer::ApplyFloat(const char* property, float value) const {
    for (const Ref<Material>& material : MaterialsWith(property))
        material->SetFloat(property, value);
}

std::vector<Ref<Material>> UIMaterialRenderer::MaterialsWith(const char* property) const {
    std::vector<Ref<Material>> materials;
    for (const Handle<Renderer>& renderer : renderers) {
        if (renderer && renderer->OwnMaterial()->HasProperty(property))
            materials.push_back(renderer->OwnMaterial());
    }
    return materials;
}

void UIMaterialRenderer::Describe(Fields<UIMaterialRenderer>& fields) {
    fields.Add("clipping", &UIMaterialRenderer::clipping)
        .Add("renderers", &UIMaterialRenderer::renderers)
        .Add("grayscale", &UIMaterialRenderer::grayscaleAmount)
        .Add("overlay", &UIMaterialRenderer::overlayAmount);
}

} // namespace Nuvo
