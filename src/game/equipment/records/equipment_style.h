#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct PelloryEquipmentStyleDetails : SharedRecord {
    /// The piece's picture.
    std::string assetName;
    /// What stands in the slot of a room.
    std::string prefabAssetName;
    Dictionary<std::string, std::string> displayProperties;

    static void Describe(Fields<PelloryEquipmentStyleDetails>& fields);
};

struct PelloryEquipmentStyleCompatibility : SharedRecord {
    std::optional<int> requiredEntityType;
    std::optional<std::string> requiredSlotId;

    static void Describe(Fields<PelloryEquipmentStyleCompatibility>& fields);
};

/// How a piece looks.
struct PelloryEquipmentStyle : SharedRecord {
    std::string styleId;
    bool active = false;
    Ref<PelloryEquipmentStyleDetails> style;
    Ref<PelloryEquipmentStyleCompatibility> compatibility;

    static void Describe(Fields<PelloryEquipmentStyle>& fields);
};

} // namespace Pellory
