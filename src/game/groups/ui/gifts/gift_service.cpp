/*
 * Answers whether gifting is available, and what is known about pending gifts. The answers come
 * from the shared unfolding steps and from the gift store, so the class keeps no state.
 */
#include "game/groups/ui/gifts/gift_service.h"

#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/records/gift_request.h"

#include <algorithm>

namespace Pellory {

bool GiftService::IsGiftingUnfolded() {
    return UnfoldingService::IsUnfolded(UnfoldingStep::GIFTING, /*level=*/1, /*respectOverrides=*/true,
                                        /*isUnfoldedIfKeyMissing=*/false);
}

bool GiftService::IsGiftingVisible() {
    return UnfoldingService::IsUnfolded(UnfoldingStep::GIFTING_VISIBLE, /*level=*/1, /*respectOverrides=*/true,
                                        /*isUnfoldedIfKeyMissing=*/false);
}

// A missing key counts as locked here, as in `IsGiftingUnfolded`, so that the view and that check
// agree.
bool GiftService::DisplayViewIfGiftingNotUnfolded() {
    return UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GIFTING, /*level=*/1,
                                                        /*isUnfoldedIfKeyMissing=*/false);
}

bool GiftService::HasFullGiftState() {
    const GiftStateStore& store = GiftStateStore::Instance();
    // With 3 gifts expected and 2 held, this is false. With none expected, an empty store counts
    // as complete.
    return store.pendingGifts.Count() >= store.numPendingGifts;
}

bool GiftService::ExistsPendingGiftFromUser(int userId) {
    return std::ranges::count(GiftStateStore::Instance().pendingGifts.Values(), userId, &GiftRequest::userId) > 0;
}

} // namespace Pellory
