#pragma once

#include "game/realm/model/calls/world_api.h"

namespace Pellory {

struct Shards;

/// Moves the player's city to another realm.
class ShardAPI : public BaseRealmAPI {
public:
    static void GetTransferableShards(SuccessWith<Shards> success, Failure failure, bool retry);
    /// `counterUnitId` is the item that the move costs.
    static void TransferUser(int targetShardId, int counterUnitId, Success success, Failure failure, bool retry);
};

} // namespace Pellory
