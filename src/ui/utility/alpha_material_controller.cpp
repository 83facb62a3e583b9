#include "ui/utility/alpha_material_controller.h"

#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "runtime/fields.h"

namespace Nuvo {

void AlphaMaterialController::SetAlpha(float alpha) {
    // Prepares the component in case its `OnCreate` hasn't run: `AlphaMaterialGroup` also calls this function for
    // components that have never been active.
    Prepare();
    const bool isOpaque = alpha >= 1;
    alphaMaterialPropertyBlock->SetColor(Material::colorProperty, Color::White().WithAlpha(alpha));
    materialRenderer->SetSharedMaterial(isOpaque || !alphaMaterial ? defaultMaterial : alphaMaterial);
    materialRenderer->SetPropertyBlock(isOpaque ? nullptr : alphaMaterialPropertyBlock);
}

void AlphaMaterialController::Prepare() {
    if (alphaMaterialPropertyBlock)
        return;
    if (!materialRenderer)
        materialRenderer = GetComponent<Renderer>();
    defaultMaterial = materialRenderer->SharedMaterial();
    // This isn't a material to draw with. It only holds the colour that replaces that of the material while the
    // renderer isn't opaque.
    alphaMaterialPropertyBlock = New<Material>();
}

void AlphaMaterialController::Describe(Fields<AlphaMaterialController>& fields) {
    fields.Add("materialRenderer", &AlphaMaterialController::materialRenderer)
        .Add("alphaMaterial", &AlphaMaterialController::alphaMaterial);
}

void AlphaMaterialGroup::SetAlpha(float alpha) {
    for (const Handle<AlphaMaterialController>& controller : alphaMaterialControllers)
        controller->SetAlpha(alpha);
}

void AlphaMaterialGroup::Describe(Fields<AlphaMaterialGroup>& fields) {
    fields.Add("alphaMaterialControllers", &AlphaMaterialGroup::alphaMaterialControllers);
}

void AlphaMaterialGroup::Wire(AlphaMaterialGroup& group) {
    if (group.alphaMaterialControllers.empty())
        group.alphaMaterialControllers =
            group.Node().GetComponentsInChildren<AlphaMaterialController>(Inactive::Include);
}

} // namespace Nuvo
