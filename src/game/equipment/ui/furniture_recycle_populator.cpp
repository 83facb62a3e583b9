/*
 * Shows what recycling a piece brings and recycles it on request. The view watches the unfolding
 * that the piece's kind requires and refills when the player's entry for it changes, because this
 * decides whether recycling is enabled. The recycling itself is left to `FurnitureCare`, and the
 * callback given to it hands over the rewards and then closes the view.
 */
#include "game/equipment/ui/furniture_recycle_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_care.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Returns the unfolding that the player needs to recycle the piece. Empty if the piece can always be recycled.
std::string RecyclingUnfolding(const Ref<UserEquipmentInstance>& piece) {
    const Ref<Equipment> equipment =
        piece ? UserEquipmentInstanceExtension::GetEquipmentEvenIfInactive(*piece) : nullptr;
    // A missing piece or equipment passes no entity type, the same as equipment that requires
    // none.
    return EquipmentService::GetCurrentEquipmentUnfoldingType(equipment ? equipment->equipability->requiredEntityType
                                                                        : std::nullopt);
}

} // namespace

void FurnitureRecyclePopulator::Describe(Fields<FurnitureRecyclePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("care", &FurnitureRecyclePopulator::furnitureActions);
}

void FurnitureRecyclePopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, equipmentInstanceId);
    // The callback may be left out. It is then empty, and `InvokeIfSet` skips it.
    onRecycle = args.Get(1).AsOrDefault<RecycleCallback>();
}

void FurnitureRecyclePopulator::StartRuntimePopulating() {
    const auto& pieces = EquipmentStore::Instance().userEquipmentInstances;
    // The key to watch is determined once, from the piece as it is now, while `Refill` works out
    // the unfolding again on each run.
    CallNowAndOnChange(&FurnitureRecyclePopulator::Refill, KeyIn(UnfoldingStore::Instance().userUnfoldings,
                                                                 RecyclingUnfolding(pieces.Get(equipmentInstanceId))));
}

void FurnitureRecyclePopulator::Refill() {
    const Ref<UserEquipmentInstance> piece = EquipmentStore::Instance().userEquipmentInstances.Get(equipmentInstanceId);
    if (!piece)
        return;
    FurnitureWidgetDataFactory::PopulateEquipmentCard(widgetData, piece->equipmentId);
    FurnitureWidgetDataFactory::PopulateEquipmentDisplayData(widgetData, piece);
    FurnitureWidgetDataFactory::PopulateRecycling(widgetData, *piece);
    const std::string unfolding = RecyclingUnfolding(piece);
    // An empty name means that no unfolding is needed, so the lookup is skipped.
    widgetData["enable_recycle_available"] = unfolding.empty() || UnfoldingService::IsUnfolded(unfolding);
}

void FurnitureRecyclePopulator::OnRecycle() {
    // Copies the callback and the view's hash, so that finishing doesn't depend on this populator
    // still existing.
    const auto finish = [onRecycle = onRecycle,
                         view = GetViewController()->viewHash](const std::vector<Ref<Reward>>& rewards) {
        onRecycle.InvokeIfSet(rewards);
        ViewManager::Instance().DismissView(view);
    };
    furnitureActions->Recycle(equipmentInstanceId, finish);
}

const Registration furnitureRecyclePopulator([](TypeRegistry& types) { types.Add<FurnitureRecyclePopulator>(); });

} // namespace Pellory
