#include "engine/data/type_registry.h"
#include "game/inventory/ui/equipment_listing_widget.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {
namespace {

/// Provides the widget data for an `EquipmentListingWidget`: an empty list, which the widget fills with furniture.
class EquipmentListingPopulator final : public GenericWidgetPopulator {
protected:
    void RuntimeInitialize() override;
};

} // namespace

void EquipmentListingPopulator::RuntimeInitialize() {
    widgetData[EquipmentListingWidget::LIST_KEY] = ListRef();
    // Passes the empty list to the widget's model now, and not in the next late update. By then, the widget may already
    // have filled the list, and the empty list would replace it.
    RefreshModels();
}

const Registration equipmentListingPopulator([](TypeRegistry& types) { types.Add<EquipmentListingPopulator>(); });

} // namespace Pellory
