#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EquipmentAttributeUnlock;
struct EquipmentAttributeUnlockStatic;

/// Which entity and slot a piece fits. None means any.
struct PelloryEquipmentEquipability : Object {
    std::optional<EntityType> requiredEntityType;
    std::optional<std::string> requiredSlotId;

    static void Describe(Fields<PelloryEquipmentEquipability>& fields);
};

/// The catalogue record of one kind of piece; the screens call it furniture.
///
/// A cost or sell curve with a determinant is two-dimensional: that track's value picks the curve to use.
struct Equipment : SharedRecord {
    int64_t equipmentId = 0;
    std::string name;
    std::string description;
    /// One of `EquipmentTypes`.
    std::string equipmentType;
    std::string aXpCurveId;
    std::string bXpCurveId;
    std::string cXpCurveId;
    std::string aUpgradeTrackId;
    std::string bUpgradeTrackId;
    std::string cUpgradeTrackId;
    std::optional<EquipmentProgressionType> aUpgradeCostDeterminant;
    std::string aUpgradeCostCurveId;
    std::optional<EquipmentProgressionType> bUpgradeCostDeterminant;
    std::string bUpgradeCostCurveId;
    std::optional<EquipmentProgressionType> cUpgradeCostDeterminant;
    std::string cUpgradeCostCurveId;
    std::optional<std::string> sellValueCurveId;
    /// The track whose value indexes the one-dimensional sell curve.
    std::optional<EquipmentProgressionType> sellValueDeterminant1D;
    std::optional<EquipmentProgressionType> sellValueDeterminant2D;
    std::string baseStyleId;
    Ref<PelloryEquipmentEquipability> equipability = New<PelloryEquipmentEquipability>();
    ValueDictionary properties;
    int sortOrder = 0;
    bool active = false;
    Dictionary<int64_t, Ref<EquipmentAttributeUnlock>> attributeUnlocks;
    Dictionary<int64_t, Ref<EquipmentAttributeUnlockStatic>> staticAttributeUnlocks;

    static void Describe(Fields<Equipment>& fields);
};

} // namespace Pellory
