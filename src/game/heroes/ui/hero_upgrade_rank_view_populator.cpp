#include "game/heroes/ui/hero_upgrade_rank_view_populator.h"

#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

using Owned = UserHeroExtension;

} // namespace

void HeroUpgradeRankViewPopulator::RuntimeInitialize() {
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail", [this](const ValueList& params) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(params, *GetViewController(), abilityDetailView);
    });
    widgetData["bt_close_params"] = ValueList{"close_all_dialogs"};
}

void HeroUpgradeRankViewPopulator::StartRuntimePopulating() {
    KeepFilled(&HeroUpgradeRankViewPopulator::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType));
}

void HeroUpgradeRankViewPopulator::Refill() {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (!hero)
        return Logging::LogError("Invalid user hero.");
    if (!HeroRankUp::PopulateTalent(widgetData, *hero, unlockInfoFormat, true))
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::HeroRankUpError,
                                                                 noSkillsToUpgradeErrorMessage);
    for (const auto& [key, value] : Owned::GetSkillLevelToUpgrade(*hero)->style)
        widgetData[key] = value;
    PopulateShards(*hero);
}

void HeroUpgradeRankViewPopulator::PopulateShards(const UserHero& hero) {
    widgetData["cost_icon_address"] = HeroExtension::GetShardAddress(*Owned::GetHeroTechTree(hero));
    widgetData["cost_owned_amount_text"] = Owned::GetShardsAtCurrentRank(hero);
    widgetData["cost_require_amount_text"] = Owned::GetRequiredShardsAtCurrentRank(hero);
    widgetData["is_enough"] = Owned::IsShardRequirementMetToRankUp(hero);
    widgetData["is_upgradable"] = Owned::CanRankUp(hero);
    widgetData["present_cost_view_params"] =
        ViewLayerPairExtension::ToViewParams(requirementDetailViewLayerPair, {RewardType::HERO_SHARD, heroType, true});
    widgetData["navigation_link_params"] = ValueDictionary{{"hero_type", ToText(heroType)}};
}

void HeroUpgradeRankViewPopulator::Describe(Fields<HeroUpgradeRankViewPopulator>& fields) {
    using Self = HeroUpgradeRankViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("costDetail", &Self::requirementDetailViewLayerPair)
        .Add("abilityDetail", &Self::abilityDetailView)
        .Add("unlockInfo", &Self::unlockInfoFormat)
        .Add("successMessage", &Self::skillUpgradeSuccessMessageFormat)
        .Add("nothingLeft", &Self::noSkillsToUpgradeErrorMessage);
}

} // namespace Pellory
