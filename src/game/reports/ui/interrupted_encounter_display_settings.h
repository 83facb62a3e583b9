#pragma once

#include "engine/assets/asset.h"
#include "game/reports/model/encounter_report.h"

namespace Pellory {

/// What a report says of a fight that did not happen: `data/settings/realm/interrupted_encounters.xml`.
class InterruptedEncounterDisplaySettings : public Asset {
public:
    struct InterruptResultDisplay {
        std::string resultHeading;
        /// {0} is the defender's name, {1} the attacker's, and {2} and {3} what was to happen, as a noun and as a verb.
        std::string resultText;
        std::string icon;

        static void Describe(Fields<InterruptResultDisplay>& fields);
    };

    static void Describe(Fields<InterruptedEncounterDisplaySettings>& fields);

    Dictionary<EncounterReport::Result, InterruptResultDisplay> interruptDisplay;
};

} // namespace Pellory
