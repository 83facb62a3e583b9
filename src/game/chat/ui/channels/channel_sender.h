#pragma once

#include "game/chat/ui/chat_input.h"
#include "game/chat/ui/ui_chat_service.h"
#include "runtime/value.h"

namespace Pellory {

/// Sends the messages that the player writes in one of the chat channels, and limits their length.
class ChannelSender {
public:
    using Channel = UIChatService::Channel;

    ChannelSender(Channel channel, const Handle<NativeInputField>& field, const char* unfoldingStep,
                  int characterLimit);

    void OnInput(const std::string& text);
    void PopulateCharacterCount(const DictionaryRef& channelTab) const;
    /// Sends the text. If it is too long, or if the player hasn't unlocked this channel yet, the player is told so
    /// instead.
    void Send(const std::string& text) const;

private:
    /// Returns whether the text can be sent. If not, tells the player why, unless the text is empty.
    bool EnsureCanSend(const std::string& text) const;

    Channel channel;
    Ref<ChatInput> input;
    const char* unfoldingStep;
    int characterLimit;
    /// The length of the text in the input field, in UTF-16 units.
    int inputLength = 0;
};

} // namespace Pellory
