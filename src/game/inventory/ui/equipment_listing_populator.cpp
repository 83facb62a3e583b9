#include "game/inventory/ui/equipment_listing_populator.h"

#include "game/inventory/ui/equipment_listing_widget.h"

namespace Pellory {

void EquipmentListingPopulator::RuntimeInitialize() {
    widgetData[EquipmentListingWidget::LIST_KEY] = ValueList();
    // At once, since the widget may fill the list before the next late update.
    RefreshModels();
}

} // namespace Pellory
