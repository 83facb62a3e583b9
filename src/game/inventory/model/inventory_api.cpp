/*
 * Builds the server requests for the player's resources and items. Each method names a path, packs
 * its arguments under fixed keys and hands both callbacks to `Call`. The options follow one split:
 * calls that spend items or points set `mustTakeEffectOnce`, and the others take their options
 * from `OverSocket`.
 */
#include "game/inventory/model/inventory_api.h"

#include "game/common/records/reward_collecting_packet.h"

namespace Pellory {

void ResourceAPI::ClaimRecoveryResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/resource/claim_recovery_resources/", {}, success, failure, OverSocket(retry));
}

void ResourceAPI::UseResourceTokens(int resourceTokenId, int64_t amount, RemoteSuccessCallback<> success,
                                    RemoteFailureCallback<> failure, bool retry) {
    // Spending the tokens twice would cost the player more than was asked. The mark is therefore
    // set whatever the caller chooses for `retry`.
    Call("game/resource/use_resource_tokens/", {{"resource_token_id", resourceTokenId}, {"amount", amount}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void ResourceAPI::UseEnergyItems(int energyItemId, int64_t amount, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/resource/use_energy_items/", {{"energy_item_id", energyItemId}, {"amount", amount}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void ResourceAPI::GetUnlootableResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/resource/get_unlootable_resources/", {}, success, failure, OverSocket(retry));
}

void ResourceAPI::CollectUnlootableResources(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                             bool retry) {
    Call("game/resource/collect_unlootable_resources/", {}, success, failure, OverSocket(retry));
}

// Success receives a typed packet here, not the general answer. The header only forward-declares
// this type, and its definition comes from the include above.
void ResourceAPI::CollectProducedResources(int resourceType, RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/resource/collect_produced_resources/", {{"resource_type", resourceType}}, success, failure,
         OverSocket(retry));
}

void ItemAPI::PurchaseItemsWithPoints(int itemId, int amount, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    // A purchase that took effect twice would charge the points twice, so it has the same options
    // as the calls that use up items.
    Call("game/item/purchase_items_with_points/", {{"item_id", itemId}, {"amount", amount}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

} // namespace Pellory
