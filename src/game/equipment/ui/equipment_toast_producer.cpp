/*
 * Observes the player's pieces in the equipment store and, on a change, compares the old values
 * passed to the observer with those now in the store, queueing a toast for a level or tier that
 * has risen.
 */
#include "game/equipment/ui/equipment_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"

namespace Pellory {

void EquipmentToastProducer::StartProducing() {
    observations.ObserveDiff(EquipmentStore::Instance().userEquipmentInstances,
                             {this, &EquipmentToastProducer::ProduceEquipmentToasts});
}

void EquipmentToastProducer::ProduceEquipmentToasts(
    const Dictionary<int64_t, Ref<UserEquipmentInstance>>& previousPieces) {
    PelloryToastManager& toasts = PelloryToastManager::Instance();
    for (const auto& [instanceId, previous] : previousPieces) {
        const Ref<UserEquipmentInstance> piece = EquipmentStore::Instance().userEquipmentInstances.Get(instanceId);
        // A piece without an old or a current entry, such as one just sold, has nothing to compare
        // and gets no toast.
        if (!previous || !piece)
            continue;
        const std::string name = UserEquipmentInstanceExtension::GetName(*piece);
        // `LevelUpToastMergeHandler` needs "name" and "level" to merge the toasts about levels.
        if (piece->aProgression > previous->aProgression)
            toasts.Enqueue(
                ToastType::FurnitureLeveledUp,
                {{"message", Format(LocalizedString("{0} upgraded to level {1}."), name, piece->aProgression)},
                 {"name", name},
                 {"level", piece->aProgression}});
        // This check is separate from the one for levels: a piece that goes from level 4 to 5 and
        // from tier 1 to 2 in one change gets both toasts.
        if (piece->bProgression > previous->bProgression)
            toasts.Enqueue(
                ToastType::FurnitureTieredUp,
                {{"message", Format(LocalizedString("{0} upgraded to tier {1}."), name, piece->bProgression)}});
    }
}

} // namespace Pellory
