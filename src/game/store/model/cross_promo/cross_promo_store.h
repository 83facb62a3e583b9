#pragma once

#include "app/stores/base_store.h"
#include "game/store/records/active_campaign.h"

namespace Pellory {

struct GameState;

/// Keeps track of the newest promotion of another game, and of the campaign that gives the player a promo code.
class CrossPromoStore : public BaseStore<CrossPromoStore> {
public:
    CrossPromoStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Sets `lastCrossPromoId`, and saves the id on the device. The next function does this for
    /// `lastCrossPromoIdViewed`.
    void UpdateLastCrossPromo(int crossPromoId);
    void UpdateLastCrossPromoViewed(int crossPromoId);

    ObservableObject<int> lastCrossPromoId;
    ObservableObject<int> lastCrossPromoIdViewed;
    ObservableObject<Ref<ActiveCampaign>> activeCampaign;
};

} // namespace Pellory
