#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward_type.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/realm/records/site_type.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows how much the player owns of certain rewards, such as resources. The XML lists these rewards.
class ResourceHudPopulator final : public ViewWidgetPopulator {
public:
    struct RewardTypeIdPair {
        RewardType rewardType = RewardType::RESOURCE;
        int rewardId = 0;

        static void Describe(Fields<RewardTypeIdPair>& fields);
    };

    static void Describe(Fields<ResourceHudPopulator>& fields);

private:
    void StartRuntimePopulating() override;

    void OnAmountChange(int64_t oldAmount, int64_t newAmount);
    void PopulateRewards();

    std::vector<RewardTypeIdPair> rewardsToDisplay;
    /// The greatest number of rewards for which the amounts are shown. If there are more, only their pictures are
    /// shown.
    int showAmountRewardLimit = 0;
};

} // namespace

void ResourceHudPopulator::StartRuntimePopulating() {
    for (const auto& [type, id] : rewardsToDisplay) {
        observations.Add(RewardService::GetRewardTypeDetailFactory(type).AddObservationOnAmountChange(
            id, {this, &ResourceHudPopulator::OnAmountChange}));
    }
    // Also observes the heroes, because those who defend the home change how much of each resource is protected.
    CallNowAndOnChange(&ResourceHudPopulator::PopulateRewards, HeroStore::Instance().userHeroes,
                       AttributeService::ValueOf(PelloryAttributeGroups::PROTECTED_CAP));
}

void ResourceHudPopulator::OnAmountChange(int64_t oldAmount, int64_t newAmount) {
    if (oldAmount != newAmount)
        PopulateRewards();
}

void ResourceHudPopulator::PopulateRewards() {
    // The cells also show whether the player owns more than is protected from attackers. The heroes who defend the home
    // can change how much is protected.
    const RewardCellOptions options{.showOverCap = true,
                                    .protectedCapContext = RewardService::GetProtectedCapContext(
                                        /*isMarch=*/false, SiteType::USER_CITY),
                                    .protectedCapSourceFilterFn = HeroService::GetDefendingHeroSourceFilterFn()};
    const bool hasRoomForAmounts = std::ssize(rewardsToDisplay) <= showAmountRewardLimit;
    const ListRef cells;
    for (const auto& [type, id] : rewardsToDisplay) {
        const int64_t ownedAmount =
            RewardService::GetRewardTypeDetailFactory(type).GetOwnedAmount(id, /*offsetAmount=*/0);
        // Here, the reward stands for the amount that the player owns.
        const auto ownedReward = New<Reward>(type, id, ownedAmount);
        if (const auto cell = RewardDetailWidgetDataFactory::PopulateReward(/*data=*/{}, ownedReward, options)) {
            cell->Set("show_amount", hasRoomForAmounts);
            cells.Add(*cell);
        }
    }
    widgetData["rewards"] = cells;
    SetDirty();
}

void ResourceHudPopulator::RewardTypeIdPair::Describe(Fields<RewardTypeIdPair>& fields) {
    fields.Add("type", &RewardTypeIdPair::rewardType).Add("rewardId", &RewardTypeIdPair::rewardId);
}

void ResourceHudPopulator::Describe(Fields<ResourceHudPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("rewards", &ResourceHudPopulator::rewardsToDisplay)
        .Add("showAmountRewardLimit", &ResourceHudPopulator::showAmountRewardLimit);
}

const Registration resourceHudPopulator([](TypeRegistry& types) { types.Add<ResourceHudPopulator>(); });

} // namespace Pellory
