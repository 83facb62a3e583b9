#pragma once

#include "game/common/records/reward_collecting_packet.h"
#include "net/base_api.h"

namespace Pellory {

class ConversationAPI : public BaseAPI {
public:
    /// By the id of the definition, not of the instance. The answer may bring a present.
    static void CompleteConversation(int conversationId, RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                     RemoteFailureCallback<> failure, bool retry) {
        Call("game/conversation/complete_conversation/", {{"conversation_id", conversationId}}, success, failure,
             OverSocket(retry));
    }
};

} // namespace Pellory
