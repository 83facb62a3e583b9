/*
 * Turns a list of rewards into widget data for a grid and reacts to the buttons and cells of that
 * view. The arguments built by the static method are read back during setup, and populating then
 * works from the stored rewards. Leaving by either button runs the stored continuation, which lets
 * a sequence of views go on or finish. One shared test for new heroes decides both a flag in the
 * widget data and where a tap on a cell leads.
 */
#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/records/reward.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/equipment/model/equipment_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Whether the reward is enough shards for a new hero, whom the player can now hire.
bool BringsNewHero(std::optional<RewardType> type, int heroType, int64_t amount) {
    // For another type, or no type at all, the hero stays null and the result is false.
    const Ref<UserHero> hero =
        type == RewardType::HERO_SHARD ? HeroStore::Instance().userHeroes.Get(heroType) : nullptr;
    // If rank 1 needs 10 shards, a reward of 10 passes and one of 9 doesn't, even if the player
    // can hire the hero.
    return hero && UserHeroExtension::CanHire(*hero) &&
           amount >= HeroService::GetShardsRequiredForRank(heroType, /*heroRank=*/1).value_or(0);
}

} // namespace

ListRef SummaryRewardRevealViewPopulator::GetViewArgs(const std::vector<Ref<Reward>>& rewards,
                                                      const RevealContinuation& onNext) {
    // The order must match `RuntimeSetup`, which skips the two null entries.
    return {rewards, nullptr, nullptr, onNext};
}

void SummaryRewardRevealViewPopulator::Describe(Fields<SummaryRewardRevealViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("heroList", &SummaryRewardRevealViewPopulator::heroListView);
}

void SummaryRewardRevealViewPopulator::RuntimeInitialize() {
    AddCallback("on_continue", &SummaryRewardRevealViewPopulator::OnContinue);
    AddCallback("on_meet", &SummaryRewardRevealViewPopulator::OpenHeroList);
    AddCallback("hero_cell_present_view", &SummaryRewardRevealViewPopulator::OnHeroCellPresentView);
}

void SummaryRewardRevealViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewards, std::ignore, std::ignore, onNext);
}

void SummaryRewardRevealViewPopulator::StartRuntimePopulating() {
    widgetData["reward_grid"] = RewardGridChildPopulator::PopulateWidgetData(rewards);
    widgetData["has_new_hero"] = std::ranges::any_of(rewards, [](const Ref<Reward>& reward) {
        return BringsNewHero(reward->rewardType, reward->rewardId, reward->amount);
    });
    SetDirty();
}

void SummaryRewardRevealViewPopulator::OnContinue() {
    onNext.InvokeIfSet(GetViewController());
    EquipmentStore::Instance().MarkAllUserEquipmentIdsUnboxed();
}

void SummaryRewardRevealViewPopulator::OpenHeroList() {
    // Continues first, so that a sequence ending with this view has completed before the list of
    // heroes is presented.
    OnContinue();
    ViewPresentorUtility::DismissAndPresent(heroListView);
}

void SummaryRewardRevealViewPopulator::OnHeroCellPresentView(const ListRef& viewParams) {
    // `RewardModelUtility::BuildRewardDetailArgs` has put these three values into the parameters.
    const auto rewardType = viewParams.Get(2).TryAs<RewardType>();
    const int rewardId = viewParams.Get(3).AsOrDefault<int>();
    const auto amount = viewParams.Get(5).AsOrDefault<int64_t>();
    // The player can hire a new hero in the list of heroes, so this opens the list and not the details of the reward.
    if (BringsNewHero(rewardType, rewardId, amount))
        OpenHeroList();
    else
        ViewPresentorUtility::PresentView(viewParams);
}

const Registration summaryRewardRevealViewPopulator([](TypeRegistry& types) {
    types.Add<SummaryRewardRevealViewPopulator>();
});

} // namespace Pellory
