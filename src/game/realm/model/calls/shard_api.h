#pragma once

#include "game/realm/model/calls/world_api.h"

namespace Pellory {

struct Shards;

/// The calls for moving the player's home to another world. The server calls a world a "shard".
class ShardAPI : public BaseRealmAPI {
public:
    static void GetTransferableShards(SuccessWith<Shards> success, Failure failure, bool retry);
    /// Moves the player's home to the world `targetShardId`. `counterUnitId` is the id of the item with which the
    /// player pays for this.
    static void TransferUser(int targetShardId, int counterUnitId, Success success, Failure failure, bool retry);
};

} // namespace Pellory
