/*
 * Finds the texts for an upgrade track in a configured list, and registers the list and its
 * entries with the type registry under string keys.
 */
#include "game/equipment/ui/progression_vector_config.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

void ProgressionVectorProperties::Describe(Fields<ProgressionVectorProperties>& fields) {
    fields.Add("track", &ProgressionVectorProperties::progressionType)
        .Add("name", &ProgressionVectorProperties::progressionVectorName)
        .Add("action", &ProgressionVectorProperties::progressionVectorAction);
}

const ProgressionVectorProperties*
ProgressionVectorConfig::GetProgressionVectorProperties(EquipmentProgressionType track) const {
    // A linear search, so the earlier of two entries for one track wins. The returned pointer
    // leads into the vector and is valid only until the vector changes.
    const auto found = std::ranges::find(progressionVectors, track, &ProgressionVectorProperties::progressionType);
    return found == progressionVectors.end() ? nullptr : &*found;
}

void ProgressionVectorConfig::Describe(Fields<ProgressionVectorConfig>& fields) {
    fields.Add("progressionVectors", &ProgressionVectorConfig::progressionVectors);
}

const Registration progressionVectorConfig([](TypeRegistry& types) { types.Add<ProgressionVectorConfig>(); });

} // namespace Pellory
