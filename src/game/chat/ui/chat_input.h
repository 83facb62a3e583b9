#pragma once

#include "net/remote_callbacks.h"
#include "runtime/ref.h"

namespace Nuvo {
class NativeInputField;
}

namespace Pellory {

/// What the player writes to others. A text that is on its way is not sent again, and one that has arrived leaves the
/// field, unless the player has typed on. Any other stays, and the player is told why.
class ChatInput : public Object {
public:
    /// `onArrived` runs after each text that has arrived. `refresh` asks for what has been said: it runs when an answer
    /// was lost, since the text may have arrived.
    explicit ChatInput(Handle<NativeInputField> field, Callback<> refresh, Callback<> onArrived = {})
        : field(std::move(field)), refresh(std::move(refresh)), onArrived(std::move(onArrived)) {}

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
    Callback<> refresh;
    Callback<> onArrived;
    std::string textUnderway;
};

} // namespace Pellory
