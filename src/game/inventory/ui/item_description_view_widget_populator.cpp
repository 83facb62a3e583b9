#include "game/inventory/ui/item_description_view_widget_populator.h"

namespace Pellory {

void ItemDescriptionViewWidgetPopulator::RuntimeSetup(const ValueList& args) {
    Value name;
    Value description;
    ReadArguments(args, name, description);
    widgetData["name_item"] = name;
    widgetData["text_item_description"] = description;
}

} // namespace Pellory
