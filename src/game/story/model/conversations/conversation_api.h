#pragma once

#include "net/base_api.h"

namespace Pellory {

class ConversationAPI : public BaseAPI {
public:
    /// By the id of the definition, not of the instance.
    static void CompleteConversation(int conversationId, RemoteSuccessCallback<> success,
                                     RemoteFailureCallback<> failure, bool retry) {
        Call("game/conversation/complete_conversation/", {{"conversation_id", conversationId}}, success, failure,
             OverSocket(retry));
    }
};

} // namespace Pellory
