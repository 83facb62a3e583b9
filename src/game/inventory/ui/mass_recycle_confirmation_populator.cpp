/*
 * Turns a confirmed selection of furniture into a single request that sells all its pieces. The
 * selection, its count and the equipment type arrive through `BuildArgs`, and `OnRecycle` sends
 * the instance ids to the API for that type.
 */
#include "game/inventory/ui/mass_recycle_confirmation_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/reward_service.h"
#include "game/equipment/model/equipment_api.h"
#include "game/inventory/ui/choose_recycle_view_populator.h"
#include "ui/views/view_manager.h"

namespace Pellory {

ListRef MassRecycleConfirmationPopulator::BuildArgs(const Ref<RecycleSelection>& selectedEquipment,
                                                    const std::string& equipmentType) {
    // The selection must not be null here, because its pieces are counted.
    return {selectedEquipment, selectedEquipment->pieces.Count(), equipmentType};
}

void MassRecycleConfirmationPopulator::OnRecycle() {
    HashSet<int64_t> instanceIds;
    if (selectedEquipment) {
        for (const auto& [instanceId, piece] : selectedEquipment->pieces)
            instanceIds.Add(instanceId);
    }
    // A null selection ends here too, as does an empty one: nothing is sent, and the popup stays
    // open.
    if (instanceIds.IsEmpty())
        return;
    // Captures the view's hash instead of `this`, so the answer doesn't need this populator to
    // exist any more.
    const auto onSold = [view = GetViewController()->viewHash](const Ref<RewardCollectingPacket>& packet) {
        ViewManager::Instance().DismissView(view);
        RewardService::RevealRewards(packet->collectedRewards, RewardRevealType::REWARD_SUMMARY);
    };
    // Any type other than `LAND` goes to the hero API.
    const auto sellMany =
        equipmentType == EquipmentTypes::LAND ? &LandEquipmentAPI::SellMany : &HeroEquipmentAPI::SellMany;
    sellMany(instanceIds, onSold, GetPlayerFacingFailureCallback(), /*retry=*/false);
}

const Registration massRecycleConfirmationPopulator([](TypeRegistry& types) {
    types.Add<MassRecycleConfirmationPopulator>();
});

} // namespace Pellory
