/*
 * Pairs string keys with the members of two land records, so that generic field code can reach
 * them by name. A member that isn't added here stays out of that code's reach.
 */
#include "game/home/records/land_detail.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

void LandDetail::Describe(Fields<LandDetail>& fields) {
    fields.Add("land_id", &LandDetail::landId)
        .Add("cost_res1", &LandDetail::costRes1)
        .Add("cost_res2", &LandDetail::costRes2)
        .Add("cost_res3", &LandDetail::costRes3)
        .Add("cost_res4", &LandDetail::costRes4)
        .Add("cost_points", &LandDetail::costPoints)
        .Add("cost_time", &LandDetail::costTime)
        .Add("prerequisites", &LandDetail::prerequisites)
        .Add("drops", &LandDetail::drops)
        .Add("active", &LandDetail::active);
}

// Unlike `LandDetail::active`, `active` starts as false here, so it must be set explicitly.
void LandEquipmentSlotGroup::Describe(Fields<LandEquipmentSlotGroup>& fields) {
    fields.Add("equipment_slot_group_id", &LandEquipmentSlotGroup::equipmentSlotGroupId)
        .Add("active", &LandEquipmentSlotGroup::active);
}

} // namespace Pellory
