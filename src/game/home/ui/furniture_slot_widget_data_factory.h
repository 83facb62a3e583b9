#pragma once

#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "runtime/value.h"

namespace Pellory {

struct EquipmentPreviewDatum;
struct FurnitureSlotConfig;

/// The data of the furniture slots of a room in the home scene: each one's model, level and badges.
class FurnitureSlotWidgetDataFactory {
public:
    /// Puts a new dictionary into `output` for each configured slot, under its id. `equipped` includes a piece that is
    /// being previewed; `preview` may be null.
    static void PopulateFurnitureSlots(EntityType entityType, int entityId, const EquippedSlots& equipped,
                                       const EquipmentSlotGroup& slotGroup,
                                       const Dictionary<std::string, FurnitureSlotConfig>& slotConfigs,
                                       const ValueDictionary& output, bool locked,
                                       const Ref<EquipmentPreviewDatum>& preview);
    /// What the guide pointer knows a slot by: where it is, and every kind and level of piece that it leads to.
    static ValueDictionary GetNavigationLinkParams(EntityType entityType, int entityId, const std::string& slotId,
                                                   const std::vector<Ref<UserEquipmentInstance>>& pieces);
};

} // namespace Pellory
