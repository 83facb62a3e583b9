#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"

namespace Pellory {
namespace {

/// Shows everything about one piece of furniture. The view isn't updated when the piece changes.
class FurnitureInfoPopulator final : public ViewWidgetPopulator {
protected:
    /// The first argument is the piece, or the id of a piece that the player owns. For a gift from another player, the
    /// optional second argument contains its random attributes, because the store only has those of the player's own
    /// furniture.
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<UserEquipmentInstance> equipmentInstance;
    UserEquipmentInstanceExtension::Unlocks randomAttributesOfGift;
};

/// Shows everything about the piece that the player gets by buying a product.
class FurnitureProductInfoPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<EquipmentProduct> equipmentProduct;
};

} // namespace

void FurnitureInfoPopulator::RuntimeSetup(const ListRef& args) {
    const Value& pieceOrId = args.Get(0);
    equipmentInstance = pieceOrId.IsInteger()
                            ? EquipmentStore::Instance().userEquipmentInstances.Get(pieceOrId.As<int64_t>())
                            : pieceOrId.As<Ref<UserEquipmentInstance>>();
    randomAttributesOfGift = args.Get(1).AsOrDefault<UserEquipmentInstanceExtension::Unlocks>();
}

void FurnitureInfoPopulator::StartRuntimePopulating() {
    FurnitureWidgetDataFactory::PopulateEquipmentInstanceInfo(widgetData, equipmentInstance, randomAttributesOfGift);
}

void FurnitureProductInfoPopulator::RuntimeSetup(const ListRef& args) {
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
