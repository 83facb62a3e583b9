#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"

#include "game/common/records/reward.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/equipment/model/equipment_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Whether the parameters of a reward's detail view name enough shards of a hero who can be hired.
bool BringsNewHero(const ValueList& viewParams) {
    if (viewParams.Get(2).TryAs<RewardType>() != RewardType::HERO_SHARD)
        return false;
    const int heroType = viewParams[3].As<int>();
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    return hero && UserHeroExtension::CanHire(*hero) &&
           viewParams[5].As<int64_t>() >= HeroService::GetShardsRequiredForRank(heroType, 1).value_or(0);
}

} // namespace

ValueList SummaryRewardRevealViewPopulator::GetViewArgs(const std::vector<Ref<Reward>>& rewards,
                                                        const RevealContinuation& onNext) {
    return {rewards, nullptr, nullptr, onNext};
}

void SummaryRewardRevealViewPopulator::Describe(Fields<SummaryRewardRevealViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("heroList",
                                              &SummaryRewardRevealViewPopulator::roomyInventoryDialogViewPair);
}

void SummaryRewardRevealViewPopulator::RuntimeInitialize() {
    AddCallback("on_continue", &SummaryRewardRevealViewPopulator::OnContinue);
    AddCallback("on_meet", &SummaryRewardRevealViewPopulator::OnMeet);
    AddCallback("hero_cell_present_view", &SummaryRewardRevealViewPopulator::OnHeroCellPresentView);
}

void SummaryRewardRevealViewPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, rewards, std::ignore, std::ignore, onNext);
}

void SummaryRewardRevealViewPopulator::StartRuntimePopulating() {
    widgetData["reward_grid"] = RewardGridChildPopulator::PopulateWidgetData(rewards);
    SetDirty();
}

void SummaryRewardRevealViewPopulator::OnContinue() {
    onNext.InvokeIfSet(GetViewController());
    EquipmentStore::Instance().MarkAllUserEquipmentIdsUnboxed();
}

void SummaryRewardRevealViewPopulator::OnMeet() {
    OnContinue();
    ViewManager::Instance().PresentView(roomyInventoryDialogViewPair);
}

void SummaryRewardRevealViewPopulator::OnHeroCellPresentView(const ValueList& viewParams) {
    if (BringsNewHero(viewParams))
        OnMeet();
    else
        ViewPresentorUtility::PresentView(viewParams);
}

} // namespace Pellory
