#pragma once

#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Text;
}

namespace Pellory {

class IRewardDetailFactory;
struct OtherUsersHeroesInfo;
struct UserHeroShallow;

/// Explains a reward that the player holds, shows how much of it is safe from looting, and leads to more.
/// Present it as `PelloryViewConstants::viewRewardWithCapDetailPopup`.
class RewardWithCapDetailPopulator : public ViewWidgetPopulator {
public:
    /// The list of `RewardModelUtility::BuildRewardDetailArgs`, which will also do, without its reward.
    static ValueList BuildArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount = {},
                               bool showOwnedCount = true, const ViewLayerPair* viewLayerPair = nullptr,
                               bool showInventory = false,
                               const std::optional<ValueDictionary>& protectedCapContext = {});

    static void Describe(Fields<RewardWithCapDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    const IRewardDetailFactory& Factory() const;

    void RegisterObservers();
    void OnAmountChange(int64_t oldAmount, int64_t newAmount);
    void RequestReinforcerHeroes();
    void OnOtherUserInfoReceived(const Ref<OtherUsersHeroesInfo>& info);

    void PopulateStaticReward();
    void PopulateRewardAmountAndCap();
    void PopulateProtectedCaps();
    void PopulateCountdown();
    void PositionPointers() const;
    /// Hides the pointer when there is no value.
    void PositionPointer(Text& pointer, std::optional<float> value) const;
    float ShareOfBar(float value) const;

    float GetProtectedCapWithDefenders() const;
    float GetProtectedCapWithDefenderSlotAndReinforcerHeroContribution() const;

    void OpenProtectedCapDetail();
    void OnGetMore();

    /// Labels whose parents span the bar.
    Handle<Text> protectedCapPointer1;
    Handle<Text> protectedCapPointer2;
    Handle<Text> protectedCapPointer3;
    ViewLayerPair storeDialog;
    ViewLayerPair protectedCapInfoDialog;

    RewardType rewardType = RewardType::NONE;
    int rewardId = 0;
    bool showOwnedCount = false;
    std::optional<int64_t> amount;
    bool shouldShowGetMore = false;
    ValueDictionary protectedCapContext;

    /// The heroes that other players have at the city, by user id.
    Dictionary<int, std::vector<Ref<UserHeroShallow>>> reinforcerHeroShallowStats;
    float permanentCap = 0;
    float capWithDefenderSlotHeroes = 0;
    float capWithDefenderSlotAndReinforcerHeroes = 0;
};

/// Lists what a protected cap is made of.
class ProtectedCapDetailPopulator : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(float permanentCap, float defendersPart, float reinforcersPart);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    // Despite their names, the last two are what the defenders and the reinforcers add, and not totals.
    float baseCap = 0;
    float baseAndDefendersCap = 0;
    float fullCap = 0;
};

} // namespace Pellory
