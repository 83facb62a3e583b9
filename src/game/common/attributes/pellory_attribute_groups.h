/*
 * Provides the keys of attribute groups as constants, and builds the keys that depend on a stat.
 * `AttributeTechTreeUtils::GetRules` looks up groups by such strings, so the text must match the
 * tables exactly, while the name of a constant can change freely along with its uses.
 */
#pragma once

#include <string>

namespace Pellory {

/// The names of attribute groups, for use with `AttributeService`.
class PelloryAttributeGroups {
public:
    // These constants are pointers, so `==` between two of them compares addresses. Convert one to
    // `std::string` to compare the text.
    static constexpr const char* GATHERING_RATE = "gathering_rate";
    static constexpr const char* CONCURRENT_MARCH_SLOTS = "concurrent_march_slots";
    // A key of its own: a lookup of `concurrent_march_slots` doesn't include this group, because
    // the whole name must match. The same holds for the other `EXTRA_` constants.
    static constexpr const char* EXTRA_CONCURRENT_MARCH_SLOTS = "extra_concurrent_march_slots";
    // The key isn't simply the constant's name in lower case, so search for both when looking for
    // uses.
    static constexpr const char* PVE_LEVEL_UNLOCK_ATTRIBUTE_GROUP = "pve_level_unlock";
    static constexpr const char* GATHERING_NODE_LEVEL_UNLOCK = "gathering_node_level_unlock";
    static constexpr const char* RALLY_DURATION_LEVEL = "rally_duration_level";
    static constexpr const char* REINFORCEMENT_CAPACITY = "reinforcement_capacity";
    static constexpr const char* REINFORCEMENT_MARCH_CAPACITY = "reinforcement_march_capacity";
    static constexpr const char* RALLY_UNLOCK = "rally_unlock";
    static constexpr const char* OFFENSIVE_REINFORCE_RALLY_UNLOCK = "offensive_reinforce_rally_unlock";
    static constexpr const char* MARCH_SPEED_BONUS = "march_speed_bonus";
    static constexpr const char* HERO_HEALING_SLOTS = "hero_healing_slots";
    static constexpr const char* HERO_HEALING_TIME = "hero_healing_time";
    static constexpr const char* BUILDING_CONSTRUCTION_TIME = "building_construction_time";
    static constexpr const char* RESEARCH_TIME = "research_time";
    static constexpr const char* RESEARCH_SLOTS = "research_slots";
    static constexpr const char* EXTRA_RESEARCH_SLOTS = "extra_research_slots";
    static constexpr const char* OPEN_ALL_LEVEL = "open_all_level";
    static constexpr const char* CLAN_CHEST_SLOTS = "clan_chest_slots";
    static constexpr const char* TIMER_HELP_SLOTS = "timer_help_slots";
    static constexpr const char* TIMER_HELP_AMOUNT = "timer_help_amount";
    // The key is longer than the constant's name, and begins with `encounter_loot`.
    static constexpr const char* PROTECTED_CAP = "encounter_loot_protected_cap";
    static constexpr const char* STATUS = "status";
    static constexpr const char* ALLY_SLOTS = "ally_slots";
    static constexpr const char* PVE_ENERGY_CAP_ADDITION = "pve_energy_cap_addition";
    static constexpr const char* PVE_ENERGY_COST = "pve_energy_cost";
    static constexpr const char* REWARDED_VIDEO_SPEEDUP_TIME = "rewarded_video_speedup_time";
    static constexpr const char* REWARDED_VIDEO_SKIPADS = "rewarded_video_skip_ads_enabled";
    static constexpr const char* TOWNHALL_LEVEL = "townhall_level";
    static constexpr const char* CONSTRUCTION_SLOTS = "construction_slots";
    static constexpr const char* EXTRA_CONSTRUCTION_SLOTS = "extra_construction_slots";

    // For `attack`, this returns `ally_max_adversarial_attack_bonus`. `statName` is inserted
    // unchanged, so it must already be spelled as in the tables.
    static std::string GetMaxAllyDramaBonus(const std::string& statName) {
        return "ally_max_adversarial_" + statName + "_bonus";
    }
    // For `attack`, this returns `ally_encounter_attack_bonus_multiplier`. Note the different
    // ending from the function above.
    static std::string GetAllyBonus(const std::string& statName) {
        return "ally_encounter_" + statName + "_bonus_multiplier";
    }
};

} // namespace Pellory
