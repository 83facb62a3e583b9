/*
 * Builds the data of ability icons and opens the bubble that explains a tapped one. Two list
 * functions pick the skills, one by tier and one from battle contributions, and pass them to
 * `PopulateSkillIcon`. This finds the skill level for the hero's rank and hands it to
 * `PopulateAbilityIcon`, which writes the keys. The detail list stored there has a fixed order
 * that `ViewHeroAbilityPopup` reads back by index, so the two must change together.
 */
#include "engine/canvas/rect_transform.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_ability_detail_populator.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/reports/model/encounter_turn.h"
#include "runtime/format.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

// Without a level record there is no address, so callers needn't check for null first.
std::optional<std::string> IconOf(const Ref<SkillLevel>& skillLevel) {
    return skillLevel ? skillLevel->style.Get("icon_address").TryAs<std::string>() : std::nullopt;
}

} // namespace

void HeroWidgetDataFactory::PopulateHeroAbilityIconList(const ListRef& icons, int heroType, int heroTier, int heroRank,
                                                        bool locked, bool getAll, const SkillFilter& skillFilter) {
    // Each tier has all skills of the lower tiers, too.
    const Ref<HeroTier> maxTier = getAll ? HeroExtension::GetMaxTier(*HeroExtension::GetHero(heroType)) : nullptr;
    // If no highest tier is found, the list falls back to the tier passed in.
    const int listedTier = maxTier ? maxTier->heroTier : heroTier;
    // This uses `heroTier` even with `getAll`. For example, with tier 2 of 5, the loop goes
    // through the skills of tier 5, and those that tier 2 lacks become locked.
    const std::vector<Ref<Skill>> unlockedSkills = HeroTierExtension::GetSkills(heroType, heroTier);
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(heroType, listedTier)) {
        if (skillFilter && !skillFilter(*skill))
            continue;
        const bool isLocked = locked || std::ranges::count(unlockedSkills, skill) == 0;
        icons.Add(PopulateSkillIcon(*skill, isLocked, heroType, heroRank));
    }
}

void HeroWidgetDataFactory::PopulateHeroAbilityIconList(
    const ListRef& icons, const std::vector<Ref<EncounterTurnContribution>>& contributions,
    const SkillFilter& skillFilter, int heroType, std::optional<int> heroRank) {
    // In contrast to the function above, a missing filter rejects all skills.
    if (!skillFilter)
        return;
    for (const Ref<EncounterTurnContribution>& contribution : contributions) {
        // Contributions of other types are skipped before their hero and rank are read, so they
        // don't affect the skills after them.
        if (contribution->contributionType != ContributionType::SKILL)
            continue;
        // A missing hero or rank is taken from the skill before this one. For the first skill, it is taken from the
        // arguments.
        heroType = contribution->heroType.value_or(heroType);
        // If the first skill has hero 7 and rank 3 and the next has neither, the next also gets 7
        // and 3. This happens before the filter, so a rejected skill still passes its values on.
        // The rank can stay empty if neither the arguments nor a skill has set one.
        if (contribution->heroRank)
            heroRank = contribution->heroRank;
        const Ref<Skill> skill = TechTreeStore::Tables().skills[contribution->contributionId];
        if (skill && skillFilter(*skill))
            icons.Add(PopulateSkillIcon(*skill, /*locked=*/false, heroType, heroRank));
    }
}

DictionaryRef HeroWidgetDataFactory::PopulateSkillIcon(const Skill& skill, bool locked, int heroType,
                                                       std::optional<int> heroRank) {
    // The `const` fixes the reference and not the contents, so the overload below can still fill
    // the dictionary.
    const DictionaryRef data;
    PopulateSkillIcon(data, skill, locked, heroType, heroRank);
    return data;
}

void HeroWidgetDataFactory::PopulateSkillIcon(const DictionaryRef& data, const Skill& skill, bool locked, int heroType,
                                              std::optional<int> heroRank) {
    // An unknown rank counts as rank 1. The icon, the level number and the details all come from
    // this one record.
    const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(skill, heroRank.value_or(1));
    PopulateAbilityIcon(data, /*isSkill=*/true, skill.skillId, IconOf(level), locked,
                        SkillExtension::GetRequiredHeroTier(skill, heroType), level);
}

/// An ability is either a skill or an attribute.
void HeroWidgetDataFactory::PopulateAbilityIcon(const DictionaryRef& data, bool isSkill, const std::string& abilityId,
                                                const std::optional<std::string>& iconAddress, bool locked,
                                                std::optional<int> requiredHeroTier,
                                                const Ref<SkillLevel>& skillLevel) {
    // `ViewHeroAbilityPopup` reads these by position, from 0 for `isSkill` to 4 for `skillLevel`.
    // New values can't simply be inserted between them.
    data["ability_detail_params"] = ListRef{isSkill, abilityId, locked, requiredHeroTier, skillLevel};
    data["icon_address"] = iconAddress;
    data["is_locked"] = locked;
    // A level of 3 becomes the text "3", and a missing level record becomes "0".
    data["ability_level_number"] = ToText(skillLevel ? skillLevel->level : 0);
}

DictionaryRef HeroWidgetDataFactory::PopulateUnlockSkill(const Skill& skill, int requiredHeroTier,
                                                         int currentHeroRank) {
    // The level follows the hero's current rank, although the skill itself is still locked.
    const Ref<SkillLevel> skillLevel = SkillExtension::GetSkillLevel(skill, currentHeroRank);
    const DictionaryRef ability;
    PopulateAbilityIcon(ability, /*isSkill=*/true, skill.skillId, IconOf(skillLevel), /*locked=*/true, requiredHeroTier,
                        skillLevel);
    // `PopulateAbilityIcon` has written this as a text, but skills to unlock have a number here.
    ability["ability_level_number"] = skillLevel ? skillLevel->level : 0;
    return {{"ability_name_text", skill.name}, {"ability", ability}};
}

// The list needs the five ability values at 0 to 4 and the icon's node at the end, so a complete
// list has six entries.
void HeroWidgetDataFactory::ViewHeroAbilityPopup(const ListRef& detailParams, ViewController& parent,
                                                 const std::string& detailViewAddress) {
    // The list contains the values that `PopulateAbilityIcon` has put into "ability_detail_params", and then the icon.
    const auto icon = detailParams[detailParams.Count() - 1].As<Handle<SceneNode>>()->GetComponent<RectTransform>();
    const auto isSkill = detailParams[0].As<bool>();
    const std::string abilityId = detailParams[1].AsText();
    const auto isLocked = detailParams[2].As<bool>();
    const auto requiredTier = detailParams[3].As<std::optional<int>>();
    const auto skillLevel = detailParams[4].As<Ref<SkillLevel>>();
    const Vector3 arrowTarget = icon->Node().Position();
    const ListRef args =
        HeroAbilityDetailPopulator::BuildArgs(arrowTarget, isSkill, abilityId, isLocked, requiredTier, skillLevel);
    ViewManager::Instance().PresentChildView(detailViewAddress, parent,
                                             HeroAbilityDetailPopulator::GetPositionAsChildView(parent, *icon), args);
}

} // namespace Pellory
