#include "game/groups/model/gift_state_store.h"

#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/records/game_state.h"
#include "game/core/util/store_updates.h"
#include "game/groups/records/gift_request.h"

namespace Pellory {

GiftStateStore::GiftStateStore() {
    storeTrx.Add(pendingGifts);
    AddResponseHook("pending_gifts", {this, &GiftStateStore::OnPendingGiftsUpdate});
    Mirror("num_pending_gifts", numPendingGifts);
}

void GiftStateStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    if (gameState.pendingGifts)
        OnPendingGiftsUpdate(*gameState.pendingGifts);
    numPendingGifts.SetVal(gameState.numPendingGifts);
}

void GiftStateStore::OnPendingGiftsUpdate(const Dictionary<int64_t, Ref<GiftRequest>>& update) {
    ApplyPartialUpdate(pendingGifts, update);
}

bool GiftService::IsGiftingUnfolded() {
    return UnfoldingService::IsUnfolded(UnfoldingStep::GIFTING, 1, true, false);
}

bool GiftService::IsGiftingVisible() {
    return UnfoldingService::IsUnfolded(UnfoldingStep::GIFTING_VISIBLE, 1, true, false);
}

bool GiftService::DisplayViewIfGiftingNotUnfolded() {
    return UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GIFTING, 1, false);
}

bool GiftService::HasFullGiftState() {
    const GiftStateStore& store = GiftStateStore::Instance();
    return store.pendingGifts.Count() >= store.numPendingGifts;
}

bool GiftService::ExistsPendingGiftFromUser(int userId) {
    return std::ranges::count(GiftStateStore::Instance().pendingGifts.Values(), userId, &GiftRequest::userId) > 0;
}

} // namespace Pellory
