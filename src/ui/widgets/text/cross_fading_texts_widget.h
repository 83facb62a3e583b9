#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Shows two labels in the same place by turns, and fades from one to the other. It does so only while the second label
/// has a text.
class CrossFadingTextsWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    void StartCrossFading();
    /// Ends the animation and shows the first label immediately.
    void StopCrossFading();

    static void Describe(Fields<CrossFadingTextsWidget>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Turn {
        bool isOfFirstText;
        /// How far the text that is shown now has faded in, from 0 to 1.
        float fadedInShare;
        double secondsLeft;
    };

    void UpdateCrossFading();
    Routine CrossFade(double startTime);
    Turn TurnAt(double elapsed) const;
    /// Fades the first text to `firstAlpha`, and the second to `1 - firstAlpha`.
    void FadeTexts(float firstAlpha, float seconds);
    void SetSiblingIndexes(int firstIndex, int secondIndex);

    WidgetDataKey text2DataKey;
    /// The optional key of a start time for the animation, as a value of `Time::GameTime`. Widgets with the same start
    /// time change their texts at the same moment.
    WidgetDataKey initialStartTimeDataKey;
    Handle<Text> text1;
    Handle<Text> text2;
    float crossFadeInterval = 4;
    float crossFadeTime = 0.5f;

    int text1TransformIndex = 0;
    int text2TransformIndex = 0;
    Ref<RunningRoutine> crossFadeRoutine;
};

} // namespace Nuvo
