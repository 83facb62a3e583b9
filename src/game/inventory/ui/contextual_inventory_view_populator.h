#pragma once

#include "game/common/records/timer_state.h"
#include "game/common/records/timer_type.h"
#include "game/inventory/ui/item_list_view_populator.h"

namespace Pellory {

class AbstractTimerTracker;
struct Reward;
struct RewardedVideoDisplaySetting;

/// Offers the items that help with one thing, a running timer or a missing reward, to use or buy on the spot.
/// Present it as `PelloryViewConstants::viewContextualInventoryPopup`.
class ContextualInventoryViewPopulator final : public ItemListViewPopulator {
public:
    /// Asked again after every use, when whoever opened the view may have gone: capture values, not `this`.
    using DataSource = Callback<std::vector<InventoryItemDatum>()>;
    using TimerTypeTaskNameDictionary = Dictionary<TimerType, LocalizedString>;

    ContextualInventoryViewPopulator();
    ~ContextualInventoryViewPopulator() override;

    /// The context is a timer's tracker, or a `Reward`: what the player needs, or else just has room for. Rewards burst
    /// from the button.
    static ValueList PopulateSetupArgs(const DataSource& dataSource, const Ref<Object>& context = nullptr,
                                       const Handle<SceneNode>& requestingButtonTransform = nullptr,
                                       bool isNeeded = true);

    static void Describe(Fields<ContextualInventoryViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    /// These two are null for another context.
    Ref<AbstractTimerTracker> Timer() const;
    Ref<Reward> Cost() const;

    bool IsOfUse() const override;
    void PopulateTimer();
    void PopulateCost();
    void RefreshItems() override;
    void OnTimerStateChanged(TimerState state);
    void PopulateOwnedAmount();

    void OnUseInventoryItem(const Entry& entry) override;
    void OnUseInventoryItemMulti(const Entry& entry) override;
    void OnBuyInventoryItem(const Entry& entry) override;
    void OnPurchased(const Entry& entry, int amount) override;
    void OnUsed(const Entry& entry, int64_t amount, const Value& answer);
    void HandleSpeedupAnswer(const Entry& entry, const Value& answer) const;
    /// Asks first when much of the tokens' time would be wasted.
    void CheckOverspend(const Entry& entry, int64_t amount, const Completion<>& goAhead);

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

    DataSource dataDelegate;
    Ref<Object> context;
    Handle<SceneNode> requestingButtonTransform;
    bool isNeeded = true;
};

} // namespace Pellory
