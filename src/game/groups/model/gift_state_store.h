#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;
struct GiftRequest;

/// The gifts that wait for the player to accept or reject them.
class GiftStateStore : public BaseStore<GiftStateStore> {
public:
    GiftStateStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The pending gifts that the client has received so far. The keys are gift ids.
    ObservableDictionary<int64_t, Ref<GiftRequest>> pendingGifts;
    /// The number of all pending gifts, including those that the client has not received yet.
    ObservableObject<int> numPendingGifts;

private:
    void OnPendingGiftsUpdate(const Dictionary<int64_t, Ref<GiftRequest>>& update);
};

} // namespace Pellory
