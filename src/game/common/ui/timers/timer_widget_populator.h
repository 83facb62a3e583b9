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

/// Shows the countdown of a timer, and the buttons that fit its current state. The kit's tag `Timer` contains this
/// populator.
///
///     widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
///
/// The buttons pass the tracker to their callbacks.
class TimerWidgetPopulator : public ChildWidgetPopulator {
public:
    using Callbacks = Dictionary<std::string, ViewCallback>;

    static constexpr const char* POPULATOR_DATA_KEY = "populator_data";
    static constexpr const char* CALLBACKS_KEY = "callbacks";

    /// Creates the widget data for `tracker`, which may be null. The buttons use `callbacks` first, and then the
    /// callbacks of the parent populators.
    static DictionaryRef PopulateWidgetData(const Ref<AbstractTimerTracker>& tracker, const Callbacks& callbacks = {});
    /// Fills `data`, and returns it.
    static DictionaryRef PopulateWidgetData(const DictionaryRef& data, const Ref<AbstractTimerTracker>& tracker,
                                            const Callbacks& callbacks = {});

    /// Returns the fraction of the duration that has passed, from 0 to 1.
    static float GetProgress(float remainingSeconds, float durationSeconds);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;

    static void Describe(Fields<TimerWidgetPopulator>& fields);

protected:
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void DropReferences() override;

    virtual void OnTimerTrackerUpdate() { UpdateDisplayState(); }
    virtual void OnTimerTick();

    Ref<AbstractTimerTracker> timerTracker;

private:
    void SetTracker(const Ref<AbstractTimerTracker>& tracker);
    void OnTimerState(TimerState state);
    void SetTicking(bool ticking);
    void SetCallbacks(const Value& callbacksByName);

    void UpdateDisplayState();
    void UpdateTimeText(float remaining);
    void UpdateProgress(float remaining);
    void UpdateButtons();
    const char* GetProgressBarColor() const;

    /// Returns the items that can speed up this timer, including those that the player doesn't own.
    static std::vector<InventoryItemDatum> GetSpeedupTokens(const AbstractTimerTracker& tracker);
    bool OwnsSpeedupToken() const;
    void OnUseToken(const ListRef& trackerAndButton);

    /// The view in which the player chooses an item to speed up the timer. The default is
    /// `PelloryViewConstants::viewContextualInventoryPopup`.
    Ref<ViewLayerPairAsset> useTokenView;
    TimespanLocalizationSettings timerSettings;
    LocalizedString timerCompleteTextOverride;
    bool invertProgress = false;
};

} // namespace Pellory
