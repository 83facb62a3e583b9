/*
 * Ties the members of a status message to their server keys, and sends the calls that set and read
 * one. Both calls deliver a single `StatusMessage` to `success` and take their options from
 * `OverSocket`.
 */
#include "game/chat/model/status_message.h"

namespace Pellory {

void StatusMessage::Describe(Fields<StatusMessage>& fields) {
    fields.Add("user_id", &StatusMessage::userId)
        .Add("game_id", &StatusMessage::gameId)
        .Add("message", &StatusMessage::message)
        .Add("last_date_changed", &StatusMessage::lastDateChanged);
}

void StatusAPI::SetStatusMessage(const std::string& message, RemoteSuccessCallback<Ref<StatusMessage>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    // The request carries the text alone, whereas the read below must say whose message it wants.
    Call("game/message/set_status_message/", {{"message", message}}, success, failure, OverSocket(retry));
}

void StatusAPI::GetStatusMessage(int otherUserId, RemoteSuccessCallback<Ref<StatusMessage>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/get_status_message/", {{"other_user_id", otherUserId}}, success, failure, OverSocket(retry));
}

} // namespace Pellory
