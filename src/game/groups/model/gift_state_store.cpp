/*
 * Fills the store of pending gifts from two sources, the game state and the "pending_gifts" field
 * of later answers, which share one update path.
 */
#include "game/groups/model/gift_state_store.h"

#include "game/core/records/game_state.h"
#include "game/core/util/store_updates.h"
#include "game/groups/records/gift_request.h"

namespace Pellory {

GiftStateStore::GiftStateStore() {
    storeTrx.Add(pendingGifts);
    AddResponseHook("pending_gifts", {this, &GiftStateStore::OnPendingGiftsUpdate});
    MirrorMember("num_pending_gifts", numPendingGifts);
}

void GiftStateStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    // If the state has no gifts, those received earlier stay, but the count below is still set.
    if (gameState.pendingGifts)
        OnPendingGiftsUpdate(*gameState.pendingGifts);
    numPendingGifts.SetVal(gameState.numPendingGifts);
}

void GiftStateStore::OnPendingGiftsUpdate(const Dictionary<int64_t, Ref<GiftRequest>>& update) {
    ApplyPartialUpdate(pendingGifts, update);
}

} // namespace Pellory
