#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;
struct User;

/// The players whose messages and friend requests the player does not want to see.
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
