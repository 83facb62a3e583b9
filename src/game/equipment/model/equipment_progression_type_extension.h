#pragma once

#include "foundation/localization/localized_string.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

class EquipmentProgressionTypeExtension {
public:
    /// Returns the server's name for the track, such as "A".
    static std::string Name(EquipmentProgressionType track) { return EnumName(track); }
    static LocalizedString DisplayName(EquipmentProgressionType track);
};

} // namespace Pellory
