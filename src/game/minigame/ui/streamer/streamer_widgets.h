#pragma once

#include "engine/tween/sequence.h"
#include "ui/widgets/display/image_progress_widget.h"
#include "ui/widgets/display/text_widget.h"

namespace Engine {
class Graphic;
} // namespace Engine

namespace Nuvo {
struct WidgetEventListener;
}

namespace Pellory {

/// The bar of the points. It glows when a special item has been tapped.
class StreamerScoreBarMaskWidget final : public ImageProgressWidget {
public:
    static void Describe(Fields<StreamerScoreBarMaskWidget>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSpecialItem(const ValueList&);

    Handle<Graphic> glow;
    float glowFadeInDuration = 0.4f;
    float glowFadeOutDuration = 0.6f;
    float glowTarget = 0.8f;
    Ref<WidgetEventListener> listener;
};

/// The time that is left. It pulses whenever it changes.
class StreamerTimerWidget final : public PlainTextWidget {
public:
    void SetText(const std::string& text) override;

    static void Describe(Fields<StreamerTimerWidget>& fields);

private:
    Handle<Graphic> pulseOverlayImage;
    float target = 0.5f;
    float fadeInDuration = 0.4f;
    float fadeOutDuration = 0.6f;
    Sequence pulse;
};

} // namespace Pellory
