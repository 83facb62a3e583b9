#pragma once

#include "app/stores/base_store.h"
#include "game/store/records/active_campaign.h"

namespace Pellory {

struct GameState;

/// The newest promotion of another game, the newest that the player has followed, and the player's campaign.
class CrossPromoStore : public BaseStore<CrossPromoStore> {
public:
    CrossPromoStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// These two also write the preference, which an answer of the server's does not.
    void UpdateLastCrossPromo(int crossPromoId);
    void UpdateLastCrossPromoViewed(int crossPromoId);

    ObservableObject<int> lastCrossPromoId;
    ObservableObject<int> lastCrossPromoIdViewed;
    ObservableObject<Ref<ActiveCampaign>> activeCampaign;
};

} // namespace Pellory
