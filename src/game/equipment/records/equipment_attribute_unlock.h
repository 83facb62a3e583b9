#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

struct UserEquipmentInstance;

struct EquipmentAttributeUnlockCondition {
    static constexpr const char* UNUSED = "UNUSED";
    static constexpr const char* EQUAL = "EQUAL";
    static constexpr const char* GREATER_THAN_OR_EQUAL = "GREATER_THAN_OR_EQUAL";
    static constexpr const char* LESS_THAN_OR_EQUAL = "LESS_THAN_OR_EQUAL";
};

/// Attributes that a piece gains when its level (A), tier (B) and rarity (C) meet the conditions.
struct AbstractEquipmentAttributeUnlock : SharedRecord {
    std::string conditionA;
    int requiredA = 0;
    std::string conditionB;
    int requiredB = 0;
    std::string conditionC;
    int requiredC = 0;
    /// The values of the attributes depend on the piece's level, tier or rarity. This number is added to it before the
    /// values are looked up.
    int curveInputOffset = 0;
    int sortOrder = 0;

    static void Describe(Fields<AbstractEquipmentAttributeUnlock>& fields);
};

/// Random attributes that a piece gains when its level, tier and rarity meet the conditions. The server chooses them
/// from a pool, for each piece anew.
struct EquipmentAttributeUnlock : AbstractEquipmentAttributeUnlock {
    std::string attributePoolId;

    static void Describe(Fields<EquipmentAttributeUnlock>& fields);
};

/// Attributes that a piece gains when its level, tier and rarity meet the conditions. They are the same for all pieces
/// of the same kind.
struct EquipmentAttributeUnlockStatic : AbstractEquipmentAttributeUnlock {
    std::string attributeClusterId;
    std::optional<EquipmentProgressionType> vector2d;
    EquipmentProgressionType vector1d{};

    static void Describe(Fields<EquipmentAttributeUnlockStatic>& fields);
};

class AbstractEquipmentAttributeUnlockExtension {
public:
    /// Compares `current`, which is the level, tier or rarity of a piece, with `required`. `condition` says how, and is
    /// one of the constants in `EquipmentAttributeUnlockCondition`. Returns false if it is none of them.
    static bool MeetsCondition(std::string_view condition, int required, int current);
    static bool CanUnlockWithProgression(const AbstractEquipmentAttributeUnlock& unlock, int level, int tier,
                                         int rarity);
    static bool CanUnlockWithInstance(const AbstractEquipmentAttributeUnlock& unlock,
                                      const UserEquipmentInstance& piece);
};

} // namespace Pellory
