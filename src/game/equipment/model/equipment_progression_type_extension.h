#pragma once

#include "foundation/localization/localized_string.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

class EquipmentProgressionTypeExtension {
public:
    /// As the server names the track.
    static std::string Name(EquipmentProgressionType track) { return EnumName(track); }
    static LocalizedString DisplayName(EquipmentProgressionType track);
};

} // namespace Pellory
