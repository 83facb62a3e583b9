/*
 * Prepares what a view shows before a hero's rank is raised, and carries out the raise. Both steps
 * ask `UserHeroExtension::GetSkillLevelToUpgrade` for the one skill to present, so the toast after
 * the raise names the skill that `Populate` described for the same state of the hero. `Populate`
 * writes into the caller's dictionary in stages and stops early if there is no such skill. `Start`
 * hands the request to `UIHeroService` and reports the result in a callback.
 */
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

// Passes null through, so callers can test the skill alone instead of testing the level first.
Ref<Skill> SkillOf(const Ref<SkillLevel>& level) {
    return level ? SkillLevelExtension::GetSkill(*level) : nullptr;
}

// A missing level and a level without attributes both give empty values, so the comparison of two
// levels needs no special case.
AttributeValues AttributesOf(const Ref<SkillLevel>& level) {
    return level ? SkillLevelExtension::GetAttributes(*level).value_or(AttributeValues()) : AttributeValues();
}

// Expects a hero who has a tech tree, because the shard icon comes from there. With 30 of 40
// shards, the progress text is "30 / 40".
void PopulateShardCost(const DictionaryRef& data, const UserHero& hero) {
    const int ownedShards = UserHeroExtension::GetShardsAtCurrentRank(hero);
    const int requiredShards = UserHeroExtension::GetRequiredShardsAtCurrentRank(hero);
    const auto shardIcon = HeroExtension::GetShardAddress(*UserHeroExtension::GetHeroTechTree(hero));
    data["cost_icon_address"] = shardIcon;
    data["cost_shard_icon_address"] = shardIcon;
    data["cost_owned_amount_text"] = ownedShards;
    data["cost_require_amount_text"] = requiredShards;
    data["cost_shard_progress_amount_text"] = Format("{0} / {1}", ownedShards, requiredShards);
    // A rank that needs no shards gets a full bar, and `GetShardsProgress` isn't asked for a share
    // of zero.
    data["cost_shard_progress_amount"] = requiredShards < 1 ? 1.0f : UserHeroExtension::GetShardsProgress(hero);
    data["is_enough"] = UserHeroExtension::IsShardRequirementMetToRankUp(hero);
    data["is_upgradable"] = UserHeroExtension::CanRankUp(hero);
    data["present_cost_view_params"] =
        ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRewardDetailPopup,
                                             {RewardType::HERO_SHARD, hero.heroType, /*showOwnedCount=*/true});
}

} // namespace

/// Returns false if no skill is left to improve or to unlock.
bool HeroRankUp::Populate(const DictionaryRef& data, const UserHero& hero, const LocalizedString& unlockInfoFormat) {
    // `data` calls a skill an "ability". With `getAll`, the list also contains the skills that only higher tiers have.
    const ListRef abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank,
                                                       /*locked=*/false, /*getAll=*/true);
    data["abilities"] = abilities;
    data["has_abilities"] = !abilities.IsEmpty();

    const Ref<SkillLevel> skillLevel = UserHeroExtension::GetSkillLevelToUpgrade(hero);
    const Ref<Skill> skill = SkillOf(skillLevel);
    const Ref<SkillLevel> nextSkillLevel = skill ? SkillLevelExtension::GetNextLevel(*skillLevel) : nullptr;
    // Set before the early return, so that the view gets it in both cases. It is true at a skill's
    // last level and also when there is no skill at all. In the latter case, the keys below,
    // including the costs, are not written.
    data["is_max_level"] = !nextSkillLevel;
    if (!skill)
        return false;

    const int requiredTier = SkillExtension::GetRequiredHeroTier(*skill, hero.heroType);
    // If the skill requires tier 3, a hero of tier 2 sees it locked, and a hero of tier 3 doesn't.
    const bool isLocked = hero.heroTier < requiredTier;
    const DictionaryRef skillIcon =
        HeroWidgetDataFactory::PopulateSkillIcon(*skill, isLocked, hero.heroType, hero.heroRank);
    // The style is copied before the keys below are set, so that these win over style entries with
    // the same key.
    skillLevel->style.CopyTo(data);
    skillLevel->style.CopyTo(skillIcon);
    skillIcon["ability_name"] = skill->name;
    data["ability"] = skillIcon;
    // The empty value for an unlocked skill replaces a text that an earlier call may have left in
    // `data`.
    data["unlock_info_text"] = isLocked ? Value(Format(unlockInfoFormat, requiredTier)) : Value();
    data["ability_level_current_number"] = skillLevel->level;
    // Computed from the current level, because `nextSkillLevel` can be null here.
    data["ability_level_next_number"] = skillLevel->level + 1;
    data["ability_detail_text"] = skill->style.Get("detail").AsOrDefault<std::string>();

    const ListRef bonuses;
    // A locked skill keeps an empty list. At the last level, `AttributesOf` returns empty values
    // for the null level, and `hasNextLevel` tells the factory that these are not real bonuses.
    if (!isLocked)
        AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(bonuses, AttributesOf(skillLevel),
                                                                     AttributesOf(nextSkillLevel),
                                                                     /*hasNextLevel=*/nextSkillLevel != nullptr,
                                                                     /*cellIdentifier=*/"attribute_diff_row");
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
    const Ref<SkillLevel> levelBefore = UserHeroExtension::GetSkillLevelToUpgrade(*hero);
    // The callback holds its own copies of the level and the format, so it doesn't depend on the
    // locals of `Start`. If the skill was at level 2, the toast says 3. Without a skill to
    // improve, the sound still plays, but no toast appears.
    UIHeroService::RankHero(*hero, [levelBefore, successMessageFormat] {
        AudioController::Play("stinger.razeze.skill_up");
        if (const Ref<Skill> skill = SkillOf(levelBefore))
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::HeroRankUp, Format(successMessageFormat, skill->name, levelBefore->level + 1));
    });
}

} // namespace Pellory
