/*
 * Requests the worlds to which the player can move, and carries out the move as a separate call.
 */
#include "game/realm/model/calls/shard_api.h"

#include "game/realm/records/world.h"

namespace Pellory {

void ShardAPI::GetTransferableShards(SuccessWith<Shards> success, Failure failure, bool retry) {
    Call("game/shard/get_transferable_shards/", DictionaryRef(), success, failure, OverSocket(retry));
}

void ShardAPI::TransferUser(int targetShardId, int counterUnitId, Success success, Failure failure, bool retry) {
    // The move costs an item, so a request that is sent again after a lost reply must not count
    // twice.
    Call("game/shard/transfer_user/", {{"target_shard_id", targetShardId}, {"counter_unit_id", counterUnitId}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

} // namespace Pellory
