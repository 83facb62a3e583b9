/*
 * Switches a graphic between two materials according to a condition on the widget data. OnCreate
 * remembers the material that the graphic has at that time, and Setup registers UpdateMaterial for
 * the condition. Each update picks one of the two materials and then reports the change through
 * the event.
 */
#include "ui/widgets/display/material_swap_widget.h"

#include "engine/canvas/graphic.h"
#include "engine/render/material.h"
#include "runtime/fields.h"

namespace Nuvo {

void MaterialSwapWidget::Setup(const ListRef&) {
    ObserveCondition<&MaterialSwapWidget::UpdateMaterial>(materialDataKey, FirstTest::OnNextChange);
}

void MaterialSwapWidget::Describe(Fields<MaterialSwapWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &MaterialSwapWidget::materialDataKey)
        .Add("target", &MaterialSwapWidget::graphic)
        .Add("material", &MaterialSwapWidget::swapMaterial)
        .Add("onMaterialUpdated", &MaterialSwapWidget::onMaterialUpdated);
}

void MaterialSwapWidget::Wire(MaterialSwapWidget& widget) {
    widget.FindUnlessSet(widget.graphic);
}

void MaterialSwapWidget::OnCreate() {
    // This must happen before the first swap. Otherwise the swap material could be remembered as
    // the original, and a false condition could not undo the swap.
    originalMaterial = graphic->GetMaterial();
    Widget::OnCreate();
}

void MaterialSwapWidget::UpdateMaterial() {
    if (materialDataKey.IsEmpty())
        return;
    // Read before SetMaterial, because afterwards the graphic no longer knows its old material,
    // which the event needs.
    const Ref<Material> previous = graphic->GetMaterial();
    const bool mustSwap = TestCondition(/*nameInLog=*/"MaterialSwapWidget", materialDataKey);
    // A false condition also sets a material, so it replaces one that other code has given the
    // graphic since OnCreate.
    graphic->SetMaterial(mustSwap ? swapMaterial : originalMaterial);
    onMaterialUpdated.Invoke(previous, graphic->GetMaterial());
}

} // namespace Nuvo
