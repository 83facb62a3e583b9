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

    /// Those loaded so far, by gift id.
    ObservableDictionary<int64_t, Ref<GiftRequest>> pendingGifts;
    /// How many the server holds.
    ObservableObject<int> numPendingGifts;

private:
    void OnPendingGiftsUpdate(const Dictionary<int64_t, Ref<GiftRequest>>& update);
};

} // namespace Pellory
