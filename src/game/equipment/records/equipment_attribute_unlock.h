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

/// Attributes that a piece gains when its three tracks meet these conditions.
struct AbstractEquipmentAttributeUnlock : SharedRecord {
    std::string conditionA;
    int requiredA = 0;
    std::string conditionB;
    int requiredB = 0;
    std::string conditionC;
    int requiredC = 0;
    /// Added to the track's value when an attribute's curve is read.
    int curveInputOffset = 0;
    int sortOrder = 0;

    static void Describe(Fields<AbstractEquipmentAttributeUnlock>& fields);
};

/// An unlock for which the server draws each piece an item from a pool.
struct EquipmentAttributeUnlock : AbstractEquipmentAttributeUnlock {
    std::string attributePoolId;

    static void Describe(Fields<EquipmentAttributeUnlock>& fields);
};

/// An unlock that is the same for every piece.
struct EquipmentAttributeUnlockStatic : AbstractEquipmentAttributeUnlock {
    std::string attributeClusterId;
    std::optional<EquipmentProgressionType> vector2d;
    EquipmentProgressionType vector1d{};

    static void Describe(Fields<EquipmentAttributeUnlockStatic>& fields);
};

class AbstractEquipmentAttributeUnlockExtension {
public:
    /// An unknown condition never holds.
    static bool MeetsCondition(std::string_view condition, int required, int current);
    static bool CanUnlockWithProgression(const AbstractEquipmentAttributeUnlock& unlock, int a, int b, int c);
    static bool CanUnlockWithInstance(const AbstractEquipmentAttributeUnlock& unlock,
                                      const UserEquipmentInstance& piece);
};

} // namespace Pellory
