#pragma once

#include "engine/tween/tween.h"
#include "ui/widgets/display/image_progress_widget.h"

namespace Nuvo {

/// Shows progress with an animation. Each time that the value of `progressDataKey` is updated, the image jumps to the
/// progress under `currentProgressKey`, and then moves to the one under `progressToAnimateToKey`. Both may be less than
/// 0 or greater than 1.
class AnimatedImageProgressWidget : public ImageProgressWidget {
public:
    static void Describe(Fields<AnimatedImageProgressWidget>& fields);

protected:
    void UpdateProgress() override;

private:
    float ReadNumber(const WidgetDataKey& key, std::string_view purpose) const;
    void ShowWithoutClamping(float value);

    WidgetDataKey currentProgressKey;
    WidgetDataKey progressToAnimateToKey;
    WidgetDataKey durationToAnimateForKey;
    Tween activeTween;
};

} // namespace Nuvo
