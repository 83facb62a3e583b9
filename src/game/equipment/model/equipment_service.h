#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/ref.h"

#include <array>
#include <optional>

namespace Pellory {

struct UserEquipmentInstance;

/// Queries about the player's furniture, and about the heroes and rooms that use it.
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
    /// Returns the key of the unfolding that allows selling the furniture of heroes or of rooms. Empty for any other
    /// entity type.
    static std::string GetCurrentEquipmentUnfoldingType(std::optional<EntityType> entityType);

    /// This and the next function return the first piece with the highest value on `track`, or null if no value is
    /// above 0.
    static Ref<UserEquipmentInstance> GetInstanceOfEquipmentWithHighestProgression(int64_t equipmentId,
                                                                                   EquipmentProgressionType track);
    static Ref<UserEquipmentInstance> GetMostAdvanced(const std::vector<Ref<UserEquipmentInstance>>& pieces,
                                                      EquipmentProgressionType track);
    static int GetOwnedInstanceCount(int64_t equipmentId);
    /// Counts the player's pieces of this equipment type that are made for this slot. If `requiredSlotId` is null,
    /// counts the pieces that aren't made for a certain slot. Furniture that is inactive in the tables doesn't count.
    static int GetEquipmentInstanceCount(std::string_view equipmentType,
                                         const std::optional<std::string>& requiredSlotId);
    static bool IsEquipped(EntityType entityType, int64_t entityId, const std::string& slotId);

    /// Returns by how much the player's status, the value of `PelloryAttributeGroups::STATUS`, rises if `to` replaces
    /// `from`. Either piece may be null.
    static float StatusChangeBetweenEquipment(const Ref<UserEquipmentInstance>& from,
                                              const Ref<UserEquipmentInstance>& to);
    /// Returns the id of the land where the furniture of this hero or room stands. Logs an error and returns
    /// `UNKNOWN_ENTITY_ID` if the hero has no room, or if the entity is neither a hero nor a land.
    static int GetLandIdForEquipmentEntity(EntityType entityType, int entityId);
};

} // namespace Pellory
