#pragma once

#include "net/remote_callbacks.h"
#include "runtime/ref.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

/// What the player writes to others. A text that is on its way is not sent again, and one that has arrived leaves the
/// field, unless the player has typed on. One that was refused stays, and the player is told why.
class ChatInput : public Object {
public:
    /// `onArrived` runs after each text that has arrived.
    explicit ChatInput(Handle<NativeInputField> field, Callback<> onArrived = {})
        : field(std::move(field)), onArrived(std::move(onArrived)) {}

    /// `send` gets the callbacks for its call.
    template <class Answer, class Call>
    void Send(const std::string& text, const Call& send) {
        if (text.empty() || text == textUnderway)
            return;
        textUnderway = text;
        send(RemoteSuccessCallback<Answer>([self = Ref(this), text](const Answer&) { self->OnSent(text); }),
             FailureCallback(text));
    }

private:
    void OnSent(const std::string& text);
    void OnAnswered(const std::string& text);
    RemoteFailureCallback<> FailureCallback(const std::string& text);

    Handle<NativeInputField> field;
    Callback<> onArrived;
    std::string textUnderway;
};

} // namespace Pellory
