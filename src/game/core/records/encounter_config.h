#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The numbers behind a battle, by which the client foresees which heroes are at risk.
struct EncounterConfig : Object {
    int roundsInEncounter = 0;
    float minDamageRatio = 0;
    float maxDamageRatio = 0;
    float lossDamageRatio = 0;
    int minDelta = 0;
    int maxDelta = 0;
    float maxRssTransferRatio = 0;
    Dictionary<int, int> resultWeights;

    static void Describe(Fields<EncounterConfig>& fields);
};

} // namespace Pellory
