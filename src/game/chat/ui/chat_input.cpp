/*
 * Handles the outcome of a text that Send has passed on: success clears the field and runs
 * `onSent`, and both outcomes let the same text be sent again.
 */
#include "game/chat/ui/chat_input.h"

#include "game/common/player_facing_errors.h"
#include "net/remote_client_utility.h"
#include "ui/text/native_input_field.h"

namespace Pellory {

void ChatInput::OnSent(const std::string& text) {
    AllowSendingAgain(text);
    if (field && field->GetText() == text)
        field->SetText("");
    onSent.InvokeIfSet();
}

void ChatInput::AllowSendingAgain(const std::string& text) {
    // A newer text may be under way by now. If "b" was sent after "a", the answer to "a" must
    // leave "b" blocked.
    if (textBeingSent == text)
        textBeingSent.clear();
}

RemoteFailureCallback<> ChatInput::FailureCallback(const std::string& text) {
    // The Ref keeps this object alive until the answer arrives.
    return GetPlayerFacingFailureCallback([self = Ref(this), text](const Value& data, const std::string&) {
        self->AllowSendingAgain(text);
        // Unless the server has refused the text, it may have arrived.
        if (!RemoteClientUtility::IsRefusal(data))
            self->pollAfterFailure.InvokeIfSet();
    });
}

} // namespace Pellory
