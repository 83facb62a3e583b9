#include "game/inventory/ui/item_description_view_widget_populator.h"

namespace Pellory {

void ItemDescriptionViewWidgetPopulator::RuntimeSetup(const ValueList& args) {
    widgetData["name_item"] = args.Get(0).TryAs<std::string>();
    widgetData["text_item_description"] = args.Get(1).TryAs<std::string>();
    SetDirty();
}

} // namespace Pellory
