#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/localization/timespan_localization_settings.h"
#include "game/common/records/timer_state.h"
#include "ui/widgets/child_widget_populator.h"

namespace Nuvo {
struct ViewLayerPairAsset;
}

namespace Pellory {

class AbstractTimerTracker;
struct InventoryItemDatum;

/// Shows the countdown of one tracker, and which of its buttons apply; the kit's `Timer` brings one.
///
///     widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
///
/// Its buttons pass the tracker to their callbacks.
class TimerWidgetPopulator : public ChildWidgetPopulator {
public:
    using Callbacks = Dictionary<std::string, ViewCallback>;

    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";
    static constexpr const char* CALLBACKS_KEY = "callbacks";

    /// The tracker may be null. `callbacks` come before those of the populators above, and may replace
    /// "on_use_token".
    static ValueDictionary PopulateWidgetData(const Ref<AbstractTimerTracker>& tracker,
                                              const Callbacks& callbacks = {});
    /// Fills `data`, and returns it.
    static ValueDictionary PopulateWidgetData(const ValueDictionary& data, const Ref<AbstractTimerTracker>& tracker,
                                              const Callbacks& callbacks = {});

    /// From 0 to 1.
    static float GetProgress(float remainingSeconds, float durationSeconds);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

    static void Describe(Fields<TimerWidgetPopulator>& fields);

protected:
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void DropReferences() override;

    virtual void OnTimerTrackerUpdate() { UpdateDisplayState(); }
    virtual void OnTimerTick();

    Ref<AbstractTimerTracker> timerTracker;

private:
    void Follow(const Ref<AbstractTimerTracker>& tracker);
    void OnTimerState(TimerState state);
    void SetTicking(bool ticking);
    void TakeCallbacks(const Value& given);

    void UpdateDisplayState();
    void UpdateTimeText(float remaining);
    void UpdateProgress(float remaining);
    void UpdateButtons();
    const char* GetProgressBarColor() const;

    /// Held or not.
    static std::vector<InventoryItemDatum> GetSpeedupTokens(const AbstractTimerTracker& tracker);
    bool HoldsSpeedupToken() const;
    void OnUseToken(const ValueList& args);

    /// Without one, the contextual inventory.
    Ref<ViewLayerPairAsset> useTokenView;
    TimespanLocalizationSettings timerSettings;
    LocalizedString timerCompleteTextOverride;
    bool invertProgress = false;
};

} // namespace Pellory
