#pragma once

#include "net/base_api.h"

namespace Pellory {

class ConversationAPI : public BaseAPI {
public:
    /// Reports that the conversation was played. `conversationId` is the id of the `Conversation`, not the id of the
    /// `UserConversation` that contains it.
    static void CompleteConversation(int conversationId, RemoteSuccessCallback<> success,
                                     RemoteFailureCallback<> failure, bool retry) {
        Call("game/conversation/complete_conversation/", {{"conversation_id", conversationId}}, success, failure,
             OverSocket(retry));
    }
};

} // namespace Pellory
