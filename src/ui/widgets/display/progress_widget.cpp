/*
 * Drives a progress bar from one dictionary in the widget data. PopulateWidgetData writes the
 * dictionary, and OnProgressDataChanged reads it with the same key constants and calls
 * UpdateProgress. That method can also be called directly, without widget data. It sets the colour
 * first, and then either animates the bar or sets it at once.
 */
#include "ui/widgets/display/progress_widget.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/controls/pellory_progress_bar.h"

namespace Nuvo {

DictionaryRef ProgressWidget::PopulateWidgetData(float initialProgress, float finalProgress, float secondsOrSpeed,
                                                 bool isSpeedBased, const std::string& color) {
    // The overload with one number passes 0 as the timing. For example, 0.5 gives 0.5 for both
    // progress values, and UpdateProgress then sets the bar to 0.5 without an animation.
    return {{WidgetDataKeys::INITIAL_PROGRESS, initialProgress},
            {WidgetDataKeys::FINAL_PROGRESS, finalProgress},
            {WidgetDataKeys::TIMING, secondsOrSpeed},
            {WidgetDataKeys::IS_SPEED_BASED, isSpeedBased},
            {WidgetDataKeys::PROGRESS_BAR_COLOR, color}};
}

void ProgressWidget::Setup(const ListRef&) {
    ObserveKey<&ProgressWidget::OnProgressDataChanged>(progressDataKey);
}

void ProgressWidget::UpdateProgress(float initialProgress, float finalProgress, float secondsOrSpeed, bool isSpeedBased,
                                    std::optional<Color> color) {
    if (color)
        progressGraphic->SetColor(*color);
    // From 0.25 to 0.75 with the number 2, the animation takes 2 seconds, or with isSpeedBased,
    // 0.5 / 2 = 0.25 seconds. With 0, initialProgress is not used.
    if (secondsOrSpeed != 0)
        progressGraphic->AnimateProgress(initialProgress, finalProgress, secondsOrSpeed, isSpeedBased);
    else
        progressGraphic->SetProgress(finalProgress);
}

void ProgressWidget::Describe(Fields<ProgressWidget>& fields) {
    fields.Inherit<Widget>().Add("key", &ProgressWidget::progressDataKey).Add("bar", &ProgressWidget::progressGraphic);
}

void ProgressWidget::Wire(ProgressWidget& widget) {
    widget.FindUnlessSet(widget.progressGraphic);
}

template <class T>
T ProgressWidget::Read(const Value& progressData, std::string_view key, std::string_view typeInLog) const {
    const Value& value = progressData.Get(key);
    // Null is accepted without a message, so an entry may be left empty. A value of another type
    // is logged, and then replaced by the default of T. For example, a text as the timing becomes
    // 0, which turns the animation off.
    if (!value.IsNull() && !value.Is<T>())
        Logging::LogError("[ProgressWidget]{0}-Couldn't cast {1} {2} as {3}", GetObjectPath(), key, value, typeInLog);
    return value.AsOrDefault<T>();
}

void ProgressWidget::OnProgressDataChanged(const Value& progressData) {
    // Anything but a dictionary, such as null, leaves the bar as it is.
    if (!progressData.IsDictionary())
        return;
    UpdateProgress(Read<float>(progressData, WidgetDataKeys::INITIAL_PROGRESS, /*typeInLog=*/"float"),
                   Read<float>(progressData, WidgetDataKeys::FINAL_PROGRESS, "float"),
                   Read<float>(progressData, WidgetDataKeys::TIMING, "float"),
                   Read<bool>(progressData, WidgetDataKeys::IS_SPEED_BASED, "bool"),
                   Color::TryParse(Read<std::string>(progressData, WidgetDataKeys::PROGRESS_BAR_COLOR, "string")));
}

} // namespace Nuvo
