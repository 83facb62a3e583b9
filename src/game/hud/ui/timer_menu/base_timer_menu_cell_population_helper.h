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

/// The content of one line in the timer menu.
struct TimerMenuCell {
    std::string iconAddress;
    /// The parameters of the view that opens when the player taps the icon.
    std::optional<ListRef> iconClickParams = {};
    std::string title;
    std::string description;
    int iconBadgeCount = 0;
    Ref<AbstractTimerTracker> timerTracker = {};
    /// Whether the line's timer has buttons to speed it up and to complete it.
    bool hasTimerButtons = true;
    /// This and the next two fields are about an additional slot for constructions or research: whether the player has
    /// the slot, whether they can buy it, and when it expires.
    bool isSlotActive = false;
    bool isSlotPurchasable = false;
    Ref<AbstractTimerTracker> slotExpiryTimer = {};
    /// Whether the line has a button for refreshing the errands.
    bool canRefreshErrands = false;
};

/// Fills one line of the timer menu, keeps it up to date and handles its buttons. Subclasses define what to observe and
/// what to show.
class BaseTimerMenuCellPopulationHelper : public Object {
public:
    static constexpr int64_t DEFAULT_TIMER_ID = 1;

    /// The icon and texts of one kind of line.
    struct CellProperties {
        std::string iconImageAddress;
        LocalizedString defaultTitle;
        LocalizedString ongoingTitle;
        LocalizedString defaultDescription;
        /// The title of a line for a slot that the player can buy. Other lines don't need it.
        LocalizedString buyTitle;
        /// The next two texts are only for errands.
        LocalizedString refreshDescription;
        LocalizedString notInGroupDescription;

        static void Describe(Fields<CellProperties>& fields);
    };

    /// A callback for changes of the line. It receives the line's new content, or null if the line must be removed.
    using CellObserver = Callback<void(TimerType, int64_t cellId, const std::optional<TimerMenuCell>&)>;

    TimerType GetTimerType() const { return timerType; }
    /// The id of the timer that the line shows. Null if it shows none.
    std::optional<int64_t> TrackerId() const { return trackerId; }

    /// Passes the content of this line of the timer menu to `observer`, now and after each change. If the line's
    /// feature is still locked, `observer` first runs when the feature is unlocked.
    void StartObserving(CellObserver observer);
    void StopObserving();

    virtual void OnCompleteClicked(int /*trackerId*/) {}
    virtual void OnRequestHelpClicked(int /*trackerId*/) {}
    void OnSpeedupWithRewardedVideo(const Ref<RewardedVideoDisplaySetting>& setting, const ViewController& view,
                                    const Handle<SceneNode>& anchor) const;
    virtual void OnRefreshWithRewardedVideo() {}

protected:
    BaseTimerMenuCellPopulationHelper(TimerType timerType, int64_t cellId, CellProperties properties,
                                      std::string unfoldingStep = {});

    /// Overrides must call `Watch` with everything on which the line's content depends.
    virtual void Observe() = 0;
    /// Fills the line. `cell` already has the texts for a line without a running timer. Returns false if the line must
    /// not be shown.
    virtual bool Populate(TimerMenuCell& cell) = 0;

    /// Updates this line of the timer menu whenever one of the sources notifies its observers.
    template <class... Sources>
    void Watch(Sources&... sources) {
        (observations.Observe(sources, {this, &BaseTimerMenuCellPopulationHelper::OnTimerUpdate}), ...);
    }

    /// Adds a running timer to `cell`, the content of this line. The line is filled again whenever the state of the
    /// timer changes.
    void ShowTimer(TimerMenuCell& cell, int64_t timerId, std::string description);

    const CellProperties cellProperties;

private:
    bool IsUnfolded() const;
    void ObserveIfUnfolded();
    void OnTimerUpdate();
    void OnTimerStateUpdate(TimerState) { OnTimerUpdate(); }
    void ResetTimerTracker();

    const TimerType timerType;
    const int64_t cellId;
    const std::string unfoldingStep;

    CellObserver cellObserver;
    Ref<AbstractTimerTracker> timerTracker;
    std::optional<int64_t> trackerId;
    ObservationSet observations;
};

} // namespace Pellory
