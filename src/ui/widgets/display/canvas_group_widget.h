#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {

/// Sets a canvas group's alpha from a number, and whether it can be used from a condition.
class CanvasGroupWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<CanvasGroupWidget>& fields);
    static void Wire(CanvasGroupWidget& widget);

    WidgetConditionDataKey interactableDataKey;
    bool blockRaycastsWhileNotInteractable = false;
    /// The condition also shows and hides the group, whatever the alpha key says.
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
