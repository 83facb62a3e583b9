#pragma once

#include "net/base_api.h"

namespace Pellory {

struct OtherUserPacket;
struct PrivateMessage;

/// The server calls of private chat. The hooks of `PrivateChatStore` receive the messages and previews in the answers.
class PrivateChatAPI : public BaseAPI {
public:
    static constexpr const char* inboxPath = "game/private_message/get_inbox/";

    static void GetInbox(std::optional<int> limit, std::optional<int> offset, std::optional<int64_t> lastTimestamp,
                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    /// Requests the messages after `lastId`, or the newest messages if `lastId` is not set.
    static void GetMessages(int toUserId, std::optional<int> lastId,
                            RemoteSuccessCallback<Ref<OtherUserPacket>> success, RemoteFailureCallback<> failure,
                            bool retry);
    static void SendPrivateMessage(int toUserId, const std::string& message,
                                   RemoteSuccessCallback<Ref<PrivateMessage>> success, RemoteFailureCallback<> failure,
                                   bool retry);
    static void GetUnreadCount(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void ClearUnreadCount(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
