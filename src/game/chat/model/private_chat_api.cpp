/*
 * Turns each private chat request into one `Call` with a server path and its parameters. Nothing
 * is stored here: `PrivateChatStore` takes previews and messages from the answers through its
 * hooks, and its state supplies the next `lastTimestamp` or `lastId`.
 */
#include "game/chat/model/private_chat_api.h"

#include "game/chat/records/private_message.h"
#include "game/core/records/other_user.h"

namespace Pellory {

void PrivateChatAPI::GetInbox(std::optional<int> limit, std::optional<int> offset, std::optional<int64_t> lastTimestamp,
                              RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    const DictionaryRef data;
    // Tests whether a value is set, not whether it is zero: an offset of 0 is sent, an unset one
    // leaves out its key.
    if (limit)
        data.Add("limit", limit);
    if (offset)
        data.Add("offset", offset);
    if (lastTimestamp)
        data.Add("last_timestamp", lastTimestamp);
    // `PrivateChatStore` checks for this same path before an answer may advance
    // `lastInboxTimestamp`.
    Call(inboxPath, data, success, failure, OverSocket(retry));
}

// If the ids 5, 6 and 8 are known, `GetLastIdForPolling` gives 6. An answer may then contain 8
// again, which the store skips as already known.
void PrivateChatAPI::GetMessages(int toUserId, std::optional<int> lastId,
                                 RemoteSuccessCallback<Ref<OtherUserPacket>> success, RemoteFailureCallback<> failure,
                                 bool retry) {
    const DictionaryRef data{{"to_user_id", toUserId}};
    // Requests only the messages after `lastId`. `PrivateChatStore` receives them through a hook.
    if (lastId)
        data.Add("last_id", lastId);
    Call("game/private_message/get_messages/", data, success, failure, OverSocket(retry));
}

void PrivateChatAPI::SendPrivateMessage(int toUserId, const std::string& message,
                                        RemoteSuccessCallback<Ref<PrivateMessage>> success,
                                        RemoteFailureCallback<> failure, bool retry) {
    // Unlike the other calls here, this one is marked `mustTakeEffectOnce`, because a repeat could
    // post the message twice.
    Call("game/private_message/send_private_message/", {{"to_user_id", toUserId}, {"message", message}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void PrivateChatAPI::GetUnreadCount(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/private_message/get_unread_count/", {}, success, failure, OverSocket(retry));
}

void PrivateChatAPI::ClearUnreadCount(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/private_message/clear_unread_count/", {}, success, failure, OverSocket(retry));
}

} // namespace Pellory
