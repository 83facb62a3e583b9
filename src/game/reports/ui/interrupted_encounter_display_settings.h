#pragma once

#include "engine/assets/asset.h"
#include "game/reports/model/encounter_report.h"

namespace Pellory {

/// The texts and pictures that a report shows if the encounter did not take place. They are in
/// `data/settings/realm/interrupted_encounters.xml`.
class InterruptedEncounterDisplaySettings : public Asset {
public:
    struct InterruptResultDisplay {
        std::string resultHeading;
        /// {0} is the defender's name, and {1} the attacker's. {2} and {3} name what the attacker had planned, as a
        /// noun and as a verb.
        std::string resultText;
        std::string icon;

        static void Describe(Fields<InterruptResultDisplay>& fields);
    };

    static void Describe(Fields<InterruptedEncounterDisplaySettings>& fields);

    Dictionary<EncounterReport::Result, InterruptResultDisplay> interruptDisplay;
};

} // namespace Pellory
