/*
 * Binds the members of the hero tier records to named data fields, and flattens a relic slot's
 * attributes into plain numbers. HeroTier is the root: it refers to its level attributes, relic
 * slots, stats and costs as separate records, and a relic slot in turn refers to its own
 * attributes. Each Describe covers only the members of its own type, so a new member needs an
 * entry there.
 */
#include "game/heroes/records/hero_tier.h"

#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void HeroTierCost::Describe(Fields<HeroTierCost>& fields) {
    fields.Add("reward_type", &HeroTierCost::rewardType)
        .Add("reward_id", &HeroTierCost::rewardId)
        .Add("amount", &HeroTierCost::amount);
}

// With an addition of 5 and a curve value of 2 at the hero's level, the attribute amounts to 7.
void HeroTierLevelAttribute::Describe(Fields<HeroTierLevelAttribute>& fields) {
    fields.Add("attribute", &HeroTierLevelAttribute::attribute)
        .Add("attribute_curve_id", &HeroTierLevelAttribute::attributeCurveId)
        .Add("addition", &HeroTierLevelAttribute::addition)
        .Add("is_global", &HeroTierLevelAttribute::isGlobal);
}

void HeroTierStat::Describe(Fields<HeroTierStat>& fields) {
    fields.Add("hero_type", &HeroTierStat::heroType)
        .Add("hero_tier", &HeroTierStat::heroTier)
        .Add("stat", &HeroTierStat::stat)
        .Add("value", &HeroTierStat::value);
}

void HeroTierRelicSlotAttribute::Describe(Fields<HeroTierRelicSlotAttribute>& fields) {
    fields.Add("attribute", &HeroTierRelicSlotAttribute::attribute)
        .Add("value", &HeroTierRelicSlotAttribute::value)
        .Add("is_global", &HeroTierRelicSlotAttribute::isGlobal);
}

// SimpleAttributes dereferences the values of relic_attributes without a check, so this entry must
// keep its WithoutNulls.
void HeroTierRelicSlot::Describe(Fields<HeroTierRelicSlot>& fields) {
    fields.Add("slot_id", &HeroTierRelicSlot::slotId)
        .Add("relic_id", &HeroTierRelicSlot::relicId)
        .Add("level_required", &HeroTierRelicSlot::levelRequired)
        .Add<WithoutNulls>("relic_attributes", &HeroTierRelicSlot::relicAttributes);
}

// Builds a new dictionary on each call, which is empty for a slot without attributes. The result
// drops isGlobal, so a caller that needs it must read relicAttributes instead.
Dictionary<std::string, float> HeroTierRelicSlot::SimpleAttributes() const {
    Dictionary<std::string, float> values;
    // The name is the key in relicAttributes, not the record's own attribute member. Keys "a" and
    // "b" with the values 1.5 and 2 give a = 1.5 and b = 2.
    for (const auto& [name, attribute] : relicAttributes)
        values.Set(name, attribute->value);
    return values;
}

// The three dictionaries of records are added with WithoutNulls, but the list tier_costs is added
// without it.
void HeroTier::Describe(Fields<HeroTier>& fields) {
    fields.Add("hero_type", &HeroTier::heroType)
        .Add("hero_tier", &HeroTier::heroTier)
        .Add("hero_group_id", &HeroTier::heroGroupId)
        .Add("name", &HeroTier::name)
        .Add("tagline", &HeroTier::tagline)
        .Add("tagline_banner_asset", &HeroTier::taglineBannerAsset)
        .Add("biome", &HeroTier::biome)
        .Add("displayed_asset", &HeroTier::displayedAsset)
        .Add("primary_ability_description", &HeroTier::primaryAbilityDescription)
        .Add("primary_ability_displayed_asset", &HeroTier::primaryAbilityDisplayedAsset)
        .Add("secondary_ability_description", &HeroTier::secondaryAbilityDescription)
        .Add("secondary_ability_displayed_asset", &HeroTier::secondaryAbilityDisplayedAsset)
        .Add("avatar_asset", &HeroTier::avatarAsset)
        .Add("level_curve_id", &HeroTier::levelCurveId)
        .Add("max_level", &HeroTier::maxLevel)
        .Add("cost_time", &HeroTier::costTime)
        .Add("cost_res1", &HeroTier::costRes1)
        .Add("cost_res2", &HeroTier::costRes2)
        .Add("cost_res3", &HeroTier::costRes3)
        .Add("cost_res4", &HeroTier::costRes4)
        .Add("cost_points", &HeroTier::costPoints)
        .Add("active", &HeroTier::active)
        .Add("level_required", &HeroTier::levelRequired)
        .Add<WithoutNulls>("attribute_curves", &HeroTier::attributeCurves)
        .Add<WithoutNulls>("relic_slots", &HeroTier::relicSlots)
        .Add<WithoutNulls>("tier_stats", &HeroTier::tierStats)
        .Add("tier_costs", &HeroTier::tierCosts);
}

} // namespace Pellory
