#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct PelloryEquipmentStyle;

/// A piece that the player owns.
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
    /// The hero type or land id of the wearer.
    std::optional<int64_t> attachedEntityId;
    std::string attachedSlotId;
    std::string styleIdOverride;
    bool active = false;
    int64_t rowVersion = 0;
    /// A neighbour's, of which nothing else is known than what it is and how it looks.
    bool isKnownByLooks = false;

    static void Describe(Fields<UserEquipmentInstance>& fields);
};

/// The pool item that a piece drew for one of its attribute unlocks.
struct UserEquipmentAttributeUnlock : Object {
    int64_t attributeUnlockId = 0;
    int64_t poolItemId = 0;
    bool active = false;
    int64_t rowVersion = 0;

    static void Describe(Fields<UserEquipmentAttributeUnlock>& fields);
};

/// The look of a piece that another player wears.
struct UserEquipmentInstanceVisualOnly : Object {
    int64_t equipmentId = 0;
    std::string styleIdOverride;
    Ref<PelloryEquipmentStyle> styleSettings;

    static void Describe(Fields<UserEquipmentInstanceVisualOnly>& fields);
};

/// The answer to a purchase.
struct UserEquipmentStatePacket : Object {
    Dictionary<int64_t, Ref<UserEquipmentInstance>> userEquipmentInstances;

    static void Describe(Fields<UserEquipmentStatePacket>& fields);
};

} // namespace Pellory
