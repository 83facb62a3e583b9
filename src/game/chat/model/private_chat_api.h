#pragma once

#include "net/base_api.h"

namespace Pellory {

struct OtherUserPacket;
struct PrivateMessage;

/// The calls of private chat. Previews and messages arrive through the hooks of `PrivateChatStore`.
class PrivateChatAPI : public BaseAPI {
public:
    static constexpr const char* inboxPath = "game/private_message/get_inbox/";

    static void GetInbox(std::optional<int> limit, std::optional<int> offset, std::optional<int64_t> lastTimestamp,
                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    /// Those after `lastId`, or without one the newest.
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
