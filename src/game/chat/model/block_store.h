#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;
struct User;

/// The users whom the player has blocked. Their messages and friend requests are not shown.
class BlockStore : public BaseStore<BlockStore> {
public:
    BlockStore();

    void OnGameStateUpdate(const GameState& gameState);

    ObservableDictionary<int, Ref<User>> blockedUsers;

private:
    void OnBlockedUsersUpdate(const Dictionary<int, Ref<User>>& update);
};

class BlockStoreUtils {
public:
    static bool IsBlockedUser(int userId) { return BlockStore::Instance().blockedUsers.Contains(userId); }
};

} // namespace Pellory
