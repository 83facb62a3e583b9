/*
 * Keeps the blocked users up to date from two sources, the game state and the "blocked_users" part
 * of server responses. Both pass through `OnBlockedUsersUpdate`, which merges changes instead of
 * replacing the dictionary.
 */
#include "game/chat/model/block_store.h"

#include "game/core/records/game_state.h"
#include "game/core/records/user.h"
#include "game/core/util/store_updates.h"

namespace Pellory {

BlockStore::BlockStore() {
    storeTrx.Add(blockedUsers);
    AddResponseHook("blocked_users", {this, &BlockStore::OnBlockedUsersUpdate});
}

// A game state without blocked users leaves the dictionary unchanged.
void BlockStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    if (gameState.blockedUsers)
        OnBlockedUsersUpdate(*gameState.blockedUsers);
}

void BlockStore::OnBlockedUsersUpdate(const Dictionary<int, Ref<User>>& update) {
    ApplyPartialUpdate(blockedUsers, update);
}

} // namespace Pellory
