#pragma once

#include "game/common/records/timer_state.h"
#include "game/common/records/timer_type.h"
#include "game/inventory/ui/item_list_view_populator.h"

namespace Pellory {

class AbstractTimerTracker;
struct Reward;
struct RewardedVideoDisplaySetting;

/// Lists the items that speed up a timer, or that grant a resource or energy. The player can use or buy them directly.
/// Present this view as `PelloryViewConstants::viewContextualInventoryPopup`.
class ContextualInventoryViewPopulator final : public ItemListViewPopulator {
public:
    /// Returns the items to list. This is called again whenever the list is updated. By then, the object that has
    /// opened the view may no longer exist, so capture values and not `this`.
    using DataSource = Callback<std::vector<InventoryItemDatum>()>;
    using TimerTypeTaskNameDictionary = Dictionary<TimerType, LocalizedString>;

    ContextualInventoryViewPopulator();
    ~ContextualInventoryViewPopulator() override;

    /// Returns the arguments of this view. `context` is the tracker of the timer that the items speed up, or a `Reward`
    /// with the resource or energy that they grant. `needsCertainAmount` says whether the player needs the amount of
    /// this `Reward`, for example to pay a price.
    static ListRef PopulateSetupArgs(const DataSource& dataSource, const Ref<Object>& context = nullptr,
                                     const Handle<SceneNode>& requestingButtonTransform = nullptr,
                                     bool needsCertainAmount = true);

    static void Describe(Fields<ContextualInventoryViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// Returns the tracker of the timer that the items speed up, or null if they grant a reward.
    Ref<AbstractTimerTracker> Timer() const;
    /// Returns the `Reward` that was passed as the context, or null if there is none.
    Ref<Reward> WantedReward() const;

    bool CanStillUseItems() const override;
    void PopulateTimer();
    void PopulateWantedReward();
    void RefreshItems() override;
    void OnTimerStateChanged(TimerState state);
    void PopulateOwnedAmount();

    void OnUseInventoryItem(const Entry& entry) override;
    void OnUseInventoryItemMulti(const Entry& entry) override;
    void OnBuyInventoryItem(const Entry& entry) override;
    void OnPurchased(const Entry& entry, int amount) override;
    void OnUsed(const Entry& entry, int64_t amount, const Value& answer);
    void HandleSpeedupAnswer(const Entry& entry, const Value& answer) const;
    /// Calls `goAhead`. If the speed-up tokens last much longer than the timer, first asks the player to confirm.
    void ConfirmOverspend(const Entry& entry, int64_t amount, const Completion<>& goAhead);

    void OnSpeedupWithRewardedVideo();
    void OnSpeedup();

    TimerTypeTaskNameDictionary timerTypeTaskNames;
    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;
    LocalizedString rewardedVideoSpeedupFormat = "{0} Speedup";
    LocalizedString speedupOverspendConfirmationTitle = "Use Speed Up Token?";
    LocalizedString speedupOverspendConfirmationMessage =
        "The time of the token you are about to use exceeds the remaining time by:\n\n"
        "<b><color=#D63EC6>{0}</color></b>\n\nAre you sure you want to continue?";
    LocalizedString speedupOverspendConfirmationContinueButtonText = "Yes";
    LocalizedString speedupOverspendConfirmationCancelButtonText = "Cancel";

    DataSource listEntries;
    Ref<Object> context;
    Handle<SceneNode> requestingButtonTransform;
    bool needsCertainAmount = true;
};

} // namespace Pellory
