#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Alternates two labels that lie on top of each other, for as long as the second has something to say.
class CrossFadingTextsWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    void StartCrossFading();
    /// Shows the first label at once.
    void StopCrossFading();

    static void Describe(Fields<CrossFadingTextsWidget>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Turn {
        bool isFirst;
        /// How far the text whose turn it is has appeared.
        float faded;
        double secondsLeft;
    };

    void UpdateCrossFading();
    Routine CrossFade(double startTime);
    Turn TurnAt(double elapsed) const;
    void FadeFirstTo(float alpha, float seconds);
    void Arrange(int firstIndex, int secondIndex);

    WidgetDataKey text2DataKey;
    /// Widgets that share this moment of game time stay in step.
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
