#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/records/timer_state.h"
#include "game/common/records/timer_type.h"
#include "observation/observation_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {
class ViewController;
}

namespace Pellory {

class AbstractTimerTracker;
struct RewardedVideoDisplaySetting;

/// What one row of the timer menu shows.
struct TimerMenuCell {
    std::string iconAddress;
    /// The view that a tap opens.
    std::optional<ValueList> iconClickParams = {};
    std::string title;
    std::string description;
    int iconBadgeCount = 0;
    Ref<AbstractTimerTracker> timerTracker = {};
    /// Whether the player can hurry or complete it here.
    bool hasTimerButtons = true;
    /// These three are about an extra slot: whether the player has it, could buy it, and when it expires.
    bool isSlotActive = false;
    bool isSlotPurchasable = false;
    Ref<AbstractTimerTracker> slotTimer = {};
    bool isSlotRefreshable = false;
};

/// Keeps one row of the timer menu current, and answers its buttons. A subclass says what to watch and what to show.
class BaseTimerMenuCellPopulationHelper : public Object {
public:
    static constexpr int64_t DEFAULT_TIMER_ID = 1;

    /// The icon and texts of one kind of row.
    struct CellProperties {
        std::string iconImageAddress;
        LocalizedString defaultTitle;
        LocalizedString ongoingTitle;
        LocalizedString defaultDescription;
        /// For a slot.
        LocalizedString buyTitle;
        /// These two are for errands.
        LocalizedString refreshDescription;
        LocalizedString notInGroupDescription;

        static void Describe(Fields<CellProperties>& fields);
    };

    /// Nothing removes the row.
    using CellObserver = Callback<void(TimerType, int64_t id, const std::optional<TimerMenuCell>&)>;

    TimerType GetTimerType() const { return timerType; }
    /// The id of the timer that the row shows.
    std::optional<int64_t> TrackerId() const { return trackerId; }

    /// A row whose feature is folded stays silent until that unfolds.
    void StartObserving(CellObserver observer);
    void StopObserving();

    virtual void OnCompleteClicked(int /*trackerId*/) {}
    virtual void OnRequestHelpClicked(int /*trackerId*/) {}
    void OnSpeedupWithRewardedVideo(const Ref<RewardedVideoDisplaySetting>& setting, const ViewController& view,
                                    const Handle<SceneNode>& anchor) const;
    virtual void OnRefreshWithRewardedVideo() {}

protected:
    BaseTimerMenuCellPopulationHelper(TimerType timerType, int64_t id, CellProperties properties,
                                      std::string unfoldingStep = {});

    /// Calls `Watch`.
    virtual void Observe() = 0;
    /// Gets the idle row, and returns false when there is to be none.
    virtual bool Populate(TimerMenuCell& cell) = 0;

    /// Builds the row again whenever one of them notifies.
    template <class... Sources>
    void Watch(Sources&... sources) {
        (observations.Observe(sources, {this, &BaseTimerMenuCellPopulationHelper::OnTimerUpdate}), ...);
    }

    /// Makes it the row of a running timer, which is built again when that changes its state.
    void ShowTimer(TimerMenuCell& cell, int64_t timerId, std::string description);

    const CellProperties cellProperties;

private:
    bool IsUnfolded() const;
    void ObserveOnceUnfolded();
    void OnTimerUpdate();
    void OnTimerStateUpdate(TimerState) { OnTimerUpdate(); }
    void ResetTimerTracker();

    const TimerType timerType;
    const int64_t id;
    const std::string unfoldingStep;

    CellObserver cellObserver;
    Ref<AbstractTimerTracker> timerTracker;
    std::optional<int64_t> trackerId;
    ObservationSet observations;
};

} // namespace Pellory
