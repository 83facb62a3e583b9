#include "game/equipment/ui/furniture_info_populators.h"

#include "game/equipment/model/equipment_store.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"

namespace Pellory {

void FurnitureInfoPopulator::RuntimeSetup(const ValueList& args) {
    const Value& piece = args.Get(0);
    equipmentInstance = piece.IsInteger() ? EquipmentStore::Instance().userEquipmentInstances.Get(piece.As<int64_t>())
                                          : piece.As<Ref<UserEquipmentInstance>>();
    injectedUnlocks = args.Get(1).AsOr<UserEquipmentInstanceExtension::Unlocks>();
}

void FurnitureInfoPopulator::StartRuntimePopulating() {
    FurnitureWidgetDataFactory::PopulateEquipmentInstanceInfo(widgetData, equipmentInstance, injectedUnlocks);
}

void FurnitureProductInfoPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, equipmentProduct);
}

void FurnitureProductInfoPopulator::StartRuntimePopulating() {
    if (equipmentProduct)
        FurnitureWidgetDataFactory::PopulateEquipmentInstanceInfo(
            widgetData, EquipmentProductExtension::AsDummyUserEquipmentInstance(*equipmentProduct));
}

} // namespace Pellory
