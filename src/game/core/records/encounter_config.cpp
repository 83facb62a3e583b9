/*
 * Ties the server's keys for the rules of fights to their fields.
 */
#include "game/core/records/encounter_config.h"

#include "runtime/fields.h"

namespace Pellory {

void EncounterConfig::Describe(Fields<EncounterConfig>& fields) {
    // The texts are the keys in the data, so renaming a field must leave its text unchanged.
    fields.Add("rounds_in_encounter", &EncounterConfig::roundsInEncounter)
        .Add("min_damage_ratio", &EncounterConfig::minDamageRatio)
        .Add("max_damage_ratio", &EncounterConfig::maxDamageRatio)
        .Add("loss_damage_ratio", &EncounterConfig::lossDamageRatio)
        .Add("min_delta", &EncounterConfig::minDelta)
        .Add("max_delta", &EncounterConfig::maxDelta)
        .Add("max_rss_transfer_ratio", &EncounterConfig::maxRssTransferRatio)
        .Add("result_weights", &EncounterConfig::resultWeights);
}

} // namespace Pellory
