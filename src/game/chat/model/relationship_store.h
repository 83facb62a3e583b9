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

/// The players whom the player follows, and those who follow the player. The keys are user ids. Friends are in both
/// dictionaries, so a list of friends can be read from `followed` alone.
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
    /// Requests the online friends repeatedly, until the routine is stopped. Each screen that shows `onlineFriendIds`
    /// runs its own routine.
    static Routine PollOnlineStatus();
};

} // namespace Pellory
