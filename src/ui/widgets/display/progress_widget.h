#pragma once

#include "engine/math/color.h"
#include "ui/widgets/widget.h"

namespace Nuvo {

class PelloryProgressBar;

/// Shows progress on a bar. `PopulateWidgetData` creates the widget data for it.
class ProgressWidget : public Widget {
public:
    struct WidgetDataKeys {
        static constexpr const char* INITIAL_PROGRESS = "initial_progress";
        static constexpr const char* FINAL_PROGRESS = "final_progress";
        static constexpr const char* TIMING = "timing";
        static constexpr const char* IS_SPEED_BASED = "is_speed based";
        static constexpr const char* PROGRESS_BAR_COLOR = "progress_bar_color";
    };

    /// Returns the widget data for a bar. `secondsOrSpeed` is the duration of the animation in seconds, or with
    /// `isSpeedBased`, its speed in whole bars per second. If it is 0, there is no animation. An empty `color` keeps
    /// the bar's colour.
    static DictionaryRef PopulateWidgetData(float initialProgress, float finalProgress, float secondsOrSpeed,
                                            bool isSpeedBased = false, const std::string& color = {});
    static DictionaryRef PopulateWidgetData(float progress) { return PopulateWidgetData(progress, progress, 0); }

    void Setup(const ListRef& arguments = {}) override;
    void UpdateProgress(float initialProgress, float finalProgress, float secondsOrSpeed, bool isSpeedBased,
                        std::optional<Color> color = {});

    static void Describe(Fields<ProgressWidget>& fields);
    static void Wire(ProgressWidget& widget);

private:
    void OnProgressDataChanged(const Value& progressData);
    template <class T>
    T Read(const Value& progressData, std::string_view key, std::string_view typeInLog) const;

    WidgetDataKey progressDataKey;
    Handle<PelloryProgressBar> progressGraphic;
};

} // namespace Nuvo
