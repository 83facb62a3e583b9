#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

/// The texts for one track: its name, and the name of the action that raises it.
struct ProgressionVectorProperties {
    LocalizedString progressionVectorName;
    LocalizedString progressionVectorAction;
    EquipmentProgressionType progressionType{};

    static void Describe(Fields<ProgressionVectorProperties>& fields);
};

struct ProgressionVectorConfig : Asset {
    /// Returns the first entry for the track, or null.
    const ProgressionVectorProperties* GetProgressionVectorProperties(EquipmentProgressionType track) const;

    static void Describe(Fields<ProgressionVectorConfig>& fields);

    std::vector<ProgressionVectorProperties> progressionVectors;
};

} // namespace Pellory
