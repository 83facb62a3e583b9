/*
 * Builds the mesh of a graphic on demand and fades its tint. Changes of the rectangle, parent or
 * canvas only mark the mesh as dirty, and the next call of `Mesh` rebuilds it. The color is
 * written into the vertices by `FillMesh`, whereas a new tint only needs redrawing.
 */
#include "engine/canvas/graphic.h"

#include "engine/canvas/canvas.h"
#include "engine/render/material.h"
#include "runtime/fields.h"

namespace Engine {

Graphic::Graphic() = default;
Graphic::~Graphic() = default;

void Graphic::SetColor(Color value) {
    ChangeMesh(color, value);
}

void Graphic::SetTint(Color value) {
    // Without this, a running fade would overwrite the new tint in the next frame.
    StopRoutine(std::exchange(fade, nullptr));
    SetAndRedraw(tint, value);
}

void Graphic::CrossFadeColor(Color target, float seconds, TimeBase base) {
    const bool isGradual = seconds > 0 && IsActiveAndEnabled() && target != tint;
    // `SetTint` also stops an earlier fade.
    if (!isGradual)
        return SetTint(target);
    StopRoutine(fade);
    // If the graphic is disabled during the fade, it gets this tint at once.
    fadeTarget = target;
    fade = StartRoutine(Fade(target, seconds, base));
}

void Graphic::CrossFadeAlpha(float alpha, float seconds, TimeBase base) {
    CrossFadeColor(tint.WithAlpha(alpha), seconds, base);
}

Routine Graphic::Fade(Color target, float seconds, TimeBase base) {
    const Color from = tint;
    const Deadline end = Deadline::In(seconds, base);
    while (!end.HasPassed()) {
        // Falls from 1 to 0. With 0.5 of 2 seconds left it is 0.25, so the tint is a quarter
        // `from` and three quarters `target`.
        const float remainingShare = static_cast<float>(end.moment - Deadline::Now(base)) / seconds;
        SetAndRedraw(tint, Color::Lerp(target, from, remainingShare));
        co_await NextFrame();
    }
    // The last step of the loop usually falls short of the end, so the exact target is set here.
    SetAndRedraw(tint, target);
}

void Graphic::SetMaterial(Ref<Material> value) {
    SetAndRedraw(material, std::move(value));
}

void Graphic::SetVerticesDirty() {
    isMeshDirty = true;
    InvalidatePicture();
}

void Graphic::SetAllDirty() {
    SetLayoutDirty();
    SetVerticesDirty();
}

const MeshBuilder& Graphic::Mesh() {
    // The flag is cleared before building, so a change made during the build marks the mesh as
    // dirty again.
    if (std::exchange(isMeshDirty, false)) {
        builtMesh.Reset(MainTexture());
        // A rectangle of negative size adds nothing to the mesh, but the modifiers still run.
        if (LocalRect().width >= 0 && LocalRect().height >= 0)
            FillMesh(builtMesh);
        for (const Handle<IMeshModifier>& modifier : Node().GetComponents<IMeshModifier>()) {
            if (modifier.As<Component>()->IsEnabled())
                modifier->ModifyMesh(builtMesh);
        }
    }
    return builtMesh;
}

float Graphic::CanvasPixelsPerUnit() const {
    const Handle<Canvas> canvas = GetCanvas();
    return canvas ? canvas->ScaleFactor() : 1;
}

void Graphic::FillMesh(MeshBuilder& mesh) {
    mesh.AddQuad(LocalRect(), Color32::From(color));
}

void Graphic::OnEnable() {
    SetAllDirty();
}

void Graphic::OnDisable() {
    // Jumps to the end of the fade, so the graphic doesn't keep a half-faded tint.
    if (fade)
        SetTint(fadeTarget);
    SetLayoutDirty();
}

void Graphic::OnParentChanged() {
    SetVerticesDirty();
}

void Graphic::OnRectChanged() {
    SetVerticesDirty();
}

void Graphic::OnCanvasChanged() {
    SetVerticesDirty();
}

void Graphic::Describe(Fields<Graphic>& fields) {
    fields.Add("color", &Graphic::color)
        .Add("material", &Graphic::material)
        .Add("raycastTarget", &Graphic::raycastTarget)
        .Add("raycastPadding", &Graphic::raycastPadding)
        .AfterRead(&Graphic::SetAllDirty);
}

} // namespace Engine
