#pragma once

#include "engine/tween/tween.h"
#include "ui/widgets/display/image_progress_widget.h"

namespace Nuvo {

/// Whenever its key is announced, jumps to one value of the data and glides to another. Neither is clamped.
class AnimatedImageProgressWidget : public ImageProgressWidget {
public:
    static void Describe(Fields<AnimatedImageProgressWidget>& fields);

protected:
    void UpdateProgress() override;

private:
    float ReadNumber(const WidgetDataKey& key, std::string_view purpose) const;
    void ShowUnclamped(float value);

    WidgetDataKey currentProgressKey;
    WidgetDataKey progressToAnimateToKey;
    WidgetDataKey durationToAnimateForKey;
    Tween activeTween;
};

} // namespace Nuvo
