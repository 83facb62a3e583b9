#pragma once

#include "net/remote_callbacks.h"
#include "runtime/ref.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

/// Sends the text of an input field to other players. When the text has been sent, the field is cleared, unless the
/// player has changed the text meanwhile. If sending fails, the player is told why.
class ChatInput : public Object {
public:
    /// `onSent` runs after each text that was sent successfully. `pollAfterFailure` must request the latest messages.
    /// It runs if sending fails and the server hasn't refused the text, because the text may have arrived nevertheless.
    explicit ChatInput(Handle<NativeInputField> field, Callback<> pollAfterFailure, Callback<> onSent = {})
        : field(std::move(field)), pollAfterFailure(std::move(pollAfterFailure)), onSent(std::move(onSent)) {}

    /// Sends the text. `send` must make the server call, and receives the success and the failure callback for it. Does
    /// nothing if the text is empty or is already being sent.
    template <class Answer, class Call>
    void Send(const std::string& text, const Call& send) {
        if (text.empty() || text == textBeingSent)
            return;
        textBeingSent = text;
        send(RemoteSuccessCallback<Answer>([self = Ref(this), text](const Answer&) { self->OnSent(text); }),
             FailureCallback(text));
    }

private:
    void OnSent(const std::string& text);
    void AllowSendingAgain(const std::string& text);
    RemoteFailureCallback<> FailureCallback(const std::string& text);

    Handle<NativeInputField> field;
    Callback<> pollAfterFailure;
    Callback<> onSent;
    std::string textBeingSent;
};

} // namespace Pellory
