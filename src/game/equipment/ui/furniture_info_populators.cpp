#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"

namespace Pellory {
namespace {

/// All about one piece, as it was when the view opened.
class FurnitureInfoPopulator final : public ViewWidgetPopulator {
protected:
    /// The piece, or the id of one of the player's own; then the attributes that another player's piece has drawn.
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<UserEquipmentInstance> equipmentInstance;
    UserEquipmentInstanceExtension::Unlocks injectedUnlocks;
};

/// The same about the piece that a product would bring.
class FurnitureProductInfoPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<EquipmentProduct> equipmentProduct;
};

} // namespace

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

const Registration furnitureInfoPopulators([](TypeRegistry& types) {
    types.Add<FurnitureInfoPopulator>().Add<FurnitureProductInfoPopulator>();
});

} // namespace Pellory
