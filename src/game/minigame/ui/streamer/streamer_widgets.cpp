/*
 * Defines two display widgets that flash a graphic by fading it in and out, and registers them so
 * that data can name them. The score bar flashes when a widget event reports a special item, and
 * it listens only while it is enabled. The timer flashes each time its text is set.
 */
#include "engine/canvas/graphic.h"
#include "engine/data/type_registry.h"
#include "engine/tween/sequence.h"
#include "engine/tween/tweens.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "runtime/fields.h"
#include "ui/widgets/display/image_progress_widget.h"
#include "ui/widgets/display/text_widget.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

/// The progress bar of the points. It glows when the player taps a special item.
class StreamerScoreBarMaskWidget final : public ImageProgressWidget {
public:
    static void Describe(Fields<StreamerScoreBarMaskWidget>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSpecialItem(const ListRef&);

    Handle<Graphic> glow;
    float glowFadeInDuration = 0.4f;
    float glowFadeOutDuration = 0.6f;
    float glowTarget = 0.8f;
    Ref<WidgetEventListener> listener;
};

/// The remaining time. Its background pulses whenever the time changes.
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

} // namespace

void StreamerScoreBarMaskWidget::Describe(Fields<StreamerScoreBarMaskWidget>& fields) {
    fields.Inherit<ImageProgressWidget>().Add("glow", &StreamerScoreBarMaskWidget::glow);
}

void StreamerScoreBarMaskWidget::OnEnable() {
    ImageProgressWidget::OnEnable();
    // `POST` means that the widget already has the new data when it receives the event.
    if (!listener)
        listener =
            New<WidgetEventListener>(WidgetEventExecutionType::POST, StreamerWidgetEventType::SPECIAL_ITEM_COLLECTED,
                                     ViewCallback{this, &StreamerScoreBarMaskWidget::OnSpecialItem});
    // The listener is created once and kept, so a later enable adds the same object that OnDisable
    // removed.
    widgetModel->AddWidgetEventListener(listener);
}

void StreamerScoreBarMaskWidget::OnDisable() {
    if (widgetModel)
        widgetModel->RemoveWidgetEventListener(listener);
    ImageProgressWidget::OnDisable();
}

// With the default values, the glow rises to 0.8 in 0.4 seconds and falls back to 0 in another
// 0.6.
void StreamerScoreBarMaskWidget::OnSpecialItem(const ListRef&) {
    Tweens::NewSequence()
        .Append(Tweens::Fade(*glow, glowTarget, glowFadeInDuration))
        .Append(Tweens::Fade(*glow, 0, glowFadeOutDuration));
}

void StreamerTimerWidget::Describe(Fields<StreamerTimerWidget>& fields) {
    // Data knows the overlay as "pulse", which isn't the member of that name: that one holds the
    // running sequence.
    fields.Inherit<PlainTextWidget>().Add("pulse", &StreamerTimerWidget::pulseOverlayImage);
}

void StreamerTimerWidget::SetText(const std::string& text) {
    PlainTextWidget::SetText(text);
    // With the default durations a pulse lasts a full second. If the text changes sooner, the old
    // sequence would fade the same image alongside the new one, so it is stopped first.
    pulse.Kill();
    pulse = Tweens::NewSequence()
                .Append(Tweens::Fade(*pulseOverlayImage, target, fadeInDuration))
                .Append(Tweens::Fade(*pulseOverlayImage, 0, fadeOutDuration));
}

const Registration streamerWidgets([](TypeRegistry& types) {
    types.Add<StreamerScoreBarMaskWidget>().Add<StreamerTimerWidget>();
});

} // namespace Pellory
