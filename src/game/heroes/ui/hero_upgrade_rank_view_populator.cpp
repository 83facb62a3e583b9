#include "game/heroes/ui/hero_upgrade_rank_view_populator.h"

#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

using Self = HeroUpgradeRankViewPopulator;
using Owned = UserHeroExtension;

AttributeValues AttributesOf(const Ref<SkillLevel>& level) {
    return level ? SkillLevelExtension::GetAttributes(*level).value_or(AttributeValues()) : AttributeValues();
}

} // namespace

void HeroUpgradeRankViewPopulator::RuntimeInitialize() {
    AddCallback("on_upgrade", &Self::RankUp);
    AddCallback("on_ability_detail", [this](const ValueList& params) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(params, *GetViewController(), abilityDetailView);
    });
    widgetData["bt_close_params"] = ValueList{"close_all_dialogs"};
}

void HeroUpgradeRankViewPopulator::StartRuntimePopulating() {
    KeepFilled(&Self::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType));
}

void HeroUpgradeRankViewPopulator::Refill() {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    if (!hero)
        return Logging::LogError("Invalid user hero.");
    targetHero = hero;
    skillLevel = Owned::GetSkillLevelToUpgrade(*hero);
    const Ref<Skill> talent = skillLevel ? SkillLevelExtension::GetSkill(*skillLevel) : nullptr;
    if (!talent)
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::HeroRankUpError,
                                                                 noSkillsToUpgradeErrorMessage);
    PopulateTalent(*talent);
    PopulateShards();
}

void HeroUpgradeRankViewPopulator::PopulateTalent(const Skill& talent) {
    const int requiredTier = SkillExtension::GetRequiredHeroTier(talent, heroType);
    const bool isLocked = targetHero->heroTier < requiredTier;
    const ValueDictionary ability =
        HeroWidgetDataFactory::PopulateSkillIcon(talent, isLocked, heroType, targetHero->heroRank);
    for (const auto& [key, value] : skillLevel->style) {
        ability[key] = value;
        widgetData[key] = value;
    }
    ability["ability_name"] = talent.name;
    widgetData["ability"] = ability;
    widgetData["is_locked"] = isLocked;
    widgetData["unlock_info_text"] = isLocked ? Format(unlockInfoFormat, requiredTier) : "";
    widgetData["ability_level_current_number"] = skillLevel->level;
    widgetData["ability_level_next_number"] = skillLevel->level + 1;
    widgetData["ability_detail_text"] = talent.style.Get("detail").AsOr<std::string>();

    const Ref<SkillLevel> next = SkillLevelExtension::GetNextLevel(*skillLevel);
    widgetData["is_max_level"] = !next;
    const ValueList bonuses;
    if (!isLocked)
        AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(
            bonuses, AttributesOf(skillLevel), AttributesOf(next), next != nullptr, "attribute_diff_row");
    widgetData["bonus_list"] = bonuses;
}

void HeroUpgradeRankViewPopulator::PopulateShards() {
    widgetData["cost_icon_address"] = HeroExtension::GetShardAddress(*Owned::GetHeroTechTree(*targetHero));
    widgetData["cost_owned_amount_text"] = Owned::GetShardsAtCurrentRank(*targetHero);
    widgetData["cost_require_amount_text"] = Owned::GetRequiredShardsAtCurrentRank(*targetHero);
    widgetData["is_enough"] = Owned::IsShardRequirementMetToRankUp(*targetHero);
    widgetData["is_upgradable"] = Owned::CanRankUp(*targetHero);
    widgetData["present_cost_view_params"] =
        ViewLayerPairExtension::ToViewParams(requirementDetailViewLayerPair, {RewardType::HERO_SHARD, heroType, true});
    widgetData["navigation_link_params"] = ValueDictionary{{"hero_type", ToText(heroType)}};
}

void HeroUpgradeRankViewPopulator::RankUp() {
    if (!targetHero)
        return;
    // The hero's new record arrives first, and brings the next talent.
    const auto celebrate = [this, improved = skillLevel] {
        AudioController::Play("stinger.razeze.skill_up");
        if (const Ref<Skill> talent = improved ? SkillLevelExtension::GetSkill(*improved) : nullptr)
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::HeroRankUp, Format(skillUpgradeSuccessMessageFormat, talent->name, improved->level + 1));
    };
    UIHeroService::RankHero(*targetHero, {this, celebrate});
}

void HeroUpgradeRankViewPopulator::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("costDetail", &Self::requirementDetailViewLayerPair)
        .Add("abilityDetail", &Self::abilityDetailView)
        .Add("unlockInfo", &Self::unlockInfoFormat)
        .Add("successMessage", &Self::skillUpgradeSuccessMessageFormat)
        .Add("nothingLeft", &Self::noSkillsToUpgradeErrorMessage);
}

} // namespace Pellory
