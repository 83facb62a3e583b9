#include "game/heroes/ui/razeze_upgrade_rank_populator.h"

#include "game/common/ui/pellory_view_constants.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Pellory {
namespace {

using Owned = UserHeroExtension;

} // namespace

void RazezeUpgradeRankPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail", [this](const ValueList& params) {
        detail->ViewAbility(params, *GetComponentInParent<ViewController>());
    });
}

bool RazezeUpgradeRankPopulator::UpdateData(const UserHero& hero) {
    HeroWidgetDataFactory::PopulateHeroDetailData(widgetData, hero);
    const ValueList abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank, false,
                                                       true);
    widgetData["abilities"] = abilities;
    widgetData["has_abilities"] = !abilities.IsEmpty();

    const bool hasTalentLeft = HeroRankUp::PopulateTalent(widgetData, hero, unlockInfoFormat, false);
    if (hasTalentLeft)
        PopulateShards(hero);
    return !hasTalentLeft || Owned::AtMaxRank(hero);
}

void RazezeUpgradeRankPopulator::PopulateShards(const UserHero& hero) {
    const int held = Owned::GetShardsAtCurrentRank(hero);
    const int required = Owned::GetRequiredShardsAtCurrentRank(hero);
    widgetData["cost_shard_icon_address"] = HeroExtension::GetShardAddress(*Owned::GetHeroTechTree(hero));
    widgetData["cost_shard_progress_amount_text"] = Format("{0} / {1}", held, required);
    widgetData["cost_shard_progress_amount"] = required < 1 ? 1.0f : Owned::GetShardsProgress(hero);
    widgetData["is_enough"] = Owned::IsShardRequirementMetToRankUp(hero);
    widgetData["present_cost_view_params"] = ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewRewardDetailPopup, {RewardType::HERO_SHARD, heroType, true});
}

void RazezeUpgradeRankPopulator::Describe(Fields<RazezeUpgradeRankPopulator>& fields) {
    fields.Inherit<RazezeUpgradeLevelBasePopulator>()
        .Add("unlockInfo", &RazezeUpgradeRankPopulator::unlockInfoFormat)
        .Add("successMessage", &RazezeUpgradeRankPopulator::skillUpgradeSuccessMessageFormat);
}

} // namespace Pellory
