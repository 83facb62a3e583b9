#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct PelloryEquipmentStyle;

/// One piece of furniture that a player owns.
struct UserEquipmentInstance : Object {
    int64_t instanceId = 0;
    int64_t equipmentId = 0;
    int aProgression = 0;
    int bProgression = 0;
    int cProgression = 0;
    /// The total experience of each track.
    int64_t aXP = 0;
    int64_t bXP = 0;
    int64_t cXP = 0;
    std::optional<EntityType> attachedEntityType;
    /// The hero type or land id of the hero or room that uses the piece.
    std::optional<int64_t> attachedEntityId;
    std::string attachedSlotId;
    std::string styleIdOverride;
    bool active = false;
    int64_t rowVersion = 0;
    /// Whether the piece belongs to another player whose home is visited. Only its equipment id and its style are known
    /// then.
    bool isOnlyLookKnown = false;

    static void Describe(Fields<UserEquipmentInstance>& fields);
};

/// Random attributes that a piece has gained by meeting the conditions of the `EquipmentAttributeUnlock` with the key
/// `attributeUnlockId`. The server has chosen them from a pool: `poolItemId` is the key of an
/// `EquipmentAttributePoolItem`.
struct UserEquipmentAttributeUnlock : Object {
    int64_t attributeUnlockId = 0;
    int64_t poolItemId = 0;
    bool active = false;
    int64_t rowVersion = 0;

    static void Describe(Fields<UserEquipmentAttributeUnlock>& fields);
};

/// The look of a piece of furniture that another player uses.
struct UserEquipmentInstanceVisualOnly : Object {
    int64_t equipmentId = 0;
    std::string styleIdOverride;
    Ref<PelloryEquipmentStyle> styleSettings;

    static void Describe(Fields<UserEquipmentInstanceVisualOnly>& fields);
};

/// The server's answer when the player buys furniture. It contains the new piece.
struct UserEquipmentStatePacket : Object {
    Dictionary<int64_t, Ref<UserEquipmentInstance>> userEquipmentInstances;

    static void Describe(Fields<UserEquipmentStatePacket>& fields);
};

} // namespace Pellory
