/*
 * Maps the table record of an energy type and the player's state of that energy to their keys in
 * the data. Both hold `energy_type` as an int, which links one to the other.
 */
#include "game/inventory/records/energy.h"

#include "runtime/fields.h"

namespace Pellory {

void Energy::Describe(Fields<Energy>& fields) {
    fields.Add("name", &Energy::name)
        .Add("description", &Energy::description)
        .Add("energy_type", &Energy::energyType)
        .Add("displayed_asset", &Energy::displayedAsset)
        .Add("base_cap", &Energy::baseCap)
        .Add("base_rate", &Energy::baseRate)
        .Add("inventory_category_id", &Energy::inventoryCategoryId)
        .Add("sort_order", &Energy::sortOrder)
        .Add("active", &Energy::active);
}

// `lastUpdateAmount` is only valid together with `lastUpdateTime`. Replace both at once, or the
// amount computed from them will be off.
void UserEnergy::Describe(Fields<UserEnergy>& fields) {
    fields.Add("energy_type", &UserEnergy::energyType)
        .Add("rate", &UserEnergy::rate)
        .Add("cap", &UserEnergy::cap)
        .Add("rate_interval", &UserEnergy::rateInterval)
        .Add("last_update_amount", &UserEnergy::lastUpdateAmount)
        .Add("last_update_time", &UserEnergy::lastUpdateTime)
        .Add("row_version", &UserEnergy::rowVersion);
}

} // namespace Pellory
