#pragma once

#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "runtime/value.h"

namespace Pellory {

struct EquipmentPreviewDatum;
struct FurnitureSlotConfig;

/// Creates the widget data of the furniture slots in a room, such as their models, levels and badges.
class FurnitureSlotWidgetDataFactory {
public:
    /// Adds the widget data of each slot in `slotConfigs` to `output`, with the slot id as the key. `preview` is a
    /// piece of furniture that the player is only trying out, or null. `equipped` must already contain this piece.
    static void PopulateFurnitureSlots(EntityType entityType, int entityId, const EquippedSlots& equipped,
                                       const EquipmentSlotGroup& slotDefinitions,
                                       const Dictionary<std::string, FurnitureSlotConfig>& slotConfigs,
                                       const DictionaryRef& output, bool locked,
                                       const Ref<EquipmentPreviewDatum>& preview);
    /// Returns the "navigation_link_params" of a furniture slot, by which the guidance finds the slot. The guidance can
    /// look for the slot's id, or for a kind of furniture. `pieces` is the furniture that is in the slot or fits into
    /// it.
    static DictionaryRef GetNavigationLinkParams(EntityType entityType, int entityId, const std::string& slotId,
                                                 const std::vector<Ref<UserEquipmentInstance>>& pieces);
};

} // namespace Pellory
