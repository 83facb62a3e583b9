/*
 * Gives the title that the player sees for a progression track.
 */
#include "game/equipment/model/equipment_progression_type_extension.h"

namespace Pellory {

LocalizedString EquipmentProgressionTypeExtension::DisplayName(EquipmentProgressionType track) {
    switch (track) {
    case EquipmentProgressionType::A: return "Level";
    case EquipmentProgressionType::B: return "Tier";
    case EquipmentProgressionType::C: return "Rarity";
    }
    // Reached by a value other than A, B and C.
    return "Unknown Progression";
}

} // namespace Pellory
