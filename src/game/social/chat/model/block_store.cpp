/*
 * Keeps the blocked users up to date from two sources, the game state and the "blocked_users" part
 * of responses. Both end in OnBlockedUsersUpdate, which applies the update to the existing
 * entries.
 */
#include "game/social/chat/model/block_store.h"

#include "game/core/model/game_state.h"
#include "game/core/model/user.h"
#include "game/social/store_updates.h"

namespace Pellory {

BlockStore::BlockStore() {
    storeTrx.Add(blockedUsers);
    AddResponseHook("blocked_users", {this, &BlockStore::OnBlockedUsersUpdate});
}

void BlockStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    // A game state without blocked users leaves the stored ones untouched.
    if (gameState.blockedUsers)
        OnBlockedUsersUpdate(*gameState.blockedUsers);
}

void BlockStore::OnBlockedUsersUpdate(const Dictionary<int, Ref<User>>& update) {
    ApplyPartialUpdate(blockedUsers, update);
}

} // namespace Pellory
