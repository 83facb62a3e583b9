#pragma once

#include "game/equipment/records/user_equipment_instance.h"

namespace Pellory {

/// The furniture on show in another player's home, under three levels of text keys.
using EquipmentScoutingPacket =
    Dictionary<std::string, Dictionary<std::string, Dictionary<std::string, Ref<UserEquipmentInstanceVisualOnly>>>>;

} // namespace Pellory
