#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The rules of fights. The client uses them to predict which heroes would lose all their health.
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
