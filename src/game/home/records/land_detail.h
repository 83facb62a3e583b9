#pragma once

#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct Reward;

/// The costs, prerequisites and rewards of exploring a land.
struct LandDetail : SharedRecord {
    int landId = 0;
    int64_t costRes1 = 0;
    int64_t costRes2 = 0;
    int64_t costRes3 = 0;
    int64_t costRes4 = 0;
    int64_t costPoints = 0;
    int64_t costTime = 0;
    Ref<PrerequisiteSet> prerequisites;
    std::vector<Ref<Reward>> drops;
    bool active = true;

    static void Describe(Fields<LandDetail>& fields);
};

/// Names the group that contains the land's furniture slots.
struct LandEquipmentSlotGroup : SharedRecord {
    std::string equipmentSlotGroupId;
    bool active = false;

    static void Describe(Fields<LandEquipmentSlotGroup>& fields);
};

} // namespace Pellory
