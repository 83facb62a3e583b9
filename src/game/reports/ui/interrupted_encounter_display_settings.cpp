/*
 * Links the members of the interruption settings to their field names and registers the type.
 */
#include "game/reports/ui/interrupted_encounter_display_settings.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void InterruptedEncounterDisplaySettings::Describe(Fields<InterruptedEncounterDisplaySettings>& fields) {
    fields.Add("interruptDisplay", &InterruptedEncounterDisplaySettings::interruptDisplay);
}

// The struct needs its own description, because `interruptDisplay` holds these structs as its
// values. The strings are independent of the members' names.
void InterruptedEncounterDisplaySettings::InterruptResultDisplay::Describe(Fields<InterruptResultDisplay>& fields) {
    fields.Add("resultHeading", &InterruptResultDisplay::resultHeading)
        .Add("resultText", &InterruptResultDisplay::resultText)
        .Add("icon", &InterruptResultDisplay::icon);
}

const Registration interruptedEncounterDisplaySettings([](TypeRegistry& types) {
    types.Add<InterruptedEncounterDisplaySettings>();
});

} // namespace Pellory
