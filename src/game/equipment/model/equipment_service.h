#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/ref.h"

#include <array>
#include <optional>

namespace Pellory {

struct UserEquipmentInstance;

/// Questions about the player's pieces and their wearers.
class EquipmentService {
public:
    static constexpr int UNKNOWN_ENTITY_ID = -1;

    static constexpr const char* EQUIPMENT_SLOT_WEST = "furniture_west";
    static constexpr const char* EQUIPMENT_SLOT_EAST = "furniture_east";
    static constexpr const char* EQUIPMENT_SLOT_NORTH = "furniture_north";
    static constexpr const char* EQUIPMENT_SLOT_SOUTH = "furniture_south";
    static constexpr const char* EQUIPMENT_SLOT_DOOR = "furniture_door";
    static constexpr const char* EQUIPMENT_SLOT_FLOOR = "furniture_floor";
    static constexpr const char* EQUIPMENT_SLOT_WALL = "furniture_wall";
    static constexpr std::array EQUIPMENT_SLOTS{EQUIPMENT_SLOT_WEST,  EQUIPMENT_SLOT_EAST, EQUIPMENT_SLOT_NORTH,
                                                EQUIPMENT_SLOT_SOUTH, EQUIPMENT_SLOT_DOOR, EQUIPMENT_SLOT_FLOOR,
                                                EQUIPMENT_SLOT_WALL};

    static EntityType GetEntityTypeForEquipmentType(std::string_view equipmentType);
    /// The unfolding that allows selling such pieces, or empty.
    static std::string GetCurrentEquipmentUnfoldingType(std::optional<EntityType> entityType);

    /// The first of the highest; null when none is above 0.
    static Ref<UserEquipmentInstance> GetInstanceOfEquipmentWithHighestProgression(int64_t equipmentId,
                                                                                   EquipmentProgressionType track);
    static Ref<UserEquipmentInstance> GetHighest(const std::vector<Ref<UserEquipmentInstance>>& pieces,
                                                 EquipmentProgressionType track);
    static int GetOwnedInstanceCount(int64_t equipmentId);
    /// The owned pieces of that type that require exactly that slot, or no slot.
    static int GetEquipmentInstanceCount(std::string_view equipmentType, const std::optional<std::string>& slotId);
    static bool IsEquipped(EntityType entityType, int64_t entityId, const std::string& slotId);

    /// The status that the player would gain by the swap. Either piece may be null.
    static float StatusChangeBetweenEquipment(const Ref<UserEquipmentInstance>& from,
                                              const Ref<UserEquipmentInstance>& to);
    /// The land itself, or the hero's post. Anything else is logged and gives `UNKNOWN_ENTITY_ID`.
    static int GetLandIdForEquipmentEntity(EntityType entityType, int entityId);
};

} // namespace Pellory
