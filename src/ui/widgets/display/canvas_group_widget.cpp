/*
 * Controls the opacity of a canvas group and whether it accepts input, from up to two values of
 * the widget data. A change of either value leads to `UpdateCanvasGroup`, which applies both
 * again. The events can therefore be invoked with equal old and new values.
 */
#include "ui/widgets/display/canvas_group_widget.h"

#include "engine/canvas/canvas_group.h"
#include "runtime/fields.h"

namespace Nuvo {

void CanvasGroupWidget::Setup(const ListRef&) {
    ObserveKey<&CanvasGroupWidget::UpdateCanvasGroup>(alphaDataKey);
    // `UpdateCanvasGroup` also reads the alpha value, which may still be missing. So if there is an `alphaDataKey`,
    // `ObserveCondition` doesn't call it at once for a condition such as "hero?".
    const FirstTest firstTest = alphaDataKey.IsEmpty() ? FirstTest::AtOnce : FirstTest::OnNextChange;
    ObserveCondition<&CanvasGroupWidget::UpdateCanvasGroup>(interactableDataKey, firstTest);
}

void CanvasGroupWidget::Describe(Fields<CanvasGroupWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &CanvasGroupWidget::interactableDataKey)
        .Add("blockRaycastsWhileNotInteractable", &CanvasGroupWidget::blockRaycastsWhileNotInteractable)
        .Add("tieVisibilityToInteractivity", &CanvasGroupWidget::tieVisibilityToInteractivity)
        .Add("alphaKey", &CanvasGroupWidget::alphaDataKey)
        .Add("target", &CanvasGroupWidget::canvasGroup)
        .Add("onAlphaUpdated", &CanvasGroupWidget::onAlphaUpdated)
        .Add("onInteractableUpdated", &CanvasGroupWidget::onInteractableUpdated);
}

void CanvasGroupWidget::Wire(CanvasGroupWidget& widget) {
    if (!widget.canvasGroup)
        widget.canvasGroup = widget.Node().GetOrAddComponent<CanvasGroup>();
}

void CanvasGroupWidget::UpdateCanvasGroup() {
    if (!alphaDataKey.IsEmpty())
        SetAlpha(widgetModel->Item(alphaDataKey.keyAsString).As<float>());
    // This must follow the alpha value. If `tieVisibilityToInteractivity` is set,
    // `SetInteractable` replaces the alpha that was just set, so 0.4 becomes 1 or 0.
    if (!interactableDataKey.IsEmpty())
        SetInteractable(interactableDataKey.GetConditionalResult(*widgetModel));
}

void CanvasGroupWidget::SetAlpha(float alpha) {
    // The old value has to be read before it is overwritten, because the event reports both.
    const float previous = canvasGroup->Alpha();
    canvasGroup->SetAlpha(alpha);
    onAlphaUpdated.Invoke(previous, alpha);
}

void CanvasGroupWidget::SetInteractable(bool interactable) {
    const bool previous = canvasGroup->IsInteractable();
    canvasGroup->SetInteractable(interactable);
    // With `blockRaycastsWhileNotInteractable`, a disabled group still catches clicks, so they
    // don't reach what lies behind it. Otherwise they pass through while it is disabled.
    canvasGroup->SetBlocksRaycasts(interactable || blockRaycastsWhileNotInteractable);
    // This sets the alpha directly and not through `SetAlpha`, so `onAlphaUpdated` isn't invoked
    // for it.
    if (tieVisibilityToInteractivity)
        canvasGroup->SetAlpha(interactable ? 1 : 0);
    onInteractableUpdated.Invoke(previous, interactable);
}

} // namespace Nuvo
