#include "game/minigame/ui/streamer/streamer_widgets.h"

#include "engine/canvas/graphic.h"
#include "engine/tween/tweens.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {

using Bar = StreamerScoreBarMaskWidget;
using Timer = StreamerTimerWidget;

void Bar::Describe(Fields<Bar>& fields) {
    fields.Inherit<ImageProgressWidget>().Add("glow", &Bar::glow);
}

void Bar::OnEnable() {
    ImageProgressWidget::OnEnable();
    if (!listener)
        listener =
            New<WidgetEventListener>(WidgetEventExecutionType::POST, StreamerWidgetEventType::SPECIAL_ITEM_COLLECTED,
                                     ViewCallback{this, &Bar::OnSpecialItem});
    widgetModel->AddWidgetEventListener(listener);
}

void Bar::OnDisable() {
    if (widgetModel)
        widgetModel->RemoveWidgetEventListener(listener);
    ImageProgressWidget::OnDisable();
}

void Bar::OnSpecialItem(const ValueList&) {
    Tweens::NewSequence()
        .Append(Tweens::Fade(*glow, glowTarget, glowFadeInDuration))
        .Append(Tweens::Fade(*glow, 0, glowFadeOutDuration));
}

void Timer::Describe(Fields<Timer>& fields) {
    fields.Inherit<PlainTextWidget>().Add("pulse", &Timer::pulseOverlayImage);
}

void Timer::SetText(const std::string& text) {
    PlainTextWidget::SetText(text);
    pulse.Kill();
    pulse = Tweens::NewSequence()
                .Append(Tweens::Fade(*pulseOverlayImage, target, fadeInDuration))
                .Append(Tweens::Fade(*pulseOverlayImage, 0, fadeOutDuration));
}

} // namespace Pellory
