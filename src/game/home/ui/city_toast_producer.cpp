/*
 * Turns room constructions into toasts. `StartProducing` hands the player's constructions to the
 * inherited `Watch`, and `ProduceReadyToCompleteToast` builds the toast for one of them and queues
 * it together with its `isOutdated` check.
 */
#include "game/home/ui/city_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"
#include "ui/views/view_layer_pair_extension.h"

namespace Pellory {

void CityToastProducer::StartProducing() {
    // Without a city store, nothing is watched, and this method doesn't try again by itself.
    if (CityStore* city = CityStore::TryInstance())
        Watch(city->userConstructions, TimerType::CONSTRUCTION);
}

void CityToastProducer::ProduceReadyToCompleteToast(const Construction& construction,
                                                    const Callback<bool()>& isOutdated) {
    const Ref<Building> building = ConstructionExtension::GetBuilding(construction);
    // A missing building and an empty name both fall back to the localized "Room", so that the
    // message never has a gap.
    const std::string name = building && !building->name.empty() ? building->name : LocalizedString("Room").ToString();
    const ViewLayerPair& popup = PelloryViewConstants::Instance().viewRoomUpgradePopup;
    PelloryToastManager::Instance().Enqueue(
        ToastType::ConstructionComplete,
        {{"title", LocalizedString("Room Upgrade Ready")},
         {"message",
          Format(LocalizedString("Tap here to finish upgrading your {0} to level {1}"), name, construction.level)},
         {"present_view_params", ViewLayerPairExtension::ToViewParams(popup, {construction.landId})}},
        isOutdated);
}

} // namespace Pellory
