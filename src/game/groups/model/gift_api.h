/*
 * Declares the requests that a player can make about gifts: send, accept, reject and list them.
 * The methods are static and hold no state, so callers need no instance. The outcome comes through
 * one of the two callbacks, and not as a return value.
 */
#pragma once

#include "game/common/records/reward_type.h"
#include "net/base_api.h"

namespace Pellory {

// A declaration is enough for the callback's type here. Callers that read the packet must include
// its record.
struct GiftHistoryPacket;

/// Sends calls about gifts to the server. `GiftStateStore` updates the pending gifts when the answers arrive.
class GiftAPI : public BaseAPI {
public:
    // `rewardInstanceId` may be empty, and is then not sent.
    static void SendGiftRequest(int toUserId, RewardType rewardType, int rewardId,
                                std::optional<int64_t> rewardInstanceId, int64_t amount, const std::string& message,
                                RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void AcceptGifts(const std::vector<int64_t>& giftIds, RemoteSuccessCallback<> success,
                            RemoteFailureCallback<> failure, bool retry);
    static void RejectGift(int64_t giftId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                           bool retry);
    static void RejectAllFromUser(int fromUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                  bool retry);
    static void GetPendingGifts(int offset, int limit, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                bool retry);
    static void GetGiftHistory(int offset, int limit, RemoteSuccessCallback<Ref<GiftHistoryPacket>> success,
                               RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
