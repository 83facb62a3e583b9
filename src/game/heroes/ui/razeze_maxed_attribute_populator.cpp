/*
 * Turns the progression type from the arguments into one sentence for the player, during setup.
 */
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void RazezeMaxedAttributePopulator::RuntimeSetup(const ListRef& args) {
    RazezeMaxedAttributeType type{};
    ReadArguments(args, type);
    // The enumerator's name is the fallback. Without an entry for `Level`, the default format
    // gives "You've reached the max Level".
    const LocalizedString name = localizations.Get(type, EnumName(type));
    widgetData["description_text"] = Format(descriptionTextFormat, name.ToString());
    SetDirty();
}

void RazezeMaxedAttributePopulator::Describe(Fields<RazezeMaxedAttributePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("descriptionText", &RazezeMaxedAttributePopulator::descriptionTextFormat)
        .Add("names", &RazezeMaxedAttributePopulator::localizations);
}

const Registration razezeMaxedAttributePopulator([](TypeRegistry& types) {
    types.Add<RazezeMaxedAttributePopulator>();
});

} // namespace Pellory
