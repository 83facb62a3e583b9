#include "game/heroes/ui/hero_rank_up.h"

#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/ui_hero_service.h"

namespace Pellory {
namespace {

Ref<Skill> TalentOf(const Ref<SkillLevel>& level) {
    return level ? SkillLevelExtension::GetSkill(*level) : nullptr;
}

AttributeValues AttributesOf(const Ref<SkillLevel>& level) {
    return level ? SkillLevelExtension::GetAttributes(*level).value_or(AttributeValues()) : AttributeValues();
}

void PopulateShardCost(const ValueDictionary& data, const UserHero& hero) {
    const int held = UserHeroExtension::GetShardsAtCurrentRank(hero);
    const int required = UserHeroExtension::GetRequiredShardsAtCurrentRank(hero);
    const auto pops = HeroExtension::GetShardAddress(*UserHeroExtension::GetHeroTechTree(hero));
    data["cost_icon_address"] = pops;
    data["cost_shard_icon_address"] = pops;
    data["cost_owned_amount_text"] = held;
    data["cost_require_amount_text"] = required;
    data["cost_shard_progress_amount_text"] = Format("{0} / {1}", held, required);
    data["cost_shard_progress_amount"] = required < 1 ? 1.0f : UserHeroExtension::GetShardsProgress(hero);
    data["is_enough"] = UserHeroExtension::IsShardRequirementMetToRankUp(hero);
    data["is_upgradable"] = UserHeroExtension::CanRankUp(hero);
    data["present_cost_view_params"] = ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewRewardDetailPopup, {RewardType::HERO_SHARD, hero.heroType, true});
}

} // namespace

bool HeroRankUp::Populate(const ValueDictionary& data, const UserHero& hero, const LocalizedString& unlockInfoFormat) {
    const ValueList abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank, false,
                                                       true);
    data["abilities"] = abilities;
    data["has_abilities"] = !abilities.IsEmpty();

    const Ref<SkillLevel> level = UserHeroExtension::GetSkillLevelToUpgrade(hero);
    const Ref<Skill> talent = TalentOf(level);
    const Ref<SkillLevel> next = talent ? SkillLevelExtension::GetNextLevel(*level) : nullptr;
    data["is_max_level"] = !next;
    if (!talent)
        return false;

    const int requiredTier = SkillExtension::GetRequiredHeroTier(*talent, hero.heroType);
    const bool isLocked = hero.heroTier < requiredTier;
    const ValueDictionary ability =
        HeroWidgetDataFactory::PopulateSkillIcon(*talent, isLocked, hero.heroType, hero.heroRank);
    level->style.CopyTo(data);
    level->style.CopyTo(ability);
    ability["ability_name"] = talent->name;
    data["ability"] = ability;
    data["unlock_info_text"] = isLocked ? Value(Format(unlockInfoFormat, requiredTier)) : Value();
    data["ability_level_current_number"] = level->level;
    data["ability_level_next_number"] = level->level + 1;
    data["ability_detail_text"] = talent->style.Get("detail").AsOr<std::string>();

    const ValueList bonuses;
    if (!isLocked)
        AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(bonuses, AttributesOf(level), AttributesOf(next),
                                                                     next != nullptr, "attribute_diff_row");
    data["bonus_list"] = bonuses;
    PopulateShardCost(data, hero);
    return true;
}

void HeroRankUp::Start(int heroType, const LocalizedString& successMessageFormat) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!hero)
        return;
    // Finds the improved skill before the call raises the hero's rank. Afterwards, `GetSkillLevelToUpgrade` would
    // return what the following rank improves.
    const Ref<SkillLevel> improved = UserHeroExtension::GetSkillLevelToUpgrade(*hero);
    UIHeroService::RankHero(*hero, [improved, successMessageFormat] {
        AudioController::Play("stinger.razeze.skill_up");
        if (const Ref<Skill> talent = TalentOf(improved))
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::HeroRankUp, Format(successMessageFormat, talent->name, improved->level + 1));
    });
}

} // namespace Pellory
