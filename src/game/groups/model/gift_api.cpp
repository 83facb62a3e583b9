/*
 * Turns each gift action into one server request: it packs the arguments into named fields and
 * passes both callbacks on to `Call`. Nothing is stored here. Pending gifts reach `GiftStateStore`
 * through its hook for "pending_gifts", while the gift history goes to the caller's success
 * callback.
 */
#include "game/groups/model/gift_api.h"

#include "game/groups/records/gift_request.h"

namespace Pellory {

// Offers a gift from this player to the player `toUserId`.
void GiftAPI::SendGiftRequest(int toUserId, RewardType rewardType, int rewardId,
                              std::optional<int64_t> rewardInstanceId, int64_t amount, const std::string& message,
                              RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    const DictionaryRef data{{"to_user_id", toUserId},
                             {"reward_type", rewardType},
                             {"reward_id", rewardId},
                             {"amount", amount},
                             {"message", message}};
    // Leaves the key out entirely for a reward without an instance id, instead of sending an empty
    // value.
    if (rewardInstanceId)
        data.Add("reward_instance_id", rewardInstanceId);
    // A repeated request would create a second gift, so this call asks to take effect once. The
    // calls below name existing gifts or their sender, or just read, and pass `OverSocket(retry)`
    // instead.
    Call("game/gift/send_gift_request/", data, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void GiftAPI::AcceptGifts(const std::vector<int64_t>& giftIds, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, bool retry) {
    Call("game/gift/accept_gifts/", {{"gift_ids", giftIds}}, success, failure, OverSocket(retry));
}

void GiftAPI::RejectGift(int64_t giftId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/gift/reject_gift/", {{"gift_id", giftId}}, success, failure, OverSocket(retry));
}

void GiftAPI::RejectAllFromUser(int fromUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                bool retry) {
    Call("game/gift/reject_all_from_user/", {{"from_user_id", fromUserId}}, success, failure, OverSocket(retry));
}

// The success callback has no parameter for the gifts, so callers read them from
// `GiftStateStore::pendingGifts`.
void GiftAPI::GetPendingGifts(int offset, int limit, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                              bool retry) {
    Call("game/gift/get_pending_gifts/", {{"offset", offset}, {"limit", limit}}, success, failure, OverSocket(retry));
}

void GiftAPI::GetGiftHistory(int offset, int limit, RemoteSuccessCallback<Ref<GiftHistoryPacket>> success,
                             RemoteFailureCallback<> failure, bool retry) {
    Call("game/gift/get_gift_history/", {{"offset", offset}, {"limit", limit}}, success, failure, OverSocket(retry));
}

} // namespace Pellory
