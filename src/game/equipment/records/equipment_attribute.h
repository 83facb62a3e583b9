#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct EquipmentAttributePoolItem : SharedRecord {
    std::string attributeClusterId;

    static void Describe(Fields<EquipmentAttributePoolItem>& fields);
};

/// The clusters of attributes from which an unlock draws one.
struct EquipmentAttributePool : SharedRecord {
    /// The track that picks the curve, when the clusters name two-dimensional ones.
    std::optional<EquipmentProgressionType> vector2d;
    /// The track whose value the curve is read at.
    EquipmentProgressionType vector1d{};
    std::optional<int> maxUniqueItems;
    Dictionary<int64_t, Ref<EquipmentAttributePoolItem>> poolItems;
    bool active = false;

    static void Describe(Fields<EquipmentAttributePool>& fields);
};

struct EquipmentAttributeClusterItem : SharedRecord {
    std::string attribute;
    std::string attributeCurveId;
    /// Applies to every entity of the wearer's type.
    bool isGlobal = false;

    static void Describe(Fields<EquipmentAttributeClusterItem>& fields);
};

struct EquipmentAttribute1DCurveItem : SharedRecord {
    int64_t value = 0;
    bool active = false;

    static void Describe(Fields<EquipmentAttribute1DCurveItem>& fields);
};

/// Names the attribute curve that applies at one value of the determinant track, and rescales it.
struct EquipmentAttribute2DCurve : SharedRecord {
    std::string attribute1dCurveId;
    int addition = 0;
    /// In ten-thousandths.
    int scale = 0;
    bool active = false;

    static void Describe(Fields<EquipmentAttribute2DCurve>& fields);
};

class EquipmentAttribute2DCurveExtension {
public:
    static constexpr int64_t InternalScale = 10000;

    static int64_t Transform(const EquipmentAttribute2DCurve& curve, int64_t value);
};

} // namespace Pellory
