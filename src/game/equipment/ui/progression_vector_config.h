#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

/// What the player calls a track, and the step that raises it.
struct ProgressionVectorProperties {
    LocalizedString progressionVectorName;
    LocalizedString progressionVectorAction;
    EquipmentProgressionType progressionType{};

    static void Describe(Fields<ProgressionVectorProperties>& fields);
};

struct ProgressionVectorConfig : Asset {
    /// The first entry of that track, or null.
    const ProgressionVectorProperties* GetProgressionVectorProperties(EquipmentProgressionType track) const;

    static void Describe(Fields<ProgressionVectorConfig>& fields);

    std::vector<ProgressionVectorProperties> progressionVectors;
};

} // namespace Pellory
