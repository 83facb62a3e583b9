/*
 * Holds the newest and the last viewed promotion id, both loaded from the device's preferences at
 * construction, and the campaign taken from the game state.
 */
#include "game/store/model/cross_promo/cross_promo_store.h"

#include "game/core/records/game_state.h"
#include "game/core/stores/preference_store.h"

namespace Pellory {

CrossPromoStore::CrossPromoStore()
    : lastCrossPromoId(PreferenceStore::Instance().LastCrossPromoId()),
      lastCrossPromoIdViewed(PreferenceStore::Instance().LastCrossPromoIdViewed()) {
    MirrorMember("last_cross_promo_id", lastCrossPromoId);
    storeTrx.Add(lastCrossPromoIdViewed);
    MirrorMember("incoming_cross_promo_campaign", activeCampaign);
}

void CrossPromoStore::OnGameStateUpdate(const GameState& gameState) {
    // Replaces the campaign on each update, so a state without one clears it.
    activeCampaign.SetVal(gameState.incomingCrossPromoCampaign);
}

void CrossPromoStore::UpdateLastCrossPromo(int crossPromoId) {
    // Saved before the observable changes, so observers that read the preference find the new id.
    PreferenceStore::Instance().SetLastCrossPromoId(crossPromoId);
    lastCrossPromoId.SetVal(crossPromoId);
}

void CrossPromoStore::UpdateLastCrossPromoViewed(int crossPromoId) {
    PreferenceStore::Instance().SetLastCrossPromoIdViewed(crossPromoId);
    lastCrossPromoIdViewed.SetVal(crossPromoId);
}

} // namespace Pellory
