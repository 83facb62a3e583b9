#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {

/// Sets the alpha value of a canvas group to a number from the widget data, and makes the group interactable while a
/// condition is true.
class CanvasGroupWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<CanvasGroupWidget>& fields);
    static void Wire(CanvasGroupWidget& widget);

    WidgetConditionDataKey interactableDataKey;
    bool blockRaycastsWhileNotInteractable = false;
    /// Whether the condition of `interactableDataKey` also sets the alpha value: to 1 if it is true, and to 0 if it is
    /// false.
    bool tieVisibilityToInteractivity = true;
    WidgetDataKey alphaDataKey;
    Handle<CanvasGroup> canvasGroup;
    SceneEvent<float, float> onAlphaUpdated{this};
    SceneEvent<bool, bool> onInteractableUpdated{this};

private:
    void UpdateCanvasGroup();
    void SetAlpha(float alpha);
    void SetInteractable(bool interactable);
};

} // namespace Nuvo
