#include "engine/data/type_registry.h"
#include "game/inventory/ui/equipment_listing_widget.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {
namespace {

/// Holds the list that an `EquipmentListingWidget` feeds.
class EquipmentListingPopulator final : public GenericWidgetPopulator {
protected:
    void RuntimeInitialize() override;
};

} // namespace

void EquipmentListingPopulator::RuntimeInitialize() {
    widgetData[EquipmentListingWidget::LIST_KEY] = ValueList();
    // At once, since the widget may fill the list before the next late update.
    RefreshModels();
}

const Registration equipmentListingPopulator([](TypeRegistry& types) { types.Add<EquipmentListingPopulator>(); });

} // namespace Pellory
