/*
 * Watches the player's crew chests and shows a toast for those that are new or newly received.
 * Changes arrive with the previous chests, which are compared with the current ones in the store.
 */
#include "game/events/ui/clanchests/clan_chest_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/events/model/clanchests/clan_reward_utility.h"

namespace Pellory {
namespace {

const LocalizedString CHEST_MESSAGE("You received a {0}.");
const LocalizedString CHEST_FROM_MESSAGE("You received a {0} from {1}.");

void ShowToastAbout(const UserClanChest& chest) {
    const Ref<ClanChest> definition = UserClanChestExtension::GetClanChest(chest);
    // Without a definition there is no chest name to show, so no toast appears.
    if (!definition)
        return;
    PelloryToastManager& toasts = PelloryToastManager::Instance();
    // A missing sender and an empty name are treated alike.
    const std::string sender = chest.thanksUsername.value_or("");
    if (sender.empty())
        toasts.ShowToastToPlayer(ToastType::ClanChestReceived, Format(CHEST_MESSAGE, definition->name));
    else
        toasts.ShowToastToPlayer(ToastType::ClanChestReceivedThanks,
                                 Format(CHEST_FROM_MESSAGE, definition->name, sender));
}

} // namespace

void ClanChestToastProducer::StartProducing() {
    observations.ObserveDiff(ClanRewardStore::Instance().chests, {this, &ClanChestToastProducer::OnChestsChanged});
}

void ClanChestToastProducer::OnChestsChanged(const Chests& previousChests) {
    for (const auto& [id, previous] : previousChests) {
        const Ref<UserClanChest> chest = ClanRewardStore::Instance().chests.Get(id);
        // A null previous chest means that the id is new. Opening a chest leaves receiveDate
        // unchanged and so shows no toast, and a chest that has left the store is skipped.
        if (chest && (!previous || previous->receiveDate < chest->receiveDate))
            ShowToastAbout(*chest);
    }
}

} // namespace Pellory
