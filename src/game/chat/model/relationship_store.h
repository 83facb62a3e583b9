#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/relationship.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_hash_set.h"

namespace Engine {
class Routine;
}

namespace Pellory {

struct GameState;

/// Who follows whom, by the other player's id. A friend is in both maps; lists of friends are read from `followed`.
class RelationshipStore : public BaseStore<RelationshipStore> {
public:
    using Relationships = ObservableDictionary<int, Ref<Relationship>>;

    RelationshipStore();

    void OnGameStateUpdate(const GameState& gameState);

    Relationships followers;
    Relationships followed;
    ObservableHashSet<int> onlineFriendIds;

private:
    using Update = std::optional<Relationships::Map>;

    void OnPartialUpdate(Relationships& target, Relationships& otherSide, const Update& update);
    void OnFullUpdate(Relationships& target, Update update);
    void OnOnlineFriendIdsUpdate(const std::vector<int>& userIds);
};

class OnlineFriendStatusPollingUtils {
public:
    /// Keeps `onlineFriendIds` fresh until it is stopped. A screen that shows them runs its own.
    static Routine PollOnlineStatus();
};

} // namespace Pellory
