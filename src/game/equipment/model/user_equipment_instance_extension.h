#pragma once

#include "game/equipment/model/equipment_types.h"
#include "runtime/ref.h"

namespace Pellory {

struct UserEquipmentInstance;

/// What follows from an owned piece.
class UserEquipmentInstanceExtension {
public:
    static constexpr const char* DEFAULT_EQUIPMENT_ASSET = "UI/Images/Furniture/furniture_standin";

    static int GetTrackProgression(const UserEquipmentInstance& piece, EquipmentProgressionType track);
    static int GetCurrentLevel(const UserEquipmentInstance& piece);
    static int64_t GetCumulativeLevelXp(const UserEquipmentInstance& piece);
    /// The screens have no rarity 2, so higher ones show as one more.
    static int GetDisplayRarity(const UserEquipmentInstance& piece);

    static bool IsEquipped(const UserEquipmentInstance& piece);
    static bool IsEquippedTo(const UserEquipmentInstance& piece, EntityType entityType, int64_t entityId,
                             std::string_view slotId);

    /// Its row version is -1, so that it never replaces the real piece.
    static Ref<UserEquipmentInstance> Copy(const UserEquipmentInstance& piece);
    /// A copy with one track set to `value` and its experience unchanged.
    static Ref<UserEquipmentInstance> GetProgressionPreview(const UserEquipmentInstance& piece,
                                                            EquipmentProgressionType track, int value);
};

} // namespace Pellory
