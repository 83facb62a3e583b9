#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EquipmentAttributeUnlock;
struct EquipmentAttributeUnlockStatic;

/// Where the furniture can be used: by heroes or in rooms, and in which slot. If `requiredSlotId` isn't set, it fits
/// any slot. If `requiredEntityType` isn't set, only `Equipment::equipmentType` decides between heroes and rooms.
struct PelloryEquipmentEquipability : Object {
    std::optional<EntityType> requiredEntityType;
    std::optional<std::string> requiredSlotId;

    static void Describe(Fields<PelloryEquipmentEquipability>& fields);
};

/// One kind of furniture, as the configuration tables define it.
///
/// Costs, rewards and attributes depend on a piece's tracks, which are its level, tier and rarity. A one-dimensional
/// curve gives a result for each value of one track. A two-dimensional curve depends on two tracks: for each value of
/// the second track, it names a one-dimensional curve. Fields such as `aUpgradeCostDeterminant` and
/// `sellValueDeterminant2D` say which track is the second one.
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
    /// The rewards for selling a piece depend on its value of this track. If `sellValueDeterminant2D` is set, they also
    /// depend on its value of that track.
    std::optional<EquipmentProgressionType> sellValueDeterminant1D;
    std::optional<EquipmentProgressionType> sellValueDeterminant2D;
    std::string baseStyleId;
    Ref<PelloryEquipmentEquipability> equipability = New<PelloryEquipmentEquipability>();
    SharedDictionary properties;
    int sortOrder = 0;
    bool active = false;
    Dictionary<int64_t, Ref<EquipmentAttributeUnlock>> attributeUnlocks;
    Dictionary<int64_t, Ref<EquipmentAttributeUnlockStatic>> staticAttributeUnlocks;

    static void Describe(Fields<Equipment>& fields);
};

} // namespace Pellory
