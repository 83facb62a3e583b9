/*
 * Supplies the entries of `TechTreeTable` for heroes, groups and subscription attributes. Each
 * entry ties a member of `TechTree` to the texts that identify and label it.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

std::vector<TechTreeTable> TechTreeTable::HeroTables() {
    // The two texts after the member are separate identifiers and can differ: `heroRanks` has
    // `hero_ranks` and `hero_rank`, while `heroes` has `hero` twice. Only `heroHealCosts` and
    // `heroTierSkills` also pass a merge rule.
    return {
        TABLE(groupPermissions, "group_permissions", "group_permissions", "Group Permissions"),
        TABLE(groupRoles, "group_roles", "group_roles", "Group Roles"),
        TABLE(heroAbilities, "hero_abilities", "hero_abilities", "Hero Abilities"),
        TABLE(heroHealCosts, "hero_heal_costs", "hero_heal_costs", "Hero Heal Costs", MergeRule::RemoveNullOrEmpty),
        TABLE(heroLevelCurves, "hero_level_curves", "hero_level_curve", "Razeze Level Curve"),
        TABLE(heroLevelStats, "hero_level_stats", "hero_level_stat", "Razeze Level Stat"),
        TABLE(heroRanks, "hero_ranks", "hero_rank", "Razeze Rank"),
        TABLE(heroTierSkills, "hero_tier_skills", "hero_tier_skills", "Hero Tier Skills", MergeRule::RemoveNullOrEmpty),
        TABLE(heroTiers, "hero_tiers", "hero_tier", "Razeze Tier"),
        TABLE(heroes, "hero", "hero", "Razezes"),
        TABLE(iapSubscriptionAttributes, "iap_subscription_attributes", "iap_subscription_attributes",
              "IAP Subscription Attributes"),
    };
}

} // namespace Pellory
