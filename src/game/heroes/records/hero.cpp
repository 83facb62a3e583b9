/*
 * Binds the members of the hero and heal cost records to the string keys under which code working
 * through Fields finds them.
 */
#include "game/heroes/records/hero.h"

#include "runtime/fields.h"

namespace Pellory {

void Hero::Describe(Fields<Hero>& fields) {
    fields.Add("hero_type", &Hero::heroType)
        .Add("hero_heal_time", &Hero::heroHealTime)
        .Add("hero_heal_cost_id", &Hero::heroHealCostId)
        .Add("equipment_slot_group_id", &Hero::equipmentSlotGroupId)
        .Add("rarity", &Hero::rarity)
        .Add("name", &Hero::name)
        .Add("description", &Hero::description)
        .Add("short_description", &Hero::shortDescription)
        .Add("active", &Hero::active)
        .Add("active_end_date", &Hero::activeEndDate)
        .Add("active_start_date", &Hero::activeStartDate)
        .Add("tags", &Hero::tags)
        .Add("style", &Hero::style);
}

// The amount is a rate, not a final price. UserHeroExtension::GetHeroHealCosts scales it to the
// points being healed and rounds it down.
void HeroHealCost::Describe(Fields<HeroHealCost>& fields) {
    fields.Add("reward_type", &HeroHealCost::rewardType)
        .Add("reward_id", &HeroHealCost::rewardId)
        .Add("amount", &HeroHealCost::amount)
        .Add("active", &HeroHealCost::active);
}

} // namespace Pellory
