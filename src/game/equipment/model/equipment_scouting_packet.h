#pragma once

#include "game/equipment/records/user_equipment_instance.h"

namespace Pellory {

/// The furniture that another player's heroes and rooms use. The keys are, from the outer to the inner dictionary:
/// entity types, hero types or land ids, and slot ids.
using EquipmentScoutingPacket =
    Dictionary<std::string, Dictionary<std::string, Dictionary<std::string, Ref<UserEquipmentInstanceVisualOnly>>>>;

} // namespace Pellory
