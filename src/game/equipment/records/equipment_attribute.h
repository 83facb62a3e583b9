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

/// The random attributes that a piece of furniture can gain, in groups called clusters. When the piece meets the
/// conditions of an `EquipmentAttributeUnlock` with this pool, the server chooses one cluster at random.
struct EquipmentAttributePool : SharedRecord {
    /// A second track on which the values of the attributes depend, in addition to `vector1d`. Null if there is none.
    std::optional<EquipmentProgressionType> vector2d;
    /// The track (level, tier or rarity) on which the values of the attributes depend.
    EquipmentProgressionType vector1d{};
    std::optional<int> maxUniqueItems;
    Dictionary<int64_t, Ref<EquipmentAttributePoolItem>> poolItems;
    bool active = false;

    static void Describe(Fields<EquipmentAttributePool>& fields);
};

struct EquipmentAttributeClusterItem : SharedRecord {
    std::string attribute;
    std::string attributeCurveId;
    /// Whether the attribute affects the player as a whole instead of only the hero or room with the piece.
    bool isGlobal = false;

    static void Describe(Fields<EquipmentAttributeClusterItem>& fields);
};

struct EquipmentAttribute1DCurveItem : SharedRecord {
    int64_t value = 0;
    bool active = false;

    static void Describe(Fields<EquipmentAttribute1DCurveItem>& fields);
};

/// Used for attributes that depend on two tracks of a piece; see `Equipment`. There is one such record for each value
/// of the second track. It contains the id of the curve for the first track. The values of this curve are multiplied by
/// `scale`, and then `addition` is added.
struct EquipmentAttribute2DCurve : SharedRecord {
    std::string attribute1dCurveId;
    int addition = 0;
    /// The factor for the values of the curve, in ten-thousandths: 10000 leaves them unchanged.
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
