#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct PelloryEquipmentStyleDetails : SharedRecord {
    /// The address of the piece's picture.
    std::string assetName;
    /// The address of the scene node that shows the piece in the room.
    std::string prefabAssetName;
    Dictionary<std::string, std::string> displayProperties;

    static void Describe(Fields<PelloryEquipmentStyleDetails>& fields);
};

struct PelloryEquipmentStyleCompatibility : SharedRecord {
    std::optional<int> requiredEntityType;
    std::optional<std::string> requiredSlotId;

    static void Describe(Fields<PelloryEquipmentStyleCompatibility>& fields);
};

/// The look of a piece of furniture.
struct PelloryEquipmentStyle : SharedRecord {
    std::string styleId;
    bool active = false;
    Ref<PelloryEquipmentStyleDetails> style;
    Ref<PelloryEquipmentStyleCompatibility> compatibility;

    static void Describe(Fields<PelloryEquipmentStyle>& fields);
};

} // namespace Pellory
