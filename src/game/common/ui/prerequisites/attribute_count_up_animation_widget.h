#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Pellory {

struct AttributeRenderOptions;

/// Counts a label up to an attribute's new value, tinting and enlarging it meanwhile.
class AttributeCountUpAnimationWidget : public Widget {
public:
    static void Describe(Fields<AttributeCountUpAnimationWidget>& fields);
    static void Wire(AttributeCountUpAnimationWidget& widget);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateAnimation(const Value& animationData);
    Routine StartAnimation();
    void ShowTarget();
    void SetProgress(float progress);
    void TweenLabelColorTo(Color color);
    void TweenLabelScaleTo(Vector3 scale, bool pulsate);

    Handle<Text> progressTextLabel;
    WidgetDataKey animationDataKey{"current_count_up_animation_data"};
    float animationDuration = 1;
    Color labelColorDefault = Color::White();
    Color labelColorAnimated = Color::White();
    Vector3 labelScaleDefault = Vector3::One();
    Vector3 labelScaleAnimated = Vector3::One() * 1.1f;
    float labelColorSwitchDuration = 0.25f;
    float labelScaleDuration = 0.25f;
    bool enableLabelPulsation = false;
    Ease labelPulsationEase = Ease::InOutSine;

    /// A routine that a hidden cell has lost is over too, which a flag would not show.
    Ref<RunningRoutine> animation;
    Ref<AttributeRenderOptions> renderStyle;
    float startValue = 0;
    float targetValue = 0;
    float currentValue = 0;
    double startAnimationTime = 0;
    Tween colorTweener;
    Tween scaleTweener;
};

} // namespace Pellory
